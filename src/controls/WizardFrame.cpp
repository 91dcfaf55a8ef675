/*
 * Leads the user through a stack of pages with Back, Next and Cancel, and can run a piece of work
 * on a page of its own. enter() is the common way onto a page: it sets the buttons, calls the
 * page's entered function and, for a run page, queues runWork(). That keeps the outcome and enters
 * the page after it. While m_running is set, pages can't be turned by the buttons, and Cancel or
 * closing only sets m_cancelled, which the work learns from the result of step(). m_pages and
 * m_stack have the same order, so one index serves both.
 */
#include "WizardFrame.h"

#include "Icons.h"
#include "Messages.h"
#include "PointerHourglass.h"
#include "basErrTrap.h"
#include "basMoveForm.h"

#include <QCloseEvent>
#include <QHBoxLayout>
#include <QLabel>
#include <QPlainTextEdit>
#include <QProgressBar>
#include <QPushButton>
#include <QRegularExpression>
#include <QScopedValueRollback>
#include <QStackedWidget>
#include <QTimer>
#include <QVBoxLayout>

constexpr int Margin = 16;
constexpr int SidePicture = 96;
constexpr int HeadPicture = 40;

// The scale applies to the label's own font size: 10 points become 14 with 1.4.
static QLabel* titleLabel(const QString& text, double scale) {
    auto* label = new QLabel(text);
    QFont font = label->font();
    font.setBold(true);
    font.setPointSizeF(font.pointSizeF() * scale);
    label->setFont(font);
    label->setWordWrap(true);
    return label;
}

static QFrame* rule() {
    auto* line = new QFrame;
    line->setFrameStyle(QFrame::HLine | QFrame::Sunken);
    return line;
}

// A light panel behind titles and pictures, whatever the theme.
static QWidget* panel(const char* colors) {
    auto* widget = new QWidget;
    widget->setObjectName(QStringLiteral("panel"));
    widget->setAttribute(Qt::WA_StyledBackground);
    // The background is tied to the object's name, so widgets inside don't get it too. Labels are
    // black because the light text of a dark theme would vanish on it.
    widget->setStyleSheet(QStringLiteral("#panel { background: %1; } QLabel { color: black; }").arg(colors));
    return widget;
}

WizardFrame::WizardFrame(const QString& caption, QWidget* owner)
    : QDialog(owner),
      m_stack(new QStackedWidget),
      cmdBack(new QPushButton("< 戻る(&B)")),
      cmdNext(new QPushButton("次へ(&N) >")),
      cmdCancel(new QPushButton("キャンセル")) {
    setWindowTitle(caption);
    // Both questions begin with the same text; setQuestions() replaces them.
    setQuestions(caption + "は完了していません。\n作業を中止しますか？",
                 caption + "は完了していません。\n作業を中止しますか？");
    cmdBack->setObjectName(QStringLiteral("cmdBack"));
    cmdNext->setObjectName(QStringLiteral("cmdNext"));
    cmdCancel->setObjectName(QStringLiteral("cmdCancel"));
    // In a dialog a button with autoDefault takes over Enter when it has the focus. Without it,
    // Next stays the one that Enter presses until enter() makes Cancel the default on a finish
    // page.
    cmdBack->setAutoDefault(false);
    cmdCancel->setAutoDefault(false);
    cmdNext->setDefault(true);
    connect(cmdBack, &QPushButton::clicked, this, &WizardFrame::goBack);
    connect(cmdNext, &QPushButton::clicked, this, &WizardFrame::goNext);
    connect(cmdCancel, &QPushButton::clicked, this, &WizardFrame::reject);

    auto* buttons = new QHBoxLayout;
    buttons->setContentsMargins(Margin, 8, Margin, 12);
    buttons->setSpacing(6);
    buttons->addStretch();
    buttons->addWidget(cmdBack);
    buttons->addWidget(cmdNext);
    buttons->addSpacing(12);
    buttons->addWidget(cmdCancel);

    auto* layout = new QVBoxLayout(this);
    // No margins here, so that the coloured panels reach the edge of the window; the pages and the
    // button row bring their own.
    layout->setContentsMargins({});
    layout->setSpacing(0);
    layout->addWidget(m_stack, 1);
    layout->addWidget(rule());
    layout->addLayout(buttons);
    setMinimumSize(640, 420);
}

void WizardFrame::addPage(const Page& page) {
    append({page});
}

QWidget* WizardFrame::paragraph(const QString& text) {
    auto* label = new QLabel(text);
    label->setWordWrap(true);
    label->setAlignment(Qt::AlignTop);
    return label;
}

// Content and entered function of the given page are replaced. The summary is asked for at each
// entry, so it is right again after the user went back and chose otherwise.
void WizardFrame::addConfirmPage(const Page& page, const std::function<QString()>& summary) {
    auto* txtConfirm = new QPlainTextEdit;
    txtConfirm->setObjectName(QStringLiteral("txtConfirm"));
    txtConfirm->setReadOnly(true);
    txtConfirm->setTabChangesFocus(true);
    Page whole = page;
    whole.content = new QWidget;
    auto* layout = new QVBoxLayout(whole.content);
    layout->setContentsMargins({});
    layout->addWidget(txtConfirm, 1);
    layout->addWidget(paragraph(toGoOn));
    // Captured by value: the function has to outlive this call.
    whole.entered = [=] { txtConfirm->setPlainText(summary()); };
    addPage(whole);
}

// The page's content is replaced by progress lines and bar. Their pointers are members that step()
// writes to, so a run page must have been added before step() is called, and another one would
// take them over.
void WizardFrame::addRunPage(const Page& page, const QString& hint, std::function<Outcome()> work) {
    Entry entry{page, Run, std::move(work)};
    entry.page.content = progressContent(hint);
    append(entry);
}

// The look is always the outer one, and the page's own content goes below the outcome. The
// finished function waits until the user presses the last button, in reject().
void WizardFrame::addFinishPage(const Page& page, std::function<void()> finished) {
    Entry entry{page, Finish, {}, std::move(finished)};
    entry.page.look = Outer;
    entry.page.content = outcomeContent(page.content);
    append(entry);
}

void WizardFrame::append(const Entry& entry) {
    m_pages << entry;
    QWidget* page = entry.page.look == Outer ? outerPage(entry.page) : innerPage(entry.page);
    // The content already lies in the page here, so its choices are found. With Back on Alt+B, a
    // choice "参照(&B)" becomes "参照" and loses its shortcut; otherwise the key would be ambiguous
    // and press neither. Choices added later aren't looked at.
    for (const QPushButton* way : {cmdBack, cmdNext}) // some choices have the same letters
        for (auto* choice : page->findChildren<QAbstractButton*>())
            if (choice->shortcut() == way->shortcut())
                choice->setText(choice->text().remove(QRegularExpression("\\(&.\\)")));
    m_stack->addWidget(page);
}

QWidget* WizardFrame::outerPage(const Page& page) {
    auto* picture = new QLabel;
    picture->setAlignment(Qt::AlignHCenter | Qt::AlignTop);
    // setPicture() reads the size from here, which lets one list hold the large and the small
    // pictures.
    picture->setProperty("pictureSize", SidePicture);
    m_pictures << picture;
    auto* side = panel("qlineargradient(x1:0, y1:0, x2:0, y2:1, stop:0 #dbe9f6, stop:1 #7fa8d1)");
    // 96 + 4 * 16 = 160 pixels, which leaves 32 on either side of the centred picture.
    side->setFixedWidth(SidePicture + 4 * Margin);
    auto* sideLayout = new QVBoxLayout(side);
    sideLayout->setContentsMargins(0, 2 * Margin, 0, 0);
    sideLayout->addWidget(picture);

    auto* body = new QVBoxLayout;
    body->setContentsMargins(Margin, Margin, Margin, Margin);
    body->setSpacing(12);
    body->addWidget(titleLabel(page.title, 1.4));
    if (!page.subtitle.isEmpty()) body->addWidget(new QLabel(page.subtitle));
    // Content gets all the height that is left; without it the stretch keeps the title at the top.
    if (page.content)
        body->addWidget(page.content, 1);
    else
        body->addStretch();

    auto* widget = new QWidget;
    auto* layout = new QHBoxLayout(widget);
    layout->setContentsMargins({});
    layout->setSpacing(0);
    layout->addWidget(side);
    layout->addLayout(body, 1);
    return widget;
}

QWidget* WizardFrame::innerPage(const Page& page) {
    auto* subtitle = new QLabel(page.subtitle);
    subtitle->setWordWrap(true);
    subtitle->setIndent(Margin);
    auto* texts = new QVBoxLayout;
    texts->addWidget(titleLabel(page.title, 1.1));
    texts->addWidget(subtitle);
    auto* picture = new QLabel;
    picture->setProperty("pictureSize", HeadPicture);
    m_pictures << picture;
    auto* head = panel("white");
    auto* headLayout = new QHBoxLayout(head);
    headLayout->setContentsMargins(Margin, 8, Margin, 8);
    headLayout->addLayout(texts, 1);
    headLayout->addWidget(picture);

    auto* widget = new QWidget;
    auto* layout = new QVBoxLayout(widget);
    layout->setContentsMargins({});
    layout->setSpacing(0);
    layout->addWidget(head);
    layout->addWidget(rule());
    auto* body = new QVBoxLayout;
    layout->addLayout(body, 1); // first: only what lies in a window tells how it expands
    body->setContentsMargins(2 * Margin, Margin, 2 * Margin, Margin);
    if (page.content) body->addWidget(page.content);
    // Content that can't use more height, such as a few choices, is held at the top by a stretch;
    // a list or text box gets the room itself. The temporary item is asked because it also takes
    // the layout inside the content into account, and it doesn't own the widget.
    if (!page.content || !(QWidgetItem(page.content).expandingDirections() & Qt::Vertical))
        body->addStretch();
    return widget;
}

QWidget* WizardFrame::progressContent(const QString& hint) {
    auto* text = new QLabel(hint);
    text->setWordWrap(true);
    // Long file names must not widen the window.
    const auto statusLine = [] {
        auto* label = new QLabel;
        // A file name with "<" or "&" in it must not be read as markup.
        label->setTextFormat(Qt::PlainText);
        label->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Fixed);
        return label;
    };
    lblStatus1 = statusLine();
    lblStatus2 = statusLine();
    pbrStatus = new QProgressBar;
    // A thousand steps, so that the bar moves smoothly although the text shows whole percents.
    pbrStatus->setRange(0, 1000);
    pbrStatus->setFormat(QStringLiteral("%p%"));

    auto* widget = new QWidget;
    auto* layout = new QVBoxLayout(widget);
    layout->setContentsMargins({});
    layout->addWidget(text);
    layout->addStretch();
    layout->addWidget(lblStatus1);
    layout->addWidget(lblStatus2);
    layout->addWidget(pbrStatus);
    layout->addStretch(2);
    return widget;
}

// Sets the members that setOutcome() fills in. Without content below, the outcome has the page to
// itself.
QWidget* WizardFrame::outcomeContent(QWidget* below) {
    imgOutcome = new QLabel;
    imgOutcome->setAlignment(Qt::AlignTop);
    txtOutcome = new QPlainTextEdit;
    txtOutcome->setReadOnly(true);
    txtOutcome->setTabChangesFocus(true);

    auto* top = new QHBoxLayout;
    top->addWidget(imgOutcome);
    top->addWidget(txtOutcome, 1);
    auto* widget = new QWidget;
    auto* layout = new QVBoxLayout(widget);
    layout->setContentsMargins({});
    layout->addLayout(top, 1);
    if (below) layout->addWidget(below);
    return widget;
}

// Fills only the labels that exist by now, so it has to be called after the pages were added.
void WizardFrame::setPicture(const QIcon& picture) {
    setWindowIcon(picture);
    for (QLabel* label : std::as_const(m_pictures)) {
        label->setPixmap(picture.pixmap(label->property("pictureSize").toInt()));
    }
}

void WizardFrame::setQuestions(const QString& beforeClosing, const QString& beforeCancelling,
                               QMessageBox::StandardButton preselected) {
    m_closeQuestion = beforeClosing;
    m_cancelQuestion = beforeCancelling;
    m_preselected = preselected;
}

QString WizardFrame::currentPage() const {
    return m_pages.isEmpty() ? QString() : m_pages.at(m_stack->currentIndex()).page.key;
}

// Goes straight to the first page with this key, without asking the leaving function of the
// present one. An unknown key changes nothing.
void WizardFrame::goTo(const QString& key) {
    for (int i = 0; i < m_pages.size(); ++i) {
        if (m_pages.at(i).page.key == key) return enter(i);
    }
}

void WizardFrame::goNext() {
    const int current = m_stack->currentIndex();
    // Without pages the index is -1, and 0 >= 0 returns here as on the last page. The button's
    // state is checked too, since a call needn't come from a click.
    if (m_turning || m_running || !cmdNext->isEnabled() || current + 1 >= m_pages.size()) return;
    // The leaving function may show a message, during which another click could arrive; it is
    // turned away until this one is done. The rollback also resets the flag when something throws.
    const QScopedValueRollback turning(m_turning, true);
    const PointerHourglass hourglass;
    const auto& leaving = m_pages.at(current).page.leaving;
    if (!leaving || leaving()) enter(current + 1);
}

// Going back asks no leaving function, so unfinished entries don't hold the user on the page.
void WizardFrame::goBack() {
    const int current = m_stack->currentIndex();
    if (m_turning || m_running || current <= m_first) return;
    const QScopedValueRollback turning(m_turning, true);
    enter(current - 1);
    // Back may have just been hidden; the focus goes to Next, so that Enter leads on.
    if (cmdNext->isEnabled()) cmdNext->setFocus();
}

// Back won't go before this page. The button is hidden at once if the wizard stands there already;
// later enter() sees to it. An unknown key leaves the limit as it was.
void WizardFrame::setFirstPage(const QString& key) {
    for (int i = 0; i < m_pages.size(); ++i) {
        if (m_pages.at(i).page.key == key) m_first = i;
    }
    if (m_stack->currentIndex() <= m_first) setBackVisible(false);
}

void WizardFrame::setBackVisible(bool visible) {
    cmdBack->setVisible(visible);
}

// Qt would hand the keyboard on to Cancel, and the next Enter would ask whether to give up.
void WizardFrame::setNextEnabled(bool enabled) {
    // Before the button is disabled, as Qt moves the focus in that very moment.
    if (!enabled && focusWidget() == cmdNext) focusPage();
    cmdNext->setEnabled(enabled);
}

// From the page itself, the next in tab order is its first control. If the focus lands outside, on
// one of the buttons, the page takes it back.
void WizardFrame::focusPage() {
    QWidget* page = m_stack->currentWidget();
    page->setFocus();
    focusNextChild();
    if (!page->isAncestorOf(focusWidget())) page->setFocus(); // nothing on it takes keys
}

// For controls that don't know their wizard: it is found through the window, and in any other
// window nothing happens.
void WizardFrame::offerNext(const QWidget* onPage) {
    const auto* wizard = qobject_cast<WizardFrame*>(onPage->window());
    if (wizard && wizard->cmdNext->isEnabled()) wizard->cmdNext->setFocus();
}

void WizardFrame::enter(int index) {
    // A copy, so that it stays valid if the entered function adds pages.
    const Entry entry = m_pages.at(index);
    m_stack->setCurrentIndex(index);
    if (entry.kind == Run) focusPage(); // not Cancel, the only button that stays
    cmdBack->setVisible(entry.kind == Ordinary && index > m_first);
    cmdNext->setVisible(entry.kind == Ordinary);
    // Set before the entered function is called, which can then disable Next until something is
    // chosen. The other way round, its wish would be overwritten.
    cmdNext->setEnabled(true);
    cmdCancel->setText(entry.kind == Finish ? "完了(&F)" : "キャンセル");
    if (entry.kind == Finish) {
        // On the last page Cancel is the button that finishes, and reject() treats it so.
        cmdCancel->setDefault(true);
        cmdCancel->setFocus();
    }
    if (entry.page.entered) entry.page.entered();
    // The page is painted before its work begins.
    if (entry.kind == Run && isVisible()) QTimer::singleShot(0, this, &WizardFrame::runWork);
}

void WizardFrame::runWork() {
    const int index = m_stack->currentIndex();
    // Between the timer and this call the page may have changed, or the work been started by
    // another timer.
    if (m_running || m_pages.at(index).kind != Run) return;
    m_running = true;
    m_cancelled = m_closeAfterRun = false;
    // Whatever is thrown becomes a failed outcome with its description, so the flags are reset and
    // the user still gets to the next page.
    try {
        setOutcome(m_pages.at(index).work());
    } catch (...) {
        setOutcome({false, basErrTrap::CurrentFailure().description()});
    }
    m_running = false;
    // The user wanted to close during the work: the window goes now, as rejected, and the page
    // with the outcome is skipped.
    if (m_closeAfterRun) return close(false);
    if (index + 1 < m_pages.size()) enter(index + 1);
}

// To be called by the work again and again, which should stop when it gets false. Empty texts
// leave their line as it is. A share of 0.25 sets the bar to 250 of 1000, and 1.2 is cut to the
// full 1000.
bool WizardFrame::step(double share, const QString& what, const QString& detail) {
    if (!what.isEmpty()) lblStatus1->setText(what);
    if (!detail.isEmpty()) lblStatus2->setText(detail);
    pbrStatus->setValue(int(std::clamp(share, 0.0, 1.0) * pbrStatus->maximum()));
    // Comes before the flag is read, so a cancel that happens in this call counts at once.
    m_turn();
    return !m_cancelled;
}

// True when the work is to stop. Once that is settled no second question comes, and cancelled is
// emitted a single time.
bool WizardFrame::askCancel() {
    if (!m_running) return false;
    if (m_cancelled) return true;
    if (!Messages::ask(this, m_cancelQuestion, windowTitle(), QMessageBox::No)) return false;
    m_cancelled = true;
    emit cancelled();
    return true;
}

void WizardFrame::setOutcome(const Outcome& outcome) {
    m_outcome = outcome;
    // Without a finish page there is nowhere to show it, but m_outcome keeps it.
    if (!txtOutcome) return;
    // Work that succeeded with some faults still gets the warning sign.
    const bool isGood = outcome.succeeded && !outcome.hasFaults;
    const QIcon icon = Icons::get(isGood ? QStringLiteral("ok") : QStringLiteral("warning"));
    imgOutcome->setPixmap(icon.pixmap(32));
    txtOutcome->setPlainText(outcome.text);
}

// Cancel and Esc both end here. During the work it only asks whether to stop; on the finish page
// it accepts the dialog; elsewhere it goes through closeEvent() with its question.
void WizardFrame::reject() {
    if (m_running) {
        askCancel();
        return;
    }
    const Entry& entry = m_pages.at(m_stack->currentIndex());
    if (entry.kind == Finish) {
        if (entry.finished) entry.finished();
        return close(true);
    }
    QWidget::close(); // asks
}

// Ends the dialog through done(), which doesn't lead to closeEvent(), so no question is asked.
void WizardFrame::close(bool accepted) {
    done(accepted ? Accepted : Rejected);
}

void WizardFrame::showEvent(QShowEvent* event) {
    if (event->spontaneous()) return QDialog::showEvent(event); // it was only minimised
    // A window that was given a position keeps it.
    if (!testAttribute(Qt::WA_Moved)) basMoveForm::CenterForm(this);
    QDialog::showEvent(event);
    // Enters the present page once more now that the window is visible: its entered function fills
    // it with current values, and a run page can begin.
    if (!m_pages.isEmpty()) enter(m_stack->currentIndex());
}

void WizardFrame::closeEvent(QCloseEvent* event) {
    // Ignored in every case: the window goes only through close(bool), after the checks below.
    event->ignore();
    const bool atEnd = !m_pages.isEmpty() && m_pages.at(m_stack->currentIndex()).kind == Finish;
    // The window's own close button does the same here as the finishing one, so the finished
    // function isn't missed.
    if (atEnd) return reject();
    // Already waiting for the work to end; asking again would change nothing.
    if (m_closeAfterRun) return;
    const bool sure = Messages::ask(this, m_closeQuestion, windowTitle(),
                                    m_running ? QMessageBox::No : m_preselected, QMessageBox::Information);
    if (!sure) return;
    if (!m_running) return close(false);
    // The window stays until the work has noticed.
    m_closeAfterRun = true;
    // If the user had cancelled before, the work knows already, and the signal isn't repeated.
    if (!std::exchange(m_cancelled, true)) emit cancelled();
}
