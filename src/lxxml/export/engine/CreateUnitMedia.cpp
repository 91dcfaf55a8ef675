// The filling of the media.
#include "CreateUnit.h"
#include "DiscPrompts.h"
#include "Failure.h"
#include "Images.h"
#include "Paths.h"
#include "Progress.h"
#include "SaveFolder.h"

#include <QElapsedTimer>
#include <QFileInfo>

#include <fcntl.h>
using namespace std::chrono_literals;

static const QString copying = "ファイルをコピーしています。";
static const QString waiting = "ディスクへの書き込みが終わるのを待っています...";

void CreateUnit::write(Disk& disk) {
    step(0, copying);
    if (m_isRemovable) {
        if (disk.Number > 1) insertDisc(disk.Number);
        disk.Path = SaveFolder;
    } else if (!DataCheck) {
        requireSpace(disk);
    }
    makeFolders(disk);

    QElapsedTimer sinceFlush;
    sinceFlush.start();
    // Whatever the index file stands for is on the disc before it.
    for (qsizetype done = 0; done < disk.Files.size(); ++done) {
        const CFile& file = disk.Files[done];
        if (file.isFolder()) continue;
        if (done + 1 == disk.Files.size()) {
            requireJob();
            waitForDrive(disk.Path);
        }
        step(double(done) / double(disk.Files.size()), copying, basFileIO::GetFileName(file.FileName));
        copy(file, disk.Path + '/' + file.FileName);
        if (sinceFlush.elapsed() < 200) continue;
        keepWriting(disk.Path);
        sinceFlush.start();
    }
    waitForDrive(disk.Path);
}

// All at the beginning: after a disc was pulled out, its files must not go to the disk below its place.
void CreateUnit::makeFolders(const Disk& disk) {
    for (const QString& folder : disk.Folders()) {
        const QString path = folder == u"." ? disk.Path : disk.Path + '/' + folder;
        if (!basFileIO::CreateFolderPath(path))
            throw Failure(Failure::DeviceError, QString("フォルダ '%1' の作成に失敗しました。").arg(path));
    }
}

// A photo that can't be read is named, and the others follow. A medium that can't be written is given up, and
// so is everything when the job's disk is gone.
void CreateUnit::copy(const CFile& file, const QString& target) {
    const bool isCommon = file.Category != 0 || file.How == CFile::Text;
    try {
        switch (file.How) {
        case CFile::Copy:
            // Another program may have deleted the photo and given its name to a new one.
            if (!isCommon && QFileInfo(file.SrcFileName).size() != file.FileLen)
                throw Failure(Failure::FileNotFound, "提出データの作成中に変更されました。");
            Paths::copyFile(file.SrcFileName, target, Paths::Durability::Cached);
            if (!isCommon) m_lastPhoto = file.SrcFileName;
            break;
        case CFile::Text:
            Paths::writeFile(target, file.Content, Paths::Durability::Cached);
            break;
        case CFile::Bitmap:
            Images::convertToBitmap(file.SrcFileName, target);
            break;
        }
    } catch (const Failure& failure) {
        const QString reason = failure.description().section(u'\n', 0, 0);
        if (isCommon || failure.number() == Failure::DiskFull ||
            !basFileIO::IsFolderWritable(QFileInfo(target).path()))
            throw Failure(failure.number(),
                          QString("ファイル '%1' のコピーに失敗しました。%2").arg(target, reason));
        requireJob();
        log(QString("ファイル '%1' を読み込めませんでした。%2").arg(file.SrcFileName, reason));
    }
}

// A disk that was pulled out may live on in the system's memory. So a photo that could be read before is read
// again, from the disk itself.
static bool isStillReadable(const QString& path) {
    QFile file(path);
    if (!file.open(QIODevice::ReadOnly | QIODevice::Unbuffered)) return false;
    posix_fadvise(file.handle(), 0, 0, POSIX_FADV_DONTNEED);
    char byte = 0;
    return file.read(&byte, 1) >= 0;
}

void CreateUnit::requireJob() const {
    if (QFileInfo::exists(DatabaseFile) && (m_lastPhoto.isEmpty() || isStillReadable(m_lastPhoto))) return;
    throw Failure(Failure::PathNotFound,
                  QString("提出するデータのディスクを読み込めなくなりました。(%1)\n"
                          "ディスクの接続を確認して、提出データを作成し直してください。")
                      .arg(QFileInfo(DatabaseFile).path()));
}

// Beside this thread the drive writes what was copied so far, so that little is left to wait for.
void CreateUnit::keepWriting(const QString& folder) {
    if (DataCheck) return;
    if (m_writing.valid()) {
        if (m_writing.wait_for(0s) != std::future_status::ready) return;
        m_writing.get();
    }
    m_writing = std::async(std::launch::async, [folder] { Paths::flushDrive(folder); });
}

// A slow disc takes its time; whoever waits for it lets the windows live.
bool CreateUnit::isWriting() const {
    return m_writing.valid() && m_writing.wait_for(20ms) != std::future_status::ready;
}

void CreateUnit::waitForDrive(const QString& folder) {
    step(1, copying, waiting);
    while (isWriting())
        step(1);
    keepWriting(folder);
    while (isWriting())
        step(1);
    if (m_writing.valid()) m_writing.get();
}

// What is on its way to the drive can't be called back, whatever ended the export.
void CreateUnit::letDriveFinish() {
    while (isWriting())
        m_progress->step(1, copying, waiting);
}

void CreateUnit::requireSpace(const Disk& first) {
    qint64 needed = 0;
    for (const Disk& disk : m_disks)
        if (disk.Number >= first.Number) needed += disk.TotalSize();
    while (TargetDrive->freeSpace(SaveFolder) < needed) {
        const auto answer = m_prompts->decide("ディスクの空き容量が足りません。", false);
        if (answer == DiscPrompts::Answer::Ignore) return;
        if (answer == DiscPrompts::Answer::GiveUp) throw Failure(Failure::DialogCancelled);
    }
}

// --- discs that the user changes ---------------------------------------------------------------------------

// The next disc may appear in another place than the one before.
void CreateUnit::insertDisc(int number) {
    const QString message = number == 1
                                ? QString("'1 枚目' のディスクを挿入して下さい。\n"
                                          "準備ができたら [続行] をクリックしてください。")
                                : QString("新しいメディアを挿入して [続行] をクリックしてください。\n\n"
                                          "メディアは '%1 枚目'  になります。")
                                      .arg(number);
    for (;;) {
        if (!m_prompts->insertDisc(message, DiscPrompts::Use::Write, SaveFolder))
            throw Failure(Failure::DialogCancelled);
        const QString fault = faultOfDisc(number);
        if (fault.isEmpty()) return;
        m_prompts->refuseDisc(fault);
    }
}

// Beside its content a file takes what the file system notes about it: FAT 32 to 300 bytes, NTFS 1 KB, UDF a
// sector of 2 KB.
FileSpace CreateUnit::spaceOfDisc() const {
    return {.sector = TargetDrive->unit(SaveFolder), .entry = 2560};
}

// The folders take sectors, too. Besides, an empty disc isn't quite: it has tables, and other systems leave
// their own files on it.
static constexpr int folderSectors = 5;

qint64 CreateUnit::roomOf(qint64 size) const {
    return size - size / 200 - qint64(folderSectors + 3) * m_space.sector;
}

// Of the disc that is in, which may have larger sectors than the one before. The first one is planned by its
// size.
bool CreateUnit::hasRoomFor(int number) const {
    if (number > m_disks.size()) return true;
    Disk disk = m_disks[number - 1];
    disk.Space = spaceOfDisc();
    const qint64 folders = std::max<qint64>(folderSectors, disk.Folders().size());
    return disk.TotalSize() + folders * disk.Space.sector <= TargetDrive->freeSpace(SaveFolder);
}

QString CreateUnit::faultOfDisc(int number) const {
    if (!TargetDrive->isRemovable(SaveFolder)) return "ドライブの準備ができていません。";
    if (QFileInfo::exists(SaveFolder + '/' + m_top)) // the disc before, which is still in
        return "このディスクには、すでに提出データが存在しています。別のディスクを挿入してください。";
    if (const QString fault = ::SaveFolder::faultOf(SaveFolder); !fault.isEmpty()) return fault;
    if (!hasRoomFor(number)) return "ディスクの空き容量が足りません。別のディスクを挿入してください。";
    if (!basFileIO::CreateFolderPath(SaveFolder) || !basFileIO::IsFolderWritable(SaveFolder))
        return "ディスクに書き込みできません。\n\n"
               "書き込み保護されている場合は、書き込み可能な状態にしてディスクを挿入し直してください。";
    return {};
}
