#include "MediaFinder.h"

#include "Paths.h"
#include "basFileIO.h"

#include <QDir>
#include <QFileInfo>

#include <algorithm>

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

static QStringList foldersIn(const QString& place) {
    return QDir(place).entryList(QDir::Dirs | QDir::NoDotAndDotDot | QDir::NoSymLinks);
}

// As exports name the folders of their discs.
static QStringList namesOf(int disc) {
    return {QString("DISK%1").arg(disc), QString("DISK%1").arg(disc, 2, 10, QChar('0')),
            QString("ディスク%1").arg(disc), QString("ディスク%1").arg(disc, 2, 10, QChar('0'))};
}

QStringList MediaFinder::mediaIn(const QString& place, const std::function<bool(const QString&)>& isMedium) {
    QStringList media;
    for (const QString& name : foldersIn(place)) {
        const QString folder = place + '/' + name;
        if (!isMedium(folder)) continue;
        if (namesOf(1).contains(name, Qt::CaseInsensitive)) return {folder};
        media << folder;
    }
    return media;
}

MediaFinder::MediaFinder(const QString& folder, MediaPrompts& prompts, OtherJob otherJob)
    : m_prompts(prompts),
      m_otherJob(std::move(otherJob)),
      m_name(basFileIO::GetFileName(basFileIO::RemoveBackslash(folder))),
      m_latest(Paths::resolve(basFileIO::RemoveBackslash(folder))) {}

QString MediaFinder::find(int disc, const QString& name) const {
    return plainFile(folder(disc), name);
}

// The user may name the disc or the folder on it.
QString MediaFinder::onMedium(const QString& medium) const {
    const auto folder = Paths::below(medium, m_name);
    return folder && QFileInfo(*folder).isDir() && Paths::linkOutOf(medium, *folder).isEmpty() ? *folder
                                                                                               : medium;
}

QString MediaFinder::medium() const {
    const bool isBelow = basFileIO::GetFileName(m_latest).compare(m_name, Qt::CaseInsensitive) == 0;
    return isBelow ? basFileIO::GetParentPath(m_latest) : m_latest;
}

// One that lacks a photo needn't be changed, so that any other tells it.
bool MediaFinder::isIn(QStringList places, int disc, const QStringList& names) {
    places << folder(disc) << m_latest;
    const QString besides = basFileIO::GetParentPath(medium()) + '/';
    for (const QString& name : namesOf(disc))
        if (const QString place = Paths::resolve(besides + name);
            QFileInfo(place).isDir() && Paths::linkOutOf(besides, place).isEmpty())
            places << onMedium(place);
    const auto holdsAny = [&names](const QString& place) {
        return std::ranges::any_of(names,
                                   [&](const QString& name) { return !plainFile(place, name).isEmpty(); });
    };
    m_refused.clear();
    for (const QString& place : std::as_const(places)) {
        if (!holdsAny(place)) continue;
        const QString other = m_otherJob ? m_otherJob(place) : QString();
        if (other.isEmpty()) {
            m_latest = m_folders[disc] = place;
            return true;
        }
        m_refused = other;
    }
    return false;
}

bool MediaFinder::isAtHand(int disc, const QStringList& names) {
    return isIn({}, disc, names);
}

// Desktops name the folder of a disc by its label: the next one may appear beside the last.
MediaPrompts::Disc MediaFinder::require(int disc, const QStringList& names) {
    if (isAtHand(disc, names)) return MediaPrompts::Disc::Inserted;
    QString place = medium();
    const QString besides = basFileIO::GetParentPath(place);
    const QStringList before = foldersIn(besides);
    for (;;) {
        const auto answer = m_prompts.insertDisc(disc, place);
        if (answer != MediaPrompts::Disc::Inserted) return answer;
        place = Paths::resolve(basFileIO::RemoveBackslash(place.trimmed()));
        QStringList places{onMedium(place)};
        for (const QString& name : foldersIn(besides))
            if (!before.contains(name)) places << onMedium(besides + '/' + name);
        if (isIn(places, disc, names)) return answer;
        if (!m_refused.isEmpty()) m_prompts.refuseDisc(disc, m_refused);
    }
}
