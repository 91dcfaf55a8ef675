// An album in memory, the printed ledger of a job's photos: pages in their order, each with a layout and its
// slots. A slot shows a photo, one of its drawings, or nothing. Plain values: whoever edits an album changes
// them and has the pages filled anew (mdlAlbumMain::FillPages).
#pragma once

#include <QList>
#include <QString>

#include <optional>

enum class Looks { Lines, Frames, Fit }; // which are chosen together

// Widths and distances are in thousandths of a millimetre, colours have red in the lowest byte. New slots
// look as the settings say (SlotStyles::ofSettings); these are the program's own defaults.
struct SlotStyles {
    int DispMode = 0;    // the picture fits into its box (0), fills it and is cropped (1), is stretched (2)
    int BorderStyle = 0; // frames: 0 none
    int BorderWidth = 300;
    int BorderColor = 0x808080;
    int CommentBorderStyle = 0;
    int CommentBorderWidth = 300;
    int CommentBorderColor = 0x808080;
    int FigureBorderStyle = 0;
    int FigureBorderWidth = 300;
    int FigureBorderColor = 0x808080;
    int RowInterval = 9000; // between the lines of the caption; 0: as its letters need
    int RuledStyle = -3;    // lines under them: 0 none, -1 solid, -2 to -4 dashes, each longer
    int RuledWidth = 300;
    int RuledColor = 0x808080;

    static SlotStyles ofSettings();
    void saveAsSettings(Looks looks) const; // throws
    void take(Looks looks, const SlotStyles& from);
    bool operator==(const SlotStyles&) const = default;
};

// Where each of them is kept.
struct SlotStyle {
    const char* column;  // of the job's slots
    const char* setting; // what new slots have
    int SlotStyles::*member;
    Looks looks;
};
inline constexpr SlotStyle slotStyles[] = {
    {"DispMode", "AlbumDispMode", &SlotStyles::DispMode, Looks::Fit},
    {"BorderStyle", "AlbumBorderStyle", &SlotStyles::BorderStyle, Looks::Frames},
    {"BorderWidth", "AlbumBorderWidth", &SlotStyles::BorderWidth, Looks::Frames},
    {"BorderColor", "AlbumBorderColor", &SlotStyles::BorderColor, Looks::Frames},
    {"CommentBorderStyle", "AlbumBorderStyleCmt", &SlotStyles::CommentBorderStyle, Looks::Frames},
    {"CommentBorderWidth", "AlbumBorderWidthCmt", &SlotStyles::CommentBorderWidth, Looks::Frames},
    {"CommentBorderColor", "AlbumBorderColorCmt", &SlotStyles::CommentBorderColor, Looks::Frames},
    {"FigureBorderStyle", "AlbumBorderStyleFig", &SlotStyles::FigureBorderStyle, Looks::Frames},
    {"FigureBorderWidth", "AlbumBorderWidthFig", &SlotStyles::FigureBorderWidth, Looks::Frames},
    {"FigureBorderColor", "AlbumBorderColorFig", &SlotStyles::FigureBorderColor, Looks::Frames},
    {"RowInterval", "AlbumRowInterval", &SlotStyles::RowInterval, Looks::Lines},
    {"RuledStyle", "AlbumRuledStyle", &SlotStyles::RuledStyle, Looks::Lines},
    {"RuledWidth", "AlbumRuledWidth", &SlotStyles::RuledWidth, Looks::Lines},
    {"RuledColor", "AlbumRuledColor", &SlotStyles::RuledColor, Looks::Lines},
};

struct CLayoutPic : SlotStyles {
    int PicInfoID = 0;    // 0: a blank slot
    int SubID = 0;        // 0 the photo itself, n its drawing n
    QString PhotoFile;    // full paths; empty when there is none
    QString FigureFile;   // the small figure beside the photo
    int Rotate = 0;       // quarter turns, clockwise
    bool Visible = true;  // kept for others
    bool PageTop = false; // begins a new page
    int CommentMode = 1;  // 0: the caption is the user's own; else it follows the photo's information
    QString CommentRTF;

    bool isBlank() const { return PicInfoID == 0; }
    bool isPhoto() const { return PicInfoID != 0 && SubID == 0; }
    bool isDrawing() const { return PicInfoID != 0 && SubID != 0; }
    bool shows(int photo, int drawing) const { return PicInfoID == photo && SubID == drawing; }
    bool operator==(const CLayoutPic&) const = default;
};

// The layout of a page, as PageLayouts knows it.
struct LayoutChoice {
    int LayoutID = 3;
    QString LayoutName;

    static LayoutChoice ofSettings(); // that of new pages
    bool operator==(const LayoutChoice&) const = default;
};

struct CLayout2 : LayoutChoice {
    bool BlankPage = false; // stays empty
    QList<CLayoutPic> LayoutPics;

    // At the place (from 0), or at the end without one. False when the photo or drawing stands on this page.
    bool add(const CLayoutPic& slot, std::optional<qsizetype> place = {});
    bool operator==(const CLayout2&) const = default;
};

class CLayouts2 : public QList<CLayout2> {
public:
    using QList::QList;

    // More pages behind, which are empty only because the layout of one before them is missing here. They
    // are stored, and shown again where it is there.
    QList<CLayout2> emptied;

    // Page and place on it, from 0.
    struct Place {
        qsizetype page = 0;
        qsizetype slot = 0;
        bool operator==(const Place&) const = default;
    };

    // Slots are numbered from 1 through the album, blank ones and drawings included.
    int slotCount(qsizetype fromPage = 0, bool withDrawings = true) const;
    std::optional<Place> locate(int number) const;
    std::optional<int> numberOf(const Place& place) const;
    std::optional<Place> findPhoto(int photo) const; // the photo's own slot, not a drawing's
    QList<CLayoutPic> allSlots() const;
    CLayoutPic& at(const Place& place) { return (*this)[place.page].LayoutPics[place.slot]; }
    using QList::at;
};
