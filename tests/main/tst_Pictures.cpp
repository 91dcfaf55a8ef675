// New pictures out of a job's photos: edited ones, and panoramas.
#include "DeletePhotos.h"
#include "Exif.h"
#include "FolderPane.h"
#include "Images.h"
#include "InstallFolder.h"
#include "Messages.h"
#include "Paths.h"
#include "PhotoFileActions.h"
#include "PhotoPane.h"
#include "ProjectDatabase.h"
#include "SampleJob.h"
#include "SampleScan.h"
#include "WindowLook.h"
#include "basTempPath.h"
#include "frmMain.h"
#include "mdlLX6App.h"
#include "mdlLXDBPicInfoData.h"

#include <QApplication>
#include <QDialog>
#include <QDir>
#include <QPainter>
#include <QPushButton>
#include <QRandomGenerator>
#include <QSlider>
#include <QTemporaryDir>
#include <QTest>
#include <QTimer>
#include <QToolButton>

#include <exiv2/exiv2.hpp>

// Drives the main window through photo editing, drawing editing and the panorama window, then
// checks files, database rows and lists afterwards. Each test builds a sample job, closes it, and
// opens its database file in a frmMain session. Modal editors are operated from a zero timer
// queued before the call that opens them, while the panorama window is used directly. Temporary
// files go to a folder of the test's own, set before the first test, and two tests end by
// expecting it to be empty. Messages are answered by a handler that records their texts for
// comparison.
class tst_Pictures : public QObject {
    Q_OBJECT

    static QString fileOf(const SampleJob& job, int photo) {
        // The number is padded to seven digits: photo 12 is P0000012.JPG.
        return job.folder() + QString("/PHOTO/PIC/P%1.JPG").arg(photo, 7, 10, QChar(u'0'));
    }

    // Left half dark, right half light; with the shooting data of a camera that was held upright.
    static void writeCameraPhoto(const QString& file) {
        QImage picture(400, 300, QImage::Format_RGB32);
        picture.fill(QColor(60, 60, 60));
        // The painter is a temporary, so painting has ended by the time the picture is saved.
        QPainter(&picture).fillRect(200, 0, 200, 300, QColor(200, 200, 200));
        Images::saveJpeg(picture, file);
        const auto image = Exiv2::ImageFactory::open(file.toStdString());
        Exiv2::ExifData& data = image->exifData();
        // Orientation 6 asks a viewer to turn the picture a quarter clockwise. The dark left half
        // is then seen on top and the 400 by 300 pixels as 300 by 400.
        data["Exif.Image.Orientation"] = uint16_t(6);
        data["Exif.Image.Make"] = "Maker";
        data["Exif.Photo.DateTimeOriginal"] = "2024:04:01 09:30:00";
        data["Exif.Photo.PixelXDimension"] = uint32_t(400);
        // The whole JPEG serves as its own thumbnail. It is read before the metadata is written,
        // so it shows the unedited picture lying on its side.
        QFile small(file);
        if (!small.open(QFile::ReadOnly)) return;
        const QByteArray jpeg = small.readAll();
        Exiv2::ExifThumb(data).setJpegThumbnail(reinterpret_cast<const Exiv2::byte*>(jpeg.constData()),
                                                uint32_t(jpeg.size()));
        image->writeMetadata();
    }

    const QTemporaryDir m_temporary; // other programs leave files in the usual folder
    static QStringList temporaryFiles() { return QDir(basTempPath::GetTempFolder()).entryList(QDir::Files); }

private slots:
    void initTestCase() {
        // This comes before any test runs, because temporaryFiles() is later expected to be empty
        // and can only be so in a private folder.
        qputenv("TMPDIR", m_temporary.path().toUtf8());
        InstallFolder::update(InstallFolder::shippedFolder(), mdlLX6App::GetUserPath());
        mdlLX6App::Reload();
    }

    void anEditedPhotoStandsUpright() {
        SampleJob job;
        // The database is given a turn as well, matching the orientation written into the file;
        // both must be back to neutral after saving.
        const int folder = job.addFolder("土工"), photo = job.addPhoto(folder, {}, {{"PicFileRotate", 1}});
        const QString file = fileOf(job, photo);
        writeCameraPhoto(file);
        job.close();
        frmMain main;
        main.showNormal();
        QVERIFY(main.session.open(job.databaseFile()));
        main.folders->select(folder);
        main.photos->select({photo});
        main.commands.UpdateToolStates();
        QVERIFY(main.atbMain->isEnabled("PICFILE_EDIT"));

        QString faults;
        // Runs one editing session. The command returns only when the editor is closed, so the
        // timer has to be queued first; it fires inside the editor's own event loop. For the same
        // reason the captured references are still alive when it does.
        const auto edit = [&](const std::function<void(QDialog&)>& user) {
            QTimer::singleShot(0, this, [&] {
                auto* editor = qobject_cast<QDialog*>(QApplication::activeModalWidget());
                QVERIFY(editor);
                QVERIFY(!editor->findChild<QPushButton*>("cmdSave")->isEnabled()); // nothing is changed yet
                user(*editor);
            });
            main.commands.run("PICFILE_EDIT");
        };
        const QByteArray before = Paths::readFile(file);
        edit([&](QDialog& editor) {
            editor.findChild<QSlider*>("sldBrightness")->setValue(50);
            // The result is only kept here and compared after the editor has closed. A failing
            // check at this point would leave the function before reject(), and the command would
            // go on waiting.
            faults = WindowLook::faults(editor, "edit a photo");
            editor.reject();
        });
        QCOMPARE(faults, QString());
        // Giving up must leave the file as it was, byte for byte, although the slider was moved.
        QCOMPARE(Paths::readFile(file), before);

        // Another program deletes the photo meanwhile: its number may be a new one's.
        QStringList told;
        {
            const Messages::Answers answers([&](const Messages::Message& message) {
                told << message.text;
                return QMessageBox::Ok;
            });
            edit([&](QDialog& editor) {
                editor.findChild<QSlider*>("sldBrightness")->setValue(50);
                // A new number of 0 says that the photo is gone. The signal comes between the
                // change and the save, when the editor already holds the picture.
                emit main.session.photoNumbersChanged({{photo, 0}});
                editor.findChild<QPushButton*>("cmdSave")->click();
            });
        }
        QCOMPARE(told, QStringList("この写真は、ほかのパソコンで削除されています。"));
        // The file was never really deleted, so equal bytes prove that the refused save wrote
        // nothing.
        QCOMPARE(Paths::readFile(file), before);
        emit main.session.photosChanged(folder); // in truth it is still there
        main.folders->select(folder);
        // The list may fill later than the folder is selected, and selecting the photo needs it to
        // be there.
        QTRY_VERIFY(main.photos->photos().contains(photo));
        main.photos->select({photo});

        edit([](QDialog& editor) {
            editor.findChild<QSlider*>("sldBrightness")->setValue(50);
            editor.findChild<QPushButton*>("cmdSave")->click();
        });
        QImage picture = Images::load(file);
        QCOMPARE(picture.size(), QSize(300, 400)); // as the list has shown it
        // Upright, the dark half covers rows 0 to 199 and the light half 200 to 399, so rows 100
        // and 300 lie well inside them.
        const int dark = qGray(picture.pixel(150, 100)), light = qGray(picture.pixel(150, 300));
        // The halves began at 60 and 200. Both must have become brighter, with room left for the
        // losses of JPEG.
        QVERIFY2(dark > 80 && light > 205, qPrintable(QString("%1 %2").arg(dark).arg(light)));
        const std::optional<Exif::Data> data = Exif::read(file);
        QVERIFY(data);
        // The pixels themselves are turned now. An orientation still at 6 would make viewers turn
        // them a second time.
        QCOMPARE(data->Orientation, 1);
        QCOMPARE(data->Make, "Maker");
        QCOMPARE(data->DateTimeOriginal, "2024:04:01 09:30:00");
        QCOMPARE(QSize(data->PixelXDimension, data->PixelYDimension), QSize(300, 400));
        // The old thumbnail would show the picture unedited and sideways, so none may remain.
        QVERIFY(Exif::preview(file).jpeg.isEmpty());
        const Database& database = main.session.database().RequireConnection();
        // The job has a single photo, so the query needs no condition. Size, turn and file length
        // must describe the new file.
        QCOMPARE(
            database.text("SELECT PicFileWidth || ' ' || PicFileHeight || ' ' || PicFileRotate || ' ' || "
                          "PicFileSize FROM tPicInfo"),
            QString("300 400 0 %1").arg(QFileInfo(file).size()));
        // The photo list holds its own copy of the turn, which must follow too, or the upright
        // picture would be shown turned.
        QCOMPARE(main.photos->file(photo)->Rotate, 0);

        // A second edit starts from the saved file. Turning left brings the dark top half to the
        // left side, and 300 by 400 becomes 400 by 300.
        edit([](QDialog& editor) {
            editor.findChild<QToolButton*>("cmdTurnLeft")->click();
            editor.findChild<QPushButton*>("cmdSave")->click();
        });
        picture = Images::load(file);
        QCOMPARE(picture.size(), QSize(400, 300));
        // Column 100 is in the dark half. A difference below 4 allows for another JPEG
        // compression, but not for brightening a second time.
        QVERIFY(qAbs(qGray(picture.pixel(100, 150)) - dark) < 4);
        QCOMPARE(temporaryFiles(), QStringList());
        main.session.close(false);
    }

    // A scan of three pages; and one of a colleague's drawings took its place meanwhile.
    void aTurnedDrawingKeepsItsPages() {
        SampleJob job;
        job.addPhoto(job.addFolder("土工"));
        job.close();
        frmMain main;
        main.showNormal();
        QVERIFY(main.session.open(job.databaseFile()));
        const PhotoFiles::Place place{1, PhotoFiles::Part::Drawing, 1};
        // The pages differ in width, and the first keeps the defaults of the sample.
        Paths::writeFile(job.folder() + "/scan.tif", scan({{}, {.width = 96}, {.width = 128}}));
        PhotoFiles::store(main.session.database(), place,
                          {.file = job.folder() + "/scan.tif", .form = PhotoFiles::Form::TiffG4});
        const QString file = PhotoFiles::pathOf(main.session.database(), place);
        // Turns the drawing and saves it, with a step of the caller's in between, when the editor
        // has an unsaved change.
        const auto turn = [&](const std::function<void()>& meanwhile) {
            QTimer::singleShot(0, this, [&] {
                auto* editor = qobject_cast<QDialog*>(QApplication::activeModalWidget());
                QVERIFY(editor);
                editor->findChild<QToolButton*>("cmdTurnRight")->click();
                meanwhile();
                editor->findChild<QPushButton*>("cmdSave")->click();
            });
            PhotoFileActions::edit(main.session, place, &main);
        };
        turn([] {});
        // The editor's result must go back among the other pages; writing the turned page alone
        // would leave 1.
        QCOMPARE(Images::info(file).pages, 3);
        // A quarter turn swaps the sides: 48 by 64 now means that the page was 64 wide and 48
        // high.
        QCOMPARE(Images::info(file).size, QSize(48, 64));

        QStringList told;
        const Messages::Answers answers([&](const Messages::Message& message) {
            told << message.text;
            return QMessageBox::Ok;
        });
        // One page of another width, so its bytes cannot be mistaken for those of the scan being
        // edited.
        const QByteArray other = scan({{.width = 256}});
        turn([&] { Paths::writeFile(file, other); });
        QCOMPARE(told.size(), 1);
        QVERIFY(told[0].startsWith("編集しているあいだに"));
        // The refused save must leave the colleague's drawing in place, not merely give a message.
        QCOMPARE(Paths::readFile(file), other);
        main.session.close(false);
    }

    void panorama() {
        QImage scene(1500, 700, QImage::Format_RGB32);
        scene.fill(QColor(120, 150, 180));
        {
            // The block ends the painter before parts of the scene are copied.
            QPainter painter(&scene);
            // A fixed seed gives the same scene on every run. The many coloured rectangles are
            // detail by which the overlap can be found.
            QRandomGenerator chance(7);
            for (int i = 0; i < 1500; ++i) {
                painter.setBrush(QColor::fromRgb(chance.generate()));
                painter.drawRect(chance.bounded(1500), chance.bounded(700), 5 + chance.bounded(50),
                                 5 + chance.bounded(50));
            }
        }
        SampleJob job;
        const int folder = job.addFolder("土工"), another = job.addFolder("舗装工");
        const int left = job.addPhoto(folder), right = job.addPhoto(folder), other = job.addPhoto(folder);
        // The user has corrected what the camera tells.
        job.database().execute("UPDATE tPicInfo SET ShootDate = '20240315' WHERE PicInfoID = ?", {left});
        // The left photo covers columns 0 to 899 and the right one 600 to 1499, so they share 300
        // columns, a third of each.
        Images::saveJpeg(scene.copy(0, 0, 900, 700), fileOf(job, left), 90);
        Images::saveJpeg(scene.copy(600, 0, 900, 700), fileOf(job, right), 90);
        const QDateTime shot(QDate(2024, 4, 1), QTime(9, 30));
        // The dates are written after saving, into the left photo only; the panorama can have them
        // from no other.
        QVERIFY(Exif::writeDates(fileOf(job, left), {shot, shot, shot}));
        job.close();
        QStringList said;
        const Messages::Answers answers([&](const Messages::Message& message) {
            said << message.text;
            return QMessageBox::Ok;
        });
        frmMain main;
        main.showNormal();
        QVERIFY(main.session.open(job.databaseFile()));
        main.folders->select(folder);
        main.photos->select({other}); // it isn't of the row, and doesn't get into the picture
        main.commands.run("IDM_PANORAMA");
        auto* window = main.findChild<QDialog*>("frmPanorama");
        QVERIFY(window && window->isVisible() && !window->isModal());
        // Looks the button up in whatever window points to at the time, so it also serves the
        // windows opened further down.
        const auto button = [&](const char* name) { return window->findChild<QPushButton*>(name); };
        // One photo alone makes no panorama.
        QVERIFY(!button("cmdMake")->isEnabled());
        for (const int photo : {left, right}) { // the list stays in use beside it
            main.photos->select({photo});
            button("cmdAdd")->click();
        }
        button("cmdMake")->click();
        // Waits for a message as well as for the result, so that a failure shows up at once and
        // not after a minute.
        QTRY_VERIFY_WITH_TIMEOUT(button("cmdSave")->isEnabled() || !said.isEmpty(), 60000);
        QCOMPARE(said.size(), 1);
        // The message names the photo that was left out, by its file name.
        QVERIFY2(said[0].endsWith(QFileInfo(fileOf(job, other)).fileName()), qPrintable(said[0]));
        said.clear();
        QCOMPARE(WindowLook::faults(*window, "panorama"), QString());
        main.folders->select(another); // its photos were found by a search, say
        button("cmdSave")->click();
        QVERIFY(!window->isVisible());
        // Saving returns to the folder of the photos, though another one was shown.
        QCOMPARE(main.folders->currentFolder(), folder);
        // Three photos and the new one, which is also the one selected.
        QCOMPARE(main.photos->photos().size(), 4);
        const QString made = fileOf(job, main.photos->selection().value(0));
        const QImage picture = Images::load(made);
        // A single photo is 900 wide, so more than 1200 needs both. The full scene would be 1500
        // by 700; the margin is for what fitting and trimming take away.
        QVERIFY2(picture.width() > 1200 && picture.height() > 450,
                 qPrintable(QString("%1 x %2").arg(picture.width()).arg(picture.height())));
        // Places that no photo covers would be black, and they would appear at the corners first.
        for (const QPoint corner :
             {QPoint(1, 1), QPoint(picture.width() - 2, 1), QPoint(1, picture.height() - 2)})
            QVERIFY(picture.pixel(corner) != qRgb(0, 0, 0));
        // The file keeps the camera's time while the database keeps the user's corrected date. The
        // selection is read anew at each call, so this fits the later panorama too.
        const auto hasItsDates = [&] {
            const int id = main.photos->selection().value(0);
            return Exif::read(fileOf(job, id))->DateTimeOriginal == u"2024:04:01 09:30:00" &&
                   mdlLXDBPicInfoData::GetItem(main.session.database(), id, PhotoItem::ShootDate) ==
                       u"20240315";
        };
        QVERIFY(hasItsDates());

        // With both photos selected beforehand the window can begin without cmdAdd.
        main.photos->select({left, right});
        main.commands.run("IDM_PANORAMA");
        window = main.findChild<QDialog*>("frmPanorama");
        button("cmdMake")->click();
        QTRY_VERIFY_WITH_TIMEOUT(button("cmdSave")->isEnabled(), 60000);
        // The photo that supplied the dates is deleted between making and saving, so the window
        // must have kept them itself.
        QCOMPARE(DeletePhotos(main.session.database(), {left}, false).photos, QList{left});
        emit main.session.photoNumbersChanged({{left, 0}});
        main.folders->select(another);
        button("cmdSave")->click();
        // Unlike the first time, the folder shown stays, and the new photo is found selected
        // there.
        QCOMPARE(main.folders->currentFolder(), another);
        QVERIFY(hasItsDates());
        QCOMPARE(said, QStringList());
        main.folders->select(folder);

        main.photos->select({right, other}); // nothing in common
        main.commands.run("IDM_PANORAMA");
        window = main.findChild<QDialog*>("frmPanorama");
        button("cmdMake")->click();
        QTRY_COMPARE_WITH_TIMEOUT(said.size(), 1, 60000);
        QVERIFY(said[0].startsWith("写真の重なっている部分が見つからない"));

        // One that nobody waits for any more ends at once.
        const auto running = [] {
            // Linux lists here the child processes of the main thread, whose number equals that of
            // the process. If the list can't be read, the question mark makes the later comparison
            // with nothing fail.
            QFile children(QString("/proc/self/task/%1/children").arg(QCoreApplication::applicationPid()));
            return children.open(QFile::ReadOnly) ? children.readAll() : QByteArray("?");
        };
        button("cmdMake")->click();
        QVERIFY(!running().isEmpty());
        main.session.close(false);
        // There is no waiting here: closing the session must itself have ended the process and
        // collected it.
        QCOMPARE(running(), QByteArray());
        QCOMPARE(said.size(), 1);
        QCOMPARE(temporaryFiles(), QStringList());
    }
};

QTEST_MAIN(tst_Pictures)
#include "tst_Pictures.moc"
