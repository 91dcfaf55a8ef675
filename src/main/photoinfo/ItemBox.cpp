/*
 * Shows one item of a photo, or of a drawing of it, and writes back what the user changes.
 * showPhoto() keeps the loaded text and rich text as a baseline; save() compares with it, writes
 * only real differences and then moves it on.
 */
#include "ItemBox.h"

#include "JobSession.h"
#include "Messages.h"
#include "OwnCaptions.h"
#include "PhotoInput.h"
#include "ProjectDatabase.h"
#include "ReplacedWords.h"
#include "basErrTrap.h"
#include "basIMEMode.h"
#include "mdlLXCommon.h"
#include "mdlLXDBPicInfoData.h"
#include "mdlStringConvMsg.h"

ItemBox::ItemBox(JobSession& session, const PhotoField& field, QWidget* parent)
    : TextBox(field.isRich() ? Rich : Plain, parent), m_session(session), m_field(field) {
    setObjectName(field.control);
    setContextMenuPolicy(Qt::NoContextMenu); // the window has one
    setSelectsNewText(true);
    basIMEMode::SetIMEMode(this, field.inputMode());
    if (field.kind == PhotoField::Shown) {
        setReadOnly(true);
        // The folder field isn't connected to save(), so committing it stores nothing from here.
        setFocusPolicy(Qt::ClickFocus); // to copy from it
    } else if (field.kind != PhotoField::Folder) {
        connect(this, &TextBox::committed, this, &ItemBox::save);
    }
}

void ItemBox::showPhoto(int photo, int drawing) {
    using namespace mdlLXDBPicInfoData;
    const ProjectDatabase& job = m_session.database();
    const bool isRich = m_field.isRich();
    const QString text = photo ? GetItem(job, photo, m_field.item, drawing) : QString();
    const QString rtf = photo && isRich ? GetItemRTF(job, photo, m_field.item, drawing) : QString();
    // Photo 0 means none and is never the same, so the field is then emptied even if someone was
    // writing in it.
    const bool isSame = photo && photo == m_photo && drawing == m_drawing;
    // Whoever is writing here keeps his place.
    if (isSame && text == m_savedText && rtf == m_savedRtf && !isEdited()) return;
    m_photo = photo;
    m_drawing = drawing;
    m_savedText = text;
    m_savedRtf = rtf;
    const CFont font = isRich ? mdlLXCommon::FontOf(m_field.item) : CFont();
    setContent(m_savedRtf.isEmpty() ? m_savedText : m_savedRtf, font);
    // Some programs store rich text without letters beside a text that has some.
    if (this->text().isEmpty() && !m_savedText.isEmpty()) setContent(m_savedText, font);
}

// Leaves the saved text and rich text alone, so a later save() still compares with what was
// loaded. The content is marked as modified because it isn't stored yet.
void ItemBox::replace(const QString& rtf) {
    setContent(rtf, mdlLXCommon::FontOf(m_field.item));
    document()->setModified(true);
}

// True also when there was nothing to save. False means that the input isn't stored: writing
// failed, or the photo itself is gone.
bool ItemBox::save() {
    if (!m_photo || !m_session.isOpen() || isReadOnly() || !isEdited()) return true;
    const QString typed = text();
    const ConvertedText converted = PhotoInput::convert(m_session.database(), m_field.item, typed);
    const QString& text = converted.text;
    // The corrected text goes into the field before the rich text is read from it, so that both
    // are stored with the same letters.
    if (text != typed) correct(text);

    const QString rtf = m_field.isRich() ? this->rtf() : QString();
    // Text that was changed and changed back isn't written, but the field still counts as saved
    // below.
    if (text != m_savedText || rtf != m_savedRtf) {
        const OwnCaptions captions(m_session.database(), {m_photo});
        bool isThere = false;
        const bool isDone = basErrTrap::reported([&] {
            isThere = ReplacedWords::setItem(m_session.database(), m_photo, m_field.item, m_savedText, text,
                                             rtf, m_drawing);
        });
        if (!isDone) return false;
        if (!isThere) {
            // A missing drawing is different: the message repeats the text so that it isn't lost
            // unseen, and true lets the caller go on.
            if (!m_drawing) return false; // the window tells of photos that are gone
            setSaved();
            Messages::warn(
                window(),
                "この参考図はほかのパソコンで削除されたため、入力した文字を保存できませんでした。\n\n" +
                    text);
            return true;
        }
        m_savedText = text;
        m_savedRtf = rtf;
        emit saved();
    }
    setSaved();
    // Comes last, so the text is already stored while the user reads what was converted.
    mdlStringConvMsg::ShowStringConvMessage(converted.changes);
    return true;
}
