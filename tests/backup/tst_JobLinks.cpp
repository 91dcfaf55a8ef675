// Whatever link stands in the place of a name that the programs use in a job, and whatever is done with the
// job: a file outside stays as it was.
#include "Failure.h"
#include "JobCompaction.h"
#include "JobId.h"
#include "JobLinks.h"
#include "JobMirror.h"
#include "Paths.h"
#include "Progress.h"
#include "ProjectDatabase.h"
#include "SampleJob.h"
#include "mdlLXConvKojiDB.h"

#include <QDir>
#include <QFileInfo>
#include <QTest>

#include <sys/stat.h>

// Puts a link to a private file or folder in the place of a name from JobLinks::names, first in a
// job and then in its mirror, runs what writes to a job, and checks that the private content is
// unchanged. The first mirror has to be made before the link is put, since the second half needs a
// copy to put one into. Two further tests settle what JobLinks::in reports, and what a run does
// when the whole mirror folder is a link.
class tst_JobLinks : public QObject {
    Q_OBJECT

private:
    static bool isFolder(const QString& name) {
        return QStringList{"PHOTO", "style", "bak", ".~new"}.contains(name);
    }

    // The user's own file, or folder with one.
    static QString makePrivate(const QTemporaryDir& outside, bool isFolder) {
        // The folder holds PIC/P0000001.JPG, the relative path that a photo has below PHOTO, so a
        // write that followed a PHOTO link would hit exactly this file.
        const QString path = outside.filePath("private");
        if (isFolder) QDir().mkpath(path + "/PIC");
        Paths::writeFile(isFolder ? path + "/PIC/P0000001.JPG" : path, "private");
        return path;
    }

    static QByteArray contentOf(const QString& path) {
        return Paths::readFile(QFileInfo(path).isDir() ? path + "/PIC/P0000001.JPG" : path);
    }

    static void putLink(const QString& target, const QString& path) {
        // QFile::link fails where the name is taken, so whatever stands there goes first. Where
        // nothing does, the failed removal doesn't matter.
        QFileInfo(path).isDir() ? QDir(path).removeRecursively() : QFile::remove(path);
        QVERIFY(QFile::link(target, path));
    }

private slots:
    void leadNowhere_data() {
        QTest::addColumn<QString>("name");
        // A pattern can't be the name of a link, so it gets an example that it matches: "~lx*" is
        // tested as "~lx1.bak.damaged". Names without an entry stand for themselves.
        const QHash<QString, QString> examples{{"Photo.*", "Photo.lxg-new"}, {"PicInfo.*", "PicInfo.lxg"},
                                               {"Index.*", "Index.dt"},      {"design.*", "design.dt"},
                                               {"~lx*", "~lx1.bak.damaged"}, {"~tmPhoto*", "~tmPhoto.new"}};
        for (const QString& name : JobLinks::names)
            QTest::newRow(qPrintable(name)) << examples.value(name, name);
        QTest::newRow("the job itself") << "Photo.lxg";
    }
    void leadNowhere() {
        QFETCH(QString, name);
        SampleJob job;
        job.fill();
        JobId::ensure(job.database());
        job.close();
        const QTemporaryDir outside, backups;
        const QString file = makePrivate(outside, isFolder(name)), link = job.folder() + u'/' + name;
        const auto mirror = [&] {
            NoProgress progress;
            JobMirror::update(job.folder(), backups.path(), JobMirror::Leftovers::Remove, progress);
        };
        mirror();
        const QString copy = backups.filePath(QFileInfo(job.folder()).fileName()) + u'/' + name;

        putLink(file, link);
        QCOMPARE(JobLinks::in(job.folder()), QStringList{link});
        // Whether a step succeeds or refuses is left open; what counts is the private content
        // afterwards.
        attempt([&] {
            ProjectDatabase opened(ProjectDatabase::Owner::Library);
            opened.OpenProjectFile(job.databaseFile());
            JobTransaction transaction(opened);
            opened.RequireConnection().execute("UPDATE tPicInfo SET Place = 'No.1'");
            transaction.commit();
        });
        KeepDatedBackup(job.databaseFile());
        CompactDatabaseFile(job.databaseFile(), true);
        attempt([&] { RepairDatabaseFile(job.databaseFile()); });
        attempt([&] { mdlLXConvKojiDB::ConvertToVersion7(job.databaseFile()); });
        attempt(mirror);
        QCOMPARE(contentOf(file), "private");

        // Removes the link itself, not what it leads to. The link in the mirror is then the only
        // one.
        QFile::remove(link);
        putLink(file, copy);
        attempt(mirror);
        QCOMPARE(contentOf(file), "private");
    }

    void findsPipesAndSparesTheUsersOwn() {
        const SampleJob job;
        const QTemporaryDir outside;
        QVERIFY(QFile::link(outside.path(), job.folder() + "/図面"));
        QCOMPARE(JobLinks::in(job.folder()), QStringList());
        const QString pipe = job.folder() + "/Photo.lxg-new";
        // Opening a pipe waits for somebody at its other end, so JobLinks::in has to report it
        // like a link.
        QVERIFY(mkfifo(QFile::encodeName(pipe), 0600) == 0);
        QCOMPARE(JobLinks::in(job.folder()), QStringList{pipe});
    }

    void leavesALinkInTheMirrorsPlaceAlone() {
        SampleJob job;
        job.fill();
        const QTemporaryDir outside, backups;
        const QString file = makePrivate(outside, true);
        QVERIFY(QFile::link(file, backups.filePath(QFileInfo(job.folder()).fileName())));
        NoProgress progress;
        attempt(
            [&] { JobMirror::update(job.folder(), backups.path(), JobMirror::Leftovers::Remove, progress); });
        QCOMPARE(contentOf(file), "private");
    }
};

QTEST_GUILESS_MAIN(tst_JobLinks)
#include "tst_JobLinks.moc"
