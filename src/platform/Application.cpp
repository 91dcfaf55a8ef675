#include "Application.h"

#include "WindowStyle.h"
#include "basErrTrap.h"
#include "basShell.h"

#include <QAbstractButton>
#include <QAbstractScrollArea>
#include <QAbstractSpinBox>
#include <QCheckBox>
#include <QComboBox>
#include <QFontDatabase>
#include <QFontInfo>
#include <QKeyEvent>
#include <QLibraryInfo>
#include <QLocale>
#include <QPushButton>
#include <QRadioButton>
#include <QToolButton>

#include <algorithm>

// All windows are in Japanese, whatever the desktop's language: a face without kana and kanji would mix with
// another's in every second word.
static void useJapaneseFace() {
    QFont font = QApplication::font();
    const QString face = QFontInfo(font).family();
    // Where the IPA faces are the only ones, the desktop falls back to the one of fixed pitch.
    const bool isFixed = face == u"IPAGothic" || face == u"IPAゴシック";
    if (!isFixed && QFontDatabase::writingSystems(face).contains(QFontDatabase::Japanese)) return;
    font.setFamilies(
        {QStringLiteral("Noto Sans CJK JP"), QStringLiteral("Noto Sans JP"), QStringLiteral("IPAPGothic")});
    QApplication::setFont(font);
}

// Photos, sheets and marks in fixed colours stand between the desktop's: on a dark one their texts would
// vanish. The style's own palette is no help, it follows the desktop.
static void useLightColors() {
    struct Color {
        QPalette::ColorRole role;
        QRgb usual, disabled;
    };
    static constexpr Color colors[] = {
        {QPalette::WindowText, 0xff000000, 0xffbebebe},
        {QPalette::Button, 0xffefefef, 0xffefefef},
        {QPalette::Light, 0xffffffff, 0xffffffff},
        {QPalette::Midlight, 0xffcacaca, 0xffcacaca},
        {QPalette::Dark, 0xff9f9f9f, 0xffbebebe},
        {QPalette::Mid, 0xffb8b8b8, 0xffb8b8b8},
        {QPalette::Text, 0xff000000, 0xffbebebe},
        {QPalette::BrightText, 0xffffffff, 0xffffffff},
        {QPalette::ButtonText, 0xff000000, 0xffbebebe},
        {QPalette::Base, 0xffffffff, 0xffefefef},
        {QPalette::Window, 0xffefefef, 0xffefefef},
        {QPalette::Shadow, 0xff767676, 0xffb1b1b1},
        {QPalette::Highlight, 0xff308cc6, 0xff919191},
        {QPalette::HighlightedText, 0xffffffff, 0xffffffff},
        {QPalette::Link, 0xff0000ff, 0xff0000ff},
        {QPalette::LinkVisited, 0xffff00ff, 0xffff00ff},
        {QPalette::AlternateBase, 0xfff7f7f7, 0xfff7f7f7},
        {QPalette::ToolTipBase, 0xffffffdc, 0xffffffdc},
        {QPalette::ToolTipText, 0xff000000, 0xff000000},
        {QPalette::PlaceholderText, 0x80000000, 0x80000000},
    };
    QPalette light;
    for (const Color& color : colors) {
        light.setColor(color.role, QColor::fromRgba(color.usual));
        light.setColor(QPalette::Disabled, color.role, QColor::fromRgba(color.disabled));
    }
    QApplication::setPalette(light);
}

// The help, say: there the user reads, and works in another window.
static bool isAside(const QWindow* window) {
    return window->property("isAside").toBool();
}

static bool isForWork(const QWindow* window) {
    const Qt::WindowType type = window->type();
    return window->modality() == Qt::NonModal && !isAside(window) &&
           (type == Qt::Window || type == Qt::Dialog || type == Qt::Tool);
}

Application::Application(int& argc, char** argv) : Application(argc, argv, UnpackedProgram::Fonts()) {}

Application::Application(int& argc, char** argv, const UnpackedProgram::Fonts&) : QApplication(argc, argv) {
    setApplicationVersion(QStringLiteral(LUMIDEX_VERSION));
    QLocale::setDefault(QLocale(QLocale::Japanese, QLocale::Japan));
    if (m_texts.load(QStringLiteral("qtbase_ja"), QLibraryInfo::path(QLibraryInfo::TranslationsPath)))
        installTranslator(&m_texts);
    useJapaneseFace();
    basShell::WatchDesktop();
    setStyle(new WindowStyle);
    useLightColors();
    installEventFilter(this);
    connect(this, &QGuiApplication::focusWindowChanged, this, [this](QWindow* window) {
        if (!window || !isForWork(window)) return;
        m_windows.removeIf([=](const QPointer<QWindow>& known) { return !known || known == window; });
        m_windows << window;
    });
}

// Some window managers leave no window the keyboard when two dialogs close at once. What was opened behind
// them, here or by another program, has it by now.
void Application::giveKeyboardBack() {
    if (focusWindow() && !isAside(focusWindow())) return;
    if (QWindow* dialog = modalWindow()) return dialog->requestActivate();
    const auto isShown = [](const QWindow* window) { return window && window->isVisible(); };
    const auto last = std::find_if(m_windows.rbegin(), m_windows.rend(), isShown);
    if (last != m_windows.rend()) return (*last)->requestActivate();
    // At the program's start a dialog can come before the window below it has ever had the keyboard.
    for (QWindow* window : topLevelWindows())
        if (isShown(window) && isForWork(window)) return window->requestActivate();
}

// Not one that ends by itself while the user works in another program. Without a window that has the keyboard
// this one still is the active one while dialogs come and go.
static bool isLeftDialog(QObject* receiver, QEvent::Type type) {
    const bool isInUse = QGuiApplication::applicationState() == Qt::ApplicationActive;
    if (type != QEvent::Hide || !receiver->isWidgetType() || !isInUse) return false;
    const auto* widget = static_cast<const QWidget*>(receiver);
    return widget->isWindow() && widget->isModal();
}

// The list or number box under a turn of the wheel that the user isn't in: he scrolls past it, and its value
// must not change.
static QWidget* fieldInPassing(QObject* receiver) {
    auto* widget = qobject_cast<QWidget*>(receiver);
    for (; widget && !widget->isWindow(); widget = widget->parentWidget())
        if (qobject_cast<QComboBox*>(widget) || qobject_cast<QAbstractSpinBox*>(widget))
            return widget->hasFocus() ? nullptr : widget;
    return nullptr;
}

// A button that was pressed by its access key clicks a moment later, by a timer. When a dialog has opened in
// the meantime, the click would reach a window that the user can't use now.
static bool isLateClick(QObject* receiver) {
    const auto* button = qobject_cast<QAbstractButton*>(receiver);
    const QWidget* dialog = QApplication::activeModalWidget();
    if (!button || !dialog || button->isCheckable()) return false;
    for (const QWidget* widget = button; widget; widget = widget->parentWidget())
        if (widget == dialog) return false;
    return true;
}

static bool isEnter(const QEvent* event) {
    if (event->type() != QEvent::KeyPress) return false;
    const auto* key = static_cast<const QKeyEvent*>(event);
    return (key->key() == Qt::Key_Return || key->key() == Qt::Key_Enter) &&
           !(key->modifiers() & ~Qt::KeypadModifier);
}

// A list to choose from, but not one in a cell of a table: there Enter ends the input.
static bool isDropDownList(const QWidget* widget) {
    const auto* list = qobject_cast<const QComboBox*>(widget);
    if (!list || list->isEditable() || !list->parentWidget()) return false;
    const auto* table = qobject_cast<const QAbstractScrollArea*>(list->parentWidget()->parentWidget());
    return !table || table->viewport() != list->parentWidget();
}

// On GNOME, Enter would only choose once more what is chosen, turn a check mark over or open a list.
// Everywhere it goes to the dialog around them, which presses its default button.
static QWidget* aroundChoice(QObject* receiver) {
    auto* widget = qobject_cast<QWidget*>(receiver);
    const bool isChoice = qobject_cast<QRadioButton*>(widget) || qobject_cast<QCheckBox*>(widget);
    return isChoice || isDropDownList(widget) ? widget->parentWidget() : nullptr;
}

// Enter presses the button that the user is on. On some desktops Qt would press the default one of the dialog
// instead: OK, while the user is on キャンセル.
static QAbstractButton* buttonUnderEnter(QObject* receiver, const QEvent* event) {
    if (!isEnter(event)) return nullptr;
    auto* button = qobject_cast<QAbstractButton*>(receiver);
    const bool isForCommands = qobject_cast<QPushButton*>(button) || qobject_cast<QToolButton*>(button);
    return isForCommands && button->hasFocus() && button->isEnabled() ? button : nullptr;
}

// Sees the events of all objects that no later filter has kept from them.
bool Application::eventFilter(QObject* receiver, QEvent* event) {
    if (event->type() == QEvent::InputMethod && receiver == focusObject())
        return m_composition.hears(receiver, *static_cast<QInputMethodEvent*>(event));
    if (event->type() == QEvent::MouseButtonPress || event->type() == QEvent::Close) m_composition.end();
    QAbstractButton* button = buttonUnderEnter(receiver, event);
    if (button) button->click();
    return button;
}

bool Application::notify(QObject* receiver, QEvent* event) {
    const QEvent::Type type = event->type();
    if (type == QEvent::Timer && isLateClick(receiver)) {
        const QSignalBlocker unheard(receiver);
        return QApplication::notify(receiver, event);
    }
    if (isLeftDialog(receiver, type)) m_dialogLeft.request();
    if (type == QEvent::Wheel)
        if (const QWidget* field = fieldInPassing(receiver)) receiver = field->parentWidget();
    if (isEnter(event))
        if (QWidget* around = aroundChoice(receiver)) receiver = around;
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
