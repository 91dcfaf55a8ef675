#include "HelpWindow.h"

#include "basMoveForm.h"

#include <QDesktopServices>
#include <QFileInfo>
#include <QTextBrowser>
#include <QToolBar>
#include <QVBoxLayout>

HelpWindow::HelpWindow(QWidget* owner) : QWidget(owner, Qt::Window), m_pages(new QTextBrowser) {
    setAttribute(Qt::WA_DeleteOnClose);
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
}

void HelpWindow::open(const QString& page) {
    m_contents = QFileInfo(page).path() + QStringLiteral("/index.htm");
    m_pages->setSource(QUrl::fromLocalFile(page));
    show();
    raise();
    activateWindow();
}
