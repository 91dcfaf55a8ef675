/*
 * Builds a pane of search conditions and a paged list of what was found. prepare() fills the
 * fields from a job; the search button only emits searchWanted, and search() gets the job from its
 * caller, checks the input, joins the ticked conditions and keeps the ids in m_found. showPage()
 * cuts one page out of them and hands it over by pageChosen, while describePage() brings texts,
 * links and page numbers into line with m_found, m_page and m_pageSize. m_fields and
 * m_setup.fields run in parallel, so one index serves both.
 */
#include "SearchPane.h"

#include "Database.h"
#include "DateField.h"
#include "Messages.h"
#include "PointerHourglass.h"
#include "WheelGuard.h"
#include "basComboBox.h"

#include <QCheckBox>
#include <QComboBox>
#include <QFormLayout>
#include <QLabel>
#include <QListWidget>
#include <QLocale>
#include <QMenuBar>
#include <QPushButton>
#include <QScrollArea>
#include <QShortcut>
#include <QVBoxLayout>

#include <algorithm>
#include <utility>

static constexpr int most = 10000; // photos that are kept

// setup has been moved from by the time the page size is read, hence m_setup. describePage() needs
// the widgets from makeResults(), so it comes last.
SearchPane::SearchPane(SearchPaneSetup setup, QWidget* parent)
    : QWidget(parent), m_setup(std::move(setup)), m_pageSize(m_setup.usualPageSize) {
    auto* layout = new QVBoxLayout(this);
    layout->setContentsMargins({});
    layout->setSpacing(0);
    layout->addWidget(makeConditions(), 1);
    layout->addWidget(makeResults());
    describePage();
}

// A field has either two dates or a box; the pointers of the other sort stay null, and prepare()
// and canSearch() tell the two apart by from.
SearchPane::Field SearchPane::makeField(const SearchField& field) {
    Field result{new QCheckBox(field.caption), new QWidget};
    auto* layout = new QFormLayout(result.input);
    layout->setContentsMargins(20, 0, 0, 2);
    if (field.isDate) {
        layout->addRow("開始:", result.from = new DateField("yyyy/MM/dd", true));
        layout->addRow("終了:", result.to = new DateField("yyyy/MM/dd", true));
    } else {
        result.cboSearch = new QComboBox;
        result.cboSearch->setSizeAdjustPolicy(QComboBox::AdjustToMinimumContentsLengthWithIcon);
        result.cboSearch->setMinimumContentsLength(10);
        result.cboSearch->setMaxVisibleItems(20);
        // conditionOf() uses the index in the box as the index in choices, so the order has to
        // stay the same.
        for (const SearchField::Choice& choice : field.choices)
            result.cboSearch->addItem(choice.caption);
        if (field.choices.isEmpty()) basComboBox::MakeEditable(result.cboSearch);
        WheelGuard::guard(result.cboSearch);
        layout->addRow(result.cboSearch);
    }
    result.input->setFocusProxy(result.cboSearch ? static_cast<QWidget*>(result.cboSearch) : result.from);
    result.input->hide();
    // toggled also comes when prepare() sets the tick, clicked only from the user, so preparing
    // the pane doesn't move the focus. toggled comes first, so the input is visible when it gets
    // the focus.
    connect(result.chkSearch, &QCheckBox::toggled, result.input, &QWidget::setVisible);
    connect(result.chkSearch, &QCheckBox::clicked, result.input, [input = result.input](bool isOn) {
        if (isOn) input->setFocus(Qt::ShortcutFocusReason); // what is sought next takes the place of the last
    });
    return result;
}

QWidget* SearchPane::makeConditions() {
    auto* content = new QWidget;
    auto* layout = new QVBoxLayout(content);
    layout->setSpacing(2);
    auto* cmdSearch = new QPushButton("検索開始(&R)");
    cmdSearch->setObjectName("cmdSearch");
    connect(cmdSearch, &QPushButton::clicked, this, &SearchPane::searchWanted);
    layout->addWidget(cmdSearch, 0, Qt::AlignLeft);
    for (int i = 0; i < m_setup.fields.size(); ++i) {
        m_fields << makeField(m_setup.fields[i]);
        const Field& added = m_fields.last();
        added.chkSearch->setObjectName(QString("chkSearch%1").arg(i));
        if (added.cboSearch) added.cboSearch->setObjectName(QString("cboSearch%1").arg(i));
        // By index, not by reference: m_fields still grows and may move its elements.
        connect(added.chkSearch, &QCheckBox::toggled, this, [this, i] { offerWords(i); });
        layout->addWidget(added.chkSearch);
        layout->addWidget(added.input);
    }

    cboViewNum = new QComboBox;
    cboViewNum->setObjectName("cboViewNum");
    for (const int size : m_setup.pageSizes)
        cboViewNum->addItem(m_setup.pageSizeText.arg(size), size);
    cboViewNum->setCurrentIndex(cboViewNum->findData(m_setup.usualPageSize));
    WheelGuard::guard(cboViewNum);
    auto* pages = new QHBoxLayout;
    auto* label = new QLabel("結果表示:");
    label->setBuddy(cboViewNum);
    pages->addWidget(label);
    pages->addWidget(cboViewNum, 1);
    layout->addSpacing(6);
    layout->addLayout(pages);
    layout->addStretch();

    auto* area = new QScrollArea;
    area->setFrameShape(QFrame::NoFrame);
    area->setWidgetResizable(true);
    area->setWidget(content);
    // Only while the focus is among the conditions: in the list of pages Enter has to choose a
    // page.
    for (const Qt::Key key : {Qt::Key_Return, Qt::Key_Enter})
        connect(new QShortcut(key, content, nullptr, nullptr, Qt::WidgetWithChildrenShortcut),
                &QShortcut::activated, this, &SearchPane::searchWanted);
    return area;
}

// A button that looks like a link: blue while it leads somewhere.
static QPushButton* makeLink() {
    auto* link = new QPushButton;
    link->setFlat(true);
    link->setCursor(Qt::PointingHandCursor);
    QPalette colours = link->palette();
    for (const QPalette::ColorGroup group : {QPalette::Active, QPalette::Inactive})
        colours.setColor(group, QPalette::ButtonText, Qt::blue);
    link->setPalette(colours);
    return link;
}

QWidget* SearchPane::makeResults() {
    auto* frame = new QFrame;
    fraSearch = frame;
    frame->setFrameShape(QFrame::StyledPanel);
    lblSearchPages = new QLabel;
    lblSearchPages->setObjectName("lblSearchPages");
    pnlSearchPrev = makeLink();
    pnlSearchNext = makeLink();
    pnlSearchPrev->setObjectName("pnlSearchPrev");
    pnlSearchNext->setObjectName("pnlSearchNext");
    connect(pnlSearchPrev, &QPushButton::clicked, this, [this] { showPage(m_page - 1); });
    connect(pnlSearchNext, &QPushButton::clicked, this, [this] { showPage(m_page + 1); });

    vfaSearch = new QListWidget;
    vfaSearch->setObjectName("vfaSearch");
    vfaSearch->setFlow(QListView::LeftToRight);
    vfaSearch->setUniformItemSizes(true);
    vfaSearch->setSelectionMode(QAbstractItemView::NoSelection);
    vfaSearch->setHorizontalScrollMode(QAbstractItemView::ScrollPerPixel);
    vfaSearch->setVerticalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    vfaSearch->setFixedHeight(52);
    // One click can be reported as clicked and as activated, depending on the platform; the
    // comparison keeps the second from showing the page again.
    const auto choose = [this](const QListWidgetItem* item) {
        if (const int page = vfaSearch->row(item) + 1; page != m_page) showPage(page);
    };
    connect(vfaSearch, &QListWidget::itemClicked, this, choose);
    connect(vfaSearch, &QListWidget::itemActivated, this, choose);

    auto* layout = new QVBoxLayout(frame);
    layout->addWidget(new QLabel("検索結果"));
    layout->addWidget(lblSearchPages);
    auto* links = new QHBoxLayout;
    links->addWidget(pnlSearchPrev);
    links->addWidget(pnlSearchNext);
    layout->addLayout(links);
    layout->addWidget(vfaSearch);
    return frame;
}

// --- searching -------------------------------------------------------------------------------------------

// A key that is a menu's, too, would open neither.
void SearchPane::leaveKeysToMenus() {
    // Looked up at each prepare(), since the pane has to be in its window for the menu bar to be
    // found. A menu with (&P) in its text answers to Alt+P; a tick box with that key loses it.
    const auto* menus = window()->findChild<QMenuBar*>();
    if (!menus) return;
    for (const QAction* menu : menus->actions())
        for (const Field& field : m_fields)
            if (field.chkSearch->shortcut() == QKeySequence::mnemonic(menu->text()))
                field.chkSearch->setShortcut({});
}

void SearchPane::prepare(const Database& job, const QStringList& texts) {
    const PointerHourglass hourglass;
    leaveKeysToMenus();
    if (!m_setup.keepsPageSize) cboViewNum->setCurrentIndex(cboViewNum->findData(m_setup.usualPageSize));
    for (int i = 0; i < m_fields.size(); ++i) {
        const Field& field = m_fields[i];
        if (field.from) {
            field.from->setDate(QDate::currentDate());
            field.to->setDate(QDate::currentDate());
        } else if (m_setup.fields[i].choices.isEmpty()) {
            QStringList words;
            // The words are only kept here; offerWords() puts them into the box once the field is
            // ticked.
            for (Query word(job, m_setup.fields[i].words); word.next();)
                if (!word.text(0).isEmpty()) words << word.text(0);
            m_fields[i].words = words;
            field.cboSearch->clear();
            field.cboSearch->setEditText(texts.value(i));
        } else {
            field.cboSearch->setCurrentIndex(0);
        }
        // A text for the field ticks it; where texts is shorter than the fields, value() gives an
        // empty one and the tick goes.
        field.chkSearch->setChecked(!texts.value(i).trimmed().isEmpty());
        // setChecked() emits toggled only when the tick changes; a field that was ticked already
        // needs this call to get its new words.
        offerWords(i);
    }
    setFound({});
    fraSearch->setEnabled(false);
}

// A box with the titles of a large job takes long to fill: only those that the user sees are filled.
void SearchPane::offerWords(int index) {
    Field& field = m_fields[index];
    if (!field.chkSearch->isChecked() || field.words.isEmpty()) return;
    // The first words put into an empty box may replace what stands in it, so the text is saved
    // and set again. exchange() leaves no words behind, and a second call does nothing.
    const QString text = field.cboSearch->currentText();
    field.cboSearch->addItems(std::exchange(field.words, {}));
    basComboBox::FitComboDropWidth(field.cboSearch, window());
    basComboBox::SetComboText(field.cboSearch, text);
}

PhotoSearch::Condition SearchPane::conditionOf(int index) const {
    const Field& field = m_fields[index];
    const SearchField& setup = m_setup.fields[index];
    if (setup.isDate) return PhotoSearch::isShot(field.from->date(), field.to->date());
    if (!setup.choices.isEmpty()) return setup.choices[field.cboSearch->currentIndex()].condition;
    return PhotoSearch::holds(setup.column, field.cboSearch->currentText().trimmed());
}

bool SearchPane::canSearch() {
    if (!DateField::finishAll(*this)) return false;
    const auto isTicked = [](const Field& field) { return field.chkSearch->isChecked(); };
    if (std::none_of(m_fields.begin(), m_fields.end(), isTicked)) {
        Messages::warn(this, "検索条件を指定して下さい。", m_setup.title);
        return false;
    }
    for (const Field& field : m_fields) {
        // Only two valid dates can be in the wrong order; the same day for both is allowed.
        if (!isTicked(field) || !field.from || !field.to->date().isValid()) continue;
        if (!field.from->date().isValid() || field.from->date() <= field.to->date()) continue;
        Messages::warn(this, "検索する撮影年月日の終了日が開始日よりも前に指定されています。", m_setup.title);
        return false;
    }
    return true;
}

void SearchPane::search(const Database& job, const PhotoSearch::Condition& always) {
    if (!canSearch()) return;
    QList<PhotoSearch::Condition> conditions{always};
    for (int i = 0; i < m_fields.size(); ++i)
        if (m_fields[i].chkSearch->isChecked()) conditions << conditionOf(i);
    // Taken over only here, so that another choice in the box doesn't cut the present result into
    // other pages before the next search.
    m_pageSize = cboViewNum->currentData().toInt();
    setFound({});
    fraSearch->setEnabled(true);
    QList<int> found;
    {
        // The hourglass ends with the block, before a message can appear.
        const PointerHourglass hourglass;
        found = PhotoSearch::find(job, PhotoSearch::all(conditions), m_setup.tooMany);
    }
    // find() got tooMany as its limit, so reaching it means that there may be more. Of what came
    // back, at most 10000 are kept.
    if (found.size() >= m_setup.tooMany) Messages::warn(this, m_setup.tooManyFound, m_setup.title);
    setFound(found.first(std::min<qsizetype>(found.size(), most)));
    // Also for an empty result: pageChosen then hands over an empty list.
    showPage(1);
    if (found.isEmpty()) Messages::inform(this, m_setup.nothingFound, m_setup.title);
}

// --- pages -----------------------------------------------------------------------------------------------

int SearchPane::pageCount() const {
    // Rounds up: 101 photos at 50 a page give 150 / 50 = 3, 100 give 149 / 50 = 2, none give 0.
    return int(m_found.size() + m_pageSize - 1) / m_pageSize;
}

void SearchPane::setFound(const QList<int>& photos) {
    m_found = photos;
    m_page = 1;
    describePage();
}

void SearchPane::followNumbers(const QHash<int, int>& numbers) {
    // numbers leads from old ids to new ones. An id that isn't in it stays, one that leads to 0 is
    // dropped: with 7 to 9 and 8 to 0, the list 7, 8, 5 becomes 9, 5.
    for (int& photo : m_found)
        photo = numbers.value(photo, photo);
    m_found.removeAll(0);
    // The last page may be gone now. max() keeps the upper bound at 1 when there are no pages, as
    // clamp() needs a range that isn't reversed.
    m_page = std::clamp(m_page, 1, std::max(1, pageCount()));
    describePage();
}

void SearchPane::showPage(int page) {
    m_page = std::clamp(page, 1, std::max(1, pageCount()));
    describePage();
    // Page 3 at 50 a page starts at index 100; of 120 photos mid() then gives the 20 that are
    // left.
    emit pageChosen(m_found.mid((m_page - 1) * m_pageSize, m_pageSize));
}

void SearchPane::describePage() {
    const int pages = pageCount(), first = (m_page - 1) * m_pageSize + 1;
    const int last = int(std::min<qsizetype>(m_page * m_pageSize, m_found.size()));
    lblSearchPages->setText(m_found.isEmpty()
                                ? m_setup.noneText
                                : m_setup.foundText.arg(QLocale(QLocale::Japanese).toString(m_found.size()))
                                      .arg(first)
                                      .arg(last));
    pnlSearchPrev->setText(m_setup.previousText.arg(m_pageSize));
    pnlSearchNext->setText(m_setup.nextText.arg(m_pageSize));
    pnlSearchPrev->setEnabled(m_page > 1);
    pnlSearchNext->setEnabled(m_page < pages);

    // Items are reused and only the surplus goes. takeItem() hands over the item, so it has to be
    // deleted here.
    while (vfaSearch->count() > pages)
        delete vfaSearch->takeItem(vfaSearch->count() - 1);
    for (int page = 1; page <= pages; ++page) {
        if (page > vfaSearch->count()) {
            auto* added = new QListWidgetItem(QString::number(page), vfaSearch);
            added->setTextAlignment(Qt::AlignCenter);
            added->setSizeHint({std::max(30, vfaSearch->fontMetrics().horizontalAdvance("00000")), 30});
        }
        QListWidgetItem* item = vfaSearch->item(page - 1);
        const bool isCurrent = page == m_page;
        QFont font = vfaSearch->font();
        font.setUnderline(!isCurrent);
        item->setFont(font);
        item->setForeground(isCurrent ? Qt::magenta : Qt::blue);
    }
    // Moves only the list's current row; the list is connected for clicks and activation, so no
    // page is shown again.
    if (pages > 0) vfaSearch->setCurrentRow(m_page - 1);
}
