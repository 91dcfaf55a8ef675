/*
 * Asks QStandardPaths for the folders; MakeDocumentsFolder also adds an entry to user-dirs.dirs,
 * unless one is there.
 */
#include "basGetSpecialFolder.h"

#include <QDir>
#include <QFile>
#include <QStandardPaths>

QString basGetSpecialFolder::GetSpecialFolder(Folder folder) {
    return QStandardPaths::writableLocation(folder == CSIDL_PERSONAL ? QStandardPaths::DocumentsLocation
                                                                     : QStandardPaths::DesktopLocation);
}

void basGetSpecialFolder::MakeDocumentsFolder() {
    const QString documents = GetSpecialFolder(CSIDL_PERSONAL);
    const QString home = QDir::homePath();
    // The entry is written relative to $HOME, so a folder outside it, or home itself, is passed
    // over.
    if (!documents.startsWith(home + u'/') || !QDir().mkpath(documents)) return;

    const QString settings = QStandardPaths::writableLocation(QStandardPaths::GenericConfigLocation);
    QFile folders(settings + QStringLiteral("/user-dirs.dirs"));
    if (!QDir().mkpath(settings) || !folders.open(QFile::ReadWrite)) return;
    const QByteArray noted = folders.readAll();
    if (noted.contains("XDG_DOCUMENTS_DIR=")) return;
    if (!noted.isEmpty() && !noted.endsWith('\n')) folders.write("\n");
    // Appends, as readAll left the position at the end: "/home/u/Documents" is noted as
    // "$HOME/Documents".
    folders.write("XDG_DOCUMENTS_DIR=\"$HOME" + documents.mid(home.size()).toUtf8() + "\"\n");
}
