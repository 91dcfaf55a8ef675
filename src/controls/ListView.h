// A list with columns whose rows have keys.
#pragma once

#include <QTreeWidget>

class ListView : public QTreeWidget {
    Q_OBJECT

public:
    explicit ListView(QWidget* parent = nullptr);
    explicit ListView(const QStringList& headers, QWidget* parent = nullptr);

    QTreeWidgetItem* add(const QString& key, const QStringList& texts, const QIcon& icon = {});
    QTreeWidgetItem* item(const QString& key) const; // letter case counts
    QTreeWidgetItem* row(int index) const { return topLevelItem(index); }
    int count() const { return topLevelItemCount(); }
    QStringList names() const; // the first text of each row

    static QString key(const QTreeWidgetItem* item);
    static void setKey(QTreeWidgetItem* item, const QString& key);
};
