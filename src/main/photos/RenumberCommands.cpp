// Photos get other numbers: one of them by the user's choice, or all in the order in which they are shown.
#include "ChoiceDialog.h"
#include "CommandHandlers.h"
#include "Failure.h"
#include "JobFiles.h"
#include "Messages.h"
#include "NameDialog.h"
#include "PhotoPane.h"
#include "PointerHourglass.h"
#include "ProgressWindow.h"
#include "ProjectDatabase.h"
#include "basErrTrap.h"
#include "mdlLXCommon.h"
#include "mdlRenameFiles.h"

#include <algorithm>

using mdlRenameFiles::largestNumber;

// Tells the user itself when the job is read-only, so callers just return on false.
static bool canChange(const JobSession& session, QWidget* owner) {
    if (!session.database().IsReadOnly()) return true;
    Messages::warn(owner, "この工事は読み取り専用のため、写真の番号を変更できません。");
    return false;
}

// --- one photo -------------------------------------------------------------------------------------------

static int numberOf(const QString& text) {
    // Empty text and zeros give 0 from toInt and so become 1. The check in the dialog and the
    // final result both go through here, so the number tested is the number used.
    return std::clamp(text.toInt(), 1, largestNumber);
}

// 0 when it stays as it is.
static int askNumber(const ProjectDatabase& job, int photo, QWidget* owner) {
    NameDialog dialog(owner, "シリアル番号/写真ファイル名の変更",
                      "新しいファイル名を指定してください。\n"
                      "0000001 ～ 9999999 の番号を入力することができます。\n\n"
                      "この処理をおこなうとシリアル番号も同時に変更されます。\n"
                      "既に存在しているファイル名に変更することはできません。\n\n番号(&N):");
    // Photo 42 is shown as 0000042, the seven digits that the prompt asks for.
    dialog.setText(QString::number(photo).rightJustified(7, u'0'));
    dialog.setMaxLength(7);
    dialog.setDigitsOnly(true);
    dialog.acceptName = [&](const QString& text) {
        const int number = numberOf(text);
        bool isTaken = true;
        // Keeping the present number is no conflict, so it is accepted before the lookup;
        // askNumber turns it into 0 afterwards.
        if (number == photo) return true;
        // A failed lookup counts as a refusal, because whether the number is free is then unknown.
        if (!basErrTrap::reported([&] { isTaken = mdlRenameFiles::IsNumberTaken(job, number); }))
            return false;
        if (isTaken)
            Messages::warn(&dialog,
                           "ファイル名 '" + mdlLXCommon::GetNumberedFileName(u'P', number, "JPG") +
                               "' は既に使用されているため変更できません。",
                           "変更不可");
        return !isTaken;
    };
    if (dialog.exec() != QDialog::Accepted) return 0;
    const int number = numberOf(dialog.text());
    return number == photo ? 0 : number;
}

void RenameFile(CommandContext& context, int photo, QWidget* owner) {
    JobSession& session = context.session;
    if (photo <= 0 || !session.isOpen() || session.isBusy() || !canChange(session, owner)) return;
    const int number = askNumber(session.database(), photo, owner);
    if (number == 0) return;
    const PointerHourglass hourglass;
    // Sent after the user has decided but before any file is touched, while the old number still
    // holds. Each path from here on ends with photoChanged, under the old number after a failure
    // and under the new one after success.
    emit session.photoFilesChanging(photo);
    const bool isDone = basErrTrap::reported([&] {
        mdlRenameFiles::RenumberPhoto(session.database(), {photo, number});
    });
    if (!isDone) return emit session.photoChanged(photo); // its files are as they were
    // Written only after success. The new number comes first here, while the pair given to
    // RenumberPhoto begins with the old one.
    mdlRenameFiles::WriteRenameLog(session.database(), number, photo);
    // The pair of old and new number has to go out first: photoChanged then speaks of the new
    // number, which listeners learn here. For 12 changed to 30 they get {12, 30}, then 30.
    emit session.photoNumbersChanged({{photo, number}});
    emit session.photoChanged(number);
}

// --- all photos ------------------------------------------------------------------------------------------

static void renumberAll(CommandContext& context) {
    QWidget* window = context.window;
    const QString title = "ファイル名の一括変更";
    if (!canChange(context.session, window)) return;
    const bool isWanted = ChoiceDialog::choose(window, {.caption = "シリアル番号/写真ファイル名の一括変更",
                                                        .prompt = "写真の順番に合わせて [写真ファイル名] を"
                                                                  "再設定します。\n"
                                                                  "この処理をおこなうとシリアル番号も同時に"
                                                                  "変更されます。",
                                                        .preselected = 1,
                                                        .confirm = "実行(&A)"}) != 0;
    if (!isWanted ||
        !Messages::ask(window, "この作業には時間がかかることがあります。\n\n開始しますか？", title))
        return;

    // From here to lent.end() the job is worked on by its file, through a database opened below
    // and not through the session's own. All questions come before, so a user who declines leaves
    // the session as it was.
    JobSession::HandOver lent(context.session);
    if (!JobFiles::IsFree(lent.file(), window)) return;
    mdlRenameFiles::Renumbered result;
    bool hasBegun = false;
    {
        // The block ends the life of this database and of the progress window before the job goes
        // back to the session.
        ProjectDatabase job(ProjectDatabase::Owner::Library);
        hasBegun = basErrTrap::reported([&] { job.OpenAlone(lent.file()); });
        if (hasBegun) {
            ProgressWindow progress(window, title, "現在、ファイル名の一括変更中です。処理を中断しますか?");
            result = mdlRenameFiles::RenumberAllPhotos(job, progress);
        }
    }
    // Told even after a stop or a failure, since photos done by then have their new numbers. It
    // must come before end().
    lent.renumbered(result.numbers);
    lent.end();
    if (!hasBegun) Messages::warn(window, "ファイル名の一括変更を開始できませんでした。", title);
    // Fewer done than wanted without a failure means that the user stopped: 15 of 40, say. A
    // failure has its own message below.
    if (result.done < result.wanted && !result.failure)
        Messages::inform(window,
                         QString("ファイル名の変更を中止しました。\n\n"
                                 "番号が変わる写真 %1 枚のうち、%2 枚まで変更しました。\n"
                                 "もう一度実行すると、続きから変更します。")
                             .arg(result.wanted)
                             .arg(result.done),
                         title);
    if (result.failure)
        Messages::warn(
            window, "ファイル名を変更できなかった写真があります。\n" + result.failure->description(), title);
}

// The handlers keep a reference to the context, which must outlive them.
void addRenumberCommands(CommandContext& context) {
    context.handle("IDM_RENAMEFILE", [&context] {
        const QList<int> selection = context.photos->selection();
        // One number can go to one photo only, so with none or several selected nothing happens.
        if (selection.size() == 1) RenameFile(context, selection.first(), context.window);
    });
    context.handle("IDM_RENAMEFILES", [&context] { renumberAll(context); });
}
