/*
 * Shows the settings of the data check for one standard, lets the user change them and stores them
 * on OK. The constructor builds a page for each Page entry of the settings table and a Row for
 * each control; Row::value holds the user's choice, while the control shows what currently
 * applies. Every change goes into its row and then through refresh, which works out again what is
 * locked, open or on. Nothing is written before accept. For photo standards the first page also
 * gets a guide to classification, drawn from EntryGuide.
 */
#include "frmCheckSettings.h"

#include "Codes.h"
#include "CountBox.h"
#include "EntryGuide.h"
#include "Icons.h"
#include "Messages.h"
#include "Standards.h"
#include "basMoveForm.h"
#include "basRegCtrlEx.h"
#include "mdlLX6Help.h"

#include <QCheckBox>
#include <QComboBox>
#include <QDialogButtonBox>
#include <QFileInfo>
#include <QGroupBox>
#include <QLabel>
#include <QPushButton>
#include <QSignalBlocker>
#include <QTabWidget>
#include <QToolButton>
#include <QVBoxLayout>

static const char* const workKind = "RulePhotoJSType";
static constexpr int helpTopic = 50909;

static QString titleOf(CheckGroup group, int code) {
    if (group == CheckGroup::Photo) return QString::fromUtf16(Standards::photo(code)->title);
    const bool isEngagement = group == CheckGroup::Engagement || group == CheckGroup::OlderEngagement;
    return QString::fromUtf16((isEngagement ? Standards::services(code) : Standards::works(code))->title);
}

// A works code takes precedence: the engagement code counts only when indexC is 0. For instance,
// (0, 5) asks for engagement standard 5, and (7, 5) for works standard 7.
void frmCheckSettings::showForIndex(int indexC, int indexD, QWidget* owner) {
    const bool isEngagement = indexC == 0 && indexD != 0;
    const DocumentKind kind = isEngagement ? DocumentKind::Engagement : DocumentKind::Works;
    const int code = isEngagement ? indexD : indexC;
    // A standard without a document table falls to the group WorksOfPhotos below, with its own
    // code if it belongs to photosAlone, otherwise with photosOf2002.
    if (DocumentTable::root(kind, code)) {
        frmCheckSettings(CheckSettings::groupOf(kind, code), code, owner).exec();
        return;
    }
    constexpr int photosOf2002 = 9;
    const bool isOfPhotos = includes(WorksCodes::photosAlone, code);
    frmCheckSettings(CheckGroup::WorksOfPhotos, isOfPhotos ? code : photosOf2002, owner).exec();
}

void frmCheckSettings::showForPhotos(int photo, QWidget* owner) {
    if (includes(PhotoCodes::buildings, photo)) // folders and text files of building works
        return Messages::inform(owner,
                                QString("『%1』では、\n"
                                        "データチェックの設定はありません。\n\n"
                                        "データチェックを行う際には、システム上、使用不可能な\n"
                                        "フォルダ名(ファイル名)となっていないかをチェックします。")
                                    .arg(titleOf(CheckGroup::Photo, photo)),
                                "写真情報のデータチェック設定");
    constexpr int latest = 14;
    // A code without a document table gets the settings of the standard in latest instead.
    const bool isKnown = DocumentTable::root(DocumentKind::Photo, photo);
    frmCheckSettings(CheckGroup::Photo, isKnown ? photo : latest, owner).exec();
}

frmCheckSettings::frmCheckSettings(CheckGroup group, int code, QWidget* owner)
    : QDialog(owner),
      m_group(group),
      m_code(code),
      chkDataCheck(new QCheckBox("適用している要領・基準(案)に準拠したデータチェックをおこなう(&C)")),
      tabMain(new QTabWidget) {
    // The name of the group's flag decides the wording, so a supplement or an older group needs no
    // case of its own here.
    const bool isEngagement = QByteArrayView(CheckSettings::flag(group)) == "INDEX_D";
    const bool isOfPhotos = group == CheckGroup::Photo || group == CheckGroup::WorksOfPhotos;
    setObjectName("frmCheckSettings");
    setWindowTitle(QString("%1情報の提出データチェック設定")
                       .arg(group == CheckGroup::Photo ? "写真"
                            : isEngagement             ? "業務"
                                                       : "工事"));
    chkDataCheck->setObjectName("chkDataCheck");
    tabMain->setObjectName("tabMain");
    tabMain->setUsesScrollButtons(false); // the window is as wide as they are

    auto* standard = new QLabel((isOfPhotos ? "適用基準 : " : "適用要領 : ") + titleOf(group, code));
    standard->setWordWrap(true);
    auto* cmdReset = new QPushButton("リセット(&R)...");
    cmdReset->setObjectName("cmdReset");
    cmdReset->setAutoDefault(false);
    auto* buttons = new QDialogButtonBox;
    buttons->addButton("OK", QDialogButtonBox::AcceptRole)->setDefault(true);
    buttons->addButton("キャンセル", QDialogButtonBox::RejectRole)->setAutoDefault(false);
    if (QFileInfo::exists(mdlLX6Help::GetHelpFilePath())) // not on a delivered medium
        buttons->addButton("ヘルプ(&H)", QDialogButtonBox::HelpRole)->setAutoDefault(false);

    auto* layout = new QVBoxLayout(this);
    layout->addWidget(chkDataCheck);
    layout->addWidget(standard);
    layout->addWidget(tabMain, 1);
    layout->addWidget(cmdReset, 0, Qt::AlignRight);
    layout->addWidget(buttons);

    // The group's own rows come before its supplement's, and refresh relies on the order of
    // m_rows. The guide is added before the stretches, which push the contents of each page to the
    // top.
    addRows(group);
    if (group == CheckGroup::Works) addRows(CheckGroup::WorksSupplement);
    if (group == CheckGroup::Engagement) addRows(CheckGroup::EngagementSupplement);
    if (group == CheckGroup::Photo) addGuide();
    for (int page = 0; page < tabMain->count(); ++page)
        static_cast<QVBoxLayout*>(tabMain->widget(page)->layout())->addStretch();
    // On unless the user has turned it off. Set before the signal is connected, so refresh runs
    // once, when all rows exist.
    chkDataCheck->setChecked(basRegCtrlEx::GetAppSettingLong("dtchk", CheckSettings::flag(group), 1) != 0);
    refresh();

    connect(chkDataCheck, &QCheckBox::toggled, this, &frmCheckSettings::refresh);
    connect(cmdReset, &QPushButton::clicked, this, &frmCheckSettings::resetPage);
    connect(buttons, &QDialogButtonBox::accepted, this, &frmCheckSettings::accept);
    connect(buttons, &QDialogButtonBox::rejected, this, &frmCheckSettings::reject);
    connect(buttons, &QDialogButtonBox::helpRequested, this,
            [this] { mdlLX6Help::ShowHelpTopic(this, helpTopic); });
    basMoveForm::CenterForm(this, 2, 2.8);
}

// --- the controls ----------------------------------------------------------------------------------------

void frmCheckSettings::addRows(CheckGroup group) {
    // Starts at false for each group, so a supplement can't add controls to the pages of the main
    // group.
    bool hasPage = false; // what stands before is offered nowhere
    for (const CheckSetting& setting : CheckSettings::all(group)) {
        // Bit n of codes stands for standard n: for code 14 the mask is shifted right by 14 and
        // its lowest bit decides.
        if (!(setting.codes >> m_code & 1)) continue;
        if (setting.kind == CheckSetting::Page) {
            auto* page = new QWidget;
            new QVBoxLayout(page);
            tabMain->addTab(page, QString::fromUtf16(setting.caption));
            hasPage = true;
        } else if (hasPage) {
            addControl(setting, group);
        }
    }
}

void frmCheckSettings::addControl(const CheckSetting& setting, CheckGroup group) {
    constexpr int indent = 20;
    // Controls go to the page added last, so the table must list a page before its contents.
    auto* page = static_cast<QVBoxLayout*>(tabMain->widget(tabMain->count() - 1)->layout());
    const QString caption = QString::fromUtf16(setting.caption);
    // A heading has no value and gets no row.
    if (setting.kind == CheckSetting::Heading) return page->addWidget(new QLabel(caption));

    QWidget* control = nullptr;
    auto* line = new QHBoxLayout;
    // A setting that hangs on another is indented beneath it.
    if (*setting.below) line->addSpacing(indent);
    switch (setting.kind) {
    case CheckSetting::Number: {
        auto* number = new CountBox;
        number->setRange(setting.least, setting.most);
        number->setSingleStep(setting.step);
        number->setCorrectionMode(QSpinBox::CorrectToNearestValue);
        // Connected after the range is set, because setRange can move the value and signal it, and
        // change would then look for a row that is appended only at the end of this method.
        connect(number, &QSpinBox::valueChanged, this, [=, this](int value) { change(number, value); });
        control = number;
        // A box without a caption of its own stands beside its number.
        if (Row& above = m_rows.last(); !*above.setting->caption) {
            static_cast<QCheckBox*>(above.control)->setAccessibleName(caption);
            line->addWidget(above.control);
        }
        line->addWidget(number);
        line->addWidget(new QLabel(caption));
        break;
    }
    case CheckSetting::Choice: {
        auto* choice = new QComboBox;
        choice->addItems(QString::fromUtf16(setting.choices).split(u'|'));
        // Stored choices count from 1, the box from 0: the first entry is kept as 1. The signal
        // activated comes from the user alone, not from setCurrentIndex.
        connect(choice, &QComboBox::activated, this, [=, this](int index) { change(choice, index + 1); });
        control = choice;
        auto* label = new QLabel(caption);
        label->setBuddy(choice);
        line->addWidget(label);
        line->addWidget(choice);
        break;
    }
    default: {
        auto* box = new QCheckBox(caption);
        // Uses clicked, not toggled, so that a box which refresh shows as off doesn't overwrite
        // the choice kept in its row.
        connect(box, &QCheckBox::clicked, this, [=, this](bool isOn) { change(box, isOn); });
        control = box;
        if (!caption.isEmpty()) line->addWidget(box);
    }
    }
    const bool isSupplement =
        group == CheckGroup::WorksSupplement || group == CheckGroup::EngagementSupplement;
    control->setObjectName(QString(isSupplement ? "JS" : "") + setting.name); // they share names
    line->addStretch();
    page->addLayout(line);
    // The value starts from what is stored, and refresh puts it into the control later. The page
    // number is kept for resetPage.
    m_rows.append({&setting, group, tabMain->count() - 1, control, CheckSettings::stored(group, setting)});
}

// --- what hangs on what ----------------------------------------------------------------------------------

void frmCheckSettings::change(const QWidget* control, int value) {
    std::ranges::find(m_rows, control, &Row::control)->value = value;
    refresh();
}

bool frmCheckSettings::isLocked(const CheckSetting& setting) const {
    return chkDataCheck->isChecked() && setting.isFixed;
}

// What the standard fixes is locked at its value, and keeps it when the lock goes. A box below one that is
// off shows as off, but comes back with it.
void frmCheckSettings::refresh() {
    QSet<QByteArray> on;
    for (Row& row : m_rows) {
        const CheckSetting& setting = *row.setting;
        const bool isLocked = this->isLocked(setting);
        // Written into the row itself, which is why the value stays after unlocking.
        if (isLocked) row.value = setting.value;
        // May name several boxes, parted by spaces; one of them being on is enough. With "A B" and
        // only B on, the setting is open.
        const QList<QByteArray> above = QByteArray(setting.below).split(' ');
        const bool isOpen = !*setting.below || std::ranges::any_of(above, [&](const QByteArray& name) {
            return on.contains(name);
        });
        // Without this, setValue would signal a change, and change would call refresh again in the
        // midst of this pass.
        const QSignalBlocker quiet(row.control);
        row.control->setEnabled(isOpen && !isLocked);
        if (setting.kind == CheckSetting::Number) {
            static_cast<QSpinBox*>(row.control)->setValue(row.value);
        } else if (setting.kind == CheckSetting::Choice) {
            static_cast<QComboBox*>(row.control)->setCurrentIndex(row.value - 1);
        } else {
            // Only the display is switched off; row.value keeps the choice. As a closed box isn't
            // entered in the set either, what hangs on it closes too, down through all levels.
            const bool isOn = row.value != 0 && isOpen;
            static_cast<QCheckBox*>(row.control)->setChecked(isOn);
            if (isOn) on << setting.name;
        }
    }
}

void frmCheckSettings::resetPage() {
    const int page = tabMain->currentIndex();
    const QString question = QString("'%1' の設定をリセットします。").arg(tabMain->tabText(page));
    if (Messages::show(this, {question, "リセット", QMessageBox::Information,
                              QMessageBox::Ok | QMessageBox::Cancel}) != QMessageBox::Ok)
        return;
    // Locked and closed rows are disabled and stay as they are. Since m_rows runs from top to
    // bottom, a box that is reset to on opens the rows below it in time for this same loop to
    // reach them, and one reset to off closes them first.
    for (Row& row : m_rows)
        if (row.page == page && row.control->isEnabled()) {
            row.value = row.setting->resetValue();
            refresh(); // opens those below
        }
}

void frmCheckSettings::accept() {
    const bool isStandard = chkDataCheck->isChecked();
    // Leaving the standard's check off needs a confirmation, with Cancel as the default button.
    // Declining returns before anything is stored and leaves the dialog open.
    if (!isStandard &&
        Messages::show(
            this,
            {"適用している要領・基準(案)に準拠したデータチェックをおこなうように設定されていません。\n\n"
             "発注者の求めるデータ形式と一致しない場合がありますがよろしいですか?\n",
             "設定内容の確認", QMessageBox::Warning, QMessageBox::Ok | QMessageBox::Cancel,
             QMessageBox::Cancel}) != QMessageBox::Ok)
        return;
    basRegCtrlEx::SaveAppSetting("dtchk", CheckSettings::flag(m_group), isStandard ? 1 : 0);
    // Stores row.value and not what the control shows, so the choices under a box that is off
    // survive.
    for (const Row& row : std::as_const(m_rows)) // other standards leave to the user what this one locks
        if (!isLocked(*row.setting)) CheckSettings::store(row.group, *row.setting, row.value);
    // The box exists only for standards with kinds of works.
    if (cboFolderTypeJS) basRegCtrlEx::SaveAppSetting("Common", workKind, cboFolderTypeJS->currentIndex());
    QDialog::accept();
}

// --- how photos are to be classified ---------------------------------------------------------------------

void frmCheckSettings::addGuide() {
    // Needs at least one page, since the frame goes onto the first.
    auto* frame = new QGroupBox("記入の目安");
    frame->setObjectName("fraFolder");
    auto* layout = new QVBoxLayout(frame);
    if (Standards::hasWorkKinds(m_code)) {
        cboFolderTypeJS = new QComboBox;
        cboFolderTypeJS->setObjectName("cboFolderTypeJS");
        cboFolderTypeJS->addItems(Standards::workKinds());
        // Set before the signal is connected, because showGuide writes to lblGuide, which is
        // created further down. The call at the end draws the guide the first time.
        cboFolderTypeJS->setCurrentIndex(basRegCtrlEx::GetAppSettingLong("Common", workKind, 0));
        connect(cboFolderTypeJS, &QComboBox::currentIndexChanged, this, &frmCheckSettings::showGuide);
        auto* label = new QLabel("工事種類の選択(&J)");
        label->setBuddy(cboFolderTypeJS);
        auto* help = new QToolButton;
        help->setObjectName("pnlHelp");
        help->setIcon(Icons::get("help"));
        help->setToolTip("工種・種別・細別の記入の説明");
        help->setFocusPolicy(Qt::TabFocus);
        connect(help, &QToolButton::clicked, this, &frmCheckSettings::explainLevels);
        auto* line = new QHBoxLayout;
        for (QWidget* widget : {static_cast<QWidget*>(label), static_cast<QWidget*>(cboFolderTypeJS),
                                static_cast<QWidget*>(help)})
            line->addWidget(widget);
        line->addStretch();
        layout->addLayout(line);
    }
    lblGuide = new QLabel;
    lblGuide->setTextFormat(Qt::RichText);
    layout->addWidget(lblGuide);
    tabMain->widget(0)->layout()->addWidget(frame);
    showGuide();
}

// Builds the whole table anew, at the start and at each change of the kind of works.
void frmCheckSettings::showGuide() {
    // The entries of the box must stand in the order of EntryGuide::Works. Without a box, or with
    // nothing selected (-1), the guide is that for Civil.
    const auto works = EntryGuide::Works(cboFolderTypeJS ? qMax(0, cboFolderTypeJS->currentIndex()) : 0);
    static const QMap<EntryGuide::Mark, QString> signs{
        {EntryGuide::Mark::Required, "○"}, {EntryGuide::Mark::Free, "△"}, {EntryGuide::Mark::Empty, "×"}};
    QString rows = "<tr><th>写真-大分類</th><th align='left'>写真区分</th><th>工種</th><th>種別</th>"
                   "<th>細別</th></tr>";
    const QStringList classes = EntryGuide::classes(m_code, works);
    // The rows form a tree under one major class, named in the first row only. With three classes
    // the branches are ├, ├ and └.
    for (qsizetype i = 0; i < classes.size(); ++i) {
        const EntryGuide::Marks marks = EntryGuide::marks(m_code, works, classes[i]);
        rows += QString("<tr><td align='center'>%1</td><td>%2 %3</td>")
                    .arg(i == 0 ? "工事" : "", i + 1 < classes.size() ? "├" : "└", classes[i]);
        for (const EntryGuide::Mark mark : marks.levels)
            rows += "<td align='center'>" + signs[mark] + "</td>";
        rows += "</tr>";
    }
    lblGuide->setText("<table cellspacing='0' cellpadding='1' width='100%'>" + rows +
                      "</table><p>○ 記入する　△ 記入可能な場合は記入する　× 記入不要、空欄とする</p>");
}

void frmCheckSettings::explainLevels() {
    // In the order of the kinds of works, as the index of the box picks the text.
    static const char* const texts[] = {
        "『 土木工事 』 及び 『 建築工事(建築設備工事含む) 』の場合\n"
        "【 種別 】･【 細別 】には、 原則として工事設計書の 様式 3 「本工事費内訳書」に\n"
        "記載された「種別」、「細別」に従って記入します。\n"
        "写真区分ごとの種別･細別の記入範囲は、記入の目安をご覧ください",
        "『 機械設備工事 』 の場合\n"
        "【 種別 】には、 原則として工事設計書の 様式 2 「本工事費内訳書(総括)」に記載された\n"
        "設備名称または「配管･弁類」、「試運転」、「その他」のいずれかを記入します。\n"
        "【 細別 】には、 原則として工事設計書の 様式 3 「本工事費内訳書」に記載された\n"
        "機器名称または「配管･弁類」、「ダクト」、「鋼製加工品」、「試運転･測定」、「その他」の\n"
        "いずれかを記入します。",
        "『 電気設備工事 』 の場合\n"
        "【 種別 】には、 原則として 「電気設備工事施工管理シート」で作成した「施工場所」を\n"
        "記入します。\n"
        "【 細別 】についても、 原則として 「電気設備工事施工管理シート」で作成した機器名称、\n"
        "工事名称を記入します。",
    };
    // The index is held within 0 to 2, so an empty selection shows the first text. The box must
    // exist, and it does, because the button that leads here is created along with it.
    Messages::inform(this,
                     QString("【 工種 】 は、工事設計書の本工事費内訳書に従って必ず記入します。\n\n") +
                         texts[qBound(0, cboFolderTypeJS->currentIndex(), 2)],
                     windowTitle());
}
