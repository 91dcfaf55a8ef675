#include "basPreventMultInstances.h"

#include <QApplication>
#include <QLocalSocket>
#include <QRegularExpression>
#include <QStandardPaths>
#include <QWidget>

// In the user's private folder: no other user can listen or call there.
static QString socketPath() {
    const bool isWayland = QGuiApplication::platformName().startsWith(u"wayland");
    QString display = qEnvironmentVariable(isWayland ? "WAYLAND_DISPLAY" : "DISPLAY");
    static const QRegularExpression screen(QStringLiteral(R"((:\d+)\.\d+$)")); // one display has several
    display.replace(screen, QStringLiteral("\\1")).replace(u'/', u'_');
    return QStandardPaths::writableLocation(QStandardPaths::RuntimeLocation) +
           QStringLiteral("/LX80%1.instance").arg(display);
}

bool basPreventMultInstances::ActivatePrevInstance() {
    QLocalSocket socket;
    socket.connectToServer(socketPath());
    if (!socket.waitForConnected(1000)) return false;
    // The first instance may be busy: it comes forward as soon as it reads its calls.
    socket.disconnectFromServer();
    return true;
}

basPreventMultInstances::Instance::Instance() {
    m_server.setSocketOptions(QLocalServer::UserAccessOption);
    QObject::connect(&m_server, &QLocalServer::newConnection, &m_server, [this] {
        while (QLocalSocket* call = m_server.nextPendingConnection())
            call->deleteLater();
        ActivateInstanceWindow();
    });
    QLocalServer::removeServer(socketPath()); // left by a program that was killed
    m_server.listen(socketPath());
}

// The dialog that waits for an answer; else the main window, or the designer for which it is disabled.
static QWidget* windowInUse() {
    if (QWidget* dialog = QApplication::activeModalWidget()) return dialog;
    QWidget* designer = nullptr;
    for (QWidget* window : QApplication::topLevelWidgets()) {
        if (window->parentWidget() || window->windowType() != Qt::Window) continue;
        if (!window->isVisible() || !window->isEnabled()) continue;
        if (window->objectName() == u"frmMain") return window;
        designer = window;
    }
    return designer;
}

void basPreventMultInstances::ActivateInstanceWindow() {
    QWidget* window = windowInUse();
    if (!window) return;
    for (QWidget* shown = window; shown; shown = shown->parentWidget()) {
        QWidget* top = shown->window();
        if (top->isMinimized()) top->setWindowState(top->windowState() & ~Qt::WindowMinimized);
    }
    window->raise();
    window->activateWindow();
}
