// Opens every window of the main program on a sample job and looks for cut texts and controls out of place.
// KEEP_PICTURES=FOLDER leaves a picture of each window there: look at them.
//
// A new window: a row in windows().
#include "AlbumCanvas.h"
#include "AlbumTable.h"
#include "DateField.h"
#include "Exif.h"
#include "FieldWalk.h"
#include "FlexGrid.h"
#include "FolderPane.h"
#include "FolderTree.h"
#include "InstallFolder.h"
#include "LXCNVRT8.h"
#include "Masters.h"
#include "Messages.h"
#include "MissingFiles.h"
#include "NameDialog.h"
#include "OpenAlbum.h"
#include "OutlineTree.h"
#include "Paths.h"
#include "PhotoPane.h"
#include "ProgramTest.h"
#include "ProjectDatabase.h"
#include "SampleJob.h"
#include "SearchPane.h"
#include "Standards.h"
#include "Told.h"
#include "WindowLook.h"
#include "WizardFrame.h"
#include "basRegCtrl.h"
#include "basRegCtrlEx.h"
#include "frmAddFolder.h"
#include "frmAddTaikei.h"
#include "frmAlbumEdit.h"
#include "frmAlbumList.h"
#include "frmBlankPic.h"
#include "frmCSVReadOption.h"
#include "frmCandidate.h"
#include "frmCaptionList.h"
#include "frmConfirmConv.h"
#include "frmCreateFile.h"
#include "frmCreateLayout.h"
#include "frmDKMaster.h"
#include "frmKSSMaster.h"
#include "frmMain.h"
#include "frmMakeFolders.h"
#include "frmMakeMFolder.h"
#include "frmOption.h"
#include "frmPasteStyleFolder.h"
#include "frmPicInfo.h"
#include "frmPicInfoDetails.h"
#include "frmPicInfoExif.h"
#include "frmPicInfoInit.h"
#include "frmSearch.h"
#include "frmSelFolder.h"
#include "frmSelectAlbumMode.h"
#include "frmSelectClipboardFormat.h"
#include "frmSelectFileTemplate.h"
#include "frmSelectFolderSwitch.h"
#include "frmSelectImagePrint6.h"
#include "frmSelectJSKojiType.h"
#include "frmSelectKoji.h"
#include "frmSelectLayout6.h"
#include "frmSelectScanner.h"
#include "frmSelectStandardP.h"
#include "frmSetCols.h"
#include "frmSetToolTips.h"
#include "frmSokutenAdd.h"
#include "frmSokutenAuto.h"
#include "frmSokutenList.h"
#include "frmSortOrder.h"
#include "frmUpdateInfo.h"
#include "mdlCreateObject.h"
#include "mdlLX6App.h"

#include <QAbstractButton>
#include <QCheckBox>
#include <QClipboard>
#include <QComboBox>
#include <QFileDialog>
#include <QLineEdit>
#include <QProcess>
#include <QPushButton>
#include <QRadioButton>
#include <QSignalSpy>
#include <QTabBar>
#include <QTabWidget>
#include <QTest>
#include <QTimer>

#include <algorithm>

// One row of the table. everyWindow and everyField both run it against a main window that already
// has the sample job open. The name becomes the tag of the test's data row and is part of what
// gets reported, so keep names different from each other.
struct Window {
    const char* name;
    // Makes the window, which is then shown; or does something with the main window and returns nothing.
    std::function<std::unique_ptr<QWidget>(frmMain&)> open;
    // Read by everyField alone, which hands it to FieldWalk::faults. A row that says nothing here
    // is held to All.
    FieldWalk::Keeps keeps = FieldWalk::Keeps::All;
};

// The photos of a folder in a view, the second one selected.
static std::function<std::unique_ptr<QWidget>(frmMain&)> photos(int viewMode) {
    // viewMode is captured by value, because the function runs long after photos() has returned.
    // Building the table therefore opens nothing.
    return [viewMode](frmMain& main) {
        main.folders->select(2);
        // Handles the events that the selection has posted before the view is switched and a photo
        // is selected in it.
        QCoreApplication::processEvents();
        main.photos->setViewMode(viewMode);
        main.photos->view()->setFocus();
        main.photos->select({2});
        // With no window of its own the row leaves the callers to look at the main window.
        return nullptr;
    };
}

// Gives the start menu a data folder in which a job can be found: a link there leads to the data
// folder of the open job. Folder, link and setting come before the menu is made, so that they are
// in place from its start.
static std::unique_ptr<QWidget> startMenu(frmMain& main, frmSelectKoji::View view) {
    const QString dataFolder = QDir::homePath() + "/工事データ";
    QDir().mkpath(dataFolder);
    // The view's number is part of the link's name, so rows for different views don't compete for
    // one name. QFile::link does not replace a file that exists.
    QFile::link(main.session.database().GetDataFolder(), dataFolder + "/護岸工事" + QString::number(view));
    basRegCtrlEx::SaveAppSetting("Common", "DataPath", dataFolder);
    // Agrees to whatever action it is asked about, so no entry is held back on its account.
    const auto canDo = [](frmSelectKoji::Action) { return true; };
    auto menu = std::make_unique<frmSelectKoji>(main.session.database(), canDo, &main);
    menu->SetViewIndex(view);
    return menu;
}

// The window for photo 3, on one of its tabs.
static std::unique_ptr<QWidget> photoInformation(frmMain& main, int tab) {
    auto window = std::make_unique<frmPicInfo>(main.session);
    // Shown already here, before the callers do it again, so that follow() and the change of tab
    // work on a visible window. The wait runs the event loop for 50 ms between the two.
    window->show();
    window->follow({1, 2, 3, 4}, {3}, true);
    QTest::qWait(50);
    // The tab bar is found by its object name and used without a check for null: a new name in the
    // window must be entered here too. The same holds for the other findChild calls in the rows.
    window->findChild<QTabBar*>("tabPhoto")->setCurrentIndex(tab);
    return window;
}

// Users choose the fields and columns that they see.
static void showEvery(mdlLX5RegView::View view) {
    // Changes a copy of the columns and writes the whole list back. Both rows that use this call
    // it before they open or change their window, so that the setting is there when the columns
    // are read.
    auto columns = GetColumns(view);
    for (auto& column : columns)
        column.Visible = -1;
    SetColumns(view, columns);
}

// The editor with the first album, a slot selected.
static std::unique_ptr<frmAlbumEdit> albumEditor(frmMain& main) {
    // Returned as frmAlbumEdit and not as QWidget, because some callers go on with its album, its
    // canvas and run(). As a row it still fits: the pointer converts to one of QWidget.
    auto editor = std::make_unique<frmAlbumEdit>(main.session, &main);
    // The state is reset before the size is set, as a maximised window would not keep 1200 by 800.
    // The album follows before the canvas moves, since slot 2 has to belong to it.
    editor->setWindowState(Qt::WindowNoState);
    editor->resize(1200, 800);
    editor->ShowAlbum(1);
    editor->canvas->moveTo(2);
    return editor;
}

// Returns a function that makes the dialog on the given tab. The table keeps that function for
// later, while questions() calls it at once with its own main window.
static std::function<std::unique_ptr<QWidget>(frmMain&)> looksOfSlots(int tab) {
    return [tab](frmMain& main) {
        // Only the border style is given. The other members keep the defaults of SlotStyles.
        const SlotStyles styles{.BorderStyle = 1};
        auto dialog = std::make_unique<frmSelectImagePrint6>(main.session, styles, true, &main);
        dialog->SetSelectedTab(tab);
        return dialog;
    };
}

// One function serves all rows of the options: each call captures its page and makes a dialog of
// its own when the row is run.
static std::function<std::unique_ptr<QWidget>(frmMain&)> options(OptionPage page) {
    return [page](frmMain& main) {
        auto dialog = std::make_unique<frmOption>(main.session, &main);
        dialog->showPage(page);
        return dialog;
    };
}

// Opens the file anew at each call, so two callers don't share one Database object.
static Database master(Master master) {
    return Database::open(Masters::path(master));
}

// The first structure that is registered, with its first folders ticked.
static std::unique_ptr<QWidget> manyFolders(frmMain& main) {
    const Database structures = master(Master::RegisteredFolder);
    // The smallest RegistID is looked up and not written as a fixed number, so the row doesn't
    // depend on how the shipped structures are numbered. It is saved before the window is made, so
    // the window can start with it.
    basRegCtrlEx::SaveAppSetting("Common", "AddFolderRegFolderID",
                                 structures.number("SELECT min(RegistID) FROM tFolder"));
    auto window = std::make_unique<frmMakeFolders>(main.session, structures, &main);
    auto* source = window->findChild<OutlineTree*>("tvSource");
    // The root is ticked first and nodeCheck is emitted after that, by hand. What is connected to
    // the signal thus finds the item in its new state.
    source->root()->setCheckState(0, Qt::Checked);
    emit source->nodeCheck(source->root());
    return window;
}

static void addSurveyPoints(frmMain& main) {
    // The result of make() is dereferenced without a check, so the values must be ones for which
    // it returns something. The points go into the database of the open job: call this before
    // making a window that reads them.
    SurveyPoints::write(main.session.database(), *SurveyPoints::make({0, 250, 20, "No.", 20}), {});
}

// Builds the table again at each call. everyWindow_data counts the rows and the tests pick one by
// its index, which works because the list has the same order each time. The rows hold functions,
// so no window is made until open() is called.
static QList<Window> windows() {
    using enum FieldWalk::Keeps;
    // Dialogs about a folder.
    static const auto folder = [](const frmMain& main) { return main.folders->tvwFolder->folderNode(2); };
    // Rows without a third value get FieldWalk::Keeps::All. Nothing and Some can be written bare
    // thanks to the using above. folder is static, so the lambdas of the rows use it without
    // capturing it.
    return {
        {"main", [](frmMain&) { return nullptr; }},
        {"main without a job",
         [](frmMain& main) {
             // The test has opened the job before it runs the row. Closing it again shows the main
             // window as it is with no job.
             main.session.close(false);
             return nullptr;
         }},
        {"folder name",
         [](frmMain& main) {
             auto dialog = std::make_unique<NameDialog>(&main, "フォルダ名の変更");
             dialog->setText("土工");
             return dialog;
         },
         Nothing},
        {"add folder",
         [](frmMain& main) {
             main.folders->select(2);
             return std::make_unique<frmAddFolder>(main.session, main.folders->tvwFolder, &main);
         },
         Nothing},
        {"paste folder",
         [](frmMain& main) { return std::make_unique<frmPasteStyleFolder>(&main, folder(main)); }},
        {"choose folder",
         [](frmMain& main) { return std::make_unique<frmSelFolder>(main.session.database(), 2, &main); }},
        {"choose folder master",
         [](frmMain& main) { return std::make_unique<frmSelectFolderSwitch>(&main); }},
        {"add many folders", [](frmMain& main) { return manyFolders(main); }},
        {"choose source of folders",
         [](frmMain& main) {
             return std::make_unique<frmMakeFoldersSelSrc>(master(Master::RegisteredFolder),
                                                           main.session.database(), FolderSource(), &main);
         }},
        {"registered folders",
         [](frmMain& main) {
             const Database structures = master(Master::RegisteredFolder);
             return std::make_unique<frmMakeMFolder>(structures, main.session.database(),
                                                     structures.number("SELECT min(RegistID) FROM tFolder"),
                                                     &main);
         }},
        {"classification",
         [](frmMain& main) {
             return std::make_unique<frmAddTaikei>(main.session, main.folders->tvwFolder, &main);
         }},
        {"lists of words",
         [](frmMain&) {
             return std::make_unique<frmCandidate>(master(Master::KojiInfo), master(Master::PicInfo));
         }},
        {"lists of words, prefixes",
         [](frmMain&) {
             auto window = std::make_unique<frmCandidate>(master(Master::KojiInfo), master(Master::PicInfo));
             window->choose(WordList::WordSokuten);
             return window;
         }},
        {"subkinds",
         [](frmMain&) {
             auto window = std::make_unique<frmKSSMaster>(master(Master::Folder));
             window->SetLevel(2);
             return window;
         }},
        {"photo classes", [](frmMain&) { return std::make_unique<frmDKMaster>(master(Master::Folder)); }},
        {"name with its reading",
         [](frmMain& main) {
             auto dialog = std::make_unique<NameDialog>(&main, "工種の追加", "新しい工種名(&N):");
             dialog->setAdding(true);
             dialog->setText("舗装版");
             dialog->askReading("ホソウバン");
             return dialog;
         },
         Nothing},
        {"new classification file",
         [](frmMain& main) {
             auto window = std::make_unique<frmCSVReadOption>(&main);
             // The master of classifications that is installed serves as the file to read, so the
             // row needs no file of its own.
             window->openFile(Masters::path(Master::Taikei));
             return window;
         },
         Nothing},
        {"choose standard",
         [](frmMain& main) { return std::make_unique<frmSelectStandardP>(main.session.database(), &main); }},
        {"photos", photos(PhotoPane::Thumbnails)},
        {"photos, 2 on a side", photos(2)},
        {"photos, details", photos(PhotoPane::Details)},
        {"photos, shooting data", photos(PhotoPane::ShootingData)},
        {"search",
         [](frmMain& main) {
             // The command switches to the search before the fields are touched. They are all set
             // before cmdSearch is clicked, because the click searches with what they hold at that
             // moment. An empty date goes into each DateField, so the days they started with don't
             // count.
             main.commands.run("IDM_MODE_SEARCH");
             main.findChild<QCheckBox*>("chkSearch9")->setChecked(true);
             for (DateField* day : main.findChild<SearchPane*>()->findChildren<DateField*>())
                 day->setDate({});
             main.findChild<QComboBox*>("cboViewNum")->setCurrentIndex(0);
             main.findChild<QPushButton*>("cmdSearch")->click();
             return nullptr;
         },
         Nothing},
        {"quick search",
         [](frmMain& main) {
             auto window = std::make_unique<frmSearch>(&main);
             window->showOptions(true);
             return window;
         },
         Nothing},
        {"sort order", [](frmMain&) { return std::make_unique<frmSortOrder>(); }},
        {"job list", [](frmMain& main) { return startMenu(main, frmSelectKoji::JobsView); }},
        {"topics", [](frmMain& main) { return startMenu(main, frmSelectKoji::TopicsView); }},
        {"import tasks", [](frmMain& main) { return startMenu(main, frmSelectKoji::ImportView); }},
        {"links", [](frmMain& main) { return startMenu(main, frmSelectKoji::LinksView); }},
        {"new job",
         [](frmMain& main) {
             auto dialog = std::make_unique<frmCreateFile>(main.session.database(), &main);
             dialog->SetDialogType(frmCreateFile::Works);
             return dialog;
         },
         Nothing},
        {"kind of works", [](frmMain& main) { return std::make_unique<frmSelectJSKojiType>(&main); }},
        {"placeholder photos", [](frmMain& main) { return std::make_unique<frmBlankPic>(&main); }, Nothing},
        {"scanner",
         [](frmMain& main) {
             // SANE reads from dll.conf which backends to load, and "test" is its backend with
             // made-up devices. So the dialog has scanners to list on a computer that has none.
             const QString devices = QDir::homePath() + "/devices"; // of the test kind
             QFile list(devices + "/dll.conf");
             if (QDir().mkpath(devices) && list.open(QIODevice::WriteOnly)) list.write("test\n");
             // Closing writes the buffered line to the disk. SANE would otherwise find an empty
             // list.
             list.close();
             // Must come before Scanners is made. The value has no separator at its end, so SANE
             // doesn't go on to its usual folders and the scanners set up on the computer stay
             // out.
             qputenv("SANE_CONFIG_DIR", devices.toUtf8());
             // Static, so it is made when this row first runs, after the variable is set, and is
             // used again when another test runs the row in the same process.
             static const Scanners scanners;
             return std::make_unique<frmSelectScanner>(scanners.find(), &main);
         }},
        {"clipboard formats",
         [](frmMain& main) {
             QImage picture(8, 8, QImage::Format_RGB32);
             // A new QImage holds undefined pixels until it is filled. The picture is on the
             // clipboard before the dialog is made, so there is a format to offer.
             picture.fill(Qt::red);
             QGuiApplication::clipboard()->setImage(picture);
             return std::make_unique<frmSelectClipboardFormat>(&main);
         }},
        {"missing files",
         [](frmMain& main) {
             const QList<PhotoImport::Missing> files{
                 {"/media/card/DCIM/100MEDIA/IMG_0001.JPG", "ファイルが見つかりません。"},
                 {"/media/card/DCIM/100MEDIA/IMG_0002.JPG", "画像を読み込めません。"}};
             return std::make_unique<MissingFiles>(files, &main);
         }},
        {"photo information", [](frmMain& main) { return photoInformation(main, 0); }},
        {"photo information, drawing", [](frmMain& main) { return photoInformation(main, 2); }},
        {"photo details",
         [](frmMain& main) {
             auto window = std::make_unique<frmPicInfoDetails>(main.session, 3, &main);
             auto* grid = window->findChild<FlexGrid*>();
             // The groups are unfolded before the cell is chosen. The row is found by the item it
             // stands for and not by a number, so new rows above it do no harm. startEdit() then
             // opens the editor in that cell, and the picture shows it as well.
             grid->setCollapsed(FlexGrid::All, false);
             grid->setCurrentCell(grid->findRowData(int(PhotoItem::PicFileTitle)), 2);
             grid->startEdit();
             return window;
         }},
        {"shooting data",
         [](frmMain& main) {
             const QString photo = main.session.database().GetPicFolder() + "/P0000001.JPG";
             const QDateTime taken(QDate(2024, 4, 1), QTime(9, 30));
             // Writes the three dates into the sample's own file before the window is told its
             // name, so that there is shooting data to read. Each test makes a sample of its own,
             // so other tests don't see the change.
             Exif::writeDates(photo, {taken, taken, taken});
             auto window = std::make_unique<frmPicInfoExif>();
             window->setPicFileName(photo);
             return window;
         }},
        {"take over management values",
         [](frmMain& main) {
             return std::make_unique<frmConfirmConv>("施工管理値(文字)には何も入力されていません。\n"
                                                     "施工管理値(表)の内容をコピーしてもよろしいですか?",
                                                     Option::GridToRtf, &main);
         }},
        {"words",
         [](frmMain& main) {
             return std::make_unique<frmCaptionList>(main.session.database(), WordList::PicFileTitle,
                                                     "写真タイトル", "転圧状況", &main);
         }},
        {"words, survey points",
         [](frmMain& main) {
             // The dialog gets no list of words here but std::nullopt, so the points have to be in
             // the job before it is made.
             addSurveyPoints(main);
             return std::make_unique<frmCaptionList>(main.session.database(), std::nullopt, "測点", "No.2",
                                                     &main);
         }},
        {"survey points",
         [](frmMain& main) {
             addSurveyPoints(main);
             return std::make_unique<frmSokutenList>(main.session.database(), frmSokutenList::Edits, &main);
         }},
        {"add survey points",
         [](frmMain& main) {
             // Eight digits and a decimal point: a field that is too narrow for a large distance
             // shows up as a cut text.
             return std::make_unique<frmSokutenAdd>(frmSokutenAdd::Add, SurveyPoint{"No.", 99999.999}, &main);
         },
         Nothing},
        {"change a survey point",
         [](frmMain& main) {
             return std::make_unique<frmSokutenAdd>(frmSokutenAdd::Change, SurveyPoint{"BC", 33.5}, &main);
         },
         Nothing},
        {"series of survey points", [](frmMain& main) { return std::make_unique<frmSokutenAuto>(&main); },
         Some},
        {"change of many photos",
         [](frmMain& main) {
             auto dialog = std::make_unique<frmPicInfoInit>(
                 main.session, frmPicInfoInit::Photos{{{1}, {}, {1}}}, frmPicInfoInit::Selected, &main);
             // click() toggles a box and emits clicked() as a user's click does, which
             // setChecked() would not. What the dialog has connected to that signal runs too.
             for (const char* name : {"chkTitle", "chkDate", "chkPrint"})
                 dialog->findChild<QCheckBox*>(name)->click();
             return dialog;
         },
         Nothing},
        {"options, input", options(OptionPage::Input)},
        {"options, view", options(OptionPage::View)},
        {"options, import", options(OptionPage::PicImport)},
        {"options, management values", options(OptionPage::Kanri)},
        {"options, drawings", options(OptionPage::Figure)},
        {"options, layout", options(OptionPage::Layout)},
        {"options, backup", options(OptionPage::Backup)},
        {"options, mail", options(OptionPage::Mail)},
        {"options, albums", options(OptionPage::Album)},
        {"options, maintenance", options(OptionPage::Maintenance)},
        {"update", [](frmMain& main) { return std::make_unique<frmUpdateInfo>(&main); }},
        {"pop-ups", [](frmMain& main) { return std::make_unique<frmSetToolTips>(&main); }},
        {"columns",
         [](frmMain& main) {
             const auto view = mdlLX5RegView::ListView;
             return std::make_unique<frmSetCols>(view, GetColumns(view), &main);
         },
         Nothing},
        {"album editor", albumEditor},
        {"album editor, caption",
         [](frmMain& main) {
             auto editor = albumEditor(main);
             // Slot 2 is the one that albumEditor has moved to. Its caption is set first, and
             // captionWanted then asks for the editing of that same slot.
             editor->album->setCaption(2, true, "検査に立ち会った方の説明文");
             emit editor->canvas->captionWanted(2);
             return editor;
         }},
        {"looks of slots, lines", looksOfSlots(0)},
        {"looks of slots, frames", looksOfSlots(1)},
        {"looks of slots, pictures", looksOfSlots(2)},
        {"looks of slots, caption items", looksOfSlots(3)},
        {"looks of slots, fonts", looksOfSlots(4)},
        {"choose album",
         [](frmMain& main) {
             return std::make_unique<frmSelectAlbumMode>(main.session.database(), 2, true, &main);
         }},
        {"albums",
         [](frmMain& main) { return std::make_unique<frmAlbumList>(main.session.database(), &main); }},
        {"page layout", [](frmMain& main) { return std::make_unique<frmSelectLayout6>(&main); }},
        {"page layout, places",
         [](frmMain& main) {
             auto dialog = std::make_unique<frmSelectLayout6>(&main);
             // Looked up without a name, which gives the first tab widget found in the dialog.
             // Index 1 is its second page.
             dialog->findChild<QTabWidget*>()->setCurrentIndex(1);
             return dialog;
         }},
        {"label templates",
         [](frmMain& main) {
             const QList<mdlFileTemplate::Template> one = mdlFileTemplate::GetFileTemplates();
             // The list is appended to itself: with one template installed the dialog gets two,
             // and with three it gets six. So there is a choice to show even when a single one is
             // installed.
             return std::make_unique<frmSelectFileTemplate>(one + one, &main);
         }},
        {"new page layout",
         [](frmMain& main) { return std::make_unique<frmCreateLayout>(CDesignSheets(), &main); }, Nothing},
        {"photo information, every field",
         [](frmMain& main) {
             showEvery(mdlLX5RegView::PicInfoView);
             auto window = photoInformation(main, 0);
             // Queued before the tab is changed, because a question opened by that change would
             // run its own event loop and not return. The timer fires inside that loop and closes
             // it. When nothing is asked, it fires later, finds no modal window and does nothing.
             QTimer::singleShot(0, [] { // it may ask whether to copy the table
                 if (QWidget* question = QApplication::activeModalWidget()) question->close();
             });
             window->findChild<QTabBar*>("tabKanriTabs")->setCurrentIndex(1);
             return window;
         }},
        {"photos, every column",
         [](frmMain& main) {
             showEvery(mdlLX5RegView::ListView);
             // photos() only returns a function, so it is called here with the main window, after
             // the columns have been saved.
             return photos(PhotoPane::Details)(main);
         }},
    };
}

// Qt Test runs the private slots in turn, and a slot with _data at its end supplies the rows for
// the one it is named after. A command that opens a modal window doesn't return until that window
// closes. The longer tests therefore start a QTimer named user first: it fires in the window's own
// event loop, looks at it and answers it.
class tst_windows : public QObject {
    Q_OBJECT

private slots:
    // Runs once, before the first test. The shipped files are brought into the user's folder
    // first, and Reload() comes second so that the program takes up what was put there.
    void initTestCase() {
        InstallFolder::update(InstallFolder::shippedFolder(), mdlLX6App::GetUserPath());
        mdlLX6App::Reload();
    }

    // A row carries only its index. The test calls windows() again and finds the same entry at
    // that place.
    void everyWindow_data() {
        QTest::addColumn<int>("index");
        int index = 0;
        for (const Window& window : windows())
            QTest::newRow(window.name) << index++;
    }

    void everyWindow() {
        QFETCH(int, index);
        SampleJob job;
        job.fill();
        // The sample lets go of its database before the main window opens the same file. The
        // object itself lives on to the end of the test.
        job.close();
        frmMain main;
        main.showNormal();
        main.resize(1200, 800);
        QVERIFY(main.session.open(job.databaseFile()));

        // Declared after main, so it is destroyed before it. This order matters: many of these
        // windows have main as their parent, and a parent deletes its children. A window that goes
        // first takes itself off that list, while one that outlived main would be deleted twice.
        const std::unique_ptr<QWidget> window = windows()[index].open(main);
        QWidget* shown = window ? window.get() : &main;
        shown->show();
        // Runs the event loop, so that the window is laid out and painted before it is looked at.
        QTest::qWait(100);
        if (qEnvironmentVariableIsSet("KEEP_PICTURES")) QTest::qWait(400); // thumbnails come by and by
        const QString found = WindowLook::faults(*shown, QTest::currentDataTag());
        // The main window is closed before the comparison, because a QCOMPARE that fails leaves
        // the function at once and would skip the closing.
        main.close();
        QCOMPARE(found, QString());
    }

    void everyField_data() { everyWindow_data(); }
    void everyField() {
        QFETCH(int, index);
        SampleJob job;
        job.fill();
        job.close();
        QStringList told;
        // Answers the program's messages for as long as the object lives, so that none of them
        // waits for a person. It refers to told, which has to be declared before it.
        const Messages::Answers answers(agreeing(told));
        // FieldWalk gets a function that opens the window from scratch and passes it to user. Each
        // call makes a new main window over the same database file, so what was saved in one call
        // is there in the next. A QVERIFY that fails in here marks the test as failed but leaves
        // only this lambda.
        const QString found = FieldWalk::faults(
            [&](const FieldWalk::User& user) {
                frmMain main;
                main.showNormal();
                // The keyboard focus goes to widgets of the active window, so the walk must not
                // begin before the window is active.
                QVERIFY(QTest::qWaitForWindowActive(&main));
                main.resize(1200, 800);
                QVERIFY(main.session.open(job.databaseFile()));
                const std::unique_ptr<QWidget> window = windows()[index].open(main);
                QWidget* shown = window ? window.get() : &main;
                shown->show();
                user(*shown);
                main.close();
            },
            windows()[index].keeps);
        QVERIFY2(found.isEmpty(), qPrintable(found));
    }

    // The largest dialog, with GNOME's letters: 1366x768 less a panel and a title bar.
    void batchChangeFitsALaptop() {
        const QFont usual = QApplication::font();
        QFont large = usual;
        // Raises the pixel size one by one until a line takes at least 21 pixels. The size that
        // comes out depends on the font, while the height of the lines doesn't. A font whose lines
        // are that high from the start stays as it is.
        for (int size = 10; QFontMetrics(large).lineSpacing() < 21; ++size)
            large.setPixelSize(size);
        QApplication::setFont(large);
        // Puts the usual font back on each way out, also when a check below fails and returns
        // early. The tests that follow would otherwise run with large letters.
        const QScopeGuard reset([&] { QApplication::setFont(usual); });
        SampleJob job;
        job.fill();
        job.close();
        frmMain main;
        QVERIFY(main.session.open(job.databaseFile()));
        frmPicInfoInit dialog(main.session, {{{1}, {1}, {1}}}, frmPicInfoInit::Selected, &main);
        dialog.show();
        QCOMPARE(WindowLook::faults(dialog, "batch change, large letters"), QString());
        // height() leaves out the title bar, which is why it is part of the 74 pixels taken off:
        // 768 - 74 gives 694 for the dialog itself. The width may use the whole screen.
        QVERIFY2(dialog.height() <= 768 - 74 && dialog.width() <= 1366,
                 qPrintable(QString("%1x%2").arg(dialog.width()).arg(dialog.height())));
    }

    // What asks before photos get other numbers, which defaults are meant, and what albums ask.
    void questions() {
        SampleJob job;
        job.fill();
        job.close();
        frmMain main;
        main.showNormal();
        QVERIFY(main.session.open(job.databaseFile()));
        main.folders->select(2);
        main.photos->select({main.photos->photos().value(0)});
        QStringList found;
        int windows = 0;
        QTimer user;
        // Each question is looked at, counted and then rejected, which lets the call that opened
        // it return. Since a rejected dialog is no longer the active modal window, the next tick
        // doesn't count it again.
        connect(&user, &QTimer::timeout, this, [&] {
            auto* dialog = qobject_cast<QDialog*>(QApplication::activeModalWidget());
            if (!dialog) return;
            found << WindowLook::faults(*dialog, QString("question %1").arg(++windows));
            dialog->reject();
        });
        // Must run before the first command: that command would wait for good at its question.
        user.start(50);
        main.commands.run("IDM_RENAMEFILE");
        main.commands.run("IDM_RENAMEFILES");
        const std::unique_ptr<QWidget> looks = looksOfSlots(2)(main);
        for (const char* button : {"cmdDefault", "cmdReset"})
            looks->findChild<QPushButton*>(button)->click();
        const std::unique_ptr<frmAlbumEdit> editor = albumEditor(main);
        // albumEditor has left the canvas on slot 2, so this is the slot that is cut. The paste
        // then goes to slot 1.
        editor->run("EDIT_CUT");
        editor->canvas->moveTo(1);
        for (const char* command : {"EDIT_PASTE", "IDM_ORDERRESET"})
            editor->run(command);
        // A second album, made from folder 2, since an album of this mode may ask other things
        // than the first. AddAlbum takes album and leaves the new number in AlbumID, which
        // ShowAlbum needs next.
        AlbumInfo album{.FolderID = 2, .Mode = AlbumMode::Folder};
        mdlAlbumMain::AddAlbum(main.session.database(), album);
        QVERIFY(editor->ShowAlbum(album.AlbumID));
        editor->canvas->moveTo(1);
        for (const char* command : {"EDIT_DELETE", "IDM_ORDERRESET"})
            editor->run(command);
        AlbumTable::askName(&main, "新しいアルバム名");
        editor->close();
        main.close();
        // faults() gives an empty text for a window in order. These are dropped, so that the list
        // holds real findings only.
        found.removeAll(QString());
        QCOMPARE(found, QStringList());
        // A question that never came would leave found empty as well. The count shows that the
        // dialogs did open, so change it together with the calls above.
        QCOMPARE(windows, 9);
    }

    // The pages of the job's record under every standard.
    void everyRecord() {
        SampleJob job;
        job.fill();
        job.close();
        frmMain main;
        main.showNormal();
        QVERIFY(main.session.open(job.databaseFile()));

        QStringList found;
        QMap<QString, int> pagesOf; // by the standard
        // Shared with the timer, which captures it by reference: it is set before the command
        // runs, and the editor that opens is then reported under this name.
        QString standard;
        QTimer user;
        connect(&user, &QTimer::timeout, this, [&] {
            auto* editor = qobject_cast<QDialog*>(QApplication::activeModalWidget());
            // Only a dialog with tabMain is the record. Another modal window is left alone by this
            // timer.
            auto* pages = editor ? editor->findChild<QTabWidget*>("tabMain") : nullptr;
            if (!pages) return;
            if (editor->width() > 1000 || editor->height() > 700) found << "too big: " + standard;
            for (int page = 0; page < pages->count(); ++page) {
                pages->setCurrentIndex(page);
                found << WindowLook::faults(*editor,
                                            QString("record, %1, page %2").arg(standard).arg(page + 1));
            }
            pagesOf[standard] = pages->count();
            // Ends the dialog after the last page, so that the command below returns and the loop
            // can go on to the next standard.
            editor->done(0);
        });
        user.start(1);
        for (const Standards::Setting& setting : Standards::settings()) {
            standard = setting.isEngagement() ? QString("engagement %1").arg(setting.indexD)
                                              : QString("works %1").arg(setting.indexC);
            // Settings with the same name are gone through once. Two works settings with index 6
            // and different photo standards both become "works 6", and the second is skipped.
            if (pagesOf.contains(standard)) continue;
            // Written straight into the database of the open job, before the command that opens
            // the record reads it.
            WriteStandardSettings(
                main.session.database().RequireConnection(),
                {.IndexC = setting.indexC, .IndexD = setting.indexD, .Photo = setting.photo});
            main.commands.run("IDM_KOJIINFO");
            // value() gives 0 for a standard whose editor never opened, so this fails too when no
            // window came.
            QVERIFY2(pagesOf.value(standard) >= 2, qPrintable(standard));
        }
        main.close();
        found.removeAll(QString());
        QCOMPARE(found, QStringList());
    }

    void converters_data() {
        QTest::addColumn<std::function<void(const QString&)>>("open"); // of a folder with old data
        using Open = std::function<void(const QString&)>;
        // Takes the wizard over and destroys it on return. InputFile is set before Start, which
        // runs the wizard to its end. Being static, convert can be used in the rows without a
        // capture.
        static const auto convert = [](std::unique_ptr<LXCNVRT8::ConvertKoji> wizard, const QString& job) {
            wizard->InputFile = job;
            wizard->Start(nullptr);
        };
        QTest::newRow("job of version 3") << Open([](const QString& old) {
            convert(mdlCreateObject::CreateConvertKojiV3(), old + "/jobs/v3-floodplain/PicInfo.lxg");
        });
        QTest::newRow("job of format 4") << Open([](const QString& old) {
            // The wizard works on a copy, so what it writes doesn't reach the test data. place
            // removes its folder when it goes out of scope, and that is after convert() has
            // returned.
            const QTemporaryDir place;
            Paths::copyFile(old + "/jobs/f4-debris-dam/Photo.lxg", place.filePath("Photo.lxg"));
            convert(mdlCreateObject::CreateConvertKojiV4(), place.filePath("Photo.lxg"));
        });
        QTest::newRow("older masters") << Open([](const QString& old) {
            // Tells the program where the older masters are. It comes before the wizard is made
            // and asked what there is to convert, as Need() would otherwise not find them.
            basRegCtrl::SaveRegSetting("Lumidex\\7.0", "Common", "Path", old + "/masters/7.0");
            const auto wizard = mdlCreateObject::CreateConvertMasterV4();
            QVERIFY(wizard->Need() > 0);
            wizard->Start(nullptr);
        });
    }

    // Every page of the wizards for old data.
    void converters() {
        QFETCH(std::function<void(const QString&)>, open);
        // Says yes to each message while it lives. The timer below deals with wizards only and
        // would leave a message box standing.
        const Messages::Answers yes([](const Messages::Message&) { return QMessageBox::Yes; });
        QStringList pages, found;
        QTimer user;
        connect(&user, &QTimer::timeout, this, [&] {
            auto* wizard = qobject_cast<WizardFrame*>(QApplication::activeModalWidget());
            // pages holds the newest page first, so pages[0] is the one handled last. A tick that
            // finds the same page again does nothing, and value(0) gives an empty text while there
            // is no page yet.
            if (!wizard || pages.value(0) == wizard->currentPage()) return;
            pages.prepend(wizard->currentPage());
            found << FieldWalk::faultsOfPage(*wizard);
            found << WindowLook::faults(*wizard, QTest::currentDataTag() + (", " + pages[0]));
            // Return presses the wizard's default button and leads to the next page, or closes the
            // wizard on the last one. The progress page gets no key, because it moves on by itself
            // when the work is done.
            if (pages[0] != u"progress") QTest::keyClick(wizard, Qt::Key_Return);
        });
        user.start(20);
        // Returns after the wizard has closed, with the pages collected by the timer. The timer is
        // therefore started before it.
        open(QFINDTESTDATA("../support/jet"));
        found.removeAll(QString());
        QCOMPARE(found, QStringList());
        QCOMPARE(pages.value(0), "finish");
    }

    // The four rows differ in IndexC and Photo. IndexD keeps its default in all of them.
    void deliveryWizards_data() {
        QTest::addColumn<StandardSettings>("standards");
        QTest::newRow("export") << StandardSettings{.IndexC = 6, .Photo = 9};
        QTest::newRow("export for sewage works") << StandardSettings{.IndexC = 17, .Photo = 12};
        QTest::newRow("export by an older standard") << StandardSettings{.IndexC = 1, .Photo = 2};
        QTest::newRow("export of building works") << StandardSettings{.IndexC = 12, .Photo = 7};
    }

    // Every page of both: from the job to a medium, and from the medium to a new job.
    void deliveryWizards() {
        QFETCH(StandardSettings, standards);
        SampleJob job;
        job.fill();
        // Written while the sample still has its database open, so before close().
        WriteStandardSettings(job.database(), standards);
        job.close();
        frmMain main;
        main.showNormal();
        QVERIFY(main.session.open(job.databaseFile()));

        const Messages::Answers yes([](const Messages::Message&) { return QMessageBox::Yes; });
        QString medium;
        QStringList pages, found;
        QTimer user;
        // One handler serves both wizards. source is null in the export and set in the import, and
        // this tells apart the pages they both have, such as saveto. The last page of the export
        // is "finish", so the first page of the import counts as new.
        connect(&user, &QTimer::timeout, this, [&] {
            auto* wizard = qobject_cast<WizardFrame*>(QApplication::activeModalWidget());
            if (!wizard || pages.value(0) == wizard->currentPage()) return;
            pages.prepend(wizard->currentPage());
            found << FieldWalk::faultsOfPage(*wizard);
            auto* source = wizard->findChild<QLineEdit*>("txtKoji"); // of the import
            // A child can belong to a page that isn't on show, so a button is clicked only when it
            // is visible.
            if (auto* divide = wizard->findChild<QRadioButton*>("optDivide"); divide && divide->isVisible())
                divide->click();
            if (auto* open = wizard->findChild<QCheckBox*>("chkOpen"); open && open->isVisible())
                open->click();
            // The export writes its first medium to DISK1 below the chosen folder: /tmp/out gives
            // /tmp/out/DISK1. The path is kept here, as the import reads from it later.
            if (!source && pages[0] == u"saveto")
                medium = wizard->findChild<QLineEdit*>("txtFolder")->text() + "/DISK1";
            if (source && pages[0] == u"saveto")
                wizard->findChild<QLineEdit*>("txtFolder")->setText(job.folder() + "/読み込み");
            if (source && pages[0] == u"selectdata") {
                // The text alone isn't enough: Return in the field enters it, as a user would.
                // This comes before the look at the page, so the page is seen with the data
                // chosen.
                source->setText(medium);
                QTest::keyClick(source, Qt::Key_Return);
            }
            found << WindowLook::faults(
                *wizard, QString("%1%2, %3").arg(QTest::currentDataTag(), source ? ", back" : "", pages[0]));
            if (pages[0] != u"progress") QTest::keyClick(wizard, Qt::Key_Return);
        });
        user.start(20);
        main.commands.run("IDM_EXPORT");
        QCOMPARE(pages.value(0), "finish");
        main.commands.run("IDM_IMPORT");
        QCOMPARE(pages.value(0), "finish");
        // Read while the main window still has its job, because closing it comes next.
        const QString opened = main.session.file();
        main.close();
        found.removeAll(QString());
        QCOMPARE(found, QStringList());
        // The import must have opened the new job. The old file still being open would mean that
        // nothing was taken in.
        QVERIFY2(opened != job.databaseFile() && opened.endsWith("/Photo.lxg"), qPrintable(opened));
    }

    // Out and back, every page of them.
    void backupWizards() {
        SampleJob job;
        job.fill();
        job.close();
        const QTemporaryDir jobs;
        const QString folder = jobs.filePath("護岸工事");
        // The job is copied under a folder name of its own inside the data folder, so backing up
        // and restoring touch the copy alone. The test needs the command cp, and 0 is its exit
        // code for success.
        QCOMPARE(QProcess::execute("cp", {"-a", job.folder(), folder}), 0);
        basRegCtrlEx::SaveAppSetting("Common", "DataPath", jobs.path());
        frmMain main;
        main.showNormal();
        QVERIFY(main.session.open(folder + "/Photo.lxg"));
        // An album is held open during all four commands, for the checks in the loop.
        const std::unique_ptr<frmAlbumEdit> editor = albumEditor(main);

        const Messages::Answers yes([](const Messages::Message&) { return QMessageBox::Yes; });
        QString command;
        QStringList pages, found;
        QTimer user;
        connect(&user, &QTimer::timeout, this, [&] {
            auto* wizard = qobject_cast<WizardFrame*>(QApplication::activeModalWidget());
            if (!wizard || pages.value(0) == wizard->currentPage()) return;
            pages.prepend(wizard->currentPage());
            found << FieldWalk::faultsOfPage(*wizard);
            for (const char* name : {"optDivide", "chkFolderOpen"})
                if (auto* button = wizard->findChild<QAbstractButton*>(name); button && button->isVisible())
                    button->click();
            found << WindowLook::faults(*wizard, command + ", " + pages[0]);
            if (pages[0] != u"progress") QTest::keyClick(wizard, Qt::Key_Return);
        });
        user.start(20);
        const QSignalSpy options(&main.session, &JobSession::optionsChanged);
        // Each backup comes before its restore, which needs what the backup has written. Restoring
        // the job closes the open album, and the two commands after it leave it closed, so it is
        // open after the first command only.
        for (const char* id : {"BACKUP_KOJI", "RESTORE_KOJI", "BACKUP_MASTER", "RESTORE_MASTER"}) {
            command = id;
            // Puts a false caption on the menu before each command. After RESTORE_MASTER it must
            // be gone, which shows that the captions were read again from the restored master.
            main.commands.SetTaikeiCaptions("以前の大系");
            main.commands.run(id);
            QCOMPARE(pages.value(0), "finish");
            // The restored job has its own album: the open one must not be written over it.
            QCOMPARE(editor->album->isOpen(), command == u"BACKUP_KOJI");
            QCOMPARE(main.session.file(), folder + "/Photo.lxg");
        }
        QVERIFY(!main.commands.atbMain->action("IDM_ADD_TAIKEI")->text().startsWith("以前")); // restored
        // The spy counts over all four commands, so this also fails when a backup or the restored
        // job emits the signal.
        QCOMPARE(options.size(), 1); // an open album shows the restored layouts
        main.close();
        found.removeAll(QString());
        QCOMPARE(found, QStringList());
    }

    // From the menu, through every page, into the job that was made of two.
    void mergeWizard() {
        SampleJob job, other;
        for (SampleJob* each : {&job, &other}) {
            each->fill();
            each->close();
        }
        frmMain main;
        main.showNormal();
        QVERIFY(main.session.open(job.databaseFile()));
        const QTemporaryDir jobs;
        // The menu looks for a folder with jobs. One without photos is refused, and the one before it stays.
        const QString empty = ProjectDatabase::CreateProjectData(jobs.filePath("工事"));
        // Taken from the front, one for each file dialog. The order matters: a good job, the empty
        // one that is refused in its place, then the second job.
        QStringList choices{job.databaseFile(), empty, other.databaseFile()};
        basRegCtrlEx::SaveAppSetting("Common", "DataPath", jobs.path());

        const Messages::Answers yes([](const Messages::Message&) { return QMessageBox::Yes; });
        QStringList pages, found;
        bool isChosen = false; // which folders come together
        // The click may open a window that this user has to answer.
        const auto click = [](QAbstractButton* button) {
            // The click is put off until the timer's slot has returned. Clicked directly, a button
            // that opens a modal window would hold this slot, and a timer doesn't fire again while
            // its own slot is running, so nobody would answer that window.
            QTimer::singleShot(0, button, &QAbstractButton::click);
        };
        QTimer user;
        connect(&user, &QTimer::timeout, this, [&] {
            QWidget* window = QApplication::activeModalWidget();
            if (auto* menu = qobject_cast<frmSelectKoji*>(window)) {
                for (auto* button : menu->findChildren<QAbstractButton*>())
                    if (button->text().startsWith("データファイルの合成")) click(button);
            } else if (auto* files = qobject_cast<QFileDialog*>(window)) {
                // fileNameEdit is the name of the input in Qt's own file dialog, so this works
                // only where that one is used and not the desktop's.
                files->findChild<QLineEdit*>("fileNameEdit")->setText(choices.takeFirst());
                // accept() is protected in QFileDialog but public in QDialog. Through the base
                // class it can be called, and being virtual it still runs the file dialog's
                // version.
                static_cast<QDialog*>(files)->accept();
            } else if (window && window->objectName() == u"frmSelectFolder") {
                found << WindowLook::faults(*window, "merge, choose folders");
                isChosen = true;
                window->close();
            }
            auto* wizard = qobject_cast<WizardFrame*>(window);
            if (!wizard || pages.value(0) == wizard->currentPage()) return;
            const QString page = wizard->currentPage();
            // Several pages have a widget of the same name, where findChild could give one that is
            // hidden. This picks the visible one, or null when there is none.
            const auto visible = [&](const char* name) {
                const auto all = wizard->findChildren<QWidget*>(name);
                const auto it = std::ranges::find_if(all, &QWidget::isVisible);
                return it == all.end() ? nullptr : *it;
            };
            // On the first job page the field is empty, so the first job is chosen. At the next
            // tick the empty job is next in the list, so the selection opens again and is refused.
            // After that choices starts with the other job and the page goes on. On the second job
            // page the field is empty again and takes that one.
            if (page.startsWith("job") &&
                (static_cast<QLineEdit*>(visible("txtFile"))->text().isEmpty() || choices.value(0) == empty))
                return click(static_cast<QAbstractButton*>(visible("cmdSelect")));
            found << FieldWalk::faultsOfPage(*wizard);
            if (page == u"union") {
                for (const char* name : {"optUnion2", "optKojiInfo1"})
                    wizard->findChild<QAbstractButton*>(name)->click();
                // Names the folder of the merged job, which is expected below the data folder at
                // the end of the test.
                wizard->findChild<QLineEdit*>("txtFolder")->setText("合成");
            }
            if (page == u"folders") {
                wizard->findChild<QAbstractButton*>("optFolder2")->click();
                // Leaves before the page is noted in pages, so a later tick comes back to it.
                // isChosen is true by then, and the page goes on instead of opening the window
                // again.
                if (!isChosen) return click(wizard->findChild<QAbstractButton*>("cmdSelectFolder"));
            }
            // Noted only now, when there is nothing left to choose on the page. The returns above
            // count on this: a page noted earlier would be passed over at the next tick.
            pages.prepend(page);
            found << WindowLook::faults(*wizard, "merge, " + page);
            if (page != u"progress") QTest::keyClick(wizard, Qt::Key_Return);
        });
        user.start(20);
        // Opens the menu, and the timer goes from there through the whole wizard. The call returns
        // when the merged job is open.
        main.commands.run("IDM_DBOPEN");
        QCOMPARE(pages.value(0), "finish");
        QCOMPARE(main.session.file(), jobs.filePath("合成/Photo.lxg"));
        // Counts the photos in the merged database, so that photos of either job left behind are
        // noticed. The number belongs to what fill() puts into a sample and changes with it.
        QCOMPARE(main.session.database().RequireConnection().number("SELECT count(*) FROM tPicInfo"), 14);
        main.close();
        found.removeAll(QString());
        QCOMPARE(found, QStringList());
    }
};

// The class has Q_OBJECT in a .cpp file, so the code that moc makes for it is included below.
// Without that include the program doesn't link.
int main(int count, char** arguments) {
    return runProgramTest<tst_windows>(count, arguments);
}
#include "tst_windows.moc"
