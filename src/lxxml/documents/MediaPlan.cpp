/*
 * Hands out photos in their order to numbered media, going on to the next medium as soon as one
 * photo does not fit.
 */
#include "MediaPlan.h"

MediaPlan MediaPlan::make(const QList<QList<qint64>>& photos, const MediaCapacity& capacity) {
    MediaPlan plan;
    plan.last = capacity.firstNumber;
    plan.numbers.reserve(photos.size());
    qint64 room = capacity.first - capacity.reserved;
    for (const QList<qint64>& files : photos) {
        qint64 size = 0;
        for (const qint64 length : files)
            size += capacity.space.of(length);
        // With 100 bytes left, a photo of 100 stays; one of 101 must fit a fresh medium, or the
        // plan ends.
        if (size > room) {
            room = capacity.further - capacity.reserved;
            if (size > room) {
                plan.tooBig = int(plan.numbers.size());
                return plan;
            }
            ++plan.last;
        }
        room -= size;
        plan.numbers << plan.last;
    }
    return plan;
}
