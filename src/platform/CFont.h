// The description of a font that the rooms pass to each other.
#pragma once

#include <QColor>
#include <QFont>
#include <QString>

struct CFont {
    bool Bold = false;
    int Charset = 0;
    bool Italic = false;
    QString Name = QStringLiteral("ＭＳ ゴシック");
    double Size = 10; // points, four fraction digits
    bool Strikethrough = false;
    bool Underline = false;
    int Weight = 400;
    unsigned Color = 0; // red in the lowest byte, then green, blue

    bool operator==(const CFont&) const = default;
};

namespace Fonts {

// The installed face that stands for a stored one (the Japanese Windows faces and others that are missing).
QString installedFace(const QString& storedName);
QFont toQFont(const CFont& font);
// A font by stored name and points.
QFont font(const QString& storedName, double points);
QColor color(unsigned rgb);
unsigned rgb(const QColor& color);

} // namespace Fonts
