// Drawings made of lines and texts: metafiles (EMF, WMF) and DXF. They have no pixels of their own. Files
// come from strangers: a damaged one shows what can be read of it, or nothing. Usable from any thread.
#pragma once

#include "Images.h"

#include <memory>

class QPainter;

class VectorDrawing {
public:
    virtual ~VectorDrawing() = default;

    // By the first bytes of a file; Unknown for anything else.
    static Images::Kind kindOf(const QByteArray& beginning);
    // Nothing when there is nothing to be seen.
    static std::unique_ptr<VectorDrawing> read(const QByteArray& data);

    // The largest size in its proportions.
    QSize fitted(QSize box) const;
    QImage render(QSize box) const; // on white

protected:
    virtual QSizeF size() const = 0; // in any unit
    // Fills the size in pixels, from the corner.
    virtual void paint(QPainter& painter, const QSizeF& pixels) const = 0;
};

std::unique_ptr<VectorDrawing> readEmf(const QByteArray& data);
std::unique_ptr<VectorDrawing> readWmf(const QByteArray& data);
std::unique_ptr<VectorDrawing> readDxf(const QByteArray& data);
