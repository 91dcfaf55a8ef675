// The settings of the checks, told once: what each demands, its text in the settings windows, its value when
// the user has stored none, and whether the standard fixes it.
#pragma once

#include "DocumentTable.h"

#include <QVariant>

#include <span>
#include <unordered_map>

struct CheckSetting {
    const char* name;        // as stored
    const char16_t* caption; // empty: no window offers it
    unsigned codes;          // the standards that have it, a bit for each code
    int value;               // when none is stored
    bool isFixed;            // the standard's value, whatever is stored, while the standard holds
};

class CheckSettings {
public:
    // What the user chose in the settings windows holds, or the standard whatever was chosen. Nothing is ever
    // written.
    enum class Rules { Chosen, Standard };

    // Reads the values of one document's check.
    CheckSettings(DocumentKind kind, int code, Rules rules = Rules::Chosen);

    int number(const char* name) const;
    bool isOn(const char* name) const { return number(name) != 0; }
    // Of a list of names that blanks separate; "*" is always on.
    bool isAnyOn(const char* names) const;

    // Whether the standard holds, not what the user chose.
    bool isStandard() const { return m_isStandard; }

    static std::span<const CheckSetting> all(DocumentKind kind);
    // Where the values of a document's check are stored.
    static QString section(DocumentKind kind);

private:
    const bool m_isStandard;
    std::unordered_map<std::string, int> m_values;
    mutable std::unordered_map<const char*, bool> m_lists; // lists that were asked for
};
