#include "basStandardCtrl.h"

#include "Text.h"

#include <QApplication>
#include <QFocusEvent>
#include <QLineEdit>
#include <QPalette>

#include <algorithm>

constexpr int NoLimit = 32767;

bool KeyFilter::accepts(QStringView text) const {
    const bool sign = m_kind == SignedInteger || m_kind == SignedDecimal;
    const bool point = m_kind == Decimal || m_kind == SignedDecimal;
    if (text.count(u'-') > (sign ? 1 : 0) || text.count(u'.') > (point ? 1 : 0)) return false;
    return std::all_of(text.begin(), text.end(), [this](QChar c) {
        return (c >= u'0' && c <= u'9') || c == u'-' || c == u'.' || (c == u' ' && m_kind == Decimal);
    });
}

QValidator::State KeyFilter::validate(QString& text, int&) const {
    const QString narrow = Text::toNarrow(text);
    if (!accepts(narrow)) {
        QApplication::beep();
        return Invalid;
    }
    if (narrow.size() == text.size()) text = narrow;
    return Acceptable;
}

ByteLimit::ByteLimit(int bytes, QLineEdit* box)
    : QValidator(box), m_box(box), m_limit(bytes), m_length(Text::byteLength(box->text())) {}

QValidator::State ByteLimit::validate(QString& text, int& position) const {
    const qsizetype room = std::max<qsizetype>(m_limit, m_length);
    m_length = Text::byteLength(text);
    const bool byUser = m_box->isUndoAvailable(); // a program's text can't be undone
    if (m_length <= room || !byUser) return Acceptable;
    QApplication::beep();
    while (position > 0 && m_length > room) { // the new characters stand before the caret
        text.remove(--position, 1);
        m_length = Text::byteLength(text);
    }
    return Acceptable;
}

namespace {

class FocusSelector : public QObject {
public:
    using QObject::QObject;

protected:
    bool eventFilter(QObject* watched, QEvent* event) override {
        if (event->type() == QEvent::FocusOut) {
            const Qt::FocusReason reason = static_cast<QFocusEvent*>(event)->reason();
            m_away = reason == Qt::ActiveWindowFocusReason || reason == Qt::PopupFocusReason;
        } else if (event->type() == QEvent::FocusIn && !std::exchange(m_away, false)) {
            m_clicked = static_cast<QFocusEvent*>(event)->reason() == Qt::MouseFocusReason;
            if (!m_clicked) static_cast<QLineEdit*>(watched)->selectAll();
        } else if (event->type() == QEvent::MouseButtonRelease && std::exchange(m_clicked, false)) {
            auto* box = static_cast<QLineEdit*>(watched);
            if (!box->hasSelectedText()) box->selectAll(); // the press has placed the caret
        }
        return false;
    }

private:
    bool m_away = false; // the user looks at another window and will go on where he was
    bool m_clicked = false;
};

} // namespace

void basStandardCtrl::SelectAllOnFocus(QLineEdit* box) {
    box->installEventFilter(new FocusSelector(box));
}

void basStandardCtrl::ShowOnly(QLineEdit* box) {
    box->setReadOnly(true);
    QPalette colors = box->palette();
    colors.setColor(QPalette::Base, colors.color(QPalette::Window));
    box->setPalette(colors);
}

void basStandardCtrl::SetMaxLength(QLineEdit* box, int length) {
    box->setMaxLength(length > 0 ? length : NoLimit);
}

void basStandardCtrl::LimitBytes(QLineEdit* box, int bytes) {
    box->setValidator(new ByteLimit(bytes, box));
}

void basStandardCtrl::FilterDigitKey(QLineEdit* box) {
    box->setValidator(new KeyFilter(KeyFilter::Digits, box));
}

void basStandardCtrl::FilterSignedIntegerKey(QLineEdit* box) {
    box->setValidator(new KeyFilter(KeyFilter::SignedInteger, box));
}

void basStandardCtrl::FilterDecimalKey(QLineEdit* box) {
    box->setValidator(new KeyFilter(KeyFilter::Decimal, box));
}

void basStandardCtrl::FilterSignedDecimalKey(QLineEdit* box) {
    box->setValidator(new KeyFilter(KeyFilter::SignedDecimal, box));
}
