// A window that lists what is known of one thing: items with their values, in groups that fold. It keeps its
// place, the folds, and the heights that the user gives the rows.
#pragma once

#include "basMoveForm.h"

#include <QDialog>

class CommandBars;
class FlexGrid;

class GroupedItems : public QDialog {
    Q_OBJECT

protected:
    enum Column { Group, Caption, Value };

    // How the settings tell the folds of the groups, a digit for each.
    struct Folds {
        QChar open, closed;
        QString usual;
    };
    GroupedItems(const QString& section, const Folds& folds, const basMoveForm::FormPlace& usual,
                 QWidget* owner);
    ~GroupedItems() override;

    // Rows come one by one, then the settings are applied. Returns the new row, which groups move down.
    int addItem(const QString& group, const QString& caption);
    void itemsAdded(CommandBars* bars); // which have EXPAND and COLLAPSE
    // Each row as high as the user made it, or higher: long texts can be read whole.
    void fitRows();

    void resizeEvent(QResizeEvent* event) override;

    FlexGrid* vfaPicInfo;
    const QString m_section; // of the settings

private:
    const Folds m_folds;
    const basMoveForm::FormPlace m_usual;
    QList<int> m_heights; // of the rows, by the user
};
