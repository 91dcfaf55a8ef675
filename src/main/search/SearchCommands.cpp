// Finding photos: the search pane in place of the folders, and the quick search that goes from hit to hit.
#include "CommandHandlers.h"
#include "FolderPane.h"
#include "FolderTree.h"
#include "JobFolders.h"
#include "MainFormView.h"
#include "Messages.h"
#include "PhotoPane.h"
#include "PointerHourglass.h"
#include "ProjectDatabase.h"
#include "SearchPane.h"
#include "basErrTrap.h"
#include "basMoveForm.h"
#include "frmSearch.h"

namespace {

// Each field has a caption, the column it seeks in, and its choices: either a statement that lists
// the values in use or, for flags, two fixed conditions. The date field has no column and no list.
SearchPaneSetup searchSetup() {
    // DISTINCT because the same name can stand in several folders of one level, and the list is to
    // show it once.
    const auto folders = [](int level) {
        return QString("SELECT DISTINCT Namae FROM tPicInfoFolder WHERE Level = %1 ORDER BY Namae")
            .arg(level);
    };
    // The column goes into the statement as it is, so it must be a name written in this code, not
    // something the user typed.
    const auto texts = [](const QString& column) {
        return QString("SELECT DISTINCT %1 FROM tPicInfo ORDER BY %1").arg(column);
    };
    // The first choice holds the condition for flagged photos, the second the one for all others.
    const auto flag = [](const QString& caption, const QString& column) {
        return QList<SearchField::Choice>{
            {"［1］－" + caption, PhotoSearch::isFlagged(column, true)},
            {"［0］－" + caption + "以外", PhotoSearch::isFlagged(column, false)}};
    };
    return {{
        {"写真大分類(&B)", "Folder1", folders(1)},
        {"写真区分(&K)", "Folder2", folders(2)},
        {"工種(&L)", "Folder3", folders(3)},
        {"種別(&M)", "Folder4", folders(4)},
        {"細別(&S)", "Folder5", folders(5)},
        {"写真タイトル(&T)", "PicFileTitle", texts("PicFileTitle")},
        {"代表写真(&F)", "KeyFlags", {}, flag("代表写真", "KeyFlags")},
        {"提出頻度写真(&P)", "PresentFlags", {}, flag("提出頻度写真", "PresentFlags")},
        {"撮影箇所(&A)", "Place", texts("Place")},
        {.caption = "撮影年月日(&D)", .isDate = true},
    }};
}

// The search view begins with the names of the folder that the user comes from.
void begin(const CommandContext& context, SearchPane& pane) {
    const Database& job = context.session.database().RequireConnection();
    QStringList names;
    // Levels count from 1 up to and including classLevels, so the name of level 1 lands at
    // position 0 of the list.
    for (int level = 1; level <= JobFolders::classLevels; ++level)
        names << JobFolders::GetFolderName(job, context.folders->currentFolder(), level);
    pane.prepare(job, names);
}

// The command only switches the view. The preparation hangs on viewChanged, so it happens
// whichever way the view was changed.
void addSearchPane(CommandContext& context) {
    auto* pane = new SearchPane(searchSetup());
    MainFormView* panes = context.panes;
    panes->setLeftSearch(pane);
    context.handle("IDM_MODE_SEARCH", [&context, panes] {
        panes->setView(MainView::SearchResult);
        context.UpdateToolStates();
    });

    QObject::connect(panes, &MainFormView::viewChanged, pane, [&context, pane](MainView view) {
        if (view == MainView::SearchResult) {
            // Emptied before the pane is prepared: if that fails, the folder's photos don't stay
            // beside a search that hasn't been made.
            context.photos->showPhotos({});
            basErrTrap::reported([&] { begin(context, *pane); });
        } else if (!context.photos->showsFolder()) {
            // Only when the photo pane has no folder in it, as after a search. A change between
            // other views leaves the pane as it is.
            context.photos->showFolder(context.folders->currentFolder());
        }
    });
    // The results belong to the job that was closed, so the search view gives way to the folder
    // list.
    QObject::connect(&context.session, &JobSession::closed, pane, [panes] {
        if (panes->view() == MainView::SearchResult) panes->setView(MainView::FolderList);
    });
    QObject::connect(&context.session, &JobSession::photoNumbersChanged, pane, &SearchPane::followNumbers);
    QObject::connect(pane, &SearchPane::searchWanted, &context, [&context, pane] {
        if (context.session.isBusy()) return;
        basErrTrap::reported([&] { pane->search(context.session.database().RequireConnection()); });
    });
    QObject::connect(pane, &SearchPane::pageChosen, context.photos, &PhotoPane::showPhotos);
}

// Goes through what the quick search found, photo by photo, and begins anew after the last one.
class Hits : public QObject {
public:
    // The context is the parent, so Qt deletes this object along with it.
    explicit Hits(CommandContext& context) : QObject(&context), m_context(context) {
        connect(&context.session, &JobSession::closed, this, [this] { m_isOver = true; });
        // Maps old numbers to new ones. A photo that isn't in the map keeps its number: with {5:
        // 6}, the hits 5 and 7 become 6 and 7.
        connect(&context.session, &JobSession::photoNumbersChanged, this, [this](const auto& numbers) {
            for (int& photo : m_photos)
                photo = numbers.value(photo, photo);
        });
    }

    // Shows one hit for each call. It searches again when the last round is over, when the search
    // differs from the one before, or when the user begins anew in another folder.
    void next(const QuickSearch& search, bool isNew, QWidget* owner) {
        if (m_context.session.isBusy() || !m_context.session.isOpen()) return;
        const int folder = m_context.folders->currentFolder();
        // The folder counts only with isNew, since showing a hit can itself change the current
        // folder. For AllFolders it makes no difference.
        const bool isElsewhere = isNew && folder != m_folder && search.target != QuickSearch::AllFolders;
        if (m_isOver || search != m_search || isElsewhere) {
            // Without isNew the old starting folder stays. A search begun in folder 3 whose last
            // hit lies in folder 8 starts its next round from 3 again.
            if (isNew) m_folder = folder;
            const PointerHourglass hourglass;
            m_photos = search.find(m_context.session.database().RequireConnection(), m_folder);
            // Set only after find() has returned. If it throws for a changed text, that text still
            // differs from m_search and is sought again at the next call.
            m_search = search;
            m_next = 0;
            m_isOver = false;
        }
        while (m_next < m_photos.size())
            if (ShowPhotos(m_context, {m_photos[m_next++]}, owner)) return; // else it was deleted meanwhile
        // Reached when no hit is left, or when there was none at all. Either way the next call
        // searches the database afresh.
        m_isOver = true;
        m_photos.isEmpty() ? Messages::inform(owner, "検索する文字列が見つかりませんでした。", "検索")
                           : Messages::inform(owner, "検索が終了しました。", "クイック検索");
    }

private:
    CommandContext& m_context;
    QuickSearch m_search;
    int m_folder = 0; // where the user was when the search began
    QList<int> m_photos;
    qsizetype m_next = 0;
    // True at first, so that the first call searches.
    bool m_isOver = true;
};

void addQuickSearch(CommandContext& context) {
    auto* window = new frmSearch(context.window);
    auto* hits = new Hits(context);
    // It stands in no menu, and its key must work while its tool bar is hidden.
    context.window->addAction(context.atbMain->action("PICFILE_SEARCH"));
    context.handle("PICFILE_SEARCH", [window] {
        window->enterText();
        basMoveForm::BringForward(window);
    });
    // The window's contents are read at the moment of the click. The window is also the owner of
    // the messages, so they appear over it.
    QObject::connect(window, &frmSearch::searchNext, hits, [=](bool isNew) {
        basErrTrap::reported([&] { hits->next(window->search(), isNew, window); });
    });
    // Only a click: the way to a hit selects a folder, too.
    QObject::connect(context.folders->tvwFolder, &TreeView::nodeClick, window, &frmSearch::beginAnew);
    QObject::connect(context.panes, &MainFormView::viewChanged, window, &QWidget::hide);
}

} // namespace

void addSearchCommands(CommandContext& context) {
    addSearchPane(context);
    addQuickSearch(context);
}
