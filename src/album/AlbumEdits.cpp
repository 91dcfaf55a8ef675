/*
 * Changes the list of an album's slots in place or builds a new one from it. Slot numbers count
 * from 1, list places from 0. Taking and moving first turn numbers into marks, which pull the
 * drawings of a photo along; a move is a take followed by an insert, so the rules of both hold for
 * it. PageTop marks the slot that begins a page: when blank slots go it passes to what follows
 * them, and new blank slots take it over.
 */
#include "AlbumEdits.h"

#include <QHash>

#include <algorithm>
#include <utility>

namespace AlbumEdits {

// Whether a slot (from 0) is one of these, or a drawing of a photo among them. No drawing leaves its photo.
static QList<bool> marked(const Slots& all, const QList<int>& numbers) {
    QList<bool> marks(all.size());
    for (const int number : numbers)
        if (number >= 1 && number <= all.size()) marks[number - 1] = !all[number - 1].isDrawing();
    // Front to back, so that a mark runs on through several drawings. With a photo and two
    // drawings, number 1 marks all three, while number 2 alone marks none.
    for (qsizetype i = 1; i < all.size(); ++i)
        if (all[i].isDrawing() && all[i].PicInfoID == all[i - 1].PicInfoID && marks[i - 1]) marks[i] = true;
    return marks;
}

Slots take(Slots& all, const QList<int>& numbers) {
    const QList<bool> marks = marked(all, numbers);
    Slots taken, left;
    left.reserve(all.size());
    qsizetype head = -1; // among those taken: a blank slot that began a page, and more blank ones at most
    for (qsizetype i = 0; i < all.size(); ++i) {
        if (marks[i]) {
            if (!all[i].isBlank())
                head = -1;
            else if (all[i].PageTop)
                head = taken.size();
            taken << all[i];
            continue;
        }
        left << all[i];
        // For a blank slot that begins a page, another blank and then a photo, taking the first
        // two makes the photo begin the page.
        if (head >= 0) left.last().PageTop = std::exchange(taken[head].PageTop, false);
        head = -1;
    }
    all = left;
    return taken;
}

void insert(Slots& all, int number, Side side, const Slots& more) {
    QSet<std::pair<int, int>> known;
    for (const CLayoutPic& slot : std::as_const(all))
        known.insert({slot.PicInfoID, slot.SubID});
    qsizetype place = std::clamp<qsizetype>(number - 1, 0, all.size());
    if (side == Side::After && place < all.size()) ++place;
    while (place < all.size() && all[place].isDrawing()) // those belong to the photo before
        ++place;
    Slots result = all.first(place);
    for (const CLayoutPic& slot : more)
        if (slot.isBlank() || !known.contains({slot.PicInfoID, slot.SubID})) result << slot;
    all = result + all.sliced(place);
}

bool move(Slots& all, const QList<int>& numbers, int target) {
    if (numbers.isEmpty() || target < 1 || target > all.size() || all[target - 1].isDrawing()) return false;
    const QList<bool> marks = marked(all, numbers);
    if (marks[target - 1] || !marks.contains(true)) return false;
    // Slots before the target that leave make its number smaller. Of A B C D, moving 1 to 3 leaves
    // B C D with C as number 2, and A goes behind it: B C A D. Moving 4 to 2 gives A D B C.
    const auto before = std::count(marks.begin(), marks.begin() + target, true);
    const Side side = numbers.first() < target ? Side::After : Side::Before;
    const Slots moved = take(all, numbers);
    insert(all, int(target - before), side, moved);
    return true;
}

bool leavesSome(const Slots& all, const QList<int>& numbers) {
    const QList<bool> marks = marked(all, numbers);
    for (qsizetype i = 0; i < all.size(); ++i)
        if (!marks[i] && !all[i].isDrawing()) return true;
    return false;
}

void insertBlanks(Slots& all, const QList<int>& numbers) {
    if (numbers.isEmpty() || numbers.first() > all.size()) return;
    // A reference into the list: insert() replaces the list, so it comes after the last use.
    CLayoutPic& like = all[numbers.first() - 1];
    CLayoutPic blank;
    static_cast<SlotStyles&>(blank) = like;
    const SlotStyles usual = SlotStyles::ofSettings(); // there is no figure to frame
    blank.FigureBorderStyle = usual.FigureBorderStyle;
    blank.FigureBorderWidth = usual.FigureBorderWidth;
    blank.FigureBorderColor = usual.FigureBorderColor;
    blank.CommentMode = 0;
    Slots blanks(numbers.size(), blank);
    // A drawing keeps the page head, since insert() then puts the blank slots behind it.
    if (!like.isDrawing()) blanks.first().PageTop = std::exchange(like.PageTop, false);
    insert(all, numbers.first(), Side::Before, blanks);
}

void removeBlanks(Slots& all, const QList<int>& numbers) {
    QList<int> blanks;
    for (const int number : numbers)
        if (number >= 1 && number <= all.size() && all[number - 1].isBlank()) blanks << number;
    take(all, blanks);
}

void followNumbers(Slots& all, const QHash<int, int>& numbers) {
    // Photos that the table doesn't name keep their number. Slots are renumbered once, from their
    // old number, so two photos may swap theirs.
    const auto now = [&](const CLayoutPic& slot) { return numbers.value(slot.PicInfoID, slot.PicInfoID); };
    all.removeIf([&](const CLayoutPic& slot) { return !slot.isBlank() && now(slot) == 0; });
    for (CLayoutPic& slot : all)
        slot.PicInfoID = slot.isBlank() ? 0 : now(slot);
}

Slots withThoseBefore(const Slots& all, const Slots& before, const QSet<int>& photos) {
    if (photos.isEmpty()) return all;
    QHash<int, qsizetype> ends; // of photos with their drawings
    for (qsizetype i = 0; i < all.size(); ++i)
        if (!all[i].isBlank()) ends[all[i].PicInfoID] = i + 1;
    QHash<qsizetype, Slots> more; // by the place that they come to
    // How far the walk through the old order has come in all. A photo that is still there sets it
    // right behind that photo's last slot; a blank one moves it on when a blank stands there too.
    // With A X B before, B A now and X asked for, A gives place 2 and the result is B A X.
    qsizetype place = 0;
    for (const CLayoutPic& slot : before) {
        if (slot.isBlank())
            place += place < all.size() && all[place].isBlank();
        else if (const auto end = ends.constFind(slot.PicInfoID); end != ends.constEnd())
            place = *end;
        else if (photos.contains(slot.PicInfoID))
            more[place] << slot;
    }
    Slots result = more.value(0);
    for (qsizetype i = 0; i < all.size(); ++i)
        result << all[i] << more.value(i + 1);
    return result;
}

Slots reordered(const Slots& all, const Slots& photos, bool keepsBlanks) {
    QHash<std::pair<int, int>, CLayoutPic> known;
    QHash<int, Slots> followers; // blank slots by the photo before them; 0: before all photos
    int last = 0;
    for (const CLayoutPic& slot : all) {
        if (slot.isBlank()) {
            if (keepsBlanks) followers[last] << slot;
            continue;
        }
        last = slot.PicInfoID;
        known.insert({slot.PicInfoID, slot.SubID}, slot);
    }

    Slots result = followers.value(0);
    for (qsizetype i = 0; i < photos.size(); ++i) {
        const CLayoutPic& photo = photos[i];
        // The old slot gives look and page head; files, rotation and, unless CommentMode is 0, the
        // caption's text come from the new list.
        CLayoutPic slot = known.value({photo.PicInfoID, photo.SubID}, photo);
        slot.PhotoFile = photo.PhotoFile;
        slot.FigureFile = photo.FigureFile;
        slot.Rotate = photo.Rotate;
        if (slot.CommentMode != 0) slot.CommentRTF = photo.CommentRTF;
        result << slot;
        // Waits for the last slot of the photo, so its blank ones don't part it from its drawings.
        // The slots of one photo must stand together in photos, or its blank ones would be put in
        // again.
        const bool endsPhoto = i + 1 == photos.size() || photos[i + 1].PicInfoID != photo.PicInfoID;
        if (endsPhoto) result << followers.value(photo.PicInfoID);
    }
    return result;
}

} // namespace AlbumEdits
