// The delivery of building works, which has no XML: folders that class the photos, texts and drawings beside
// them, and two lists at the top.
#pragma once

#include "BuildingTexts.h"
#include "DocumentReader.h"
#include "PicInfo3.h"

class ImportPHOTOB1 {
public:
    using Target = DocumentReader::Target;

    ImportPHOTOB1(const QString& folder, Target target) : m_folder(folder), m_target(target) {}

    DocumentRecord works();

    // What the delivery holds, by the paths below its folder, in the order of the list or else of the names.
    // The list names the photos of all discs. Folders stand there with photos, and without.
    struct Content {
        QStringList photos{};
        QStringList folders{};
        QStringList links{};   // and what else can't be read; nobody names it
        QStringList leftOut{}; // photos that the list lacks, or, without one, in no folder

        void add(const QString& photo);
    };
    Content content() const;

    // Their names, as a job has them, from the top down.
    static QStringList namesOf(const QString& path);
    // The photo of that path, from the disc that lies in the folder.
    PicInfo3 photo(const QString& folder, const QString& path);

    ReadingLosses takeLosses() { return std::exchange(m_losses, {}); } // since the last time

private:
    QList<BuildingTexts::Entry> textsIn(const QString& path, BuildingTexts::Of subject);
    Content list(const QString& path) const;
    QStringList unlisted(const QStringList& listed) const;
    void addTree(const QString& below, int depth, Content& content) const;

    const QString m_folder;
    const Target m_target;
    ReadingLosses m_losses;
};
