/*
 * Lists the templates by name, with each path kept in the item's user data, and starts with the
 * first one chosen. The caller runs the dialog and then reads FileTemplate(), which depends on
 * both the current item and the dialog's result.
 */
#include "frmSelectFileTemplate.h"

#include "basMoveForm.h"

#include <QDialogButtonBox>
#include <QLabel>
#include <QPushButton>
#include <QTreeWidget>
#include <QVBoxLayout>

frmSelectFileTemplate::frmSelectFileTemplate(const QList<mdlFileTemplate::Template>& templates,
                                             QWidget* owner)
    : QDialog(owner), m_list(new QTreeWidget) {
    setObjectName("frmSelectFileTemplate");
    setWindowTitle("CD ラベル一覧");
    m_list->setHeaderLabels({"名前"});
    m_list->setRootIsDecorated(false);
    for (const mdlFileTemplate::Template& each : templates)
        (new QTreeWidgetItem(m_list, {each.name}))->setData(0, Qt::UserRole, each.path);
    // An empty list gives a null item here, and nothing is chosen. With the create button disabled
    // as well, such a dialog can only be cancelled.
    m_list->setCurrentItem(m_list->topLevelItem(0));

    auto* buttons = new QDialogButtonBox;
    QPushButton* create = buttons->addButton("作成(&C)", QDialogButtonBox::AcceptRole);
    buttons->addButton("キャンセル", QDialogButtonBox::RejectRole);
    create->setEnabled(!templates.isEmpty());
    create->setDefault(true);
    connect(buttons, &QDialogButtonBox::accepted, this, &QDialog::accept);
    connect(buttons, &QDialogButtonBox::rejected, this, &QDialog::reject);
    connect(m_list, &QTreeWidget::itemDoubleClicked, this, &QDialog::accept);

    auto* layout = new QVBoxLayout(this);
    layout->addWidget(new QLabel("登録されている CD ラベル テンプレートの一覧です。"));
    layout->addWidget(m_list);
    layout->addWidget(buttons);
    resize(460, 280);
    basMoveForm::CenterForm(this);
}

QString frmSelectFileTemplate::FileTemplate() const {
    const QTreeWidgetItem* chosen = m_list->currentItem();
    // The list keeps its current item after a cancel, so the result must be asked too.
    return chosen && result() == Accepted ? chosen->data(0, Qt::UserRole).toString() : QString();
}
