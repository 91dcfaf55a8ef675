// The names that are offered for a job's folders: the classification master for levels 1 to 5, the
// photo-information candidates for the spare levels below.
#pragma once

#include <QList>
#include <QString>

namespace FolderMaster {

struct Candidate {
    QString name;
    QString reading; // in katakana; the spare levels have none
};

// Levels 4 and 5 depend on the folders above: a kind belongs to work types, a subkind to a kind of a work
// type. Without those names all are listed, each once. What the master can't tell is empty, but levels 1 and
// 2 always have their usual names.
QList<Candidate> Candidates(int level, const QString& workType = {}, const QString& kind = {});

} // namespace FolderMaster
