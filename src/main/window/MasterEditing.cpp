/*
 * Runs the editing dialogs for the masters on behalf of any window. A function that needs an
 * editor makes a new one through createEditor() and gives up without a further message if that
 * fails, because the user has been warned there.
 */
#include "MasterEditing.h"

#include "Masters.h"
#include "Messages.h"
#include "frmSelectFolderSwitch.h"
#include "mdlCreateObject.h"

using LXMSTED8::CMasterEditor;

static std::unique_ptr<CMasterEditor> createEditor(QWidget* owner) {
    auto editor = mdlCreateObject::CreateMasterEditor();
    if (!editor) Messages::warn(owner, "マスター編集の開始に失敗しました。");
    return editor;
}

void MasterEditing::ShowCandidate(QWidget* owner, LXMSTED8::WordList list) {
    const auto editor = createEditor(owner);
    if (!editor) return;
    // Lives until the function returns, so the loan spans the dialog and ends only after both
    // masters are closed.
    const Masters::Loan loan({Master::KojiInfo, Master::PicInfo});
    // OpenPicInfo() is tried only when OpenKojiInfo() succeeded, and the words appear only with
    // both open; the closing below runs either way.
    if (editor->OpenKojiInfo(Masters::path(Master::KojiInfo)) &&
        editor->OpenPicInfo(Masters::path(Master::PicInfo)))
        editor->ShowWords(owner, list);
    editor->CloseKojiInfo();
    editor->ClosePicInfo();
}

bool MasterEditing::AreWordsOurs() {
    return Masters::path(Master::PicInfo) == Masters::defaultPath(Master::PicInfo);
}

void MasterEditing::ShowFolderEditor(QWidget* owner, int level, const QStringList& names) {
    const auto editor = createEditor(owner);
    if (!editor) return;
    const Masters::Loan loan({Master::Folder});
    if (!editor->OpenFolder(Masters::path(Master::Folder))) return;
    // Levels 1 and 2 are photo classes; 3 to 5 become levels 1 to 3 of the work types. Names that
    // the list lacks are passed as empty strings.
    if (level <= 2)
        editor->ShowMaster(owner, LXMSTED8::PhotoClasses, level);
    else
        editor->ShowMaster(owner, LXMSTED8::WorkTypes, level - 2, names.value(0), names.value(1),
                           names.value(2));
    editor->CloseFolder();
}

QString MasterEditing::Added(const QStringList& before, QStringList now, const QString& selected) {
    // With A, B before and A, C, B, D now, C and D remain and D is returned.
    now.removeIf([&](const QString& name) { return before.contains(name); });
    return now.isEmpty() ? selected : now.last();
}

bool MasterEditing::ShowFolderSwitch(QWidget* owner) {
    if (frmSelectFolderSwitch(owner).exec() != QDialog::Accepted) return false;
    Masters::RefreshFolderMasterPath();
    return true;
}

bool MasterEditing::ShowTaikeiFileRead(QWidget* owner) {
    const auto editor = createEditor(owner);
    if (!editor) return false;
    editor->TaikeiFile = Masters::path(Master::Taikei);
    return editor->ShowMaster(owner, LXMSTED8::ClassificationFile) != 0;
}
