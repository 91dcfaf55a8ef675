/*
 * Shows the job data behind the labels on four tabs and lets the user change them. The dialog
 * works on m_edited, a copy of the data it was given. As the pages are built, each field adds a
 * function to m_takers that carries its content into that copy. Accepting runs these functions and
 * then hands the copy back as a whole, so cancelling changes nothing. Choosing an orderer from a
 * master only fills the boxes, and the result is stored on the same path. The functions hold
 * references into m_edited, whose fields must therefore stay in place while the dialog lives.
 */
#include "frmKojiInfo.h"

#include "AddressInput.h"
#include "DateField.h"
#include "Dates.h"
#include "Masters.h"
#include "Text.h"
#include "basComboBox.h"
#include "basGetData.h"
#include "basMoveForm.h"
#include "basShell.h"
#include "basStandardCtrl.h"
#include "frmSelectNNOrder.h"

#include <QComboBox>
#include <QDialogButtonBox>
#include <QFormLayout>
#include <QGroupBox>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>
#include <QTabWidget>

using OrdererCodes = basDataFileIO::OrdererCodes;

frmKojiInfo::frmKojiInfo(LabelData& data, int showType, OrdererCodes codes, QWidget* owner)
    : QDialog(owner),
      m_data(data),
      m_edited(data),
      m_showType(showType),
      m_codes(codes),
      tabMain(new QTabWidget) {
    setObjectName(QStringLiteral("frmKojiInfo"));
    setWindowTitle("ラベル・ウィルス定義情報");
    tabMain->setObjectName(QStringLiteral("tabMain"));
    // The pages read m_edited and caption() reads m_showType, so both must be set before the first
    // page is built.
    tabMain->addTab(jobPage(), caption("工事件名等", "業務件名等"));
    tabMain->addTab(partiesPage(), caption("発注者/請負者", "発注者/受注者"));
    tabMain->addTab(discPage(), "ディスクチェック・ウィルス定義");
    tabMain->addTab(reservePage(), "その他");

    auto* buttons = new QDialogButtonBox;
    QPushButton* ok = buttons->addButton("OK", QDialogButtonBox::AcceptRole);
    buttons->addButton("キャンセル", QDialogButtonBox::RejectRole);
    connect(buttons, &QDialogButtonBox::accepted, this, &QDialog::accept);
    connect(buttons, &QDialogButtonBox::rejected, this, &QDialog::reject);
    auto* layout = new QVBoxLayout(this);
    layout->addWidget(tabMain);
    layout->addWidget(buttons);
    ok->setDefault(true);
    resize(620, 520);
    // Found by the name that jobPage gives it, so the two must agree. The search covers children
    // of the dialog only, and the tabs become such through the layout above.
    findChild<QComboBox*>(QStringLiteral("cboKojiNendo"))->setFocus();
    basMoveForm::CenterForm(this);
}

void frmKojiInfo::accept() {
    // A date field that can't be finished keeps the dialog open, before anything has been taken
    // over.
    if (!DateField::finishAll(*this)) return;
    for (const auto& take : m_takers)
        take();
    // Only after the last field has been taken, so the caller's data change in one go.
    m_data = m_edited;
    QDialog::accept();
}

QString frmKojiInfo::caption(const char* works, const char* engagement) const {
    // Only basGetData::Engagement selects the second wording; any other type gets the first.
    return QString::fromUtf8(m_showType == basGetData::Engagement ? engagement : works);
}

// --- fields ------------------------------------------------------------------------------------------------

// A text that the user leaves alone stays as it is, also one that the box can't show.
QLineEdit* frmKojiInfo::addText(QFormLayout* rows, const char* name, const QString& caption, QString& text,
                                int limit, QPushButton* button) {
    auto* box = new QLineEdit;
    box->setObjectName(QLatin1String(name));
    // The limit comes before the text, so that what the box holds afterwards already reflects it.
    basStandardCtrl::SetMaxLength(box, limit);
    box->setText(text);
    box->setCursorPosition(0);
    basStandardCtrl::SelectAllOnFocus(box);
    if (button) {
        auto* both = new QHBoxLayout;
        both->addWidget(box);
        both->addWidget(button);
        // A form row made from a text and a layout has no box to link its label to, so the
        // shortcut letter in the caption needs a buddy set by hand. In the other branch addRow
        // does this itself.
        auto* label = new QLabel(caption);
        label->setBuddy(box);
        rows->addRow(label, both);
    } else {
        rows->addRow(caption, box);
    }
    // What was shown is read back from the box and not taken from text. If a box limited to 8
    // letters shows only part of a longer stored code, the two still compare as equal and the full
    // code survives. Only a real change is converted and stored.
    m_takers << [box, shown = box->text(), &text] {
        if (box->text() != shown) text = Text::toCommonLetters(box->text());
    };
    return box;
}

void frmKojiInfo::addDate(QFormLayout* rows, const char* name, const QString& caption, LinkedText& date) {
    auto* field = new DateField(QStringLiteral("yyyy/MM/dd"), true);
    field->setMaximumWidth(180);
    field->setObjectName(QLatin1String(name));
    field->setProposal(QDate::currentDate());
    field->setDate(Dates::ofStored(date.Value));
    rows->addRow(caption, field);
    // Compared with the date that the field reports after it was set. A stored value that it can't
    // show as a date therefore stays until the user enters another one, and an untouched date
    // keeps both its members.
    m_takers << [field, shown = field->date(), &date] {
        if (field->date() != shown) date = {Dates::stored(field->date()), false};
    };
}

static QFormLayout* rowsOf(QWidget* page) {
    auto* rows = new QFormLayout(page);
    // Lets the boxes widen with the dialog under every style; those with a fixed or maximum width
    // keep to it.
    rows->setFieldGrowthPolicy(QFormLayout::AllNonFixedFieldsGrow);
    return rows;
}

QWidget* frmKojiInfo::jobPage() {
    auto* page = new QWidget;
    QFormLayout* rows = rowsOf(page);
    auto* cboKojiNendo = new QComboBox;
    cboKojiNendo->setObjectName(QStringLiteral("cboKojiNendo"));
    basComboBox::MakeEditable(cboKojiNendo);
    const int thisYear = Dates::fiscalYear();
    // Offers seven years around the present fiscal year, so 2024 gives 2021 to 2027. Any other
    // year can be typed, since the box is editable.
    for (int year = thisYear - 3; year <= thisYear + 3; ++year)
        cboKojiNendo->addItem(QString::number(year));
    basComboBox::SetComboText(cboKojiNendo, m_edited.KojiNendo.Value);
    // A combo box has a line edit only once it is editable, so this has to follow MakeEditable.
    basStandardCtrl::FilterDigitKey(cboKojiNendo->lineEdit());
    cboKojiNendo->setFixedWidth(110);
    rows->addRow("発注年度(&Y):", cboKojiNendo);
    // Unlike the texts of addText, the year is written back whether it was changed or not, and
    // without conversion.
    m_takers << [this, cboKojiNendo] { m_edited.KojiNendo.Value = cboKojiNendo->currentText(); };

    addText(rows, "txtKojiNo", caption("工事番号(&N):", "TECRIS番号(&N):"), m_edited.KojiNo.Value);
    addText(rows, "txtKojiRosen", "路線水系名等(&L):", m_edited.KojiRosen.Value);
    addText(rows, "txtKojiName", caption("工事名称(&K):", "業務名称(&K):"), m_edited.KojiName.Value);
    addText(rows, "txtKojiPlace", caption("工事箇所(&P):", "設計書コード(&C):"), m_edited.KojiPlace.Value);

    auto* addresses = new AddressInput(QStringLiteral("vfaKojiAddress"), QStringLiteral("ASD"), {}, *this,
                                       AddressInput::InEachRow);
    QList<QStringList> stored;
    for (const LinkedAddressList::Address& address : m_edited.KojiAddress.List)
        stored.append({address.Code, address.Name});
    addresses->setRows(stored);
    auto* label = new QLabel("施工場所(&J):\n(住所コード/住所)");
    label->setBuddy(addresses);
    rows->addRow(label, addresses);
    // Untouched rows leave the list alone, including anything an address holds besides the code
    // and name shown here. After a change the list is built anew from the two columns of each row.
    m_takers << [this, addresses, shown = addresses->rows()] {
        if (addresses->rows() == shown) return;
        m_edited.KojiAddress.List.clear();
        for (const QStringList& row : addresses->rows())
            m_edited.KojiAddress.List.append({row[0], row[1]});
        // Once the last address is gone, the other members fall back to their defaults too, and
        // only FollowsDb is carried over.
        if (m_edited.KojiAddress.List.isEmpty())
            m_edited.KojiAddress = {.FollowsDb = m_edited.KojiAddress.FollowsDb};
    };

    addDate(rows, "dtpKojiBegin", caption("工期開始日(&B):", "履行期間-着手(&B):"), m_edited.KojiBegin);
    addDate(rows, "dtpKojiEnd", caption("工期終了日(&E):", "履行期間-完了(&E):"), m_edited.KojiEnd);
    return page;
}

QWidget* frmKojiInfo::partiesPage() {
    auto* orderer = new QGroupBox("発注者 ");
    QFormLayout* rows = rowsOf(orderer);
    auto* cmdOrder = new QPushButton("選択(&T)...");
    cmdOrder->setObjectName(QStringLiteral("cmdOrder"));
    // Buttons in a dialog are auto-default and would take the Enter key from OK while they have
    // the focus.
    cmdOrder->setAutoDefault(false);
    connect(cmdOrder, &QPushButton::clicked, this, &frmKojiInfo::selectOrderer);
    // This box, the three classes and the orderer's name are kept as members, because
    // selectOrderer reads and fills them later.
    txtOrderCode = addText(rows, "txtOrderCode", "コード(&O):", m_edited.OrderCode.Value, 8, cmdOrder);
    txtOrderClasses[0] = addText(rows, "txtOrderL", "大分類(&L):", m_edited.OrderL.Value);
    txtOrderClasses[1] = addText(rows, "txtOrderM", "中分類(&M):", m_edited.OrderM.Value);
    txtOrderClasses[2] = addText(rows, "txtOrderS", "小分類(&S):", m_edited.OrderS.Value);
    txtOrderLbl = addText(rows, "txtOrderLbl", "発注者名(&N):", m_edited.OrderLbl.Value);
    addText(rows, "txtOrderChargeName", "担当者名(&A):", m_edited.OrderChargeName.Value);
    auto* write = new QPushButton("メール...");
    write->setToolTip("担当者へのメールを作成します");
    write->setAutoDefault(false);
    QLineEdit* mail =
        addText(rows, "txtOrderChargeEmail", "&E-mail :", m_edited.OrderChargeEmail.Value, 255, write);
    // Uses what the box holds at the moment of the click, so a mail can be started with an address
    // that hasn't been accepted yet. An empty box does nothing.
    connect(write, &QPushButton::clicked, this, [this, mail] {
        if (!mail->text().isEmpty()) basShell::SendMailTo(mail->text(), {}, {}, this);
    });
    addText(rows, "txtOrderNote", "発注者備考(&H):", m_edited.OrderNote.Value);

    auto* contractor = new QGroupBox(caption("請負者", "受注者"));
    // From here on the rows go into the contractor's group.
    rows = rowsOf(contractor);
    addText(rows, "txtCompCode", "コード(&C):", m_edited.CompCode.Value);
    addText(rows, "txtCompName", caption("請負者名(&G):", "受注者名(&G):"), m_edited.CompName.Value);
    addText(rows, "txtCompNote", caption("請負者備考(&U):", "受注者備考(&U):"), m_edited.CompNote.Value);

    auto* page = new QWidget;
    auto* layout = new QVBoxLayout(page);
    layout->addWidget(orderer);
    layout->addWidget(contractor);
    layout->addStretch();
    return page;
}

QWidget* frmKojiInfo::discPage() {
    auto* page = new QWidget;
    QFormLayout* rows = rowsOf(page);
    addDate(rows, "dtpCreateDate", "作成年月日(&C):", m_edited.CreateDate);
    // The page count is kept as text, so it goes through addText like the others, with room for 5
    // characters.
    QLineEdit* count = addText(rows, "txtPage", "総ページ数(&P):", m_edited.Page, 5);
    basStandardCtrl::FilterDigitKey(count);
    count->setFixedWidth(80);
    addText(rows, "txtVirusSoft", "ウイルス対策ソフト名(&N):", m_edited.VirusSoft);
    addText(rows, "txtVirusDef", "ウイルス定義(&T):", m_edited.VirusDef);
    addDate(rows, "dtpCheckDate", "チェック年月日(&H):", m_edited.CheckDate);
    addText(rows, "txtFormat", "フォーマット形式(&F):", m_edited.Format);
    return page;
}

QWidget* frmKojiInfo::reservePage() {
    auto* page = new QWidget;
    QFormLayout* rows = rowsOf(page);
    for (size_t i = 0; i < m_edited.KojiReserve.size(); ++i) {
        // The captions count from 1 while the object names count from 0: the first box is
        // txtKojiReserve0 with shortcut 1. The tenth uses 0 as its shortcut, since 1 is already
        // taken.
        const QString caption = i < 9 ? QString("予備 &%1:").arg(i + 1) : "予備 1&0:";
        // The name is a temporary that lasts only for this call, which is enough because addText
        // makes a string of its own from it.
        addText(rows, qPrintable(QStringLiteral("txtKojiReserve%1").arg(i)), caption,
                m_edited.KojiReserve[i]);
    }
    return page;
}

// --- masters -----------------------------------------------------------------------------------------------

QString frmKojiInfo::masterPath(Master master) const {
    return Masters::path(master);
}

bool frmKojiInfo::usesAgricultureCodes() const {
    return m_codes == OrdererCodes::Agriculture;
}

// With the codes that the job's record has.
void frmKojiInfo::selectOrderer() {
    const bool isAgriculture = usesAgricultureCodes();
    // Made at the first click and used again for later ones. The form is picked by the same code
    // system as the master opened below.
    if (!m_orderers) m_orderers = isAgriculture ? new frmSelectNNOrder(this) : new frmSelectOrder(this);
    if (!m_orderers->open(masterPath(isAgriculture ? Master::NNOrderCurrent : Master::OrderCurrent))) return;
    const QString code = txtOrderCode->text();
    if (isAgriculture) {
        m_orderers->setSelectCodeNN(code);
    } else if (m_codes == OrdererCodes::Tecris) {
        m_orderers->setSelectCodeKKD(code);
    } else {
        // Here the small class is handed over along with the code; the other two systems are
        // preset by the code alone.
        m_orderers->setSelectOrder3(txtOrderClasses[2]->text());
        m_orderers->setSelectCodeKKC(code);
    }
    m_orderers->exec();
    // Leaving the window without a choice keeps what the boxes hold.
    if (!m_orderers->Selected()) return;
    // The code is read back in the system in which it was preset. The boxes now differ from what
    // they first showed, so their takers store the new texts when the dialog is accepted.
    txtOrderCode->setText(isAgriculture                     ? m_orderers->SelectCodeNN()
                          : m_codes == OrdererCodes::Tecris ? m_orderers->SelectCodeKKD()
                                                            : m_orderers->SelectCodeKKC());
    txtOrderClasses[0]->setText(m_orderers->SelectOrder1());
    txtOrderClasses[1]->setText(m_orderers->SelectOrder2());
    txtOrderClasses[2]->setText(m_orderers->SelectOrder3());
    txtOrderLbl->setText(m_orderers->SelectOrderName());
}
