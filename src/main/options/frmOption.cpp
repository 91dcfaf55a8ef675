/*
 * Shows the options page by page and stores them when the user presses OK. Most pages are built by
 * OptionFields from the option table; the layout page is a LayoutPicker, and some pages get
 * buttons of their own. The constructor makes the pages, connects changed() and only then loads
 * the values, so that showStates() sets what is enabled from the start. Until OK, edits live in
 * the controls and in m_columns; the exceptions are the history buttons, the pop-up dialog and the
 * backup button, which act at once. Options of the job are written only if it is open and not
 * read-only.
 */
#include "frmOption.h"

#include "JobSession.h"
#include "LayoutPicker.h"
#include "Messages.h"
#include "ProjectDatabase.h"
#include "basErrTrap.h"
#include "basMoveForm.h"
#include "frmSetCols.h"
#include "frmSetToolTips.h"
#include "mdlRecent.h"

#include <QDialogButtonBox>
#include <QGridLayout>
#include <QLabel>
#include <QListWidget>
#include <QPushButton>
#include <QShortcut>
#include <QStackedWidget>

#include <utility>

using mdlLX5RegView::ListView;
using mdlLX5RegView::PicInfoView;

// The order here is the order in the list at the left.
static constexpr std::pair<OptionPage, const char*> pages[] = {
    {OptionPage::Input, "入力"},
    {OptionPage::View, "表示"},
    {OptionPage::PicImport, "写真取り込み"},
    {OptionPage::Kanri, "施工管理値"},
    {OptionPage::Figure, "図"},
    {OptionPage::Album, "アルバム編集"},
    {OptionPage::Layout, "レイアウト"},
    {OptionPage::Backup, "バックアップ"},
    {OptionPage::Mail, "メール"},
    {OptionPage::Maintenance, "メンテナンス"},
};

// m_columns holds working copies of the two column sets; they go back through SetColumns() in
// store(), so Cancel drops the changes.
frmOption::frmOption(JobSession& session, QWidget* owner)
    : QDialog(owner),
      layouts(new LayoutPicker(true)),
      m_session(session),
      m_columns{{ListView, GetColumns(ListView)}, {PicInfoView, GetColumns(PicInfoView)}},
      lvwTab(new QListWidget),
      tabMain(new QStackedWidget) {
    setObjectName("frmOption");
    setWindowTitle("オプション");
    lvwTab->setObjectName("lvwTab");
    lvwTab->setSpacing(2);
    addPages();
    // Has to follow addPages(), as the width is measured from the captions.
    lvwTab->setFixedWidth(lvwTab->sizeHintForColumn(0) + 24);

    auto* buttons = new QDialogButtonBox;
    auto* cmdReset = buttons->addButton("リセット(&R)...", QDialogButtonBox::ResetRole);
    cmdReset->setObjectName("cmdReset");
    cmdReset->setAutoDefault(false);
    buttons->addButton("OK", QDialogButtonBox::AcceptRole)->setDefault(true);
    buttons->addButton("キャンセル", QDialogButtonBox::RejectRole)->setAutoDefault(false);
    // The reset button is connected by itself, since accepted and rejected don't report it.
    connect(cmdReset, &QPushButton::clicked, this, &frmOption::reset);
    connect(buttons, &QDialogButtonBox::accepted, this, &frmOption::accept);
    connect(buttons, &QDialogButtonBox::rejected, this, &QDialog::reject);

    auto* layout = new QGridLayout(this);
    layout->setSizeConstraint(QLayout::SetFixedSize);
    layout->addWidget(lvwTab, 0, 0);
    layout->addWidget(tabMain, 0, 1);
    layout->addWidget(buttons, 1, 0, 1, 2);

    // Row and page index agree only because addPages() adds to both together.
    connect(lvwTab, &QListWidget::currentRowChanged, tabMain, &QStackedWidget::setCurrentIndex);
    connect(new QShortcut(QKeySequence("Ctrl+Tab"), this), &QShortcut::activated, this,
            [this] { turnPage(1); });
    connect(new QShortcut(QKeySequence("Ctrl+Shift+Tab"), this), &QShortcut::activated, this,
            [this] { turnPage(-1); });
    // Must come before load(), whose changed() sets the first states.
    connect(&m_fields, &OptionFields::changed, this, &frmOption::showStates);

    const ProjectDatabase& job = session.database();
    // With no job open the database isn't read, and the job's options are shown as off.
    m_fields.load(session.isOpen()
                      ? std::optional(JobOptions{job.GetCurrentDataFlags(), job.GetDataOptions()})
                      : std::nullopt);
    layouts->setCaptionsLeft(Options::value(Option::StyleCommentPos) == 0);
    layouts->choose(Options::value(Option::LayoutID), Options::text(Option::LayoutName));
    lvwTab->setCurrentRow(0);
    basMoveForm::CenterForm(this);
}

// --- pages -----------------------------------------------------------------------------------------------

// A page without options isn't there.
void frmOption::addPages() {
    for (const auto& [page, caption] : pages) {
        // Skipped in the list and in the stack alike, so their numbering stays the same.
        if (Options::ofPage(page).isEmpty()) continue;
        QWidget* widget = page == OptionPage::Layout ? layouts : m_fields.addPage(page);
        if (page == OptionPage::View) addViewButtons(widget);
        if (page == OptionPage::Maintenance) addHistoryButtons(widget);
        if (page == OptionPage::Backup) addBackupButton(widget);
        // Added after the extra buttons, so that it ends up below them and pushes the groups to
        // the top. The layout page has a grid instead of a box layout and must not be cast.
        if (page != OptionPage::Layout) static_cast<QVBoxLayout*>(widget->layout())->addStretch();
        auto* item = new QListWidgetItem(caption, lvwTab);
        // Rows shift when a page is left out, so the item remembers which page it stands for.
        item->setData(Qt::UserRole, int(page));
        tabMain->addWidget(widget);
    }
}

void frmOption::showPage(OptionPage page) {
    // If the page isn't there, the current one stays.
    for (int row = 0; row < lvwTab->count(); ++row)
        if (lvwTab->item(row)->data(Qt::UserRole) == int(page)) lvwTab->setCurrentRow(row);
}

void frmOption::turnPage(int step) {
    // Adding the count keeps the sum from going negative. With 10 pages, back from row 0 gives (0
    // - 1 + 10) % 10 = 9, and on from row 9 gives 20 % 10 = 0.
    lvwTab->setCurrentRow((lvwTab->currentRow() + step + lvwTab->count()) % lvwTab->count());
}

static QPushButton* addButton(QGridLayout* group, const char* name, const QString& caption) {
    auto* button = new QPushButton(caption);
    button->setObjectName(name);
    button->setAutoDefault(false);
    // The number of items already in the group is the next column, so buttons line up from left to
    // right in the order they are added.
    group->addWidget(button, 0, group->count());
    return button;
}

void frmOption::addViewButtons(QWidget* page) {
    QGridLayout* group = OptionFields::addGroup(page, "表示する項目");
    // Holds nothing but this, so the connections below can keep copies of it after the method has
    // returned.
    const auto choose = [this](mdlLX5RegView::View view) {
        frmSetCols dialog(view, m_columns[view], this);
        // Opening the dialog again before OK starts from the columns last accepted here, not from
        // the stored ones.
        if (dialog.exec() == Accepted) m_columns[view] = dialog.columns();
    };
    connect(addButton(group, "cmdPicList", "写真一覧(&L)..."), &QPushButton::clicked, this,
            [=] { choose(ListView); });
    connect(addButton(group, "cmdPicInfo", "写真情報(&D)..."), &QPushButton::clicked, this,
            [=] { choose(PicInfoView); });
    connect(addButton(group, "cmdToolTips", "ポップアップ情報(&T)..."), &QPushButton::clicked, this,
            [this] { frmSetToolTips(this).exec(); });
    // The note speaks of the album page and is left out where that page has no options.
    if (Options::ofPage(OptionPage::Album).isEmpty()) return;
    group->addWidget(
        new QLabel("※アルバムのコメント欄印刷項目は、アルバム編集の [表示設定] ボタンからおこなえます。"), 1,
        0, 1, 4);
}

void frmOption::addHistoryButtons(QWidget* page) {
    QGridLayout* group = OptionFields::addGroup(page, "履歴の削除");
    const auto add = [&](const char* name, const QString& caption, const QString& what, void (*clear)()) {
        // Captures copies, because the click comes long after the parameters are gone.
        connect(addButton(group, name, caption), &QPushButton::clicked, this, [=, this] {
            const Messages::Message question{
                .text = QString("工事一覧の最近利用した%1の履歴を削除してもよろしいですか?").arg(what),
                .title = "履歴の削除",
                .icon = QMessageBox::Question,
                .buttons = QMessageBox::Ok | QMessageBox::Cancel};
            // Clears at once; Cancel in the option dialog doesn't bring the history back.
            if (Messages::show(this, question) == QMessageBox::Ok) clear();
        });
    };
    add("cmdClearFolders", "最近利用したフォルダ(&L)...", "フォルダ", mdlRecent::ClearRecentFolders);
    add("cmdClearFiles", "最近利用したデータ(&D)...", "データ", mdlRecent::ClearRecentFiles);
}

void frmOption::addBackupButton(QWidget* page) {
    auto* button =
        addButton(OptionFields::addGroup(page, {}), "cmdStartBackup", "今すぐバックアップを開始する(&S)");
    button->setEnabled(m_session.isOpen());
    connect(button, &QPushButton::clicked, this, [this] {
        // Stores the options of this page first, so that the backup finds what is shown. The other
        // pages wait for OK, and a later Cancel doesn't undo what was stored here. If storing
        // fails, no backup is started.
        const bool isStored = basErrTrap::reported([this] {
            storeJob(OptionPage::Backup);
            m_fields.store(OptionPage::Backup);
        });
        if (isStored) emit StartBackup();
    });
}

// --- what can be changed ---------------------------------------------------------------------------------

bool frmOption::canChangeJob() const {
    // The order matters: the database is asked only when a job is open.
    return m_session.isOpen() && !m_session.database().IsReadOnly();
}

// Works out the enabled state of dependent options from the present values. It runs after each
// changed() and only enables or disables, so a disabled option keeps its value and is still
// stored.
void frmOption::showStates() {
    using enum Option;
    const auto on = [this](Option option) { return m_fields.isOn(option); };
    const bool isOpen = m_session.isOpen();
    const int standard = isOpen ? m_session.database().GetStandardSettings().Photo : 0;

    m_fields.enable(ConvertCurrentOff, on(AutoConvert) && canChangeJob());
    // The message option needs AutoConvert on and ConvertCurrentOff off; if both are ticked it is
    // grey.
    m_fields.enable(AutoConvertNoMessage, on(AutoConvert) && !on(ConvertCurrentOff));
    m_fields.enable(AutoDateInputType, on(AutoDateInput));
    // Without a job it can always be set. With one, the standard must be 1 to 8; 0 or 9 turns it
    // grey, and confirmExifDate() then doesn't ask.
    m_fields.enable(CorrespondExifDate, !isOpen || (standard >= 1 && standard <= 8));
    m_fields.enable(ShowFirstOpen, !on(ShowFirstKoji));
    m_fields.enable(NodeOpenLevel, on(NodeOpen));
    m_fields.enable(BackupCurrentOff, on(BackupAuto) && canChangeJob());
    m_fields.enable(BackupInterval, on(BackupAuto));
    m_fields.enable(MailToAttach, on(MailToMessage));
    m_fields.enable(AutoCompact, canChangeJob());
    m_fields.enable(AutoCompactValue, on(AutoCompact) && canChangeJob());
    m_fields.enable(MainteAutoBackupDB, on(AutoCompact));
}

void frmOption::reset() {
    const Messages::Message question{.text = "現在表示されている項目を初期値にリセットします。",
                                     .title = "リセット",
                                     .icon = QMessageBox::Question,
                                     .buttons = QMessageBox::Ok | QMessageBox::Cancel};
    // What follows changes only the controls; nothing is stored before OK.
    if (Messages::show(this, question) != QMessageBox::Ok) return;
    // The picker isn't among the fields and is reset by itself, with an empty key so that none of
    // the user's layouts is chosen.
    if (tabMain->currentWidget() == layouts)
        layouts->choose(Options::info(Option::LayoutID).usual, {});
    else
        m_fields.reset(OptionPage(lvwTab->currentItem()->data(Qt::UserRole).toInt()));
}

// --- OK --------------------------------------------------------------------------------------------------

bool frmOption::confirmExifDate() {
    // Nothing to ask when the option is off or can't be used with this job.
    if (!m_fields.isOn(Option::CorrespondExifDate) || !m_fields.isEnabled(Option::CorrespondExifDate))
        return true;
    const auto answer = Messages::show(
        this, {.text = "[入力] の [EXIF 情報の日付を撮影年月日にあわせる] にチェックが付いています。\n\n"
                       "現在の設定のまま撮影年月日を変更すると、写真の改竄になる可能性があります。\n"
                       "チェックをはずしてもよろしいですか?",
               .title = windowTitle(),
               .buttons = QMessageBox::Yes | QMessageBox::No | QMessageBox::Cancel});
    if (answer == QMessageBox::Yes) m_fields.set(Option::CorrespondExifDate, 0);
    // Yes and No both go on, Yes with the option now off. Cancel, or closing the message, stops
    // OK.
    return answer == QMessageBox::Yes || answer == QMessageBox::No;
}

void frmOption::accept() {
    // The questions come before anything is written, so the user can still turn back with nothing
    // stored.
    if (!confirmExifDate()) return;
    if (!layouts->hasChoice()) {
        // Brings up the page that the warning is about.
        showPage(OptionPage::Layout);
        return Messages::warn(this, "使用するレイアウト名を選択して下さい。", windowTitle());
    }
    // After an error the dialog stays open; what had been stored up to then remains.
    if (!basErrTrap::reported([this] { store(); })) return;
    QDialog::accept();
    // Sent last, when the new options can already be read from their stores.
    emit m_session.optionsChanged();
}

void frmOption::storeJob(std::optional<OptionPage> only) {
    if (!canChangeJob()) return;
    ProjectDatabase& job = m_session.database();
    // Starts from what the job holds now, since storeIn() writes only the options that have
    // controls, or those of one page. The rest goes back unchanged.
    JobOptions options{job.GetCurrentDataFlags(), job.GetDataOptions()};
    m_fields.storeIn(options, only);
    job.SetCurrentDataFlags(options.flags);
    job.SetDataOptions(options.data);
}

void frmOption::store() {
    storeJob();
    // Throws when an option can't be kept; the layout and the columns are then not stored, though
    // the job's options already are.
    m_fields.store();
    Options::store(Option::LayoutID, layouts->LayoutID());
    Options::store(Option::LayoutName, layouts->LayoutName());
    for (const auto& [view, columns] : m_columns)
        SetColumns(view, columns);
    // Saving has to come before loading, or the columns just set could be replaced by the old
    // ones.
    mdlLX5RegView::SaveViewSettings();
    mdlLX5RegView::LoadViewSettings(); // the rest as another program may have stored it
}
