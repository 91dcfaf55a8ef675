// Asks for the name, paper and photos of a new page layout.
#pragma once

#include "CDesignSheets.h"

#include <QDialog>

class QComboBox;
class QLineEdit;

class frmCreateLayout : public QDialog {
    Q_OBJECT

public:
    // The name must be a new one among those of the others.
    frmCreateLayout(const CDesignSheets& others, QWidget* owner);

    QString NewLayoutName() const;
    int SizeIndex() const;   // the paper's Windows number
    int Orientation() const; // 1 lies across
    int LayoutType() const;  // photos on a page; 0: none yet

protected:
    void accept() override;

private:
    const CDesignSheets m_others;
    QLineEdit* txtLayoutName;
    QComboBox* cboSize;
    QComboBox* cboOrient;
    QComboBox* cboType;
};
