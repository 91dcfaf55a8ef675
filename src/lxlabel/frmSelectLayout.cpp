/*
 * Shows a list of layouts and reports what the user wants done with which one. It works on its own
 * copy of the list, so a deletion reaches the caller only through sheets(). Since the rows can be
 * sorted, each carries the place of its layout in that copy, and place() reads this number rather
 * than the row's position. choose() records the action and accepts; cancelling rejects and leaves
 * the choice at None.
 */
#include "frmSelectLayout.h"

#include "Icons.h"
#include "Messages.h"
#include "basMoveForm.h"

#include <QHeaderView>
#include <QLabel>
#include <QPushButton>
#include <QTreeWidget>
#include <QVBoxLayout>

frmSelectLayout::frmSelectLayout(const QList<LabelSheet>& sheets, Source source, QWidget* owner, int place)
    : QDialog(owner), m_sheets(sheets), lvFile(new QTreeWidget) {
    setObjectName(QStringLiteral("frmSelectLayout"));
    setWindowTitle("レイアウトの選択");
    auto* text = new QLabel(source == Own ? "レイアウトを選択し、［編集］をクリックしてください。"
                                          : "レイアウトを選択し、［読み込み］をクリックしてください。");
    lvFile->setObjectName(QStringLiteral("lvFile"));
    lvFile->setHeaderLabels({"レイアウト名", "コメント"});
    lvFile->setRootIsDecorated(false);
    lvFile->setColumnWidth(0, 210);
    for (const LabelSheet& sheet : sheets) {
        auto* row = new QTreeWidgetItem(lvFile, {sheet.Name, sheet.Comment});
        row->setIcon(0, Icons::get(sheet.shType == LabelSheet::CaseSeal ? QStringLiteral("page")
                                                                        : QStringLiteral("disc")));
        // The item is already in the tree by now, so the count less one is its own place: 0 for
        // the first. This needs sorting to be still off.
        row->setData(0, Qt::UserRole, lvFile->topLevelItemCount() - 1);
        row->setToolTip(1, sheet.Comment);
    }
    // A place outside the list yields no item, and then no row is current.
    lvFile->setCurrentItem(lvFile->topLevelItem(place));
    lvFile->header()->setSortIndicator(-1, Qt::AscendingOrder); // the file's order until the user sorts
    // Switching this on sorts at once by the indicator's column, so the indicator has to be
    // cleared first.
    lvFile->setSortingEnabled(true);

    auto* buttons = new QVBoxLayout;
    const auto add = [&](const char* name, const QString& caption, const QString& tip, auto handler) {
        auto* button = new QPushButton(caption);
        button->setObjectName(QLatin1String(name));
        button->setToolTip(tip);
        connect(button, &QPushButton::clicked, this, handler);
        buttons->addWidget(button);
        return button;
    };
    QPushButton* first;
    if (source == Own) {
        first = add("cmdEdit", "編集(&E)", "選択しているレイアウトを編集します", [this] { choose(Edit); });
        add("cmdNew", "新規(&N)...", "新規レイアウトを作成します", [this] { choose(New); });
        m_forOne << add("cmdDel", "削除(&D)", "選択しているレイアウトを削除します",
                        [this] { deleteChosen(); })
                 << add("cmdPrev", "プレビュー(&V)", "選択しているレイアウトをプレビュー表示します",
                        [this] { choose(Preview); });
    } else {
        // Taking over a foreign layout is reported as Edit too, just as a double click is for
        // either source.
        first = add("cmdSelect", "読み込み(&I)...", "レイアウトを読み込みます", [this] { choose(Edit); });
    }
    m_forOne << first;
    first->setDefault(true);
    buttons->addStretch();
    add("cmdCancel", "キャンセル", "このダイアログを閉じます", [this] { reject(); });
    connect(lvFile, &QTreeWidget::itemDoubleClicked, this, [this] { choose(Edit); });

    auto* body = new QHBoxLayout;
    body->addWidget(lvFile, 1);
    body->addLayout(buttons);
    auto* layout = new QVBoxLayout(this);
    layout->addWidget(text);
    layout->addLayout(body);
    update();
    lvFile->setFocus();
    resize(720, 300);
    basMoveForm::CenterForm(this);
}

// Stays right after sorting, because it comes from the row's data; -1 without a current row.
int frmSelectLayout::place() const {
    const QTreeWidgetItem* row = lvFile->currentItem();
    return row ? row->data(0, Qt::UserRole).toInt() : -1;
}

// Disables the buttons that need a layout when the list is empty or has no current row. It hides
// QWidget::update().
void frmSelectLayout::update() {
    for (QPushButton* button : m_forOne)
        button->setEnabled(place() >= 0);
}

void frmSelectLayout::choose(Choice choice) {
    // New is the one action that needs no layout.
    if (choice != New && place() < 0) return;
    m_choice = choice;
    accept();
}

// Needs a current row, since at() doesn't accept -1; update() sees to it by disabling the button.
void frmSelectLayout::deleteChosen() {
    const int deleted = place();
    const Messages::Message question{m_sheets.at(deleted).Name + "を削除します。よろしいですか？",
                                     windowTitle(), QMessageBox::Warning,
                                     QMessageBox::Ok | QMessageBox::Cancel, QMessageBox::Cancel};
    if (Messages::show(this, question) != QMessageBox::Ok) return;
    m_sheets.removeAt(deleted);
    delete lvFile->currentItem();
    // Layouts behind the deleted one moved forward in m_sheets, so their stored places must
    // follow: after deleting 1 of 0, 1, 2, the row with 2 gets 1 and the row with 0 keeps it. The
    // loop visits every row because sorting may have mixed them.
    for (int i = 0; i < lvFile->topLevelItemCount(); ++i) {
        QTreeWidgetItem* row = lvFile->topLevelItem(i);
        const int before = row->data(0, Qt::UserRole).toInt();
        if (before > deleted) row->setData(0, Qt::UserRole, before - 1);
    }
    update();
}
