// Layouts drawn by a user: made, changed, saved, and left alone when their file can't be read.
#include "LayoutEditor.h"

#include <QAbstractItemView>
#include <QComboBox>
#include <QFileDialog>
#include <QLineEdit>
#include <QProcess>
#include <QSignalSpy>
#include <QTimer>

// Tests the layout editor from the drawing surface to the saved file. The usual path is to open a
// layout, select boxes by a click or all at once, change them, save, and compare the file with an
// earlier copy. The number of messages told is checked as well, since a question too many is as
// wrong as a missing one. Tests that leave changes unsaved set the answer to No before closing, so
// that the window goes without writing.
class tst_LayoutEditor : public QObject {
    Q_OBJECT

private slots:
    void keepsWhatWasDrawn() {
        LayoutEditor editor;
        editor.openNew("護岸用");
        // The spy has to exist before the window closes, or it would miss the signal.
        QSignalSpy closed(editor.task.get(), &LXDSGN8::CLoad_DsgnFile::Closed);
        LayoutEditor::run("IDM_MNUFILEOVWRITE");
        const CDesignSheets made = editor.file();
        QCOMPARE(made.size(), 1);
        QVERIFY(LayoutKey::number(made[0].Name) > 0);
        QCOMPARE(made[0].ShtName, "護岸用");
        // This refers into the first saved copy, which stays as it is, so the positions below are
        // compared with those before the move.
        const CDesignPage& page = made[0].DPages.first();
        QCOMPARE(page.Photos.size(), 3);
        QVERIFY(page.Coms[0].Right < page.Photos[0].Left); // captions at the left

        LayoutEditor::run("IDM_MNUEDITALL");
        LayoutEditor::press(Qt::Key_Right);
        LayoutEditor::run("IDM_MNUALIGNT");
        // Takes back the alignment alone; the step to the right before it must remain.
        LayoutEditor::run("IDM_MNUEDITUNDO");
        auto* left = LayoutEditor::window()->findChild<QLineEdit*>("IDM_MNUCTRLX");
        // The file counts 567 units to the centimetre and the box shows centimetres. One press of
        // the arrow key adds 283, so a left edge at 567 would read 850 / 567 = 1.499.
        QCOMPARE(left->text(), QString::number((page.Photos[0].Left + 283) / 567.0, 'f', 3));
        QVERIFY(LayoutEditor::window()->close()); // and saved, as the question is answered
        QCOMPARE(editor.told.size(), 1);
        // The signal may come only after close() has returned, so the test waits for it.
        QTRY_COMPARE(closed.size(), 1);

        editor.open(1);
        const CDesignPage moved = editor.file()[0].DPages.first();
        QCOMPARE(moved.Photos[2].Left, page.Photos[2].Left + 283);
        QCOMPARE(moved.Photos[2].Top, page.Photos[2].Top);
        // Photo numbers in captions count from 1, so the second caption belongs to photo 2.
        QCOMPARE(moved.Coms[1].PhotoIndex, 2);
        QVERIFY(LayoutEditor::window()->close());
        QCOMPARE(editor.told.size(), 1); // nothing was changed
    }

    void keepsWhatAnotherProgramHasSaved() {
        LayoutEditor editor;
        editor.openNew("護岸用");
        CDesignSheet other;
        other.Name = "4711sht";
        other.ShtName = "橋梁用";
        // Replaces the whole file while the editor is open. The save that follows must read it
        // again and add its own layout, not write back what it knew when it opened.
        mdlDesignFileIO::SaveLayoutFile(editor.task->StFile, {other});
        LayoutEditor::run("IDM_MNUFILEOVWRITE");
        const auto names = [&editor] {
            QStringList names;
            for (const CDesignSheet& sheet : editor.file())
                names << sheet.ShtName;
            return names;
        };
        QCOMPARE(names(), QStringList({"橋梁用", "護岸用"}));
        // Somebody has deleted the one that is open here: who saves it wants it.
        mdlDesignFileIO::SaveLayoutFile(editor.task->StFile, {other});
        LayoutEditor::run("IDM_MNUFILEOVWRITE");
        QCOMPARE(names(), QStringList({"橋梁用", "護岸用"}));
        QVERIFY(LayoutEditor::window()->close());
        QCOMPARE(editor.told.size(), 0); // nothing is left to save
    }

    // A value needs no Enter before a command, nor before the window closes.
    void takesWhatIsStillTyped() {
        LayoutEditor editor;
        editor.openNew("位置");
        LayoutEditor::run("IDM_MNUEDITALL");
        // Selecting first makes the keys replace the old value. No Enter follows, so the value is
        // still pending when the next step begins.
        const auto type = [](const QString& centimetres) {
            auto* left = LayoutEditor::window()->findChild<QLineEdit*>("IDM_MNUCTRLX");
            left->selectAll();
            QTest::keyClicks(left, centimetres);
        };
        type("2");
        LayoutEditor::run("IDM_MNUFILEOVWRITE");
        // 2 cm are 2 * 567 = 1134 units.
        QCOMPARE(editor.file()[0].DPages.first().Photos[0].Left, 1134);
        type("1");
        // Closing must take over the pending 1 before it decides whether there is something to
        // save. Otherwise it would ask nothing and leave 1134 in the file.
        QVERIFY(LayoutEditor::window()->close()); // and saved, as the question is answered
        QCOMPARE(editor.told.size(), 1);
        QCOMPARE(editor.file()[0].DPages.first().Photos[0].Left, 567);
    }

    // Deleted photos come back under their numbers, so that captions keep their photos.
    void undoKeepsTheNumbers() {
        LayoutEditor editor;
        editor.openNew("番号", 4);
        LayoutEditor::run("IDM_MNUFILEOVWRITE");
        const CDesignSheets before = editor.file();
        LayoutEditor::run("IDM_MNUEDITALL");
        LayoutEditor::press(Qt::Key_Delete);
        // value(0) gives an empty text when nothing was told, so a missing message fails the check
        // and doesn't reach past the end of the list.
        QVERIFY(editor.told.value(0).contains("最低一つ"));
        LayoutEditor::run("IDM_MNUEDITUNDO");
        LayoutEditor::run("IDM_MNUFILEOVWRITE");
        // Only the deletion has spoken; neither save had anything to ask.
        QCOMPARE(editor.told.size(), 1);
        QCOMPARE(editor.file(), before);
        LayoutEditor::window()->close();
    }

    // Captions and figures stay with their photos when one before them goes.
    void deletingKeepsThePairs() {
        LayoutEditor editor;
        editor.openNew("削除");
        LayoutEditor::run("IDM_MNUFILEOVWRITE");
        const CDesignSheets before = editor.file();
        // Saves first, because the numbers are read from the file. The result has one digit for
        // each caption in order, so three untouched pairs give 123.
        const auto photosOf = [&] {
            LayoutEditor::run("IDM_MNUFILEOVWRITE");
            const CDesignSheets saved = editor.file();
            QString photos;
            for (const CCOMPrintStyle& box : saved[0].DPages.first().Coms)
                photos += QString::number(box.PhotoIndex);
            return photos;
        };
        // The click selects the box under the point, and Delete then takes what is selected. The
        // points are pixels of the viewport and fit the layout as it opens.
        const auto erase = [](const QPoint& at) {
            QTest::mouseClick(LayoutEditor::window()->findChild<QWidget*>("qt_scrollarea_viewport"),
                              Qt::LeftButton, {}, at);
            LayoutEditor::press(Qt::Key_Delete);
        };
        erase({250, 100});           // the first photo
        // With photo 1 gone, photos 2 and 3 become 1 and 2, and their captions follow. The first
        // caption gets 3, a number that no photo has now.
        QCOMPARE(photosOf(), "312"); // its caption has none until another is drawn
        QVERIFY(editor.told.value(1).contains("コメント 1 "));
        LayoutEditor::run("IDM_MNUEDITUNDO");
        LayoutEditor::run("IDM_MNUFILEOVWRITE");
        QCOMPARE(editor.file(), before);

        erase({250, 100});
        erase({80, 80});  // the caption
        erase({80, 200}); // and the figure
        // Drops what the deletions have told, so that the check below hears the save alone.
        editor.told.clear();
        // Two whole pairs are left and numbered anew from 1, so the save has nothing to ask.
        QCOMPARE(photosOf(), "12");
        QCOMPARE(editor.told, QStringList());
        LayoutEditor::window()->close();
    }

    // The arrow keys belong to the boxes again after a value or a zoom.
    void givesTheKeyboardBack() {
        LayoutEditor editor;
        editor.openNew("矢印");
        LayoutEditor::run("IDM_MNUEDITALL");
        QWidget* canvas = LayoutEditor::window()->centralWidget();
        LayoutEditor::window()->activateWindow();
        QVERIFY(QTest::qWaitForWindowActive(LayoutEditor::window()));
        const auto enter = [&](QWidget* box, const QString& text) {
            QTest::keyClicks(box, text);
            QTest::keyClick(box, Qt::Key_Return);
        };
        auto* left = LayoutEditor::window()->findChild<QLineEdit*>("IDM_MNUCTRLX");
        auto* zoom = LayoutEditor::window()->findChild<QComboBox*>("IDM_MNUFMTZOOM");
        // The same steps for both boxes: 900 is out of range for either, while 2 and 80 are
        // accepted.
        for (const auto& [box, text] : {std::pair<QWidget*, QString>(left, "2"), {zoom, "80"}}) {
            box->setFocus();
            QTest::keyClick(box, Qt::Key_A, Qt::ControlModifier);
            enter(box, "900");
            QCOMPARE(editor.told.size(), 1);
            QVERIFY(box->hasFocus()); // it was refused
            editor.told.clear();
            // Nothing is selected by the test this time. The refusal itself must leave the 900
            // selected, or the keys would be added to it.
            enter(box, text); // in its place
            QVERIFY(canvas->hasFocus());
        }
        zoom->setFocus();
        // Stepping through the zooms with the arrow keys must not give the focus away, whereas a
        // choice from the open list does.
        QTest::keyClick(zoom, Qt::Key_Down); // the next zoom; one may want the one after it
        QVERIFY(zoom->hasFocus());
        zoom->showPopup();
        QTest::keyClick(zoom->view(), Qt::Key_Down);
        QTest::keyClick(zoom->view(), Qt::Key_Return);
        QVERIFY(canvas->hasFocus());
        editor.answer = QMessageBox::No;
        LayoutEditor::window()->close();
    }

    void asksBeforeSavingWhatAlbumsCannotShow() {
        LayoutEditor editor;
        editor.openNew("不足", 2);
        editor.answer = QMessageBox::No;
        // Deleting one caption leaves two photos with a single caption, which the save must
        // question.
        QTest::mouseClick(editor.window()->findChild<QWidget*>("qt_scrollarea_viewport"), Qt::LeftButton, {},
                          {80, 80}); // a caption
        LayoutEditor::press(Qt::Key_Delete);
        LayoutEditor::run("IDM_MNUFILEOVWRITE");
        QVERIFY(editor.told.value(0).contains("同じ数だけ"));
        QVERIFY(editor.file().isEmpty());
        editor.answer = QMessageBox::Cancel;
        // Cancel keeps the window open; No below closes it and still writes nothing.
        QVERIFY(!LayoutEditor::window()->close());
        editor.answer = QMessageBox::No;
        QVERIFY(LayoutEditor::window()->close());
        QVERIFY(editor.file().isEmpty());
    }

    // A large layout is whole on small paper, too.
    void printsASample() {
        LayoutEditor editor;
        // The size must be in the task before openNew(), which opens the editor from it.
        editor.task->ShtSizeIndex = 8; // A3
        editor.openNew("見本");
        const QString pdf = editor.folder.filePath("sample.pdf");
        QTimer user;
        // A modal dialog holds up the command until it closes, but timers go on running inside it.
        // This one plays the user: at each tick it fills in the dialog in front, if there is one,
        // and accepts it.
        connect(&user, &QTimer::timeout, this, [&] {
            auto* dialog = qobject_cast<QDialog*>(QApplication::activeModalWidget());
            // selectFile leaves the name alone once the keyboard is there.
            if (qobject_cast<QFileDialog*>(dialog))
                dialog->findChild<QLineEdit*>("fileNameEdit")->setText(pdf);
            if (auto* paper = dialog ? dialog->findChild<QComboBox*>("cboPaper") : nullptr)
                paper->setCurrentText("B5");
            if (dialog) QMetaObject::invokeMethod(dialog, "accept");
        });
        user.start(50);
        LayoutEditor::run("IDM_MNUFILEPRINT");
        QTRY_VERIFY(QFile::exists(pdf));
        QProcess reader;
        // Needs pdftotext on the search path; the dash sends the text to standard output.
        reader.start("pdftotext", {pdf, "-"});
        QVERIFY(reader.waitForFinished());
        const QString text = QString::fromUtf8(reader.readAllStandardOutput());
        // The sample words are expected once for each of the three photos, so a lost photo lowers
        // the count.
        QCOMPARE(text.count("サンプル写真"), 3);
        QVERIFY(text.contains("フッター部"));
        editor.answer = QMessageBox::No;
        LayoutEditor::window()->close();
    }

    void leavesADamagedFileAlone() {
        LayoutEditor editor;
        editor.openNew("元");
        LayoutEditor::run("IDM_MNUFILEOVWRITE");
        LayoutEditor::window()->close();
        QFile file(editor.task->StFile);
        QVERIFY(file.open(QFile::ReadWrite));
        // Cutting off the last ten bytes leaves a file that begins well and ends too early.
        QVERIFY(file.resize(file.size() - 10));
        const QByteArray content = file.readAll();
        editor.task->SheetIndex = 1;
        // A new layout must be refused as well, since saving it would write to the damaged file.
        for (const bool isNew : {true, false}) {
            editor.task->NewFlg = isNew;
            QVERIFY(!editor.task->OpenDsng());
            // Taking the message out keeps the first round's text from passing for the second's.
            QVERIFY(editor.told.takeLast().contains("壊れています"));
        }
        file.seek(0);
        QCOMPARE(file.readAll(), content);
    }
};

QTEST_MAIN(tst_LayoutEditor)
#include "tst_LayoutEditor.moc"
