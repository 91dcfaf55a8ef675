// Which commands of the main window are enabled, shown and pressed: a function of what is open, shown and
// selected.
#pragma once

#include "JobSettings.h"

#include <QHash>
#include <QString>

#include <optional>

// The view of the right pane.
enum class MainView { NoJob = 1, FolderList = 2, SearchResult = 4 };

// How the program was started: by itself or by a linked product.
enum class LinkMode { None = 0, Sekou = 1, Portal = 2, HestrelKoji = 3, HestrelGyomu = 4 };

enum ListDisplay { Thumbnails = 7, Details = 8, ExifDetails = 9 }; // 1 to 6: so many photos at once

struct MainState {
    LinkMode linkMode = LinkMode::None;
    bool linkSourceExists = false;
    MainView view = MainView::NoJob;
    std::optional<StandardSettings> standard; // of the open job; nothing when it can't be read
    bool hasDesignFile = false;               // a "design.dt" lies beside the job

    enum class Node { None, JobRoot, ImportFolder, Dustbin, Folder };
    struct {
        Node kind = Node::None;
        int level = 1; // 1 for a top node
        bool isFirst = false;
        bool isLast = false;
        bool followsDustbin = false;
        bool hasPhotos = false; // itself or below
    } node;

    bool photoToolsShown = true; // the bar below the photo list; a tool bar stands in for it

    bool photosHaveFocus = false; // the last change was in the photo list, not in the tree
    int listDisplay = Thumbnails;
    int photoCount = 0;
    int selectedCount = 0;
    int firstSelected = 0; // places in the list, from 1
    int lastSelected = 0;

    int undoCount = 0;
    std::optional<int> copiedPhotos; // nothing when none are held
    bool hasCopiedCells = false;
    bool canPasteFolder = false;
};

// What a command works with, besides the job: the folder or the photos that the user has chosen.
enum class Subject { Job, Folder, Photos };

// By command id; commands that no rule names stay as they are.
struct ToolStates {
    QHash<QString, bool> enabled;
    QHash<QString, Subject> subjects; // where it isn't the job alone
    QHash<QString, bool> visible;
    QHash<QString, bool> pressed;
    QHash<QString, bool> toolBars; // by name

    static ToolStates of(const MainState& state);
};
