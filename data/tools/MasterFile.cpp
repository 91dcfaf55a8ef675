/*
 * Builds a master database under a temporary name and fills it in one transaction, which the
 * constructor opens and finish commits before the file takes its final place. Rows are given by
 * column position and matched to the names that create has kept, so a table must be created before
 * it is filled. The tree keeps one counter for each level and writes through the same file object,
 * which must outlive it. Entries go in from the top level down, since a row takes the latest codes
 * of its parents.
 */
#include "MasterFile.h"

#include <QFile>

#include <stdexcept>

MasterFile::MasterFile(const QString& path, const QString& comment, const QString& description)
    : m_path(path) {
    QFile::remove(path + ".new");
    m_database = Database::create(path + ".new");
    m_database.begin();
    create(
        {"tSysInfo",
         {Column::Long("id"), Column::Text("useappname"), Column::Long("Major"), Column::Long("Minor"),
          Column::Text("Date"), Column::Text("Comment"), Column::Long("importable"), Column::Text("other")},
         "id",
         {}});
    // importable: not yet filled from an older installation.
    add("tSysInfo", {1, "Lumidex", 1, 2, "2004年6月1日", comment, 1, description});
}

void MasterFile::create(const Table& table) {
    table.create(m_database);
    for (const Column& column : table.columns)
        m_columns[table.name] << column.name;
}

void MasterFile::add(const QString& table, const QVariantList& values) {
    const QStringList columns = m_columns.value(table);
    QList<std::pair<QString, QVariant>> row;
    // Columns beyond the given values are left out of the insert; there must not be more values
    // than columns.
    for (qsizetype i = 0; i < values.size(); ++i)
        row << std::pair(columns.at(i), values[i]);
    m_database.insert(table, row);
}

void MasterFile::addList(const QString& table, const QStringList& names) {
    create({table, {Column::Long("ID"), Column::Long("ViewNo"), Column::Text("Name")}, "ID", {}});
    int place = 0;
    for (const QString& name : names) {
        ++place;
        add(table, {place, place, name});
    }
}

void MasterFile::finish() {
    m_database.commit();
    m_database.close();
    // QFile::rename doesn't overwrite an existing file, so the old one has to go first.
    QFile::remove(m_path);
    if (!QFile::rename(m_path + ".new", m_path))
        throw std::runtime_error("cannot write " + m_path.toStdString());
}

CodeTree::CodeTree(MasterFile& file, const QList<Level>& levels)
    : m_file(file), m_levels(levels), m_codes(levels.size(), 0) {
    QList<Column> codes;
    for (qsizetype i = 0; i < levels.size(); ++i) {
        const QString column = "Code" + QString::number(i + 1);
        codes << (levels[i].width ? Column::Text(column, levels[i].width) : Column::Long(column));
        QList<Column> columns = codes;
        columns << Column::Text(levels[i].name);
        for (const QString& more : levels[i].more)
            columns << Column::Text(more);
        m_file.create({levels[i].table, columns, {}, {}});
    }
}

void CodeTree::add(int level, const QVariant& name, const QVariantList& more, int code) {
    advance(level, code);
    insert(level, name, more);
}

void CodeTree::advance(int level, int code) {
    // Code 0 asks for the next number. Levels below start over unless they are running: from 2, 5,
    // 7, advance(2) makes 2, 6, 0, and the next entry of level 3 gets 1.
    m_codes[level - 1] = code ? code : m_codes[level - 1] + 1;
    for (qsizetype i = level; i < m_codes.size(); ++i)
        if (!m_levels[i].running) m_codes[i] = 0;
}

void CodeTree::insert(int level, const QVariant& name, const QVariantList& more) {
    QVariantList values;
    for (int i = 1; i <= level; ++i)
        values << (m_levels[i - 1].width ? QVariant(code(i)) : QVariant(m_codes[i - 1]));
    m_file.add(m_levels[level - 1].table, values << name << more);
}

QString CodeTree::code(int level) const {
    const int width = m_levels[level - 1].width;
    // Padding doesn't cut: with width 2, 7 becomes "07" but 100 stays whole, for the check below
    // to refuse.
    const QString code = QString::number(m_codes[level - 1]).rightJustified(width, '0');
    if (width && code.size() > width)
        throw std::runtime_error("too many entries in " + m_levels[level - 1].table.toStdString());
    return code;
}

void CodeTree::addOutline(const QList<SourceLine>& lines) {
    for (const SourceLine& line : lines) {
        add(line.depth + 1, line.cell(0));
        for (const QString& word : line.words(1))
            add(line.depth + 2, word);
    }
}
