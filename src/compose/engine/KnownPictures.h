// Whether a job has a photo's picture already, under whatever name: for photos that come from another job.
#pragma once

#include <QMultiHash>
#include <QStringList>

class KnownPictures {
public:
    explicit KnownPictures(const QString& photoFolder); // PHOTO/PIC of the job
    explicit KnownPictures(const QStringList& files);

    // By size, and by content in the midst of the file, where no two pictures are alike.
    bool has(const QString& picture) const;

private:
    QMultiHash<qint64, QString> m_files; // by size
};
