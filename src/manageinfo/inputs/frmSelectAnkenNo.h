// Puts together the project number of an agriculture ministry's job: bureau, fiscal year, office and serial
// number, thirteen digits.
#pragma once

#include <QDialog>

class QComboBox;
class QLineEdit;

class frmSelectAnkenNo : public QDialog {
    Q_OBJECT

public:
    explicit frmSelectAnkenNo(QWidget* owner = nullptr);

    // Empty while nothing but the year is given. A part that a new value doesn't reach stays as it is, and so
    // do all when the value is something other than up to thirteen digits.
    QString AnkenNo() const;
    void setAnkenNo(const QString& number);

    QString KyokuNo() const;
    QString Year() const;
    QString JigyoshoNo() const;
    QString SeiriNo() const;
    void setKyokuNo(const QString& number);
    void setYear(const QString& year);
    void setJigyoshoNo(const QString& number);
    void setSeiriNo(const QString& number);

    bool Edit() const { return result() == Accepted; } // closed with OK

private:
    bool isEmpty() const;
    void fillOffices();

    QComboBox* cboKyoku;
    QComboBox* cboYear;
    QComboBox* cboJigyosho;
    QLineEdit* txtSeiriNo;
};
