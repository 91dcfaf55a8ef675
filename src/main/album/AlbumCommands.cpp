// Albums from the main window: choosing one to edit, adding photos to one, and what the editor needs of the
// main window, such as printing.
#include "AlbumTable.h"
#include "CommandHandlers.h"
#include "FolderPane.h"
#include "FolderTree.h"
#include "LXPRTSY8.h"
#include "LendJob.h"
#include "Messages.h"
#include "OpenAlbum.h"
#include "PhotoPane.h"
#include "PointerHourglass.h"
#include "ProjectDatabase.h"
#include "basErrTrap.h"
#include "frmAlbumEdit.h"
#include "frmAlbumList.h"
#include "frmSelectAlbumMode.h"
#include "mdlCreateObject.h"

namespace {

using LXPRTSY8::JobKind;

// Every path to the editor ends in open(): the mode dialog, the album list, and the album just
// made from a selection. The job is read from the session at each use through job() rather than
// kept, so no database reference outlives a command.
class Albums : public QObject {
public:
    explicit Albums(CommandContext& context) : QObject(&context), m_context(context) {}

    void choose() {
        // Taken before the dialog opens: whether there are photos decides what the dialog is told,
        // and the same list is used after it has closed.
        const QList<int> photos = photosToAdd();
        frmSelectAlbumMode dialog(job(), m_context.folders->currentFolder(), !photos.isEmpty(),
                                  m_context.window);
        const bool isChosen = dialog.exec() == QDialog::Accepted;
        // Done before the answer is looked at, because an album deleted while the dialog was open
        // stays deleted after a cancel too.
        followDeleted();
        if (!isChosen) return;
        if (dialog.wantsAlbumList())
            openFromList({});
        else if (dialog.OpenAlbumID() != 0)
            open(dialog.OpenAlbumID(), dialog.AddPicture() ? photos : QList<int>());
    }

    // With photos, these are added to the album.
    void openFromList(const QList<int>& photos) {
        frmAlbumList dialog(job(), m_context.window, !photos.isEmpty());
        const bool isChosen = dialog.exec() == QDialog::Accepted;
        followDeleted();
        if (isChosen && dialog.OpenAlbumID() != 0) open(dialog.OpenAlbumID(), photos);
    }

    void createFromSelection() {
        const QList<int> photos = m_context.photos->selection();
        if (photos.isEmpty()) return;
        const TreeNode* folder = m_context.folders->tvwFolder->selectedNode();
        // The folder's name is proposed only while the pane shows a folder. Otherwise base stays
        // empty, and freeName() falls back on its usual text.
        const QString base = m_context.photos->showsFolder() && folder ? folder->text() : QString();
        AlbumInfo album;
        const bool isMade = basErrTrap::reported([&] {
            album.AlbumName = AlbumTable::askName(m_context.window, AlbumTable::freeName(job(), base));
            if (!album.AlbumName.isEmpty()) mdlAlbumMain::AddAlbum(job(), album);
        });
        // Both checks are needed: isMade is false after an error, while a cancelled name leaves
        // isMade true and AlbumID at 0.
        if (isMade && album.AlbumID != 0) open(album.AlbumID, photos);
    }

private:
    ProjectDatabase& job() const { return m_context.session.database(); }

    // With nothing selected, the whole content of the pane counts. createFromSelection() and
    // ALBUMLIST_ADDTO don't use this: they do nothing without a selection.
    QList<int> photosToAdd() const {
        const QList<int> selected = m_context.photos->selection();
        return selected.isEmpty() ? m_context.photos->photos() : selected;
    }

    // The editor is made when it is first needed, and kept.
    frmAlbumEdit* editor() {
        if (m_editor) return m_editor;
        m_editor = new frmAlbumEdit(m_context.session, m_context.window);
        linkPhotoInfo(m_context, m_editor);
        // These connections are made once, together with the editor. Made again at each opening,
        // they would run a print command several times for one click.
        connect(m_editor, &frmAlbumEdit::albumClosed, this, &Albums::offerOrder);
        connect(m_editor, &frmAlbumEdit::ShowPageSet, this, [this] {
            print([this](LXPRTSY8::Print& library) { library.ShowPageSet(m_editor, JobKind::EditedAlbum); });
        });
        connect(m_editor, &frmAlbumEdit::AlbumPrint, this, [this](int album) {
            print([=, this](LXPRTSY8::Print& library) { library.ShowPrintDlg(m_editor, album); });
        });
        connect(m_editor, &frmAlbumEdit::AlbumPreview, this, [this](int album) {
            print([=, this](LXPRTSY8::Print& library) {
                library.ShowPreview(m_editor, JobKind::EditedAlbum, album);
            });
        });
        connect(m_editor, &frmAlbumEdit::ThumbnailPreview, this, [this](int album) {
            print([=, this](LXPRTSY8::Print& library) {
                library.ShowPreview(m_editor, JobKind::Thumbnails, album, LXPRTSY8::Photos::OfAlbum);
            });
        });
        return m_editor;
    }

    void open(int album, const QList<int>& photos) {
        if (!photos.isEmpty()) {
            // What was done to the open album since it was saved mustn't be lost.
            const int before = m_editor ? m_editor->album->info().AlbumID : 0;
            // When the album doesn't close, the whole command stops before anything has been
            // written to the database.
            if (m_editor && !m_editor->album->close()) return;
            const PointerHourglass hourglass;
            AddedPhotos result;
            if (!basErrTrap::reported(
                    [&] { result = mdlAlbumMain::AddPhotosToAlbum(job(), album, photos); })) {
                if (before) m_editor->ShowAlbum(before);
                return;
            }
            frmAlbumEdit::tellAdded(m_context.window, result);
        }
        editor()->ShowAlbum(album);
    }

    // An album that was deleted closes; its number may be that of another one soon.
    void followDeleted() {
        if (m_editor) m_editor->album->checkIsThere();
    }

    // The print library works on the job's file, so DataFile has to be set before the task uses
    // the library.
    void print(const std::function<void(LXPRTSY8::Print&)>& task) {
        lendJob(m_context, mdlCreateObject::CreatePrintSystem(),
                [&](LXPRTSY8::Print& library, const JobSession::HandOver& job) {
                    library.DataFile = job.file();
                    task(library);
                });
    }

    // Runs when the editor tells that an album was closed. The user is asked only if the orders
    // differ and the job can be written, and photosChanged goes out only after the sorting has
    // succeeded.
    void offerOrder(int album) {
        // Stays 0 when the orders agree and also when reading fails: value() throws for an album
        // that isn't there, before anything is assigned. One test for 0 then covers both.
        int folder = 0; // whose photos stand in another order
        basErrTrap::reported([&] {
            if (mdlAlbumMain::AlbumOrderDiffers(job(), album))
                folder = mdlAlbumMain::GetAlbumInfo(job(), album).value().FolderID;
        });
        // While the user is asked, another program may delete the album.
        if (folder != 0 && !job().IsReadOnly() && wantsOrder() &&
            basErrTrap::reported([&] { return mdlAlbumMain::SortPhotosByAlbum(job(), album); }))
            emit m_context.session.photosChanged(folder);
        m_context.window->activateWindow();
    }

    bool wantsOrder() const {
        return Messages::show(m_context.window,
                              {.text = "写真一覧の写真並び順をアルバムの順番にあわせて並べ替えますか?",
                               .title = "写真並べ替え",
                               .icon = QMessageBox::Question,
                               .buttons = QMessageBox::Ok | QMessageBox::Cancel}) == QMessageBox::Ok;
    }

    CommandContext& m_context;
    // Null until an album is first opened, which open() and followDeleted() allow for.
    frmAlbumEdit* m_editor = nullptr;
};

} // namespace

void addAlbumCommands(CommandContext& context) {
    // Not deleted here: the context is its QObject parent and deletes it. The handlers copy the
    // pointer, so they may be called as long as the context lives.
    auto* albums = new Albums(context);
    context.handle("IDM_MODE_ALBUM", [=] { albums->choose(); });
    // The context is captured by reference because a plain [=] would try to copy it, and a QObject
    // can't be copied.
    context.handle("ALBUMLIST_ADDTO", [=, &context] {
        if (const QList<int> photos = context.photos->selection(); !photos.isEmpty())
            albums->openFromList(photos);
    });
    context.handle("ALBUMLIST_CREATENEW", [=] { albums->createFromSelection(); });
}
