/*
 * Lets the user say which album to edit, with three radio buttons and a table of albums that is
 * enabled only for the third. updateCommands keeps table and buttons in step with the choice. The
 * table's commands reach openChosen, which turns to openFolderAlbum or to the row in the table,
 * and finish stores the result and accepts. The button for the album list accepts without finish,
 * so a caller has to ask wantsAlbumList() as well as OpenAlbumID().
 */
#include "frmSelectAlbumMode.h"

#include "AlbumTable.h"
#include "Messages.h"
#include "ProjectDatabase.h"
#include "basErrTrap.h"
#include "basMoveForm.h"
#include "basRegCtrlEx.h"
#include "mdlAlbumMain.h"

#include <QEvent>
#include <QHBoxLayout>
#include <QPushButton>
#include <QRadioButton>
#include <QVBoxLayout>

frmSelectAlbumMode::frmSelectAlbumMode(ProjectDatabase& job, int folder, bool hasPhotos, QWidget* owner)
    : QDialog(owner),
      m_job(job),
      m_folder(folder),
      m_hasPhotos(hasPhotos),
      optAlbumFolder(new QRadioButton("選択したフォルダの写真から作成する(&O)")),
      optAlbumAllFolder(new QRadioButton("選択したフォルダ以下すべての写真から作成する(&U)")),
      optAlbumOpen(new QRadioButton("各フォルダから写真を選んで作成する(&S)")),
      lvwList(new AlbumTable(job, true, this)) {
    setObjectName("frmSelectAlbumMode");
    setWindowTitle("アルバム作成方法の選択");
    optAlbumFolder->setObjectName("optAlbumFolder");
    optAlbumAllFolder->setObjectName("optAlbumAllFolder");
    optAlbumOpen->setObjectName("optAlbumOpen");

    // Must be made before a radio button is checked below: that runs updateCommands, which sets
    // the text of this button.
    cmdOpen = lvwList->addButton("OPEN");
    cmdOpen->setObjectName("cmdOpen");
    cmdOpen->setDefault(true);
    auto* cmdAlbumList = new QPushButton("アルバム管理(&C)...");
    auto* cmdClose = new QPushButton("キャンセル");
    for (QPushButton* button : {cmdAlbumList, cmdClose})
        button->setAutoDefault(false);
    connect(cmdClose, &QPushButton::clicked, this, &QDialog::reject);
    connect(cmdAlbumList, &QPushButton::clicked, this, [this] {
        // No album is chosen on this path: m_album stays 0, and the way to make an album is not
        // saved as a setting.
        m_wantsList = true;
        accept();
    });

    auto* buttons = new QHBoxLayout;
    buttons->addWidget(cmdAlbumList);
    buttons->addStretch();
    buttons->addWidget(cmdOpen);
    buttons->addWidget(lvwList->addButton("ADDOPEN"));
    buttons->addWidget(cmdClose);
    auto* layout = new QVBoxLayout(this);
    for (QRadioButton* option : {optAlbumFolder, optAlbumAllFolder, optAlbumOpen}) {
        layout->addWidget(option);
        connect(option, &QRadioButton::toggled, this, &frmSelectAlbumMode::updateCommands);
        option->installEventFilter(this);
    }
    // `clicked` is not sent for setChecked(), so the initial choice below doesn't pull the focus
    // into the table.
    connect(optAlbumOpen, &QRadioButton::clicked, lvwList, [this] { lvwList->setFocus(); });
    auto* indented = new QHBoxLayout;
    indented->addSpacing(20);
    indented->addWidget(lvwList);
    layout->addLayout(indented, 1);
    layout->addLayout(buttons);

    const bool isFolder = folder > 0;
    optAlbumFolder->setEnabled(isFolder);
    optAlbumAllFolder->setEnabled(isFolder);
    // Without a folder only picking by hand is left, and the setting isn't read. With one, 0 is
    // the folder alone, 2 is picking by hand, and 1 or any other value is the folder with those
    // below it.
    const int mode = isFolder ? basRegCtrlEx::GetAppSettingLong("Options", "AlbumMode", 1) : 2;
    QRadioButton* chosen = mode == 0 ? optAlbumFolder : mode == 2 ? optAlbumOpen : optAlbumAllFolder;
    chosen->setChecked(true);
    chosen->setFocus();

    lvwList->commands->setVisible("ADDOPEN", hasPhotos);
    connect(lvwList, &AlbumTable::chosen, this, &frmSelectAlbumMode::updateCommands);
    connect(lvwList, &AlbumTable::run, this,
            [this](const QString& command) { openChosen(command == u"ADDOPEN"); });
    connect(lvwList, &AlbumTable::created, this, [this](int album) {
        if (confirmsPhotos()) finish(album, true);
    });
    updateCommands();
    basMoveForm::CenterForm(this);
}

// A double click on a way to make an album takes it.
bool frmSelectAlbumMode::eventFilter(QObject* watched, QEvent* event) {
    // The first click of the pair has already checked the button, so OPEN acts on the right
    // choice. optAlbumOpen is left out because it still needs a row from the table. The event goes
    // on to the base class in either case.
    if (event->type() == QEvent::MouseButtonDblClick && watched != optAlbumOpen)
        lvwList->commands->click("OPEN");
    return QDialog::eventFilter(watched, event);
}

bool frmSelectAlbumMode::picksByHand() const {
    return optAlbumOpen->isChecked();
}

// An empty album has no pages to show: it can only be opened with photos.
void frmSelectAlbumMode::updateCommands() {
    const bool byHand = picksByHand();
    lvwList->setEnabled(byHand);
    CommandBars* commands = lvwList->commands;
    // The row for a new album counts as having slots, so OPEN is enabled for it even without
    // photos at hand; openChosen deals with that later. An existing album with 0 photos needs
    // m_hasPhotos.
    const bool hasSlots = lvwList->isNew() || lvwList->photoCount() > 0;
    commands->setEnabled("OPEN", !byHand || (lvwList->currentItem() && (hasSlots || m_hasPhotos)));
    commands->setEnabled("ADDOPEN", byHand && m_hasPhotos && lvwList->currentItem());
    commands->setEnabled("CREATE", byHand);
    commands->enable("DELETE RENAME", byHand && lvwList->album() != 0);
    cmdOpen->setText(byHand ? "開く(&O)" : "OK");
}

bool frmSelectAlbumMode::confirmsPhotos() {
    // With no photos to add there is nothing to ask. The user is told how to get them, and the
    // caller sees the same false as after a cancel.
    if (!m_hasPhotos) {
        Messages::inform(this, "アルバム編集の前に写真を選択しておくことでアルバムに写真を追加できます。",
                         windowTitle());
        return false;
    }
    return Messages::show(this, {.text = "選択している写真を追加しますか?",
                                 .title = windowTitle(),
                                 .icon = QMessageBox::Question,
                                 .buttons = QMessageBox::Ok | QMessageBox::Cancel}) == QMessageBox::Ok;
}

void frmSelectAlbumMode::openChosen(bool addsPhotos) {
    if (!picksByHand()) return openFolderAlbum();
    // Settled before create() is called, so that it describes the row as the user chose it.
    const bool isEmpty = lvwList->isNew() || lvwList->photoCount() == 0;
    const int album = lvwList->isNew() ? lvwList->create() : lvwList->album();
    // Without an album number the dialog stays open for another try.
    if (album == 0) return;
    // OPEN on an empty album becomes adding photos if the user agrees. If not, the dialog stays
    // open; an album that create() has just made is not removed here.
    if (!addsPhotos && isEmpty) {
        if (!confirmsPhotos()) return;
        addsPhotos = true;
    }
    finish(album, addsPhotos);
}

void frmSelectAlbumMode::openFolderAlbum() {
    const AlbumMode mode = optAlbumFolder->isChecked() ? AlbumMode::Folder : AlbumMode::FolderTree;
    int album = 0;
    basErrTrap::reported([&] {
        album = mdlAlbumMain::FindFolderAlbum(m_job, m_folder, mode);
        // An album that the folder already has for this mode is opened again instead of adding a
        // second one.
        if (album != 0) return;
        AlbumInfo info;
        info.FolderID = m_folder;
        info.Mode = mode;
        album = mdlAlbumMain::AddAlbum(m_job, info);
    });
    // The number is still 0 if an error ended the block above, and then the dialog stays open.
    if (album != 0) finish(album, false);
}

void frmSelectAlbumMode::finish(int album, bool addsPhotos) {
    m_album = album;
    m_addsPhotos = addsPhotos;
    // Without a folder the third way was the only one, and saving it would replace a choice the
    // user made for a real folder. The numbers are those the constructor reads.
    if (m_folder > 0) {
        const int mode = optAlbumFolder->isChecked() ? 0 : optAlbumAllFolder->isChecked() ? 1 : 2;
        basRegCtrlEx::SaveAppSetting("Options", "AlbumMode", mode);
    }
    accept();
}
