// A picture on a label. It keeps the bytes that its file has, read or not, so that saving loses nothing.
#pragma once

#include <QByteArray>
#include <QImage>
#include <QSizeF>

class LabelPicture {
public:
    LabelPicture() = default;
    // What a style file holds: a picture file, or one wrapped into something else.
    explicit LabelPicture(const QByteArray& content);
    // Throws a Failure for a file that is no picture.
    static LabelPicture load(const QString& path);

    const QByteArray& content() const { return m_content; }
    const QImage& image() const { return m_image; } // null when it can't be read
    const QSizeF& size() const { return m_size; }   // twips, at a screen's usual 96 dots to the inch

    bool operator==(const LabelPicture& other) const { return m_content == other.m_content; }

private:
    QByteArray m_content;
    QImage m_image;
    QSizeF m_size;
};
