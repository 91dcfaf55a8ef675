/*
 * Writes the folder tree of a job as a comma-separated Shift-JIS file. SaveFolderCSV() checks that
 * there are folders, asks for consent and a path, has tableOf() flatten the tree to one row per
 * folder, then offers to open the result.
 */
#include "mdlFolderCSV.h"

#include "CsvFiles.h"
#include "Failure.h"
#include "FolderTree.h"
#include "JobFolders.h"
#include "Messages.h"
#include "Paths.h"
#include "PointerHourglass.h"
#include "QuotedRecords.h"
#include "basConvWinFileName.h"
#include "basShell.h"

#include <QTreeWidgetItemIterator>

#include <algorithm>

static const QString title = QStringLiteral("フォルダ一覧の保存");

static QuotedRecords::Rows tableOf(const FolderTree& folders) {
    // Ten level names and the number of photos. The rows below have deepestLevel + 1 cells, so
    // header and constant must change together.
    QuotedRecords::Rows rows{QString("写真-大分類,写真区分,工種,種別,細別,工種区分予備1,工種区分予備2,"
                                     "工種区分予備3,工種区分予備4,工種区分予備5,写真枚数")
                                 .split(u',')};
    // The iterator wants a non-const widget; the loop just reads. It visits a parent before its
    // children, so the rows keep the order of the tree.
    for (QTreeWidgetItemIterator item(const_cast<FolderTree*>(&folders)); *item; ++item) {
        const auto* node = static_cast<const TreeNode*>(*item);
        if (!FolderTree::isFolder(node)) continue;
        QStringList row(JobFolders::deepestLevel + 1);
        // Level 1 goes to column 0, level 3 to column 2, the rest stays blank. A deeper level than
        // the last shares its column instead of overwriting the count.
        row[std::min(FolderTree::levelOf(node), JobFolders::deepestLevel) - 1] = node->text();
        row.last() = node->tag();
        rows << row;
    }
    return rows << QStringList{QString()}; // the table ends with an empty line
}

void mdlFolderCSV::SaveFolderCSV(QWidget* owner, const FolderTree& folders) {
    const TreeNode* job = folders.root();
    if (!job) return;
    if (!FolderTree::isFolder(job->lastChild()))
        return Messages::warn(owner, "工種区分フォルダが作成されていません。", title);
    const QMessageBox::StandardButton answer =
        Messages::show(owner, {"写真一覧の工種区分フォルダをファイルに保存します。", title,
                               QMessageBox::Warning, QMessageBox::Ok | QMessageBox::Cancel});
    if (answer != QMessageBox::Ok) return;
    // A job without a title gives 工事のフォルダ.csv.
    const QString name = (job->text().isEmpty() ? "工事" : job->text()) + "のフォルダ.csv";
    const QString path = CsvFiles::toSave(owner, title, basConvWinFileName::ConvertWinFileName(name));
    if (path.isEmpty()) return;

    QStringList lacking;
    {
        // The block ends the hourglass before the messages that follow a successful save.
        const PointerHourglass hourglass;
        const QByteArray table =
            QuotedRecords::toFile(tableOf(folders), QuotedRecords::Commas, QuotedRecords::ShiftJis, &lacking);
        try {
            Paths::writeFile(path, table);
        } catch (const Failure& failure) {
            return Messages::warn(owner, "フォルダ一覧の保存に失敗しました。\n" + failure.description(),
                                  title);
        }
    }
    CsvFiles::tellLacking(owner, title, lacking);
    if (Messages::ask(owner, "保存したファイルを開きますか?", title)) basShell::ShellOpen(path);
}
