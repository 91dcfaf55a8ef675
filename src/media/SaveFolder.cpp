/*
 * Suggests, checks and creates the folder that something is saved into. usualPlace() and
 * freeName() give a first suggestion, and cleaned() tidies what the user typed. prepare() has
 * faultOf() check the folder, shows the fault if there is one, and asks before it creates
 * anything. Own adds a memory of the folder it created, so that an unused one can be removed
 * again.
 */
#include "SaveFolder.h"

#include "Drive.h"
#include "Messages.h"
#include "Paths.h"
#include "basFileIO.h"
#include "basGetSpecialFolder.h"

#include <QDir>
#include <QRegularExpression>

// A file of that name takes the place too, and hidden entries count. Only at the root of a drive
// are the system's own entries left out.
static bool isTaken(const QString& folder) {
    const QFileInfo info(folder);
    if (!info.isDir()) return info.exists();
    const auto all = QDir::AllEntries | QDir::Hidden | QDir::System | QDir::NoDotAndDotDot;
    QStringList names = QDir(folder).entryList(all);
    if (basFileIO::IsRootPath(folder)) names.removeIf(Drive::isOfSystem);
    return !names.isEmpty();
}

// Deleted files would go along with the medium.
static QString faultOfBin(const QString& drive) {
    if (!basFileIO::IsRootPath(drive) || !Drive::hasDeletedFiles(drive)) return {};
    return "保存先のドライブのごみ箱に、削除したファイルが残っています。\nごみ箱を空にしてください。";
}

QString SaveFolder::usualPlace(const QString& before) {
    for (const QString& place :
         {before, basGetSpecialFolder::GetSpecialFolder(basGetSpecialFolder::CSIDL_PERSONAL),
          QDir::homePath()})
        if (basFileIO::AnswersInTime(place) && basFileIO::IsFolderWritable(place)) return place;
    return QDir::tempPath();
}

QString SaveFolder::freeName(const QString& place, const QString& name, const QString& separator, Free kind) {
    const auto isFree = [kind](const QString& folder) {
        return kind == Free::UnusedOrEmpty ? !isTaken(folder) : !QFileInfo::exists(folder);
    };
    const QString first = QDir(place).filePath(name);
    QString folder = first;
    // For "A" and the separator "_" it tries A, A_1, A_2 and so on; the search ends at A_100, used
    // or not.
    for (int number = 1; number <= 100 && !isFree(folder); ++number)
        folder = first + separator + QString::number(number);
    return folder;
}

QString SaveFolder::cleaned(const QString& text) {
    const QString folder = text.trimmed();
    // Anything but an absolute path is left for faultOf() to refuse.
    if (!folder.startsWith(u'/')) return basFileIO::RemoveBackslash(folder);
    const QString path = QDir::cleanPath(folder);
    return path.contains(u'\\') ? path : Paths::resolve(path); // whatever letters the user typed
}

// What isn't there yet. The path to it may hold other letters: that of a desktop's share does.
static QString newPartOf(const QString& folder) {
    // Climbs until something exists, at the latest "/". With /home/a present, /home/a/x:1 yields
    // "/x:1", so only the new part is searched for forbidden letters. A relative path yields
    // nothing and gets its own message.
    QString present = folder;
    while (present.startsWith(u'/') && !QFileInfo::exists(present))
        present = QFileInfo(present).path();
    return folder.mid(present.size());
}

// The part is what has to be free within the folder: a name below it, the folder itself when
// empty, or no check at all for "nothing". The first fault found is the one returned, and contents
// are listed only once the drive is ready.
QString SaveFolder::faultOf(const QString& folder, const QString& part) {
    static const QRegularExpression forbidden(R"([\\:,;*"<>|])");
    if (folder.isEmpty()) return "フォルダ名が入力されていません。";
    if (newPartOf(folder).contains(forbidden))
        return "フォルダ名には次の文字は使えません。\n \\ / : , ; * \" < > |";
    if (!folder.startsWith(u'/')) return folder + " は有効なフォルダではありません。";
    if (!basFileIO::IsDriveReady(folder)) return "ドライブの準備ができていません。";
    if (part != nothing && isTaken(QDir(folder).filePath(part)))
        return (part.isEmpty() ? "指定したフォルダ" : QDir(folder).filePath(part) + ' ') +
               "にはファイル/フォルダが存在しています。\nフォルダの中は空でないといけません。";
    return part.isEmpty() ? faultOfBin(folder) : QString();
}

// True means that the folder existed and is writable, or has just been created. The owner must not
// be null, as its title is used for the messages.
bool SaveFolder::prepare(const QString& folder, QWidget* owner, const QString& part) {
    const QString title = owner->windowTitle();
    // Returns false so that a failed check can warn and end the method in one expression.
    const auto refuse = [&](const QString& fault) {
        Messages::warn(owner, fault, title);
        return false;
    };
    if (const QString fault = faultOf(folder, part); !fault.isEmpty()) return refuse(fault);
    if (QFileInfo::exists(folder))
        return basFileIO::IsFolderWritable(folder) ||
               refuse(
                   QString("'%1' に書き込むことができません。\n書き込みのできるフォルダを選択してください。")
                       .arg(folder));
    if (!Messages::ask(owner, QString("'%1' は存在しません。\n\n新しくフォルダを作成しますか?").arg(folder),
                       title, QMessageBox::Yes, QMessageBox::Warning))
        return false;
    return basFileIO::CreateFolderPath(folder) || refuse("フォルダを作成できませんでした。");
}

bool SaveFolder::Own::prepare(const QString& folder, QWidget* owner) {
    // The user chose another folder, so the one made for the earlier choice goes first, even if
    // the new one is then refused.
    if (folder != m_made) leave();
    // Has to be asked before prepare(), which may create the folder. When the same one is prepared
    // again it is no longer new, and m_made keeps it.
    const bool isNew = !QFileInfo::exists(folder);
    if (!SaveFolder::prepare(folder, owner)) return false;
    if (isNew) m_made = folder;
    return true;
}

void SaveFolder::Own::leave() {
    if (!m_made.isEmpty()) QDir().rmdir(m_made); // which leaves one that holds something
    // Forgotten even if it couldn't be removed: a folder with something in it is left alone from
    // then on.
    m_made.clear();
}
