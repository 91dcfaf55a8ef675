/*
 * Lets the user write a caption right on the page, in a text item laid over the caption's box,
 * with a small tool window beside it. begin() makes the item and shows the tools; end() takes both
 * away and hands the text to OpenAlbum::setCaption() if something changed. In between, setOwn()
 * switches between a text of its own and one that follows the photo, and showState() tells the
 * tools about the letters at the caret. A press on the canvas, a change of the album, another
 * window of the program or Escape leads to end(), which does nothing when no edit is open.
 */
#include "CaptionEditor.h"

#include "AlbumCanvas.h"
#include "Composition.h"
#include "CopiedText.h"
#include "OpenAlbum.h"
#include "PageText.h"
#include "RichText.h"
#include "Twips.h"
#include "frmCommentEditTools.h"
#include "mdlFontSetting.h"

#include <QAbstractTextDocumentLayout>
#include <QAction>
#include <QApplication>
#include <QClipboard>
#include <QGraphicsScene>
#include <QGraphicsSceneContextMenuEvent>
#include <QGraphicsSceneMouseEvent>
#include <QGraphicsTextItem>
#include <QGuiApplication>
#include <QKeyEvent>
#include <QMimeData>
#include <QPaintDevice>
#include <QPainter>
#include <QPixmap>
#include <QStyleOptionGraphicsItem>
#include <QTextBlock>
#include <QTextCursor>
#include <QTextDocument>
#include <QWindow>

#include <cmath>

// --- the text --------------------------------------------------------------------------------------------

// Letters are measured for a device whose dots are twips, as those of pages are.
class TwipDevice : public QPaintDevice {
public:
    // Nothing is painted on this device; the text layout just asks it for its measures.
    QPaintEngine* paintEngine() const override { return nullptr; }

protected:
    int metric(PaintDeviceMetric metric) const override {
        switch (metric) {
        case PdmDpiX:
        case PdmDpiY:
        case PdmPhysicalDpiX:
        case PdmPhysicalDpiY:
            // With 1440 twips to the inch, letters of 12 points are 12 / 72 * 1440 = 240 units
            // high, whatever the screen's resolution.
            return int(Twips::PerInch);
        case PdmWidth:
        case PdmHeight:
            // About a million twips, over 700 inches, so the device's own size doesn't limit a
            // text.
            return 1 << 20;
        default:
            return QPaintDevice::metric(metric);
        }
    }
};

// With the looks that its letters have here.
static bool hasOwnText() {
    // Decides how to paste. What this program copied goes through Qt's own paste and keeps its
    // looks; anything else is inserted as bare letters by pasteText().
    const QClipboard* clipboard = QGuiApplication::clipboard();
    return clipboard->ownsClipboard() && !clipboard->mimeData()->hasUrls();
}

// Lies over the caption's box and hides what the page shows there.
class CaptionItem : public QGraphicsTextItem {
public:
    CaptionItem(const AlbumCanvas::CaptionPlace& place, const CLayoutPic& slot, const CFont& emptyFont)
        : m_slot(slot), m_emptyFont(emptyFont), m_room(place.letters.size()) {
        // Static because the layout keeps just the pointer: the device has to outlive each item's
        // document.
        static TwipDevice device;
        QTextDocument* text = document();
        // Undo is off while the document is filled and turned on again afterwards. Otherwise the
        // user could undo the loading itself and be left with an empty caption.
        text->setUndoRedoEnabled(false);
        text->setDocumentMargin(0);
        text->documentLayout()->setPaintDevice(&device);
        QFont letters = Fonts::toQFont(emptyFont);
        letters.setHintingPreference(QFont::PreferNoHinting);
        letters.setStyleStrategy(QFont::ForceOutline);
        text->setDefaultFont(letters);
        text->setDefaultTextOption(PageText::breaking());
        RichText::toDocument(slot.CommentRTF, *text, emptyFont);
        standOnLines();
        setTextCursor(QTextCursor(text)); // at the start
        // Has to follow the filling and the line heights, since end() takes a modified document as
        // a sign that the user wrote something.
        text->setModified(false);
        text->setUndoRedoEnabled(true);
        setPos(place.letters.topLeft());
        setTextWidth(place.letters.width());
        // In the item's own coordinates, whose origin is the corner of the letters. A box at (100,
        // 200) with letters from (110, 205) begins at (-10, -5).
        m_box = place.box.translated(-pos());
        setZValue(1);
        // Connected last, so that filling the document requests nothing.
        connect(text, &QTextDocument::contentsChanged, this, [this] { m_standOnLines.request(); });
    }

    void setOwn(bool isOwn) {
        m_isOwn = isOwn;
        setTextInteractionFlags(isOwn ? Qt::TextEditorInteraction : Qt::NoTextInteraction);
        update();
    }
    // The caret is as wide as a dot of the view.
    void setScaleOfView(double scale) {
        // At a scale of 0.1 a dot of the view covers 10 units of the text, at 0.3 it covers 3.3,
        // rounded up to 4. Rounding down could leave the caret thinner than a dot.
        document()->documentLayout()->setProperty("cursorWidth", int(std::ceil(1 / scale)));
    }

    // Text can grow beyond the box, and the box can be larger than the text; both have to be
    // repainted.
    QRectF boundingRect() const override { return QGraphicsTextItem::boundingRect() | m_box; }
    // Just the box is hit by the mouse, not the text that runs out of it.
    QPainterPath shape() const override {
        QPainterPath path;
        path.addRect(m_box);
        return path;
    }
    void paint(QPainter* painter, const QStyleOptionGraphicsItem* option, QWidget* widget) override {
        painter->fillRect(m_box,
                          m_isOwn ? QColor(Qt::white) : QApplication::palette().color(QPalette::Button));
        QStyleOptionGraphicsItem plain = *option;
        plain.state &= ~(QStyle::State_Selected | QStyle::State_HasFocus); // no dashed frame
        QGraphicsTextItem::paint(painter, &plain, widget);
    }

    void pasteText() {
        const QString text = CopiedText::letters();
        if (!text.isEmpty()) textCursor().insertText(text);
    }

protected:
    // A press in selected text begins a new selection. Qt would begin to drag it, and go back to this item
    // even when it has ended meanwhile, since another window has the keyboard.
    void mousePressEvent(QGraphicsSceneMouseEvent* event) override {
        QTextCursor cursor = textCursor();
        if (cursor.hasSelection() && event->button() == Qt::LeftButton &&
            !(event->modifiers() & Qt::ShiftModifier)) {
            // Setting the position drops the selection before the base class sees the press, so it
            // finds nothing to drag. With Shift the selection is kept, to be extended.
            cursor.setPosition(document()->documentLayout()->hitTest(event->pos(), Qt::FuzzyHit));
            setTextCursor(cursor);
        }
        QGraphicsTextItem::mousePressEvent(event);
    }

    void contextMenuEvent(QGraphicsSceneContextMenuEvent* event) override {
        QGraphicsTextItem::contextMenuEvent(event);
        // The base class has popped up its menu and returned while it is still open, so the menu
        // can be found here and its paste action changed.
        const QWidget* menu = QApplication::activePopupWidget();
        const auto* paste = menu ? menu->findChild<QAction*>("edit-paste") : nullptr;
        if (!paste || hasOwnText()) return;
        // Cuts off Qt's own paste, which would otherwise run as well and bring the foreign
        // formatting along.
        paste->disconnect();
        connect(paste, &QAction::triggered, this, [this] { pasteText(); });
    }

private:
    // The bottom of each line lies a pitch below that of the line before: the one that the page will have. A
    // change of it is undone with the words that made it.
    void standOnLines() {
        // An interval of 0 leaves the lines to their natural heights.
        if (m_slot.RowInterval == 0) return;
        m_slot.CommentRTF = RichText::fromDocument(*document());
        // The layout multiplies line heights by its device's resolution relative to the screen's.
        // At 96 dots per inch that is 1440 / 96 = 15, so a pitch of 300 twips is given as 20.
        const double scale = Twips::PerInch / QPixmap(1, 1).logicalDpiY(); // heights are told for screens
        const double pitch = AlbumPage::captionText(m_room, m_slot, m_emptyFont).linePitch() / scale;
        // This also ends a circle: setting the format changes the document, which requests this
        // method again, and the second run finds the same pitch.
        if (document()->begin().blockFormat().lineHeight() == pitch) return;
        QTextBlockFormat lines;
        lines.setLineHeight(pitch, QTextBlockFormat::MinimumHeight);
        QTextCursor all(document());
        all.joinPreviousEditBlock();
        all.select(QTextCursor::Document);
        all.mergeBlockFormat(lines);
        all.endEditBlock();
    }

    CLayoutPic m_slot; // as it would be now
    const CFont m_emptyFont;
    const QSizeF m_room;
    Deferred m_standOnLines{[this] { standOnLines(); }};
    QRectF m_box;
    bool m_isOwn = false;
};

// --- the editor ------------------------------------------------------------------------------------------

CaptionEditor::CaptionEditor(OpenAlbum& album, AlbumCanvas& canvas, JobSession& session, QWidget* window)
    : QObject(window),
      m_album(album),
      m_canvas(canvas),
      m_session(session),
      m_window(window),
      m_tools(new frmCommentEditTools(window)) {
    // Both are watched because keys go to the view, while the mouse goes to its viewport.
    canvas.installEventFilter(this);
    canvas.viewport()->installEventFilter(this);
    connect(&canvas, &AlbumCanvas::pressed, this, &CaptionEditor::end);
    connect(&canvas, &AlbumCanvas::zoomChanged, this, &CaptionEditor::place);
    connect(&canvas, &AlbumCanvas::pageChanged, this, [this] {
        if (isOpen() && !m_canvas.captionPlace(m_slot)) end(); // another page lies there now
    });
    // Comes before the album changes, so that what was written is stored in the slot it belongs
    // to.
    connect(&album, &OpenAlbum::changing, this, &CaptionEditor::end);
    connect(&album, &OpenAlbum::gone, this, &CaptionEditor::end);
    connect(m_tools, &frmCommentEditTools::closeClicked, this, &CaptionEditor::end);
    connect(m_tools, &frmCommentEditTools::ownChosen, this, &CaptionEditor::setOwn);
    connect(m_tools, &frmCommentEditTools::lettersChosen, this, &CaptionEditor::changeLetters);
    connect(m_tools, &frmCommentEditTools::alignmentChosen, this, &CaptionEditor::align);
    // Changes nothing about the caption; setOwn() is called with the present value to give the
    // keyboard back to the text.
    connect(m_tools, &frmCommentEditTools::listLeft, this, [this] { setOwn(m_isOwn); });
    // Other windows of the program end the edit, save those that belong to it: a message about it, a list
    // that drops down.
    connect(qApp, &QGuiApplication::focusWindowChanged, this, [this] { m_checkWindow.request(); });
}

// Walks up from the active window. A message whose parent chain reaches m_window keeps the edit
// open; a window with no such parent ends it. With no active window at all, as when another
// program has the keyboard, the edit stays.
void CaptionEditor::checkWindow() {
    const QWidget* active = QApplication::activeWindow();
    if (!isOpen() || !m_window->isVisible() || !active) return;
    while (active && active != m_window)
        active = active->parentWidget();
    if (!active) end();
}

// Reaches into the canvas, so the canvas has to exist for as long as the editor.
CaptionEditor::~CaptionEditor() {
    m_canvas.removeEventFilter(this);
    m_canvas.viewport()->removeEventFilter(this);
}

void CaptionEditor::begin(int slot) {
    // The edit before this one is stored first, since that may change the page and so the place
    // asked for next.
    end();
    const auto place = m_canvas.captionPlace(slot);
    if (!place || !m_album.canEdit()) return;
    const CLayoutPic& content = *m_album.slot(slot);
    constexpr int titleFont = 12;
    const CFont font = mdlFontSetting::GetAlbumItemFont(titleFont, false).value_or(CFont());
    m_slot = slot;
    // Held from here until end() resets it, so it spans the whole edit.
    m_writing.emplace(m_session);
    m_item = new CaptionItem(*place, content, font);
    m_canvas.scene()->addItem(m_item);
    m_canvas.setEditing(m_item);
    emit opened();
    // A slot without a photo has nothing to follow, so its text is its own in any case.
    setOwn(content.CommentMode == 0 || !content.isPhoto());
    // The local variable of the same name hides the method, hence this->.
    this->place();
    m_tools->show();
    m_tools->raise();
}

void CaptionEditor::end() {
    if (!isOpen()) return;
    // Must come while the item is still in the scene and before its document is read; otherwise
    // the last letters would be missing from the caption.
    Composition::endCurrent(&m_canvas); // letters that are still being converted
    const int slot = std::exchange(m_slot, 0);
    const CLayoutPic* now = m_album.slot(slot);
    const CLayoutPic before = now ? *now : CLayoutPic();
    const bool isEdited = m_item->document()->isModified();
    // An untouched text keeps its stored RTF as it is, because a round trip through the document
    // could write it differently and look like a change. An emptied one is stored as an empty
    // string, not as RTF without letters.
    const QString rtf = !isEdited                       ? before.CommentRTF
                        : m_item->document()->isEmpty() ? QString()
                                                        : RichText::fromDocument(*m_item->document());
    m_tools->hide();
    m_canvas.setEditing(nullptr);
    m_canvas.scene()->removeItem(m_item);
    // Deleted later, because end() may be reached from an event that the scene is still handing to
    // its items.
    m_item->deleteLater();
    m_item = nullptr;
    emit ended();
    m_writing.reset();
    if (!now) return; // the album is gone
    // Where nothing was written, the caption goes on following the photo.
    const bool wasOwn = before.CommentMode == 0, isOwn = m_isOwn && (wasOwn || isEdited);
    // A caption that followed its photo and was switched to its own text, with nothing written,
    // counts as still following: nothing is stored. Switching back from an own text is stored,
    // whatever the letters are. m_slot and m_item are reset by now, so an end() that setCaption()
    // sets off finds no edit.
    if (isOwn == wasOwn && (!isOwn || rtf == before.CommentRTF)) return;
    m_album.setCaption(slot, isOwn, rtf);
}

void CaptionEditor::setOwn(bool isOwn) {
    if (!isOpen()) return;
    m_isOwn = isOwn;
    m_item->setOwn(isOwn);
    // The item gets keys only while the view has the focus, so the view comes first. Without an
    // own text the focus stays on the canvas, where the event filter still sees Escape.
    m_canvas.setFocus();
    if (isOwn) m_item->setFocus();
    showState();
}

void CaptionEditor::showState() {
    if (!isOpen()) return;
    const QTextCursor cursor = m_item->textCursor();
    frmCommentEditTools::State state{m_isOwn, m_album.slot(m_slot)->isPhoto(), {}, {}};
    if (m_isOwn) {
        state.letters = FontTraits::of(cursor);
        // The alignment is that of the first selected paragraph, and is blanked as soon as another
        // one differs. With paragraphs starting at 0, 10 and 25 and a selection from 3 to 20, the
        // first two are compared. Without a selection just the caret's paragraph counts.
        QTextBlock block = m_item->document()->findBlock(cursor.selectionStart());
        state.alignment = block.blockFormat().alignment() & Qt::AlignHorizontal_Mask;
        for (; block.isValid() && block.position() <= cursor.selectionEnd(); block = block.next())
            if ((block.blockFormat().alignment() & Qt::AlignHorizontal_Mask) != state.alignment) {
                state.alignment = {};
                break;
            }
    }
    m_tools->showState(state);
}

// The tools stand above the caption, or below it where there is no room.
void CaptionEditor::place() {
    const auto caption = isOpen() ? m_canvas.captionPlace(m_slot) : std::nullopt;
    if (!caption) return;
    m_item->setScaleOfView(m_canvas.transform().m11());
    // Before the height is used below, since the tools may have changed their size.
    m_tools->adjustSize();
    const QRect box = m_canvas.mapFromScene(caption->box).boundingRect();
    const QPoint corner = m_canvas.viewport()->mapTo(m_window, box.topLeft());
    // With the caption at 30 and tools 40 high, this gives -12, so they go below instead: for a
    // box 50 high, to 30 + 50 + 2 = 82.
    const int above = corner.y() - m_tools->height() - 2;
    const int y = above >= 0 ? above : corner.y() + box.height() + 2;
    // Keeps the tools inside the window. The inner max() matters when the window is smaller than
    // they are: std::clamp() is undefined if its upper bound lies below the lower one.
    m_tools->move(std::clamp(corner.x(), 0, std::max(0, m_window->width() - m_tools->width())),
                  std::clamp(y, 0, std::max(0, m_window->height() - m_tools->height())));
}

// --- letters ---------------------------------------------------------------------------------------------

void CaptionEditor::changeLetters(const FontTraits& change) {
    if (!isOpen() || !m_isOwn) return;
    QTextCursor cursor = m_item->textCursor();
    change.applyTo(cursor);
    // textCursor() gives a copy. Looks chosen without a selection live in the cursor alone, so it
    // has to be set back for the next letters typed.
    m_item->setTextCursor(cursor);
    setOwn(true); // the keyboard goes on in the text
}

void CaptionEditor::align(Qt::Alignment alignment) {
    if (!isOpen() || !m_isOwn) return;
    QTextCursor cursor = m_item->textCursor();
    QTextBlockFormat format;
    format.setAlignment(alignment);
    // Merged rather than set, so that the line height from standOnLines() stays. It applies to
    // whole paragraphs, even if a part of one is selected.
    cursor.mergeBlockFormat(format);
    setOwn(true);
}

// True means that the key is used up and goes no further.
bool CaptionEditor::takesKey(QKeyEvent* event) {
    if (event->modifiers() == Qt::NoModifier && event->key() == Qt::Key_Escape) {
        // Escape doesn't discard: end() stores what was written.
        end();
        return true;
    }
    // Swallowed, so that Tab neither enters the text nor moves the focus out of it.
    if (event->key() == Qt::Key_Tab || event->key() == Qt::Key_Backtab) return true;
    if (!m_isOwn) return false;
    if (event->matches(QKeySequence::Paste) && !hasOwnText()) {
        m_item->pasteText();
        return true;
    }
    // Control alone: with Shift or Alt added, the key goes on to the text.
    if (event->modifiers() != Qt::ControlModifier) return false;
    const char* command = event->key() == Qt::Key_B   ? "FONT_BOLD"
                          : event->key() == Qt::Key_I ? "FONT_ITALIC"
                          : event->key() == Qt::Key_U ? "FONT_UNDERLINE"
                                                      : nullptr;
    if (command) m_tools->run(command);
    return command;
}

bool CaptionEditor::eventFilter(QObject*, QEvent* event) {
    if (!isOpen()) return false;
    m_showState.request(); // the caret may be elsewhere then
    // The type is tested first, since the cast holds only for key events. Other events pass on
    // unchanged.
    return event->type() == QEvent::KeyPress && takesKey(static_cast<QKeyEvent*>(event));
}
