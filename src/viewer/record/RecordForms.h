// The record of a medium's works or engagement, as forms to look at: a table of fields for each family of
// standards, over the work database's columns.
#pragma once

#include "JobSettings.h"
#include "RecordForm.h"

namespace RecordForms {

const RecordForm& photoWorks(); // photo standards that rule the whole medium
const RecordForm& olderWorks(); // before 2004, and those of the motorways
const RecordForm& works();
const RecordForm& olderEngagement(); // before 2004
const RecordForm& engagement();

// Which one shows the record of a medium, and for which standard.
struct Choice {
    const RecordForm* form;
    int standard;
};
Choice of(const StandardSettings& medium);

} // namespace RecordForms
