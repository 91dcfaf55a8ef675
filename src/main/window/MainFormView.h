// How the main window is laid out: folders or search on the left, photos with their tools on the right, or
// nothing while no job is open. Each pane on the left keeps its own width, also from one start to the next.
#pragma once

#include "ToolStates.h"

#include <QStackedWidget>

class QSplitter;

class MainFormView : public QStackedWidget {
    Q_OBJECT

public:
    MainFormView(QWidget* leftList, QWidget* right, QWidget* parent = nullptr);
    ~MainFormView() override;

    void setLeftSearch(QWidget* pane);

    MainView view() const { return m_view; }
    void setView(MainView view);

signals:
    void viewChanged(MainView view);

private:
    struct LeftPane {
        const char* setting; // of its width, in pixels
        int width;
        QWidget* pane = nullptr;
    };
    static int storedWidth(const char* setting);
    LeftPane& left() { return m_view == MainView::SearchResult ? m_search : m_list; }
    void applyWidth();

    MainView m_view = MainView::NoJob;
    LeftPane m_list;
    LeftPane m_search;
    QStackedWidget* m_left;
    QSplitter* uvsSplitter;
};
