/*
 * Stores a log as a flat list of texts, one to a row, in which the position alone tells what a
 * text is. Writing and reading must therefore change together. The log of a job and that of the
 * masters have the same file name, so each reader checks by length or first caption that it has
 * its own kind; the check before saving tries both to find out whose backup lies in a folder.
 */
#include "BackupLog.h"

#include "Dates.h"
#include "Failure.h"
#include "Paths.h"
#include "QuotedRecords.h"
#include "Text.h"

#include <QDateTime>
#include <QFileInfo>

using namespace QuotedRecords;

static const QString whenCaption = "バックアップ実行日時";
static const QString sizeCaption = "バックアップデータ容量";

static QString today() {
    return Dates::format(QDate::currentDate(), "ggge年m月d日");
}

static QString now() {
    return QTime::currentTime().toString("hh:mm");
}

// Both texts must parse, else the user reads that the moment is unknown. One-digit hours and
// minutes are accepted as well.
static QString momentOf(const QString& date, const QString& time) {
    const bool isKnown = Dates::parse(date).isValid() && QTime::fromString(time, "h:m").isValid();
    return isKnown ? date + u' ' + time : QString("(不明)");
}

static void writeItems(const QStringList& items, const QString& folder) {
    Rows rows;
    for (const QString& item : items)
        rows << QStringList{item};
    Paths::writeFile(folder + u'/' + BackupLog::fileName, toFile(rows, Own));
}

// Lines and commas part them alike.
static QStringList readItems(const QString& path) {
    // A path that is no file gives an empty list, which both readers answer with nothing.
    QStringList items;
    if (!QFileInfo(path).isFile()) return items;
    for (const QStringList& row : fromFile(Paths::readFile(path), Own))
        items += row;
    return items;
}

void BackupLog::setNow() {
    date = today();
    time = now();
}

QString BackupLog::when() const {
    return momentOf(date, time);
}

// The order is the format: read() takes the folder from item 6, the size from item 20 and the
// files from item 22 on, counted from 0. An item added in between would shift all that follow.
void BackupLog::write(const QString& mediumFolder) const {
    QStringList items{"ログファイル形式",
                      version,
                      "現在のディスク枚数",
                      QString::number(medium),
                      "ディスク総枚数",
                      QString::number(media),
                      folder,
                      heading,
                      nameCaption,
                      name,
                      placeCaption,
                      place,
                      beginCaption,
                      begin,
                      endCaption,
                      end,
                      whenCaption,
                      date,
                      time,
                      sizeCaption,
                      size,
                      "ファイルリスト"};
    for (const QString& file : files)
        items << Paths::toStored(file);
    writeItems(items, mediumFolder);
}

std::optional<BackupLog> BackupLog::read(const QString& path) {
    const QStringList items = readItems(path);
    constexpr int beforeFiles = 22;
    // Item 20 is the last one needed, so 21 are enough: a log may end before the caption of the
    // file list, and then has no files.
    if (items.size() < beforeFiles - 1) return {};
    // Items 16 and 19 are fixed captions and are passed over. A medium number that is no number
    // becomes 0.
    BackupLog log{.version = items[1],
                  .medium = items[3].toInt(),
                  .media = items[5].toInt(),
                  .folder = items[6],
                  .heading = items[7],
                  .nameCaption = items[8],
                  .name = items[9],
                  .placeCaption = items[10],
                  .place = items[11],
                  .beginCaption = items[12],
                  .begin = items[13],
                  .endCaption = items[14],
                  .end = items[15],
                  .date = items[17],
                  .time = items[18],
                  .size = items[20],
                  .files = {}};
    for (const QString& file : items.mid(beforeFiles))
        log.files << Paths::toNative(file);
    return log;
}

QString MasterLog::when() const {
    return momentOf(date, time);
}

void MasterLog::write(const QString& folder) const {
    // The moment of writing goes in, not what the fields date and time hold.
    writeItems({whenCaption, today(), now(), sizeCaption, size}, folder);
}

std::optional<MasterLog> MasterLog::read(const QString& path) {
    const QStringList items = readItems(path);
    // A job's log begins with another caption, so it isn't taken for one of the masters.
    if (items.size() < 5 || items[0] != whenCaption) return {};
    return MasterLog{items[1], items[2], items[4]};
}

QString whyLogMustStay(const QString& folder, const QString& job) {
    const QString path = Paths::resolve(folder + u'/' + BackupLog::fileName);
    QString owner;
    attempt([&] {
        // The log of the same job may be replaced, so it leaves the owner empty. Without a job the
        // name compared is empty, and a log that names a folder stands in the way.
        if (const auto log = BackupLog::read(path))
            owner = log->folder.toLower() == asInLog(job) ? QString() : u'\'' + log->folder + u'\'';
        else if (!job.isEmpty() && MasterLog::read(path))
            owner = "マスタデータ";
    });
    if (owner.isEmpty()) return {};
    return QString("保存先には、%1 のバックアップデータがあります。\n"
                   "同じフォルダに保存すると、そのデータを復元できなくなります。\n"
                   "別のフォルダを選択してください。")
        .arg(owner);
}

QString asInLog(const QString& name) {
    // The name takes the same way through the code page as the texts of a log, so both sides lose
    // the same characters before they are compared.
    return Text::fromCp932(Text::toCp932(name)).toLower();
}
