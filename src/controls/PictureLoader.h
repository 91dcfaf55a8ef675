// Pictures for a view that shows a few of many items. They are made beside the window's thread, those in view
// first and in reading order, and only a bounded amount of them is kept, however many have been seen.
#pragma once

#include <QCache>
#include <QDateTime>
#include <QImage>
#include <QList>
#include <QObject>
#include <QPixmap>
#include <QSet>
#include <QThreadPool>

#include <functional>
#include <memory>

class PictureLoader : public QObject {
    Q_OBJECT

public:
    // Makes the picture, fitted into the size that was asked for. Runs on another thread: it holds all it
    // needs (paths, turns) and touches neither databases nor widgets. A null image means "no picture".
    using Work = std::function<QImage()>;
    // Called on the window's thread when the picture of an item is needed; the size is in device pixels.
    using Source = std::function<Work(qint64 id, QSize size)>;

    explicit PictureLoader(QObject* parent = nullptr);
    ~PictureLoader() override;

    void setSource(Source source);
    // What can be shown at once in place of pictures that take longer; a null image for "nothing". All that
    // are in view get theirs before the first picture is made.
    void setPreviews(Source source);
    // The files of the pictures: one that was written while the user was in another program is read anew.
    void setFiles(std::function<QString(qint64 id)> fileOf) { m_fileOf = std::move(fileOf); }
    // How much memory the kept pictures may take (64 MB at first); those in view are always kept.
    void setBudget(qint64 bytes);
    // Whether pictures are made that will probably be shown next; true at first. Not so from a slow drive.
    void setLooksAhead(bool ahead) { m_looksAhead = ahead; }

    // What the view shows now, most wanted first, and what it will probably show next. What waits and isn't
    // among it is given up; another size drops every picture. "ratio" is the device's pixels to one of the
    // size.
    void want(const QList<qint64>& ids, QSize size, double ratio = 1, const QList<qint64>& next = {});
    // The picture or, until it is there, its preview. Null while there is none.
    QPixmap picture(qint64 id) const;

    // Drops the picture of an item and any work on it; when this returns nothing reads its file. Call it
    // before the file is deleted, replaced or renamed; the next want() loads it anew.
    void forget(qint64 id);
    void forgetAll();
    // Looks at all files again, as when the user comes back from another program.
    void checkFiles();
    // Gives up what waits: the source knows other items by now. The view asks anew when it paints.
    void stopWaiting();
    // Gives up all work; the pictures that are there stay. When this returns no file is read.
    void stopReading();

signals:
    void ready(qint64 id);

private:
    struct Job;
    struct Kept {
        QPixmap picture;
        QDateTime written; // its file
        int visit;         // at which the file was looked at
    };

    void queue();
    void startNext();
    std::shared_ptr<Job> nextJob();
    void finish(const std::shared_ptr<Job>& job);
    void keep(const Job& job);
    bool isUnderWay(qint64 id) const; // in the present size

    Source m_source;
    Source m_previewSource;
    std::function<QString(qint64 id)> m_fileOf;
    QThreadPool m_threads;
    QSize m_size; // device pixels
    double m_ratio = 1;
    qint64 m_budget;
    bool m_looksAhead = true;
    int m_visit = 0; // counts how often the user has come back
    QList<qint64> m_wanted;
    QList<qint64> m_waiting;
    QList<qint64> m_blank;                 // in view, with nothing to show yet
    QSet<qint64> m_previewed;              // a preview was asked for, and the picture isn't there yet
    QList<std::shared_ptr<Job>> m_running; // few: as many as there are threads
    QCache<qint64, Kept> m_pictures;       // costs are kilobytes
};
