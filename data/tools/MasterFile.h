// One master database while it is being made. The finished file replaces the old one in one step.
#pragma once

#include "Source.h"
#include "TableDefinition.h"

class MasterFile {
public:
    // The comment and the description go into the record that identifies the file.
    MasterFile(const QString& path, const QString& comment, const QString& description = {});

    void create(const Table& table);
    // The values in the order of the table's columns.
    void add(const QString& table, const QVariantList& values);
    // A list of names in their order; a name's place is its id.
    void addList(const QString& table, const QStringList& names = {});
    void finish();
    // For services that write to a master.
    const Database& database() const { return m_database; }

private:
    QString m_path;
    Database m_database;
    QHash<QString, QStringList> m_columns;
};

// Tables that form a tree: each row carries its own code and those of its parents, in columns Code1, Code2, …
class CodeTree {
public:
    struct Level {
        QString table;
        QString name;          // the column of the entry's name
        int width = 0;         // digits of the code, a text; 0: the code is a number
        QStringList more = {}; // further text columns
        bool running = false;  // codes go on through the whole table instead of beginning anew in each parent
    };

    CodeTree(MasterFile& file, const QList<Level>& levels);

    // Adds an entry below the latest one of the level above. Levels count from 1; a Null name is an entry
    // without one. Without a code the entry gets the next one.
    void add(int level, const QVariant& name, const QVariantList& more = {}, int code = 0);
    // The two halves of add, for entries whose further columns depend on their code.
    void advance(int level, int code = 0);
    void insert(int level, const QVariant& name, const QVariantList& more);
    // The code of the latest entry of a level; throws when it is too long.
    QString code(int level) const;

    // The lines of an outline: an entry at the line's depth, the words of its second cell below it.
    void addOutline(const QList<SourceLine>& lines);

private:
    MasterFile& m_file;
    QList<Level> m_levels;
    QList<int> m_codes;
};
