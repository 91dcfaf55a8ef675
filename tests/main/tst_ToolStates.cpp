// Which commands the user can reach in which situation.
#include "ToolStates.h"

#include <QTest>

using Node = MainState::Node;

// Everything but the link mode keeps the defaults of MainState. onNode() starts from this state
// and onPhotos() from onNode(), so a change here reaches the cases of all three.
static MainState noJob(LinkMode mode = LinkMode::None) {
    MainState state;
    state.linkMode = mode;
    return state;
}

// The cases give the job root level 1, so the default 2 is a folder directly below it.
static MainState onNode(Node kind, int level = 2, LinkMode mode = LinkMode::None) {
    MainState state = noJob(mode);
    state.view = MainView::FolderList;
    // Has to be set, as the cases for the check sheets write through standard->.
    state.standard = StandardSettings();
    state.node.kind = kind;
    state.node.level = level;
    return state;
}

// The selection is the run from the first photo to number selected, out of five, so selected
// should be 1 to 5. With 2 it touches the beginning but not the end: in the case "details" the
// photos can go back but not forward.
static MainState onPhotos(int selected, int display, MainView view = MainView::FolderList) {
    MainState state = onNode(Node::Folder);
    state.view = view;
    state.photosHaveFocus = true;
    state.listDisplay = display;
    state.photoCount = 5;
    state.selectedCount = selected;
    state.firstSelected = 1;
    state.lastSelected = selected;
    return state;
}

// Works on a copy and returns it, so a case can change one field of a ready state within the list.
template <typename Change>
static MainState with(MainState state, Change change) {
    change(state);
    return state;
}

// The ids in on and off are separated by spaces, and either may be empty. A command named in
// neither is not checked.
struct Case {
    const char* name;
    MainState state;
    const char* on;
    const char* off;
};

// Built at the first call and kept, so the row numbers handed out by enabled_data() mean the same
// cases in enabled().
static const QList<Case>& cases() {
    static const QList<Case> list = {
        {"no job", noJob(), "IDM_NEWDB IDM_DBOPEN IDM_EXPORT IDM_CANDIDATE IDM_COMPACT",
         "IDM_DBCLOSE IDM_KOJIINFO EDIT_COPY IDM_PICIMPORT IDM_PICIMPORTB IDM_VIEW_SIZE1 TOOL_DATACHK "
         "IDM_CHKSHEET_JS PICFILE_SEND_MAIL"},
        {"portal, no job", noJob(LinkMode::Portal), "", "IDM_NEWDB IDM_DBOPEN IDM_EXPORT IDM_FOLDER1"},
        {"portal, job open", onNode(Node::Folder, 2, LinkMode::Portal), "IDM_KOJIINFO",
         "IDM_NEWDB IDM_DBOPEN IDM_DBCLOSE IDM_EXPORT IDM_IMPORT IDM_CANDIDATE"},
        {"linked job", onNode(Node::Folder, 2, LinkMode::HestrelGyomu), "IDM_EXPORT IDM_CANDIDATE",
         "IDM_NEWDB IDM_DBCLOSE DATA_STANDARD TOOL_DATACHK_INDEX"},

        {"job root", onNode(Node::JobRoot, 1), "IDM_ADD_FOLDERA IDM_DBCLOSE",
         "IDM_ADD_FOLDERB FOLDER_RENAME EDIT_DELETE IDM_PICIMPORT FOLDER_MOVEUP"},
        {"import folder", onNode(Node::ImportFolder), "IDM_PICIMPORT IDM_BLANKPIC",
         "IDM_ADD_FOLDERA FOLDER_RENAME FOLDER_MOVEUP FOLDER_MOVEDOWN"},
        {"dustbin", onNode(Node::Dustbin), "", "IDM_PICIMPORT IDM_ADD_FOLDERA IDM_EMPTY_DUSTBIN"},
        {"folder", onNode(Node::Folder),
         "FOLDER_MOVEUP FOLDER_MOVEDOWN FOLDER_RENAME EDIT_COPY EDIT_DELETE IDM_THUMBNAILA IDM_ADD_FOLDERB",
         "EDIT_PASTE EDIT_CUT PICFILE_ORDER_SORT IDM_MAILTO"},
        {"folder below the dustbin",
         with(onNode(Node::Folder), [](auto& s) { s.node.followsDustbin = true; }), "FOLDER_MOVEDOWN",
         "FOLDER_MOVEUP"},
        {"last folder", with(onNode(Node::Folder), [](auto& s) { s.node.isLast = true; }), "FOLDER_MOVEUP",
         "FOLDER_MOVEDOWN"},
        {"deepest folder", onNode(Node::Folder, 11), "IDM_ADD_FOLDERB", "IDM_ADD_FOLDERA"},
        {"copied photos", with(onNode(Node::Folder), [](auto& s) { s.copiedPhotos = 2; }), "EDIT_PASTE",
         "EDIT_PASTEFOLDER"},
        {"copied photos, job root", with(onNode(Node::JobRoot, 1), [](auto& s) { s.copiedPhotos = 2; }), "",
         "EDIT_PASTE"},

        {"one thumbnail", onPhotos(1, Thumbnails), "IDM_RENAMEFILE PICFILE_EDIT PICFILE_ROTATE_L EDIT_COPY",
         "PICFILE_ORDER_SORT EDIT_PASTE"},
        {"two thumbnails", onPhotos(2, Thumbnails), "IDM_MAILTO IDM_MOVE_FOLDER",
         "IDM_RENAMEFILE PICFILE_EDIT"},
        {"details", onPhotos(2, Details), "PICFILE_ORDER_SORT PICFILE_ORDER_BACK",
         "PICFILE_ORDER_FORWARD PICFILE_ROTATE_L"},
        {"search result", onPhotos(1, Thumbnails, MainView::SearchResult),
         "IDM_MAILTO IDM_VIEW_DETAIL IDM_MODE_ALBUM",
         "EDIT_COPY EDIT_DELETE IDM_PICIMPORT IDM_ADD_FOLDERSET FOLDER_EXPORT PICINFO_INIT"},

        {"construction, one sheet", with(onNode(Node::Folder), [](auto& s) { s.standard->IndexC = 17; }),
         "IDM_CHKSHEET_JS", "IDM_ADVSHEET_JS IDM_REGSHEET_JS"},
        {"engagement, all sheets", with(onNode(Node::Folder), [](auto& s) { s.standard->IndexD = 17; }),
         "IDM_CHKSHEET_JS IDM_ADVSHEET_JS IDM_REGSHEET_JS", ""},
    };
    return list;
}

// ToolStates::of() works out the commands from a MainState alone, so the tests need neither a
// window nor a job. The table of cases covers what is enabled; the other two tests cover what a
// command works on and what is shown.
class tst_ToolStates : public QObject {
    Q_OBJECT

private slots:
    void enabled_data() {
        QTest::addColumn<int>("row");
        for (int i = 0; i < cases().size(); ++i)
            QTest::newRow(cases()[i].name) << i;
    }

    void enabled() {
        QFETCH(int, row);
        const Case& expected = cases()[row];
        const ToolStates states = ToolStates::of(expected.state);
        // Both lists go through the same check, once with true and once with false.
        for (const auto& [ids, wanted] : {std::pair(expected.on, true), std::pair(expected.off, false)})
            for (const QString& id : QString::fromLatin1(ids).split(u' ', Qt::SkipEmptyParts))
                QVERIFY2(states.enabled.contains(id) && states.enabled[id] == wanted, qPrintable(id));
    }

    // The same command changes its subject with the focus: deleting means the folder in the tree
    // and the photos in the list. Importing keeps the folder even there, and a command about the
    // whole job has no subject.
    void tellsWithWhatCommandsWork() {
        const ToolStates tree = ToolStates::of(onNode(Node::Folder)),
                         list = ToolStates::of(onPhotos(1, Details));
        QCOMPARE(tree.subjects["EDIT_DELETE"], Subject::Folder);
        QCOMPARE(list.subjects["EDIT_DELETE"], Subject::Photos);
        QCOMPARE(list.subjects["IDM_PICIMPORT"], Subject::Folder);
        QCOMPARE(list.subjects["IDM_PICINFO"], Subject::Photos);
        QVERIFY(!list.subjects.contains("IDM_KOJIINFO"));
    }

    void theJobShowsItsMenuAndBars() {
        // The local name with hides the helper with() in this test.
        const ToolStates without = ToolStates::of(noJob()), with = ToolStates::of(onNode(Node::Folder));
        QCOMPARE(without.visible["IDM_LIST"], false);
        QCOMPARE(with.visible["IDM_LIST"], true);
        QCOMPARE(without.toolBars["写真一覧"], false);
        QCOMPARE(with.toolBars["写真一覧"], true);
        // Shown is not the same as enabled: in the case "dustbin" this command is visible but off.
        QCOMPARE(ToolStates::of(onNode(Node::Dustbin)).visible["IDM_EMPTY_DUSTBIN"], true);
        QCOMPARE(with.visible["IDM_EMPTY_DUSTBIN"], false);
    }
};

QTEST_GUILESS_MAIN(tst_ToolStates)
#include "tst_ToolStates.moc"
