// Which standards a delivered folder follows, told by its files, and the few texts by which people recognise
// it.
#pragma once

#include "Codes.h"
#include "JobSettings.h"
#include "MediaFinder.h"

#include <QString>

class StandardVersion {
public:
    // False when the folder holds no delivery, or several. The medium's PHOTO folder stands for the medium,
    // and so does the folder above it: of an export's discs the first is meant.
    bool GetVersion(const QString& folder);

    // What tells the deliveries of one job apart, by the folder with the files: all discs of one have the
    // same list of photos. Empty without any.
    static QByteArray DeliveryOf(const QString& files);
    // For a MediaFinder that starts from the folder with the files: tells discs of other jobs by their index.
    static MediaFinder::OtherJob OtherJobsThan(const QString& files);

    bool HasSeveral = false; // media lie in the folder: the user has to choose one

    QString RootFile;  // the management file; the folder itself for building works
    QString PhotoFile; // PHOTO.XML; empty when there is none. Of photos that have lost it, where it should be
    StandardSettings Codes;
    QString StandardName; // 適用要領基準
    QString PhotoStandardName;
    QString MediaNumber; // メディア番号
    QString MediaCount;  // メディア総枚数
    QString KojiNumber;
    QString KojiName;
    QString KokiBegin; // yyyy/mm/dd
    QString KokiEnd;
    QString MediaInfo;
    QString SoftwareName;

    // Folders and texts in place of a management file.
    bool isBuildingWorks() const { return includes(WorksCodes::buildings, Codes.IndexC); }

private:
    friend class StandardRules;

    // As the file declares it, by the name of a DTD file alone; else that is empty, and the root tells the
    // rest.
    struct DocumentType {
        QString root; // lower-case
        QString dtd;  // upper-case
        QString version{};
    };
    enum DrawingKind { DrawingS, DrawingF, Drawing };

    void readManagement(const QString& path);
    void readPhotos(const QString& path);
    void readDrawings(const QString& path, DrawingKind kind);
    bool readWorks(class QXmlStreamReader& xml);
    void readJob(const QString& files);

    QString m_folder; // of the medium
    DocumentType m_index, m_photo, m_drawings[3];
    int m_architecture = 0; // points of the drawings' kinds
    int m_equipment = 0;
};
