/*
 * Supplies the shared second half of the job wizards: a run page that calls the conversion given
 * by the derived wizard, and a finish page that settles whether the new job is opened. Derived
 * constructors add their own pages and then call addWorkPages(). run() turns a Failure into a text
 * for the user and keeps the new file's path only after the work has returned.
 */
#include "ConversionWizard.h"

#include "Failure.h"
#include "Icons.h"
#include "Messages.h"

#include <QCheckBox>
#include <QLabel>
#include <QVBoxLayout>

static const QString caption = "データ変換ウィザード";

ConversionWizard::ConversionWizard(const QString& inputFile, QWidget* owner)
    : WizardFrame(caption, owner),
      m_inputFile(inputFile),
      chkOpenThisFile(new QCheckBox("変換したファイルを開く(&O)")) {
    chkOpenThisFile->setObjectName("chkOpenThisFile");
    chkOpenThisFile->setChecked(true);
    const QString question = caption + "は完了していません。\nデータの変換を中断しますか?";
    setQuestions(question, question, QMessageBox::No);
}

void ConversionWizard::addWorkPages(const Work& work) {
    // The work is captured by value, because the page calls it after this method's argument may be
    // gone.
    addRunPage({.key = "progress",
                .title = "データの変換",
                .subtitle = "指定された設定でデータ変換をおこないます。"},
               "データ変換をおこなっています。中断する場合は、[キャンセル] をクリックしてください。",
               [=, this] { return run(work); });

    auto* end = new QWidget;
    auto* layout = new QVBoxLayout(end);
    layout->setContentsMargins({});
    layout->addWidget(chkOpenThisFile);
    layout->addWidget(new QLabel("ウィザードを閉じるには、[完了] をクリックしてください。"));
    // A disabled box counts as no even while it is ticked, which is how a failed run never leads
    // to opening a job.
    addFinishPage({.key = "finish", .title = "データ変換ウィザードを終了しました", .content = end},
                  [this] { m_open = chkOpenThisFile->isEnabled() && chkOpenThisFile->isChecked(); });
    setPicture(Icons::get("job"));
}

JobConversion::Question ConversionWizard::askAboutDamage() {
    return [this](const QString& damage) {
        return Messages::ask(this, JobConversion::damageQuestion(damage), caption, QMessageBox::No,
                             QMessageBox::Warning);
    };
}

WizardFrame::Outcome ConversionWizard::run(const Work& work) {
    // Stays disabled unless the work returns normally.
    chkOpenThisFile->setEnabled(false);
    Converted converted;
    try {
        converted = work();
    } catch (const Failure& failure) {
        // Cancelling arrives as a Failure too, but is told without the failure's description.
        if (failure.number() == Failure::DialogCancelled)
            return {false, "データの変換を中断しました。変換元のデータは変更されていません。"};
        return {false, "データを変換できませんでした。変換元のデータは変更されていません。\n\n" +
                           failure.description()};
    }
    m_outputFile = converted.file;
    chkOpenThisFile->setEnabled(true);
    QStringList report{"データ変換が終わりました。"};
    if (!converted.missing.isEmpty()) report << "" << converted.missing;
    if (!converted.note.isEmpty()) report << "" << converted.note;
    // Missing parts turn the outcome to false although the new job stays and can be opened; a note
    // alone doesn't.
    return {converted.missing.isEmpty(), report.join(u'\n')};
}
