/*
 * Turns the document types read from a medium into the numeric codes of the standards it follows.
 * The entry point first fills in an index or photo type that names no DTD, then takes the first
 * fitting row of a rule table. Unless that row is exact, its photo and drawing codes are refined
 * by the types of those files. Media that fit no row go through branches for highways, buildings
 * and photos alone. Everything is read from and written to the one StandardVersion, whose files
 * must have been read before.
 */
#include "StandardRules.h"

#include "Dates.h"
#include "DocumentTable.h"
#include "Paths.h"
#include "Standards.h"
#include "basFileIO.h"

#include <QFileInfo>

#include <functional>

namespace {

// The name is judged by whether the standard's name contains 農村振興; AnyName leaves that test out.
enum Name { AnyName, Agriculture, NotAgriculture };
// What must lie beside the management file.
enum Companion { Whatever, Supplement, OlderSupplement, Viewer };

// A row fits only if root, DTD, name and companion all do. A root or DTD is compared exactly, so
// the reader's lower case for roots and upper case for DTDs must be kept here.
struct Rule {
    const char16_t* root;
    const char16_t* dtd;
    Name name;
    Companion companion;
    bool
        exact; // the codes hold whatever the photo and drawing files say; else they are the ones without them
    // An IndexC other than 0 also marks the row as one for works. That decides which supplement is
    // looked for and which drawing codes are refined, so a constdata row needs it filled and a
    // gyomudata row needs it 0.
    StandardSettings codes;
};

// The first that fits holds.
//                                                              IndexC IndexD Photo Drawing -S -F Survey
//                                                              Boring
constexpr Rule rules[] = {
    {u"constdata", u"INDE_C04.DTD", NotAgriculture, Supplement, true, {22, 0, 16, 0, 13, 13, 0, 0}},
    {u"constdata", u"INDE_C04.DTD", NotAgriculture, Whatever, false, {20, 0, 14, 0, 11, 11, 0, 2}},
    {u"constdata", u"INDE_C03.DTD", NotAgriculture, OlderSupplement, true, {19, 0, 13, 0, 10, 10, 0, 0}},
    {u"constdata", u"INDE_C03.DTD", NotAgriculture, Supplement, true, {21, 0, 15, 0, 12, 12, 0, 0}},
    {u"constdata", u"INDE_C03.DTD", NotAgriculture, Viewer, true, {17, 0, 12, 0, 0, 0, 0, 0}},
    {u"constdata", u"INDE_C03.DTD", NotAgriculture, Whatever, false, {6, 0, 9, 0, 5, 5, 0, 0}},
    {u"constdata", u"IND_EC03.DTD", NotAgriculture, Whatever, false, {7, 0, 9, 0, 6, 6, 0, 0}},
    {u"constdata", u"IND_MC02.DTD", NotAgriculture, Whatever, false, {16, 0, 9, 0, 6, 6, 0, 0}},
    {u"constdata", u"INDE_C02.DTD", AnyName, Whatever, false, {1, 0, 2, 0, 2, 2, 0, 0}},
    {u"constdata", u"INDE_C01.DTD", AnyName, Whatever, false, {2, 0, 2, 0, 3, 3, 0, 0}},
    {u"gyomudata", u"INDE_D04.DTD", NotAgriculture, Supplement, true, {0, 17, 14, 13, 0, 0, 2, 2}},
    {u"gyomudata", u"INDE_D04.DTD", NotAgriculture, Whatever, false, {0, 15, 14, 11, 0, 0, 2, 2}},
    {u"gyomudata", u"INDE_D03.DTD", NotAgriculture, OlderSupplement, true, {0, 14, 9, 10, 0, 0, 2, 2}},
    {u"gyomudata", u"INDE_D03.DTD", NotAgriculture, Supplement, true, {0, 16, 9, 12, 0, 0, 2, 2}},
    {u"gyomudata", u"INDE_D03.DTD", NotAgriculture, Whatever, false, {0, 4, 9, 5, 0, 0, 2, 2}},
    {u"gyomudata", u"IND_ED03.DTD", NotAgriculture, Whatever, false, {0, 5, 9, 6, 0, 0, 2, 2}},
    {u"gyomudata", u"IND_MD02.DTD", NotAgriculture, Whatever, false, {0, 12, 9, 6, 0, 0, 2, 2}},
    {u"gyomudata", u"INDE_D02.DTD", AnyName, Whatever, false, {0, 1, 2, 2, 0, 0, 1, 1}},
    {u"constdata", u"INDE_C03.DTD", Agriculture, Whatever, false, {10, 0, 11, 0, 7, 7, 0, 0}},
    {u"constdata", u"IND_EC03.DTD", Agriculture, Whatever, false, {11, 0, 11, 0, 8, 8, 0, 0}},
    {u"constdata", u"IND_MC02.DTD", Agriculture, Whatever, false, {18, 0, 11, 0, 8, 8, 0, 0}},
    {u"gyomudata", u"INDE_D03.DTD", Agriculture, Whatever, false, {0, 10, 11, 7, 0, 0, 0, 0}},
    {u"gyomudata", u"IND_ED03.DTD", Agriculture, Whatever, false, {0, 11, 11, 8, 0, 0, 0, 0}},
    {u"gyomudata", u"IND_MD02.DTD", Agriculture, Whatever, false, {0, 13, 11, 8, 0, 0, 0, 0}},
};

bool hasCompanion(const StandardVersion& medium, const QString& folder, Companion companion, bool works) {
    const auto has = [&folder](const char* file) { return !MediaFinder::plainFile(folder, file).isEmpty(); };
    // The viewer is a folder, which the search for plain files would not serve.
    if (companion == Viewer) return QFileInfo(Paths::resolve(folder + "/VIEWER")).isDir();
    if (companion == Whatever) return true;
    // A supplement that is lost has left its DTD.
    if (!has(works ? "INDEX_CJ.XML" : "INDEX_DJ.XML") && !has(works ? "IND_CJ01.DTD" : "IND_DJ01.DTD"))
        return false;
    // Both supplement kinds need the same files; the older one also needs a start before 1 April
    // 2008. With INDE_C03.DTD and a supplement, a start on 2008/03/31 gives IndexC 19, and one on
    // 2008/04/01 gives 21. A start that cannot be parsed fails here and so falls to the plain
    // supplement row.
    const QDate begin = Dates::parse(medium.KokiBegin);
    return companion == Supplement || (begin.isValid() && begin < QDate(2008, 4, 1));
}

bool isOneOf(int code, std::initializer_list<int> codes) {
    return std::ranges::find(codes, code) != codes.end();
}

} // namespace

// Reads the index codes, so these must be set in the medium before the call. The fallback is
// returned for a foreign root and for a DTD that is not listed.
int StandardRules::photoCode(const StandardVersion& medium, int otherwise) {
    const QString &root = medium.m_photo.root, &dtd = medium.m_photo.dtd;
    const StandardSettings& codes = medium.Codes;
    if (root != u"photodata") return otherwise;
    if (dtd == u"PHOTO.DTD") return 1;
    // The same DTD served several standards, so the index decides: 4 gives 3, 5 gives 4, 15 gives
    // 10, and any other gives 2. No row of the rule table has 4, 5 or 15; they come from the
    // highway branch.
    if (dtd == u"PHOTO02.DTD")
        return codes.IndexC == 4 ? 3 : codes.IndexC == 5 ? 4 : codes.IndexC == 15 ? 10 : 2;
    if (dtd == u"PHOTO03.DTD") {
        if (includes(WorksCodes::agriculture, codes.IndexC) ||
            includes(EngagementCodes::agriculture, codes.IndexD))
            return 11;
        return codes.IndexC == 15 ? 10 : 9;
    }
    if (dtd == u"PHOTO04.DTD") return 9;
    if (dtd == u"PHOTO05.DTD") return 14;
    return otherwise;
}

// The kind picks which drawing file's type is looked at. Works fill IndexC and engagements IndexD;
// the unused one is 0 and matches none of the numbers compared here.
int StandardRules::drawingCode(const StandardVersion& medium, StandardVersion::DrawingKind kind,
                               int otherwise) {
    const QString &root = medium.m_drawings[kind].root, &dtd = medium.m_drawings[kind].dtd;
    const int indexC = medium.Codes.IndexC, indexD = medium.Codes.IndexD;
    if (root != u"drawingdata") return otherwise;
    if (dtd == u"DRAW02.DTD") {
        // DRAW02.DTD alone does not settle the code. IndexC 7 gives 3, for example, while an index
        // code in neither list keeps the fallback.
        if (isOneOf(indexC, {1, 6}) || isOneOf(indexD, {1, 4})) return 2;
        return isOneOf(indexC, {2, 7}) || isOneOf(indexD, {2, 5}) ? 3 : otherwise;
    }
    if (dtd == u"DRAW03.DTD") return indexC == 10 || indexD == 10 ? 7 : 5;
    if (dtd == u"DRAW_E03.DTD") return indexC == 11 || indexD == 11 ? 8 : 6;
    if (dtd == u"DRAW_B01.DTD") return 9;
    if (dtd == u"DRAW04.DTD") return 11;
    return otherwise;
}

// An index file without a document type, and one that is lost, shows by the standard that it names, by its
// version, or by the DTD that lies on the medium. The motorways' photos name their standard themselves.
void StandardRules::completeIndex(StandardVersion& medium) {
    StandardVersion::DocumentType& type = medium.m_index;
    if (!type.dtd.isEmpty()) return;
    // GetVersion sets both paths alike when it finds no index file. The name is then left empty,
    // which lets index files of every name be tried.
    const bool isLost = medium.RootFile == medium.PhotoFile;
    const QString name = isLost ? QString() : basFileIO::GetFileName(medium.RootFile).toUpper();
    const bool isMotorway = isLost && medium.PhotoStandardName.startsWith(u"工事記録写真等撮影要領");
    // The signs stand from strongest to weakest, and their order decides.
    const std::function<bool(const DocumentFile&)> signs[] = {
        [&](const DocumentFile& file) {
            const auto* standard = file.kind == DocumentKind::Works ? Standards::works(file.code)
                                                                    : Standards::services(file.code);
            // A standard with an empty name is passed over, or it would match a medium that names
            // none.
            return *standard->name && medium.StandardName == QStringView(standard->name);
        },
        [&](const DocumentFile& file) { return !type.version.isEmpty() && type.version == file.version; },
        [&](const DocumentFile& file) {
            return !MediaFinder::plainFile(medium.m_folder, file.dtd).isEmpty() ||
                   (isMotorway && includes(WorksCodes::motorways, file.code));
        }};
    // The signs form the outer loop, so a named standard found at the last code still beats a DTD
    // found at the first.
    for (const auto& fits : signs)
        for (const DocumentKind kind : {DocumentKind::Works, DocumentKind::Engagement})
            for (const int code : DocumentTable::codes(kind))
                if (const DocumentFile file = DocumentTable::file(kind, code);
                    (name.isEmpty() || name == file.name) && fits(file)) {
                    // Filled as if the file had declared it, so the rule table needs no case for
                    // completed types.
                    type = {DocumentTable::root(file)->name, file.dtd, file.version};
                    return;
                }
}

void StandardRules::completePhotos(StandardVersion& medium) {
    StandardVersion::DocumentType& type = medium.m_photo;
    // The photo file itself may be missing: its path is still set to where it should lie, and a
    // DTD beside it can tell the type.
    if (!type.dtd.isEmpty() || medium.PhotoFile.isEmpty()) return;
    const QString folder = basFileIO::GetParentPath(medium.PhotoFile);
    for (const int code : DocumentTable::codes(DocumentKind::Photo)) {
        const DocumentFile file = DocumentTable::file(DocumentKind::Photo, code);
        // A version that was read decides alone; only without one does the DTD in the folder
        // count.
        const bool fits = type.version.isEmpty() ? !MediaFinder::plainFile(folder, file.dtd).isEmpty()
                                                 : type.version == file.version;
        if (!fits) continue;
        type = {DocumentTable::root(file)->name, file.dtd, file.version};
        return;
    }
}

void StandardRules::apply(StandardVersion& medium) {
    completeIndex(medium);
    completePhotos(medium);
    const QString &root = medium.m_index.root, &dtd = medium.m_index.dtd;
    const QString& photoName = medium.PhotoStandardName;
    StandardSettings& codes = medium.Codes;
    // The photos' standard name is asked only when the index gave none.
    const bool agriculture =
        (medium.StandardName.isEmpty() ? photoName : medium.StandardName).contains(u"農村振興");

    // Order matters: a row that asks for a companion must stand before the one with the same root,
    // DTD and name that takes whatever lies there, or it would never be reached.
    for (const Rule& rule : rules) {
        const bool works = rule.codes.IndexC != 0;
        if (root != rule.root || dtd != rule.dtd ||
            (rule.name != AnyName && (rule.name == Agriculture) != agriculture) ||
            !hasCompanion(medium, medium.m_folder, rule.companion, works))
            continue;
        // All the codes are copied first because photoCode and drawingCode read the index codes
        // from the medium.
        codes = rule.codes;
        if (rule.exact) return;
        codes.Photo = photoCode(medium, rule.codes.Photo);
        // The row's own value stays when the drawing type tells nothing. An INDE_D03.DTD medium
        // outside agriculture starts with Drawing 5, and DRAW02.DTD makes it 2 because IndexD is
        // 4.
        if (!works) codes.Drawing = drawingCode(medium, StandardVersion::Drawing, rule.codes.Drawing);
        if (works) codes.DrawingS = drawingCode(medium, StandardVersion::DrawingS, rule.codes.DrawingS);
        if (works) codes.DrawingF = drawingCode(medium, StandardVersion::DrawingF, rule.codes.DrawingF);
        return;
    }

    if (root == u"constdata" && dtd == u"PHOT_JH1.DTD") { // highways
        const bool facilities = photoName.contains(u"施設編");
        // 施設編 wins over 平成14年 when a name has both. The fallbacks 4, 3 and 10 on the next line are
        // what PHOTO02.DTD gives for IndexC 5, 4 and 15, so an unknown photo type leads to the
        // same code.
        codes.IndexC = facilities ? 5 : photoName.contains(u"平成14年") ? 4 : 15;
        codes.Photo = photoCode(medium, facilities ? 4 : codes.IndexC == 4 ? 3 : 10);
        if (medium.StandardName.isEmpty()) medium.StandardName = photoName;
    } else if (root == u"constdata" && dtd == u"IDXC_B01.DTD") { // buildings
        codes.IndexC = 14;
        // The scores were gathered from the drawing list; a tie, also 0 to 0, gives 7.
        codes.Photo = photoCode(medium, medium.m_architecture < medium.m_equipment ? 8 : 7);
        codes.DrawingF = drawingCode(medium, StandardVersion::DrawingF, 9);
    } else if (medium.m_photo.dtd == u"PHOTO02.DTD" || medium.m_photo.dtd == u"PHOTO.DTD") {
        codes.IndexC = medium.m_photo.dtd == u"PHOTO02.DTD" ? 9 : 8;
        codes.Photo = photoCode(medium, codes.IndexC == 9 ? 2 : 1);
    } else { // photos alone, or beside an index file that tells nothing
        codes.Photo = photoCode(medium, 0);
        // No index code can point to agriculture here, so the photos' standard name does. The DTD
        // is compared as well because PHOTO04.DTD also gives 9.
        if (codes.Photo == 9 && medium.m_photo.dtd == u"PHOTO03.DTD" && photoName.contains(u"農村振興"))
            codes.Photo = 11;
    }
}
