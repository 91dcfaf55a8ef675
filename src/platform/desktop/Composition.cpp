#include "Composition.h"

#include <QCoreApplication>
#include <QGuiApplication>
#include <QInputMethod>
#include <QInputMethodEvent>

// The side of IBus in Qt 6.4 would keep a text that the user gave up, and enter it when he leaves the widget.
Composition::Composition()
    : m_forget([this] {
          if (m_text.isEmpty()) QGuiApplication::inputMethod()->reset();
      }) {}

bool Composition::hears(QObject* receiver, const QInputMethodEvent& event) {
    const QString committed = event.commitString();
    if (!committed.isEmpty()) {
        if (m_text.isEmpty() && committed == m_ended) { // once: the next time the user means it
            m_ended.clear();
            return true;
        }
        m_ended = committed == m_text ? committed : QString();
    }
    const bool isGivenUp = committed.isEmpty() && event.preeditString().isEmpty() && !m_text.isEmpty();
    if (isGivenUp) m_forget.request();
    m_text = event.preeditString();
    m_receiver = m_text.isEmpty() ? nullptr : receiver;
    if (!m_text.isEmpty()) m_ended.clear();
    return false;
}

void Composition::end() {
    if (m_text.isEmpty()) return;
    QGuiApplication::inputMethod()->reset(); // some enter the text then
    QInputMethodEvent event;
    event.setCommitString(m_text);
    if (!m_text.isEmpty() && m_receiver) QCoreApplication::sendEvent(m_receiver, &event);
    m_text.clear();
}
