/*
 * Leads the user from the print dialog to a finished job. The choices live outside the loop, so a
 * return to the dialog, after page setup, an empty selection or a declined job, starts from what
 * was chosen before.
 */
#include "PrintCommand.h"

#include "Messages.h"
#include "PagedDocument.h"
#include "PrintJob.h"

PrinterDialog::Answer PrintCommand::run(QWidget* owner) {
    document.follow();
    if (refresh) refresh();
    PageChoice pages{.last = document.pageCount()};
    while (true) {
        // Made anew each round, since pageSetup() may have changed the pages and their spread.
        const SheetPlan plan(document.pageCount(), document.sheetStyle().spread);
        const PrinterDialog::Offers offers{.pageCount = plan.pageCount(),
                                           .currentPage = currentSheet && plan.pageCount() > 1,
                                           .parity = parity && plan.spread() == Spread::None &&
                                                     plan.pageCount() > 1,
                                           .redraw = bool(currentSheet),
                                           .pageSetup = bool(pageSetup)};
        const PrinterDialog::Answer answer = PrinterDialog::ask(owner, offers, setup, pages);
        if (answer == PrinterDialog::PageSetup) {
            pageSetup();
            continue;
        }
        if (answer != PrinterDialog::Print) return answer;

        // Relies on the dialog to choose Current only where it was offered: calling an empty
        // currentSheet would throw.
        const QList<int> sheets = pages.kind == PageChoice::Current ? QList<int>{currentSheet()}
                                  : pages.kind == PageChoice::Range
                                      ? plan.sheets(pages.first, pages.last, pages.parity)
                                      : plan.sheets(1, 0, pages.parity);
        if (sheets.isEmpty()) {
            Messages::warn(owner, "印刷するページがありません。", "印刷");
            continue;
        }
        const PrintJob::Outcome outcome = PrintJob::show(owner, document, setup, sheets);
        if (outcome == PrintJob::Declined) {
            // The job may have taken over changes of others through follow(), which the preview
            // doesn't show yet.
            if (refresh) refresh();
            continue;
        }
        setup.copies = 1; // they were for this job
        if (outcome == PrintJob::Printed) document.printed();
        return outcome == PrintJob::Printed ? answer : PrinterDialog::Cancelled;
    }
}
