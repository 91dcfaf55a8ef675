// LXCMDLG8: choosing photo files.
#pragma once

#include <QObject>
#include <QStringList>

class QWidget;

namespace LXCMDLG8 {

class OpenFile : public QObject {
    Q_OBJECT

public:
    enum Type { WithPictures = 0, OldStyle = 1 }; // the old style is always a list of details
    enum View { Details = 28716, Thumbnails = 28717 };

    int DialogType = WithPictures;
    int ViewStyle = Thumbnails;
    QString InitDir;   // where it starts; afterwards the folder in which the user ended
    QStringList Files; // the chosen files, with their paths

    // Nonzero when files were chosen.
    virtual int Show(QWidget* owner) = 0;
};

} // namespace LXCMDLG8
