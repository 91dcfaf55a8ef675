/*
 * Splits a text into letters that can be placed singly, in a font scaled to the wanted line
 * height.
 */
#include "Letters.h"

#include "Twips.h"

#include <QTextBoundaryFinder>

CFont fontOfHeight(const CFont& font) {
    constexpr double trialSize = 100; // points
    CFont trial = font;
    trial.Size = trialSize;
    const double height = PageText::plain(QStringLiteral("国"), trial).size().height() / Twips::PerPoint;
    CFont result = font;
    if (height > 0) result.Size = font.Size * trialSize / height;
    return result;
}

std::vector<PageText> lettersOf(const QString& text, const CFont& font) {
    const CFont drawn = fontOfHeight(font);
    std::vector<PageText> letters;
    // Graphemes keep a combining mark together with its letter.
    QTextBoundaryFinder finder(QTextBoundaryFinder::Grapheme, text);
    for (qsizetype start = 0, end = finder.toNextBoundary(); end > 0;
         start = end, end = finder.toNextBoundary())
        letters.push_back(PageText::plain(text.mid(start, end - start), drawn));
    return letters;
}
