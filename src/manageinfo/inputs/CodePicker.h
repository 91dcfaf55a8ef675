// Chooses from a master of codes by walking its levels from left to right: one list a level, each filled by
// the choice in the one before it. The dialogs differ in their table (PickerTables.h), and in what they make
// of a choice.
//
// To use one: keep it as long as the window that needs it, its owner. Each time open() the master, set the
// present value, which chooses its entries, exec(), and read the results when it was Selected().
#pragma once

#include "Database.h"
#include "PickerTables.h"

#include <QDialog>

class QListWidget;
class QPushButton;

class CodePicker : public QDialog {
    Q_OBJECT

public:
    // Begins anew. The first call opens the file, which later ones keep whatever they name.
    bool OpenDatabase(const QString& path);
    // The same, telling the user when it fails.
    bool open(const QString& path);
    // Just below a field, as far as the screen has room.
    void placeBelow(const QWidget* field);

    bool Selected() const { return m_selected; } // the user has confirmed a choice

    void done(int result) override;

signals:
    // A choice while several are made in a row (setSuccession).
    void Selected(const QString& code, const QString& name);

protected:
    CodePicker(const PickerTable& table, QWidget* owner);

    // One choice after the other until the user closes the dialog, or a single one.
    void setSuccession(bool succession);
    bool Succession() const { return m_succession; }

    struct Entry {
        QString code, name;
    };
    Entry chosen(int level) const;
    QStringList chosenCodes() const;
    // The last level in which something can be chosen now.
    int lastLevel() const;

    // Chooses the entry of each level that has the code, compared as a number.
    void choose(const QStringList& codes);
    // The same for a whole code.
    void chooseCode(const QString& code);
    void chooseFirst();
    // The first entry with exactly this name.
    void chooseName(int level, const QString& name);

    virtual QString entryText(int level, const QString& code, const QString& name, bool named) const;
    // Fills the results; false when the master knows none for this choice, and the dialog stays open. By
    // itself it joins the codes and the names.
    virtual bool takeChoice();
    virtual void clearResults();

    const PickerTable& m_table;
    Database m_master;
    QString m_code, m_name; // the results

private:
    QListWidget* makeList(const PickerLevel& level);
    void fill(int level);
    void closeFrom(int level);
    void levelChosen(int level);
    void updateButton();
    void confirm();

    QList<QListWidget*> m_lists;
    QPushButton* cmdAdd;
    QPushButton* cmdClose;
    bool m_selected = false;
    bool m_succession = false;
};
