// Ticks the work types that a medium for the sewage-works agency holds.
#pragma once

#include <QDialog>

class ListView;

class frmSelectChecks : public QDialog {
    Q_OBJECT

public:
    explicit frmSelectChecks(QWidget* owner = nullptr);

    // The ticked items in the list's order, separated by commas.
    QString SelectItems() const { return m_items; }
    void setSelectItems(const QString& items);

    bool Edit() const { return result() == Accepted; } // closed with OK
    void accept() override;

private:
    ListView* lvwListItm;
    QString m_items;
};
