// The survey points of the job: to edit them, or to pick one, which can be edited first.
#pragma once

#include "SurveyPoints.h"

#include <QDialog>

class ListView;
class QPushButton;

class frmSokutenList : public QDialog {
    Q_OBJECT

public:
    enum Mode { Edits, Picks };
    frmSokutenList(ProjectDatabase& job, Mode mode, QWidget* owner);

    QString Sokuten() const; // the name of the chosen point
    void SetSokuten(const QString& name);

    void accept() override;
    void reject() override;

private:
    void fill(qsizetype current);
    qsizetype current() const; // -1: none
    void add();
    void change();
    void remove();
    void makeSeries();

    ProjectDatabase& m_job;
    const Mode m_mode;
    QList<SurveyPoint> m_stored; // as the job has them
    QList<SurveyPoint> m_points;
    ListView* vfaSokutenList;
    QPushButton* cmdEdit;
    QPushButton* cmdDelete;
    QPushButton* cmdOK;
};
