#include "PrintJob.h"

#include "Failure.h"
#include "FileHandle.h"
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
#include <QFileDialog>
#include <QPainter>
#include <QPdfWriter>
#include <QStandardPaths>

#include <cerrno>
#include <chrono>
#include <future>

namespace {

// Qt writes a PDF without asking whether it arrives. This file remembers the first failure.
class PdfFile final : public QIODevice {
public:
    explicit PdfFile(const QString& path)
        : m_path(path), m_file(FileHandle::open(QFile::encodeName(path), O_WRONLY | O_CREAT | O_TRUNC)) {
        m_error = m_file ? 0 : errno;
        open(QIODevice::WriteOnly | QIODevice::Unbuffered);
    }

    void requireWhole() const {
        if (m_error != 0) throw Failure::fromErrno(m_error, m_path);
    }
    void finish() {
        if (!m_file.close() && m_error == 0) m_error = errno;
        requireWhole();
    }

protected:
    qint64 readData(char*, qint64) override { return -1; }
    qint64 writeData(const char* data, qint64 size) override {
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

SheetPlan planOf(const PagedDocument& document) {
    return SheetPlan(document.pageCount(), document.sheetStyle().spread);
}

} // namespace

void drawSheet(PagePainter& painter, PagedDocument& document, const PrintSetup& setup, int sheet) {
    for (const PlacedPage& page :
         placePages(document, planOf(document), sheet, setup.isLandscape, setup.sides == Sides::LongEdge)) {
        if (!setup.hasRoomFor(page.needed))
            painter.report(
                QStringLiteral("%1 ページ目が用紙に収まりません。用紙のサイズと向きを確かめてください。")
                    .arg(page.page));
        painter.painter().save();
        painter.translate(page.origin);
        document.drawPage(painter, page.page);
        painter.painter().restore();
    }
}

QString firstProblems(const QStringList& problems, qsizetype most) {
    const QString text = problems.mid(0, most).join(u'\n');
    return problems.size() > most ? text + QStringLiteral("\nほか %1 件").arg(problems.size() - most) : text;
}

bool PrintJob::run(const QList<int>& sheets, Progress& progress) {
    // Collated copies are jobs of their own; the others have to lie in the document, side by side.
    const int copies = m_setup.printer.isFile || m_setup.isCollated ? 1 : m_setup.copies;
    const QList<int> sides = SheetPlan::sides(sheets, copies, false, m_setup.isTwoSided());
    const TemporaryFile pdf;
    if (!writePdf(pdf.path(), sides, progress)) return false;
    if (!m_setup.printer.isFile) return send(pdf.path(), progress);
    Paths::copyFile(pdf.path(), m_setup.file);
    return true;
}

bool PrintJob::writePdf(const QString& file, const QList<int>& sides, Progress& progress) {
    constexpr int sheetsAhead = 3; // whose photos are decoded meanwhile
    PdfFile device(file);
    device.requireWhole();
    QPdfWriter writer(&device);
    writer.setTitle(m_document.title());
    writer.setCreator(mdlLX6App::GetAppTitle());
    writer.setResolution(int(Twips::PerInch));
    // Exactly the printer's paper: a page of another size would be shrunk or moved.
    writer.setPageLayout(QPageLayout(
        QPageSize(m_setup.chosenPaper().size / Twips::PerPoint, QPageSize::Point, {}, QPageSize::ExactMatch),
        m_setup.isLandscape ? QPageLayout::Landscape : QPageLayout::Portrait, {}));
    QPainter painter(&writer);

    qsizetype prepared = 0;
    for (qsizetype i = 0; i < sides.size(); ++i) {
        const int sheet = sides[i];
        const qsizetype copy = sides.first(i).count(sheet) + 1;
        QString what = m_document.progressText();
        if (what.isEmpty())
            what = m_setup.copies > 1 && !m_setup.isCollated
                       ? QStringLiteral("%1 ページ目( %2 部目)を印刷中です...").arg(sheet).arg(copy)
                       : QStringLiteral("%1 ページ目を印刷中です...").arg(sheet);
        if (!progress.step(double(i) / double(sides.size()), what)) return false;
        if (i > 0) writer.newPage();
        if (sheet == 0) continue;

        for (; prepared < std::min(sides.size(), i + 1 + sheetsAhead); ++prepared)
            m_pictures.prepare(
                1, [&](PagePainter& page) { drawSheet(page, m_document, m_setup, sides[prepared]); });
        PagePainter page(painter, 1, &m_pictures);
        drawSheet(page, m_document, m_setup, sheet);
        for (const QString& problem : page.problems())
            if (!m_problems.contains(problem)) m_problems.append(problem);
        device.requireWhole();
    }
    painter.end();
    device.finish();
    return progress.step(1);
}

// The file for a PDF; empty when the user gives up.
static QString askForFile(QWidget* owner, const QString& title) {
    QString name = title.isEmpty() ? QStringLiteral("印刷") : title;
    name.replace(u'/', u'_');
    QFileDialog dialog(owner, QStringLiteral("PDF ファイルに保存"),
                       QStandardPaths::writableLocation(QStandardPaths::DocumentsLocation),
                       QStringLiteral("PDF ファイル (*.pdf)"));
    dialog.setAcceptMode(QFileDialog::AcceptSave);
    dialog.setDefaultSuffix(QStringLiteral("pdf"));
    dialog.selectFile(name + QStringLiteral(".pdf"));
    return dialog.exec() == QDialog::Accepted ? dialog.selectedFiles().value(0) : QString();
}

bool PrintJob::show(QWidget* owner, PagedDocument& document, const PrintSetup& setup,
                    const QList<int>& sheets) {
    const QString title = QStringLiteral("印刷");
    PrintSetup own = setup;
    if (own.printer.isFile && own.file.isEmpty()) own.file = askForFile(owner, document.title());
    if (own.printer.isFile && own.file.isEmpty()) return false;
    PrintJob job(document, own);
    try {
        ProgressWindow window(owner, QStringLiteral("印刷しています..."),
                              QStringLiteral("印刷を中止します。よろしいですか？"), title);
        if (!job.run(sheets, window)) return false;
    } catch (...) {
        Messages::warn(owner, basErrTrap::CurrentFailure().description(), title);
        return false;
    }
    if (!job.problems().isEmpty())
        Messages::warn(owner,
                       QStringLiteral("次の項目は正しく印刷できませんでした。\n\n") +
                           firstProblems(job.problems(), 10),
                       title);
    return true;
}

// On a thread of its own: a server that doesn't answer must not stop the windows.
bool PrintJob::send(const QString& file, Progress& progress) const {
    const QString title = m_document.title();
    const Printers::Job job{
        .title = title.isEmpty() ? QStringLiteral("LX8") : QStringLiteral("LX8 - ") + title,
        .copies = m_setup.isCollated ? m_setup.copies : 1,
        .paper = m_setup.chosenPaper().key,
        .source =
            m_setup.printer.sources.isEmpty() ? QByteArray() : m_setup.printer.sources[m_setup.source].key,
        .sides = m_setup.sides};
    std::atomic<bool> isCancelled = false;
    std::future<bool> answer = std::async(
        std::launch::async, [&] { return Printers::print(m_setup.printer.name, file, job, isCancelled); });
    while (answer.wait_for(std::chrono::milliseconds(20)) != std::future_status::ready)
        if (!progress.step(1, QStringLiteral("プリンタに送信しています..."))) isCancelled = true;
    return answer.get();
}
