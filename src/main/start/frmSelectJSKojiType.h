// Asks for the kind of works of the sewage agency: some sort their photos into one folder more.
#pragma once

#include <QDialog>

class QComboBox;

class frmSelectJSKojiType : public QDialog {
    Q_OBJECT

public:
    explicit frmSelectJSKojiType(QWidget* owner = nullptr);

    static bool isNeeded(int photoStandard);
    static QStringList kinds(); // the place of a kind is its stored value

    void accept() override;

private:
    QComboBox* cboKojiType;
};
