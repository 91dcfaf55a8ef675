// The readable sources of the shipped data: lines of cells separated by tabs. Leading tabs tell a line's
// depth below the lines above it, "、" separates the words of a cell, lines that begin with "#" are for
// readers.
#pragma once

#include <QStringList>

struct SourceLine {
    int depth = 0;
    QStringList cells;

    QString cell(int index) const { return cells.value(index); }
    QStringList words(int index) const { return cells.value(index).split("、", Qt::SkipEmptyParts); }
};

// Throws std::runtime_error when the file can't be read or holds nothing.
QList<SourceLine> readSource(const QString& path);
