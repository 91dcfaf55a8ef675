#include "MediaFinder.h"

#include "Paths.h"
#include "basFileIO.h"

#include <QDir>
#include <QFile>
#include <QFileInfo>
#include <QRegularExpression>

#include <algorithm>
#include <sys/stat.h>

QString MediaFinder::plainFile(const QString& root, const QString& name) {
    const auto path = Paths::below(root, name);
    if (path && QFileInfo(*path).isFile() && Paths::linkOutOf(root, *path).isEmpty()) return *path;
    // Lists in Shift_JIS have one form of these marks, and names on some systems the other.
    static constexpr char16_t marks[][2] = {{u'～', u'〜'}, {u'－', u'−'}, {u'∥', u'‖'}, {u'―', u'—'},
                                            {u'￠', u'¢'},  {u'￡', u'£'}, {u'￢', u'¬'}};
    QString other = name;
    for (const auto& [listed, written] : marks)
        other.replace(listed, written);
    return other == name ? QString() : plainFile(root, other);
}

// Another medium in the same drive has another folder under the same name.
static QString identityOf(const QString& folder) {
    struct stat info {};
    if (::stat(QFile::encodeName(folder), &info) != 0) return {};
    return QString("%1 %2 %3").arg(info.st_dev).arg(info.st_ino).arg(info.st_mtim.tv_sec);
}

static QStringList foldersIn(const QString& place) {
    return QDir(place).entryList(QDir::Dirs | QDir::NoDotAndDotDot | QDir::NoSymLinks);
}

// As exports name the folders of their discs, and people those of copies.
static QStringList namesOf(int disc) {
    QStringList names;
    for (const char* word : {"DISK", "ディスク", "MEDIA"})
        names << word + QString::number(disc) << QString("%1%2").arg(word).arg(disc, 2, 10, QChar('0'));
    return names;
}

// A first disc may hold documents alone.
static bool hasPhotos(const QString& medium) {
    return !MediaFinder::plainFile(medium, "PHOTO/PHOTO.XML").isEmpty();
}

QStringList MediaFinder::mediaIn(const QString& place, const std::function<bool(const QString&)>& isMedium) {
    QStringList media;
    bool isExport = false;
    for (const QString& name : foldersIn(place)) {
        const QString folder = place + '/' + name;
        if (!isMedium(folder)) continue;
        isExport |= namesOf(1).contains(name, Qt::CaseInsensitive);
        media << folder;
    }
    if (!isExport) return media;
    const auto diskOf = [&](int disc) {
        for (const QString& name : namesOf(disc))
            for (const QString& folder : std::as_const(media))
                if (basFileIO::GetFileName(folder).compare(name, Qt::CaseInsensitive) == 0) return folder;
        return QString();
    };
    for (int disc = 1; disc <= media.size(); ++disc)
        if (const QString folder = diskOf(disc); !folder.isEmpty() && hasPhotos(folder)) return {folder};
    return {diskOf(1)};
}

MediaFinder::MediaFinder(const QString& folder, MediaPrompts& prompts, OtherJob otherJob)
    : m_prompts(prompts),
      m_otherJob(std::move(otherJob)),
      m_name(basFileIO::GetFileName(basFileIO::RemoveBackslash(folder))),
      m_latest(Paths::resolve(basFileIO::RemoveBackslash(folder))) {}

void MediaFinder::addPhoto(int disc, const QString& name) {
    const QString key = name.toUpper();
    m_doNamesRepeat |= m_discOf.value(key, disc) != disc;
    m_discOf[key] = disc;
}

// Some makers put the drawings of all photos onto one disc.
QString MediaFinder::find(int disc, const QString& name) const {
    if (m_replaced.contains(disc)) return {};
    QString path = plainFile(folder(disc), name);
    if (m_doNamesRepeat) return path;
    for (auto other = m_folders.cbegin(); path.isEmpty() && other != m_folders.cend(); ++other)
        path = plainFile(*other, name);
    return path;
}

// The user may name the disc or the folder on it.
QString MediaFinder::onMedium(const QString& medium) const {
    const auto folder = Paths::below(medium, m_name);
    return folder && QFileInfo(*folder).isDir() && Paths::linkOutOf(medium, *folder).isEmpty() ? *folder
                                                                                               : medium;
}

QString MediaFinder::mediumOf(const QString& files) const {
    const bool isBelow = basFileIO::GetFileName(files).compare(m_name, Qt::CaseInsensitive) == 0;
    return isBelow ? basFileIO::GetParentPath(files) : files;
}

static bool isNameOfDisc(const QString& folder) {
    static const QRegularExpression number("\\d+$");
    return namesOf(number.match(folder).captured().toInt()).contains(folder, Qt::CaseInsensitive);
}

// The one at hand, and those that lie beside it, first under the disc's name. That is worth more than names
// of files which every disc has.
QStringList MediaFinder::placesOf(int disc) const {
    const QStringList atHand{folder(disc), m_latest};
    const QString besides = basFileIO::GetParentPath(mediumOf(m_latest)) + '/';
    QStringList named, others;
    for (const QString& name : foldersIn(besides))
        if (namesOf(disc).contains(name, Qt::CaseInsensitive))
            named << onMedium(besides + name);
        else if (isNameOfDisc(name))
            others << onMedium(besides + name);
    return m_doNamesRepeat ? named + atHand : atHand + named + others + m_folders.values();
}

static qint64 sizeOf(const QString& place, const QString& name) {
    const QString path = MediaFinder::plainFile(place, name);
    return path.isEmpty() ? -1 : QFileInfo(path).size();
}

// By the name of its folder, by its own number, or by a photo that was seen on another one. Some makers give
// all discs the same number: then it tells nothing.
bool MediaFinder::isOtherDisc(const QString& place, int disc, int itsNumber) const {
    if (!m_doNamesRepeat) return false;
    const QString name = basFileIO::GetFileName(mediumOf(place));
    if (namesOf(disc).contains(name, Qt::CaseInsensitive)) return false;
    bool isNumbered = itsNumber > 0, isKnown = false;
    for (auto seen = m_seen.cbegin(); seen != m_seen.cend(); ++seen) {
        const qint64 size = sizeOf(place, seen->photo);
        if (seen.key() != disc) {
            isNumbered &= seen->number != itsNumber;
            isKnown |= size == seen->size;
        } else if (size >= 0 && size != seen->size) {
            return true;
        }
    }
    return isNumbered ? itsNumber != disc : isKnown;
}

// One that lacks a photo needn't be changed, so that any other tells it.
bool MediaFinder::isIn(QStringList places, int disc, const QStringList& names, Asks asks) {
    places << placesOf(disc);
    places.removeDuplicates();
    m_refused.clear();
    m_replaced.remove(disc);
    for (const QString& place : std::as_const(places)) {
        const auto held = std::ranges::find_if(
            names, [&place](const QString& name) { return !plainFile(place, name).isEmpty(); });
        if (held == names.end()) continue;
        const Other other = m_otherJob ? m_otherJob(place) : Other();
        if (other.job.isEmpty() && !isOtherDisc(place, disc, other.disc) &&
            isAccepted(other.delivery, disc, asks)) {
            m_replaced.remove(disc);
            m_latest = m_folders[disc] = place;
            m_looked[disc] = identityOf(place);
            if (m_discOf.contains(held->toUpper())) // discs may share drawings
                m_seen[disc] = {*held, sizeOf(place, *held), other.disc};
            return true;
        }
        if (!other.job.isEmpty()) m_refused = other.job;
        if (place == folder(disc)) m_replaced << disc;
    }
    m_looked[disc] = identityOf(folder(disc));
    return false;
}

bool MediaFinder::isAccepted(const QByteArray& delivery, int disc, Asks asks) {
    if (delivery.isEmpty()) return true;
    if (asks == Asks::User && !m_deliveries.contains(delivery))
        m_deliveries[delivery] = m_prompts.takesOtherDelivery(disc);
    return m_deliveries.value(delivery);
}

bool MediaFinder::isUnchanged(int disc) const {
    return !m_looked.contains(disc) || m_looked[disc] == identityOf(folder(disc));
}

bool MediaFinder::isAtHand(int disc, const QStringList& names) {
    return isIn({}, disc, names, Asks::Nobody);
}

// Desktops name the folder of a disc by its label: the next one may appear beside the last.
MediaPrompts::Disc MediaFinder::require(int disc, const QStringList& names) {
    const auto askAnew = [this] { // about what he refused: he may see it otherwise now
        m_deliveries.removeIf([](const auto& delivery) { return !*delivery; });
    };
    askAnew();
    if (isIn({}, disc, names, Asks::User)) return MediaPrompts::Disc::Inserted;
    QString place = mediumOf(m_latest);
    const QString besides = basFileIO::GetParentPath(place);
    const QStringList before = foldersIn(besides);
    for (;;) {
        const auto answer = m_prompts.insertDisc(disc, place);
        if (answer != MediaPrompts::Disc::Inserted) return answer;
        askAnew();
        place = Paths::resolve(basFileIO::RemoveBackslash(place.trimmed()));
        QStringList places{onMedium(place)};
        for (const QString& name : foldersIn(besides))
            if (!before.contains(name)) places << onMedium(besides + '/' + name);
        if (isIn(places, disc, names, Asks::User)) return answer;
        if (!m_refused.isEmpty()) m_prompts.refuseDisc(disc, m_refused);
    }
}
