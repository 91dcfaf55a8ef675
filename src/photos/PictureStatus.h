// The status bar below a picture: what its file is, the day on which the photo was taken by its shooting
// data, and a button that shows all of these.
#pragma once

#include "Background.h"

#include <QStatusBar>

class QLabel;
class frmPicInfoExif;

class PictureStatus : public QStatusBar {
    Q_OBJECT

public:
    PictureStatus();

    // Empty without a file. What is wrong with it stands in place of its kind, pixels and size.
    void showFile(const QString& path, const QString& problem = {});

signals:
    void exifWanted(); // before the shooting data are shown

protected:
    bool eventFilter(QObject* watched, QEvent* event) override;

private:
    struct Texts {
        QString file, date;
    };
    static Texts read(const QString& path);
    void show(const Texts& texts);
    void showExif();

    QString m_path;
    QLabel* m_file;
    QLabel* m_date;
    BackgroundReading<Texts> m_reading{[this](const Texts& texts) { show(texts); }};
    frmPicInfoExif* m_exif = nullptr;
};
