// Writes the page layouts that ship with the programs.
// layouts <file>
#include "basInitializeDesign.h"
#include "mdlDesignFileIO.h"

#include <QFile>
#include <QTextStream>

int main(int argc, char** argv) {
    try {
        if (argc != 2) throw std::runtime_error("usage: layouts <file>");
        mdlDesignFileIO::SaveLayoutFile(QFile::decodeName(argv[1]), basInitializeDesign::BuiltInSheets());
        return 0;
    } catch (const std::exception& failure) {
        QTextStream(stderr) << failure.what() << '\n';
        return 1;
    }
}
