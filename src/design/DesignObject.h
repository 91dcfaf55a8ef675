// Something that lies on the canvas of a designer. It tells where it is, which grips it has and whether a
// point lies on it; it moves, takes other sizes and draws itself. Lengths are twips of the sheet, whole ones.
//
// A box needs no more than its kind, its place and its look. Others (lines, arcs) have grips and measures of
// their own.
#pragma once

#include "PagePainter.h"

#include <QList>
#include <QRectF>
#include <QString>

#include <memory>

struct DesignGrip {
    QPointF at;
    QPoint outward; // on which side of the point it lies: -1, 0 or 1 in each direction
    Qt::CursorShape cursor;
};

class DesignObject {
public:
    // What the mouse leaves free at the edges of the sheet, and the smallest side that it draws.
    static constexpr int EdgeDistance = 90;
    static constexpr int SmallestSide = 100;

    virtual ~DesignObject() = default;
    virtual std::shared_ptr<DesignObject> clone() const = 0;

    // Objects of one kind are numbered together from 1, in their order on the page.
    virtual int kind() const = 0;
    // Higher ones lie above all lower ones, whatever their layer.
    virtual int rank() const { return 0; }
    virtual QRectF bounds() const = 0;
    virtual void setBounds(const QRectF& bounds) = 0;
    virtual void draw(PagePainter& painter, int number) const = 0;

    // The line that follows the mouse while the object is drawn or sized.
    virtual void drawOutline(PagePainter& painter, const LineStyle& line) const {
        painter.drawFrame(bounds(), line);
    }
    virtual bool contains(const QPointF& point) const;
    virtual void moveBy(const QPointF& offset) { setBounds(bounds().translated(offset)); }

    virtual QList<DesignGrip> grips() const;
    virtual void pull(int grip, const QPointF& offset, const QSizeF& sheet, Qt::KeyboardModifiers modifiers);
    // Drawn with the mouse from one point to the other.
    virtual void span(const QPointF& from, const QPointF& to, const QSizeF& sheet,
                      Qt::KeyboardModifiers modifiers);

    // The four lengths that the user can type: by default left, top, width and height. A length that leads
    // nearer to the sheet's edge than the distance is refused, and changes nothing.
    enum Measure { Left, Top, Width, Height };
    static QString usualMeasureName(Measure which);
    virtual QString measureName(Measure which) const { return usualMeasureName(which); }
    virtual double measure(Measure which) const;
    virtual bool setMeasure(Measure which, double value, const QSizeF& sheet, double distance);
    virtual QString refusal(Measure which) const; // what the tool bar then says

    // What the user can write into on the canvas; nothing for most objects.
    virtual QString* editableText() { return nullptr; }
    virtual CFont textFont() const { return {}; }

    // It has just come to the page, new or as a copy, with this number.
    virtual void numbered(int) {}
    // An object of that kind has changed its number, and those between have made room.
    virtual void renumbered(int /*kind*/, int /*from*/, int /*to*/) {}

    bool selected = false;
    int layer = 0; // higher ones lie above
};
