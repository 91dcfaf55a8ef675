#include "DateField.h"

#include "Dates.h"
#include "Icons.h"
#include "Notices.h"
#include "Text.h"
#include "basStandardCtrl.h"
#include "frmInputCalender.h"

#include <QAction>
#include <QCheckBox>
#include <QCoreApplication>
#include <QHBoxLayout>
#include <QKeyEvent>
#include <QLineEdit>
#include <QMouseEvent>
#include <QRegularExpression>
#include <QTabWidget>

#include <algorithm>
#include <utility>

// The text of the date. A click or an arrow key selects a part of it: up to two digits take the place of that
// part, four that of the year. Everything else that is entered there takes the place of the whole date.
class DateField::Edit final : public QLineEdit {
public:
    Edit(DateField& field, const QString& format) : m_field(field), m_format(format) {
        connect(this, &QLineEdit::selectionChanged, this, [this] {
            if (!hasSelectedText()) return;
            m_before = text().left(selectionStart());
            m_behind = text().mid(selectionEnd());
        });
        connect(this, &QLineEdit::textEdited, this, &Edit::takeWholePlace);
    }

    const QDate& shown() const { return m_date; }
    // In place of what was typed.
    void show(const QDate& date) {
        m_date = date;
        const QString text = date.toString(m_format);
        if (text != this->text()) setText(text); // else the selection stays
        setModified(false);
    }

    // What the text stands for. Month and day alone are of the year that was shown.
    QDate typedDate() const {
        static const QRegularExpression part(R"(^(\d\d?)[-/.]?$)"), year(R"(^\d{4}$)");
        const QString typed = Text::toKeys(inPart()).trimmed();
        QList<QDate> readings{Dates::parse(text(), m_date.year())};
        if (const auto match = part.match(typed); match.hasMatch())
            readings << Dates::parse(m_before + match.captured(1) + m_behind);
        if (year.match(typed).hasMatch())
            readings << QDate(typed.toInt(), m_date.month(), m_date.day())
                     << Dates::parse(typed, m_date.year());
        const auto found = std::ranges::find_if(readings, isUsual);
        return found == readings.end() ? QDate() : *found;
    }

    // The caret stands in the year, which Up and Down change then.
    void selectDate() { setSelection(int(text().size()), -int(text().size())); }

    void selectPart(qsizetype place) {
        const QString all = text();
        qsizetype start = std::clamp<qsizetype>(place, 0, all.size()), end = start;
        while (start > 0 && all[start - 1].isDigit())
            --start;
        while (end < all.size() && all[end].isDigit())
            ++end;
        setSelection(int(start), int(end - start));
    }

    QSize sizeHint() const override {
        return {fontMetrics().horizontalAdvance(m_format) + 44, QLineEdit::sizeHint().height()};
    }
    QSize minimumSizeHint() const override { return sizeHint(); } // no digit is cut

protected:
    void mouseReleaseEvent(QMouseEvent* event) override {
        QLineEdit::mouseReleaseEvent(event);
        const bool isAll = hasSelectedText() && selectedText() == text(); // by three clicks
        if (basStandardCtrl::IsClick(*event) && !isAll) selectPart(cursorPosition());
    }

    void keyPressEvent(QKeyEvent* event) override {
        const bool isPlain = !(event->modifiers() & ~Qt::KeypadModifier);
        switch (isPlain ? event->key() : 0) {
        case Qt::Key_Up:
            return step(1);
        case Qt::Key_Down:
            return step(-1);
        case Qt::Key_Left:
            return selectPart((hasSelectedText() ? selectionStart() : cursorPosition()) - 1);
        case Qt::Key_Right:
            return selectPart(cursorPosition() + 1);
        case Qt::Key_Return:
        case Qt::Key_Enter:
            if (!m_field.finish()) return;
            [[fallthrough]];
        default:
            QLineEdit::keyPressEvent(event);
        }
    }

    void focusInEvent(QFocusEvent* event) override {
        QLineEdit::focusInEvent(event);
        if (event->reason() != Qt::MouseFocusReason && !isForAMoment(*event)) selectDate();
    }

    void focusOutEvent(QFocusEvent* event) override {
        if (!isForAMoment(*event)) m_field.finish();
        QLineEdit::focusOutEvent(event);
    }

private:
    static bool isUsual(const QDate& date) {
        return date.isValid() && date.year() >= 1900 && date.year() <= 2100;
    }

    static bool isForAMoment(const QFocusEvent& event) {
        return event.reason() == Qt::ActiveWindowFocusReason || event.reason() == Qt::PopupFocusReason;
    }

    // What stands now where a part of the date was selected; all, when it isn't there any more.
    QString inPart() const {
        const QString all = text();
        const qsizetype size = all.size() - m_before.size() - m_behind.size();
        const bool isThere = size >= 0 && all.startsWith(m_before) && all.endsWith(m_behind);
        return isThere ? all.mid(m_before.size(), size) : all;
    }

    void takeWholePlace() {
        const QString typed = inPart();
        const qsizetype digits = m_before.isEmpty() ? 4 : 2;
        const bool isPart =
            typed.size() <= digits && std::ranges::all_of(typed, [](QChar c) { return c.isDigit(); });
        if (isPart || typed == text()) return;
        setText(typed);
        setModified(true);
    }

    // Changes the part in which the caret is.
    void step(int by) {
        static const QRegularExpression nextPart(R"(\D\d)");
        const qsizetype partsBehind = text().mid(cursorPosition()).count(nextPart);
        if (!m_field.finish() || !m_field.date().isValid()) return;
        const QDate date = partsBehind == 0   ? m_date.addDays(by)
                           : partsBehind == 1 ? m_date.addMonths(by)
                                              : m_date.addYears(by);
        if (isUsual(date)) m_field.setDate(date);
        selectPart(text().size() - 3 * partsBehind); // each of them has two digits and a sign
    }

    DateField& m_field;
    const QString m_format;
    QDate m_date;
    QString m_before, m_behind; // what stands around the part that was selected last
};

DateField::DateField(const QString& format, bool canBeEmpty, QWidget* parent)
    : QWidget(parent),
      m_date(QDate::currentDate()),
      m_filled(new QCheckBox),
      m_edit(new Edit(*this, format)) {
    m_filled->setToolTip("日付を入力する");
    m_filled->installEventFilter(this);
    QAction* calendar = m_edit->addAction(Icons::get("calendar"), QLineEdit::TrailingPosition);
    calendar->setToolTip("カレンダー");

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
            [this](bool filled) { setDate(filled ? m_edit->shown() : QDate()); });
    connect(calendar, &QAction::triggered, this, &DateField::showCalendar);
}

// A date that is typed on the check box ticks it.
bool DateField::eventFilter(QObject* watched, QEvent* event) {
    const bool isText =
        event->type() == QEvent::KeyPress && basStandardCtrl::TypesText(*static_cast<QKeyEvent*>(event));
    if (!isText) return QWidget::eventFilter(watched, event);
    display(m_edit->shown());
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
    m_edit->selectDate();
}

// Somebody has led the user here: what he types is a new date, also when the window opens only now.
void DateField::focusInEvent(QFocusEvent* event) {
    (m_filled->isChecked() ? static_cast<QWidget*>(m_edit) : m_filled)->setFocus(event->reason());
    selectText();
}

bool DateField::canBeEmpty() const {
    return !m_filled->isHidden();
}

// With a date that isn't the field's yet: as it is offered. Without one the last one stays, in grey.
void DateField::display(const QDate& date) {
    const QSignalBlocker quiet(m_filled);
    m_edit->show(date.isValid() ? date : m_edit->shown());
    if (!date.isValid() && window()->focusWidget() == m_edit) m_filled->setFocus(); // not the next field
    m_filled->setChecked(date.isValid());
    m_filled->setFocusPolicy(date.isValid() ? Qt::ClickFocus : Qt::StrongFocus); // Tab leads where one types
    m_edit->setEnabled(date.isValid());
}

QDate DateField::date() const {
    const QDate typed = m_edit->isModified() ? m_edit->typedDate() : QDate();
    return typed.isValid() ? typed : m_date;
}

void DateField::setDate(const QDate& date) {
    const QDate next = date.isValid() || canBeEmpty() ? date : m_date;
    const bool isTyped = m_edit->isModified() && m_edit->typedDate() == next; // the user may type on
    if (!isTyped) display(next);
    m_refused.clear();
    if (next == m_date) return;
    m_date = next;
    emit dateChanged(next);
}

void DateField::clear() {
    m_filled->show();
    setDate({});
}

void DateField::setProposal(const QDate& date) {
    if (!m_date.isValid() && date.isValid() && !m_edit->isModified()) m_edit->show(date);
}

void DateField::showCalendar() {
    m_edit->setFocus(Qt::MouseFocusReason);
    if (!m_edit->hasFocus()) return; // another field refuses what is in it
    if (!m_calendar) {
        m_calendar = new frmInputCalender(m_edit);
        connect(m_calendar, &frmInputCalender::DateClick, this, [this](const QDate& date) {
            setDate(date);
            selectText();
        });
    }
    m_calendar->SetValue(date());
    m_calendar->ShowAt({m_edit->mapToGlobal(QPoint()), m_edit->size()});
}

// --- typing ------------------------------------------------------------------------------------------------

bool DateField::finish() {
    if (!m_edit->isModified()) return true;
    const QString typed = m_edit->text().trimmed();
    const QDate date = m_edit->typedDate();
    const bool isRead = date.isValid() || typed.isEmpty();
    m_edit->show(m_edit->shown());
    setDate(isRead ? date : m_date);
    if (!isRead) refuse(typed);
    selectText();
    return isRead;
}

void DateField::refuse(const QString& typed) {
    m_refused = typed;
    Notices::tell({.text = "次の入力は日付ではないため、元のままです。\n"
                           "1900 年から 2100 年までの日付を「2026/3/5」のように入力してください。",
                   .details = {typed}});
}

bool DateField::finishAll(const QWidget& window) {
    for (DateField* field : window.findChildren<DateField*>()) {
        field->finish();
        if (field->m_refused.isEmpty()) continue;
        field->refuse(field->m_refused);
        field->m_refused.clear();
        for (auto* pages : window.findChildren<QTabWidget*>())
            for (int i = 0; i < pages->count(); ++i)
                if (pages->widget(i)->isAncestorOf(field)) pages->setCurrentIndex(i);
        field->setFocus();
        return false;
    }
    return true;
}

void DateField::selectText() {
    if (window()->focusWidget() == m_edit) m_edit->selectDate();
}
