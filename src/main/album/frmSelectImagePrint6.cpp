/*
 * The settings dialog for album photos: three tabs for the looks of slots, one for caption items
 * and one for fonts. Looks are only collected here: edited tabs gather in m_edited, and after OK
 * the caller asks TargetRange() and changesLooks() and passes its slots to applyTo. Captions and
 * fonts are saved by accept() itself. Reset and the button for defaults act on the tab that is
 * shown, and styleTab() tells them whether it is one for looks.
 */
#include "frmSelectImagePrint6.h"

#include "AlbumFontPage.h"
#include "CaptionItemTab.h"
#include "ChoiceDialog.h"
#include "JobSession.h"
#include "Messages.h"
#include "PointerHourglass.h"
#include "ProjectDatabase.h"
#include "SlotStyleTab.h"
#include "basErrTrap.h"
#include "basMoveForm.h"
#include "basRegCtrlEx.h"
#include "mdlAlbumMain.h"
#include "mdlLXConst.h"

#include <QDialogButtonBox>
#include <QGroupBox>
#include <QHBoxLayout>
#include <QPushButton>
#include <QRadioButton>
#include <QTabWidget>
#include <QVBoxLayout>

using namespace basRegCtrlEx;

static const QString section = QStringLiteral("AlbumEdit");

// The order matters: the database is asked only once the session is known to be open.
static bool canChange(const JobSession& session) {
    return session.isOpen() && !session.database().IsReadOnly();
}

frmSelectImagePrint6::frmSelectImagePrint6(JobSession& session, const SlotStyles& styles, bool hasSelection,
                                           QWidget* owner)
    : QDialog(owner),
      m_session(session),
      atbMain(new QTabWidget),
      m_items(new CaptionItemTab),
      m_fonts(new AlbumFontPage(canChange(session))),
      optSelected(new QRadioButton("選択した写真のみ(&O)")),
      optAll(new QRadioButton("アルバム内のすべての写真(&A)")) {
    setObjectName("frmSelectImagePrint6");
    setWindowTitle("写真の表示設定");
    atbMain->setObjectName("atbMain");
    static constexpr std::pair<Looks, const char*> kinds[] = {
        {Looks::Lines, "罫線と行間隔"}, {Looks::Frames, "枠線"}, {Looks::Fit, "写真の引き伸ばし"}};
    // These tabs go in before the others, so that a position in m_looks is also the index of the
    // tab; styleTab() relies on it. Each gets its styles before the signal is connected, so
    // filling it in can't count as an edit.
    for (const auto& [looks, caption] : kinds) {
        auto* tab = new SlotStyleTab(looks);
        tab->setStyles(styles);
        connect(tab, &SlotStyleTab::edited, this, [this, tab] {
            // However often a tab reports an edit, it is listed once.
            if (!m_edited.contains(tab)) m_edited << tab;
        });
        m_looks << tab;
        atbMain->addTab(tab, caption);
    }
    atbMain->addTab(m_items, "印刷項目");
    atbMain->addTab(m_fonts, "フォント");

    auto* range = new QGroupBox("適用範囲");
    fraTargetRange = range;
    auto* choices = new QHBoxLayout(range);
    choices->addWidget(optSelected);
    choices->addWidget(optAll);
    choices->addStretch();
    optSelected->setObjectName("optSelected");
    optAll->setObjectName("optAll");
    optSelected->setEnabled(hasSelection);
    // Without a selection the choice is "all", whatever the setting says. With one, the last
    // choice counts, and "all" if none was saved.
    const bool isForAll = !hasSelection || GetAppSettingLong(section, "ImagePrintTarget", 1) != 0;
    (isForAll ? optAll : optSelected)->setChecked(true);
    QSizePolicy place = range->sizePolicy();
    place.setRetainSizeWhenHidden(true); // the window keeps its size
    range->setSizePolicy(place);

    auto* buttons = new QDialogButtonBox;
    buttons->addButton("OK", QDialogButtonBox::AcceptRole)->setDefault(true);
    buttons->addButton("キャンセル", QDialogButtonBox::RejectRole)->setAutoDefault(false);
    // Buttons with ResetRole trigger neither accepted nor rejected of the box, so the dialog stays
    // open and their own connections below do the work.
    auto* cmdReset = buttons->addButton("リセット(&R)...", QDialogButtonBox::ResetRole);
    cmdDefault = buttons->addButton("データの既定値に設定(&D)...", QDialogButtonBox::ResetRole);
    cmdReset->setObjectName("cmdReset");
    cmdDefault->setObjectName("cmdDefault");
    cmdReset->setAutoDefault(false);
    cmdDefault->setAutoDefault(false);
    connect(buttons, &QDialogButtonBox::accepted, this, &frmSelectImagePrint6::accept);
    connect(buttons, &QDialogButtonBox::rejected, this, &QDialog::reject);
    connect(cmdReset, &QPushButton::clicked, this, &frmSelectImagePrint6::reset);
    connect(cmdDefault, &QPushButton::clicked, this, &frmSelectImagePrint6::setDefaults);

    auto* layout = new QVBoxLayout(this);
    layout->addWidget(atbMain);
    layout->addWidget(range);
    layout->addWidget(buttons);
    connect(atbMain, &QTabWidget::currentChanged, this, &frmSelectImagePrint6::showButtons);
    // The tabs were added before currentChanged was connected, so the first state has to be set by
    // hand.
    showButtons();
    basMoveForm::CenterForm(this);
}

void frmSelectImagePrint6::SetSelectedTab(int tab) {
    atbMain->setCurrentIndex(tab);
}

SlotStyleTab* frmSelectImagePrint6::styleTab() const {
    // value() gives null for an index past the end of the list. With three tabs for looks, indexes
    // 0 to 2 give a tab, while 3 (caption items) and 4 (fonts) give null.
    return m_looks.value(atbMain->currentIndex());
}

QString frmSelectImagePrint6::tabCaption() const {
    return atbMain->tabText(atbMain->currentIndex());
}

void frmSelectImagePrint6::showButtons() {
    // The range and the defaults concern looks alone, so both vanish on the tabs for captions and
    // fonts.
    fraTargetRange->setVisible(styleTab());
    cmdDefault->setVisible(styleTab());
}

// --- what was changed ------------------------------------------------------------------------------------

bool frmSelectImagePrint6::TargetRange() const {
    return optAll->isChecked();
}

// Goes through the edited tabs only. Looks whose tab was not touched are not passed on, so slots
// that differ in them are not made alike.
void frmSelectImagePrint6::applyTo(SlotStyles& slot) const {
    for (const SlotStyleTab* tab : m_edited)
        slot.take(tab->looks, tab->styles());
}

bool frmSelectImagePrint6::CommentEdit() const {
    return m_items->isEdited() || m_fonts->isEdited();
}

void frmSelectImagePrint6::accept() {
    const PointerHourglass hourglass;
    // The step that can fail comes first: after an error the dialog stays open and none of the
    // settings below are saved. The signal follows only when the fonts have been applied to the
    // photos.
    if (const QList<int>& items = m_fonts->itemsToApply(); !items.isEmpty()) {
        const bool isDone =
            basErrTrap::reported([&] { m_fonts->fonts().applyToPhotos(m_session.database(), items); });
        if (!isDone) return;
        emit m_session.photosChanged(mdlLXConst::WholeJob);
    }
    m_items->save();
    m_fonts->save();
    // Saved as 1 for all photos and 0 for the selected ones, which is how the constructor reads
    // it.
    SaveAppSetting(section, "ImagePrintTarget", int(TargetRange()));
    QDialog::accept();
}

// --- defaults --------------------------------------------------------------------------------------------

// For slots to come, and when the user wants it for all that there are, at once.
void frmSelectImagePrint6::setDefaults() {
    // Not checked for null: the button that leads here is hidden while a tab without looks is
    // shown.
    const SlotStyleTab* tab = styleTab();
    // The answer is 0 when the user backs out, otherwise the option counted from 1, while the
    // setting counts from 0. Choice 2 is saved as 1, and the next time that 1 preselects option 2.
    const int choice = ChoiceDialog::choose(
        this, "データの既定値に設定",
        "現在表示されている '" + tabCaption() + "' の内容を既定値に設定します。\n\n" +
            "この作業を行うと、初めて表示するアルバム写真の表示設定が現在の内容になります。\n"
            "既定値を適用する範囲を選択してください。",
        {"初めて表示するアルバムにのみ適用する(&F)",
         "初めて表示するアルバム、および既存のすべてのアルバムに適用する(&E)"},
        GetAppSettingLong(section, "ImagePrintInitRange", 0) != 0 ? 2 : 1);
    if (choice == 0) return;
    SaveAppSetting(section, "ImagePrintInitRange", choice - 1);
    const PointerHourglass hourglass;
    const SlotStyles styles = tab->styles();
    const bool isDone = basErrTrap::reported([&] {
        styles.saveAsSettings(tab->looks);
        if (choice == 2 && canChange(m_session))
            mdlAlbumMain::SetStyles(m_session.database(), tab->looks, styles);
    });
    if (isDone && choice == 2) emit defaultsSpread(tab->looks);
}

void frmSelectImagePrint6::reset() {
    const QString what = "現在表示されている '" + tabCaption() + "' の内容を";
    if (SlotStyleTab* tab = styleTab()) {
        const int choice = ChoiceDialog::choose(
            this, "リセット", what + "リセットします。\n\n設定する既定値の種類を選択してください。",
            {"ユーザーにより設定されたデータの既定値(&F)", "プログラムの既定値(&E)"},
            GetAppSettingLong(section, "ImagePrintResetType", 0) != 0 ? 2 : 1);
        if (choice == 0) return;
        SaveAppSetting(section, "ImagePrintResetType", choice - 1);
        // Choice 1 brings back the defaults that the user saved, choice 2 those of a newly
        // constructed SlotStyles.
        tab->setStyles(choice == 1 ? SlotStyles::ofSettings() : SlotStyles());
        // Sent by hand so that a reset counts as an edit. It puts the tab into m_edited; otherwise
        // applyTo could pass over it and OK would change nothing.
        emit tab->edited();
        return;
    }
    const auto answer = Messages::show(this, {.text = what + "プログラムの既定値にリセットします。",
                                              .title = "リセット",
                                              .icon = QMessageBox::Information,
                                              .buttons = QMessageBox::Ok | QMessageBox::Cancel});
    if (answer != QMessageBox::Ok) return;
    // Only the two tabs without looks get this far, so what isn't m_items is m_fonts.
    if (atbMain->currentWidget() == m_items)
        m_items->reset();
    else
        m_fonts->reset();
}
