// Makes a text conform to a character class: each character that the class forbids is replaced by the first
// of its other forms that it allows.
#pragma once

#include <QString>
#include <QStringList>

struct TextConversion {
    QString text;
    QStringList changes; // for the user, each once; empty exactly when the text is unchanged
};

// The mode is a character class of the standards, or one of these; 0 allows every character.
enum ConversionMode {
    AnyCharacters = 0,
    DateMode = 7,
    FileNameMode = 13,
    FullWidthMode = 15,
};

TextConversion convertText(const QString& source, int mode, int limit, int options);
