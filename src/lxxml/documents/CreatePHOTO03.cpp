/*
 * Lists the exported photos of a job, finds their files and spreads them over media. CreateXMLDoc
 * must come first: it opens the job and fills m_photos. UpdateXMLMediaNo then looks up the files,
 * plans the media and keeps the result in m_files and m_media, which contents hands to the
 * document. The position of a photo in m_photos ties sizes, files and media numbers together.
 */
#include "CreatePHOTO03.h"

#include "DeliveredPhotos.h"
#include "Failure.h"

#include <QFileInfo>
#include <QHash>
#include <QIODevice>

namespace {

// Counts what a document would take.
class ByteCounter : public QIODevice {
public:
    qint64 bytes = 0;

protected:
    qint64 readData(char*, qint64) override { return -1; }
    // Claims to have stored everything, so that the writer goes on to the end while no memory is
    // used.
    qint64 writeData(const char*, qint64 size) override {
        bytes += size;
        return size;
    }
};

} // namespace

bool CreatePHOTO03::CreateXMLDoc() {
    if (!DocumentWriter::CreateXMLDoc()) return false;
    try {
        readPhotos();
        return true;
    } catch (const Failure& failure) {
        log(failure.description());
        // With the job closed, a later UpdateXMLMediaNo stops at its first check instead of
        // working on half a list.
        m_job.close();
        return false;
    }
}

void CreatePHOTO03::readPhotos() {
    // Media and files go by positions in the old list and mean nothing once it is read anew.
    m_photos.clear();
    m_media.clear();
    m_files.clear();
    // Grouped first, because the photos follow the order of deliveredFolders, not that of the
    // folders' ids. Photos of a folder that it doesn't return drop out.
    QHash<int, QList<int>> photosOf;
    Query photo(m_job, "SELECT PicInfoID, FolderID FROM tPicInfo WHERE FlagsXMLExport <> 0 "
                       "ORDER BY FolderID, ViewNo, PicInfoID");
    while (photo.next())
        photosOf[photo.number(1)] << photo.number(0);
    for (const DeliveredFolder& folder : deliveredFolders(m_job))
        m_photos << photosOf.value(folder.id);
}

// Until the media are planned, each file bears the position of its photo.
CFiles CreatePHOTO03::findFiles() {
    const QString jobFolder = QFileInfo(DatabaseFile).path();
    CFiles files;
    for (const auto& [photo, serialNumber, title, kind, folder, name] : namedFiles()) {
        // Only the photo itself can come without a name; namedFiles leaves nameless drawings out.
        if (name.isEmpty()) {
            log(QString("シリアル番号 %1 の写真 '%2' には、写真ファイルがありません。")
                    .arg(serialNumber)
                    .arg(title),
                serialNumber);
            continue;
        }
        const DeliveredFile file = DeliveredFile::find(jobFolder, kind, folder, name);
        if (file.path.isEmpty())
            log(file.fault, serialNumber);
        else
            files.append({.FileName = folder + '/' + name,
                          .SrcFileName = file.path,
                          .MediaNo = photo,
                          .FileLen = file.size});
    }
    return files;
}

// Others can't store anything while the job is read: the files, on a slow server, come afterwards.
QList<CreatePHOTO03::NamedFile> CreatePHOTO03::namedFiles() const {
    const Snapshot snapshot(m_job);
    QList<NamedFile> files;
    // Both queries are made once with dummy values and restarted for each photo.
    Query picture(m_job, "SELECT PicFileName, PicFileTitle, SerialNo FROM tPicInfo WHERE PicInfoID = ?", {0});
    Query drawing(
        m_job, "SELECT DraFileName FROM tPicInfoDra WHERE PicInfoID = ? ORDER BY ViewNo, ID LIMIT ?", {0, 0});
    for (int photo = 0; photo < m_photos.size(); ++photo) {
        picture.restart({m_photos[photo]});
        // The photo may have been deleted since readPhotos. Its position stays in use, so the
        // others keep theirs.
        if (!picture.next()) continue;
        const int serialNumber = picture.number(2);
        const QString title = picture.text(1);
        files.append({photo, serialNumber, title, "写真ファイル", "PHOTO/PIC", picture.text(0)});
        drawing.restart({m_photos[photo], mostDrawings(StandardType)});
        while (drawing.next())
            if (const QString name = drawing.text(0); !name.isEmpty())
                files.append({photo, serialNumber, title, "参考図ファイル", "PHOTO/DRA", name});
    }
    return files;
}

bool CreatePHOTO03::UpdateXMLMediaNo(Progress& progress) {
    m_files.clear();
    m_media.clear();
    if (!m_job.isOpen()) return false;
    try {
        CFiles files = findFiles();
        // One list for each photo, empty if no file was found, so that the plan's numbers match
        // m_photos.
        QList<QList<qint64>> sizes(m_photos.size());
        for (const CFile& file : files)
            sizes[file.MediaNo] << file.FileLen;
        std::optional<MediaPlan> plan = planMedia(sizes, progress);
        if (!plan) return false;
        if (!plan->isComplete()) {
            if (!DataCheck) log("ディスク容量が少ないため作成できません。");
            return false;
        }
        // Here the position gives way to the number of the medium.
        for (CFile& file : files)
            file.MediaNo = plan->numbers[file.MediaNo];
        NeedMediaCount = plan->last;
        m_media = std::move(plan->numbers);
        m_files = std::move(files);
        return true;
    } catch (const Failure& failure) {
        log(failure.description());
        return false;
    }
}

// Every medium carries this document, which is the longer the more digits the media's numbers have.
// Nothing when the user gave up.
std::optional<MediaPlan> CreatePHOTO03::planMedia(const QList<QList<qint64>>& photos, Progress& progress) {
    MediaCapacity capacity{FirstMediaSize, MediaSize, CommonSize, Space, FirstMediaNo};
    // Without a limit the length of the document doesn't matter, which saves writing it once for
    // the count.
    if (FirstMediaSize >= Unlimited) return MediaPlan::make(photos, capacity);

    ByteCounter counter;
    counter.open(QIODevice::WriteOnly);
    if (!write(counter, progress)) return {};
    // The count stands for numbers of one digit. Say it is 50000 bytes for 300 photos and the plan
    // ends at medium 12: two digits make 50300 bytes, and the plan is made again with that much
    // reserved. digits only grows, so the loop comes to an end.
    for (qint64 digits = 1;;) {
        const qint64 document = counter.bytes + (digits - 1) * photos.size();
        capacity.reserved = CommonSize + Space.of(document);
        MediaPlan plan = MediaPlan::make(photos, capacity);
        const qint64 needed = QString::number(plan.last).size();
        if (needed <= digits) return plan;
        digits = needed;
    }
}

DocumentContents CreatePHOTO03::contents() const {
    DocumentContents contents;
    contents.standardName = UpperStandardName;
    contents.mediaNumber = FirstMediaNo;
    contents.hasIndex = Portal;
    contents.mediaInfo = MediaInfo;
    contents.photos = m_photos;
    contents.photoMedia = m_media;
    if (DataCheck) contents.jobFolder = QFileInfo(DatabaseFile).path();
    return contents;
}
