#include "Application.h"

#include "WindowStyle.h"
#include "basErrTrap.h"
#include "basShell.h"

#include <QEvent>
#include <QFontDatabase>
#include <QFontInfo>
#include <QIcon>
#include <QLibraryInfo>
#include <QLocale>
#include <QPalette>
#include <QRegularExpression>
#include <QSessionManager>
#include <QStandardPaths>
#include <QWidget>
#include <QWindow>

#include <algorithm>

// All windows are in Japanese, whatever the desktop's language: a face without kana and kanji would mix with
// another's in every second word.
static void useJapaneseFace() {
    QFont font = QApplication::font("QLabel"); // KDE has one for each kind of widget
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
    // KDE 6.3 gives the desktop's new colours to a program that runs, unless it names others. Frames of
    // windows take these, too.
    qApp->setProperty("KDE_COLOR_SCHEME_PATH",
                      QStandardPaths::locate(QStandardPaths::GenericDataLocation,
                                             QStringLiteral("color-schemes/BreezeLight.colors")));
}

// When the user gives the desktop another look, KDE 6.3 puts its style in the place of that of a program that
// runs.
static void useOwnStyle() {
    auto* style = new WindowStyle;
    QObject::connect(style, &QObject::destroyed, qApp, useOwnStyle, Qt::QueuedConnection);
    QApplication::setStyle(style);
    useJapaneseFace(); // widgets have the desktop's again
}

// Those of a dark desktop are white. Next to them lie the same ones for a light one.
static void useDarkIcons() {
    static const QRegularExpression dark(QStringLiteral("[-_ ]?dark$"),
                                         QRegularExpression::CaseInsensitiveOption);
    QIcon::setThemeName(QIcon::themeName().remove(dark));
}

Application::Application(int& argc, char** argv) : Application(argc, argv, UnpackedProgram::Fonts()) {}

Application::Application(int& argc, char** argv, const UnpackedProgram::Fonts&) : QApplication(argc, argv) {
    setApplicationVersion(QStringLiteral(LUMIDEX_VERSION));
    QLocale::setDefault(QLocale(QLocale::Japanese, QLocale::Japan));
    if (m_texts.load(QStringLiteral("qtbase_ja"), QLibraryInfo::path(QLibraryInfo::TranslationsPath)))
        installTranslator(&m_texts);
    basShell::WatchDesktop();
    useOwnStyle();
    useLightColors();
    useDarkIcons();
    installEventFilter(this);
    m_rules = makeEventRules();
    // The user logs out: the desktop waits until he has been asked about what isn't saved.
    connect(
        this, &QGuiApplication::commitDataRequest, this,
        [](QSessionManager& session) {
            if (!session.allowsInteraction()) return;
            if (!closeWindows()) session.cancel();
            session.release();
        },
        Qt::DirectConnection);
}

// The one that was opened last.
static QWidget* newestWindow() {
    const QWindowList opened = QGuiApplication::topLevelWindows(); // in this order
    QWidgetList windows = QApplication::topLevelWidgets();
    windows.removeIf([](const QWidget* window) { return !window->isVisible(); });
    const auto newest = std::ranges::max_element(
        windows, {}, [&](const QWidget* window) { return opened.indexOf(window->windowHandle()); });
    return newest == windows.end() ? nullptr : *newest;
}

// Older windows may wait for what was opened from them, and hear of its end by an event.
bool Application::closeWindows() {
    while (QWidget* window = activeModalWidget() ? activeModalWidget() : newestWindow()) {
        if (!window->close()) return false;
        sendPostedEvents(nullptr, QEvent::MetaCall); // deletes nothing that is at work
    }
    return true;
}

Application::~Application() = default;

// Sees the events of all objects that no later filter has kept from them.
bool Application::eventFilter(QObject* receiver, QEvent* event) {
    return std::ranges::any_of(m_rules, [&](const auto& rule) { return rule->takes(receiver, *event); });
}

bool Application::notify(QObject* receiver, QEvent* event) {
    const QEvent::Type type = event->type();
    for (const auto& rule : m_rules)
        receiver = rule->receiverOf(receiver, *event);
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
