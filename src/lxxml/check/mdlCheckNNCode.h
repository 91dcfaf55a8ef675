// Orderer codes of the agriculture ministry, which hold a letter where the standards allow digits alone.
#pragma once

#include <QString>

namespace mdlCheckNNCode {

// Takes the forbidden character out of what was found wrong with a code that the orderer master lists.
void CheckNNOrderCode(int& findings, const QString& code);

} // namespace mdlCheckNNCode
