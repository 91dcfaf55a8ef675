// Where the files of a delivery lie: disc and name in, path out. The discs take turns in a drive, or stand
// side by side as folders (DISK1, DISK2 ...). Whoever reads a medium finds its files here: nobody needs to
// trust it.
#pragma once

#include "MediaPrompts.h"

#include <QHash>
#include <QMap>
#include <QSet>
#include <QStringList>

#include <functional>

class MediaFinder {
public:
    // The plain file of that name below the root, whatever its letter case. Empty when there is none: links
    // that lead out of the root aren't followed, and a pipe or a device is never opened.
    static QString plainFile(const QString& root, const QString& name);

    // The media in a folder that is none itself: the first disc of an export that has photos, or every folder
    // that is one.
    static QStringList mediaIn(const QString& place, const std::function<bool(const QString&)>& isMedium);

    // What the files in such a folder belong to, when it isn't the job at hand: another one, by its name, or
    // another delivery of the same, by what its list of photos holds. And which of several discs it says it
    // is; 0: it doesn't tell.
    struct Other {
        QString job = {};
        QByteArray delivery = {};
        int disc = 0;
    };
    using OtherJob = std::function<Other(const QString& folder)>;

    // The folder in which the files lie on the disc that is at hand: PHOTO; of building works that with their
    // name.
    MediaFinder(const QString& folder, MediaPrompts& prompts, OtherJob otherJob = {});

    // Takes note of each photo of the delivery. Some makers name those of each disc anew, from the first
    // number: then no file tells the disc, but what it says of itself.
    void addPhoto(int disc, const QString& name);
    bool doNamesRepeat() const { return m_doNamesRepeat; }

    // Empty when the disc lacks the file, or isn't at hand: then any other in its place will do that may have
    // it. Asks nobody.
    QString find(int disc, const QString& name) const;
    // Whether the disc is at hand, which any of its files tells.
    bool isAtHand(int disc, const QStringList& names);
    // The same, but the user is asked for the disc until it is in, or he goes on without it.
    MediaPrompts::Disc require(int disc, const QStringList& names);

    // Whether the disc's folder is still the one that was looked at, not that of another medium in its place.
    bool isUnchanged(int disc) const;

    // Where the disc's files lie; that of the latest one when it was never at hand.
    QString folder(int disc) const { return m_folders.value(disc, m_latest); }

private:
    // What a disc that was at hand is known by, since others have photos of the same names.
    struct Seen {
        QString photo;
        qint64 size;
        int number; // that it says of itself; 0: none
    };

    QString onMedium(const QString& medium) const;
    QString mediumOf(const QString& files) const; // as the user knows it
    QStringList placesOf(int disc) const;
    bool isOtherDisc(const QString& place, int disc, int itsNumber) const;
    enum class Asks { Nobody, User };
    // In one of these places, or where discs usually are.
    bool isIn(QStringList places, int disc, const QStringList& names, Asks asks);
    bool isAccepted(const QByteArray& delivery, int disc, Asks asks);

    MediaPrompts& m_prompts;
    const OtherJob m_otherJob;
    QHash<QString, int> m_discOf; // by the photos' names, in capital letters
    bool m_doNamesRepeat = false; // from disc to disc
    QString m_refused;            // whose disc was in when the latest one was looked for
    QSet<int> m_replaced;         // discs in whose place was another one, with files of the same names
    const QString m_name;         // of the folder, on every disc
    QString m_latest;
    QMap<int, QString> m_folders;        // by disc
    QMap<int, QString> m_looked;         // at which folder, by disc
    QMap<int, Seen> m_seen;              // by disc
    QMap<QByteArray, bool> m_deliveries; // what the user said to them
};
