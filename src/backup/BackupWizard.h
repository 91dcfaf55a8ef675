// What the wizards for backup and restore have in common: what they begin and end with.
#pragma once

#include "WizardFrame.h"

class BackupWizard : public WizardFrame {
    Q_OBJECT

protected:
    // The action ("バックアップ") stands in the question whether to end it.
    BackupWizard(const QString& caption, const QString& action, const QString& cancelQuestion,
                 QWidget* owner);

    // The contents stand side by side, each under its name: "【name】\ntext".
    void addIntroduction(const QString& title, const QString& text, const QStringList& contents,
                         const QString& warning = {});
    // What will be done, to read once more before it begins.
    void addConfirmation(const QString& title, const QString& subtitle,
                         const std::function<QString()>& summary, const std::function<bool()>& leaving);
    // With a place the user can open it as the wizard closes.
    void addEnd(const QString& title, const std::function<QString()>& place = {});
};
