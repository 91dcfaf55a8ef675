// Makes, edits and deletes the page layouts that the user has drawn, for a dialog that lets him choose one.
#pragma once

class JobSession;
class LayoutPicker;
class QDialog;
class QString;
class QWidget;

namespace mdlStyleFileIO {

// Shows the dialog with the choice until the user has finished it, in place of its exec(): the choice's
// buttons do what they say. The editor has a window of its own: while it is open, the dialog is hidden, and
// the main window waits, minimised.
int exec(QDialog& dialog, LayoutPicker* asking, JobSession& session, QWidget* mainWindow);

void CreateUserLayout(LayoutPicker* asking, JobSession& session, QWidget* mainWindow);
void EditUserLayout(LayoutPicker* asking, JobSession& session, QWidget* mainWindow, const QString& key);
// False when the user thought better of it.
bool DeleteUserLayout(QWidget* owner, const QString& key);

} // namespace mdlStyleFileIO
