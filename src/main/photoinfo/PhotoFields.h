// The fields in which the photo information window shows the items of a photo and of its drawings.
#pragma once

#include "PhotoItems.h"
#include "basIMEMode.h"

#include <span>

struct PhotoField {
    enum Kind {
        Shown,  // can't be changed here
        Name,   // one line in upper case
        Text,   // of one or several lines, as PhotoInput knows
        Rich,   // with fonts
        Folder, // with fonts, as typed; saved only with the whole photo or when the window is left
        Date,
        Values, // the management values
        Flag,   // a check box
    };

    PhotoItem item;
    const char* control;
    char accessKey; // 0: the field shows its own captions
    Kind kind;
    const char16_t* help; // of a check box: what stands beside it comes first, then a line break

    bool isText() const { return kind <= Folder; }
    // What it asks of the input method when the user begins there.
    basIMEMode::Mode inputMode() const {
        return kind == Name ? basIMEMode::Closed : kind == Folder ? basIMEMode::Disabled : basIMEMode::Open;
    }
    // Its label leads to a list of words.
    bool offersWords() const { return kind != Shown && PhotoItems::info(item).hasWords(); }
    bool isRich() const { return kind == Rich || kind == Folder; }
};

namespace PhotoFields {

// One for each item of the view's columns (mdlLX5RegView).
std::span<const PhotoField> ofPhoto();
std::span<const PhotoField> ofDrawing();

} // namespace PhotoFields
