// LXIMGED8: the picture editor.
#pragma once

#include <QObject>
#include <QString>

class QWidget;

namespace LXIMGED8 {

class Viewer : public QObject {
    Q_OBJECT

public:
    QString FilePath;  // the folder of the picture
    QString FileTitle; // its name: a JPEG, TIFF, BMP or PNG file
    // The quarter turns by which the job shows the picture, clockwise: the editor shows it so, too.
    int Rotate = 0;
    bool DelEnable = false; // offers to delete the picture
    QString FormCaption;

    // Returns when the user is done. What he saves takes the place of the file: an upright JPEG with the Exif
    // data of the old one, its orientation 1.
    virtual void ShowViewer(QWidget* owner) = 0;
    virtual bool Registed() const = 0;   // something was saved
    virtual int RotateAngle() const = 0; // by which the user turned the picture, in degrees
};

} // namespace LXIMGED8
