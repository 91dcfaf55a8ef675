// How a thumbnail sheet is laid out: paper, cells, what stands in them. A cell holds a photo and below it its
// caption, with blanks around them. Lengths are millimetres.
#pragma once

#include "AlbumFonts.h"
#include "SheetPlan.h"
#include "mdlLX5RegView.h"

#include <QSizeF>
#include <QStringList>

struct ThumbnailPaper {
    enum Index { A3, A4, A5, B4, B5, User }; // as settings and sets store it

    int index = A4;
    bool isLandscape = false;
    double userShort = 210;
    double userLong = 297;

    QSizeF size() const; // as it lies
    static QStringList names(double userShort = 0, double userLong = 0);
    bool operator==(const ThumbnailPaper&) const = default;
};

struct ThumbnailCell {
    double photoWidth = 32.9;
    double photoHeight = 24.9;
    double commentHeight = 51.6;
    double blankWidth = 2;  // left and right of the photo
    double blankHeight = 2; // above the photo, between both, below the caption

    static constexpr double Least = 10; // of a cell and of a photo
    // The largest square photo that leaves room for blanks and, below it, a caption.
    static ThumbnailCell proposal(const QSizeF& cell);
    // All of it smaller, where it needs more room than there is.
    ThumbnailCell fittedInto(const QSizeF& cell) const;
    bool operator==(const ThumbnailCell&) const = default;
};

struct ThumbnailLine {
    bool isPrinted;
    double width;
    unsigned color = 0;
    bool operator==(const ThumbnailLine&) const = default;
};

struct ThumbnailStyle {
    ThumbnailPaper paper;
    int columns = 5;
    int rows = 3;
    double marginLeft = 12.7, marginTop = 12.7, marginRight = 12.7, marginBottom = 12.7;
    ThumbnailCell cell;
    int dispMode = 0; // as of the slots of albums
    int align = 0;
    bool closeBlank = true; // items without a text leave no line
    ThumbnailLine pageLine{true, 0.3};
    ThumbnailLine photoLine{false, 0.2};
    QList<CFont> fonts = QList<CFont>(AlbumFonts::count()); // of the same items as those of albums
    QList<mdlLX5RegView::CommentItem> comments = defaultComments();

    static ThumbnailStyle load();
    // The cells' size goes with them.
    void save(const SheetStyle& sheet) const;
    static QList<mdlLX5RegView::CommentItem> defaultComments();

    // What a binding margin leaves of the paper; and a cell of it, from which the shift of the print's
    // beginning takes room, too.
    QSizeF sizeBesideBinding(const SheetStyle& sheet) const;
    QSizeF cellSize(const SheetStyle& sheet = {}) const;
};

// A style under a name of its own, with the distances of header and footer: a file that every user of the
// install folder can choose.
struct ThumbnailSet {
    QString name;
    ThumbnailStyle style;
    double headerPosition = 10;
    double footerPosition = 10;

    QByteArray toFile() const;
    // The parts of a style that sets don't hold stay as they are. Throws when the file isn't a whole set.
    static ThumbnailSet fromFile(const QByteArray& content, const ThumbnailStyle& before);
};
