/*
 * Describes the word lists in one constant table and reads their words from a master. A list's key
 * leads through info to its entry, and read builds its query from the table name there, so a new
 * list needs an entry here before it can be used.
 */
#include "WordLists.h"

#include "Database.h"

#include <algorithm>

using enum basIMEMode::Mode;

static constexpr WordListInfo lists[] = {
    {WordList::Rosen, "tRosen", u"対象水系路線名（河川-路線名等）", {6, 254}, Open},
    {WordList::KojiPlace, "tKojiPlace", u"工事箇所", {6, 128}, Open},
    {WordList::CompCode, "tCompCode", u"請負者コード", {3, 127}, Disabled},
    {WordList::CompName, "tCompName", u"請負者名", {6, 254}, Open},
    {WordList::Shisetsu, "tShisetsu", u"施設名称", {6, 254}, Open},

    {WordList::PicFileTitle,
     "tPicFileTitle",
     u"写真タイトル",
     {6, 80},
     Hiragana,
     u"切削状況 積込状況 廃材運搬 敷均状況 転圧状況 出来形検測"},
    {WordList::DraFileTitle, "tDraFileTitle", u"参考図タイトル", {6, 80}, Hiragana},
    {WordList::FolderNote, "tFolderNote", u"工種区分予備", {6, 40}, Hiragana},
    {WordList::PicFileNote, "tPicFileNote", u"写真ファイル情報予備", {6, 254}, Hiragana},
    {WordList::DraFileNote, "tDraFileNote", u"付加情報予備", {6, 254}, Hiragana},
    {WordList::Place, "tPlace", u"撮影箇所", {6, 128}, Hiragana},
    {WordList::ShootNote, "tShootNote", u"撮影情報予備", {6, 254}, Hiragana},
    {WordList::ManagedNote, "tManagedNote", u"施工管理値予備", {6, 254}, Hiragana},
    {WordList::StateNote, "tStateNote", u"状況説明予備", {6, 254}, Hiragana},
    {WordList::ContractorNote, "tContractorNote", u"請負者説明文", {6, 254}, Hiragana},
    {WordList::PicInfoNote, "tPicInfoNote", u"写真情報予備", {6, 254}, Hiragana},

    {WordList::WordManaged,
     "tWordManaged",
     u"施工管理値接頭語",
     {6, 64},
     Closed,
     u"a B b BL c EL H h L SL T t W"},
    {WordList::WordSokuten,
     "tWordSokuten",
     u"測点接頭語",
     {6, 64},
     Closed,
     u"No. NO. BC EC SP BP EP TP KA KE"},
};

// Splits at each single blank, so a built-in word can't contain one. Without built-in words the
// result is an empty list, not a list with one empty word.
QStringList WordListInfo::builtInWords() const {
    return builtIn ? QString::fromUtf16(builtIn).split(u' ') : QStringList();
}

std::span<const WordListInfo> WordLists::all() {
    return lists;
}

const WordListInfo& WordLists::info(WordList list) {
    // The list must have an entry: the result of the search is dereferenced as it is.
    return *std::ranges::find(lists, list, &WordListInfo::list);
}

QStringList WordLists::read(const Database& master, WordList list) {
    QStringList words;
    // SQL can't bind a table name as a value, so it is put into the text; it comes from the
    // constant table above.
    for (Query row(master, QString("SELECT Name FROM %1 ORDER BY ViewNo").arg(info(list).table)); row.next();)
        words << row.text(0);
    return words;
}
