/*
 * Asks for the data of a new layout and closes with OK only when the name can be used. The choices
 * are read from the combo boxes through the getters after the dialog was accepted. Paper is passed
 * on by the number kept with its entry, but orientation and photos by their row, so the order of
 * those entries carries meaning.
 */
#include "frmCreateLayout.h"

#include "Messages.h"
#include "Text.h"
#include "basMoveForm.h"
#include "basStandardCtrl.h"

#include <QComboBox>
#include <QDialogButtonBox>
#include <QFormLayout>
#include <QLineEdit>
#include <QPushButton>

#include <algorithm>
#include <utility>

// By their numbers in the layout file.
static constexpr std::pair<int, const char*> papers[] = {
    {8, "A3 (297 x 420 mm)"},  {9, "A4 (210 x 297 mm)"},  {10, "A4 Small (210 x 297 mm)"},
    {11, "A5 (148 x 210 mm)"}, {12, "B4 (257 x 364 mm)"}, {13, "B5 (182 x 257 mm)"},
};

// The others are copied, so the check for a taken name doesn't depend on the caller's list staying
// as it is.
frmCreateLayout::frmCreateLayout(const CDesignSheets& others, QWidget* owner)
    : QDialog(owner),
      m_others(others),
      txtLayoutName(new QLineEdit),
      cboSize(new QComboBox),
      cboOrient(new QComboBox),
      cboType(new QComboBox) {
    setObjectName("frmCreateLayout");
    setWindowTitle("新規ユーザー定義レイアウト作成");
    txtLayoutName->setObjectName("txtLayoutName");
    txtLayoutName->setMinimumWidth(280);
    basStandardCtrl::SetMaxLength(txtLayoutName, 50);
    basStandardCtrl::SelectAllOnFocus(txtLayoutName);
    cboSize->setObjectName("cboSize");
    // The number goes along as data, so papers can be reordered without changing what SizeIndex()
    // returns.
    for (const auto& [number, paper] : papers)
        cboSize->addItem(paper, number);
    // Row 1 is A4, number 9. This row does depend on the order of the papers.
    cboSize->setCurrentIndex(1);
    cboOrient->setObjectName("cboOrient");
    cboOrient->addItems({"縦", "横"});
    cboType->setObjectName("cboType");
    // The row is the number of photos: row 0 is no choice, row 3 three photos. An entry put in
    // between would shift the result of LayoutType().
    cboType->addItems({"選択しない", "1 枚帳票", "2 枚帳票", "3 枚帳票", "4 枚帳票"});
    cboType->setCurrentIndex(3);

    auto* buttons = new QDialogButtonBox;
    buttons->addButton("OK", QDialogButtonBox::AcceptRole)->setDefault(true);
    buttons->addButton("キャンセル", QDialogButtonBox::RejectRole)->setAutoDefault(false);
    connect(buttons, &QDialogButtonBox::accepted, this, &frmCreateLayout::accept);
    connect(buttons, &QDialogButtonBox::rejected, this, &QDialog::reject);

    auto* layout = new QFormLayout(this);
    layout->setSizeConstraint(QLayout::SetFixedSize);
    layout->addRow("レイアウト名(&N):", txtLayoutName);
    layout->addRow("用紙サイズ(&S):", cboSize);
    layout->addRow("用紙の向き(&O):", cboOrient);
    layout->addRow("１ページの写真枚数(&P):", cboType);
    layout->addRow(buttons);
    basMoveForm::CenterForm(this);
}

void frmCreateLayout::accept() {
    const QString name = NewLayoutName();
    // Case is ignored, so "Album" is refused when "album" exists. The name is already trimmed, and
    // spaces around it make no difference.
    const bool isTaken = std::ranges::any_of(m_others, [&](const CDesignSheet& other) {
        return other.ShtName.compare(name, Qt::CaseInsensitive) == 0;
    });
    QStringList lacking; // what the layout file can't keep
    // Only the list of characters that can't be converted is wanted here, not the converted text.
    Text::toCp932(name, &lacking);
    // The first problem in this order is the one told: empty, taken, then unusable characters.
    const QString problem = name.isEmpty() ? "レイアウト名を入力してください。"
                            : isTaken ? name + "は既に存在します。違うレイアウト名にしてください"
                            : !lacking.isEmpty() ? "使用できない文字があります。: " + lacking.join(u' ')
                                                 : QString();
    // With a problem the dialog stays open and keeps what was entered.
    if (problem.isEmpty()) return QDialog::accept();
    Messages::refuse(txtLayoutName, problem);
}

QString frmCreateLayout::NewLayoutName() const {
    return txtLayoutName->text().trimmed();
}

int frmCreateLayout::SizeIndex() const {
    // Despite its name, the paper's number and not its row: A4 gives 9.
    return cboSize->currentData().toInt();
}

int frmCreateLayout::Orientation() const {
    return cboOrient->currentIndex();
}

int frmCreateLayout::LayoutType() const {
    return cboType->currentIndex();
}
