/*
 * Moves the title and content fonts of album items between the settings, named set files and the
 * photos of a job. An item is known by its index in allItems(), which the two font lists and the
 * keys in the files share, while the settings go by its font number. load() and save() mirror each
 * other, as do toFile() and fromFile(); applyToPhotos() writes content fonts into the texts and
 * tables that the job already holds.
 */
#include "AlbumFonts.h"

#include "Failure.h"
#include "KanriTables.h"
#include "PhotoItems.h"
#include "ProjectDatabase.h"
#include "QuotedRecords.h"
#include "RichText.h"
#include "RtfText.h"
#include "Text.h"
#include "mdlFontSetting.h"

#include <QHash>

#include <cmath>

using namespace mdlFontSetting;

namespace {

// Exactly one of the two pointers is set: info for a photo item, column for a column of the
// tables.
struct Item {
    QString name;
    int fontNumber;
    const PhotoItemInfo* info = nullptr; // or
    const KanriTables::Column* column = nullptr;
};

// Built at the first call and kept. Files of sets name items by their place here, so a new item
// among the others would shift the fonts of sets that exist; at the end it does not.
const QList<Item>& allItems() {
    static const QList<Item> items = [] {
        QList<Item> items;
        for (const PhotoItemInfo& info : PhotoItems::all()) {
            items << Item{.name = info.captionText(), .fontNumber = info.fontNumber, .info = &info};
            if (info.item != PhotoItem::OldOrderNote) continue; // later ones stand behind the columns
            for (const KanriTables::Column& column : KanriTables::columns)
                items << Item{.name = column.caption, .fontNumber = column.fontNumber, .column = &column};
        }
        return items;
    }();
    return items;
}

bool isOn(const QString& text) {
    if (text.compare(u"true", Qt::CaseInsensitive) == 0) return true;
    return Text::leadingNumber(text) != 0;
}

// Plain text becomes rich text in the font. In rich text each run loses its own font except for
// the strikethrough, which stays as it was.
QString withFont(const QString& rtf, const CFont& font) {
    if (!RichText::isRtf(rtf)) return RichText::fromPlain(rtf, font);
    RtfText text = RtfText::fromRtf(rtf);
    for (RtfText::Run& run : text.runs) {
        const bool isStruck = run.font.Strikethrough;
        run.font = font;
        run.font.Strikethrough = isStruck;
    }
    return text.toRtf();
}

} // namespace

int AlbumFonts::count() {
    return int(allItems().size());
}

QStringList AlbumFonts::itemNames() {
    QStringList names;
    for (const Item& item : allItems())
        names << item.name;
    return names;
}

int AlbumFonts::fontNumber(int item) {
    return allItems()[item].fontNumber;
}

AlbumFonts AlbumFonts::load() {
    AlbumFonts fonts;
    for (int item = 0; item < count(); ++item) {
        const int number = fontNumber(item);
        // Numbers above 50 go through functions of their own; save() has to draw the line at the
        // same number. A font that isn't stored falls back to CFont().
        const auto read = number > 50 ? GetAlbumExtraItemFont : GetAlbumItemFont;
        fonts.titles[item] = read(number, true).value_or(CFont());
        fonts.contents[item] = read(number, false).value_or(CFont());
    }
    return fonts;
}

void AlbumFonts::save() const {
    for (int item = 0; item < count(); ++item) {
        const int number = fontNumber(item);
        const auto write = number > 50 ? SaveAlbumExtraItemFont : SaveAlbumItemFont;
        write(titles[item], number, true);
        write(contents[item], number, false);
    }
}

QByteArray AlbumFonts::toFile(const QString& name) const {
    QuotedRecords::Rows rows{{name}};
    const auto add = [&](const char* key, const QList<CFont>& fonts) {
        const auto flag = [](bool on) { return QString(on ? "True" : "False"); };
        for (int item = 0; item < count(); ++item) {
            const CFont& font = fonts[item];
            QString size = QString::number(font.Size, 'f', 4);
            // Zeros go as far as the point and then the point itself: 10.5000 becomes 10.5, and
            // 10.0000 becomes 10, not 1.
            while (size.endsWith(u'0'))
                size.chop(1);
            if (size.endsWith(u'.')) size.chop(1);
            rows << QStringList{key + QString::number(item),
                                font.Name,
                                size,
                                flag(font.Bold),
                                flag(font.Italic),
                                flag(font.Underline),
                                QString::number(int(font.Color))};
        }
    };
    add("FT", titles);
    add("FD", contents);
    return QuotedRecords::toFile(rows, QuotedRecords::Own);
}

AlbumFonts AlbumFonts::fromFile(const QByteArray& content) {
    const QuotedRecords::Rows rows = QuotedRecords::fromFile(content, QuotedRecords::Own);
    const auto read = [&rows](const char* key, QList<CFont>& fonts) {
        int found = 0;
        for (const QStringList& fields : rows) {
            if (fields.size() < 7 || !fields[0].startsWith(QLatin1String(key))) continue;
            // Counts rows of unknown items too, so a set with more items than there are here still
            // passes the comparison of both counts.
            ++found;
            const int item = fields[0].mid(2).toInt();
            if (item < 0 || item >= count()) continue;
            CFont& font = fonts[item];
            font.Name = fields[1];
            font.Size = std::round(Text::leadingNumber(fields[2]) * 10000) / 10000;
            font.Bold = isOn(fields[3]);
            font.Italic = isOn(fields[4]);
            font.Underline = isOn(fields[5]);
            // toFile() writes the colour as a signed number, so one with the highest bit set comes
            // as a negative one and is turned back here.
            font.Color = unsigned(Text::roundToLong(Text::leadingNumber(fields[6])));
        }
        return found;
    };
    AlbumFonts fonts; // items that are newer than the set keep the usual ones
    // Titles are written before contents, so a file that lost rows at its end has fewer FD rows
    // than FT rows and is refused.
    const int titles = read("FT", fonts.titles), contents = read("FD", fonts.contents);
    if (titles == 0 || titles != contents)
        throw Failure(Failure::InvalidCall, "フォントの設定ファイルが壊れています。");
    return fonts;
}

bool AlbumFonts::isInPhotos(int item) {
    const PhotoItemInfo* info = allItems()[item].info;
    return !info || (*info->rtfColumn && !info->isDrawingItem()); // drawings keep the letters of their titles
}

void AlbumFonts::applyToPhotos(ProjectDatabase& job, const QList<int>& items) const {
    JobTransaction transaction(job);
    const Database& rows = job.RequireConnection();
    // Gathered first, so that each table is written once for all its columns.
    QList<std::pair<CFont KanriTable::*, CFont>> tableFonts;
    for (const int item : items) {
        if (!isInPhotos(item)) continue;
        if (const KanriTables::Column* column = allItems()[item].column) {
            tableFonts << std::pair(column->font, contents[item]);
            continue;
        }
        const QString column = allItems()[item].info->rtfColumn;
        QList<std::pair<int, QString>> texts;
        // Read to the end before the first update, so the query doesn't run over rows that are
        // being changed.
        for (Query text(rows, QString("SELECT PicInfoID, %1 FROM tPicInfo WHERE %1 <> ''").arg(column));
             text.next();)
            texts << std::pair(text.number(0), text.text(1));
        // New for each item, as the font differs between them. An empty value means that the text
        // wasn't converted yet.
        QHash<QString, QString> changed; // photos share many of them
        Query update(rows, QString("UPDATE tPicInfo SET %1 = ? WHERE PicInfoID = ?").arg(column), {"", 0});
        for (const auto& [photo, text] : std::as_const(texts)) {
            QString& now = changed[text];
            if (now.isEmpty()) now = withFont(text, contents[item]);
            update.restart({now, photo});
            update.next();
        }
    }
    if (!tableFonts.isEmpty()) {
        QList<int> ids;
        for (Query id(rows, "SELECT ID FROM tPicInfoTable"); id.next();)
            ids << id.number(0);
        const QHash<int, KanriTable> tables = KanriTables::read(rows, ids);
        for (auto table = tables.cbegin(); table != tables.cend(); ++table) {
            KanriTable changed = *table;
            for (const auto& [column, font] : std::as_const(tableFonts))
                changed.*column = font;
            KanriTables::writeFonts(rows, table.key(), changed);
        }
    }
    // Last, so an exception on the way skips the commit for all items together.
    transaction.commit();
}
