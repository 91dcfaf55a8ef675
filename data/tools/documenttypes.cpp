// Makes the document types of the delivery files, and a style sheet under each of the names that they ask
// for: documenttypes PAGE.xsl INSTALL-DATA
#include "DocumentType.h"
#include "Failure.h"
#include "Paths.h"

#include <QDir>
#include <QFile>

#include <cstdio>

// Reports nothing when the folder can't be made; the attempt to write the file comes next either
// way.
static void write(const QString& folder, const QString& name, const QByteArray& content) {
    QDir().mkpath(folder);
    Paths::writeFile(folder + '/' + name, content, Paths::Durability::Cached);
}

int main(int count, char** arguments) {
    if (count != 3) return 2;
    const QString define = QString::fromLocal8Bit(arguments[2]) + "/DEFINE/";
    try {
        QFile page(QString::fromLocal8Bit(arguments[1]));
        if (!page.open(QIODevice::ReadOnly)) throw Failure(Failure::FileNotFound, page.errorString());
        // Read once and before anything is written, so a page that can't be opened leaves the
        // install folder as it was.
        const QByteArray styleSheet = page.readAll();

        for (const DocumentType::File& type : DocumentType::all())
            write(define + type.folder, type.name, type.content);
        // Asks for both forms of each code, older and newer. When two of them name the same style
        // sheet, it is written again with the same bytes, which changes nothing.
        for (const DocumentKind kind : documentKinds)
            for (const int code : DocumentTable::codes(kind))
                for (const bool newer : {false, true}) {
                    const DocumentFile file = DocumentTable::file(kind, code, newer);
                    if (!file.styleSheet.isEmpty())
                        write(define + file.styleSheetFolder, file.styleSheet, styleSheet);
                }
    } catch (const Failure& failure) {
        std::fprintf(stderr, "%s\n", failure.what());
        return 1;
    }
    return 0;
}
