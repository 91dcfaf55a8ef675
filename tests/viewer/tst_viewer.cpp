// The viewer as an inspector uses it, over media made by our own writers. KEEP_PICTURES=FOLDER leaves a
// picture of every window there: look at them.
#include "CameraPreview.h"
#include "CheckTree.h"
#include "CommandBars.h"
#include "CreateUnit.h"
#include "DeliveryStandards.h"
#include "DiscPrompts.h"
#include "FieldWalk.h"
#include "FlexGrid.h"
#include "JobRecord.h"
#include "Messages.h"
#include "Paths.h"
#include "PhotoChecks.h"
#include "PhotoTable.h"
#include "PhotoViews.h"
#include "PictureLoader.h"
#include "PicturePane.h"
#include "PictureView.h"
#include "ProgramTest.h"
#include "Progress.h"
#include "QuotedRecords.h"
#include "RecordForms.h"
#include "RecordWindow.h"
#include "SampleDelivery.h"
#include "SearchPane.h"
#include "Text.h"
#include "ThumbnailGrid.h"
#include "WindowLook.h"
#include "WizardUser.h"
#include "frmMain.h"
#include "frmOption.h"
#include "frmPicInfo.h"
#include "frmReplaceDisk.h"
#include "frmStandardVersion.h"
#include "mdlLX5RegView.h"
#include "mdlMain.h"
#include "mdlVWCheck.h"

#include <QCheckBox>
#include <QClipboard>
#include <QComboBox>
#include <QElapsedTimer>
#include <QLineEdit>
#include <QProcess>
#include <QPushButton>
#include <QScrollBar>
#include <QTabBar>
#include <QTabWidget>
#include <QTest>
#include <QTimer>

#include <functional>
#include <memory>
#include <sys/stat.h>
#include <utility>

// Answers whatever disc the viewer asks for.
class DiscAnswers {
public:
    // A modal prompt holds up the code that opened it, but runs an event loop in which this timer
    // goes on. The answer has to close the prompt, or the next tick counts it and answers it
    // again.
    explicit DiscAnswers(const std::function<void(frmReplaceDisk&)>& answer) {
        QObject::connect(&m_timer, &QTimer::timeout, [=, this] {
            auto* prompt = qobject_cast<frmReplaceDisk*>(QApplication::activeModalWidget());
            if (!prompt) return;
            ++asked;
            answer(*prompt);
        });
        m_timer.start(20);
    }

    // Raised before the answer is given, so it is already right when the code that asked goes on.
    int asked = 0;

private:
    QTimer m_timer;
};

// A test writes a medium, opens it, gives commands by their names, and judges by the widgets, the
// database and the work files. The fields at the end are shared by all tests: init resets what was
// told and the answer, but not m_faults, which a later test clears before it looks.
class ViewerTest : public QObject {
    Q_OBJECT

private slots:
    void initTestCase() {
        mdlMain::UseViewerSettings();
        mdlLX5RegView::LoadView(mdlLX5RegView::MediumView);
        // Stays in place for all tests. It reads m_answer anew at each message, so a test changes
        // the user's mind by setting that field.
        m_answers = std::make_unique<Messages::Answers>([this](const Messages::Message& message) {
            m_told << message.text;
            return m_answer;
        });
    }
    void init() {
        m_told.clear();
        m_answer = QMessageBox::Yes;
    }
    void showsAMedium();
    void everyFieldKeepsWhatIsTyped();
    void offersWhatCanBeFound();
    void showsEveryRecord_data() { addDeliveryStandards(); }
    void showsEveryRecord();
    void showsWhatStandsThere_data();
    void showsWhatStandsThere();
    void callsLaterEditionsByTheirNames();
    void keepsMarks();
    void showsBuildingWorks();
    void knowsADeliveryThatLacksADisc();
    void findsFilesOnOtherDiscs();
    void noticesAnotherDisc();
    void showsWhatLiesOnADisc();
    void marksThePhotoInView();
    void marksNothingUnseen();
    void distrustsTheMedium_data();
    void distrustsTheMedium();
    void leavesNothingBehind();

private:
    // Collects faults instead of failing, so that one run tells of all the windows it has looked
    // at. They count only once the test checks m_faults.
    void look(QWidget& window, const QString& name) {
        QTest::qWait(window.objectName() == u"frmKojiInfo" ? 1 : 150); // for pictures to come
        const QString faults = WindowLook::faults(window, "viewer, " + name);
        if (!faults.isEmpty()) m_faults << name + ": " + faults;
    }
    // The first folder with photos is selected then.
    static std::unique_ptr<frmMain> open(const QString& medium) {
        auto window = std::make_unique<frmMain>();
        // A maximised window wouldn't take the size below, on which it depends how many photos are
        // in view.
        window->setWindowState(Qt::WindowNoState);
        window->resize(1100, 760);
        window->show();
        // Null tells that the medium wasn't opened; the window, though already shown, goes with
        // the pointer.
        if (!window->openMedium(medium)) return nullptr;
        return window;
    }
    // The windows of each run are small enough to see at once.
    static void run(frmMain& window, const QString& command) {
        // Triggers the action itself, as a menu would, and then lets the event loop run, so that
        // queued work is done before the test looks.
        window.atbMain->action(command)->trigger();
        QTest::qWait(60);
    }

    std::unique_ptr<Messages::Answers> m_answers;
    QMessageBox::StandardButton m_answer = QMessageBox::Yes;
    // The oldest text comes first. Tests read it by value(0), which is empty if nothing was told,
    // so a question that wasn't asked fails the check instead of ending the program.
    QStringList m_told;
    QStringList m_faults;
};

void ViewerTest::showsAMedium() {
    SampleDelivery sample;
    const QString medium = sample.deliver({.IndexC = 20, .Photo = 14});
    // Done before the viewer reads the medium. Both the thumbnail and the full picture of this
    // photo have to come out taller than wide.
    setHeldUpright(medium + "/PHOTO/PIC/P0000002.JPG");
    const auto main = open(medium);
    QVERIFY(main);
    QCOMPARE(main->photos->photos(), (QList{1, 2}));
    // Opening a medium doesn't wait for its thumbnails, so a test has to wait for their files.
    QTRY_VERIFY(QFile::exists(main->medium.workFile("2.TNS")));
    const QSize small = QImage(main->medium.workFile("2.TNS")).size();
    QVERIFY(small.height() > small.width());
    look(*main, "thumbnails");
    for (const char* mode :
         {"IDM_VIEW_SIZE1", "IDM_VIEW_SIZE2", "IDM_VIEW_SIZE3", "IDM_VIEW_DETAIL", "IDM_KANRI"}) {
        run(*main, mode);
        // A small picture in the middle of a big cell would fail here: it has to take more than
        // half of the width. The modes that show no grid have nothing to wait for.
        if (auto* grid = qobject_cast<ThumbnailGrid*>(main->photos->view()))
            QTRY_VERIFY(grid->pictures()->picture(1).width() > grid->cellSize().width() / 2);
        look(*main, mode);
    }

    // A heading sorts by its item, the second time the other way round. The photo window follows.
    auto* window = main->picInfo->findChild<CommandBars*>();
    // The last mode of the loop shows a table, and the lines below rely on it.
    auto* table = qobject_cast<PhotoTable*>(main->photos->view());
    const QPoint fileName = table->cellRect(0, 2).center();
    QTest::mouseMove(table->viewport(), fileName);
    // The photos already stand in ascending order, so the first click seems to change nothing, the
    // second turns them round and the third turns them back. With the order 2, 1 the first photo
    // is number 2, which shows that the photo window moves by the order on the screen and not by
    // number.
    for (const QList<int>& order : {QList{1, 2}, QList{2, 1}, QList{1, 2}}) {
        QTest::mouseClick(table->viewport(), Qt::LeftButton, {}, fileName);
        QCOMPARE(main->photos->photos(), order);
        emit window->run("IDM_MOVE_FIRST");
        QCOMPARE(main->photos->selection(), QList{order.first()});
    }
    // Other columns must not cost the selection, which is photo 1 after the last round.
    main->photos->columnsChanged();
    QCOMPARE(main->photos->selection(), QList{1});

    // A photo with its drawing.
    run(*main, "IDM_PICINFO");
    QVERIFY(main->picInfo->isVisible());
    look(*main->picInfo, "photo information");
    auto* items = main->picInfo->findChild<FlexGrid*>("vfaPicInfo");
    // The row is found by the item stored with it and not by its place, so rows may be added or
    // moved.
    const int title = items->findRowData(int(PhotoItem::PicFileTitle));
    QCOMPARE(items->text(title, 2), "着手前");
    main->photos->select({2});
    QTRY_COMPARE(items->text(title, 2), "完成");
    // With several photos selected the texts are those of the first, and no picture is shown.
    main->photos->select({1, 2});
    QTRY_COMPARE(items->text(title, 2), "着手前");
    QVERIFY(!main->picInfo->findChild<PicturePane*>()->showsPicture());
    main->photos->select({2});
    QTRY_VERIFY(main->picInfo->findChild<PicturePane*>()->showsPicture());
    auto* picture = main->picInfo->findChild<PictureView*>();
    for (const bool isFitted : {false, true}) { // a zoom is for one photo, unless the user wants no fitting
        main->picInfo->findChild<CommandBars*>()->action("IDM_PICVIEW")->setChecked(isFitted);
        // Ticking an action by setChecked doesn't trigger it, so the command is sent by hand.
        // Zooming ends the fitting in both rounds; at the next photo it comes back only in the
        // round where it is ticked.
        emit window->run("IDM_PICVIEW");
        emit window->run("IDM_ZOOM_UP");
        QVERIFY(!picture->isFitted());
        main->photos->select({1});
        QTRY_COMPARE(items->text(title, 2), "着手前");
        QCOMPARE(picture->isFitted(), isFitted);
        main->photos->select({2});
        QTRY_COMPARE(items->text(title, 2), "完成");
    }
    const QSize size = picture->pictureSize();
    QVERIFY(size.height() > size.width());
    run(*main, "IDM_VIEW_SIZE1");
    // From the list, the photo is copied upright and in its full size, whatever the size of its
    // thumbnail.
    run(*main, "IDM_EDIT_COPY");
    QCOMPARE(QApplication::clipboard()->image().size(), size);
    run(*main, "IDM_VIEW_DETAIL");
    // From the photo window, what is seen is copied, turned as it is. A quarter turn swaps the
    // sides: a picture of 3 by 4 becomes one of 4 by 3.
    emit window->run("IDM_PICROTATE_R");
    emit window->run("IDM_COPY");
    QCOMPARE(QApplication::clipboard()->image().size(), size.transposed());
    // Arrow keys mark no photo, and lead to no tab that is hidden.
    QTest::keyClick(main->picInfo->focusWidget(), Qt::Key_Right);
    QCOMPARE(PhotoChecks::of(main->medium.database(), 2), PhotoChecks::Unchecked);
    auto* tabs = main->picInfo->findChild<QTabBar*>("tabPhoto");
    QCOMPARE(tabs->currentIndex(), 0);
    // The tab at 1 is hidden for this photo, so a single step to the right goes from 0 to 2.
    QTest::keyClick(tabs, Qt::Key_Right);
    QCOMPARE(tabs->currentIndex(), 2);
    QVERIFY(!main->picInfo->findChild<FlexGrid*>("vfaPicDra")->text(1, 2).isEmpty());
    look(*main->picInfo, "drawing");
    main->picInfo->close();

    // A folder that is out of sight isn't the one that commands are for.
    TreeNode* top = main->tvwFolder->root()->firstChild();
    QVERIFY(main->tvwFolder->selectedNode() != top);
    // Closing a folder moves the selection from the folder inside it to the one that was closed.
    // That one has no photos of its own, so the list is empty.
    top->setExpanded(false);
    QCOMPARE(main->tvwFolder->selectedNode(), top);
    QCOMPARE(main->photos->photos(), QList<int>());

    run(*main, "IDM_MODE_SEARCH");
    // The photos of the folder don't stay in view as if they had been found; the list is empty
    // until a search is made.
    QCOMPARE(main->photos->photos(), QList<int>());
    auto* byTitle = main->fraSearch->findChild<QCheckBox*>("chkSearch5");
    byTitle->setChecked(true);
    // Part of a title is enough: this sign stands in the title of photo 2, 完成, but not in that of
    // photo 1, 着手前.
    main->fraSearch->findChild<QComboBox*>("cboSearch5")->setEditText("完");
    main->fraSearch->findChild<QPushButton*>("cmdSearch")->click();
    QCOMPARE(main->photos->photos(), QList{2});
    look(*main, "search");

    // Declared after its parent and so destroyed before it. The other way round the parent would
    // delete an object that lives on the stack.
    frmStandardVersion version(main->medium.codes(), main->medium.version(), main.get());
    version.show();
    look(version, "standards");
    frmOption options(main.get());
    options.show();
    look(options, "options");
    options.findChild<QTabWidget*>()->setCurrentIndex(1);
    look(options, "fonts");
    // Only here do the faults of all these windows make the test fail, so the first one doesn't
    // hide the rest.
    QVERIFY2(m_faults.isEmpty(), qPrintable(m_faults.join(u'\n')));
}

void ViewerTest::everyFieldKeepsWhatIsTyped() {
    SampleDelivery sample;
    const QString medium = sample.deliver({.IndexC = 20, .Photo = 14});
    for (const bool hasOptions : {false, true}) {
        const QString found = FieldWalk::faults(
            [&](const FieldWalk::User& user) {
                // The windows are made anew at each call and are gone when it ends, so a value
                // that is still there at a later call must have been stored. The options have to
                // keep everything that is typed, the search nothing.
                const auto main = open(medium);
                // A failure here leaves only this function and not the test, and the user is never
                // called then.
                QVERIFY(main && QTest::qWaitForWindowActive(main.get()));
                run(*main, "IDM_MODE_SEARCH");
                frmOption options(main.get());
                options.setVisible(hasOptions);
                user(hasOptions ? static_cast<QWidget&>(options) : *main);
            },
            hasOptions ? FieldWalk::Keeps::All : FieldWalk::Keeps::Nothing);
        QVERIFY2(found.isEmpty(), qPrintable(found));
    }
}

// Some photos have no class on the second level.
void ViewerTest::offersWhatCanBeFound() {
    SampleDelivery sample;
    // Changed in the job before the medium is written, so the viewer meets the empty class in the
    // files.
    sample.job.database().execute("UPDATE tPicInfo SET Folder2 = ''");
    const auto main = open(sample.deliver({.IndexC = 20, .Photo = 14}));
    QVERIFY(main);
    run(*main, "IDM_MODE_SEARCH");
    const auto box = [&main](const char* name) { return main->fraSearch->findChild<QComboBox*>(name); };
    for (const char* ticked : {"chkSearch1", "chkSearch2"}) // the boxes are filled then
        main->fraSearch->findChild<QCheckBox*>(ticked)->setChecked(true);
    // Empty classes give no entry at all, not a blank one. The level that the photos do have is
    // still offered.
    QCOMPARE(box("cboSearch1")->count(), 0);
    QCOMPARE(box("cboSearch2")->itemText(0), "護岸工");
    main->fraSearch->findChild<QCheckBox*>("chkSearch1")->setChecked(false);
    box("cboSearch2")->setCurrentIndex(0);
    QCOMPARE(box("cboViewNum")->currentText(), "4件");
    box("cboViewNum")->setCurrentText("20件");
    main->fraSearch->findChild<QPushButton*>("cmdSearch")->click();
    QCOMPARE(main->photos->photos().size(), 2);
    // The number that was chosen has to outlast the way to the list and back.
    run(*main, "IDM_MODE_LIST");
    run(*main, "IDM_MODE_SEARCH");
    QCOMPARE(box("cboViewNum")->currentText(), "20件");
}

void ViewerTest::showsEveryRecord() {
    QFETCH(int, setting);
    const Standards::Setting& choice = *Standards::setting(setting);
    SampleDelivery sample;
    const auto main = open(sample.deliver(codesOf(choice)));
    QVERIFY(main);
    QCOMPARE(main->photos->photos().size(), 2);
    std::exception_ptr failure;
    const auto columns = JobRecord::read(main->medium.database(), failure).columns;
    // A field of the form may name several columns, parted by spaces. Each has to be among those
    // that were read, or its box would stay empty without anybody noticing. Names that begin with
    // tManage are exempt.
    for (const Field& field : RecordForms::of(main->medium.codes()).form->fields)
        for (const QString& column : QString(field.column).split(u' ', Qt::SkipEmptyParts))
            QVERIFY2(column.startsWith("tManage") || columns.contains(column), qPrintable(column));

    RecordWindow window(main->medium, main.get());
    window.show();
    // The boxes on the pages behind are children of the window as well, so no page has to be
    // turned to read them.
    QStringList texts;
    for (const QLineEdit* box : window.findChildren<QLineEdit*>())
        texts << box->text();
    QVERIFY2(texts.contains(choice.isEngagement() ? "○○川護岸設計" : "○○川護岸工事"),
             qPrintable(texts.join(u'|')));
    QVERIFY2(texts.contains("2008-04-01"), qPrintable(texts.join(u'|')));
    auto* pages = window.findChild<QTabWidget*>("tabMain");
    // Faults of earlier tests and rows would otherwise be charged to this one.
    m_faults.clear();
    for (int page = 0; page < pages->count(); ++page) {
        pages->setCurrentIndex(page);
        look(window, QString("record %1, %2").arg(QTest::currentDataTag()).arg(page + 1));
    }
    QVERIFY2(m_faults.isEmpty(), qPrintable(m_faults.join(u'\n')));
}

// No editor would take these values; the inspector judges them.
void ViewerTest::showsWhatStandsThere_data() {
    // One of the two numbers is 0. The other decides whether INDEX_C.XML or INDEX_D.XML is
    // changed, and by which names its elements go.
    QTest::addColumn<int>("works");
    QTest::addColumn<int>("engagement");
    QTest::newRow("works of 2008") << 20 << 0;
    QTest::newRow("engagement of 2008") << 0 << 15;
    QTest::newRow("works of 2001") << 1 << 0;
}

void ViewerTest::showsWhatStandsThere() {
    QFETCH(int, works);
    QFETCH(int, engagement);
    SampleDelivery sample;
    const QString medium =
        sample.deliver({.IndexC = works, .IndexD = engagement, .Photo = works == 1 ? 2 : 14});
    const QString file = medium + (works ? "/INDEX_C.XML" : "/INDEX_D.XML");
    // The files are in code page 932. They are decoded first, so that Japanese names can be found,
    // and encoded again before they are written.
    QString index = Text::fromCp932(Paths::readFile(file));
    // The closing tag is part of what is looked for below, so the same date in another element
    // stays as it is.
    const QString begin = works ? "工期開始日" : "履行期間-着手",
                  end = works ? "工期終了日" : "履行期間-完了";
    const auto element = [](const char* name, const char* value) {
        return QString("<%1>%2</%1>").arg(name, value);
    };
    // The start has a number but no metres, the end has both and leading zeros. Joined they must
    // read 12+ and 0012+5: what is missing isn't filled with a 0, and the zeros aren't dropped as
    // they would be from a number.
    const QString station =
        element("起点側測点-n", "12") + element("終点側測点-n", "0012") + element("終点側測点-m", "5");
    QStringList expected{"平成20年4月1日", "2009/3/31", "081-2345", "139度45分30秒"};
    // A replacement that finds nothing changes nothing and says nothing. It comes to light at the
    // end, when the expected value isn't shown.
    index.replace(">2008-04-01</" + begin, ">平成20年4月1日</" + begin)
        .replace(">2025-03-31</" + end, ">2009/3/31</" + end)
        .replace("0812345678", "081-2345")
        .replace("1394500", "139度45分30秒");
    if (works == 1) { // one route, in boxes of their own
        index.replace("<西側境界座標経度>", station + "<西側境界座標経度>");
        expected << "12"
                 << "0012"
                 << "5";
    } else {
        // The code is put before the opening tag of the route's name, for an engagement alone, and
        // the section and stations after its closing tag.
        index.replace("<対象水系路線名>",
                      (works ? QString() : element("対象水系路線コード", "1234567")) + "<対象水系路線名>");
        index.replace("○○川</対象水系路線名>", "○○川</対象水系路線名>" + element("現道-旧道区分", "旧道") +
                                                   "<測点情報>" + station + "</測点情報>");
        expected << "旧道"
                 << "12+"
                 << "0012+5";
        if (engagement) expected << "1234567";
    }
    Paths::writeFile(file, Text::toCp932(index));
    const QString photos = medium + "/PHOTO/PHOTO.XML";
    Paths::writeFile(photos,
                     Text::toCp932(Text::fromCp932(Paths::readFile(photos)).replace("2024-04-01", "不明")));

    const auto main = open(medium);
    QVERIFY(main);
    // The date is kept as text, so a word in its place comes through unchanged.
    QCOMPARE(main->medium.readPhoto(2).ShootDate, "不明");
    RecordWindow window(main->medium, main.get());
    window.show();
    QStringList shown;
    for (const QLineEdit* box : window.findChildren<QLineEdit*>())
        shown << box->text();
    // A value may stand in a box or in the cell of a table; the test doesn't care which, so it
    // gathers both.
    for (const FlexGrid* table : window.findChildren<FlexGrid*>())
        for (int row = 0; row < table->rowCount(); ++row)
            for (int column = 0; column < table->columnCount(); ++column)
                shown << table->text(row, column);
    for (const QString& value : std::as_const(expected))
        QVERIFY2(shown.contains(value), qPrintable(value + " of " + shown.join(u'|')));
}

// They are read by the rules of the last edition that there are.
void ViewerTest::callsLaterEditionsByTheirNames() {
    SampleDelivery sample;
    const QString medium = sample.deliver({.IndexC = 20, .Photo = 14});
    for (const char* name : {"/INDEX_C.XML", "/PHOTO/PHOTO.XML"}) {
        QString text = Text::fromCp932(Paths::readFile(medium + name));
        Paths::writeFile(medium + name, Text::toCp932(text.replace("土木200805-01", "土木202303-01")));
    }
    const auto main = open(medium);
    QVERIFY(main);
    const frmStandardVersion standards(main->medium.codes(), main->medium.version(), main.get());
    // The name has to be the one in the files, not that of the edition whose rules were applied.
    for (const char* box : {"txtIndex", "txtPhoto"})
        QCOMPARE(standards.findChild<QLineEdit*>(box)->text(), "土木202303-01");
}

// The titles are such that a careless file would mix them up.
void ViewerTest::keepsMarks() {
    SampleDelivery sample;
    // The quotes and the comma are also signs of the list that is saved, and the tag would be
    // taken for rich text by a widget that guesses at the format.
    sample.job.database().execute(
        "UPDATE tPicInfo SET PicFileTitle = '\"全景\",遠景 <img src=x>' WHERE PicInfoID = 1");
    const QString medium = sample.deliver({.IndexC = 20, .Photo = 14});
    // Outlives the first window: the list that is built there is applied to the same medium,
    // opened anew.
    QByteArray file;
    {
        const auto main = open(medium);
        QVERIFY(main);
        // Without marks there is no list, not even one with headings alone.
        QVERIFY(mdlVWCheck::BuildViewCheckLines(main->medium).isEmpty());
        main->photos->select({1});
        main->photos->view()->setFocus();
        // A command moves the mark one step on: from unchecked to checked, then to failed, then
        // back to unchecked.
        for (const auto state : {PhotoChecks::Checked, PhotoChecks::Failed}) {
            run(*main, "IDM_VIEWCHECK");
            QCOMPARE(PhotoChecks::of(main->medium.database(), 1), state);
        }
        main->photos->select({2});
        run(*main, "IDM_VIEWCHECK");
        file = mdlVWCheck::BuildViewCheckLines(main->medium);
        QCOMPARE(file.count('\n'), 4);

        m_answer = QMessageBox::Cancel; // they aren't saved yet
        m_told.clear();
        // Cancel keeps the medium open, and the marks with it.
        QVERIFY(!main->closeMedium());
        QVERIFY2(m_told.value(0).contains("保存"), qPrintable(m_told.value(0)));
        m_told.clear();
        run(*main, "IDM_CHECKOPEN"); // another file would replace them
        QVERIFY2(m_told.value(0).contains("保存"), qPrintable(m_told.value(0)));
        // No lets the marks go, and the medium closes.
        m_answer = QMessageBox::No;
        QVERIFY(main->closeMedium());
    }
    m_answer = QMessageBox::Yes;
    const auto main = open(medium);
    const Database& database = main->medium.database();
    // The result is -1 for a text that is no such list, and otherwise the number of photos that
    // got a mark: 2 for the list as it was saved, 0 when its names fit no photo.
    QCOMPARE(mdlVWCheck::ApplyViewCheckLines(database, "写真"), -1);
    QCOMPARE(mdlVWCheck::ApplyViewCheckLines(database, file), 2);
    QCOMPARE(PhotoChecks::of(database, 1), PhotoChecks::Failed);
    QCOMPARE(PhotoChecks::of(database, 2), PhotoChecks::Checked);
    // A list that fits no photo leaves the marks.
    QCOMPARE(mdlVWCheck::ApplyViewCheckLines(database, QByteArray(file).replace(".JPG", ".TIF")), 0);
    QCOMPARE(PhotoChecks::of(database, 1), PhotoChecks::Failed);

    // A spreadsheet has saved it: quotes where they are needed, in its own encoding, and with a column of
    // remarks. It has also made a number of a title.
    QuotedRecords::Rows rows;
    // The outer quotes are cut off and the rest is split at a comma between two quotes: "a","b"
    // becomes a","b and then a and b. The comma within the title of photo 1 has no quote after it
    // and splits nothing.
    for (const QString& line : QuotedRecords::decoded(file).split("\r\n", Qt::SkipEmptyParts))
        rows << (line.mid(1, line.size() - 2).split("\",\"") << "備考");
    QStringList withoutPhoto;
    // Takes the rows as they stand at the time of the call, so the change made to one of them
    // further down counts in the next call.
    const auto applied = [&] {
        return mdlVWCheck::ApplyViewCheckLines(
            database, QuotedRecords::toFile(rows, QuotedRecords::Commas, QuotedRecords::Utf8), &withoutPhoto);
    };
    QCOMPARE(applied(), 2);
    QCOMPARE(withoutPhoto, QStringList());
    // Saving asks before such a list is replaced.
    QVERIFY(!mdlVWCheck::HasOtherColumns(file));
    QVERIFY(mdlVWCheck::HasOtherColumns(QuotedRecords::toFile(rows, QuotedRecords::Commas)));
    QCOMPARE(PhotoChecks::of(database, 1), PhotoChecks::Failed);
    // Photo 2 keeps its file name, but the title beside it no longer agrees. So it gets no mark
    // and is named among those without a photo, while photo 1 is still found.
    for (QStringList& row : rows)
        if (row.first() == u"P0000002.JPG") row[6] = "7";
    QCOMPARE(applied(), 1);
    QCOMPARE(withoutPhoto, QStringList("P0000002.JPG"));

    // Of several photos those that are behind move on first.
    PhotoChecks::set(database, {1}, PhotoChecks::Failed);
    PhotoChecks::set(database, {2}, PhotoChecks::Unchecked);
    main->photos->select({1, 2});
    main->photos->view()->setFocus();
    // Photo 1 starts as failed and photo 2 as unchecked. Photo 2 moves alone, first to checked and
    // then to failed. Now they are level, and the third command takes both on to unchecked.
    for (const auto& [first, second] : {std::pair(PhotoChecks::Failed, PhotoChecks::Checked),
                                        std::pair(PhotoChecks::Failed, PhotoChecks::Failed),
                                        std::pair(PhotoChecks::Unchecked, PhotoChecks::Unchecked)}) {
        run(*main, "IDM_VIEWCHECK");
        QCOMPARE(PhotoChecks::of(database, 1), first);
        QCOMPARE(PhotoChecks::of(database, 2), second);
    }
    // Puts back one failed and one checked photo, from which the marks of the folder are worked
    // out below.
    QCOMPARE(mdlVWCheck::ApplyViewCheckLines(database, file), 2);

    // With the folder's marks: a failed photo shows there, and all checked up to the top.
    main->activateWindow();
    main->tvwFolder->setFocus();
    // The command is for the folder or for its photos, depending on which has the keyboard. The
    // focus may come late, so it is waited for.
    QTRY_VERIFY(main->tvwFolder->hasFocus());
    main->tvwFolder->refreshChecks(database, 0);
    // The number before the first # is the mark. A folder with a failed photo has 2, and the top
    // stays at 0; once all photos are checked, both have 1.
    QVERIFY(main->tvwFolder->selectedNode()->tag().startsWith("2#2"));
    QVERIFY(main->tvwFolder->root()->tag().startsWith("0#"));
    run(*main, "IDM_VIEWCHECK"); // failed, then unchecked, then checked
    run(*main, "IDM_VIEWCHECK");
    QVERIFY(main->tvwFolder->selectedNode()->tag().startsWith("1#2"));
    QVERIFY(main->tvwFolder->root()->tag().startsWith("1#"));
    look(*main, "marks");

    // The keys of an inspector who is ahead of the program are for the photos that he has come to.
    PhotoChecks::set(database, {1, 2}, PhotoChecks::Unchecked);
    main->photos->select({1});
    run(*main, "IDM_PICINFO");
    // Nothing waits between the keys, so the window has no time to catch up. F2 checks photo 1,
    // the next key goes on to photo 2, and F2 twice makes that one failed.
    for (const auto& [key, modifier] :
         {std::pair(Qt::Key_F2, Qt::NoModifier), std::pair(Qt::Key_PageDown, Qt::ControlModifier),
          std::pair(Qt::Key_F2, Qt::NoModifier), std::pair(Qt::Key_F2, Qt::NoModifier)})
        QTest::keyClick(main->picInfo, key, modifier);
    QCOMPARE(PhotoChecks::of(database, 1), PhotoChecks::Checked);
    QCOMPARE(PhotoChecks::of(database, 2), PhotoChecks::Failed);
}

// Writes the sample by way of CreateUnit and returns the folder, or an empty text if that fails.
// With a disc size above 0 the delivery is parted into DISK1, DISK2 and so on. A size of 1 has
// room for one photo of 600,000 bytes, but not for two.
static QString exported(SampleDelivery& sample, const StandardSettings& codes, const QString& folder,
                        int discSize = 0) {
    sample.useStandard(codes);
    // The database is handed over by the name of its file, so the job lets go of it first.
    sample.job.close();
    CreateUnit unit;
    unit.DatabaseFile = sample.job.databaseFile();
    unit.SaveFolder = folder;
    unit.UserDivide = discSize > 0;
    if (discSize > 0) unit.DiskSize = discSize;
    DiscPrompts nothing;
    NoProgress nobody;
    return unit.Export(nobody, nothing) ? folder : QString();
}

// One photo fills the view: the wheel goes to the next one, and a lower window doesn't lose it.
void ViewerTest::marksThePhotoInView() {
    SampleDelivery sample;
    sample.addPhotos(6, sample.job.folder() + "/PHOTO/PIC/P0000001.JPG");
    const auto main = open(sample.deliver({.IndexC = 20, .Photo = 14}));
    QVERIFY(main);
    main->photos->showPhotos({1, 2, 3, 4, 5, 6, 7, 8});
    run(*main, "IDM_VIEW_SIZE1");
    auto* grid = qobject_cast<ThumbnailGrid*>(main->photos->view());
    grid->setFocus();
    // One notch of a wheel counts 120, and turning it towards the user is negative. So a positive
    // number of steps goes forward through the photos.
    const auto turnWheel = [grid](int steps) {
        const QPointF middle = grid->viewport()->rect().center();
        QWheelEvent turn(middle, grid->viewport()->mapToGlobal(middle), {}, {0, -120 * steps}, {}, {},
                         Qt::NoScrollPhase, false);
        QApplication::sendEvent(grid->viewport(), &turn);
    };
    // The grid counts from 0 and the photos from 1, and they are shown in the order of their
    // numbers. Two equal numbers mean that a single photo fills the view.
    const auto seen = [&] { return QList{grid->firstVisible() + 1, grid->lastVisible() + 1}; };
    for (const int photo : {2, 3, 4, 5, 6, 7}) {
        turnWheel(1);
        QCOMPARE(seen(), (QList{photo, photo}));
        QCOMPARE(main->photos->selection(), QList{photo});
    }
    run(*main, "IDM_VIEWCHECK");
    QCOMPARE(PhotoChecks::of(main->medium.database(), 7), PhotoChecks::Checked);
    // Not the whole folder, whatever had the keyboard.
    main->tvwFolder->setFocus();
    // Back and forward again ends at photo 7, but the wheel has also taken the keyboard from the
    // folders. Otherwise the command would mark all the photos of the folder, and the count below
    // would be more than 1.
    turnWheel(-1);
    turnWheel(1);
    run(*main, "IDM_VIEWCHECK");
    QCOMPARE(PhotoChecks::of(main->medium.database(), 7), PhotoChecks::Failed);
    QCOMPARE(main->medium.database().number("SELECT count(*) FROM tPicInfo WHERE Viewflag <> 0"), 1);
    QCOMPARE(main->focusWidget(), main->photos->view());
    for (const int height : {400, 760}) {
        main->resize(1100, height);
        QTRY_COMPARE(main->height(), height);
        QCOMPARE(seen(), (QList{7, 7}));
        QCOMPARE(main->photos->selection(), QList{7});
    }
    // The wheel goes from photo 5 to photo 6, and commands are for that one alone. The choice of
    // both is only set aside, and returns when several photos fit into the view again.
    main->photos->select({5, 6});
    turnWheel(1);
    QCOMPARE(main->photos->selection(), QList{6});
    run(*main, "IDM_VIEW_SIZE2");
    QCOMPARE(main->photos->selection(), (QList{5, 6}));

    // A photo that only filled the view, or is the first of its folder, isn't one of those that he chooses.
    main->photos->select({6});
    run(*main, "IDM_VIEW_SIZE1");
    turnWheel(1);
    // Either way the table starts with a photo that the user hasn't chosen: first the 7 that the
    // wheel led to, then the 1 that showPhotos selects. Plain clicks in column 1 add to a choice,
    // so if that photo stayed in it, there would be three.
    for (const char* then : {"was looked at", "is the first"}) {
        run(*main, "IDM_VIEW_DETAIL");
        QCOMPARE(main->photos->selection().size(), 1);
        const auto* table = qobject_cast<PhotoTable*>(main->photos->view());
        for (const int photo : {2, 3})
            QTest::mouseClick(table->viewport(), Qt::LeftButton, {},
                              table->cellRect(table->rowOf(photo), 1).center());
        QVERIFY2(main->photos->selection() == QList({2, 3}), then);
        main->photos->showPhotos({1, 2, 3, 4});
    }
}

// The photos that are marked or copied come back into view.
void ViewerTest::marksNothingUnseen() {
    SampleDelivery sample;
    sample.addPhotos(40, sample.job.folder() + "/PHOTO/PIC/P0000001.JPG");
    const auto main = open(sample.deliver({.IndexC = 20, .Photo = 14}));
    QVERIFY(main);
    PhotoViews* photos = main->photos;
    QList<int> all;
    for (int photo = 1; photo <= 40; ++photo)
        all << photo;
    photos->showPhotos(all);
    // The grid tells its range by index and the table by row, and sorting may move a row, so the
    // table is asked where the photo stands. The view is one of the two, and the second cast
    // relies on that.
    const auto isSeen = [&](int photo) {
        const int index = photo - 1;
        if (const auto* grid = qobject_cast<ThumbnailGrid*>(photos->view()))
            return index >= grid->firstVisible() && index <= grid->lastVisible();
        const auto* table = qobject_cast<PhotoTable*>(photos->view());
        return table->topRow() <= table->rowOf(photo) && table->rowOf(photo) <= table->bottomRow();
    };
    // Each mode takes a photo that has no mark yet, 3 to 6 in turn. One that was already checked
    // would become failed, and the check at the end of the round would not hold.
    int marked = 0;
    for (const char* mode : {"IDM_VIEW_SIZE2", "IDM_VIEW_SIZE3", "IDM_VIEW_THUMBNAIL", "IDM_VIEW_DETAIL"}) {
        run(*main, mode);
        photos->view()->setFocus();
        for (const char* command : {"IDM_VIEWCHECK", "IDM_EDIT_COPY", "IDM_PICINFO"}) {
            photos->select({3 + marked});
            auto* bar = static_cast<QAbstractScrollArea*>(photos->view())->verticalScrollBar();
            // Scrolls without touching the selection. So the photo that the command is for is out
            // of sight, and the command itself has to bring it back.
            bar->triggerAction(QScrollBar::SliderToMaximum);
            QVERIFY(!isSeen(3 + marked));
            run(*main, command);
            QVERIFY2(isSeen(3 + marked), qPrintable(QString(mode) + ' ' + command));
        }
        main->picInfo->hide();
        QCOMPARE(PhotoChecks::of(main->medium.database(), 3 + marked), PhotoChecks::Checked);
        ++marked;
    }
    // One photo for each mode, four in all: no command marked a photo that merely happened to be
    // in view.
    QCOMPARE(main->medium.database().number("SELECT count(*) FROM tPicInfo WHERE Viewflag <> 0"), marked);
}

// Their photos lie in folders of any name, with the drawing beside them.
void ViewerTest::showsBuildingWorks() {
    SampleDelivery sample;
    const QTemporaryDir place;
    const auto main = open(exported(sample, {.IndexC = 12, .Photo = 7}, place.filePath("medium")));
    QVERIFY(main);
    // The delivery lies one level below the folder that was opened, in a folder named after the
    // works.
    QCOMPARE(main->medium.folder(), place.filePath("medium/○○川護岸工事")); // for the checker
    QCOMPARE(main->photos->photos().size(), 2);
    const PicInfo3 photo = main->medium.readPhoto(main->photos->photos().first());
    QVERIFY(QFile::exists(photo.PicFullFileName));
    QCOMPARE(photo.DraFiles.size(), 1);
    QVERIFY(QFile::exists(photo.DraFiles[0].DraFullFileName));
    RecordWindow window(main->medium, main.get());
    window.show();
    m_faults.clear();
    look(window, "record of building works");
    QVERIFY2(m_faults.isEmpty(), qPrintable(m_faults.join(u'\n')));
}

// Of building works the texts lie on the discs, too; marks fit all the same.
void ViewerTest::knowsADeliveryThatLacksADisc() {
    SampleDelivery sample;
    // A JPEG stays readable when bytes are added after its end. At this size the photos can't
    // share a disc of size 1, so each goes on its own.
    for (const char* name : {"1", "2"})
        QVERIFY(QFile::resize(sample.job.folder() + QString("/PHOTO/PIC/P000000%1.JPG").arg(name), 600'000));
    const QTemporaryDir place;
    const QString media = exported(sample, {.IndexC = 12, .Photo = 7}, place.filePath("media"), 1);
    QVERIFY(QDir().rename(media + "/DISK2", media + "/later"));
    const DiscAnswers user(
        [](frmReplaceDisk& prompt) { prompt.findChild<QPushButton*>("cmdIgnore")->click(); });
    QStringList deliveries;
    // In the first round the second disc is missing and one photo is known. Then its folder gets
    // its name back, and the second round finds both. The two have to count as the same delivery,
    // or marks saved in one wouldn't fit the other.
    for (const int photos : {1, 2}) {
        WizardUser reader; // of what is missing
        const auto main = open(media + "/DISK1");
        QVERIFY(main);
        QCOMPARE(main->medium.database().number("SELECT count(*) FROM tPicInfo"), photos);
        deliveries << main->medium.delivery();
        if (photos == 1) QVERIFY(QDir().rename(media + "/later", media + "/DISK2"));
    }
    // Two empty texts would be equal as well, so that is ruled out first.
    QVERIFY(!deliveries[0].isEmpty());
    QCOMPARE(deliveries[1], deliveries[0]);
}

// The second disc isn't there: its photos have no pictures, and whoever opens one is asked for it.
void ViewerTest::findsFilesOnOtherDiscs() {
    SampleDelivery sample;
    for (const char* name : {"1", "2"})
        QVERIFY(QFile::resize(sample.job.folder() + QString("/PHOTO/PIC/P000000%1.JPG").arg(name), 600'000));
    const QTemporaryDir place;
    const QString media = exported(sample, {.IndexC = 20, .Photo = 14}, place.filePath("media"), 1);
    // Under this name the viewer doesn't find the disc by itself beside the first one.
    QVERIFY(QDir().rename(media + "/DISK2", media + "/another"));
    const auto main = open(media + "/DISK1");
    QVERIFY(main);
    QVERIFY(!main->medium.findPhoto(1).isEmpty());
    QVERIFY(main->medium.findPhoto(2).isEmpty());

    bool hasIt = false;
    const DiscAnswers user([&](frmReplaceDisk& prompt) {
        look(prompt, "disc");
        // The first prompt is turned down, and later ones are answered: exchange returns the old
        // value, which is false just once.
        if (!std::exchange(hasIt, true)) return prompt.reject();
        prompt.setPath(media + "/another");
        prompt.accept();
    });
    // Once a photo of it is in view, but only once: its place tells the disc then.
    QTRY_COMPARE(user.asked, 1);
    auto* grid = qobject_cast<ThumbnailGrid*>(main->photos->view());
    // A photo whose file isn't there still gets something to show in its cell.
    QTRY_VERIFY(!grid->pictures()->picture(2).isNull());
    look(*main, "another disc");
    // Makes the grid ask for all its pictures again, as a change of view might. The 200
    // milliseconds are ten ticks of the user's timer, enough for a second prompt to be counted.
    grid->pictures()->forgetAll();
    grid->refresh();
    QTest::qWait(200);
    QCOMPARE(user.asked, 1);
    // Reading a photo asks for its disc again, although the grid has given up asking. This time
    // the user names the folder.
    QVERIFY(main->medium.readPhoto(2).PicFullFileName.startsWith(media + "/another"));
    QCOMPARE(user.asked, 2);
    QTRY_VERIFY(QFile::exists(main->medium.workFile("2.TNS")));
    // From now on it finds both.
    QVERIFY(!main->medium.findPhoto(1).isEmpty());
}

// In the only drive, before anybody asks: what was blank shows once a photo is found.
void ViewerTest::noticesAnotherDisc() {
    SampleDelivery sample;
    sample.addPhotos(1, sample.job.folder() + "/PHOTO/PIC/P0000001.JPG");
    // With a disc size of 1, photo 1 fills the first disc nearly alone, at 900,000 bytes. The
    // other two come to 800,000 and share the second, so finding one of them can bring the other
    // into view.
    for (const auto& [name, size] :
         {std::pair("1", 900'000), std::pair("2", 500'000), std::pair("3", 300'000)})
        QVERIFY(QFile::resize(sample.job.folder() + QString("/PHOTO/PIC/P000000%1.JPG").arg(name), size));
    sample.job.database().execute("UPDATE tPicInfoDra SET DraFileName = 'D0000001.JPG'"); // on both
    const QTemporaryDir place;
    const QString media = exported(sample, {.IndexC = 20, .Photo = 14}, place.filePath("media"), 1);
    const QString drive = media + "/DISK1";
    QVERIFY(QDir().rename(media + "/DISK2", media + "/another"));
    const auto main = open(drive);
    QVERIFY(main);
    const DiscAnswers user([](frmReplaceDisk& prompt) { prompt.reject(); }); // he hasn't got it yet
    main->photos->showPhotos({1, 2, 3});
    QTRY_VERIFY(QFile::exists(main->medium.workFile("1.TNS")));
    // Gives a thumbnail of photo 3 some time to appear, as the next line would otherwise hold
    // simply by being early.
    QTest::qWait(50);
    QVERIFY(!QFile::exists(main->medium.workFile("3.TNS")));
    // The prompt is turned down, so the path stays empty; which disc is wanted is known all the
    // same.
    QVERIFY(main->medium.readPhoto(2).PicFullFileName.isEmpty());
    QCOMPARE(main->medium.wantDiscOf(2), 2);
    // The folders change places under the same path, as discs do in one drive. Nothing tells the
    // viewer of it.
    QVERIFY(QDir().rename(drive, media + "/first") && QDir().rename(media + "/another", drive));
    // The search for photo 2 is what makes it notice. Photo 3 wasn't asked for here, and still
    // gets its thumbnail.
    QVERIFY(!main->medium.readPhoto(2).PicFullFileName.isEmpty());
    QTRY_VERIFY(QFile::exists(main->medium.workFile("3.TNS")));
}

// A delivery that was too big for one disc: somebody has parted its photos over two, and left the list alone.
void ViewerTest::showsWhatLiesOnADisc() {
    SampleDelivery sample;
    sample.addPhotos(48, sample.job.folder() + "/PHOTO/PIC/P0000001.JPG");
    const QTemporaryDir place;
    const QString first = place.filePath("first"), drive = place.filePath("drive");
    QVERIFY(QDir().rename(sample.deliver({.IndexC = 20, .Photo = 14}), first));
    QCOMPARE(QProcess::execute("cp", {"-r", first, drive}), 0);
    // The drive loses photos 1 to 30 and keeps 20, the other folder loses 31 to 50 and keeps 30.
    // Both still have the list of all 50. The number is filled up to seven digits: 1 gives
    // P0000001.JPG.
    for (int photo = 1; photo <= 50; ++photo)
        QVERIFY(QFile::remove((photo <= 30 ? drive : first) +
                              QString("/PHOTO/PIC/P%1.JPG").arg(photo, 7, 10, QChar('0'))));
    const DiscAnswers user([](frmReplaceDisk& prompt) { prompt.reject(); });
    const auto main = open(drive);
    QVERIFY(main);
    // Looks for each photo anew, so after a change of discs the same call gives another number.
    const auto found = [&main] {
        int count = 0;
        for (int photo = 1; photo <= 50; ++photo)
            count += !main->medium.findPhoto(photo).isEmpty();
        return count;
    };
    QCOMPARE(found(), 20);
    main->photos->showPhotos({1, 50});
    QTRY_VERIFY(QFile::exists(main->medium.workFile("50.TNS")));
    QVERIFY(!QFile::exists(main->medium.workFile("1.TNS")));

    // Once the other one is in, its photos show without a word.
    QVERIFY(QDir().rename(drive, place.filePath("second")) && QDir().rename(first, drive));
    QCOMPARE(found(), 30);
    QTRY_VERIFY(QFile::exists(main->medium.workFile("1.TNS")));
    QCOMPARE(user.asked, 0);

    // Copies of both show all of them.
    for (const auto& [from, to] : {std::pair(drive, "DISK1"), std::pair(place.filePath("second"), "DISK2")})
        QVERIFY(QDir().rename(from, place.filePath(to)));
    // Photos 31 to 50 lie in the folder that is opened. The first 30 are in DISK1 beside it, which
    // the viewer has to find by itself.
    const auto other = open(place.filePath("DISK2"));
    QVERIFY(other);
    for (int photo = 1; photo <= 50; ++photo)
        QVERIFY2(!other->medium.findPhoto(photo).isEmpty(), qPrintable(QString::number(photo)));
    QCOMPARE(user.asked, 0);
}

using Change = std::function<void(const QString& medium)>;
// A test's data travels in variants, which take a type of one's own only once it is declared.
Q_DECLARE_METATYPE(Change)

void ViewerTest::distrustsTheMedium_data() {
    QTest::addColumn<Change>("change");
    // The returned function runs long after this one has ended, so it keeps its own copy of the
    // text. Both the photo and its drawing are replaced.
    const auto replaced = [](const char* by) {
        return Change([by = QString(by)](const QString& medium) {
            for (const char* name : {"/PHOTO/PIC/P0000001.JPG", "/PHOTO/DRA/D0000001.JPG"}) {
                QFile::remove(medium + name);
                // Opening a pipe to read waits until somebody writes to it, and here nobody does.
                // So a viewer that opens whatever bears the name would hang.
                if (by == "pipe")
                    QCOMPARE(mkfifo((medium + name).toUtf8().constData(), 0600), 0);
                else
                    QVERIFY(QFile::link(by, medium + name));
            }
        });
    };
    QTest::newRow("links to the reader's files") << replaced("/etc/passwd");
    QTest::newRow("pipes") << replaced("pipe");
    QTest::newRow("a small file that claims 60,000 by 60,000 pixels") << Change([](const QString& medium) {
        QFile photo(medium + "/PHOTO/PIC/P0000001.JPG");
        QVERIFY(photo.open(QFile::ReadWrite));
        // FF C0 begins the frame header of a JPEG. After these two bytes come two for the length
        // and one for the precision, so height and width start at 5. EA60 is 60,000, written once
        // for each.
        const qsizetype frame = photo.readAll().indexOf("\xFF\xC0");
        QVERIFY(frame > 0 && photo.seek(frame + 5));
        QCOMPARE(photo.write("\xEA\x60\xEA\x60"), 4);
    });
    QTest::newRow("names outside") << Change([](const QString& medium) {
        QFile photos(medium + "/PHOTO/PHOTO.XML");
        QVERIFY(photos.open(QFile::ReadWrite));
        const QByteArray text = photos.readAll().replace(">P0000001.JPG<", ">../../../secret.JPG<");
        // Reading has moved to the end of the file, so writing starts over at its beginning. The
        // new name is longer than the old one, so nothing of the old text is left behind the new.
        photos.seek(0);
        photos.write(text);
    });
}

// What is wrong is left out, and the rest shows.
void ViewerTest::distrustsTheMedium() {
    QFETCH(Change, change);
    SampleDelivery sample;
    const QString medium = sample.deliver({.IndexC = 20, .Photo = 14});
    // Lies where the name ../../../secret.JPG leads from the folder of the photos. As the file
    // does exist, it can only be left out for its place, not for being missing.
    QVERIFY(QFile::copy(medium + "/PHOTO/PIC/P0000002.JPG", medium + "/../secret.JPG"));
    change(medium);
    const auto main = open(medium);
    QVERIFY(main);
    // Photo 2 gets its thumbnail although photo 1 is bad: one bad file doesn't stop the work on
    // the others.
    QTRY_VERIFY(QFile::exists(main->medium.workFile("2.TNS")));
    QVERIFY(!QFile::exists(main->medium.workFile("1.TNS")));
    // Decoding 60,000 by 60,000 pixels would mean 3.6 billion of them, about 14 GB at four bytes
    // each. The time limit would show such an attempt.
    QElapsedTimer timer;
    timer.start();
    run(*main, "IDM_PICINFO"); // shows the first photo
    QVERIFY(main->picInfo->isVisible());
    QVERIFY(!main->picInfo->findChild<PicturePane*>()->showsPicture());
    QVERIFY2(timer.elapsed() < 15000, qPrintable(QString::number(timer.elapsed())));
}

void ViewerTest::leavesNothingBehind() {
    SampleDelivery sample;
    const QString medium = sample.deliver({.IndexC = 20, .Photo = 14});
    QTemporaryDir temporary;
    // Set before the medium is opened, so that the work folder is made in a place where nothing
    // else lies and leftovers can be counted.
    qputenv("TMPDIR", temporary.path().toLocal8Bit());
    const auto names = [](const QString& folder) {
        return QDir(folder).entryList(QDir::AllEntries | QDir::NoDotAndDotDot);
    };
    const QStringList before = names(medium + "/PHOTO/PIC");
    {
        // The window lives only in this block. Its end has to remove the work folder, as the names
        // are compared right after it.
        const auto main = open(medium);
        QVERIFY(main);
        QTRY_VERIFY(QFile::exists(main->medium.workFile("2.TNS")));
        QCOMPARE(names(temporary.path()).size(), 1);
        const QFileInfo work(main->medium.workFile("."));
        // The name "." stands for the work folder itself. Neither the group nor other users may
        // read it, as it holds pictures from the medium.
        QCOMPARE(int(work.permissions() & (QFile::ReadGroup | QFile::ReadOther)), 0);
    }
    qunsetenv("TMPDIR");
    QCOMPARE(names(temporary.path()), QStringList());
    QCOMPARE(names(medium + "/PHOTO/PIC"), before);
}

int main(int count, char** arguments) {
    return runProgramTest<ViewerTest>(count, arguments);
}
#include "tst_viewer.moc"
