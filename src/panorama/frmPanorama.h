// Puts photos side by side, joins them into a panorama, and hands it to the job.
#pragma once

#include "LXPANO8.h"

#include <QDialog>
#include <QHash>
#include <QImage>
#include <QStringList>
#include <QTemporaryDir>

#include <memory>

class QLabel;
class QProcess;
class QProgressBar;
class QPushButton;
class ThumbnailGrid;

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
    void keep(const QList<int>& used);
    void stop();
    void save();
    void showPanorama(const QImage& panorama);
    void enable();

    LXPANO8::CreatePanorama& m_maker;
    ThumbnailGrid* lstPhotos;
    QLabel* lblPanorama;
    QProgressBar* pbrStatus;
    QPushButton* cmdAdd;
    QPushButton* cmdRemove;
    QPushButton* cmdMake;
    QPushButton* cmdSave;

    QHash<qint64, LXPANO8::Photo> m_photos; // by their numbers in the list
    qint64 m_lastNumber = 0;
    std::unique_ptr<QProcess> m_work; // only while a panorama is made
    QStringList m_chosen;             // the files of which it is made
    QImage m_panorama;
    const QTemporaryDir m_place; // of its file, which has the shooting data of its first photo
    QString m_file, m_first;
};
