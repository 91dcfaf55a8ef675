/*
 * A dialog in which the user picks an album to open and manages the list; the buttons come from
 * the table, so their commands act on its current row. The table's `chosen` signal decides what is
 * enabled and which button Enter presses. Its `run` signal stores the album number and accepts,
 * and the caller reads OpenAlbumID() afterwards.
 */
#include "frmAlbumList.h"

#include "AlbumTable.h"
#include "basMoveForm.h"

#include <QHBoxLayout>
#include <QHeaderView>
#include <QPushButton>

frmAlbumList::frmAlbumList(ProjectDatabase& job, QWidget* owner, bool addsPhotos)
    : QDialog(owner), lvwList(new AlbumTable(job, false, this)) {
    setObjectName("frmAlbumList");
    setWindowTitle("アルバム管理");
    auto* buttons = new QVBoxLayout;
    QPushButton* open =
        lvwList->addButton("OPEN", addsPhotos ? "写真を追加して開く(&A)" : "アルバムを開く(&O)");
    open->setDefault(true);
    buttons->addWidget(open);
    QPushButton* create = lvwList->addButton("CREATE");
    buttons->addWidget(create);
    for (const char* command : {"DELETE", "RENAME"})
        buttons->addWidget(lvwList->addButton(command));
    buttons->addStretch();
    auto* close = new QPushButton("閉じる(&C)");
    close->setAutoDefault(false);
    connect(close, &QPushButton::clicked, this, &QDialog::reject);
    buttons->addWidget(close);
    auto* layout = new QHBoxLayout(this);
    layout->addWidget(lvwList, 1);
    layout->addLayout(buttons);

    // Sorted at a click on a column, once: new albums come at the end.
    lvwList->header()->setSectionsClickable(true);
    connect(lvwList->header(), &QHeaderView::sectionClicked, this, [this, last = -1](int column) mutable {
        // `last` lives in the lambda from click to click. A first click on column 2 sorts it
        // ascending, a second descending; that one sets `last` back to -1, so a third starts
        // ascending again.
        const bool again = last == column;
        lvwList->sortItems(column, again ? Qt::DescendingOrder : Qt::AscendingOrder);
        last = again ? -1 : column;
    });
    connect(lvwList, &AlbumTable::chosen, this, [=, this] {
        updateCommands();
        (lvwList->album() ? open : create)->setDefault(true); // Enter
    });
    connect(lvwList, &AlbumTable::run, this, [this] {
        m_album = lvwList->album();
        accept();
    });
    lvwList->setFocus();
    // Emitted by hand once both connections stand, so that the commands and the default button fit
    // the table before the user has touched it.
    emit lvwList->chosen();
    basMoveForm::CenterForm(this);
}

void frmAlbumList::updateCommands() {
    lvwList->commands->enable("OPEN DELETE RENAME", lvwList->album() != 0);
}
