/*
 * Sets up a tree widget as a flat list whose rows are found by key. The key is item data in the
 * first column, written by setKey() and read back by key(), so it moves with its row when the list
 * is sorted.
 */
#include "ListView.h"

#include <QHeaderView>
#include <QStyledItemDelegate>

constexpr int KeyRole = Qt::UserRole + 1000; // callers have the roles below it

namespace {

// Rows with a little air, easier to hit and to read.
class RowDelegate : public QStyledItemDelegate {
public:
    using QStyledItemDelegate::QStyledItemDelegate;

    QSize sizeHint(const QStyleOptionViewItem& option, const QModelIndex& index) const override {
        return QStyledItemDelegate::sizeHint(option, index) + QSize(0, 4);
    }
};

} // namespace

ListView::ListView(QWidget* parent) : QTreeWidget(parent) {
    // The view doesn't own its delegate; the parent passed here does.
    setItemDelegate(new RowDelegate(this));
    setRootIsDecorated(false);
    // The view then measures one row and uses that height for all, which keeps long lists fast.
    setUniformRowHeights(true);
    setAllColumnsShowFocus(true);
    setExpandsOnDoubleClick(false);
    header()->setSectionsMovable(false);
}

ListView::ListView(const QStringList& headers, QWidget* parent) : ListView(parent) {
    setColumnCount(int(headers.size()));
    setHeaderLabels(headers);
}

QTreeWidgetItem* ListView::add(const QString& key, const QStringList& texts, const QIcon& icon) {
    auto* item = new QTreeWidgetItem(texts);
    setKey(item, key);
    item->setIcon(0, icon);
    addTopLevelItem(item);
    return item;
}

// Looks through the rows from the top: with duplicate keys the first one wins, and null means
// there is none.
QTreeWidgetItem* ListView::item(const QString& key) const {
    for (int i = 0; i < count(); ++i) {
        if (ListView::key(row(i)) == key) return row(i);
    }
    return nullptr;
}

QStringList ListView::names() const {
    QStringList names;
    for (int i = 0; i < count(); ++i)
        names << row(i)->text(0);
    return names;
}

QString ListView::key(const QTreeWidgetItem* item) {
    return item->data(0, KeyRole).toString();
}

void ListView::setKey(QTreeWidgetItem* item, const QString& key) {
    item->setData(0, KeyRole, key);
}
