/*
 * Moves slot styles between settings and slots by way of the slotStyles table, and finds slots in
 * an album. Numbers through the album are counted from the page sizes at each call, not stored, so
 * they shift when slots or pages before them change.
 */
#include "CLayouts2.h"

#include "Options.h"
#include "basRegCtrlEx.h"

#include <algorithm>

SlotStyles SlotStyles::ofSettings() {
    SlotStyles styles;
    // The program's default, already in the member, is passed along as the value to fall back on.
    for (const SlotStyle& each : slotStyles)
        styles.*each.member = basRegCtrlEx::GetAppSettingLong("Options", each.setting, styles.*each.member);
    return styles;
}

void SlotStyles::saveAsSettings(Looks looks) const {
    for (const SlotStyle& each : slotStyles)
        if (each.looks == looks) basRegCtrlEx::SaveAppSetting("Options", each.setting, this->*each.member);
}

void SlotStyles::take(Looks looks, const SlotStyles& from) {
    // Looks::Fit, for example, copies DispMode and leaves frames and lines as they are.
    for (const SlotStyle& each : slotStyles)
        if (each.looks == looks) this->*each.member = from.*each.member;
}

LayoutChoice LayoutChoice::ofSettings() {
    return {Options::value(Option::LayoutID), Options::text(Option::LayoutName)};
}

bool CLayout2::add(const CLayoutPic& slot, std::optional<qsizetype> place) {
    const auto same = [&](const CLayoutPic& other) { return other.shows(slot.PicInfoID, slot.SubID); };
    // Blank slots may repeat on a page; a photo and its drawings differ by SubID, so they can
    // stand together.
    if (!slot.isBlank() && std::ranges::any_of(LayoutPics, same)) return false;
    // A place past the end means the end: 9 on a page of 4 slots becomes 4.
    LayoutPics.insert(std::min(place.value_or(LayoutPics.size()), LayoutPics.size()), slot);
    return true;
}

int CLayouts2::slotCount(qsizetype fromPage, bool withDrawings) const {
    qsizetype count = 0;
    for (qsizetype page = fromPage; page < size(); ++page) {
        const QList<CLayoutPic>& slots_ = at(page).LayoutPics;
        count += withDrawings ? slots_.size()
                              : std::ranges::count_if(slots_, [](const auto& s) { return !s.isDrawing(); });
    }
    return int(count);
}

std::optional<CLayouts2::Place> CLayouts2::locate(int number) const {
    if (number < 1) return {};
    // With pages of 3 and 2 slots, number 5 starts as 4, less 3 is 1: the second slot of the
    // second page.
    qsizetype slot = number - 1;
    for (qsizetype page = 0; page < size(); ++page) {
        if (slot < at(page).LayoutPics.size()) return Place{page, slot};
        slot -= at(page).LayoutPics.size();
    }
    return {};
}

std::optional<int> CLayouts2::numberOf(const Place& place) const {
    if (place.page < 0 || place.page >= size()) return {};
    if (place.slot < 0 || place.slot >= at(place.page).LayoutPics.size()) return {};
    // The reverse of locate: 5 slots in all less 2 from this page on, plus 1 plus 1, is 5 again.
    return slotCount() - slotCount(place.page) + int(place.slot) + 1;
}

std::optional<CLayouts2::Place> CLayouts2::findPhoto(int photo) const {
    // Blank slots have the photo number 0 and would match it.
    if (photo <= 0) return {};
    for (qsizetype page = 0; page < size(); ++page)
        for (qsizetype slot = 0; slot < at(page).LayoutPics.size(); ++slot)
            if (at(page).LayoutPics[slot].shows(photo, 0)) return Place{page, slot};
    return {};
}

QList<CLayoutPic> CLayouts2::allSlots() const {
    QList<CLayoutPic> all;
    all.reserve(slotCount());
    for (const CLayout2& page : *this)
        all << page.LayoutPics;
    return all;
}
