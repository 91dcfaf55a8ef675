// The public standards that jobs and delivery media follow: one row for each code, and the combinations of
// them that a user can choose.
#pragma once

#include "JobSettings.h"

#include <QString>
#include <QStringList>

#include <span>

namespace Standards {

// The standard of an index file (construction works by IndexC, engagements by IndexD). Empty texts: no such
// file.
struct Index {
    int code;
    const char16_t* title;
    const char16_t* file;
    const char16_t* dtd;
    const char16_t* dtdFolder; // below the install folder's DEFINE
    const char16_t* styleSheet;
    const char16_t* dtdVersion;
    const char16_t* name; // what the file itself calls its standard
};

struct Photo {
    int code;
    const char16_t* title;
    const char16_t* dtd;
    const char16_t* dtdFolder;
    const char16_t* styleSheet;
    const char16_t* dtdVersion;
};

struct Drawing {
    int code;
    const char16_t* title;
};

// Null for a code without a standard.
const Index* works(int indexC);
const Index* services(int indexD);
const Photo* photo(int code);
const Drawing* drawing(int code);

// A choice of the user: one photo standard with one index standard.
struct Setting {
    int number;
    const char16_t* listText;
    int photo;
    int indexC;
    int indexD;
    unsigned mask;         // Group bits
    bool photoOnly;        // the photo standard rules the whole medium; there is no index standard beside it
    const char16_t* since; // from when it applies; the titles of both standards complete the explanation
    const char16_t* explanation; // the whole explanation, where it has its own

    bool isEngagement() const { return indexD != 0; }
};

enum Group : unsigned {
    CivilWorks = 0x3,
    BuildingWorks = 0x4,
    Engagements = 0x8,
    GeneralCivil = 0x10,
    Electrical = 0x20,
    Machinery = 0x40,
    Latest = 0x80,
    LandMinistry = 0x100,
    AgricultureMinistry = 0x200,
    OtherBodies = 0x400,
};

// The sewage works agency's photo standards class photos by the kind of the works, which the user chooses.
bool hasWorkKinds(int photo);
QStringList workKinds();

// The number by which the photo standard knows a photo, in SQL over tPicInfo: the serial number; of building
// works, whose media have none, that in the name of the file.
const char* photoNumber(int photo);

// In the order in which they are listed.
std::span<const Setting> settings();
const Setting* setting(int number);
// The choice that a job's record stands for; null when it stands for none.
const Setting* settingOf(const StandardSettings& record);
// The record with another choice.
StandardSettings changed(StandardSettings record, const Setting& setting);
// Whether the job has no standard at all, and the choice that it gets when the user has made none.
bool isMissing(const StandardSettings& record);
inline constexpr int NewestOfWorks = 35, NewestOfEngagements = 38;
// Photos alone don't tell whether they are of works or of an engagement, and of which standard: what the user
// is to do about a job that was read from them. Empty for others.
QString choiceNeeded(const StandardSettings& record);
// The title by which the job's standard is shown; empty when the combination has none.
QString titleOf(const StandardSettings& record);

} // namespace Standards
