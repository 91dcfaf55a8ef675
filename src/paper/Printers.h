// The printers of this computer with their papers and trays, and a PDF file, which is always among them.
#pragma once

#include <QByteArray>
#include <QList>
#include <QSizeF>
#include <QString>

#include <atomic>

struct Paper {
    static constexpr int NoNumber = 256; // of papers that only the printer knows, or the user

    QByteArray key; // by which the printer knows it
    QString name;
    int number;  // by which settings know it
    QSizeF size; // twips, upright
};

struct PaperSource {
    QByteArray key;
    QString name;
    int number;
};

enum class Sides { One, LongEdge, ShortEdge };

struct Printer {
    QString name;        // by which settings know it
    QString description; // what people call it
    QList<Paper> papers;
    QSizeF leastSize{0, 0}; // of papers made to measure, twips; without limits as long as none are known
    QSizeF mostSize{1e9, 1e9};
    QList<PaperSource> sources;
    int usualPaper = 0; // places in the lists
    int usualSource = 0;
    bool isFile = false;
    bool printsBothSides = false;
    Sides usualSides = Sides::One;
};

namespace Printers {

struct Entry {
    QString name;
    QString description;
};
// The PDF file comes last.
QList<Entry> all();
// The one that the user's system prefers; the PDF file when there is none.
QString usual();
// Asks the printer for its papers and trays. Without an answer it has the common papers.
Printer get(const QString& name);

// Hands a PDF to the printer as one job for each copy. Throws a Failure when it isn't taken.
// Once the flag is set it takes them back, and answers false.
struct Job {
    QString title;
    int copies = 1;
    QByteArray paper;
    QByteArray source; // empty for the printer's choice
    Sides sides = Sides::One;
};
bool print(const Printer& printer, const QString& pdf, const Job& job, const std::atomic<bool>& isCancelled);

} // namespace Printers
