// The maker's program in which the user picks a drawing. It may not be installed.
#pragma once

#include <QString>

class QWidget;

namespace mdlLXSrds8EX {

// The file that he picked; empty without one. He is told when the program is missing.
QString SelectDrawingFile(QWidget* owner);

} // namespace mdlLXSrds8EX
