// A photo, its small figure and its reference drawings, each on a tab, with what is printed and delivered of
// them.
#pragma once

#include "PhotoFiles.h"
#include "PicInfo3.h"

#include <QWidget>

class ProjectDatabase;
class PictureView;
class QCheckBox;
class QComboBox;
class QPushButton;
class QTabBar;
class QToolButton;

class PicturePane : public QWidget {
    Q_OBJECT

public:
    explicit PicturePane(ProjectDatabase& job, QWidget* parent = nullptr);

    PictureView* IkDisp;

    // The tab stays, where the photo has it. A picid of 0: nothing.
    void showPhoto(const PicInfo3& photo);
    // The same in two steps: its tabs, and later, once the job isn't read any more, the file of the tab.
    void setPhoto(const PicInfo3& photo);
    void showTab();
    void expectPhoto(const PicInfo3& photo); // it will probably be shown next
    QString file() const;                    // of the tab; empty without one
    bool showsPicture() const;               // not so for a drawing that only other programs can show
    bool showsFile() const;                  // one or the other
    bool hasEntry() const;                   // the record has such a file, even when that is lost
    PhotoFiles::Place place() const;

    // Its buttons to open, edit and delete files are for whoever hears "run".
    void enableFileCommands(bool canOpen, bool canEdit, bool canDelete);

    // From 1; one more than there are drawings waits for a new one. 0 on the other tabs.
    int drawing() const;
    void chooseTab(int drawing); // 0: that of the photo
    // To look at only: photo and drawings, without choices. The record says where their files lie.
    void setViewOnly();
    // Beside an album nobody is asked whether albums print the photo: it stands in one.
    void setForAlbum(bool on);

signals:
    void tabChanged();
    void saved();
    void run(const QString& command); // PHOTO_OPEN, PHOTO_EDIT, PHOTO_DELETE

protected:
    void resizeEvent(QResizeEvent* event) override;

private:
    void showChoices();
    void openDrawing();
    void write(const QList<std::pair<QString, QVariant>>& columns, int drawing = 0);
    bool isFigureTab() const;

    ProjectDatabase& m_job;
    PicInfo3 m_photo;
    bool m_filling = false;
    bool m_isForAlbum = false;
    bool m_isViewOnly = false;

    QTabBar* tabPhoto;
    QToolButton* scmdOpen;
    QToolButton* scmdEdit;
    QToolButton* scmdDelete;
    QCheckBox* chkFlagsXMLExport; // on the tab of the photo
    QComboBox* cboPrint;
    QComboBox* cboFigure; // on that of the figure
    QCheckBox* chkPrint;  // on those of drawings
    QPushButton* pnlDraShow;
};
