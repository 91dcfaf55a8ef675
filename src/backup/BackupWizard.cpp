/*
 * Puts together the first, the confirming and the last page of a wizard and hands them to
 * WizardFrame. Texts and places that depend on the user's choices come as functions, so they
 * needn't be known when the pages are built. The last page also acts: at the end it stores the
 * state of its check box and opens the folder if that is wanted.
 */
#include "BackupWizard.h"

#include "basRegCtrlEx.h"
#include "basShell.h"

#include <QCheckBox>
#include <QVBoxLayout>

BackupWizard::BackupWizard(const QString& caption, const QString& action, const QString& cancelQuestion,
                           QWidget* owner)
    : WizardFrame(caption, owner) {
    setQuestions(caption + "は完了していません。\n" + action + "を中止しますか？", cancelQuestion);
}

void BackupWizard::addIntroduction(const QString& title, const QString& text, const QStringList& contents,
                                   const QString& warning) {
    auto* page = new QWidget;
    auto* layout = new QVBoxLayout(page);
    layout->setContentsMargins({});
    layout->setSpacing(12);
    layout->addWidget(paragraph(text));
    if (!warning.isEmpty()) {
        QWidget* red = paragraph(warning);
        red->setStyleSheet("color: #c00000");
        layout->addWidget(red);
    }
    for (const QString& content : contents)
        layout->addWidget(paragraph(content));
    layout->addStretch();
    layout->addWidget(paragraph(toGoOn));
    addPage({.key = "introduction", .title = title, .content = page, .look = Outer});
}

void BackupWizard::addConfirmation(const QString& title, const QString& subtitle,
                                   const std::function<QString()>& summary,
                                   const std::function<bool()>& leaving) {
    addConfirmPage({.key = "confirm", .title = title, .subtitle = subtitle, .leaving = leaving}, summary);
}

void BackupWizard::addEnd(const QString& title, const std::function<QString()>& place) {
    auto* open = new QCheckBox("ウィザードを閉じた後にバックアップデータの作成先を開く(&O)");
    open->setObjectName("chkFolderOpen");
    open->setChecked(true);
    auto* page = new QWidget;
    auto* layout = new QVBoxLayout(page);
    layout->setContentsMargins({});
    layout->addWidget(open);
    layout->addWidget(paragraph("ウィザードを閉じるには、[完了] をクリックしてください。"));
    // Without a place the box is still made, but hidden.
    open->setVisible(place != nullptr);
    addFinishPage({.key = "finish", .title = title, .content = page}, [=, this] {
        // A hidden box is still checked: without this return the setting would be overwritten with
        // 1 though the user was never asked.
        if (!place) return;
        basRegCtrlEx::SaveAppSetting("Options", "BackupFolderOpen", open->isChecked() ? 1 : 0);
        // The place is asked for only here, after the user's choices have been made.
        if (open->isChecked()) basShell::ShellOpen(place(), this, true);
    });
}
