// Makes the named sets that ship with the programs: the fonts of albums, and layouts of thumbnail sheets.
// printsets <folder>
#include "AlbumFonts.h"
#include "ThumbnailStyle.h"

#include <QCoreApplication>
#include <QFile>
#include <QTextStream>

static ThumbnailSet makeSet(const QString& name, int columns, int rows, bool hasCaptions = true) {
    ThumbnailSet set{name, {}};
    set.style.columns = columns;
    set.style.rows = rows;
    set.style.cell = ThumbnailCell::proposal(set.style.cellSize());
    if (hasCaptions) return set;
    for (auto& item : set.style.comments)
        item.Printed = 0;
    ThumbnailCell& cell = set.style.cell;
    const QSizeF size = set.style.cellSize();
    cell = {size.width() - 4, size.height() - 6, 0, 2, 2};
    return set;
}

// Photos as high as cameras take them: what squares would leave free is their captions'.
static ThumbnailSet makeLargeSet(const QString& name, int columns, int rows) {
    ThumbnailSet set = makeSet(name, columns, rows);
    ThumbnailCell& cell = set.style.cell;
    const double free = cell.photoHeight - cell.photoWidth * 3 / 4;
    cell.photoHeight -= free;
    cell.commentHeight += free;
    return set;
}

int main(int argc, char** argv) {
    QCoreApplication application(argc, argv);
    if (argc != 2) return 1;
    const std::pair<const char*, QByteArray> files[] = {
        {"lxfnt000.csv", AlbumFonts().toFile("標準設定1")},
        {"ThDef001.thm", makeSet("標準（1 ページ 15 枚）", 5, 3).toFile()},
        {"ThDef002.thm", makeLargeSet("大きい写真（1 ページ 6 枚）", 2, 3).toFile()},
        {"ThDef003.thm", makeSet("写真のみ（1 ページ 30 枚）", 5, 6, false).toFile()},
    };
    for (const auto& [name, content] : files) {
        QFile file(QFile::decodeName(argv[1]) + u'/' + name);
        if (file.open(QIODevice::WriteOnly) && file.write(content) == content.size() && file.flush())
            continue;
        QTextStream(stderr) << "can't write " << file.fileName() << '\n';
        return 1;
    }
    return 0;
}
