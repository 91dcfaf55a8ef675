// One photo of the medium: its picture and drawings, what is written about it, and whether the inspector has
// found it right. It follows the photos that the main window shows.
#pragma once

#include "Deferred.h"
#include "GroupedItems.h"
#include "PhotoChecks.h"
#include "PhotoItems.h"
#include "PicInfo3.h"

class CommandBars;
class OpenMedium;
class PicturePane;
class PictureStatus;
class QButtonGroup;
class QStackedWidget;

class frmPicInfo : public GroupedItems {
    Q_OBJECT

public:
    frmPicInfo(OpenMedium& medium, QWidget* owner);
    ~frmPicInfo() override;

    // The list, and what is selected in it. Cheap while the window is hidden.
    void follow(const QList<int>& photos, const QList<int>& selected, bool inFolder);
    void checksChanged();
    void fontsChanged();

signals:
    void photoChosen(int photo); // the user went on in the list
    void folderWanted(int step); // the one before (-1) or after (1)
    void checkChosen(int photo, PhotoChecks::State state);

protected:
    void showEvent(QShowEvent* event) override;

private:
    QWidget* makeChecks();
    QWidget* makePictureSide();
    QWidget* makeItemSide();
    void addItems();
    int usualItemWidth() const;

    void display();
    void showTab();
    QString problemWith(const QString& file);
    void fill(FlexGrid* grid, const std::function<QString(PhotoItem)>& textOf);
    void run(const QString& command);
    void updateTools();

    OpenMedium& m_medium;
    QList<int> m_photos;
    QList<int> m_selected;
    bool m_inFolder = false;
    PicInfo3 m_photo;    // picid 0: none
    int m_itemWidth = 0; // of the side beside the picture, as the user left it
    // Whether each photo is shown as a whole at first, even when the one before was zoomed.
    bool m_beginsFitted = true;

    CommandBars* m_bars;
    QButtonGroup* optPhotoCheck;
    PicturePane* m_pictures;
    QStackedWidget* m_items;
    FlexGrid* vfaPicDra;
    PictureStatus* m_status;
    Deferred m_display{[this] { display(); }};
};
