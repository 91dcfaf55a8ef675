// The photo management file: which photos it lists, and which medium receives each.
#pragma once

#include "CFiles.h"
#include "DocumentWriter.h"
#include "MediaPlan.h"

class CreatePHOTO03 : public DocumentWriter {
public:
    QString UpperStandardName = "土木200406-01"; // the index standard that the photos belong to
    bool ExportPhoto04DTD = false;               // of photo code 9
    bool Portal = true;                          // an index file tells of the works
    QString MediaInfo;                           // a note about the media, of older standards

    // Bytes of the media.
    static constexpr qint64 Unlimited = 1'000'000'000'000;
    qint64 FirstMediaSize = Unlimited;
    qint64 MediaSize = Unlimited;
    qint64 CommonSize = 0; // of the files that every medium carries besides this one
    FileSpace Space;
    int FirstMediaNo = 1;

    CreatePHOTO03() : DocumentWriter(DocumentKind::Photo) {}

    // Reads which photos are exported, in their order.
    bool CreateXMLDoc() override;
    // Gives every photo its medium, for Files and the document; NeedMediaCount is then the last one's number.
    // False when a photo fits on none, which the last error tells, or when the user gave up. Files that the
    // job lacks are logged; their photos stay in the document.
    bool UpdateXMLMediaNo(Progress& progress);

    const CFiles& Files() const { return m_files; }

protected:
    DocumentFile file() const override { return DocumentTable::file(m_kind, StandardType, ExportPhoto04DTD); }
    DocumentContents contents() const override;

private:
    struct NamedFile {
        int photo; // its position
        int serialNumber;
        QString title; // of the photo
        QString kind, folder, name;
    };

    void readPhotos();
    CFiles findFiles();
    QList<NamedFile> namedFiles() const;
    std::optional<MediaPlan> planMedia(const QList<QList<qint64>>& photos, Progress& progress);

    QList<int> m_photos; // ids
    QList<int> m_media;  // of each photo
    CFiles m_files;
};
