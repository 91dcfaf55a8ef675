/*
 * Describes the rows of the designer's property table: a caption, a mask of the kinds that have
 * the row, and functions that read a value as text, take typed text and list the choices. A set
 * function answers with an empty string, or with a message when it refuses the text. Choices
 * mostly read like "1 - する", and the number is what counts on the way back. Lengths have no
 * functions of their own but name a measure of DesignObject. Read functions expect an object whose
 * kind is in the mask.
 */
#include "LabelProperties.h"

#include "Text.h"
#include "basGetData.h"
#include "mdlLXFont.h"

#include <algorithm>
#include <cmath>

namespace {

using Kinds = LabelProperty::Kinds;

// One bit for each kind, at the place of its number: Label and Data are 1 and 2, which gives 2 | 4
// = 6. It needs at least one kind, since a fold with | can't be empty.
template <typename... Kind>
constexpr Kinds kinds(Kind... kind) {
    return ((1u << kind) | ...);
}

constexpr Kinds all = ~0u;
constexpr Kinds texts = kinds(LabelObject::Label, LabelObject::Data);
constexpr Kinds outlined = kinds(LabelObject::Line, LabelObject::Square, LabelObject::Arc);
// Those whose box is given by position, width and height. Arcs have a radius instead, lines two
// ends.
constexpr Kinds sized = texts | kinds(LabelObject::Square, LabelObject::Picture);

// The place in the list is the stored value: 0 is no, 1 is yes.
const QStringList yesNo{QStringLiteral("しない"), QStringLiteral("する")};
// Goes with colors below, place by place; both must be changed together.
const QStringList colorNames{QStringLiteral("黒"),     QStringLiteral("赤"), QStringLiteral("緑"),
                             QStringLiteral("黄"),     QStringLiteral("青"), QStringLiteral("マゼンタ"),
                             QStringLiteral("シアン"), QStringLiteral("白")};
// Red is the lowest byte: 0x0000ff is 赤 and 0xff0000 is 青.
constexpr unsigned colors[] = {0x000000, 0x0000ff, 0x00ff00, 0x00ffff,
                               0xff0000, 0xff00ff, 0xffff00, 0xffffff};

// For typed numbers and for entries of a list alike; a fraction is cut off.
int numberIn(const QString& text) {
    return int(Text::typedNumber(text));
}

// A number with a name for each of its values.
template <typename Owner, typename Number>
LabelProperty choice(const char* caption, Kinds kinds, Number Owner::*member, const QStringList& names) {
    // Built once and kept in the functions by value, as they outlive this call. The read function
    // takes the absolute value, so a stored -1 shows as entry 1, and a number beyond the list
    // shows as an empty text.
    const QStringList list = LabelProperties::numbered(names);
    return {caption, kinds,
            [=](const LabelObject& object) { return list.value(std::abs(int(*object.member(member)))); },
            [=](LabelObject& object, const QString& text) {
                // An object without this member is passed over, without a message.
                if (Number* value = object.member(member)) *value = Number(numberIn(text));
                return QString();
            },
            [=](const LabelObject&) { return list; }};
}

// Like choice(), but for a member of the font inside a text box, so the kinds are always those
// with letters.
template <typename Value>
LabelProperty fontChoice(const char* caption, Value CFont::*member, const QStringList& names) {
    const QStringList list = LabelProperties::numbered(names);
    return {caption, texts,
            [=](const LabelObject& object) {
                return list.value(int(object.member(&LabelTextBox::Font)->*member));
            },
            [=](LabelObject& object, const QString& text) {
                if (CFont* font = object.font()) font->*member = Value(numberIn(text));
                return QString();
            },
            [=](const LabelObject&) { return list; }};
}

QString colorName(unsigned color) {
    const auto* found = std::ranges::find(colors, color);
    // Only an exact match is found; other colours are shown as the first entry.
    const qsizetype place = found == std::end(colors) ? 0 : found - colors;
    return LabelProperties::numbered(colorNames)[place];
}

unsigned colorOf(const QString& text) {
    const int place = numberIn(text);
    // Place 3 gives 0x00ffff, yellow. Place 0 and numbers beyond the list both give 0, which is
    // black.
    return place > 0 && place < int(std::size(colors)) ? colors[place] : 0;
}

// Used twice in table(), with one caption for texts and pictures and another for lines, squares
// and arcs. The colour belongs to LabelItem, a part of all kinds, so the pointer needs no test.
LabelProperty borderColor(const char* caption, Kinds kinds) {
    return {caption, kinds,
            [](const LabelObject& object) { return colorName(*object.member(&LabelItem::BorderColor)); },
            [](LabelObject& object, const QString& text) {
                *object.member(&LabelItem::BorderColor) = colorOf(text);
                return QString();
            },
            [](const LabelObject&) { return LabelProperties::numbered(colorNames); }};
}

// Without a read function: the value is found and set through the measure. The parts say by how
// much the measure is divided for show, 2 for a radius that is kept as a width.
LabelProperty length(const char* caption, Kinds kinds, DesignObject::Measure which, int parts = 1) {
    return {.caption = caption, .kinds = kinds, .get = {}, .measure = which, .parts = parts};
}

// Which text of the job a box shows.
QList<LabelProperty> dataProperties(int showType) {
    constexpr Kinds data = kinds(LabelObject::Data);
    // Throws for other kinds, so only the read functions and lists of the data rows may use it. It
    // gives a copy; changes must go through std::get_if.
    const auto box = [](const LabelObject& object) { return std::get<CDataPrintStyle>(object.value); };
    // The names depend on the group that this very object shows, so they are asked for anew each
    // time.
    const auto items = [=](const LabelObject& object) {
        return LabelProperties::numbered(basGetData::GetItemNames(showType, box(object).shNo));
    };
    LabelProperty source =
        choice("データ参照元", data, &CDataPrintStyle::shNo, basGetData::GetSourceNames(showType));
    // Replaces the plain setter of choice(), because a change of group touches the item too.
    source.set = [](LabelObject& object, const QString& text) {
        auto* box = std::get_if<CDataPrintStyle>(&object.value);
        // Choosing the same group again must not reset the item.
        if (!box || box->shNo == numberIn(text)) return QString();
        box->shNo = numberIn(text);
        // The old number would point to an unrelated item of the new group, so it begins at the
        // first.
        box->dtNo = 0;
        return QString();
    };
    return {
        source,
        {"データ", data, [=](const LabelObject& object) { return items(object).value(box(object).dtNo); },
         [=](LabelObject& object, const QString& text) { // others may show another group
             auto* box = std::get_if<CDataPrintStyle>(&object.value);
             // The whole entry is compared, number and name, not just the number. When the same
             // text is set on several boxes, one whose group has another name at that place keeps
             // its item.
             if (box && items(object).contains(text)) box->dtNo = numberIn(text);
             return QString();
         },
         items},
        {"データ行", data, [=](const LabelObject& object) { return QString::number(box(object).StartRow); },
         [](LabelObject& object, const QString& text) {
             bool isNumber = false;
             const double row = Text::toKeys(text).trimmed().toDouble(&isNumber);
             // Tested before the fraction is cut: 99.5 passes and becomes 99, while 0.5 is
             // refused, as is 100.
             if (!isNumber || row < 1 || row >= 100) return QStringLiteral("変更できません。");
             if (auto* box = std::get_if<CDataPrintStyle>(&object.value)) box->StartRow = int(row);
             return QString();
         }},
        {"データ内容", data, [=](const LabelObject& object) {
             // This row only shows the text; it has neither a setter nor choices. Without a job it
             // is empty.
             const CDataPrintStyle own = box(object);
             return object.data ? basGetData::GetDataText(*object.data, own.shNo, own.dtNo, own.StartRow, 1)
                                : QString();
         }}};
}

QList<LabelProperty> lineProperties() {
    const QStringList styles{QStringLiteral("実線"), QStringLiteral("鎖線"), QStringLiteral("点線"),
                             QStringLiteral("一点鎖線"), QStringLiteral("二点鎖線")};
    // Made with the longest list, so that the read function has a name for a square without an
    // outline as well.
    LabelProperty style = choice("線種", outlined, &LabelOutline::BorderStyle,
                                 styles + QStringList{QStringLiteral("実線なし")});
    // The list offered depends on the object: only squares may go without an outline, so lines and
    // arcs get the five styles alone.
    style.choices = [=](const LabelObject& object) {
        const bool isSquare = object.kind() == LabelObject::Square;
        return LabelProperties::numbered(isSquare ? styles + QStringList{QStringLiteral("実線なし")}
                                                  : styles);
    };
    style.set = [](LabelObject& object, const QString& text) {
        int* style = object.member(&LabelOutline::BorderStyle);
        const int wanted = numberIn(text);
        // Leaves lines and arcs as they are when "no outline" is set, without a message, so that
        // it can be set on a mixed selection.
        if (!style || (wanted == CSquarePrintStyle::NoOutline && object.kind() != LabelObject::Square))
            return QString();
        *style = wanted;
        // A line that isn't solid is always 1 wide. The width row below keeps to the same rule by
        // changing solid ones only.
        if (wanted != 0 && object.kind() == LabelObject::Line) *object.member(&LabelOutline::BorderWidth) = 1;
        return QString();
    };
    const LabelProperty width{
        "線の太さ", outlined,
        [](const LabelObject& object) { return QString::number(*object.member(&LabelOutline::BorderWidth)); },
        [](LabelObject& object, const QString& text) {
            const int wanted = numberIn(text);
            // The range is checked before the style, so a bad number is reported even where the
            // width wouldn't be changed.
            if (wanted < 1 || wanted > 20) return QStringLiteral("(1 ≦ 入力値 ≦ 20)にして下さい。");
            const int* style = object.member(&LabelOutline::BorderStyle);
            if (style && *style == 0) *object.member(&LabelOutline::BorderWidth) = wanted; // only solid ones
            return QString();
        }};
    return {style, width};
}

// Files have angles in radians that were made with 3.14.
LabelProperty angle(const char* caption, float CCirPrintStyle::*member) {
    // With the same 3.14 a stored 1.57 shows as 90.000; with the exact value of pi it would show
    // as 89.954.
    constexpr double toDegrees = 180 / 3.14;
    return {caption,
            kinds(LabelObject::Arc),
            [=](const LabelObject& object) {
                return QString::number(*object.member(member) * toDegrees, 'f', 3);
            },
            [=](LabelObject& object, const QString& text) {
                // The way back with the same factor: 90 is stored as 1.57.
                if (float* radians = object.member(member))
                    *radians = float(Text::typedNumber(text) / toDegrees);
                return QString();
            },
            [](const LabelObject&) {
                // Suggestions only: the setter takes other angles as well.
                return QStringList{"0", "30", "45", "60", "90", "120", "135", "180", "210", "225", "270"};
            },
            true};
}

QList<LabelProperty> fontProperties() {
    const LabelProperty name{
        "フォント名", texts,
        [](const LabelObject& object) { return object.member(&LabelTextBox::Font)->Name; },
        [](LabelObject& object, const QString& text) {
            // Taken as typed, without a look at the list of fonts.
            if (CFont* font = object.font()) font->Name = text;
            return QString();
        },
        [](const LabelObject&) {
            // Read from the system's fonts each time the choices are asked for.
            QStringList names;
            const auto fonts = mdlLXFont::GetScreenFonts();
            for (int i = 0; i < fonts->Count(); ++i)
                names << fonts->Item(i);
            return names;
        }};
    const LabelProperty size{
        "フォントサイズ",
        texts,
        [](const LabelObject& object) { return QString::number(object.member(&LabelTextBox::Font)->Size); },
        [](LabelObject& object, const QString& text) {
            bool isNumber = false;
            const double size = Text::toKeys(text).trimmed().toDouble(&isNumber);
            // Refused before the font is touched; the size itself is never refused but brought
            // into range by sizeOf().
            if (!isNumber) return QStringLiteral("数値を入力してください。");
            if (CFont* font = object.font()) font->Size = LabelFont::sizeOf(size);
            return QString();
        },
        [](const LabelObject&) { return LabelFont::sizes; },
        true};
    return {name, size, fontChoice("フォント強調", &CFont::Bold, yesNo),
            fontChoice("フォント斜体", &CFont::Italic, yesNo),
            fontChoice("フォント下線", &CFont::Underline, yesNo)};
}

} // namespace

const QStringList LabelFont::sizes{"2",  "3",  "4",  "5",  "6",  "7",  "8",  "9",  "10", "11", "12",
                                   "14", "16", "18", "20", "22", "24", "26", "28", "36", "48", "72"};

double LabelFont::sizeOf(double typed) {
    // Two decimals, then from 1 to 400: 10.126 becomes 10.13, 0.5 becomes 1 and 500 becomes 400. A
    // half goes to the even neighbour in the usual rounding mode, so 10.125 becomes 10.12.
    return std::clamp(std::nearbyint(typed * 100) / 100, 1.0, 400.0);
}

// The number is the size of the list before the text is added, so it starts at 0: "0 - しない", "1 -
// する". It has to match the stored value, so names may be added at the end but not moved.
QStringList LabelProperties::numbered(const QStringList& texts) {
    QStringList list;
    for (const QString& text : texts)
        list << QStringLiteral("%1 - %2").arg(list.size()).arg(text);
    return list;
}

// A caption may occur twice as long as the kinds don't overlap: 境界線 has five choices for texts and
// two for pictures. The show type decides which sources and items of the job the data rows offer.
QList<LabelProperty> LabelProperties::table(int showType) {
    constexpr Kinds picture = kinds(LabelObject::Picture), line = kinds(LabelObject::Line);
    constexpr Kinds square = kinds(LabelObject::Square), arc = kinds(LabelObject::Arc);
    using Object = DesignObject;
    // Shared by both border rows; texts add three kinds of underline after them, as numbers 2 to
    // 4.
    const QStringList frames{QStringLiteral("透明"), QStringLiteral("実線")};

    // For printing the order is turned round against yesNo: 0 means that the object is printed, 1
    // that it isn't. The picture row has no setter and only tells whether there is a picture.
    QList<LabelProperty> rows{
        choice("印刷", all, &LabelItem::prt, {QStringLiteral("する"), QStringLiteral("しない")}),
        {PictureCaption, picture,
         [](const LabelObject& object) {
             return std::get<CPicPrintStyle>(object.value).Pic.content().isEmpty() ? QStringLiteral("(なし)")
                                                                                   : QStringLiteral("(画像)");
         }},
        choice(
            "縮尺設定", picture, &CPicPrintStyle::PicZoom,
            {QStringLiteral("原寸"), QStringLiteral("コントロールに合わせる"), QStringLiteral("縦横比一定")}),
        {"内容", kinds(LabelObject::Label),
         [](const LabelObject& object) { return *object.member(&LabelTextBox::Text); },
         [](LabelObject& object, const QString& text) {
             if (auto* label = std::get_if<CLabelPrintStyle>(&object.value)) label->Text = text;
             return QString();
         }},
    };
    rows += dataProperties(showType);
    // Lines use the same four measures for their ends, as LabelObject::measure() reads them: X2 is
    // Width and Y2 is Height. The radius is Width in two parts, since setMeasure() takes the
    // diameter of an arc and halves it.
    rows +=
        {length("Ｘ座標(cm)", sized | arc, Object::Left),
         length("Ｙ座標(cm)", sized | arc, Object::Top),
         length("幅(cm)", sized, Object::Width),
         length("高さ(cm)", sized, Object::Height),
         length("Ｘ1座標(cm)", line, Object::Left),
         length("Ｙ1座標(cm)", line, Object::Top),
         length("Ｘ2座標(cm)", line, Object::Width),
         length("Ｙ2座標(cm)", line, Object::Height),
         length("半径(cm)", arc, Object::Width, 2),
         angle("開始角(度)", &CCirPrintStyle::StAn),
         angle("終点角(度)", &CCirPrintStyle::EdAn),
         choice("均等割付", texts, &LabelTextBox::Equal, yesNo),
         choice("文字方向", texts, &LabelTextBox::Direct,
                {QStringLiteral("横書き"), QStringLiteral("縦書き")}),
         choice("文字配置", texts, &LabelTextBox::Align,
                {QStringLiteral("上段左揃え"), QStringLiteral("上段中央揃え"), QStringLiteral("上段右揃え"),
                 QStringLiteral("中段左揃え"), QStringLiteral("中段中央揃え"), QStringLiteral("中段右揃え"),
                 QStringLiteral("下段左揃え"), QStringLiteral("下段中央揃え"), QStringLiteral("下段右揃え")}),
         choice("形状", square, &CSquarePrintStyle::Shape,
                {QStringLiteral("四角形"), QStringLiteral("楕円")})};
    rows += lineProperties();
    // The numbers of both lists go into different members, one of the text box and one of the
    // picture.
    rows += {choice("境界線", texts, &LabelTextBox::BorderStyle,
                    frames + QStringList{QStringLiteral("下線(実線)"), QStringLiteral("下線(点線)"),
                                         QStringLiteral("下線(二重線)")}),
             choice("境界線", picture, &CPicPrintStyle::BorderStyle, frames),
             borderColor("境界線色", texts | picture), borderColor("線の色", outlined),
             choice("自動折返し", texts, &LabelTextBox::WordWrap, yesNo)};
    rows += fontProperties();
    // Offered for data boxes only, although labels have a font too. The extra entry その他 comes
    // after the eight colours, as number 8, and has no colour of its own in the table.
    rows +=
        {{"フォント色", kinds(LabelObject::Data),
          [](const LabelObject& object) { return colorName(object.member(&LabelTextBox::Font)->Color); },
          [](LabelObject& object, const QString& text) {
              if (CFont* font = object.font()) font->Color = colorOf(text);
              return QString();
          },
          [](const LabelObject&) { return numbered(colorNames + QStringList{QStringLiteral("その他")}); }},
         choice("パターン", square, &CSquarePrintStyle::Pattern,
                {QStringLiteral("塗りつぶし"), QStringLiteral("透明"), QStringLiteral("横線"),
                 QStringLiteral("縦線"), QStringLiteral("斜線 (左上 - 右下)"),
                 QStringLiteral("斜線 (左下 - 右上)"), QStringLiteral("クロス"), QStringLiteral("網かけ")})};
    return rows;
}
