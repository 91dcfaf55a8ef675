/*
 * Picks the items to show for a photo out of one constant table, in which each row carries the set
 * of standards it holds for. The sets are built from one another at compile time, and
 * PhotoRows::of keeps the rows whose set includes the given standard, in table order. Drawings
 * have a fixed list that doesn't depend on the standard.
 */
#include "PhotoRows.h"

#include "Codes.h"

namespace {

constexpr Codes all = allCodes;
using PhotoCodes::older;
constexpr Codes newer = all & ~older;
// Each set is cut from the one before. A newer code 16 thus gets both flags with ○, while a newer
// code 9 gets KeyFlags with ○ and no row for PresentFlags.
constexpr Codes withFrequency = newer & ~codes(5, 6, 9, 11, 12, 13, 15); // of submission
constexpr Codes voluntaryDate = older | codes(5, 6);
constexpr Codes always = withFrequency & ~codes(16); // where the two flags must be there

constexpr QStringView file = u"写真ファイル情報", folders = u"撮影工種区分", shooting = u"撮影情報",
                      others = u"その他", former = u"旧基準";

// The texts are views of string literals, which live as long as the program; that is why copies of
// a row may be handed out freely.
struct Row {
    Codes standards;
    PhotoRow row;
};
// Where an item has two rows, their sets must not overlap, or it would be listed twice for one
// standard. Rows of one group come out side by side for each standard, and a new row should keep
// that.
constexpr Row rows[] = {
    {all, {PhotoItem::SerialNo, file, u"◎"}},
    {all, {PhotoItem::PicFileName, file, u"◎"}},
    {all, {PhotoItem::PicFileNameJP, file, u"△"}},
    {all, {PhotoItem::MediaNo, file, u"◎"}},
    {older, {PhotoItem::PicFileMIME, file, u"◎"}},
    {older, {PhotoItem::PicFileNote, file, u"△"}},
    {all, {PhotoItem::Folder1, folders, u"◎"}},
    {all, {PhotoItem::Folder2, folders, u"○"}},
    {all, {PhotoItem::Folder3, folders, u"○"}},
    {all, {PhotoItem::Folder4, folders, u"○"}},
    {all, {PhotoItem::Folder5, folders, u"○"}},
    {all, {PhotoItem::PicFileTitle, folders, u"◎"}},
    {all, {PhotoItem::FolderNote, folders, u"△"}},
    {all, {PhotoItem::Place, shooting, u"○"}},
    {voluntaryDate, {PhotoItem::ShootDate, shooting, u"○"}},
    {all & ~voluntaryDate, {PhotoItem::ShootDate, shooting, u"◎"}},
    {older, {PhotoItem::ShootNote, shooting, u"△"}},
    {always, {PhotoItem::KeyFlags, u"代表写真", u"◎"}},
    {newer & ~always, {PhotoItem::KeyFlags, u"代表写真", u"○"}},
    {always, {PhotoItem::PresentFlags, u"提出頻度写真", u"◎"}},
    {withFrequency & ~always, {PhotoItem::PresentFlags, u"提出頻度写真", u"○"}},
    {older, {PhotoItem::KanriText, u"施工管理値情報", u"○"}},
    {newer, {PhotoItem::KanriText, u"施工管理値", u"○"}},
    {older, {PhotoItem::KanriNote, u"施工管理値情報", u"△"}},
    {older, {PhotoItem::StateNote, u"状況説明予備", u"△"}},
    {older, {PhotoItem::ContractorNote, others, u"△"}},
    {newer, {PhotoItem::ContractorNote, u"請負者説明文", u"△"}},
    {older, {PhotoItem::PicInfoNote, others, u"△"}},
    {older, {PhotoItem::OldFlag, former, u"－"}},
    {older, {PhotoItem::OldFilmNo, former, u"－"}},
    {older, {PhotoItem::OldKomaNo, former, u"－"}},
    {older, {PhotoItem::OldOrderNote, former, u"－"}},
};

} // namespace

QList<PhotoRow> PhotoRows::of(int photoStandard) {
    QList<PhotoRow> found;
    for (const Row& each : rows)
        if (includes(each.standards, photoStandard)) found << each.row;
    return found;
}

QList<PhotoRow> PhotoRows::ofDrawings() {
    return {{PhotoItem::DraFileName, {}, u"○"},
            {PhotoItem::DraFileNameJP, {}, u"△"},
            {PhotoItem::DraFileTitle, {}, u"○"},
            {PhotoItem::DraFileMIME, {}, u"○"},
            {PhotoItem::DraFileNote, {}, u"△"}};
}
