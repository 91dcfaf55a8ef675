#include "mdlLX5RegView.h"

#include "Failure.h"
#include "PhotoItems.h"
#include "basRegCtrlEx.h"
#include "mdlIkFileExifInfo.h"

#include <QList>

#include <algorithm>
#include <array>
#include <bit>
#include <cstring>
#include <span>

// The records are stored as they lie in memory.
static_assert(std::endian::native == std::endian::little);

namespace mdlLX5RegView {
namespace {

enum Alignment { Left, Right, Centred };

// How an item stands in a view before the user changes it. Whether it can be edited and how it is aligned
// never change.
struct Item {
    int size;
    bool isVisible;
    bool isEditable;
    Alignment alignment = Left;
};

constexpr Item listItems[] = {
    {52, true, false, Right},  // シリアル番号
    {120, true, false},        // 写真ファイル名
    {180, false, true},        // 写真ファイル日本語名
    {52, false, false},        // メディア番号
    {60, false, false},        // 写真MIME
    {180, false, true},        // 写真ファイル情報予備
    {70, false, false},        // 写真-大分類
    {70, false, false},        // 写真区分
    {120, false, false},       // 工種
    {120, false, false},       // 種別
    {120, false, false},       // 細別
    {150, true, true},         // 写真タイトル
    {180, false, true},        // 工種区分予備
    {150, true, true},         // 撮影箇所
    {90, true, true},          // 撮影年月日
    {180, false, true},        // 撮影情報予備
    {180, true, true},         // 施工管理値
    {180, false, true},        // 施工管理値予備
    {180, false, true},        // 状況説明予備
    {180, false, true},        // 請負者説明文
    {180, false, true},        // 写真情報予備
    {62, true, true, Centred}, // 代表写真
    {90, true, true, Centred}, // 提出頻度写真
};

constexpr Item paneItems[] = {
    {20, false, false}, {20, false, false}, {20, false, true}, {20, false, false}, {20, false, false},
    {20, false, true},  {20, true, false},  {20, true, false}, {20, true, false},  {20, true, false},
    {20, true, false},  {20, true, true},   {20, false, true}, {20, true, true},   {20, true, true},
    {20, false, true},  {134, true, true},  {20, false, true}, {20, false, true},  {20, false, true},
    {20, false, true},  {20, true, true},   {20, true, true},
};

constexpr Item drawingItems[] = {
    {20, true, false}, {20, true, true}, {20, true, true}, {20, true, false}, {20, true, true},
};

constexpr Item exifItems[] = {
    {90, true, false, Right}, {120, true, false},        {120, true, false},        {120, true, false},
    {90, true, false},        {180, true, false},        {120, true, false},        {120, true, false},
    {150, true, false},       {70, true, false},         {90, true, false, Right},  {150, true, false},
    {180, true, false},       {90, true, false, Right},  {90, true, false, Right},  {90, true, false, Right},
    {90, true, false},        {120, true, false, Right}, {120, true, false, Right}, {120, true, false},
    {120, true, false},       {120, true, false, Right}, {90, true, false, Right},  {90, true, false, Right},
    {90, true, false, Right}, {90, true, false, Right},  {90, true, false, Right},
};

constexpr Item checkItems[] = {
    {240, true, false},        // 内容
    {52, false, false, Right}, // シリアル番号
    {110, true, false},        // 写真ファイル名
    {180, false, true},        // 写真ファイル日本語名
    {52, false, false, Right}, // メディア番号
    {60, false, false},        // 写真MIME
    {180, false, true},        // 写真ファイル情報予備
    {80, true, false},         // 写真-大分類
    {80, true, false},         // 写真区分
    {110, true, false},        // 工種
    {110, true, false},        // 種別
    {110, true, false},        // 細別
    {150, true, true},         // 写真タイトル
    {180, false, true},        // 工種区分予備
    {150, true, true},         // 撮影箇所
    {90, true, true},          // 撮影年月日
    {180, false, true},        // 撮影情報予備
    {180, false, true},        // 施工管理値
    {180, false, true},        // 施工管理値予備
    {180, false, true},        // 状況説明予備
    {180, false, true},        // 請負者説明文
    {180, false, true},        // 写真情報予備
    {62, false, true},         // 代表写真
    {62, false, true},         // 提出頻度写真
};

constexpr Item mediumItems[] = {
    {52, false, false, Right},  // シリアル番号
    {120, true, false},         // 写真ファイル名
    {120, true, false},         // 写真ファイル日本語名
    {52, false, false},         // メディア番号
    {60, false, false},         // 写真MIME
    {180, false, false},        // 写真ファイル情報予備
    {70, false, false},         // 写真-大分類
    {120, true, false},         // 写真区分
    {120, true, false},         // 工種
    {120, true, false},         // 種別
    {120, true, false},         // 細別
    {150, true, false},         // 写真タイトル
    {180, false, false},        // 工種区分予備
    {150, true, false},         // 撮影箇所
    {90, false, false},         // 撮影年月日
    {180, false, false},        // 撮影情報予備
    {180, true, false},         // 施工管理値
    {180, false, false},        // 施工管理値予備
    {180, false, false},        // 状況説明予備
    {180, false, false},        // 請負者説明文
    {180, false, false},        // 写真情報予備
    {62, true, false, Centred}, // 代表写真
    {90, true, false, Centred}, // 提出頻度写真
    {90, false, false},         // 写真整理フラグ
    {90, false, false},         // フィルム番号
    {180, false, false},        // 発注者説明文
};

struct Layout {
    const char* setting;
    std::span<const Item> items;
    int firstCaption;
    const char* section = "Options";
};

constexpr Layout layouts[] = {
    {"ListView", listItems, 2501},
    {"PicInfoView", paneItems, 2501},
    {"DraInfoView", drawingItems, 2551},
    {"ExifView", exifItems, 4000},
    {"CheckPhotoCols", checkItems, 2501, "dtchk"},
    {"MediumView", mediumItems, 2501},
};
constexpr View ownedViews[] = {ListView, PicInfoView, DraInfoView, ExifView}; // by the main program

constexpr const char* commentSettings[] = {"AlbumComment", "ThumbnailComment"};
constexpr int commentItems = 32;
constexpr PhotoItem usuallyPrinted[] = {PhotoItem::Folder3,      PhotoItem::Folder4, PhotoItem::Folder5,
                                        PhotoItem::PicFileTitle, PhotoItem::Place,   PhotoItem::ShootDate,
                                        PhotoItem::KanriText};

// --- records ---------------------------------------------------------------------------------------------

void derive(ViewColumn& column, const Layout& layout) {
    if (column.ID < 0 || column.ID >= int(layout.items.size())) return;
    const Item& item = layout.items[column.ID];
    column.ResID = layout.firstCaption + column.ID;
    column.Editable = item.isEditable ? -1 : 0;
    column.Alignment = item.alignment;
}

QList<ViewColumn> defaultColumns(const Layout& layout) {
    QList<ViewColumn> columns;
    for (const Item& item : layout.items) {
        ViewColumn column;
        column.ID = int(columns.size());
        column.Size = item.size;
        column.Visible = item.isVisible ? -1 : 0;
        derive(column, layout);
        columns << column;
    }
    return columns;
}

QList<CommentItem> defaultComment() {
    QList<CommentItem> items;
    for (int id = 0; id < commentItems; ++id) {
        const bool isPrinted = std::ranges::find(usuallyPrinted, PhotoItem(id)) != std::end(usuallyPrinted);
        items << CommentItem{id, isPrinted ? -1 : 0};
    }
    return items;
}

// Nothing unless the setting has exactly the bytes of the records.
template <typename Record>
QList<Record> stored(const char* section, const char* setting, qsizetype count) {
    const QByteArray bytes = basRegCtrlEx::GetAppSettingBytes(section, setting);
    if (bytes.size() != count * qsizetype(sizeof(Record))) return {};
    QList<Record> records(count);
    std::memcpy(records.data(), bytes.constData(), size_t(bytes.size()));
    return records;
}

template <typename Record>
void store(const char* section, const char* setting, const QList<Record>& records) {
    const auto* bytes = reinterpret_cast<const char*>(records.constData());
    attempt([&] {
        basRegCtrlEx::SaveAppSetting(section, setting,
                                     QByteArray(bytes, records.size() * qsizetype(sizeof(Record))));
    });
}

template <typename Record>
qint64 sum(const QList<Record>& records, qint32 Record::*member) {
    qint64 result = 0;
    for (const Record& record : records)
        result += record.*member;
    return result;
}

template <typename Record>
bool hasEveryId(const QList<Record>& records) {
    return !records.isEmpty() && sum(records, &Record::ID) == records.size() * (records.size() - 1) / 2;
}

template <typename Record>
int countSet(const QList<Record>& records, qint32 Record::*flag) {
    return int(std::ranges::count_if(records, [flag](const Record& record) { return record.*flag != 0; }));
}

// --- the arrays ------------------------------------------------------------------------------------------

struct Settings {
    std::array<QList<ViewColumn>, std::size(layouts)> views;
    std::array<QList<CommentItem>, std::size(commentSettings)> comments;

    Settings() {
        std::ranges::transform(layouts, views.begin(), defaultColumns);
        comments.fill(defaultComment());
    }
};

Settings& settings() {
    static Settings settings;
    return settings;
}

template <typename Record>
Record& at(QList<Record>& records, int position) {
    if (position < 0 || position >= records.size())
        throw Failure(Failure::InvalidCall, QString("No view item at position %1").arg(position));
    return records[position];
}

} // namespace

void LoadViewSettings() {
    std::ranges::for_each(ownedViews, LoadView);
    for (size_t i = 0; i < std::size(commentSettings); ++i) {
        const auto items = stored<CommentItem>("Print", commentSettings[i], commentItems);
        settings().comments[i] = hasEveryId(items) ? items : defaultComment();
    }
}

void SaveViewSettings() {
    std::ranges::for_each(ownedViews, SaveView);
    for (size_t i = 0; i < std::size(commentSettings); ++i)
        store("Print", commentSettings[i], settings().comments[i]);
}

void LoadView(View view) {
    const Layout& layout = layouts[view];
    SetColumns(view, stored<ViewColumn>(layout.section, layout.setting, qsizetype(layout.items.size())));
}

void SaveView(View view) {
    store(layouts[view].section, layouts[view].setting, settings().views[view]);
}

QList<ViewColumn> GetColumns(View view) {
    return settings().views[view];
}

void SetColumns(View view, QList<ViewColumn> columns) {
    const Layout& layout = layouts[view];
    const bool isValid = columns.size() == qsizetype(layout.items.size()) && hasEveryId(columns) &&
                         sum(columns, &ViewColumn::Size) > 0 && sum(columns, &ViewColumn::Visible) != 0;
    for (ViewColumn& column : columns)
        derive(column, layout);
    settings().views[view] = isValid ? columns : defaultColumns(layout);
}

ViewColumn GetColumn(View view, int position) {
    return at(settings().views[view], position);
}

void SetColumn(View view, int position, const ViewColumn& column) {
    at(settings().views[view], position) = column;
}

int GetColumnCount(View view) {
    return int(layouts[view].items.size());
}

int CountVisibleColumns(View view) {
    return countSet(settings().views[view], &ViewColumn::Visible);
}

CommentItem GetCommentItem(Comment comment, int position) {
    return at(settings().comments[comment], position);
}

void SetCommentItem(Comment comment, int position, const CommentItem& item) {
    at(settings().comments[comment], position) = item;
}

int GetCommentItemCount(Comment) {
    return commentItems;
}

int CountUsedCommentItems(Comment comment) {
    return countSet(settings().comments[comment], &CommentItem::Printed);
}

QString GetCaption(View view, int id) {
    if (id < 0 || id >= GetColumnCount(view)) return {};
    if (view == ExifView) // the size isn't one of the shooting data
        return id == 0 ? "ファイルサイズ" : QString::fromUtf16(mdlIkFileExifInfo::Items()[id - 1].caption);
    if (view == DraInfoView)
        return PhotoItems::info(PhotoItem(int(PhotoItem::DraFileName) + id)).captionText();
    if (view != CheckView) return PhotoItems::ofViewId(id)->captionText();
    return id == 0 ? "内容" : PhotoItems::ofViewId(id - 1)->captionText(); // the finding stands first
}

} // namespace mdlLX5RegView
