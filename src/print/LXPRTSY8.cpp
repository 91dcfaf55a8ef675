// The library LXPRTSY8. Each task opens the job for as long as it lasts.
#include "LXPRTSY8.h"

#include "AlbumDocument.h"
#include "ComponentRegistry.h"
#include "CoverDocument.h"
#include "Failure.h"
#include "Messages.h"
#include "Paths.h"
#include "PointerHourglass.h"
#include "PrintCommand.h"
#include "ProjectDatabase.h"
#include "ThumbnailDocument.h"
#include "Twips.h"
#include "basErrTrap.h"
#include "basGetSpecialFolder.h"
#include "basRegCtrlEx.h"
#include "basShell.h"
#include "frmPageSet.h"
#include "frmPreview.h"

#include <QFileInfo>
#include <QHash>
#include <QPointer>

using LXPRTSY8::JobKind;
using LXPRTSY8::Photos;

namespace {

// The record of a job that keeps printer and paper.
int recordOf(JobKind kind) {
    return kind == JobKind::Thumbnails ? 1 : kind == JobKind::Cover ? 2 : 0;
}

// What jobs that can't be written would keep, by their files and records, for as long as the program runs.
QHash<std::pair<QString, int>, PageSettings> unwritten;

// Printer and paper for the length of a task. The job keeps what the user changed; the rest follows the
// pages.
class Setup : public PrintSetup {
public:
    Setup(ProjectDatabase& job, JobKind kind, const QSizeF& page) : m_job(job), m_kind(kind) {
        const PageSettings record = job.IsDatabaseOpen() ? keptRecord() : PageSettings();
        take(record, page);
        m_start = *this;
        // A job that has no record begins without booklets, whatever the one before it had.
        if (job.IsDatabaseOpen())
            basRegCtrlEx::SaveAppSetting("Print", "StyleSpread", int(record.StyleSpread));
        fitSheet();
    }
    ~Setup() {
        attempt([this] { keepChanges(); });
    }

    // A thumbnail sheet is printed on the paper for which its cells are laid out.
    void fitSheet() {
        if (m_kind != JobKind::Thumbnails) return;
        attempt([this] { keepChanges(); });
        fitTo(ThumbnailStyle::load().paper.size() * Twips::PerMm);
        m_start = *this;
    }

private:
    void keepChanges() const {
        PageSettings record = keptRecord();
        noteChanges(record, m_start);
        record.StyleSpread = short(basRegCtrlEx::GetAppSettingLong("Print", "StyleSpread", 0));
        if (m_job.IsReadOnly())
            unwritten.insert(place(), record);
        else
            m_job.SetPageSettings(recordOf(m_kind), record);
    }
    std::pair<QString, int> place() const { return {m_job.GetDatabaseFile(), recordOf(m_kind)}; }
    PageSettings keptRecord() const {
        const PageSettings record = m_job.GetPageSettings(recordOf(m_kind));
        return m_job.IsReadOnly() ? unwritten.value(place(), record) : record;
    }

    ProjectDatabase& m_job;
    const JobKind m_kind;
    PrintSetup m_start; // before the user changed anything
};

QSizeF usualPage(JobKind kind) {
    if (kind == JobKind::Thumbnails || kind == JobKind::Cover) return QSizeF(210, 297) * Twips::PerMm;
    const LayoutChoice layout = LayoutChoice::ofSettings();
    const CSize size = PageLayouts::load().GetLayoutSheet(layout.LayoutID, layout.LayoutName).Size;
    return QSizeF(size.cx, size.cy);
}

// Covers that were exported before stay.
QString freeCoverFile(const QString& folder) {
    for (int number = 1;; ++number) {
        const QString file =
            folder + (number == 1 ? QString("/表紙.rtf") : QString("/表紙(%1).rtf").arg(number));
        if (!QFileInfo::exists(file)) return file;
    }
}

class Print final : public LXPRTSY8::Print {
public:
    bool ShowPageSet(QWidget* owner, JobKind kind) override {
        return whileOpen([&] {
            Setup setup(m_job, kind, usualPage(kind));
            return showPageSet(owner, kind, setup);
        });
    }

    bool ShowPrintDlg(QWidget* owner, int album) override {
        return whileOpen([&] {
            const std::unique_ptr<JobDocument> document = load(JobKind::Album, album, {});
            if (!document) return false;
            Setup setup(m_job, JobKind::Album, document->pageSize(1));
            PrintCommand command{*document, setup};
            command.pageSetup = [&] { // albums are printed from their editor
                if (showPageSet(owner, JobKind::EditedAlbum, setup)) document->reload();
            };
            return command.run(owner) == PrinterDialog::Print;
        });
    }

    void ShowPreview(QWidget* owner, JobKind kind, int id, Photos photos) override {
        whileOpen([&] {
            const std::unique_ptr<JobDocument> document = load(kind, id, photos);
            if (!document) return false;
            Setup setup(m_job, kind, document->pageSize(1));
            PreviewOffers offers;
            offers.pageSetup = [&](QWidget* preview) {
                if (!showPageSet(preview, kind, setup)) return false;
                setup.fitSheet();
                const PointerHourglass busy;
                return basErrTrap::reported([&] { document->reload(); });
            };
            const bool isCover = kind == JobKind::Cover;
            offers.pageMoves = offers.parity = !isCover;
            offers.explainsSpread = kind == JobKind::Album || kind == JobKind::EditedAlbum;
            if (isCover) offers.commands = {{"Export", "ｴｸｽﾎﾟｰﾄ", "ワープロに表紙を出力します", "export"}};
            frmPreview preview(owner, *document, setup, offers);
            QObject::connect(&preview, &frmPreview::run, &preview, [&] {
                basErrTrap::reported([&] { exportCover(static_cast<CoverDocument&>(*document), &preview); });
            });
            preview.exec();
            return true;
        });
    }

private:
    // False when the job can't be opened or the task fails, which the user is told.
    template <typename Task>
    bool whileOpen(Task&& task) {
        // A page setup can be changed without a job.
        if (!DataFile.isEmpty() && !basErrTrap::reported([&] { return m_job.OpenProjectFile(DataFile); }))
            return false;
        const bool done = basErrTrap::reported(task);
        m_job.CloseProjectDatabase(false);
        return done;
    }

    // Nothing when there is nothing to print, which the user is told.
    std::unique_ptr<JobDocument> load(JobKind kind, int id, Photos photos) {
        const PointerHourglass busy;
        if (kind == JobKind::Cover) return std::make_unique<CoverDocument>(m_job);
        if (kind == JobKind::Thumbnails)
            return std::make_unique<ThumbnailDocument>(
                m_job, ThumbnailSource{ThumbnailSource::Kind(int(photos)), id});
        auto album = std::make_unique<AlbumDocument>(m_job, id);
        if (album->pageCount() > 0) return album;
        Messages::warn(nullptr, "印刷可能なデータがありません。", "印刷プレビュー");
        return {};
    }

    bool showPageSet(QWidget* owner, JobKind kind, PrintSetup& setup) {
        return frmPageSet(kind, setup, m_job, owner).exec() == QDialog::Accepted;
    }

    void exportCover(const CoverDocument& cover, QWidget* owner) const {
        using namespace basGetSpecialFolder;
        const QString file =
            freeCoverFile(m_job.IsReadOnly() ? GetSpecialFolder(CSIDL_PERSONAL) : m_job.GetDataFolder());
        Paths::writeFile(file, cover.toRtf());
        basShell::ShellOpen(file, [owner = QPointer(owner), file] {
            Messages::warn(
                owner,
                "Word を起動できませんでした。この機能を使用するには、Word 97 以上がインストールされている"
                "必要があります。\n\n作成したファイル: " +
                    file,
                "エクスポート");
        });
    }

    ProjectDatabase m_job{ProjectDatabase::Owner::Library};
};

} // namespace

std::span<const ComponentClass> lxComponentClasses() {
    static constexpr ComponentClass classes[] = {{"LXPRTSY8.Print", newComponent<Print>}};
    return classes;
}
