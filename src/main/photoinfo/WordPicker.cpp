/*
 * Lets the user pick a word or survey point in a dialog and puts the result into a text box.
 * pick() only returns the word; insert() or append() then writes it through a text cursor, so that
 * it can be undone.
 */
#include "WordPicker.h"

#include "Options.h"
#include "TextBox.h"
#include "frmCaptionList.h"
#include "frmSokutenList.h"

std::optional<QString> WordPicker::pick(ProjectDatabase& job, PhotoItem item, const QString& present,
                                        QWidget* owner, Points points) {
    const PhotoItemInfo& info = PhotoItems::info(item);
    const bool isPoint = item == PhotoItem::Place && Options::value(Option::PlaceInputType) == 0;
    if (isPoint && points == Points::InEditor) {
        frmSokutenList dialog(job, frmSokutenList::Picks, owner);
        return dialog.exec() == QDialog::Accepted ? std::optional(dialog.Sokuten()) : std::nullopt;
    }
    // A text of several word lines can't match one entry, so nothing is selected then.
    frmCaptionList dialog(job, isPoint ? std::nullopt : std::optional(info.words),
                          isPoint ? "測点" : info.captionText(), info.isWordLine ? QString() : present,
                          owner);
    return dialog.exec() == QDialog::Accepted ? std::optional(dialog.SelCaption()) : std::nullopt;
}

// In place of the text, or as its next line.
static void put(TextBox& box, bool asLine, const QString& word) {
    QTextCursor cursor(box.document());
    cursor.movePosition(QTextCursor::End);
    // An empty box gets no line break first: "A" stays "A", and "B" after it gives "A\nB".
    if (asLine && !box.document()->isEmpty()) {
        cursor.insertText(u'\n' + word);
    } else {
        cursor.movePosition(QTextCursor::Start, QTextCursor::KeepAnchor); // its first letter has the font
        cursor.insertText(word);
    }
    box.moveCursor(QTextCursor::End); // more may follow
}

void WordPicker::insert(TextBox& box, PhotoItem item, const QString& word) {
    // With the option on, the word goes before a selection, which stays in the text.
    if (!Options::isOn(Option::SelectMaster)) return put(box, PhotoItems::info(item).isWordLine, word);
    QTextCursor cursor = box.textCursor();
    cursor.setPosition(cursor.selectionStart());
    cursor.insertText(word);
    box.setTextCursor(cursor);
}

void WordPicker::append(TextBox& box, PhotoItem item, const QString& word) {
    // Word lines get a new line whatever the option says; other items follow insert(), which may
    // replace the whole text.
    if (PhotoItems::info(item).isWordLine) return put(box, true, word);
    box.moveCursor(QTextCursor::End);
    insert(box, item, word);
}
