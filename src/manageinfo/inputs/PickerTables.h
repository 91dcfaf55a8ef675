// What the code pickers walk through: their windows, and the levels of their masters.
#pragma once

#include <QList>
#include <QString>

// A table of codes below a code of the level before it. Its rows carry the codes of all levels above.
struct PickerLevel {
    QString table, name, code; // with the columns of name and code
    int digits;                // of its part in a whole code
    int width;                 // of its list, in twips
    QString label = {};
    bool sorted = true; // by code; else as the master has them
};

struct PickerTable {
    QString caption;
    QString hint;
    int height; // of the lists, in twips
    bool showsCodes;
    QString noName;    // stands for an entry without one, where codes aren't shown
    bool endsAnywhere; // a word without words below it can be chosen too
    QList<PickerLevel> levels;
};

namespace PickerTables {

const PickerTable& orderers();
const PickerTable& agricultureOrderers();
const PickerTable& addresses();
const PickerTable& engagementFields();
const PickerTable& agricultureFields();
const PickerTable& engagementKeywords();
const PickerTable& agricultureKeywords();
const PickerTable& routes();
const PickerTable& workTypes();

} // namespace PickerTables
