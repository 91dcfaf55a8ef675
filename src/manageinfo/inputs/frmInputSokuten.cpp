#include "frmInputSokuten.h"

#include "DigitsBox.h"
#include "RouteRecord.h"
#include "Text.h"
#include "basStandardCtrl.h"

#include <QApplication>
#include <QHBoxLayout>
#include <QKeyEvent>
#include <QLabel>
#include <QPushButton>

frmInputSokuten::frmInputSokuten(QWidget* area)
    : QDialog(area, Qt::SubWindow),
      txtPalam1(new DigitsBox("txtPalam1", DigitsBox::Inner, 4)),
      txtPalam2(new DigitsBox("txtPalam2", DigitsBox::Last, 3)),
      cmdOK(new QPushButton("OK")) {
    setAttribute(Qt::WA_DeleteOnClose);
    setAutoFillBackground(true);
    auto* frame = new QFrame;
    frame->setFrameShape(QFrame::Box);
    auto* outer = new QVBoxLayout(this);
    outer->setContentsMargins(0, 0, 0, 0);
    outer->setSizeConstraint(QLayout::SetFixedSize);
    outer->addWidget(frame);

    auto* cmdCancel = new QPushButton("キャンセル");
    cmdOK->setObjectName("cmdOK");
    cmdOK->setDefault(true);
    cmdCancel->setObjectName("cmdCancel");
    cmdCancel->setAutoDefault(false);
    connect(cmdOK, &QPushButton::clicked, this, &frmInputSokuten::confirm);
    connect(cmdCancel, &QPushButton::clicked, this, &QDialog::reject);
    connect(qApp, &QApplication::focusChanged, this, [this](QWidget*, QWidget* now) {
        if (isHidden() || !now || isAncestorOf(now)) return; // or the user looks at another program
        hide();
        enter();
        deleteLater();
    });

    auto* layout = new QHBoxLayout(frame);
    layout->setContentsMargins(4, 4, 4, 4);
    layout->addWidget(txtPalam1);
    layout->addWidget(new QLabel("＋"));
    layout->addWidget(txtPalam2);
    layout->addWidget(cmdOK);
    layout->addWidget(cmdCancel);

    for (DigitsBox* box : {txtPalam1, txtPalam2}) {
        basStandardCtrl::FilterSignedIntegerKey(box);
        connect(box, &DigitsBox::entered, this, [this, box] { box->setText(completed(box)); });
    }
    txtPalam2->installEventFilter(this);
    cmdOK->installEventFilter(this);
}

QString frmInputSokuten::Palam1() const {
    return txtPalam1->text();
}
QString frmInputSokuten::Palam2() const {
    return txtPalam2->text();
}
void frmInputSokuten::setPalam1(const QString& text) {
    txtPalam1->setText(text);
}
void frmInputSokuten::setPalam2(const QString& text) {
    txtPalam2->setText(text);
}
void frmInputSokuten::setPalam1Len(int length) {
    txtPalam1->setDigits(length);
}
void frmInputSokuten::setPalam2Len(int length) {
    txtPalam2->setDigits(length);
}

void frmInputSokuten::openAt(const QRect& cell) {
    adjustSize();
    const QSize room = parentWidget()->size() - size();
    move(std::min(cell.left(), room.width()), std::min(cell.bottom() + 1, room.height()));
    show();
    raise();
    txtPalam1->setFocus();
}

// A number with leading zeros. Nothing stays nothing, and what the user leaves as it is may be no number:
// older forms hold "No.10+5".
QString frmInputSokuten::completed(const DigitsBox* box) const {
    const QString text = box->text();
    if (text.isEmpty() || !box->isModified() || box->digits() > 9) return text;
    return paddedNumber(QString::number(int(Text::leadingNumber(text))), box->digits());
}

void frmInputSokuten::enter() {
    emit Click(completed(txtPalam1), completed(txtPalam2));
}

void frmInputSokuten::confirm() {
    enter();
    accept();
}

// Behind the distance Tab leads to the next cell, as in other tables. On the button Backspace takes the last
// digit back.
bool frmInputSokuten::eventFilter(QObject* field, QEvent* event) {
    const int key = event->type() == QEvent::KeyPress ? static_cast<QKeyEvent*>(event)->key() : 0;
    if (key == Qt::Key_Tab)
        confirm();
    else if (key == Qt::Key_Backspace && field == cmdOK)
        txtPalam2->eraseLast();
    else
        return false;
    return true;
}
