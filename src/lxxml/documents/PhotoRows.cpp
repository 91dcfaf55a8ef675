// The photo management file.
#include "DocumentRows.h"

using namespace Cells;
using namespace PhotoCodes;

// Because these codes are joined into the set below, that set needs no second entry for a new one.
// The 撮影情報 group and its 撮影年月日 each have two rows: required for a code in this set, and left out
// when empty for the rest, which can only be among 5, 12 and 16.
static constexpr Codes dated = codes(6, 9, 11, 13, 15) | land2008; // a photo always has its date
// Rows that differ by code split this set between them, and a code should meet one row of each
// name. For the two flags the split is land2008, marked without land2008, and the rest without
// marked. That holds only while land2008 lies within marked; a code of land2008 outside it would
// meet both the first and the last row.
static constexpr Codes all = codes(5, 12, 16) | dated;

// Keeps rule 21 the same for both rows of 代表写真 that check it; only the severity of a missing flag
// and the list of allowed values differ. The list for codes outside land2008 ends with a bar.
static constexpr ElementRule representative(ElementRule::Severity missing, const char16_t* values) {
    return means(ElementRule::Representative,
                 only(values, single(21, "KeyFlags", DecimalDigits, 1, missing)));
}
// Built like the rule above, but wrapped in last as well. Its number 25 follows the highest one in
// the table instead of its place there, so numbers must not be read as positions.
static constexpr ElementRule submitted(ElementRule::Severity missing, const char16_t* values) {
    return means(ElementRule::Submitted,
                 last(only(values, single(25, "PresentFlags", DecimalDigits, 1, missing))));
}

// The first number is the depth, and a row belongs to the nearest row above it with a smaller one:
// 写真ファイル名 (3) lies in 写真ファイル情報 (2), that in 写真情報 (1), and that in photodata (0). Moving a row can
// therefore change its parent. After the depth come the codes the row holds for, the element name,
// how often it may occur, where its value comes from and how it is checked. Rows that share a name
// and a check, such as both 撮影年月日, share the number too.
static constexpr DocumentRow rows[] = {
    {0, all, u"photodata", Once, group, known},

    {1, all, u"基礎情報", Once, group, part("Contents")},
    {2, all, u"写真フォルダ名", Once, constant(u"PHOTO/PIC"),
     only(u"PHOTO/PIC", single(1, always, UpperHalfWidth, 127))},
    {2, all, u"参考図フォルダ名", AtMostOnce, drawingFolder(u"PHOTO/DRA"), folder(2, u"PHOTO/DRA")},
    {2, all, u"適用要領基準", Once, special(ElementSource::StandardName), single(3, always, MixedText, 60)},

    {1, all, u"写真情報", AnyNumber, records("tPicInfo"), part("Contents")},
    {2, all, u"写真ファイル情報", Once, group, part(always)},
    {3, all, u"シリアル番号", Once, column("SerialNo"),
     means(ElementRule::SerialNumber, single(4, always, DecimalDigits, 7))},
    {3, all, u"写真ファイル名", Once, column("PicFileName"), single(5, always, UpperAlphanumeric, 12),
     PhotoFile},
    {3, all, u"写真ファイル日本語名", AtMostOnce, filled("PicFileNameJP"), voluntary(6, MixedText, 254)},
    {3, all, u"メディア番号", Once, special(ElementSource::MediaNumber, "MediaNo"),
     means(ElementRule::Medium, single(7, always, DecimalDigits, 8))},

    // Which texts the classification may have is told by the entry guide of the check.
    {2, all, u"撮影工種区分", Once, group, part("Bunrui PicTitle")},
    {3, all, u"写真-大分類", Once, column("Folder1"),
     means(ElementRule::MajorClass, single(8, "Bunrui", MixedText, 16))},
    {3, all, u"写真区分", AtMostOnce, filled("Folder2"),
     means(ElementRule::PhotoClass, single(9, "Kubun", MixedText, 254))},
    {3, all, u"工種", AtMostOnce, filled("Folder3"),
     means(ElementRule::FirstLevel, single(10, "", MixedText, 254, Notice))},
    {3, all, u"種別", AtMostOnce, filled("Folder4"),
     means(ElementRule::SecondLevel, single(11, "", MixedText, 254, Notice))},
    {3, all, u"細別", AtMostOnce, filled("Folder5"),
     means(ElementRule::ThirdLevel, single(12, "", MixedText, 254, Notice))},
    {3, all, u"写真タイトル", Once, column("PicFileTitle"), single(13, "PicTitle", MixedText, 254)},
    {3, all, u"工種区分予備", AnyNumber, texts("tPicInfoFolderNote", "Note"), list(14, "", MixedText, 254)},

    {2, all, u"付加情報", AnyNumber, records("tPicInfoDra"), part()},
    {3, all, u"参考図ファイル名", AtMostOnce, filled("DraFileName"),
     single(15, always, UpperAlphanumeric, 12), DrawingFile},
    {3, all, u"参考図ファイル日本語名", AtMostOnce, filled("DraFileNameJP"), voluntary(16, MixedText, 254)},
    {3, all, u"参考図タイトル", AtMostOnce,
     special(ElementSource::Column, "DraFileTitle", ElementSource::WithDrawing),
     single(17, "DraTitle", MixedText, 254)},
    {3, all, u"付加情報予備", AnyNumber, texts("tPicInfoDraNote", "Note"), list(18, "", MixedText, 254)},

    {2, dated, u"撮影情報", Once, group, part("Place ShootDate", Notice)},
    {2, all & ~dated, u"撮影情報", AtMostOnce, filledGroup, part("Place ShootDate", Notice)},
    {3, all, u"撮影箇所", AtMostOnce, filled("Place"), single(19, "Place", MixedText, 128, Notice)},
    {3, dated, u"撮影年月日", Once, column("ShootDate"),
     means(ElementRule::ShootDate, single(20, "ShootDate", DateCharacters, 10)), HyphenDate},
    {3, all & ~dated, u"撮影年月日", AtMostOnce, filled("ShootDate"),
     means(ElementRule::ShootDate, single(20, "ShootDate", DateCharacters, 10)), HyphenDate},

    {2, land2008, u"代表写真", Once, special(ElementSource::Flag, "KeyFlags"),
     representative(Warning, u"1|0")},
    {2, land2008, u"提出頻度写真", Once, special(ElementSource::Flag, "PresentFlags"),
     submitted(Warning, u"1|0")},
    {2, marked & ~land2008, u"代表写真", Once, special(ElementSource::Mark, "KeyFlags"),
     representative(Notice, u"1|0|")},
    {2, marked & ~land2008, u"提出頻度写真", Once, special(ElementSource::Mark, "PresentFlags"),
     submitted(Notice, u"1|0|")},
    {2, all & ~marked, u"代表写真", AtMostOnce,
     special(ElementSource::Mark, "KeyFlags", ElementSource::WhenFilled), known},
    {2, all & ~marked, u"提出頻度写真", AtMostOnce, onlyRead("PresentFlags"), known},
    {2, all, u"施工管理値", AtMostOnce,
     special(ElementSource::ManagementValues, "ManagedVal", ElementSource::WhenFilled),
     single(22, "KanriText", MixedText, 254, Notice)},
    {2, all, u"請負者説明文", AtMostOnce, filled("ContractorNote"), voluntary(23, MixedText, 254)},

    {1, all, u"ソフトメーカ用TAG", AnyNumber, onlyRead("tPicInfoSoft", "SoftMakerTag"),
     list(24, "", MixedText, 254)},
};

// The span only points at the static table, so it stays valid for the whole run and nothing is
// copied.
std::span<const DocumentRow> photoRows() {
    return rows;
}
