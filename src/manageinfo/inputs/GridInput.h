// What the lists and tables of a record's form share: a grid that the keyboard can pass through, buttons
// beside it, and a signal when the user has changed something.
#pragma once

#include <QWidget>

class FlexGrid;
class QPushButton;
class QVBoxLayout;

class GridInput : public QWidget {
    Q_OBJECT

public:
    virtual void setReadOnly(bool readOnly);
    bool isReadOnly() const { return m_readOnly; }

signals:
    void changed(); // by the user

protected:
    // The grid goes by the name; the label that stands for it takes this widget as its buddy.
    GridInput(const QString& gridName, QWidget* parent);

    QPushButton* addButton(const QString& name, const QString& caption);
    bool isBlank(int row) const;
    int dataRows() const;
    virtual bool canGrow() const { return true; }
    // A key in the grid that has a meaning of its own here; true: it is done.
    virtual bool keyPressed(QKeyEvent* event);

    FlexGrid* m_grid;

private:
    bool m_readOnly = false;
    QVBoxLayout* m_buttons;
};
