/*
 * Shows the HTML help in a single window and hands the manual and the web pages to the shell. The
 * contents and the topics both end in showPage, which picks the parent window and then reuses or
 * replaces the window in openHelp. Files are looked for below the program's folder, and web
 * addresses are read from the settings at each call.
 */
#include "mdlLX6Help.h"

#include "HelpWindow.h"
#include "Messages.h"
#include "basRegCtrlEx.h"
#include "basShell.h"
#include "mdlLX6App.h"

#include <QFileInfo>
#include <QPointer>

// Turns null by itself when the window is deleted, also by its parent, so CloseHelp can be called
// at any time.
static QPointer<HelpWindow> openHelp;

static void showPage(QWidget* owner, const QString& page) {
    // For a missing page nothing happens, and help that is already open stays as it is.
    if (!QFileInfo(page).isFile()) return;
    QWidget* window = owner ? owner->window() : nullptr;
    // From a modal dialog over another one over the main window, the climb ends at the main
    // window.
    while (window && window->isModal() && window->parentWidget()) // it stays when the dialog closes
        window = window->parentWidget()->window();
    // Help under another parent is deleted, which clears openHelp, and the next line makes a new
    // window. Under the same parent only the page changes.
    if (openHelp && openHelp->parentWidget() != window) delete openHelp;
    if (!openHelp) openHelp = new HelpWindow(window);
    openHelp->open(page);
}

static QString address(const char* setting, const char* fallback) {
    return basRegCtrlEx::GetAppSettingText("Common", setting, fallback);
}

QString mdlLX6Help::GetHelpFilePath() {
    return mdlLX6App::GetAppPath() + QStringLiteral("/Help/index.htm");
}

QString mdlLX6Help::GetManualPath() {
    return mdlLX6App::GetAppPath() + QStringLiteral("/Manual/LX80.pdf");
}

void mdlLX6Help::ShowHelpContents(QWidget* owner) {
    showPage(owner, GetHelpFilePath());
}

// The pages of the context numbers stand in a list beside them: number, tab, page.
static QString topicPage(int contextId) {
    const QString folder = QFileInfo(mdlLX6Help::GetHelpFilePath()).path();
    QFile list(folder + QStringLiteral("/topics.tsv"));
    if (!list.open(QFile::ReadOnly)) return {};
    // Numbers are compared as text, and the first match wins: 012 in the list doesn't answer to
    // 12. trimmed() removes the carriage return that is left when lines end in CR LF.
    for (const QString& line : QString::fromUtf8(list.readAll()).split(u'\n'))
        if (line.section(u'\t', 0, 0) == QString::number(contextId))
            return folder + u'/' + line.section(u'\t', 1, 1).trimmed();
    return {};
}

void mdlLX6Help::ShowHelpTopic(QWidget* owner, int contextId) {
    const QString page = contextId > 0 ? topicPage(contextId) : QString();
    showPage(owner, page.isEmpty() ? GetHelpFilePath() : page);
}

void mdlLX6Help::CloseHelp() {
    delete openHelp;
}

void mdlLX6Help::ShowManual(QWidget* owner) {
    if (QFileInfo(GetManualPath()).isFile())
        basShell::ShellOpen(GetManualPath(), owner);
    else
        Messages::warn(owner, "操作マニュアルを表示できません。\r\n"
                              "この機能がインストールされていないか必要なファイルが見つかりません。");
}

QString mdlLX6Help::GetHomePage() {
    return address("HomePage", "https://www.velquin.example/");
}

QString mdlLX6Help::GetSupportMail() {
    return address("SupportMail", "support@velquin.example");
}

void mdlLX6Help::OpenHomePage(QWidget* owner) {
    basShell::OpenURL(GetHomePage(), owner, true);
}

void mdlLX6Help::OpenDownloadPage(QWidget* owner) {
    basShell::OpenURL(address("DownloadPage", "https://www.velquin.example/download/"), owner, true);
}

void mdlLX6Help::OpenSupportPage(QWidget* owner) {
    basShell::OpenURL(address("SupportPage", "https://www.velquin.example/support/"), owner, true);
}
