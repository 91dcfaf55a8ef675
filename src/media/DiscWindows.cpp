/*
 * Puts the questions of DiscPrompts to the user in windows over the wizard, and turns what he
 * clicks into the answers that the work expects. Giving up takes two steps: he cancels, then
 * confirms it in the wizard's askCancel(). Without that second yes, insertDisc() asks again and
 * decide() answers Retry.
 */
#include "DiscWindows.h"

#include "Messages.h"
#include "PointerHourglass.h"
#include "WizardFrame.h"
#include "basFileIO.h"
#include "frmReplaceDisk.h"

bool DiscWindows::insertDisc(const QString& message, Use use, QString& folder) {
    const PointerDefault pointer;
    for (;;) {
        // A new window each round: it starts again from the caller's folder, which stays as it was
        // until a path is confirmed.
        frmReplaceDisk prompt(&m_wizard);
        prompt.setMessage(message);
        if (use == Use::Write) prompt.setPathCaption("保存先(&T):");
        prompt.setPath(folder);
        prompt.exec();
        if (!prompt.Cancel()) {
            folder = basFileIO::RemoveBackslash(prompt.Path().trimmed());
            return true;
        }
        if (m_wizard.askCancel()) return false;
    }
}

void DiscWindows::refuseDisc(const QString& fault) {
    const PointerDefault pointer;
    Messages::warn(&m_wizard, fault, m_wizard.windowTitle());
}

DiscPrompts::Answer DiscWindows::decide(const QString& fault, bool canRetry) {
    const PointerDefault pointer;
    QMessageBox::StandardButtons buttons = QMessageBox::Ignore | QMessageBox::Abort;
    if (canRetry) buttons |= QMessageBox::Retry;
    const auto answer = Messages::show(
        &m_wizard, {fault, "ファイルの確認", QMessageBox::Warning, buttons, QMessageBox::Abort});
    if (answer == QMessageBox::Ignore) return Answer::Ignore;
    // Retry thus has two sources, its own button and an Abort that was taken back, so callers can
    // get it even when canRetry was false.
    return answer == QMessageBox::Abort && m_wizard.askCancel() ? Answer::GiveUp : Answer::Retry;
}
