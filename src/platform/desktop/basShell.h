// Hands files, addresses and mail to the desktop. Nothing here throws; a message comes only when asked for.
//
// What is opened goes through QDesktopServices: a test catches it with QDesktopServices::setUrlHandler. That
// no program takes it shows a moment later; the message comes then.
#pragma once

#include <QString>
#include <QStringList>

#include <functional>
#include <optional>

class QWidget;

namespace basShell {

// Above 32 means that a program was started; 0 that there is no such file; else a code of ShowShellError.
int ShellOpen(const QString& path, QWidget* owner = nullptr, bool showError = false);
// For a message of one's own when no program takes the file.
int ShellOpen(const QString& path, const std::function<void()>& failed);
int OpenURL(const QString& address, QWidget* owner = nullptr, bool showError = false);
int OpenMailTo(const QString& address, QWidget* owner = nullptr, bool showError = false);
int SendMailTo(const QString& address, const QString& subject, const QString& body, QWidget* owner = nullptr,
               bool showError = false);

// From now on the program learns what became of things that it opened.
void WatchDesktop();

// Starts a program and returns when it has ended; our windows are painted meanwhile, but take no input. The
// result is its exit code, -1 when it crashed, nothing when it couldn't be started.
std::optional<int> RunProgram(const QString& program, const QStringList& arguments = {},
                              const QString& folder = {});

// Starts a program that may run as long as it likes, also after this one. It has failed when it can't be
// started, or soon ends with an error.
void StartProgram(const QString& program, const QStringList& arguments, const std::function<void()>& failed);

// Every character encoded that an address of mail could take for its own.
QString EncodeMailText(const QString& text);

// Copies files into a folder, asking before it replaces one; with a progress window unless silent. 0 on
// success, else a failure's number; Cancelled when the user stopped it.
inline constexpr int Cancelled = 1223;
int ShellCopyFiles(const QStringList& files, const QString& folder, bool silent = true,
                   QWidget* owner = nullptr, const QString& progressTitle = {});

// Moves files and folders to the recycle bin, or deletes them for good. Removable and network drives have no
// bin: there it is for good too. 0 on success, 1 for an empty list, else a failure's number.
int ShellDeleteFiles(const QStringList& paths, bool toRecycleBin = true);
// For a file that another one is about to replace, within a transaction that could bring it back: it stays in
// its place, and lies in the recycle bin, too, where the drive has one.
void KeepInRecycleBin(const QString& path);
// Whether files of this folder are deleted for good, since its drive has no bin that this user can fill: ask
// before.
bool LacksRecycleBin(const QString& folder);

void ShowShellError(int code, QWidget* owner = nullptr);

} // namespace basShell
