/*
 * Runs the dialog in which the user picks the standard of the open job. The constructor builds the
 * widgets, gives a job without any standard one, and restores the filters from the application
 * settings. A change of filter refills the list, and each new selection passes through
 * showSetting, which derives titles, explanation and visible rows from the entry of the Standards
 * table found by chosen. OK hands that entry to store, which updates the job's database and then
 * the open job. Only after that are the choices kept in the application settings, where the next
 * dialog starts from them.
 */
#include "frmSelectStandardP.h"

#include "CheckSettingWindows.h"
#include "Codes.h"
#include "Failure.h"
#include "Icons.h"
#include "Messages.h"
#include "ProjectDatabase.h"
#include "basComboBox.h"
#include "basMoveForm.h"
#include "basRegCtrlEx.h"
#include "basStandardCtrl.h"
#include "mdlLX6Help.h"

#include <QCheckBox>
#include <QComboBox>
#include <QDialogButtonBox>
#include <QGridLayout>
#include <QGroupBox>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>
#include <QToolButton>

using Standards::Setting;

static const QString section = QStringLiteral("Common");
static constexpr int helpTopic = 50006;

// As it is stored now: others may have chosen it since the job was opened.
static StandardSettings standardOf(const ProjectDatabase& job) {
    return ReadStandardSettings(job.RequireConnection());
}

// The kind of an engagement is stored by its place in a list. That of the agriculture ministry begins with
// surveys and has designs third; elsewhere it is the other way round. What one list lacks is the other's last
// one, その他. True when that was something else before.
static bool renumberKind(const Database& job, bool isAgriculture) {
    // Has to be counted before the update, which turns these values into 4 as well. An 8 isn't
    // counted: it is that list's last entry and becomes the other's last, so its meaning stays.
    const bool isLost = !isAgriculture && job.number("SELECT count(*) FROM tManageInfo "
                                                     "WHERE CAST(GyomuNaiyo AS INTEGER) BETWEEN 4 AND 7") > 0;
    // 4 - n swaps 1 and 3 and leaves 2, so the same statement serves both directions. Whatever
    // lies above 3 becomes the last entry of the new list: 4 turns into 8 on the way to
    // agriculture, and 5 or 8 into 4 on the way back. Rows with null or 0 have no kind yet and are
    // left alone.
    job.execute("UPDATE tManageInfo SET GyomuNaiyo = "
                "CASE WHEN GyomuNaiyo IN ('1', '2', '3') THEN 4 - GyomuNaiyo ELSE ? END "
                "WHERE CAST(GyomuNaiyo AS INTEGER) > 0",
                {isAgriculture ? 8 : 4});
    return isLost;
}

// Under a standard for works the kind stays as that ministry counts it: its list is the longer one.
static bool countsAsAgriculture(int indexD) {
    return indexD == 0 || includes(EngagementCodes::agriculture, indexD);
}

// False when the new standard has no name for the kind of the engagement.
static bool store(const Setting& setting, ProjectDatabase& job) {
    // The standard and the renumbered kind go into one transaction, because a kind can only be
    // read correctly with the list that its standard implies.
    const Database& database = job.RequireConnection();
    Transaction transaction(database);
    // The old record is read before the write below; afterwards the two lists could no longer be
    // compared.
    const StandardSettings before = standardOf(job), after = Standards::changed(before, setting);
    WriteStandardSettings(database, after);
    const bool isAgriculture = countsAsAgriculture(after.IndexD);
    const bool isOtherList = isAgriculture != countsAsAgriculture(before.IndexD);
    // The kind may be renumbered only when the list really changes. As the swap undoes itself,
    // running it between two standards of the same list would turn a 1 into a 3. The && keeps
    // renumberKind from running then.
    const bool isKindLost = isOtherList && renumberKind(database, isAgriculture);
    transaction.commit();
    job.SetStandardSettings(after); // only now does the open job go by it
    return !isKindLost;
}

// The standard last confirmed with OK in this dialog, for whichever job that was. It may be null;
// fillInMissing and the constructor both cope with that.
static const Setting* lastConfirmed() {
    return Standards::setting(basRegCtrlEx::GetAppSettingLong(section, "DefRulePhoto", 0));
}

// Only a job that has no standard at all gets one without being asked.
static void fillInMissing(ProjectDatabase& job) {
    const StandardSettings record = standardOf(job);
    // A read-only job stays without a standard.
    if (!Standards::isMissing(record) || job.IsReadOnly()) return;
    const Setting* setting = lastConfirmed();
    attempt([&] {
        // Without a remembered choice the newest standard for works is taken. Its table entry is
        // dereferenced unchecked, so the table must keep one under that number.
        job.SetStandardSettings(
            Standards::changed(record, setting ? *setting : *Standards::setting(Standards::NewestOfWorks)));
    });
}

// --- texts -----------------------------------------------------------------------------------------------

static QString indexTitle(const Setting& setting) {
    // An engagement finds its title by indexD, works by indexC. A number without an entry gives an
    // empty title.
    const Standards::Index* index =
        setting.isEngagement() ? Standards::services(setting.indexD) : Standards::works(setting.indexC);
    return index ? QString::fromUtf16(index->title) : QString();
}

static QString photoTitle(const Setting& setting) {
    const Standards::Photo* photo = Standards::photo(setting.photo);
    return photo ? QString::fromUtf16(photo->title) : QString();
}

// The issuing body stands last in a title.
static QString withoutBody(const QString& title) {
    // Cuts the last part after a space: "A B C" becomes "A B". A title without any space comes out
    // empty, so titles in the table need one before the body.
    return title.section(u' ', 0, -2);
}

static QString indexName(const Setting& setting) {
    return setting.isEngagement() ? QStringLiteral("業務情報") : QStringLiteral("工事情報");
}

static QString explanation(const Setting& setting) {
    // A text of the setting's own wins; otherwise one is composed from the titles. The first
    // character is tested, so the pointer may lead to an empty text but must not be null.
    if (*setting.explanation) return QString::fromUtf16(setting.explanation);
    return QString("%1\n写真情報を「%2」、%3を「%4」に沿って作成します。")
        .arg(QString::fromUtf16(setting.since), withoutBody(photoTitle(setting)), indexName(setting),
             withoutBody(indexTitle(setting)));
}

// --- the window ------------------------------------------------------------------------------------------

frmSelectStandardP::frmSelectStandardP(ProjectDatabase& job, QWidget* owner) : QDialog(owner), m_job(job) {
    setWindowTitle("適用する要領・基準(案)の選択");
    build();
    // Comes before the job's standard is read for the list below, so that one just filled in is
    // the one selected.
    fillInMissing(m_job);

    // The numbers are bit masks matched against the mask of a setting. -1 has all bits set and
    // thus lets through every setting with a mask other than 0.
    static const std::pair<const char*, int> groups[] = {
        {"すべて表示", -1},
        {"土木・電通・機械設備 工事", Standards::CivilWorks},
        {"設計・測量・地質調査 業務", Standards::Engagements},
        {"建築・営繕 工事", Standards::BuildingWorks},
        {"一般土木 工事・業務", Standards::GeneralCivil},
        {"電気設備 工事・業務", Standards::Electrical},
        {"機械設備 工事・業務", Standards::Machinery},
        {"国土交通省 要領・基準(案)", Standards::LandMinistry},
        {"農林水産省 要領・基準(案)", Standards::AgricultureMinistry},
        {"その他機関 要領・基準(案)", Standards::OtherBodies},
    };
    for (const auto& [text, bits] : groups)
        cboSettingGroup->addItem(text, bits);
    basComboBox::SelectComboItemData(cboSettingGroup,
                                     basRegCtrlEx::GetAppSettingLong(section, "DefRulePhotoGroup", -1), 0);
    chkLatest->setChecked(basRegCtrlEx::GetAppSettingBool(section, "DefRuleLatest", true));
    cboKojiType->addItems(Standards::workKinds());
    // The kind is remembered by its position, so reordering the list of kinds would change what a
    // stored value means.
    cboKojiType->setCurrentIndex(basRegCtrlEx::GetAppSettingLong(section, "RulePhotoJSType", 0));

    // Connected only after the filters are restored; otherwise setting them would already refill
    // the list, before the job's own standard is known.
    connect(cboSettingGroup, &QComboBox::currentIndexChanged, this, &frmSelectStandardP::changeGroup);
    connect(chkLatest, &QCheckBox::toggled, this, [this] { fillSettings(chosen()); });
    connect(cboSetting, &QComboBox::currentIndexChanged, this, &frmSelectStandardP::showSetting);
    const Setting* ofJob = Standards::settingOf(standardOf(m_job));
    // The job's own standard goes before the last confirmed one. It is listed even if the restored
    // filters would leave it out.
    fillSettings(ofJob ? ofJob : lastConfirmed());
    cboSetting->setFocus();
    basMoveForm::CenterForm(this, 2, 2.8);
}

// Returns the widget in its own type, so that creating, naming and assigning fit into one
// expression.
template <typename Widget>
static Widget* named(Widget* widget, const char* name) {
    widget->setObjectName(name);
    return widget;
}

// Wide enough for the longest title, and grey as what can't be edited.
static QLineEdit* titleField(const char* name) {
    constexpr int longestTitle = 42;
    auto* field = named(new QLineEdit, name);
    basStandardCtrl::ShowOnly(field);
    // Measured with a full-width character: at 12 pixels each, 42 of them make 504 pixels.
    field->setMinimumWidth(longestTitle * field->fontMetrics().horizontalAdvance(u'国'));
    return field;
}

// Opens the settings of a check for the chosen standard, where the kind of the works may change, too.
QPushButton* frmSelectStandardP::checkButton(const char* name, const QString& text,
                                             void (*show)(const StandardSettings&, QWidget*)) {
    auto* button = named(new QPushButton(text), name);
    // In a dialog, a focused auto-default button takes Enter for itself; without this, Enter here
    // would open the check settings instead of confirming with OK.
    button->setAutoDefault(false);
    connect(button, &QPushButton::clicked, this, [this, show] {
        const Setting* setting = chosen();
        if (!setting) return;
        const auto stored = [] { return basRegCtrlEx::GetAppSettingLong(section, "RulePhotoJSType", 0); };
        const int before = stored();
        // Passes the standard chosen in the list, which the job needn't have yet.
        show({.IndexC = setting->indexC, .IndexD = setting->indexD, .Photo = setting->photo}, this);
        // The box follows only if the stored kind changed meanwhile. A kind picked here is not
        // stored before OK: with 0 stored and 2 picked, an unconditional update would throw the 2
        // away.
        if (stored() != before) cboKojiType->setCurrentIndex(stored());
    });
    return button;
}

void frmSelectStandardP::build() {
    auto* heading = new QLabel("要領・基準の選択");
    QFont bold = heading->font();
    bold.setBold(true);
    heading->setFont(bold);
    auto* text = new QLabel(
        "適用する要領・基準の種類を一覧から選択してください。\n"
        "どの要領・基準を適用するかは、工事・業務の契約時期や発注者との協議内容等によって異なります。");

    cboSettingGroup = named(new QComboBox, "cboSettingGroup");
    chkLatest = named(new QCheckBox("現行・最新版のみ表示(&L)"), "chkLatest");
    cboSetting = named(new QComboBox, "cboSetting");
    lblKojiType = new QLabel("（工事種類）:");
    cboKojiType = named(new QComboBox, "cboKojiType");
    pnlHelp = named(new QToolButton, "pnlHelp");
    pnlHelp->setIcon(Icons::get("help"));
    pnlHelp->setToolTip("工事種類の説明");
    pnlHelp->setFocusPolicy(Qt::TabFocus);
    lblIndex = new QLabel;
    txtIndex = titleField("txtIndex");
    txtPhoto = titleField("txtPhoto");
    cmdCheckIndex =
        checkButton("cmdCheckIndex", "チェック設定(&C)...", CheckSettingWindows::ShowIndexCheckSetting);
    cmdCheckPhoto =
        checkButton("cmdCheckPhoto", "チェック設定(&P)...", CheckSettingWindows::ShowPhotoCheckSetting);

    // The buddy makes Alt+S go to the box, as a label can't take the focus itself.
    auto* lblGroup = new QLabel("分類(&S):");
    lblGroup->setBuddy(cboSettingGroup);
    auto* lblSetting = new QLabel("要領・基準(&E):");
    lblSetting->setBuddy(cboSetting);

    auto* choice = new QGridLayout;
    choice->setColumnStretch(1, 1);
    choice->addWidget(lblGroup, 0, 0);
    choice->addWidget(cboSettingGroup, 0, 1);
    choice->addWidget(chkLatest, 0, 2);
    choice->addWidget(lblSetting, 1, 0);
    choice->addWidget(cboSetting, 1, 1, 1, 2);
    choice->addWidget(lblKojiType, 2, 0);
    auto* kinds = new QHBoxLayout;
    kinds->addWidget(cboKojiType);
    kinds->addWidget(pnlHelp);
    kinds->addStretch();
    choice->addLayout(kinds, 2, 1, 1, 2);
    choice->addWidget(lblIndex, 3, 0);
    choice->addWidget(txtIndex, 3, 1);
    choice->addWidget(cmdCheckIndex, 3, 2);
    choice->addWidget(new QLabel("写真情報 :"), 4, 0);
    choice->addWidget(txtPhoto, 4, 1);
    choice->addWidget(cmdCheckPhoto, 4, 2);

    lblDescription = named(new QLabel, "lblDescription");
    lblDescription->setWordWrap(true);
    lblDescription->setAlignment(Qt::AlignTop | Qt::AlignLeft);
    // Room for four lines, so that shorter explanations don't shrink the frame.
    lblDescription->setMinimumHeight(4 * lblDescription->fontMetrics().lineSpacing());
    auto* frame = new QGroupBox("説明");
    (new QVBoxLayout(frame))->addWidget(lblDescription);

    auto* buttons = new QDialogButtonBox;
    cmdOK = named(buttons->addButton("OK", QDialogButtonBox::AcceptRole), "cmdOK");
    cmdOK->setDefault(true);
    named(buttons->addButton("キャンセル", QDialogButtonBox::RejectRole), "cmdCancel");
    named(buttons->addButton("ヘルプ(&H)", QDialogButtonBox::HelpRole), "cmdHelp");
    connect(buttons, &QDialogButtonBox::accepted, this, &frmSelectStandardP::accept);
    connect(buttons, &QDialogButtonBox::rejected, this, &frmSelectStandardP::reject);
    connect(buttons, &QDialogButtonBox::helpRequested, this,
            [this] { mdlLX6Help::ShowHelpTopic(this, helpTopic); });
    connect(pnlHelp, &QToolButton::clicked, this, &frmSelectStandardP::explainWorkKinds);

    // The widgets were created without a parent. Placing them in the dialog's layout makes them
    // its children, which it deletes along with itself.
    auto* layout = new QVBoxLayout(this);
    layout->setSpacing(12);
    layout->addWidget(heading);
    layout->addWidget(text);
    layout->addLayout(choice);
    layout->addWidget(frame);
    layout->addWidget(buttons);
}

const Setting* frmSelectStandardP::chosen() const {
    // The items carry the number of a setting, not its position, since the filters change the
    // positions. An empty list gives 0 here.
    return Standards::setting(cboSetting->currentData().toInt());
}

unsigned frmSelectStandardP::group() const {
    // The -1 of the first category becomes a mask with all bits set.
    return unsigned(cboSettingGroup->currentData().toInt());
}

// A category without the chosen standard offers its own first one. Else OK would make a works job of an
// engagement whose user has just looked for its kind.
void frmSelectStandardP::changeGroup() {
    const Setting* current = chosen();
    // The pointer leads into the Standards table and not into the box, so it stays valid while the
    // list is cleared.
    fillSettings(current && (current->mask & group()) ? current : nullptr);
}

// The current choice stays in the list, whatever the filter. Without one it is the first.
void frmSelectStandardP::fillSettings(const Setting* current) {
    // With the check box off the age mask has all bits set and excludes nothing that the category
    // lets through.
    const unsigned age = chkLatest->isChecked() ? unsigned(Standards::Latest) : ~0u;
    {
        // Clearing and adding items move the current index, and each move would call showSetting
        // with a half-filled list. Signals are held back until the selection stands.
        const QSignalBlocker quiet(cboSetting);
        cboSetting->clear();
        // A setting needs a common bit with both masks. The current one is recognised by its
        // address, so it has to come from this same table.
        for (const Setting& setting : Standards::settings())
            if (((setting.mask & group()) && (setting.mask & age)) || &setting == current)
                cboSetting->addItem(QString::fromUtf16(setting.listText), setting.number);
        basComboBox::SetComboDropRows(cboSetting, 18);
        basComboBox::FitComboDropWidth(cboSetting, this);
        basComboBox::SelectComboItemData(cboSetting, current ? current->number : 0, 0);
    }
    // Called by hand because the signals were blocked; it is also needed when the list ends up
    // empty, to disable OK.
    showSetting();
}

static void showTitle(QLineEdit* field, const QString& title) {
    field->setText(title);
    // setText leaves the cursor at the end, which would scroll a long title out of sight at its
    // start.
    field->setCursorPosition(0);
    field->setToolTip(title);
}

void frmSelectStandardP::showSetting() {
    const Setting* setting = chosen();
    cmdOK->setEnabled(setting);
    if (!setting) return;
    lblIndex->setText(indexName(*setting) + " :");
    showTitle(txtIndex, indexTitle(*setting));
    // With photoOnly the photo line just refers to the title above it.
    showTitle(txtPhoto, setting->photoOnly ? QStringLiteral("(同上)") : photoTitle(*setting));
    lblDescription->setText(explanation(*setting));
    // The row is only hidden, so a kind picked earlier is still there when a standard with kinds
    // is chosen again.
    for (QWidget* widget : {static_cast<QWidget*>(lblKojiType), static_cast<QWidget*>(cboKojiType),
                            static_cast<QWidget*>(pnlHelp)})
        widget->setVisible(Standards::hasWorkKinds(setting->photo));
}

void frmSelectStandardP::explainWorkKinds() {
    const Setting* setting = chosen();
    // These two photo standards get the wording for photo delivery; others, and no choice at all,
    // get the one for the complete works documents.
    const bool isOnlyPhotos = setting && (setting->photo == 12 || setting->photo == 13);
    Messages::inform(
        this,
        QString("『日本下水道事業団　%1要領(案)』では、工事の種類によって、　\n"
                "撮影工種区分（※納品する写真の整理の仕方）が異なります。\n"
                "※詳しくは写真情報のチェック設定画面をご覧ください。（チェック設定ボタンをクリック）　\n\n"
                "電子納品する工事について、その工事の種類を選択してください。")
            .arg(isOnlyPhotos ? "工事記録写真電子納品" : "工事完成図書電子納品"),
        windowTitle());
}

void frmSelectStandardP::accept() {
    const Setting* setting = chosen();
    if (!setting) {
        Messages::warn(this, "適用する要領・基準の種類を選択してください。", windowTitle());
        cboSetting->setFocus();
        return;
    }
    // By the time of this warning the new standard is already stored; it informs and doesn't ask.
    // If store throws, nothing below runs: no choice is remembered and the dialog isn't accepted.
    if (!store(*setting, m_job))
        Messages::warn(
            this,
            "業務情報の「主な業務の内容」は、この要領・基準の一覧にないため、\n「その他」に変わりました。"
            "\n前の要領・基準に戻すときは、業務情報で選択し直してください。",
            windowTitle());
    // This number is what lastConfirmed reads, so it also decides the standard given to the next
    // job that has none.
    basRegCtrlEx::SaveAppSetting(section, "DefRulePhoto", setting->number);
    basRegCtrlEx::SaveAppSetting(section, "DefRulePhotoGroup", cboSettingGroup->currentData());
    basRegCtrlEx::SaveAppSetting(section, "DefRuleLatest", chkLatest->isChecked() ? 1 : 0);
    // Where the row of kinds is hidden, the remembered kind stays as it was. An index of -1, no
    // selection, is not stored either.
    if (Standards::hasWorkKinds(setting->photo) && cboKojiType->currentIndex() >= 0)
        basRegCtrlEx::SaveAppSetting(section, "RulePhotoJSType", cboKojiType->currentIndex());
    // The base class closes the window and sets the result that Edit reports.
    QDialog::accept();
}
