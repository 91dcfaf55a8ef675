/*
 * Offers the usual zooms in a box that also takes typed ones, and sets the chosen one on the
 * canvas. The canvas changes only in accept(), once ZoomRange::read has found no problem; until
 * then the dialog can be cancelled without a trace.
 */
#include "frmViewZoom.h"

#include "DesignCanvas.h"
#include "Messages.h"
#include "basComboBox.h"
#include "basMoveForm.h"
#include "basStandardCtrl.h"

#include <QComboBox>
#include <QDialogButtonBox>
#include <QGridLayout>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>

frmViewZoom::frmViewZoom(DesignCanvas* canvas, const ZoomRange& range, QWidget* owner)
    : QDialog(owner), m_canvas(canvas), m_range(range), cboZoom(new QComboBox) {
    setWindowTitle("ズーム");
    cboZoom->setObjectName(QStringLiteral("cboZoom"));
    // Must come before the edit text and the key filter below: a combo box that isn't editable has
    // no line edit.
    basComboBox::MakeEditable(cboZoom);
    for (const int step : range.steps)
        cboZoom->addItem(QString::number(step));
    // Set after the items, so the current zoom is shown even if it is not one of the steps.
    cboZoom->setEditText(QString::number(canvas->zoom()));
    basStandardCtrl::FilterDecimalKey(cboZoom->lineEdit());

    auto* buttons = new QDialogButtonBox;
    QPushButton* ok = buttons->addButton("OK", QDialogButtonBox::AcceptRole);
    buttons->addButton("キャンセル", QDialogButtonBox::RejectRole);
    connect(buttons, &QDialogButtonBox::accepted, this, &frmViewZoom::accept);
    connect(buttons, &QDialogButtonBox::rejected, this, &QDialog::reject);

    auto* layout = new QGridLayout(this);
    layout->setSizeConstraint(QLayout::SetFixedSize);
    const QString prompt = "表示する倍率を選択又は入力してください（%1 ～ %2 % の間で入力してください）";
    layout->addWidget(new QLabel(prompt.arg(range.least).arg(range.most)), 0, 0, 1, 3);
    layout->addWidget(cboZoom, 1, 0);
    layout->addWidget(new QLabel(QStringLiteral("%")), 1, 1);
    layout->addWidget(buttons, 1, 2);
    layout->setColumnStretch(2, 1);
    ok->setDefault(true);
    cboZoom->setFocus();
    basMoveForm::CenterForm(this);
}

// A refused text is replaced by the zoom that the canvas still has, and the return skips
// QDialog::accept(), so the dialog stays open for another try.
void frmViewZoom::accept() {
    QString problem;
    const int zoom = m_range.read(cboZoom->currentText(), problem);
    if (!problem.isEmpty()) {
        cboZoom->setEditText(QString::number(m_canvas->zoom()));
        return Messages::refuse(cboZoom, problem);
    }
    m_canvas->setZoom(zoom);
    QDialog::accept();
}
