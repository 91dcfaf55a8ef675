/*
 * Tests listed pictures against the settings and reports each finding through add. Check either
 * judges the files at their own paths or groups them by medium and goes through the discs in turn.
 * For a disc, findDisc makes sure that it is at hand, judgeDisc compares names and number, and
 * judge then tests the single files. The disc's state is shared: readDisc fills m_paths from
 * m_folder, so it has to run again whenever the folder changes, and m_listed must be complete
 * before judgeUnlisted looks for strays.
 */
#include "PhotoFileCheck.h"

#include "Dates.h"
#include "DeliveredPhotos.h"
#include "Exif.h"
#include "Failure.h"
#include "Images.h"
#include "MediumNames.h"
#include "Paths.h"
#include "StandardVersion.h"
#include "basFileIO.h"

#include <QDirIterator>
#include <QFileInfo>

#include <map>

static QString kindOf(const ListedFile& file) {
    return file.drawing ? "参考図ファイル" : "写真ファイル";
}

static const QString photoFolder = "PIC", drawingFolder = "DRA";

static const QString& folderOf(const ListedFile& file) {
    return file.drawing ? drawingFolder : photoFolder;
}

// The key that m_listed and m_paths share. Capitals make the lookup independent of letter case:
// "p0000001.jpg" of a photo becomes "PIC/P0000001.JPG".
static QString keyOf(const ListedFile& file) {
    return folderOf(file) + '/' + file.name.toUpper();
}

static QString missing(const ListedFile& file, const QString& name) {
    return QString("%1 '%2' が見つかりません。").arg(kindOf(file), name);
}

// The order of the members matters here: m_finder takes m_nobody, m_folder asks m_finder, and
// m_ofDrawings reads m_ofPhotos, so a drawing's test is on only if the photos' test is on too.
// Pixels are set in units of 10,000 and sizes in KB: 100 means 1,000,000 pixels or 102,400 bytes.
PhotoFileCheck::PhotoFileCheck(CheckRun& run, const CheckSettings& settings, const QString& photoFile)
    : m_run(run),
      m_fileName(basFileIO::GetFileName(photoFile)),
      m_finder(basFileIO::GetParentPath(photoFile), run.Prompts ? *run.Prompts : m_nobody,
               run.CheckWizard ? StandardVersion::OtherJobsThan(basFileIO::GetParentPath(photoFile))
                               : MediaFinder::OtherJob()),
      m_folder(m_finder.folder(1)),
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
        // A false result from judge means that the file isn't there, which is reported instead of
        // any other finding.
        if (!judge(file, file.path)) add(file, missing(file, file.name));
        ++m_done;
    }
    return true;
}

// A medium that the delivery doesn't have was reported with the photo's number.
bool PhotoFileCheck::checkDiscs(const QList<ListedFile>& files) {
    // The map is sorted, so the discs are asked for in ascending order of their numbers.
    std::map<int, Disc> discs;
    for (const ListedFile& file : files) {
        // Noted before the medium is tested, so that a file with an impossible medium number isn't
        // reported as unlisted as well.
        m_listed << keyOf(file);
        if (file.medium < 1 || file.medium > m_run.MediaMax) continue;
        discs[file.medium] << &file;
        if (!file.drawing) m_finder.addPhoto(file.medium, keyOf(file));
    }
    readDisc();
    judgeUnlisted(); // also when none of its photos is listed

    for (const auto& [number, disc] : discs) {
        if (!findDisc(number, disc)) return false;
        judgeDisc(number, disc);
        // Starts anew for each disc: IgnoreAll silences the question for the rest of this one,
        // while the missing files are still reported.
        bool isAsked = true;
        for (const ListedFile* file : disc) {
            while (true) {
                if (!goOn(*file)) return false;
                if (const QString path = pathOf(*file); !path.isEmpty() && judge(*file, path)) break;
                const QString message = missing(*file, folderOf(*file) + '\\' + file->name);
                const auto answer =
                    isAsked ? m_run.Prompts->missingFile(message) : MediaPrompts::Missing::IgnoreAll;
                if (answer == MediaPrompts::Missing::Retry) {
                    // The user may have put the file in place meanwhile, so the folders are read
                    // again and the same file is judged once more.
                    readDisc();
                    continue;
                }
                isAsked = answer != MediaPrompts::Missing::IgnoreAll;
                add(*file, message);
                break;
            }
            ++m_done;
        }
    }
    return true;
}

// Photos of several discs may share a drawing, which then lies on each.
PhotoFileCheck::Disc PhotoFileCheck::marksOf(const Disc& files) {
    Disc photos = files;
    photos.removeIf([](const ListedFile* file) { return file->drawing != 0; });
    return photos.isEmpty() ? files : photos;
}

// One telling file found in m_paths is enough to take the disc as present. False ends the whole
// check.
bool PhotoFileCheck::findDisc(int number, const Disc& files) {
    QStringList names;
    bool isHere = false;
    for (const ListedFile* file : marksOf(files)) {
        names << folderOf(*file) + '/' + file->name;
        isHere |= !pathOf(*file).isEmpty();
    }
    // When names repeat between discs, a match proves little: P0000001.JPG may lie on disc 1 and
    // disc 2. The finder must then confirm the disc, and in the folder that was read.
    if (isHere && m_finder.doNamesRepeat())
        isHere = m_finder.isAtHand(number, names) && m_finder.folder(number) == m_folder;
    if (!isHere) {
        if (!goOn(*files.first())) return false;
        const auto answer = m_finder.require(number, names);
        if (answer == MediaPrompts::Disc::Cancelled) m_run.Abort();
        if (m_finder.doNamesRepeat()) m_paths.clear(); // another disc's are no substitute
        // Ignored carries on with what m_paths holds, so the absent files come up one by one. Any
        // other answer but Inserted gives up.
        if (answer != MediaPrompts::Disc::Inserted) return answer == MediaPrompts::Disc::Ignored;
        // The folder is set first, as readDisc reads from it. The new disc's strays are still to
        // be judged, and the number in the index no longer applies.
        m_folder = m_finder.folder(number);
        readDisc();
        m_isDiscJudged = m_isFirstDisc = false;
    }
    if (!m_isDiscJudged) judgeUnlisted();
    return true;
}

// What a link borrows from elsewhere isn't on the disc.
void PhotoFileCheck::readDisc() {
    m_paths.clear();
    const auto isBorrowed = [this](const QString& path) {
        return !Paths::linkOutOf(m_folder, path).isEmpty();
    };
    for (const QString& kind : {photoFolder, drawingFolder}) {
        const QString folder = Paths::resolve(m_folder + '/' + kind);
        // A folder that is itself a link out of the disc is passed over whole; links among its
        // files are tested singly below.
        if (isBorrowed(folder)) continue;
        for (QDirIterator file(folder, QDir::Files | QDir::Hidden); file.hasNext();) {
            const QString path = file.next();
            if (file.fileInfo().isSymLink() && isBorrowed(path)) continue;
            m_paths[kind + '/' + file.fileName().toUpper()] = path;
        }
    }
}

// The numbers on the disc at hand agree, and its names are spelt as the photo file has them.
void PhotoFileCheck::judgeDisc(int number, const Disc& files) {
    const MediumNames names(m_folder);
    for (const QString& kind : {photoFolder, drawingFolder}) {
        const QString folder = QFileInfo(Paths::resolve(m_folder + '/' + kind)).fileName();
        if (const QString fault = names.fault(folder, kind); !fault.isEmpty()) add({}, fault);
    }
    // The number is in question only on the first disc, and only if the index gave one that
    // differs from the number wanted.
    bool isNumberJudged = !m_isFirstDisc || m_run.MediaNumber == 0 || m_run.MediaNumber == number;
    const Disc marks = marksOf(files);
    for (const ListedFile* file : files) {
        const QString path = pathOf(*file);
        if (path.isEmpty()) continue;
        if (const QString fault = names.fault(path.section('/', -1), file->name.toUpper()); !fault.isEmpty())
            add(*file, fault);
        if (isNumberJudged || !marks.contains(file)) continue;
        isNumberJudged = true; // one stands for all
        add(*file, QString("メディア番号が '%1' の写真が、メディア番号 '%2' のメディアに入っています。")
                       .arg(number)
                       .arg(m_run.MediaNumber));
    }
}

void PhotoFileCheck::judgeUnlisted() {
    m_isDiscJudged = true;
    // A hash has no fixed order, so the names are collected and sorted to report them alike in
    // each run.
    QStringList unlisted;
    for (auto file = m_paths.cbegin(); file != m_paths.cend(); ++file)
        if (!m_listed.contains(file.key()))
            unlisted << file.key().section('/', 0, 0) + '\\' + file->section('/', -1);
    unlisted.sort();
    for (const QString& file : unlisted)
        add({}, QString("ファイル '%1' は写真管理ファイルに記入されていません。").arg(file));
}

QString PhotoFileCheck::pathOf(const ListedFile& file) const {
    return m_paths.value(keyOf(file));
}

bool PhotoFileCheck::goOn(const ListedFile& file) {
    // The share done is taken before the file is judged: the third of four files shows 2 / 4 =
    // 0.5.
    return m_run.goOn(double(m_done) / m_count, "写真ファイルのサイズや画素数をチェックしています・・・",
                      "ファイル： " + file.name);
}

// A disc can be taken out, and a share can drop, while a file is read.
bool PhotoFileCheck::judge(const ListedFile& file, const QString& path) {
    const Bounds& bounds = file.drawing ? m_ofDrawings : m_ofPhotos;
    const QString name = QString("%1 '%2' ").arg(kindOf(file), file.name);
    // The picture is tested before its existence, so that a file lost during the reading counts as
    // missing and not as a faulty picture. Without a fault or a size test, the file system isn't
    // asked.
    const QString fault = pictureFault(path);
    qint64 size = 0;
    if (!fault.isEmpty() || bounds.biggest || bounds.smallest) {
        const QFileInfo found(path);
        size = found.size(); // asked first, it also tells whether the file exists
        if (!found.exists()) return false;
    }
    if (!fault.isEmpty()) {
        // A picture that can't be used gets this one finding; the tests of pixels, sizes and
        // shooting data are skipped.
        add(file, name + fault, Failure::InvalidPicture);
        return true;
    }

    if (bounds.pixels) {
        const Images::Info info = Images::info(path);
        // Multiplied in 64 bits, as the product of two int sides can overflow. Exactly the
        // required number of pixels passes.
        if (isPicture(info.kind) && qint64(info.size.width()) * info.size.height() < m_pixels)
            add(file, name + "の画素数が足りません。");
    }
    // Both limits count as faults themselves: with 1024 as the smallest size, 1024 bytes is too
    // small and 1025 passes.
    if (bounds.biggest && size >= m_biggest) add(file, name + "のファイルサイズが大きすぎます。");
    if (bounds.smallest && size <= m_smallest) add(file, name + "のファイルサイズが小さすぎます。");
    if (m_exif && !file.drawing && path.endsWith(u".JPG", Qt::CaseInsensitive)) judgeShootingData(file, path);
    return true;
}

void PhotoFileCheck::judgeShootingData(const ListedFile& file, const QString& path) {
    static const QString suspicion =
        "　発注者から写真の改ざんとみなされる可能性があるため、納品には適していません。";
    const QString name = QString("写真ファイル '%1' に").arg(file.name);
    const auto data = Exif::read(path);
    // Without data, an unreadable picture is told apart from a sound one that merely carries no
    // Exif data.
    if (!data && !isPicture(Images::info(path).kind))
        return add(file, name + "含まれるExif情報に関するチェックができませんでした");

    // Missing data and an unusable date both end in an invalid QDate and get the same finding.
    const QDate shot = data ? Exif::dayOf(data->DateTimeOriginal) : QDate();
    if (!shot.isValid()) return add(file, name + "Exif情報が埋め込まれていません。" + suspicion);
    const auto photo = m_run.PicInfos->Item(QString::number(file.photo));
    // Older files have no hyphens.
    if (m_exifDate && photo && Dates::withoutHyphens(photo->ShootDate) != Dates::stored(shot))
        add(file, "撮影年月日とExif情報の写真の撮影日が一致していません。" + suspicion);
}

void PhotoFileCheck::add(const ListedFile& file, const QString& message, int number) {
    m_run.add(ElementRule::Notice, message, CheckList::Photos, file.photo,
              {m_fileName, file.line, file.column}, file.drawing, number);
}
