#include "basStandardCtrl.h"

#include "Text.h"

#include <QApplication>
#include <QKeyEvent>
#include <QLineEdit>
#include <QMouseEvent>
#include <QPalette>
#include <QToolTip>

#include <algorithm>

constexpr int NoLimit = 32767;

// Qt 6.4 and 6.8 forget that the user has written into a box as soon as a validator changes his text.
static void keepModified(QValidator* validator, QLineEdit* box) {
    QObject::connect(box, &QLineEdit::textEdited, validator, [box] { box->setModified(true); });
}

static void showTip(QWidget* box, const QString& text) {
    QToolTip::showText(box->mapToGlobal(QPoint(0, box->height())), text, box);
}

KeyFilter::KeyFilter(Kind kind, QObject* parent) : QValidator(parent), m_kind(kind) {
    if (auto* box = qobject_cast<QLineEdit*>(parent)) keepModified(this, box);
}

bool KeyFilter::accepts(QStringView text) const {
    const bool sign = m_kind == SignedInteger || m_kind == SignedDecimal;
    const bool point = m_kind == Decimal || m_kind == SignedDecimal;
    if (text.count(u'-') > (sign ? 1 : 0) || text.count(u'.') > (point ? 1 : 0)) return false;
    return std::all_of(text.begin(), text.end(), [this](QChar c) {
        return (c >= u'0' && c <= u'9') || c == u'-' || c == u'.' || (c == u' ' && m_kind == Decimal);
    });
}

QValidator::State KeyFilter::validate(QString& text, int&) const {
    const QString narrow = Text::toKeys(text);
    if (!accepts(narrow)) {
        QApplication::beep();
        return Invalid;
    }
    if (narrow.size() == text.size()) text = narrow;
    return Acceptable;
}

ByteLimit::ByteLimit(int bytes, QLineEdit* box, Form form)
    : QValidator(box), m_box(box), m_limit(bytes), m_form(std::move(form)), m_text(box->text()) {
    keepModified(this, box);
    connect(box, &QLineEdit::editingFinished, this, [this] {
        if (!m_refused.isEmpty()) emit cut(std::exchange(m_refused, {}), m_limit);
    });
}

QValidator::State ByteLimit::validate(QString& text, int& position) const {
    const QString before = std::exchange(m_text, text);
    const bool byUser = m_box->isUndoAvailable(); // a program's text can't be undone
    if (!byUser) return Acceptable;
    const bool isKey = text.size() <= before.size() + 1;
    if (m_form) {
        const QString formed = m_form(text);
        if (formed != text) position = int(std::min(m_form(text.left(position)).size(), formed.size()));
        text = formed;
    }
    const QString whole = text;
    const qsizetype room = std::max<qsizetype>(m_limit, Text::byteLength(before));
    while (position > 0 && Text::byteLength(text) > room) // the new characters stand before the caret
        text.remove(--position, 1);
    m_text = text;
    if (text != before) m_refused.clear();
    if (text == whole) return Acceptable;
    QApplication::beep();
    if (isKey)
        refuse(whole);
    else
        emit cut(whole, m_limit);
    return Acceptable;
}

void ByteLimit::refuse(const QString& text) const {
    m_refused = text;
    showTip(m_box,
            QStringLiteral("半角 %1 文字(全角 %2 文字)まで入力できます。").arg(m_limit).arg(m_limit / 2));
}

bool basStandardCtrl::TypesText(const QKeyEvent& key) {
    const QString text = key.text();
    return !text.isEmpty() && text[0].isPrint() && !text[0].isSpace() &&
           !(key.modifiers() & (Qt::ControlModifier | Qt::AltModifier | Qt::MetaModifier));
}

bool basStandardCtrl::IsClick(const QMouseEvent& release) {
    const QEventPoint& point = release.points().first();
    const QPointF way = point.globalPosition() - point.globalPressPosition();
    return release.button() == Qt::LeftButton && way.manhattanLength() < QApplication::startDragDistance();
}

namespace {

class FocusSelector : public QObject {
public:
    explicit FocusSelector(QLineEdit* box) : QObject(box), m_box(box) {
        box->installEventFilter(this);
        if (QWidget* around = box->focusProxy()) around->installEventFilter(this); // a list or a number box
        connect(box, &QLineEdit::textEdited, this, [this] {
            m_clicked.clear();
            m_isAway = !m_box->hasFocus(); // input methods enter what was composed a moment later
        });
    }

protected:
    bool eventFilter(QObject* watched, QEvent* event) override {
        if (event->type() == QEvent::FocusOut) {
            const Qt::FocusReason reason = static_cast<QFocusEvent*>(event)->reason();
            const bool isInList = reason == Qt::PopupFocusReason && QApplication::activePopupWidget();
            m_isAway = reason == Qt::ActiveWindowFocusReason || isInList;
        } else if (event->type() == QEvent::FocusIn && !std::exchange(m_isAway, false)) {
            m_clicked.clear();
            m_box->selectAll();
        } else if (watched == m_box) {
            followClick(*event);
        }
        return false;
    }

private:
    // The press sets the caret, the release selects the text again.
    void followClick(const QEvent& event) {
        const QString text = m_box->text();
        if (event.type() == QEvent::MouseButtonPress) {
            const bool isFirst = std::exchange(m_clicked, text) != text;
            m_isKept = isFirst && m_box->hasSelectedText();
        } else if (event.type() == QEvent::MouseButtonDblClick) {
            m_isKept = std::ranges::none_of(text, [](QChar c) { return c.isLetter(); });
        } else if (event.type() == QEvent::MouseButtonRelease && std::exchange(m_isKept, false)) {
            if (basStandardCtrl::IsClick(static_cast<const QMouseEvent&>(event))) m_box->selectAll();
        }
    }

    QLineEdit* m_box;
    bool m_isAway = false; // the user looks at another window or a list and will go on where he was
    QString m_clicked;     // the text into which he has clicked: the next click sets the caret
    bool m_isKept = false;
};

} // namespace

void basStandardCtrl::SelectAllOnFocus(QLineEdit* box) {
    new FocusSelector(box);
}

void basStandardCtrl::ShowOnly(QLineEdit* box) {
    box->setReadOnly(true);
    QPalette colors = box->palette();
    colors.setColor(QPalette::Base, colors.color(QPalette::Window));
    box->setPalette(colors);
}

void basStandardCtrl::SetMaxLength(QLineEdit* box, int length) {
    box->setMaxLength(length > 0 ? length : NoLimit);
    const auto tell = [box] {
        if (box->text().size() >= box->maxLength())
            showTip(box, QStringLiteral("%1 文字まで入力できます。").arg(box->maxLength()));
    };
    // Later, when a text that isn't taken for other reasons is gone.
    QObject::connect(box, &QLineEdit::inputRejected, box, tell, Qt::QueuedConnection);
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
