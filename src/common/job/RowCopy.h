// Copies rows of a table from one database to another, or within one.
#pragma once

#include "Database.h"

#include <QHash>

#include <functional>

// Ids before the copy, and after it.
using IdMap = QHash<int, int>;

// Which rows are copied, and what changes on the way. Column names are spelled as in the target.
struct RowCopy {
    QString where{}; // a condition with ? for the values; empty: all rows
    QVariantList values{};
    QString order{}; // column names; empty: as stored
    QString from{};  // what stands behind FROM, when the source isn't a table of the same name

    // Every row gets the next free id. Otherwise rows keep their ids, except where one is taken.
    bool newIds = false;
    // Columns that name rows copied before; a row that names one that wasn't copied is left out, 0 stays 0.
    QHash<QString, IdMap> references{};
    // The same, but the row doesn't depend on it: it comes without (0).
    QHash<QString, IdMap> links{};
    // Columns that get the same value in every row.
    QVariantHash set{};

    // Runs behind each row; what it throws ends the copy.
    std::function<void()> copied{};
    // Where the source is damaged: what it lacks is added here, a line a table, and what can be read is
    // copied. Without it that is thrown.
    QStringList* damage = nullptr;
};

// Columns go by name; those that the target lacks are left out, and Null becomes the column's default. A
// failure is thrown and leaves no row behind. From another database any number of rows may come.
IdMap CopyTableRows(const Database& source, const Database& target, const QString& table,
                    const RowCopy& how = {});

// Gives a table the columns that only the source's has, with the source's types and defaults.
void AddMissingColumns(const Database& source, const Database& target, const QString& table);
