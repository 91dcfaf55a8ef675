// Delivery files without a fault, made by our own writers from a small job: two photos, each with a drawing.
#pragma once

#include "JobSettings.h"
#include "SampleJob.h"

class DocumentWriter;
struct DocumentFile;

class SampleDelivery {
public:
    SampleDelivery(); // the programs' install folder is that of the build

    // Writes the standard into the job, and changes the few texts that not every standard allows.
    void useStandard(const StandardSettings& codes);

    // A whole medium, or the files by which an open job is checked. Returns the folder.
    QString deliver(const StandardSettings& codes, bool isMedium = true);

    // More photos in the job's folder, each with a copy of the file.
    void addPhotos(int count, const QString& file);

    SampleJob job;

private:
    void write(DocumentWriter& writer, const DocumentFile& file, const QString& folder, bool isMedium);

    QTemporaryDir m_place;
    int m_folder = 0;
    int m_count = 0;
};
