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
    frmCaptionList dialog(job, isPoint ? std::nullopt : std::optional(info.words),
                          isPoint ? "測点" : info.captionText(), info.isWordLine ? QString() : present,
                          owner);
    return dialog.exec() == QDialog::Accepted ? std::optional(dialog.SelCaption()) : std::nullopt;
}

void WordPicker::insert(TextBox& box, PhotoItem item, const QString& word) {
    QTextCursor cursor = box.textCursor();
    if (Options::isOn(Option::SelectMaster)) {
        cursor.setPosition(cursor.selectionStart());
        cursor.insertText(word);
        return box.setTextCursor(cursor);
    }
    cursor.movePosition(QTextCursor::End);
    if (PhotoItems::info(item).isWordLine && !box.document()->isEmpty())
        cursor.insertText(u'\n' + word);
    else {
        cursor.movePosition(QTextCursor::Start, QTextCursor::KeepAnchor); // its first letter has the font
        cursor.insertText(word);
    }
    box.moveCursor(QTextCursor::Start);
}
