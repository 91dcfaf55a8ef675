/*
 * Offers folder names from the masters for one level of the tree and keeps the list, the combo box
 * and the buttons in step with it. showNames() and hideNames() set m_level and m_above, reload()
 * fits the widgets to them, and showList() fills both name lists. The list view holds what the
 * reading tab lets through, while the combo box holds all candidates and its text is the result
 * that name() gives. Level 0 means that there is no target; everything is then empty and only
 * switching the masters may stay possible.
 */
#include "FolderNamePicker.h"

#include "DefaultFolders.h"
#include "FolderMaster.h"
#include "JobFolders.h"
#include "ListView.h"
#include "MasterEditing.h"
#include "PointerHourglass.h"
#include "ProjectDatabase.h"
#include "ReadingTabs.h"
#include "basComboBox.h"
#include "mdlStrConvMain.h"

#include <QCheckBox>
#include <QComboBox>
#include <QHeaderView>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>
#include <QVBoxLayout>

#include <algorithm>
#include <utility>

FolderNamePicker::FolderNamePicker(const ProjectDatabase& job, QWidget* parent)
    : QWidget(parent),
      m_job(job),
      tabQueryChar(new ReadingTabs),
      lvName(new ListView({"名前", "フリガナ"})),
      chkFilter(new QCheckBox),
      cboName(new QComboBox),
      cmdEdit(new QPushButton("編集(&E)...")),
      cmdSwitch(new QPushButton("切り替え(&W)...")) {
    // Comes before the connections, so that ticking chkFilter in build() does not list names yet;
    // the reload() at the end does the first filling and puts the widgets into the state of level
    // 0.
    build();
    connect(tabQueryChar, &QTabBar::currentChanged, this, &FolderNamePicker::showList);
    connect(chkFilter, &QCheckBox::toggled, this, &FolderNamePicker::showList);
    // The signal brings no item when the list loses its current one, as edit() can cause for a
    // name outside the tab. The entered text must survive that.
    const auto takeName = [this](const QTreeWidgetItem* item) {
        if (item) cboName->setEditText(item->text(0));
    };
    connect(lvName, &QTreeWidget::currentItemChanged, this, takeName);
    connect(lvName, &QTreeWidget::itemClicked, this, takeName); // it may be the current one already
    connect(lvName, &QTreeWidget::itemDoubleClicked, this, &FolderNamePicker::chosen);
    connect(cmdEdit, &QPushButton::clicked, this, &FolderNamePicker::edit);
    connect(cmdSwitch, &QPushButton::clicked, this, [this] {
        if (MasterEditing::ShowFolderSwitch(window())) reload();
        enterName();
    });
    reload();
}

void FolderNamePicker::build() {
    lvName->setSortingEnabled(true);
    for (int column : {0, 1}) // the names stand in ascending order already
        lvName->headerItem()->setData(column, Qt::InitialSortOrderRole, Qt::DescendingOrder);
    lvName->setColumnWidth(0, 240);
    chkFilter->setChecked(true);
    basComboBox::MakeCellEditable(cboName); // a click behind a chosen name is there to add to it
    cboName->setMaxVisibleItems(16);
    cmdEdit->setObjectName("cmdEdit");
    for (QPushButton* button : {cmdEdit, cmdSwitch})
        button->setAutoDefault(false);

    auto* lblName = new QLabel("名前(&N):");
    lblName->setBuddy(cboName);
    auto* name = new QHBoxLayout;
    name->addWidget(lblName);
    name->addWidget(cboName, 1);
    name->addWidget(cmdEdit);
    name->addWidget(cmdSwitch);
    auto* layout = new QVBoxLayout(this);
    layout->setContentsMargins({});
    layout->addWidget(tabQueryChar);
    layout->addWidget(lvName, 1);
    layout->addWidget(chkFilter);
    layout->addLayout(name);
}

// --- which names -----------------------------------------------------------------------------------------

void FolderNamePicker::showNames(const QStringList& above) {
    // The new folder stands one below the last name: three names above give level 4, none gives
    // level 1. Below the deepest level nothing can be made, so the picker empties itself.
    const int level = int(above.size()) + 1;
    if (level > JobFolders::deepestLevel) return hideNames();
    const bool dependsOnTarget = (level == 4 || level == 5) && chkFilter->isChecked();
    const bool isShown = level == m_level && (!dependsOnTarget || above == m_above);
    m_level = level;
    // Stored even when the list stays as it is, because edit() and the next showList() read the
    // folders above from here.
    m_above = above;
    if (!isShown) reload();
}

void FolderNamePicker::hideNames() {
    if (m_level == 0) return;
    m_level = 0;
    m_above.clear();
    reload();
}

// Sets what depends on the level, then lists anew, which also replaces the entered text. Callers
// that want to keep that text must save it before, as edit() does.
void FolderNamePicker::reload() {
    const bool isWorkTypeBelow = m_level == 4; // else below a kind
    chkFilter->setVisible(m_level == 4 || m_level == 5);
    chkFilter->setText(isWorkTypeBelow ? "工種に含まれる種別のみ表示(&C)" : "種別に含まれる細別のみ表示(&C)");
    chkFilter->setToolTip(isWorkTypeBelow ? "選択した工種に含まれている種別のみを表示します"
                                          : "選択した種別に含まれている細別のみを表示します");
    // Below level 5 the names are free notes without readings, so both the tabs and the reading
    // column go.
    const bool hasReadings = m_level <= 5;
    tabQueryChar->setVisible(hasReadings);
    lvName->setColumnHidden(1, !hasReadings);
    cboName->setEnabled(m_level > 0);
    const bool areOurs = MasterEditing::AreWordsOurs();
    cmdEdit->setEnabled(areOurs && m_level > 0);
    cmdSwitch->setEnabled(areOurs);
    showList();
}

// Names are compared and shown in the job's own writing, so whatever comes from a master or from
// the default folders passes through here first.
QString FolderNamePicker::asInJob(int level, const QString& name) const {
    return mdlStrConvMain::Convert(m_job, JobFolders::ItemOf(level), name).text;
}

// What the job's standard has there: of the master's names its check refuses some.
QStringList FolderNamePicker::usualNames() const {
    // Walks from the top of the standard's default folders down along m_above and takes the names
    // found below the last one, once for the ordinary and once for the mechanical outline. Both
    // can hold the same name, hence the removal of duplicates at the end.
    QStringList names;
    for (const bool isMechanical : {false, true}) {
        FolderOutline place = DefaultFolders::For(m_job.GetStandardSettings(),
                                                  {.hasMachineMaking = true, .isMechanical = isMechanical});
        for (const QString& name : m_above) {
            const auto below = std::ranges::find(place.folders, name, &FolderOutline::name);
            if (below == place.folders.end()) return names;
            // The found folder lies inside place.folders, which this assignment replaces. The
            // explicit copy is made first, so the source is not destroyed while it is being read.
            place = FolderOutline(*below);
        }
        for (const FolderOutline& folder : std::as_const(place.folders))
            names << asInJob(m_level, folder.name);
    }
    names.removeDuplicates();
    return names;
}

void FolderNamePicker::showList() {
    const PointerHourglass hourglass;
    // Clearing and filling would otherwise send current items to takeName and overwrite the combo
    // box midway. That is why the first name is put into it by hand at the end.
    const QSignalBlocker quiet(lvName);
    lvName->clear();
    // Sorting is enabled on the list, so a column clicked earlier would sort the new rows as they
    // come in and undo the order made below.
    lvName->header()->setSortIndicator(-1, Qt::AscendingOrder); // the master's own order
    cboName->clear();
    if (m_level == 0) return;

    // The first two levels do not narrow the choice. For level 5 with A, B, C, D above, mid(2)
    // leaves C and D; for level 4 with A, B, C it leaves C. An empty list means no filter.
    const QStringList parents = chkFilter->isChecked() ? m_above.mid(2) : QStringList();
    const auto written = [this](int level, const QString& name) { return asInJob(level, name); };
    QList<FolderMaster::Candidate> candidates = FolderMaster::Candidates(m_level, parents, written);
    const QStringList usual = usualNames();
    // Usual names come first in the standard's order, the others after them in the master's. With
    // usual A, B and candidates X, B, A, Y the keys are (true,-1), (false,1), (false,0),
    // (true,-1), which gives A, B, X, Y. Without the first part the -1 of unknown names would win,
    // and only a stable sort keeps X before Y.
    std::ranges::stable_sort(candidates, {}, [&](const FolderMaster::Candidate& candidate) {
        return std::make_pair(!usual.contains(candidate.name), usual.indexOf(candidate.name));
    });
    for (const FolderMaster::Candidate& candidate : std::as_const(candidates)) {
        // The combo box gets each name whatever tab is chosen, so offered() can compare complete
        // lists before and after editing.
        cboName->addItem(candidate.name);
        if (m_level > 5 || tabQueryChar->accepts(candidate.reading))
            lvName->add({}, {candidate.name, candidate.reading});
    }
    lvName->setCurrentItem(lvName->row(0));
    cboName->setEditText(lvName->count() > 0 ? lvName->row(0)->text(0) : QString());
    cboName->lineEdit()->selectAll(); // a name that is typed takes the place of this one
}

QStringList FolderNamePicker::offered() const {
    QStringList names;
    for (int i = 0; i < cboName->count(); ++i)
        names << cboName->itemText(i);
    return names;
}

void FolderNamePicker::edit() {
    // Text and offers are taken before the editor opens, since reload() replaces both. Added()
    // then gets the old offers, the new ones and the old text to settle which name is entered.
    const QString entered = cboName->currentText();
    const QStringList before = offered();
    if (m_level > 5) {
        MasterEditing::ShowCandidate(window(), LXMSTED8::WordList::FolderNote);
    } else {
        const auto written = [this](int level, const QString& name) { return asInJob(level, name); };
        const QStringList names = FolderMaster::OwnNames(m_above.mid(2), written);
        // There may be no current row, for instance when the tab has no names; the editor then
        // gets an empty name as the last of the path.
        const QTreeWidgetItem* selected = lvName->currentItem();
        MasterEditing::ShowFolderEditor(window(), m_level,
                                        names + QStringList{selected ? selected->text(0) : QString()});
    }
    reload();
    const QString name = MasterEditing::Added(before, offered(), entered);
    // Without a match value(0) is null and no row is current. Where there is one, takeName has
    // already set the text, and setting it again does no harm.
    lvName->setCurrentItem(lvName->findItems(name, Qt::MatchExactly | Qt::MatchCaseSensitive).value(0));
    cboName->setEditText(name); // the tab may not have it
    enterName();                // else Enter would open the editor again
}

// --- the name --------------------------------------------------------------------------------------------

QString FolderNamePicker::levelName() const {
    return m_level == 0 ? QString() : PhotoItems::info(JobFolders::ItemOf(m_level)).captionText();
}

// Blanks around the name are cut off, so a field with nothing but blanks counts as empty.
QString FolderNamePicker::name() const {
    return cboName->currentText().trimmed();
}

void FolderNamePicker::enterName() {
    cboName->setFocus();
    cboName->lineEdit()->selectAll();
}
