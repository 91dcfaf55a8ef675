// What stands where on the pages of a PDF, as a ruler would tell it: in millimetres from the corner of the
// paper.
#pragma once

#include <QColor>
#include <QImage>
#include <QList>
#include <QRectF>
#include <QString>

class PrintedPages {
public:
    explicit PrintedPages(const QString& pdf);

    // Letters that hang together, in no certain order.
    struct Word {
        QString text;
        QRectF place;
    };
    struct Page {
        QSizeF paper;
        QList<Word> words;
        QImage picture;

        // The letters whose middle lies in a place, from its top to its bottom.
        QString textIn(const QRectF& place) const;
        // The place of everything in this colour; empty without any.
        QRectF placeOf(const QColor& color) const;
        // As it is read when the paper is turned by quarters, clockwise.
        Page turned(int quarters) const;
    };
    const QList<Page>& pages() const { return m_pages; }

private:
    QList<Page> m_pages;
};
