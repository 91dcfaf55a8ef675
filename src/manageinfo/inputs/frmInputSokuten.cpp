#include "frmInputSokuten.h"

#include "RouteRecord.h"
#include "Text.h"
#include "basIMEMode.h"
#include "basStandardCtrl.h"

#include <QCoreApplication>
#include <QHBoxLayout>
#include <QKeyEvent>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>
#include <QScreen>

static bool isFull(const QLineEdit* box) {
    return box->text().size() >= box->maxLength() && box->cursorPosition() >= box->maxLength();
}

frmInputSokuten::frmInputSokuten(QWidget* owner)
    : QDialog(owner, Qt::Dialog | Qt::FramelessWindowHint),
      txtPalam1(new QLineEdit),
      txtPalam2(new QLineEdit),
      cmdOK(new QPushButton("OK")) {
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

    auto* layout = new QHBoxLayout(frame);
    layout->setContentsMargins(4, 4, 4, 4);
    layout->addWidget(txtPalam1);
    layout->addWidget(new QLabel("＋"));
    layout->addWidget(txtPalam2);
    layout->addWidget(cmdOK);
    layout->addWidget(cmdCancel);

    txtPalam1->setObjectName("txtPalam1");
    txtPalam2->setObjectName("txtPalam2");
    for (QLineEdit* box : {txtPalam1, txtPalam2}) {
        box->setFixedWidth(box->fontMetrics().horizontalAdvance("-0000") + 16);
        basIMEMode::SetIMEMode(box, basIMEMode::Closed);
        basStandardCtrl::FilterSignedIntegerKey(box);
        box->installEventFilter(this);
        connect(box, &QLineEdit::editingFinished, this, [this, box] { box->setText(completed(box)); });
    }
    cmdOK->installEventFilter(this);
    connect(txtPalam1, &QLineEdit::textEdited, this, [this] {
        if (isFull(txtPalam1)) enterDistance();
    });
    connect(txtPalam2, &QLineEdit::textEdited, this, [this] {
        if (isFull(txtPalam2)) cmdOK->setFocus();
    });
    setPalam1Len(4);
    setPalam2Len(3);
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
    basStandardCtrl::SetMaxLength(txtPalam1, length);
}
void frmInputSokuten::setPalam2Len(int length) {
    basStandardCtrl::SetMaxLength(txtPalam2, length);
}

void frmInputSokuten::openAt(const QRect& cell, const QString& firstKey) {
    adjustSize();
    const QScreen* screen = parentWidget()->screen();
    const QRect area = screen->availableGeometry();
    QPoint place = cell.bottomLeft() + QPoint(0, 1);
    if (place.y() + height() > area.bottom()) place.setY(cell.top() - height());
    place.setX(std::max(area.left(), std::min(place.x(), area.right() + 1 - width())));
    move(place);
    txtPalam1->setFocus();
    show();
    activateWindow();
    txtPalam1->selectAll();
    if (!firstKey.isEmpty()) txtPalam1->insert(firstKey);
}

void frmInputSokuten::type(QKeyEvent* event) {
    QKeyEvent again(event->type(), event->key(), event->modifiers(), event->text());
    QCoreApplication::sendEvent(focusWidget() ? focusWidget() : txtPalam1, &again);
}

// A number with leading zeros. Nothing stays nothing.
QString frmInputSokuten::completed(const QLineEdit* box) const {
    const QString text = box->text();
    if (text.isEmpty() || box->maxLength() > 9) return text;
    return paddedNumber(QString::number(int(Text::leadingNumber(text))), box->maxLength());
}

void frmInputSokuten::confirm() {
    const QString number = completed(txtPalam1), distance = completed(txtPalam2);
    accept();
    emit Click(number, distance);
}

// Selected by hand: a window that isn't active yet doesn't do it.
void frmInputSokuten::enterDistance() {
    txtPalam2->setFocus();
    txtPalam2->selectAll();
}

// To the end of the box, where the last digit goes.
void frmInputSokuten::goBack(QLineEdit* box) {
    box->setFocus();
    box->end(false);
    box->backspace();
}

bool frmInputSokuten::eventFilter(QObject* watched, QEvent* event) {
    if (event->type() == QEvent::InputMethod)
        return basIMEMode::TypesEntered(static_cast<QWidget*>(watched),
                                        *static_cast<QInputMethodEvent*>(event));
    if (event->type() != QEvent::KeyPress) return false;
    auto* key = static_cast<QKeyEvent*>(event);
    const QString typed = Text::toNarrow(key->text());
    const bool isBehindNumber = txtPalam1->cursorPosition() > 0 && !txtPalam1->hasSelectedText();
    if (watched == txtPalam1 && (typed == "+" || typed == "." || (typed == "-" && isBehindNumber))) {
        enterDistance();
        return true;
    }
    if (key->key() != Qt::Key_Backspace) return false;
    if (watched == txtPalam2 && txtPalam2->text().isEmpty()) return goBack(txtPalam1), true;
    if (watched == cmdOK) return goBack(txtPalam2), true;
    return false;
}

void frmInputSokuten::changeEvent(QEvent* event) {
    if (event->type() == QEvent::ActivationChange && isVisible() && !isActiveWindow()) reject();
    QDialog::changeEvent(event);
}
