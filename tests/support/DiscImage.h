// A small disc with a real file system, there as long as the object lives. Not every machine lets a test have
// one: it takes an administrator's rights, /dev/fuse and a loop device.
#pragma once

#include <QTemporaryDir>

class DiscImage {
public:
    enum Format { Fat, ExFat, Ext };

    DiscImage(Format format, int megabytes);
    ~DiscImage();
    DiscImage(const DiscImage&) = delete;
    DiscImage& operator=(const DiscImage&) = delete;

    // As somebody pulls a stick out: only what the drive has by then is still there when it is back. For Ext.
    void pull();
    void putBack();

    QString folder() const { return m_place.filePath("disc"); }
    const QString& fault() const { return m_fault; } // why there is no disc; empty when there is

private:
    QString run(const QString& program, const QStringList& arguments);

    QTemporaryDir m_place;
    QString m_device;
    QString m_fault;
};
