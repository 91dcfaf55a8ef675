/*
 * Lets the user pick a page layout from two lists, built-in and his own, and shows a small picture
 * of the one chosen. The radio buttons decide which list counts, so the choice is read through
 * them first and from the current row after that. Changes of option or row end in showState(),
 * which sets the buttons and the picture afresh. The layouts come from PageLayouts::load();
 * whenever the user's are read again the list is cleared, so the caller has to select a row
 * afterwards. Making, editing and deleting only go out as signals, and InitLayoutList() takes in
 * the result.
 */
#include "LayoutPicker.h"

#include "LayoutPicture.h"
#include "Messages.h"
#include "Options.h"
#include "mdlCreateObject.h"

#include <QGridLayout>
#include <QListWidget>
#include <QPushButton>
#include <QRadioButton>
#include <QStackedWidget>

// Rows count from 0 and layout numbers from 1, so row 2 is layout 3.
static constexpr int usualRow = 2; // three photos

// Without canDelete, cmdDel stays null, and whatever touches it has to test for that.
LayoutPicker::LayoutPicker(bool canDelete, QWidget* parent)
    : QWidget(parent),
      m_layouts(PageLayouts::load()),
      m_damageNotice([this] { tellOfDamage(); }),
      optDefined(new QRadioButton("既定義(&S)")),
      optUser(new QRadioButton("ユーザー定義(&U)")),
      lstDefLayout(new QListWidget),
      lstUserLayout(new QListWidget),
      m_lists(new QStackedWidget),
      imgLayout(new LayoutPicture) {
    optDefined->setObjectName("optLayout0");
    optUser->setObjectName("optLayout1");
    lstDefLayout->setObjectName("lstDefLayout");
    lstUserLayout->setObjectName("lstUserLayout");
    for (const CDesignSheet& sheet : std::as_const(m_layouts.builtIn))
        lstDefLayout->addItem(sheet.ShtName);
    m_lists->addWidget(lstDefLayout);
    m_lists->addWidget(lstUserLayout);
    m_lists->setMinimumSize(220, 180);

    cmdNew = addButton("cmdNew", "新規(&N)", "ユーザー定義レイアウトを新規作成します");
    cmdEdit = addButton("cmdEdit", "編集(&E)", "選択されたユーザー定義レイアウトを編集します");
    if (canDelete) cmdDel = addButton("cmdDel", "削除(&D)", "選択されたユーザー定義レイアウトを削除します");
    auto* buttons = new QHBoxLayout;
    buttons->addWidget(cmdNew);
    buttons->addWidget(cmdEdit);
    if (cmdDel) buttons->addWidget(cmdDel);
    buttons->addStretch();

    auto* options = new QHBoxLayout;
    options->addWidget(optDefined);
    options->addWidget(optUser);
    options->addStretch();
    auto* layout = new QGridLayout(this);
    layout->addLayout(options, 0, 0, 1, 2);
    layout->addWidget(m_lists, 1, 0);
    layout->addWidget(imgLayout, 1, 1);
    layout->addLayout(buttons, 2, 0, 1, 2);
    layout->setColumnStretch(0, 1);
    layout->setRowStretch(1, 1);

    // One connection is enough: the two options exclude each other, so optUser toggles whichever
    // of them is clicked.
    connect(optUser, &QRadioButton::toggled, this, &LayoutPicker::switchLists);
    // The signal is clicked and not toggled, since choose() also sets the options and must not
    // move the focus.
    for (QRadioButton* option : {optDefined, optUser}) // the arrow keys are for the list then
        connect(option, &QRadioButton::clicked, this, [this] { m_lists->currentWidget()->setFocus(); });
    connect(lstDefLayout, &QListWidget::currentRowChanged, this, &LayoutPicker::showState);
    connect(lstUserLayout, &QListWidget::currentRowChanged, this, &LayoutPicker::showState);
    // click() does nothing on a disabled button, so a double click obeys the same conditions as
    // the button.
    connect(lstUserLayout, &QListWidget::itemDoubleClicked, this, [this] { cmdEdit->click(); });
    connect(cmdNew, &QPushButton::clicked, this, &LayoutPicker::CreateLayout);
    connect(cmdEdit, &QPushButton::clicked, this, [this] { emit EditLayout(LayoutName()); });
    if (cmdDel) connect(cmdDel, &QPushButton::clicked, this, [this] { emit DeleteLayout(LayoutName()); });
    // Comes after the connections, so that the first choice already sets the buttons and the
    // picture.
    choose(usualRow + 1, {});
}

QPushButton* LayoutPicker::addButton(const char* name, const QString& caption, const QString& tip) {
    auto* button = new QPushButton(caption, this);
    button->setObjectName(name);
    button->setToolTip(tip);
    // Keeps Enter for the default button of the dialog around the picker.
    button->setAutoDefault(false);
    button->setFocusPolicy(Qt::TabFocus); // after a click the user goes on in the list
    QSizePolicy size = button->sizePolicy();
    // The buttons are hidden with the built-in list; keeping their room stops the lists from
    // jumping when the option changes.
    size.setRetainSizeWhenHidden(true);
    button->setSizePolicy(size);
    return button;
}

QString LayoutPicker::keyOf(const QListWidgetItem* item) {
    return item ? item->data(Qt::UserRole).toString() : QString();
}

// --- what is chosen --------------------------------------------------------------------------------------

void LayoutPicker::choose(int id, const QString& key) {
    // Numbers outside the list fall back to the usual row. With four built-in layouts, 4 gives row
    // 3, while 5 and 0 give row 2.
    const bool isBuiltIn = id >= 1 && id <= lstDefLayout->count();
    lstDefLayout->setCurrentRow(isBuiltIn ? id - 1 : usualRow);
    (id == PageLayouts::UserLayout ? optUser : optDefined)->setChecked(true);
    // Checking optUser may already have picked the first row through switchLists(). Reading the
    // list again drops that, so an unknown key ends with nothing chosen.
    readUserLayouts();
    if (!select(key)) lstUserLayout->setCurrentItem(nullptr);
}

bool LayoutPicker::select(const QString& key) {
    const CDesignSheet* sheet = key.isEmpty() ? nullptr : m_layouts.user.Item(key);
    // The distance from the start of the array is the row, because readUserLayouts() adds the
    // items in the order of m_layouts.user. Sorting the list widget would break this.
    if (sheet) lstUserLayout->setCurrentRow(int(sheet - m_layouts.user.constData()));
    return sheet;
}

bool LayoutPicker::hasChoice() const {
    // A built-in layout counts as chosen at once; with the user's own there must be a current row.
    return !optUser->isChecked() || lstUserLayout->currentItem();
}

int LayoutPicker::LayoutID() const {
    return optUser->isChecked() ? PageLayouts::UserLayout : lstDefLayout->currentRow() + 1;
}

QString LayoutPicker::LayoutName() const {
    return optUser->isChecked() ? keyOf(lstUserLayout->currentItem()) : QString();
}

void LayoutPicker::setCaptionsLeft(bool on) {
    m_captionsLeft = on;
    showState();
}

// --- lists -----------------------------------------------------------------------------------------------

void LayoutPicker::InitLayoutList() {
    if (!optUser->isChecked()) return;
    // Taken before the reading, which clears the list and with it the current item.
    const QString chosen = LayoutName();
    // A copy, as readUserLayouts() replaces m_layouts; it is needed to tell whether a layout was
    // added.
    const CDesignSheets before = m_layouts.user;
    readUserLayouts();
    const CDesignSheets& now = m_layouts.user;
    // A new layout is looked for only in the last place: if its key was not there before, it gets
    // selected. Otherwise the former choice is tried, then the stored one, then the first row, as
    // after a deletion.
    const bool isNew = !now.isEmpty() && !before.Item(now.last().Name);
    if (isNew)
        lstUserLayout->setCurrentRow(int(now.size()) - 1);
    else if (!select(chosen) && !select(Options::text(Option::LayoutName)))
        lstUserLayout->setCurrentRow(0);
}

void LayoutPicker::readUserLayouts() {
    m_layouts = PageLayouts::load();
    lstUserLayout->clear();
    for (const CDesignSheet& sheet : std::as_const(m_layouts.user)) {
        auto* item = new QListWidgetItem(sheet.ShtName, lstUserLayout);
        // The item shows ShtName but is found by Name, so the key travels with it.
        item->setData(Qt::UserRole, sheet.Name);
    }
    showState();
}

void LayoutPicker::switchLists() {
    const bool isOwn = optUser->isChecked();
    m_lists->setCurrentWidget(isOwn ? lstUserLayout : lstDefLayout);
    // On an empty list this changes nothing, and hasChoice() stays false.
    if (isOwn && !lstUserLayout->currentItem()) lstUserLayout->setCurrentRow(0);
    showState();
    tellOfDamage();
}

void LayoutPicker::showEvent(QShowEvent* event) {
    QWidget::showEvent(event);
    m_damageNotice.request();
}

// Why there are no layouts of the user's own.
void LayoutPicker::tellOfDamage() {
    if (!optUser->isChecked() || m_layouts.damage.isEmpty() || m_hasToldDamage || !isVisible()) return;
    // Set before the warning opens, so that a call arriving meanwhile doesn't bring a second one.
    // A call made while the picker is hidden leaves it unset, and showEvent() asks again.
    m_hasToldDamage = true;
    Messages::warn(window(), m_layouts.damage, window()->windowTitle());
}

void LayoutPicker::showState() {
    const bool isOwn = optUser->isChecked();
    const bool hasEditor = mdlCreateObject::IsInstalled("LXDSGN8");
    for (QPushButton* button : {cmdNew, cmdEdit, cmdDel})
        if (button) button->setVisible(isOwn);
    cmdNew->setEnabled(hasEditor);
    cmdEdit->setEnabled(hasEditor && lstUserLayout->currentItem());
    // The last of the user's layouts can't be deleted.
    if (cmdDel) cmdDel->setEnabled(lstUserLayout->currentItem() && lstUserLayout->count() > 1);
    if (hasChoice())
        imgLayout->setSheet(m_layouts.GetPageSheet(LayoutID(), LayoutName(), 1, m_captionsLeft, false));
    else
        imgLayout->clear();
}
