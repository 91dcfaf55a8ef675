// The choices of standards whose media can be made: a test that holds for all of them has a row for each.
#pragma once

#include "Standards.h"

// Adds the column "setting", a choice's number, and the rows: of those that have documents, or of all.
void addDeliveryStandards(bool withBuildingWorks = false);

StandardSettings codesOf(const Standards::Setting& choice);
