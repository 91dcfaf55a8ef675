// What the user chose for printing: the printer with its paper, tray and orientation, and the copies. It
// belongs to the program; the system's own defaults stay as they are.
#pragma once

#include "Printers.h"

#include <QSizeF>

struct PageSettings;

struct PrintSetup {
    // What goes onto labels and cards begins on one side, whatever the printer usually does.
    enum Start { AsPrinter, OneSided };
    explicit PrintSetup(Start start = AsPrinter);

    Printer printer;
    int paper = 0; // places in the printer's lists
    int source = 0;
    bool isLandscape = false;
    int copies = 1;
    bool isCollated;
    Sides sides = Sides::One;
    QString file; // of a PDF; empty: the user is asked

    // An empty name means the system's own choice. The paper stays as far as the printer has it.
    void choosePrinter(const QString& name);
    // Another printer gets the page's own paper, not what stood in for it. What the user chose goes along,
    // made to measure if need be.
    void changePrinter(const QString& name);
    void takePaper(int place); // the user's choice
    // From now on what the user chose for this printer holds, as long as the program runs.
    void remember() const;
    const Paper& chosenPaper() const { return printer.papers[paper]; }
    QSizeF sheetSize() const; // twips, as the paper lies
    bool hasRoomFor(const QSizeF& page) const;
    bool isTwoSided() const { return sides != Sides::One; }
    // The same, but with its paper turned where the page has room only so.
    PrintSetup turnedFor(const QSizeF& page) const;

    // The printer's paper of this size (twips, as it lies). False when it has none: then the paper stays.
    bool choosePaper(const QSizeF& page);
    // Or one made to measure. False when the printer doesn't take it: then it is the printer's usual one.
    bool fitTo(const QSizeF& page);
    // The same for a page whose paper is wider than long itself, as labels on a roll are.
    bool fitToWidePaper(const QSizeF& page);

    // What the user once chose for a job, as its record tells; all else is as the page wants it. So are
    // papers and trays that don't exist any more.
    void take(const PageSettings& record, const QSizeF& page);
    // Notes in the record what the user has chosen since then.
    void noteChanges(PageSettings& record, PrintSetup before) const;

private:
    bool chooseListed(const QSizeF& size);
    bool takes(const QSizeF& size) const; // when it is made to measure
    bool addPaper(const QSizeF& size);

    Start m_start;
    QSizeF m_page; // for which the paper was chosen; empty when the user chose it
    bool m_isWidePaper = false;
};
