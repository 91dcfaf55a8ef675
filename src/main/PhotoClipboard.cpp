/*
 * Puts the selected photos on the system clipboard in forms that other programs read, and keeps
 * their records in m_photos, from which paste adds them to the folder on show. The records hold
 * only until the clipboard gets other contents; after that paste has nothing to add.
 */
#include "PhotoClipboard.h"

#include "AddPhotoRecord.h"
#include "Failure.h"
#include "Images.h"
#include "JobSession.h"
#include "Messages.h"
#include "Paths.h"
#include "PhotoCells.h"
#include "PhotoPane.h"
#include "PointerHourglass.h"
#include "ProjectDatabase.h"
#include "mdlLXDBPicInfoData.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QMimeData>
#include <QScopedValueRollback>
#include <QUrl>

PhotoClipboard::PhotoClipboard(JobSession& session, PhotoPane& pane, PhotoCells& cells)
    : QObject(&pane), m_session(session), m_pane(pane), m_cells(cells) {
    connect(QGuiApplication::clipboard(), &QClipboard::dataChanged, this, [this] {
        // copy's own setMimeData raises this signal too; without the flag it would empty the list
        // that copy has just filled.
        if (!m_copying) m_photos.clear();
        emit changed();
    });
}

void PhotoClipboard::copy() {
    const QList<int> selection = m_pane.selection();
    if (selection.isEmpty()) return Messages::warn(m_pane.window(), "写真が選択されていません。");
    const PointerHourglass hourglass;
    m_photos = attemptOr(QList<PicInfo3>(),
                         [&] { return mdlLXDBPicInfoData::GetPicInfos(m_session.database(), selection); });

    auto* data = new QMimeData;
    QList<QUrl> files;
    QByteArray forFolderWindows = "copy";
    for (const PicInfo3& photo : std::as_const(m_photos)) {
        files << QUrl::fromLocalFile(Paths::resolve(photo.PicFullFileName));
        forFolderWindows += '\n' + files.last().toEncoded();
    }
    data->setUrls(files);
    data->setData("x-special/gnome-copied-files", forFolderWindows); // some ask for nothing else
    if (m_pane.viewMode() >= PhotoPane::Details) m_cells.copy(*data);
    if (!m_photos.isEmpty()) {
        const PicInfo3& first = m_photos.first();
        const QImage picture = Images::load(Paths::resolve(first.PicFullFileName), {}, first.PicFileRotate);
        if (!picture.isNull()) data->setImageData(picture);
    }
    const QScopedValueRollback copying(m_copying, true);
    // The clipboard takes ownership of data, so it isn't deleted here.
    QGuiApplication::clipboard()->setMimeData(data);
}

void PhotoClipboard::paste() {
    const int folder = m_pane.folder();
    if (m_photos.isEmpty() || !m_pane.showsFolder() || folder == -2) return;
    const PointerHourglass hourglass;
    QList<int> added;
    for (const PicInfo3& photo : std::as_const(m_photos))
        if (const int id = AddPhotoRecord(m_session.database(), photo, folder)) added << id;
    emit m_session.photosChanged(folder);
    m_pane.select(added);
}
