// The viewer's window: the folders of a medium or the search on the left, photos on the right.
#pragma once

#include "Deferred.h"
#include "OpenMedium.h"
#include "PhotoChecks.h"
#include "mdlLX5RegView.h"

#include <QMainWindow>

#include <map>

class CheckTree;
class CommandBars;
class ItemPane;
class PhotoViews;
class QComboBox;
class QLabel;
class QStackedWidget;
class SearchPane;
class TreeNode;
class frmPicInfo;

class frmMain : public QMainWindow {
    Q_OBJECT

public:
    frmMain();
    ~frmMain() override;

    // Opens the medium; without one the wizard asks for it, unless the user has turned that off.
    void start(const QString& path);
    bool openMedium(const QString& path = {});
    // False when the user keeps it open. Marks that aren't saved yet can be saved first.
    bool closeMedium();

    OpenMedium medium;
    CommandBars* atbMain;
    CheckTree* tvwFolder;
    SearchPane* fraSearch;
    PhotoViews* photos;
    frmPicInfo* picInfo = nullptr; // while a medium is open; hidden at first

protected:
    void closeEvent(QCloseEvent* event) override;

private:
    void layOut();
    void addHandlers();
    void listen();
    void updateTools();

    void showMode(bool isSearch);
    bool isSearching() const;
    mdlLX5RegView::View columnsInUse() const; // list and search results have their own
    void showFolder(TreeNode* node);
    void showFolderAgain();
    void showCounts();
    void setViewType(int type);
    void selectionChanged();
    void showPhotoInfo();
    void moveFolder(int step);
    void leaveTree();
    void search();

    void advanceCheck();
    void setChecks(const QList<int>& ids, PhotoChecks::State state);
    bool saveChecks();
    void loadChecks();
    void editColumns();
    void editOptions();
    void startChecker();
    void copy();

    std::map<QString, std::function<void()>> m_handlers;
    int m_viewType = 0;
    int m_shownFolder = -2;
    bool m_hasUnsavedChecks = false;
    bool m_isSearchPrepared = false; // for this medium

    QStackedWidget* m_content; // nothing, or the medium
    QStackedWidget* m_left;
    ItemPane* vfaPicInfo;
    QComboBox* cboViewType;
    QLabel* m_status;
    Deferred m_showItems;
};
