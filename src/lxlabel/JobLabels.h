// The labels of a job: the file that keeps them, and the job's record that their texts follow. Shows nothing.
#pragma once

#include "CPrintPositions.h"
#include "LabelStyle.h"
#include "basDataFileIO.h"

class JobLabels {
public:
    // Of works or of an engagement, as basGetData has them.
    JobLabels(const QString& jobFolder, int showType) : m_folder(jobFolder), m_showType(showType) {}

    LabelStyle style;
    CPrintPositions positions = CPrintPositions::read();

    // The job's own file, unless another is named. One that isn't there yet begins as the shipped style.
    // Answers what the user should know: that the file is damaged, or that the job can't be read.
    QStringList open(const QString& file = {});
    bool isChanged() const { return style != m_saved && style != m_declined; }
    void decline() { m_declined = style; } // the user doesn't want it saved as it is now
    QStringList lacking() const;           // characters that the file can't keep
    void save();                           // throws

    basDataFileIO::OrdererCodes ordererCodes() const;

    // Styles that ship with the programs: that of new jobs, and one with a layout for each kind of sheet.
    QString defaultFile() const;
    static QList<LabelSheet> templates();

private:
    bool read();
    void write() const;

    QString m_folder;
    int m_showType;
    QString m_file;
    QString m_damage; // why the file mustn't be written over
    std::optional<basDataFileIO::JobTexts> m_job;
    LabelStyle m_saved;
    std::optional<LabelStyle> m_declined;
};
