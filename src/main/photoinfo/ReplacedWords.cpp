/*
 * Before a typed text is stored, the stored one is compared line by line with what the user saw
 * and typed. Lines known from neither are shown in a notice, once the transaction has been
 * committed.
 */
#include "ReplacedWords.h"

#include "Dates.h"
#include "Notices.h"
#include "ProjectDatabase.h"
#include "mdlLXDBPicInfoData.h"

// As they are shown: the program itself may have stored them with other blanks, and dates without hyphens.
static QStringList linesOf(const QString& text) {
    QStringList lines;
    for (const QString& line : text.split(u'\n'))
        lines << Dates::hyphenated(line.simplified());
    return lines;
}

void ReplacedWords::tell(ProjectDatabase& job, const QString& seen, const QString& replaced,
                         const QString& typed) {
    const QStringList known = linesOf(seen) + linesOf(typed) + QStringList(QString());
    QStringList theirs = linesOf(replaced);
    // With seen "A", typed "B" and stored "A\nC", only "C" is left to tell. The empty string among
    // the known lines keeps blank ones out.
    theirs.removeIf([&](const QString& line) { return known.contains(line); });
    if (theirs.isEmpty()) return;
    job.OnCommit([theirs] {
        Notices::tell(
            {.text = "ほかの人が先に入力していた次の文字を、今の入力で置き換えました。", .details = theirs});
    });
}

bool ReplacedWords::setItem(ProjectDatabase& job, int photo, PhotoItem item, const QString& seen,
                            const QString& typed, const QString& rtf, int drawing) {
    JobTransaction transaction(job);
    // The stored text must be read before SetItem() overwrites it.
    tell(job, seen, mdlLXDBPicInfoData::GetItem(job, photo, item, drawing), typed);
    if (!mdlLXDBPicInfoData::SetItem(job, photo, item, typed, rtf, drawing)) return false;
    transaction.commit();
    return true;
}
