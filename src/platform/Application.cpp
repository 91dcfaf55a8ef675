#include "Application.h"

#include "basErrTrap.h"

#include <QEvent>
#include <QLibraryInfo>
#include <QLocale>

Application::Application(int& argc, char** argv) : QApplication(argc, argv) {
    QLocale::setDefault(QLocale(QLocale::Japanese, QLocale::Japan));
    if (m_texts.load(QStringLiteral("qtbase_ja"), QLibraryInfo::path(QLibraryInfo::TranslationsPath)))
        installTranslator(&m_texts);
}

bool Application::notify(QObject* receiver, QEvent* event) {
    const QEvent::Type type = event->type();
    try {
        return QApplication::notify(receiver, event);
    } catch (...) {
        const Failure failure = basErrTrap::CurrentFailure();
        qWarning("Failure %d in an event handler (event %d): %s", failure.number(), int(type),
                 failure.what());
        // A window that fails to paint fails again behind the message box, and a timer fires again: one
        // message at a time, and none for painting.
        if (type == QEvent::Paint || m_telling) return false;
        m_telling = true;
        basErrTrap::ShowErrorMessage(failure);
        m_telling = false;
    }
    return false;
}
