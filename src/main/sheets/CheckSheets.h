// The spreadsheet forms of the sewage-works agency: made once from a template with the job's record, then
// completed by the user in a spreadsheet program. An orderer's own form can take a template's place: it lies
// in the folder "doc" of the install folder.
#pragma once

#include "JobPapers.h"

#include <QString>

class ProjectDatabase;
class QWidget;

namespace CheckSheets {

using JobPapers::Sheet;
using enum JobPapers::Sheet;

// Makes the sheet in the job's folder unless it is there, and tells where it lies. Empty when the job's
// standard has no such sheet, or its template can't be used, which the user is told. Throws when it can't be
// written.
QString make(const ProjectDatabase& job, Sheet sheet, QWidget* owner);
void open(const QString& file, QWidget* owner);

} // namespace CheckSheets
