/*
 * Walks through those entries of a job's folder that the programs use by name, and collects links
 * that lead out of it and whatever is neither file, folder nor link. requireNone() turns the first
 * find into a failure before anything is copied.
 */
#include "JobLinks.h"

#include "Failure.h"
#include "Paths.h"

#include <QDir>

#include <filesystem>

namespace fs = std::filesystem;

// Each name is asked for by itself: where Samba lists a folder, links look like plain files (Linux 6.1).
static void look(const QString& root, const fs::path& path, QStringList& found) {
    std::error_code error; // what can't be looked at can't be used either
    // Tells of the link itself, not of its target. So linked folders are never entered, and a link
    // to a folder above can't make the walk endless.
    const fs::file_status status = fs::symlink_status(path, error);
    const QString name = QFile::decodeName(path.c_str());
    switch (status.type()) {
    case fs::file_type::none:
    case fs::file_type::not_found:
    case fs::file_type::unknown:
    case fs::file_type::regular:
        return;
    case fs::file_type::directory:
        // An error ends the walk of this folder only; what was found until then stays.
        for (fs::directory_iterator entry(path, error); !error && entry != fs::directory_iterator();
             entry.increment(error))
            look(root, entry->path(), found);
        return;
    case fs::file_type::symlink:
        if (!Paths::linkOutOf(root, name).isEmpty()) found << name;
        return;
    default:
        found << name; // reading a pipe might never end
    }
}

QStringList JobLinks::in(const QString& jobFolder) {
    QStringList found;
    const QDir folder(jobFolder);
    for (const QString& name :
         folder.entryList(names, QDir::AllEntries | QDir::Hidden | QDir::System | QDir::NoDotAndDotDot))
        look(jobFolder, QFile::encodeName(folder.filePath(name)).toStdString(), found);
    return found;
}

void JobLinks::requireNone(const QString& copyOfJob) {
    // Asked first, since in() looks only at what lies inside the folder.
    const bool isLink = QFileInfo(copyOfJob).isSymLink();
    const QStringList links = isLink ? QStringList{copyOfJob} : in(copyOfJob);
    if (!links.isEmpty())
        throw Failure(Failure::DeviceError, "コピー先にリンクがあるため、コピーできません。\n"
                                            "リンク先のファイルを守るため、何も変更していません。\n" +
                                                links.first());
}
