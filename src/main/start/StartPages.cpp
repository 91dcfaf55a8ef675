/*
 * Builds the page heading, the page of task links and the topics browser that the start menu
 * stacks up. Each task link carries its explanation as a property, and one event filter on the
 * page moves that text into the label below while the link has the mouse or the focus. The topics
 * page keeps no number of its own: each step lists the folder again and finds its place by the
 * file name that the browser shows.
 */
#include "StartPages.h"

#include "Icons.h"

#include <QDir>
#include <QEvent>
#include <QLabel>
#include <QPushButton>
#include <QTextBrowser>
#include <QVBoxLayout>

PageHeading::PageHeading(const QString& title, const QString& prompt) {
    auto* lblLink = new QLabel(title);
    QFont large = lblLink->font();
    large.setBold(true);
    large.setPointSizeF(large.pointSizeF() * 1.4);
    lblLink->setFont(large);
    auto* lblLinkMsg = new QLabel(prompt);
    lblLinkMsg->setWordWrap(true);

    auto* layout = new QVBoxLayout(this);
    layout->setContentsMargins(0, 0, 0, 8);
    layout->addWidget(lblLink);
    layout->addWidget(lblLinkMsg);
}

// --- tasks -----------------------------------------------------------------------------------------------

TaskPage::TaskPage(const QString& title) : m_links(new QWidget), lblLinkInfo(new QLabel) {
    lblLinkInfo->setObjectName("lblLinkInfo");
    lblLinkInfo->setWordWrap(true);
    lblLinkInfo->setAlignment(Qt::AlignTop | Qt::AlignLeft);
    // Six lines stay reserved even while the label is empty.
    lblLinkInfo->setMinimumHeight(6 * lblLinkInfo->fontMetrics().lineSpacing());
    auto* links = new QVBoxLayout(m_links);
    links->setContentsMargins(24, 0, 0, 12);
    links->setSpacing(6);

    auto* layout = new QVBoxLayout(this);
    layout->addWidget(new PageHeading(title, "・ 作業を選択してください。"));
    layout->addWidget(m_links);
    layout->addWidget(lblLinkInfo);
    layout->addStretch();
}

void TaskPage::addTask(const QString& text, const QString& description, bool enabled,
                       std::function<void()> run) {
    auto* link = new QPushButton(Icons::get("right"), text);
    link->setFlat(true);
    // Otherwise the dialog would make a link its default button as soon as it got the focus.
    link->setAutoDefault(false);
    link->setEnabled(enabled);
    link->setCursor(Qt::PointingHandCursor);
    link->setStyleSheet("QPushButton { color: #0000cc; text-align: left; border: none; padding: 4px; }"
                        "QPushButton:hover, QPushButton:focus { color: #cc3366; text-decoration: underline; }"
                        "QPushButton:disabled { color: gray; }");
    // The filter reads the text back from here, so the page needs no table of links and
    // descriptions.
    link->setProperty("description", description);
    link->installEventFilter(this);
    connect(link, &QPushButton::clicked, this, std::move(run));
    m_links->layout()->addWidget(link);
}

// When the mouse or the focus goes from one link to another, the old link's event comes before the
// new one's, so the text is cleared first and then set. The event goes on to the link, which still
// draws its hover and takes its clicks.
bool TaskPage::eventFilter(QObject* link, QEvent* event) {
    if (event->type() == QEvent::Enter || event->type() == QEvent::FocusIn)
        lblLinkInfo->setText(link->property("description").toString());
    if (event->type() == QEvent::Leave || event->type() == QEvent::FocusOut) lblLinkInfo->clear();
    return QWidget::eventFilter(link, event);
}

// --- pages to read ---------------------------------------------------------------------------------------

QTextBrowser* createBrowser() {
    auto* browser = new QTextBrowser;
    browser->setOpenExternalLinks(true);
    browser->setAcceptDrops(false);
    browser->document()->setDocumentMargin(12);
    return browser;
}

TopicsPage::TopicsPage(const QString& folder) : m_folder(folder), webTopics(createBrowser()) {
    webTopics->setObjectName("webTopics");
    // Both buttons are wired alike; the step is passed as a pointer to one of the methods that
    // call turn().
    const auto button = [this](const char* name, const QString& text, void (TopicsPage::*step)()) {
        auto* result = new QPushButton(text);
        result->setObjectName(name);
        result->setAutoDefault(false);
        connect(result, &QPushButton::clicked, this, step);
        return result;
    };
    auto* top = new QHBoxLayout;
    top->addWidget(new PageHeading("トピックス", "・ 新機能、便利な使い方などの紹介です。"), 1);
    top->addWidget(button("rbnTopics1", "前へ", &TopicsPage::showPrevious));
    top->addWidget(button("rbnTopics0", "次へ", &TopicsPage::showNext));

    auto* layout = new QVBoxLayout(this);
    layout->addLayout(top);
    layout->addWidget(webTopics, 1);
    showFirst();
}

QString TopicsPage::page() const {
    return webTopics->source().fileName();
}

// 0 goes to the first page, other values step from the page that shows. Adding the size before the
// remainder keeps a step back from the first page positive: with 3 files, (0 - 1 + 3) % 3 = 2, the
// last one. If the page that shows is not in the list, indexOf gives -1, and a step forward leads
// to file 0. Without any files the browser stays as it is.
void TopicsPage::turn(int pages) {
    // Sorted by name, which for four digits of equal width is also the order of the numbers.
    const QStringList all = QDir(m_folder).entryList({"id????.htm"}, QDir::Files, QDir::Name);
    if (all.isEmpty()) return;
    const qsizetype next = pages == 0 ? 0 : (all.indexOf(page()) + pages + all.size()) % all.size();
    webTopics->setSource(QUrl::fromLocalFile(m_folder + u'/' + all[next]));
}
