// A small window whose arrows move the selected objects by so many millimetres. All designers keep one place
// for it.
#pragma once

#include <QWidget>

class DesignScene;
class LengthBox;

class frmMoveBar : public QWidget {
    Q_OBJECT

public:
    frmMoveBar(DesignScene* scene, QWidget* owner);

private:
    void move(const QPointF& direction);

    DesignScene* m_scene;
    LengthBox* txt;
};
