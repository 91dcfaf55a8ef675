// Lets the user divide data over media of some kind, or not.
#pragma once

#include "MediaKinds.h"

#include <QWidget>

class QComboBox;
class QPushButton;
class QRadioButton;

class DivisionBox : public QWidget {
    Q_OBJECT

public:
    explicit DivisionBox(MediaKinds kinds);

    void offer(bool canDivide);

    bool isDivided() const;
    QString kindName() const;
    // Both sizes hold a value even while isDivided() is false.
    int diskSize() const { return m_diskSize; } // megabytes
    int sectorSize() const { return m_sectorSize; }

signals:
    void changed();

private:
    // Hides QWidget's update(): calls in this class set the controls rather than ask for a
    // repaint.
    void update();
    void takeKind(int kind);
    void setSizes();

    // Only a view: the list behind it must outlive this box.
    const MediaKinds m_kinds;
    QRadioButton* optWhole;
    QRadioButton* optDivide;
    QComboBox* cboDivide;
    QPushButton* cmdSizes;
    int m_diskSize = 0;
    int m_sectorSize = 0;
};
