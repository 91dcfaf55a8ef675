#include "CheckPHOTOB1.h"

#include "BuildingTexts.h"
#include "DeliveredPhotos.h"
#include "Failure.h"
#include "FileNames.h"
#include "MediaFinder.h"
#include "Text.h"
#include "basFileIO.h"

#include <QDirIterator>
#include <QFileInfo>

using BuildingTexts::List;

bool CheckPHOTOB1::Check() {
    const QString works = BuildingTexts::find(m_folder, List::Works),
                  photos = BuildingTexts::find(m_folder, List::Photos);
    m_listName = photos.isEmpty() ? BuildingTexts::nameOf(List::Photos) : basFileIO::GetFileName(photos);
    const bool hasWorks = isThere(BuildingTexts::nameOf(List::Works), works, CheckList::Index);
    if (!isThere(m_listName, photos, CheckList::Photos)) return false;
    readList(photos);
    return (!m_run.CheckWizard || checkPictures()) && hasWorks;
}

bool CheckPHOTOB1::isThere(const QString& name, const QString& path, CheckList list) {
    if (path.isEmpty()) m_run.addFileError(Failure::FileNotFound, "ファイルが見つかりません。", list, {name});
    return !path.isEmpty();
}

void CheckPHOTOB1::add(const Photo& photo, const QString& message) {
    m_run.add(ElementRule::Notice, message, CheckList::Photos, photo.number,
              {m_listName, photo.line, photo.line ? 1 : 0});
}

// --- the list --------------------------------------------------------------------------------------------

void CheckPHOTOB1::readList(const QString& path) {
    QFile file(path);
    if (!file.open(QIODevice::ReadOnly))
        return m_run.addFileError(Failure::AccessDenied, file.errorString(), CheckList::Photos, {m_listName});
    const QStringList lines = Text::fromCp932(file.readAll()).split(u'\n');
    for (qsizetype i = 0; i < lines.size(); ++i)
        if (const QString line = QString(lines[i]).remove(u'\r'); !line.isEmpty()) readLine(line, int(i) + 1);
}

// Names from the top down. In a list of our own for the check of a job they may hold the mark that separates
// them on a medium.
void CheckPHOTOB1::readLine(const QString& text, int line) {
    const QString separator(m_run.CheckWizard ? 1 : 4, u'\\');
    if (!text.startsWith(u'\\'))
        return add({{}, 0, line}, QString("%1 の %2 行目が正しくありません。").arg(m_listName).arg(line));
    if (!text.startsWith(separator)) return; // a folder without photos
    QStringList names = text.sliced(separator.size()).split(separator);
    const QString file = names.takeLast();
    if (!file.endsWith(u".JPG", Qt::CaseInsensitive)) return;

    const Photo photo{(names + QStringList(file)).join(u'/'), file.mid(1, 7).toInt(), line};
    m_run.PicInfos->AddNew(QString::number(photo.number));
    PicInfo3& record = *m_run.PicInfos->Item(QString::number(photo.number));
    constexpr qsizetype numbered = 8; // P0000001
    record.SerialNo = QString::number(photo.number);
    record.PicFileName = file.first(qMin(numbered, file.size() - 4)) + ".JPG";
    record.PicFileTitle = file.chopped(4).mid(numbered).trimmed();
    QString* const folders[] = {&record.Folder1, &record.Folder2, &record.Folder3, &record.Folder4,
                                &record.Folder5};
    for (qsizetype i = 0; i < std::min<qsizetype>(names.size(), std::size(folders)); ++i)
        *folders[i] = names[i];

    for (const QString& name : std::as_const(names))
        judgeName(name, photo);
    judgeName(file, photo);
    m_missing[photo.name.toUpper()] = m_photos.size();
    m_photos << photo;
}

void CheckPHOTOB1::judgeName(const QString& name, const Photo& photo) {
    for (const QString& fault : FileNames::faults(name, FileNames::Wording::OfDelivery))
        add(photo, fault);
}

// --- the pictures ----------------------------------------------------------------------------------------

// The discs hold the photos one after the other: one that lacks between two others is on none.
bool CheckPHOTOB1::mayBeElsewhere() const {
    return std::ranges::any_of(m_missing,
                               [this](qsizetype place) { return place < m_first || place > m_last; });
}

// The list names the photos of all discs, and doesn't say which disc has which.
bool CheckPHOTOB1::checkPictures() {
    judgeDisc(m_folder);
    MediaFinder finder(m_folder, *m_run.Prompts);
    for (int disc = 2; !m_run.AbortFlag() && mayBeElsewhere(); ++disc) {
        const auto answer = finder.require(disc, m_missing.keys());
        if (answer == MediaPrompts::Disc::Cancelled) m_run.Abort();
        if (answer != MediaPrompts::Disc::Inserted) break;
        judgeDisc(finder.folder(disc));
    }
    if (m_run.AbortFlag()) return false;
    QList<qsizetype> missing = m_missing.values();
    std::ranges::sort(missing);
    for (const qsizetype place : std::as_const(missing))
        add(m_photos[place], QString("写真ファイル '%1' が見つかりません。").arg(m_photos[place].name));
    return true;
}

void CheckPHOTOB1::judgeDisc(const QString& folder) {
    QHash<QString, qsizetype> listed; // by their files, as every reader of the medium finds them
    for (qsizetype i = 0; i < m_photos.size(); ++i)
        if (const QString path = MediaFinder::plainFile(folder, m_photos[i].name); !path.isEmpty())
            listed[path.toUpper()] = i;
    int done = 0;
    for (QDirIterator file(folder, QDir::Files | QDir::NoSymLinks, QDirIterator::Subdirectories);
         file.hasNext();) {
        const QString path = file.next(), name = path.sliced(folder.size() + 1);
        const bool isDrawing = name.endsWith(u".BMP", Qt::CaseInsensitive); // of a photo of the same name
        if (!isDrawing && !name.endsWith(u".JPG", Qt::CaseInsensitive)) continue;
        const QString fault = pictureFault(path);
        if (!QFileInfo::exists(path)) continue; // the disc was taken out: the rest of its photos is missing
        if (isDrawing) {
            const Photo photo{{}, file.fileName().mid(1, 7).toInt(), 0};
            if (!fault.isEmpty()) add(photo, QString("参考図ファイル '%1' ").arg(file.fileName()) + fault);
            continue;
        }
        ++done;
        if (!m_run.goOn(double(done) / double(m_photos.size() + done),
                        "写真ファイルをチェックしています・・・", "ファイル： " + file.fileName()))
            return;
        const auto place = listed.constFind(path.toUpper());
        if (place == listed.cend()) {
            add({}, QString("ファイル '%1' は %2 に記入されていません。").arg(name, m_listName));
            continue;
        }
        m_missing.remove(m_photos[*place].name.toUpper());
        m_first = m_first < 0 ? *place : std::min(m_first, *place);
        m_last = std::max(m_last, *place);
        if (!fault.isEmpty())
            add(m_photos[*place], QString("写真ファイル '%1' ").arg(file.fileName()) + fault);
    }
}
