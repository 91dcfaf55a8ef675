/*
 * Turns a UTF-8 text into lines of cells, taking the leading tabs off as depth before the rest is
 * split at tabs.
 */
#include "Source.h"

#include <QFile>

#include <stdexcept>

QList<SourceLine> readSource(const QString& path) {
    QFile file(path);
    if (!file.open(QIODevice::ReadOnly)) throw std::runtime_error("cannot read " + path.toStdString());

    QList<SourceLine> lines;
    for (const QString& text : QString::fromUtf8(file.readAll()).split('\n')) {
        if (text.isEmpty() || text.startsWith('#')) continue;
        SourceLine line;
        while (line.depth < text.size() && text[line.depth] == '\t')
            ++line.depth;
        line.cells = text.mid(line.depth).split('\t');
        lines << line;
    }
    // Blank and "#" lines don't count, so callers can rely on at least one real line.
    if (lines.isEmpty()) throw std::runtime_error("nothing in " + path.toStdString());
    return lines;
}
