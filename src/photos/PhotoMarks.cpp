/*
 * Turns the flags of a photo record into small pixmaps for the lists and a short suffix for file
 * names. A Mark serves as the index both into the table of icons and meanings and into the cache
 * of pixmaps made from it.
 */
#include "PhotoMarks.h"

#include "Icons.h"
#include "PicFiles.h"

#include <array>

struct MarkInfo {
    const char* icon;
    const char* meaning;
};
// In the order of the enum Mark: an entry added to only one of them would shift the meaning of
// those behind it.
static constexpr MarkInfo marks[] = {
    {"mark-key", "代表写真"},      {"mark-submitted", "提出頻度写真"}, {"mark-drawing", "参考図あり"},
    {"mark-link", "タヴレロ連携"}, {"error", "データチェックエラー"},  {"mark-checked", "チェック済"},
    {"mark-failed", "不合格"},
};

QPixmap PhotoMarks::picture(Mark mark) {
    static std::array<QPixmap, std::size(marks)> pictures;
    QPixmap& picture = pictures[mark];
    if (picture.isNull()) picture = Icons::get(marks[mark].icon).pixmap(14, 14);
    return picture;
}

QString PhotoMarks::meaning(Mark mark) {
    return marks[mark].meaning;
}

QList<QPixmap> PhotoMarks::of(const PicFile& photo) {
    QList<QPixmap> pictures;
    // At most one of these two is shown, ahead of the other marks.
    if (photo.Viewflag == 1) pictures << picture(Checked);
    if (photo.Viewflag == 2) pictures << picture(Failed);
    if (photo.KeyFlags) pictures << picture(Representative);
    if (photo.PresentFlags) pictures << picture(Submitted);
    if (photo.DraEnabled) pictures << picture(HasDrawing);
    if (photo.TmkLinkData) pictures << picture(Linked);
    return pictures;
}

QString PhotoMarks::checkText(const PicFile& photo) {
    return photo.Viewflag == 1 ? "(済)" : photo.Viewflag == 2 ? "(不)" : QString();
}
