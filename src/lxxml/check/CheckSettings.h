// The settings of the checks, told once: what each demands, its text in the settings windows, its value when
// the user has stored none, and whether the standard fixes it.
#pragma once

#include "DocumentTable.h"

#include <span>
#include <unordered_map>

// Settings that are stored together. A window shows those of a group; a supplement's are among its index
// file's.
enum class CheckGroup {
    Works,
    OlderWorks,
    WorksSupplement,
    Engagement,
    OlderEngagement,
    EngagementSupplement,
    WorksOfPhotos, // of the works in a photo file without an index file; by IndexC
    Photo,
};

struct CheckSetting {
    enum Kind {
        Page,    // no setting: the window's next page begins
        Heading, // nor is this
        Box,     // on or off
        Number,
        Choice, // by its place in the list, from 1
    };

    const char* name; // as stored
    // Of a box without one: it stands in the line of the number that hangs on it, or no window offers it.
    const char16_t* caption;
    unsigned codes; // the standards that have it, a bit for each code
    int value;      // when none is stored
    bool isFixed;   // the standard's value, whatever is stored, while the standard holds
    Kind kind = Box;
    // The boxes on which it hangs: without any of them on, it is greyed, and a box counts as off.
    const char* below = "";
    int afterReset = -1; // the value that a reset gives; less than 0: as when none is stored
    int least = 0, most = 0, step = 1;
    const char16_t* choices = u""; // separated by bars

    bool isStored() const { return kind >= Box; }
    int resetValue() const { return afterReset < 0 ? value : afterReset; }
};

class CheckSettings {
public:
    // What the user chose in the settings windows holds, or the standard whatever was chosen. Nothing is ever
    // written.
    enum class Rules { Chosen, Standard };

    // Reads the values of one document's check.
    CheckSettings(DocumentKind kind, int code, Rules rules = Rules::Chosen)
        : CheckSettings(groupOf(kind, code), code, rules) {}
    CheckSettings(CheckGroup group, int code, Rules rules = Rules::Chosen);

    int number(const char* name) const;
    bool isOn(const char* name) const { return number(name) != 0; }
    // Of a list of names that blanks separate; "*" is always on.
    bool isAnyOn(const char* names) const;

    // Whether the standard holds, not what the user chose.
    bool isStandard() const { return m_isStandard; }

    static CheckGroup groupOf(DocumentKind kind, int code);
    static std::span<const CheckSetting> all(CheckGroup group);
    // As the user left them. What one standard fixes, and another leaves to him, is stored apart: a trial
    // with the one says nothing about the other.
    static int stored(CheckGroup group, const CheckSetting& setting);
    static void store(CheckGroup group, const CheckSetting& setting, int value);
    // Where the values are stored, and in "dtchk" whether the standard holds, which groups share.
    static QString section(CheckGroup group);
    static const char* flag(CheckGroup group);

private:
    const bool m_isStandard;
    std::unordered_map<std::string, int> m_values;
    mutable std::unordered_map<const char*, bool> m_lists; // lists that were asked for
};
