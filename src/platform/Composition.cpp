#include "Composition.h"

#include <QCoreApplication>
#include <QGuiApplication>
#include <QInputMethod>
#include <QInputMethodEvent>

bool Composition::hears(QObject* receiver, const QInputMethodEvent& event) {
    const QString committed = event.commitString();
    if (!committed.isEmpty()) {
        if (m_text.isEmpty() && committed == m_ended) { // once: the next time the user means it
            m_ended.clear();
            return true;
        }
        m_ended = committed == m_text ? committed : QString();
    }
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
