/*
 * Shows a frameless notice while a worker thread compacts a database file, and closes when that
 * thread ends. FileName and BKFileCopy must be set before the dialog is shown, because showing it
 * starts the work with copies of both.
 */
#include "frmAutoCompactDB.h"

#include "JobCompaction.h"
#include "basFileIO.h"
#include "basMoveForm.h"

#include <QLabel>
#include <QShowEvent>
#include <QThread>
#include <QVBoxLayout>

frmAutoCompactDB::frmAutoCompactDB(QWidget* parent)
    : QDialog(parent, Qt::Dialog | Qt::FramelessWindowHint),
      lblInfo(new QLabel("終了処理中です・・・", this)),
      lblAnnotation(new QLabel(
          "データを保存しているサーバー（PC）の電源を落としたり、ネットワークを切断しないでください。",
          this)) {
    setObjectName("frmAutoCompactDB");
    lblInfo->setObjectName("lblInfo");
    lblAnnotation->setObjectName("lblAnnotation");
    QFont font = lblInfo->font();
    font.setPointSize(12);
    lblInfo->setFont(font);
    lblInfo->setAlignment(Qt::AlignCenter);
    lblAnnotation->setWordWrap(true);
    lblAnnotation->setStyleSheet("color: #c00000");

    auto* layout = new QVBoxLayout(this);
    layout->addWidget(lblInfo, 1);
    layout->addWidget(lblAnnotation);
    setFixedSize(331, 113);
    setStyleSheet("frmAutoCompactDB { border: 1px solid palette(mid) }");
}

void frmAutoCompactDB::showEvent(QShowEvent* event) {
    QDialog::showEvent(event);
    if (event->spontaneous()) return; // the desktop brought it back: the work goes on
    basMoveForm::CenterForm(this, 2, 2.8);
    // The warning not to cut off the server or the network is left out for a file on a fixed
    // drive.
    lblAnnotation->setVisible(basFileIO::GetDriveKind(FileName) != basFileIO::Fixed);

    // On a thread of its own, so that the window stays readable on a slow server.
    QThread* work = QThread::create([file = FileName, keepBackup = BKFileCopy] {
        // A compaction that fails makes no dated backup.
        if (CompactDatabaseFile(file, true) && keepBackup) KeepDatedBackup(file);
    });
    // The signal is queued into the dialog's own thread. It comes after a failed compaction too,
    // so the dialog is accepted either way.
    connect(work, &QThread::finished, this, &QDialog::accept);
    connect(work, &QThread::finished, work, &QObject::deleteLater);
    work->start();
}
