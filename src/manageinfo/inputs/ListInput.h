// A list of a record that is typed or filled from a picker: addresses, work types, field codes, keywords.
//
// To place one: create AddressInput, WorkTypeInput, FieldCodeInput or KeywordInput with the form as host,
// setRows() when the record is loaded, rows() when it is saved. A row has a text for each column.
#pragma once

#include "GridInput.h"
#include "InputHost.h"

#include <QStringList>

#include <array>

class ListInput : public GridInput {
    Q_OBJECT

public:
    using Rules = std::array<TextRule, 2>; // of the columns

    // Those that hold something, in their order, without outer blanks.
    QList<QStringList> rows() const;
    void setRows(const QList<QStringList>& rows);

    void setReadOnly(bool readOnly) override;

protected:
    struct Column {
        TextRule rule;
        bool latin; // typed without the input method
        int width = 0;
    };
    struct Kind {
        QString grid;
        QString add, edit, remove; // names of the buttons
        QString letters;           // of their shortcuts
        QString chooseRow = QStringLiteral("編集したい行を選択してください。");
        int fewestRows;
        QList<Column> columns;
        bool deleteRemovesRows = false; // the key; elsewhere it clears cells
        // A list that can't grow has these rows and one button, which chooses for the current one. What was
        // stored beyond them stays.
        bool isFixed = false;
        QString choose;
    };
    ListInput(const Kind& kind, InputHost& host, QWidget* parent);

    // Lets the user pick rows to be added, or one that replaces the given row.
    virtual void pickNew() = 0;
    virtual void pickInstead(int row) = 0;
    virtual void removeRow(int row);
    void removeChosen();
    bool canGrow() const override { return !m_kind.isFixed; }
    bool keyPressed(QKeyEvent* event) override;

    QStringList texts(int row) const;
    // Converted to the rules of the columns.
    void setTexts(int row, const QStringList& texts);
    int blankRow() const; // the first one; -1 when a fixed list is full
    // Into a blank row, unless the list has these texts already. Throws when a fixed list is full.
    void addOnce(const QStringList& texts);
    QStringList converted(const QStringList& texts);
    void write(int row, const QStringList& texts); // converted ones

    InputHost& m_host;

private:
    int chosenRow(const QString& otherwise) const;
    void keepRows();

    Kind m_kind;
    QPushButton *m_add, *m_edit, *m_remove;
};
