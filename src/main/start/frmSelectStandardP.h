// Lets the user choose the standards that the open job follows.
#pragma once

#include "Standards.h"

#include <QDialog>

class ProjectDatabase;
class QCheckBox;
class QComboBox;
class QLabel;
class QLineEdit;
class QPushButton;
class QToolButton;

class frmSelectStandardP : public QDialog {
    Q_OBJECT

public:
    // The job is kept by reference and must outlive the dialog. Merely constructing the dialog can
    // already give the job a standard, if it had none.
    explicit frmSelectStandardP(ProjectDatabase& job, QWidget* owner = nullptr);

    // Whether the user confirmed a choice.
    bool Edit() const { return result() == Accepted; }

public slots:
    void accept() override;

private:
    void build();
    unsigned group() const;
    void changeGroup();
    // Null selects the first entry that passes the filters.
    void fillSettings(const Standards::Setting* current);
    void showSetting();
    void explainWorkKinds();
    // The new button calls show with the standard chosen at the time of the click.
    QPushButton* checkButton(const char* name, const QString& text,
                             void (*show)(const StandardSettings& standards, QWidget* owner));
    // Points into the Standards table; null when nothing is selected, so callers check it.
    const Standards::Setting* chosen() const;

    ProjectDatabase& m_job;
    QComboBox* cboSettingGroup;
    QCheckBox* chkLatest;
    QComboBox* cboSetting;
    QLabel* lblKojiType;
    QComboBox* cboKojiType;
    QToolButton* pnlHelp;
    QLabel* lblIndex;
    QLineEdit* txtIndex;
    QLineEdit* txtPhoto;
    QPushButton* cmdCheckIndex;
    QPushButton* cmdCheckPhoto;
    QLabel* lblDescription;
    QPushButton* cmdOK;
};
