/*
 * Prints sheets by way of a PDF. PrintJob::show() settles the file, opens the progress window and
 * runs the job; run() draws all sides into a temporary PDF, adds what others changed meanwhile,
 * and has the user accept the collected problems. Only then does the PDF go to the printer or to
 * the chosen file. Failures travel as exceptions up to show(), while false from run() means that
 * the user cancelled or declined.
 */
#include "PrintJob.h"

#include "Failure.h"
#include "FileAccess.h"
#include "FileHandle.h"
#include "FileNames.h"
#include "FileWindows.h"
#include "Messages.h"
#include "PagePainter.h"
#include "PagedDocument.h"
#include "Paths.h"
#include "ProgressWindow.h"
#include "SheetPlan.h"
#include "Twips.h"
#include "basErrTrap.h"
#include "basTempPath.h"
#include "mdlLX6App.h"

#include <QFile>
#include <QHash>
#include <QPainter>
#include <QPdfWriter>
#include <QStandardPaths>

#include <cerrno>
#include <chrono>
#include <future>

namespace {

// Qt 6.4 and 6.8 write a PDF without asking whether it arrives. This file remembers the first failure.
class PdfFile final : public QIODevice {
public:
    explicit PdfFile(const QString& path)
        : m_path(path),
          m_file(FileHandle::open(QFile::encodeName(path), O_WRONLY | O_CREAT | O_TRUNC, 0666)) {
        // errno has to be read before shareNew(), which may overwrite it.
        m_error = m_file ? 0 : errno;
        FileAccess::shareNew(path);
        // Unbuffered, so that a failed write is known in m_error as soon as Qt has made it, and
        // requireWhole() can tell after each page.
        open(QIODevice::WriteOnly | QIODevice::Unbuffered);
    }

    void requireWhole() const {
        if (m_error != 0) throw Failure::fromErrno(m_error, m_path);
    }
    void finish() {
        // Closing can bring up a write error that came late. An earlier one is kept, as it is
        // nearer to the cause.
        if (!m_file.close() && m_error == 0) m_error = errno;
        requireWhole();
    }

protected:
    qint64 readData(char*, qint64) override { return -1; }
    qint64 writeData(const char* data, qint64 size) override {
        // write() may take less than it was given: if 60 of 100 bytes went out, the next round
        // starts at 60 with 40 left. An interrupted call is repeated; after any other error
        // nothing more is written.
        for (qint64 done = 0; m_error == 0 && done < size;) {
            const ssize_t written = ::write(m_file.get(), data + done, size_t(size - done));
            if (written >= 0)
                done += written;
            else if (errno != EINTR)
                m_error = errno;
        }
        return size; // Qt goes on in any case
    }

private:
    QString m_path;
    FileHandle m_file;
    int m_error;
};

// Holds a name whose file is removed when the job ends, however it ends. A copy would remove the
// same file twice, so there is none.
class TemporaryFile {
public:
    TemporaryFile() : m_path(basTempPath::MakeTempFileName(QStringLiteral("print"))) {
        if (m_path.isEmpty()) throw Failure::fromErrno(errno, basTempPath::GetTempFolder());
    }
    ~TemporaryFile() { QFile::remove(m_path); }
    TemporaryFile(const TemporaryFile&) = delete;
    TemporaryFile& operator=(const TemporaryFile&) = delete;
    const QString& path() const { return m_path; }

private:
    QString m_path;
};

// A page that lies across, on upright paper: its top, or its left side, is at the edge that is bound.
QTransform towardsBinding(const QSizeF& paper, const SheetStyle& style) {
    // Take paper 12000 wide and 17000 high. Bound at the top, a page's left side (x = 0) comes to
    // y = 0, the upper edge, and its top to x = 12000. Otherwise its top (y = 0) comes to x = 0,
    // the left edge, and its left side to y = 17000.
    return style.bindsAtTop ? QTransform(0, 1, -1, 0, paper.width(), 0)
                            : QTransform(0, -1, 1, 0, 0, paper.height());
}

SheetPlan planOf(const PagedDocument& document) {
    return SheetPlan(document.pageCount(), document.sheetStyle().spread);
}

// The first of some names, and how many more there are. Pages that follow each other stand as one.
QString shortList(const QStringList& names, qsizetype most) {
    // Must match the words that drawSheet() and noteChangesOfOthers() put before the colon, or
    // pages no longer join into ranges.
    static const QString pageEnd = QStringLiteral(" ページ目");
    QStringList shown;
    qsizetype told = 0;
    int first = 0, last = 0;
    for (const QString& name : names) {
        const int page = name.endsWith(pageEnd) ? name.chopped(pageEnd.size()).toInt() : 0;
        // Other names count as page 0. Without page > 1, page 1 would follow on from them, or from
        // the initial 0 while shown is still empty.
        if (page > 1 && page == last + 1) {
            shown.last() = QStringLiteral("%1～%2").arg(first).arg(page) + pageEnd;
        } else {
            // Checked only where a new entry would start, so a range at the end can still grow.
            // With most = 1, pages 1, 2, 3, 5 and 7 give 1～3, told is 3, and 2 are left over.
            if (shown.size() == most) break;
            shown << name;
            first = page;
        }
        last = page;
        ++told;
    }
    const QString text = shown.join(QStringLiteral("、"));
    return told == names.size() ? text : text + QStringLiteral(" ほか %1 件").arg(names.size() - told);
}

} // namespace

PrintSetup setupOf(const PagedDocument& document, const PrintSetup& setup, int sheet) {
    const SheetPlan plan = planOf(document);
    const int page = plan.pagesOn(sheet).first;
    // A sheet is turned to suit its page only where it carries a single one. Page 0 is an empty
    // place and has no size to ask for.
    return plan.spread() == Spread::None && page > 0 ? setup.turnedFor(document.pageSize(page)) : setup;
}

void drawSheet(PagePainter& painter, PagedDocument& document, const PrintSetup& setup, int sheet) {
    const PrintSetup own = setupOf(document, setup, sheet);
    const SheetPlan plan = planOf(document);
    const SheetStyle style = document.sheetStyle();
    // True when the paper is turned over at the same edge at which it is bound: the short one for
    // binding at the top, else the long one.
    const bool turnsAtBinding = own.sides == (style.bindsAtTop ? Sides::ShortEdge : Sides::LongEdge);
    for (const PlacedPage& page : placePages(document, plan, sheet, own.isLandscape, turnsAtBinding)) {
        const bool hasRoom = own.hasRoomFor(page.needed);
        if (!hasRoom)
            painter.report(
                QStringLiteral("%1 ページ目：用紙に収まりません。用紙のサイズと向きを確かめてください。")
                    .arg(page.page));
        if (style.bindWidth != 0 || !style.offset.isNull()) {
            // What is needed beyond the page's own size lies before it: with 10000 needed and a
            // page 5000 wide, its half runs from 5000 to 10000. Both rectangles count from the
            // corner of the sheet, hence before the translation.
            const QSizeF size = document.pageSize(page.page); // of two pages each has its half
            const QSizeF before = page.needed - size;
            painter.keepWithin(plan.spread() == Spread::None
                                   ? QRectF({}, own.sheetSize())
                                   : QRectF({before.width(), before.height()}, size));
        }
        // Whatever drawPage() leaves set in the painter, and the shift to the page's origin, must
        // not reach the second page on the sheet.
        painter.painter().save();
        painter.translate(page.origin);
        document.drawPage(painter, page.page);
        painter.painter().restore();
        // A page already reported as too large isn't reported again for running over.
        if (hasRoom && !painter.hasStayedWithin())
            painter.report(
                QStringLiteral(
                    "%1 ページ目：写真や文字が用紙からはみ出します。%2印刷位置を確かめてください。")
                    .arg(page.page)
                    .arg(style.bindWidth != 0 ? QStringLiteral("とじ代の幅と") : QString()));
    }
}

QString problemsByKind(const QStringList& problems, qsizetype most) {
    QStringList kinds;
    QHash<QString, QStringList> names;
    for (const QString& problem : problems) {
        // "3 ページ目：X" gives the kind X and the name "3 ページ目". Without a colon the index is -1, so
        // the whole text is the kind and has no names.
        const qsizetype colon = problem.lastIndexOf(u'：');
        const QString kind = problem.mid(colon + 1);
        if (!kinds.contains(kind)) kinds << kind;
        if (colon >= 0) names[kind] << problem.first(colon);
    }
    for (QString& kind : kinds)
        if (const QStringList all = names.value(kind); !all.isEmpty())
            kind += QStringLiteral("\n　") + shortList(all, most);
    constexpr qsizetype mostKinds = 8; // as much as a message has room for
    // Of 10 kinds the first 8 stay, followed by a line that counts the other 2.
    if (const qsizetype more = kinds.size() - mostKinds; more > 0)
        kinds = kinds.mid(0, mostKinds) << QStringLiteral("ほか %1 件").arg(more);
    return kinds.join(u'\n');
}

bool PrintJob::run(const QList<int>& sheets, Progress& progress) {
    // Collated copies are jobs of their own; the others have to lie in the document, side by side.
    const int copies = m_setup.printer.isFile || m_setup.isCollated ? 1 : m_setup.copies;
    const QList<int> sides = SheetPlan::sides(sheets, copies, false, m_setup.isTwoSided());
    const TemporaryFile pdf;
    if (!writePdf(pdf.path(), sides, progress)) return false;
    // Before the question, so that the user decides on these changes together with the problems
    // found while drawing.
    noteChangesOfOthers(sheets);
    m_isDeclined = !m_problems.isEmpty() && accepts && !accepts(m_problems);
    if (m_isDeclined) return false;
    if (!m_setup.printer.isFile) return send(pdf.path(), progress);
    // The user's file is first touched here, so a job cancelled or declined earlier leaves an
    // existing one as it was.
    Paths::copyFile(pdf.path(), m_setup.file);
    return true;
}

bool PrintJob::writePdf(const QString& file, const QList<int>& sides, Progress& progress) {
    constexpr int sheetsAhead = 3; // whose photos are decoded meanwhile
    // Declared before writer and painter, so that it outlives them: on an early return they may
    // still write to it.
    PdfFile device(file);
    device.requireWhole();
    QPdfWriter writer(&device);
    writer.setTitle(m_document.title());
    writer.setCreator(mdlLX6App::GetAppTitle());
    // Makes one unit of the painter one twip, as drawPage() expects.
    writer.setResolution(int(Twips::PerInch));
    // Exactly the printer's paper: a page of another size would be shrunk or moved.
    writer.setPageLayout(QPageLayout(
        QPageSize(m_setup.chosenPaper().size / Twips::PerPoint, QPageSize::Point, {}, QPageSize::ExactMatch),
        m_setup.isLandscape ? QPageLayout::Landscape : QPageLayout::Portrait, {}));
    const SheetStyle style = m_document.sheetStyle();
    // Printers turn such pages this way or that.
    const bool turnsPages = style.isBound && style.spread == Spread::None && !m_setup.printer.isFile;
    QPainter painter;

    qsizetype prepared = 0;
    for (qsizetype i = 0; i < sides.size(); ++i) {
        const int sheet = sides[i];
        // Counts how often the sheet came before: in 1, 1, 2, 2 the last entry finds one earlier 2
        // and is copy 2.
        const qsizetype copy = sides.first(i).count(sheet) + 1;
        QString what = m_document.progressText();
        if (what.isEmpty())
            what = m_setup.copies > 1 && !m_setup.isCollated
                       ? QStringLiteral("%1 ページ目( %2 部目)を印刷中です...").arg(sheet).arg(copy)
                       : QStringLiteral("%1 ページ目を印刷中です...").arg(sheet);
        if (!progress.step(double(i) / double(sides.size()), what)) return false;
        const bool isAcross =
            sheet == 0 ? m_setup.isLandscape : setupOf(m_document, m_setup, sheet).isLandscape;
        // Has to precede newPage() and begin(), as it applies to the page that starts next.
        writer.setPageOrientation(isAcross && !turnsPages ? QPageLayout::Landscape : QPageLayout::Portrait);
        i > 0 ? writer.newPage() : painter.begin(&writer);
        // An empty side still needs its page in the PDF, or the following sheets would land on the
        // wrong side of the paper.
        if (sheet == 0) continue;

        // Each entry is prepared once: the first round takes entries 0 to 3, the next one entry 4.
        // It draws through the same drawSheet() as below, so that the same pictures are asked for.
        for (; prepared < std::min(sides.size(), i + 1 + sheetsAhead); ++prepared)
            m_pictures.prepare(
                1, [&](PagePainter& page) { drawSheet(page, m_document, m_setup, sides[prepared]); });
        // Replaces the transform of the sheet before, which may have been a turned one.
        painter.setTransform(isAcross && turnsPages ? towardsBinding(m_setup.chosenPaper().size, style)
                                                    : QTransform());
        PagePainter page(painter, 1, &m_pictures);
        drawSheet(page, m_document, m_setup, sheet);
        // Copies in the document draw the same sheet again and would repeat its problems.
        for (const QString& problem : page.problems())
            if (!m_problems.contains(problem)) m_problems.append(problem);
        // Ends the job at the first page that couldn't be written, for instance on a full disk,
        // instead of drawing the rest for nothing.
        device.requireWhole();
    }
    // Writes the end of the PDF, so it must come before finish() closes the file.
    painter.end();
    device.finish();
    return progress.step(1);
}

// While the pages were made: an old text may stand beside a new picture there.
void PrintJob::noteChangesOfOthers(const QList<int>& sheets) {
    // Made before follow() changes the document, so that sheet numbers still mean those that were
    // drawn.
    const SheetPlan plan = planOf(m_document);
    for (const int page : m_document.follow())
        if (sheets.contains(plan.sheetOf(page)))
            m_problems << QStringLiteral(
                              "%1 ページ目：印刷の準備をしているあいだに、ほかのパソコンで変更されました。")
                              .arg(page);
}

// The file for a PDF; empty when the user gives up.
static QString askForFile(QWidget* owner, const QString& title) {
    // The 4 leave room for ".pdf".
    QString name = FileNames::fitting(FileNames::made(title), FileNames::longest - 4);
    if (name.isEmpty()) name = QStringLiteral("印刷");
    const QString documents = QStandardPaths::writableLocation(QStandardPaths::DocumentsLocation);
    const QString ending = QStringLiteral(".pdf");
    return FileWindows::toSave(owner, QStringLiteral("PDF ファイルに保存"), documents + u'/' + name + ending,
                               {QStringLiteral("PDF ファイル (*.pdf)")}, ending);
}

static bool acceptProblems(QWidget* owner, const QString& title, const QStringList& problems) {
    Messages::Message question{
        QStringLiteral("このままでは、次の項目が正しく印刷されません。\n\n") + problemsByKind(problems, 5) +
            QStringLiteral("\n\nこのまま印刷しますか？\n"
                           "（[いいえ] をクリックすると、印刷の設定に戻ります。）"),
        title, QMessageBox::Warning, QMessageBox::Yes | QMessageBox::No, QMessageBox::No};
    // The message shortens long lists of pages; the details hold every problem in full.
    question.details = problems.join(u'\n');
    return Messages::show(owner, question) == QMessageBox::Yes;
}

PrintJob::Outcome PrintJob::show(QWidget* owner, PagedDocument& document, const PrintSetup& setup,
                                 const QList<int>& sheets) {
    const QString title = QStringLiteral("印刷");
    // A copy, so that the file chosen here isn't kept in the caller's setup and is asked for again
    // next time.
    PrintSetup own = setup;
    if (own.printer.isFile && own.file.isEmpty()) own.file = askForFile(owner, document.title());
    if (own.printer.isFile && own.file.isEmpty()) return GivenUp;
    // Outside the try block, as m_isDeclined is read after it. The window inside is gone before a
    // failure is shown.
    PrintJob job(document, own);
    try {
        ProgressWindow window(owner, QStringLiteral("印刷しています..."),
                              QStringLiteral("印刷を中止します。よろしいですか？"), title);
        job.accepts = [&](const QStringList& problems) { return acceptProblems(&window, title, problems); };
        if (job.run(sheets, window)) return Printed;
    } catch (...) {
        Messages::warn(owner, basErrTrap::CurrentFailure().description(), title);
        return Declined;
    }
    return job.m_isDeclined ? Declined : GivenUp;
}

// On a thread of its own: a server that doesn't answer must not stop the windows.
bool PrintJob::send(const QString& file, Progress& progress) const {
    // A longer name isn't taken.
    const QString title = FileNames::fitting(m_document.title(), FileNames::longest - 6);
    // Collated copies are left to the printer: for three, the PDF holds the sheets once and copies
    // is 3. Otherwise run() has already put all copies into the PDF, and 1 is right.
    const Printers::Job job{
        .title = title.isEmpty() ? QStringLiteral("LX8") : QStringLiteral("LX8 - ") + title,
        .copies = m_setup.isCollated ? m_setup.copies : 1,
        .paper = m_setup.chosenPaper().key,
        .source =
            m_setup.printer.sources.isEmpty() ? QByteArray() : m_setup.printer.sources[m_setup.source].key,
        .sides = m_setup.sides};
    std::atomic<bool> isCancelled = false;
    // The thread uses file, job and isCancelled by reference. They outlive it, since the loop
    // waits for its end, and if step() throws, the destructor of answer waits too.
    std::future<bool> answer = std::async(
        std::launch::async, [&] { return Printers::print(m_setup.printer, file, job, isCancelled); });
    // Cancelling only sets the flag; the loop goes on until print() returns, and its answer
    // counts.
    while (answer.wait_for(std::chrono::milliseconds(20)) != std::future_status::ready)
        if (!progress.step(1, QStringLiteral("プリンタに送信しています..."))) isCancelled = true;
    // Also rethrows here what print() threw on its thread, so that show() can report it.
    return answer.get();
}
