/*
 * Builds the print dialog, runs it and hands the choice back unless the answer is Cancelled. It
 * works on copies of the caller's setup and pages, so a cancelled dialog changes neither. When
 * another printer is picked, the paper fields and sides are first written into the setup being
 * left, which is kept under its printer's name, and showPrinter then fills the fields from the new
 * one. Copies, collation and pages don't follow the printer and are read from their fields at the
 * end, in take.
 */
#include "PrinterDialog.h"

#include "CountBox.h"
#include "PaperBox.h"
#include "basMoveForm.h"

#include <QCheckBox>
#include <QComboBox>
#include <QDialogButtonBox>
#include <QFormLayout>
#include <QGroupBox>
#include <QHBoxLayout>
#include <QLabel>
#include <QPushButton>
#include <QRadioButton>

namespace {

template <typename Widget>
Widget* named(Widget* widget, const char* name) {
    widget->setObjectName(QLatin1String(name));
    return widget;
}

} // namespace

PrinterDialog::Answer PrinterDialog::ask(QWidget* owner, const Offers& offers, PrintSetup& setup,
                                         PageChoice& pages) {
    PrinterDialog dialog(owner, offers, setup, pages);
    // The buttons end the dialog with their Answer. Escape rejects it with 0, which is Cancelled
    // as the first of the enumeration.
    const auto answer = Answer(dialog.exec());
    if (answer == Cancelled) return answer;
    dialog.take();
    setup = dialog.m_setup;
    setup.remember();
    pages = dialog.m_pages;
    return answer;
}

PrinterDialog::PrinterDialog(QWidget* owner, const Offers& offers, const PrintSetup& setup,
                             const PageChoice& pages)
    : QDialog(owner), m_setup(setup), m_pages(pages) {
    setWindowTitle(QStringLiteral("印刷"));
    auto* layout = new QVBoxLayout(this);
    layout->addWidget(printerBox());
    auto* row = new QHBoxLayout;
    row->addWidget(pagesBox(offers, pages));
    row->addWidget(copiesBox());
    layout->addLayout(row);
    addButtons(offers);

    showPrinter();
    // Connected only now: filling the list and selecting the printer would otherwise count as a
    // change of printer.
    connect(cboPrinter, &QComboBox::currentIndexChanged, this, [this] {
        // The fields still show the printer being left, so they are stored before m_setup changes.
        m_paper->store(m_setup);
        m_setup.sides = Sides(cboSides->currentIndex());
        m_left.insert(m_setup.printer.name, m_setup);
        const QString name = cboPrinter->currentData().toString();
        if (const auto left = m_left.constFind(name); left != m_left.cend()) {
            // From A to B and back to A, the paper, tray and sides of A return as they were left,
            // but the orientation last held at B stays.
            const bool isLandscape = m_setup.isLandscape;
            m_setup = *left;
            m_setup.isLandscape = isLandscape;
        } else {
            m_setup.changePrinter(name);
        }
        showPrinter();
    });
    setFixedSize(sizeHint());
    basMoveForm::CenterForm(this);
}

QWidget* PrinterDialog::printerBox() {
    auto* box = new QGroupBox(QStringLiteral("プリンタ"));
    cboPrinter = named(new QComboBox, "cboPrinter");
    // Keeps a long printer name from widening the dialog, whose size is fixed by its hint.
    cboPrinter->setSizeAdjustPolicy(QComboBox::AdjustToMinimumContentsLengthWithIcon);
    for (const Printers::Entry& entry : Printers::all())
        cboPrinter->addItem(entry.description, entry.name);
    cboPrinter->setCurrentIndex(cboPrinter->findData(m_setup.printer.name));
    m_paper = new PaperBox;

    auto* name = new QFormLayout;
    name->addRow(QStringLiteral("プリンタ名(&N):"), cboPrinter);
    auto* layout = new QVBoxLayout(box);
    layout->addLayout(name);
    layout->addWidget(m_paper);
    return box;
}

QWidget* PrinterDialog::pagesBox(const Offers& offers, const PageChoice& pages) {
    auto* box = new QGroupBox(QStringLiteral("印刷範囲"));
    optAll = named(new QRadioButton(QStringLiteral("すべて(&L)")), "optAll");
    optCurrent = named(new QRadioButton(QStringLiteral("現在のページ(&E)")), "optCurrent");
    optRange = named(new QRadioButton(QStringLiteral("ページ指定(&G):")), "optRange");
    txtFrom = named(new CountBox, "txtFrom");
    txtTo = named(new CountBox, "txtTo");
    cboParity = named(new QComboBox, "cboParity");
    cboParity->addItems({QStringLiteral("すべてのページ"), QStringLiteral("奇数ページのみ"),
                         QStringLiteral("偶数ページのみ")});
    // The items have to stand in the order of Parity's values, since take casts the index back.
    // Where parity isn't offered, the hidden box stands at All.
    cboParity->setCurrentIndex(int(offers.parity ? pages.parity : Parity::All));
    cboParity->setVisible(offers.parity);
    for (QSpinBox* number : {txtFrom, txtTo}) {
        // Set before the values, which the box cuts to it: with 10 pages, a last page of 14
        // becomes 10. At least 1 keeps the range valid without pages.
        number->setRange(1, std::max(1, offers.pageCount));
        number->setEnabled(offers.pageCount > 1);
    }
    txtFrom->setValue(pages.first);
    txtTo->setValue(pages.last);
    optCurrent->setVisible(offers.currentPage);
    optRange->setEnabled(offers.pageCount > 1);

    auto* range = new QHBoxLayout;
    range->addWidget(optRange);
    range->addWidget(txtFrom);
    range->addWidget(new QLabel(QStringLiteral("～")));
    range->addWidget(txtTo);
    range->addStretch();
    auto* layout = new QVBoxLayout(box);
    layout->addWidget(optAll);
    layout->addWidget(optCurrent);
    layout->addLayout(range);
    layout->addWidget(cboParity);
    layout->addStretch();

    // One of them, now that they lie in the same box.
    optAll->setChecked(true);
    // A hidden button must not be the checked one, so All stays where the current page isn't
    // offered.
    if (pages.kind == PageChoice::Current && offers.currentPage) optCurrent->setChecked(true);
    if (pages.kind == PageChoice::Range) optRange->setChecked(true);
    // Whoever edits a number wants the range. Connected after the values are set, or setting them
    // would choose it already.
    for (QSpinBox* number : {txtFrom, txtTo})
        connect(number, &QSpinBox::valueChanged, optRange, [this] { optRange->setChecked(true); });
    return box;
}

QWidget* PrinterDialog::copiesBox() {
    auto* box = new QGroupBox(QStringLiteral("印刷部数"));
    txtCopies = named(new CountBox, "txtCopies");
    txtCopies->setRange(1, 999);
    txtCopies->setValue(m_setup.copies);
    chkCollate = named(new QCheckBox(QStringLiteral("部単位で印刷(&T)")), "chkCollate");
    chkCollate->setChecked(m_setup.isCollated);
    cboSides = named(new QComboBox, "cboSides");
    // Their order has to be that of Sides, as the index is cast both ways.
    cboSides->addItems(
        {QStringLiteral("片面"), QStringLiteral("両面（長辺とじ）"), QStringLiteral("両面（短辺とじ）")});

    auto* layout = new QFormLayout(box);
    layout->addRow(QStringLiteral("部数(&C):"), txtCopies);
    layout->addRow(chkCollate);
    layout->addRow(QStringLiteral("両面印刷(&D):"), cboSides);
    return box;
}

void PrinterDialog::addButtons(const Offers& offers) {
    auto* buttons = new QDialogButtonBox;
    layout()->addWidget(buttons); // first, or the dialog doesn't learn of the default button
    const auto add = [&](const char* name, const QString& text, QDialogButtonBox::ButtonRole role,
                         Answer answer) {
        QPushButton* button = named(buttons->addButton(text, role), name);
        connect(button, &QPushButton::clicked, this, [this, answer] { done(answer); });
        return button;
    };
    if (offers.pageSetup)
        add("cmdPageSet", QStringLiteral("ページ設定(&P)..."), QDialogButtonBox::ResetRole, PageSetup);
    if (offers.redraw)
        add("cmdRedraw", QStringLiteral("プレビューに反映(&V)"), QDialogButtonBox::ResetRole, Redraw);
    QPushButton* print = add("cmdPrint", QStringLiteral("印刷"), QDialogButtonBox::AcceptRole, Print);
    print->setDefault(true);
    print->setFocus();
    add("cmdCancel", QStringLiteral("キャンセル"), QDialogButtonBox::RejectRole, Cancelled);
}

void PrinterDialog::showPrinter() {
    m_paper->load(m_setup);
    // A file holds the pages once.
    txtCopies->setEnabled(!m_setup.printer.isFile);
    // A disabled field keeps its value for when the user comes back to a printer that uses it.
    chkCollate->setEnabled(!m_setup.printer.isFile);
    cboSides->setEnabled(m_setup.printer.printsBothSides);
    cboSides->setCurrentIndex(int(m_setup.sides));
}

void PrinterDialog::take() {
    m_paper->store(m_setup);
    // Read from the fields, since a setup fetched from m_left may hold an older number of copies.
    m_setup.copies = txtCopies->value();
    m_setup.isCollated = chkCollate->isChecked();
    m_setup.sides = Sides(cboSides->currentIndex());
    // The range goes in rising order: 7 to 3 becomes 3 to 7. It is handed over whichever kind is
    // chosen.
    m_pages = {optRange->isChecked()     ? PageChoice::Range
               : optCurrent->isChecked() ? PageChoice::Current
                                         : PageChoice::All,
               std::min(txtFrom->value(), txtTo->value()), std::max(txtFrom->value(), txtTo->value()),
               Parity(cboParity->currentIndex())};
}
