// Pages on their way to a printer or into a PDF file.
#pragma once

#include "PagePictures.h"
#include "PrintSetup.h"

#include <QList>
#include <QStringList>

class PagedDocument;
class PagePainter;
class Progress;
class QWidget;

// A sheet of the document on the paper that was chosen: what the preview shows, and what is printed.
void drawSheet(PagePainter& painter, PagedDocument& document, const PrintSetup& setup, int sheet);
// One to a line, and how many more there are.
QString firstProblems(const QStringList& problems, qsizetype most);

class PrintJob {
public:
    PrintJob(PagedDocument& document, const PrintSetup& setup) : m_document(document), m_setup(setup) {}

    // Prints sheets of the document's plan, as often and in the order that the setup says. False when the
    // user gave up: then nothing is printed, and no file is left. Throws a Failure.
    bool run(const QList<int>& sheets, Progress& progress);
    // What couldn't be printed as it should, such as missing photos.
    const QStringList& problems() const { return m_problems; }

    // The same in front of the user: asks for the name of a PDF file, shows the progress, and tells what went
    // wrong. False when nothing was printed.
    static bool show(QWidget* owner, PagedDocument& document, const PrintSetup& setup,
                     const QList<int>& sheets);

private:
    bool writePdf(const QString& file, const QList<int>& sides, Progress& progress);
    bool send(const QString& file, Progress& progress) const;

    PagedDocument& m_document;
    const PrintSetup& m_setup;
    PagePictures m_pictures;
    QStringList m_problems;
};
