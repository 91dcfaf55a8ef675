// Lets the user choose what a view shows, in which order and how large.
#pragma once

#include "mdlLX5RegView.h"

#include <QDialog>

class ListView;
class QLineEdit;
class QPushButton;
class QTreeWidgetItem;

class frmSetCols : public QDialog {
    Q_OBJECT

public:
    frmSetCols(mdlLX5RegView::View view, const QList<mdlLX5RegView::ViewColumn>& columns,
               QWidget* owner = nullptr);

    // As the user left them; to be stored when the dialog was accepted.
    QList<mdlLX5RegView::ViewColumn> columns() const;

private:
    void updateButtons();
    void setShown(bool isShown);
    void moveRow(int step);

    const QList<mdlLX5RegView::ViewColumn> m_columns;
    ListView* lvwList;
    QLineEdit* txtWidth;
    QPushButton* cmdUp;
    QPushButton* cmdDown;
    QPushButton* cmdShow;
    QPushButton* cmdHide;
};
