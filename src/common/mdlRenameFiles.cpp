/*
 * Appends a changed photo number to PhotoRen.log in the job's data folder, provided that the
 * database is called Photo.dt and Index.dt exists there.
 */
#include "mdlRenameFiles.h"

#include "Paths.h"
#include "ProjectDatabase.h"
#include "basFileIO.h"

#include <QFile>
#include <QtEndian>

bool mdlRenameFiles::WriteRenameLog(const ProjectDatabase& job, int newId, int oldId) {
    const QString folder = job.GetDataFolder();
    const QString name = basFileIO::GetFileName(job.GetDatabaseFile());
    if (name.compare(u"Photo.dt", Qt::CaseInsensitive) != 0) return false;
    if (!QFile::exists(Paths::resolve(folder + "/Index.dt"))) return false;

    // Eight bytes, the new number first: photo 7 that becomes 12 gives 0C 00 00 00 07 00 00 00.
    const qint32 record[] = {qToLittleEndian(newId), qToLittleEndian(oldId)};
    QFile log(Paths::resolve(folder + "/PhotoRen.log"));
    const bool written = log.open(QIODevice::Append) &&
                         log.write(reinterpret_cast<const char*>(record), sizeof(record)) == sizeof(record) &&
                         log.flush();
    // Opening creates the file, so a failed first write would leave an empty log behind.
    if (log.size() == 0) log.remove();
    return written;
}
