// A text laid out for a place on a page. Its lines break at the same letters on every screen and on paper: it
// is laid out once, in twips and without fitting letters to dots, and painters only scale it.
#pragma once

#include "CFont.h"

#include <QList>
#include <QRectF>
#include <QSizeF>
#include <QString>
#include <QStringList>
#include <QTextLayout>
#include <QTextOption>

#include <memory>
#include <vector>

class QPainter;
struct RtfText;

// Lines break where words and numbers end, as long as these have room in one: half a measured value is a
// wrong one. Without a pitch they stand one below the other, as high as their letters. With one the bottom of
// the first line lies a pitch below the top, that of the next a pitch further. Lines that have no room so
// move closer together, evenly, as far as their letters allow. Only whole lines within the height are taken.
struct TextRoom {
    double width; // twips, like all lengths here
    double height = 1e6;
    double linePitch = 0;
};

class PageText {
public:
    // Rich text as jobs store it, or a plain text in the given font.
    static PageText rich(const QString& rtf, const TextRoom& room, const CFont& plainFont = {});
    static PageText plain(const QString& text, const CFont& font, Qt::Alignment alignment = Qt::AlignLeft,
                          const TextRoom& room = {1e6});

    // How lines are broken, for whoever lays out the same text for editing: at 1,440 dots to the inch, that
    // is in twips, it breaks at the same letters; only there, lines also end within measured values.
    static QTextOption breaking();

    bool isWhole() const { return m_isWhole; } // false when lines were left out for want of room
    int lineCount() const { return m_lineCount; }
    QStringList lines() const;             // where they were broken
    QSizeF size() const { return m_size; } // of the lines: the widest, and down to the last one's bottom
    double linePitch() const { return m_linePitch; } // as it came out
    QList<double> lineBottoms() const;
    QRectF bounds() const; // of the letters

    // The painter's units are twips.
    void draw(QPainter& painter, const QPointF& topLeft) const;

private:
    using Paragraphs = std::vector<std::unique_ptr<QTextLayout>>;
    static PageText laidOut(const RtfText& content, const TextRoom& room);
    template <typename Visit>
    void visitLines(Visit&& visit) const; // those that have room

    std::shared_ptr<const Paragraphs> m_paragraphs;
    int m_lineCount = 0;
    bool m_isWhole = true;
    QSizeF m_size;
    double m_linePitch = 0;
};
