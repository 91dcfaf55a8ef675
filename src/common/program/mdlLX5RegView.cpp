/*
 * Keeps the column layouts of seven views in memory, reads and writes them as raw records in the
 * settings, and does the same for the item lists of two printed captions, which aren't held in
 * memory. Constant tables give each view its default columns; layoutOf joins them with ids,
 * captions and the names of the settings. Loading passes the stored records through SetColumns,
 * which repairs or replaces them. Saving compares the present columns with those last loaded or
 * saved, so a view has to be loaded before it is saved.
 */
#include "mdlLX5RegView.h"

#include "Failure.h"
#include "PhotoItems.h"
#include "basRegCtrlEx.h"
#include "mdlIkFileExifInfo.h"

#include <QList>

#include <algorithm>
#include <bit>
#include <map>
#include <span>
#include <utility>

// The records are stored as they lie in memory.
static_assert(std::endian::native == std::endian::little);

namespace mdlLX5RegView {
namespace {

// These go into ViewColumn::Alignment as numbers, so the order has to stay Left 0, Right 1,
// Centred 2.
enum Alignment { Left, Right, Centred };

// How a column stands in a view before the user changes it. Whether it can be edited and how it is aligned
// never change.
struct Look {
    int size;
    bool isVisible;
    bool isEditable;
    Alignment alignment = Left;
};

// Names the item, not its id: photoColumns looks the id up in PhotoItems, so a line can move
// within a table without changing what stored records mean.
struct PhotoColumn {
    PhotoItem item;
    Look look;
};
using I = PhotoItem;

// The order of the lines is the default order of the columns. It counts while nothing valid is
// stored, and for the columns that complete() appends to older records.
constexpr PhotoColumn listColumns[] = {
    {I::SerialNo, {52, true, false, Right}},
    {I::PicFileName, {120, true, false}},
    {I::PicFileNameJP, {180, false, true}},
    {I::MediaNo, {52, false, false}},
    {I::PicFileMIME, {60, false, false}},
    {I::PicFileNote, {180, false, true}},
    {I::Folder1, {70, false, false}},
    {I::Folder2, {70, false, false}},
    {I::Folder3, {120, false, false}},
    {I::Folder4, {120, false, false}},
    {I::Folder5, {120, false, false}},
    {I::PicFileTitle, {150, true, true}},
    {I::FolderNote, {180, false, true}},
    {I::Place, {150, true, true}},
    {I::ShootDate, {90, true, true}},
    {I::ShootNote, {180, false, true}},
    {I::KanriText, {180, true, true}},
    {I::KanriNote, {180, false, true}},
    {I::StateNote, {180, false, true}},
    {I::ContractorNote, {180, false, true}},
    {I::PicInfoNote, {180, false, true}},
    {I::KeyFlags, {62, true, true, Centred}},
    {I::PresentFlags, {90, true, true, Centred}},
};

// Each item starts with size 20 except KanriText, which gets 134. The five folder items are
// visible here from the start, while the photo list hides them.
constexpr PhotoColumn paneColumns[] = {
    {I::SerialNo, {20, false, false}},     {I::PicFileName, {20, false, false}},
    {I::PicFileNameJP, {20, false, true}}, {I::MediaNo, {20, false, false}},
    {I::PicFileMIME, {20, false, false}},  {I::PicFileNote, {20, false, true}},
    {I::Folder1, {20, true, false}},       {I::Folder2, {20, true, false}},
    {I::Folder3, {20, true, false}},       {I::Folder4, {20, true, false}},
    {I::Folder5, {20, true, false}},       {I::PicFileTitle, {20, true, true}},
    {I::FolderNote, {20, false, true}},    {I::Place, {20, true, true}},
    {I::ShootDate, {20, true, true}},      {I::ShootNote, {20, false, true}},
    {I::KanriText, {134, true, true}},     {I::KanriNote, {20, false, true}},
    {I::StateNote, {20, false, true}},     {I::ContractorNote, {20, false, true}},
    {I::PicInfoNote, {20, false, true}},   {I::KeyFlags, {20, true, true}},
    {I::PresentFlags, {20, true, true}},
};

constexpr PhotoColumn drawingColumns[] = {
    {I::DraFileName, {20, true, false}}, {I::DraFileNameJP, {20, true, true}},
    {I::DraFileTitle, {20, true, true}}, {I::DraFileMIME, {20, true, false}},
    {I::DraFileNote, {20, true, true}},
};

// The ids of these are one higher than in the other views, because id 0 of this view is the column
// 内容, which belongs to no photo item.
constexpr PhotoColumn checkColumns[] = {
    {I::SerialNo, {52, false, false, Right}}, {I::PicFileName, {110, true, false}},
    {I::PicFileNameJP, {180, false, true}},   {I::MediaNo, {52, false, false, Right}},
    {I::PicFileMIME, {60, false, false}},     {I::PicFileNote, {180, false, true}},
    {I::Folder1, {80, true, false}},          {I::Folder2, {80, true, false}},
    {I::Folder3, {110, true, false}},         {I::Folder4, {110, true, false}},
    {I::Folder5, {110, true, false}},         {I::PicFileTitle, {150, true, true}},
    {I::FolderNote, {180, false, true}},      {I::Place, {150, true, true}},
    {I::ShootDate, {90, true, true}},         {I::ShootNote, {180, false, true}},
    {I::KanriText, {180, false, true}},       {I::KanriNote, {180, false, true}},
    {I::StateNote, {180, false, true}},       {I::ContractorNote, {180, false, true}},
    {I::PicInfoNote, {180, false, true}},     {I::KeyFlags, {62, false, true}},
    {I::PresentFlags, {62, false, true}},
};

// Serves both MediumView and FoundView, which keep their records under separate settings.
// SetColumns looks up the file name through MediumView for both, so the two have to go on sharing
// their ids.
constexpr PhotoColumn mediumColumns[] = {
    {I::SerialNo, {52, false, false, Right}},
    {I::PicFileName, {120, true, false}},
    {I::PicFileNameJP, {120, true, false}},
    {I::MediaNo, {52, false, false}},
    {I::PicFileMIME, {60, false, false}},
    {I::PicFileNote, {180, false, false}},
    {I::Folder1, {70, false, false}},
    {I::Folder2, {120, true, false}},
    {I::Folder3, {120, true, false}},
    {I::Folder4, {120, true, false}},
    {I::Folder5, {120, true, false}},
    {I::PicFileTitle, {150, true, false}},
    {I::FolderNote, {180, false, false}},
    {I::Place, {150, true, false}},
    {I::ShootDate, {90, false, false}},
    {I::ShootNote, {180, false, false}},
    {I::KanriText, {180, true, false}},
    {I::KanriNote, {180, false, false}},
    {I::StateNote, {180, false, false}},
    {I::ContractorNote, {180, false, false}},
    {I::PicInfoNote, {180, false, false}},
    {I::KeyFlags, {62, true, false, Centred}},
    {I::PresentFlags, {90, true, false, Centred}},
    {I::OldFlag, {90, false, false}},
    {I::OldFilmNo, {90, false, false}},
    {I::OldOrderNote, {180, false, false}},
};

// The size of the file, then the shooting data in their order.
constexpr Look exifColumns[] = {
    {90, true, false, Right}, {120, true, false},        {120, true, false},        {120, true, false},
    {90, true, false},        {180, true, false},        {120, true, false},        {120, true, false},
    {150, true, false},       {70, true, false},         {90, true, false, Right},  {150, true, false},
    {180, true, false},       {90, true, false, Right},  {90, true, false, Right},  {90, true, false, Right},
    {90, true, false},        {120, true, false, Right}, {120, true, false, Right}, {120, true, false},
    {120, true, false},       {120, true, false, Right}, {90, true, false, Right},  {90, true, false, Right},
    {90, true, false, Right}, {90, true, false, Right},  {90, true, false, Right},
};

struct Column {
    int id;                    // by which settings know it
    const PhotoItemInfo* item; // null for others than items of photos
    QString caption;
    Look look;
};

struct Layout {
    const char* setting;
    QList<Column> columns;
    // The ResID of id 0; that of id n is n higher, so id 3 of the photo list has 2504.
    int firstCaption;
    const char* section = "Options";
};

// An item whose viewId is 4 gets id 4, or 5 when firstId is 1.
QList<Column> photoColumns(std::span<const PhotoColumn> items, int firstId = 0) {
    QList<Column> columns;
    for (const auto& [item, look] : items) {
        // The column keeps a pointer to this entry, so PhotoItems has to hold it for as long as
        // the layouts live.
        const PhotoItemInfo& info = PhotoItems::info(item);
        columns << Column{firstId + info.viewId, &info, info.captionText(), look};
    }
    return columns;
}

QList<Column> shootingData() {
    QList<Column> columns;
    for (const Look& look : exifColumns) {
        const int id = int(columns.size());
        // The size of the file isn't among the Exif items, so id n takes the caption of item n -
        // 1. With 27 looks in the table, Items() has to supply at least 26 entries, in the same
        // order.
        const char16_t* caption = id == 0 ? u"ファイルサイズ" : mdlIkFileExifInfo::Items()[id - 1].caption;
        columns << Column{id, nullptr, QString::fromUtf16(caption), look};
    }
    return columns;
}

// Built at the first call and constant from then on, so references and pointers into it stay
// valid. For a view without an entry, at() throws std::out_of_range: a new View value needs a line
// here and one in views().
const Layout& layoutOf(View view) {
    static const std::map<View, Layout> layouts{
        {ListView, {"ListView", photoColumns(listColumns), 2501}},
        {PicInfoView, {"PicInfoView", photoColumns(paneColumns), 2501}},
        {DraInfoView, {"DraInfoView", photoColumns(drawingColumns), 2551}},
        {ExifView, {"ExifView", shootingData(), 4000}},
        {CheckView,
         {"CheckPhotoCols",
          QList<Column>{{0, nullptr, "内容", {240, true, false}}} + photoColumns(checkColumns, 1), 2501,
          "dtchk"}},
        {MediumView, {"MediumView", photoColumns(mediumColumns), 2501}},
        {FoundView, {"MediumFoundView", photoColumns(mediumColumns), 2501}},
    };
    return layouts.at(view);
}
// LoadViewSettings and SaveViewSettings leave CheckView, MediumView and FoundView alone.
constexpr View ownedViews[] = {ListView, PicInfoView, DraInfoView, ExifView}; // by the main program

// Indexed by Comment, so the order has to be that of the enum.
constexpr const char* commentSettings[] = {"AlbumComment", "ThumbnailComment"};
// Only membership counts here; the order of a default caption comes from PhotoItems::all().
constexpr PhotoItem usuallyPrinted[] = {PhotoItem::Folder3,      PhotoItem::Folder4, PhotoItem::Folder5,
                                        PhotoItem::PicFileTitle, PhotoItem::Place,   PhotoItem::ShootDate,
                                        PhotoItem::KanriText};

// --- records ---------------------------------------------------------------------------------------------

QList<ViewColumn> defaultColumns(View view) {
    const Layout& layout = layoutOf(view);
    QList<ViewColumn> columns;
    for (const auto& [id, item, caption, look] : layout.columns)
        columns << ViewColumn{.ID = id,
                              .ResID = layout.firstCaption + id,
                              .Size = look.size,
                              .Visible = look.isVisible ? -1 : 0,
                              .Editable = look.isEditable ? -1 : 0,
                              .Alignment = look.alignment};
    return columns;
}

// Nothing unless the setting has whole records.
template <typename Record>
QList<Record> stored(const char* section, const char* setting) {
    const QByteArray bytes = basRegCtrlEx::GetAppSettingBytes(section, setting);
    // A ViewColumn takes 28 bytes and a CommentItem 12. For columns, 56 bytes give two records,
    // while 60 leave a remainder and give none. Zero bytes pass this test and give an empty list,
    // which complete() then refuses.
    if (bytes.size() % qsizetype(sizeof(Record)) != 0) return {};
    QList<Record> records(bytes.size() / qsizetype(sizeof(Record)));
    // The bytes are copied into records that exist already, since a byte array needn't be aligned
    // for a Record.
    std::copy_n(bytes.constData(), bytes.size(), reinterpret_cast<char*>(records.data()));
    return records;
}

// The members' order and sizes are the storage format. A member more or less changes the length of
// a record, and stored() would then refuse or misread what is in the settings; Reserved is written
// along with the rest.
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
    // Stored sizes can be any 32-bit numbers, so their total may not fit into a qint32.
    qint64 result = 0;
    for (const Record& record : records)
        result += record.*member;
    return result;
}

// Items that are newer than the stored records come last. False when an item is there twice or unknown.
template <typename Record>
bool complete(QList<Record>& records, QList<Record> usual) {
    // Without this, a missing setting would count as a valid list to which every item is new, and
    // the caller would not fall back on its default.
    if (records.isEmpty()) return false;
    // Each record strikes its id from `usual`, which is a copy. An id that strikes nothing came
    // before or is unknown. With the usual ids 1, 2, 3 and the records 3, 1, only 2 is left over,
    // and the result is 3, 1, 2.
    for (const Record& record : std::as_const(records))
        if (!usual.removeIf([&record](const Record& each) { return each.ID == record.ID; })) return false;
    // Comes after all records have passed, so a refused list is returned unchanged.
    records << usual;
    return true;
}

// --- the views in memory ----------------------------------------------------------------------------------

struct Columns {
    // Has each id of the layout exactly once after SetColumns; GetColumnCount and the positions
    // depend on it.
    QList<ViewColumn> now;
    QList<ViewColumn> stored; // as last loaded or saved here
};

// Each view starts with its defaults, so columns can be read before anything is loaded. `stored`
// starts empty and so differs from `now`: a SaveView ahead of the first LoadView would write the
// defaults over the user's settings.
std::map<View, Columns>& views() {
    static std::map<View, Columns> all = [] {
        std::map<View, Columns> columns;
        for (const View view :
             {ListView, PicInfoView, DraInfoView, ExifView, CheckView, MediumView, FoundView})
            columns[view] = {defaultColumns(view), {}};
        return columns;
    }();
    return all;
}

// Gives a reference into the list, through which SetColumn assigns. The position is tested here
// because operator[] of QList merely asserts it.
template <typename Record>
Record& at(QList<Record>& records, int position) {
    if (position < 0 || position >= records.size())
        throw Failure(Failure::InvalidCall, QString("No view item at position %1").arg(position));
    return records[position];
}

} // namespace

void LoadViewSettings() {
    std::ranges::for_each(ownedViews, LoadView);
}

void SaveViewSettings() {
    std::ranges::for_each(ownedViews, SaveView);
}

void LoadView(View view) {
    SetColumns(view, stored<ViewColumn>(layoutOf(view).section, layoutOf(view).setting));
    // Taken from the repaired columns, not from the raw records, so a repair alone doesn't count
    // as a change and is written only along with a later one.
    views()[view].stored = views()[view].now;
}

void SaveView(View view) {
    Columns& columns = views()[view];
    // Lists compare in order and field by field, so a moved column is a change just as a resized
    // one is.
    if (columns.now == columns.stored) return;
    store(layoutOf(view).section, layoutOf(view).setting, columns.now);
    columns.stored = columns.now;
}

QList<ViewColumn> GetColumns(View view) {
    return views()[view].now;
}

bool BeginsWithFileName(View view) {
    return view == MediumView || view == FoundView;
}

// Keeps the order, sizes and visibility that it is given, and takes captions, editing and
// alignment from the layout, so that old records can't bring back outdated ones. A list that can't
// be used is replaced as a whole, without an error. Only memory changes; SaveView does the
// writing.
void SetColumns(View view, QList<ViewColumn> columns) {
    const QList<ViewColumn> usual = defaultColumns(view);
    const bool isOfMedium = BeginsWithFileName(view);
    // Fails when all sizes are 0 or no column is marked visible. The viewer's two views needn't
    // pass: further down, their zero sizes get the default and the file name is made visible.
    const bool isSeen = sum(columns, &ViewColumn::Size) > 0 && sum(columns, &ViewColumn::Visible) != 0;
    if (!(isOfMedium || isSeen) || !complete(columns, usual)) columns = usual;
    for (ViewColumn& column : columns) {
        // Dereferenced without a check, as the id is sure to be found: complete() lets only ids of
        // `usual` through, and otherwise the columns are `usual` itself.
        const ViewColumn& own = *std::ranges::find(usual, column.ID, &ViewColumn::ID);
        column.ResID = own.ResID;
        column.Editable = own.Editable;
        column.Alignment = own.Alignment;
        if (isOfMedium && column.Size == 0) column.Size = own.Size;
    }
    if (isOfMedium) {
        const auto isName = [](const ViewColumn& column) {
            const PhotoItemInfo* info = GetPhotoItem(MediumView, column.ID);
            return info && info->item == PhotoItem::PicFileName;
        };
        const auto name = std::ranges::find_if(columns, isName);
        // Other columns have -1 when shown. Visibility has to be compared with 0, as
        // CountVisibleColumns does, and not with -1.
        name->Visible = 1;
        // Brings the name to the front and keeps the order of the rest: A, B, name, C becomes
        // name, A, B, C.
        std::rotate(columns.begin(), name, name + 1);
    }
    views()[view].now = columns;
}

ViewColumn GetColumn(View view, int position) {
    return at(views()[view].now, position);
}

// Stores the record as it is, without the repairs of SetColumns, so the caller has to keep the ID
// that belongs to the position.
void SetColumn(View view, int position, const ViewColumn& column) {
    at(views()[view].now, position) = column;
}

int GetColumnCount(View view) {
    return int(layoutOf(view).columns.size());
}

int CountVisibleColumns(View view) {
    return int(std::ranges::count_if(views()[view].now,
                                     [](const ViewColumn& column) { return column.Visible != 0; }));
}

QList<CommentItem> GetComment(Comment comment) {
    auto items = stored<CommentItem>("Print", commentSettings[comment]);
    // CompleteComment works on `items` in place, so a valid older list is returned with the newer
    // items at its end.
    return CompleteComment(items) ? items : GetDefaultComment();
}

void SaveComment(Comment comment, const QList<CommentItem>& items) {
    store("Print", commentSettings[comment], items);
}

QList<CommentItem> GetDefaultComment() {
    QList<CommentItem> items;
    for (const PhotoItemInfo& info : PhotoItems::all()) {
        const bool isPrinted = std::ranges::find(usuallyPrinted, info.item) != std::end(usuallyPrinted);
        items << CommentItem{info.number(), isPrinted ? -1 : 0};
    }
    return items;
}

bool CompleteComment(QList<CommentItem>& items) {
    // The defaults serve here as the set of known items. Printed is cleared before complete()
    // appends the missing ones; otherwise a new item that is usually printed, such as Place, would
    // turn up in a caption that the user has already arranged.
    QList<CommentItem> usual = GetDefaultComment();
    for (CommentItem& item : usual)
        item.Printed = 0;
    return complete(items, usual);
}

// The result points into the constant layout, not into the columns in memory, so loading or
// SetColumns doesn't invalidate it.
static const Column* find(View view, int id) {
    const QList<Column>& columns = layoutOf(view).columns;
    const auto found = std::ranges::find(columns, id, &Column::id);
    return found == columns.end() ? nullptr : &*found;
}

QString GetCaption(View view, int id) {
    const Column* column = find(view, id);
    return column ? column->caption : QString();
}

const PhotoItemInfo* GetPhotoItem(View view, int id) {
    const Column* column = find(view, id);
    return column ? column->item : nullptr;
}

} // namespace mdlLX5RegView
