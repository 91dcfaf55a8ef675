// Paper, tray and orientation for labels.
#pragma once

#include <QDialog>

class PaperBox;
struct PrintSetup;

class frmPageSet : public QDialog {
    Q_OBJECT

public:
    frmPageSet(PrintSetup& setup, QWidget* owner);

    void accept() override;

private:
    PrintSetup& m_setup;
    PaperBox* m_paper;
};
