// Page layouts: sheets of paper with boxes for photos, their captions and their small figures. Lengths are
// twips from the sheet's upper left corner, 567 to the centimetre. They are plain values: a copy is a layout
// of its own.
#pragma once

#include <QList>
#include <QString>

struct CSize {
    int cx = 0;
    int cy = 0;

    bool operator==(const CSize&) const = default;
};

struct CPhotoPrintStyle {
    int Left = 0, Top = 0, Right = 0, Bottom = 0;

    int Width() const { return Right - Left; }
    int Height() const { return Bottom - Top; }
    void Move(int left, int top) { *this = {left, top, left + Width(), top + Height()}; }
    bool operator==(const CPhotoPrintStyle&) const = default;
};

// A caption's box tells its photo: the place of the photo's box on the page, from 1.
struct CCOMPrintStyle : CPhotoPrintStyle {
    int PhotoIndex = 1;

    bool operator==(const CCOMPrintStyle&) const = default;
};
using CBeenPrintStyle = CCOMPrintStyle; // the small figure beside a photo

struct CDesignPage {
    int PhtNum = 0, ComNum = 0,
        BeenNum = 0; // kept as files have them; the lists tell how many boxes there are
    QList<CPhotoPrintStyle> Photos;
    QList<CCOMPrintStyle> Coms;
    QList<CBeenPrintStyle> Beens;

    bool operator==(const CDesignPage&) const = default;
};

struct CDesignSheet {
    QString Name;        // the key by which albums know it: "1sht"; of the built-in ones "1" to "4"
    QString ShtName;     // what the user calls it
    int SizeNo = 9;      // as Windows numbers papers (basGetPaperSize)
    int Orientation = 0; // 1 when the paper lies across
    CSize Size{11907, 16840};
    QList<CDesignPage> DPages{CDesignPage()};

    bool operator==(const CDesignSheet&) const = default;
};

class CDesignSheets : public QList<CDesignSheet> {
public:
    using QList::QList;

    // A key that no layout has had, neither here nor with a colleague: albums may still name one that is
    // gone.
    QString CreateName() const;
    // The layout with the key; null when there is none. Other writers have "sht1" for "1sht".
    const CDesignSheet* Item(const QString& key) const;
};

namespace LayoutKey {
// The number in a user layout's key, in either form; 0 without one.
int number(const QString& key);
} // namespace LayoutKey
