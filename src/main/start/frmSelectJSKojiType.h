// Asks for the kind of works of the sewage agency: some sort their photos into one folder more.
#pragma once

#include <QDialog>

class QComboBox;

class frmSelectJSKojiType : public QDialog {
    Q_OBJECT

public:
    explicit frmSelectJSKojiType(QWidget* owner = nullptr);

    void accept() override;

private:
    QComboBox* cboKojiType;
};
