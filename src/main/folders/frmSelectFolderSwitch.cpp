/*
 * Lists the usable classification files and makes the chosen one current. The radio buttons and
 * the list work together: selecting a row switches to the added data, and chosenPath() reduces
 * both to one path, which also decides whether OK is enabled. accept() prepares the file and then
 * stores its path in the settings.
 */
#include "frmSelectFolderSwitch.h"

#include "Icons.h"
#include "ListView.h"
#include "MasterFiles.h"
#include "Masters.h"
#include "Paths.h"
#include "PointerHourglass.h"
#include "basErrTrap.h"
#include "basMoveForm.h"
#include "basRegCtrlEx.h"
#include "mdlLX6App.h"

#include <QDialogButtonBox>
#include <QDir>
#include <QHeaderView>
#include <QLabel>
#include <QPushButton>
#include <QRadioButton>
#include <QVBoxLayout>

frmSelectFolderSwitch::frmSelectFolderSwitch(QWidget* owner)
    : QDialog(owner),
      optDefault(new QRadioButton("既定の工種区分データを使用する(&D)")),
      optAdded(new QRadioButton("追加された工種区分データを使用する(&A)")),
      lvwFolder(new ListView({"ファイル名", "内容"})) {
    setWindowTitle("工種区分データの選択");
    lvwFolder->header()->setSectionsClickable(false);

    auto* buttons = new QDialogButtonBox;
    cmdOK = buttons->addButton("OK", QDialogButtonBox::AcceptRole);
    cmdOK->setDefault(true);
    buttons->addButton("キャンセル", QDialogButtonBox::RejectRole);
    connect(buttons, &QDialogButtonBox::accepted, this, &frmSelectFolderSwitch::accept);
    connect(buttons, &QDialogButtonBox::rejected, this, &QDialog::reject);

    auto* layout = new QVBoxLayout(this);
    layout->addWidget(new QLabel("使用する工種区分データを選択して下さい"));
    layout->addWidget(optDefault);
    layout->addWidget(optAdded);
    layout->addWidget(lvwFolder);
    layout->addWidget(buttons);

    connect(optDefault, &QRadioButton::toggled, this, &frmSelectFolderSwitch::enableOK);
    // Needed beside the selection signal: after a switch to the default, a click on the row still
    // selected changes no selection, yet must switch back.
    connect(lvwFolder, &QTreeWidget::itemClicked, optAdded, &QRadioButton::click);
    connect(lvwFolder, &QTreeWidget::itemSelectionChanged, this, [this] {
        // An emptied selection must not switch to the added data.
        if (!lvwFolder->selectedItems().isEmpty()) optAdded->setChecked(true);
        enableOK();
    });
    // click() does nothing while OK is disabled.
    connect(lvwFolder, &QTreeWidget::itemDoubleClicked, this, [this] { cmdOK->click(); });

    fillList();
    // Looks for the current file among the rows, so the list must be filled first.
    selectCurrent();
    enableOK();
    resize(460, 320);
    lvwFolder->setColumnWidth(0, 150);
    basMoveForm::CenterForm(this);
}

void frmSelectFolderSwitch::fillList() {
    const PointerHourglass hourglass;
    const QDir folder(Paths::resolve(mdlLX6App::GetAppPath() + "/Folder"));
    for (const QFileInfo& file : folder.entryInfoList({"*.dat"}, QDir::Files)) { // in any letter case
        QString description;
        // Files that fail the check are left out. The full path becomes the row's key, which
        // chosenPath() returns later.
        if (!Masters::CheckFolderMaster(file.filePath(), &description)) continue;
        QTreeWidgetItem* row =
            lvwFolder->add(file.filePath(), {file.fileName(), description}, Icons::get("classification"));
        row->setToolTip(1, description);
    }
}

void frmSelectFolderSwitch::selectCurrent() {
    const QString current = Masters::GetSelectedFolderMasterPath();
    // The rows were keyed from a resolved folder path, so the current path is resolved as well to
    // match. Without a matching row the default is checked.
    QTreeWidgetItem* row = lvwFolder->item(Paths::resolve(current));
    (row ? optAdded : optDefault)->setChecked(true);
    if (row) lvwFolder->setCurrentItem(row);
}

void frmSelectFolderSwitch::enableOK() {
    cmdOK->setEnabled(!chosenPath().isEmpty());
}

QString frmSelectFolderSwitch::chosenPath() const {
    // The default wins even if a row is still selected.
    if (optDefault->isChecked()) return Masters::defaultPath(Master::Folder);
    const QList<QTreeWidgetItem*> selected = lvwFolder->selectedItems();
    return selected.isEmpty() ? QString() : ListView::key(selected.first());
}

void frmSelectFolderSwitch::accept() {
    const QString path = chosenPath();
    // Covers an empty path and a file that has disappeared since the list was filled; the dialog
    // stays open.
    if (!QFileInfo(path).isFile()) return;
    // Comes before the setting is written, so a failure leaves the old setting in force and the
    // dialog open.
    if (!basErrTrap::reported([&] { MasterFiles::makeOurs(path); })) return;
    basRegCtrlEx::SaveAppSetting("Common", "FolderDataPath", path);
    QDialog::accept();
}
