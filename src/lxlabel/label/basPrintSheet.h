// Draws labels: on the designer's canvas, in the preview, on paper.
#pragma once

#include "LabelStyle.h"

class PagePainter;

namespace basPrintSheet {

struct Look {
    const LabelData& data;
    int page = 1;          // the number that the label tells
    bool onCanvas = false; // also what isn't printed, with outlines around texts
};

void draw(PagePainter& painter, const CPicPrintStyle& picture, const Look& look);
void draw(PagePainter& painter, const CLabelPrintStyle& label, const Look& look);
void draw(PagePainter& painter, const CDataPrintStyle& data, const Look& look);
void draw(PagePainter& painter, const CLinePrintStyle& line, const Look& look);
void draw(PagePainter& painter, const CSquarePrintStyle& square, const Look& look);
void draw(PagePainter& painter, const CCirPrintStyle& arc, const Look& look);

// The whole label, from the painter's origin. Its kinds of objects lie in the order above.
void DrawLabelPage(PagePainter& painter, const LabelSheet& sheet, const Look& look);

// How many labels there are to print.
int GetPageCount(const LabelData& data);

} // namespace basPrintSheet
