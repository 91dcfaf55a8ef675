/*
 * Switches the main window between a hint for when no job is open and a splitter with the folder
 * or search pane beside the photos. setView() picks the page and the left pane, and applyWidth()
 * gives that pane the width kept for it. Dragging the handle updates the same record, and the
 * destructor stores both widths for storedWidth() to read at the next start.
 */
#include "MainFormView.h"

#include "basRegCtrlEx.h"

#include <QGuiApplication>
#include <QLabel>
#include <QScreen>
#include <QSplitter>

MainFormView::MainFormView(QWidget* leftList, QWidget* right, QWidget* parent)
    : QStackedWidget(parent),
      m_list{"ListWidth", storedWidth("ListWidth"), leftList},
      m_search{"SearchWidth", storedWidth("SearchWidth")},
      m_left(new QStackedWidget),
      uvsSplitter(new QSplitter) {
    auto* workspace = new QLabel("工事を開くには、ツールバーの [工事一覧] を押してください。\n"
                                 "新しい工事は、[新規作成] から始めます。");
    workspace->setObjectName("lblNoJob");
    workspace->setAlignment(Qt::AlignCenter);
    workspace->setBackgroundRole(QPalette::Dark);
    workspace->setForegroundRole(QPalette::WindowText); // white is hard to read on it
    workspace->setAutoFillBackground(true);
    addWidget(workspace);

    m_left->addWidget(leftList);
    uvsSplitter->setObjectName("uvsSplitter");
    uvsSplitter->setHandleWidth(4);
    uvsSplitter->setChildrenCollapsible(false);
    uvsSplitter->addWidget(m_left);
    uvsSplitter->addWidget(right);
    uvsSplitter->setStretchFactor(0, 0);
    uvsSplitter->setStretchFactor(1, 1);
    // left() goes by m_view, so a drag changes only the width of the pane now in use.
    connect(uvsSplitter, &QSplitter::splitterMoved, this, [this](int x) { left().width = x; });
    addWidget(uvsSplitter);
}

MainFormView::~MainFormView() {
    for (const LeftPane& pane : {m_list, m_search})
        basRegCtrlEx::SaveAppSetting("Common", pane.setting, pane.width);
}

int MainFormView::storedWidth(const char* setting) {
    constexpr int usual = 300;
    constexpr int least = 10;
    const int width = basRegCtrlEx::GetAppSettingLong("Common", setting, usual);
    // At most a third of the screen: on 1920 pixels a stored 900 becomes 640, while a stored 5 is
    // below the least and gives 300.
    const int most = QGuiApplication::primaryScreen()->size().width() / 3;
    if (width < least || most <= least) return usual;
    return std::min(width, most);
}

void MainFormView::setLeftSearch(QWidget* pane) {
    m_search.pane = pane;
    m_left->addWidget(pane);
}

void MainFormView::setView(MainView view) {
    if (m_view == view) return;
    // Set before left() is used below, which chooses the pane by it.
    m_view = view;
    setCurrentIndex(view == MainView::NoJob ? 0 : 1);
    if (view != MainView::NoJob) {
        m_left->setCurrentWidget(left().pane);
        applyWidth();
    }
    emit viewChanged(view);
}

void MainFormView::applyWidth() {
    // A view 1200 wide with a left pane of 300 leaves 1200 - 300 - 4 = 896 for the photos; the
    // floor of 1 avoids a negative size in a narrow window.
    uvsSplitter->setSizes({left().width, std::max(1, width() - left().width - uvsSplitter->handleWidth())});
}
