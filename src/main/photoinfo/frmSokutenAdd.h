// Takes the name and distance of a survey point: of a new one, or any number of them, or of one that changes.
#pragma once

#include "SurveyPoints.h"

#include <QDialog>

class DistanceBox;
class QCheckBox;
class QComboBox;

class frmSokutenAdd : public QDialog {
    Q_OBJECT

public:
    enum EditMode { Add, Change };
    frmSokutenAdd(EditMode mode, const SurveyPoint& point, QWidget* owner);
    ~frmSokutenAdd() override;

    void accept() override;

signals:
    void entered(const SurveyPoint& point);

private:
    EditMode m_mode;
    QComboBox* cboSokuten;
    DistanceBox* txtTuika;
    QCheckBox* chkContinuous;
};
