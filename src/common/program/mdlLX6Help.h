// Help, the manual and the maker's pages. The help is a folder of HTML pages in the install folder: the
// contents (index.htm) and pages that windows open by context number (topics.tsv).
#pragma once

#include <QString>

class QWidget;

namespace mdlLX6Help {

QString GetHelpFilePath();
QString GetManualPath();

void ShowHelpContents(QWidget* owner);
// The contents for a number without a page of its own.
void ShowHelpTopic(QWidget* owner, int contextId);
// Closes the help that this program opened.
void CloseHelp();

void ShowManual(QWidget* owner);

// The addresses are settings.
QString GetHomePage();
QString GetSupportMail();
void OpenHomePage(QWidget* owner);
void OpenDownloadPage(QWidget* owner);
void OpenSupportPage(QWidget* owner);

} // namespace mdlLX6Help
