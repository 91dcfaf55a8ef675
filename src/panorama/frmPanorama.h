// Puts photos side by side, joins them into a panorama, and hands it to the job.
#pragma once

#include "LXPANO8.h"
#include "Stitching.h"

#include <QDialog>

#include <memory>

class QLabel;
class QListWidget;
class QProgressBar;
class QPushButton;
class QThread;

class frmPanorama : public QDialog {
    Q_OBJECT

public:
    frmPanorama(LXPANO8::CreatePanorama& maker, QWidget* owner);
    ~frmPanorama() override;

    void add(const QList<LXPANO8::Photo>& photos);

protected:
    void resizeEvent(QResizeEvent* event) override;

private:
    void make();
    void finish();
    void save();
    void showPanorama(const QImage& panorama);
    void enable();
    QList<LXPANO8::Photo> photos() const;

    LXPANO8::CreatePanorama& m_maker;
    QListWidget* lstPhotos;
    QLabel* lblPanorama;
    QProgressBar* pbrStatus;
    QPushButton* cmdAdd;
    QPushButton* cmdRemove;
    QPushButton* cmdMake;
    QPushButton* cmdSave;

    std::unique_ptr<QThread> m_work;
    Stitching m_made;
    QString m_first; // the photo whose shooting data the panorama gets
};
