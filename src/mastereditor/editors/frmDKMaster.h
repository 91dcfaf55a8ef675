// The photo major classes and the photo classes: short lists in an order.
#pragma once

#include "FolderNameEditor.h"

class frmDKMaster : public FolderNameEditor {
    Q_OBJECT

public:
    explicit frmDKMaster(const Database& master, QWidget* owner = nullptr);

    void SetLevel(int level); // 0 major classes, 1 classes

protected:
    FolderEdits::Level level() const override { return FolderEdits::photoClasses(m_level == 0); }
    bool deleteEntry(QTreeWidgetItem* row) override;
    bool moveEntry(int from, int to) override;

private:
    int m_level = 0;
};
