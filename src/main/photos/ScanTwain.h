// Pictures from a scanner: asks for device, sheet feeder, colour and resolution, and keeps what was read in
// temporary files as long as it lives.
#pragma once

#include <QStringList>
#include <QTemporaryDir>

class QWidget;

class ScanTwain {
public:
    ScanTwain();

    // False when nothing was read. After a failure, which the user is told, or when he gives up, the sheets
    // that were read before are there.
    bool Scan(QWidget* owner);
    int ImageCount() const { return int(m_files.size()); }
    QString ImageFile(int index) const { return m_files.value(index - 1); } // from 1

private:
    const QTemporaryDir m_folder;
    QStringList m_files;
};
