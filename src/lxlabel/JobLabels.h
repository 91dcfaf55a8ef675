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
    QStringList reopen(); // what somebody else has saved meanwhile, in place of what was changed here
    // What others have corrected in the job since, and the day: texts that were typed for the labels stay.
    QStringList followJob();
    LabelData record() const; // the texts of the job itself; empty without any

    // What isn't in the file yet, by the names that the user knows.
    QStringList unsaved() const;
    // The user doesn't want it there: the layouts are as they were last saved. The texts stay until the end.
    void decline();
    QStringList lacking() const; // characters that the file can't keep
    // False, and nothing is written, when somebody else has saved since these labels were opened: the caller
    // asks whose hold. Throws.
    bool save(bool replacesOthers = false);

    basDataFileIO::OrdererCodes ordererCodes() const;

    // Styles that ship with the programs: that of new jobs, and one with a layout for each kind of sheet.
    QString defaultFile() const;
    static QList<LabelSheet> templates();

private:
    bool read();
    void readJob(QStringList& problems);
    void write();
    void requireInside() const;
    QByteArray storedNow() const;
    QList<LabelSheet> placed(QList<LabelSheet> sheets) const;

    QString m_folder;
    int m_showType;
    QString m_file;
    QString m_damage; // why the file mustn't be written over
    std::optional<basDataFileIO::JobTexts> m_job;
    QByteArray m_content; // of the file, as it was last read or written here
    LabelStyle m_saved;
    std::optional<LabelData> m_declined;
};
