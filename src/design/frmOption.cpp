/*
 * Shows three step lengths in boxes on the first page of a tab widget and gives them back as
 * KeySteps. The table of member pointers ties each box to its field, both when the boxes are
 * filled and when they are read. The dialog stores nothing itself: the caller runs it and then
 * asks for keySteps().
 */
#include "frmOption.h"

#include "LengthBox.h"
#include "basMoveForm.h"

#include <QDialogButtonBox>
#include <QGridLayout>
#include <QGroupBox>
#include <QLabel>
#include <QPushButton>
#include <QTabWidget>

// The order must match that of the boxes and of their captions: index 1 is the step with Shift, in
// txtCtrlMove[1], with captions[3].
static constexpr double KeySteps::*rows[] = {&KeySteps::plain, &KeySteps::shift, &KeySteps::control};

frmOption::frmOption(const KeySteps& steps, const Captions& captions, QWidget* owner)
    : QDialog(owner), tabOpt(new QTabWidget) {
    setWindowTitle("オプション");
    auto* frame = new QGroupBox(QString::fromUtf8(captions[1]));
    auto* fields = new QGridLayout(frame);
    for (int i = 0; i < int(txtCtrlMove.size()); ++i) {
        auto* box = txtCtrlMove[i] = new LengthBox(0.1, 99.9, 1);
        box->setObjectName(QStringLiteral("txtCtrlMove%1").arg(i));
        box->setTwips(steps.*rows[i]);
        // The first two captions belong to the page and the frame, so box 0 starts at captions[2].
        auto* label = new QLabel(QString::fromUtf8(captions[size_t(i) + 2]));
        label->setBuddy(box);
        fields->addWidget(label, i, 0);
        fields->addWidget(box, i, 1);
        fields->addWidget(new QLabel(QStringLiteral("mm")), i, 2);
    }
    fields->setColumnStretch(3, 1);

    auto* page = new QWidget;
    auto* inPage = new QVBoxLayout(page);
    inPage->addWidget(frame);
    inPage->addStretch();
    tabOpt->setObjectName(QStringLiteral("tabOpt"));
    tabOpt->addTab(page, QString::fromUtf8(captions[0]));

    auto* buttons = new QDialogButtonBox;
    QPushButton* ok = buttons->addButton("OK", QDialogButtonBox::AcceptRole);
    buttons->addButton("キャンセル", QDialogButtonBox::RejectRole);
    connect(buttons, &QDialogButtonBox::accepted, this, &QDialog::accept);
    connect(buttons, &QDialogButtonBox::rejected, this, &QDialog::reject);

    auto* layout = new QVBoxLayout(this);
    layout->addWidget(tabOpt);
    layout->addWidget(buttons);
    ok->setDefault(true);
    txtCtrlMove[0]->setFocus();
    resize(460, 280);
    basMoveForm::CenterForm(this);
}

// Added pages come after the one from the constructor, and the tab widget becomes their owner.
void frmOption::addPage(QWidget* page, const QString& caption) {
    tabOpt->addTab(page, caption);
}

// Reads the boxes as they are, also after a cancel, so the caller must look at the result of the
// dialog first.
KeySteps frmOption::keySteps() const {
    KeySteps steps;
    for (size_t i = 0; i < txtCtrlMove.size(); ++i)
        steps.*rows[i] = txtCtrlMove[i]->twips();
    return steps;
}
