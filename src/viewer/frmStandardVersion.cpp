#include "frmStandardVersion.h"

#include "Standards.h"
#include "basMoveForm.h"

#include <QDialogButtonBox>
#include <QFormLayout>
#include <QLineEdit>
#include <QPushButton>

template <typename Standard>
static QLineEdit* titleBox(const char* name, const Standard* standard) {
    auto* box = new QLineEdit(standard ? QString::fromUtf16(standard->title) : QString());
    box->setObjectName(name);
    box->setReadOnly(true);
    box->setMinimumWidth(box->fontMetrics().horizontalAdvance(u'あ') * 46);
    box->setCursorPosition(0);
    return box;
}

frmStandardVersion::frmStandardVersion(const StandardSettings& medium, QWidget* owner) : QDialog(owner) {
    setObjectName("frmStandardVersion");
    setWindowTitle("XML情報");
    const bool isWorks = medium.IndexC != 0;
    const Standards::Index* index =
        isWorks ? Standards::works(medium.IndexC) : Standards::services(medium.IndexD);
    // Where photos rule the whole medium, their standard stands for both.
    const Standards::Photo* photo = Standards::photo(medium.Photo);
    auto* layout = new QFormLayout(this);
    layout->addRow("適用基準", new QWidget);
    layout->addRow(isWorks ? "工事情報:" : "業務情報:", titleBox("txtIndex", index));
    layout->addRow("写真情報:", titleBox("txtPhoto", photo));
    auto* buttons = new QDialogButtonBox;
    buttons->addButton("OK", QDialogButtonBox::AcceptRole)->setDefault(true);
    connect(buttons, &QDialogButtonBox::accepted, this, &QDialog::accept);
    layout->addRow(buttons);
    basMoveForm::CenterForm(this, 2, 3);
}
