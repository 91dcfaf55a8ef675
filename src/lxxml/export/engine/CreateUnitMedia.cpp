// The filling of the media.
#include "CreateUnit.h"
#include "DiscPrompts.h"
#include "Failure.h"
#include "Paths.h"
#include "Progress.h"

#include <QElapsedTimer>
#include <QFileInfo>
#include <QSet>
using namespace std::chrono_literals;

static const QString copying = "ファイルをコピーしています。";
static const QString waiting = "ディスクへの書き込みが終わるのを待っています...";

void CreateUnit::write(Disk& disk) {
    step(0, copying);
    if (m_isRemovable) {
        if (disk.Number > 1) insertDisc(disk.Number, disk.TotalSize());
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
        if (file.SrcFileName.isEmpty()) continue;
        if (done + 1 == disk.Files.size()) waitForDrive(disk.Path);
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
    QSet<QString> folders;
    for (const CFile& file : disk.Files)
        folders << (file.SrcFileName.isEmpty() ? file.FileName : QFileInfo(file.FileName).path());
    for (const QString& folder : std::as_const(folders)) {
        const QString path = folder == u"." ? disk.Path : disk.Path + '/' + folder;
        if (!basFileIO::CreateFolderPath(path))
            throw Failure(Failure::AccessDenied, QString("フォルダ '%1' の作成に失敗しました。").arg(path));
    }
}

// A photo that can't be read is named, and the others follow. A medium that can't be written is given up.
void CreateUnit::copy(const CFile& file, const QString& target) {
    try {
        Paths::copyFile(file.SrcFileName, target, Paths::Durability::Cached);
    } catch (const Failure& failure) {
        const QString reason = failure.description().section(u'\n', 0, 0);
        const Failure told(failure.number(),
                           QString("ファイル '%1' のコピーに失敗しました。%2").arg(target, reason));
        const bool isCommon = file.Category != 0;
        if (isCommon || told.number() == Failure::DiskFull ||
            !basFileIO::IsFolderWritable(QFileInfo(target).path()))
            throw told;
        log(told.description());
    }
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
void CreateUnit::insertDisc(int number, qint64 size) {
    const QString message = number == 1
                                ? QString("'1 枚目' のディスクを挿入して下さい。\n"
                                          "準備ができたら [続行] をクリックしてください。")
                                : QString("新しいメディアを挿入して [続行] をクリックしてください。\n\n"
                                          "メディアは '%1 枚目'  になります。")
                                      .arg(number);
    for (;;) {
        if (!m_prompts->insertDisc(message, DiscPrompts::Use::Write, SaveFolder))
            throw Failure(Failure::DialogCancelled);
        const QString fault = faultOfDisc(size);
        if (fault.isEmpty()) return;
        m_prompts->refuseDisc(fault);
    }
}

QString CreateUnit::faultOfDisc(qint64 size) const {
    if (!TargetDrive->isRemovable(SaveFolder)) return "ドライブの準備ができていません。";
    if (QFileInfo::exists(SaveFolder + "/PHOTO")) // the disc before, which is still in
        return "このディスクには、すでに提出データが存在しています。別のディスクを挿入してください。";
    if (size > TargetDrive->freeSpace(SaveFolder))
        return "ディスクの空き容量が足りません。別のディスクを挿入してください。";
    if (!basFileIO::CreateFolderPath(SaveFolder) || !basFileIO::IsFolderWritable(SaveFolder))
        return "ディスクに書き込みできません。\n\n"
               "書き込み保護されている場合は、書き込み可能な状態にしてディスクを挿入し直してください。";
    return {};
}
