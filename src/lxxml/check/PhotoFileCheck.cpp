#include "PhotoFileCheck.h"

#include "Exif.h"
#include "Images.h"
#include "MediaPrompts.h"
#include "Paths.h"
#include "basFileIO.h"

#include <QFileInfo>

#include <map>

static QString kindOf(const ListedFile& file) {
    return file.drawing ? "参考図ファイル" : "写真ファイル";
}

static QString folderOf(const ListedFile& file) {
    return file.drawing ? "DRA" : "PIC";
}

PhotoFileCheck::PhotoFileCheck(CheckRun& run, const CheckSettings& settings, const QString& photoFile)
    : m_run(run),
      m_fileName(basFileIO::GetFileName(photoFile)),
      m_folder(basFileIO::GetParentPath(photoFile)),
      m_ofPhotos{settings.isOn("PicPixels"), settings.isOn("PicFileSize"), settings.isOn("PicFileSizeLw")},
      m_ofDrawings{m_ofPhotos.pixels && settings.isOn("DraPixels"),
                   m_ofPhotos.biggest && settings.isOn("DraFileSize"),
                   m_ofPhotos.smallest && settings.isOn("DraFileSize")},
      m_pixels(settings.number("PicPixelsData") * 10'000LL),
      m_biggest(settings.number("PicFileSizeData") * 1024LL),
      m_smallest(settings.number("PicFileSizeDataL") * 1024LL),
      m_exif(settings.isOn("ExifFlags")),
      m_exifDate(settings.isOn("ExifShootDate")) {}

bool PhotoFileCheck::Check(const QList<ListedFile>& files) {
    m_done = 0;
    m_count = int(files.size());
    return m_run.CheckWizard ? checkDiscs(files) : checkJob(files);
}

bool PhotoFileCheck::checkJob(const QList<ListedFile>& files) {
    for (const ListedFile& file : files) {
        if (!goOn(file)) return false;
        judge(file, file.path);
    }
    return true;
}

// A medium that the delivery doesn't have was reported with the photo's number.
bool PhotoFileCheck::checkDiscs(const QList<ListedFile>& files) {
    std::map<int, Disc> discs;
    for (const ListedFile& file : files)
        if (file.medium >= 1 && file.medium <= m_run.MediaMax) discs[file.medium] << &file;

    for (const auto& [number, disc] : discs) {
        if (!findDisc(number, disc)) return false;
        bool isAsked = true;
        for (const ListedFile* file : disc) {
            QString path;
            while (path.isEmpty()) {
                if (!goOn(*file)) return false;
                path = pathOf(*file);
                if (!path.isEmpty()) break;
                const QString message =
                    QString("%1 '%2\\%3' が見つかりません。").arg(kindOf(*file), folderOf(*file), file->name);
                const auto answer =
                    isAsked ? m_run.Prompts->missingFile(message) : MediaPrompts::Missing::IgnoreAll;
                if (answer == MediaPrompts::Missing::Retry) continue;
                isAsked = answer != MediaPrompts::Missing::IgnoreAll;
                add(*file, message);
                break;
            }
            if (!path.isEmpty()) judge(*file, path);
            ++m_done;
        }
    }
    return true;
}

// The disc is there when any of its files is: one that lacks a photo needn't be changed.
bool PhotoFileCheck::findDisc(int number, const Disc& files) {
    const auto isThere = [this](const ListedFile* file) { return !pathOf(*file).isEmpty(); };
    while (std::ranges::none_of(files, isThere)) {
        if (!goOn(*files.first())) return false;
        QString folder = m_folder;
        const auto answer = m_run.Prompts->insertDisc(number, folder);
        if (answer == MediaPrompts::Disc::Cancelled) m_run.Abort();
        if (answer != MediaPrompts::Disc::Inserted) return answer == MediaPrompts::Disc::Ignored;
        // The user may name the disc or the folder of its photos.
        const QString photos = Paths::resolve(folder + "/PHOTO");
        m_folder = QFileInfo(photos).isDir() ? photos : folder;
    }
    return true;
}

QString PhotoFileCheck::pathOf(const ListedFile& file) const {
    const auto path = Paths::childFile(m_folder + '/' + folderOf(file), file.name);
    return path && QFileInfo(*path).isFile() ? *path : QString();
}

bool PhotoFileCheck::goOn(const ListedFile& file) {
    return m_run.goOn(double(m_done) / m_count, "写真ファイルのサイズや画素数をチェックしています・・・",
                      "ファイル： " + file.name);
}

void PhotoFileCheck::judge(const ListedFile& file, const QString& path) {
    const Bounds& bounds = file.drawing ? m_ofDrawings : m_ofPhotos;
    const QString name = QString("%1 '%2' ").arg(kindOf(file), file.name);
    const qint64 size = QFileInfo(path).size();
    if (size == 0) return add(file, name + "は空です。");

    if (bounds.pixels) {
        const Images::Info info = Images::info(path);
        if (info.kind == Images::Kind::Unknown)
            add(file, name + "を画像として開くことができません。");
        else if (qint64(info.size.width()) * info.size.height() < m_pixels)
            add(file, name + "の画素数が足りません。");
    }
    if (bounds.biggest && size >= m_biggest) add(file, name + "のファイルサイズが大きすぎます。");
    if (bounds.smallest && size <= m_smallest) add(file, name + "のファイルサイズが小さすぎます。");
    if (m_exif && !file.drawing && path.endsWith(u".JPG", Qt::CaseInsensitive)) judgeShootingData(file, path);
}

void PhotoFileCheck::judgeShootingData(const ListedFile& file, const QString& path) {
    static const QString suspicion =
        "　発注者から写真の改ざんとみなされる可能性があるため、納品には適していません。";
    const QString name = QString("写真ファイル '%1' に").arg(file.name);
    const auto data = Exif::read(path);
    if (!data && Images::info(path).kind == Images::Kind::Unknown)
        return add(file, name + "含まれるExif情報に関するチェックができませんでした");

    const QString stored = data ? data->DateTimeOriginal.first(qMin(10, data->DateTimeOriginal.size())) : "";
    const QDate shot = QDate::fromString(stored, "yyyy:MM:dd");
    if (!shot.isValid()) return add(file, name + "Exif情報が埋め込まれていません。" + suspicion);
    const auto photo = m_run.PicInfos->Item(QString::number(file.photo));
    if (m_exifDate && photo && photo->ShootDate != shot.toString("yyyy-MM-dd"))
        add(file, "撮影年月日とExif情報の写真の撮影日が一致していません。" + suspicion);
}

void PhotoFileCheck::add(const ListedFile& file, const QString& message) {
    m_run.add(ElementRule::Notice, message, CheckList::Photos, file.photo,
              {m_fileName, file.line, file.column}, file.drawing);
}
