// Photo, figure and drawings of one photo, loaded, replaced, edited and deleted at random, with failures in
// between. Each picture is as wide as its number, and whatever belongs to it bears that number.
#include "Failure.h"
#include "Images.h"
#include "Paths.h"
#include "PhotoFiles.h"
#include "PhotoNotes.h"
#include "ProjectDatabase.h"
#include "SampleJob.h"
#include "mdlLXCommon.h"
#include "mdlLXDBPicInfoData.h"

#include <QDir>
#include <QImage>
#include <QProcess>
#include <QRandomGenerator>
#include <QTest>
#include <QThread>

#include <cstdio>

using namespace PhotoFiles;

// Runs random changes on one photo's files and rows and keeps a plain model of numbers beside
// them, which fault compares with the job. change does a step on both; anyOrderAnyFailure wraps it
// in a transaction that may be broken off, while killedOnTheWay lets a second process do the
// steps, kills it and repeats them on a fresh job to learn what should be there. The remaining
// tests take single rules of PhotoFiles. Step numbers are added to this constant, so the first
// picture is 101 wide and can't be mistaken for the sample's 64.
static constexpr int smallest = 100;

// What the job should hold: the numbers of the pictures.
struct Expected {
    // A figure of 0 means that there is none.
    int photo = 64, figure = 0; // as SampleJob makes it
    // In the order of the drawings' numbers: index 0 is drawing 1, and removing one moves the
    // later ones down.
    QList<int> drawings = {};
    // Holds the picture's number and not its place in the list, so it stays right when an earlier
    // drawing goes. 0 stands for none.
    int printed = 0; // the drawing that stands for the figure
};

// A picture in one of the formats that come from outside.
static QString makeFile(const QTemporaryDir& place, int number) {
    // The remainder by 4 picks the format and the one by 3 the depth, so twelve numbers in a row
    // give twelve different pairs: 101 is a 32-bit png, 102 a black-and-white bmp, 104 a 32-bit
    // jpg.
    static constexpr const char* formats[] = {"jpg", "png", "bmp", "tif"};
    const QString path = place.filePath(QString("%1.%2").arg(number).arg(formats[number % 4]));
    QImage image(number, 20, number % 3 ? QImage::Format_RGB32 : QImage::Format_Mono);
    image.fill(1);
    image.save(path);
    return path;
}

static int widthOf(const QString& path) {
    return Images::load(path).width();
}

// Everything in the job against what is expected; empty when it is right.
static QString fault(const ProjectDatabase& job, const Expected& expected) {
    const PicInfo3 photo = mdlLXDBPicInfoData::GetPicInfo(job, 1);
    const auto say = [](const char* what, int is, int should) {
        return QString("%1: %2 instead of %3").arg(what).arg(is).arg(should);
    };
    const Database& rows = job.GetConnection();
    // The width is checked in the file and in the row's column. If the column alone is wrong, the
    // message shows the file's width, so "105 instead of 105" points to the row.
    if (const int width = widthOf(photo.PicFullFileName);
        width != expected.photo || photo.PicFileWidth != width)
        return say("photo", width, expected.photo);
    // A row without a figure's name counts as width 0, to match the 0 in Expected.
    if (const int width = photo.FigFileName.isEmpty() ? 0 : widthOf(photo.FigFullFileName);
        width != expected.figure)
        return say("figure", width, expected.figure);
    // Has to come before the loop, which uses the index of one list in the other.
    if (photo.DraFiles.size() != expected.drawings.size())
        return say("drawings", int(photo.DraFiles.size()), int(expected.drawings.size()));
    int printed = 0;
    for (qsizetype i = 0; i < photo.DraFiles.size(); ++i) {
        const PicInfo3Dra& drawing = photo.DraFiles[i];
        const int number = expected.drawings[i];
        if (const int width = widthOf(drawing.DraFullFileName); width != number)
            return say("drawing", width, number);
        if (drawing.DraFileNote != QString::number(number))
            return say("note", drawing.DraFileNote.toInt(), number);
        // Album rows name a drawing by its number, i + 1. When drawing 2 of 101, 105, 109 is
        // removed, the row with SubID 2 must say 109 afterwards.
        const QString slot =
            rows.text("SELECT CommentRTF FROM tAlbumPics WHERE PicInfoID = 1 AND SubID = ?", {i + 1});
        if (slot.toInt() != number) return say("album", slot.toInt(), number);
        // The flag is one more than the drawing's number: 2 means the first drawing, 3 the second.
        // A flag that fits no drawing leaves printed at 0.
        if (photo.FigFileFlags == i + 2) printed = number;
    }
    if (printed != expected.printed) return say("printed", printed, expected.printed);
    // The loop above looks only for slots of existing drawings; the total finds one that a removed
    // drawing left behind.
    if (const int places = rows.number("SELECT count(*) FROM tAlbumPics"); places != expected.drawings.size())
        return say("slots", places, int(expected.drawings.size()));

    // No file without a row.
    for (const char* folder : {"PIC", "FIG", "DRA"}) {
        const int files = int(QDir(job.GetPhotoFolder() + '/' + folder).entryList(QDir::Files).size());
        // Chosen by the folder's first letter: one photo, one figure or none, and as many drawings
        // as expected.
        const int named = *folder == 'P'   ? 1
                          : *folder == 'F' ? expected.figure != 0
                                           : int(expected.drawings.size());
        if (files != named) return say(folder, files, named);
    }
    return {};
}

// One change at random. What the row of a new drawing gets beside its file is in the same transaction, as a
// window's further steps may be.
static void change(ProjectDatabase& job, Expected& expected, const QTemporaryDir& place, int number,
                   QRandomGenerator& random) {
    const Database& rows = job.GetConnection();
    const int count = int(expected.drawings.size());
    const auto take = [&](const Place& target) {
        const QString file = makeFile(place, number);
        Form form = formFor(file, target.part);
        // A file that may take either form gets it by lot. Only such files use up this random
        // number, yet the run stays repeatable, because the picture's number settles what file is
        // made.
        if (form == Form::JpegOrTiff) form = random.bounded(2) ? Form::Jpeg : Form::TiffG4;
        store(job, target, {.file = file, .form = form, .isEdited = random.bounded(3) == 0});
        // store needs the file until it returns. If it throws, the file stays behind in the
        // temporary folder and goes with that.
        QFile::remove(file);
    };
    // Of ten equal chances two replace the photo, two the figure, one deletes the figure, three
    // add a drawing, one replaces a drawing and one deletes it. With six drawings, 5 to 7 replace
    // one instead, being below 9; with none, 8 and 9 change nothing.
    const int what = random.bounded(10);
    if (what < 2) {
        take({1, Part::Photo});
        expected.photo = number;
    } else if (what < 4) {
        take({1, Part::Figure});
        expected.figure = number;
    } else if (what < 5) {
        // printed is left alone: a drawing that stands for the figure goes on doing so without
        // one.
        if (expected.figure) remove(job, {1, Part::Figure}, true);
        expected.figure = 0;
    } else if (what < 8 && count < 6) {
        // count + 1 is the first free number; the note and the album slot must be written with the
        // same one.
        take({1, Part::Drawing, count + 1});
        PhotoNotes::write(rows, "tPicInfoDraNote", 1, QString::number(number), count + 1);
        rows.insert("tAlbumPics", {{"AlbumID", 1},
                                   {"PicInfoID", 1},
                                   {"SubID", count + 1},
                                   {"CommentRTF", QString::number(number)}});
        expected.drawings << number;
        if (count < 3 && random.bounded(2)) {
            // One more than the new drawing's number, count + 1: the first drawing gets 2. The job
            // has a single photo, so no WHERE is needed.
            rows.execute("UPDATE tPicInfo SET FigFileFlags = ?", {count + 2});
            expected.printed = number;
        }
    } else if (count > 0) {
        const int drawing = 1 + random.bounded(count);
        // Read before the list changes, to tell below whether this drawing was the printed one. It
        // is at least 101 and so can't match a printed of 0.
        const int old = expected.drawings[drawing - 1];
        if (what < 9) {
            take({1, Part::Drawing, drawing});
            PhotoNotes::write(rows, "tPicInfoDraNote", 1, QString::number(number), drawing);
            rows.execute("UPDATE tAlbumPics SET CommentRTF = ? WHERE SubID = ?",
                         {QString::number(number), drawing});
            expected.drawings[drawing - 1] = number;
            if (expected.printed == old) expected.printed = number;
        } else {
            // No SQL follows here: remove itself has to bring notes, album slots and the flag of
            // the printed drawing into line with the new numbers, and fault finds out whether it
            // did.
            remove(job, {1, Part::Drawing, drawing}, true);
            expected.drawings.removeAt(drawing - 1);
            if (expected.printed == old) expected.printed = 0;
        }
    }
}

// The same changes in every run: they can be told again after a sudden end.
static Expected changesUntil(ProjectDatabase& job, int last, bool tells) {
    const QTemporaryDir place;
    // The fixed seed and the fresh Expected make the result depend on last alone, so two processes
    // get the same pictures for the same steps. The job must be as SampleJob made it, with one
    // photo.
    QRandomGenerator random(7);
    Expected expected;
    for (int step = 1; step <= last; ++step) {
        JobTransaction transaction(job);
        change(job, expected, place, smallest + step, random);
        // Written in the same transaction as the change, so after a kill the title tells how many
        // steps are complete.
        job.GetConnection().execute("UPDATE tPicInfo SET PicFileTitle = ?", {QString::number(step)});
        transaction.commit();
        if (!tells) continue;
        // Told after the commit, so whoever reads 37 can count on step 37 being stored. Without
        // the flush, output into a pipe would wait in the buffer and arrive in late blocks.
        std::printf("%d\n", step);
        std::fflush(stdout);
    }
    return expected;
}

class tst_PhotoParts : public QObject {
    Q_OBJECT

    std::unique_ptr<SampleJob> m_sample;
    // Declared after the sample and therefore destroyed before it.
    std::unique_ptr<ProjectDatabase> m_job;

    void open() {
        m_job = std::make_unique<ProjectDatabase>(ProjectDatabase::Owner::Library);
        QVERIFY(m_job->OpenProjectDatabase(m_sample->folder()));
    }
    QString at(const QString& name) const { return m_sample->folder() + '/' + name; }
    QStringList files(const char* folder) const {
        return QDir(m_job->GetPhotoFolder() + '/' + folder).entryList(QDir::Files);
    }
    void write(const QString& name, const QByteArray& content) const {
        QFile file(at(name));
        QVERIFY(file.open(QIODevice::WriteOnly) && file.write(content) == content.size());
    }

private slots:
    // Qt Test calls this before each test function, and killedOnTheWay calls it again for each
    // round. The sample is filled and closed before the same folder is opened as a project.
    void init() {
        m_sample = std::make_unique<SampleJob>();
        m_sample->addPhoto(0);
        m_sample->close();
        open();
    }

    // Makes 150 changes on one job, about a third of them failing. Numbers go on rising over
    // failed steps, so if step 5 fails, a width of 105 found later would be something left of it.
    void anyOrderAnyFailure() {
        const QTemporaryDir place;
        QRandomGenerator random(3);
        Expected expected;
        for (int step = 1; step <= 150; ++step) {
            const bool fails = random.bounded(3) == 0;
            // change writes its expectations into this copy, which is dropped when the transaction
            // fails.
            Expected next = expected;
            // Created before the transaction starts, so the rollback doesn't remove it and it has
            // to be dropped by hand. A temporary trigger belongs to this connection and isn't
            // stored in the job's file.
            if (fails) // in the midst of it: nothing more can be written to the rows
                m_job->GetConnection().execute(
                    random.bounded(2) ? "CREATE TEMP TRIGGER stop BEFORE UPDATE ON tPicInfo BEGIN SELECT "
                                        "raise(ABORT, 'full'); END"
                                      : "CREATE TEMP TRIGGER stop BEFORE INSERT ON tPicInfoDra BEGIN SELECT "
                                        "raise(ABORT, 'full'); END");
            const bool isDone = attempt([&] {
                JobTransaction transaction(*m_job);
                change(*m_job, next, place, smallest + step, random);
                // A change that doesn't touch the trigger's table gets this far and is broken off
                // here, with its files and rows already written.
                if (fails) throw Failure(Failure::DiskFull);
                transaction.commit();
            });
            m_job->GetConnection().execute("DROP TRIGGER IF EXISTS stop");
            QCOMPARE(isDone, !fails);
            if (isDone) expected = next;
            const QString found = fault(*m_job, expected);
            QVERIFY2(found.isEmpty(), qPrintable(QString("step %1, %2").arg(step).arg(found)));
        }
    }

    // Kills a process that is changing the job, then compares the reopened job with what the same
    // steps give when nobody disturbs them.
    void killedOnTheWay() {
        for (int round = 0; round < 4; ++round) {
            init();
            // The other process is to have the job to itself.
            m_job.reset();
            QProcess program;
            program.start(QCoreApplication::applicationFilePath(), {"--change", m_sample->databaseFile()});
            // From 1 to 59, far below the 1000 steps of the other process, so that it is still at
            // work when it is killed.
            const int last = QRandomGenerator::global()->bounded(1, 60);
            int told = 0;
            // canReadLine is asked first, because for lines already buffered no new data need
            // arrive. The wait returns false when the process has ended or stays silent too long,
            // which ends the loop.
            while (told < last && (program.canReadLine() || program.waitForReadyRead()))
                while (program.canReadLine())
                    told = program.readLine().toInt();
            // Up to 10 ms bring the process some way into a later step, so that the kill can fall
            // between its writes.
            QThread::usleep(QRandomGenerator::global()->bounded(10000));
            program.kill();
            QVERIFY(program.waitForFinished());

            open();
            const int done = m_job->GetConnection().text("SELECT PicFileTitle FROM tPicInfo").toInt();
            // Told steps were committed, so at least last of them must be there. There may be
            // more, since the process went on until the kill.
            QVERIFY(done >= last);
            SampleJob other;
            other.addPhoto(0);
            other.close();
            ProjectDatabase model(ProjectDatabase::Owner::Library);
            QVERIFY(model.OpenProjectDatabase(other.folder()));
            // Repeats exactly the steps that were stored: if 37 was told and the title says 39, it
            // is 39. The model job serves only to run them; the Expected that comes back is what
            // counts.
            const QString found = fault(*m_job, changesUntil(model, done, false));
            QVERIFY2(found.isEmpty(), qPrintable(QString("change %1, %2").arg(done).arg(found)));
        }
    }

    void formats() {
        QImage image(40, 30, QImage::Format_RGB32);
        image.fill(Qt::blue);
        for (const char* name : {"a.jpg", "a.png", "a.bmp", "a.tif"})
            QVERIFY(image.save(at(name)));
        QImage(40, 30, QImage::Format_Mono).save(at("ink.png"));
        Images::convertToTiffG4(at("ink.png"), at("ink.tif"), {});
        // Half a JPEG still begins like a whole one; that it must be unsupported means that its
        // beginning isn't enough.
        write("cut.jpg", [&] {
            QFile whole(at("a.jpg"));
            return whole.open(QIODevice::ReadOnly) ? whole.read(whole.size() / 2) : QByteArray();
        }());
        write("a.gif", "GIF89a\1\0\1\0\0\0\0;");
        write("a.p21", "ISO-10303-21;");
        write("a.pdf", "%PDF-1.4");
        write("a.図面", "?");
        // The figure has no column, since its form follows from the other two in the loop below.
        const struct {
            const char* file;
            Form photo, drawing;
        } cases[] = {
            {"a.jpg", Form::Jpeg, Form::Jpeg},
            {"a.png", Form::Jpeg, Form::Jpeg},
            {"a.bmp", Form::Jpeg, Form::Jpeg},
            {"a.tif", Form::Jpeg, Form::Jpeg},
            {"ink.tif", Form::Jpeg, Form::TiffG4},
            {"ink.png", Form::Jpeg, Form::JpegOrTiff},
            {"cut.jpg", Form::Unsupported, Form::Unsupported},
            {"a.gif", Form::Unsupported, Form::Unsupported},
            {"a.p21", Form::Unsupported, Form::Unchanged},
            {"a.pdf", Form::Unsupported, Form::Unchanged},
            {"a.図面", Form::Unsupported, Form::Unsupported},
        };
        for (const auto& [file, photo, drawing] : cases) {
            QVERIFY2(formFor(at(file), Part::Photo) == photo, file);
            // A figure is treated like a drawing, except where a drawing keeps its file unchanged;
            // there the photo's form holds. So ink.tif gives TiffG4 and a.pdf gives Unsupported.
            QVERIFY2(formFor(at(file), Part::Figure) == (drawing == Form::Unchanged ? photo : drawing), file);
            QVERIFY2(formFor(at(file), Part::Drawing) == drawing, file);
        }
    }

    // The file of an edited photo gets the day in the row's ShootDate, not the day of the edit.
    // Only the date is compared, as the row has no time.
    void anEditedPhotoKeepsItsDay() {
        m_job->RequireConnection().execute("UPDATE tPicInfo SET ShootDate = '20240401' WHERE PicInfoID = 1");
        QImage(40, 30, QImage::Format_RGB32).save(at("edited.JPG"));
        store(*m_job, {1, Part::Photo}, {.file = at("edited.JPG"), .isEdited = true});
        QCOMPARE(QFileInfo(pathOf(*m_job, {1, Part::Photo})).lastModified().date(), QDate(2024, 4, 1));
    }

    // Above all photos as they were shot; but nobody misses a placeholder.
    void oldFilesLieInTheRecycleBin() {
        QDir bin(qEnvironmentVariable("XDG_DATA_HOME") + "/Trash/files");
        // Emptied first, since other tests replace a photo of the same name.
        bin.removeRecursively();
        const auto inBin = [&bin] {
            QByteArrayList contents;
            for (const QString& name : bin.entryList({"P0000001*"}, QDir::Files))
                contents << Paths::readFile(bin.filePath(name));
            return contents;
        };
        QImage(40, 30, QImage::Format_RGB32).save(at("other.png"));
        // Read before store puts another picture under the same name.
        const QByteArray shot = Paths::readFile(pathOf(*m_job, {1, Part::Photo}));
        store(*m_job, {1, Part::Photo}, {.file = at("other.png"), .isEdited = true});
        QCOMPARE(inBin(), QByteArrayList{shot});
        QCOMPARE(files("PIC"), QStringList{"P0000001.JPG"});
        // With this name the present photo counts as a placeholder. Replacing it must add nothing
        // to the bin, which still holds the first shot alone.
        m_job->RequireConnection().execute("UPDATE tPicInfo SET PicFileOrg = 'Blank.jpg'");
        store(*m_job, {1, Part::Photo}, {.file = at("other.png")});
        QCOMPARE(inBin(), QByteArrayList{shot});
    }

    // editedSize is the photo's size from before the edit. store has to throw when the file has
    // another size by now, so the edit, 40 wide, doesn't replace the picture of 50.
    void aPictureThatChangedMeanwhileStays() {
        const QString photo = pathOf(*m_job, {1, Part::Photo});
        const qint64 size = QFileInfo(photo).size();
        QImage(40, 30, QImage::Format_RGB32).save(at("edited.JPG"));
        QImage(50, 30, QImage::Format_RGB32).save(photo); // by a colleague
        const Incoming edited{.file = at("edited.JPG"), .isEdited = true, .editedSize = size};
        QVERIFY_THROWS_EXCEPTION(Failure, store(*m_job, {1, Part::Photo}, edited));
        QCOMPARE(widthOf(photo), 50);
    }

    // What lies beside a file comes along only where it belongs to it, and goes with it.
    void neighbours() {
        // A drawing of a single line from (0, 0) to (9, 5).
        const QByteArray drawing =
            "0\nSECTION\n2\nENTITIES\n0\nLINE\n8\n0\n10\n0\n20\n0\n11\n9\n21\n5\n0\nENDSEC\n0\nEOF\n";
        QImage(40, 30, QImage::Format_RGB32).save(at("図①.png"));
        write("図①.dxf", drawing);
        const Place first{1, Part::Drawing, 1};
        // The DXF of the same name lies beside the png but isn't taken along.
        store(*m_job, first, {.file = at("図①.png")});
        QCOMPARE(files("DRA"), QStringList({"D0000001.JPG"}));

        // A DXF as source is kept, with a JPEG made beside it, and ShownFile picks the DXF of the
        // two.
        store(*m_job, first, {.file = at("図①.dxf")});
        QCOMPARE(files("DRA"), QStringList({"D0000001.DXF", "D0000001.JPG"}));
        QCOMPARE(mdlLXCommon::ShownFile(pathOf(*m_job, first)), at("PHOTO/DRA/D0000001.DXF"));
        QVERIFY(Images::info(pathOf(*m_job, first)).size.width() > 2000); // legible on paper

        // Edited, it is shown as the editor left it.
        store(*m_job, first, {.file = at("図①.png"), .isEdited = true});
        QCOMPARE(files("DRA"), QStringList({"D0000001.JPG"}));

        write("図①.p21", "ISO-10303-21;");
        // Beside a P21, the DXF of the same name does come along, and the former JPEG goes.
        store(*m_job, first, {.file = at("図①.p21"), .form = Form::Unchanged});
        QCOMPARE(files("DRA"), QStringList({"D0000001.DXF", "D0000001.P21"}));
        const PicInfo3Dra row = mdlLXDBPicInfoData::GetPicInfo(*m_job, 1).DraFiles.first();
        QCOMPARE(row.DraFileName, "D0000001.P21");
        // The title is the source's name without its ending, with ① written as (1).
        QCOMPARE(row.DraFileTitle, "図(1)");
        QCOMPARE(row.DraFileMIME, "");
    }
};

// One program in two roles: with --change and a database file it does the steps that
// killedOnTheWay interrupts, otherwise it runs the tests. value(1) gives an empty string where
// there is no argument, so a plain start needs no check of the count.
int main(int argc, char** argv) {
    QApplication application(argc, argv);
    const QStringList arguments = application.arguments();
    if (arguments.value(1) == "--change") {
        ProjectDatabase job(ProjectDatabase::Owner::Library);
        if (!job.OpenProjectFile(arguments.value(2))) return 1;
        changesUntil(job, 1000, true);
        return 0;
    }
    tst_PhotoParts tests;
    return QTest::qExec(&tests, argc, argv);
}

#include "tst_PhotoParts.moc"
