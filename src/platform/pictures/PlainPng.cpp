#include "PlainPng.h"

#include <QIODevice>
#include <QtEndian>

#include <algorithm>

// Behind a mark, a file is a row of blocks: length, name, content, check sum.
QByteArray PlainPng::read(QIODevice& file, Part part) {
    constexpr int mark = 8, blockHead = 8, checkSum = 4;
    QByteArray result = file.read(mark);
    while (true) {
        const QByteArray head = file.read(blockHead);
        if (head.size() < blockHead) return result;
        const QByteArrayView name = QByteArrayView(head).last(4);
        const qint64 length = std::min(qint64(qFromBigEndian<quint32>(head.constData())) + checkSum,
                                       file.size() - file.pos()); // of a damaged file
        if (name == "tEXt" || name == "zTXt" || name == "iTXt") {
            file.skip(length);
            continue;
        }
        result += head;
        if (part == Part::Head && name == "IDAT") return result;
        result += file.read(length);
    }
}
