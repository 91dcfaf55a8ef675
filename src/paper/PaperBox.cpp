/*
 * Carries paper, tray and orientation between a PrintSetup and the widgets. The chosen entries are
 * positions in the printer's own lists, so store() needs a setup for the same printer that load()
 * last showed.
 */
#include "PaperBox.h"

#include "PrintSetup.h"

#include <QComboBox>
#include <QFormLayout>
#include <QHBoxLayout>
#include <QRadioButton>

namespace {

// An empty list leaves the box disabled and without a choice, at index -1; store() then keeps what
// the setup has.
template <typename Item>
void fill(QComboBox* box, const QList<Item>& items, int chosen) {
    box->clear();
    for (const Item& item : items)
        box->addItem(item.name);
    box->setCurrentIndex(chosen);
    box->setEnabled(!items.isEmpty());
}

} // namespace

PaperBox::PaperBox(QWidget* parent)
    : QWidget(parent),
      cboPaper(new QComboBox),
      cboBin(new QComboBox),
      optPortrait(new QRadioButton(QStringLiteral("縦(&O)"))),
      optLandscape(new QRadioButton(QStringLiteral("横(&A)"))) {
    cboPaper->setObjectName(QStringLiteral("cboPaper"));
    cboBin->setObjectName(QStringLiteral("cboBin"));
    optPortrait->setObjectName(QStringLiteral("optPortrait"));
    optLandscape->setObjectName(QStringLiteral("optLandscape"));
    for (QComboBox* box : {cboPaper, cboBin}) {
        box->setMaxVisibleItems(15);
        box->setSizeAdjustPolicy(QComboBox::AdjustToMinimumContentsLengthWithIcon);
        box->setMinimumContentsLength(20);
    }
    auto* orientation = new QHBoxLayout;
    orientation->addWidget(optPortrait);
    orientation->addWidget(optLandscape);
    orientation->addStretch();

    auto* layout = new QFormLayout(this);
    layout->setContentsMargins({});
    layout->addRow(QStringLiteral("サイズ(&Z):"), cboPaper);
    layout->addRow(QStringLiteral("給紙方法(&S):"), cboBin);
    layout->addRow(QStringLiteral("用紙の向き:"), orientation);
}

void PaperBox::load(const PrintSetup& setup) {
    fill(cboPaper, setup.printer.papers, setup.paper);
    fill(cboBin, setup.printer.sources, setup.source);
    (setup.isLandscape ? optLandscape : optPortrait)->setChecked(true);
}

void PaperBox::store(PrintSetup& setup) const {
    const int paper = cboPaper->currentIndex();
    // Called for a changed choice only, so that an untouched box leaves the paper in the setup as
    // it is.
    if (paper >= 0 && paper != setup.paper) setup.takePaper(paper);
    if (cboBin->currentIndex() >= 0) setup.source = cboBin->currentIndex();
    // Set last, so that the button the user chose holds, whatever takePaper() does to the setup.
    setup.isLandscape = optLandscape->isChecked();
}
