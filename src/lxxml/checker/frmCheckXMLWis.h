// Checks a delivery medium: the user says where it is and sees what it is, the check runs, and the last page
// leads to what it found.
#pragma once

#include "DataCheck.h"
#include "WizardFrame.h"

class MediumBox;
class QLabel;
class QPushButton;
class QRadioButton;

class frmCheckXMLWis : public WizardFrame {
    Q_OBJECT

public:
    explicit frmCheckXMLWis(QWidget* owner = nullptr);

    // For a medium that the command line names. One that isn't there leaves the user where he can choose
    // another.
    void StartWithPath(const QString& path);

private:
    QWidget* settingsContent();
    QWidget* reportsContent();
    bool leaveSource();
    bool leaveSettings();

    Outcome RunCheck();
    Outcome outcomeOfCheck() const;
    void showReports();

    DataCheck m_check;

    MediumBox* m_source;
    QRadioButton* optCheck[2];
    class QPlainTextEdit* txtSummary;
    QPushButton* cmdReport[2]; // of the index file, of the photos
    QLabel* lblReport[2];
};
