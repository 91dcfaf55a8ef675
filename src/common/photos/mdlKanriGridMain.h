// The management values of a photo in their two forms, and the ways between them: a table of items with a
// design and a measured value each, and a text with a line for each row, such as "幅 = 1.005(1.000)". The
// user's options say how the lines look.
#pragma once

#include "PicInfo3.h"
#include "RichText.h"

class Database;

namespace mdlKanriGridMain {

// What the user chose for the text of a table, as it is now.
struct Style {
    Style();

    int order; // of the values and their parentheses
    int decimals;
    bool hasTitles;
    bool hasParentheses;

    bool isMeasuredFirst() const { return order == 2 || order == 3; }
    // "item = (first) second" instead of "item = first (second)"
    bool isFirstInParentheses() const { return order == 1 || order == 3; }
};

// Whether the measured value comes before the design value, in lines and in grids.
bool IsMeasuredFirst();

// Whether there is anything but blanks.
bool HasGridText(const QList<PicInfo3KanriRow>& rows);
bool HasRichText(const QString& text);
// Whether a text holds only line breaks and tabs.
bool IsBlankText(const QString& text);

// The number of decimals that a number needs, at most 9; -1 for any other text.
int CountDecimals(const QString& text);

// A value as the table shows it: a number with as many decimals as the user chose.
QString FormatValue(const QString& text);

QString ConvertGridToText(const KanriTable& table);
// The same text, each part in the font of its column.
QString ConvertGridToRTF(const KanriTable& table);
QList<RichText::Piece> ConvertGridToPieces(const KanriTable& table, const Style& style = {});
// The values stay as written. Empty lines give empty rows.
QList<PicInfo3KanriRow> ConvertTextToGrid(const QString& text);

// Whether a photo's text, or the table that stands for a blank one, shows fewer digits than were typed into
// the table: the user chose the decimals for all jobs. And what tells him.
bool LosesDigits(const QString& text, const QList<PicInfo3KanriRow>& rows);
QString DigitsNotice();

// The text of a stored table, empty when there is none; the thumbnail sheets have fonts of their own.
QString MakeKanriGridText(const Database& job, int tableId);
QString MakeKanriGridRTF(const Database& job, int tableId, bool thumbnail);
// What is delivered of a photo's values: its text or, without one, its table.
QString DeliveredValues(const Database& job, const QString& text, int tableId);

} // namespace mdlKanriGridMain
