// Plans the media of a large job and writes its photo file: time and memory.
// bench_photofile [photos]
#include "CreatePHOTO03.h"
#include "SampleJob.h"

#include <QCoreApplication>
#include <QElapsedTimer>
#include <QFile>
#include <QFileInfo>

#include <cstdio>

// Fills a job by inserting its rows directly, with empty files in place of pictures, then lets the
// writer plan the media and save the photo file. The two phases are timed one after the other, and
// the peak memory is taken from the kernel's status file. All rows go in as one transaction, since
// committing tens of thousands of them singly would take far longer. The names in the rows and
// those of the files come from the same number and must go on matching.
static void fill(SampleJob& job, int photos) {
    const int folder = job.addFolder("土工");
    const Database& database = job.database();
    Transaction transaction(database);
    for (int id = 1; id <= photos; ++id) {
        // Photo 42 gets 0000042.JPG, which becomes P0000042.JPG for the picture and D0000042.JPG
        // for the drawing.
        const QString number = QString("%1.JPG").arg(id, 7, 10, QChar('0'));
        database.insert("tPicInfo", {{"PicInfoID", id},
                                     {"FolderID", folder},
                                     {"ViewNo", id},
                                     {"SerialNo", QString::number(id)},
                                     {"PicFileName", 'P' + number},
                                     {"Folder1", "工事"},
                                     {"Folder2", "施工状況写真"},
                                     {"Folder3", "河川土工"},
                                     {"Folder4", "掘削工"},
                                     {"PicFileTitle", "床掘 全景"},
                                     {"Place", "No.10+5.0"},
                                     {"ShootDate", "20240401"},
                                     {"ManagedVal", "幅 = 1002(1000)"},
                                     {"ContractorNote", "設計図書のとおり施工した。"}});
        database.insert("tPicInfoDra",
                        {{"ID", id}, {"PicInfoID", id}, {"ViewNo", 1}, {"DraFileName", 'D' + number}});
        // Opening for writing creates the file, and the temporary QFile closes it at once. So
        // 50,000 photos make 100,000 files without content.
        for (const QString& name : {"PIC/P" + number, "DRA/D" + number})
            QFile(job.folder() + "/PHOTO/" + name).open(QIODevice::WriteOnly);
    }
    transaction.commit();
}

// Returns the kernel's own text, number and unit together, or nothing if the status can't be read.
// That is why it is printed as a string.
static QByteArray peakMemory() {
    QFile status("/proc/self/status");
    if (!status.open(QIODevice::ReadOnly)) return {};
    const QByteArray text = status.readAll();
    // Skips the six characters of the label, so that the value begins right after the colon; the
    // blanks around it are trimmed.
    const qsizetype line = text.indexOf("VmHWM:") + 6;
    return text.mid(line, text.indexOf('\n', line) - line).trimmed();
}

int main(int count, char** arguments) {
    QCoreApplication application(count, arguments);
    const int photos = count > 1 ? QByteArray(arguments[1]).toInt() : 50'000;
    SampleJob job;
    fill(job, photos);

    CreatePHOTO03 writer;
    writer.DatabaseFile = job.databaseFile();
    writer.StandardType = 14;
    const QString file = job.folder() + "/PHOTO.XML";
    QElapsedTimer timer;
    timer.start();
    NoProgress nobody;
    // If the document can't be created, no media numbers are given out. Saving is tried all the
    // same, but the exit code is then 1.
    const bool isPlanned = writer.CreateXMLDoc() && writer.UpdateXMLMediaNo(nobody);
    // Reads the time of the planning and starts anew, so the second figure holds the saving alone.
    const qint64 planned = timer.restart();
    const bool isWritten = writer.SaveXMLDoc(file, nobody);
    std::printf("%d photos: planned in %lld ms, written in %lld ms (%lld bytes), at most %s of memory\n",
                photos, planned, timer.elapsed(), QFileInfo(file).size(), peakMemory().constData());
    return isPlanned && isWritten ? 0 : 1;
}
