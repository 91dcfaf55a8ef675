// The paper of what is printed, and how its pages lie on it.
#pragma once

#include "SheetPlan.h"

#include <QWidget>

class NumberBox;
class PaperBox;
class QComboBox;
struct PrintSetup;

class PageTab : public QWidget {
    Q_OBJECT

public:
    // A note says what else there is to know of the paper.
    explicit PageTab(PrintSetup& setup, const QString& note = {});

    void reset();
    void save() const;
    SheetStyle sheet() const;

signals:
    void sheetChanged();

private:
    PrintSetup& m_setup;
    PaperBox* m_paper;
    QComboBox* cboSpread;
    QComboBox* cboBindPos;
    NumberBox* txtToji;
    NumberBox* txtOffsetHorz;
    NumberBox* txtOffsetVert;
};
