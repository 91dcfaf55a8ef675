// Makes a series of survey points, from one distance to another.
#pragma once

#include "SurveyPoints.h"

#include <QDialog>

class DistanceBox;
class QCheckBox;
class QComboBox;

class frmSokutenAuto : public QDialog {
    Q_OBJECT

public:
    explicit frmSokutenAuto(QWidget* owner);
    ~frmSokutenAuto() override;

    const QList<SurveyPoint>& points() const { return m_points; }

    void accept() override;

private:
    DistanceBox* txtBP;
    DistanceBox* txtEP;
    DistanceBox* txtPitch;
    QCheckBox* chkHeader;
    QComboBox* cboHeader;
    DistanceBox* txtDistance;
    QList<SurveyPoint> m_points;
};
