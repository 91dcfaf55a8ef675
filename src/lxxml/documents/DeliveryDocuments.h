// The files that a job's standards ask for.
#pragma once

#include "DocumentTable.h"
#include "JobSettings.h"

struct DeliveryDocuments {
    DocumentFile index;
    DocumentFile supplement;
    DocumentFile photo;
    // What the photo file names as its standard; empty where the standards leave it to the file.
    QString upperStandardName;
    bool isBuildingWorks = false; // folders and texts in place of documents
    bool lacksIndex = false;      // of a standard that nobody can choose
    // Without an index file the photo file tells of the works.
    bool photoTellsWorks = false;

    // newerPhoto: PHOTO04 for photo code 9.
    static DeliveryDocuments of(const StandardSettings& standards, bool newerPhoto = false);

    // Whether a photo file names another edition than that of the code by which it is read.
    static bool isOtherEdition(const QString& name, int photo);

    // Why no medium can be made by the standards; empty when it can.
    static QString faultOf(const StandardSettings& standards);

private:
    // Whether there are tables for all of them, and photos at all.
    bool canBeWritten() const;
};
