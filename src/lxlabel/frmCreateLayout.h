// Asks for the name, the kind and a comment of a new layout.
#pragma once

#include <QDialog>

class QComboBox;
class QLineEdit;
struct LabelStyle;

class frmCreateLayout : public QDialog {
    Q_OBJECT

public:
    frmCreateLayout(const LabelStyle& style, QWidget* owner);

    QString LayoutName() const;
    int SheetType() const;
    QString Comment() const;

    void accept() override;

private:
    const LabelStyle& m_style;
    QLineEdit* txtLayout;
    QComboBox* cboSheet;
    QLineEdit* txtComment;
};
