// The record of the works or the engagement, as the files of a medium tell it, on its way into a database.
#pragma once

#include "DocumentReader.h"

class Database;
struct StandardSettings;

namespace ImportRecord {

void write(const Database& database, DocumentRecord record, const StandardSettings& codes,
           DocumentReader::Target target);

} // namespace ImportRecord
