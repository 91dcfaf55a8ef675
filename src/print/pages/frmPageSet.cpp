/*
 * Builds one tabbed dialog for three kinds of print job and writes its pages back on OK. The
 * constructor makes the pages of all kinds, links those that depend on one another through
 * callbacks, and adds as tabs only the ones that the kind needs. Each page goes into m_resets with
 * its own reset function, which reset() finds by the current tab. accept() saves the hidden pages
 * too, and then applies fonts to the job's photos if some were chosen for that.
 */
#include "frmPageSet.h"

#include "AlbumFontPage.h"
#include "CPrintManageInfo.h"
#include "Failure.h"
#include "HeaderFooterTab.h"
#include "Messages.h"
#include "PageTab.h"
#include "PointerHourglass.h"
#include "ProjectDatabase.h"
#include "ThumbnailTabs.h"
#include "basErrTrap.h"
#include "basMoveForm.h"

#include <QDialogButtonBox>
#include <QPushButton>
#include <QTabWidget>
#include <QVBoxLayout>

#include <algorithm>

using LXPRTSY8::JobKind;

static QString captionOf(JobKind kind) {
    if (kind == JobKind::Thumbnails) return "サムネイル印刷のページ設定";
    return kind == JobKind::Cover ? "表紙印刷のページ設定" : "アルバム印刷のページ設定";
}

// m_thumbnails is made last, as its callbacks reach into m_page and m_lines, which must exist
// before they are called. The font page gets true only for a job that is open and can be written
// to.
frmPageSet::frmPageSet(JobKind kind, PrintSetup& setup, ProjectDatabase& job, QWidget* owner)
    : QDialog(owner),
      m_job(job),
      atbMain(new QTabWidget),
      m_page(new PageTab(setup, kind == JobKind::Thumbnails
                                    ? "用紙のサイズと向きは、[用紙と枚数] で選んだものになります。"
                                    : QString())),
      m_lines(new HeaderFooterTab(kind == JobKind::Thumbnails)),
      m_fonts(new AlbumFontPage(job.IsDatabaseOpen() && !job.IsReadOnly())),
      m_thumbnails(new ThumbnailTabs(
          this, {[this] { return m_page->sheet(); }, [this] { return m_lines->positions(); },
                 [this](double header, double footer) { m_lines->setPositions(header, footer); }})) {
    setWindowTitle(captionOf(kind));
    // This link can't be given to the constructor of m_lines, because m_thumbnails doesn't exist
    // yet at that point.
    m_lines->margins = [this] { return m_thumbnails->margins(); };
    // The lambda copies kind, a parameter that is gone by the time the signal comes.
    connect(m_page, &PageTab::sheetChanged, m_thumbnails,
            [=, this] { m_thumbnails->followSheet(kind == JobKind::Thumbnails); });

    // The pages that aren't for this kind are there, too, but not to be seen.
    const auto add = [&](QWidget* page, const QString& caption, bool isShown,
                         const std::function<void()>& reset) {
        m_resets << std::pair(page, reset);
        if (isShown) {
            atbMain->addTab(page, caption);
            return;
        }
        // Without a tab the page has no owner, so the dialog becomes its parent and deletes it.
        // The explicit hide() keeps Qt from showing it along with the dialog.
        page->setParent(this);
        page->hide();
    };
    const bool isThumbnails = kind == JobKind::Thumbnails;
    add(m_page, "ページ", true, [this] { m_page->reset(); });
    add(m_lines, "ヘッダー/フッター", kind != JobKind::Cover, [this] { m_lines->reset(); });
    add(m_fonts, "印刷フォント", kind == JobKind::Album, [this] { m_fonts->reset(); });
    for (const ThumbnailTabs::Tab& tab : m_thumbnails->tabs())
        add(tab.page, tab.caption, isThumbnails, tab.reset);

    QWidget* sets = m_thumbnails->setBar();
    auto* buttons = new QDialogButtonBox;
    buttons->addButton("OK", QDialogButtonBox::AcceptRole)->setDefault(true);
    buttons->addButton("キャンセル", QDialogButtonBox::RejectRole);
    auto* cmdReset = buttons->addButton("リセット(&R)...", QDialogButtonBox::ResetRole);
    cmdReset->setObjectName("cmdReset");
    // Otherwise Enter would press this button while it has the focus, instead of OK.
    cmdReset->setAutoDefault(false);
    connect(buttons, &QDialogButtonBox::accepted, this, &frmPageSet::accept);
    connect(buttons, &QDialogButtonBox::rejected, this, &QDialog::reject);
    connect(cmdReset, &QPushButton::clicked, this, &frmPageSet::reset);

    auto* layout = new QVBoxLayout(this);
    layout->addWidget(sets);
    layout->addWidget(atbMain);
    layout->addWidget(buttons);
    sets->setVisible(isThumbnails);
    const auto showSets = [=, this] {
        const auto isCurrent = [this](const ThumbnailTabs::Tab& tab) {
            return tab.page == atbMain->currentWidget();
        };
        sets->setEnabled(std::ranges::any_of(m_thumbnails->tabs(), isCurrent));
    };
    connect(atbMain, &QTabWidget::currentChanged, this, showSets);
    // Adding the first tab made it current before the connection was there, so the first state has
    // to be set by hand.
    showSets();
    basMoveForm::CenterForm(this);
}

void frmPageSet::reset() {
    const auto answer = Messages::show(this, {"現在表示されている項目を初期値にリセットします。", "リセット",
                                              QMessageBox::Question, QMessageBox::Ok | QMessageBox::Cancel});
    if (answer != QMessageBox::Ok) return;
    for (const auto& [page, run] : m_resets)
        if (page == atbMain->currentWidget()) run();
}

void frmPageSet::accept() {
    const PointerHourglass busy;
    m_page->save();
    m_lines->save(attemptOr(CPrintManageInfo(), [this] { return CPrintManageInfo::read(m_job); }));
    m_fonts->save();
    m_thumbnails->save();
    // This follows the four saves, so the settings are written before any photo is changed.
    if (!m_fonts->itemsToApply().isEmpty())
        basErrTrap::reported([this] { m_fonts->fonts().applyToPhotos(m_job, m_fonts->itemsToApply()); });
    QDialog::accept();
}
