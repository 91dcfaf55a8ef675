// PNG files without the words in them. Nobody here reads those, but Qt 6.4 and 6.8 unpack all that a file
// has: gigabytes, when it was made for that.
#pragma once

#include <QByteArray>

class QIODevice;

namespace PlainPng {

// From the beginning; the head is what tells size and colours.
enum class Part { Head, Whole };
QByteArray read(QIODevice& file, Part part);

} // namespace PlainPng
