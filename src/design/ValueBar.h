// The boxes of a designer's tool bars that show where the current object lies, and the zoom. A typed place or
// size goes to everything that is selected.
#pragma once

#include "DesignObject.h"
#include "ZoomRange.h"

#include <QObject>

#include <array>

class DesignCanvas;
class QComboBox;
class QLabel;
class QLineEdit;
class QToolBar;

class ValueBar : public QObject {
    Q_OBJECT

public:
    ValueBar(DesignCanvas* canvas, const ZoomRange& range, QToolBar* places, QToolBar* zoom);

    void take(); // what is still being typed: buttons and shortcuts leave the keyboard in its box

private:
    void show();
    bool takeMeasure(DesignObject::Measure which); // false when the text was refused
    bool takeZoom();
    void refuse(QWidget* box, const QString& problem, const QString& title) const;

    DesignCanvas* m_canvas;
    ZoomRange m_range;
    std::array<QLabel*, 4> m_names;
    std::array<QLineEdit*, 4> m_boxes;
    QComboBox* m_zoom;
};
