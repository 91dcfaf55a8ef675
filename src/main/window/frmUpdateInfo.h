// Tells of an update, and asks whether to get it now.
#pragma once

#include <QDialog>

class QComboBox;

class frmUpdateInfo : public QDialog {
    Q_OBJECT

public:
    explicit frmUpdateInfo(QWidget* owner);

    // What the computer keeps about updates.
    static inline const QString Key =
        QStringLiteral("Software\\Velquin Corporation\\Zentrova Lumidex\\Update");

    void done(int result) override;

private:
    QComboBox* cboInterval;
};
