#include "ReadingEdit.h"

#include "Text.h"

#include <QInputMethodEvent>

#include <algorithm>

// What is typed consists of kana, with the letters of one that is still on its way ("どk"). A conversion puts
// other characters in their place, or katakana, which read the same.
static bool isTyped(const QString& text) {
    return !text.isEmpty() && std::ranges::none_of(text, [](QChar letter) {
        return letter.script() == QChar::Script_Han || letter.isSurrogate();
    });
}

void ReadingEdit::inputMethodEvent(QInputMethodEvent* event) {
    const QString committed = event->commitString(), composition = event->preeditString();
    QLineEdit::inputMethodEvent(event);

    const bool isWhole = committed == m_composition || m_composition.isEmpty();
    m_composition = composition;
    if (!committed.isEmpty()) {
        if (m_typed.isEmpty() && isTyped(committed)) m_typed = committed;
        // Of a long composition the first words can be committed before the rest.
        const bool hasRest = !isWhole && !composition.isEmpty();
        if (hasRest && !m_typed.endsWith(composition)) return; // the rest is converted, too
        tell(hasRest ? m_typed.chopped(composition.size()) : m_typed, text() == committed);
        m_typed.clear();
    }
    if (isTyped(composition) || composition.isEmpty()) m_typed = composition;
}

void ReadingEdit::tell(QString typed, bool isWhole) {
    if (typed.endsWith(u'ｎ') || typed.endsWith(u'n')) typed.back() = u'ん';
    if (!typed.isEmpty()) emit readingEntered(Text::toKatakana(typed), isWhole);
}
