/*
 * Asks whether to fetch an update now, and lets the user set how often to check. The constructor
 * preselects the interval stored for the whole computer, and done() writes the choice back,
 * whatever the answer was.
 */
#include "frmUpdateInfo.h"

#include "basMoveForm.h"
#include "basRegCtrl2.h"

#include <QComboBox>
#include <QDialogButtonBox>
#include <QGridLayout>
#include <QLabel>
#include <QPushButton>
#include <QShortcut>
#include <QStyle>

struct Interval {
    const char* text;
    int days;
};
// Must stay sorted by days: the constructor takes the last entry that isn't above the stored
// number.
static constexpr Interval intervals[] = {{"手動", 0},  {"毎日", 1},    {"3日毎", 3},
                                         {"7日毎", 7}, {"15日毎", 15}, {"毎月", 30}};

frmUpdateInfo::frmUpdateInfo(QWidget* owner) : QDialog(owner), cboInterval(new QComboBox) {
    setObjectName("frmUpdateInfo");
    setWindowTitle("アップデートの通知");
    auto* icon = new QLabel;
    icon->setPixmap(style()->standardIcon(QStyle::SP_MessageBoxInformation).pixmap(32));
    icon->setAlignment(Qt::AlignTop);
    auto* text = new QLabel(
        "最新のアップデートファイルが公開されています。アップデートファイルをインストールすることで、"
        "機能追加や既知の不具合が修正されます。今すぐダウンロードしてインストールしますか？");
    text->setWordWrap(true);
    text->setMinimumWidth(380);

    cboInterval->setObjectName("cboInterval");
    const QVariant stored = basRegCtrl2::ReadRegValue(basRegCtrl2::HKEY_LOCAL_MACHINE, Key, "CheckInterval");
    // With nothing stored the last entry, 30 days, is chosen. Text that isn't a number reads as 0,
    // the manual check.
    const int days = stored.isValid() ? stored.toInt() : 30;
    for (const Interval& interval : intervals) {
        cboInterval->addItem(interval.text, interval.days);
        // A stored 10 passes 0, 1, 3 and 7 and stops at 7. For a negative number no entry
        // qualifies, and the box stays on its first one.
        if (interval.days <= days) cboInterval->setCurrentIndex(cboInterval->count() - 1);
    }
    auto* caption = new QLabel("アップデートファイルのチェック間隔(&S):");
    caption->setBuddy(cboInterval);
    auto* line = new QHBoxLayout;
    line->addWidget(caption);
    line->addWidget(cboInterval);
    line->addStretch();

    auto* buttons = new QDialogButtonBox;
    buttons->addButton("はい(&Y)", QDialogButtonBox::AcceptRole)->setDefault(true);
    // Otherwise this button would become the default one as soon as it has the focus.
    buttons->addButton("いいえ(&N)", QDialogButtonBox::RejectRole)->setAutoDefault(false);
    connect(buttons, &QDialogButtonBox::accepted, this, &QDialog::accept);
    connect(buttons, &QDialogButtonBox::rejected, this, &QDialog::reject);
    // The letters on the buttons work with Alt; these shortcuts take Y and N alone.
    connect(new QShortcut(Qt::Key_Y, this), &QShortcut::activated, this, &QDialog::accept);
    connect(new QShortcut(Qt::Key_N, this), &QShortcut::activated, this, &QDialog::reject);

    auto* layout = new QGridLayout(this);
    layout->setSizeConstraint(QLayout::SetFixedSize);
    layout->addWidget(icon, 0, 0);
    layout->addWidget(text, 0, 1);
    layout->addLayout(line, 1, 1);
    layout->addWidget(buttons, 2, 0, 1, 2);
    basMoveForm::CenterForm(this, 2, 2.8);
}

// accept() and reject() both end here, as do Escape and the close box, so the interval is saved
// after a "no" as well. It is stored as text, which the constructor turns back into a number.
void frmUpdateInfo::done(int result) {
    basRegCtrl2::WriteRegValue(basRegCtrl2::HKEY_LOCAL_MACHINE, Key, "CheckInterval",
                               cboInterval->currentData().toString());
    QDialog::done(result);
}
