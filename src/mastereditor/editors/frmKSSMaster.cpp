/*
 * Shows one of three nested levels, with a box for each level above it and tabs that filter the
 * rows by reading. The codes chosen in the boxes are the parents of what is listed, so the boxes
 * are filled from the top down before showEntries runs. A change in a box follows the same path:
 * the box below is filled again, then the list.
 */
#include "frmKSSMaster.h"

#include "Messages.h"
#include "ReadingTabs.h"
#include "basErrTrap.h"

#include <QComboBox>
#include <QHBoxLayout>
#include <QHeaderView>
#include <QLabel>
#include <QPushButton>

// The index is the level, 0 to 2.
static const char* const words[] = {"工種", "種別", "細別"};

frmKSSMaster::frmKSSMaster(const Database& master, QWidget* owner)
    : FolderNameEditor(master, false, owner), tabQueryChar(new ReadingTabs) {
    for (int depth : {0, 1}) {
        Parent& parent = m_parents[depth];
        parent.frame = new QWidget;
        parent.frame->setObjectName(depth == 0 ? "fraKosyu" : "fraSyubetu");
        parent.box = new QComboBox;
        parent.box->setObjectName(depth == 0 ? "cboKosyu" : "cboSyubetu");
        parent.box->setMaxVisibleItems(16);
        auto* label = new QLabel(depth == 0 ? "工種(&K) :" : "種別(&S) :");
        label->setBuddy(parent.box);
        auto* line = new QHBoxLayout(parent.frame);
        line->setContentsMargins({});
        line->addWidget(label);
        line->addWidget(parent.box, 1);
        m_above->addWidget(parent.frame);
        // At level 2 a new choice in the upper box refills the lower one; at level 1 the lower box
        // is hidden and left alone.
        connect(parent.box, &QComboBox::currentIndexChanged, this, [this, depth] {
            if (depth + 1 < m_level) fillParents(depth + 1, {});
            showEntries();
        });
    }
    tabQueryChar->setObjectName("tabQueryChar");
    m_above->addWidget(tabQueryChar);
    connect(tabQueryChar, &QTabBar::currentChanged, this, &frmKSSMaster::showEntries);
    cmdDelete->setText("削除(&D)...");
    lvMst->setSortingEnabled(true);
    for (int column : {0, 1}) // they stand in ascending order already
        lvMst->headerItem()->setData(column, Qt::InitialSortOrderRole, Qt::DescendingOrder);
    SetLevel(0);
}

void frmKSSMaster::SetLevel(int level, const QString& workType, const QString& kind, const QString& subkind) {
    m_level = level;
    const QString word = words[level];
    setWord(word, QString("新しい%1名(&N):").arg(word));
    lblList->setText(QString("%1一覧(&%2):").arg(word).arg(level == 0 ? 'K' : 'L'));
    for (int depth : {0, 1})
        m_parents[depth].frame->setVisible(depth < level);
    // The second box lists what belongs to the choice in the first, so this order matters.
    if (level > 0) fillParents(0, workType);
    if (level > 1) fillParents(1, kind);
    showEntries();
    const QString names[] = {workType, kind, subkind};
    // Runs backwards, so that of equal names the topmost row is chosen last and stays. Without a
    // match the first row, chosen by refill, remains.
    for (int i = lvMst->count() - 1; i >= 0; --i)
        if (lvMst->row(i)->text(0) == names[level]) lvMst->setCurrentItem(lvMst->row(i));
}

// Chooses the entry of that name, the first one without a name, and none when the master lacks the name.
void frmKSSMaster::fillParents(int depth, const QString& name) {
    QComboBox* box = m_parents[depth].box;
    // The callers show the entries themselves once the boxes are ready; unblocked, each step here
    // would fill the list.
    const QSignalBlocker quiet(box);
    box->clear();
    // With nothing chosen above, the box stays empty, and canAdd then turns adding off.
    if (depth > 0 && m_parents[0].box->currentIndex() < 0) return;
    basErrTrap::reported([&] {
        const QVariantList above = depth > 0 ? QVariantList{m_parents[0].box->currentData()} : QVariantList();
        for (const FolderEdits::Entry& entry : m_edits.list(FolderEdits::workTypes(depth), above, true))
            box->addItem(entry.name, entry.code);
    });
    // With three entries min(0, 2) is 0, with none min(0, -1) is -1, which means no choice. A name
    // that differs in case isn't found.
    box->setCurrentIndex(name.isEmpty() ? std::min(0, box->count() - 1)
                                        : box->findText(name, Qt::MatchExactly | Qt::MatchCaseSensitive));
}

QVariantList frmKSSMaster::parents() const {
    // From the top down: none at level 0, two codes at level 2.
    QVariantList codes;
    for (int depth = 0; depth < m_level; ++depth)
        codes << m_parents[depth].box->currentData();
    return codes;
}

bool frmKSSMaster::canAdd() const {
    // The nearest box is enough to look at, since fillParents leaves it empty when the one above
    // has no choice.
    return m_level == 0 || m_parents[m_level - 1].box->currentIndex() >= 0;
}

void frmKSSMaster::showEntries() {
    refill([this] {
        // Takes back the user's sorting before rows are added. Otherwise they would be sorted in
        // as they come, instead of keeping the order of m_edits.
        lvMst->header()->setSortIndicator(-1, Qt::AscendingOrder);
        // Without a chosen parent the list stays empty, as parents() would have no code to give.
        if (!canAdd()) return;
        for (const FolderEdits::Entry& entry : m_edits.list(level(), parents(), true))
            if (tabQueryChar->accepts(entry.reading))
                lvMst->add(QString::number(entry.code), {entry.name, entry.reading});
    });
}

// Folders of these names belong to the delivery media.
bool frmKSSMaster::allows(QWidget* owner, const QString& name) const {
    // Compares whole names without regard to case: at level 0 "Photo" is refused, "photo2" is not.
    // Lower levels take both.
    if (m_level > 0 || !QStringList{"doc", "photo"}.contains(name, Qt::CaseInsensitive)) return true;
    Messages::warn(owner, "指定した工種名は使用できません。他の名前に変更してください。",
                   owner->windowTitle());
    return false;
}

bool frmKSSMaster::deleteEntry(QTreeWidgetItem* row) {
    const auto agrees = [this](const QString& question) {
        return Messages::ask(this, question, windowTitle(), QMessageBox::No, QMessageBox::Warning);
    };
    static const char* const below[] = {"この工種に含まれる種別、細別も一緒に削除されます。よろしいですか?",
                                        "この種別に含まれる細別も一緒に削除されます。よろしいですか?"};
    if (!agrees(QString("'%1' を削除します。よろしいですか?").arg(row->text(0)))) return false;
    // The last level has nothing below it, so there is no second question, and below has no text
    // for it.
    if (m_level < 2 && !agrees(below[m_level])) return false;
    return basErrTrap::reported([&] {
        QList<FolderEdits::Level> levels;
        // Takes the levels underneath along: at level 1 the list holds 1 and 2, at level 2 just 2.
        for (int depth = m_level; depth < 3; ++depth)
            levels << FolderEdits::workTypes(depth);
        m_edits.remove(levels, codesOf(row));
    });
}
