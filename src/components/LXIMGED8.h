// LXIMGED8: the picture editor. It offers only what the photo standards allow with the supervisor's consent:
// turning, and the brightness of the whole picture.
#pragma once

#include <QObject>
#include <QString>

class QWidget;

namespace LXIMGED8 {

class Viewer : public QObject {
    Q_OBJECT

public:
    QString FilePath; // the folder
    QString FileTitle;
    int RotateAngle = 0; // the quarter turns, clockwise, by which the picture is shown elsewhere
    QString FormCaption;
    // Where the edited picture goes; the file itself stays. It stands upright by itself, and has the shooting
    // data of the old one.
    QString SaveAs;

    // Returns when the user has saved or given up.
    virtual void ShowViewer(QWidget* owner) = 0;
    virtual bool Registed() const = 0; // whether it was saved
};

} // namespace LXIMGED8
