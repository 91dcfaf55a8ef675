#include "OrdererInput.h"

#include "InputHost.h"
#include "JobRecord.h"
#include "basIMEMode.h"
#include "basStandardCtrl.h"
#include "frmSelectNNOrder.h"

#include <QCheckBox>
#include <QHBoxLayout>
#include <QLineEdit>
#include <QPushButton>

static QLineEdit* makeBox(const char* name) {
    auto* box = new QLineEdit;
    box->setObjectName(name);
    box->setFixedWidth(box->fontMetrics().horizontalAdvance("0000000000") + 16);
    basStandardCtrl::LimitBytes(box, 8);
    basStandardCtrl::SelectAllOnFocus(box);
    basIMEMode::SetIMEMode(box, basIMEMode::Closed);
    return box;
}

OrdererInput::OrdererInput(Kind kind, InputHost& host, QWidget* parent)
    : QWidget(parent),
      m_kind(kind),
      m_host(host),
      txtOrderCodeKKC(makeBox("txtOrderCodeKKC")),
      txtOrderCodeKKD(makeBox("txtOrderCodeKKD")),
      txtOrderCodeNN(makeBox("txtOrderCodeNN")),
      m_ownCode(kind == Works ? txtOrderCodeKKC : txtOrderCodeKKD),
      cmdOrder(new QPushButton(kind == Works ? "選択(&E)..." : "選択(&S)...")),
      chkUseKKOrderCode(new QCheckBox(kind == Works ? "CORINS の発注者コードを使用(&F)"
                                                    : "TECRIS の発注機関コードを使用(&F)")) {
    cmdOrder->setObjectName("cmdOrder");
    chkUseKKOrderCode->setObjectName("chkUseKKOrderCode");

    auto* layout = new QHBoxLayout(this);
    layout->setContentsMargins({});
    for (QLineEdit* box : {txtOrderCodeKKC, txtOrderCodeKKD, txtOrderCodeNN})
        layout->addWidget(box);
    layout->addWidget(cmdOrder);
    layout->addWidget(chkUseKKOrderCode);
    layout->addStretch();
    (m_kind == Works ? txtOrderCodeKKD : txtOrderCodeKKC)->hide();
    chkUseKKOrderCode->setVisible(host.usesAgricultureCodes());
    setFocusPolicy(Qt::StrongFocus); // or a label's shortcut leads nowhere
    showBox();
    connect(chkUseKKOrderCode, &QCheckBox::toggled, this, &OrdererInput::showBox);
    connect(cmdOrder, &QPushButton::clicked, this, &OrdererInput::pick);
}

bool OrdererInput::usesAgricultureCode() const {
    return m_host.usesAgricultureCodes() && !chkUseKKOrderCode->isChecked();
}

void OrdererInput::showBox() {
    const bool agriculture = usesAgricultureCode();
    txtOrderCodeNN->setVisible(agriculture);
    m_ownCode->setVisible(!agriculture);
    setFocusProxy(agriculture ? txtOrderCodeNN : m_ownCode);
}

void OrdererInput::setReadOnly(bool readOnly) {
    for (QWidget* control : std::initializer_list<QWidget*>{txtOrderCodeKKC, txtOrderCodeKKD, txtOrderCodeNN,
                                                            cmdOrder, chkUseKKOrderCode})
        control->setEnabled(!readOnly);
}

void OrdererInput::show(const JobRecord& record) {
    txtOrderCodeKKC->setText(record.columns.value("OrderCode"));
    txtOrderCodeKKD->setText(record.columns.value("GyomuOrderCode"));
    txtOrderCodeNN->setText(record.columns.value("NNOrderCode"));
    chkUseKKOrderCode->setChecked(record.columns.value("UseKKOrderCode").toInt() != 0);
}

void OrdererInput::take(JobRecord& record) const {
    record.columns["OrderCode"] = txtOrderCodeKKC->text();
    record.columns["GyomuOrderCode"] = txtOrderCodeKKD->text();
    record.columns["NNOrderCode"] = txtOrderCodeNN->text();
    record.columns["UseKKOrderCode"] = chkUseKKOrderCode->isChecked() ? "1" : "0";
}

void OrdererInput::pick() {
    m_host.showConversionNotice();
    const bool agriculture = usesAgricultureCode();
    frmSelectOrder*& picker = agriculture ? m_agricultureOrderers : m_orderers;
    if (!picker) picker = agriculture ? new frmSelectNNOrder(this) : new frmSelectOrder(this);
    if (!picker->open(m_host.masterPath(agriculture ? Master::NNOrderCurrent : Master::OrderCurrent))) return;
    if (agriculture) {
        picker->setSelectCodeNN(txtOrderCodeNN->text());
    } else if (m_kind == Works) {
        picker->setSelectOrder3(m_smallestClass);
        picker->setSelectCodeKKC(txtOrderCodeKKC->text());
    } else {
        picker->setSelectCodeKKD(txtOrderCodeKKD->text());
    }
    picker->exec();
    if (!picker->Selected()) return;
    txtOrderCodeKKC->setText(picker->SelectCodeKKC());
    txtOrderCodeKKD->setText(picker->SelectCodeKKD());
    txtOrderCodeNN->setText(picker->SelectCodeNN());
    emit picked(*picker);
}
