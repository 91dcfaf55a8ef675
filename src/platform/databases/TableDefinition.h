// Tables as plain values: what a schema says of them, and how a database is brought to it.
#pragma once

#include "Database.h"

struct Column {
    enum class Type { Long, Double, Text, Memo, YesNo, Date, Blob };

    QString name;
    Type type = Type::Text;
    QVariant defaultValue; // invalid: Null
    int size = 0;          // of a Text, in characters; a longer one is kept whole all the same

    static Column Long(const QString& name, int defaultValue = 0);
    static Column Double(const QString& name);
    static Column Text(const QString& name, int size = 255, const QString& defaultValue = {});
    static Column Memo(const QString& name);
    static Column YesNo(const QString& name, bool defaultValue = false);
    static Column Date(const QString& name);
    static Column Blob(const QString& name);
};

struct Table {
    QString name;
    QList<Column> columns;
    QString key;         // the primary key; a Long key numbers itself when a row brings none
    QStringList indexes; // plain indexes, each the names of its columns with blanks between

    // Makes the table with its key and indexes; one that exists is a failure.
    void create(const Database& database) const;
    bool isComplete(const Database& database) const;
    // Makes a missing table, or adds the columns and indexes that an existing one lacks; returns the names of
    // the columns that are new. Changes nothing in a complete table.
    QStringList complete(const Database& database) const;
};

// Adds one column; one that exists stays as it is. False when there was nothing to do.
bool addColumn(const Database& database, const QString& table, const Column& column);
// Adds an index on one or more columns (blanks between), named after them; one that exists stays as it is.
void addIndex(const Database& database, const QString& table, const QString& columns, bool unique = false);
