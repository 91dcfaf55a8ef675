/*
 * Walks a code master through SQL queries, one list a level. A selection, by the user or by
 * program, runs levelChosen(), which empties the lists to the right and fills the next one at
 * once, so a whole path can be chosen in a simple loop. A list with a single entry chooses it
 * itself, which may carry on through several levels. The database must be open before anything is
 * chosen. Confirming collects the results in takeChoice(), then either signals them or closes the
 * dialog through done().
 */
#include "CodePicker.h"

#include "Failure.h"
#include "Messages.h"
#include "PointerHourglass.h"
#include "Text.h"
#include "basMoveForm.h"
#include "basScreen.h"

#include <QGridLayout>
#include <QKeyEvent>
#include <QLabel>
#include <QListWidget>
#include <QPushButton>

namespace {

// The plain code and name are kept beside the shown text, which may join them or stand in for a
// missing name.
enum Role { CodeRole = Qt::UserRole, NameRole };

// A first arrow key chooses the first entry; by itself a list would take its focus mark for a choice and go
// on to the second.
class LevelList : public QListWidget {
protected:
    void keyPressEvent(QKeyEvent* event) override {
        const bool arrow = event->key() == Qt::Key_Down || event->key() == Qt::Key_Up;
        if (arrow && count() && selectedItems().isEmpty()) return setCurrentRow(0);
        QListWidget::keyPressEvent(event);
    }
};

int numberOf(const QString& code) {
    return int(Text::leadingNumber(code));
}

} // namespace

// Only a reference to the table is kept, so it must outlive the dialog.
CodePicker::CodePicker(const PickerTable& table, QWidget* owner)
    : QDialog(owner), m_table(table), cmdAdd(new QPushButton), cmdClose(new QPushButton) {
    setWindowTitle(table.caption);
    auto* layout = new QGridLayout(this);
    layout->setSizeConstraint(QLayout::SetFixedSize);
    for (const PickerLevel& level : table.levels) {
        QListWidget* list = makeList(level);
        // makeList() has already appended the list, so its own index is the size less one.
        const int column = int(m_lists.size()) - 1;
        if (!level.label.isEmpty()) {
            auto* label = new QLabel(level.label);
            label->setBuddy(list);
            layout->addWidget(label, 0, column);
        }
        layout->addWidget(list, 1, column);
    }

    cmdAdd->setObjectName("cmdAdd");
    cmdAdd->setDefault(true);
    cmdAdd->setEnabled(false);
    cmdClose->setObjectName("cmdClose");
    // Otherwise this button would become the default one on getting the focus, and Enter would
    // cancel.
    cmdClose->setAutoDefault(false);
    cmdAdd->setText("選択(&E)");
    cmdClose->setText("キャンセル");
    connect(cmdAdd, &QPushButton::clicked, this, &CodePicker::confirm);
    connect(cmdClose, &QPushButton::clicked, this, &QDialog::reject);
    auto* buttons = new QHBoxLayout;
    buttons->addWidget(new QLabel(table.hint), 1);
    buttons->addWidget(cmdAdd);
    buttons->addWidget(cmdClose);
    layout->addLayout(buttons, 2, 0, 1, int(m_lists.size()));
    basMoveForm::CenterForm(this);
}

QListWidget* CodePicker::makeList(const PickerLevel& level) {
    // Taken before the list is appended, and copied into the handlers below as the number of their
    // level.
    const int index = int(m_lists.size());
    auto* list = new LevelList;
    list->setObjectName(QString("lstData%1").arg(index + 1));
    list->setFixedSize(basScreen::toPixels(level.width, m_table.height));
    list->setTextElideMode(Qt::ElideNone);
    connect(list, &QListWidget::itemSelectionChanged, this, [this, index] { levelChosen(index); });
    // A double click in an earlier list only chooses. The last level is asked for at each click
    // because it moves when lists are disabled.
    connect(list, &QListWidget::itemDoubleClicked, this, [this, index] {
        if (index == lastLevel()) confirm();
    });
    m_lists << list;
    return list;
}

bool CodePicker::OpenDatabase(const QString& path) {
    m_lists[0]->setFocus(); // the last choice ended in another one
    return attempt([&] {
        // Emptied before the file is opened, so a failure leaves no entries of an earlier use.
        closeFrom(0);
        if (!m_master.isOpen()) m_master = Database::open(path, Database::Mode::ReadOnly);
        fill(0);
    });
}

bool CodePicker::open(const QString& path) {
    if (OpenDatabase(path)) return true;
    QWidget* owner = parentWidget() ? parentWidget()->window() : nullptr;
    Messages::warn(owner, "ファイルが開けませんでした。ファイルが見つからないかまたは壊れています。",
                   owner ? owner->windowTitle() : QString());
    return false;
}

// Takes the field's lower left corner on the screen and converts it from pixels to twips, which
// the move expects.
void CodePicker::placeBelow(const QWidget* field) {
    const QPoint corner = field->mapToGlobal(QPoint(0, field->height()));
    basMoveForm::MoveFormInWorkArea(this, corner.x() * basScreen::GetTwipsPerPixelX(),
                                    corner.y() * basScreen::GetTwipsPerPixelY());
}

void CodePicker::setSuccession(bool succession) {
    m_succession = succession;
    cmdAdd->setText(succession ? "追加(&A)" : "OK");
    cmdClose->setText(succession ? "閉じる(&C)" : "キャンセル");
}

// Levels

// Empties the level and those below it.
void CodePicker::closeFrom(int level) {
    // Enabling undoes what fill() does to levels without entries. Clearing a list that has a
    // choice signals as well; levelChosen() then finds no selection and fills nothing.
    for (; level < m_lists.size(); ++level) {
        m_lists[level]->clear();
        m_lists[level]->setToolTip({});
        m_lists[level]->setEnabled(true);
    }
    updateButton();
}

// Needs a choice in each level above, as their codes narrow the query: the third level asks WHERE
// first = ? AND second = ?. The level's table must therefore have the code columns of those above.
void CodePicker::fill(int level) {
    const PickerLevel& table = m_table.levels[level];
    QString sql =
        QString("SELECT %1, %2 FROM %3")
            .arg(Database::quoted(table.code), Database::quoted(table.name), Database::quoted(table.table));
    QVariantList codes;
    for (int above = 0; above < level; ++above) {
        sql += (above ? " AND " : " WHERE ") + Database::quoted(m_table.levels[above].code) + " = ?";
        codes << chosen(above).code;
    }
    QListWidget* list = m_lists[level];
    // Unsorted levels keep the order of the rows in the table.
    Query rows(m_master, sql + " ORDER BY " + (table.sorted ? Database::quoted(table.code) : "rowid"), codes);
    while (rows.next()) {
        // Given the list as its parent, the item is appended and owned by it. A NULL name is told
        // apart from an empty one.
        auto* item = new QListWidgetItem(entryText(level, rows.text(0), rows.text(1), !rows.isNull(1)), list);
        item->setData(CodeRole, rows.text(0));
        item->setData(NameRole, rows.text(1));
    }
    // This runs levelChosen() and fills the next level before it returns.
    if (list->count() == 1) list->setCurrentRow(0);
    // Where a code may end early, the levels without rows are disabled, so lastLevel() falls back
    // to the one above. Otherwise the empty list stays enabled and the choice can't be confirmed.
    if (list->count() || !m_table.endsAnywhere) return;
    for (; level < m_lists.size(); ++level) {
        m_lists[level]->addItem("(なし)");
        m_lists[level]->setEnabled(false);
    }
}

void CodePicker::levelChosen(int level) {
    QListWidget* list = m_lists[level];
    const QList<QListWidgetItem*> items = list->selectedItems();
    // Entries aren't shortened with dots, so one wider than its list can be read whole here.
    list->setToolTip(items.isEmpty() ? QString() : items.first()->text());
    closeFrom(level + 1);
    if (!items.isEmpty() && level + 1 < m_lists.size()) attempt([&] { fill(level + 1); });
    // Again after fill(), which may have disabled lists and so moved the last level; closeFrom()
    // still saw them enabled.
    updateButton();
}

// With three levels of which the last two are disabled this gives 0. It stops there even if the
// first is disabled too.
int CodePicker::lastLevel() const {
    int level = int(m_lists.size()) - 1;
    while (level > 0 && !m_lists[level]->isEnabled())
        --level;
    return level;
}

// The last level is enough to look at: it has entries only while those above it are chosen.
void CodePicker::updateButton() {
    cmdAdd->setEnabled(!m_lists[lastLevel()]->selectedItems().isEmpty());
}

QString CodePicker::entryText(int, const QString& code, const QString& name, bool named) const {
    if (m_table.showsCodes) return code + ": " + name;
    return named ? name : m_table.noName;
}

// Choices

CodePicker::Entry CodePicker::chosen(int level) const {
    // A level without a choice, such as a disabled one, gives an empty code and name, which add
    // nothing when joined.
    const QList<QListWidgetItem*> items = m_lists[level]->selectedItems();
    if (items.isEmpty()) return {};
    return {items.first()->data(CodeRole).toString(), items.first()->data(NameRole).toString()};
}

QStringList CodePicker::chosenCodes() const {
    QStringList codes;
    for (int level = 0; level < m_lists.size(); ++level)
        codes << chosen(level).code;
    return codes;
}

void CodePicker::choose(const QStringList& codes) {
    // Without this, choosing the row that is already selected would signal nothing, and the lower
    // levels would keep their old choices.
    m_lists[0]->clearSelection();
    for (int level = 0; level < codes.size(); ++level) {
        for (int row = 0; row < m_lists[level]->count(); ++row) {
            const QString code = m_lists[level]->item(row)->data(CodeRole).toString();
            if (numberOf(code) != numberOf(codes[level])) continue;
            // Fills the next list at once, so the next round already searches the right entries.
            // There must be no more codes than levels.
            m_lists[level]->setCurrentRow(row);
            break;
        }
    }
}

// Cuts the code by the digits of each level: with 2 and 3 digits, 13101 becomes 13 and 101. A code
// that is too short gives empty parts.
void CodePicker::chooseCode(const QString& code) {
    const PointerHourglass pointer;
    m_code = code;
    QStringList parts;
    int start = 0;
    for (const PickerLevel& level : m_table.levels) {
        parts << code.mid(start, level.digits);
        start += level.digits;
    }
    choose(parts);
}

void CodePicker::chooseFirst() {
    m_lists[0]->clearSelection();
    m_lists[0]->setCurrentRow(0);
}

void CodePicker::chooseName(int level, const QString& name) {
    for (int row = 0; row < m_lists[level]->count(); ++row) {
        if (m_lists[level]->item(row)->data(NameRole).toString() == name)
            return m_lists[level]->setCurrentRow(row);
    }
}

// The reverse of chooseCode(): 13 and 101 are joined to 13101, provided that each code has the
// full digits of its level.
bool CodePicker::takeChoice() {
    m_code = chosenCodes().join(QString());
    m_name.clear();
    for (int level = 0; level < m_lists.size(); ++level)
        m_name += chosen(level).name;
    return true;
}

void CodePicker::clearResults() {
    m_code.clear();
    m_name.clear();
}

void CodePicker::confirm() {
    // A double click gets here without the button, so its state is checked again.
    if (!cmdAdd->isEnabled() || !takeChoice()) return;
    if (m_succession)
        emit Selected(m_code, m_name);
    else
        accept();
}

// Every way out comes through here, closing the window included.
void CodePicker::done(int result) {
    // Set before QDialog::done(), which emits the signals on which a caller may read the results.
    // Clearing matters after a cancel, as chooseCode() has put the present code into m_code.
    m_selected = result == Accepted;
    if (!m_selected) clearResults();
    QDialog::done(result);
}
