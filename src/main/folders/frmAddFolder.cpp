#include "frmAddFolder.h"

#include "FolderMaster.h"
#include "FolderTree.h"
#include "JobFolders.h"
#include "JobSession.h"
#include "ListView.h"
#include "Messages.h"
#include "PointerHourglass.h"
#include "ProjectDatabase.h"
#include "basErrTrap.h"
#include "basMoveForm.h"
#include "mdlStrConvMain.h"
#include "mdlStringConvMsg.h"

#include <QCheckBox>
#include <QComboBox>
#include <QHeaderView>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>
#include <QRadioButton>
#include <QTabBar>
#include <QVBoxLayout>

static const QString caption = QStringLiteral("フォルダの追加");

namespace {

// The readings that begin with a row of the syllabary.
struct Row {
    const char16_t* tab;
    char16_t first;
    char16_t last;
};

constexpr Row rows[] = {
    {u"あ", u'ア', u'オ'}, {u"か", u'カ', u'ゴ'}, {u"さ", u'サ', u'ゾ'}, {u"た", u'タ', u'ド'},
    {u"な", u'ナ', u'ノ'}, {u"は", u'ハ', u'ポ'}, {u"ま", u'マ', u'モ'}, {u"や", u'ヤ', u'ヨ'},
    {u"ら", u'ラ', u'ロ'}, {u"わ", u'ワ', u'ン'}, {u"全て", 0, 0xffff},
};

bool matches(const QString& reading, const Row& row) {
    const QChar first = reading.isEmpty() ? QChar(0) : reading.front();
    return first >= QChar(row.first) && first <= QChar(row.last);
}

} // namespace

frmAddFolder::frmAddFolder(JobSession& session, FolderTree* addTree, QWidget* owner)
    : QDialog(owner),
      m_session(session),
      m_tree(addTree),
      tabQueryChar(new QTabBar),
      lvName(new ListView({"名前", "フリガナ"})),
      chkFilter(new QCheckBox),
      lblAddTo(new QLabel),
      optBelow(new QRadioButton("下の階層(&U)")),
      optBeside(new QRadioButton("同じ階層(&S)")),
      cboName(new QComboBox),
      cmdEdit(new QPushButton("編集(&E)...")),
      cmdAdd(new QPushButton("追加(&A)")) {
    setWindowTitle(caption);
    build();

    connect(tabQueryChar, &QTabBar::currentChanged, this, &frmAddFolder::showList);
    connect(chkFilter, &QCheckBox::toggled, this, &frmAddFolder::showNames);
    connect(optBeside, &QRadioButton::toggled, this, &frmAddFolder::showTarget);
    connect(lvName, &QTreeWidget::currentItemChanged, this, [this](const QTreeWidgetItem* item) {
        if (item) cboName->setEditText(item->text(0));
    });
    connect(lvName, &QTreeWidget::itemDoubleClicked, this, [this] { cmdAdd->click(); });
    connect(cmdAdd, &QPushButton::clicked, this, &frmAddFolder::add);
    connect(cmdEdit, &QPushButton::clicked, this, [this] {
        QStringList names{cboName->currentText()};
        for (const TreeNode* node = target(); FolderTree::levelOf(node) > 2; node = node->parentNode())
            names.prepend(node->text());
        editCandidates(m_level, names);
    });
    connect(&session, &JobSession::foldersChanged, this, &frmAddFolder::showTarget);
    connect(&session, &JobSession::closed, this, &QWidget::hide);
    basMoveForm::CenterForm(this);
}

void frmAddFolder::build() {
    for (const Row& row : rows)
        tabQueryChar->addTab(QString::fromUtf16(row.tab));
    tabQueryChar->setCurrentIndex(tabQueryChar->count() - 1);
    tabQueryChar->setExpanding(false);
    tabQueryChar->setUsesScrollButtons(false);
    tabQueryChar->setDrawBase(false);
    lvName->setSortingEnabled(true);
    for (int column : {0, 1}) // the names stand in ascending order already
        lvName->headerItem()->setData(column, Qt::InitialSortOrderRole, Qt::DescendingOrder);
    lvName->setColumnWidth(0, 240);
    chkFilter->setChecked(true);
    optBelow->setChecked(true);
    cboName->setEditable(true);
    cboName->setInsertPolicy(QComboBox::NoInsert);
    cboName->setCompleter(nullptr); // it would take the Enter key, and complete short names to longer ones
    cboName->setMaxVisibleItems(16);
    lblAddTo->setMinimumWidth(1); // a long path is told by its tool tip
    cmdAdd->setDefault(true);
    auto* cmdSwitch = new QPushButton("切り替え(&W)...");
    auto* cmdClose = new QPushButton("閉じる(&C)");
    connect(cmdSwitch, &QPushButton::clicked, this, &frmAddFolder::switchWanted);
    connect(cmdClose, &QPushButton::clicked, this, &QDialog::reject);
    for (QPushButton* button : {cmdEdit, cmdSwitch, cmdClose})
        button->setAutoDefault(false);

    auto* place = new QHBoxLayout;
    place->addWidget(new QLabel("追加先 :"));
    place->addWidget(lblAddTo, 1);
    place->addWidget(optBelow);
    place->addWidget(optBeside);
    auto* name = new QHBoxLayout;
    auto* lblName = new QLabel("名前(&N):");
    lblName->setBuddy(cboName);
    name->addWidget(lblName);
    name->addWidget(cboName, 1);
    auto* buttons = new QHBoxLayout;
    buttons->addWidget(cmdEdit);
    buttons->addWidget(cmdSwitch);
    buttons->addStretch();
    buttons->addWidget(cmdAdd);
    buttons->addWidget(cmdClose);

    auto* layout = new QVBoxLayout(this);
    layout->addWidget(tabQueryChar);
    layout->addWidget(lvName, 1);
    layout->addWidget(chkFilter);
    layout->addLayout(place);
    layout->addLayout(name);
    layout->addLayout(buttons);
    resize(520, 460);
}

void frmAddFolder::setAddLevelType(AddLevelType type) {
    (type == Below ? optBelow : optBeside)->setChecked(true);
}

void frmAddFolder::showEvent(QShowEvent* event) {
    QDialog::showEvent(event);
    showTarget();
    cboName->setFocus();
    cboName->lineEdit()->selectAll();
}

// --- where to -----------------------------------------------------------------------------------------

const TreeNode* frmAddFolder::target() const {
    const TreeNode* node = m_tree->selectedNode();
    if (node && optBeside->isChecked()) node = node->parentNode();
    return node && (!node->parentNode() || FolderTree::isFolder(node)) ? node : nullptr;
}

void frmAddFolder::showTarget() {
    if (!isVisible()) return;
    const TreeNode* parent = target();
    const int level = parent ? FolderTree::levelOf(parent) + 1 : 0;
    const bool canAdd = level >= 1 && level <= JobFolders::deepestLevel && !m_session.database().IsReadOnly();
    const QString path = FolderTree::pathOf(parent);
    lblAddTo->setText(path);
    lblAddTo->setToolTip(path);
    cmdAdd->setEnabled(canAdd);
    cboName->setEnabled(canAdd);
    cmdEdit->setEnabled(canAdd && editCandidates);

    const bool dependsOnTarget = (level == 4 || level == 5) && chkFilter->isChecked();
    if (level == m_level && !dependsOnTarget) return;
    m_level = level;
    showNames();
}

// --- names ----------------------------------------------------------------------------------------------

void frmAddFolder::reloadNames() {
    m_level = 0;
    showTarget();
}

void frmAddFolder::showNames() {
    const bool isWorkTypeBelow = m_level == 4; // else below a kind
    chkFilter->setVisible(m_level == 4 || m_level == 5);
    chkFilter->setText(isWorkTypeBelow ? "工種に含まれる種別のみ表示(&C)" : "種別に含まれる細別のみ表示(&C)");
    chkFilter->setToolTip(isWorkTypeBelow ? "選択した工種に含まれている種別のみを表示します"
                                          : "選択した種別に含まれている細別のみを表示します");
    const bool hasReadings = m_level <= 5;
    tabQueryChar->setVisible(hasReadings);
    lvName->setColumnHidden(1, !hasReadings);
    const QString levelName =
        m_level == 0 ? QString() : " - " + PhotoItems::info(JobFolders::ItemOf(m_level)).captionText();
    setWindowTitle(caption + levelName);
    showList();
}

void frmAddFolder::showList() {
    const PointerHourglass hourglass;
    const QSignalBlocker quiet(lvName);
    lvName->clear();
    lvName->header()->setSortIndicator(-1, Qt::AscendingOrder); // the master's own order
    cboName->clear();
    const TreeNode* parent = target();
    if (!parent || m_level == 0 || m_level > JobFolders::deepestLevel) return;

    QString workType, kind;
    if (chkFilter->isChecked() && m_level == 4) workType = parent->text();
    if (chkFilter->isChecked() && m_level == 5) {
        workType = parent->parentNode()->text();
        kind = parent->text();
    }
    const Row& row = rows[tabQueryChar->currentIndex()];
    for (const FolderMaster::Candidate& candidate : FolderMaster::Candidates(m_level, workType, kind)) {
        cboName->addItem(candidate.name);
        if (m_level > 5 || matches(candidate.reading, row))
            lvName->add({}, {candidate.name, candidate.reading});
    }
    lvName->setCurrentItem(lvName->row(0));
    cboName->setEditText(lvName->count() > 0 ? lvName->row(0)->text(0) : QString());
}

// --- adding ---------------------------------------------------------------------------------------------

void frmAddFolder::add() {
    const TreeNode* parent = target();
    if (!parent || m_session.isBusy()) return;
    ProjectDatabase& job = m_session.database();
    const int parentId = std::max(0, FolderTree::folderOf(parent)); // the job itself is the top
    const ConvertedText converted =
        mdlStrConvMain::Convert(job, JobFolders::ItemOf(m_level), cboName->currentText().trimmed());
    mdlStringConvMsg::ShowStringConvMessage(this, converted.changes);
    const QString name = converted.text.trimmed();
    if (name.isEmpty()) return;

    int added = 0;
    const bool isDone = basErrTrap::reported([&] {
        const Database& database = job.RequireConnection();
        if (JobFolders::FindChild(database, parentId, name) == 0)
            added = JobFolders::Add(database, parentId, name);
    });
    if (!isDone) return;
    if (added == 0)
        return Messages::warn(this, QString("フォルダ名 '%1' は既に存在します。").arg(name), windowTitle());
    emit m_session.foldersChanged();
    m_tree->scrollToItem(m_tree->folderNode(added));
    cboName->lineEdit()->selectAll(); // the next name takes its place
}
