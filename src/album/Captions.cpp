/*
 * Builds the caption of a photo as rich text from the items the user chose. The constructor reads
 * the settings once and keeps the chosen items with their titles and fonts, so a later change of
 * settings needs a new object. of() walks these items, has content() fetch the text of each, and
 * joins the texts with line breaks. content() prefers stored rich text in albums and otherwise
 * turns management values, dates, drawings or plain columns into text.
 */
#include "Captions.h"

#include "Dates.h"
#include "KanriTables.h"
#include "Options.h"
#include "PhotoColumns.h"
#include "basRegCtrlEx.h"
#include "mdlFontSetting.h"
#include "mdlLX5RegView.h"

#include <algorithm>
#include <tuple>

namespace {

bool isOn(const char* setting, bool fallback) {
    return basRegCtrlEx::GetAppSettingLong("Print", setting, fallback) != 0;
}

CFont contentFont(int number, Captions::Flavour flavour) {
    using namespace mdlFontSetting;
    // Numbers up to 50 are looked up among the ordinary item fonts, 51 and above among the extra
    // ones. Where the lookup has no font, a default CFont stands in.
    const bool extra = number > 50;
    if (flavour == Captions::Thumbnail)
        return (extra ? GetThumbnailExtraItemFont(number) : GetThumbnailItemFont(number)).value_or(CFont());
    return (extra ? GetAlbumExtraItemFont(number, false) : GetAlbumItemFont(number, false)).value_or(CFont());
}

CFont titleFont(int number) {
    using namespace mdlFontSetting;
    return (number > 50 ? GetAlbumExtraItemFont(number, true) : GetAlbumItemFont(number, true))
        .value_or(CFont());
}

// The same item of each of the photo's drawings, a line each.
QString textOfDrawings(const PicInfo3& photo, PhotoItem item) {
    // Indexed by the item's distance from DraFileName, so these five must stand in the order of
    // the PhotoItem values.
    static constexpr QString PicInfo3Dra::*members[] = {
        &PicInfo3Dra::DraFileName, &PicInfo3Dra::DraFileNameJP, &PicInfo3Dra::DraFileTitle,
        &PicInfo3Dra::DraFileMIME, &PicInfo3Dra::DraFileNote};
    const auto member = members[int(item) - int(PhotoItem::DraFileName)];
    QString text;
    for (const PicInfo3Dra& drawing : photo.DraFiles) {
        if (item == PhotoItem::DraFileNote && (drawing.*member).isEmpty()) continue; // it has no row
        if (!text.isEmpty()) text += QLatin1String("\r\n");
        text += drawing.*member;
    }
    return text;
}

RtfText plain(QString text, const CFont& font) {
    RtfText content;
    // The pair goes first; replacing the lone \r before it would turn one break into two.
    text.replace(QLatin1String("\r\n"), QLatin1String("\n"));
    text.replace(u'\r', u'\n');
    content.append(text, font);
    return content;
}

const QString PicInfo3::*richTextOf(PhotoItem item) {
    const auto caption = std::ranges::find(PhotoColumns::captions, item, &PhotoColumns::Caption::item);
    return caption == std::end(PhotoColumns::captions) ? nullptr : caption->richText;
}

} // namespace

// m_titleParagraph reads m_titles, so it must stay declared after it. Thumbnails have no titles,
// whatever the settings say.
Captions::Captions(Flavour flavour)
    : m_flavour(flavour),
      m_titles(flavour == Album && isOn("PrtTitle", false)),
      m_titleParagraph(m_titles && isOn("TitleParagraph", true)),
      m_closeBlank(isOn(flavour == Album ? "CloseBlank" : "CloseBlankThum", true)),
      m_kanriTable(Options::isOn(Option::KanriTableUse)),
      m_dateFormat(basRegCtrlEx::GetAppSettingText("Print", "ShootDateFormat", dateFormats()[0])) {
    // One font for each column, in the order of KanriTables::columns, by which managementValues
    // pairs them again.
    for (const KanriTables::Column& column : KanriTables::columns)
        m_tableFonts << contentFont(column.fontNumber, flavour);
    if (m_dateFormat.isEmpty()) m_dateFormat = dateFormats()[0];
    const auto comment = flavour == Album ? mdlLX5RegView::AlbumComment : mdlLX5RegView::ThumbnailComment;
    for (const mdlLX5RegView::CommentItem& chosen : mdlLX5RegView::GetComment(comment)) {
        // The ID becomes a PhotoItem below, so numbers outside the known items are passed over.
        if (!chosen.Printed || chosen.ID < 0 || chosen.ID >= int(PhotoItems::all().size())) continue;
        const PhotoItemInfo& info = PhotoItems::info(PhotoItem(chosen.ID));
        m_items << Item{info.item, info.captionText(), m_titles ? titleFont(info.fontNumber) : CFont(),
                        contentFont(info.fontNumber, flavour)};
    }
}

bool Captions::operator==(const Captions& other) const {
    // The texts remembered in lastRtf and last are left out of the comparison: they depend on the
    // photos served so far, not on the settings.
    const auto whole = [](const Captions& c) {
        const mdlKanriGridMain::Style& table = c.m_kanriStyle;
        return std::tie(c.m_flavour, c.m_titles, c.m_titleParagraph, c.m_closeBlank, c.m_kanriTable,
                        table.order, table.decimals, table.hasTitles, table.hasParentheses, c.m_dateFormat,
                        c.m_tableFonts);
    };
    const auto each = [](const Item& i) { return std::tie(i.item, i.title, i.titleFont, i.font); };
    return whole(*this) == whole(other) && std::ranges::equal(m_items, other.m_items, {}, each, each);
}

QString Captions::of(const PicInfo3& photo) {
    RtfText caption;
    for (Item& item : m_items) {
        if (m_titles) {
            caption.append(item.title + QLatin1String(": "), item.titleFont);
            // Management values can take several lines, so they start below their title even when
            // other texts stand beside theirs.
            if (m_titleParagraph || item.item == PhotoItem::KanriText) caption.append(u"\n", item.titleFont);
        }
        const RtfText text = content(item, photo);
        caption.append(text);
        const bool besideTitle = m_titles && !m_titleParagraph;
        // An empty item goes without a break just when blanks are closed and no title stands on
        // its line. Without titles, the texts "A", "" and "B" give "A\nB" with m_closeBlank and
        // "A\n\nB" without it. A title beside its text has already filled the line, which must
        // then be ended.
        if (!text.text.isEmpty() || !m_closeBlank || besideTitle) caption.append(u"\n", item.font);
    }
    if (caption.text.endsWith(u'\n')) { // nothing follows the last line
        // The runs must cover the text exactly, so the last one gives up a character too, and goes
        // if the break was all it held.
        caption.text.chop(1);
        if (--caption.runs.back().length == 0) caption.runs.pop_back();
    }
    return caption.toRtf();
}

RtfText Captions::content(Item& item, const PicInfo3& photo) const {
    if (m_flavour == Album)
        if (const auto richText = richTextOf(item.item); richText && !(photo.*richText).isEmpty()) {
            // Parsing is repeated only when the stored text differs from that of the photo before.
            // This memory in the item is why of() isn't const.
            if (item.lastRtf != photo.*richText) {
                item.lastRtf = photo.*richText;
                item.last = RtfText::fromRtf(item.lastRtf);
            }
            // Rich text without visible characters falls through to the plain value.
            if (!item.last.text.isEmpty()) return item.last;
        }
    if (item.item == PhotoItem::KanriText) return managementValues(item, photo);
    if (item.item == PhotoItem::ShootDate) return plain(shootDate(photo.ShootDate), item.font);
    if (PhotoItems::info(item.item).isDrawingItem())
        return plain(textOfDrawings(photo, item.item), item.font);
    return plain(PhotoColumns::textOf(photo, item.item), item.font);
}

RtfText Captions::managementValues(const Item& item, const PicInfo3& photo) const {
    // Typed text wins over the table, which is printed only for a photo that has a grid and when
    // the setting allows it.
    if (!mdlKanriGridMain::IsBlankText(photo.KanriText)) return plain(photo.KanriText, item.font);
    if (photo.KanriGridID == 0 || !m_kanriTable) return {};
    // A copy, as the sheet's fonts replace those of the columns while the photo stays as it is.
    KanriTable table = photo;
    if (m_flavour == Thumbnail)
        for (qsizetype column = 0; column < m_tableFonts.size(); ++column)
            table.*KanriTables::columns[column].font = m_tableFonts[column];
    RtfText content;
    for (const RichText::Piece& piece : mdlKanriGridMain::ConvertGridToPieces(table, m_kanriStyle))
        content.append(plain(piece.text, piece.font));
    return content;
}

bool Captions::losesDigits(const PicInfo3& photo) const {
    const bool showsValues =
        std::ranges::any_of(m_items, [](const Item& each) { return each.item == PhotoItem::KanriText; });
    // Without the item, or with neither table nor text to print, no digits can be lost.
    if (!showsValues || (!m_kanriTable && mdlKanriGridMain::IsBlankText(photo.KanriText))) return false;
    return mdlKanriGridMain::LosesDigits(photo.KanriText, photo.KanriRows);
}

QString Captions::shootDate(const QString& stored) const {
    if (stored.isEmpty()) return {};
    const QDate date = QDate::fromString(stored, QStringLiteral("yyyyMMdd"));
    // A text that is no date, such as 20241300 with its month 13, isn't dropped but goes to
    // Dates::hyphenated.
    return date.isValid() ? Dates::format(date, m_dateFormat) : Dates::hyphenated(stored);
}

QList<mdlLX5RegView::CommentItem> Captions::usualItems() {
    QList<mdlLX5RegView::CommentItem> items = mdlLX5RegView::GetDefaultComment();
    // Moves PresentFlags to the end and leaves the others in order: a, PresentFlags, b becomes a,
    // b, PresentFlags.
    std::ranges::stable_partition(items,
                                  [](const auto& item) { return item.ID != int(PhotoItem::PresentFlags); });
    return items;
}

const QStringList& Captions::dateFormats() {
    // The first entry is also what the constructor falls back on, so a new one mustn't be put
    // before it lightly.
    static const QStringList formats{"yyyy-MM-dd", "yyyy-M-d",     "yy-MM-dd",  "yy-M-d",   "MM-dd",
                                     "M-d",        "yyyy/MM/dd",   "yyyy/M/d",  "yy/MM/dd", "yy/M/d",
                                     "MM/dd",      "M/d",          "ge/MM/dd",  "ge/M/d",   "yyyy年M月d日",
                                     "yyyy年M月",  "ggge年M月d日", "ggge年M月", "M月d日"};
    return formats;
}
