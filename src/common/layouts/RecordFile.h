// The files of page layouts and labels: little-endian numbers, and texts in Shift_JIS behind their length.
// Reader and writer have the same members, so that one function tells for both what a record holds. Both
// throw a Failure: the reader when the file is damaged, the writer when something is too long.
#pragma once

#include <QByteArray>
#include <QDataStream>
#include <QStringList>

class RecordReader {
public:
    explicit RecordReader(const QByteArray& content);

    void byte(int& value) { value = number<quint8>(); }
    void word(int& value) { value = number<qint16>(); }
    void flag(bool& value) { value = number<qint16>() != 0; }
    void integer(int& value) { value = number<qint32>(); }
    void integer(unsigned& value) { value = number<quint32>(); }
    void single(float& value) { value = number<float>(); }
    void single(double& value) { value = number<float>(); }
    void single(int& value); // a whole number, rounded
    void text(QString& text);
    void texts(QStringList& texts);
    void bytes(QByteArray& bytes); // behind their number and a lower bound
    void filler(int bytes);

    // A list behind its length; so many bytes an item takes at least.
    template <typename Item, typename Transfer>
    void list(QList<Item>& items, int smallest, Transfer&& transfer) {
        int count = 0;
        word(count);
        require(count, smallest);
        items.clear();
        items.resize(count);
        for (Item& item : items)
            transfer(item);
    }
    // So many things can still follow.
    void require(int count, int smallest) const;
    bool atEnd() const { return m_left == 0; }
    [[noreturn]] static void throwDamaged();

private:
    template <typename Number>
    Number number() {
        require(1, sizeof(Number));
        Number value;
        m_stream >> value;
        m_left -= sizeof value;
        return value;
    }
    QByteArray take(int length);

    QDataStream m_stream;
    qint64 m_left;
};

class RecordWriter {
public:
    explicit RecordWriter(QByteArray& content);

    void byte(int value) { m_stream << quint8(value); }
    void word(qsizetype value);
    void flag(bool value) { m_stream << qint16(value ? -1 : 0); }
    void integer(int value) { m_stream << qint32(value); }
    void integer(unsigned value) { m_stream << quint32(value); }
    void single(double value) { m_stream << float(value); }
    void text(const QString& text);
    void texts(const QStringList& texts);
    void bytes(const QByteArray& bytes);
    void filler(int bytes);

    template <typename Item, typename Transfer>
    void list(QList<Item>& items, int, Transfer&& transfer) {
        word(items.size());
        for (Item& item : items)
            transfer(item);
    }

    // Characters that Shift_JIS lacks were left out.
    const QStringList& lacking() const { return m_lacking; }

private:
    QDataStream m_stream;
    QStringList m_lacking;
};
