/*
 * Holds a fixed table of papers and answers from it by number. The name and the size are both
 * looked up through find(), while papers() gives out the whole table. Nothing here changes at run
 * time, so the span stays valid as long as the program runs.
 */
#include "basGetPaperSize.h"

#include <algorithm>

// The sides are stored short before long, even where the name has the longer one first, as with 4
// and 35. An inch counts 1440 twips and a millimetre 56.7: 8 1/2 inches give 12240, and 210 mm
// give 11907.
static constexpr basGetPaperSize::Paper table[] = {
    {1, u"レター、8 1/2 x 11 インチ", 12240, 15840},
    {2, u"レター スモール、8 1/2 x 11 インチ", 12240, 15840},
    {3, u"タブロイド、11 x 17 インチ", 15840, 24480},
    {4, u"レジャー、17 x 11 インチ", 15840, 24480},
    {5, u"リーガル、8 1/2 x 14 インチ", 12240, 20160},
    {6, u"ステートメント、5 1/2 x 8 1/2 インチ", 7920, 12240},
    {7, u"エグゼクティブ、7 1/2 x 10 1/2 インチ", 10800, 15120},
    {8, u"A3、297 x 420 mm", 16840, 23814},
    {9, u"A4、210 x 297 mm", 11907, 16840},
    {10, u"A4 Small、210 x 297 mm", 11907, 16840},
    {11, u"A5、148 x 210 mm", 8392, 11907},
    {12, u"B4、257 x 364 mm", 14572, 20639},
    {13, u"B5、182 x 257 mm", 10319, 14572},
    {14, u"フォリオ、8 1/2 x 13 インチ", 12240, 18720},
    {15, u"クォート、215 x 275 mm", 12191, 15593},
    {16, u"10 x 14 インチ", 14400, 20160},
    {17, u"11 x 17 インチ", 15840, 24480},
    {18, u"ノート、8 1/2 x 11 インチ", 12240, 15840},
    {19, u"封筒 #9、3 7/8 x 8 7/8 インチ", 5580, 12780},
    {20, u"封筒 #10、4 1/8 x 9 1/2 インチ", 5940, 13680},
    {21, u"封筒 #11、4 1/2 x 10 3/8 インチ", 6480, 14940},
    {22, u"封筒 #12、4 1/2 x 11 インチ", 6480, 15840},
    {23, u"封筒 #14、5 x 11 1/2 インチ", 7200, 16560},
    {24, u"C サイズ シート", 0, 0},
    {25, u"D サイズ シート", 0, 0},
    {26, u"E サイズ シート", 0, 0},
    {27, u"封筒 DL、110 x 220 mm", 6237, 12474},
    {28, u"封筒 C3、324 x 458 mm", 18371, 25969},
    {29, u"封筒 C4、229 x 324 mm", 12984, 18371},
    {30, u"封筒 C5、162 x 229 mm", 9185, 12984},
    {31, u"封筒 C6、114 x 162 mm", 6464, 9185},
    {32, u"封筒 C65、114 x 229 mm", 6464, 12984},
    {33, u"封筒 B4、250 x 353 mm", 14175, 20015},
    {34, u"封筒 B5、176 x 250 mm", 9979, 14175},
    {35, u"封筒 B6、176 x 125 mm", 7088, 9979},
    {36, u"封筒、110 x 230 mm", 6237, 13041},
    {37, u"封筒 Monarch、3 7/8 x 7 1/2 インチ", 5580, 10800},
    {38, u"封筒、3 5/8 x 6 1/2 インチ", 5220, 9360},
    {39, u"U.S. スタンダード ファンフォールド、14 7/8 x 11 インチ", 15840, 21420},
    {40, u"ドイツ スタンダード ファンフォールド、8 1/2 x 12 インチ", 12240, 17280},
    {41, u"ドイツ リーガル ファンフォールド、8 1/2 x 13 インチ", 12240, 18720},
    {42, u"ユーザー設定", 0, 0},
};

static const basGetPaperSize::Paper* find(int number) {
    // Goes by the number and not by the position, so a row may be added anywhere.
    const auto* found = std::ranges::find(table, number, &basGetPaperSize::Paper::number);
    return found == std::end(table) ? nullptr : found;
}

std::span<const basGetPaperSize::Paper> basGetPaperSize::papers() {
    return table;
}

QString basGetPaperSize::GetPaperName(int paperNumber) {
    const Paper* paper = find(paperNumber);
    return paper ? paper->name.toString() : QString();
}

CSize basGetPaperSize::GetPaperSize(int paperNumber, int orientation) {
    const Paper* paper = find(paperNumber);
    // An unknown number gives the same 0 × 0 as the rows with two zeros, so callers have a single
    // case to check.
    if (!paper) return {};
    if (orientation == 0) return {paper->shortSide, paper->longSide};
    // Paper 9 lying across gives 16840 × 11907.
    return {paper->longSide, paper->shortSide};
}
