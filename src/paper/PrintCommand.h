// The print command of every window: asks for printer, pages and copies, then prints.
#pragma once

#include "PrinterDialog.h"

#include <functional>

class PagedDocument;

struct PrintCommand {
    PagedDocument& document;
    PrintSetup& setup;
    // Opens the owner's page setup; it may change document and setup.
    std::function<void()> pageSetup = {};
    std::function<int()> currentSheet = {}; // of a preview, which can also show a new choice of paper
    std::function<void()> refresh = {};     // of a preview, which shows what will be printed
    bool parity = true;                     // odd or even pages only

    // Print when something was printed.
    PrinterDialog::Answer run(QWidget* owner);
};
