/*
 * Finds the launcher and the start script in the viewer's folder and describes them as entries for
 * a medium, or adds up the room they take.
 */
#include "MediaViewer.h"

#include "Failure.h"
#include "basFileIO.h"

#include <QCoreApplication>
#include <QFile>
#include <QFileInfo>

static const QString launcher = "/LXVWMENU";
static const QString startScript = "/autorun.sh";
static const QString systemFile = "/SYSTEM"; // stays here

MediaViewer::MediaViewer() : m_folder(QCoreApplication::applicationDirPath() + "/../viewer") {}

CFiles MediaViewer::files(const QString& folderOnMedium) const {
    // Both constants begin with a slash: the launcher becomes "VIEW/LXVWMENU" for the folder
    // "VIEW", while the script loses its slash and lies at the root as "autorun.sh".
    CFiles files{{.FileName = folderOnMedium + launcher, .SrcFileName = m_folder + launcher},
                 {.FileName = startScript.mid(1), .SrcFileName = m_folder + startScript}};
    for (CFile& file : files) {
        const QFileInfo source(file.SrcFileName);
        if (!source.isFile())
            throw Failure(Failure::FileNotFound,
                          QString("提出データに含めるビューアソフトが見つかりません。(%1)\n"
                                  "アプリケーションを再インストールして下さい。")
                              .arg(source.fileName()));
        file.FileLen = source.size();
        file.Category = 2;
    }
    return files;
}

// A missing file is left out of the sum here, whereas files() throws. A file of 5,000 bytes counts
// as two clusters, 8,192 bytes.
qint64 MediaViewer::size() const {
    constexpr qint64 cluster = 4096;
    qint64 size = 0;
    for (const QString& name : {launcher, startScript})
        if (const QFileInfo file(m_folder + name); file.isFile())
            size += basFileIO::RoundUpToUnit(file.size(), cluster);
    return size;
}

QString MediaViewer::system() const {
    QFile file(m_folder + systemFile);
    return file.open(QIODevice::ReadOnly) ? QString::fromUtf8(file.readAll()).trimmed() : QString();
}
