/*
 * Asks for what a new layout needs and closes with OK only when the name will do. The caller runs
 * the dialog and then reads the three getters, which take their values straight from the controls.
 * The style is held by reference for the check of names, so it must outlive the dialog.
 */
#include "frmCreateLayout.h"

#include "LabelStyle.h"
#include "Messages.h"
#include "basMoveForm.h"
#include "basStandardCtrl.h"

#include <QComboBox>
#include <QDialogButtonBox>
#include <QFormLayout>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>

frmCreateLayout::frmCreateLayout(const LabelStyle& style, QWidget* owner)
    : QDialog(owner),
      m_style(style),
      txtLayout(new QLineEdit(style.CreateName())),
      cboSheet(new QComboBox),
      txtComment(new QLineEdit) {
    constexpr int mostLetters = 50;
    setObjectName(QStringLiteral("frmCreateLayout"));
    setWindowTitle("新規レイアウト作成");
    // Added in the order of the kinds, so that the index of an entry is the kind; SheetType relies
    // on it.
    for (int kind = 0; kind < LabelSheet::KindCount; ++kind)
        cboSheet->addItem(LabelSheet::kindName(kind));
    txtLayout->setObjectName(QStringLiteral("txtLayout"));
    for (QLineEdit* box : {txtLayout, txtComment}) {
        basStandardCtrl::SetMaxLength(box, mostLetters);
        basStandardCtrl::SelectAllOnFocus(box);
    }
    auto* buttons = new QDialogButtonBox;
    buttons->addButton("OK", QDialogButtonBox::AcceptRole)->setDefault(true);
    buttons->addButton("キャンセル", QDialogButtonBox::RejectRole);
    // accept is virtual, so this reaches the override with its checks.
    connect(buttons, &QDialogButtonBox::accepted, this, &QDialog::accept);
    connect(buttons, &QDialogButtonBox::rejected, this, &QDialog::reject);

    auto* layout = new QFormLayout(this);
    layout->addRow(new QLabel("作成するレイアウトの情報を設定します。"));
    layout->addRow("レイアウト名(&N):", txtLayout);
    layout->addRow("レイアウト種類(&S):", cboSheet);
    layout->addRow("コメント(&C):", txtComment);
    layout->addRow(buttons);
    resize(440, sizeHint().height());
    basMoveForm::CenterForm(this);
}

// accept checks this same trimmed text, so what was checked is what the caller gets.
QString frmCreateLayout::LayoutName() const {
    return txtLayout->text().trimmed();
}

int frmCreateLayout::SheetType() const {
    return cboSheet->currentIndex();
}

QString frmCreateLayout::Comment() const {
    return txtComment->text();
}

// A name of nothing but spaces counts as empty. With a problem the base class isn't called, so the
// dialog stays open and the user can correct the name.
void frmCreateLayout::accept() {
    const QString name = LayoutName();
    QString problem;
    if (name.isEmpty())
        problem = "レイアウト名を入力してください。";
    else if (m_style.SheetNameExists(name))
        problem = name + "は既に存在します。違うレイアウト名にしてください";
    if (problem.isEmpty()) return QDialog::accept();
    Messages::refuse(txtLayout, problem);
}
