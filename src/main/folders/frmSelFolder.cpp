/*
 * Shows the job's folder tree and lets the user pick the folder that photos move to. choose() runs
 * the dialog and turns the key of the selected node into a folder id.
 */
#include "frmSelFolder.h"

#include "FolderTree.h"
#include "basMoveForm.h"
#include "mdlLXConst.h"
#include "mdlMain.h"

#include <QDialogButtonBox>
#include <QLabel>
#include <QLocale>
#include <QPushButton>
#include <QVBoxLayout>

frmSelFolder::frmSelFolder(const ProjectDatabase& job, qsizetype photos, QWidget* owner)
    : QDialog(owner), tvwFolder(new FolderTree) {
    setWindowTitle("移動先の選択");
    tvwFolder->setColouredFolders(mdlMain::GetFolderIconColorBits() >= 16);
    tvwFolder->fill(job, 3, "写真一覧");

    auto* buttons = new QDialogButtonBox;
    QPushButton* cmdOK = buttons->addButton("OK", QDialogButtonBox::AcceptRole);
    cmdOK->setDefault(true);
    // OK stays disabled until a selection other than the whole job, which is no destination for
    // photos.
    cmdOK->setEnabled(false);
    buttons->addButton("キャンセル", QDialogButtonBox::RejectRole);
    connect(buttons, &QDialogButtonBox::accepted, this, &QDialog::accept);
    connect(buttons, &QDialogButtonBox::rejected, this, &QDialog::reject);
    connect(tvwFolder, &TreeView::currentItemChanged, this,
            [this, cmdOK] { cmdOK->setEnabled(tvwFolder->selectedFolder() != mdlLXConst::WholeJob); });

    auto* layout = new QVBoxLayout(this);
    layout->addWidget(new QLabel("移動先フォルダを選択してください"));
    // QLocale groups the digits, so 1234 appears as 1,234 in a locale that uses commas.
    layout->addWidget(new QLabel(QString("対象の写真 : %1 枚").arg(QLocale().toString(photos))));
    layout->addWidget(tvwFolder);
    layout->addWidget(buttons);
    resize(380, 460);
    basMoveForm::CenterForm(this, 2, 2);
}

QString frmSelFolder::FolderKey() const {
    const TreeNode* node = tvwFolder->selectedNode();
    return node ? node->key() : QString();
}

std::optional<int> frmSelFolder::choose(const ProjectDatabase& job, qsizetype photos, QWidget* owner) {
    frmSelFolder dialog(job, photos, owner);
    // Cancel gives an empty optional, not 0, which is a valid folder id; callers must test for a
    // value rather than for zero.
    if (dialog.exec() != Accepted) return {};
    return mdlLXConst::GetFolderIDFromKey(dialog.FolderKey());
}
