/*
 * Copies the master files and the user's layouts to a backup folder and back, and works out the
 * space they take. copyOut() takes whatever allFiles() lets through, while bringBack() takes only
 * files that match the patterns of the chosen items(). Both leave the loop to copyAll() and give
 * it their own function for a single file; the masters in the subfolder Folder get a call of their
 * own, as they have another base folder. A file that fails doesn't end the run but adds a line to
 * the returned list.
 */
#include "MasterBackup.h"

#include "BackupLog.h"
#include "ChangedFiles.h"
#include "DatabaseNames.h"
#include "Failure.h"
#include "MasterFiles.h"
#include "Paths.h"
#include "Progress.h"
#include "basErrTrap.h"
#include "basFileIO.h"
#include "basFileTime.h"
#include "mdlLX6App.h"

#include <QDir>
#include <QFile>
#include <QFileInfo>

#include <functional>

const QList<MasterBackup::Item>& MasterBackup::items() {
    static const QList<Item> all{
        {"マスタ編集 (工事・業務情報)(&C)", "KojiInfo.dat DsgnInfo.dat",
         "工事情報（業務情報）を入力する際の入力候補の一覧です。「対象水系路線名」や「請負者名」などの入力候"
         "補が"
         "登録されています。",
         "【確認方法】「ツール」メニュー → 「マスタ編集」をクリック"},
        {"マスタ編集 (写真情報)(&P)", "PicInfo.dat",
         "写真情報を入力する際の入力候補の一覧です。「写真タイトル」や「撮影箇所」などの入力候補が登録されて"
         "います。",
         "【確認方法】「ツール」メニュー → 「マスタ編集」をクリック"},
        {"アルバム編集のユーザー定義レイアウト(&A)", "DSGNUSR.LXD",
         "アルバム編集でお客様が作成されたレイアウトです。",
         "【確認方法】「ツール」メニュー → 「オプション」 → 「レイアウト」をクリック"},
        {"サムネイル印刷のユーザー定義レイアウト(&U)", "LXTHM???.thm",
         "サムネイル印刷でお客様が作成されたレイアウトです。",
         "【確認方法】「ファイル」メニュー → 「サムネイル印刷」 → 「ページ設定」 → "
         "「基本設定」タブをクリック"},
        {"新土木積算大系データ(&T)", "Taikei.dat", "お客様が更新された新土木工事積算大系データの内容です。",
         "【確認方法】「写真一覧」メニュー → 「新土木工事積算大系の追加」 → "
         "表示されたダイアログの「更新」ボタンから"
         "大系データを取り込んだことがあるか。"},
        {"登録フォルダの構成(&R)", "Registf.dat", "お客様が編集された登録フォルダの構成です。",
         "【確認方法】「写真一覧」メニュー → 「フォルダの一括追加」 → 表示されたダイアログ２ページ目の"
         "「登録フォルダの編集」をクリック"},
        {"工種区分フォルダ (写真大分類、写真区分、工種、種別、細別)(&K)", "Folder.dat",
         "お客様が編集された工種区分フォルダの内容です。",
         "【確認方法】「ツール」メニュー → 「工種区分フォルダの編集」 → "
         "「写真-大分類」、「写真区分」などをクリック"},
    };
    return all;
}

QStringList MasterBackup::contents() {
    return {"【マスター編集データ】\n工事情報や写真情報を編集する際の入力候補（写真タイトルなど）が登録された"
            "データです。",
            "【アルバム印刷のレイアウト】\nアルバム印刷でお客様が作成されたレイアウトです。",
            "【サムネイル印刷のレイアウト】\nサムネイル印刷でお客様が作成されたレイアウトです。"};
}

QStringList MasterBackup::filesOf(const Item& item, const QString& folder) {
    const QStringList names = QString(item.files).split(u' ');
    // An empty path would make QDir list the current directory, hence the check. The patterns
    // match without regard to case, so KOJIINFO.DAT is found too.
    return folder.isEmpty() ? QStringList() : QDir(folder).entryList(names, QDir::Files, QDir::Name);
}

QString MasterBackup::placeIn(const QString& folder) {
    // The folder itself goes before its Data subfolder, and a single file of any item is enough.
    // The result is empty when neither has one.
    for (const QString& place : {folder, Paths::resolve(folder + "/Data")})
        for (const Item& item : items())
            if (!filesOf(item, place).isEmpty()) return place;
    return {};
}

// Locks and unfinished changes of databases aren't masters.
static QFileInfoList allFiles(const QString& folder) {
    QFileInfoList files = QDir(folder).entryInfoList(QDir::Files, QDir::Name);
    // The log is left out as well, since spaceOf() may be given a folder that holds a backup.
    files.removeIf([](const QFileInfo& file) {
        return file.suffix().compare("ldb", Qt::CaseInsensitive) == 0 ||
               DatabaseNames::staysBehind(file.fileName()) ||
               file.fileName().compare(BackupLog::fileName, Qt::CaseInsensitive) == 0;
    });
    return files;
}

// Further masters of folder names, of which the user may have put one in use and edited it. Their folder lies
// in that of the programs, and so it does in a backup.
static QStringList furtherMasters(const QString& folder) {
    QStringList names =
        QDir(Paths::resolve(folder + "/Folder")).entryList({"*.dat"}, QDir::Files, QDir::Name);
    // With the prefix the names are relative to the folder passed in, so copyAll() can use them
    // for source and target alike.
    for (QString& name : names)
        name.prepend("Folder/");
    return names;
}

static qint64 spaceOfAll(const QString& masters, const QString& folder) {
    QFileInfoList files = allFiles(masters);
    for (const QString& name : furtherMasters(folder))
        files << QFileInfo(Paths::resolve(folder + u'/' + name));
    qint64 space = 0;
    // Each file is counted in whole units of 4096 bytes: one of 5000 bytes takes 8192. Many small
    // files therefore need more than the sum of their sizes.
    for (const QFileInfo& file : std::as_const(files))
        space += basFileIO::RoundUpToUnit(file.size(), 4096);
    return space;
}

qint64 MasterBackup::spaceNeeded() {
    return spaceOfAll(mdlLX6App::GetMasterFolder(), mdlLX6App::GetAppPath());
}

// An old install folder has them beside its masters.
static QString furtherPlace(const QString& masters) {
    // For /old/Data without masters in /old/Data/Folder the answer is /old. If the folder has such
    // masters itself, or isn't called Data, it is the answer.
    const QFileInfo folder(masters);
    const bool isOfInstallation = folder.fileName().compare("Data", Qt::CaseInsensitive) == 0;
    return furtherMasters(masters).isEmpty() && isOfInstallation ? folder.path() : masters;
}

qint64 MasterBackup::spaceOf(const QString& folder) {
    return spaceOfAll(folder, furtherPlace(folder));
}

// False when the file is damaged, but better than what was there.
using Copy = std::function<bool(const QString& from, const QString& to)>;

// When the user cancels, the faults so far come back just as after a full run, so a caller that
// needs to know has to ask progress itself.
static QStringList copyAll(const QStringList& names, const QString& from, const QString& to, const Copy& copy,
                           Progress& progress) {
    QStringList faults;
    for (qsizetype done = 0; done < names.size(); ++done) {
        // Only name is a reference here; source is a string of its own.
        const QString &name = names[done], source = Paths::resolve(from + u'/' + name);
        // The step comes before the file, so four files report 0, 0.25, 0.5 and 0.75. The end is
        // left to the caller.
        if (!progress.step(double(done) / double(names.size()), "ファイルをコピーしています・・・", name))
            break;
        const QString target = Paths::resolve(to + u'/' + name);
        try {
            // Stands before the folder is created, so that nothing is made outside the target.
            // Being inside the try, a refusal costs only this one file.
            Paths::requireInside(to, target);
            basFileIO::CreateFolderPath(QFileInfo(target).path()); // else copying tells what is wrong
            if (!copy(source, target))
                faults << QString("ファイル '%1' は壊れていますが、ほかにないため、そのままコピーしました。")
                              .arg(name);
        } catch (...) {
            // Only the first line of the description is taken, which keeps each fault short in the
            // list.
            faults << QString("ファイル名 '%1' のコピーに失敗しました。%2")
                          .arg(name, basErrTrap::CurrentFailure().description().section(u'\n', 0, 0));
        }
    }
    return faults;
}

QStringList MasterBackup::copyOut(const QString& folder, Progress& progress) {
    const QString masters = mdlLX6App::GetMasterFolder(), programs = mdlLX6App::GetAppPath();
    QStringList names;
    for (const QFileInfo& file : allFiles(masters))
        names << file.fileName();
    // An unchanged file counts as a success and isn't written again. A damaged database gets a
    // hint at the restore added to its message; other failures go on as they are.
    const auto copyChanged = [](const QString& from, const QString& to) {
        try {
            return !ChangedFiles::isChanged(from, to) || ChangedFiles::copy(from, to);
        } catch (const Failure& failure) {
            if (failure.number() != Failure::DatabaseDamaged) throw;
            throw Failure(failure.number(),
                          failure.description() + "「マスタデータの復元」で元に戻すことができます。");
        }
    };
    // The log goes first and is written again only after the last step. A run that is cancelled in
    // between leaves a folder without a log, which can't pass for a finished backup.
    QFile::remove(Paths::resolve(folder + u'/' + BackupLog::fileName)); // of the backup that stood here
    PartProgress first(progress, 0, 0.7), second(progress, 0.7, 1);
    const QStringList faults = copyAll(names, masters, folder, copyChanged, first) +
                               copyAll(furtherMasters(programs), programs, folder, copyChanged, second);
    if (!progress.step(1, {}, {})) return faults;
    MasterLog{.date = {}, .time = {}, .size = "約 " + basFileIO::FormatFileSize(spaceNeeded())}.write(folder);
    // Comes after the log, so that the log is covered too.
    Paths::flushDrive(folder);
    return faults;
}

QStringList MasterBackup::bringBack(const QString& folder, const QList<Item>& items, Progress& progress) {
    // The names come from what the folder really holds, so a chosen item that the backup lacks is
    // passed over without a fault.
    QStringList names;
    for (const Item& item : items)
        names += filesOf(item, folder);
    // The further masters come along only when Folder.dat is both chosen and in the backup.
    const bool withFolderNames = names.contains("Folder.dat", Qt::CaseInsensitive);
    // Also what looks unchanged: a failing disk damages files without changing their times.
    const auto put = [](const QString& from, const QString& to) {
        const bool isSound = MasterFiles::put(from, to);
        // The times are set after the contents, as writing the file would replace them. If the
        // source's times can't be read, the file keeps its new ones.
        if (const auto times = basFileTime::GetFileTimes(from)) basFileTime::SetFileTimes(to, *times);
        return isSound;
    };
    // May be the parent of the folder with the other masters, so it is used as the source of the
    // second call only.
    const QString further = furtherPlace(folder);
    PartProgress first(progress, 0, 0.7), second(progress, 0.7, 1);
    return copyAll(names, folder, mdlLX6App::GetMasterFolder(), put, first) +
           copyAll(withFolderNames ? furtherMasters(further) : QStringList(), further,
                   mdlLX6App::GetAppPath(), put, second);
}
