// The names that are offered for a job's folders: the classification master for levels 1 to 5, the
// photo-information candidates for the spare levels below.
#pragma once

#include <QList>
#include <QString>
#include <QStringList>

#include <functional>

namespace FolderMaster {

struct Candidate {
    QString name;
    QString reading; // in katakana; the spare levels have none
};

// How the job writes a name of the master in a folder of that level: by its standard, ＲＣ橋脚工 may be
// RC橋脚工.
using Writing = std::function<QString(int level, const QString& name)>;

// Levels 4 and 5 depend on the folders above: a kind belongs to a work type, a subkind to a kind of a work
// type. Without those names, which are the job's, all are listed, each once. What the master can't tell is
// empty, but levels 1 and 2 always have their usual names.
QList<Candidate> Candidates(int level, const QStringList& parents, const Writing& inJob);
// The master's own names for a work type and a kind of the job.
QStringList OwnNames(const QStringList& parents, const Writing& inJob);

} // namespace FolderMaster
