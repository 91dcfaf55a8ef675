#include "TextBox.h"

#include "CopiedText.h"
#include "RichText.h"
#include "basStandardCtrl.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QKeyEvent>
#include <QMimeData>
#include <QScrollBar>

#include <algorithm>
#include <utility>

TextBox::TextBox(Kind kind, QWidget* parent) : QTextEdit(parent) {
    setAcceptRichText(kind == Rich);
    setTabChangesFocus(true);
    setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    document()->setDocumentMargin(1);
    // The font tools need the selection of a box that the user has left: it is grey, as in lists and grids.
    QPalette colors = palette();
    colors.setColor(QPalette::Inactive, QPalette::Highlight, colors.color(QPalette::Button).darker(107));
    colors.setColor(QPalette::Inactive, QPalette::HighlightedText, colors.color(QPalette::Text));
    setPalette(colors);
    connect(this, &TextBox::textChanged, this, [this] { m_isNew = false; });
    connect(verticalScrollBar(), &QScrollBar::valueChanged, this, &TextBox::centreLine);
    connect(verticalScrollBar(), &QScrollBar::rangeChanged, this, &TextBox::centreLine);
}

// Letters that are higher than a box for one line would lose their tops, with room left below them.
void TextBox::centreLine() {
    if (lineWrapMode() == NoWrap && document()->blockCount() == 1)
        verticalScrollBar()->setValue(verticalScrollBar()->maximum() / 2);
}

QString TextBox::text() const {
    return toPlainText().replace(u'\n', QLatin1String("\r\n"));
}

QString TextBox::rtf() const {
    return document()->isEmpty() ? QString() : RichText::fromDocument(*document());
}

void TextBox::setContent(const QString& text, const CFont& font) {
    if (acceptRichText())
        RichText::toDocument(text, *document(), font);
    else
        setPlainText(text);
    moveCursor(QTextCursor::Start);
    setSaved();
    if (m_selectsNewText && window()->focusWidget() == this) selectText();
}

void TextBox::correct(const QString& text) {
    const QString old = toPlainText();
    const QString corrected = QString(text).replace(QLatin1String("\r\n"), QLatin1String("\n"));
    QTextCursor cursor(document());
    cursor.beginEditBlock();
    const auto replace = [&](qsizetype from, qsizetype to, const QString& by) {
        if (from == to && by.isEmpty()) return;
        cursor.setPosition(int(from));
        cursor.setPosition(int(to), QTextCursor::KeepAnchor);
        cursor.insertText(by);
    };
    if (old.size() == corrected.size()) {
        for (qsizetype i = 0; i < old.size(); ++i)
            if (old[i] != corrected[i]) replace(i, i + 1, corrected.sliced(i, 1));
    } else {
        // All between the beginning and the end that are the same.
        const qsizetype shorter = std::min(old.size(), corrected.size());
        qsizetype same = 0, end = 0;
        while (same < shorter && old[same] == corrected[same])
            ++same;
        while (end < shorter - same && old[old.size() - 1 - end] == corrected[corrected.size() - 1 - end])
            ++end;
        replace(same, old.size() - end, corrected.sliced(same, corrected.size() - end - same));
    }
    cursor.endEditBlock();
}

bool TextBox::isEdited() const {
    return document()->isModified();
}

void TextBox::setSaved() {
    document()->setModified(false);
}

void TextBox::setEnterBreaksLine(bool breaks) {
    m_enterBreaksLine = breaks;
}

void TextBox::setSelectsNewText(bool selects) {
    m_selectsNewText = selects;
}

// From another window, a menu or a list he comes back to what he has begun.
static bool isReturn(const QFocusEvent& event) {
    const Qt::FocusReason reason = event.reason();
    return reason == Qt::ActiveWindowFocusReason || reason == Qt::PopupFocusReason ||
           reason == Qt::MenuBarFocusReason;
}

void TextBox::focusInEvent(QFocusEvent* event) {
    QTextEdit::focusInEvent(event);
    if (m_selectsNewText && !isReturn(*event)) selectText();
}

void TextBox::mouseReleaseEvent(QMouseEvent* event) {
    QTextEdit::mouseReleaseEvent(event);
    if (!std::exchange(m_isNew, false) || !basStandardCtrl::IsClick(*event)) return;
    selectText();
    m_isNew = false;
}

void TextBox::deleteSelection() {
    if (!isReadOnly()) textCursor().deleteChar();
}

void TextBox::selectText() {
    QTextCursor cursor(document());
    cursor.movePosition(QTextCursor::End);
    cursor.movePosition(QTextCursor::Start, QTextCursor::KeepAnchor);
    setTextCursor(cursor);
    m_isNew = m_selectsNewText;
}

// In a box for one line a wrapped text would be cut off, and nothing would say so.
void TextBox::resizeEvent(QResizeEvent* event) {
    const bool isOneLine = height() < 2 * fontMetrics().lineSpacing();
    if (isOneLine != (lineWrapMode() == NoWrap)) {
        setLineWrapMode(isOneLine ? NoWrap : WidgetWidth);
        setVerticalScrollBarPolicy(isOneLine ? Qt::ScrollBarAlwaysOff : Qt::ScrollBarAsNeeded);
    }
    QTextEdit::resizeEvent(event);
    centreLine();
}

void TextBox::keyPressEvent(QKeyEvent* event) {
    if (event->key() != Qt::Key_Return && event->key() != Qt::Key_Enter) {
        m_isNew = false;
        return QTextEdit::keyPressEvent(event);
    }
    event->accept();
    if (isReadOnly()) return;
    const bool withModifier = event->modifiers() & (Qt::ControlModifier | Qt::AltModifier);
    if (withModifier == m_enterBreaksLine) return emit committed();
    textCursor().insertBlock();
    ensureCursorVisible();
}

static const QString ownText = QStringLiteral("TextBox");

// What is dragged or copied from here, as long as it stays in this program.
QMimeData* TextBox::createMimeDataFromSelection() const {
    QMimeData* data = QTextEdit::createMimeDataFromSelection();
    data->setObjectName(ownText);
    return data;
}

bool TextBox::canInsertFromMimeData(const QMimeData* source) const {
    return !CopiedText::letters(source).isEmpty();
}

void TextBox::insertFromMimeData(const QMimeData* source) {
    const QClipboard* clipboard = QGuiApplication::clipboard();
    const bool isPasted = clipboard->ownsClipboard() && source == clipboard->mimeData();
    if (acceptRichText() && source->hasHtml() && (isPasted || source->objectName() == ownText))
        return QTextEdit::insertFromMimeData(source);
    const QString text = CopiedText::letters(source);
    if (!text.isEmpty()) textCursor().insertText(text);
}

QSize TextBox::sizeHint() const {
    return {120, 20};
}

QSize TextBox::minimumSizeHint() const {
    return {40, 20};
}
