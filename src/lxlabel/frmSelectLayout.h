// The layouts of a style. Of the job's own ones the user edits, previews or deletes one, or begins a new one;
// of another file's he takes one over.
#pragma once

#include "LabelStyle.h"

#include <QDialog>

class QPushButton;
class QTreeWidget;

class frmSelectLayout : public QDialog {
    Q_OBJECT

public:
    enum Source { Own, Foreign };
    enum Choice { None, Edit, New, Preview };

    frmSelectLayout(const QList<LabelSheet>& sheets, Source source, QWidget* owner, int place = 0);

    Choice choice() const { return m_choice; }
    int place() const;                                           // of the chosen layout
    const QList<LabelSheet>& sheets() const { return m_sheets; } // that the user left

private:
    void choose(Choice choice);
    void deleteChosen();
    void update();

    QList<LabelSheet> m_sheets;
    Choice m_choice = None;
    QTreeWidget* lvFile;
    QList<QPushButton*> m_forOne; // buttons that need a layout
};
