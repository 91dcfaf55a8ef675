/*
 * Shows the fields of a photo or a drawing as rows of a label and an editor, and saves a row when
 * the focus leaves it. The constructor makes the rows once; their place, height and visibility
 * come from the settings of the view. showPhoto() fills them under m_filling, which keeps the
 * editors' signals from saving. Saving goes through save(), which leaves texts and management
 * values to their own widgets and writes dates and flags itself. Mouse events of the pane itself
 * change the heights and follow the labels that are links.
 */
#include "PhotoFieldPane.h"

#include "Composition.h"
#include "DateField.h"
#include "Dates.h"
#include "Failure.h"
#include "ItemBox.h"
#include "JobSession.h"
#include "KanriPane.h"
#include "OwnCaptions.h"
#include "Paths.h"
#include "ProjectDatabase.h"
#include "ReplacedWords.h"
#include "WordPicker.h"
#include "basErrTrap.h"
#include "mdlLXDBPicInfoData.h"
#include "mdlStrConvMain.h"

#include <QApplication>
#include <QCheckBox>
#include <QFileInfo>
#include <QLabel>
#include <QMouseEvent>

#include <algorithm>

namespace {

constexpr int gap = 3; // between rows; under those that can be dragged it is the handle
constexpr int labelStart = 5, labelGap = 6;

struct Heights {
    int smallest, largest;
};
Heights heightsOf(const PhotoField& field) {
    // These bounds hold for stored heights as well as for dragging: a Size of 300 is shown as 217
    // for the management values and as 100 for another field.
    return field.kind == PhotoField::Values ? Heights{132, 217} : Heights{20, 100};
}

bool hasFreeHeight(const PhotoField& field) {
    // Asked before the kind, so that it holds whatever kind this field has.
    if (field.item == PhotoItem::FolderNote) return true; // the names of up to five folders
    return field.kind != PhotoField::Shown && field.kind != PhotoField::Name &&
           field.kind != PhotoField::Date && field.kind != PhotoField::Flag;
}

QString lineOf(const PhotoField& field, int line) {
    return QString::fromUtf16(field.help).section(u'\n', line, line);
}

// What Tab stops at within a field.
QWidgetList partsOf(QWidget* editor) {
    // An editor that doesn't take Tab itself, such as KanriPane, is represented by its direct
    // children.
    if (editor->focusPolicy() & Qt::TabFocus) return {editor};
    return editor->findChildren<QWidget*>(Qt::FindDirectChildrenOnly);
}

} // namespace

PhotoFieldPane::PhotoFieldPane(JobSession& session, mdlLX5RegView::View view, QWidget* parent)
    : QWidget(parent), m_session(session), m_view(view) {
    // Without tracking, moves arrive only while a button is pressed, and the cursor couldn't show
    // where a row can be dragged.
    setMouseTracking(true);
    const auto fields =
        view == mdlLX5RegView::DraInfoView ? PhotoFields::ofDrawing() : PhotoFields::ofPhoto();
    m_rows.reserve(fields.size());
    // Pointers to rows, as m_dragged and m_clicked hold them, stay valid only because no rows are
    // added after this.
    for (const PhotoField& field : fields)
        addRow(field);
    arrangeRows();
    showPhoto(0);

    connect(qApp, &QApplication::focusChanged, this, &PhotoFieldPane::focusMoved);
}

PhotoFieldPane::~PhotoFieldPane() {
    qApp->disconnect(this); // the fields go after the rows that name them
}

void PhotoFieldPane::addRow(const PhotoField& field) {
    Row row{.field = &field, .label = new QLabel(this), .editor = makeEditor(field)};
    row.editor->setObjectName(field.control);
    // With the access key N the label ends in "(&N):", and Alt+N leads to its buddy, the editor. A
    // field without a key has an empty label; arrangeRows() hides it, and placeRows() lets the
    // editor begin further left.
    row.label->setText(field.accessKey ? PhotoItems::info(field.item).captionText() +
                                             QString("(&%1):").arg(QChar(field.accessKey))
                                       : QString());
    row.label->setBuddy(row.editor);
    if (field.offersWords()) showLink(row, true);
    m_rows.push_back(row);
}

QWidget* PhotoFieldPane::makeEditor(const PhotoField& field) {
    // Rows are found by the field: they move while they are added.
    const auto saveThis = [this, id = m_rows.size()] { return !m_filling && save(m_rows[id]); };
    if (field.isText()) {
        auto* box = new ItemBox(m_session, field, this);
        connect(box, &ItemBox::saved, this, &PhotoFieldPane::saved);
        connect(box, &TextBox::selectionChanged, this, &PhotoFieldPane::editStateChanged);
        connect(box, &TextBox::currentCharFormatChanged, this, &PhotoFieldPane::editStateChanged);
        return box;
    }
    // Dates and flags are saved as soon as they change, whereas texts wait until their field is
    // left.
    if (field.kind == PhotoField::Date) {
        auto* date = new DateField("yyyy-MM-dd", true, this);
        connect(date, &DateField::dateChanged, this, saveThis);
        return date;
    }
    if (field.kind == PhotoField::Flag) {
        auto* box = new QCheckBox(lineOf(field, 0), this);
        box->setFocusPolicy(Qt::TabFocus); // who ticks by mouse goes on where he was writing
        connect(box, &QCheckBox::toggled, this, saveThis);
        return box;
    }
    // Any other kind ends up here. There must be no more than one such field, since values
    // remembers a single pane.
    values = new KanriPane(m_session, this);
    connect(values, &KanriPane::saved, this, &PhotoFieldPane::saved);
    connect(values, &KanriPane::editStateChanged, this, &PhotoFieldPane::editStateChanged);
    return values;
}

// --- showing ---------------------------------------------------------------------------------------------

void PhotoFieldPane::showPhoto(int photo, int drawing) {
    const ProjectDatabase& job = m_session.database();
    const bool isAnother = photo != m_photo || drawing != m_drawing;
    m_photo = photo;
    m_drawing = drawing;
    // m_photo is already the new one while the editors still hold the values of the old. Until all
    // rows are filled nothing may be saved, or those would go to the wrong photo.
    m_filling = true;
    // Fields without a photo can't hold the keyboard: Qt would give it to a button, which the next blank
    // presses.
    if (!photo && isAncestorOf(window()->focusWidget())) setFocus();
    const bool canEdit = photo != 0 && !job.IsReadOnly();
    // Without an open job this is 0. The shooting date is marked as required unless the number is
    // from 1 to 8.
    const int standard = job.IsDatabaseOpen() ? job.GetStandardSettings().Photo : 0;
    for (Row& row : m_rows) {
        const PhotoItem item = row.field->item;
        const bool isRequired = item == PhotoItem::SerialNo || item == PhotoItem::PicFileName ||
                                item == PhotoItem::MediaNo || item == PhotoItem::Folder1 ||
                                item == PhotoItem::PicFileTitle ||
                                (item == PhotoItem::ShootDate && (standard < 1 || standard > 8));
        showState(row, isRequired, canEdit);
        fill(row);
        // Showing the same photo again leaves the selection alone, as the user may be typing in
        // the date.
        if (auto* date = qobject_cast<DateField*>(row.editor); date && isAnother) date->selectText();
    }
    m_filling = false;
    // Who has picked a word goes on where he was before.
    const QPointer<QWidget> picked = std::exchange(m_picked, nullptr),
                            before = std::exchange(m_before, nullptr);
    if (isAnother && picked && before && window()->focusWidget() == picked)
        before->setFocus(Qt::TabFocusReason); // its text is selected
}

QStringList PhotoFieldPane::unsavedTexts() const {
    QStringList texts;
    for (const Row& row : m_rows)
        if (const auto* box = qobject_cast<const ItemBox*>(row.editor); box && box->isEdited())
            texts << box->toPlainText();
    return texts;
}

void PhotoFieldPane::showState(Row& row, bool isRequired, bool canEdit) {
    const bool isShown = row.field->kind == PhotoField::Shown;
    QPalette colors = palette();
    // The disabled colours are left as they are, so the label still turns grey when there is no
    // photo.
    if (isRequired)
        for (const auto group : {QPalette::Active, QPalette::Inactive})
            colors.setColor(group, QPalette::WindowText, QColor(128, 0, 0));
    row.label->setPalette(colors);
    row.label->setEnabled(m_photo != 0);
    // What may be longer than its field is locked, not disabled: it can be read to its end, and copied.
    auto* box = qobject_cast<ItemBox*>(row.editor);
    const bool isValues = row.field->kind == PhotoField::Values;
    row.editor->setEnabled(box || isValues ? m_photo != 0 : canEdit);
    if (box) box->setReadOnly(isShown || !canEdit);
    if (isValues) values->setEditable(canEdit);
    if (!box && !isValues) return;
    // The background is taken from the palette of this pane, not from that of the editor, which
    // may still bear the colour of its last state.
    const auto background = isShown || !canEdit ? QPalette::Button : QPalette::Base;
    colors = row.editor->palette();
    for (const auto group : {QPalette::Active, QPalette::Inactive})
        colors.setColor(group, QPalette::Base, palette().color(group, background));
    row.editor->setPalette(colors);
}

void PhotoFieldPane::fill(Row& row) {
    const ProjectDatabase& job = m_session.database();
    if (row.field->kind == PhotoField::Values) return values->showPhoto(m_photo);
    if (auto* box = qobject_cast<ItemBox*>(row.editor)) return box->showPhoto(m_photo, m_drawing);

    const auto read = [&](PhotoItem item) {
        return m_photo ? mdlLXDBPicInfoData::GetItem(job, m_photo, item) : QString();
    };
    const QString value = read(row.field->item);
    if (auto* date = qobject_cast<DateField*>(row.editor)) {
        // An empty or unreadable value gives an invalid date.
        date->setDate(QDate::fromString(Dates::hyphenated(value), Qt::ISODate));
        const auto file = Paths::childFile(job.GetPicFolder(), read(PhotoItem::PicFileName));
        if (file) date->setProposal(QFileInfo(*file).lastModified().date());
    } else {
        static_cast<QCheckBox*>(row.editor)->setChecked(value == u"1");
    }
    // Read back from the editor, so that later comparisons have the same form on both sides. A
    // flag stored as "0" leaves its box unticked and is noted as "", so it doesn't look edited.
    row.saved = valueOf(row);
}

// Only for dates and flags: whatever isn't a DateField is taken for a check box. Callers have to
// deal with texts and management values before.
QString PhotoFieldPane::valueOf(const Row& row) {
    if (const auto* date = qobject_cast<DateField*>(row.editor)) return Dates::stored(date->date());
    return static_cast<QCheckBox*>(row.editor)->isChecked() ? "1" : "";
}

// --- saving ----------------------------------------------------------------------------------------------

bool PhotoFieldPane::isEdited(const Row& row) const {
    if (row.field->kind == PhotoField::Values) return values->isEdited();
    if (const auto* box = qobject_cast<const ItemBox*>(row.editor)) return box->isEdited();
    return valueOf(row) != row.saved;
}

bool PhotoFieldPane::save(Row& row) {
    // Without a photo or an open job there is nothing to save, which isn't a failure.
    if (!m_photo || !m_session.isOpen()) return true;
    if (row.field->kind == PhotoField::Values) return values->save();
    if (auto* box = qobject_cast<ItemBox*>(row.editor)) return box->save();
    const QString value = valueOf(row);
    if (value == row.saved) return true;
    // Has to stand before the write and live beyond it, since it compares the captions' words
    // before and after.
    const OwnCaptions captions(m_session.database(), {m_photo});
    const bool isStored = basErrTrap::reported([&] {
        return ReplacedWords::setItem(m_session.database(), m_photo, row.field->item, row.saved, value);
    });
    // The row keeps its old saved value, so it still counts as edited and is tried again next
    // time.
    if (!isStored) return false;
    row.saved = value;
    emit saved();
    return true;
}

bool PhotoFieldPane::saveAll() {
    // What an input method is still composing, and a date that is only half typed, have to reach
    // their fields before these are asked for edits.
    Composition::endCurrent();
    for (const Row& row : m_rows)
        if (auto* date = qobject_cast<DateField*>(row.editor)) date->finish();
    const bool hasNews = std::ranges::any_of(m_rows, [this](const Row& row) { return isEdited(row); });
    if (!m_photo || !hasNews || !m_session.isOpen()) return true;
    // While the job can't be read, only a text that isn't saved yet is a failure.
    const bool isThere =
        attemptOr(true, [this] { return mdlLXDBPicInfoData::ExistsPicInfo(m_session.database(), m_photo); });
    // With the photo gone there is nothing left to write to. The result is true, so that the
    // caller isn't held up.
    if (!isThere) {
        emit photoGone();
        return true;
    }
    bool isSaved = true;
    // save() stands before the &&, so one row that fails doesn't keep those after it from being
    // saved.
    for (Row& row : m_rows)
        isSaved = save(row) && isSaved;
    return isSaved;
}

// The message about a field that couldn't be saved takes the focus: to try again would fail again. A list
// that drops down takes it, too, and the user is still at work in its field.
static bool isLeftForAMoment() {
    return QApplication::activeModalWidget() || QApplication::activePopupWidget();
}

// Who looks at another program comes back to the value that he types. The other fields keep their text when
// they are saved, but a cell would be closed.
bool PhotoFieldPane::isTypedOn(const Row& row) const {
    // activeWindow() is null while no window of this program is active.
    return row.field->kind == PhotoField::Values && values->vfaGrid->isEditing() &&
           !QApplication::activeWindow();
}

bool PhotoFieldPane::saveActive() {
    // Nothing is saved, but nothing has failed either: the user comes back to the field.
    if (isLeftForAMoment()) return true;
    Composition::endCurrent();
    // Besides the row with the focus only edited classification rows are saved below. The others
    // had their turn in focusMoved(), which leaves the classification out.
    const Row* active = rowOf(window()->focusWidget());
    bool isSaved = true;
    for (Row& row : m_rows) // the classes wait until the window is left
        if ((&row == active && !isTypedOn(row)) || (row.field->kind == PhotoField::Folder && isEdited(row)))
            isSaved = save(row) && isSaved;
    return isSaved;
}

PhotoFieldPane::Row* PhotoFieldPane::rowOf(const QWidget* widget) {
    // A list that drops down is a window, but belongs to its field.
    for (; widget; widget = widget->parentWidget()) {
        // The focus may be in a part within an editor, such as the grid of a KanriPane, so the
        // search climbs from parent to parent until it meets an editor.
        const auto found = std::ranges::find(m_rows, widget, &Row::editor);
        if (found != m_rows.end()) return &*found;
    }
    return nullptr;
}

void PhotoFieldPane::focusTitle() {
    // The cast below needs both title fields to be texts.
    for (const Row& row : m_rows)
        if (row.field->item == PhotoItem::PicFileTitle || row.field->item == PhotoItem::DraFileTitle) {
            row.editor->setFocus();
            static_cast<ItemBox*>(row.editor)->selectText(); // also when he has been there before
        }
}

void PhotoFieldPane::focusMoved(QWidget* from, QWidget* to) {
    // Qt names no widget that lost the focus then, but this window still remembers the one that
    // had it, and its field has to be saved.
    if (!from && to && to->window() != window()) from = window()->focusWidget(); // by way of another program
    Row* left = rowOf(from);
    Row* entered = rowOf(to);
    // Moves within one field, as from one part of the management values to another, don't leave
    // it.
    if (left == entered) return;
    // The classification isn't saved by moving on to the next field, but by leaving the window.
    const bool staysInWindow = to && to->window() == window();
    // Rows of this kind are saved by saveActive() or saveAll() instead.
    const bool isSavedLater = staysInWindow && left && left->field->kind == PhotoField::Folder;
    if (left && !m_filling && !isSavedLater && !isLeftForAMoment() && !isTypedOn(*left)) save(*left);
    if (entered)
        emit helpChanged(PhotoItems::info(entered->field->item).captionText(), helpOf(*entered->field));
    else if (left)
        emit helpChanged({}, {});
}

QString PhotoFieldPane::helpOf(const PhotoField& field) const {
    const QString help = lineOf(field, field.kind == PhotoField::Flag ? 1 : 0);
    if (!field.isText() || field.kind == PhotoField::Shown || !m_session.isOpen()) return help;
    // The limit is in bytes, and a full-width character takes two: a limit of 40 is shown as 20
    // characters. With 0 there is no limit to tell.
    const int bytes = mdlStrConvMain::GetRule(m_session.database(), field.item).limit;
    return bytes ? help + QString("（全角 %1 文字まで）").arg(bytes / 2) : help;
}

// --- labels that lead somewhere --------------------------------------------------------------------------

std::optional<PhotoItem> PhotoFieldPane::activeItem() {
    const Row* row = rowOf(window()->focusWidget());
    return row ? std::optional(row->field->item) : std::nullopt;
}

static bool isName(PhotoItem item) {
    return item == PhotoItem::SerialNo || item == PhotoItem::PicFileName;
}

void PhotoFieldPane::setCanRename(bool can) {
    // exchange() stores the new value and returns the old one, so the links are redrawn only when
    // something has changed.
    if (can == std::exchange(m_canRename, can)) return;
    for (const Row& row : m_rows)
        if (isName(row.field->item)) showLink(row, can);
}

void PhotoFieldPane::showLink(const Row& row, bool isLink) {
    QFont font = row.label->font();
    font.setUnderline(isLink);
    row.label->setFont(font);
    if (isLink)
        row.label->setCursor(Qt::PointingHandCursor);
    else
        row.label->unsetCursor();
}

PhotoFieldPane::Row* PhotoFieldPane::linkAt(const QPoint& point) {
    // Over the bare pane childAt() gives null, which is no row's label.
    const auto found = std::ranges::find(m_rows, childAt(point), &Row::label);
    if (found == m_rows.end() || !found->editor->isEnabled()) return nullptr;
    // The label of a field with words leads to the list only while its text can be changed. That
    // of a name depends on m_canRename alone.
    const bool isLink = found->field->offersWords() ? !static_cast<ItemBox*>(found->editor)->isReadOnly()
                                                    : m_canRename && isName(found->field->item);
    return isLink ? &*found : nullptr;
}

void PhotoFieldPane::pickWord(Row& row) {
    auto* box = static_cast<ItemBox*>(row.editor);
    const PhotoItem item = row.field->item;
    // While the list is open events go on, and the pane may come to show something else. The word
    // must not go into that.
    const int photo = m_photo, drawing = m_drawing;
    const auto word =
        WordPicker::pick(m_session.database(), item, box->text(), window(), WordPicker::Points::InShortList);
    if (photo != m_photo || drawing != m_drawing) return; // another program may have deleted it
    // If the focus was elsewhere, that place is remembered, and showPhoto() returns to it when the
    // next photo comes. If the box had the focus already, there is nowhere to return to.
    if (QWidget* before = window()->focusWidget(); before != box) {
        m_before = before;
        m_picked = box;
        box->setFocus(Qt::PopupFocusReason);
        if (!word) box->selectText(); // he types what the list lacks
    }
    if (!word) return;
    WordPicker::insert(*box, item, *word);
    // Noted before saving, because save() may change the text to conform to the rule and so move
    // the cursor.
    const int end = box->textCursor().position(); // more may follow
    box->save();
    QTextCursor cursor(box->document());
    // The text may have become shorter. characterCount() includes the final paragraph mark, so
    // "abc" has 4 characters and its last position is 3.
    cursor.setPosition(std::min(end, box->document()->characterCount() - 1));
    box->setTextCursor(cursor);
}

// --- rows ------------------------------------------------------------------------------------------------

void PhotoFieldPane::arrangeRows() {
    // The part placed last, whichever row it belongs to; the next one follows it in the Tab order.
    QWidget* before = nullptr;
    for (int position = 0; position < int(m_rows.size()); ++position) {
        const mdlLX5RegView::ViewColumn column = mdlLX5RegView::GetColumn(m_view, position);
        const PhotoItem item = mdlLX5RegView::GetPhotoItem(m_view, column.ID)->item;
        // Leads from the position by way of the view's column to the item and its row. Each item
        // that the view names must have a row.
        Row& row = *std::ranges::find(m_rows, item, [](const Row& each) { return each.field->item; });
        row.position = position;
        row.label->setVisible(column.Visible && row.field->accessKey);
        row.editor->setVisible(column.Visible);
        for (QWidget* part : partsOf(row.editor)) {
            // Tab thus follows the order on the screen, not the one in which the editors were
            // made. Hidden ones are chained as well, and Qt passes over them.
            if (before) setTabOrder(before, part);
            before = part;
        }
    }
    placeRows();
}

// Asks isHidden() because isVisible() is false for all labels as long as the window itself isn't
// shown.
int PhotoFieldPane::labelsWidth() const {
    int width = 0;
    for (const Row& row : m_rows)
        if (!row.label->isHidden()) width = std::max(width, row.label->sizeHint().width());
    return width;
}

QSize PhotoFieldPane::sizeHint() const {
    int fields = 120;
    for (const Row& row : m_rows)
        if (!row.editor->isHidden()) fields = std::max(fields, row.editor->minimumSizeHint().width());
    // The height is the one that placeRows() has set as the minimum, so the rows must have been
    // placed before.
    return {labelStart + labelsWidth() + labelGap + fields + 4, minimumHeight()};
}

void PhotoFieldPane::placeRows() {
    const int labels = labelsWidth(), left = labelStart + labels + labelGap;

    // Pointers are sorted, not the rows: the editors' handlers find their rows by the index in
    // m_rows.
    std::vector<Row*> rows;
    for (Row& row : m_rows)
        rows.push_back(&row);
    std::ranges::sort(rows, {}, &Row::position);
    int top = gap;
    for (Row* row : rows) {
        // A hidden row takes no room, not even the gap.
        if (row->editor->isHidden()) continue;
        const auto [smallest, largest] = heightsOf(*row->field);
        const int height =
            std::clamp(mdlLX5RegView::GetColumn(m_view, row->position).Size, smallest, largest);
        row->label->setGeometry(labelStart, top, labels, height);
        const int start = row->field->accessKey ? left : 4;
        // In a pane 200 wide with left at 90 the editor gets 200 - 90 - 4 = 106. In a very narrow
        // pane it keeps 40 and is cut off at the edge.
        row->editor->setGeometry(start, top, std::max(width() - start - 4, 40), height);
        top += height + gap;
    }
    setMinimumHeight(top);
}

void PhotoFieldPane::resizeEvent(QResizeEvent*) {
    placeRows();
}

PhotoFieldPane::Row* PhotoFieldPane::rowAbove(const QPoint& point) {
    for (Row& row : m_rows) {
        const int under = point.y() - row.editor->geometry().bottom();
        if (!row.editor->isHidden() && hasFreeHeight(*row.field) && under > 0 && under <= gap) return &row;
    }
    return nullptr;
}

void PhotoFieldPane::mousePressEvent(QMouseEvent* event) {
    // QLabel doesn't handle the press, so it arrives here, and the label is found by its position.
    // A drag or click is only noted now; moving and releasing the mouse carry it out.
    const bool isLeft = event->button() == Qt::LeftButton;
    m_dragged = isLeft ? rowAbove(event->position().toPoint()) : nullptr;
    m_clicked = isLeft ? linkAt(event->position().toPoint()) : nullptr;
}

void PhotoFieldPane::mouseMoveEvent(QMouseEvent* event) {
    const QPoint point = event->position().toPoint();
    if (!m_dragged) return setCursor(rowAbove(point) ? Qt::SplitVCursor : Qt::ArrowCursor);
    const auto [smallest, largest] = heightsOf(*m_dragged->field);
    mdlLX5RegView::ViewColumn column = mdlLX5RegView::GetColumn(m_view, m_dragged->position);
    // The height runs from the top of the editor to the mouse: with the editor at 26 and the mouse
    // at 86 it becomes 60.
    column.Size = std::clamp(point.y() - m_dragged->editor->y(), smallest, largest);
    mdlLX5RegView::SetColumn(m_view, m_dragged->position, column);
    placeRows();
}

void PhotoFieldPane::mouseReleaseEvent(QMouseEvent* event) {
    // Each move has set the new height already, but the settings are saved only once, at the end
    // of the drag.
    if (std::exchange(m_dragged, nullptr)) mdlLX5RegView::SaveViewSettings();
    Row* clicked = std::exchange(m_clicked, nullptr);
    // A click needs press and release on the same label. The link is looked up again, as the field
    // may have been locked in between.
    if (!clicked || clicked != linkAt(event->position().toPoint())) return;
    if (clicked->field->offersWords())
        pickWord(*clicked);
    else
        emit renameWanted();
}
