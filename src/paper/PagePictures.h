// The photos and drawings of pages, decoded by other threads while pages are drawn. Only those of the last
// pages are kept, so that memory doesn't grow with the document.
#pragma once

#include <QDateTime>
#include <QImage>
#include <QSize>
#include <QString>
#include <QThreadPool>

#include <functional>
#include <future>
#include <list>

class PagePainter;

class PagePictures {
public:
    explicit PagePictures(qint64 mostBytes = 256 << 20);
    ~PagePictures();

    struct Wanted {
        QString file;
        QSize box; // dots that it is to fit into, turned
        int quarterTurns;
        bool operator==(const Wanted&) const = default;
    };
    // Waits for a picture that is on its way. Null when the file can't be read.
    QImage get(const Wanted& wanted);
    // For a view that mustn't wait: from now on "get" returns at once, with the picture, another size of it,
    // or null. "came" is called, by any thread, when one has been decoded.
    void dontWait(const std::function<void()>& came) { m_came = came; }
    int missing() const { return m_missing; } // how often "get" didn't have what was wanted
    // Drops what is there of a file that will be written, renamed or deleted, and waits for those who read
    // it.
    void forget(const QString& file);
    // Drops what other programs have written since it was decoded. False: nothing.
    bool forgetChanged();

    // Begins to decode it, if it isn't there.
    void expect(const Wanted& wanted) { entry(wanted); }

    // Lets the pictures of what will be drawn be decoded now. "draw" draws it as it will on a device of so
    // many dots to the twip; nothing appears.
    void prepare(double dotsPerTwip, const std::function<void(PagePainter&)>& draw);

private:
    struct Picture {
        QDateTime written; // the file
        QImage image;
    };
    struct Entry {
        Wanted wanted;
        std::shared_future<Picture> picture;
        qint64 bytes; // at most
        bool isThere() const;
    };
    const Entry& entry(const Wanted& wanted);

    std::list<Entry> m_entries; // the last used ones first
    qint64 m_bytes = 0;
    qint64 m_mostBytes;
    std::function<void()> m_came;
    int m_missing = 0;
    QThreadPool m_threads;
};
