#include "basPreventMultInstances.h"

#include "Messages.h"
#include "basMoveForm.h"

#include <QApplication>
#include <QFile>
#include <QLocalSocket>
#include <QRegularExpression>
#include <QSet>
#include <QStandardPaths>
#include <QWidget>

#include <sys/socket.h>

// Qt takes it from here for the window that is activated next.
static constexpr const char* activationToken = "XDG_ACTIVATION_TOKEN";

// In the user's private folder: no other user can listen or call there.
static QString socketPath() {
    const bool isWayland = QGuiApplication::platformName().startsWith(u"wayland");
    QString display = qEnvironmentVariable(isWayland ? "WAYLAND_DISPLAY" : "DISPLAY");
    static const QRegularExpression screen(QStringLiteral(R"((:\d+)\.\d+$)")); // one display has several
    display.replace(screen, QStringLiteral("\\1")).replace(u'/', u'_');
    return QStandardPaths::writableLocation(QStandardPaths::RuntimeLocation) +
           QStringLiteral("/LX80%1.instance").arg(display);
}

// What a process has loaded from this program's folder. A file that was replaced since has another name
// there.
static QSet<QByteArray> loadedFiles(qint64 process) {
    QFile list(QStringLiteral("/proc/%1/maps").arg(process));
    if (!list.open(QFile::ReadOnly)) return {};
    const QByteArray folder = QFile::encodeName(QCoreApplication::applicationDirPath()) + '/';
    QSet<QByteArray> files;
    for (const QByteArray& line : list.readAll().split('\n'))
        if (const qsizetype start = line.indexOf(folder); start >= 0) files += line.sliced(start);
    return files;
}

static bool runsTheSameFiles(const QLocalSocket& instance) {
    ucred process{};
    socklen_t size = sizeof process;
    return ::getsockopt(int(instance.socketDescriptor()), SOL_SOCKET, SO_PEERCRED, &process, &size) != 0 ||
           loadedFiles(process.pid).contains(loadedFiles(QCoreApplication::applicationPid()));
}

bool basPreventMultInstances::ActivatePrevInstance() {
    QLocalSocket socket;
    socket.connectToServer(socketPath());
    if (!socket.waitForConnected(1000)) return false;
    const bool isUpToDate = runsTheSameFiles(socket);
    // The first instance may be busy: it comes forward as soon as it reads its calls. On Wayland only this
    // one, which the user has started, may pass the right to do so on.
    socket.write(qgetenv(activationToken));
    socket.flush();
    socket.disconnectFromServer();
    if (!isUpToDate)
        Messages::inform(
            nullptr,
            "更新前の Lumidex が起動したままです。\n"
            "新しい Lumidex を使うには、起動中の Lumidex を終了してから、もう一度起動してください。");
    return true;
}

basPreventMultInstances::Instance::Instance() {
    m_server.setSocketOptions(QLocalServer::UserAccessOption);
    QObject::connect(&m_server, &QLocalServer::newConnection, &m_server, [this] {
        while (QLocalSocket* call = m_server.nextPendingConnection())
            QObject::connect(call, &QLocalSocket::disconnected, call, [call] {
                if (const QByteArray token = call->readAll(); !token.isEmpty())
                    qputenv(activationToken, token);
                call->deleteLater();
                ActivateInstanceWindow();
            });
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
    for (QWidget* owner = window->parentWidget(); owner; owner = owner->parentWidget())
        if (owner->isMinimized()) owner->setWindowState(owner->windowState() & ~Qt::WindowMinimized);
    basMoveForm::BringForward(window);
}
