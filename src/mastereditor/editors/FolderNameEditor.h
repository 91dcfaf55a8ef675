// What the editors of folder masters share: a list of names with their readings, and the window that asks for
// them.
#pragma once

#include "FolderEdits.h"
#include "ListEditor.h"

class NameDialog;

class FolderNameEditor : public ListEditor {
    Q_OBJECT

protected:
    FolderNameEditor(const Database& master, bool hasOrder, QWidget* owner);

    virtual FolderEdits::Level level() const = 0;
    virtual QVariantList parents() const { return {}; }
    // Whether the level allows the name; the user has been told why not.
    virtual bool allows(QWidget*, const QString&) const { return true; }

    void setWord(const QString& word, const QString& nameLabel); // what an entry is called
    void addEntry() override;
    void editEntry(QTreeWidgetItem* row) override;
    QString changed() const override { return m_edits.isEmpty() ? QString() : m_word; }
    void keepChanges() override { m_edits.keep(); }

    QVariantList codesOf(const QTreeWidgetItem* row) const; // those of its parents first

    FolderEdits m_edits;
    QString m_emptyReadingQuestion; // about a changed entry; it may be empty unasked

private:
    bool accepts(NameDialog& dialog, const QString& name, const QString& oldName) const;

    QString m_word;
    QString m_nameLabel;
};
