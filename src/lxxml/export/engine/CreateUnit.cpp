/*
 * Turns a job into a list of media and has them filled one by one. Export() reads the job first,
 * because the standards found there settle the file names, the viewer's folder and which of two
 * planners runs: one for building works, one for the other deliveries. Both planners append to
 * m_disks, which write() then takes disk by disk. The stages share m_files, m_space and m_viewer,
 * so these must be set before capacity() or disk() runs. Errors and a cancel travel up as Failure,
 * and Export() turns them into false.
 */
#include "CreateUnit.h"

#include "CreatePHOTO03.h"
#include "CreatePHOTOB1.h"
#include "DivisionNote.h"
#include "Failure.h"
#include "JobConversion.h"
#include "Paths.h"
#include "Progress.h"
#include "mdlLX6App.h"

#include <QFileInfo>
#include <QScopeGuard>
#include <QTemporaryDir>

static const QString preparing = "提出データ作成の準備をしています。";

// Of files that every medium has; the others are photos and their drawings.
static constexpr int Common = 2;

// The length is read at this moment, so a generated file has to be saved before it is described.
// The category is more than a label: copy() ends the export when such a file fails, while an
// unreadable photo is logged and passed over.
static CFile commonFile(const QString& name, const QString& source) {
    return {.FileName = name, .SrcFileName = source, .FileLen = QFileInfo(source).size(), .Category = Common};
}

bool CreateUnit::Export(Progress& progress, DiscPrompts& prompts) {
    m_progress = &progress;
    m_prompts = &prompts;
    const auto letOthersIn = qScopeGuard([this] { m_job.close(); });
    m_isRemovable = !DataCheck && TargetDrive->isRemovable(SaveFolder);
    m_isDivided = UserDivide && TargetDrive->holdsFolders(SaveFolder);
    try {
        step(0, preparing);
        readJob();
        // Has to follow readJob(): faultOfDisc() looks for m_top to see whether the disc already
        // holds a delivery, and building works replace its default there.
        if (m_isRemovable) insertDisc(1);
        m_space = m_isRemovable ? spaceOfDisc() : FileSpace{SectorSize};
        if (ExportViewer && !DataCheck) m_viewer = ExportViewer->files(viewerFolder());
        const QTemporaryDir workFolder;
        if (!workFolder.isValid()) throw Failure(Failure::AccessDenied, workFolder.errorString());
        // Declared after workFolder, so it runs before that folder is removed, and on a Failure
        // before the catch below. From here on, a flush still under way is waited for on each way
        // out.
        const auto settle = qScopeGuard([this] { letDriveFinish(); });
        if (m_files.isBuildingWorks)
            planBuildingWorks();
        else
            planDocuments(workFolder.path());
        for (Disk& disk : m_disks)
            write(disk);
        // Comes after the last medium, so an export that ended early leaves no note.
        if (m_isDivided) DivisionNote::write(SaveFolder);
        return true;
    } catch (const Failure& failure) {
        // A user who gave up gets no entry in the log; the result alone tells the caller.
        if (failure.number() != Failure::DialogCancelled) log(failure.description());
        return false;
    }
}

// By its name the sewage works agency's photo standard is known.
QString CreateUnit::viewerFolder() const {
    return m_files.photo.code == 12 ? "VIEWER" : "VIEW";
}

// --- what goes onto the media ----------------------------------------------------------------------------

void CreateUnit::readJob() {
    m_job = Database::open(DatabaseFile, Database::Mode::ReadOnly);
    JobConversion::requireDone(m_job);
    m_codes = ReadStandardSettings(m_job);
    if (const QString fault = DeliveryDocuments::faultOf(m_codes); !fault.isEmpty())
        throw Failure(Failure::InvalidCall, fault);
    m_files = DeliveryDocuments::of(m_codes, ExportPhoto04DTD);
    if (m_files.isBuildingWorks) m_top = CreatePHOTOB1::FolderName(m_job);
}

void CreateUnit::planBuildingWorks() {
    CreatePHOTOB1 photo;
    // Copies the findings on each way out. When the planning throws, they are in m_errors before
    // Export() adds the message of the Failure.
    const auto tellFindings = qScopeGuard([&] {
        for (const auto& finding : photo.ErrorLogs())
            *m_errors.Add() = *finding;
    });
    photo.DatabaseFile = DatabaseFile;
    photo.DataCheck = DataCheck;
    photo.AppendPicTitle = AppendPicTitle;
    photo.CreateAllFolder = CreateAllFolder;
    step(0, preparing, "写真管理ファイルを作成しています...");
    const bool isPlanned = photo.CreateStructureFiles(capacity(0), *m_progress);
    // Comes before the test of isPlanned: if the user gave up, this throws DialogCancelled, and
    // the stopped planning isn't reported as a lack of space.
    step(1);
    if (!isPlanned) throw Failure(Failure::DiskFull, "提出データの作成処理を中断します。");
    for (int number = 1; number <= photo.NeedMediaCount(); ++number) {
        m_disks << disk(number);
        for (const CFile& file : photo.Files())
            if (file.MediaNo == number) m_disks.last().Files << file;
        // The lists go last, because write() holds the last entry back until the others have
        // reached the drive.
        m_disks.last().Files << photo.Lists();
    }
}

// The order of saving matters. Definitions and supplement are the same on each medium and come
// first. The index is saved once just to learn its size, which planMedia() needs. Only when the
// media are settled can the photo file be saved, and then one index for each medium.
void CreateUnit::planDocuments(const QString& workFolder) {
    DocumentWriter index(m_files.index.kind), supplement(m_files.supplement.kind);
    CreatePHOTO03 photo;
    const auto tellFindings = qScopeGuard([&] {
        for (const DocumentWriter* writer :
             std::initializer_list<DocumentWriter*>{&index, &supplement, &photo})
            for (const auto& finding : writer->ErrorLogs())
                log(finding->ErrMessage, finding->SrcID2);
    });

    CFiles common = definitions(m_files.photo);
    if (m_files.index) {
        common << definitions(m_files.index);
        prepare(index, m_files.index, "管理ファイル");
    }
    if (m_files.supplement) {
        common << definitions(m_files.supplement);
        prepare(supplement, m_files.supplement, "管理ファイル(JSファイル)");
        common << save(supplement, m_files.supplement, workFolder + "/supplement.xml");
    }
    if (!m_files.upperStandardName.isEmpty()) photo.UpperStandardName = m_files.upperStandardName;
    photo.ExportPhoto04DTD = ExportPhoto04DTD;
    photo.Portal = !m_files.photoTellsWorks;
    photo.MediaInfo = MediaInfo;
    prepare(photo, m_files.photo, "写真管理ファイル");

    // The index file is a little longer on other media: its numbers may have more digits.
    constexpr qint64 longerNumbers = 16;
    Disk others{.Files = common, .Space = m_space};
    if (m_files.index) {
        others.Files << save(index, m_files.index, workFolder + "/index.xml");
        // An index of 5,000 bytes is planned as 5,016. Only this copy of the entry is changed; the
        // real ones get their own length below.
        others.Files.last().FileLen += longerNumbers;
    }
    planMedia(photo, others.TotalSize());
    common << save(photo, m_files.photo, workFolder + "/photo.xml");

    const int count = photo.NeedMediaCount;
    // Three media give index1.xml to index3.xml in the work folder, yet each goes onto its medium
    // under the one name of the standard. Number and count must be set before save().
    for (int number = 1; number <= count; ++number) {
        CFiles files = common;
        index.MediaNo = number;
        index.NeedMediaCount = count;
        if (m_files.index)
            files << save(index, m_files.index, workFolder + QString("/index%1.xml").arg(number));
        addDisk(number, DataCheck ? CFiles() : photo.Files(), files);
    }
}

void CreateUnit::prepare(DocumentWriter& writer, const DocumentFile& file, const QString& name) {
    step(0, preparing, name + "を作成しています...");
    writer.DatabaseFile = DatabaseFile;
    writer.StandardType = file.code;
    writer.DataCheck = DataCheck;
    writer.ExportStyleSheet = ExportStyleSheet;
    if (!writer.CreateXMLDoc())
        throw Failure(Failure::InvalidCall,
                      name + "の作成に失敗しました。\n提出データの作成処理を中断します。");
}

// Works repeatedly on a prepared writer, as the index needs it. The entry it returns is built
// after the saving, so it has the length of the file just written.
CFile CreateUnit::save(DocumentWriter& writer, const DocumentFile& file, const QString& path) {
    const bool isSaved = writer.SaveXMLDoc(path, *m_progress);
    step(1);
    if (!isSaved)
        throw Failure(Failure::InvalidCall,
                      file.name + "の作成に失敗しました。\n提出データの作成処理を中断します。");
    return commonFile((file.kind == DocumentKind::Photo ? "PHOTO/" : "") + file.name, path);
}

CFiles CreateUnit::definitions(const DocumentFile& file) const {
    CFiles found;
    const auto add = [&](const QString& folder, const QString& name, const char* kind) {
        const QString source = Paths::resolve(mdlLX6App::GetAppPath() + "/DEFINE/" + folder + '/' + name);
        if (!QFileInfo(source).isFile())
            throw Failure(Failure::FileNotFound,
                          QString("データ作成に必要な%1ファイルが見つかりません。(%2)\n"
                                  "アプリケーションの再インストールをお試し頂いても表示される場合は"
                                  "メーカーまでお問い合わせ下さい。")
                              .arg(kind, name));
        found << commonFile((file.kind == DocumentKind::Photo ? "PHOTO/" : "") + name, source);
    };
    add(file.dtdFolder, file.dtd, "DTD");
    if (ExportStyleSheet && !file.styleSheet.isEmpty()) add(file.styleSheetFolder, file.styleSheet, "XSL");
    return found;
}

// May empty m_viewer, so it must run before disk() hands the viewer out. Example for folders: with
// DiskSize 640 and a viewer taking 40,000,000 bytes, the first medium keeps 600,000,000 and the
// further ones 640,000,000. For building works the further ones lose the viewer's share, too.
MediaCapacity CreateUnit::capacity(qint64 commonSize) {
    MediaCapacity capacity{.reserved = commonSize, .space = m_space};
    if (m_isRemovable) {
        capacity.first = roomOf(TargetDrive->freeSpace(SaveFolder));
        capacity.further = roomOf(TargetDrive->emptySpace(SaveFolder));
    } else if (m_isDivided) {
        capacity.first = capacity.further = qint64(DiskSize) * 1'000'000;
    }
    qint64 viewer = ViewerNeedValue;
    for (const CFile& file : std::as_const(m_viewer))
        viewer += m_space.of(file.FileLen);
    // A viewer that takes exactly the whole medium is refused as well, since no byte would remain
    // for the data. The export then goes on without it, and the message depends on whether files
    // were to be copied or space was only to be kept free.
    if (viewer < capacity.first) {
        capacity.first -= viewer;
        if (m_files.isBuildingWorks) capacity.further -= viewer;
    } else if (viewer > 0) {
        log(m_viewer.isEmpty()
                ? "ディスクの容量が足りないため、1枚目のディスクに空き領域を確保できませんでした。"
                : "ディスクの容量が足りないため、ビューアソフトは提出データに含まれていません。");
        m_viewer.clear();
    }
    return capacity;
}

void CreateUnit::planMedia(CreatePHOTO03& photo, qint64 commonSize) {
    step(0, preparing, "写真管理ファイルリストを作成しています...");
    const MediaCapacity room = capacity(commonSize);
    photo.CommonSize = room.reserved;
    photo.Space = room.space;
    photo.FirstMediaSize = room.first;
    photo.MediaSize = room.further;
    const bool isPlanned = photo.UpdateXMLMediaNo(*m_progress);
    step(1);
    if (!isPlanned) throw Failure(Failure::DiskFull, "提出データの作成処理を中断します。");
}

Disk CreateUnit::disk(int number) const {
    const QString folder = m_isDivided ? "/DISK" + QString::number(number) : QString();
    const bool hasViewer = number == 1 || m_files.isBuildingWorks;
    return {.Number = number,
            .Path = SaveFolder + folder,
            .Files = hasViewer ? m_viewer : CFiles(),
            .Space = m_space};
}

// The folders that an index file names whatever the medium holds. With all of them comes that of the
// drawings.
static QStringList namedFolders(const DocumentElement& group) {
    QStringList folders;
    for (const DocumentElement& element : group.children) {
        folders << namedFolders(element);
        if (element.source.kind == ElementSource::Constant && element.name.endsWith(u"フォルダ名"))
            folders << QString::fromUtf16(element.source.text);
    }
    // Where PHOTO is the only entry, no folder for drawings is added.
    if (folders.size() > 1 && folders.contains("PHOTO")) folders << "PHOTO/DRA";
    return folders;
}

void CreateUnit::addDisk(int number, const CFiles& photos, const CFiles& common) {
    Disk disk = this->disk(number);
    disk.Files << CFile{.FileName = "PHOTO/PIC", .Category = Common};
    if (const DocumentElement* index = DocumentTable::root(m_files.index))
        for (const QString& folder : namedFolders(*index))
            disk.Files << CFile{.FileName = folder, .Category = Common};
    // Also when it stays empty, for the viewer of another maker.
    if (m_files.photo.code == 12 && number == 1) disk.Files << CFile{.FileName = viewerFolder()};
    for (const CFile& file : photos)
        if (file.MediaNo == number) disk.Files << file;
    // Must stay the last addition: planDocuments() puts the index at the end of these files, and
    // write() lets the drive finish before it copies the last entry.
    disk.Files << common;
    m_disks << disk;
}

void CreateUnit::step(double share, const QString& what, const QString& detail) {
    if (!m_progress->step(share, what, detail)) throw Failure(Failure::DialogCancelled);
}

void CreateUnit::log(const QString& message, int photo) {
    const auto finding = m_errors.Add();
    finding->ErrMessage = message;
    finding->SrcID2 = photo;
}
