// Photos that come into a job in which others work: nobody waits, and whatever happens, each comes once.
#include "Failure.h"
#include "NewPhotos.h"
#include "Paths.h"
#include "Progress.h"
#include "ProjectDatabase.h"
#include "SampleJob.h"

#include <QDir>
#include <QTest>

#include <sys/stat.h>
#include <vector>

// More than one batch holds, so store is needed again after the first batch is through.
static constexpr qsizetype count = NewPhotos::batchSize + 6;

// Each file holds the place of its photo among them, and so does the photo's title.
class Numbered : public NewPhotos::Intake {
public:
    explicit Numbered(ProjectDatabase& job) : m_job(job), m_copies(count) {}
    // Runs when the rows and files of a batch are there but store hasn't returned yet, which lets
    // a test step in at that moment.
    std::function<void()> whileStoring = [] {};
    // Grows only when the function that store returns is called, so a batch reported twice or not
    // at all shows as a wrong sum.
    qsizetype told = 0;

    QString what(qsizetype) const override { return "copying"; }
    QStringList copy(qsizetype photo, const QString& path) override {
        Paths::writeFile(path, QByteArray::number(photo));
        m_copies[size_t(photo)] = path;
        return {path};
    }
    bool goesOnWithout(qsizetype, const Failure&) override { return false; }
    NewPhotos::Batch store(qsizetype first, qsizetype size, const std::function<void()>& next) override {
        const Database& rows = m_job.RequireConnection();
        for (qsizetype i = first; i < first + size; ++i) {
            PicInfo3 photo;
            // The number is free only until addRows stores the photo, so each photo must be added
            // before the next one asks. The file's name is made from it.
            photo.picid = rows.nextId("tPicInfo", "PicInfoID");
            photo.PicFileName = mdlLXCommon::GetNumberedFileName(u'P', photo.picid);
            photo.PicFileTitle = QString::number(i);
            NewPhotos::giveName(m_job, {m_copies[size_t(i)]},
                                m_job.GetPicFolder() + u'/' + photo.PicFileName);
            NewPhotos::addRows(rows, photo);
            next();
        }
        whileStoring();
        return {size, [this, size] { told += size; }};
    }

private:
    ProjectDatabase& m_job;
    std::vector<QString> m_copies;
};

// Hands the text of each step to a function, which lets a test act in the middle of takeIn. It
// returns true, so the work is never cancelled.
class Steps : public Progress {
public:
    explicit Steps(std::function<void(const QString&)> then) : m_then(std::move(then)) {}
    bool step(double, const QString& what, const QString&) override {
        m_then(what);
        return true;
    }

private:
    std::function<void(const QString&)> m_then;
};

class tst_NewPhotos : public QObject {
    Q_OBJECT

private slots:
    void eachComesOnce_data() {
        QTest::addColumn<QString>("event");
        for (const char* event :
             {"a colleague writes while files are copied", "a colleague saves for long",
              "the server stores without an answer", "a colleague clears up while this computer sleeps"})
            QTest::newRow(event) << event;
    }
    void eachComesOnce() {
        QFETCH(QString, event);
        SampleJob sample;
        sample.close();
        ProjectDatabase job(ProjectDatabase::Owner::MainProgram);
        QVERIFY(job.OpenProjectFile(sample.databaseFile()));
        // A second connection to the same file plays the colleague; it locks the job and later
        // sees only what was really committed.
        const Database colleague = Database::open(sample.databaseFile());
        const auto folders = [&] {
            return QDir(job.GetPicFolder()).entryInfoList({".new*"}, QDir::Dirs | QDir::Hidden);
        };
        // The colleague's lock lasts as long as this holds a transaction. It is declared after the
        // connection, so it goes first.
        std::unique_ptr<Transaction> saving;
        const auto fail = [] { throw Failure(Failure::DatabaseLocked); };
        Numbered photos(job);
        bool isFirst = true;
        if (event.contains("without an answer")) {
            job.WhenOthersWrite(fail); // called when what follows a commit fails
            // Only the first batch is hit: its commit goes through, and then a failure is thrown
            // as if it hadn't. Storing that batch again without a look at the job would double its
            // photos.
            photos.whileStoring = [&] {
                if (std::exchange(isFirst, false)) job.OnCommit(fail);
            };
        }
        Steps steps([&](const QString& what) {
            // In the event of the long save the lock ends only here, at the first step that isn't
            // copying. If takeIn waited without telling, the colleague would never finish.
            if (what != u"copying") saving.reset(); // the user is told that he waits
            if (event.contains("without an answer") || !std::exchange(isFirst, false)) return;
            // The folders named .new* hold work in progress. They vanish during the first step,
            // and yet each photo must arrive.
            if (event.contains("clears up"))
                for (const QFileInfo& folder : folders())
                    Paths::removeFolder(folder.filePath());
            else
                saving = std::make_unique<Transaction>(colleague);
            // Here the lock is taken and given back within one step, before any batch is stored.
            if (event.contains("writes")) saving.reset();
        });
        const NewPhotos::Taken taken = NewPhotos::takeIn(job, count, steps, photos);
        QVERIFY2(!taken.failure, taken.failure ? qPrintable(taken.failure->description()) : "");
        QCOMPARE(taken.count, count);
        QCOMPARE(photos.told, count);

        qsizetype place = 0;
        // Title and file content both hold the photo's place, so a swapped, missing or doubled
        // photo fails here, and so does a row that points to another photo's file.
        for (Query row(colleague, "SELECT PicFileName, PicFileTitle FROM tPicInfo ORDER BY PicInfoID");
             row.next(); ++place) {
            QCOMPARE(row.text(1), QString::number(place));
            QCOMPARE(Paths::readFile(job.GetPicFolder() + u'/' + row.text(0)), QByteArray::number(place));
        }
        QCOMPARE(place, count);
        // Hidden entries are counted too: nothing but the photos may remain, no .new* folder
        // either.
        QCOMPARE(
            QDir(job.GetPicFolder()).entryList(QDir::AllEntries | QDir::Hidden | QDir::NoDotAndDotDot).size(),
            count);
        QCOMPARE(QDir(job.GetPhotoFolder()).entryList(QDir::Files), QStringList());
    }

    // A group shares the folder: after a sudden end any of them must be able to clear up.
    void colleaguesMayClearUp() {
        SampleJob sample;
        sample.close();
        ProjectDatabase job(ProjectDatabase::Owner::MainProgram);
        QVERIFY(job.OpenProjectFile(sample.databaseFile()));
        // The leading 2 makes new entries take the folder's group, and 775 lets that group write.
        for (const QString& folder : {job.GetPhotoFolder(), job.GetPicFolder()})
            QCOMPARE(::chmod(QFile::encodeName(folder), 02775), 0);
        // This mask takes the right to write from the group for whatever is made, so takeIn has to
        // grant it explicitly. It holds for the whole process, hence the guard that puts it back.
        const mode_t usual = ::umask(022);
        const auto restore = qScopeGuard([&] { ::umask(usual); });
        QStringList denied;
        Numbered photos(job);
        photos.whileStoring = [&] {
            QFileInfoList made = QDir(job.GetPhotoFolder()).entryInfoList({"~files*"}, QDir::Files);
            made += QDir(job.GetPicFolder())
                        .entryInfoList(QDir::AllEntries | QDir::Hidden | QDir::NoDotAndDotDot);
            // Without this an empty list would pass, for instance if the names of the temporary
            // files changed.
            QVERIFY(made.size() > 3);
            for (const QFileInfo& entry : made)
                if (!entry.permission(QFile::WriteGroup)) denied << entry.fileName();
        };
        NoProgress progress;
        NewPhotos::takeIn(job, count, progress, photos);
        QCOMPARE(denied, QStringList());
    }
};

QTEST_MAIN(tst_NewPhotos)
#include "tst_NewPhotos.moc"
