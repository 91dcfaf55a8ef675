/*
 * Resolves the settings of one check: the constructor walks the group's table once and keeps a
 * value for each stored row of the code, which number(), isOn() and isAnyOn() then look up. While
 * the standard holds, fixed rows take the table's value and the others what the user left. store()
 * and stored() choose between the same two sections by isFixed, so a saved value is found again.
 */
#include "CheckSettings.h"

#include "Codes.h"
#include "basRegCtrlEx.h"

#include <QByteArrayList>

#include <algorithm>

CheckGroup CheckSettings::groupOf(DocumentKind kind, int code) {
    switch (kind) {
    case DocumentKind::Works:
        return includes(WorksCodes::older, code) ? CheckGroup::OlderWorks : CheckGroup::Works;
    case DocumentKind::Engagement:
        return includes(EngagementCodes::older, code) ? CheckGroup::OlderEngagement : CheckGroup::Engagement;
    case DocumentKind::WorksSupplement:
        return CheckGroup::WorksSupplement;
    case DocumentKind::EngagementSupplement:
        return CheckGroup::EngagementSupplement;
    case DocumentKind::Photo:
        break;
    }
    return CheckGroup::Photo;
}

const char* CheckSettings::flag(CheckGroup group) {
    switch (group) {
    case CheckGroup::Works:
    case CheckGroup::OlderWorks:
    case CheckGroup::WorksSupplement:
    case CheckGroup::WorksOfPhotos:
        return "INDEX_C";
    case CheckGroup::Engagement:
    case CheckGroup::OlderEngagement:
    case CheckGroup::EngagementSupplement:
        return "INDEX_D";
    case CheckGroup::Photo:
        break;
    }
    return "PHOTO";
}

QString CheckSettings::section(CheckGroup group) {
    // In the order of CheckGroup, whose value is the index; a group added or moved there must be
    // added or moved here too.
    static constexpr const char* keys[] = {"INDEX_C03", "INDEX_C02",  "INDEX_CJ01", "INDEX_D03",
                                           "INDEX_D02", "INDEX_DJ01", "INDEX_P",    "PHOTO"};
    return QString("dtchk\\") + keys[int(group)];
}

static QString ofFixed(CheckGroup group) {
    return CheckSettings::section(group) + "\\Fixed";
}

int CheckSettings::stored(CheckGroup group, const CheckSetting& setting) {
    const int shared = basRegCtrlEx::GetAppSettingLong(section(group), setting.name, setting.value);
    // A fixed setting not yet stored under Fixed falls back to the group's own section, and from
    // there to the table's value.
    return setting.isFixed ? basRegCtrlEx::GetAppSettingLong(ofFixed(group), setting.name, shared) : shared;
}

void CheckSettings::store(CheckGroup group, const CheckSetting& setting, int value) {
    basRegCtrlEx::SaveAppSetting(setting.isFixed ? ofFixed(group) : section(group), setting.name, value);
}

CheckSettings::CheckSettings(CheckGroup group, int code, Rules rules)
    : m_isStandard(rules == Rules::Standard ||
                   basRegCtrlEx::GetAppSettingLong("dtchk", flag(group), 1) != 0) {
    for (const CheckSetting& setting : all(group)) {
        if (!setting.isStored() || !(setting.codes >> code & 1)) continue;
        m_values[setting.name] = m_isStandard && setting.isFixed ? setting.value : stored(group, setting);
        // Those above it have been read.
        if (*setting.below && setting.kind == CheckSetting::Box && !isAnyOn(setting.below))
            m_values[setting.name] = 0;
    }
}

int CheckSettings::number(const char* name) const {
    const auto found = m_values.find(name);
    return found == m_values.end() ? 0 : found->second;
}

bool CheckSettings::isAnyOn(const char* names) const {
    const auto [known, isNew] = m_lists.try_emplace(names, false);
    // Keyed by the pointer, not the text, so `names` must keep its address and content, as a
    // literal does. The first answer stands; one asked for in the constructor is settled before
    // later rows are read.
    if (isNew)
        known->second = std::ranges::any_of(QByteArray(names).split(' '), [this](const QByteArray& name) {
            return name == "*" || isOn(name.constData());
        });
    return known->second;
}
