// Scanned drawings as TIFF files, of any number of pages.
#pragma once

#include <QByteArray>
#include <QList>
#include <QtEndian>

struct ScannedPage {
    quint32 width = 64; // pixels; a multiple of 16
    quint32 height = 48;
    quint32 orientation = 1;
    quint32 kind = 0; // 1: a small picture of another one
};

// The top left quarter of each page is black, the rest white.
inline QByteArray scan(const QList<ScannedPage>& pages) {
    QByteArray file("II*\0\0\0\0\0", 8);
    qsizetype link = 4; // where it stands at which place the next page is described
    const auto put = [&file](qsizetype place, quint32 number) {
        qToLittleEndian(number, file.data() + place);
    };
    for (const ScannedPage& page : pages) {
        const quint32 pixels = quint32(file.size()), half = page.width / 16;
        const QByteArray white(half, '\xff'), black(half, '\0');
        for (quint32 y = 0; y < page.height; ++y)
            file += (y < page.height / 2 ? black : white) + white;

        constexpr quint32 shortNumber = 3, number = 4;
        const quint32 fields[][3] = {{254, number, page.kind},
                                     {256, number, page.width},
                                     {257, number, page.height},
                                     {258, shortNumber, 1},
                                     {259, shortNumber, 1},
                                     {262, shortNumber, 1},
                                     {273, number, pixels},
                                     {274, shortNumber, page.orientation},
                                     {277, shortNumber, 1},
                                     {278, number, page.height},
                                     {279, number, half * 2 * page.height}};
        put(link, quint32(file.size()));
        file += QByteArray(1, char(std::size(fields))) + '\0';
        for (const auto& [tag, type, value] : fields) {
            const qsizetype place = file.size();
            file.resize(place + 12);
            put(place, tag | type << 16);
            put(place + 4, 1);
            put(place + 8, value);
        }
        link = file.size();
        file += QByteArray(4, '\0');
    }
    return file;
}
