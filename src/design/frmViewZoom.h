// Asks for the zoom of a canvas.
#pragma once

#include "ZoomRange.h"

#include <QDialog>

class DesignCanvas;
class QComboBox;

class frmViewZoom : public QDialog {
    Q_OBJECT

public:
    frmViewZoom(DesignCanvas* canvas, const ZoomRange& range, QWidget* owner);

    void accept() override;

private:
    DesignCanvas* m_canvas;
    ZoomRange m_range;
    QComboBox* cboZoom;
};
