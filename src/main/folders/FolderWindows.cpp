/*
 * Opens the dialogs around folders and their masters and passes changes of the masters on. The two
 * windows for adding folders are made at the first call and kept, and from then on follow the
 * folder chosen in the pane; the other dialogs are opened anew each time. Changes go two ways:
 * namesChanged() renews the names in the add window, classificationChanged() the captions and the
 * tree of the other one. Both work without the windows, since these may not have been opened yet.
 */
#include "FolderWindows.h"

#include "FolderNamePicker.h"
#include "FolderPane.h"
#include "MasterEditing.h"
#include "Masters.h"
#include "Messages.h"
#include "PointerHourglass.h"
#include "basErrTrap.h"
#include "basMoveForm.h"
#include "frmAddFolder.h"
#include "frmAddTaikei.h"
#include "frmMakeFolders.h"

FolderWindows::FolderWindows(CommandContext& context) : m_context(context) {}

void FolderWindows::ShowFolderCreateDialog(bool beside) {
    const PointerHourglass hourglass;
    // The connection belongs inside this branch: made at each call, it would run showTarget()
    // several times for one chosen folder.
    if (!m_addFolder) {
        m_addFolder = new frmAddFolder(m_context.session, m_context.folders->tvwFolder, m_context.window);
        QObject::connect(m_context.folders, &FolderPane::folderChosen, m_addFolder,
                         &frmAddFolder::showTarget);
    }
    m_addFolder->setAddLevelType(beside ? frmAddFolder::Beside : frmAddFolder::Below);
    basMoveForm::BringForward(m_addFolder);
    m_addFolder->names->enterName(); // also when the window was open, and the keyboard in its list
}

void FolderWindows::ShowFolderCreateTaikei() {
    const PointerHourglass hourglass;
    if (!m_addTaikei) {
        m_addTaikei = new frmAddTaikei(m_context.session, m_context.folders->tvwFolder, m_context.window);
        QObject::connect(m_context.folders, &FolderPane::folderChosen, m_addTaikei,
                         &frmAddTaikei::UpdateAddButton);
        QObject::connect(m_addTaikei, &frmAddTaikei::fileWanted, m_context.window,
                         [this] { ShowTaikeiFileRead(); });
    }
    basMoveForm::BringForward(m_addTaikei);
}

void FolderWindows::ShowMakeFolders() {
    // Declared outside the try, so that it stays open for the dialog while only a failure to open
    // it is caught here. Failures inside the dialog are not reported as an unreadable master.
    Database structures;
    try {
        structures = Database::open(Masters::path(Master::RegisteredFolder));
    } catch (const Failure& failure) {
        return Messages::warn(m_context.window,
                              "登録フォルダを読み込めませんでした。\n" + failure.description());
    }
    frmMakeFolders(m_context.session, structures, m_context.window).exec();
}

// --- masters ---------------------------------------------------------------------------------------------

void FolderWindows::namesChanged() {
    // A window that does not exist yet needs nothing: its picker loads the names when it is made.
    if (m_addFolder) m_addFolder->names->reload();
}

void FolderWindows::classificationChanged() {
    m_context.SetTaikeiCaptions(Masters::GetTaikeiTitle());
    if (m_addTaikei) m_addTaikei->CreateTree();
}

void FolderWindows::mastersChanged() {
    namesChanged();
    classificationChanged();
}

void FolderWindows::ShowCandidate() {
    MasterEditing::ShowCandidate(m_context.window, LXMSTED8::WordList::Rosen);
    namesChanged();
}

void FolderWindows::ShowFolderEditor(int level) {
    MasterEditing::ShowFolderEditor(m_context.window, level);
    namesChanged();
}

void FolderWindows::ShowFolderSwitch() {
    // Reloads only if the switch reports a change, because reloading replaces a name that is just
    // being typed in the add window.
    if (MasterEditing::ShowFolderSwitch(m_context.window)) namesChanged();
}

void FolderWindows::ShowTaikeiFileRead() {
    // Called from the menu or from the window for adding. The active one becomes the owner, so the
    // dialog does not open behind the window that asked for it.
    QWidget* owner = m_addTaikei && m_addTaikei->isActiveWindow() ? m_addTaikei : m_context.window;
    if (MasterEditing::ShowTaikeiFileRead(owner)) classificationChanged();
}
