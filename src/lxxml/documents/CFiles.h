// The files to place on the media of a delivery.
#pragma once

#include <QList>
#include <QString>

struct CFile {
    // How it comes onto the medium.
    enum Way {
        Copy,   // of the source; without one it is a folder
        Text,   // the content
        Bitmap, // made of the source
    };

    QString FileName{};    // where it goes, below the medium's root: PHOTO/PIC/P0000001.JPG
    QString SrcFileName{}; // the file to copy; empty: a folder to make
    int MediaNo = 0;       // from 1
    qint64 FileLen = 0;
    int SerialNo = 0; // of the photo that it belongs to
    int Category = 0; // 2: every medium has it
    // The check's own: which photo (PhotoID) and which of its drawings (SubID, 0 for the photo itself).
    int PhotoID = 0;
    int SubID = 0;
    Way How = Copy;
    QByteArray Content{};

    bool isFolder() const { return How == Copy && SrcFileName.isEmpty(); }
};

using CFiles = QList<CFile>;
