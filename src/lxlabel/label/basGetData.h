// The texts of a job that a label can show: four groups of items, each with the names by which the user
// chooses it. Labels of works and of engagements call some of them differently.
#pragma once

#include "LabelData.h"

#include <QStringList>

namespace basGetData {

enum ShowType { Works = 1, Engagement = 2 };
enum Source { Job, Parties, DiskLabel, Reserve, SourceCount };

QStringList GetSourceNames(int showType);
QStringList GetItemNames(int showType, int shNo); // by their numbers

// What the label shows; empty for an item that doesn't exist. Addresses count from row 1.
QString GetDataText(const LabelData& data, int shNo, int dtNo, int startRow, int page);

} // namespace basGetData
