// What the wizards that convert a job have in common: their caption and texts, and the end, where the user
// says whether to go on with the job.
#pragma once

#include "JobConversion.h"
#include "WizardFrame.h"

class QCheckBox;

class ConversionWizard : public WizardFrame {
    Q_OBJECT

public:
    // The converted job; empty when there is none, or when the user doesn't want to open it.
    QString fileToOpen() const { return m_open ? m_outputFile : QString(); }
    QString outputFile() const { return m_outputFile; }

protected:
    ConversionWizard(const QString& inputFile, QWidget* owner);

    const QString& inputFile() const { return m_inputFile; }
    struct Converted {
        QString file;             // the new job's database
        QStringList missing = {}; // what didn't come along, a line each
        QString note = {};
    };
    using Work = std::function<Converted()>; // throws what goes wrong
    void addWorkPages(const Work& work);
    JobConversion::Question askAboutDamage();

private:
    Outcome run(const Work& work);

    QString m_inputFile;
    QString m_outputFile;
    QCheckBox* chkOpenThisFile;
    bool m_open = false;
};
