#include "DateField.h"

#include "Dates.h"
#include "Messages.h"
#include "Text.h"
#include "WheelGuard.h"

#include <QCalendarWidget>
#include <QCheckBox>
#include <QCoreApplication>
#include <QDateEdit>
#include <QFocusEvent>
#include <QHBoxLayout>
#include <QKeyEvent>
#include <QLineEdit>
#include <QMouseEvent>

#include <algorithm>
#include <optional>

// Letters, digits and marks, also of an input method that gives them as keys.
static bool isText(const QKeyEvent& key) {
    const QString text = key.text();
    return !text.isEmpty() && text[0].isPrint() && !text[0].isSpace() &&
           !(key.modifiers() & (Qt::ControlModifier | Qt::AltModifier | Qt::MetaModifier));
}

static bool isEnter(const QKeyEvent& key) {
    return key.key() == Qt::Key_Return || key.key() == Qt::Key_Enter;
}

// Qt's field, which takes each key for a part of the date by itself, but for typing: then it is a plain text,
// until the field reads it. Typed over a selected part the text stands within the date; what is too long for
// the part takes the place of all.
class DateField::Edit final : public QDateEdit {
public:
    explicit Edit(DateField& field) : m_field(field) {
        lineEdit()->installEventFilter(this);
        WheelGuard::guard(this);
    }

    bool isTyping() const { return m_validator; }

    // The date that the text stands for. A number of four digits is another year.
    QDate typedDate() const {
        const QString typed = Text::toNarrow(text()).trimmed();
        QDate read = Dates::parse(typed, date().year());
        if (!read.isValid() && typed.size() == 4) read = QDate(typed.toInt(), date().month(), date().day());
        return read.year() >= 1900 && read.year() <= 2100 ? read : QDate();
    }

    // Shows the date again. Returns the text, if there was one.
    std::optional<QString> endTyping() {
        if (!isTyping()) return {};
        const QString typed = text();
        lineEdit()->setText(textFromDateTime(dateTime()));
        lineEdit()->setValidator(std::exchange(m_validator, nullptr));
        lineEdit()->blockSignals(false);
        return typed;
    }

    void selectDate() {
        setSelectedSection(sectionAt(0)); // which Up and Down change
        const QSignalBlocker quiet(lineEdit());
        lineEdit()->selectAll();
    }

protected:
    // A click selects the part under it.
    bool eventFilter(QObject* watched, QEvent* event) override {
        if (event->type() == QEvent::MouseButtonRelease && !isTyping() && !lineEdit()->hasSelectedText())
            setSelectedSection(currentSection());
        return QDateEdit::eventFilter(watched, event);
    }

    bool event(QEvent* event) override {
        if (event->type() == QEvent::InputMethod) return compose(static_cast<QInputMethodEvent*>(event));
        const auto* key = dynamic_cast<const QKeyEvent*>(event);
        if (!key) return QDateEdit::event(event);
        if (event->type() == QEvent::ShortcutOverride && isEnter(*key) && isTyping() &&
            !typedDate().isValid()) {
            event->accept(); // or a shortcut goes on without the date
            return true;
        }
        // Tab leads to the next field. Qt would go on to the next part.
        const bool isBack = key->key() == Qt::Key_Backtab;
        const bool isTab = (isBack || key->key() == Qt::Key_Tab) &&
                           !(key->modifiers() & (Qt::ControlModifier | Qt::AltModifier));
        return isTab && event->type() == QEvent::KeyPress ? QAbstractSpinBox::focusNextPrevChild(!isBack)
                                                          : QDateEdit::event(event);
    }

    void keyPressEvent(QKeyEvent* event) override {
        // Whoever turns pages or scrolls doesn't mean the date. Qt would go on by ten years.
        if (event->key() == Qt::Key_PageUp || event->key() == Qt::Key_PageDown) return event->ignore();
        const bool pastes = event->matches(QKeySequence::Paste);
        const bool erases = event->key() == Qt::Key_Backspace || event->key() == Qt::Key_Delete;
        if (!isTyping()) {
            const bool isSign = event->text() == u"/" || event->text() == u"-"; // leads to the next part
            if (!pastes && !erases && (!isText(*event) || isSign)) return QDateEdit::keyPressEvent(event);
            beginTyping(!erases);
        }
        if (isEnter(*event) || event->key() == Qt::Key_Up || event->key() == Qt::Key_Down) {
            if (m_field.read()) QDateEdit::keyPressEvent(event);
            return;
        }
        lineEdit()->event(event);
        takeWholePlace();
        if (pastes && typedDate().isValid()) m_field.read();
    }

    void mousePressEvent(QMouseEvent* event) override {
        m_field.read(); // before the calendar opens
        QDateEdit::mousePressEvent(event);
    }

    void focusInEvent(QFocusEvent* event) override {
        if (isTyping()) return keepTyping(event);
        QDateEdit::focusInEvent(event);
        if (event->reason() != Qt::MouseFocusReason && !isForAMoment(*event)) selectDate();
    }

    void focusOutEvent(QFocusEvent* event) override {
        if (isTyping() && isForAMoment(*event)) return keepTyping(event);
        m_field.read();
        QDateEdit::focusOutEvent(event);
    }

private:
    static bool isForAMoment(const QFocusEvent& event) {
        return event.reason() == Qt::ActiveWindowFocusReason || event.reason() == Qt::PopupFocusReason;
    }

    // The user goes on where he was. Qt would show the date again.
    void keepTyping(QFocusEvent* event) {
        lineEdit()->event(event);
        update();
    }

    void beginTyping(bool overPart) {
        if (overPart && !lineEdit()->hasSelectedText()) setSelectedSection(currentSection());
        const QString shown = text();
        m_before = overPart ? shown.left(lineEdit()->selectionStart()) : QString();
        m_behind = overPart ? shown.mid(lineEdit()->selectionEnd()) : QString();
        m_validator = lineEdit()->validator();
        lineEdit()->blockSignals(true);
        lineEdit()->setValidator(nullptr);
    }

    void takeWholePlace() {
        const QString whole = text();
        const qsizetype size = whole.size() - m_before.size() - m_behind.size();
        const bool isWithin = !m_before.isEmpty() || !m_behind.isEmpty();
        if (!isWithin || size < 0 || !whole.startsWith(m_before) || !whole.endsWith(m_behind)) return;
        const QString typed = whole.mid(m_before.size(), size);
        const qsizetype digits = m_before.isEmpty() ? 4 : 2;
        if (size <= digits && std::ranges::all_of(typed, [](QChar c) { return c.isDigit(); })) return;
        m_before.clear();
        m_behind.clear();
        lineEdit()->setText(typed);
    }

    bool compose(QInputMethodEvent* event) {
        const bool isEnd = event->preeditString().isEmpty();
        if (!isTyping() && (!isEnd || !event->commitString().isEmpty())) beginTyping(true);
        const bool isHeard = lineEdit()->event(event);
        if (!isTyping() || !isEnd) return isHeard;
        takeWholePlace();
        if (text() == m_before + m_behind) endTyping(); // given up
        return isHeard;
    }

    DateField& m_field;
    const QValidator* m_validator = nullptr; // Qt's, during typing
    QString m_before, m_behind;              // the rest of the date around the text
};

DateField::DateField(const QString& format, bool canBeEmpty, QWidget* parent)
    : QWidget(parent), m_date(QDate::currentDate()), m_filled(new QCheckBox), m_edit(new Edit(*this)) {
    m_edit->setCalendarPopup(true);
    m_edit->setDisplayFormat(format);
    m_edit->calendarWidget()->setVerticalHeaderFormat(QCalendarWidget::NoVerticalHeader);
    m_filled->setToolTip("日付を入力する");
    m_filled->installEventFilter(this);

    auto* layout = new QHBoxLayout(this);
    layout->setContentsMargins({});
    layout->setSpacing(4);
    layout->addWidget(m_filled);
    layout->addWidget(m_edit, 1);
    m_filled->setVisible(canBeEmpty);
    // Not a proxy: Tab would pass over the check box.
    setFocusPolicy(Qt::ClickFocus);
    setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Fixed);
    display(m_date);

    connect(m_filled, &QCheckBox::toggled, this,
            [this](bool filled) { setDate(filled ? m_edit->date() : QDate()); });
    connect(m_edit, &QDateEdit::dateChanged, this, &DateField::setDate);
}

// A date that is typed on the check box ticks it.
bool DateField::eventFilter(QObject* watched, QEvent* event) {
    const auto* key = event->type() == QEvent::KeyPress ? static_cast<QKeyEvent*>(event) : nullptr;
    if (!key || !isText(*key) || !key->text()[0].isLetterOrNumber())
        return QWidget::eventFilter(watched, event);
    display(m_edit->date());
    m_edit->setFocus();
    QCoreApplication::sendEvent(m_edit, event);
    return true;
}

// An empty date can't be clicked itself: the click comes here, and begins a date.
void DateField::mousePressEvent(QMouseEvent* event) {
    if (!isEnabled() || m_filled->isChecked() || !m_edit->geometry().contains(event->position().toPoint()))
        return QWidget::mousePressEvent(event);
    m_filled->setChecked(true);
    m_edit->setFocus(Qt::MouseFocusReason);
    m_edit->setSelectedSection(QDateTimeEdit::YearSection);
}

void DateField::focusInEvent(QFocusEvent* event) {
    (m_filled->isChecked() ? static_cast<QWidget*>(m_edit) : m_filled)->setFocus(event->reason());
}

bool DateField::canBeEmpty() const {
    return !m_filled->isHidden();
}

// With a date that isn't the field's yet: as it is offered.
void DateField::display(const QDate& date) {
    const QSignalBlocker quietBox(m_filled), quietEdit(m_edit);
    if (!date.isValid() && window()->focusWidget() == m_edit) m_filled->setFocus(); // not the next field
    m_filled->setChecked(date.isValid());
    m_edit->setEnabled(date.isValid());
    if (date.isValid()) m_edit->setDate(date);
}

QDate DateField::date() const {
    const QDate typed = m_edit->isTyping() ? m_edit->typedDate() : QDate();
    return typed.isValid() ? typed : m_date;
}

void DateField::setDate(const QDate& date) {
    const bool isKept = !date.isValid() && !canBeEmpty();
    m_edit->endTyping();
    display(isKept ? m_date : date);
    if (isKept || date == m_date) return;
    m_date = date;
    emit dateChanged(date);
}

void DateField::clear() {
    m_filled->show();
    setDate({});
}

void DateField::setProposal(const QDate& date) {
    const QSignalBlocker quiet(m_edit);
    if (!m_date.isValid() && date.isValid()) m_edit->setDate(date);
}

// --- typing ------------------------------------------------------------------------------------------------

bool DateField::read() {
    if (!m_edit->isTyping()) return true;
    const QDate date = m_edit->typedDate();
    const QString typed = m_edit->endTyping()->trimmed();
    const bool isRead = date.isValid() || typed.isEmpty();
    if (isRead) {
        setDate(date);
    } else {
        display(m_date);
        m_refused << typed;
        m_refusal.request();
    }
    selectText();
    return isRead;
}

void DateField::refuse() {
    Messages::warn(nullptr, QString("「%1」は日付ではないため、元のままです。\n"
                                    "1900 年から 2100 年までの日付を「2026/3/5」のように入力してください。")
                                .arg(std::exchange(m_refused, {}).join("」「")));
}

bool DateField::finish() {
    read();
    if (!m_refusal.isPending()) return true;
    m_refusal.cancel();
    refuse();
    setFocus();
    return false;
}

bool DateField::finishAll(const QWidget& window) {
    return std::ranges::all_of(window.findChildren<DateField*>(), &DateField::finish);
}

void DateField::selectText() {
    if (window()->focusWidget() == m_edit) m_edit->selectDate();
}
