/*
 * Tests file names against the prescribed forms, by fixed positions or by length in Shift_JIS
 * bytes.
 */
#include "mdlXMLFileName.h"

#include "Text.h"

#include <algorithm>

namespace {

// The letter and seven digits before the extension.
bool isNumbered(const QString& name, QChar letter) {
    // The size is tested first, so the positions after it exist. "P0000001." has nine characters
    // and fails for want of an extension.
    return name.size() > 9 && name[0] == letter && name[8] == u'.' &&
           std::all_of(name.begin() + 1, name.begin() + 8, [](QChar c) { return c >= u'0' && c <= u'9'; });
}

bool hasExtension(const QString& name, QStringView extension) {
    // Needs a name that has passed isNumbered(), since sliced(9) requires that many characters.
    return QStringView(name).sliced(9) == extension;
}

// A name of at least one character before the extension.
bool isWorded(const QString& name, QStringView extension, qsizetype bytes) {
    // The limit includes the extension: 38 full-width characters at two bytes each and ".JPG" make
    // exactly 80.
    return name.size() > extension.size() && name.endsWith(extension) && Text::toCp932(name).size() <= bytes;
}

} // namespace

namespace mdlXMLFileName {

bool IsPhotoFileName(const QString& name) {
    return isNumbered(name, u'P') && hasExtension(name, u"JPG");
}

bool IsRefDrawingFileName(const QString& name) {
    return isNumbered(name, u'D') && (hasExtension(name, u"JPG") || hasExtension(name, u"TIF"));
}

bool IsRefDrawingFileNameAnyExt(const QString& name) {
    return isNumbered(name, u'D');
}

bool IsPhotoFileName80(const QString& name) {
    return isWorded(name, u".JPG", 80);
}

bool IsPhotoFileName254(const QString& name) {
    return isWorded(name, u".JPG", 254);
}

bool IsRefDrawingFileName254(const QString& name) {
    return isWorded(name, u".JPG", 254) || isWorded(name, u".TIF", 254);
}

} // namespace mdlXMLFileName
