// Looks for the pictures that a photo management file lists, disc by disc, and tests what the settings ask of
// them: pixels, sizes and shooting data. Of a picture only its head is read.
#pragma once

#include "CheckRun.h"
#include "MediaFinder.h"

#include <QHash>
#include <QSet>

struct ListedFile {
    QString name;
    QString path{}; // in the job; files of a medium are looked for on their disc
    int medium = 0;
    int photo = 0;   // its serial number
    int drawing = 0; // 0: the photo itself
    int line = 0;    // that lists it
    int column = 0;
};

class PhotoFileCheck {
public:
    PhotoFileCheck(CheckRun& run, const CheckSettings& settings, const QString& photoFile);

    // False when the user gave up.
    bool Check(const QList<ListedFile>& files);

private:
    using Disc = QList<const ListedFile*>;

    bool checkJob(const QList<ListedFile>& files);
    bool checkDiscs(const QList<ListedFile>& files);
    static Disc marksOf(const Disc& files); // those that tell it
    bool findDisc(int number, const Disc& files);
    void readDisc();
    void judgeDisc(int number, const Disc& files);
    void judgeUnlisted();
    QString pathOf(const ListedFile& file) const; // empty when the disc lacks it
    bool goOn(const ListedFile& file);
    bool judge(const ListedFile& file, const QString& path); // false when the file isn't there, or no longer
    void judgeShootingData(const ListedFile& file, const QString& path);
    void add(const ListedFile& file, const QString& message, int number = 0);

    CheckRun& m_run;
    const QString m_fileName;
    MediaPrompts m_nobody;
    MediaFinder m_finder;
    QString m_folder; // that holds PIC and DRA of the disc at hand
    // What lies in them, by names in capital letters ("PIC/P0000001.JPG"), and what the photo file lists.
    QHash<QString, QString> m_paths;
    QSet<QString> m_listed;
    bool m_isDiscJudged = false;
    bool m_isFirstDisc = true; // the index told its number
    int m_done = 0;
    int m_count = 0;

    struct Bounds {
        bool pixels, biggest, smallest;
    };
    const Bounds m_ofPhotos, m_ofDrawings;
    const qint64 m_pixels, m_biggest, m_smallest;
    const bool m_exif, m_exifDate;
};
