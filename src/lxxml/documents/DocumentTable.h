// The XML files of a delivery medium as data: one row for each element, told once. The writer, the document
// types (DTD), the check and the reading of media run from it.
#pragma once

#include "mdlCheckXMLString.h"

#include <QList>
#include <QString>

#include <vector>

enum class DocumentKind {
    Works,                // INDEX_C, INDEX_EC, INDEX_MC; by IndexC
    Engagement,           // INDEX_D, INDEX_ED, INDEX_MD; by IndexD
    WorksSupplement,      // INDEX_CJ; by IndexC
    EngagementSupplement, // INDEX_DJ; by IndexD
    Photo,                // PHOTO; by the photo code
};

inline constexpr DocumentKind documentKinds[] = {DocumentKind::Works, DocumentKind::Engagement,
                                                 DocumentKind::WorksSupplement,
                                                 DocumentKind::EngagementSupplement, DocumentKind::Photo};

// How often an element may stand in its group.
enum class Occurs { Once, AtMostOnce, OnceOrMore, AnyNumber };

// What an element's text looks like; the writer brings it to that form, the check tests it.
enum class TextForm {
    Plain,
    HyphenDate, // yyyy-mm-dd
    KanjiDate,  // yyyy年mm月dd日
    DigitDate,  // yyyymmdd
    PhotoFile,
    DrawingFile,
    JapanesePhotoFile, // a second name of the file, which no file bears
    JapaneseDrawingFile,
    Year,
    Longitude, // degrees, two digits of minutes, two of seconds; 99999999: unknown
    Latitude,
};

// Where the writer takes an element's text from, and where the reader of media puts it.
struct ElementSource {
    enum Kind {
        None, // the standard has the element, our files never do; the reader puts its text where others do
        Column,
        Constant,
        Group,   // its children, from the record at hand
        Records, // one element for each record of the table: a group, or the column's text where it has one
        Pairs,   // groups of two lists that are paired while they are equally long
        Joined,  // the texts of the table's records, a line for each
        // Texts with a rule of their own.
        MediaNumber,
        MediaCount,
        StandardName,
        LedgerFolder,
        OrdererCode,
        JobOrdererCode, // of the works or of the engagement, whichever the job is
        SewageReserve,
        OrderYear,
        EngagementOrderYear,
        EngagementName,
        ManagementValues,
        DrawingFolder,
        Flag, // 1 or 0
        Mark, // 1 or nothing
        PictureType,
        MediaInfo,
        Software,     // this program and its maker
        SoftwareName, // without its version
    };
    enum Presence {
        Always,
        WhenFilled,   // a group: when any text in it is filled
        WithDrawing,  // when the record names a drawing file
        WithoutIndex, // when no index file tells the same
    };

    Kind kind = None;
    const char* table = "";     // of Records, Pairs and Joined; others take the record at hand
    const char* column = "";    // also tells a reader of media where the text belongs
    const char16_t* text = u""; // the constant
    Presence presence = Always;
    bool converted = true; // by the character rules of delivery files; else as stored
    int number = 0;        // the text is that of the table's record of this number, from 1
    // The reader's: a text that a job takes from elsewhere. Only the viewer keeps it, as delivered, in this.
    const char* viewerColumn = "";
};

// What the check demands of an element.
struct ElementRule {
    enum Shape {
        Known,      // it may be there, nothing is judged
        Group,      // judged by its children; missing and repeated ones are reported
        Single,     // missing, repeated, then its text
        LastCounts, // the same, but repetitions pass
        Voluntary,  // nothing while it is absent or empty; else repeated, then its text
        List,       // every text; one finding when it is required and there is none, or an empty one
        MustExist,  // Single, but absence is reported whatever the settings say
        MayLack,    // Single, but absence passes: others may leave out what our files always have
        Unwanted,   // reported when it is there
    };
    enum Severity { Plain, Notice, Warning, Error };
    // What the check of photos has rules for, under whatever name and in whatever group the standard has it.
    enum Meaning {
        Ordinary,
        SerialNumber,
        Medium,
        MajorClass,
        PhotoClass,
        FirstLevel, // 工種
        SecondLevel,
        ThirdLevel,
        ShootDate,
        Representative,
        Submitted,
        DrawingType,
    };

    int item = 0; // the number by which findings and lists know the element
    Shape shape = Known;
    // The settings that make it required, any of them, separated by blanks; "*": always; empty: never.
    const char* requiredBy = "";
    Severity missing = Warning; // of the finding that it is missing
    int characters = 0;         // a CharacterClass; 0: its text isn't tested
    int limit = 0;              // bytes
    // The only texts that are allowed, separated by bars (an empty one among them counts); empty: any.
    const char16_t* values = u"";
    const char16_t* label = u""; // in front of messages about its text; empty: the element's name
    int missingItem = -1;        // item of the missing finding where it differs
    unsigned freeFor = 0;        // the standards whose media may lack the element, a bit for each code
    bool last = false;           // judged after the group's other elements
    Meaning meaning = Ordinary;
    // A group that tells of the works, in a photo file without an index file: the findings and settings of
    // all that is in it are those of works.
    bool ofWorks = false;
};

// An element as the standard of one code has it, with everything below it in document order.
struct DocumentElement {
    QString name;
    QByteArray tag; // the name as the files hold it, in Shift_JIS
    Occurs occurs = Occurs::Once;
    TextForm form = TextForm::Plain;
    ElementSource source;
    ElementRule rule;
    std::vector<DocumentElement> children;

    bool isGroup() const { return !children.empty(); }
    const DocumentElement* child(QStringView childName) const; // null: unknown in this group
    QString label() const;                                     // of the check's messages
    QStringList values() const;
};

// The file that a document becomes. Empty texts: the standard has none.
struct DocumentFile {
    DocumentKind kind = DocumentKind::Works;
    int code = 0;
    QString name;      // INDEX_C.XML
    QString dtd;       // INDE_C04.DTD
    QString dtdFolder; // below DEFINE: KK
    QString styleSheet;
    QString styleSheetFolder; // below DEFINE: XSLC or XSLD
    QString version;          // the root's DTD_version; empty: it has none

    explicit operator bool() const { return !name.isEmpty(); }
};

namespace DocumentTable {

// The root element; null when there is no table for the code.
const DocumentElement* root(DocumentKind kind, int code);
inline const DocumentElement* root(const DocumentFile& file) {
    return root(file.kind, file.code);
}

// Photo code 9 comes in two versions: newer takes PHOTO04.
DocumentFile file(DocumentKind kind, int code, bool newer = false);

// The codes with a table.
QList<int> codes(DocumentKind kind);

} // namespace DocumentTable
