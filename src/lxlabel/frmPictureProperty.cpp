/*
 * Changes the zoom and offsets of a page's background picture, or removes that picture. The
 * constructor fills the controls from the page, and the page stays untouched until accept() or
 * deletePicture() writes to it. Both end the dialog as accepted, so the dialog's result alone
 * doesn't tell a removal from a change; the emptied PicFilePath does.
 */
#include "frmPictureProperty.h"

#include "LabelStyle.h"
#include "LengthBox.h"
#include "Messages.h"
#include "basMoveForm.h"

#include <QDialogButtonBox>
#include <QGridLayout>
#include <QGroupBox>
#include <QLabel>
#include <QPushButton>

#include <cmath>

static void addRow(QGridLayout* grid, int row, const QString& caption, LengthBox* box, const QString& unit,
                   const QString& tip) {
    auto* label = new QLabel(caption);
    label->setBuddy(box);
    box->setToolTip(tip);
    grid->addWidget(label, row, 0);
    grid->addWidget(box, row, 1);
    grid->addWidget(new QLabel(unit), row, 2);
    // The empty fourth column takes the surplus width, so caption, box and unit stay together.
    grid->setColumnStretch(3, 1);
}

frmPictureProperty::frmPictureProperty(LabelPage& page, QWidget* owner)
    : QDialog(owner),
      m_page(page),
      txtZoom(new LengthBox(1, 200, 1, 1)),
      m_left(new LengthBox(-99.9, 99.9, 1)),
      m_top(new LengthBox(-99.9, 99.9, 1)) {
    setObjectName(QStringLiteral("frmPictureProperty"));
    setWindowTitle("図の書式設定");
    // The zoom is a percentage, yet it goes through the same setTwips() and twips() pair as the
    // lengths.
    txtZoom->setTwips(page.PicFileZoom);
    m_left->setTwips(page.PicFileOffX);
    m_top->setTwips(page.PicFileOffY);

    auto* frame = new QGroupBox("余白(ミリ)");
    auto* margins = new QGridLayout(frame);
    addRow(margins, 0, "左(&L) :", m_left, "mm", "-99.9mm～99.9mm");
    addRow(margins, 1, "上(&T) :", m_top, "mm", "-99.9mm～99.9mm");

    auto* buttons = new QDialogButtonBox;
    // An action button emits neither accepted nor rejected, so deletePicture() decides by itself
    // whether the dialog closes.
    auto* remove = buttons->addButton("図を削除(&D)...", QDialogButtonBox::ActionRole);
    QPushButton* ok = buttons->addButton("OK", QDialogButtonBox::AcceptRole);
    buttons->addButton("キャンセル", QDialogButtonBox::RejectRole);
    remove->setEnabled(!page.PicFilePath.isEmpty());
    connect(remove, &QPushButton::clicked, this, &frmPictureProperty::deletePicture);
    connect(buttons, &QDialogButtonBox::accepted, this, &QDialog::accept);
    for (const LengthBox* box : {txtZoom, m_left, m_top})
        connect(box, &LengthBox::returnPressed, ok, &QPushButton::click);
    connect(buttons, &QDialogButtonBox::rejected, this, &QDialog::reject);

    auto* layout = new QGridLayout(this);
    addRow(layout, 0, "拡大率(&Z) :", txtZoom, "%", "1% ～ 200%");
    layout->addWidget(frame, 1, 0, 1, 4);
    layout->addWidget(buttons, 2, 0, 1, 4);
    ok->setDefault(true);
    basMoveForm::CenterForm(this);
}

void frmPictureProperty::accept() {
    m_page.PicFileZoom = float(txtZoom->twips());
    // Rounded because a plain cast cuts towards zero: 566.9 twips become 567 instead of 566.
    m_page.PicFileOffX = int(std::nearbyint(m_left->twips()));
    m_page.PicFileOffY = int(std::nearbyint(m_top->twips()));
    QDialog::accept();
}

// Ends through the base accept() on purpose: the dialog's own one would write the zoom and offsets
// still in the boxes over the values reset here. Without an OK to the question, page and dialog
// stay as they are.
void frmPictureProperty::deletePicture() {
    const Messages::Message question{"現在の図を、背景から削除します。よろしいですか？", windowTitle(),
                                     QMessageBox::Warning, QMessageBox::Ok | QMessageBox::Cancel,
                                     QMessageBox::Cancel};
    if (Messages::show(this, question) != QMessageBox::Ok) return;
    // A fresh page supplies the default zoom, so that its value isn't repeated here.
    const LabelPage none;
    m_page.PicFilePath.clear();
    m_page.PicFileZoom = none.PicFileZoom;
    m_page.PicFileOffX = m_page.PicFileOffY = 0;
    QDialog::accept();
}
