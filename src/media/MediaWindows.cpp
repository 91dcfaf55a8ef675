/*
 * Puts the questions of MediaPrompts to the user, each in a window of its own over m_owner, and
 * turns the flags of that window into one answer. The kind of work decides which choices the
 * windows offer. Nothing is remembered here: MediaFinder repeats a question or keeps its answer.
 */
#include "MediaWindows.h"

#include "Messages.h"
#include "PointerHourglass.h"
#include "frmFileNoMsg.h"
#include "frmReplaceDisk.h"

MediaPrompts::Disc MediaWindows::insertDisc(int number, QString& folder) {
    const PointerDefault pointer;
    // Only a view gets no choice to ignore the disc, so Ignored comes from the other kinds of
    // work.
    frmReplaceDisk prompt(m_owner, m_work == Work::View ? frmReplaceDisk::Choice::Resume
                                                        : frmReplaceDisk::Choice::ResumeOrIgnore);
    prompt.setMessage(QString("'%1' 枚目のディスクを挿入し [続行] をクリックしてください。\n"
                              "%2読み込み元が異なる場合は場所を指定してください。")
                          .arg(QString::number(number), m_files));
    prompt.setPath(folder);
    prompt.exec();
    if (prompt.Cancel()) return Disc::Cancelled;
    if (prompt.Ignore()) return Disc::Ignored;
    // The path goes back as entered; MediaFinder::require() trims and resolves it. On the other
    // answers the caller's folder stays unchanged.
    folder = prompt.Path();
    return Disc::Inserted;
}

void MediaWindows::refuseDisc(int number, const QString& job) {
    const PointerDefault pointer;
    // Both values go into one arg() call: one after the other, a "%2" within the job's name would
    // be replaced by the number.
    Messages::warn(
        m_owner,
        QString(
            "別の工事・業務「%1」のディスクのため、読み込めません。\n%2 枚目のディスクを挿入してください。")
            .arg(job, QString::number(number)));
}

// MediaFinder keeps a yes for all discs of that delivery, but forgets a no when it next requires a
// disc.
bool MediaWindows::takesOtherDelivery(int number) {
    const PointerDefault pointer;
    return Messages::ask(
        m_owner,
        QString("%1 枚目のディスクの写真管理ファイルは、最初のディスクのものと内容が異なります。\n"
                "訂正前など、別の回に作成した提出データのディスクかもしれません。\n\n"
                "このディスクの写真を使用しますか？")
            .arg(number),
        {}, QMessageBox::No, QMessageBox::Warning);
}

MediaPrompts::Missing MediaWindows::missingFile(const QString& message) {
    const PointerDefault pointer;
    frmFileNoMsg prompt(m_owner, message, m_work == Work::Import);
    prompt.exec();
    if (prompt.isStopped()) return Missing::Cancelled;
    if (prompt.pbIgnoreAll()) return Missing::IgnoreAll;
    // What is left when no flag is set means Retry.
    return prompt.pbIgnore() ? Missing::Ignore : Missing::Retry;
}
