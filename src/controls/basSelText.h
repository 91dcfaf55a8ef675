// Selects the text of a field from its end to its start, so that the caret stands at the start.
#pragma once

#include <QLineEdit>
#include <QTextEdit>

namespace basSelText {

inline void SelectTextFromEnd(QLineEdit* field) {
    const int length = int(field->text().size());
    field->setSelection(length, -length);
}

inline void SelectTextFromEnd(QTextEdit* field) {
    QTextCursor cursor = field->textCursor();
    cursor.movePosition(QTextCursor::End);
    cursor.movePosition(QTextCursor::Start, QTextCursor::KeepAnchor);
    field->setTextCursor(cursor);
}

} // namespace basSelText
