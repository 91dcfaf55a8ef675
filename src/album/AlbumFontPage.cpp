/*
 * Runs the page where album fonts are edited, loaded from named sets and stored. The fonts under
 * edit live in FontPage: show() puts them there and fonts() reads them back, so saving a set and
 * save() both take what is on screen. Nothing reaches the settings before save(), and the photos
 * of the job aren't touched here; the page just collects the items to apply and notes that
 * something was edited, for its owner to read.
 */
#include "AlbumFontPage.h"

#include "ChoiceDialog.h"
#include "FontPage.h"
#include "basComboBox.h"
#include "basErrTrap.h"
#include "basRegCtrlEx.h"

#include <QComboBox>
#include <QGridLayout>
#include <QLabel>
#include <QPushButton>

#include <algorithm>

// The name that lxfnt000.csv is made with; see data/tools/printsets.cpp.
static const QString usualSet = QStringLiteral("標準設定1");

AlbumFontPage::AlbumFontPage(bool hasJob, QWidget* parent)
    : QWidget(parent),
      m_hasJob(hasJob),
      m_page(new FontPage(AlbumFonts::itemNames(), true)),
      cboFontSetting(new QComboBox),
      cmdSaveSetting(new QPushButton("名前を付けて保存(&S)...")),
      cmdApply(new QPushButton("既存データを一括変更(&E)...")) {
    cboFontSetting->setObjectName("cboFontSetting");
    cmdSaveSetting->setObjectName("cmdSaveSetting");
    cmdApply->setObjectName("cmdApply");
    cmdSaveSetting->setAutoDefault(false);
    cmdApply->setAutoDefault(false);
    cboFontSetting->setToolTip("設定名を入力します");
    cmdApply->setToolTip("選択項目のフォントを一括変更します");
    basComboBox::MakeEditable(cboFontSetting);
    basComboBox::KeepTypedNames(cboFontSetting);
    basComboBox::KeepEnter(cboFontSetting);
    cboFontSetting->setMinimumContentsLength(20);
    // Entries stand in the order of the sets, so the index of an entry is the number of its set;
    // choose() and saveSet() rely on this.
    for (const NamedSets::Set& set : m_sets.list())
        cboFontSetting->addItem(set.name);
    cboFontSetting->setCurrentIndex(-1);
    // Just the name is put back. The fonts come from the settings and may differ from the set of
    // that name.
    cboFontSetting->setEditText(basRegCtrlEx::GetAppSettingText("Print", "FontSetName", usualSet));

    auto* label = new QLabel("現在の設定(&G):");
    label->setBuddy(cboFontSetting);
    auto* layout = new QGridLayout(this);
    layout->addWidget(label, 0, 0);
    layout->addWidget(cboFontSetting, 0, 1);
    layout->addWidget(cmdSaveSetting, 0, 2);
    layout->addWidget(m_page, 1, 0, 1, 3);
    layout->addWidget(cmdApply, 2, 0, 1, 3, Qt::AlignRight);
    layout->setColumnStretch(1, 1);

    // activated comes from the user's choice alone, so text set by the code loads no set.
    connect(cboFontSetting, &QComboBox::activated, this, &AlbumFontPage::choose);
    connect(cboFontSetting, &QComboBox::editTextChanged, this, &AlbumFontPage::updateButtons);
    connect(cmdSaveSetting, &QPushButton::clicked, this, &AlbumFontPage::saveSet);
    connect(cmdApply, &QPushButton::clicked, this, &AlbumFontPage::askForRange);
    connect(m_page, &FontPage::selectionChanged, this, &AlbumFontPage::updateButtons);
    connect(m_page, &FontPage::changed, this, [this] { m_isEdited = true; });
    show(AlbumFonts::load());
    updateButtons();
}

void AlbumFontPage::show(const AlbumFonts& fonts) {
    m_page->setFonts(fonts.contents, fonts.titles);
}

AlbumFonts AlbumFontPage::fonts() const {
    AlbumFonts fonts;
    fonts.contents = m_page->contents();
    fonts.titles = m_page->titles();
    return fonts;
}

void AlbumFontPage::save() const {
    basRegCtrlEx::SaveAppSetting("Print", "FontSetName", cboFontSetting->currentText());
    fonts().save();
}

void AlbumFontPage::reset() {
    cboFontSetting->setEditText(usualSet);
    show({});
    m_isEdited = true;
}

void AlbumFontPage::choose(int set) {
    if (set < 0 || set >= m_sets.list().size()) return;
    // A broken file throws before show() is reached, so the page keeps the fonts that it has.
    basErrTrap::reported([&] { show(AlbumFonts::fromFile(m_sets.read(set))); });
    m_isEdited = true;
}

void AlbumFontPage::saveSet() {
    const QString name = cboFontSetting->currentText().trimmed();
    const qsizetype place = m_sets.save(name, fonts().toFile(name), this);
    if (place < 0) return;
    // A place just behind the entries is a new set; a lower one was replaced, and its entry takes
    // the name as typed.
    if (place == cboFontSetting->count()) cboFontSetting->addItem(name);
    cboFontSetting->setItemText(int(place), name);
    cmdSaveSetting->setEnabled(false);
}

void AlbumFontPage::askForRange() {
    const int range =
        ChoiceDialog::choose(this, "既存データを一括変更",
                             "印刷項目のフォントを現在の設定で一括変更します。\n"
                             "フォントを一括変更する対象を選択し [OK] ボタンをクリックして下さい。",
                             {"すべての印刷項目(&A)", "選択された印刷項目のみ(&S)"}, 1);
    if (range == 0) return;
    m_isEdited = true;
    if (range == 2) {
        // Choices add up: selected items join those of earlier rounds, each once.
        for (const int item : m_page->selected())
            if (!m_toApply.contains(item)) m_toApply << item;
        return;
    }
    m_toApply.clear();
    for (int item = 0; item < AlbumFonts::count(); ++item)
        m_toApply << item;
}

void AlbumFontPage::updateButtons() {
    cmdSaveSetting->setEnabled(!cboFontSetting->currentText().trimmed().isEmpty());
    // Photos take the fonts of contents, not of titles, and at least one selected item must be
    // kept in them.
    cmdApply->setEnabled(m_hasJob && !m_page->editsTitles() &&
                         std::ranges::any_of(m_page->selected(), AlbumFonts::isInPhotos));
}
