// Enhanced metafiles, by way of SVG.
#include "VectorDrawing.h"

#include <QPainter>
#include <QSvgRenderer>

#include <cstdlib>
#include <emf2svg.h>
#include <mutex>

namespace {

class EmfDrawing : public VectorDrawing {
public:
    explicit EmfDrawing(const QByteArray& svg) { m_picture.load(svg); }

private:
    QSizeF size() const override { return m_picture.isValid() ? m_picture.viewBoxF().size() : QSizeF(); }
    void paint(QPainter& painter, const QSizeF& pixels) const override {
        m_picture.render(&painter, QRectF({}, pixels));
    }

    mutable QSvgRenderer m_picture;
};

// The library closes every path at its end, and with it the outline that is to stay open. A path that closes
// itself has two marks.
QByteArray withOpenLines(QByteArray svg) {
    const QByteArray mark = "Z ";
    const QByteArray strokeOnly = "fill=\"none\"";
    for (qsizetype at = svg.indexOf("Z \" stroke="); at >= 0; at = svg.indexOf("Z \" stroke=", at + 1)) {
        const qsizetype end = svg.indexOf('>', at);
        if (QByteArrayView(svg).sliced(at, end < 0 ? 0 : end - at).contains(strokeOnly))
            svg.replace(at, mark.size(), QByteArray(mark.size(), ' '));
    }
    return svg;
}

} // namespace

std::unique_ptr<VectorDrawing> readEmf(const QByteArray& data) {
    static std::mutex oneAtATime; // the library has variables of its own
    const std::lock_guard lock(oneAtATime);
    generatorOptions options{};
    options.svgDelimiter = true;
    options.emfplus = false;   // it draws nothing of these comments, and damaged ones make it write anywhere
    options.imgWidth = 0;      // as the file says
    QByteArray content = data; // the library turns its bytes round on some machines
    char* text = nullptr;
    size_t length = 0;
    const bool isRead = emf2svg(content.data(), size_t(content.size()), &text, &length, &options) == 1;
    const std::unique_ptr<char, void (*)(void*)> owned(text, std::free);
    if (!isRead || !text) return nullptr;
    return std::make_unique<EmfDrawing>(withOpenLines(QByteArray(text, qsizetype(length))));
}
