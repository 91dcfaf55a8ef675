// LXCMLIB8: making texts conform to the character rules of the standards.
#pragma once

#include <QObject>
#include <QString>

namespace LXCMLIB8 {

class StringCtrl : public QObject {
    Q_OBJECT

public:
    // Bits of the options.
    enum Option {
        ForDeliveryFile = 1, // one line, and only what a Shift_JIS file can hold
        KeepLineBreaks = 272,
    };

    // The source text made to conform to the character class of the mode (0: any characters) and to the
    // limit in bytes (0: none); the source itself when it conforms.
    virtual QString ConvertString(const QString& source, int mode, int limit, int options) = 0;

    // What the last conversion changed: the number of changes, and their description for the user, which is
    // empty exactly when nothing changed.
    virtual int LastResult() const = 0;
    virtual QString LastDescription() const = 0;
};

} // namespace LXCMLIB8
