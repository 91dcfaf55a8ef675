// A window in which the user edits a list: the buttons, what they mean for the list, and when they can be
// used. What the list holds, and how it is stored, know the windows that are made of this one.
#pragma once

#include "ListView.h"

#include <QDialog>

#include <functional>

class QLabel;
class QPushButton;
class QVBoxLayout;

class ListEditor : public QDialog {
    Q_OBJECT

public:
    void accept() override; // stays open when the changes can't be kept
    void reject() override; // asks first when there are any

protected:
    ListEditor(QWidget* owner, const QStringList& columns, bool hasOrder);

    virtual void addEntry() = 0;
    virtual void editEntry(QTreeWidgetItem* row) = 0;
    virtual bool deleteEntry(QTreeWidgetItem* row) = 0; // false when it stays
    // Exchanges the entry with a neighbour; false when both stay where they are.
    virtual bool moveEntry(int from, int to);
    virtual bool canAdd() const { return true; }
    virtual QString changed() const = 0; // what the user calls it; empty when nothing has changed
    virtual void keepChanges() = 0;      // throws

    // Empties the list, fills it and selects the first entry.
    void refill(const std::function<void()>& fill);
    void append(const QString& key, const QStringList& texts); // and selects it
    void updateButtons();

    QVBoxLayout* m_above; // for what the list depends on
    QLabel* lblList;
    ListView* lvMst;
    QPushButton* cmdAdd;
    QPushButton* cmdEdit;
    QPushButton* cmdDelete;
    QPushButton* cmdUp;
    QPushButton* cmdDown;
    QVBoxLayout* m_buttons;

private:
    QPushButton* addButton(const char* name, const QString& caption, const std::function<void()>& action);
    void deleteSelected();
    void moveSelected(int by);
};
