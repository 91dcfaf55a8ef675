// The viewer that a delivery can bring along, so that whoever receives it needs no program. It lies beside
// the programs: the launcher, which goes into a folder of its own on the medium, and the script at the
// medium's root, by which a desktop offers to start it when the disc goes in.
#pragma once

#include "CFiles.h"

class MediaViewer {
public:
    MediaViewer(); // the one that ships with the programs
    explicit MediaViewer(const QString& folder) : m_folder(folder) {}

    // As they go onto a medium. Throws Failure when one is missing.
    CFiles files(const QString& folderOnMedium) const;
    qint64 size() const; // in clusters of a hard disk; 0 when it isn't installed
    // The Linux on which it was packed, as "Debian 12": it runs there and on newer ones.
    QString system() const;

private:
    QString m_folder;
};
