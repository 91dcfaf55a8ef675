/*
 * Finds icons among the program's resources and makes coloured variants of them by level. folder()
 * picks the open or closed picture and goes through the cached get(), which calls draw() for a
 * pair of name and level it has no picture of yet.
 */
#include "Icons.h"

#include <QBuffer>
#include <QCoreApplication>
#include <QFile>
#include <QHash>
#include <QImageReader>
#include <QPixmap>

#include <utility>

static QString fileOf(const QString& name) {
    return QStringLiteral(":/icons/%1.svg").arg(name);
}

QIcon Icons::get(const QString& name) {
    const QString file = fileOf(name);
    return !name.isEmpty() && QFile::exists(file) ? QIcon(file) : QIcon();
}

static QIcon draw(const QString& name, int level) {
    struct Colors {
        const char* face;
        const char* edge;
    };
    static constexpr Colors plain = {"#f7c64d", "#b8811a"}; // as in the file
    static constexpr Colors levels[] = {
        {"#f2907f", "#a33b2a"}, {"#f5ab5b", "#a8611a"}, {"#9ccc6e", "#4c7f26"},
        {"#7fb8ea", "#2d6499"}, {"#bda3e0", "#66479a"},
    };
    // Level 0 or 6, for example, gets the picture as it is in the file.
    if (level < 1 || level > int(std::size(levels))) return Icons::get(name);

    QFile file(fileOf(name));
    if (!file.open(QFile::ReadOnly)) return {};
    QByteArray drawing = file.readAll();
    // The colours are swapped in the SVG's text, so a picture must spell them exactly as in
    // "plain" or it keeps its own.
    drawing.replace(plain.face, levels[level - 1].face).replace(plain.edge, levels[level - 1].edge);
    QIcon icon;
    for (const int size : {16, 24, 32, 48}) {
        // Reading uses up the buffer, so each size starts with a new one.
        QBuffer buffer(&drawing);
        QImageReader reader(&buffer, "svg");
        reader.setScaledSize({size, size});
        icon.addPixmap(QPixmap::fromImage(reader.read()));
    }
    return icon;
}

QIcon Icons::folder(int level, bool open) {
    return get(open ? QStringLiteral("folder-open") : QStringLiteral("folder"), level);
}

QIcon Icons::get(const QString& name, int level) {
    // Drawn once: trees ask for each of their thousands of folders.
    static QHash<std::pair<QString, int>, QIcon> drawn;
    // The line below adds an entry, so the hash is empty only at the first call and the routine is
    // registered once.
    if (drawn.isEmpty()) qAddPostRoutine([] { drawn.clear(); }); // pictures don't outlive the application
    QIcon& icon = drawn[{name, level}];
    if (icon.isNull()) icon = draw(name, level);
    return icon;
}
