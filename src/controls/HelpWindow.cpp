#include "HelpWindow.h"

#include "basMoveForm.h"

#include <QApplication>
#include <QDesktopServices>
#include <QFileInfo>
#include <QTextBrowser>
#include <QToolBar>
#include <QVBoxLayout>
#include <QWindow>

#include <utility>

// A dialog's window lies before the one that it belongs to.
HelpWindow::HelpWindow(QWidget* owner)
    : QWidget(owner, Qt::Dialog | Qt::WindowMinMaxButtonsHint | Qt::WindowCloseButtonHint),
      m_pages(new QTextBrowser) {
    setObjectName("HelpWindow");
    m_pages->setOpenLinks(false);
    m_pages->document()->setDocumentMargin(16);

    auto* tools = new QToolBar;
    tools->addAction("目次", this, [this] { m_pages->setSource(QUrl::fromLocalFile(m_contents)); });
    QAction* back = tools->addAction("戻る", m_pages, &QTextBrowser::backward);
    QAction* forward = tools->addAction("進む", m_pages, &QTextBrowser::forward);
    back->setShortcut(QKeySequence::Back);
    forward->setShortcut(QKeySequence::Forward);
    back->setEnabled(false);
    forward->setEnabled(false);
    connect(m_pages, &QTextBrowser::backwardAvailable, back, &QAction::setEnabled);
    connect(m_pages, &QTextBrowser::forwardAvailable, forward, &QAction::setEnabled);
    connect(m_pages, &QTextBrowser::sourceChanged, this,
            [this] { setWindowTitle(m_pages->documentTitle()); });
    connect(m_pages, &QTextBrowser::anchorClicked, this, [this](const QUrl& link) {
        if (link.scheme() == u"http" || link.scheme() == u"https" || link.scheme() == u"mailto")
            QDesktopServices::openUrl(link);
        else
            m_pages->setSource(link);
    });

    auto* layout = new QVBoxLayout(this);
    layout->setContentsMargins(0, 0, 0, 0);
    layout->setSpacing(0);
    layout->addWidget(tools);
    layout->addWidget(m_pages);
    resize(760, 600);
    basMoveForm::CenterForm(this);
    connect(qApp, &QGuiApplication::focusWindowChanged, this, &HelpWindow::standOpen);
}

// A modal dialog leaves only its own windows open to the user. The help becomes one of them, so that he can
// read how to fill the dialog in.
void HelpWindow::standOpen() {
    QWindow* window = windowHandle();
    QWindow* dialog = QGuiApplication::modalWindow();
    if (!dialog && parentWidget()) dialog = parentWidget()->window()->windowHandle();
    if (!window) return;
    window->setProperty("isAside", true); // dialogs that close don't leave the keyboard to it (Application)
    if (dialog != window->transientParent()) window->setTransientParent(dialog);
}

void HelpWindow::open(const QString& page) {
    m_contents = QFileInfo(page).path() + QStringLiteral("/index.htm");
    if (std::exchange(m_asked, page) != page) m_pages->setSource(QUrl::fromLocalFile(page));
    show();
    standOpen();
    basMoveForm::BringForward(this);
}
