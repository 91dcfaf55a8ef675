/*
 * Lets the user add and rename entries of one level of folder names. A NameDialog collects name
 * and reading, accepts checks them, FolderEdits records the change, and only then is the visible
 * list updated. If recording throws, the list therefore still matches the edits. The codes of the
 * parents and the row's key tie a row to its record.
 */
#include "FolderNameEditor.h"

#include "Messages.h"
#include "NameDialog.h"
#include "Text.h"
#include "basErrTrap.h"
#include "basIMEMode.h"

FolderNameEditor::FolderNameEditor(const Database& master, bool hasOrder, QWidget* owner)
    : ListEditor(owner, {"名前", "フリガナ"}, hasOrder), m_edits(master) {}

void FolderNameEditor::setWord(const QString& word, const QString& nameLabel) {
    m_word = word;
    m_nameLabel = nameLabel;
    setWindowTitle(word + "の編集");
}

// The parents' codes come first and the row's own last, the order of the code columns in a Level.
QVariantList FolderNameEditor::codesOf(const QTreeWidgetItem* row) const {
    return parents() + QVariantList{ListView::key(row).toInt()};
}

// The old name is empty for a new entry.
bool FolderNameEditor::accepts(NameDialog& dialog, const QString& name, const QString& oldName) const {
    const auto refuse = [&](const QString& why) {
        Messages::warn(&dialog, why, dialog.windowTitle());
        return false;
    };
    if (name.isEmpty()) return refuse("名前を入力してください。名前は必ず入力する必要があります。");
    // A new entry always asks about a missing reading. For an existing one the question can be
    // empty, and then nothing is asked.
    const QString question =
        oldName.isEmpty() ? "フリガナが入力されていません。このまま追加しますか?" : m_emptyReadingQuestion;
    if (dialog.reading().isEmpty() && !question.isEmpty() &&
        !Messages::ask(&dialog, question, dialog.windowTitle(), QMessageBox::No)) {
        dialog.focusReading();
        return false;
    }
    if (!allows(&dialog, name)) return false;
    // A change of case alone isn't a renaming. The search for duplicates ignores the entry's own
    // identity, so "abc" changed to "ABC" could otherwise be refused because of itself.
    const bool isRenamed = Text::compareIgnoringCase(name, oldName) != 0;
    if (isRenamed && m_edits.has(level(), parents(), name)) return refuse("同じ名前が既に存在しています。");
    return true;
}

void FolderNameEditor::addEntry() {
    NameDialog dialog(this, m_word + "の追加", m_nameLabel);
    dialog.setAdding(true);
    dialog.askReading();
    dialog.setInputMode(basIMEMode::Hiragana);
    dialog.acceptName = [&](const QString& typed) {
        const QString name = typed.trimmed();
        return basErrTrap::reported([&] {
            if (!accepts(dialog, name, {})) return false;
            const int code = m_edits.add(level(), parents(), name, dialog.reading());
            // The new code becomes the row's key, from which codesOf reads it back for later
            // changes.
            append(QString::number(code), {name, dialog.reading()});
            return true;
        });
    };
    dialog.exec();
}

void FolderNameEditor::editEntry(QTreeWidgetItem* row) {
    NameDialog dialog(this, m_word + "の編集", m_nameLabel);
    dialog.setText(row->text(0));
    dialog.askReading(row->text(1));
    dialog.setInputMode(basIMEMode::Hiragana);
    dialog.acceptName = [&](const QString& typed) {
        const QString name = typed.trimmed();
        return basErrTrap::reported([&] {
            if (!accepts(dialog, name, row->text(0))) return false;
            // Without a change no step is recorded, so the edits don't count as changed just
            // because the dialog was confirmed.
            if (name == row->text(0) && dialog.reading() == row->text(1)) return true;
            m_edits.change(level(), codesOf(row), name, dialog.reading());
            // The row is written last, because accepts and the comparison above still need its old
            // texts.
            row->setText(0, name);
            row->setText(1, dialog.reading());
            return true;
        });
    };
    dialog.exec();
}
