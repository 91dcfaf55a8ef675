/*
 * Computes the geometry of thumbnail sheets in millimetres and keeps their style in the settings
 * and in set files. Cell sizes follow from paper, binding, margins and counts, and fittedInto()
 * then shrinks the photo, comment and blanks to that cell. load() and save() use named settings,
 * where an unusable number gives way to a default. Set files have records without names, so
 * toFile() and fromFile() must agree on their order; fromFile() starts from an existing style and
 * overwrites what the file holds.
 */
#include "ThumbnailStyle.h"

#include "Captions.h"
#include "Failure.h"
#include "QuotedRecords.h"
#include "Text.h"
#include "basRegCtrlEx.h"
#include "mdlFontSetting.h"

#include <algorithm>
#include <cmath>

using mdlLX5RegView::CommentItem;
using namespace basRegCtrlEx;

namespace {

const QString section = QStringLiteral("Print");

struct Paper {
    const char* name;
    double shortSide, longSide;
};
// The paper index in settings and set files picks a row here, and names() lists the rows in this
// order, so rows must not change places. The shorter side comes first.
constexpr Paper papers[] = {
    {"A3", 297, 420}, {"A4", 210, 297}, {"A5", 148, 210}, {"B4", 257, 364}, {"B5", 182, 257}};

// A value below the least is replaced by the fallback, not raised to the least: with a least of 1
// and a fallback of 32.9, a stored 0.5 gives 32.9.
double length(const char* name, double fallback, double least = 0) {
    const double value = GetAppSettingDouble(section, name, fallback);
    return value >= least ? value : fallback;
}
// Keeps columns and rows from 1 to 99. A zero would make cellSize() divide by zero.
int count(const char* name, int fallback) {
    const int value = GetAppSettingLong(section, name, fallback);
    return value >= 1 && value <= 99 ? value : fallback;
}
int choice(const char* name, int last, int fallback = 0) {
    const int value = GetAppSettingLong(section, name, fallback);
    return value >= 0 && value <= last ? value : fallback;
}

// A width of zero or less gives way to the fallback's. The colour starts at 0 whatever the
// fallback has.
ThumbnailLine loadLine(const QString& name, const ThumbnailLine& fallback) {
    const double width = GetAppSettingDouble(section, name + "Width", fallback.width);
    return {GetAppSettingLong(section, name, fallback.isPrinted) > 0, width > 0 ? width : fallback.width,
            unsigned(GetAppSettingLong(section, name + "Color", 0))};
}
void saveLine(const QString& name, const ThumbnailLine& line) {
    SaveAppSetting(section, name, int(line.isPrinted));
    SaveAppSetting(section, name + "Width", line.width);
    SaveAppSetting(section, name + "Color", int(line.color));
}

// Seven significant digits keep rounding noise out of the stored text: 12.7 stays "12.7".
QString numberText(double value) {
    return QString::number(value, 'g', 7);
}

} // namespace

// --- paper and cells -------------------------------------------------------------------------------------

QSizeF ThumbnailPaper::size() const {
    // An index outside the table means the user's own paper, so the table is never read past its
    // ends.
    const bool isUser = index < 0 || index >= User;
    const double shortSide = isUser ? userShort : papers[index].shortSide;
    const double longSide = isUser ? userLong : papers[index].longSide;
    return isLandscape ? QSizeF(longSide, shortSide) : QSizeF(shortSide, longSide);
}

// The position in this list is the paper index, with the user's paper last. Its sides are added
// only if the short one is above zero.
QStringList ThumbnailPaper::names(double userShort, double userLong) {
    const auto sides = [](double shortSide, double longSide) {
        return QString("、%1 x %2 mm").arg(std::lround(shortSide)).arg(std::lround(longSide));
    };
    QStringList names;
    for (const Paper& paper : papers)
        names << paper.name + sides(paper.shortSide, paper.longSide);
    return names << "ユーザー定義" + (userShort > 0 ? sides(userShort, userLong) : QString());
}

// Proposes a square photo with what remains as comment. A cell of 36.92 x 90.53, if Least permits,
// gives a side of min(74.53, 32.92) = 32.92 and a rest of 57.61. The comment gets 51.61 and the
// blanks 2 each, which together fill the height again.
ThumbnailCell ThumbnailCell::proposal(const QSizeF& cell) {
    // Tries the blanks in the order given and takes the first that leaves at least Least. If none
    // does, the photo may use the full length.
    const auto without = [](double length, std::initializer_list<double> blanks) {
        for (const double blank : blanks)
            if (length - blank >= Least) return length - blank;
        return length;
    };
    const double side = std::min(without(cell.height(), {16, 6}), without(cell.width(), {4}));
    const double rest = cell.height() - side;
    // The 6 mm are three blanks of 2: above the photo, below it and under the comment. A rest no
    // larger than that gives no comment and is shared out as three equal blanks.
    const bool hasComment = rest > 6;
    return {side, side, hasComment ? rest - 6 : 0, (cell.width() - side) / 2, hasComment ? 2 : rest / 3};
}

// Shrinks but never enlarges, and treats the two directions apart, so the photo's room may change
// its proportions. A photo of 40 with blanks of 2 needs 44; in a cell of 36.92 the factor is about
// 0.839, giving 33.56 and 1.68.
ThumbnailCell ThumbnailCell::fittedInto(const QSizeF& cell) const {
    const double across = std::min(1.0, cell.width() / (photoWidth + 2 * blankWidth));
    const double down = std::min(1.0, cell.height() / (photoHeight + commentHeight + 3 * blankHeight));
    return {photoWidth * across, photoHeight * down, commentHeight * down, blankWidth * across,
            blankHeight * down};
}

QSizeF ThumbnailStyle::sizeBesideBinding(const SheetStyle& sheet) const {
    QSizeF size = paper.size();
    // Binding at a long side takes its width from the short dimension, and binding at a short side
    // from the long one. So an upright sheet loses width when bound at the long side and height at
    // the short one; a landscape sheet the other way round. The sign of the binding width does not
    // matter here.
    const bool isLandscape = size.width() > size.height();
    (sheet.bindsAtTop == isLandscape ? size.rwidth() : size.rheight()) -= std::abs(sheet.bindWidth);
    return size;
}

// Upright A4 without binding or offset, with side margins of 12.7 and 5 columns, gives (210 -
// 25.4) / 5 = 36.92 mm. A binding of 10 mm at the long side leaves 34.92.
QSizeF ThumbnailStyle::cellSize(const SheetStyle& sheet) const {
    const QSizeF size = sizeBesideBinding(sheet);
    return {(size.width() - marginLeft - marginRight - sheet.offset.x()) / columns,
            (size.height() - marginTop - marginBottom - sheet.offset.y()) / rows};
}

QList<CommentItem> ThumbnailStyle::defaultComments() {
    return Captions::usualItems();
}

// --- settings --------------------------------------------------------------------------------------------

ThumbnailStyle ThumbnailStyle::load() {
    ThumbnailStyle style;
    style.paper = {choice("ThumbPaper", ThumbnailPaper::User, ThumbnailPaper::A4),
                   GetAppSettingLong(section, "ThumbOrient", 0) != 0, length("ThumbUserPaperS", 210, 1),
                   length("ThumbUserPaperL", 297, 1)};
    style.columns = count("ThumbCols", 5);
    style.rows = count("ThumbRows", 3);
    style.marginLeft = GetAppSettingDouble(section, "MarginLeft", 12.7);
    style.marginTop = GetAppSettingDouble(section, "MarginTop", 12.7);
    style.marginRight = GetAppSettingDouble(section, "MarginRight", 12.7);
    style.marginBottom = GetAppSettingDouble(section, "MarginBottom", 12.7);
    style.cell = {length("ThumbPhotoWidth", 32.9, 1), length("ThumbPhotoHeight", 24.9, 1),
                  length("ThumbComHeight", 51.6), length("ThumbBlankL", 2), length("ThumbBlankV", 2)};
    style.dispMode = choice("ThumbView", 2);
    style.align = choice("ThumbStylePhotoAlign", 8);
    style.closeBlank = GetAppSettingLong(section, "CloseBlankThum", 1) != 0;
    style.pageLine = loadLine("ThumbPageLine", style.pageLine);
    style.photoLine = loadLine("ThumbPhotoLine", style.photoLine);
    // A font's position in the list is not its stored number. Numbers above 50 are kept apart from
    // the others, and save() must split them in the same way. A font that was never stored becomes
    // a default CFont.
    for (int item = 0; item < style.fonts.size(); ++item) {
        const int number = AlbumFonts::fontNumber(item);
        style.fonts[item] = (number > 50 ? mdlFontSetting::GetThumbnailExtraItemFont(number)
                                         : mdlFontSetting::GetThumbnailItemFont(number))
                                .value_or(CFont());
    }
    style.comments = mdlLX5RegView::GetComment(mdlLX5RegView::ThumbnailComment);
    return style;
}

// Needs the sheet's binding and offset because the resulting cell size is stored too. load() does
// not read that size back; cellSize() works it out anew.
void ThumbnailStyle::save(const SheetStyle& sheet) const {
    const QSizeF size = cellSize(sheet);
    // Flags and counts go through double as well, so one loop can write them: true is stored as
    // "1", which load() reads back as a whole number.
    const std::pair<const char*, double> numbers[] = {
        {"ThumbPaper", paper.index},
        {"ThumbOrient", paper.isLandscape},
        {"ThumbCols", columns},
        {"ThumbRows", rows},
        {"ThumbWidth", size.width()},
        {"ThumbHeight", size.height()},
        {"MarginLeft", marginLeft},
        {"MarginTop", marginTop},
        {"MarginRight", marginRight},
        {"MarginBottom", marginBottom},
        {"ThumbPhotoWidth", cell.photoWidth},
        {"ThumbPhotoHeight", cell.photoHeight},
        {"ThumbComHeight", cell.commentHeight},
        {"ThumbBlankL", cell.blankWidth},
        {"ThumbBlankV", cell.blankHeight},
        {"ThumbView", dispMode},
        {"ThumbStylePhotoAlign", align},
        {"CloseBlankThum", closeBlank},
    };
    for (const auto& [name, value] : numbers)
        SaveAppSetting(section, name, numberText(value));
    // With another paper chosen, the user's sides stay in the settings as they were last stored.
    if (paper.index == ThumbnailPaper::User) {
        SaveAppSetting(section, "ThumbUserPaperS", numberText(paper.userShort));
        SaveAppSetting(section, "ThumbUserPaperL", numberText(paper.userLong));
    }
    saveLine("ThumbPageLine", pageLine);
    saveLine("ThumbPhotoLine", photoLine);
    for (int item = 0; item < fonts.size(); ++item) {
        const int number = AlbumFonts::fontNumber(item);
        (number > 50 ? mdlFontSetting::SaveThumbnailExtraItemFont
                     : mdlFontSetting::SaveThumbnailItemFont)(fonts[item], number);
    }
    mdlLX5RegView::SaveComment(mdlLX5RegView::ThumbnailComment, comments);
}

// --- sets ------------------------------------------------------------------------------------------------

QByteArray ThumbnailSet::toFile() const {
    const auto length = [](double value) { return QString::number(value, 'f', 1); };
    const auto flag = [](bool value) { return QString(value ? "1" : "0"); };
    const auto word = [](bool value) { return QString(value ? "True" : "False"); };
    const auto line = [&](const ThumbnailLine& line) {
        return QStringList{flag(line.isPrinted), length(line.width), QString::number(int(line.color))};
    };
    const QSizeF sheet = style.paper.size();
    QuotedRecords::Rows rows{
        {name},
        {QString::number(style.paper.index)},
        {numberText(sheet.height()), numberText(sheet.width())},
        {flag(style.paper.isLandscape)},
        {QString::number(style.columns), QString::number(style.rows)},
        {length(style.marginLeft), length(style.marginTop), length(style.marginRight),
         length(style.marginBottom)},
        {length(headerPosition), length(footerPosition)},
        {length(style.cell.photoWidth), length(style.cell.photoHeight)},
        {length(style.cell.commentHeight)},
        {length(style.cell.blankWidth), length(style.cell.blankHeight)},
        {QString::number(style.dispMode)},
    };
    // Number and flag are joined into a single field, such as "3,1". The reader relies on this to
    // tell comments from fonts, which have seven fields.
    for (const CommentItem& item : style.comments)
        rows << QStringList{QString("%1,%2").arg(item.ID).arg(flag(item.Printed))};
    for (int item = 0; item < style.fonts.size(); ++item) {
        const CFont& font = style.fonts[item];
        rows << QStringList{QString("%1FT").arg(item),
                            font.Name,
                            QString::number(font.Size, 'g', 15),
                            word(font.Bold),
                            word(font.Italic),
                            word(font.Underline),
                            QString::number(int(font.Color))};
    }
    rows << line(style.pageLine) << line(style.photoLine);
    return QuotedRecords::toFile(rows, QuotedRecords::Own);
}

// Whatever the file does not hold keeps its value from the given style, such as the photo's
// alignment and the closing of blanks. A missing or too short record throws, and the caller's
// style is untouched since the work is done on a copy.
ThumbnailSet ThumbnailSet::fromFile(const QByteArray& content, const ThumbnailStyle& before) {
    const QuotedRecords::Rows rows = QuotedRecords::fromFile(content, QuotedRecords::Own);
    qsizetype at = 0;
    // Checks the number of fields before handing out a record and moving on, so the callers may
    // index up to that number without checks of their own. Extra fields are ignored.
    const auto next = [&](qsizetype fields) {
        if (at >= rows.size() || rows[at].size() < fields)
            throw Failure(Failure::InvalidCall, "サムネイル印刷の設定ファイルが壊れています。");
        return rows[at++];
    };
    const auto number = [](const QString& text) { return Text::leadingNumber(text); };
    const auto whole = [](const QString& text) { return Text::roundToLong(Text::leadingNumber(text)); };
    // The width is brought into 0.1 to 5 mm, so a stored 0 becomes the thinnest line.
    const auto line = [&] {
        const QStringList fields = next(3);
        return ThumbnailLine{whole(fields[0]) != 0, std::clamp(number(fields[1]), 0.1, 5.0),
                             unsigned(whole(fields[2]))};
    };

    ThumbnailSet set{next(1)[0], before};
    ThumbnailStyle& style = set.style;
    const int paper = whole(next(1)[0]);
    // An unknown paper number becomes A3.
    style.paper.index = paper >= 0 && paper <= ThumbnailPaper::User ? paper : ThumbnailPaper::A3;
    const QStringList sides = next(2);
    // The sides are rounded to whole millimetres and sorted, so 297.4 and 210 give a short side of
    // 210 and a long one of 297. For other papers, or a side that is not positive, the user's
    // sides from the given style remain.
    if (style.paper.index == ThumbnailPaper::User && number(sides[0]) > 0 && number(sides[1]) > 0)
        std::tie(style.paper.userShort, style.paper.userLong) =
            std::minmax({std::round(number(sides[0])), std::round(number(sides[1]))});
    style.paper.isLandscape = whole(next(1)[0]) != 0;
    const QStringList counts = next(2);
    // Here a count out of range goes to the nearest limit, 0 to 1 and 120 to 99, whereas load()
    // takes its default.
    style.columns = std::clamp(whole(counts[0]), 1, 99);
    style.rows = std::clamp(whole(counts[1]), 1, 99);
    const QStringList margins = next(4);
    style.marginLeft = number(margins[0]);
    style.marginTop = number(margins[1]);
    style.marginRight = number(margins[2]);
    style.marginBottom = number(margins[3]);
    const QStringList positions = next(2);
    set.headerPosition = number(positions[0]);
    set.footerPosition = number(positions[1]);
    const QStringList photo = next(2);
    style.cell.photoWidth = number(photo[0]);
    style.cell.photoHeight = number(photo[1]);
    style.cell.commentHeight = number(next(1)[0]);
    const QStringList blanks = next(2);
    style.cell.blankWidth = number(blanks[0]);
    style.cell.blankHeight = number(blanks[1]);
    style.dispMode = std::clamp(whole(next(1)[0]), 0, 2);

    // As many items and fonts as there were when the set was saved.
    const auto isFont = [&] { return at < rows.size() && rows[at].size() >= 7; };
    style.comments.clear();
    // A file without any font record runs to its end here, and next() then throws.
    while (!isFont()) {
        const QStringList parts = next(1)[0].split(u',');
        // A printed item is kept as -1, not as the 1 of the file. A missing flag counts as not
        // printed.
        style.comments << CommentItem{whole(parts[0]), whole(parts.value(1)) != 0 ? -1 : 0, 0};
    }
    // A list that CompleteComment() does not accept is replaced as a whole by the usual items.
    if (!mdlLX5RegView::CompleteComment(style.comments)) style.comments = ThumbnailStyle::defaultComments();

    for (int item = 0; isFont(); ++item) {
        const QStringList fields = next(7);
        // Surplus fonts are still read, so that the line records come next. If the file has fewer,
        // the remaining fonts stay as in the given style.
        if (item >= style.fonts.size()) continue;
        CFont& font = style.fonts[item];
        // Takes words as well as numbers: "True" in any case is on, and so is a number other than
        // 0.
        const auto isOn = [](const QString& text) {
            return IsBoolText(text) ? text.toLower() == "true" : text.toInt() != 0;
        };
        font.Name = fields[1];
        font.Size = number(fields[2]);
        font.Bold = isOn(fields[3]);
        font.Italic = isOn(fields[4]);
        font.Underline = isOn(fields[5]);
        font.Color = unsigned(whole(fields[6]));
    }
    // The page's line was written before the photo's, and two equal records cannot be told apart
    // in any other way.
    style.pageLine = line();
    style.photoLine = line();
    return set;
}
