/*
 * Works out from one MainState which commands are enabled, visible and pressed, which tool bars
 * are shown, and whether a command acts on the folder or on the photos. ToolStates::of() builds a
 * Rules object whose run() calls the groups in a fixed order, each writing into the same result. A
 * later entry for an id replaces the earlier one, so the order of the calls is part of the rules.
 * An id that no group mentions has no entry at all.
 */
#include "ToolStates.h"

#include <algorithm>

namespace {

using Node = MainState::Node;

// The rules, each group for one part of the state; later groups refine earlier ones.
class Rules {
public:
    explicit Rules(const MainState& state) : s(state) {}

    ToolStates run() {
        // These two groups run with or without a job, so they test the view themselves.
        launchMode();
        checkSheets();
        if (s.view == MainView::NoJob) {
            noJob();
            return result;
        }
        jobOpen();
        folderOrder();
        treeNode();
        if (s.view == MainView::SearchResult) searchView();
        // The second run of photoSelection(), after the one inside treeNode(). It takes the edit
        // and order commands back from the folder when the photos have the focus. In the search
        // results it is needed in any case, because treeNode() has switched those commands off
        // there.
        if (s.photosHaveFocus || s.view == MainView::SearchResult) photoSelection();
        return result;
    }

private:
    void enable(const char* ids, bool on) { set(result.enabled, ids, on); }
    // A command for photos also needs a selection, so passing true for it means "whenever a photo
    // is selected". The subject is recorded even when the command is off. The overload without a
    // subject leaves an earlier one in place.
    void enable(const char* ids, bool on, Subject subject) {
        set(result.enabled, ids, on && (subject != Subject::Photos || s.selectedCount > 0));
        set(result.subjects, ids, subject);
    }
    void show(const char* ids, bool on) { set(result.visible, ids, on); }
    void press(const char* ids, bool on) { set(result.pressed, ids, on); }
    void showBars(const char* names, bool on) { set(result.toolBars, names, on); }

    template <typename State>
    static void set(QHash<QString, State>& states, const char* ids, State state) {
        // The ids are separated by spaces, so literals split over several lines need a space at
        // each join, or two ids would merge into one unknown id. insert() replaces an existing
        // entry, which is what lets later groups refine earlier ones.
        for (const QString& id : QString::fromUtf8(ids).split(u' ', Qt::SkipEmptyParts))
            states.insert(id, state);
    }

    // The masters belong to the portal, and a linked job is the only one of its run.
    void launchMode() {
        // The later groups don't touch the ids set here, so these results are final.
        const bool portal = s.linkMode == LinkMode::Portal;
        const bool hestrel = s.linkMode == LinkMode::HestrelKoji || s.linkMode == LinkMode::HestrelGyomu;
        const bool plan = s.linkMode == LinkMode::Sekou || portal;
        enable("IDM_CANDIDATE IDM_TAIKEI_READ IDM_FOLDER1 IDM_FOLDER2 IDM_FOLDER3 IDM_FOLDER4 IDM_FOLDER5 "
               "IDM_FOLDERSWITCH IDM_EXPORT IDM_IMPORT",
               !portal);
        enable("IDM_NEWDB IDM_DBOPEN", !portal && !hestrel);
        enable("IDM_DBCLOSE DATA_STANDARD", s.view != MainView::NoJob && !portal && !hestrel);
        show("IDM_IMPORT_SEKOU", plan);
        // Visible but grey when the launch mode offers the import and its source is missing.
        enable("IDM_IMPORT_SEKOU", plan && s.linkSourceExists);
        showBars("拡張", plan);
    }

    // Each sheet belongs to certain versions of the standards; shown when the versions can't be told.
    void checkSheets() {
        const auto sheet = [&](const char* id, std::initializer_list<int> indexC,
                               std::initializer_list<int> indexD) {
            const auto holds = [](std::initializer_list<int> codes, int code) {
                return std::find(codes.begin(), codes.end(), code) != codes.end();
            };
            // One matching code is enough. With IndexC 19 and an IndexD in none of the lists, the
            // first two sheets are shown and IDM_REGSHEET_JS is not. Without a job all three are
            // hidden, even when the standard is unknown.
            const bool on = s.view != MainView::NoJob && (!s.standard || holds(indexC, s.standard->IndexC) ||
                                                          holds(indexD, s.standard->IndexD));
            show(id, on);
            enable(id, on);
        };
        sheet("IDM_ADVSHEET_JS", {19, 21, 22}, {14, 16, 17});
        sheet("IDM_CHKSHEET_JS", {17, 19, 21, 22}, {14, 16, 17});
        sheet("IDM_REGSHEET_JS", {22}, {17});
    }

    void noJob() {
        show("IDM_LIST IDM_THUMBNAILMENU", false);
        showBars("写真一覧サイズ 写真一覧 写真一覧詳細 データ", false);
        enable("IDM_MAILTO IDM_JACKET IDM_THUMBNAILA IDM_THUMBNAILB PICFILE_ROTATE_L PICFILE_ROTATE_R "
               "IDM_KOJIINFO IDM_KOJIINFOB IDM_PICINFO IDM_PICINFOB IDM_MODE_LIST IDM_MODE_ALBUM "
               "IDM_MODE_SEARCH IDM_PICIMPORT IDM_BLANKPIC IDM_MOVE_FOLDER IDM_ADD_FOLDERSET IDM_ADD_FOLDERA "
               "IDM_ADD_FOLDERB IDM_ADD_TAIKEI PICFILE_EDIT FOLDER_MOVEUP FOLDER_MOVEDOWN FOLDER_RENAME "
               "FOLDER_EXPORT FOLDER_EXPAND FOLDER_EXPANDALL FOLDER_COLLAPSE IDM_MODE_PHOTOTOOLS "
               "PICINFO_INIT PICFILE_SEARCH "
               "TOOL_LABELPRINT IDM_SOKUTEN IDM_PANORAMA TOOL_DATACHK TOOL_DATACHKSET TOOL_CHKLIST "
               "TOOL_DATACHK_INDEX TOOL_DATACHK_PHOTO IDM_EMPTY_DUSTBIN IDM_RESTOREALL_DUSTBIN "
               "IDM_RESTORE_DUSTBIN IDM_PICIMPORTB IDM_PICSCANNING IDM_RENAMEFILE IDM_RENAMEFILES "
               "FOLDER_PICINFO_INIT ALBUMLIST_ADDTO ALBUMLIST_CREATENEW PICFILE_SEND_PMFOLDER "
               "PICFILE_SEND_DESKTOP PICFILE_SEND_MYDOCUMENT PICFILE_SEND_FOLDER PICFILE_SEND_MAIL",
               false);
        // run() returns right after this group, so whatever must be off without a job has to be
        // switched off here or in the two groups before it.
        enable(viewTools, false);
        enable(editTools, false);
        enable(orderTools, false);
        press("IDM_MODE_LIST IDM_MODE_SEARCH", false);
        // Stays available without a job, unlike the other commands of this group.
        enable("IDM_COMPACT", true);
    }

    void jobOpen() {
        show("IDM_LIST IDM_THUMBNAILMENU", true);
        showBars("写真一覧サイズ 写真一覧 データ", true);
        // The bar gives way to the photo tools: it is shown only while they are not.
        showBars("写真一覧詳細", !s.photoToolsShown);
        press("IDM_MODE_PHOTOTOOLS", s.photoToolsShown);
        enable("IDM_JACKET IDM_KOJIINFO IDM_KOJIINFOB IDM_PICINFO IDM_PICINFOB IDM_MODE_LIST IDM_MODE_SEARCH "
               "IDM_ADD_FOLDERSET FOLDER_EXPAND FOLDER_EXPANDALL FOLDER_COLLAPSE IDM_MODE_PHOTOTOOLS "
               "TOOL_LABELPRINT "
               "IDM_SOKUTEN IDM_PANORAMA TOOL_DATACHKSET IDM_COMPACT FOLDER_EXPORT IDM_RENAMEFILES "
               "IDM_ADD_TAIKEI TOOL_DATACHK TOOL_CHKLIST",
               true);
        enable(viewTools, true);
        // Only a starting value: treeNode() enables it once a node is selected, and searchView()
        // for the search results.
        enable("IDM_MODE_ALBUM", false);
        // Those begin with the selected photos, and do without any, too.
        set(result.subjects, "IDM_PICINFO IDM_MODE_ALBUM PICINFO_INIT IDM_PANORAMA", Subject::Photos);
        enable("TOOL_DATACHK_INDEX", s.linkMode != LinkMode::HestrelGyomu && !s.hasDesignFile);

        press("IDM_MODE_LIST", s.view == MainView::FolderList);
        press("IDM_MODE_SEARCH", s.view == MainView::SearchResult);
        const QStringList views = QString::fromLatin1(viewTools).split(u' ');
        // listDisplay counts from 1 in the order of viewTools: 8 presses IDM_VIEW_DETAIL and
        // releases the other eight. Reordering that string would press the wrong button. Since
        // split() keeps empty parts here, a double space in it would shift the positions as well.
        for (int i = 0; i < views.size(); ++i)
            result.pressed.insert(views[i], i + 1 == s.listDisplay);
    }

    bool isFolder() const { return s.node.kind == Node::Folder; }
    bool isDustbin() const { return s.node.kind == Node::Dustbin; }

    void folderOrder() {
        const bool movable = s.view == MainView::FolderList && isFolder();
        // The folder right after the dustbin can't move up, although it isn't the first, so no
        // folder gets above the dustbin this way.
        enable("FOLDER_MOVEUP", movable && !s.node.isFirst && !s.node.followsDustbin, Subject::Folder);
        enable("FOLDER_MOVEDOWN", movable && !s.node.isLast, Subject::Folder);
    }

    void treeNode() {
        // Gives the photo commands their values first; what follows replaces those that mean the
        // folder while the tree has the focus.
        photoSelection();
        const char* dustbinTools = "IDM_EMPTY_DUSTBIN IDM_RESTOREALL_DUSTBIN";
        const char* importTools = "IDM_PICIMPORT IDM_PICIMPORTB IDM_BLANKPIC IDM_PICSCANNING";
        // Without a node in the folder list there is nothing for these commands to act on. The
        // values from photoSelection() remain for the ids not named here.
        if (s.view != MainView::FolderList || s.node.kind == Node::None) {
            show("IDM_KOJIINFOB", false);
            show(dustbinTools, false);
            enable(dustbinTools, false);
            enable("IDM_ADD_FOLDERA IDM_ADD_FOLDERB FOLDER_RENAME IDM_THUMBNAILA IDM_THUMBNAILB", false);
            enable(importTools, false);
            enable(editTools, false);
            enable(orderTools, false);
            return;
        }
        show("IDM_KOJIINFOB", s.node.kind == Node::JobRoot);
        show(dustbinTools, isDustbin());
        // An empty dustbin still shows its commands, but grey.
        enable(dustbinTools, isDustbin() && s.photoCount > 0, Subject::Folder);

        const bool hasPhotos = s.selectedCount > 0 || s.photoCount > 0 || s.node.hasPhotos;
        // The subject stays Photos from jobOpen(), but this overload asks for no selection, so
        // photos in the folder are enough.
        enable("PICINFO_INIT", hasPhotos);
        enable("FOLDER_PICINFO_INIT", hasPhotos, Subject::Folder);
        enable("PICFILE_SEARCH IDM_MODE_ALBUM", true);
        // A folder of level 10 can still get a folder below it, one of level 11 can't.
        enable("IDM_ADD_FOLDERA", s.node.kind != Node::ImportFolder && !isDustbin() && s.node.level <= 10,
               Subject::Folder);
        // Off at level 1, unlike the command above, which has no lower limit.
        enable("IDM_ADD_FOLDERB", s.node.level > 1, Subject::Folder);

        // Replaces the values for selected photos: with the focus in the tree, copy and delete
        // mean the folder, and only one of kind Folder qualifies.
        enable("FOLDER_RENAME IDM_THUMBNAILA IDM_THUMBNAILB EDIT_COPY EDIT_COPYB EDIT_DELETE EDIT_DELETEB",
               isFolder(), Subject::Folder);
        enable(importTools, s.node.kind != Node::JobRoot && !isDustbin(), Subject::Folder);
        enable("EDIT_UNDO EDIT_UNDOB EDIT_CUT EDIT_CUTB", false);

        // Copied photos take precedence over a copied folder, except on the job root, which takes
        // no photos. With 3 copied photos paste is on in a folder; with a count of 0 it is off
        // there even if canPasteFolder is true. EDIT_PASTEFOLDER below follows canPasteFolder
        // alone.
        const bool photosFit = s.copiedPhotos && s.node.kind != Node::JobRoot;
        enable("EDIT_PASTE EDIT_PASTEB", photosFit ? *s.copiedPhotos > 0 : s.canPasteFolder, Subject::Folder);
        enable("EDIT_PASTEFOLDER", s.canPasteFolder, Subject::Folder);
        enable("EDIT_SELALL EDIT_SELALLB", true);
        // Ordering belongs to the photos; the second photoSelection() brings it back when they
        // have the focus.
        enable(orderTools, false);
    }

    void searchView() {
        enable("IDM_MODE_ALBUM", true);
        enable("IDM_MOVE_FOLDER IDM_ADD_FOLDERSET IDM_ADD_FOLDERA IDM_ADD_FOLDERB IDM_ADD_TAIKEI "
               "FOLDER_MOVEUP FOLDER_MOVEDOWN FOLDER_RENAME FOLDER_EXPAND FOLDER_EXPANDALL FOLDER_COLLAPSE "
               "FOLDER_EXPORT "
               "PICFILE_EDIT IDM_RENAMEFILE IDM_RENAMEFILES PICINFO_INIT FOLDER_PICINFO_INIT PICFILE_SEARCH "
               "IDM_THUMBNAILA IDM_THUMBNAILB IDM_PICIMPORT IDM_PICIMPORTB IDM_BLANKPIC IDM_PICSCANNING",
               false);
        // Undoes part of jobOpen(), which has shown the thumbnail menu and, below, the two bars
        // for every open job.
        show("IDM_EMPTY_DUSTBIN IDM_RESTOREALL_DUSTBIN IDM_RESTORE_DUSTBIN IDM_THUMBNAILMENU", false);
        showBars("写真一覧 データ", false);
    }

    void photoSelection() {
        enable("IDM_MAILTO IDM_MOVE_FOLDER ALBUMLIST_ADDTO ALBUMLIST_CREATENEW PICFILE_SEND "
               "PICFILE_SEND_PMFOLDER PICFILE_SEND_DESKTOP PICFILE_SEND_MYDOCUMENT PICFILE_SEND_FOLDER "
               "PICFILE_SEND_MAIL IDM_RESTORE_DUSTBIN",
               true, Subject::Photos);
        const bool isInFolder = s.view == MainView::FolderList, isDetails = s.listDisplay == Details;
        enable("PICFILE_ROTATE_L PICFILE_ROTATE_R", !isDetails, Subject::Photos);
        // Shown only for photos selected in the dustbin itself, in the folder list.
        show("IDM_RESTORE_DUSTBIN", s.selectedCount > 0 && isDustbin() && isInFolder);
        enable("IDM_RENAMEFILE PICFILE_EDIT", s.selectedCount == 1, Subject::Photos);

        // Clears the whole group first, so the edit commands not named below, such as redo, cut
        // and EDIT_PASTEFOLDER, stay off for photos.
        enable(editTools, false);
        enable("EDIT_SELALL EDIT_SELALLB", true);
        enable("EDIT_UNDO EDIT_UNDOB", s.undoCount > 0); // of texts: also in the search results
        enable("EDIT_COPY EDIT_COPYB EDIT_DELETE EDIT_DELETEB", isInFolder, Subject::Photos);
        // In the details list, paste puts copied cells into the selected photos and so needs a
        // selection. In the other lists it adds copied photos to the folder and needs none;
        // ExifDetails takes neither.
        if (isDetails) {
            enable("EDIT_PASTE EDIT_PASTEB", isInFolder && s.hasCopiedCells, Subject::Photos);
        } else {
            const bool takesPhotos = isInFolder && s.listDisplay != ExifDetails;
            enable("EDIT_PASTE EDIT_PASTEB", takesPhotos && s.copiedPhotos.value_or(0) > 0, Subject::Folder);
        }
        // A single photo has no order to change. Positions count from 1: of 5 photos, a selection
        // from 2 to 3 can go both ways, one that starts at 1 can't go forward, and one that ends
        // at 5 can't go back.
        const bool canOrder = isInFolder && isDetails && s.photoCount >= 2;
        enable("PICFILE_ORDER_SORT", canOrder, Subject::Photos);
        enable("PICFILE_ORDER_FORWARD", canOrder && s.firstSelected > 1, Subject::Photos);
        enable("PICFILE_ORDER_BACK", canOrder && s.lastSelected < s.photoCount, Subject::Photos);
    }

    static constexpr const char* viewTools =
        "IDM_VIEW_SIZE1 IDM_VIEW_SIZE2 IDM_VIEW_SIZE3 IDM_VIEW_SIZE4 IDM_VIEW_SIZE5 IDM_VIEW_SIZE6 "
        "IDM_VIEW_THUMBNAIL IDM_VIEW_DETAIL IDM_VIEW_EXIFINFO";
    static constexpr const char* editTools =
        "EDIT_UNDO EDIT_UNDOB EDIT_REDO EDIT_REDOB EDIT_CUT EDIT_CUTB EDIT_COPY EDIT_COPYB EDIT_PASTE "
        "EDIT_PASTEB EDIT_PASTEFOLDER EDIT_DELETE EDIT_DELETEB EDIT_SELALL EDIT_SELALLB";
    static constexpr const char* orderTools = "PICFILE_ORDER_SORT PICFILE_ORDER_FORWARD PICFILE_ORDER_BACK";

    // Borrowed, not copied: a Rules object must not outlive the state given to it, and of() keeps
    // to that by using it within one expression.
    const MainState& s;
    ToolStates result;
};

} // namespace

ToolStates ToolStates::of(const MainState& state) {
    return Rules(state).run();
}
