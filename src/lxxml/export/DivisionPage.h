// The page of the export wizard on which the user divides the data over media, or doesn't.
#pragma once

#include <QWidget>

class QCheckBox;
class QComboBox;
class QLabel;
class QPushButton;
class QRadioButton;
class QSpinBox;
class QGroupBox;

class DivisionPage : public QWidget {
    Q_OBJECT

public:
    DivisionPage();

    // The first medium of some standards has room for a viewer, which the user adds.
    void offer(bool canDivide, bool needsViewer);
    void showNeeded(const QString& size);

    bool isDivided() const;
    QString kindName() const;
    int diskSize() const { return m_diskSize; } // megabytes
    int sectorSize() const { return m_sectorSize; }
    qint64 reserve() const; // bytes for the viewer
    void saveReserve() const;

signals:
    void reserveChanged();

private:
    void update();
    void takeKind(int kind);
    void setSizes();

    QRadioButton* optWhole;
    QRadioButton* optDivide;
    QComboBox* cboDivide;
    QPushButton* cmdSizes;
    QLabel* lblNeeded;
    QGroupBox* fraReserve;
    QCheckBox* chkReserve;
    QSpinBox* txtReserve;
    int m_diskSize = 0;
    int m_sectorSize = 0;
    bool m_needsViewer = false;
};
