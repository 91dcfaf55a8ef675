// Tells that a file of the medium isn't there, and asks how to go on. Closing it tries again.
#pragma once

#include <QMessageBox>

class frmFileNoMsg : public QMessageBox {
    Q_OBJECT

public:
    frmFileNoMsg(QWidget* owner, const QString& message);

    bool pbIgnore() const { return clickedButton() == m_ignore; }
    bool pbIgnoreAll() const { return clickedButton() == m_ignoreAll; }

private:
    QAbstractButton* m_ignore;
    QAbstractButton* m_ignoreAll;
};
