// The photo information window: the picture of one photo, its figure and drawings, and everything that is
// known about it, to be read and written. It follows a list of photos and saves each field by itself.
#pragma once

#include <QList>
#include <QWidget>

class JobSession;

class frmPicInfo : public QWidget {
    Q_OBJECT

public:
    // Hidden at first.
    explicit frmPicInfo(JobSession& session, QWidget* owner = nullptr);

    // The list that the window follows, and the photos that are selected in it. One selected photo is shown;
    // with none or several the fields are empty. "inFolder" offers the way to the next folder. Cheap while
    // the window is hidden, and called as often as one likes.
    void follow(const QList<int>& photos, const QList<int>& selected, bool inFolder);
    // Selects a photo of the list.
    void showPhoto(int photoId);
    int photo() const; // 0: none

signals:
    // The user went on to another photo of the list: select it there.
    void photoChosen(int photoId);
    // The user wants the folder before (-1) or after (1) the present one, and its first photo.
    void folderWanted(int step);
};
