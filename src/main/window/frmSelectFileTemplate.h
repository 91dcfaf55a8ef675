// Lets the user choose the style from which a job's labels begin.
#pragma once

#include "mdlFileTemplate.h"

#include <QDialog>

class QTreeWidget;

class frmSelectFileTemplate : public QDialog {
    Q_OBJECT

public:
    frmSelectFileTemplate(const QList<mdlFileTemplate::Template>& templates, QWidget* owner);

    QString FileTemplate() const; // the path; empty when the user gave up

private:
    QTreeWidget* m_list;
};
