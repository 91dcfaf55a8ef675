/*
 * Edits many word lists in one window: the tab picks a group, the box a list of that group, and
 * the view shows its words. A list is read when it is first shown and then lives in m_lists, so
 * switching to another one loses no edits. chooseTab ends in chooseList, which sets m_info and
 * m_current, and the methods for entries rely on both. A row's index is also its place in names,
 * so both must change together.
 */
#include "frmCandidate.h"

#include "Messages.h"
#include "NameDialog.h"
#include "Text.h"
#include "mdlStringConv.h"

#include <QComboBox>
#include <QHBoxLayout>
#include <QLabel>
#include <QPushButton>
#include <QTabBar>

#include <algorithm>

namespace {

// Kept as the data of the tabs. The index of a tab can't serve, because without the master of jobs
// the photo tab is at 0.
enum Tab { OfJob, OfPhoto, Other };

Tab tabOf(const WordListInfo& info) {
    if (info.isOfJob()) return OfJob;
    // Whatever is neither of the job nor one of these two falls to the photos, a newly added list
    // as well.
    return info.list == WordList::WordManaged || info.list == WordList::WordSokuten ? Other : OfPhoto;
}

QString hintOf(const WordListInfo& info) {
    const QString use = info.isOfJob()                       ? "工事情報編集時"
                        : info.list == WordList::WordManaged ? "施工管理値作成時"
                        : info.list == WordList::WordSokuten ? "測点名編集時"
                                                             : "写真情報編集時";
    return use + "の入力候補を追加、編集します。";
}

} // namespace

frmCandidate::frmCandidate(const Database& kojiInfo, const Database& picInfo, QWidget* owner)
    : ListEditor(owner, {"名前"}, true),
      m_kojiInfo(kojiInfo),
      m_picInfo(picInfo),
      tabClass(new QTabBar),
      lblClass(new QLabel),
      cboClass(new QComboBox),
      cmdReset(new QPushButton("リセット(&S)...")) {
    setWindowTitle("マスター編集");
    tabClass->setObjectName("tabClass");
    for (const auto& [tab, caption] :
         {std::pair(OfJob, "工事情報"), {OfPhoto, "写真情報"}, {Other, "その他"}})
        if (tab != OfJob || kojiInfo) tabClass->setTabData(tabClass->addTab(caption), tab);
    tabClass->setExpanding(false);
    cboClass->setObjectName("cboClass");
    lblClass->setBuddy(cboClass);
    cmdReset->setObjectName("cmdReset");
    cmdReset->setAutoDefault(false);
    connect(cmdReset, &QPushButton::clicked, this, &frmCandidate::reset);
    // The stretch is the last item of the layout, so this puts the button below the others and
    // above the stretch.
    m_buttons->insertWidget(m_buttons->count() - 1, cmdReset);

    auto* choice = new QHBoxLayout;
    choice->addWidget(lblClass);
    choice->addWidget(cboClass, 1);
    m_above->addWidget(tabClass);
    m_above->addLayout(choice);

    // Connected after the tabs are added, since the first addTab already changes the current one.
    // The call below does the first fill.
    connect(tabClass, &QTabBar::currentChanged, this, &frmCandidate::chooseTab);
    connect(cboClass, &QComboBox::currentIndexChanged, this, &frmCandidate::chooseList);
    chooseTab();
}

// --- which list -------------------------------------------------------------------------------------------

void frmCandidate::choose(WordList list) {
    // The tab comes first, because changing it fills the box in which the list is then looked up.
    // When its tab is missing, findData gives -1 and the choice stays as it was.
    const WordListInfo& info = WordLists::info(list);
    for (int i = 0; i < tabClass->count(); ++i)
        if (tabClass->tabData(i) == tabOf(info)) tabClass->setCurrentIndex(i);
    if (const int place = cboClass->findData(int(list)); place >= 0) cboClass->setCurrentIndex(place);
}

void frmCandidate::chooseTab() {
    const int tab = tabClass->tabData(tabClass->currentIndex()).toInt();
    lblClass->setText(tab == OfJob ? "入力項目(&I):" : "項目名(&N):");
    {
        // Without this, clear and the first addItem would each call chooseList, the former with no
        // list chosen.
        const QSignalBlocker quiet(cboClass);
        cboClass->clear();
        for (const WordListInfo& info : WordLists::all())
            if (tabOf(info) == tab) cboClass->addItem(info.captionText(), int(info.list));
    }
    chooseList();
}

void frmCandidate::chooseList() {
    m_info = &WordLists::info(WordList(cboClass->currentData().toInt()));
    // Makes an empty entry on the first visit. The pointer stays good when other lists are added,
    // as a std::map doesn't move its elements.
    m_current = &m_lists[m_info->list];
    lblList->setText(hintOf(*m_info));
    cmdReset->setVisible(m_info->builtIn);
    refill([&] {
        // When reading throws, stored stays empty: adding and resetting are off, and the next
        // visit tries again. Later visits show names with the edits made so far.
        if (!m_current->stored) {
            m_current->stored = WordLists::read(masterOf(*m_info), m_info->list);
            m_current->names = *m_current->stored;
        }
        for (const QString& name : std::as_const(m_current->names))
            lvMst->add({}, {name});
    });
    cmdReset->setEnabled(m_current->stored.has_value()); // what can't be read is left alone
}

// --- its words --------------------------------------------------------------------------------------------

// Makes the name conform, and tells what is wrong with it.
bool frmCandidate::accepts(QWidget* owner, QString& name, int place) const {
    const auto refuse = [&](const QString& why) {
        Messages::warn(owner, why, windowTitle());
        return false;
    };
    // Without a limit: nothing is cut off unasked.
    name = mdlStringConv::ConvertString(name.trimmed(), m_info->rule.mode, 0).text.trimmed();
    // These checks come after the conversion, which can change the length or make the name equal
    // to another. The caller gets the converted name back through the reference.
    if (name.isEmpty()) return refuse("名前が入力されていません。");
    // The limit is in bytes, not in characters.
    if (Text::byteLength(name) > m_info->rule.limit) return refuse("使用されている文字数が多すぎます。");
    // The entry's own place is left out, so an edited word may keep its name; -1 leaves out none.
    for (int i = 0; i < m_current->names.size(); ++i)
        if (i != place && m_current->names[i] == name)
            return refuse(QString("'%1’は既に存在しています。").arg(name));
    return true;
}

void frmCandidate::addEntry() {
    NameDialog dialog(this, "新しい名前の追加");
    dialog.setAdding(true);
    dialog.setInputMode(m_info->input);
    dialog.setDigitsOnly(m_info->input == basIMEMode::Disabled);
    // Takes the name by value, so that accepts can change it and the converted form is what gets
    // stored and shown.
    dialog.acceptName = [&](QString name) {
        if (!accepts(&dialog, name, -1)) return false;
        // The word goes to the end of both names and the view, which keeps the indexes equal.
        m_current->names << name;
        append({}, {name});
        return true;
    };
    dialog.exec();
}

void frmCandidate::editEntry(QTreeWidgetItem* row) {
    // Stays right while the dialog is open, since exec is modal and nobody can move the rows
    // meanwhile.
    const int place = lvMst->indexOfTopLevelItem(row);
    NameDialog dialog(this, "名前の変更");
    dialog.setText(row->text(0));
    dialog.setDigitsOnly(m_info->input == basIMEMode::Disabled);
    dialog.acceptName = [&](QString name) {
        if (!accepts(&dialog, name, place)) return false;
        m_current->names[place] = name;
        row->setText(0, name);
        return true;
    };
    dialog.exec();
}

bool frmCandidate::deleteEntry(QTreeWidgetItem* row) {
    // The index still holds, because deleteSelected removes the row after this returns.
    m_current->names.removeAt(lvMst->indexOfTopLevelItem(row));
    return true;
}

bool frmCandidate::moveEntry(int from, int to) {
    // Does to names what moveSelected then does to the rows: taken out at from, put in at to.
    m_current->names.move(from, to);
    return true;
}

void frmCandidate::reset() {
    if (!Messages::ask(this, "登録内容をリセットしてよろしいですか?", "リセット", QMessageBox::No)) return;
    // Stored keeps the words of the master, so the reset counts as a change only if the built-in
    // words differ from them. For the same reason chooseList shows these names without reading
    // again.
    m_current->names = m_info->builtInWords();
    chooseList();
}

// --- storing ----------------------------------------------------------------------------------------------

QString frmCandidate::changed() const {
    // Compares whole lists, order included: a word moved up and down again is no change.
    const bool isAny = std::ranges::any_of(m_lists, [](const auto& list) { return list.second.isChanged(); });
    return isAny ? "入力候補" : QString();
}

// The lists lie in two files: both have everything before either keeps it.
void frmCandidate::keepChanges() {
    // The keys are the addresses of the two members that masterOf returns, so lists of the same
    // master share a transaction. It begins with the first changed list; a master without changes
    // gets none.
    std::map<const Database*, std::unique_ptr<Transaction>> transactions;
    for (const auto& [list, words] : m_lists) {
        if (!words.isChanged()) continue;
        const WordListInfo& info = WordLists::info(list);
        const Database& master = masterOf(info);
        if (auto& transaction = transactions[&master]; !transaction)
            transaction = std::make_unique<Transaction>(master);
        // The table is written anew, with numbers from the place in the list: three words get 1,
        // 2, 3, whatever they had before.
        master.execute(QString("DELETE FROM %1").arg(info.table));
        int place = 0;
        for (const QString& name : words.names) {
            ++place;
            master.insert(info.table, {{"ID", place}, {"Name", name}, {"ViewNo", place}});
        }
    }
    // An exception above leaves this loop out, so neither master is committed.
    for (const auto& [master, transaction] : transactions)
        transaction->commit();
}
