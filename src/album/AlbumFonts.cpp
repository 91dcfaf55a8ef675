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

constexpr int captionItems = 32;
constexpr struct {
    const char* name;
    CFont KanriTable::*font;
} tableColumns[] = {{"施工管理値表(項目名)", &KanriTable::FontKomoku},
                    {"施工管理値表(設計値)", &KanriTable::FontSekkei},
                    {"施工管理値表(実測値)", &KanriTable::FontJissoku}};

bool isOn(const QString& text) {
    if (text.compare(u"true", Qt::CaseInsensitive) == 0) return true;
    return Text::leadingNumber(text) != 0;
}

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

QStringList AlbumFonts::itemNames() {
    QStringList names;
    for (const PhotoItemInfo& info : PhotoItems::all())
        names << info.captionText();
    for (const auto& column : tableColumns)
        names << column.name;
    return names;
}

int AlbumFonts::fontNumber(int item) {
    return item < captionItems ? PhotoItems::info(PhotoItem(item)).fontNumber() : item - 4;
}

AlbumFonts AlbumFonts::load() {
    AlbumFonts fonts;
    for (int item = 0; item < Count; ++item) {
        const int number = fontNumber(item);
        const auto read = number > 50 ? GetAlbumExtraItemFont : GetAlbumItemFont;
        fonts.titles[size_t(item)] = read(number, true).value_or(CFont());
        fonts.contents[size_t(item)] = read(number, false).value_or(CFont());
    }
    return fonts;
}

void AlbumFonts::save() const {
    for (int item = 0; item < Count; ++item) {
        const int number = fontNumber(item);
        const auto write = number > 50 ? SaveAlbumExtraItemFont : SaveAlbumItemFont;
        write(titles[size_t(item)], number, true);
        write(contents[size_t(item)], number, false);
    }
}

QByteArray AlbumFonts::toFile(const QString& name) const {
    QuotedRecords::Rows rows{{name}};
    const auto add = [&](const char* key, const std::array<CFont, Count>& fonts) {
        const auto flag = [](bool on) { return QString(on ? "True" : "False"); };
        for (int item = 0; item < Count; ++item) {
            const CFont& font = fonts[size_t(item)];
            QString size = QString::number(font.Size, 'f', 4);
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
    AlbumFonts fonts;
    for (int line = 0; line < 2 * Count; ++line) {
        const QStringList fields = rows.value(line + 1);
        if (fields.size() < 7) throw Failure(Failure::InvalidCall, "フォントの設定ファイルが壊れています。");
        CFont& font = line < Count ? fonts.titles[size_t(line)] : fonts.contents[size_t(line - Count)];
        font.Name = fields[1];
        font.Size = std::round(Text::leadingNumber(fields[2]) * 10000) / 10000;
        font.Bold = isOn(fields[3]);
        font.Italic = isOn(fields[4]);
        font.Underline = isOn(fields[5]);
        font.Color = unsigned(Text::roundToLong(Text::leadingNumber(fields[6])));
    }
    return fonts;
}

bool AlbumFonts::isInPhotos(int item) {
    if (item >= captionItems) return true;
    const PhotoItemInfo& info = PhotoItems::info(PhotoItem(item));
    return *info.rtfColumn != 0 && !info.isDrawingItem(); // drawings keep the letters of their titles
}

void AlbumFonts::applyToPhotos(ProjectDatabase& job, const QList<int>& items) const {
    JobTransaction transaction(job);
    const Database& rows = job.RequireConnection();
    QList<int> tableItems;
    for (const int item : items) {
        if (!isInPhotos(item)) continue;
        if (item >= captionItems) {
            tableItems << item;
            continue;
        }
        const QString column = PhotoItems::info(PhotoItem(item)).rtfColumn;
        QList<std::pair<int, QString>> texts;
        for (Query text(rows, QString("SELECT PicInfoID, %1 FROM tPicInfo WHERE %1 <> ''").arg(column));
             text.next();)
            texts << std::pair(text.number(0), text.text(1));
        QHash<QString, QString> changed; // photos share many of them
        Query update(rows, QString("UPDATE tPicInfo SET %1 = ? WHERE PicInfoID = ?").arg(column), {"", 0});
        for (const auto& [photo, text] : std::as_const(texts)) {
            QString& now = changed[text];
            if (now.isEmpty()) now = withFont(text, contents[size_t(item)]);
            update.restart({now, photo});
            update.next();
        }
    }
    if (!tableItems.isEmpty()) {
        QList<int> ids;
        for (Query id(rows, "SELECT ID FROM tPicInfoTable"); id.next();)
            ids << id.number(0);
        const QHash<int, KanriTable> tables = KanriTables::read(rows, ids);
        for (auto table = tables.cbegin(); table != tables.cend(); ++table) {
            KanriTable changed = *table;
            for (const int item : std::as_const(tableItems))
                changed.*tableColumns[item - captionItems].font = contents[size_t(item)];
            KanriTables::writeFonts(rows, table.key(), changed);
        }
    }
    transaction.commit();
}
