/*
 * Asks for the focused window anew before each key, because the key before may have opened or
 * closed one. Without any focused window the key is dropped.
 */
#include "Keyboard.h"

#include <QApplication>
#include <QTest>

// Only a desktop does it after a window that isn't modal.
static void giveBack() {
    QWidget* below = QApplication::activeModalWidget();
    for (QWidget* window : QApplication::topLevelWidgets())
        if (!below && window->isVisible() && window->windowType() != Qt::Popup) below = window;
    if (below) below->activateWindow();
}

QWindow* Keyboard::windowInUse() {
    const auto isInUse = [] { return QGuiApplication::focusWindow(); };
    // After 200 ms without focus giveBack activates a window, then up to 1000 ms more may pass
    // before null is returned.
    if (!QTest::qWaitFor(isInUse, 200)) giveBack();
    return QTest::qWaitFor(isInUse, 1000) ? QGuiApplication::focusWindow() : nullptr;
}

void Keyboard::press(Qt::Key key, Qt::KeyboardModifiers modifiers) {
    if (QWindow* window = windowInUse()) QTest::keyClick(window, key, modifiers);
}

void Keyboard::type(const QString& text) {
    for (const QChar letter : text) {
        if (letter == u'\t') {
            press(Qt::Key_Tab);
        } else if (letter == u'\n') {
            press(Qt::Key_Return);
        } else if (QWindow* window = windowInUse()) {
            // Qt numbers the ASCII letter keys by their capitals: 'a' goes as Key_A with the text
            // "a", 'あ' as text alone.
            const auto key = letter.unicode() < 128 ? Qt::Key(letter.toUpper().unicode()) : Qt::Key_unknown;
            QTest::sendKeyEvent(QTest::Click, window, key, letter, {});
        }
    }
}
