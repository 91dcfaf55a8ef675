// A page of the options: the print offset of each layout, with a drawing of where its middle goes.
#pragma once

#include "CPrintPositions.h"

#include <QWidget>

class LengthBox;
class QComboBox;

class OffsetPage : public QWidget {
    Q_OBJECT

public:
    OffsetPage(const QList<LabelSheet>& sheets, const CPrintPositions& positions);

    // What was changed is the sheet's own from then on.
    void store(QList<LabelSheet>& sheets) const;

private:
    class Drawing;
    void show();
    void take(const LengthBox* typed);

    QList<LabelSheet> m_sheets;
    CPrintPositions m_positions;
    QComboBox* cboSheetName;
    LengthBox* m_down;
    LengthBox* m_across;
    Drawing* picSheet;
};
