/*
 * Runs the window from laying out its pages to storing the record. setRuleType builds the pages
 * and fills them from the project database; the modes and SetFocusPos work on these pages and so
 * have to follow it. While the user types, focusMoved hands each field that is left or entered to
 * leaveField and enterField. Two states of the record are kept: m_read as the database gave it,
 * and m_loaded as the form gave it back right after showing it. reject compares with m_loaded to
 * find changes, and save hands both to the record's write.
 */
#include "RecordEditor.h"

#include "DateField.h"
#include "Masters.h"
#include "Messages.h"
#include "PointerHourglass.h"
#include "RecordForm.h"
#include "RecordPages.h"
#include "Registration.h"
#include "RequiredMark.h"
#include "basErrTrap.h"
#include "basMoveForm.h"
#include "mdlLXDB.h"
#include "mdlStringConv.h"
#include "mdlStringConvMsg.h"

#include <QApplication>
#include <QLineEdit>
#include <QPushButton>
#include <QShowEvent>
#include <QTimer>
#include <QVBoxLayout>

static QPushButton* makeButton(const char* name, const QString& caption) {
    auto* button = new QPushButton(caption);
    button->setObjectName(name);
    return button;
}

RecordEditor::RecordEditor(const RecordForm& form, std::span<const ImportRow> imports, QWidget* owner)
    : QDialog(owner),
      m_form(form),
      m_imports(imports),
      lblContexts(new QLabel),
      cmdReadFileC(makeButton("cmdReadFileC", "&CORINS...")),
      cmdReadFileT(makeButton("cmdReadFileT", "&TECRIS...")),
      cmdOK(makeButton("cmdOK", "OK")),
      cmdCancel(makeButton("cmdCancel", "キャンセル")) {
    setWindowTitle(form.caption.toString());
    cmdOK->setDefault(true);
    // Each slot keeps its own copy of system, since the loop's pair is gone when the button is
    // clicked. tabMain is still null here and is read only at the click.
    for (const auto& [button, system] :
         {std::pair(cmdReadFileC, Registration::Corins), std::pair(cmdReadFileT, Registration::Tecris)})
        connect(button, &QPushButton::clicked, this,
                [this, system = system] { Registration::read(system, m_imports, *tabMain, *this); });
    connect(cmdOK, &QPushButton::clicked, this, &RecordEditor::accept);
    connect(cmdCancel, &QPushButton::clicked, this, &RecordEditor::reject);
    // The signal comes for the whole program, so focusMoved also hears of widgets outside this
    // window.
    connect(qApp, &QApplication::focusChanged, this, [this](QWidget*, QWidget* now) {
        if (now) focusMoved(now); // else the user looks at another program, or this window goes
    });
}

// The order counts: the pages are made for m_ruleType, load fills these pages, and the window is
// centred once its contents are known. To be called once for a window, as a widget takes only one
// layout.
void RecordEditor::setRuleType(int code) {
    m_ruleType = code;
    layOut();
    load();
    basMoveForm::CenterForm(this, 2, 4);
}

void RecordEditor::layOut() {
    auto* standard = new QLineEdit(mdlLXDB.GetStandardName());
    standard->setObjectName("txtStandardTypeName");
    standard->setReadOnly(true);
    standard->setFrame(false);
    standard->setFocusPolicy(Qt::NoFocus);
    QPalette plain = standard->palette();
    plain.setColor(QPalette::Base, Qt::transparent);
    standard->setPalette(plain);
    auto* top = new QHBoxLayout;
    top->addWidget(new QLabel("適用要領 :"));
    top->addWidget(standard, 1);

    tabMain = new RecordPages(m_form, m_ruleType, *this);

    lblContexts->setObjectName("lblContexts");
    lblContexts->setWordWrap(true);
    lblContexts->setAlignment(Qt::AlignTop | Qt::AlignLeft);
    // Room for three lines whatever the help text, so that the pages don't change their height as
    // the focus moves. With a line spacing of 16 this is 52.
    lblContexts->setFixedHeight(lblContexts->fontMetrics().lineSpacing() * 3 + 4);

    auto* bottom = new QHBoxLayout;
    bottom->addWidget(requiredSquare());
    bottom->addWidget(new QLabel("は提出時の必須記入項目です"));
    bottom->addStretch();
    const bool works = m_form.job == RecordForm::Works; // the system that is more likely comes first
    bottom->addWidget(works ? cmdReadFileC : cmdReadFileT);
    bottom->addWidget(works ? cmdReadFileT : cmdReadFileC);
    bottom->addWidget(cmdOK);
    bottom->addWidget(cmdCancel);

    auto* layout = new QVBoxLayout(this);
    layout->addLayout(top);
    layout->addWidget(tabMain, 1);
    layout->addWidget(lblContexts);
    layout->addLayout(bottom);
}

// The form gets a modernized copy, while m_read stays as it was read. m_loaded is taken back from
// the form and not from the copy, so that defaults and spellings that the controls bring in don't
// count as changes by the user. What could be read is shown even after a failure.
void RecordEditor::load() {
    std::exception_ptr failure;
    m_read = JobRecord::read(mdlLXDB.GetConnection(), failure);
    JobRecord record = m_read;
    modernize(record);
    tabMain->show(record);
    m_loaded = tabMain->record();
    if (!failure) return;
    // Saving would replace what couldn't be read.
    cmdOK->setEnabled(false);
    basErrTrap::reported([&] { std::rethrow_exception(failure); });
}

// --- modes -------------------------------------------------------------------------------------------------

void RecordEditor::setReadOnly(bool readOnly) {
    // Only switches locks on: a later false changes the flag but opens nothing again.
    m_readOnly = readOnly;
    if (!readOnly) return;
    tabMain->lock(false);
    cmdOK->setEnabled(false);
    cmdReadFileC->setEnabled(false);
    cmdReadFileT->setEnabled(false);
}

void RecordEditor::setIsPortal(bool portal) {
    m_portal = portal;
    if (!portal) return;
    tabMain->lock(true);
    cmdReadFileC->setEnabled(false);
    cmdReadFileT->setEnabled(false);
    // Taken again after locking, so that reject compares with what the locked form gives.
    m_loaded = tabMain->record();
}

void RecordEditor::SetFocusPos(int item, int route) {
    // An item that isn't found leaves m_first as it was; showEvent then falls back on the first
    // tab stop.
    if (QWidget* field = tabMain->openItem(item, route)) m_first = field;
}

void RecordEditor::showEvent(QShowEvent* event) {
    QDialog::showEvent(event);
    // A window can be shown more than once; the focus and the message belong to the first time.
    if (m_begun) return;
    m_begun = true;
    if (!m_first) m_first = tabMain->tabStop(true);
    if (m_first) m_first->setFocus();
    if (m_portal)
        QTimer::singleShot(0, this, [this] {
            Messages::inform(this,
                             QString("システム連携中は%1を編集できません。\r\n"
                                     "%1の編集は Lumidex の呼び出し元でおこなってください。")
                                 .arg(windowTitle()),
                             windowTitle());
        });
}

// --- fields ----------------------------------------------------------------------------------------------

void RecordEditor::focusMoved(QWidget* now) {
    // Focus can move before setRuleType has made the pages.
    if (!tabMain) return;
    const Field* field = tabMain->fieldOf(now);
    // Moves between the controls of one field change nothing. m_field is set to the new field
    // before leaveField runs, because its conversion may show a message, which moves the focus and
    // leads back here.
    if (field != m_field) {
        const Field* left = std::exchange(m_field, field);
        if (left) {
            QWidget* control = tabMain->controlOf(*left);
            leaveField(*left, control, *this, textOf(control) != m_entered);
        }
        if (field) {
            enterField(*field, tabMain->controlOf(*field));
            // Read after enterField, which takes the marks off a price; otherwise that alone would
            // look like a change by the user.
            m_entered = textOf(tabMain->controlOf(*field));
        }
        lblContexts->setText(field ? tabMain->help(*field) : QString());
    }
}

// From the last field of a page on to the next page, and back.
bool RecordEditor::focusNextPrevChild(bool next) {
    const QWidget* page = tabMain->currentWidget();
    // A field that was hidden hands its focus on, too.
    const bool wasInside = page->isAncestorOf(focusWidget()) && focusWidget()->isVisible();
    if (!QDialog::focusNextPrevChild(next)) return false;
    // Qt has moved the focus by now. The page turns only if the focus was inside it and has left
    // it: on page 0 of 3, Tab from the last field opens page 1 at its first stop. Past either end
    // the focus stays where Qt put it.
    const int other = tabMain->currentIndex() + (next ? 1 : -1);
    if (!wasInside || page->isAncestorOf(focusWidget()) || other < 0 || other >= tabMain->count())
        return true;
    tabMain->setCurrentIndex(other);
    if (QWidget* field = tabMain->tabStop(next))
        field->setFocus(next ? Qt::TabFocusReason : Qt::BacktabFocusReason);
    return true;
}

QString RecordEditor::convert(const QString& text, int mode, int limit) {
    const ConvertedText converted = mdlStringConv::ConvertString(mdlLXDB, text, mode, limit);
    mdlStringConvMsg::ShowStringConvMessage(converted.changes);
    return converted.text;
}

QString RecordEditor::masterPath(Master master) const {
    return Masters::path(master);
}

bool RecordEditor::usesAgricultureCodes() const {
    return includes(m_form.agriculture, m_ruleType);
}

// --- the end ---------------------------------------------------------------------------------------------

bool RecordEditor::ask(const QString& question) {
    return Messages::show(this, {.text = question,
                                 .title = windowTitle(),
                                 .icon = QMessageBox::Warning,
                                 .buttons = QMessageBox::Ok | QMessageBox::Cancel,
                                 .preselected = QMessageBox::Ok}) == QMessageBox::Ok;
}

bool RecordEditor::save() {
    // A failed write leaves the window open, as accept closes it only on true. The words are added
    // only after the record is stored, and the result no longer depends on them.
    const bool isStored = basErrTrap::reported([&] {
        const PointerHourglass pointer;
        tabMain->record().write(mdlLXDB.RequireConnection(), m_read, m_loaded);
    });
    if (!isStored) {
        Messages::warn(this, windowTitle() + "の保存に失敗しました。", windowTitle());
        return false;
    }
    attempt([this] { tabMain->addWords(Database::open(Masters::path(m_form.words))); });
    return true;
}

// Enter and Escape leave the focus in its field, whose text still has to take its form. When the window
// stays, the user types on where he was.
QWidget* RecordEditor::leaveFor(QWidget& button) const {
    // Moving the focus to the button makes focusMoved call leaveField, so the record is read
    // afterwards with the final text. The former focus widget is returned, which can be null.
    QWidget* field = focusWidget();
    button.setFocus(Qt::ActiveWindowFocusReason);
    return field;
}

void RecordEditor::accept() {
    // The button's state is asked here as well, since accept can be called without a click; after
    // a failed load or in read-only mode nothing may be stored.
    if (!cmdOK->isEnabled() || !DateField::finishAll(*this)) return;
    // Guarded, since the messages below run their own event loops, in which the widget could go.
    const QPointer<QWidget> field = leaveFor(*cmdOK);
    const QString warnings = tabMain->warnings();
    if ((warnings.isEmpty() || ask(warnings)) && save()) return QDialog::accept();
    if (field) field->setFocus(Qt::ActiveWindowFocusReason);
}

void RecordEditor::reject() {
    const QPointer<QWidget> field = leaveFor(*cmdCancel);
    // Compared only after leaveFor, so that a text still being typed counts in its final form.
    if (tabMain->record() != m_loaded && !Messages::askToDrop(this, windowTitle())) {
        if (field) field->setFocus(Qt::ActiveWindowFocusReason);
        return;
    }
    QDialog::reject();
}
