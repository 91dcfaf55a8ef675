/*
 * Builds a dialog with a warning that counts the failed files, above a list that gives file and
 * reason for each. All of it is made in the constructor from the list handed in, which isn't kept.
 */
#include "MissingFiles.h"

#include "Icons.h"
#include "ListView.h"
#include "basMoveForm.h"

#include <QDialogButtonBox>
#include <QHeaderView>
#include <QLabel>
#include <QVBoxLayout>

MissingFiles::MissingFiles(const QList<PhotoImport::Missing>& files, QWidget* owner) : QDialog(owner) {
    setObjectName("MissingFiles");
    setWindowTitle("取り込み");
    auto* picture = new QLabel;
    picture->setPixmap(Icons::get("warning").pixmap(32));
    auto* text =
        new QLabel(QString("ファイルの取り込みに失敗しました。\n次の %1 個のファイルは取り込まれていません。")
                       .arg(files.size()));
    auto* heading = new QHBoxLayout;
    heading->addWidget(picture);
    heading->addWidget(text, 1);

    auto* list = new ListView({"ファイル", "理由"});
    list->setSelectionMode(ListView::ExtendedSelection);
    list->setTextElideMode(Qt::ElideMiddle);
    // Long paths are cut in the middle, which leaves their beginning and the file name readable;
    // the tip has the whole path.
    for (const PhotoImport::Missing& missing : files)
        list->add({}, {missing.file, missing.reason})->setToolTip(0, missing.file);
    // The reason gets the width of its text and the path what remains. The last section must not
    // stretch, or it would compete for that room.
    list->header()->setSectionResizeMode(0, QHeaderView::Stretch);
    list->header()->setSectionResizeMode(1, QHeaderView::ResizeToContents);
    list->header()->setStretchLastSection(false);

    auto* buttons = new QDialogButtonBox;
    buttons->addButton("OK", QDialogButtonBox::AcceptRole);
    connect(buttons, &QDialogButtonBox::accepted, this, &QDialog::accept);
    auto* layout = new QVBoxLayout(this);
    layout->addLayout(heading);
    layout->addWidget(list, 1);
    layout->addWidget(buttons);
    resize(680, 360);
    basMoveForm::CenterForm(this);
}
