// The work types, their kinds, and the subkinds of a kind: long lists, found by their readings.
#pragma once

#include "FolderNameEditor.h"

class QComboBox;
class ReadingTabs;

class frmKSSMaster : public FolderNameEditor {
    Q_OBJECT

public:
    explicit frmKSSMaster(const Database& master, QWidget* owner = nullptr);

    // 0 work types, 1 kinds, 2 subkinds. The names lead to the entry that is selected first; where the master
    // lacks the ones above it, the user chooses them.
    void SetLevel(int level, const QString& workType = {}, const QString& kind = {},
                  const QString& subkind = {});

protected:
    FolderEdits::Level level() const override { return FolderEdits::workTypes(m_level); }
    QVariantList parents() const override;
    bool allows(QWidget* owner, const QString& name) const override;
    bool canAdd() const override;
    bool deleteEntry(QTreeWidgetItem* row) override;

private:
    void fillParents(int depth, const QString& name);
    void showEntries();

    int m_level = 0;
    ReadingTabs* tabQueryChar;
    struct Parent {
        QWidget* frame;
        QComboBox* box;
    };
    Parent m_parents[2]; // fraKosyu with cboKosyu, fraSyubetu with cboSyubetu
};
