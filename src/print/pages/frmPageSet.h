// The page setup of albums, thumbnail sheets and covers: each sees the pages that concern it, and OK keeps
// them all.
#pragma once

#include "LXPRTSY8.h"

#include <QDialog>

#include <functional>

class AlbumFontPage;
class HeaderFooterTab;
class PageTab;
class ProjectDatabase;
class QTabWidget;
class ThumbnailTabs;
struct PrintSetup;

class frmPageSet : public QDialog {
    Q_OBJECT

public:
    frmPageSet(LXPRTSY8::JobKind kind, PrintSetup& setup, ProjectDatabase& job, QWidget* owner);

    void accept() override;

private:
    void reset();

    ProjectDatabase& m_job;
    QTabWidget* atbMain;
    PageTab* m_page;
    HeaderFooterTab* m_lines;
    AlbumFontPage* m_fonts;
    ThumbnailTabs* m_thumbnails;
    QList<std::pair<QWidget*, std::function<void()>>> m_resets; // of the pages
};
