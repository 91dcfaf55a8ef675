// Below the tool bar of the preview: where the sheet begins on the paper. The user chooses a named position,
// or types offsets, which are the sheet's own until he registers them.
#pragma once

#include <QWidget>

class CPrintPositions;
class LengthBox;
class QComboBox;
class QPushButton;
struct LabelSheet;

class PositionBar : public QWidget {
    Q_OBJECT

public:
    PositionBar(CPrintPositions& positions, LabelSheet& sheet);

signals:
    void changed();

private:
    void show();
    void showWhose();
    void choose(int place);
    void take(int place);
    void takeOffsets();
    void registerPosition();

    CPrintPositions& m_positions;
    LabelSheet& m_sheet;
    QComboBox* cboPrtposi;
    LengthBox* m_top;
    LengthBox* m_left;
    QPushButton* cmdSetPosi;
};
