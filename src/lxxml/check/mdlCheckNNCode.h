// Orderer codes of the agriculture ministry, which hold a letter where the standards allow digits alone.
#pragma once

#include <QString>

namespace mdlCheckNNCode {

// Takes the forbidden character out of what was found wrong with a code of their form. Whether there is such
// a code can't be told: the orderer master isn't the official table.
void CheckNNOrderCode(int& findings, const QString& code);

} // namespace mdlCheckNNCode
