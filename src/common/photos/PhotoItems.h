// The items of a photo, described once: what holds them, how they are called, which characters and how many
// bytes they may take, and the numbers by which views, settings and print styles know them.
#pragma once

#include <QString>

#include <span>

namespace LXMSTED8 {
enum class WordList;
}

// The numbers are those of the caption items that settings store: a new one stands last.
enum class PhotoItem {
    SerialNo,
    PicFileName,
    PicFileNameJP,
    MediaNo,
    PicFileMIME,
    PicFileNote,
    Folder1,
    Folder2,
    Folder3,
    Folder4,
    Folder5,
    PicFileTitle,
    FolderNote,
    DraFileName,
    DraFileNameJP,
    DraFileTitle,
    DraFileMIME,
    DraFileNote,
    Place,
    ShootDate,
    ShootNote,
    KanriText,
    KanriNote,
    StateNote,
    ContractorNote,
    PicInfoNote,
    KeyFlags,
    PresentFlags,
    OldFlag,
    OldFilmNo,
    OldKomaNo,
    OldOrderNote,
};

// What a text may be under the job's photo standard: a mode of the string conversion and a byte limit.
struct TextRule {
    int mode = 0;
    int limit = 0; // 0: none
};

struct PhotoItemInfo {
    PhotoItem item;
    const char16_t* caption;
    const char* column;    // of tPicInfo (of tPicInfoDra for the drawing items); of the note table for notes
    const char* rtfColumn; // its rich-text twin, or empty
    const char* noteTable; // holds the text one row a line, or empty
    // The numbers by which settings know it. They never change.
    int viewId;     // in lists and panes of photos, or in the pane of drawings; -1: in none
    int fontNumber; // of its fonts in captions; KanriTables has 28 to 30, extra ones begin with 51
    int captionTag; // below pictures and in pop-ups; 0: not offered there
    TextRule first; // under the first photo standard (code 1)
    TextRule older; // under codes 2 to 4 and 10
    TextRule newer; // under all others, and without one
    LXMSTED8::WordList words = {}; // the list of words that are offered for it, if any
    bool isWordLine = false;       // a picked word is a further line; else it takes the text's place

    constexpr int number() const { return int(item); }
    bool hasWords() const { return words != LXMSTED8::WordList(); }
    QString captionText() const { return QString::fromUtf16(caption); }
    constexpr bool isTick() const { return item == PhotoItem::KeyFlags || item == PhotoItem::PresentFlags; }
    constexpr bool isDrawingItem() const {
        return item >= PhotoItem::DraFileName && item <= PhotoItem::DraFileNote;
    }
    TextRule rule(int photoCode) const;
};

namespace PhotoItems {

std::span<const PhotoItemInfo> all();
const PhotoItemInfo& info(PhotoItem item);
// Null when no item has the number.
const PhotoItemInfo* ofCaptionTag(int tag);

} // namespace PhotoItems
