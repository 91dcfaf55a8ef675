/*
 * Asks for the place of a pasted folder relative to a given node, and whether its photos are
 * copied too. The two radio buttons decide between the node and its parent, TargetNode() turns
 * that into the new parent, and ShowTarget() displays its path at each change.
 */
#include "frmPasteStyleFolder.h"

#include "FolderTree.h"
#include "basMoveForm.h"

#include <QCheckBox>
#include <QDialogButtonBox>
#include <QGroupBox>
#include <QLineEdit>
#include <QPushButton>
#include <QRadioButton>
#include <QVBoxLayout>

frmPasteStyleFolder::frmPasteStyleFolder(QWidget* owner, TreeNode* addNode)
    : QDialog(owner),
      m_addNode(addNode),
      optBelow(new QRadioButton("下の階層(&U)")),
      optBeside(new QRadioButton("同じ階層(&S)")),
      txtAddTo(new QLineEdit),
      chkPastePhoto(new QCheckBox("工種区分フォルダに含まれている写真もコピーする(&P)")) {
    setWindowTitle("フォルダを貼り付け");
    // The field just displays the target; it takes neither input nor focus.
    txtAddTo->setReadOnly(true);
    txtAddTo->setFocusPolicy(Qt::NoFocus);

    auto* place = new QGroupBox("貼り付け先");
    auto* options = new QHBoxLayout;
    options->addWidget(optBelow);
    options->addWidget(optBeside);
    options->addStretch();
    auto* placeLayout = new QVBoxLayout(place);
    placeLayout->addLayout(options);
    placeLayout->addWidget(txtAddTo);
    auto* details = new QGroupBox("詳細設定");
    (new QVBoxLayout(details))->addWidget(chkPastePhoto);

    auto* buttons = new QDialogButtonBox;
    buttons->addButton("OK", QDialogButtonBox::AcceptRole)->setDefault(true);
    buttons->addButton("キャンセル", QDialogButtonBox::RejectRole);
    connect(buttons, &QDialogButtonBox::accepted, this, &QDialog::accept);
    connect(buttons, &QDialogButtonBox::rejected, this, &QDialog::reject);

    auto* layout = new QVBoxLayout(this);
    layout->addWidget(place);
    layout->addWidget(details);
    layout->addWidget(buttons);

    optBelow->setChecked(true);
    // Beside needs a parent: for the root, or without a node, just the place below remains.
    optBeside->setEnabled(addNode && addNode->parentNode());
    // One connection is enough, since the two buttons exclude each other and optBeside toggles
    // with either choice. The first display needs the direct call below.
    connect(optBeside, &QRadioButton::toggled, this, &frmPasteStyleFolder::ShowTarget);
    ShowTarget();
    basMoveForm::CenterForm(this);
}

bool frmPasteStyleFolder::AddToFolder() const {
    return optBeside->isChecked();
}

bool frmPasteStyleFolder::PastePhoto() const {
    return chkPastePhoto->isChecked();
}

TreeNode* frmPasteStyleFolder::TargetNode() const {
    // Null when the dialog was given no node.
    return m_addNode && AddToFolder() ? m_addNode->parentNode() : m_addNode;
}

void frmPasteStyleFolder::ShowTarget() {
    const QString path = FolderTree::pathOf(TargetNode());
    txtAddTo->setText(path.isEmpty() ? "(工事名の直下に追加します)" : path);
}
