#include "frmConfirmDelete.h"

#include "Icons.h"
#include "Messages.h"

bool frmConfirmDelete::ask(QWidget* owner, const QString& message, Icon icon, const QString& caption) {
    return Messages::show(owner, {message, caption, QMessageBox::Question, QMessageBox::Yes | QMessageBox::No,
                                  QMessageBox::Yes, Icons::get(icon == Delete ? "delete" : "dustbin")}) ==
           QMessageBox::Yes;
}
