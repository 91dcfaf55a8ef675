// Many files that take the places of others all at once, whatever ends the program. First they wait, each in
// a hidden folder of its root, by the path that it is to have below the root. Once none is missing they
// count, and the old ones no more: whoever comes next puts them in place.
#pragma once

#include "FileHandle.h"

#include <QSet>
#include <QStringList>

class FileExchange {
public:
    // The first root speaks for all. Throws while another program exchanges files there.
    explicit FileExchange(const QStringList& roots);
    // One more.
    void add(const QString& root);
    ~FileExchange(); // what still waits is there for the next one
    FileExchange(const FileExchange&) = delete;
    FileExchange& operator=(const FileExchange&) = delete;

    // Where a file waits that is to lie there below the root; without one, the folder of all that wait.
    static QString placeOf(const QString& root, const QString& file = {});
    // By their paths below the root. What lies in the root itself comes last.
    static QStringList waitingIn(const QString& root);
    // What waits there from another time goes. False when nothing else does.
    static bool keepOnly(const QString& root, const QSet<QString>& wanted);
    // Whether they count already.
    static bool isComplete(const QString& root);

    // All that is to be exchanged waits. The first root's own files get their places at the very end.
    void finish();
    void drop();

    // For whoever comes upon what a program has left: what counts gets its place, and the rest goes.
    static void settle(QStringList roots);

private:
    void lock();
    void putInPlace();

    QStringList m_roots;
    FileHandle m_lock;
};
