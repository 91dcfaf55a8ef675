/*
 * Opens the library's window of check settings for the index or the photos, passing on the number
 * of the matching standard; when the check object can't be created, nothing is shown and the
 * caller isn't told.
 */
#include "CheckSettingWindows.h"

#include "LXXMLX8.h"
#include "mdlCreateObject.h"

using LXXMLC8::DataCheck;

static void show(DataCheck::EditType type, int standard, QWidget* owner) {
    if (const auto check = mdlCreateObject::CreateXMLCheck()) check->ShowCheckSetting(type, standard, owner);
}

// IndexD decides: IndexC is used only when IndexD is 0.
void CheckSettingWindows::ShowIndexCheckSetting(const StandardSettings& standards, QWidget* owner) {
    if (standards.IndexD != 0)
        show(DataCheck::EngagementIndex, standards.IndexD, owner);
    else
        show(DataCheck::WorksIndex, standards.IndexC, owner);
}

void CheckSettingWindows::ShowPhotoCheckSetting(const StandardSettings& standards, QWidget* owner) {
    show(DataCheck::Photos, standards.Photo, owner);
}
