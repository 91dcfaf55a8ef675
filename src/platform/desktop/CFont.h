// The description of a font that the rooms pass to each other, and the installed faces that draw it.
#pragma once

#include <QColor>
#include <QFont>
#include <QString>
#include <QStringList>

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

// Jobs name the faces of Japanese Windows. A QFont keeps that name (family()), and is drawn in an installed
// face that stands for it.
namespace Fonts {

// The installed face that draws a stored one.
QString installedFace(const QString& storedName);
// The stored name, and what Qt is to try after it.
QStringList families(const QString& storedName);
QFont toQFont(const CFont& font);
// A font by stored name and points.
QFont font(const QString& storedName, double points);
QColor color(unsigned rgb);
unsigned rgb(const QColor& color);

// The Japanese Windows faces that can always be chosen, installed or not.
QStringList windowsFaces();

} // namespace Fonts
