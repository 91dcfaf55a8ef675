/*
 * Puts a caption and a close button in a header row above the widgets it is given. The button does
 * nothing but emit closeClicked, so closing is up to whoever listens.
 */
#include "FramedPane.h"

#include "Icons.h"

#include <QHBoxLayout>
#include <QLabel>
#include <QToolButton>
#include <QVBoxLayout>

FramedPane::FramedPane(const QString& caption, QWidget* content, QWidget* parent)
    : QFrame(parent), m_close(new QToolButton) {
    setFrameStyle(QFrame::StyledPanel | QFrame::Plain);
    m_close->setIcon(Icons::get(QStringLiteral("close")));
    m_close->setIconSize({12, 12});
    m_close->setAutoRaise(true);
    m_close->setToolTip("閉じる");
    m_close->hide();
    connect(m_close, &QToolButton::clicked, this, &FramedPane::closeClicked);

    auto* head = new QHBoxLayout;
    head->setContentsMargins(6, 2, 2, 2);
    head->addWidget(new QLabel(caption), 1);
    head->addWidget(m_close);
    auto* layout = new QVBoxLayout(this);
    layout->setContentsMargins({});
    layout->setSpacing(0);
    layout->addLayout(head);
    if (content) setContent(content);
}

void FramedPane::setContent(QWidget* content) {
    // layout() is the vertical box from the constructor. A second call stacks another widget below
    // the first; it replaces nothing.
    layout()->addWidget(content);
}

void FramedPane::setClosable(bool closable) {
    m_close->setVisible(closable);
}
