#include "CheckPHOTOB1.h"

#include "BuildingTexts.h"
#include "BuildingWorks.h"
#include "DeliveredPhotos.h"
#include "Failure.h"
#include "FileNames.h"
#include "FolderNames.h"
#include "MediaFinder.h"
#include "StandardVersion.h"
#include "basFileIO.h"

#include <QDirIterator>
#include <QFileInfo>

using BuildingTexts::List;

bool CheckPHOTOB1::Check() {
    const QString works = BuildingTexts::find(m_folder, List::Works),
                  photos = BuildingTexts::find(m_folder, List::Photos);
    m_listName = photos.isEmpty() ? BuildingTexts::nameOf(List::Photos) : basFileIO::GetFileName(photos);
    const bool hasWorks = isThere(BuildingTexts::nameOf(List::Works), works, CheckList::Index);
    if (hasWorks) readText(works, CheckList::Index);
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

QStringList CheckPHOTOB1::readText(const QString& path, CheckList list) {
    const QString name = basFileIO::GetFileName(path);
    try {
        bool isShiftJis = true;
        const QStringList lines = BuildingTexts::lines(path, &isShiftJis);
        if (!isShiftJis)
            m_run.add(ElementRule::Error, QString("'%1' の文字コードが Shift_JIS ではありません。").arg(name),
                      list, 0, {name, 1, 1});
        return lines;
    } catch (const Failure& failure) {
        m_run.addFileError(failure.number(), failure.description(), list, {name});
        return {};
    }
}

// --- the list --------------------------------------------------------------------------------------------

void CheckPHOTOB1::readList(const QString& path) {
    const QStringList lines = readText(path, CheckList::Photos);
    for (qsizetype i = 0; i < lines.size(); ++i)
        if (!lines[i].isEmpty()) readLine(lines[i], int(i) + 1);
}

// Names from the top down. In a list of our own for the check of a job they may hold the mark that separates
// them on a medium.
void CheckPHOTOB1::readLine(const QString& text, int line) {
    const QString separator(m_run.CheckWizard ? 1 : 4, u'\\');
    if (!text.startsWith(u'\\'))
        return add({{}, 0, line},
                   QString("%1 の %2 行目が正しくありません。").arg(m_listName, QString::number(line)));
    if (!text.startsWith(separator)) return; // a folder without photos
    QStringList names = text.sliced(separator.size()).split(separator);
    const QString file = names.takeLast();
    if (!file.endsWith(u".JPG", Qt::CaseInsensitive)) {
        if (BuildingWorks::isPicture(file))
            add({{}, 0, line}, QString("写真ファイル '%1' の拡張子が JPG ではありません。").arg(file));
        return;
    }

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
    MediaFinder finder(m_folder, *m_run.Prompts, StandardVersion::OtherJobsThan(m_folder));
    for (int disc = 2; !m_run.AbortFlag() && mayBeElsewhere(); ++disc) {
        const auto answer = finder.require(disc, m_missing.keys());
        if (answer == MediaPrompts::Disc::Cancelled) m_run.Abort();
        if (answer != MediaPrompts::Disc::Inserted) break;
        const qsizetype before = m_missing.size();
        judgeDisc(finder.folder(disc));
        if (m_missing.size() == before) break; // it brought nothing new, and no later one will
    }
    if (m_run.AbortFlag()) return false;
    if (!m_otherEncoding.isEmpty()) // an editor saves them all alike: one stands for the others
        m_run.add(ElementRule::Error,
                  QString("写真のテキストファイル %1 件の文字コードが Shift_JIS ではありません。('%2' など)")
                      .arg(m_otherEncoding.size())
                      .arg(m_otherEncoding.first()),
                  CheckList::Photos, 0, {m_otherEncoding.first(), 1, 1});
    if (const QString hidden = FolderNames::whyHidden(m_folder); !hidden.isEmpty()) add({}, hidden);
    QList<qsizetype> missing = m_missing.values();
    std::ranges::sort(missing);
    for (const qsizetype place : std::as_const(missing))
        add(m_photos[place], QString("写真ファイル '%1' が見つかりません。").arg(m_photos[place].name));
    return true;
}

// What a Mac or a desktop hides beside the photos counts only where the list names it.
static bool isHidden(const QString& name) {
    return name.startsWith(u'.') || name.contains("/.");
}

void CheckPHOTOB1::judgeDisc(const QString& folder) {
    QHash<QString, qsizetype> listed; // by their files, as every reader of the medium finds them
    for (qsizetype i = 0; i < m_photos.size(); ++i)
        if (const QString path = MediaFinder::plainFile(folder, m_photos[i].name); !path.isEmpty())
            listed[path.toUpper()] = i;
    int done = 0;
    for (QDirIterator file(folder, QDir::Files | QDir::Hidden | QDir::NoSymLinks,
                           QDirIterator::Subdirectories);
         file.hasNext();) {
        const QString path = file.next(), name = path.sliced(folder.size() + 1);
        const bool isDrawing = name.endsWith(u".BMP", Qt::CaseInsensitive); // of a photo of the same name
        if (!isDrawing && !name.endsWith(u".JPG", Qt::CaseInsensitive)) continue;
        const auto place = listed.constFind((path.chopped(3) + "JPG").toUpper());
        if (place == listed.cend() && isHidden(name)) continue;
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
        if (place == listed.cend()) {
            add({}, QString("ファイル '%1' は %2 に記入されていません。").arg(name, m_listName));
            continue;
        }
        m_missing.remove(m_photos[*place].name.toUpper());
        m_first = m_first < 0 ? *place : std::min(m_first, *place);
        m_last = std::max(m_last, *place);
        const QString text = name.chopped(3) + "TXT";
        bool isShiftJis = true;
        attempt([&] { BuildingTexts::lines(MediaFinder::plainFile(folder, text), &isShiftJis); });
        if (!isShiftJis) m_otherEncoding << text;
        if (!fault.isEmpty())
            add(m_photos[*place], QString("写真ファイル '%1' ").arg(file.fileName()) + fault);
    }
}
