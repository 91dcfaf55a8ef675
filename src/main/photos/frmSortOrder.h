// Asks by which columns of the photo list the photos are put in order.
#pragma once

#include "PhotoSort.h"

#include <QDialog>

#include <array>

class QComboBox;
class QRadioButton;

class frmSortOrder : public QDialog {
    Q_OBJECT

public:
    explicit frmSortOrder(QWidget* owner = nullptr);

    // Proposes the column of this item, when the list shows it.
    void SetDefaultID(int viewId);
    // Empty unless the user confirmed.
    const QList<PhotoSort::Key>& Keys() const { return m_keys; }

    void accept() override;

private:
    struct Choice {
        QComboBox* column;
        QRadioButton* ascending;
        QRadioButton* descending;
    };
    std::array<Choice, 3> m_choices;
    QList<PhotoSort::Key> m_keys;
};
