/*
 * Searches the photos of one or more folders for a text in the chosen items and returns their
 * numbers in order. items() describes what can be searched, conditionOf makes an SQL condition of
 * one item, and find joins the conditions by the place they look in. All of it runs as a single
 * query, in which each photo gets the first place that matches and is sorted by it within its
 * folder.
 */
#include "QuickSearch.h"

#include "Database.h"
#include "Dates.h"
#include "JobFolders.h"
#include "JsonList.h"
#include "PhotoSearch.h"
#include "mdlLXConst.h"

using PhotoSearch::Condition;

// The chosen items are positions in this table, so its order is part of the meaning of a search.
// The array is static, and the returned span stays valid.
std::span<const QuickSearch::Item> QuickSearch::items() {
    static constexpr Item items[] = {
        {"シリアル番号", Item::Photo, "SerialNo"},
        {"写真ファイル名", Item::Photo, "PicFileName"},
        {"写真ファイル日本語名", Item::Photo, "PicFileNameJP"},
        {"写真タイトル", Item::Photo, "PicFileTitle", Item::Text, true},
        {"撮影箇所", Item::Photo, "Place", Item::Text, true},
        {"撮影年月日", Item::Photo, "ShootDate", Item::Date, true},
        {"写真大分類", Item::Photo, "Folder1"},
        {"写真区分", Item::Photo, "Folder2"},
        {"工種", Item::Photo, "Folder3"},
        {"種別", Item::Photo, "Folder4"},
        {"細別", Item::Photo, "Folder5"},
        {"工種区分予備", Item::FolderNote, "Note"},
        {"施工管理値（文字）", Item::Photo, "ManagedVal", Item::Text, true},
        {"施工管理値（表）-項目名", Item::ValueTable, "Komoku"},
        {"施工管理値（表）-設計値", Item::ValueTable, "Sekkei"},
        {"施工管理値（表）-実測値", Item::ValueTable, "Jissoku"},
        {"代表写真", Item::Photo, "KeyFlags", Item::Flag},
        {"提出頻度写真", Item::Photo, "PresentFlags", Item::Flag},
        {"参考図ファイル名", Item::Drawing, "DraFileName"},
        {"参考図ファイル日本語名", Item::Drawing, "DraFileNameJP"},
        {"参考図タイトル", Item::Drawing, "DraFileTitle"},
        {"請負者説明文", Item::Photo, "ContractorNote"},
    };
    return items;
}

static Condition conditionOf(const QuickSearch::Item& item, const QString& text) {
    const QString column = item.column;
    if (item.kind == QuickSearch::Item::Date) {
        const QDate date = Dates::parse(text);
        // A text that isn't a date yields the alternative of no conditions rather than a
        // comparison with an invalid date.
        return date.isValid() ? Condition{column + " = ?", {Dates::stored(date)}} : PhotoSearch::any({});
    }
    if (item.kind == QuickSearch::Item::Flag)
        return text == "0" ? PhotoSearch::isFlagged(column, false) : Condition{column + " = ?", {text}};
    return PhotoSearch::holds(column, text);
}

static QList<int> foldersOf(const Database& job, QuickSearch::Target target, int folder) {
    if (target == QuickSearch::OneFolder) return {folder};
    const int top = target == QuickSearch::AllFolders ? int(mdlLXConst::WholeJob) : folder;
    const QList<int> folders = JobFolders::GetFolderTreeIDs(job, top);
    // A folder for which no tree is found is still searched by itself.
    return folders.isEmpty() ? QList{folder} : folders;
}

QList<int> QuickSearch::find(const Database& job, int folder) const {
    // In the order in which their photos come.
    static const std::pair<Item::Where, const char*> places[] = {
        {Item::Photo, "%1"},
        {Item::ValueTable, "EXISTS (SELECT 1 FROM tPicInfoTableRow WHERE KanriID = ManagedTableID AND (%1))"},
        {Item::FolderNote, "EXISTS (SELECT 1 FROM tPicInfoFolderNote AS notes "
                           "WHERE notes.PicInfoID = tPicInfo.PicInfoID AND (%1))"},
        {Item::Drawing, "EXISTS (SELECT 1 FROM tPicInfoDra AS drawings "
                        "WHERE drawings.PicInfoID = tPicInfo.PicInfoID AND (%1))"},
    };
    QString found;
    QVariantList values;
    // Makes one WHEN for each place that has chosen items. CASE stops at the first that holds, so
    // a photo matching by its title and by a drawing is returned once, as a match of its own
    // record. The values are added in the same order as their question marks.
    for (const auto& [where, sql] : places) {
        QList<Condition> conditions;
        for (const int item : chosen)
            if (items()[size_t(item)].where == where) conditions << conditionOf(items()[size_t(item)], text);
        if (conditions.isEmpty()) continue;
        const Condition either = PhotoSearch::any(conditions);
        found += QString(" WHEN %1 THEN %2").arg(QString(sql).arg(either.sql)).arg(where);
        values << either.values;
    }
    // Without any WHEN the CASE below wouldn't be valid SQL.
    if (found.isEmpty()) return {};

    QList<int> photos;
    // folder.key is the position in the JSON array, so photos come in the order of foldersOf. The
    // CASE has no ELSE and is NULL for a photo that matches nowhere, which the WHERE drops. The
    // folder list is the last question mark and so follows the values of the conditions.
    Query photo(job,
                "SELECT PicInfoID, CASE" + found +
                    " END AS found FROM json_each(?) AS folder CROSS JOIN tPicInfo "
                    "ON FolderID2 = folder.value WHERE found IS NOT NULL "
                    "ORDER BY folder.key, found, ViewNo, PicInfoID",
                values + QVariantList{jsonOf(foldersOf(job, target, folder))});
    while (photo.next())
        photos << photo.number(0);
    return photos;
}
