// Labels for discs and their cases: sheets with the objects on them, and the texts of a job that fill them.
// They are plain values: a copy is a label of its own. Lengths are twips from the sheet's upper left corner,
// colours have red in their lowest byte.
#pragma once

#include "CDesignSheets.h"
#include "CFont.h"
#include "LabelData.h"
#include "LabelPicture.h"

#include <QList>
#include <QPoint>

// --- what lies on a sheet ----------------------------------------------------------------------------------

struct LabelItem {
    int prt = 0;              // anything but 0: shown in the designer only
    unsigned BorderColor = 0; // of all lines, and of what fills a shape

    bool operator==(const LabelItem&) const = default;
};

struct LabelBox : LabelItem {
    int Left = 0, Top = 0, Right = 0, Bottom = 0;

    int Width() const { return Right - Left; }
    int Height() const { return Bottom - Top; }
    bool operator==(const LabelBox&) const = default;
};

// Lines are solid, dashed, dotted, dash-dot or dash-dot-dot; their widths are eighths of a millimetre.
struct LabelOutline {
    int BorderStyle = 0, BorderWidth = 1;

    bool operator==(const LabelOutline&) const = default;
};

// What fixed texts and those of the job have in common.
struct LabelTextBox : LabelBox {
    QString Text;
    bool Equal = false; // the letters are spread over the box
    int Direct = 0;     // 1: written downwards
    int Align = 0;      // three rows of left, centre and right, from above
    bool WordWrap = false;
    int RowHeight = 0;   // kept as files have it
    int BorderStyle = 0; // none, a frame, a line below: solid, dotted, double
    CFont Font{.Name = QStringLiteral("ＭＳ 明朝"), .Size = 14};

    bool operator==(const LabelTextBox&) const = default;
};

struct CLabelPrintStyle : LabelTextBox {
    bool operator==(const CLabelPrintStyle&) const = default;
};

struct CDataPrintStyle : LabelTextBox {
    int shNo = 0, dtNo = 0; // which text, as basGetData numbers them
    int StartRow = 0;       // of the addresses, from 1

    bool operator==(const CDataPrintStyle&) const = default;
};

struct CLinePrintStyle : LabelItem, LabelOutline {
    int X1 = 0, Y1 = 0, X2 = 1000, Y2 = 0;

    bool operator==(const CLinePrintStyle&) const = default;
};

struct CSquarePrintStyle : LabelBox, LabelOutline {
    static constexpr int NoOutline = 5; // a style that only these have

    int Shape = 0;   // 1: an ellipse
    int Pattern = 0; // as in Filling

    bool operator==(const CSquarePrintStyle&) const = default;
};

struct CPicPrintStyle : LabelBox {
    LabelPicture Pic;
    int PicZoom = 0;     // natural size, stretched, or as large as fits
    int BorderStyle = 0; // 1: a frame

    bool operator==(const CPicPrintStyle&) const = default;
};

// The box is that of the whole circle. The angles are radians; two equal ones make it whole.
struct CCirPrintStyle : LabelBox, LabelOutline {
    int rd = 0; // the radius
    float StAn = 0, EdAn = 0;
    int Pattern = 0; // kept as files have it

    bool operator==(const CCirPrintStyle&) const = default;
};

// --- sheets ------------------------------------------------------------------------------------------------

struct LabelPage {
    QList<CLabelPrintStyle> Labels;
    QList<CDataPrintStyle> Datas;
    QList<CLinePrintStyle> Lines;
    QList<CSquarePrintStyle> Squares;
    QList<CPicPrintStyle> Pics;
    QList<CCirPrintStyle> Cirs;

    int LblNum = 0, DtNum = 0, LinNum = 0, SquNum = 0; // kept as files have them
    // A picture below the objects, for the designer only.
    QString PicFilePath; // with backslashes
    float PicFileZoom = 100;
    int PicFileOffX = 0, PicFileOffY = 0;

    bool operator==(const LabelPage&) const = default;
};

struct LabelSheet {
    enum Kind { Disc, DiscSeal, MoSeal, CaseSeal, KindCount };
    enum PrintMode { Single, TwoUp };

    QString Name;
    QString Comment;
    int SizeNo = 9; // as Windows numbers papers (basGetPaperSize)
    CSize SIZE{11907, 16840};
    int Orientation = 0; // 1 when it lies across
    int shType = Disc;
    int PrtMode = Single;           // two-up: two labels on one paper
    int PrtPosiX = 0, PrtPosiY = 0; // how far the second one lies from the first
    QPoint Margin;                  // where the sheet begins on the paper, unless a named position says it
    QString PosName;                // of that position
    QString LastPosName; // the last one that was chosen, while the sheet has a margin of its own; in no file
    int MainShNo = 0, PageRow = 1; // kept as files have them
    int MaxPage = 1;
    QList<LabelPage> DPages{LabelPage()}; // every printed label has the look of the first one

    static QString kindName(int kind);
    bool operator==(const LabelSheet&) const = default;
};

struct LabelStyle {
    int LabelKind = 1; // when it was saved: 1 works, 2 an engagement
    LabelData data;
    QList<LabelSheet> sheets;

    // The first free name of レイアウト1, レイアウト2 …
    QString CreateName() const;
    bool SheetNameExists(const QString& name,
                         const LabelSheet* besides = nullptr) const; // in any letter case
    bool operator==(const LabelStyle&) const = default;
};
