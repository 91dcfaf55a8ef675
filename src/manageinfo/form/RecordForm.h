// The form of a job's record as data: one row for each field, in the order in which the record is read. The
// editor lays out, loads, filters, converts, explains, focuses, checks and saves from it. A new standard is
// new rows.
#pragma once

#include "Codes.h"
#include "InputHost.h"

#include <QStringView>

#include <array>
#include <span>

struct Field {
    enum Kind {
        // Layout: a page begins, a heading on it.
        Page,
        Heading,

        Text,
        FixedText, // filled by its button only
        Count,     // a text with a number, at the right edge
        Price,
        Lines,    // one text, wrapped
        Reserve,  // a list of lines
        Choice,   // a text with candidates
        Year,     // candidates around the present one
        List,     // one of the choices
        Position, // the same, stored as its number
        Date,
        Hidden, // kept, and filled with the orderer

        Orderer,
        Mail,
        Addresses,
        WorkTypes,
        FieldCodes,
        Keywords,
        Boundary,
        Routes,
        // Of the routes in forms that show less of them: the first one's name, or the codes and names of all;
        // the first pair of stations and of distance marks.
        FirstRoute,
        RouteNames,
        Stations,
        DistanceMarks,
        Part, // a control within the field above, whose standards hold
    };
    enum Keys { AnyKeys, Digits, Number };
    enum Aid { NoAid, ProjectNumber, WorkKinds, FillIn };

    Kind kind = Text;
    Codes standards = allCodes; // that have the row
    const char* name = "";      // of the control
    QStringView caption = u"";
    Codes required = 0; // by which standards for delivery
    // Of tManageInfo; further ones, separated by blanks, take a copy. Lists name their table.
    const char* column = "";
    const char* items = ""; // the numbers by which findings of the check name it

    Keys keys = AnyKeys;
    bool latin = false;              // typed without the input method
    int mode = 0;                    // of the conversion to the standard's characters
    int limit = 0;                   // bytes
    int typed = 0;                   // bytes that can be typed, where that differs
    std::array<TextRule, 2> cells{}; // the same for the columns of a list
    bool isFixed = false;            // a list that can't grow
    Codes longKilometres = 0;        // standards that give them four digits
    QStringView initial = u"";
    bool neverEmpty = false; // takes the initial text instead

    QStringView choices = u""; // separated by bars
    const char* words = "";    // candidates in the form's master, to which typed ones are added
    const char* codes = "";    // candidates in the master of codes

    Aid aid = NoAid;
    const char* button = "";
    QStringView buttonCaption = u"";
    QStringView fillIn = u"";
    QStringView note = u"";
    bool staysOpen = false; // in jobs whose record belongs to another system
};

// The text that explains a field while it has the focus; the first one that fits holds.
struct Help {
    Codes standards;
    const char* name;
    QStringView text;
};

struct RecordForm {
    enum Job { Works, Engagement };

    Job job;
    QStringView caption;
    std::span<const Field> fields;
    std::span<const Help> helps{};
    Master words{};
    Master codes{};
    Codes agriculture = 0;         // standards with the agriculture ministry's codes
    Codes voluntaryPlace = 0;      // those that don't require the boundary
    bool placeByUnits = false;     // its boxes are explained one by one
    bool placeInNortheast = false; // other places are asked about
};

const RecordForm& worksForm();
const RecordForm& olderWorksForm();
const RecordForm& photoWorksForm();
const RecordForm& engagementForm();
const RecordForm& olderEngagementForm();

// For the fields that a form's own texts don't explain.
std::span<const Help> sharedHelps();
// Of a box of the boundary's coordinates (txtPlaceDEDo ...).
enum class BoundaryHelp { Whole, ByUnits, WithNoArea };
QString boundaryHelp(const QString& name, BoundaryHelp kind);
