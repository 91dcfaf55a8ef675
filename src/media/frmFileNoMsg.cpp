#include "frmFileNoMsg.h"

#include <QPushButton>

frmFileNoMsg::frmFileNoMsg(QWidget* owner, const QString& message, bool canStop)
    : QMessageBox(Warning, owner ? owner->window()->windowTitle() : QString(), message, NoButton, owner) {
    setTextFormat(Qt::PlainText);
    QPushButton* retry = addButton(tr("再試行(&R)"), AcceptRole);
    m_ignore = addButton(tr("無視(&I)"), DestructiveRole);
    m_ignoreAll = addButton(tr("すべて無視(&A)"), DestructiveRole);
    QPushButton* usual = canStop ? addButton(tr("中止(&T)"), RejectRole) : retry;
    if (canStop) m_stop = usual;
    setDefaultButton(usual);
    setEscapeButton(usual);
}
