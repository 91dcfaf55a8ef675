/*
 * Lets the user choose a folder, or a file too if the flags allow it, from a tree, a list of
 * places or a typed path. The text in txtPath is the one choice that counts: tree and places write
 * to it, the OK button is enabled by it, and path() reads it back. Show() selects a starting
 * folder, runs the dialog and returns the result. The model reads folders in the background, so
 * for a short time after select() the tree is scrolled again whenever it changes. A new folder is
 * made first and named afterwards in the tree, and a refused name opens the cell again.
 */
#include "CSHBF.h"

#include "FilePlaces.h"
#include "Messages.h"
#include "basMoveForm.h"

#include <QComboBox>
#include <QCompleter>
#include <QDeadlineTimer>
#include <QDialog>
#include <QDialogButtonBox>
#include <QDir>
#include <QFileSystemModel>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>
#include <QScrollBar>
#include <QTimer>
#include <QTreeView>
#include <QVBoxLayout>

#include <functional>

namespace {

// Tells when a folder can't have the name that was typed.
class FolderModel : public QFileSystemModel {
public:
    // Has to be set before a name can be edited, since setData() calls it unchecked and an empty
    // std::function throws.
    std::function<void(const QModelIndex& folder, const QString& name)> refused;

    bool setData(const QModelIndex& index, const QVariant& value, int role) override {
        const bool isTaken = QFileSystemModel::setData(index, value, role);
        // Other roles can fail as well, but only a failed edit means a refused name.
        if (!isTaken && role == Qt::EditRole) refused(index, value.toString());
        return isTaken;
    }
};

class FolderDialog : public QDialog {
public:
    FolderDialog(const CSHBF& settings, QWidget* owner);
    // Spaces around the typed path and doubled or trailing slashes are dropped: " /work//jobs/ "
    // gives "/work/jobs".
    QString path() const { return QDir::cleanPath(txtPath->text().trimmed()); }
    void select(const QString& path);

private:
    void createFolder();
    void nameAgain(const QModelIndex& folder, const QString& name);
    void reveal();
    void show(const QString& path);
    bool isChoice(const QString& path) const;

    bool m_files;
    // Expired from the start, so reveal() does nothing until select() sets it.
    QDeadlineTimer m_settling;
    // Declared before the model, which only points to it, so that it is destroyed after the model.
    FileIcons m_icons;
    FolderModel m_model;
    QTreeView* tvwFolder = new QTreeView;
    QComboBox* cboPlace = new QComboBox;
    QLineEdit* txtPath = new QLineEdit;
    QPushButton* cmdOK = nullptr;
};

FolderDialog::FolderDialog(const CSHBF& settings, QWidget* owner)
    : QDialog(owner), m_files(settings.Flags & CSHBF::BrowseIncludeFiles) {
    setWindowTitle(m_files ? "フォルダまたはファイルの選択" : "フォルダの選択");
    m_model.setFilter(QDir::AllDirs | QDir::NoDotAndDotDot | (m_files ? QDir::Files : QDir::Filters()));
    m_model.setIconProvider(&m_icons);
    m_model.setRootPath(QDir::rootPath());
    tvwFolder->setModel(&m_model);
    tvwFolder->setHeaderHidden(true);
    // Clicks and keys never open a cell; editing starts only through edit() in createFolder() and
    // nameAgain().
    tvwFolder->setEditTriggers(QTreeView::NoEditTriggers);
    for (int column = 1; column < m_model.columnCount(); ++column)
        tvwFolder->hideColumn(column);

    auto* title = new QLabel(settings.Title);
    title->setWordWrap(true);
    auto* places = new QLabel("場所(&L):");
    places->setBuddy(cboPlace);
    for (const FilePlace& place : FilePlace::all())
        cboPlace->addItem(Icons::get(place.icon), place.name, place.path);
    auto* pathLabel = new QLabel(m_files ? "選択した項目(&F):" : "フォルダ(&F):");
    pathLabel->setBuddy(txtPath);
    auto* completer = new QCompleter(&m_model, this);
    txtPath->setCompleter(completer);

    auto* buttons = new QDialogButtonBox;
    if (!(settings.Flags & CSHBF::NoNewFolderButton)) {
        auto* cmdNew = buttons->addButton("新しいフォルダの作成(&M)", QDialogButtonBox::ResetRole);
        // Otherwise this button would become the default while it has the focus, and Enter would
        // no longer mean OK.
        cmdNew->setAutoDefault(false);
        connect(cmdNew, &QPushButton::clicked, this, &FolderDialog::createFolder);
    }
    cmdOK = buttons->addButton("OK", QDialogButtonBox::AcceptRole);
    cmdOK->setDefault(true);
    buttons->addButton("キャンセル", QDialogButtonBox::RejectRole)->setAutoDefault(false);
    connect(buttons, &QDialogButtonBox::accepted, this, &QDialog::accept);
    connect(buttons, &QDialogButtonBox::rejected, this, &QDialog::reject);

    auto* layout = new QVBoxLayout(this);
    layout->addWidget(title);
    auto* row = new QHBoxLayout;
    row->addWidget(places);
    row->addWidget(cboPlace, 1);
    layout->addLayout(row);
    layout->addWidget(tvwFolder, 1);
    row = new QHBoxLayout;
    row->addWidget(pathLabel);
    row->addWidget(txtPath, 1);
    layout->addLayout(row);
    layout->addWidget(buttons);
    tvwFolder->setFocus();
    resize(480, 520);

    // activated comes only from the user, so the setCurrentIndex() in select() doesn't lead back
    // here.
    connect(cboPlace, &QComboBox::activated, this, [this] { select(cboPlace->currentData().toString()); });
    connect(tvwFolder->selectionModel(), &QItemSelectionModel::currentChanged, this,
            [this](const QModelIndex& index) { show(m_model.filePath(index)); });
    connect(txtPath, &QLineEdit::textChanged, this, [this] { cmdOK->setEnabled(isChoice(path())); });
    connect(&m_model, &QFileSystemModel::fileRenamed, this,
            [this](const QString& folder, const QString&, const QString& name) {
                select(QDir(folder).filePath(name));
            });
    // The cell is still being closed.
    m_model.refused = [this](const QModelIndex& folder, const QString& name) {
        // The index is persistent because rows may move before the timer fires.
        QTimer::singleShot(0, this, [=, this, at = QPersistentModelIndex(folder)] { nameAgain(at, name); });
    };
    connect(&m_model, &QFileSystemModel::directoryLoaded, this, &FolderDialog::reveal);
    // Queued, so that the view has dealt with the change itself before it is scrolled.
    connect(&m_model, &QFileSystemModel::layoutChanged, this, &FolderDialog::reveal, Qt::QueuedConnection);
    connect(tvwFolder->verticalScrollBar(), &QScrollBar::rangeChanged, this, &FolderDialog::reveal,
            Qt::QueuedConnection);
}

void FolderDialog::select(const QString& path) {
    const QModelIndex index = m_model.index(path);
    m_settling.setRemainingTime(2000);
    // A path that isn't one of the places gives -1, which leaves the box empty.
    cboPlace->setCurrentIndex(cboPlace->findData(path));
    tvwFolder->setCurrentIndex(index);
    tvwFolder->expand(index);
    tvwFolder->scrollTo(index, QAbstractItemView::PositionAtCenter);
    // Needed when the index was current already: no currentChanged comes then, and a path typed in
    // the meantime would stay.
    show(path);
}

// Folders are read beside this thread, so the selected one moves for a moment.
void FolderDialog::reveal() {
    if (!m_settling.hasExpired())
        tvwFolder->scrollTo(tvwFolder->currentIndex(), QAbstractItemView::PositionAtCenter);
}

void FolderDialog::show(const QString& path) {
    txtPath->setText(QDir::toNativeSeparators(path));
}

bool FolderDialog::isChoice(const QString& path) const {
    const QFileInfo info(path);
    // A relative path would depend on the working directory, so "jobs" is refused even where such
    // a folder exists.
    return info.isAbsolute() && (info.isDir() || (m_files && info.isFile()));
}

void FolderDialog::createFolder() {
    // When a file is selected, the new folder goes beside it.
    const QDir parent(QFileInfo(path()).isDir() ? path() : QFileInfo(path()).path());
    const QString base = "新しいフォルダ";
    QString name = base;
    // The first free number is taken: if the plain name and the one with (2) exist, the new folder
    // gets (3).
    for (int i = 2; parent.exists(name); ++i)
        name = QStringLiteral("%1 (%2)").arg(base).arg(i);
    const QModelIndex index = m_model.mkdir(m_model.index(parent.path()), name);
    if (!index.isValid()) return Messages::warn(this, "フォルダを作成できませんでした。", windowTitle());
    // The model is read-only by default and would not let the new folder's cell be edited.
    m_model.setReadOnly(false);
    select(parent.filePath(name));
    tvwFolder->edit(index); // its name can be typed at once
}

void FolderDialog::nameAgain(const QModelIndex& folder, const QString& name) {
    // The order matters: with an empty name, filePath() gives the parent folder, which exists, so
    // the name would be reported as taken.
    const QString reason = name.isEmpty()        ? "名前が入力されていません。"
                           : name.contains(u'/') ? "『/』は、フォルダ名に使用できません。"
                           : QFileInfo::exists(QFileInfo(m_model.filePath(folder)).dir().filePath(name))
                               ? QStringLiteral("'%1' この名前はすでに使われています。").arg(name)
                               : QStringLiteral("'%1' この名前には変更できませんでした。").arg(name);
    Messages::warn(this, reason, windowTitle());
    tvwFolder->edit(folder);
}

} // namespace

QString CSHBF::Show(QWidget* owner) {
    FolderDialog dialog(*this, owner);
    // Without RootID -1, or when Path no longer exists, the dialog starts in the home folder.
    const bool preselect = RootID == -1 && QFileInfo::exists(Path);
    dialog.select(preselect ? Path : QDir::homePath());
    basMoveForm::CenterForm(&dialog);
    if (dialog.exec() != QDialog::Accepted) return {};
    return Path = dialog.path();
}
