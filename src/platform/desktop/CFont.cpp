/*
 * Turns stored face names, font descriptions and packed colours into Qt's types. One table feeds
 * both Qt's substitutions, entered when the application object is constructed, and the list of
 * faces on offer. Every font made here goes through font(), which puts the stored name first and
 * leaves the fallback to Qt.
 */
#include "CFont.h"

#include <QCoreApplication>
#include <QFontInfo>

#include <algorithm>

namespace {

struct Substitute {
    QStringView windowsFace;
    const char* installed;
    bool offered; // in lists of fonts
};

constexpr Substitute substitutes[] = {
    {u"ＭＳ ゴシック", "IPAGothic", true},  {u"ＭＳ Ｐゴシック", "IPAPGothic", true},
    {u"ＭＳ 明朝", "IPAMincho", true},      {u"ＭＳ Ｐ明朝", "IPAPMincho", true},
    {u"MS Gothic", "IPAGothic", false},     {u"MS PGothic", "IPAPGothic", false},
    {u"MS UI Gothic", "IPAPGothic", false}, {u"MS Mincho", "IPAMincho", false},
    {u"MS PMincho", "IPAPMincho", false},   {u"Meiryo", "IPAPGothic", false},
    {u"Meiryo UI", "IPAPGothic", false},    {u"Yu Gothic", "IPAPGothic", false},
    {u"Yu Gothic UI", "IPAPGothic", false}, {u"Yu Mincho", "IPAPMincho", false},
};

// Told to Qt once, so that any QFont of such a name is drawn right, wherever it was made.
void tellSubstitutes() {
    for (const Substitute& substitute : substitutes)
        QFont::insertSubstitution(substitute.windowsFace.toString(), QLatin1String(substitute.installed));
}
Q_COREAPP_STARTUP_FUNCTION(tellSubstitutes)

} // namespace

namespace Fonts {

QString installedFace(const QString& storedName) {
    // QFontInfo tells the face that Qt matched; QFont::family() would only repeat the stored name.
    return QFontInfo(font(storedName, 10)).family();
}

QStringList families(const QString& storedName) {
    const bool japanese =
        std::any_of(storedName.begin(), storedName.end(), [](QChar c) { return c.unicode() > 0x7f; });
    // A name from the table needs no second family, since Qt knows its substitute. An unknown
    // "HG明朝B" gives itself and IPAPMincho.
    if (!japanese || !QFont::substitutes(storedName).isEmpty()) return {storedName};
    // Any other Japanese face: by the look that its name tells.
    return {storedName,
            storedName.contains(u"明朝") ? QStringLiteral("IPAPMincho") : QStringLiteral("IPAPGothic")};
}

QFont toQFont(const CFont& description) {
    QFont result = font(description.Name, description.Size);
    if (description.Weight > 0) result.setWeight(QFont::Weight(std::clamp(description.Weight, 1, 1000)));
    // Bold only raises the weight: 400 becomes 700, but 900 stays.
    if (description.Bold) result.setWeight(std::max(result.weight(), QFont::Bold));
    result.setItalic(description.Italic);
    result.setUnderline(description.Underline);
    result.setStrikeOut(description.Strikethrough);
    return result;
}

QFont font(const QString& storedName, double points) {
    QFont result;
    result.setFamilies(families(storedName));
    // Qt refuses sizes of zero or less, so the default size stays then.
    if (points > 0) result.setPointSizeF(points);
    return result;
}

QColor color(unsigned rgb) {
    // 0x0000ff gives red and 0xff0000 blue; the highest byte is ignored.
    return QColor(int(rgb & 0xff), int(rgb >> 8 & 0xff), int(rgb >> 16 & 0xff));
}

unsigned rgb(const QColor& color) {
    // The reverse of color(); alpha is dropped.
    return unsigned(color.red()) | unsigned(color.green()) << 8 | unsigned(color.blue()) << 16;
}

QStringList windowsFaces() {
    QStringList faces;
    for (const Substitute& substitute : substitutes)
        if (substitute.offered) faces += substitute.windowsFace.toString();
    return faces;
}

} // namespace Fonts
