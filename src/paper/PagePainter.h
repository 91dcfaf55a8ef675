// Draws a page, the same on a screen, in a PDF and on a printer. Places and lengths are in twips from the
// page's corner, widths of lines in millimetres.
#pragma once

#include "CFont.h"
#include "PageText.h"

#include <QColor>
#include <QLineF>
#include <QList>
#include <QPainterPath>
#include <QRectF>
#include <QStringList>

class PagePictures;
class QImage;
class QPainter;

// How a line is drawn. A width of 0 is the thinnest one that paper shows; on a screen no line vanishes.
struct LineStyle {
    QColor color = Qt::black;
    double width = 0;          // mm
    QList<double> dashes = {}; // mm: dash, gap, dash, gap ...; empty for a solid line
};

// What fills a shape. Hatches are lines at a distance in millimetres, so that they look alike everywhere.
enum class Filling { Solid, None, Horizontal, Vertical, Falling, Rising, Cross, DiagonalCross };

// How a picture fills its rectangle: whole, with its edges cut off, or stretched.
enum class PictureFit { Whole, Cut, Stretched };

class PagePainter {
public:
    // Draws at the natural size of the painter's device times the zoom, from the painter's own origin.
    // Pictures come from the store when one is given, which may have them already.
    explicit PagePainter(QPainter& painter, double zoom = 1, PagePictures* pictures = nullptr);
    ~PagePainter();
    PagePainter(const PagePainter&) = delete;
    PagePainter& operator=(const PagePainter&) = delete;

    void drawLine(const QLineF& line, const LineStyle& style);
    void drawFrame(const QRectF& rect, const LineStyle& style); // the line's middle lies on the edge
    void drawOutline(const QPainterPath& shape, const LineStyle& style);
    void fill(const QPainterPath& shape, const QColor& color, Filling filling = Filling::Solid);
    void fill(const QRectF& rect, const QColor& color);

    // A picture file, turned clockwise by hundredths of a degree. Decoded no larger than the device or 400
    // dots to the inch need. False when it can't be read; the place then stays as it was.
    bool drawPicture(const QRectF& rect, const QString& file, int turn = 0,
                     PictureFit fit = PictureFit::Whole);

    // A picture that is at hand already, stretched to the rectangle.
    void drawImage(const QRectF& rect, const QImage& image);

    // A caption: rich text as jobs store it. False when it is longer than its box; then the lines that have
    // room are drawn.
    bool drawCaption(const QRectF& box, const QString& rtf);
    // A plain text in one font, on one line or, wrapped, on as many as it needs. False when it is larger than
    // the box; then it is cut off at the edges.
    bool drawText(const QRectF& box, const QString& text, const CFont& font,
                  Qt::Alignment alignment = Qt::AlignLeft | Qt::AlignTop, bool wraps = false);
    void drawText(const PageText& text, const QPointF& topLeft);

    // Something on the page that can't be printed as it should, such as a missing photo: the page goes on,
    // and preview and print job name it. Whom it concerns, a photo or a page, stands before a colon (：).
    void report(const QString& problem);
    const QStringList& problems() const { return m_problems; }

    // Whether nothing but pictures is asked for: texts needn't be laid out then.
    bool onlyCollects() const { return m_collects; }

    // Pictures and texts are to stay within this place from now on; whether they do is asked afterwards.
    void keepWithin(const QRectF& place);
    bool hasStayedWithin() const { return m_hasStayedWithin; }
    // That place, from where is drawn now; empty: anywhere.
    QRectF placeToStay() const;

    // Moves what is drawn next.
    void translate(const QPointF& distance);
    // For what isn't offered here. Its units are twips.
    QPainter& painter() { return m_painter; }

private:
    friend class PagePictures;
    // Draws nothing: the store only wants to know which pictures a page needs.
    PagePainter(QPainter& painter, PagePictures& collector);

    double dotsPerTwip() const;
    void drawSolid(const QLineF& line, const QColor& color, double width);
    void drawHatch(const QRectF& bounds, const QColor& color, double dx, double dy);
    void note(const QRectF& drawn);

    QPainter& m_painter;
    PagePictures* m_pictures;
    bool m_collects = false;
    QRectF m_place; // on the device; empty: anywhere
    bool m_hasStayedWithin = true;
    QStringList m_problems;
};
