// Tells that a file of the medium isn't there, and asks how to go on. Closing it tries again, or stops where
// that is offered.
#pragma once

#include <QMessageBox>

class frmFileNoMsg : public QMessageBox {
    Q_OBJECT

public:
    frmFileNoMsg(QWidget* owner, const QString& message, bool canStop = false);

    bool pbIgnore() const { return clickedButton() == m_ignore; }
    bool pbIgnoreAll() const { return clickedButton() == m_ignoreAll; }
    bool isStopped() const { return m_stop && clickedButton() == m_stop; }

private:
    QAbstractButton* m_ignore;
    QAbstractButton* m_ignoreAll;
    QAbstractButton* m_stop = nullptr;
};
