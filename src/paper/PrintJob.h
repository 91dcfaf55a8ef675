// Pages on their way to a printer or into a PDF file.
#pragma once

#include "PagePictures.h"
#include "PrintSetup.h"

#include <QList>
#include <QStringList>

#include <functional>

class PagedDocument;
class PagePainter;
class Progress;
class QWidget;

// The choice as it holds for a sheet: a page that has room only on the turned paper gets it turned. Booklets
// keep what the user chose.
PrintSetup setupOf(const PagedDocument& document, const PrintSetup& setup, int sheet);
// A sheet of the document on the paper that was chosen: what the preview shows, and what is printed.
void drawSheet(PagePainter& painter, PagedDocument& document, const PrintSetup& setup, int sheet);
// What was reported, each kind once, with the first of those whom it concerns and how many more there are.
QString problemsByKind(const QStringList& problems, qsizetype most);

class PrintJob {
public:
    PrintJob(PagedDocument& document, const PrintSetup& setup) : m_document(document), m_setup(setup) {}

    // Prints sheets of the document's plan, as often and in the order that the setup says. False when the
    // user gave up: then nothing is printed, and no file is left. Throws a Failure.
    bool run(const QList<int>& sheets, Progress& progress);
    // What can't be printed as it should, such as missing photos. Known once all pages are made: whoever
    // wants to decide by it is asked before anything is sent.
    const QStringList& problems() const { return m_problems; }
    std::function<bool(const QStringList& problems)> accepts;

    // The same in front of the user: asks for the name of a PDF file, shows the progress, and tells what will
    // go wrong; the user may decline then, to choose other paper. After a failure he may choose, too.
    enum Outcome { Printed, GivenUp, Declined };
    static Outcome show(QWidget* owner, PagedDocument& document, const PrintSetup& setup,
                        const QList<int>& sheets);

private:
    bool writePdf(const QString& file, const QList<int>& sides, Progress& progress);
    void noteChangesOfOthers(const QList<int>& sheets);
    bool send(const QString& file, Progress& progress) const;

    PagedDocument& m_document;
    const PrintSetup& m_setup;
    PagePictures m_pictures;
    QStringList m_problems;
    bool m_isDeclined = false;
};
