// The status bar below a picture: what its file is, the day on which the photo was taken by its shooting
// data, and a button that shows all of these.
#pragma once

#include <QFutureWatcher>
#include <QStatusBar>

#include <future>

class QLabel;
class frmPicInfoExif;

class PictureStatus : public QStatusBar {
    Q_OBJECT

public:
    PictureStatus();
    ~PictureStatus() override;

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
    QFutureWatcher<Texts> m_reading;
    std::future<void> m_end; // of the thread that reads
    frmPicInfoExif* m_exif = nullptr;
};
