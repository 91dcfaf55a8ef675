// Tells that the management file of a disc doesn't lie at its root, where the orderer looks for it.
#pragma once

#include <QDialog>

class frmMediaCheckMsg : public QDialog {
    Q_OBJECT

public:
    explicit frmMediaCheckMsg(const QString& rootFile, QWidget* owner = nullptr);

    // Shows it when the management file of a medium lies on a disc, but not at its root.
    static void showWhenNeeded(const QString& rootFile, QWidget* owner);
};
