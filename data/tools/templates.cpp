// Writes the empty databases that ship with the programs: that of a new job and that of the viewer.
// templates <folder>
#include "Database.h"
#include "JobSchema.h"

#include <QDir>
#include <QTextStream>

static void write(const QString& path, void (*create)(const Database&)) {
    const QString draft = path + ".new";
    QFile::remove(draft);
    Database database = Database::create(draft);
    create(database);
    database.close();
    QFile::remove(path);
    if (!QFile::rename(draft, path)) throw std::runtime_error("can't rename " + draft.toStdString());
}

int main(int argc, char** argv) {
    try {
        if (argc != 2) throw std::runtime_error("usage: templates <folder>");
        const QDir folder(QFile::decodeName(argv[1]));
        folder.mkpath(".");
        write(folder.filePath("Template.dat"), JobSchema::create);
        write(folder.filePath("lxvwtpl8.dat"), JobSchema::createViewer);
        return 0;
    } catch (const std::exception& failure) {
        QTextStream(stderr) << failure.what() << '\n';
        return 1;
    }
}
