/*
 * Shows the hint of the control that the mouse enters or the focus reaches, and the usual text
 * once either leaves. Each explained control carries its hint as a property, and the box watches
 * it as an event filter without holding events back.
 */
#include "HintBox.h"

#include <QEvent>
#include <QLabel>
#include <QVBoxLayout>

HintBox::HintBox() : QGroupBox("ヒント"), lblHint(new QLabel) {
    lblHint->setObjectName("lblHint");
    lblHint->setWordWrap(true);
    lblHint->setAlignment(Qt::AlignTop);
    // Room for five lines keeps the box from jumping between short hints.
    lblHint->setMinimumHeight(5 * lblHint->fontMetrics().lineSpacing());
    auto* layout = new QVBoxLayout(this);
    layout->addWidget(lblHint);
}

void HintBox::setUsual(const QString& text) {
    m_usual = text;
    lblHint->setText(text);
}

void HintBox::explain(QWidget* control, const QString& text) {
    control->setProperty("hint", text);
    control->installEventFilter(this);
}

bool HintBox::eventFilter(QObject* control, QEvent* event) {
    const auto type = event->type();
    if (type == QEvent::Enter || type == QEvent::FocusIn)
        lblHint->setText(control->property("hint").toString());
    if (type == QEvent::Leave || type == QEvent::FocusOut) lblHint->setText(m_usual);
    return QGroupBox::eventFilter(control, event);
}
