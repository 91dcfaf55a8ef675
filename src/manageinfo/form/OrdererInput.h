// The code of a job's orderer, typed or picked. Each master of orderers has its own code: the record keeps
// all three, and shows the one that its standard takes.
#pragma once

#include <QWidget>

class InputHost;
struct JobRecord;
class QCheckBox;
class QLineEdit;
class QPushButton;
class QRadioButton;
class frmSelectOrder;

class OrdererInput : public QWidget {
    Q_OBJECT

public:
    enum Kind { Works, Engagement, Either }; // CORINS codes, TECRIS codes, or those that the user chooses
    OrdererInput(Kind kind, const QString& buttonCaption, InputHost& host, QWidget* parent = nullptr);

    void show(const JobRecord& record);
    void take(JobRecord& record) const;
    void setReadOnly(bool readOnly);
    // From a registration file: that of TECRIS for an engagement, else that of CORINS.
    void setCode(const QString& code);

    // Decides between orderers that share a code, when the picker opens.
    void setSmallestClass(const QString& name) { m_smallestClass = name; }

signals:
    void picked(const frmSelectOrder& orderer); // for the fields that hold its names

private:
    QLineEdit* ownBox() const; // of the record's own kind
    bool usesAgricultureCode() const;
    void showBox();
    void pick();

    Kind m_kind;
    InputHost& m_host;
    QString m_smallestClass;
    QLineEdit* txtOrderCodeKKC;
    QLineEdit* txtOrderCodeKKD;
    QLineEdit* txtOrderCodeNN;
    QPushButton* cmdOrder;
    QCheckBox* chkUseKKOrderCode;
    QRadioButton *m_corins, *m_tecris;
    frmSelectOrder* m_orderers = nullptr;
    frmSelectOrder* m_agricultureOrderers = nullptr;
};
