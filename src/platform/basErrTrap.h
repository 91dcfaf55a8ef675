// The one place where an unexpected failure becomes a message for the user.
#pragma once

#include "Failure.h"

#include <type_traits>

namespace basErrTrap {

// Programs and libraries word some failures differently.
enum class Form {
    Main,   // LX80 and most libraries: the number follows the message
    Viewer, // lxvw80 and LXXMLCHK
    Label,  // LXLABEL8 and LXDSGN8
};

// The form of the running program.
void SetForm(Form form);
Form GetForm();

// What the user reads of the failure.
QString MessageFor(const Failure& failure, Form form = GetForm());
// Tells the user of the failure and sets the mouse pointer back. A cancelled file dialog is passed over.
void ShowErrorMessage(const Failure& failure, Form form = GetForm());
// The same for the exception that is being handled; called in a catch block.
void ShowErrorMessage(Form form = GetForm());

// The exception that is being handled, whatever its type.
Failure CurrentFailure();

// The edge of a command, where services throw and only windows speak: runs a step, and tells the user when it
// fails. Whether it succeeded; a step may answer false for itself, when there was nothing to do.
template <typename Step>
bool reported(Step&& step, Form form = GetForm()) {
    try {
        if constexpr (std::is_same_v<std::invoke_result_t<Step>, bool>) return std::forward<Step>(step)();
        std::forward<Step>(step)();
        return true;
    } catch (...) {
        ShowErrorMessage(form);
        return false;
    }
}

} // namespace basErrTrap
