/*
 * Fills four fields from a given project number and joins them to one again. The bureaus are read
 * once from a resource and shared by the dialogs. Choosing a bureau refills the list of offices,
 * so the bureau has to be set before its office. The methods that read the parts bring each field
 * to its width, and they stay empty as long as nothing but the year is filled in.
 */
#include "frmSelectAnkenNo.h"

#include "Dates.h"
#include "RouteRecord.h"
#include "basComboBox.h"
#include "basMoveForm.h"
#include "basStandardCtrl.h"

#include <QComboBox>
#include <QDialogButtonBox>
#include <QFile>
#include <QFormLayout>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>
#include <QRegularExpression>

// The bureaus with their offices come from the source of the orderer masters.
static void initResource() {
    // The macro can't be used inside a namespace, hence a function of its own ahead of the unnamed
    // one.
    Q_INIT_RESOURCE(inputs);
}

namespace {

struct Bureau {
    QString name; // its number first, like those of the offices
    QStringList offices;
};

const QList<Bureau>& bureaus() {
    // Built on the first call and kept until the program ends. If the resource can't be opened,
    // the list stays empty and the dialog offers only the empty entries.
    static const QList<Bureau> list = [] {
        initResource();
        QList<Bureau> read;
        QFile source(":/agriculture-offices.tsv");
        if (!source.open(QFile::ReadOnly)) return read;
        for (const QString& line : QString::fromUtf8(source.readAll()).split('\n', Qt::SkipEmptyParts)) {
            if (line.startsWith('#')) continue;
            // Trimming drops the tab that marks an office, and the tab after the number becomes
            // the space at which fill() splits.
            const QString name = line.trimmed().replace('\t', ' ');
            // An office goes to the bureau read last, so a bureau's line has to stand before those
            // of its offices.
            if (line.startsWith('\t'))
                read.last().offices << name;
            else
                read << Bureau{name, {}};
        }
        return read;
    }();
    return list;
}

// An empty entry, then the names, each with the number with which it begins.
void fill(QComboBox* box, const QStringList& names, const QWidget* form) {
    box->clear();
    box->addItem(QString(), 0);
    // The number is kept as an int, so "03 X" gives 3; its width is restored when the part is
    // read.
    for (const QString& name : names)
        box->addItem(name, name.section(' ', 0, 0).toInt());
    basComboBox::SetComboDropRows(box, 15);
    basComboBox::FitComboDropWidth(box, form);
}

// Bureaus and offices come and go: a number that the list lacks becomes an entry of its own.
void choose(QComboBox* box, const QString& number) {
    // Text that is no number gives 0, the data of the empty entry, so nothing is added for it.
    const int value = number.toInt();
    if (value && box->findData(value) < 0) box->addItem(number, value);
    basComboBox::SelectComboItemData(box, value, 0);
}

QComboBox* makeList(const char* name) {
    auto* box = new QComboBox;
    box->setObjectName(name);
    // The width follows the minimum length set below instead of the longest name; the tool tip
    // shows a name that is cut off.
    box->setSizeAdjustPolicy(QComboBox::AdjustToMinimumContentsLengthWithIcon);
    box->setMinimumContentsLength(44);
    QObject::connect(box, &QComboBox::currentTextChanged, box, &QWidget::setToolTip);
    return box;
}

} // namespace

frmSelectAnkenNo::frmSelectAnkenNo(QWidget* owner)
    : QDialog(owner),
      cboKyoku(makeList("cboKyoku")),
      cboYear(new QComboBox),
      cboJigyosho(makeList("cboJigyosho")),
      txtSeiriNo(new QLineEdit) {
    setWindowTitle("案件番号");
    cboYear->setObjectName("cboYear");
    basComboBox::MakeEditable(cboYear);
    const int year = Dates::fiscalYear();
    // Seven years around the current one; the box can be edited, so others may be typed.
    for (int each = year - 3; each <= year + 3; ++each)
        cboYear->addItem(QString::number(each));
    basComboBox::SetComboText(cboYear, QString::number(year));
    basStandardCtrl::FilterSignedIntegerKey(cboYear->lineEdit());
    txtSeiriNo->setObjectName("txtSeiriNo");
    txtSeiriNo->setMaxLength(4);
    txtSeiriNo->setFixedWidth(80);
    basStandardCtrl::FilterSignedIntegerKey(txtSeiriNo);
    basStandardCtrl::SelectAllOnFocus(txtSeiriNo);

    auto* buttons = new QDialogButtonBox;
    auto* cmdOK = buttons->addButton("OK", QDialogButtonBox::AcceptRole);
    cmdOK->setObjectName("cmdOK");
    cmdOK->setDefault(true);
    buttons->addButton("キャンセル", QDialogButtonBox::RejectRole)->setObjectName("cmdCancel");
    connect(buttons, &QDialogButtonBox::accepted, this, &QDialog::accept);
    connect(buttons, &QDialogButtonBox::rejected, this, &QDialog::reject);

    auto* layout = new QFormLayout(this);
    layout->setSizeConstraint(QLayout::SetFixedSize);
    layout->setFieldGrowthPolicy(QFormLayout::FieldsStayAtSizeHint);
    layout->addRow("局コード(&C)", cboKyoku);
    layout->addRow("西暦年度(&Y)", cboYear);
    layout->addRow("事業所(&J)", cboJigyosho);
    layout->addRow("整理番号(&N)", txtSeiriNo);
    layout->addRow(QString(), new QLabel("※整理番号については、監督職員にご確認下さい。"));
    layout->addRow(buttons);

    QStringList names;
    for (const Bureau& bureau : bureaus())
        names << bureau.name;
    fill(cboKyoku, names, this);
    // Called by hand once, because the connection that does it later is made only in the next
    // step.
    fillOffices();
    connect(cboKyoku, &QComboBox::currentIndexChanged, this, &frmSelectAnkenNo::fillOffices);
    basMoveForm::CenterForm(this);
}

void frmSelectAnkenNo::fillOffices() {
    // Entry 0 is the empty one, so bureau n stands at n - 1. For the empty entry, and for a number
    // that choose() has added at the end, the index lies outside the list; value() then gives a
    // bureau without offices.
    fill(cboJigyosho, bureaus().value(cboKyoku->currentIndex() - 1).offices, this);
}

bool frmSelectAnkenNo::isEmpty() const {
    // The year doesn't count, since the constructor fills it in.
    return cboKyoku->currentIndex() < 1 && cboJigyosho->currentIndex() < 1 && txtSeiriNo->text().isEmpty();
}

QString frmSelectAnkenNo::AnkenNo() const {
    return KyokuNo() + Year() + JigyoshoNo() + SeiriNo();
}

QString frmSelectAnkenNo::KyokuNo() const {
    // If another field is filled but no bureau chosen, the 0 of the empty entry is what gets
    // padded.
    return isEmpty() ? QString() : paddedNumber(cboKyoku->currentData().toString(), 2);
}

QString frmSelectAnkenNo::Year() const {
    // The year can be typed freely, so a longer text is cut to its last four characters.
    return isEmpty() ? QString() : paddedNumber(cboYear->currentText(), 4).right(4);
}

QString frmSelectAnkenNo::JigyoshoNo() const {
    return isEmpty() ? QString() : paddedNumber(cboJigyosho->currentData().toString(), 3);
}

QString frmSelectAnkenNo::SeiriNo() const {
    return isEmpty() ? QString() : paddedNumber(txtSeiriNo->text(), 4);
}

void frmSelectAnkenNo::setAnkenNo(const QString& number) {
    // The whole text must be digits; \z, unlike $, doesn't let a line break at the end pass.
    static const QRegularExpression projectNumber("\\A[0-9]{2,13}\\z");
    if (!projectNumber.match(number).hasMatch()) return;
    // The parts start at 0, 2, 6 and 9, and one that is incomplete is left out: eight digits set
    // bureau and year only. The bureau comes first, because a change of it refills the offices and
    // would wipe out an office set earlier.
    setKyokuNo(number.left(2));
    if (number.size() >= 6) setYear(number.mid(2, 4));
    if (number.size() >= 9) setJigyoshoNo(number.mid(6, 3));
    if (number.size() >= 13) setSeiriNo(number.mid(9, 4));
}

void frmSelectAnkenNo::setKyokuNo(const QString& number) {
    choose(cboKyoku, number);
}

void frmSelectAnkenNo::setYear(const QString& year) {
    basComboBox::SetComboText(cboYear, year);
}

void frmSelectAnkenNo::setJigyoshoNo(const QString& number) {
    choose(cboJigyosho, number);
}

void frmSelectAnkenNo::setSeiriNo(const QString& number) {
    txtSeiriNo->setText(number);
}
