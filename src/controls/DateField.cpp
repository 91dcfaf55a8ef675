#include "DateField.h"

#include "Dates.h"
#include "WheelGuard.h"
#include "basIMEMode.h"

#include <QCalendarWidget>
#include <QCheckBox>
#include <QClipboard>
#include <QDateEdit>
#include <QFocusEvent>
#include <QGuiApplication>
#include <QHBoxLayout>
#include <QKeyEvent>
#include <QLineEdit>
#include <QMouseEvent>

namespace {

// A full year or month goes on to the next part by itself. The slash or hyphen that many type after it must
// not skip that part. A click selects the part under it: digits typed then take its place.
class DateEdit final : public QDateEdit {
public:
    explicit DateEdit(const QDate& date) : QDateEdit(date) {
        lineEdit()->installEventFilter(this);
        WheelGuard::guard(this);
    }

protected:
    bool eventFilter(QObject* watched, QEvent* event) override {
        if (event->type() == QEvent::MouseButtonRelease && !lineEdit()->hasSelectedText())
            setSelectedSection(currentSection());
        return QDateEdit::eventFilter(watched, event);
    }

    // What comes from an input method counts like typed keys; a whole date is taken in any form.
    bool event(QEvent* event) override {
        if (event->type() != QEvent::InputMethod) return QDateEdit::event(event);
        const auto& input = *static_cast<QInputMethodEvent*>(event);
        if (input.commitString().isEmpty() && !input.preeditString().isEmpty()) beginComposition();
        if (input.commitString().isEmpty()) {
            QDateEdit::event(event);
            if (input.preeditString().isEmpty()) endComposition();
            return true;
        }
        QInputMethodEvent end;
        QDateEdit::event(&end);
        endComposition();
        return take(input.commitString()) || basIMEMode::TypesEntered(this, input);
    }

    void keyPressEvent(QKeyEvent* event) override {
        if (event->matches(QKeySequence::Paste) && take(QGuiApplication::clipboard()->text())) return;
        const bool goesOn = std::exchange(m_wentOn, false);
        if (goesOn && (event->text() == "/" || event->text() == "-")) return;
        // A date typed over the whole text begins with its first part; Qt would keep the old year.
        if (lineEdit()->hasSelectedText() && lineEdit()->selectedText() == lineEdit()->text())
            setSelectedSection(sectionAt(0));
        const int part = currentSectionIndex();
        QDateEdit::keyPressEvent(event);
        m_wentOn = !event->text().isEmpty() && event->text()[0].isDigit() && currentSectionIndex() != part;
    }

private:
    // A whole date. Tab then leads to the next field, as after the last key of a typed one.
    bool take(const QString& text) {
        const QDate date = Dates::parse(text, this->date().year());
        if (!date.isValid()) return false;
        setDate(date);
        setSelectedSection(sectionAt(sectionCount() - 1));
        return true;
    }

    // A text that is being composed stands in the place of the whole date. Within one of its parts Qt would
    // end it after a letter, when the part is full.
    void beginComposition() {
        if (m_validator) return;
        m_part = currentSection();
        m_shown = text();
        m_validator = lineEdit()->validator();
        lineEdit()->blockSignals(true);
        lineEdit()->setValidator(nullptr);
        lineEdit()->selectAll();
    }
    void endComposition() {
        if (!m_validator) return;
        lineEdit()->setText(m_shown);
        lineEdit()->setValidator(std::exchange(m_validator, nullptr));
        lineEdit()->blockSignals(false);
        setSelectedSection(m_part);
    }

    bool m_wentOn = false;                   // with the latest key
    const QValidator* m_validator = nullptr; // while a text is being composed
    Section m_part = NoSection;              // where that began
    QString m_shown;                         // before it
};

} // namespace

DateField::DateField(const QString& format, bool canBeEmpty, QWidget* parent)
    : QWidget(parent), m_filled(new QCheckBox), m_edit(new DateEdit(QDate::currentDate())) {
    m_edit->setCalendarPopup(true);
    m_edit->setDisplayFormat(format);
    m_edit->calendarWidget()->setVerticalHeaderFormat(QCalendarWidget::NoVerticalHeader);
    m_filled->setChecked(true);
    m_filled->setVisible(canBeEmpty);
    m_filled->setToolTip("日付を入力する");

    auto* layout = new QHBoxLayout(this);
    layout->setContentsMargins({});
    layout->setSpacing(4);
    layout->addWidget(m_filled);
    layout->addWidget(m_edit, 1);
    // Not a proxy: Tab would pass over the check box.
    setFocusPolicy(Qt::ClickFocus);
    setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Fixed);

    connect(m_filled, &QCheckBox::toggled, this, [this](bool filled) {
        m_edit->setEnabled(filled);
        emit dateChanged(date());
    });
    connect(m_edit, &QDateEdit::dateChanged, this, [this] {
        if (m_filled->isChecked()) emit dateChanged(date());
    });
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

QDate DateField::date() const {
    return m_filled->isChecked() ? m_edit->date() : QDate();
}

void DateField::setDate(const QDate& date) {
    if (date == this->date()) return;
    if (date.isValid()) {
        const QSignalBlocker once(m_edit);
        m_edit->setDate(date);
    } else if (m_filled->isHidden()) {
        return;
    }
    if (m_filled->isChecked() != date.isValid())
        m_filled->setChecked(date.isValid());
    else
        emit dateChanged(date);
}

void DateField::clear() {
    m_filled->show();
    setDate({});
}

void DateField::setProposal(const QDate& date) {
    if (!m_filled->isChecked() && date.isValid()) m_edit->setDate(date);
}
