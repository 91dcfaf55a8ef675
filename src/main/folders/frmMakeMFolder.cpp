/*
 * Edits one folder structure at a time, from the master database, the open job, a file or scratch.
 * edit() puts a structure into the tree and the name box and sets m_id (0 while it has no number)
 * and m_isChanged; later changes to folders or name set that flag. The text of the tree's root is
 * the structure's name and is kept in step with the name box. Choosing, creating, reading,
 * importing and closing first pass askToSave(), and SaveRegisteredFolder() writes what the tree
 * holds at that moment.
 */
#include "frmMakeMFolder.h"

#include "CsvFiles.h"
#include "FolderNamePicker.h"
#include "Icons.h"
#include "JobFolders.h"
#include "Messages.h"
#include "OutlineTree.h"
#include "Paths.h"
#include "PointerHourglass.h"
#include "ProjectDatabase.h"
#include "RegisteredFolders.h"
#include "Text.h"
#include "basComboBox.h"
#include "basConvWinFileName.h"
#include "basErrTrap.h"
#include "basMoveForm.h"
#include "mdlStrConvMain.h"

#include <QAction>
#include <QComboBox>
#include <QDialogButtonBox>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>
#include <QShortcut>
#include <QTimer>
#include <QToolBar>
#include <QVBoxLayout>

#include <algorithm>

using basErrTrap::reported;

frmMakeMFolder::frmMakeMFolder(const Database& master, const ProjectDatabase& job, int registId,
                               QWidget* owner)
    : QDialog(owner),
      m_master(master),
      m_job(job),
      m_id(registId),
      cboFolderName(new QComboBox),
      tvMst(new OutlineTree(true)) {
    setWindowTitle("登録フォルダの選択・編集");
    // build() must come first: FillFolderNameList() ends in enableActions(), which uses the
    // actions made there.
    build();
    connect(tvMst, &QTreeWidget::currentItemChanged, this, &frmMakeMFolder::enableActions);
    tvMst->acceptLabel = [this](TreeNode* node, const QString& text) { return acceptLabel(node, text); };
    // activated comes from the user's choice and not from setCurrentIndex(), so edit() and the
    // save can set the index without loading a structure again.
    connect(cboFolderName, &QComboBox::activated, this,
            [this](int place) { choose(cboFolderName->itemData(place).toInt()); });
    // textEdited likewise ignores setEditText(); a structure that is merely shown does not count
    // as changed.
    connect(cboFolderName->lineEdit(), &QLineEdit::textEdited, this, &frmMakeMFolder::nameTyped);
    connect(cboFolderName->lineEdit(), &QLineEdit::editingFinished, this, &frmMakeMFolder::nameEntered);
    FillFolderNameList();
    basMoveForm::CenterForm(this, 2, 2);
}

void frmMakeMFolder::build() {
    const auto makeBar = [] {
        auto* bar = new QToolBar;
        bar->setToolButtonStyle(Qt::ToolButtonTextBesideIcon);
        bar->setIconSize({16, 16});
        return bar;
    };
    QToolBar* structures = makeBar();
    addAction(structures, "new", "新規作成", [this] { NewRegisteredFolder(); });
    addAction(structures, "job", "フォルダ構成の読み込み", [this] { ReadJobFolderStructure(); });
    addAction(structures, "import", "インポート", [this] { ImportRegisteredFolder(); });
    addAction(structures, "export", "エクスポート", [this] { ExportRegisteredFolder(); });
    m_deleteStructure =
        addAction(structures, "delete", "登録フォルダの削除", [this] { DeleteRegisteredFolder(); });
    QToolBar* folders = makeBar();
    m_addFolder = addAction(folders, "folder-add-below", "フォルダの追加", [this] { ShowAddFolder(); });
    m_deleteFolder = addAction(folders, "delete", "フォルダの削除", [this] { DeleteFolder(); });
    m_rename = addAction(folders, "edit", "フォルダ名の変更",
                         [this] { tvMst->startLabelEdit(tvMst->selectedNode()); });
    m_up = addAction(folders, "up", "上へ移動", [this] { move(-1); });
    m_down = addAction(folders, "down", "下へ移動", [this] { move(1); });
    // The shortcuts work while the tree itself has the focus, so Delete in the name box still
    // deletes a character. They trigger the actions, and a disabled action ignores that.
    for (const auto& [key, action] : {std::pair(Qt::Key_Delete, m_deleteFolder), {Qt::Key_F2, m_rename}})
        connect(new QShortcut(key, tvMst, nullptr, nullptr, Qt::WidgetShortcut), &QShortcut::activated,
                action, &QAction::trigger);

    cboFolderName->setObjectName("cboFolderName");
    basComboBox::MakeEditable(cboFolderName);
    basComboBox::KeepTypedNames(cboFolderName);
    cboFolderName->setMaxVisibleItems(16);
    tvMst->setObjectName("tvMst");

    auto* buttons = new QDialogButtonBox;
    auto* cmdSave = buttons->addButton("保存(&S)", QDialogButtonBox::ActionRole);
    cmdSave->setObjectName("cmdSave");
    // Without auto-default on these two buttons, Enter in the name box ends the input and neither
    // saves nor closes.
    cmdSave->setAutoDefault(false);
    connect(cmdSave, &QPushButton::clicked, this, &frmMakeMFolder::SaveRegisteredFolder);
    auto* cmdClose = buttons->addButton("閉じる(&C)", QDialogButtonBox::RejectRole);
    cmdClose->setAutoDefault(false);
    connect(buttons, &QDialogButtonBox::rejected, this, &QDialog::reject);

    auto* layout = new QVBoxLayout(this);
    layout->addWidget(new QLabel("①登録フォルダ作成 ："));
    layout->addWidget(structures);
    layout->addWidget(new QLabel("②登録フォルダ名 ："));
    layout->addWidget(cboFolderName);
    layout->addWidget(new QLabel("③ツリーの作成 ："));
    layout->addWidget(folders);
    layout->addWidget(tvMst, 1);
    layout->addWidget(buttons);
    resize(700, 600);
}

QAction* frmMakeMFolder::addAction(QToolBar* bar, const char* icon, const QString& text,
                                   const std::function<void()>& run) {
    QAction* action = bar->addAction(Icons::get(icon), text);
    connect(action, &QAction::triggered, this, run);
    return action;
}

// The folder commands use the selected node without testing it, so they depend on these states
// being current: call this after any change to the tree or its selection. The root stands for the
// structure itself; it can be renamed but not deleted or moved as a folder.
void frmMakeMFolder::enableActions() {
    const TreeNode* node = tvMst->selectedNode();
    const bool isFolder = node && node->parentNode();
    m_deleteStructure->setEnabled(tvMst->root());
    m_addFolder->setEnabled(node && tvMst->levelOf(node) < JobFolders::deepestLevel);
    m_deleteFolder->setEnabled(isFolder);
    m_rename->setEnabled(node);
    m_up->setEnabled(isFolder && node->previousSibling());
    m_down->setEnabled(isFolder && node->nextSibling());
}

// --- structures -------------------------------------------------------------------------------------------

void frmMakeMFolder::edit(const FolderOutline& structure, int id, bool isChanged) {
    // The index is set before the text because setCurrentIndex() replaces the text in the box;
    // index -1, used for id 0, would leave it blank.
    m_id = id;
    m_isChanged = isChanged;
    tvMst->showOutline(structure, JobFolders::deepestLevel, Icons::get("job"));
    cboFolderName->setCurrentIndex(id ? cboFolderName->findData(id) : -1);
    cboFolderName->setEditText(structure.name);
    enableActions();
}

void frmMakeMFolder::FillFolderNameList() {
    reported([this] {
        cboFolderName->clear();
        for (const RegisteredFolders::Entry& entry : RegisteredFolders::list(m_master))
            cboFolderName->addItem(entry.name, entry.id);
    });
    // With nothing registered yet, the form starts on a new structure that counts as changed, so
    // closing asks whether to save it.
    if (cboFolderName->count() == 0) return edit({freeName()}, 0, true);
    const auto structure =
        attemptOr(std::optional<FolderOutline>(), [this] { return RegisteredFolders::read(m_master, m_id); });
    // If the id gives no structure, the tree stays without a root and m_id becomes 0. Typing a
    // name then starts a new structure in nameTyped().
    if (structure) return edit(*structure, m_id, false);
    m_id = 0;
    cboFolderName->setCurrentIndex(-1);
    enableActions();
}

void frmMakeMFolder::choose(int id) {
    // Choosing the shown structure again does nothing while it is unchanged. With changes it goes
    // on to the question, and No reads the stored state back.
    if (id == m_id && !m_isChanged) return;
    if (!askToSave()) {
        // The box already shows the new choice, so it is put back. An unsaved structure has id 0
        // and no entry, which gives index -1; the name is therefore taken from the root, which
        // also holds a name typed but not yet saved.
        cboFolderName->setCurrentIndex(cboFolderName->findData(m_id));
        if (tvMst->root()) cboFolderName->setEditText(tvMst->root()->text());
        return;
    }
    reported([&] {
        const auto structure = RegisteredFolders::read(m_master, id);
        if (!structure) return;
        edit(*structure, id, false);
        m_lastSaved = 0; // the choice counts, not what was saved before it
    });
}

QString frmMakeMFolder::freeName() const {
    // Tries the plain name first, then numbers from 2: if 新しい登録名 and 新しい登録名2 are in the list, the
    // result is 新しい登録名3. The comparison ignores letter case and covers the names in the box, not
    // an unsaved one in the tree.
    const QString usual = "新しい登録名";
    QString name = usual;
    for (int number = 2; cboFolderName->findText(name, Qt::MatchFixedString) >= 0; ++number)
        name = usual + QString::number(number);
    return name;
}

// A button that is pressed by its letter leaves the keyboard in the name that is being typed.
void frmMakeMFolder::endInput() {
    // Losing the focus ends the editing. For the name box this emits editingFinished, so
    // nameEntered() has replaced a blank name before the caller goes on.
    if (QWidget* box = focusWidget()) box->clearFocus();
}

bool frmMakeMFolder::askToSave() {
    // Must precede the test of m_isChanged: ending an open label edit can reach acceptLabel(),
    // which sets the flag.
    endInput();
    if (!m_isChanged) return true;
    const auto answer = Messages::show(this, {"変更された登録フォルダの内容を保存しますか?", windowTitle(),
                                              QMessageBox::Warning,
                                              QMessageBox::Yes | QMessageBox::No | QMessageBox::Cancel});
    // A save that fails counts like Cancel: the caller gets false and must leave the structure in
    // place.
    if (answer == QMessageBox::Yes) return SaveRegisteredFolder();
    return answer == QMessageBox::No;
}

bool frmMakeMFolder::SaveRegisteredFolder() {
    endInput();
    FolderOutline structure = tvMst->outline();
    structure.name = structure.name.trimmed();
    if (structure.name.isEmpty()) {
        Messages::warn(this, "登録フォルダ名を入力してください。", windowTitle());
        return false;
    }
    // If the save throws, m_id and m_isChanged keep their values, so the structure still counts as
    // unsaved and can be saved again after a correction.
    try {
        const PointerHourglass hourglass;
        // As typed: the whole firm uses them, for jobs of every standard.
        m_id = RegisteredFolders::save(m_master, structure, m_id);
    } catch (const Failure& failure) {
        // A duplicate key is shown as a plain warning with its own description; other failures go
        // to the general error message.
        if (failure.number() == Failure::DuplicateKey)
            Messages::warn(this, failure.description(), windowTitle());
        else
            basErrTrap::ShowErrorMessage(failure);
        return false;
    }
    // Kept apart from m_id, which goes back to 0 for a new, read or imported structure.
    // LastSaveID() then still gives the one saved last.
    m_lastSaved = m_id;
    m_isChanged = false;
    int place = cboFolderName->findData(m_id);
    // A structure saved for the first time has no entry yet. The old count is the index of the
    // appended entry: with 5 entries the new one gets place 5.
    if (place < 0) {
        place = cboFolderName->count();
        cboFolderName->addItem(structure.name, m_id);
    }
    // Needed for an existing entry whose structure was renamed; for one just added it changes
    // nothing.
    cboFolderName->setItemText(place, structure.name);
    cboFolderName->setCurrentIndex(place);
    return true;
}

void frmMakeMFolder::NewRegisteredFolder() {
    if (askToSave()) edit({freeName()}, 0, true);
}

void frmMakeMFolder::DeleteRegisteredFolder() {
    // There is no askToSave() here: the changes go with the structure, and this question, with No
    // as its default, is the only one.
    const QString question = QString("‘%1’を削除します。よろしいですか?").arg(cboFolderName->currentText());
    if (!Messages::ask(this, question, windowTitle(), QMessageBox::No, QMessageBox::Warning)) return;
    // A structure with id 0 is not in the database, so there is nothing to remove there. If the
    // removal fails, list and tree stay as they were.
    if (m_id && !reported([this] { RegisteredFolders::remove(m_master, m_id); })) return;
    const int place = cboFolderName->findData(m_id);
    if (m_id && place >= 0) cboFolderName->removeItem(place);
    // LastSaveID() must not return the id of a structure that is gone.
    if (m_lastSaved == m_id) m_lastSaved = 0;
    // Both are reset before choose(), which would otherwise ask whether to save the structure just
    // deleted.
    m_id = 0;
    m_isChanged = false;
    if (cboFolderName->count() == 0) return edit({freeName()}, 0, true);
    // Shows the entry before the deleted one: place 3 leads to 2. Place 0, and -1 for an unsaved
    // structure, lead to the first entry that is left.
    choose(cboFolderName->itemData(std::max(place - 1, 0)).toInt());
}

void frmMakeMFolder::ReadJobFolderStructure() {
    if (!askToSave()) return;
    const QString job = m_job.GetProjectTitle("工事写真一覧");
    const QString question = QString("’%1’のフォルダ構成を読み込みます。\r\nよろしいですか?").arg(job);
    if (!Messages::ask(this, question, windowTitle(), QMessageBox::Yes, QMessageBox::Warning)) return;
    reported([&] {
        FolderOutline structure = FolderOutlines::ofJob(m_job.RequireConnection());
        structure.name = job;
        // Id 0 makes the next save create a new registered structure instead of overwriting the
        // one shown before. Import does the same.
        edit(structure, 0, true);
    });
}

void frmMakeMFolder::ImportRegisteredFolder() {
    if (!askToSave()) return;
    const QString path = CsvFiles::toOpen(this, "登録フォルダのインポート");
    if (path.isEmpty()) return;
    reported([&] {
        // A file that yields no structure brings a warning, and the structure in the tree stays.
        if (const auto structure = RegisteredFolders::fromFile(Paths::readFile(path)))
            edit(*structure, 0, true);
        else
            Messages::warn(this, "このデータは読み込めません。", windowTitle());
    });
}

void frmMakeMFolder::ExportRegisteredFolder() {
    // Takes the tree as it stands, so unsaved changes are exported too. The structure's name, made
    // fit for a file name, is the suggestion.
    const FolderOutline structure = tvMst->outline();
    const QString path = CsvFiles::toSave(this, "登録フォルダのエクスポート",
                                          basConvWinFileName::ConvertWinFileName(structure.name));
    if (path.isEmpty()) return;
    QStringList lacking;
    const bool isSaved =
        reported([&] { Paths::writeFile(path, RegisteredFolders::toFile(structure, &lacking)); });
    // Told after a successful write only; after a failure the user has already had the error.
    if (isSaved) CsvFiles::tellLacking(this, windowTitle(), lacking);
}

void frmMakeMFolder::done(int result) {
    // reject() ends here, so the Close button, Escape and the window's close box all bring the
    // question. Without a call to the base class the dialog stays open.
    if (askToSave()) QDialog::done(result);
}

// --- the name of the structure ---------------------------------------------------------------------------

void frmMakeMFolder::nameTyped(const QString& name) {
    // The root must follow the typing because the save takes the name from the tree, not from the
    // box. Without a root, the first character typed creates one, and with it a new structure.
    if (tvMst->root())
        tvMst->root()->setText(name);
    else
        tvMst->showOutline({name}, JobFolders::deepestLevel, Icons::get("job"));
    m_isChanged = true;
    enableActions();
}

void frmMakeMFolder::nameEntered() {
    TreeNode* root = tvMst->root();
    if (!root || !root->text().trimmed().isEmpty()) return;
    const int place = cboFolderName->findData(m_id);
    // A blank name gives way to the name in the list, or to a free one if the structure was never
    // saved.
    root->setText(m_id && place >= 0 ? cboFolderName->itemText(place) : freeName());
    cboFolderName->setEditText(root->text());
    // Comes after the repair: when the message takes the focus, editingFinished can be emitted
    // again, and that call then finds a name and returns.
    Messages::warn(this, "名前が入力されていません。", windowTitle());
}

// --- its folders -----------------------------------------------------------------------------------------

void frmMakeMFolder::ShowAddFolder() {
    TreeNode* parent = tvMst->selectedNode();
    QDialog dialog(this);
    auto* names = new FolderNamePicker(m_job);
    names->showNames(tvMst->namesOf(parent));
    dialog.setWindowTitle("フォルダの追加 - " + names->levelName());
    auto* buttons = new QDialogButtonBox;
    QPushButton* cmdAdd = buttons->addButton("追加(&A)", QDialogButtonBox::AcceptRole);
    cmdAdd->setDefault(true);
    buttons->addButton("閉じる(&C)", QDialogButtonBox::RejectRole)->setAutoDefault(false);
    // Choosing a name in the picker acts like pressing the Add button.
    connect(names, &FolderNamePicker::chosen, cmdAdd, &QPushButton::click);
    connect(buttons, &QDialogButtonBox::accepted, &dialog, &QDialog::accept);
    connect(buttons, &QDialogButtonBox::rejected, &dialog, &QDialog::reject);
    auto* layout = new QVBoxLayout(&dialog);
    layout->addWidget(names, 1);
    layout->addWidget(buttons);
    dialog.resize(520, 440);
    names->enterName();
    if (dialog.exec() != Accepted || names->name().isEmpty()) return;

    // The picker belongs to the dialog, which lives until this method returns, so its name can
    // still be read after exec().
    const QString name = names->name();
    // Names must differ among the folders of one parent, ignoring letter case; the same name under
    // another parent is allowed. faultOf() keeps this rule for renaming.
    for (int i = 0; i < parent->childCount(); ++i)
        if (Text::compareIgnoringCase(parent->childNode(i)->text(), name) == 0)
            return Messages::warn(this, QString("フォルダ名 '%1' は既に存在します。").arg(name),
                                  windowTitle());
    TreeNode* added = tvMst->addFolder(parent, name);
    parent->setExpanded(true);
    tvMst->scrollToItem(added);
    m_isChanged = true;
    enableActions();
}

void frmMakeMFolder::DeleteFolder() {
    TreeNode* node = tvMst->selectedNode();
    const QString question = QString("‘%1’を削除してよろしいですか?").arg(node->text());
    if (!Messages::ask(this, question, windowTitle(), QMessageBox::No, QMessageBox::Warning)) return;
    tvMst->remove(node);
    m_isChanged = true;
    enableActions();
}

void frmMakeMFolder::move(int by) {
    TreeNode* node = tvMst->selectedNode();
    // A negative step puts the node before its previous sibling, a positive one after its next, so
    // it stays under the same parent.
    TreeNode* sibling = by < 0 ? node->previousSibling() : node->nextSibling();
    if (!sibling) return;
    tvMst->move(node, sibling, by < 0 ? TreeView::Previous : TreeView::Next);
    m_isChanged = true;
    enableActions();
}

QString frmMakeMFolder::faultOf(const TreeNode* node, const QString& text) const {
    if (text.trimmed().isEmpty()) return "名前が入力されていません。";
    const TreeNode* parent = node->parentNode();
    // The root has no siblings and no length rule; it just must not be blank.
    if (!parent) return {};
    // The node itself is left out, so a change of letter case alone, such as abc to ABC, is
    // accepted.
    for (int i = 0; i < parent->childCount(); ++i)
        if (parent->childNode(i) != node &&
            Text::compareIgnoringCase(parent->childNode(i)->text(), text) == 0)
            return node->text() + " の名前を変更できません。別の名前を指定してください。";
    const int limit = mdlStrConvMain::GetRule(m_job, JobFolders::ItemOf(tvMst->levelOf(node))).limit;
    // The limit counts bytes, and 0 or less means none. The message gives it in both widths: a
    // limit of 30 reads as 15 full-width or 30 half-width characters.
    if (limit > 0 && Text::byteLength(text) > limit)
        return QString("文字数が多すぎます。\r\n全角 %1 文字(半角 %2 文字)以下にして下さい。")
            .arg(limit / 2)
            .arg(limit);
    return {};
}

bool frmMakeMFolder::acceptLabel(TreeNode* node, const QString& text) {
    const QString fault = attemptOr(QString(), [&] { return faultOf(node, text); });
    if (fault.isEmpty()) {
        // Renaming the root renames the structure, so the name box follows.
        if (!node->parentNode()) cboFolderName->setEditText(text);
        return m_isChanged = true;
    }
    // The editor is still open: it would ask again when the message takes the focus.
    QTimer::singleShot(0, this, [this, fault, refused = QPersistentModelIndex(tvMst->indexFromItem(node))] {
        Messages::warn(this, fault, windowTitle());
        // The node may have been removed before the timer fires. A persistent index becomes
        // invalid then and gives no item, where a stored pointer would dangle.
        auto* node = static_cast<TreeNode*>(tvMst->itemFromIndex(refused));
        if (!node) return;
        tvMst->select(node); // the click that ended the editing chose another one
        tvMst->startLabelEdit(node);
    });
    return false;
}
