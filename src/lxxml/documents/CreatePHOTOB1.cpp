/*
 * Lays the photos of a job out in folders that bear the user's own names, with a text and a bitmap
 * of the drawing beside each photo and two lists at the top. CreateStructureFiles first reads all
 * it needs into memory, then addPhotos finds the files, addLists makes the lists and assignMedia
 * spreads everything over the media. Until that last step, the MediaNo of a file is a position in
 * m_sizes, which has one entry for each photo. With DataCheck set, photos are examined and listed,
 * but not gathered.
 */
#include "CreatePHOTOB1.h"

#include "BuildingTexts.h"
#include "DeliveredPhotos.h"
#include "DocumentTable.h"
#include "FileNames.h"
#include "Images.h"
#include "Progress.h"
#include "Text.h"
#include "basFileIO.h"

#include <QFileInfo>
#include <QHash>

// Separates names in a list for the check: a typed one may hold a backslash.
static const QString checkSeparator = QStringLiteral("\\\\\\\\");

// Bytes of a name and letters of a path, so that Windows finds all photos on a disc, whoever burns it. With a
// longer name Brasero 3.12 leaves out all names for Windows, and K3b 22.12 may stop; photos with longer paths
// are left out by Brasero and Xfburn 0.6.
static constexpr qsizetype longestName = 64, longestPath = 120;

// What the file can't hold stands as a mark that nobody takes for a letter; tellLacking tells the user.
static QByteArray bytesOf(QString text) {
    // The first conversion is there to learn what is lacking; only if something is, the marks are
    // put in and the text is converted again.
    QStringList lacking;
    const QByteArray bytes = Text::toCp932(text, &lacking);
    if (lacking.isEmpty()) return bytes.isNull() ? QByteArray("") : bytes;
    for (const QString& character : std::as_const(lacking))
        text.replace(character, "〓");
    return Text::toCp932(text);
}

// The length is that of the encoded bytes, which the plan of the media needs, not the number of
// letters.
static CFile textFile(const QString& name, const QString& text) {
    const QByteArray content = bytesOf(text);
    return {.FileName = name, .FileLen = content.size(), .How = CFile::Text, .Content = content};
}

QString CreatePHOTOB1::FolderName(const Database& job) {
    const QString name = FileNames::fitting(
        FileNames::made(job.text("SELECT KojiName FROM tManageInfo ORDER BY ID LIMIT 1")), longestName);
    return name.isEmpty() ? "(工事名称なし)" : name;
}

bool CreatePHOTOB1::CreateStructureFiles(const MediaCapacity& capacity, Progress& progress) {
    const Database job = Database::open(DatabaseFile, Database::Mode::ReadOnly);
    m_jobFolder = QFileInfo(DatabaseFile).path();
    QList<Folder> delivered;
    QString works;
    {
        // Folders, photos and works are read under one snapshot, so they fit together even if
        // someone stores meanwhile. The block ends it before the slow work on the files.
        const Snapshot snapshot(job);
        m_top = FolderName(job);
        delivered = folders(job);
        readPhotos(job, delivered);
        Query management(job, "SELECT * FROM tManageInfo ORDER BY ID LIMIT 1");
        if (management.next()) works = BuildingTexts::ofWorks(management);
    }
    // From here on others can store again, however long the files take.
    if (!addPhotos(delivered, progress)) return false;
    addLists(works);
    return assignMedia(capacity, delivered.size());
}

// Different folders stay different, whatever their names become.
QList<CreatePHOTOB1::Folder> CreatePHOTOB1::folders(const Database& job) {
    QList<Folder> folders;
    QHash<int, qsizetype> places;
    // The lists lie beside the topmost folders, so their names are taken from the start. They are
    // case-folded because Windows holds index.txt and INDEX.TXT for the same.
    QSet<QString> taken{BuildingTexts::nameOf(BuildingTexts::List::Works).toCaseFolded(),
                        BuildingTexts::nameOf(BuildingTexts::List::Photos).toCaseFolded()};
    for (const DeliveredFolder& folder : deliveredFolders(job)) {
        // The pointer leads into the list and is good only until the append below, which may move
        // the elements. A parent has to come before its children, or places doesn't know it yet.
        Folder* parent = folder.parent ? &folders[places[folder.parent]] : nullptr;
        const QString name =
            FileNames::madeAmong(parent ? parent->taken : taken, folder.name, "フォルダ", longestName);
        tellLacking(QString("フォルダ名 '%1' ").arg(folder.name), folder.name);
        // A name that was merely extended to be unique still begins with the made one and needs no
        // notice. The 21 letters of the message are 63 bytes at three bytes each, just within
        // longestName.
        if (!name.startsWith(FileNames::made(folder.name)))
            log(QString("フォルダ名 '%1' は長いため、提出データでは '%2' になります。（全角 21 文字まで）")
                    .arg(folder.name, name),
                0, ElementRule::Notice);
        const QString path = parent ? parent->path + '/' + name : name;
        // For the check, the path is also kept as the user typed it, without the changes that made
        // it fit for a disc.
        const QString typed = parent ? parent->typed + checkSeparator + folder.name : folder.name;
        places[folder.id] = folders.size();
        folders.append({folder.id, path, typed});
    }
    return folders;
}

void CreatePHOTOB1::readPhotos(const Database& job, QList<Folder>& folders) {
    // The pointers hold because the list of folders doesn't grow in here.
    QHash<int, Folder*> places;
    for (Folder& folder : folders)
        places[folder.id] = &folder;
    // Takes along all that addPhoto needs, so that the job isn't read again while files are looked
    // up. Photos whose folder isn't delivered are skipped, and only the first drawing of a photo
    // is taken.
    for (Query photo(job,
                     "SELECT PicInfoID, FolderID, PicFileName, PicFileTitle, Place, ShootDate, ManagedVal, "
                     "ManagedTableID, ContractorNote FROM tPicInfo WHERE FlagsXMLExport <> 0 "
                     "ORDER BY FolderID, ViewNo, PicInfoID");
         photo.next();)
        if (Folder* folder = places.value(photo.number(1)))
            folder->photos.append(
                {photo.text("PicFileName"), photo.text("PicFileTitle"), BuildingTexts::ofPhoto(job, photo),
                 job.text("SELECT DraFileName FROM tPicInfoDra WHERE PicInfoID = ? ORDER BY ViewNo, ID "
                          "LIMIT 1",
                          {photo.number(0)})});
}

bool CreatePHOTOB1::addPhotos(QList<Folder>& folders, Progress& progress) {
    qsizetype count = 0, done = 0;
    for (const Folder& folder : std::as_const(folders))
        count += folder.photos.size();
    for (Folder& folder : folders) {
        if (folder.photos.isEmpty() && CreateAllFolder) {
            // Without a source this entry is a folder to make. Its position is that of the next
            // photo, so that it comes onto the same medium.
            m_files.append({.FileName = m_top + '/' + folder.path, .MediaNo = int(m_sizes.size())});
            m_list += '\\' + QString(folder.path).replace('/', '\\') + "\r\n";
        }
        for (const Photo& photo : std::as_const(folder.photos)) {
            // The division is reached only with a photo at hand, so count is at least 1.
            if (!progress.step(double(done++) / double(count))) return false;
            addPhoto(folder, photo);
        }
    }
    return true;
}

void CreatePHOTOB1::addPhoto(Folder& folder, const Photo& photo) {
    const QString& stored = photo.file;
    // The number inside the stored name: P0000001.JPG gives 1. It is 0 when those seven letters
    // are no number.
    const int photoNumber = stored.mid(1, 7).toInt();
    const DeliveredFile picture = DeliveredFile::find(m_jobFolder, "写真ファイル", "PHOTO/PIC", stored);
    if (stored.isEmpty())
        log(QString("写真 '%1' には、写真ファイルがありません。").arg(photo.title));
    else if (picture.path.isEmpty())
        log(picture.fault, photoNumber);
    // A photo without its file is left out altogether: no line in the list, no text, no drawing.
    if (picture.path.isEmpty()) return;

    const QString extension = '.' + basFileIO::GetExtension(stored);
    QString base = basFileIO::GetFileBaseName(stored);
    if (AppendPicTitle) { // as much of it as the path has room for: the text beside the photo has it whole
        // The path as it would be with an empty title. If it has 65 letters, 55 of the 120 are
        // left for the title; if it is full, the name stays as stored.
        const QString path = m_top + '/' + folder.path + '/' + base + ' ' + extension;
        const QString title = FileNames::made(photo.title).left(qMax(longestPath - path.size(), 0));
        if (!title.isEmpty()) base += ' ' + title;
    }
    // Made unique without the extension, since the photo, its .TXT and its .BMP share this name.
    // The extension's length is taken off beforehand: with .JPG, 60 bytes remain.
    base = FileNames::madeAmong(folder.taken, base, stored, longestName - extension.size());
    m_list += DataCheck ? checkSeparator + folder.typed + checkSeparator + base + extension + "\r\n"
                        : '\\' + QString(folder.path + '/' + base + extension).replace('/', '\\') + "\r\n";
    tellLacking(QString("写真 '%1' の写真情報").arg(stored), photo.text, photoNumber);
    if (DataCheck) {
        const QString fault = pictureFault(picture.path);
        if (!fault.isEmpty()) log(QString("写真ファイル '%1' ").arg(stored) + fault, photoNumber);
        return;
    }

    // Taken before the new entry is added, so it is the index of that entry. A photo's files share
    // it and thus end up on one medium.
    const int number = int(m_sizes.size());
    const QString path = m_top + '/' + folder.path + '/' + base;
    QList<qint64>& sizes = m_sizes.emplaceBack();
    const auto add = [&](CFile file) {
        file.MediaNo = number;
        sizes << file.FileLen;
        m_files << file;
    };
    add({.FileName = path + extension, .SrcFileName = picture.path, .FileLen = picture.size});
    if (!photo.text.isEmpty()) add(textFile(path + ".TXT", photo.text));

    if (photo.drawing.isEmpty()) return;
    const DeliveredFile drawing =
        DeliveredFile::find(m_jobFolder, "参考図ファイル", "PHOTO/DRA", photo.drawing);
    // Only the drawing is missing then; the photo and its text are already added and stay.
    if (drawing.path.isEmpty()) return log(drawing.fault, photoNumber);
    // The size is that of the bitmap still to be made, since that is what will fill the medium.
    add({.FileName = path + ".BMP",
         .SrcFileName = drawing.path,
         .FileLen = Images::bitmapSize(drawing.path),
         .How = CFile::Bitmap});
}

// Has to run after addPhotos, which builds up m_list. The lists are kept apart from m_files,
// because they go onto every medium and take no part in the plan.
void CreatePHOTOB1::addLists(const QString& works) {
    tellLacking("工事情報", works);
    const auto add = [this](BuildingTexts::List list, const QString& text) {
        m_lists << textFile(m_top + '/' + BuildingTexts::nameOf(list), text);
        m_lists.last().Category = 2;
    };
    add(BuildingTexts::List::Photos, m_list);
    add(BuildingTexts::List::Works, works);
}

bool CreatePHOTOB1::assignMedia(MediaCapacity capacity, qsizetype folders) {
    for (const CFile& list : std::as_const(m_lists))
        capacity.reserved += capacity.space.of(list.FileLen);
    // The one more is the top folder. With 4 folders, 5 times the space of an empty entry is set
    // aside on each medium.
    capacity.reserved += (folders + 1) * capacity.space.of(0); // each may lie on every medium
    const MediaPlan plan = MediaPlan::make(m_sizes, capacity);
    if (!plan.isComplete()) {
        log("ディスク容量が少ないため作成できません。");
        return false;
    }
    m_mediaCount = plan.last;
    for (CFile& file : m_files) { // a folder behind the last photo lies beside it
        // With 3 photos, an empty folder at position 3 is taken back to 2, the last photo. Without
        // any photo the result is -1, and the folder goes onto the first medium.
        const int number = std::min(file.MediaNo, int(plan.numbers.size()) - 1);
        file.MediaNo = number < 0 ? capacity.firstNumber : plan.numbers[number];
    }
    return true;
}

// Only reports; the marks themselves are put in by bytesOf. The wording depends on whether the
// delivery is checked or made.
void CreatePHOTOB1::tellLacking(const QString& what, const QString& text, int photo) {
    QStringList lacking;
    Text::toCp932(text, &lacking);
    if (lacking.isEmpty()) return;
    const QString message =
        DataCheck ? "%1に、提出データで使用できない文字があります。〓などに置き換わります。（%2）"
                  : "%1は、提出データで使用できない文字を〓などに置き換えて作成しました。（%2）";
    // Both values go in with one call, so a %2 within a name that the user typed isn't replaced.
    log(message.arg(what, lacking.join("、")), photo, ElementRule::Notice);
}

void CreatePHOTOB1::log(const QString& message, int photo, int severity) {
    const auto finding = m_errors.Add();
    finding->ErrType = severity;
    finding->ErrMessage = message;
    // The number taken from the name of the photo's file; messages about folders pass 0.
    finding->SrcID2 = photo;
}
