// masters SOURCES FOLDER: makes the master files of the install folder FOLDER from the readable sources.
#include "Masters.h"

#include <QDir>

#include <cstdio>

int main(int argc, char** argv) {
    if (argc != 3) {
        std::fprintf(stderr, "usage: masters SOURCES FOLDER\n");
        return 2;
    }
    try {
        const QString sources = QString::fromLocal8Bit(argv[1]);
        const QString folder = QString::fromLocal8Bit(argv[2]);
        QDir(folder + "/Folder").removeRecursively(); // a source may have gone
        for (const char* below : {"/Data", "/Folder"})
            QDir().mkpath(folder + below);
        makeWorkMasters(sources, folder);
        makeCodeMasters(sources, folder);
    } catch (const std::exception& failure) {
        std::fprintf(stderr, "masters: %s\n", failure.what());
        return 1;
    }
    return 0;
}
