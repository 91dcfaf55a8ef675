// Settings that users keep under a name and choose again: a file each, beside the masters. The first field of
// a file is its set's name.
#pragma once

#include <QByteArray>
#include <QList>
#include <QString>

class QWidget;

class NamedSets {
public:
    struct Set {
        QString name;
        QString file;           // its name only
        bool isShipped = false; // comes with the programs and stays as it is
    };

    // Files are called "<prefix>001<ending>" and so on. Those that begin with the other prefix ship with the
    // programs and stand first.
    NamedSets(const QString& prefix, const QString& ending, const QString& shippedPrefix = {});

    const QList<Set>& list() const { return m_sets; }
    QByteArray read(qsizetype index) const; // throws

    // Stores a set, in the place of the user's own one of that name when he agrees. Returns its place in the
    // list; -1 when nothing was stored, which the user knows then.
    qsizetype save(const QString& name, const QByteArray& content, QWidget* owner);

private:
    QString m_prefix;
    QString m_ending;
    QList<Set> m_sets;
};
