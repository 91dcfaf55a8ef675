/*
 * Shows the fields of one photo as rows of a grid under group headings, and writes them back in
 * one transaction when the window closes. Each item's row carries the number of its item as row
 * data, by which the grid's signals find out what they deal with. What was read is kept for each
 * row, and edited rows are noted, so that saving can tell the user's changes from those made
 * elsewhere meanwhile. Picked words and dates pass through the same validation as text typed in a
 * cell. Closing first ends the open edit, then saves, and stays open if either fails and the user
 * doesn't give up his changes.
 */
#include "frmPicInfoDetails.h"

#include "Dates.h"
#include "FieldTools.h"
#include "FlexGrid.h"
#include "FontBar.h"
#include "Icons.h"
#include "JobSession.h"
#include "Messages.h"
#include "OwnCaptions.h"
#include "Paths.h"
#include "PhotoInput.h"
#include "PointerHourglass.h"
#include "ProjectDatabase.h"
#include "ReplacedWords.h"
#include "RichText.h"
#include "ShootingDay.h"
#include "TextBox.h"
#include "WordPicker.h"
#include "basErrTrap.h"
#include "basIMEMode.h"
#include "frmInputCalender.h"
#include "mdlLXCommon.h"
#include "mdlLXDBPicInfoData.h"
#include "mdlStringConvMsg.h"

#include <QContextMenuEvent>
#include <QCoreApplication>
#include <QKeyEvent>
#include <QToolBar>
#include <QVBoxLayout>

namespace {

using I = PhotoItem;
// The order here is the order of the rows. An item that isn't listed gets no row, so it is neither
// shown nor saved.
const std::pair<const char*, QList<PhotoItem>> groups[] = {
    {"写真ファイル情報",
     {I::SerialNo, I::PicFileName, I::PicFileNameJP, I::MediaNo, I::PicFileMIME, I::PicFileNote}},
    {"撮影工種区分",
     {I::Folder1, I::Folder2, I::Folder3, I::Folder4, I::Folder5, I::PicFileTitle, I::FolderNote}},
    {"付加情報", {I::DraFileName, I::DraFileNameJP, I::DraFileTitle, I::DraFileMIME, I::DraFileNote}},
    {"撮影情報", {I::Place, I::ShootDate, I::ShootNote}},
    {"施工管理値情報", {I::KanriText, I::KanriNote}},
    {"状況説明予備", {I::StateNote}},
    {"その他", {I::ContractorNote, I::PicInfoNote, I::KeyFlags, I::PresentFlags}},
    {"旧基準案内容", {I::OldFlag, I::OldFilmNo, I::OldKomaNo, I::OldOrderNote}},
};

// The position in the list is the stored number: a stored 1 shows the second text. save() goes
// back by the first character, so the texts must go on beginning with their number.
const QStringList oldFlags{"0 - 原本としてのみ提出", "1 - 工事写真帳として提出"};

bool isRich(const PhotoItemInfo& info) {
    // An item without rich text has an empty column name here. The first character is read, so the
    // pointer itself must not be null.
    return *info.rtfColumn;
}

// Names of folders change with their folders; here they get other letters only.
bool isFolder(PhotoItem item) {
    // Relies on Folder1 to Folder5 following each other in the enumeration, with nothing else
    // between them.
    return item >= PhotoItem::Folder1 && item <= PhotoItem::Folder5;
}

// Decides which rows open for editing and which ones save() writes. Folder names pass, since their
// fonts can be changed; prepareEditor() and validate() protect their letters.
bool canChange(const PhotoItemInfo& info) {
    switch (info.item) {
    case PhotoItem::SerialNo:
    case PhotoItem::PicFileName:
    case PhotoItem::MediaNo:
    case PhotoItem::PicFileMIME:
    case PhotoItem::FolderNote: // the names of folders, too
        return false;
    default:
        // The items of drawings are shown with all drawings joined in one cell, which can't be
        // split again for saving.
        return !info.isDrawingItem();
    }
}

// Typed with the input method off.
bool isCode(PhotoItem item) {
    switch (item) {
    case PhotoItem::ShootDate:
    case PhotoItem::KeyFlags:
    case PhotoItem::PresentFlags:
    case PhotoItem::OldFlag:
    case PhotoItem::OldFilmNo:
    case PhotoItem::OldKomaNo:
        return true;
    default:
        return isFolder(item);
    }
}

// Only colours the caption: an empty required field is still accepted and saved. "standard" is the
// number of the photo standard in the job's settings.
bool isRequired(PhotoItem item, int standard) {
    switch (item) {
    case PhotoItem::SerialNo:
    case PhotoItem::PicFileName:
    case PhotoItem::MediaNo:
    case PhotoItem::PicFileMIME:
    case PhotoItem::Folder1:
    case PhotoItem::PicFileTitle:
        return true;
    case PhotoItem::ShootDate:
        // Not required for 1 to 8: standard 5 gives false, 0 and 9 give true.
        return standard < 1 || standard > 8;
    case PhotoItem::KeyFlags:
    case PhotoItem::PresentFlags:
        // Not required for 1 to 13, 15 and 16: standard 13 gives false, while 0, 14 and 17 give
        // true.
        return standard < 1 || standard == 14 || standard > 16;
    default:
        return false;
    }
}

} // namespace

frmPicInfoDetails::frmPicInfoDetails(JobSession& session, int photo, QWidget* owner)
    : GroupedItems("PicInfoDetails", {u'0', u'2', "22222222"}, {3450, 2655, 6015, 6090}, owner),
      m_session(session),
      m_photo(photo),
      atbRichEdit(
          new CommandBars(this,
                          FieldTools::commands() +
                              QList<CommandBars::Command>{{"CLOSE", "閉じる(&C)", {}, "close"},
                                                          {"EXPAND", "すべて展開(&E)", {}, "expand"},
                                                          {"COLLAPSE", "すべて省略(&L)", {}, "collapse"}},
                          {{"FONT_COLOR", FontBar::colorCommands()},
                           {"POPUP", "EDIT_CUT EDIT_COPY EDIT_PASTE EDIT_DELETE - EDIT_SELALL"}})) {
    const PointerHourglass hourglass;
    setObjectName("frmPicInfoDetails");
    setWindowTitle("詳細");
    setWindowIcon(Icons::get("details"));
    // The font bar asks for the present font through this function. It gets nothing while no cell
    // is edited, or while the editor is something other than a TextBox.
    m_fonts = new FontBar(
        atbRichEdit,
        [this] { return textEditor() ? std::optional(FontTraits::of(*textEditor())) : std::nullopt; }, this);

    QToolBar* edits = atbRichEdit->addToolBar(
        "編集", "CLOSE - EXPAND COLLAPSE - EDIT_CUT EDIT_COPY EDIT_PASTE EDIT_DELETE EDIT_SELALL");
    QToolBar* fonts = atbRichEdit->addToolBar("フォント", "FONT_BOLD FONT_ITALIC FONT_UNDERLINE FONT_COLOR");
    m_fonts->addLists(fonts);
    vfaPicInfo->setEditTools(fonts);
    auto* layout = new QVBoxLayout(this);
    layout->setContentsMargins({});
    layout->setSpacing(0);
    layout->addWidget(edits);
    layout->addWidget(fonts);
    layout->addWidget(vfaPicInfo);

    // The rows must exist before showPhoto(), which goes through them and fills in their values.
    addItems();
    listen();
    // If reading breaks off, m_shown lacks the remaining rows, and save() would have nothing to
    // compare them with. A grid that isn't editable leaves m_changed empty, so done() closes
    // without saving.
    const bool isShown = basErrTrap::reported([this] { showPhoto(); });
    // What couldn't be read must not be saved.
    vfaPicInfo->setEditable(isShown && !session.database().IsReadOnly());
    m_fonts->update();
    vfaPicInfo->setFocus();
}

void frmPicInfoDetails::addItems() {
    const int standard = m_session.database().GetStandardSettings().Photo;
    const auto add = [&](const char* heading, const PhotoItemInfo& info) {
        // The mark tells that a click on the caption offers words. The condition has to agree with
        // the one in pickWord().
        const bool offersWords = canChange(info) && info.hasWords();
        const int row = addItem(heading, u' ' + info.captionText() + (offersWords ? "(*)" : ""));
        // itemAt() turns this number back into a PhotoItem and rowOf() searches for it, so it must
        // equal the value of the enumeration. Headings get none.
        vfaPicInfo->setRowData(row, info.number());
        if (isRequired(info.item, standard)) vfaPicInfo->setTextColor(row, Caption, QColor(128, 0, 0));
        // Folder rows look locked although they can be opened, because only the look of their
        // letters can be changed.
        if (!canChange(info) || isFolder(info.item))
            vfaPicInfo->setBackColor(row, Value, palette().color(QPalette::Button));
        if (isRich(info)) vfaPicInfo->setTextKind(row, Value, CellText::Rich);
        if (info.isWordLine) vfaPicInfo->setTextKind(row, Value, CellText::Lines);
        if (info.item == PhotoItem::ShootDate) vfaPicInfo->setButton(row, Value, true);
        if (info.item == PhotoItem::OldFlag) vfaPicInfo->setChoices(row, Value, {oldFlags});
    };
    for (const auto& [heading, items] : groups)
        for (const PhotoItem item : items)
            add(heading, PhotoItems::info(item));
    itemsAdded(atbRichEdit);
}

void frmPicInfoDetails::listen() {
    // The numbers map old to new, and a photo that isn't among them keeps its own: with {7: 9},
    // photo 7 becomes 9 and 8 stays 8. Without this, save() would write to the old number.
    connect(&m_session, &JobSession::photoNumbersChanged, this,
            [this](const QHash<int, int>& numbers) { m_photo = numbers.value(m_photo, m_photo); });
    connect(atbRichEdit, &CommandBars::run, this, &frmPicInfoDetails::run);
    connect(m_fonts, &FontBar::chosen, this, [this](const FontTraits& change) {
        if (textEditor()) change.applyTo(*textEditor());
    });
    connect(m_fonts, &FontBar::listLeft, this, [this] {
        if (textEditor()) textEditor()->setFocus();
    });
    // Headings have no item and are treated like ordinary text.
    connect(vfaPicInfo, &FlexGrid::currentCellChanged, this, [this](int row) {
        const PhotoItemInfo* info = itemAt(row);
        basIMEMode::SetIMEMode(vfaPicInfo,
                               info && isCode(info->item) ? basIMEMode::Closed : basIMEMode::Open);
    });
    connect(vfaPicInfo, &FlexGrid::editStarting, this, [this](int row, int, bool& refuse) {
        const PhotoItemInfo* info = itemAt(row);
        refuse = !info || !canChange(*info);
    });
    connect(vfaPicInfo, &FlexGrid::editorOpened, this,
            [this](int row, int, QWidget* editor) { prepareEditor(row, editor); });
    connect(vfaPicInfo, &FlexGrid::validating, this,
            [this](int row, int, QString& text, bool& refuse) { validate(row, text, refuse); });
    // Rows are noted by their number. That holds because rows are added only once, in addItems().
    connect(vfaPicInfo, &FlexGrid::cellEdited, this, [this](int row) {
        m_changed << row;
        fitRows();
    });
    connect(vfaPicInfo, &FlexGrid::editEnded, this, [this] { m_fonts->update(); });
    connect(vfaPicInfo, &FlexGrid::buttonClicked, this, &frmPicInfoDetails::pickDate);
    connect(vfaPicInfo, &FlexGrid::cellDoubleClicked, this, [this](int row, int column) {
        if (column == Value && row == rowOf(PhotoItem::ShootDate)) pickDate(row); // others begin their edit
    });
    connect(vfaPicInfo, &FlexGrid::cellClicked, this, [this](int row, int column) {
        if (column == Caption) pickWord(row);
    });
}

// Null for a heading. Callers that can meet one must check.
const PhotoItemInfo* frmPicInfoDetails::itemAt(int row) const {
    const QVariant number = vfaPicInfo->rowData(row);
    return number.isValid() ? &PhotoItems::info(PhotoItem(number.toInt())) : nullptr;
}

int frmPicInfoDetails::rowOf(PhotoItem item) const {
    return vfaPicInfo->findRowData(int(item));
}

// --- showing and saving ------------------------------------------------------------------------------------

QString frmPicInfoDetails::stored(PhotoItem item) const {
    using namespace mdlLXDBPicInfoData;
    const ProjectDatabase& job = m_session.database();
    // Some programs store rich text without letters beside a text that has some.
    const auto content = [&](int drawing) {
        // The result may be plain or rich text, so whoever compares letters has to pass it through
        // RichText::toPlain() first.
        const QString text = GetItem(job, m_photo, item, drawing);
        const QString rtf = GetItemRTF(job, m_photo, item, drawing);
        return RichText::toPlain(rtf).isEmpty() ? text : rtf;
    };
    if (item == PhotoItem::ShootDate) return Dates::hyphenated(content(1));
    // An empty or unreadable value counts as 0 and shows the first text; a number beyond the list
    // gives an empty cell.
    if (item == PhotoItem::OldFlag) return oldFlags.value(content(1).toInt());
    const PhotoItemInfo& info = PhotoItems::info(item);
    if (!info.isDrawingItem()) return content(1);
    QStringList drawings;
    QList<RichText::Piece> pieces;
    // Drawings count from 1. An empty one still takes its line, so the lines keep to the order of
    // the drawings: "A", "" and "C" give three lines. Without drawings the cell is empty.
    for (int drawing = 1; drawing <= GetDraCount(job, m_photo); ++drawing) {
        drawings << content(drawing);
        if (drawing > 1) pieces << RichText::Piece{"\r\n", {}};
        pieces << RichText::Piece{drawings.last(), {}};
    }
    return isRich(info) ? RichText::joined(pieces) : drawings.join("\r\n");
}

void frmPicInfoDetails::showPhoto() {
    for (int row = 0; row < vfaPicInfo->rowCount(); ++row) {
        const PhotoItemInfo* info = itemAt(row);
        if (!info) continue; // a heading
        // Kept exactly as read, since save() compares it with what is stored by then.
        m_shown[row] = stored(info->item);
        vfaPicInfo->setRichText(row, Value, m_shown[row]);
    }
    fitRows();
}

// Writes the rows that can be changed, all or none. False means that an error was reported; a
// photo that is gone counts as done.
bool frmPicInfoDetails::save() {
    using namespace mdlLXDBPicInfoData;
    ProjectDatabase& job = m_session.database();
    const OwnCaptions captions(job, {m_photo});
    bool isThere = true;
    const bool isDone = basErrTrap::reported([&] {
        JobTransaction transaction(job);
        for (int row = 0; row < vfaPicInfo->rowCount(); ++row) {
            if (!itemAt(row) || !canChange(*itemAt(row))) continue;
            const PhotoItemInfo& info = *itemAt(row);
            // What others have written meanwhile stays, unless the user has changed it here.
            const QString now = stored(info.item);
            // Passes over a row only if it is untouched here and its stored value has moved on.
            // Shown "A", stored "B" by now and not edited: "B" stays. If the user has edited the
            // row, his text wins.
            if (!m_changed.contains(row) && now != m_shown[row]) continue;
            const QString rtf = vfaPicInfo->richText(row, Value);
            QString text = vfaPicInfo->text(row, Value);
            if (info.item == PhotoItem::ShootDate) {
                const QDate date = Dates::parse(text);
                // Leaves out just this row and goes on with the others. An empty cell isn't caught
                // here, so a date can be removed.
                if (!text.isEmpty() && !date.isValid()) continue; // as another program stored it
                text = Dates::stored(date);
            }
            // Turns the choice back into its number: a text that begins with 0 is stored as "0",
            // other text as "1".
            if (info.item == PhotoItem::OldFlag) text = text.startsWith(u'0') ? "0" : "1";
            // Gets the letters as they were shown, as they are stored now and as they will be. The
            // first two may be rich text and are made plain for that.
            ReplacedWords::tell(job, RichText::toPlain(m_shown[row]), RichText::toPlain(now),
                                vfaPicInfo->text(row, Value));
            // For a folder only the rich text column is written, so its name stays untouched;
            // other items get plain and rich text together.
            isThere = isFolder(info.item) ? SetColumns(job, m_photo, {{info.rtfColumn, rtf}})
                                          : SetItem(job, m_photo, info.item, text, rtf);
            // Leaves the lambda before commit(), so the rows written so far aren't committed
            // either.
            if (!isThere) return;
        }
        transaction.commit();
        m_isSaved = true;
    });
    // Stands outside the lambda, so that no transaction is open while the message waits for the
    // user.
    if (!isThere) Messages::warn(this, "この写真は、ほかのパソコンで削除されています。");
    return isDone; // also then: there is nothing left to save it to
}

void frmPicInfoDetails::done(int result) {
    // The text of the open cell must be taken over first, or it would be missing from m_changed.
    // If the edit can't be ended, the window stays open.
    if (!vfaPicInfo->endEdit()) return;
    // The order matters: without changes nothing is saved, and the question comes only after a
    // failed save. "No" keeps the window and its changes; "Yes" drops them and closes.
    if (!m_changed.isEmpty() && !save() &&
        !Messages::ask(this, "写真情報を保存できませんでした。\n変更した内容を破棄して閉じますか？",
                       windowTitle(), QMessageBox::No))
        return;
    GroupedItems::done(result);
}

// --- editing -----------------------------------------------------------------------------------------------

void frmPicInfoDetails::prepareEditor(int row, QWidget* editor) {
    const PhotoItem item = itemAt(row)->item;
    // Other kinds of editor have no fonts to set; for them only the font bar is brought up to
    // date.
    if (auto* box = qobject_cast<TextBox*>(editor)) {
        // An empty cell has no font to take over, so typing starts in the one meant for the item.
        if (vfaPicInfo->text(row, Value).isEmpty()) box->setContent({}, mdlLXCommon::FontOf(item));
        box->setReadOnly(isFolder(item)); // but its letters can be changed
        // Both signals are needed: the font at the cursor changes when the selection moves, but
        // also when a format is set while it stays in place.
        connect(box, &TextBox::selectionChanged, m_fonts, &FontBar::update);
        connect(box, &TextBox::currentCharFormatChanged, m_fonts, &FontBar::update);
    }
    m_fonts->update();
}

// What was typed, pasted or picked is made to conform, and keeps its fonts.
void frmPicInfoDetails::validate(int row, QString& text, bool& refuse) {
    // Only for rows of items: itemAt() isn't checked here and gives null for a heading.
    const PhotoItemInfo& info = *itemAt(row);
    const QString before = vfaPicInfo->text(row, Value);
    if (isFolder(info.item)) {
        // Compares letters only, so a change of fonts passes and any other letter is refused.
        refuse = RichText::toPlain(text) != before;
        return;
    }
    if (info.item == PhotoItem::OldFlag) {
        refuse = !oldFlags.contains(text) && !text.isEmpty();
        return;
    }
    if (info.item == PhotoItem::ShootDate) {
        // Hands on the year of the date that the cell held before. For a cell without a date this
        // is 0, the year of an invalid QDate.
        const QDate date = Dates::parse(text, Dates::parse(before).year());
        refuse = !text.isEmpty() && !date.isValid();
        if (refuse) Messages::warn(this, "撮影年月日が正しくありません。", windowTitle());
        // A valid date is brought to one form, such as 2024-05-01, however it was typed.
        text = date.isValid() ? date.toString(Qt::ISODate) : QString();
        return;
    }
    // This box is never shown. It serves to read rich or plain text, correct its letters and give
    // it back in the kind that the item needs.
    TextBox box(isRich(info) ? TextBox::Rich : TextBox::Plain);
    // Supplies the font to begin with: that of the item for an empty cell, otherwise the first one
    // used in the cell.
    box.setContent(text, before.isEmpty() ? mdlLXCommon::FontOf(info.item)
                                          : RichText::firstFont(vfaPicInfo->richText(row, Value)));
    const ConvertedText converted =
        PhotoInput::convert(m_session.database(), info.item, box.text().trimmed());
    // The box is touched only if letters differ. Blanks at the ends count too, as the converted
    // text was trimmed: " abc " is corrected to "abc".
    if (converted.text != box.text()) box.correct(converted.text);
    text = isRich(info) ? box.rtf() : converted.text;
    mdlStringConvMsg::ShowStringConvMessage(converted.changes);
}

// Does for picked content what the handlers of validating and cellEdited do for typed text. The
// content is a copy because validate() may rewrite it; if it is refused, the cell stays as it was.
void frmPicInfoDetails::change(int row, QString content) {
    bool refuse = false;
    validate(row, content, refuse);
    if (refuse) return;
    vfaPicInfo->setRichText(row, Value, content);
    m_changed << row;
    fitRows();
}

// Called for a click on any caption, so headings, locked rows and items without words are sorted
// out here.
void frmPicInfoDetails::pickWord(int row) {
    const PhotoItemInfo* info = itemAt(row);
    if (!info || !canChange(*info) || !info->hasWords() || !vfaPicInfo->isEditable()) return;
    // Ends the edit before the cell is read, so that the word is added to what has just been
    // typed.
    if (!vfaPicInfo->endEdit()) return;
    const auto word = WordPicker::pick(m_session.database(), info->item, vfaPicInfo->text(row, Value), this);
    if (!word) return;
    TextBox box(isRich(*info) ? TextBox::Rich : TextBox::Plain);
    const QString rtf = vfaPicInfo->richText(row, Value);
    // A cell without rich text is taken over as plain text, in the font of the item. The word is
    // then appended to this content rather than replacing it.
    box.setContent(rtf.isEmpty() ? vfaPicInfo->text(row, Value) : rtf, mdlLXCommon::FontOf(info->item));
    WordPicker::append(box, info->item, *word);
    change(row, isRich(*info) ? box.rtf() : box.text());
}

// An empty date begins with that of the file.
void frmPicInfoDetails::pickDate(int row) {
    if (!vfaPicInfo->isEditable() || !vfaPicInfo->endEdit()) return;
    // Made on first use and then kept, with the grid as its owner. Connecting only here keeps one
    // click from changing the date several times.
    if (!m_calendar) {
        m_calendar = new frmInputCalender(vfaPicInfo);
        connect(m_calendar, &frmInputCalender::DateClick, this, [this](const QDate& date) {
            change(rowOf(PhotoItem::ShootDate), date.toString(Qt::ISODate));
        });
    }
    const ProjectDatabase& job = m_session.database();
    // The file name comes from the database, not from the grid. Without a file the calendar falls
    // back on today.
    const auto file = Paths::childFile(job.GetPicFolder(),
                                       mdlLXDBPicInfoData::GetItem(job, m_photo, PhotoItem::PicFileName));
    // Tried in this order: the date in the cell, that of the file, today.
    QDate date = Dates::parse(vfaPicInfo->text(row, Value));
    if (!date.isValid() && file) date = ShootingDay::ofFile(*file, false);
    m_calendar->SetValue(date.isValid() ? date : QDate::currentDate());
    const QRect cell = vfaPicInfo->cellRect(row, Value);
    // The cell's rectangle is relative to the viewport, whereas the calendar is placed in screen
    // coordinates.
    m_calendar->ShowAt({vfaPicInfo->viewport()->mapToGlobal(cell.topLeft()), cell.size()});
}

// --- commands ----------------------------------------------------------------------------------------------

void frmPicInfoDetails::contextMenuEvent(QContextMenuEvent* event) {
    atbRichEdit->popup("POPUP", event->globalPos());
}

TextBox* frmPicInfoDetails::textEditor() const {
    // Null if no cell is edited, and also if the editor isn't a TextBox.
    return qobject_cast<TextBox*>(vfaPicInfo->editor());
}

// The edit commands act on the cell that is being edited, else on those that are selected.
void frmPicInfoDetails::run(const QString& command) {
    // The font bar comes first and tells whether the command was its own.
    if (m_fonts->run(command)) return;
    // Closing goes through done(), which saves.
    if (command == u"CLOSE") return reject();
    QWidget* editor = vfaPicInfo->editor();
    const struct {
        const char* id;
        QKeyCombination key; // for an editor
        void (FlexGrid::*act)();
    } commands[] = {
        {"EDIT_CUT", Qt::CTRL | Qt::Key_X, &FlexGrid::cut},
        {"EDIT_COPY", Qt::CTRL | Qt::Key_C, &FlexGrid::copy},
        {"EDIT_PASTE", Qt::CTRL | Qt::Key_V, &FlexGrid::paste},
        {"EDIT_DELETE", Qt::Key_Delete, &FlexGrid::clearSelectedTexts},
        {"EDIT_SELALL", Qt::CTRL | Qt::Key_A, &FlexGrid::selectAll},
    };
    // A command that isn't in the table, such as EXPAND, falls through without effect here.
    for (const auto& [id, key, act] : commands) {
        if (command != id) continue;
        // Without an editor the grid acts on whole cells: EDIT_DELETE clears the selected texts,
        // whereas in an editor it works like the Delete key.
        if (!editor) return (vfaPicInfo->*act)();
        // A key press works for any kind of editor without knowing its class. sendEvent() returns
        // only after the event is handled, so it can live on the stack.
        QKeyEvent press(QEvent::KeyPress, key.key(), key.keyboardModifiers());
        QCoreApplication::sendEvent(editor, &press);
    }
}
