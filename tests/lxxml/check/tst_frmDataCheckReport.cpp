// The list of findings: its order, the way to what a finding is about, the columns, and the list as a file.
#include "CheckRun.h"
#include "FlexGrid.h"
#include "Messages.h"
#include "Text.h"
#include "WorkTime.h"
#include "frmDataCheckReport.h"
#include "mdlLX5RegView.h"

#include <QFile>
#include <QFileDialog>
#include <QLineEdit>
#include <QSignalSpy>
#include <QTemporaryDir>
#include <QTest>
#include <QTimer>

using List = LXXMLC8::DataCheck::List;

// Each test puts findings into a CheckRun, opens a list on its ErrorLogs and PicInfos, and then
// works the list by its grids, its SAVEDATA action or its place on the screen. The list takes what
// is in the run when it is made, so the findings come first.
class tst_frmDataCheckReport : public QObject {
    Q_OBJECT

    // Three findings about the index file and three about the photos.
    static void fill(CheckRun& run) {
        run.add(ElementRule::Notice, "工事番号", CheckList::Index, 6, {"INDEX_C.XML", 12, 3});
        run.add(ElementRule::Plain, "座標, \"順序\"", CheckList::Index, 30, {"INDEX_C.XML", 20, 3});
        run.add(ElementRule::Warning, "施設", CheckList::Supplement, 5, {"INDEX_CJ.XML", 4, 1});
        // The 2 comes twice with a 10 between, so that neither the order of adding (2, 10, 2) nor
        // that of text (10, 2, 2) passes for the order by number (2, 2, 10). A finding is added
        // even where AddNew gives no photo, which makes three rows.
        for (const int serial : {2, 10, 2}) {
            if (const auto photo = run.PicInfos->AddNew(QString::number(serial)))
                photo->PicFileTitle = QString("写真 %1").arg(serial);
            run.add(ElementRule::Error, "誤り", CheckList::Photos, serial, {"PHOTO.XML", 40, 5});
        }
    }
    // Row 0 holds the captions, and both loops start at 1 to leave out the headings. An unknown
    // caption gives an empty list, so a comparison fails instead of reading a wrong column.
    static QStringList column(const FlexGrid& grid, const QString& caption) {
        QStringList texts;
        for (int column = 1; column < grid.columnCount(); ++column)
            for (int row = 1; grid.text(0, column) == caption && row < grid.rowCount(); ++row)
                texts << grid.text(row, column);
        return texts;
    }
    // The dialog is modal and holds up trigger(), so the timer must run before it and fill the
    // dialog in from within its event loop.
    static void save(frmDataCheckReport& list, const QString& path) {
        bool isSaved = false;
        QTimer user;
        connect(&user, &QTimer::timeout, &list, [&] {
            auto* dialog = qobject_cast<QFileDialog*>(QApplication::activeModalWidget());
            if (!dialog || isSaved) return;
            // Set before accept(), since the timer may fire again while the dialog closes or asks
            // something.
            isSaved = true;
            dialog->findChild<QLineEdit*>("fileNameEdit")->setText(path);
            // QFileDialog makes accept() protected; through QDialog it can be called, and being
            // virtual it still runs the file dialog's own.
            static_cast<QDialog*>(dialog)->accept();
        });
        user.start(10);
        list.findChild<QAction*>("SAVEDATA")->trigger();
        QTRY_VERIFY(isSaved);
    }

private slots:
    void leadsToTheCause() {
        CheckRun run;
        fill(run);
        frmDataCheckReport list(run.ErrorLogs, run.PicInfos, false);
        list.show();
        auto* index = list.findChild<FlexGrid*>("vfaIndex");
        auto* photos = list.findChild<FlexGrid*>("vfaPhoto");
        QCOMPARE(column(*index, "内容"),
                 QStringList({"[注意] 工事番号", "座標, \"順序\"", "[警告](JS項目) 施設"}));
        QCOMPARE(column(*photos, "写真タイトル"), QStringList({"写真 2", "写真 2", "写真 10"}));

        QSignalSpy jumps(&list, &frmDataCheckReport::Jump);
        // End leads to the third row, the finding about the supplement with serial 5. Its jump
        // carries -5: the sign tells the supplement from the index file, as both share IndexList.
        QTest::keyClick(index, Qt::Key_End);
        QTest::keyClick(index, Qt::Key_Return);
        list.SetListType(List::PhotoList);
        // The click alone must not jump: two jumps in all are the one by Return and the one by
        // double click.
        QTest::mouseClick(photos->viewport(), Qt::LeftButton, {}, photos->cellRect(3, 1).center());
        QTest::mouseDClick(photos->viewport(), Qt::LeftButton, {}, photos->cellRect(3, 1).center());
        QCOMPARE(jumps.size(), 2);
        QCOMPARE(jumps[0], QVariantList({QVariant::fromValue(List::IndexList), -5}));
        QCOMPARE(jumps[1], QVariantList({QVariant::fromValue(List::PhotoList), 10}));
    }

    void growsAFile() {
        QStringList messages;
        // Questions that offer Yes are answered here and not recorded, so messages counts just
        // what the user is told.
        const Messages::Answers user([&](const Messages::Message& message) {
            if (message.buttons & QMessageBox::Yes) return QMessageBox::Yes; // the file shall grow
            messages << message.text;
            return QMessageBox::Ok;
        });
        CheckRun run;
        fill(run);
        frmDataCheckReport list(run.ErrorLogs, run.PicInfos, true);
        list.show();
        const QTemporaryDir place;
        const QString path = place.filePath("list.CSV");
        save(list, path); // whole, with but the current one selected
        // Selected as 3, 1 but written as 1, 3: the file follows the order of the list. These two
        // lines come after the three of the first save.
        list.findChild<FlexGrid*>("vfaIndex")->setSelectedRows({3, 1});
        save(list, path);
        QFile file(path);
        QVERIFY(file.open(QIODevice::ReadOnly));
        QCOMPARE(Text::fromCp932(file.readAll()), "[注意] 工事番号\r\n\"座標, \"\"順序\"\"\"\r\n"
                                                  "[警告](JS項目) 施設\r\n"
                                                  "[注意] 工事番号\r\n[警告](JS項目) 施設\r\n");

        run.add(ElementRule::Notice, "工事名称（𠮷）", CheckList::Index, 6, {"INDEX_C.XML", 12, 3});
        frmDataCheckReport rare(run.ErrorLogs, run.PicInfos, true);
        rare.show();
        save(rare, path);
        QTRY_COMPARE(messages.size(), 1);
        QVERIFY(messages.takeFirst().contains("𠮷")); // which the file lacks

        const QString fullDisk = place.filePath("full.CSV");
        // /dev/full can be opened, but writing to it fails for lack of space. The link gives it a
        // path that the message has to name.
        QVERIFY(QFile::link("/dev/full", fullDisk));
        save(list, fullDisk);
        QTRY_COMPARE(messages.size(), 1);
        QVERIFY(messages[0].contains(fullDisk));
    }

    void keepsItsColumns() {
        CheckRun run;
        fill(run);
        {
            frmDataCheckReport list(run.ErrorLogs, run.PicInfos, true);
            QList<mdlLX5RegView::ViewColumn> columns = mdlLX5RegView::GetColumns(mdlLX5RegView::CheckView);
            // Needs at least 13 columns. The columns change while a list is open, and that list is
            // gone before the default is set again.
            std::swap(columns[0], columns[12]);
            mdlLX5RegView::SetColumns(mdlLX5RegView::CheckView, columns);
        }
        mdlLX5RegView::SetColumns(mdlLX5RegView::CheckView, {}); // the default
        const frmDataCheckReport list(run.ErrorLogs, run.PicInfos, true);
        QCOMPARE(list.findChild<FlexGrid*>("vfaPhoto")->text(0, 1), "写真タイトル");
    }

    // Who has checked a medium would find the list of his job over his folders.
    void theListOfAJobLeavesThePhotosInView() {
        CheckRun run;
        fill(run);
        const QRect screen = QGuiApplication::primaryScreen()->availableGeometry();
        for (const bool isMedium : {true, false}) {
            frmDataCheckReport list(run.ErrorLogs, run.PicInfos, isMedium);
            list.show();
            list.resize(list.width() - 1, list.height());
            list.hide(); // which keeps its place
            // On a screen of 1080 lines from 0 the centre is 539, so the list of a job must start
            // at 540 or below, and that of a medium at 539 or above. The medium comes first, so
            // its kept place must not pass to the job's list.
            QCOMPARE(list.y() > screen.center().y(), !isMedium);
        }
    }

    void showsThousandsAtOnce() {
        CheckRun run;
        for (int i = 0; i < 50'000; ++i)
            run.add(ElementRule::Notice, "施工管理値", CheckList::Photos, i, {"PHOTO.XML", i, 1});
        // Starts after the findings are added: measured are building, showing, the way to the last
        // row and painting.
        const WorkTime time;
        frmDataCheckReport list(run.ErrorLogs, run.PicInfos, true);
        list.SetListType(List::PhotoList);
        list.show();
        QVERIFY(QTest::qWaitForWindowExposed(&list));
        QTest::keyClick(list.findChild<FlexGrid*>("vfaPhoto"), Qt::Key_End);
        list.grab();
        qInfo("50,000 findings: %lld ms", time.elapsed());
        QVERIFY(time.elapsed() < 2000);
    }
};

QTEST_MAIN(tst_frmDataCheckReport)
#include "tst_frmDataCheckReport.moc"
