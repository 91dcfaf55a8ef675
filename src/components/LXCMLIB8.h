// LXCMLIB8: making texts conform to the character rules of the standards.
#pragma once

#include <QList>
#include <QObject>
#include <QString>

namespace LXCMLIB8 {

struct TextChange {
    enum Kind {
        Width,    // the same letter, full-width or half-width
        Spelling, // another form of it: ㎡ as m2
        Loss,     // cut off, or without any form that is allowed
    };
    QString words; // for the user
    Kind kind;

    bool operator==(const TextChange&) const = default;
};
using TextChanges = QList<TextChange>;

struct ConvertedText {
    QString text;
    TextChanges changes; // each once; empty when the text looks as before
};

class StringCtrl : public QObject {
    Q_OBJECT

public:
    // Bits of the options.
    enum Option {
        ForDeliveryFile = 1, // one line without control characters
        KeepLineBreaks = 272,
    };

    // The source text made to conform to the character class of the mode (0: any characters) and to the
    // limit in bytes (0: none). Letters that only other systems write become the common ones in every mode.
    virtual ConvertedText ConvertString(const QString& source, int mode, int limit, int options) = 0;
};

} // namespace LXCMLIB8
