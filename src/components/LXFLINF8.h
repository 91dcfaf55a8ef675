// LXFLINF8: the shooting dates of photo files.
#pragma once

#include <QDateTime>
#include <QObject>
#include <QString>

namespace LXFLINF8 {

class FileInfo : public QObject {
    Q_OBJECT

public:
    // Reads a photo's shooting data; false when it has none. The dates are those of the photo read last, as
    // stored ("2008:05:17 10:20:30"), empty when it lacks them.
    virtual bool GetExifInfo(const QString& path) = 0;
    virtual QString ExifDateTimeOriginal() const = 0;
    virtual QString ExifDateTime() const = 0;
    virtual QString ExifDateTimeDigitized() const = 0;

    // Writes the dates into the photo. One at midnight changes the day and keeps the stored time of day. The
    // picture and the file's own times stay as they are.
    virtual bool SetExifDateTime(const QString& path, const QDateTime& dateTime, const QDateTime& digitized,
                                 const QDateTime& original) = 0;
};

} // namespace LXFLINF8
