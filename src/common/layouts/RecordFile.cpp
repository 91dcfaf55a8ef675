/*
 * Reads and writes the binary records of layouts and labels. The reader keeps the number of
 * remaining bytes in m_left and asks require() before each read, so a wrong length ends in a
 * Failure and not in a huge allocation. The writer puts out the fields in the order in which the
 * reader takes them, so a change on one side needs its match on the other.
 */
#include "RecordFile.h"

#include "Failure.h"
#include "Text.h"

#include <QIODevice>

#include <cmath>
#include <limits>

// --- reading -----------------------------------------------------------------------------------------------

RecordReader::RecordReader(const QByteArray& content) : m_stream(content), m_left(content.size()) {
    m_stream.setByteOrder(QDataStream::LittleEndian);
    // QDataStream would otherwise take 8 bytes for a float, while m_left counts 4.
    m_stream.setFloatingPointPrecision(QDataStream::SinglePrecision);
}

void RecordReader::throwDamaged() {
    throw Failure(Failure::InternalError, QStringLiteral("レイアウトのファイルが壊れています。"));
}

void RecordReader::require(int count, int smallest) const {
    // Multiplied in 64 bits, since a large count from the file could overflow an int.
    if (count < 0 || qint64(count) * smallest > m_left) throwDamaged();
}

QByteArray RecordReader::take(int length) {
    require(length, 1);
    QByteArray bytes(length, Qt::Uninitialized);
    m_stream.readRawData(bytes.data(), length);
    m_left -= length;
    return bytes;
}

void RecordReader::single(int& value) {
    const float number = this->number<float>();
    // Written with "!" so that NaN fails too. The limit keeps the number within an int.
    if (!(std::abs(number) < 1e9f)) throwDamaged();
    value = int(std::nearbyint(number));
}

void RecordReader::text(QString& text) {
    text = Text::fromCp932(take(number<qint16>()));
}

void RecordReader::texts(QStringList& texts) {
    // An empty text still has its length in front, which takes 2 bytes.
    constexpr int smallest = 2;
    filler(2); // the number of dimensions
    const int count = number<qint32>();
    filler(4); // the lower bound
    require(count, smallest);
    texts.clear();
    texts.resize(count);
    for (QString& each : texts)
        text(each);
}

void RecordReader::bytes(QByteArray& bytes) {
    const int length = number<qint32>();
    filler(4);
    bytes = take(length);
}

void RecordReader::filler(int bytes) {
    take(bytes);
}

// --- writing -----------------------------------------------------------------------------------------------

RecordWriter::RecordWriter(QByteArray& content) : m_stream(&content, QIODevice::WriteOnly) {
    m_stream.setByteOrder(QDataStream::LittleEndian);
    m_stream.setFloatingPointPrecision(QDataStream::SinglePrecision);
}

void RecordWriter::word(qsizetype value) {
    if (value > std::numeric_limits<qint16>::max()) throw Failure(Failure::Overflow);
    m_stream << qint16(value);
}

void RecordWriter::text(const QString& text) {
    QStringList lacking;
    const QByteArray bytes = Text::toCp932(text, &lacking);
    for (const QString& character : lacking)
        if (!m_lacking.contains(character)) m_lacking << character;
    // The length is that of the converted bytes, not of the characters: two characters of two
    // bytes each give 4. 32767 bytes still fit, one more throws.
    word(bytes.size());
    m_stream.writeRawData(bytes.data(), int(bytes.size()));
}

void RecordWriter::texts(const QStringList& texts) {
    // Number of dimensions, count and lower bound, just as RecordReader::texts expects them.
    word(1);
    integer(int(texts.size()));
    integer(0);
    for (const QString& each : texts)
        text(each);
}

void RecordWriter::bytes(const QByteArray& bytes) {
    integer(int(bytes.size()));
    integer(0);
    m_stream.writeRawData(bytes.data(), int(bytes.size()));
}

void RecordWriter::filler(int bytes) {
    m_stream.writeRawData(QByteArray(bytes, '\0').data(), bytes);
}
