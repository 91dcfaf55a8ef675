// The named print positions: the user adds, renames, moves and deletes them, and types their offsets. The
// sheets that use them go along.
#pragma once

#include <QDialog>

class CPrintPositions;
class FlexGrid;
class QPushButton;
struct LabelSheet;

class frmPrtPos : public QDialog {
    Q_OBJECT

public:
    frmPrtPos(CPrintPositions& positions, QList<LabelSheet>& sheets, QWidget* owner);

    void accept() override;

private:
    QPushButton* addButton(const char* name, const QString& caption, const QString& tip,
                           void (frmPrtPos::*run)());
    void setRow(int row, const QString& name, const QPoint& margin);
    void insertRow(int row);
    void add();
    void insert();
    void remove();
    void moveUp();
    void moveDown();
    void move(int step);
    void update();
    bool mayRename(int row);
    CPrintPositions positions() const;
    void follow(LabelSheet& sheet) const;
    void warn(const QString& text);

    CPrintPositions& m_positions;
    QList<LabelSheet>& m_sheets;
    FlexGrid* vfaPos;
    QPushButton *cmdAdd, *cmdInsert, *cmdDel, *cmdUp, *cmdDown;
};
