/*
 * Builds a dialog of two tabs, the layout picker and the option fields for photo placing, and
 * keeps its controls in step with the tab and the values shown. OK stores the fields and the check
 * box in accept(), but not the chosen layout, which can be read from the public picker.
 * makeUsual() is different: it stores the choice as the default for new albums at once, so Cancel
 * doesn't take it back.
 */
#include "frmSelectLayout6.h"

#include "LayoutPicker.h"
#include "Messages.h"
#include "basErrTrap.h"
#include "basMoveForm.h"

#include <QCheckBox>
#include <QDialogButtonBox>
#include <QPushButton>
#include <QTabWidget>
#include <QVBoxLayout>

frmSelectLayout6::frmSelectLayout6(QWidget* owner)
    : QDialog(owner),
      layouts(new LayoutPicker(false)),
      m_tabs(new QTabWidget),
      chkAfterPage(new QCheckBox(Options::info(Option::LayoutModify).control.caption)) {
    setObjectName("frmSelectLayout6");
    setWindowTitle("写真配置の設定");
    chkAfterPage->setObjectName("chkAfterPage");
    chkAfterPage->setChecked(Options::isOn(Option::LayoutModify));

    auto* style = new QWidget;
    auto* styleLayout = new QVBoxLayout(style);
    styleLayout->addWidget(m_fields.addPage(OptionPage::PhotoPlacing));
    styleLayout->addStretch();
    m_tabs->addTab(layouts, "レイアウト");
    m_tabs->addTab(style, "写真とコメントの位置");

    auto* buttons = new QDialogButtonBox;
    cmdDefault = buttons->addButton("データの既定値に設定(&D)...", QDialogButtonBox::ResetRole);
    cmdDefault->setObjectName("cmdDefault");
    auto* cmdReset = buttons->addButton("リセット(&R)...", QDialogButtonBox::ResetRole);
    cmdReset->setObjectName("cmdReset");
    buttons->addButton("OK", QDialogButtonBox::AcceptRole)->setDefault(true);
    buttons->addButton("キャンセル", QDialogButtonBox::RejectRole);
    // Without this a button that has the focus would become the default, and Enter would press it
    // instead of OK. The cast holds because the buttons were added by their text, for which Qt
    // makes push buttons.
    for (QAbstractButton* button : buttons->buttons())
        static_cast<QPushButton*>(button)->setAutoDefault(false);
    connect(cmdDefault, &QPushButton::clicked, this, &frmSelectLayout6::makeUsual);
    connect(cmdReset, &QPushButton::clicked, this, &frmSelectLayout6::reset);
    connect(buttons, &QDialogButtonBox::accepted, this, &frmSelectLayout6::accept);
    connect(buttons, &QDialogButtonBox::rejected, this, &QDialog::reject);

    auto* layout = new QVBoxLayout(this);
    layout->addWidget(m_tabs, 1);
    layout->addWidget(chkAfterPage);
    layout->addWidget(buttons);
    m_tabs->setFocus();

    connect(m_tabs, &QTabWidget::currentChanged, this, &frmSelectLayout6::showStates);
    connect(&m_fields, &OptionFields::changed, this, &frmSelectLayout6::showStates);
    m_fields.load();
    // Connected only after load(), so that filling the fields can't count as a change by the user.
    connect(&m_fields, &OptionFields::changed, this, [this] { m_changesPlaces = true; });
    // clicked comes from the user alone, not from setChecked(). It counts even if he clicks twice
    // and the box ends as it began.
    connect(chkAfterPage, &QCheckBox::clicked, this, [this] { m_choosesPages = true; });
    basMoveForm::CenterForm(this);
}

bool frmSelectLayout6::ChangeAfterPage() const {
    return chkAfterPage->isChecked();
}

// Runs on each change of tab or field. The button for the default belongs to the picker's tab
// only, aligning for mirrored pages needs mirroring to be on, and the picker draws captions on the
// left unless the caption position is 1.
void frmSelectLayout6::showStates() {
    cmdDefault->setVisible(m_tabs->currentWidget() == layouts);
    m_fields.enable(Option::StyleMirrorAlign, m_fields.isOn(Option::StyleMirror));
    layouts->setCaptionsLeft(m_fields.value(Option::StyleCommentPos) != 1);
}

// Puts the title of the current tab in place of %1, so the question names what the answer affects.
// Closing the box without OK counts as no.
bool frmSelectLayout6::ask(const QString& question) {
    const QString tab = m_tabs->tabText(m_tabs->currentIndex());
    return Messages::show(this, {.text = question.arg(tab),
                                 .title = "リセット",
                                 .icon = QMessageBox::Information,
                                 .buttons = QMessageBox::Ok | QMessageBox::Cancel}) == QMessageBox::Ok;
}

void frmSelectLayout6::makeUsual() {
    if (!layouts->hasChoice())
        return Messages::warn(this, "使用するレイアウト名を選択して下さい。", windowTitle());
    if (!ask("現在表示されている '%1' の内容を初めて表示するアルバムの既定値に設定します。")) return;
    Options::store(Option::LayoutID, layouts->LayoutID());
    Options::store(Option::LayoutName, layouts->LayoutName());
}

// Acts on the current tab only. The picker gets the program's usual layout ID with an empty name,
// and the other tab resets its page of fields.
void frmSelectLayout6::reset() {
    if (!ask("現在表示されている '%1' の内容をプログラムの既定値にリセットします。")) return;
    if (m_tabs->currentWidget() == layouts)
        layouts->choose(Options::info(Option::LayoutID).usual, {});
    else
        m_fields.reset(OptionPage::PhotoPlacing);
}

// Without a chosen layout the dialog stays open, so a caller that sees Accepted can rely on the
// picker having a choice. It also stays open when storing fails, with the input still there.
void frmSelectLayout6::accept() {
    if (!layouts->hasChoice())
        return Messages::warn(this, "使用するレイアウト名を選択して下さい。", windowTitle());
    const bool isStored = basErrTrap::reported([this] {
        m_fields.store();
        Options::store(Option::LayoutModify, ChangeAfterPage());
    });
    if (isStored) QDialog::accept();
}
