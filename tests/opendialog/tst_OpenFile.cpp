// The choosers as the programs get them: by ProgID, without a registration made before.
#include "CSHBF.h"
#include "LXCMDLG8.h"
#include "mdlCreateObject.h"

#include <QApplication>
#include <QFileDialog>
#include <QLineEdit>
#include <QListView>
#include <QTemporaryDir>
#include <QTest>
#include <QTimer>

// Drives the file chooser through its real dialog and checks what the caller gets back in Files
// and InitDir. Show blocks until the dialog closes, so each test first sets a timer of 0 ms, which
// fires inside the dialog's own event loop and plays the user there. That code has to accept,
// reject or close the dialog, or Show would not return. The last test only asks for the folder
// chooser by its ProgID.
class tst_OpenFile : public QObject {
    Q_OBJECT

private slots:
    void givesTheChosenFilesAndTheirFolder() {
        QTemporaryDir card;
        QVERIFY(QDir(card.path()).mkdir("DCIM"));
        const QDir photos(card.filePath("DCIM"));
        for (const QString name : {"A.JPG", "全景.jpg"}) {
            QFile file(photos.filePath(name));
            QVERIFY(file.open(QFile::WriteOnly));
        }

        const auto chooser = mdlCreateObject::CreateOpenFile();
        QVERIFY(chooser);
        chooser->InitDir = card.path();
        QTimer::singleShot(0, [&] {
            auto* dialog = qobject_cast<QFileDialog*>(QApplication::activeModalWidget());
            // The user leaves the start folder, so that the paths and InitDir below have to follow
            // him.
            dialog->setDirectory(photos);
            // Several names stand in quotes with blanks between them, the form in which
            // QFileDialog itself shows a selection.
            dialog->findChild<QLineEdit*>("fileNameEdit")->setText("\"A.JPG\" \"全景.jpg\"");
            // accept is protected in QFileDialog, but as a slot it can be called by its name.
            QMetaObject::invokeMethod(dialog, "accept");
        });
        QVERIFY(chooser->Show(nullptr));
        QCOMPARE(chooser->Files, QStringList({photos.filePath("A.JPG"), photos.filePath("全景.jpg")}));
        QCOMPARE(chooser->InitDir, photos.path());

        QTimer::singleShot(0, [&] {
            auto* dialog = QApplication::activeModalWidget();
            // A second round with the same chooser and a whole path: Files has to be replaced, not
            // added to.
            dialog->findChild<QLineEdit*>("fileNameEdit")->setText(photos.filePath("A.JPG"));
            QMetaObject::invokeMethod(dialog, "accept");
        });
        QVERIFY(chooser->Show(nullptr));
        QCOMPARE(chooser->Files, QStringList(photos.filePath("A.JPG")));

        QTimer::singleShot(0, [] { qobject_cast<QDialog*>(QApplication::activeModalWidget())->reject(); });
        QVERIFY(!chooser->Show(nullptr));
    }

    // A range that is selected with Shift comes as it is shown.
    void aRangeKeepsItsOrder() {
        const QTemporaryDir card;
        QStringList photos;
        for (int i = 1; i <= 40; ++i) {
            // Four digits with zeros in front, as in IMG_0007.JPG, make the order of names the
            // order of numbers.
            photos << card.filePath(QString("IMG_%1.JPG").arg(i, 4, 10, QChar(u'0')));
            QVERIFY(QFile(photos.last()).open(QFile::WriteOnly));
        }
        const auto chooser = mdlCreateObject::CreateOpenFile();
        chooser->InitDir = card.path();
        QTimer::singleShot(0, [&] {
            auto* dialog = qobject_cast<QFileDialog*>(QApplication::activeModalWidget());
            auto* list = dialog->findChild<QListView*>("listView");
            const auto photo = [&](int row) { return list->model()->index(row, 0, list->rootIndex()); };
            const auto isSorted = [&] { // it fills the list first
                // A row that isn't filled yet gives an empty text, which differs from the name and
                // counts as not sorted.
                for (int row = 0; row < photos.size(); ++row)
                    if (photo(row).data().toString() != QFileInfo(photos[row]).fileName()) return false;
                return true;
            };
            QTRY_VERIFY(isSorted());
            const auto click = [&](int row, Qt::KeyboardModifiers keys) {
                // Only a row in view has its rectangle inside the viewport; without scrolling, the
                // click on row 22 could miss.
                list->scrollTo(photo(row));
                QTest::mouseClick(list->viewport(), Qt::LeftButton, keys,
                                  list->visualRect(photo(row)).center());
            };
            click(1, {});
            click(22, Qt::ShiftModifier);
            QMetaObject::invokeMethod(dialog, "accept");
        });
        QVERIFY(chooser->Show(nullptr));
        // Rows 1 to 22 are IMG_0002.JPG to IMG_0023.JPG, 22 files, since row 0 was left out.
        QCOMPARE(chooser->Files, photos.mid(1, 22));
    }

    void theKeyboardAloneTakesAllPhotos() {
        const QTemporaryDir card;
        // A folder among the photos: Ctrl+A meets it too, but it must not come out in Files.
        QVERIFY(QDir(card.path()).mkdir("古い写真"));
        constexpr int count = 3000; // more names than a line takes
        for (int i = 1; i <= count; ++i)
            QVERIFY(QFile(card.filePath(QString("IMG_%1.JPG").arg(i, 6, 10, QChar(u'0'))))
                        .open(QFile::WriteOnly));
        const auto chooser = mdlCreateObject::CreateOpenFile();
        using LXCMDLG8::OpenFile;
        // The look of the dialog, and whether the keys wait for the full list. The last way
        // presses them as soon as the window is active and still has to give all 3000 photos.
        const std::pair<OpenFile::Type, bool> ways[] = {
            {OpenFile::WithPictures, true}, {OpenFile::OldStyle, true}, {OpenFile::WithPictures, false}};
        for (const auto& [type, waits] : ways) { // until the folder has been read
            chooser->InitDir = card.path();
            chooser->DialogType = type;
            QTimer::singleShot(0, [&] {
                QWidget* dialog = QApplication::activeModalWidget();
                // Keys go to the widget with the focus, and there is none before the window is
                // active.
                QVERIFY(QTest::qWaitForWindowActive(dialog));
                auto* list = dialog->findChild<QListView*>("listView");
                const auto name = [&](int row) {
                    return list->model()->index(row, 0, list->rootIndex()).data().toString();
                };
                if (waits) {
                    // The folder takes row 0, so the photos have rows 1 to 3000 and the row number
                    // equals the number in the name.
                    QTRY_COMPARE(name(count), "IMG_003000.JPG"); // it fills the list first, and sorts it then
                    QTRY_COMPARE(name(1), "IMG_000001.JPG");
                }
                QTest::keyClick(QApplication::focusWidget(), Qt::Key_A, Qt::ControlModifier);
                QTest::keyClick(QApplication::focusWidget(), Qt::Key_Return);
                // If Return didn't close the dialog, this does; the checks after Show then fail
                // instead of the test hanging.
                if (!QTest::qWaitFor([&] { return !dialog->isVisible(); })) dialog->close();
            });
            QVERIFY(chooser->Show(nullptr));
            QCOMPARE(chooser->Files.size(), count);
            QCOMPARE(chooser->Files.first(), card.filePath("IMG_000001.JPG"));
        }
    }

    // The folder that is shown vanishes and comes back with other files while the dialog stays
    // open. The dialog has to go up to a folder that still exists, and return by itself when the
    // old path is there again.
    void showsTheNextCard() {
        const QTemporaryDir place;
        const QString card = place.filePath("CARD"), photos = card + "/DCIM/100";
        // Makes the folders anew, if needed, and count empty files in them; %1 in name becomes the
        // number.
        const auto insert = [&](const QString& name, int count) {
            QVERIFY(QDir().mkpath(photos));
            for (int i = 1; i <= count; ++i)
                QVERIFY(QFile(photos + '/' + name.arg(i)).open(QFile::WriteOnly));
        };
        insert("OLD_%1.JPG", 5);
        const auto chooser = mdlCreateObject::CreateOpenFile();
        chooser->InitDir = photos;
        QTimer::singleShot(0, [&] {
            auto* dialog = qobject_cast<QFileDialog*>(QApplication::activeModalWidget());
            const auto* list = dialog->findChild<QListView*>("listView");
            const auto shown = [&] { return list->model()->rowCount(list->rootIndex()); };
            QTRY_COMPARE(shown(), 5);
            QVERIFY(QDir(card).removeRecursively());
            // CARD went with everything in it, so the nearest folder left is the one above.
            QTRY_COMPARE(dialog->directory().path(), place.path());
            insert("NEW_%1.JPG", 80);
            QTRY_COMPARE(dialog->directory().path(), photos);
            // 80 and not 85: the photos of the old card are gone from the list.
            QTRY_COMPARE(shown(), 80);
            dialog->reject();
        });
        QVERIFY(!chooser->Show(nullptr));
    }

    void theFolderChooserHasItsProgId() {
        const auto object = mdlCreateObject::CreateComponent("VQSHBF.CSHBF");
        // The cast gives null for no object as well as for one of another class.
        QVERIFY(qobject_cast<CSHBF*>(object.get()));
    }
};

QTEST_MAIN(tst_OpenFile)
#include "tst_OpenFile.moc"
