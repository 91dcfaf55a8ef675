#include "CheckSettings.h"

#include "basRegCtrlEx.h"

#include <QByteArrayList>

#include <algorithm>

namespace {

// Whether the standard holds is chosen for all files of works, or of engagements, together.
const char* flagOf(DocumentKind kind) {
    switch (kind) {
    case DocumentKind::Works:
    case DocumentKind::WorksSupplement:
        return "INDEX_C";
    case DocumentKind::Engagement:
    case DocumentKind::EngagementSupplement:
        return "INDEX_D";
    case DocumentKind::Photo:
        break;
    }
    return "PHOTO";
}

const char* keyOf(DocumentKind kind) {
    switch (kind) {
    case DocumentKind::Works:
        return "INDEX_C03";
    case DocumentKind::WorksSupplement:
        return "INDEX_CJ01";
    case DocumentKind::Engagement:
        return "INDEX_D03";
    case DocumentKind::EngagementSupplement:
        return "INDEX_DJ01";
    case DocumentKind::Photo:
        break;
    }
    return "PHOTO";
}

} // namespace

QString CheckSettings::section(DocumentKind kind) {
    return QString("dtchk\\") + keyOf(kind);
}

CheckSettings::CheckSettings(DocumentKind kind, int code, Rules rules)
    : m_isStandard(rules == Rules::Standard ||
                   basRegCtrlEx::GetAppSettingLong("dtchk", flagOf(kind), 1) != 0) {
    for (const CheckSetting& setting : all(kind)) {
        if (!(setting.codes >> code & 1)) continue;
        m_values[setting.name] =
            m_isStandard && setting.isFixed
                ? setting.value
                : basRegCtrlEx::GetAppSettingLong(section(kind), setting.name, setting.value);
    }
}

int CheckSettings::number(const char* name) const {
    const auto found = m_values.find(name);
    return found == m_values.end() ? 0 : found->second;
}

bool CheckSettings::isAnyOn(const char* names) const {
    const auto [known, isNew] = m_lists.try_emplace(names, false);
    if (isNew)
        known->second = std::ranges::any_of(QByteArray(names).split(' '), [this](const QByteArray& name) {
            return name == "*" || isOn(name.constData());
        });
    return known->second;
}
