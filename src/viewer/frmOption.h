// The viewer's options: what happens at the start, and the fonts of a photo's items.
#pragma once

#include <QDialog>

class FontPage;
class QCheckBox;
class QComboBox;

class frmOption : public QDialog {
    Q_OBJECT

public:
    explicit frmOption(QWidget* owner);

    // What the settings say.
    static bool showsWizardAtStart();
    static int openLevel(); // folders of this level are still seen; 0: none

    void accept() override;

private:
    QWidget* makeGeneralPage();

    QCheckBox* chkShowFirstOpen;
    QCheckBox* chkAllNodesOpen;
    QComboBox* cboNodeOpenLevel;
    QCheckBox* chkColorCheck;
    FontPage* m_fonts;
};
