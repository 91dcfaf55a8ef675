/*
 * Shows one of two flat lists, chosen by SetLevel, and hands deletions and moves to m_edits, which
 * the base class keeps on OK. m_level has to be set before the list is filled, since level() is
 * worked out from it.
 */
#include "frmDKMaster.h"

#include "Messages.h"
#include "basErrTrap.h"

#include <QLabel>

frmDKMaster::frmDKMaster(const Database& master, QWidget* owner) : FolderNameEditor(master, true, owner) {
    m_emptyReadingQuestion = "フリガナが入力されていません。このままでよろしいですか?";
    SetLevel(0);
}

void frmDKMaster::SetLevel(int level) {
    m_level = level;
    const QString word = level == 0 ? "写真-大分類" : "写真区分";
    setWord(word, "新しい名前(&N):");
    lblList->setText(word + "一覧");
    refill([this] {
        for (const FolderEdits::Entry& entry : m_edits.list(this->level(), {}, false))
            lvMst->add(QString::number(entry.code), {entry.name, entry.reading});
    });
}

bool frmDKMaster::deleteEntry(QTreeWidgetItem* row) {
    // Removes after a yes; a no or a failure gives false, and the row stays.
    return Messages::ask(this, QString("'%1' を削除します。よろしいですか?").arg(row->text(0)), windowTitle(),
                         QMessageBox::Yes, QMessageBox::Warning) &&
           basErrTrap::reported([&] { m_edits.remove({level()}, codesOf(row)); });
}

bool frmDKMaster::moveEntry(int from, int to) {
    return basErrTrap::reported([&] {
        QList<FolderEdits::Entry> entries = m_edits.list(level(), {}, false);
        entries.move(from, to);
        // The codes now follow the new order, while the rows still stand in the old one. Moving 1
        // to 2 gives row 1 the key 3 and row 2 the key 2.
        m_edits.renumber(level(), entries);
        // The rows get their new codes; the two still change places.
        for (int i = 0; i < lvMst->count(); ++i)
            ListView::setKey(lvMst->row(i), QString::number((i == from ? to : i == to ? from : i) + 1));
    });
}
