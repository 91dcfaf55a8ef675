/*
 * Shows and stores the viewer's options, and answers the questions that the main window asks about
 * them. The static methods read the settings directly and need no dialog. The constructor fills
 * the controls from the same readers, and nothing is written until accept, so cancelling leaves
 * the settings as they were.
 */
#include "frmOption.h"

#include "FontPage.h"
#include "ItemFonts.h"
#include "WheelGuard.h"
#include "basMoveForm.h"
#include "basRegCtrlEx.h"

#include <QCheckBox>
#include <QComboBox>
#include <QDialogButtonBox>
#include <QGroupBox>
#include <QLabel>
#include <QPushButton>
#include <QTabWidget>
#include <QVBoxLayout>

using namespace basRegCtrlEx;

static const QString section = QStringLiteral("Options");

// A setting that was never stored counts as on, as does any text other than "0".
static bool isOn(const char* setting) {
    return GetAppSettingText(section, setting, "1") != u"0";
}

static int storedLevel() {
    constexpr int usual = 3, deepest = 5;
    // Keeps a stored value within the five levels of the list: 0 becomes 1 and 9 becomes 5. The
    // list index below relies on this.
    return std::clamp(GetAppSettingLong(section, "NodeOpenLevel", usual), 1, deepest);
}

bool frmOption::showsWizardAtStart() {
    return isOn("ShowFirstOpen");
}

int frmOption::openLevel() {
    return isOn("AllNodesOpen") ? storedLevel() : 0;
}

frmOption::frmOption(QWidget* owner)
    : QDialog(owner),
      chkShowFirstOpen(new QCheckBox("起動時に「提出データの読込み」ウィザードを表示する(&F)")),
      chkAllNodesOpen(new QCheckBox("起動時に写真フォルダを展開する(&O)")),
      cboNodeOpenLevel(new QComboBox),
      chkColorCheck(new QCheckBox("起動時に画面の色数をチェックする(&C)")),
      m_fonts(new FontPage(ItemFonts::captions(), false)) {
    setObjectName("frmOption");
    setWindowTitle("オプション");
    chkShowFirstOpen->setObjectName("chkShowFirstOpen");
    chkAllNodesOpen->setObjectName("chkAllNodesOpen");
    cboNodeOpenLevel->setObjectName("cboNodeOpenLevel");
    chkColorCheck->setObjectName("chkColorCheck");
    m_fonts->setFonts(ItemFonts::load());

    auto* tabs = new QTabWidget;
    tabs->addTab(makeGeneralPage(), "全般");
    tabs->addTab(m_fonts, "項目フォント");
    auto* buttons = new QDialogButtonBox;
    buttons->addButton("OK", QDialogButtonBox::AcceptRole)->setDefault(true);
    buttons->addButton("キャンセル", QDialogButtonBox::RejectRole)->setAutoDefault(false);
    // accept is virtual, so this connection runs the override below, which saves before it closes
    // the dialog.
    connect(buttons, &QDialogButtonBox::accepted, this, &QDialog::accept);
    connect(buttons, &QDialogButtonBox::rejected, this, &QDialog::reject);
    auto* layout = new QVBoxLayout(this);
    layout->addWidget(tabs);
    layout->addWidget(buttons);
    basMoveForm::CenterForm(this, 2, 3);
}

QWidget* frmOption::makeGeneralPage() {
    cboNodeOpenLevel->addItems({"写真大分類", "写真区分", "工種", "種別", "細別"});
    WheelGuard::guard(cboNodeOpenLevel);
    chkShowFirstOpen->setChecked(showsWizardAtStart());
    chkAllNodesOpen->setChecked(isOn("AllNodesOpen"));
    // Levels count from 1 and the list from 0: level 3 selects index 2, 工種. accept adds the 1
    // again.
    cboNodeOpenLevel->setCurrentIndex(storedLevel() - 1);
    chkColorCheck->setChecked(isOn("ColorCheck"));
    // Set by hand once, because the box got its state before toggled was connected.
    cboNodeOpenLevel->setEnabled(chkAllNodesOpen->isChecked());
    connect(chkAllNodesOpen, &QCheckBox::toggled, cboNodeOpenLevel, &QWidget::setEnabled);

    auto* frame = new QGroupBox("表示");
    auto* rows = new QVBoxLayout(frame);
    auto* level = new QHBoxLayout;
    level->addWidget(chkAllNodesOpen);
    level->addWidget(cboNodeOpenLevel);
    level->addWidget(new QLabel("まで"));
    level->addStretch();
    rows->addWidget(chkShowFirstOpen);
    rows->addLayout(level);
    rows->addWidget(chkColorCheck);
    auto* page = new QWidget;
    auto* layout = new QVBoxLayout(page);
    layout->addWidget(frame);
    layout->addStretch();
    return page;
}

// The boxes are stored as 1 or 0, as isOn expects. The level is stored even while its box is off,
// so it is still there when the user turns the box on again.
void frmOption::accept() {
    const auto save = [](const char* setting, int value) {
        SaveAppSetting(section, setting, QString::number(value));
    };
    save("ShowFirstOpen", chkShowFirstOpen->isChecked());
    save("AllNodesOpen", chkAllNodesOpen->isChecked());
    save("NodeOpenLevel", cboNodeOpenLevel->currentIndex() + 1);
    save("ColorCheck", chkColorCheck->isChecked());
    ItemFonts::save(m_fonts->contents());
    QDialog::accept();
}
