/*
 * Makes one button both default and Escape, so that neither Enter nor closing ignores a file by
 * accident.
 */
#include "frmFileNoMsg.h"

#include <QPushButton>

frmFileNoMsg::frmFileNoMsg(QWidget* owner, const QString& message, bool canStop)
    : QMessageBox(Warning, owner ? owner->window()->windowTitle() : QString(), message, NoButton, owner) {
    // Otherwise a message that looks like HTML could be shown as rich text.
    setTextFormat(Qt::PlainText);
    QPushButton* retry = addButton("再試行(&R)", AcceptRole);
    m_ignore = addButton("無視(&I)", DestructiveRole);
    m_ignoreAll = addButton("すべて無視(&A)", DestructiveRole);
    QPushButton* usual = canStop ? addButton("中止(&T)", RejectRole) : retry;
    if (canStop) m_stop = usual;
    setDefaultButton(usual);
    setEscapeButton(usual);
}
