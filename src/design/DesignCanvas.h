// The canvas of a designer: a sheet with its objects between rulers, at any zoom. The mouse selects, moves,
// sizes and draws objects, the arrow keys move them.
#pragma once

#include "DesignScene.h"

#include <QAbstractScrollArea>

#include <functional>
#include <optional>

class Dragging;
class QPlainTextEdit;

// How far an arrow key moves the selection, in twips; kept in a section of the settings.
struct KeySteps {
    double plain = 283.5, shift = 5.67, control = 5.67;

    static KeySteps load(const QString& section);
    void save(const QString& section) const;
};

class DesignCanvas : public QAbstractScrollArea {
    Q_OBJECT

public:
    explicit DesignCanvas(DesignScene* scene, QWidget* parent = nullptr);

    DesignScene* scene() const { return m_scene; }

    int zoom() const { return m_zoom; } // per cent
    void setZoom(int percent);
    void setKeySteps(const KeySteps& steps) { m_steps = steps; }
    const KeySteps& keySteps() const { return m_steps; }

    // The mouse draws objects that it gets from here; without a maker it selects.
    using Maker = std::function<DesignScene::Object()>;
    void setTool(const Maker& maker);
    // Objects can't be dragged; their grips still size them.
    void setLocked(bool locked) { m_locked = locked; }
    // What lies on the sheet below the objects.
    void setBackground(std::function<void(PagePainter&)> draw);
    void paste(); // where the mouse was pressed last

    // Another click on the current object opens its text.
    void setTextEditing(bool on);
    // Texts from other programs can be dropped here.
    void setTakesText(bool takes) { viewport()->setAcceptDrops(takes); }

signals:
    void textDropped(const QString& text, const QPointF& place);
    void toolEnded(); // an object was pressed
    void doubleClicked();
    void menuWanted(const QPoint& screenPosition);
    void zoomChanged(int percent);

protected:
    void paintEvent(QPaintEvent* event) override;
    void resizeEvent(QResizeEvent* event) override;
    void scrollContentsBy(int dx, int dy) override;
    void mousePressEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;
    void mouseDoubleClickEvent(QMouseEvent* event) override;
    void contextMenuEvent(QContextMenuEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;
    void keyReleaseEvent(QKeyEvent* event) override;
    bool eventFilter(QObject* watched, QEvent* event) override; // of the open text

private:
    enum class Drag { Nothing, Band, Objects, Grip };

    double scale() const; // pixels to the twip
    QPoint scrolled() const;
    QPointF toSheet(const QPointF& position) const;
    QRectF toView(const QRectF& area) const;
    QRectF gripRect(const DesignGrip& grip) const;
    int gripAt(const QPointF& position, DesignScene::Object& object) const;

    void layOut();
    void sceneChanged();
    void pressObject(const DesignScene::Object& object, Qt::KeyboardModifiers modifiers);
    QPointF onSheet(const QPointF& point, double free) const; // no nearer than that to its edges
    void dragTo(const QPoint& position);
    void endDrag();
    QPointF moveOffset(const QPointF& point) const;
    void finishBand();
    void showPointer(const QPoint& position);
    void moveByKey(const QPointF& direction, Qt::KeyboardModifiers modifiers);
    void reveal(const QRectF& area);
    bool openText(const DesignScene::Object& object);
    void closeText();

    DesignScene* m_scene;
    QWidget* m_across;
    QWidget* m_down;
    Dragging* m_dragging;
    std::function<void(PagePainter&)> m_background;
    Maker m_maker;
    KeySteps m_steps;
    int m_zoom = 100;
    bool m_locked = false;
    bool m_editsTexts = false;
    QPlainTextEdit* m_text = nullptr; // while it is open
    DesignScene::Object m_written;    // whose text it is
    QString m_textBefore;

    Drag m_drag = Drag::Nothing;
    QPointF m_pressedAt; // on the sheet, as are the others
    QPointF m_mouseAt;
    int m_grip = 0;
    DesignScene::Object m_pulled;
    DesignScene::Object m_shape;   // what is being drawn or sized, as it would be
    std::optional<QRectF> m_frame; // around what is being moved, or to select
};
