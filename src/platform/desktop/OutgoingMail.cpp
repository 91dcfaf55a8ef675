#include "OutgoingMail.h"

#include "Failure.h"
#include "Messages.h"
#include "Paths.h"
#include "basShell.h"
#include "basTempPath.h"

#include <QDateTime>
#include <QDir>
#include <QFileInfo>
#include <QPointer>
#include <QRegularExpression>
#include <QTemporaryDir>
#include <QWidget>

#include <algorithm>

static const QString copiesName = QStringLiteral("mail-");

// What xdg-email makes of a text: all but these is written in hexadecimal digits, line ends in two.
static qsizetype encodedSize(const QString& text) {
    qsizetype size = 0;
    for (const char c : text.toUtf8()) {
        const bool isPlain = (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') ||
                             QByteArrayView("@.-\\/").contains(c);
        size += isPlain ? 1 : c == '\n' ? 6 : 3;
    }
    return size;
}

// On the way to some programs a backslash begins a command: it could tear lines, or attach any file.
static QString withoutCommands(const QString& text) {
    return QString(text).replace(u'\\', u'＼');
}

double OutgoingMail::fullness() const {
    constexpr double limit = 128 * 1024 - 100; // of one argument, without the words between the parts
    qsizetype attached = 0;
    for (const QString& file : files)
        attached += encodedSize(QFileInfo(file).canonicalFilePath()) + 8; // "attach=" and "&"
    // On their way to some programs the names of files get longer for a while.
    return std::max(double(encodedSize(address) + encodedSize(withoutCommands(text)) + attached),
                    double(attached) * 4 / 3) /
           limit;
}

// Without anything that a mail program, or a script on the way to it, could take for more than an address.
static bool isPlainAddress(const QString& address) {
    static const QRegularExpression plain(
        QStringLiteral("\\A[A-Za-z0-9_][A-Za-z0-9_.+-]*@[A-Za-z0-9-]+(\\.[A-Za-z0-9-]+)*\\z"));
    return plain.match(address).hasMatch();
}

// Mail programs read a file when the mail is sent, perhaps long after this program has ended: a copy stays
// for a day.
static void removeOldCopies(const QDir& folder) {
    for (const QFileInfo& copies : folder.entryInfoList({copiesName + u'*'}, QDir::Dirs))
        if (copies.lastModified() < QDateTime::currentDateTime().addDays(-1))
            QDir(copies.filePath()).removeRecursively();
}

// Some programs get the files as a list with commas, in quotes: where a path has such marks, a copy without
// them takes the file's place.
static QStringList withPlainPaths(const QStringList& files) {
    static const QRegularExpression marks(QStringLiteral("[,'\"\\\\]"));
    const QString place = basTempPath::GetTempFolder();
    removeOldCopies(QDir(place));
    QString folder;
    QStringList result;
    for (const QString& file : files) {
        if (!QFileInfo(file).canonicalFilePath().contains(marks)) {
            result << file;
            continue;
        }
        if (folder.isEmpty()) {
            QTemporaryDir made(place + copiesName);
            if (!made.isValid()) throw Failure(Failure::AccessDenied, made.errorString());
            made.setAutoRemove(false);
            folder = made.path();
        }
        // Several files may have one name: each copy has a folder of its own.
        const QString own = folder + u'/' + QString::number(result.size() + 1);
        if (!QDir().mkpath(own)) throw Failure::fromErrno(EACCES, own);
        result << own + u'/' + QFileInfo(file).fileName().replace(marks, QStringLiteral("_"));
        Paths::copyFile(file, result.last(), Paths::Durability::Cached);
    }
    return result;
}

void OutgoingMail::send(QWidget* owner) const {
    QStringList arguments{QStringLiteral("xdg-email"), QStringLiteral("--utf8"), QStringLiteral("--body"),
                          withoutCommands(text)};
    // On KDE xdg-email 1.1 and 1.2 give Thunderbird a mail without its files, or don't find it.
    if (qgetenv("XDG_CURRENT_DESKTOP") == "KDE")
        arguments.prepend(QStringLiteral("XDG_CURRENT_DESKTOP=X-Generic"));
    for (const QString& file : withPlainPaths(files))
        arguments << QStringLiteral("--attach") << file;
    if (isPlainAddress(address)) arguments << address;
    basShell::StartProgram(QStringLiteral("env"), arguments, [owner = QPointer(owner)] {
        Messages::warn(
            owner,
            "メール ソフトを起動できませんでした。\n"
            "メール ソフトがインストールされ、既定のメール ソフトに設定されているか確認してください。",
            "メール送信");
    });
}
