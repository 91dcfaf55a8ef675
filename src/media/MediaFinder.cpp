#include "MediaFinder.h"

#include "Paths.h"
#include "basFileIO.h"

#include <QFileInfo>

#include <algorithm>

QString MediaFinder::plainFile(const QString& root, const QString& name) {
    const auto path = Paths::below(root, name);
    if (path && QFileInfo(*path).isFile() && Paths::linkOutOf(root, *path).isEmpty()) return *path;
    // Lists in Shift_JIS have one form of these marks, and names on some systems the other.
    const QString other = QString(name).replace(u'～', u'〜').replace(u'－', u'−').replace(u'∥', u'‖');
    return other == name ? QString() : plainFile(root, other);
}

MediaFinder::MediaFinder(const QString& folder, MediaPrompts& prompts)
    : m_prompts(prompts),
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

// One that lacks a photo needn't be changed, so that any other tells it.
bool MediaFinder::isAtHand(int disc, const QStringList& names) {
    const QString besides = basFileIO::GetParentPath(basFileIO::GetParentPath(m_latest)) + '/';
    QStringList places{folder(disc), m_latest};
    for (const QString& name :
         {QString("DISK%1").arg(disc), QString("DISK%1").arg(disc, 2, 10, QChar('0')),
          QString("ディスク%1").arg(disc), QString("ディスク%1").arg(disc, 2, 10, QChar('0'))})
        if (const QString medium = Paths::resolve(besides + name);
            QFileInfo(medium).isDir() && Paths::linkOutOf(besides, medium).isEmpty())
            places << onMedium(medium);
    const auto holdsAny = [&names](const QString& place) {
        return std::ranges::any_of(names,
                                   [&](const QString& name) { return !plainFile(place, name).isEmpty(); });
    };
    const auto found = std::ranges::find_if(places, holdsAny);
    if (found == places.end()) return false;
    m_latest = m_folders[disc] = *found;
    return true;
}

MediaPrompts::Disc MediaFinder::require(int disc, const QStringList& names) {
    while (!isAtHand(disc, names)) {
        QString medium = m_name.compare(u"PHOTO", Qt::CaseInsensitive) == 0
                             ? basFileIO::GetParentPath(m_latest)
                             : m_latest;
        const auto answer = m_prompts.insertDisc(disc, medium);
        if (answer != MediaPrompts::Disc::Inserted) return answer;
        m_latest = onMedium(Paths::resolve(basFileIO::RemoveBackslash(medium.trimmed())));
        m_folders.remove(disc);
    }
    return MediaPrompts::Disc::Inserted;
}
