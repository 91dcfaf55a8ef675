/*
 * Keeps the header and footer in the application's settings and draws them on pages. load() reads
 * them, draw() turns each line into its text, reports what may surprise the user, and places it.
 * The settings are not part of a job, so "jobs" remembers the names of those they were set up or
 * printed for. tellOfOthers() compares the current job with that list.
 */
#include "PageLines.h"

#include "CPrintManageInfo.h"
#include "Options.h"
#include "PagePainter.h"
#include "Twips.h"
#include "basRegCtrlEx.h"

#include <algorithm>
#include <tuple>

using namespace basRegCtrlEx;

static const QString section = QStringLiteral("Print");
static constexpr double reach = 4; // mm from the paper's edge, as near as printers come

const QStringList& PageLine::kindNames() {
    // The index of a name is its kind, both in the settings and in the list users choose from. The
    // folder tree has to stay last, as HeaderFooterTab cuts it off the end.
    static const QStringList names{
        "(指定しない)",    "1",          "1 / ?",         "1 ページ",
        "1 / ? ページ",    "- 1 -",      "- 1 / ? -",     "(工事名称)",
        "(河川-路線名等)", "(工事箇所)", "(自由記入)...", "(フォルダ構成のツリー)"};
    return names;
}

PageLine PageLine::load(const QString& name) {
    PageLine line;
    // A stored number outside the known kinds is brought to the nearest one, so it can be used as
    // an index into kindNames().
    line.kind =
        std::clamp(GetAppSettingLong(section, name + "Print", Nothing), int(Nothing), int(FolderTree));
    line.freeText = GetAppSettingText(section, name + "FreeText");
    line.position = GetAppSettingDouble(section, name + "Pos", 10);
    line.align = GetAppSettingLong(section, name + "Align", Centre);
    line.font.Name = GetAppSettingText(section, name + "FontName", line.font.Name);
    line.font.Size = GetAppSettingDouble(section, name + "FontSize", 10);
    line.font.Bold = GetAppSettingBool(section, name + "FontBold", false);
    line.font.Italic = GetAppSettingBool(section, name + "FontItalic", false);
    line.font.Underline = GetAppSettingBool(section, name + "FontUnderline", false);
    line.font.Strikethrough = GetAppSettingBool(section, name + "FontStrikethru", false);
    // The colour is stored as a signed number, and the cast gives back the same bits.
    line.font.Color = unsigned(GetAppSettingLong(section, name + "Color", 0));
    return line;
}

void PageLine::save(const QString& name) const {
    const auto store = [&](const char* value, const QVariant& content) {
        // The keys are put together from the line's name and the value's, such as "HeaderPos", and
        // have to match those in load().
        SaveAppSetting(section, name + value, content);
    };
    store("Print", kind);
    store("FreeText", freeText);
    store("Pos", position);
    store("Align", align);
    store("FontName", font.Name);
    store("FontSize", font.Size);
    const auto flag = [](bool on) { return on ? QStringLiteral("True") : QStringLiteral("False"); };
    store("FontBold", flag(font.Bold));
    store("FontItalic", flag(font.Italic));
    store("FontUnderline", flag(font.Underline));
    store("FontStrikethru", flag(font.Strikethrough));
    store("Color", int(font.Color));
}

PageLines PageLines::load() {
    PageLines lines;
    lines.header = PageLine::load("Header");
    lines.footer = PageLine::load("Footer");
    lines.hasFirstNumber = GetAppSettingBool(section, "PageBegin", false);
    lines.firstNumber = GetAppSettingLong(section, "PageBeginCount", 1);
    lines.hasTotal = GetAppSettingBool(section, "PageTotal", false);
    lines.total = GetAppSettingLong(section, "PageTotalCount", 0);
    // The names of the jobs share one setting, one to a line, and keepFor() joins them the same
    // way.
    lines.jobs = GetAppSettingText(section, "PageLinesJob").split(u'\n', Qt::SkipEmptyParts);
    lines.mirrorsEven = Options::isOn(Option::StyleMirror);
    lines.marginLeft = GetAppSettingDouble(section, "MarginLeft", 12.7);
    lines.marginRight = GetAppSettingDouble(section, "MarginRight", 12.7);
    lines.marginTop = GetAppSettingDouble(section, "MarginTop", 12.7);
    lines.marginBottom = GetAppSettingDouble(section, "MarginBottom", 12.7);
    return lines;
}

void PageLines::save(const CPrintManageInfo& info) {
    // Only what the user sets up here counts as a change; margins, mirroring and the list of jobs
    // are left out. The tuple holds references, and the result of load() lives until the
    // comparison is done.
    const auto own = [](const PageLines& lines) {
        return std::tie(lines.header, lines.footer, lines.hasFirstNumber, lines.firstNumber, lines.hasTotal,
                        lines.total);
    };
    // This has to come before the lines are saved, since load() would then find the new values.
    // After a change the list starts again with this job alone. Without one it is left as it is,
    // so saving alone doesn't add a job.
    if (own(*this) != own(load())) {
        jobs.clear();
        keepFor(info);
    }
    header.save("Header");
    footer.save("Footer");
    SaveAppSetting(section, "PageBegin", int(hasFirstNumber));
    SaveAppSetting(section, "PageBeginCount", firstNumber);
    SaveAppSetting(section, "PageTotal", int(hasTotal));
    SaveAppSetting(section, "PageTotalCount", total);
}

void PageLines::keepFor(const CPrintManageInfo& info) {
    // New names go to the end, so the first one stays the job that the lines were set up for,
    // which tellOfOthers() names. Once a job is in the list, it gets no more notices about the
    // settings of another one.
    if (!jobs.contains(info.KojiName)) jobs << info.KojiName;
    SaveAppSetting(section, "PageLinesJob", jobs.join(u'\n'));
}

// What the user has set up for one job is printed in the ledgers of all others.
void PageLines::tellOfOthers(PagePainter& painter, const PageLine& line, int page,
                             const CPrintManageInfo& info) const {
    // This relies on the order of the kinds: those with a page number stand together, from Page to
    // DashesOfTotal.
    const bool isNumber = line.kind >= PageLine::Page && line.kind <= PageLine::DashesOfTotal;
    const bool hasOwnTotal =
        hasTotal && (line.kind == PageLine::PageOfTotal || line.kind == PageLine::PageOfTotalWord ||
                     line.kind == PageLine::DashesOfTotal);
    // The same number as in textOf(). With a first number of 5, page 7 is printed as 11, which is
    // reported when the total is set to 10.
    const int number = hasFirstNumber ? page + firstNumber - 1 : page;
    if (hasOwnTotal && number > total)
        painter.report(
            QString("%1 ページ目：ページ番号が、ページ設定の総ページ数を超えています。").arg(page));
    // The notice about the total above comes for any job, those below only when the current one is
    // not in the list.
    if (jobs.isEmpty() || jobs.contains(info.KojiName)) return;
    const QString job = jobs.first();
    if (line.kind == PageLine::FreeText)
        painter.report(
            QString("ヘッダー・フッターの文字「%1」は、「%2」で設定したものです。").arg(line.freeText, job));
    if (hasOwnTotal || (isNumber && hasFirstNumber))
        painter.report(QString("先頭ページ番号または総ページ数は、「%1」で設定したものです。").arg(job));
}

QString PageLines::textOf(const PageLine& line, int page, int pageCount, const CPrintManageInfo& info) const {
    const QString number = QString::number(hasFirstNumber ? page + firstNumber - 1 : page);
    // A total that is set replaces the count of pages and is not adjusted by the first number.
    const QString all = QString::number(hasTotal ? total : pageCount);
    switch (line.kind) {
    case PageLine::Page:
        return number;
    case PageLine::PageOfTotal:
        return number + " / " + all;
    case PageLine::PageWord:
        return number + " ページ";
    case PageLine::PageOfTotalWord:
        return number + " / " + all + " ページ";
    case PageLine::Dashes:
        return "- " + number + " -";
    case PageLine::DashesOfTotal:
        return "- " + number + " / " + all + " -";
    case PageLine::JobName:
        return info.KojiName;
    case PageLine::River:
        return info.KojiRosen;
    case PageLine::Place:
        return info.KojiPlace;
    case PageLine::FreeText:
        return line.freeText;
    case PageLine::FolderTree:
        return info.Comments;
    default:
        // A kind without text gives an empty one, which draw() skips.
        return {};
    }
}

// A margin for binding moves pages on their paper, by more than their lines are away from its edge. These go
// back as far as they need, into the room that photos leave there.
static QPointF wayOntoPaper(const QRectF& text, const QSizeF& sheet, const QRectF& paper) {
    // Without an area to stay in, nothing is moved.
    if (paper.isEmpty()) return {};
    const auto way = [](double first, double last, double length, double paperFirst, double paperLast) {
        // A line that is set nearer to the edge than printers reach keeps its own distance. In
        // millimetres: text from 6 to 16 on paper that begins at 10 may begin at 10 + 4 = 14, so
        // it moves by 8.
        const double least = paperFirst + std::min(Twips::fromMm(reach), first);
        const double most = paperLast - std::min(Twips::fromMm(reach), length - last);
        // The far end is looked at first; text that stands between both limits stays where it is.
        return last > most ? most - last : std::max(least - first, 0.0);
    };
    return {way(text.left(), text.right(), sheet.width(), paper.left(), paper.right()),
            way(text.top(), text.bottom(), sheet.height(), paper.top(), paper.bottom())};
}

void PageLines::draw(PagePainter& painter, int page, int pageCount, const QSizeF& sheet,
                     const CPrintManageInfo& info) const {
    for (const PageLine* line : {&header, &footer}) {
        const QString text = textOf(*line, page, pageCount, info);
        if (text.isEmpty()) continue;
        tellOfOthers(painter, *line, page, info);
        if (line->kind == PageLine::FolderTree) {
            drawTree(painter, *line, sheet, text);
            continue;
        }
        int align = line->align;
        // Left and right change places on even pages, and the centre stays: 2 - 1 = 1.
        if (mirrorsEven && page % 2 == 0) align = PageLine::Right - align;
        // The margins only say where a text begins, ends or has its middle: a long one runs on to the paper's
        // edge. One of several lines grows away from the edge's distance, towards the edge, too.
        const double distance = Twips::fromMm(line->position);
        const bool isHeader = line == &header;
        const double left = Twips::fromMm(marginLeft), right = Twips::fromMm(marginRight);
        // The header's box ends at the distance from the top and the footer's begins at the
        // distance from the bottom. The text stands against that side.
        QRectF box(0, isHeader ? 0 : sheet.height() - distance, sheet.width(), distance);
        Qt::Alignment side = Qt::AlignHCenter;
        if (align == PageLine::Left) {
            side = Qt::AlignLeft;
            box.setLeft(left);
        } else if (align == PageLine::Right) {
            side = Qt::AlignRight;
            box.setRight(sheet.width() - right);
        } else {
            // Moves the middle to that of the space between the margins. With 30 and 10 mm on a
            // sheet of 210, the box runs from 20 to 210, and its middle is 115, as it is between
            // 30 and 200.
            box.adjust(std::max(left - right, 0.0), 0, -std::max(right - left, 0.0), 0);
        }
        // Where the letters will stand inside the box, worked out only to learn how far it has to
        // move. It has to follow the same alignment as drawText() below.
        QRectF letters({}, PageText::plain(text, line->font).size());
        letters.moveCenter(box.center());
        if (side == Qt::AlignLeft) letters.moveLeft(box.left());
        if (side == Qt::AlignRight) letters.moveRight(box.right());
        isHeader ? letters.moveBottom(box.bottom()) : letters.moveTop(box.top());
        box.translate(wayOntoPaper(letters, sheet, painter.placeToStay()));
        if (!painter.drawText(box, text, line->font, side | (isHeader ? Qt::AlignBottom : Qt::AlignTop)))
            painter.report(isHeader ? "ヘッダーの文字が用紙に収まりません。"
                                    : "フッターの文字が用紙に収まりません。");
    }
}

// The folders take a line each. They stay between the paper's edge and its photos: at the distance that is
// set when they fit there, else as near to the edge as printers reach, in smaller letters if need be.
void PageLines::drawTree(PagePainter& painter, const PageLine& line, const QSizeF& sheet,
                         const QString& text) const {
    constexpr double smallest = 5;
    const bool isHeader = &line == &header;
    // Half a millimetre stays free towards the photos. A margin of 12.7 mm leaves 8.2, and a very
    // small one still counts as 1.
    const double room = Twips::fromMm(std::max((isHeader ? marginTop : marginBottom) - reach - 0.5, 1.0));
    CFont font = line.font;
    PageText lines = PageText::plain(text, font);
    if (lines.size().height() > room) {
        // The size shrinks with the height, and 2 % more in case the lines don't shrink quite as
        // much. A tree of 10.25 mm in a room of 8.2 goes from 10 points to 7.84. At the smallest
        // size it may still be higher than the room.
        font.Size = std::max(smallest, font.Size * room / lines.size().height() * 0.98);
        lines = PageText::plain(text, font);
    }
    const double height = lines.size().height();
    const double edge = Twips::fromMm(reach);
    const double distance = Twips::fromMm(line.position);
    // In millimetres, with a distance of 10 and a tree 8 high: a header would begin at 2, so it is
    // moved down to 4. A footer on a sheet of 297 would begin at 287 and end too near the edge, so
    // it begins at 285.
    const double top = isHeader ? std::max(distance - height, edge)
                                : std::min(sheet.height() - distance, sheet.height() - edge - height);
    painter.drawText(lines, {Twips::fromMm(marginLeft), top});
}
