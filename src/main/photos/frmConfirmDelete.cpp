/*
 * Puts a yes/no question with one of two icons and returns true for Yes alone, so any other answer
 * counts as a refusal.
 */
#include "frmConfirmDelete.h"

#include "Icons.h"
#include "Messages.h"

bool frmConfirmDelete::ask(QWidget* owner, const QString& message, Icon icon, const QString& caption,
                           QMessageBox::StandardButton preselected) {
    return Messages::show(owner, {message, caption, QMessageBox::Question, QMessageBox::Yes | QMessageBox::No,
                                  preselected, Icons::get(icon == Delete ? "delete" : "dustbin")}) ==
           QMessageBox::Yes;
}
