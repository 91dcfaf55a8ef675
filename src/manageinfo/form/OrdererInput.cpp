/*
 * Holds a job's three orderer codes in three boxes and shows one at a time: chkUseKKOrderCode and
 * the two radio buttons decide which, through showBox, and hidden boxes keep their text. show
 * fills the boxes and switches from a record and take writes them back, so a code that isn't
 * visible survives loading and saving. pick chooses its dialog by the same switches, overwrites
 * all three boxes with the selection and then emits picked.
 */
#include "OrdererInput.h"

#include "InputHost.h"
#include "JobRecord.h"
#include "basIMEMode.h"
#include "basStandardCtrl.h"
#include "frmSelectNNOrder.h"
#include "mdlCheckXMLString.h"

#include <QCheckBox>
#include <QHBoxLayout>
#include <QLineEdit>
#include <QPushButton>
#include <QRadioButton>

// The value of DataType for TECRIS; show reads anything else, even an empty column, as CORINS.
static const QString TecrisType = "2";

static QLineEdit* makeBox(const char* name, InputHost& host) {
    auto* box = new QLineEdit;
    box->setObjectName(name);
    box->setFixedWidth(box->fontMetrics().horizontalAdvance("0000000000") + 16);
    host.limit(box, {mdlCheckXMLString::HalfWidth, 8});
    basStandardCtrl::SelectAllOnFocus(box);
    basIMEMode::SetIMEMode(box, basIMEMode::Closed);
    return box;
}

OrdererInput::OrdererInput(Kind kind, const QString& buttonCaption, InputHost& host, QWidget* parent)
    : QWidget(parent),
      m_kind(kind),
      m_host(host),
      txtOrderCodeKKC(makeBox("txtOrderCodeKKC", host)),
      txtOrderCodeKKD(makeBox("txtOrderCodeKKD", host)),
      txtOrderCodeNN(makeBox("txtOrderCodeNN", host)),
      cmdOrder(new QPushButton(buttonCaption)),
      chkUseKKOrderCode(new QCheckBox(kind == Works ? "CORINS の発注者コードを使用(&F)"
                                                    : "TECRIS の発注機関コードを使用(&F)")),
      m_corins(new QRadioButton("CORINS")),
      m_tecris(new QRadioButton("TECRIS")) {
    cmdOrder->setObjectName("cmdOrder");
    chkUseKKOrderCode->setObjectName("chkUseKKOrderCode");
    m_corins->setObjectName("optCodeType0");
    m_tecris->setObjectName("optCodeType1");
    (kind == Engagement ? m_tecris : m_corins)->setChecked(true);

    auto* layout = new QHBoxLayout(this);
    layout->setContentsMargins({});
    for (QLineEdit* box : {txtOrderCodeKKC, txtOrderCodeKKD, txtOrderCodeNN})
        layout->addWidget(box);
    layout->addWidget(cmdOrder);
    layout->addWidget(chkUseKKOrderCode);
    for (QRadioButton* type : {m_corins, m_tecris}) {
        layout->addWidget(type);
        // Comes after addWidget, since a widget shown without a parent becomes a window of its
        // own. Hidden buttons still count: ownBox reads them for each kind.
        type->setVisible(kind == Either);
    }
    layout->addStretch();
    chkUseKKOrderCode->setVisible(host.usesAgricultureCodes());
    setFocusPolicy(Qt::StrongFocus); // or a label's shortcut leads nowhere
    // Needed once by hand, because the buttons were checked before their signals were connected.
    showBox();
    connect(chkUseKKOrderCode, &QCheckBox::toggled, this, &OrdererInput::showBox);
    // The two buttons exclude each other, so m_tecris toggles whichever one the user clicks.
    connect(m_tecris, &QRadioButton::toggled, this, &OrdererInput::showBox);
    connect(cmdOrder, &QPushButton::clicked, this, &OrdererInput::pick);
}

QLineEdit* OrdererInput::ownBox() const {
    return m_tecris->isChecked() ? txtOrderCodeKKD : txtOrderCodeKKC;
}

bool OrdererInput::usesAgricultureCode() const {
    return m_host.usesAgricultureCodes() && !chkUseKKOrderCode->isChecked();
}

void OrdererInput::showBox() {
    QLineEdit* shown = usesAgricultureCode() ? txtOrderCodeNN : ownBox();
    for (QLineEdit* box : {txtOrderCodeKKC, txtOrderCodeKKD, txtOrderCodeNN})
        box->setVisible(box == shown);
    // Follows the visible box, so that focus given to this widget lands where text can be typed.
    setFocusProxy(shown);
}

void OrdererInput::setReadOnly(bool readOnly) {
    // The list names its type because the controls are of different classes, from which none could
    // be deduced.
    for (QWidget* control : std::initializer_list<QWidget*>{txtOrderCodeKKC, txtOrderCodeKKD, txtOrderCodeNN,
                                                            cmdOrder, chkUseKKOrderCode, m_corins, m_tecris})
        control->setEnabled(!readOnly);
}

void OrdererInput::setCode(const QString& code) {
    (m_kind == Engagement ? txtOrderCodeKKD : txtOrderCodeKKC)->setText(code);
    // A code of the other systems that is in use stays so.
    if (usesAgricultureCode() && txtOrderCodeNN->text().isEmpty()) chkUseKKOrderCode->setChecked(true);
    // On TECRIS with no code there, the CORINS code just set would stay hidden; a filled TECRIS
    // box keeps the choice.
    if (m_kind == Either && txtOrderCodeKKD->text().isEmpty()) m_corins->setChecked(true);
}

void OrdererInput::show(const JobRecord& record) {
    txtOrderCodeKKC->setText(record.columns.value("OrderCode"));
    txtOrderCodeKKD->setText(record.columns.value("GyomuOrderCode"));
    txtOrderCodeNN->setText(record.columns.value("NNOrderCode"));
    chkUseKKOrderCode->setChecked(record.columns.value("UseKKOrderCode").toInt() != 0);
    if (m_kind != Either) return;
    (record.columns.value("DataType") == TecrisType ? m_tecris : m_corins)->setChecked(true);
}

void OrdererInput::take(JobRecord& record) const {
    record.columns["OrderCode"] = txtOrderCodeKKC->text();
    record.columns["GyomuOrderCode"] = txtOrderCodeKKD->text();
    record.columns["NNOrderCode"] = txtOrderCodeNN->text();
    record.columns["UseKKOrderCode"] = chkUseKKOrderCode->isChecked() ? "1" : "0";
    // The other kinds leave the record's DataType as it was.
    if (m_kind == Either) record.columns["DataType"] = m_tecris->isChecked() ? TecrisType : "1";
}

void OrdererInput::pick() {
    const bool agriculture = usesAgricultureCode();
    // A reference to the member, so the dialog made below is kept for the next click; as a child
    // of this widget it is deleted with it.
    frmSelectOrder*& picker = agriculture ? m_agricultureOrderers : m_orderers;
    if (!picker) picker = agriculture ? new frmSelectNNOrder(this) : new frmSelectOrder(this);
    if (!picker->open(m_host.masterPath(agriculture ? Master::NNOrderCurrent : Master::OrderCurrent))) return;
    if (agriculture) {
        picker->setSelectCodeNN(txtOrderCodeNN->text());
    } else if (!m_tecris->isChecked()) {
        // The class goes in before the code, as it decides between orderers that share one.
        picker->setSelectOrder3(m_smallestClass);
        picker->setSelectCodeKKC(txtOrderCodeKKC->text());
    } else {
        picker->setSelectCodeKKD(txtOrderCodeKKD->text());
    }
    picker->exec();
    // Cancelling leaves the boxes untouched and emits nothing.
    if (!picker->Selected()) return;
    txtOrderCodeKKC->setText(picker->SelectCodeKKC());
    txtOrderCodeKKD->setText(picker->SelectCodeKKD());
    txtOrderCodeNN->setText(picker->SelectCodeNN());
    emit picked(*picker);
}
