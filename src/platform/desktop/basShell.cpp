/*
 * Opens files, links and mails in the desktop's programs, runs programs, and copies or deletes
 * files. What is to be opened goes to QDesktopServices, which hands it back to Desktop::open once
 * WatchDesktop has been called; from there StartProgram gives it to xdg-open. The caller's
 * reaction to a failure waits in tellNext meanwhile, as the command fails later than the call
 * returns. Deleting, keeping and probing share moveToBin. RunProgram and copies with a progress
 * window wait in an event loop of their own, so other code of the program can run before they
 * return.
 */
#include "basShell.h"

#include "Failure.h"
#include "Messages.h"
#include "Paths.h"
#include "basErrTrap.h"
#include "basFileExist.h"
#include "basFileIO.h"

#include <QCoreApplication>
#include <QDeadlineTimer>
#include <QDesktopServices>
#include <QDir>
#include <QEventLoop>
#include <QPointer>
#include <QProcess>
#include <QProgressDialog>
#include <QRegularExpression>
#include <QSet>
#include <QStandardPaths>
#include <QStorageInfo>
#include <QTemporaryFile>
#include <QThread>
#include <QUrl>

#include <algorithm>
#include <functional>
#include <memory>
#include <unistd.h>

namespace {

// The first lies beyond the last code in ShowShellError's table, 32, and so has no text; the
// second is the table's entry for a missing program.
constexpr int started = 33;
constexpr int noProgram = 31;

const QString systemTitle = QStringLiteral("システム");

// The desktop's own way to open things. Its command fails after a moment when no program takes them.
class Desktop : public QObject {
    Q_OBJECT

public:
    static Desktop& get() {
        // Never deleted, so the handlers that WatchDesktop registers have a receiver until the
        // process ends.
        static auto* desktop = new Desktop;
        return *desktop;
    }

    std::function<void()> tellNext; // what to do when the next thing can't be opened

public slots:
    void open(const QUrl& url) {
        // Taken out as it is read: a reaction serves one URL, and a link clicked afterwards gets
        // the general message.
        auto tell = std::exchange(tellNext, {});
        if (!tell) tell = [] { basShell::ShowShellError(noProgram); }; // a link in a text, say
        // The encoded form is pure ASCII, so Latin-1 loses nothing, whatever letters the path has.
        basShell::StartProgram(QStringLiteral("xdg-open"), {QString::fromLatin1(url.toEncoded())}, tell);
    }
};

// With the handlers registered, 33 means that the URL was handed over, not that a program showed
// it: when xdg-open fails, tell runs later, after this has returned.
int open(const QUrl& url, const std::function<void()>& tell) {
    Desktop::get().tellNext = tell;
    const bool isOpened = QDesktopServices::openUrl(url);
    // A scheme without a handler of ours leaves tellNext untouched. Left there, it would be used
    // for some later link.
    Desktop::get().tellNext = {};
    if (!isOpened) tell();
    return isOpened ? started : noProgram;
}

int open(const QUrl& url, QWidget* owner, bool showError) {
    // The failure may come seconds later, when the owner is gone; the pointer is null by then
    // instead of dangling.
    return open(url, [owner = QPointer(owner), showError] {
        if (showError) basShell::ShowShellError(noProgram, owner);
    });
}

// While it lives, windows are painted but take no input.
class InputPause : public QObject {
public:
    InputPause() { QCoreApplication::instance()->installEventFilter(this); }

protected:
    bool eventFilter(QObject*, QEvent* event) override {
        static const QSet<QEvent::Type> input{QEvent::MouseButtonPress,
                                              QEvent::MouseButtonRelease,
                                              QEvent::MouseButtonDblClick,
                                              QEvent::KeyPress,
                                              QEvent::KeyRelease,
                                              QEvent::ShortcutOverride,
                                              QEvent::Shortcut,
                                              QEvent::InputMethod,
                                              QEvent::ContextMenu,
                                              QEvent::Wheel,
                                              QEvent::TouchBegin,
                                              QEvent::DragEnter,
                                              QEvent::Drop,
                                              QEvent::Close};
        // Painting, timers and the rest pass, which keeps the windows drawn and lets the waiting
        // loop end.
        if (!input.contains(event->type())) return false;
        event->ignore();
        return true;
    }
};

// Runs a step beside the event loop, so that the window stays alive. Failures come back to the caller.
template <typename Step>
void runBeside(Step&& step) {
    // An exception that left the thread's function would end the whole program, so it is carried
    // over and thrown again in the caller's thread.
    std::exception_ptr failure;
    const std::unique_ptr<QThread> thread(QThread::create([&] {
        try {
            step();
        } catch (...) {
            failure = std::current_exception();
        }
    }));
    QEventLoop loop;
    // The loop belongs to the calling thread, so quit() arrives as a queued event. A step that is
    // done before exec() starts still ends the loop.
    QObject::connect(thread.get(), &QThread::finished, &loop, &QEventLoop::quit);
    thread->start();
    loop.exec();
    // finished is emitted shortly before the thread has really ended, and destroying a running
    // QThread is fatal.
    thread->wait();
    if (failure) std::rethrow_exception(failure);
}

// A bin keeps a note for each thing: for Trash/files/a.txt it is Trash/info/a.txt.trashinfo. The
// path leads through "files", so that folder must still exist.
void forgetInBin(const QString& binned) {
    const QFileInfo bin(binned);
    QFile::remove(bin.path() + "/../info/" + bin.fileName() + ".trashinfo");
}

// As after a file manager that an administrator once used for the user. Qt 6.4 would try one name after the
// other for ever; 6.8 doesn't.
bool isBinLocked(const QString& path) {
    const QStorageInfo drive(path);
    const QString user = QString::number(getuid());
    QStringList bins{QStandardPaths::writableLocation(QStandardPaths::GenericDataLocation) + "/Trash"};
    // For user 1000 and a drive mounted at /data the order is /data/.Trash/1000,
    // /data/.Trash-1000, then the bin in the home. The first with an info folder is tested by
    // creating a file there; if none has one, nothing counts as locked.
    if (drive != QStorageInfo(QDir::home()))
        bins = QStringList{drive.rootPath() + "/.Trash/" + user, drive.rootPath() + "/.Trash-" + user} + bins;
    const auto bin =
        std::ranges::find_if(bins, [](const QString& bin) { return QFileInfo::exists(bin + "/info"); });
    return bin != bins.end() && !QTemporaryFile(*bin + "/info/XXXXXX").open();
}

// Qt 6.4 makes a bin in the current folder when the user's own can't be made; 6.8 doesn't. No desktop knows
// of it, so what went there comes back.
bool moveToBin(const QString& path, QString& binned) {
    // On a server or a stick a hidden bin would only fill up.
    if (basFileIO::GetDriveKind(path) != basFileIO::Fixed || isBinLocked(path)) return false;
    if (!QFile::moveToTrash(path, &binned)) return false;
    if (QDir::isAbsolutePath(binned)) return true;
    // The note goes first: its path needs "files", and rmdir below removes a folder only when it
    // is empty.
    forgetInBin(binned);
    QDir().rename(binned, path);
    for (const char* made : {"files", "info"})
        QDir().rmdir(made); // unless somebody else has files in it
    return false;
}

// On a fixed drive a failing bin is an error, and the thing stays where it is. On other drives it
// is deleted for good, even if the bin was asked for.
void remove(const QString& path, bool toRecycleBin) {
    if (toRecycleBin) {
        if (QString binned; moveToBin(path, binned)) return;
        if (basFileIO::GetDriveKind(path) == basFileIO::Fixed)
            throw Failure(Failure::DeviceError, QStringLiteral("ごみ箱へ移動できませんでした。\n") + path);
    }
    if (!(QFileInfo(path).isDir() ? Paths::removeFolder(path) : QFile::remove(path)))
        throw Failure(Failure::DeviceError, QStringLiteral("削除できませんでした。\n") + path);
}

} // namespace

namespace basShell {

// A missing path gives 0 without a message, even with showError.
int ShellOpen(const QString& path, QWidget* owner, bool showError) {
    if (!basFileExist::PathExists(path)) return 0;
    return open(QUrl::fromLocalFile(Paths::resolve(path)), owner, showError);
}

// Doesn't check whether the path exists; what can't be opened is left to the callback.
int ShellOpen(const QString& path, const std::function<void()>& failed) {
    return open(QUrl::fromLocalFile(Paths::resolve(path)), failed);
}

int OpenURL(const QString& address, QWidget* owner, bool showError) {
    // Completes what people type, such as an address without its scheme. The message below shows
    // the text as it was given.
    const QUrl url = QUrl::fromUserInput(address);
    return open(url, [owner = QPointer(owner), showError, address] {
        if (showError)
            Messages::warn(
                owner, QStringLiteral("Web ブラウザを起動し、アドレスに %1 を指定して下さい。").arg(address),
                systemTitle);
    });
}

int OpenMailTo(const QString& address, QWidget* owner, bool showError) {
    return SendMailTo(address, {}, {}, owner, showError);
}

int SendMailTo(const QString& address, const QString& subject, const QString& body, QWidget* owner,
               bool showError) {
    QString mail = QStringLiteral("mailto:") +
                   EncodeMailText(address).replace(QStringLiteral("%40"), QStringLiteral("@"));
    if (!subject.isEmpty()) mail += QStringLiteral("?subject=") + EncodeMailText(subject);
    // With both texts the mail ends in ?subject=A&body=B, with a body alone in ?body=B.
    if (!body.isEmpty())
        mail +=
            (subject.isEmpty() ? QStringLiteral("?body=") : QStringLiteral("&body=")) + EncodeMailText(body);
    // The parts are encoded already; fromEncoded takes their percent signs as they are.
    return open(QUrl::fromEncoded(mail.toLatin1()), owner, showError);
}

// Has to run before the first opening, or Qt opens things its own way and tellNext is ignored.
// Links that Qt's own widgets open come to Desktop::open as well.
void WatchDesktop() {
    for (const char* scheme : {"file", "http", "https", "mailto"})
        QDesktopServices::setUrlHandler(QString::fromLatin1(scheme), &Desktop::get(), "open");
}

// Returns nothing if the program can't be started, -1 if it crashed, otherwise its exit code.
std::optional<int> RunProgram(const QString& program, const QStringList& arguments, const QString& folder) {
    QProcess process;
    process.setProcessChannelMode(QProcess::ForwardedChannels);
    process.setWorkingDirectory(folder);
    QEventLoop loop;
    QObject::connect(&process, &QProcess::finished, &loop, &QEventLoop::quit);
    process.start(program, arguments);
    if (!process.waitForStarted(-1)) return {};
    const InputPause pause;
    // A short program may have ended while its start was awaited. Its signal is over then, and the
    // loop would never quit.
    if (process.state() != QProcess::NotRunning) loop.exec();
    return process.exitStatus() == QProcess::NormalExit ? process.exitCode() : -1;
}

void StartProgram(const QString& program, const QStringList& arguments, const std::function<void()>& failed) {
    constexpr int patience = 15000; // later it is the program itself that ended with an error
    // Without a parent: destroying a QProcess kills its program, so it must live until that has
    // ended.
    auto* process = new QProcess;
    process->setProgram(program);
    process->setArguments(arguments);
    process->setStandardInputFile(QProcess::nullDevice());
    process->setStandardOutputFile(QProcess::nullDevice());
    process->setStandardErrorFile(QProcess::nullDevice());
    // In a session of its own the program doesn't get the signals that our terminal sends, on
    // Ctrl+C for example.
    process->setChildProcessModifier([] { ::setsid(); });
    const auto end = [process, failed](bool isFailure) {
        process->deleteLater();
        if (isFailure) failed();
    };
    // Exit code 3 after two seconds calls failed, after twenty it doesn't. A program that never
    // started emits no finished signal, so end runs once: here or below.
    QObject::connect(process, &QProcess::finished, qApp, [end, limit = QDeadlineTimer(patience)](int code) {
        end(code != 0 && !limit.hasExpired());
    });
    QObject::connect(process, &QProcess::errorOccurred, qApp, [end](QProcess::ProcessError error) {
        if (error == QProcess::FailedToStart) end(true);
    });
    process->start();
}

// CR LF stands first in the pattern, so a pair counts as one break. "A", LF, "B" becomes A%0D%0AB.
QString EncodeMailText(const QString& text) {
    // Mail programs expect CR LF between lines.
    static const QRegularExpression lineBreak(QStringLiteral("\r\n|\r|\n"));
    return QString::fromLatin1(
        QUrl::toPercentEncoding(QString(text).replace(lineBreak, QStringLiteral("\r\n"))));
}

// Stops at the first failure and returns its number; what was copied before stays. Silent leaves
// out the progress window, but the question about an existing file still comes.
int ShellCopyFiles(const QStringList& files, const QString& folder, bool silent, QWidget* owner,
                   const QString& progressTitle) {
    std::unique_ptr<QProgressDialog> progress;
    if (!silent) {
        progress = std::make_unique<QProgressDialog>(QString(), QStringLiteral("キャンセル"), 0,
                                                     int(files.size()), owner);
        progress->setWindowTitle(progressTitle);
        progress->setWindowModality(Qt::ApplicationModal);
    }
    bool replaceAll = false;
    try {
        for (const QString& file : files) {
            if (progress) {
                // Looked at between files, so one that is being copied is finished first.
                if (progress->wasCanceled()) return Cancelled;
                progress->setLabelText(basFileIO::GetFileName(file));
                // A new dialog has the value -1. Three files give 0, 1 and 2, never the maximum,
                // at which the dialog would reset and hide itself. For a modal dialog setValue
                // also handles events, so a click on its button is noticed.
                progress->setValue(progress->value() < 0 ? 0 : progress->value() + 1);
            }
            const QString target = Paths::resolve(QDir(folder).filePath(basFileIO::GetFileName(file)));
            if (QFileInfo::exists(target) && !replaceAll) {
                const auto answer = Messages::show(
                    owner, {QStringLiteral("%1 は既に存在します。\n上書きしますか？")
                                .arg(QDir::toNativeSeparators(target)),
                            progressTitle, QMessageBox::Question,
                            QMessageBox::Yes | QMessageBox::YesToAll | QMessageBox::No | QMessageBox::Cancel,
                            QMessageBox::No});
                if (answer == QMessageBox::Cancel) return Cancelled;
                // A skipped file is no failure: the result can still be 0.
                if (answer == QMessageBox::No) continue;
                replaceAll = answer == QMessageBox::YesToAll;
            }
            const auto copy = [&] { Paths::copyFile(Paths::resolve(file), target); };
            if (progress)
                runBeside(copy);
            else
                copy();
        }
    } catch (...) {
        basErrTrap::ShowErrorMessage();
        return basErrTrap::CurrentFailure().number();
    }
    return 0;
}

// A failure doesn't stop the rest: if the second of three fails, the third is still deleted. The
// last failure's number is returned, and 1 for an empty list.
int ShellDeleteFiles(const QStringList& paths, bool toRecycleBin) {
    if (paths.isEmpty()) return 1;
    int result = 0;
    for (const QString& path : paths) {
        try {
            remove(Paths::resolve(path), toRecycleBin);
        } catch (const Failure& failure) {
            result = failure.number();
        }
    }
    return result;
}

void KeepInRecycleBin(const QString& path) {
    QString binned;
    // The file is moved to the bin and then linked back to its old place. Both names share one
    // content, so writing into the file in place would change the binned one too; where links
    // aren't possible, it is copied.
    if (moveToBin(path, binned) && ::link(QFile::encodeName(binned), QFile::encodeName(path)) != 0)
        Paths::copyFile(binned, path);
}

bool LacksRecycleBin(const QString& folder) {
    QTemporaryFile probe(folder + "/~binXXXXXX");
    QString binned;
    if (!probe.open()) return false; // deleting will tell why
    // The only sure test is to bin a real file. After a failure it is back in the folder, and the
    // probe's destructor deletes it.
    if (!moveToBin(probe.fileName(), binned)) return true;
    forgetInBin(binned);
    QFile::remove(binned);
    return false;
}

void ShowShellError(int code, QWidget* owner) {
    static const std::pair<int, const char*> texts[] = {
        {2, "指定されたファイルが見つかりませんでした。"},
        {3, "指定されたパスが見つかりませんでした。"},
        {5, "オペレーティングシステムによりアクセスが拒否されました。"},
        {8, "操作を行うためのメモリまたはリソースが不足しています。"},
        {11, "EXE ファイルが無効です。Win32 の EXE ではないか、EXE イメージ内にエラーがあります。"},
        {26, "共有違反が発生しました。"},
        {27, "ファイル名の関連付けが不完全または無効です。"},
        {28, "要求がタイムアウトしたので、DDE トランザクションを完了できませんでした。"},
        {29, "DDE トランザクションが失敗しました。"},
        {30, "ほかの DDE トランザクションが現在処理中なので、DDE トランザクションを完了できませんでした。"},
        {31, "指定されたファイル拡張子に関連付けられたアプリケーションがありません。"},
        {32, "指定されたダイナミックリンクライブラリ (DLL) が見つかりませんでした。"},
    };
    // A code without a text, such as 0 or 33, shows nothing.
    for (const auto& [number, text] : texts)
        if (number == code) Messages::warn(owner, QString::fromUtf8(text), systemTitle);
}

} // namespace basShell

#include "basShell.moc"
