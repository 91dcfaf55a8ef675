// Checks a delivery medium: the user says where it is and sees what it is, the check runs, and the last page
// leads to what it found.
#pragma once

#include "DataCheck.h"
#include "StandardVersion.h"
#include "WizardFrame.h"

class QGroupBox;
class QLineEdit;
class QRadioButton;

class frmCheckXMLWis : public WizardFrame {
    Q_OBJECT

public:
    explicit frmCheckXMLWis(QWidget* owner = nullptr);

    // For a medium that the command line names. One that isn't there leaves the user where he can choose
    // another.
    void StartWithPath(const QString& path);

protected:
    bool eventFilter(QObject* watched, QEvent* event) override;

private:
    // A line that tells about the medium.
    struct Row {
        QLabel* caption;
        QLabel* value;
    };

    QWidget* sourceContent();
    QWidget* settingsContent();
    QWidget* reportsContent();
    void addRow(class QGridLayout* layout, const QString& caption);

    QString mediaFolder() const;
    bool ReadStandard();
    bool readMedium(); // and says so when there is none
    void chooseMedium();
    bool leaveSource();
    bool leaveSettings();
    QString summary() const;

    bool isEngagement() const;
    Outcome RunCheck();
    bool wasCancelled() const;
    Outcome outcomeOfCheck() const;
    void showReports();

    StandardVersion m_medium;
    DataCheck m_check;

    QLineEdit* txtKoji;
    QGroupBox* fraInfo;
    QList<Row> m_rows;
    QRadioButton* optCheck[2];
    class QPlainTextEdit* txtSummary;
    QPushButton* cmdReport[2]; // of the index file, of the photos
    QLabel* lblReport[2];
};
