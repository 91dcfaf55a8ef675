// The page of the export wizard on which the user divides the data over media, or doesn't.
#pragma once

#include <QWidget>

class DivisionBox;
class QCheckBox;
class QGroupBox;
class QLabel;
class QSpinBox;

class DivisionPage : public QWidget {
    Q_OBJECT

public:
    DivisionPage();

    // On the first medium room can be left for a viewer, which the user adds.
    void offer(bool canDivide, bool needsViewer);
    void showNeeded(const QString& size);

    const DivisionBox& division() const { return *m_division; }
    qint64 reserve() const; // bytes for the viewer
    void saveReserve() const;

signals:
    void reserveChanged();

private:
    void update();

    DivisionBox* m_division;
    QLabel* lblNeeded;
    QGroupBox* fraReserve;
    QCheckBox* chkReserve;
    QSpinBox* txtReserve;
    bool m_needsViewer = false;
};
