/*
 * Maps the codes of a job's standards to the files of its delivery and tells whether they can be
 * written. DeliveryDocuments::of does the lookups and keeps the results with a few flags; faultOf
 * builds on it and turns a gap into a message. The table of names serves both ways: to find the
 * name for the codes, and to judge a name that a photo file bears.
 */
#include "DeliveryDocuments.h"

#include "Codes.h"
#include "Standards.h"

#include <QRegularExpression>

#include <algorithm>

namespace {

// A row is matched by one index code: by indexC unless that is 0, else by indexD.
struct UpperName {
    int photo; // 0: every other photo standard
    int indexC;
    int indexD;
    const char16_t* name;
};

// The first line that fits holds.
constexpr UpperName upperNames[] = {
    {14, 20, 0, u"土木200805-01"},        {14, 7, 0, u"電通200805-01"},
    {14, 16, 0, u"機械200805-01"},        {14, 0, 15, u"土木200805-01"},
    {14, 0, 5, u"電通200805-01"},         {14, 0, 12, u"機械200805-01"},
    {14, 0, 17, u"土木200805-01"},

    {9, 6, 0, u"土木200601-01"},          {9, 7, 0, u"電通200601-01"},
    {9, 16, 0, u"機械200601-01"},         {9, 0, 4, u"土木200601-01"},
    {9, 0, 5, u"電通200601-01"},          {9, 0, 12, u"機械200601-01"},
    {9, 0, 14, u"土木200601-01"},         {9, 0, 16, u"土木200601-01"},

    {0, 6, 0, u"土木200406-01"},          {0, 7, 0, u"電通200406-01"},
    {0, 16, 0, u"機械200603-01"},         {0, 0, 4, u"土木200406-01"},
    {0, 0, 5, u"電通200406-01"},          {0, 0, 12, u"機械200601-01"},
    {0, 10, 0, u"農村振興土木200504-01"}, {0, 11, 0, u"農村振興電通200504-01"},
    {0, 18, 0, u"農村振興機械200504-01"}, {0, 0, 10, u"農村振興土木200504-01"},
    {0, 0, 11, u"農村振興電通200504-01"}, {0, 0, 13, u"農村振興機械200504-01"},
    {0, 17, 0, u"土木200406-01"},         {0, 19, 0, u"土木200601-01"},
    {0, 21, 0, u"土木200601-01"},         {0, 22, 0, u"土木200805-01"},
};

// Codes 14 and 9 have rows of their own; other codes share those under 0.
int rowsOf(int photo) {
    return photo == 14 || photo == 9 ? photo : 0;
}

QString upperNameOf(const StandardSettings& standards) {
    // Photo 14 with IndexC 7 and IndexD 15 gives 電通200805-01: the row for D 15 fits too, but
    // stands later.
    const auto found = std::ranges::find_if(upperNames, [&](const UpperName& row) {
        return row.photo == rowsOf(standards.Photo) &&
               (row.indexC ? row.indexC == standards.IndexC : row.indexD == standards.IndexD);
    });
    return found == std::end(upperNames) ? QString() : QString::fromUtf16(found->name);
}

} // namespace

DeliveryDocuments DeliveryDocuments::of(const StandardSettings& standards, bool newerPhoto) {
    DeliveryDocuments documents;
    documents.index = DocumentTable::file(DocumentKind::Works, standards.IndexC);
    documents.supplement = DocumentTable::file(DocumentKind::WorksSupplement, standards.IndexC);
    // Index and supplement fall back to IndexD separately, each only when IndexC yields no file.
    if (!documents.index) documents.index = DocumentTable::file(DocumentKind::Engagement, standards.IndexD);
    if (!documents.supplement)
        documents.supplement = DocumentTable::file(DocumentKind::EngagementSupplement, standards.IndexD);
    documents.photo = DocumentTable::file(DocumentKind::Photo, standards.Photo, newerPhoto);
    documents.upperStandardName = upperNameOf(standards);
    // These three codes call for no index file, so its absence is no lack. IndexC 8 with IndexD 0
    // leaves lacksIndex false, and photo code 2 then tells of the works.
    const auto hasIndex = [](int code) { return code != 0 && code != 8 && code != 9; };
    const bool wantsIndex = hasIndex(standards.IndexC) || hasIndex(standards.IndexD);
    documents.isBuildingWorks = includes(PhotoCodes::buildings, standards.Photo);
    documents.lacksIndex = wantsIndex && !documents.index;
    documents.photoTellsWorks = standards.Photo == 1 || (standards.Photo == 2 && !wantsIndex);
    return documents;
}

bool DeliveryDocuments::isOtherEdition(const QString& name, int photo) {
    static const QRegularExpression edition("\\d{6}-\\d{2}$"); // older ones are called by their titles
    // The index codes don't matter here: 土木200406-01 is another edition for photo code 14, but not
    // for code 1, which uses the rows under 0.
    return edition.match(name).hasMatch() && std::ranges::none_of(upperNames, [&](const UpperName& row) {
               return row.photo == rowsOf(photo) && name == QStringView(row.name);
           });
}

QString DeliveryDocuments::faultOf(const StandardSettings& standards) {
    // A choice still to be made comes first, so that the user gets its own message and not the
    // general one.
    if (const QString need = Standards::choiceNeeded(standards); !need.isEmpty()) return need;
    return of(standards).canBeWritten()
               ? QString()
               : "適用している要領・基準(案)の提出データは、このバージョンでは作成できません。";
}

bool DeliveryDocuments::canBeWritten() const {
    const auto hasTable = [](const DocumentFile& file) { return DocumentTable::root(file) != nullptr; };
    // Must come before the tests for tables, since building works are delivered without documents.
    if (isBuildingWorks) return true;
    return hasTable(photo) && !lacksIndex && (!index || hasTable(index)) &&
           (!supplement || hasTable(supplement));
}
