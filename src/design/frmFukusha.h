// Copies the selected objects to a place so many millimetres beside them, as often as the user wants.
#pragma once

#include <QDialog>

class DesignScene;
class LengthBox;

class frmFukusha : public QDialog {
    Q_OBJECT

public:
    frmFukusha(DesignScene* scene, QWidget* owner);

private:
    QPointF offset() const;

    DesignScene* m_scene;
    LengthBox* txtX;
    LengthBox* txtY;
};
