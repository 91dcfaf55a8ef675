// One picture of a file: fitted into the view or at a zoom of its own, and turned. It decodes no more of a
// photo than is shown. Save where clicks zoom, the right button and double clicks are left to the owner.
#pragma once

#include "Background.h"
#include "Images.h"

#include <QAbstractScrollArea>
#include <QDateTime>
#include <QImage>

class PictureView : public QAbstractScrollArea {
    Q_OBJECT

public:
    // What the mouse does by dragging the picture. Clicks: a click enlarges it, one with another button than
    // the left shrinks it, and the point comes into the middle.
    enum class Drag { Nothing, Scrolls, Zooms, Clicks };

    explicit PictureView(QWidget* parent = nullptr);

    // Keeps zoom and fitting. False when the file can't be read: the view is empty then.
    bool load(const QString& file, int quarterTurns = 0);
    void clear();
    // A picture that will probably be loaded next is read beside the window's thread.
    void expect(const QString& file, int quarterTurns = 0);
    bool isEmpty() const { return m_size.isEmpty(); }
    void turn(int quarterTurns); // clockwise, the shown picture only
    int quarterTurns() const { return m_turns; }
    QSize pictureSize() const { return m_size; } // as it is turned

    // 1 shows each pixel of the picture as one of the screen.
    double zoom() const { return m_zoom; }
    void setZoom(double zoom); // ends fitting; the middle of the view stays where it is
    void setZoomLimits(double smallest, double largest);
    // The whole picture, always; a small one isn't enlarged.
    bool isFitted() const { return m_fitted; }
    void setFitted(bool fitted);
    void setFitEnlarges(bool enlarges); // small pictures, too, up to the largest zoom
    void setDrag(Drag drag);

signals:
    void fittedChanged(bool fitted);
    void doubleClicked();
    void renewed(); // the file was changed by another program, and read again

protected:
    void paintEvent(QPaintEvent* event) override;
    void resizeEvent(QResizeEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;
    void mouseDoubleClickEvent(QMouseEvent* event) override;

private:
    // A file as it stood when it was read.
    struct Picture {
        QString file;
        int turns = 0;
        QDateTime changed;
        Images::Info info;
        QImage decoded;
    };
    static Picture read(const QString& file, int turns, QSize room);
    Picture takeExpected(const QString& file, int turns);

    QSize shownSize() const;
    double wholeZoom() const;          // at which the whole picture fills the view
    double allowed(double zoom) const; // within the limits, but the whole picture can always be seen
    void layOut();
    QPoint corner() const;
    void zoomAround(double zoom, const QPointF& point, bool toMiddle);
    const QImage& scaled(QSize size);
    void showDrag();

    QString m_file;
    QDateTime m_written; // as it was loaded
    int m_turns = 0;
    QSize m_size;
    QSize m_finest;    // drawings have more to show than their size
    QImage m_decoded;  // as large as was needed so far
    QImage m_scaled;   // as shown
    QSize m_scaledFor; // what was asked for
    QString m_expectedFile;
    BackgroundReading<Picture> m_expected;

    double m_zoom = 1;
    double m_smallest = 0.01, m_largest = 100;
    bool m_fitted = true;
    bool m_fitEnlarges = false;

    Drag m_drag = Drag::Scrolls;
    bool m_dragging = false;
    QPointF m_dragStart;
    QPoint m_scrollStart;
    double m_zoomStart = 1;
};
