// LXPANO8: panoramas, made of photos that overlap.
#pragma once

#include <QList>
#include <QObject>
#include <QString>

class QWidget;

namespace LXPANO8 {

struct Photo {
    QString file;
    int quarterTurns = 0; // clockwise, by which it is shown
};

class CreatePanorama : public QObject {
    Q_OBJECT

public:
    // Opens the window and returns: the user may choose more photos in the list behind it.
    virtual void Start(QWidget* owner, const QList<Photo>& photos) = 0;

signals:
    // The user wants the photos that are selected in the list.
    void AbsorbPasteFileName(QList<LXPANO8::Photo>& photos);
    // A panorama to import, and the first of its photos, which may be gone by now. The window closes when it
    // was taken, and the file goes with it.
    void AddPicture(const QString& file, const QString& firstPhoto, bool& taken);
};

} // namespace LXPANO8
