// Every file that can lie in a job's folder: what goes along into copies of the job, and what stays behind.
#include "BackupSet.h"
#include "DiscPrompts.h"
#include "JobId.h"
#include "JobLinks.h"
#include "JobMerge.h"
#include "JobMirror.h"
#include "JobParts.h"
#include "JobRestore.h"
#include "Paths.h"
#include "Progress.h"
#include "SampleJob.h"

#include <QDir>
#include <QTest>

#include <algorithm>

// In a backup of the data, a mirror, the job that comes back from the backup, and one that two jobs became;
// and whether it goes when the job is deleted.
struct Content {
    const char* file;
    const char* copies;
};
static constexpr Content contents[] = {
    {"Photo.lxg", "backup mirror restored merged deleted"},
    {"PHOTO/PIC/P0000001.JPG", "backup mirror restored merged deleted"},
    {"PHOTO/DRA/D0000001.JPG", "backup mirror restored merged deleted"},
    {"PHOTO/DRA/D0000001.P21", "backup mirror restored merged deleted"}, // of which the picture was made
    {"PHOTO/FIG/F0000001.JPG", "backup mirror restored merged deleted"},
    {"style/Klblstl.ztd", "backup mirror restored merged deleted"},
    {"style/Glblstl.ztd", "backup mirror restored merged deleted"},
    {"電子納品事前協議チェックシート.xls", "backup mirror restored merged deleted"},
    {"電子成果品検査結果表.xls", "backup mirror restored merged deleted"},
    {"技術関係資料登録票.xls", "backup mirror restored merged deleted"},
    // Made again where they are missing: the user chooses whether a backup has them.
    {"PHOTO/PICM/P0000001.TNM", "backup restored deleted"},
    {"PHOTO/PICS/P0000001.TNS", "backup restored deleted"},

    // Older states of the database.
    {"bak/lx202604010900.lxb", "deleted"},
    {"bak/damaged20260401090000.lxg", "deleted"},
    {"Photo.bak", "deleted"},
    {"Photo.bak1", "deleted"},
    // What programs have left that were killed.
    {"PHOTO/~files1.txt", "deleted"},
    {"PHOTO/PIC/.new1/1.JPG", "deleted"},
    {"~tmPhoto.new", "deleted"},
    {".~new/PHOTO/PIC/P0000001.JPG", "deleted"},
    {"~lx1.bak", ""},
    // Whose mirror the folder is.
    {".source", "deleted"},
    // Version 3 and the delivery-data program have files of their own there.
    {"PicInfo.lxg", ""},
    {"Index.dt", ""},
    {"design.dt", ""},
    {"PhotoRen.log", ""},
    // The user's.
    {"BackupLog.log", ""},
    {"style/見本.png", ""},
    {"図面/平面図.pdf", ""},
    {"覚書.txt", ""},
};

class tst_JobContents : public QObject {
    Q_OBJECT

private slots:
    void goesAlongOrStays() {
        SampleJob sample, other;
        sample.fill();
        sample.database().execute("UPDATE tPicInfo SET FigFileName = 'F0000001.JPG' WHERE PicInfoID = 1");
        JobId::ensure(sample.database());
        sample.close();
        other.addPhoto(other.addFolder("土工"));
        other.close();
        const QTemporaryDir place;
        const QString job = sample.folder(), name = QFileInfo(job).fileName(), set = place.filePath("set"),
                      mirrors = place.filePath("mirrors"), jobs = place.filePath("jobs"),
                      merged = place.filePath("merged");
        for (const Content& content : contents) {
            const QString path = job + u'/' + content.file;
            QVERIFY(QDir().mkpath(QFileInfo(path).path()));
            if (!QFileInfo::exists(path)) Paths::writeFile(path, content.file);
        }
        const QStringList parts = JobParts::of(sample.databaseFile());
        for (const QString& folder : {set, mirrors, jobs})
            QVERIFY(QDir().mkdir(folder));

        NoProgress progress;
        DiscPrompts nobody;
        const BackupSet::Order order{sample.databaseFile(), BackupSet::Content::DataWithThumbnails, set};
        QCOMPARE(BackupSet::write(order, {}, progress).faults, QStringList());
        QCOMPARE(JobMirror::update(job, mirrors, JobMirror::Leftovers::Remove, progress), QStringList());
        QVERIFY(JobRestore(set + "/BackupLog.log", jobs).run(nobody, progress).isRestored);
        QString made;
        QCOMPARE(JobMerge::makeJob({merged, 0}, {{{sample.databaseFile()}, {other.databaseFile()}}}, progress,
                                   made),
                 QStringList());
        const std::pair<const char*, QString> copies[] = {{"backup", set + u'/' + name},
                                                          {"mirror", mirrors + u'/' + name},
                                                          {"restored", jobs + u'/' + name},
                                                          {"merged", merged}};
        for (const Content& content : contents) {
            QStringList found;
            for (const auto& [copy, folder] : copies) {
                const bool isOwn = copy == QByteArray("mirror") && content.file == QByteArray(".source");
                if (QFileInfo::exists(folder + u'/' + content.file) && !isOwn) found << copy;
            }
            const QString path = job + u'/' + content.file;
            if (std::ranges::any_of(
                    parts, [&](const QString& part) { return path == part || path.startsWith(part + u'/'); }))
                found << "deleted";
            QVERIFY2(found.join(u' ') == content.copies,
                     qPrintable(QString(content.file) + ": " + found.join(u' ')));
        }
    }

    // Nothing that the programs put there is missing above.
    void namesAreKnown() {
        for (const QString& name : JobLinks::names)
            QVERIFY2(std::ranges::any_of(contents,
                                         [&](const Content& content) {
                                             return QDir::match(name,
                                                                QString(content.file).section(u'/', 0, 0));
                                         }),
                     qPrintable(name));
    }
};

QTEST_MAIN(tst_JobContents)
#include "tst_JobContents.moc"
