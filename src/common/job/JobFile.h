// The files that rows of a job name.
#pragma once

#include <QString>

namespace JobFile {

// The file in one of the job's folders; empty when there is none, or a link leads out of the job: rows and
// links may be a stranger's.
QString find(const QString& folder, const QString& name);

} // namespace JobFile
