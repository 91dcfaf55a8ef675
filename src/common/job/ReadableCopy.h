// A database of another program, copied whole into tables of ours for as long as the object lives. Queries
// may look up single rows then, and join tables: in the file itself each query reads whole tables, and damage
// shows only at their ends.
#pragma once

#include "Database.h"

#include <QTemporaryDir>

class ReadableCopy {
public:
    // Throws when anything is missing in the file, unless the caller takes that: a line for each table.
    explicit ReadableCopy(const QString& file, QStringList* damage = nullptr);

    const Database& database() const { return m_database; }

    // Files of other programs vary: the table and the columns that such a copy lacks are added, empty. False
    // when the whole table was missing.
    static bool complete(const Database& copy, const QString& table, const QStringList& columns);

private:
    QTemporaryDir m_place;
    Database m_database;
};
