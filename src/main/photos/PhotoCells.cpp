#include "PhotoCells.h"

#include "CopiedText.h"
#include "Dates.h"
#include "Messages.h"
#include "OwnCaptions.h"
#include "PhotoInput.h"
#include "PhotoPane.h"
#include "PhotoTable.h"
#include "PointerHourglass.h"
#include "ProjectDatabase.h"
#include "QuotedRecords.h"
#include "ReplacedWords.h"
#include "basErrTrap.h"
#include "frmInputCalender.h"
#include "mdlKanriGridMain.h"
#include "mdlLXDBPicInfoData.h"
#include "mdlStringConvMsg.h"

#include <QApplication>
#include <QClipboard>
#include <QMimeData>

#include <algorithm>
#include <numeric>

static constexpr int MostSteps = 100;

PhotoCells::PhotoCells(JobSession& session, PhotoPane& pane)
    : QObject(pane.table()),
      m_session(session),
      m_table(*pane.table()),
      m_announce([this] { m_session.tellOfPhotos(std::exchange(m_changed, {})); }) {
    connect(&m_table, &FlexGrid::editStarting, this, [this](int, int column, bool& refuse) {
        refuse = !m_table.isEditable(column) || m_session.isBusy();
        if (refuse || !m_session.database().IsReadOnly()) return;
        refuse = true;
        Messages::warn(m_table.window(), "この工事は読み取り専用のため、写真情報を変更できません。");
    });
    connect(&m_table, &FlexGrid::editorOpened, this, [this] { m_typing.emplace(m_session); });
    connect(&m_table, &FlexGrid::editEnded, this, [this] { m_typing.reset(); });
    connect(&m_table, &FlexGrid::validating, this, [this](int row, int column, QString& text, bool& refuse) {
        const PhotoItemInfo* info = m_table.itemOf(column);
        const int photo = m_table.photoOf(row);
        if (!info || photo == 0) return;
        m_typing.reset();
        const QString seen = m_table.check(row, column) ? "1" : m_table.text(row, column); // no tick is told
        refuse = !store(photo, info->item, text, seen); // then what was typed stays in the cell
        if (refuse && m_table.isEditing()) m_typing.emplace(m_session);
        if (info->item == PhotoItem::ShootDate) text = Dates::hyphenated(text);
    });
    // Another window to which the user goes may show the same photo, and must hear of what others do. A
    // message or a menu comes by itself, or for a moment.
    connect(qApp, &QApplication::focusChanged, this, [this](QWidget*, const QWidget* now) {
        const QWidget* window = now ? now->window() : nullptr;
        if (!window || window == m_table.window()) return;
        if (!window->isModal() && window->windowType() != Qt::Popup) m_table.endEdit();
    });
    connect(&m_table, &FlexGrid::buttonClicked, this, &PhotoCells::pickDate);
    connect(&pane, &PhotoPane::listChanged, this, &PhotoCells::followList);
    connect(&session, &JobSession::closing, this, [this] { m_changed.clear(); });
    connect(&session, &JobSession::photoNumbersChanged, this, &PhotoCells::followNumbers);
    connect(&session, &JobSession::photosChanged, this, [this] {
        if (!m_session.isFollowing()) forgetSteps();
    });
    connect(&session, &JobSession::photoFilesChanging, this, &PhotoCells::forgetSteps);
    connect(QGuiApplication::clipboard(), &QClipboard::dataChanged, this, [this] { m_canPaste.reset(); });
}

// --- changing --------------------------------------------------------------------------------------------

PhotoCells::Cell PhotoCells::stored(int photo, PhotoItem item) const {
    const ProjectDatabase& job = m_session.database();
    return {photo, item, mdlLXDBPicInfoData::GetItem(job, photo, item),
            mdlLXDBPicInfoData::GetItemRTF(job, photo, item)};
}

// Of a photo without a text for its management values the list shows their table.
QString PhotoCells::valuesShown(const Cell& cell, const QString& text) const {
    if (cell.item != PhotoItem::KanriText) return text;
    const int table =
        mdlLXDBPicInfoData::GetColumn(m_session.database(), cell.photo, "ManagedTableID").toInt();
    return mdlKanriGridMain::DeliveredValues(m_session.database().RequireConnection(), text, table);
}

// A colleague who saves much at once is worth waiting for. Keys that are pressed meanwhile wait, too, for the
// cells that they are meant for.
static JobTransaction begin(ProjectDatabase& job) {
    for (int refusals = 1;; ++refusals) {
        try {
            return JobTransaction(job);
        } catch (const Failure& failure) {
            if (failure.number() != Failure::DatabaseLocked || refusals == 4) throw;
        }
    }
}

// All of them or, when one can't be saved, none: false then, and the user has been told. Only texts that are
// no dates are left out. "result" takes the last cell's text as it is stored now.
bool PhotoCells::change(const Cells& cells, QString* result) {
    const JobSession::Command command(m_session); // the list stays under a message, and so does its editor
    const PointerHourglass hourglass;
    ProjectDatabase& job = m_session.database();
    QList<int> photos;
    for (const Cell& cell : cells)
        photos << cell.photo;
    const OwnCaptions captions(job, photos);
    Cells before;
    TextChanges conversions;
    QStringList noDates;
    bool isThere = true, showsTable = false;
    const bool isSaved = basErrTrap::reported([&] {
        JobTransaction transaction = begin(job);
        for (const Cell& cell : cells) {
            Cell old = stored(cell.photo, cell.item);
            const PhotoInput::Saved saved = PhotoInput::save(job, cell.photo, cell.item, cell.text, cell.rtf);
            isThere = saved.outcome != PhotoInput::Gone;
            if (!isThere) return false;
            if (saved.outcome == PhotoInput::NoDate && !noDates.contains(cell.text)) noDates << cell.text;
            if (saved.outcome == PhotoInput::Changed) {
                old.made = stored(cell.photo, cell.item).text;
                if (cell.seen) ReplacedWords::tell(job, *cell.seen, old.text, *old.made);
                before << old;
            }
            conversions << saved.changes;
            const QString values = valuesShown(cell, saved.text);
            showsTable |= cell.text.isEmpty() && !values.isEmpty();
            if (result) *result = values;
        }
        transaction.commit();
        return true;
    });
    if (!isThere) Messages::warn(m_table.window(), "この写真は、ほかのパソコンで削除されています。");
    if (!isSaved) return false;
    mdlStringConvMsg::ShowStringConvMessage(conversions);
    if (!before.isEmpty()) {
        remember(before);
        changed(before);
        if (!result) m_announce.finish(); // what he types next is meant for what is there now
    }
    if (showsTable)
        Messages::inform(m_table.window(), "施工管理値(表)の値は、一覧では削除できません。\n"
                                           "写真情報の「施工管理値(表)」で変更してください。");
    if (noDates.isEmpty()) return true;
    constexpr int most = 10;
    Messages::warn(m_table.window(), "次の文字は日付ではないため、撮影年月日は元のままです。"
                                     "「2026/3/5」のように入力してください。\n\n" +
                                         noDates.mid(0, most).join(u'\n') +
                                         (noDates.size() > most ? "\n..." : ""));
    return false;
}

// Into the job as it is now, whatever others, or its drive, have done while the user typed. False when the
// text isn't stored, and he may try again.
bool PhotoCells::store(int photo, PhotoItem item, QString& text, const QString& seen) {
    m_storing = photo;
    m_session.followOthers();
    if (m_storing != 0)
        return change({{.photo = m_storing, .item = item, .text = text, .seen = seen}}, &text);
    Messages::warn(
        m_table.window(),
        "この写真は、ほかのパソコンで削除されています。" +
            (m_table.isEditing() ? "\n入力した文字は保存できませんでした。\n\n" + text : QString()));
    return true;
}

void PhotoCells::remember(const Cells& step) {
    if (m_steps.size() == MostSteps) m_steps.removeFirst();
    m_steps << step;
    emit undoChanged();
}

void PhotoCells::followNumbers(const QHash<int, int>& numbers) {
    for (Cells& step : m_steps)
        for (Cell& cell : step)
            cell.photo = numbers.value(cell.photo, cell.photo);
    dropSteps([](int photo) { return photo == 0; });
    for (int& photo : m_changed)
        photo = numbers.value(photo, photo);
    m_changed.removeAll(0);
    m_storing = numbers.value(m_storing, m_storing);
    if (m_calendar) m_calendar->hide(); // its photo may be another one now
}

void PhotoCells::followList() {
    dropSteps([this](int photo) { return m_table.rowOf(photo) < 0; });
}

void PhotoCells::dropSteps(const std::function<bool(int photo)>& isGone) {
    for (Cells& step : m_steps)
        step.removeIf([&](const Cell& cell) { return isGone(cell.photo); });
    m_steps.removeIf([](const Cells& step) { return step.isEmpty(); });
    emit undoChanged();
}

// On the next turn of the loop: the cell that was edited is still being closed.
void PhotoCells::changed(const Cells& cells) {
    for (const Cell& cell : cells)
        if (m_changed.isEmpty() || m_changed.last() != cell.photo) m_changed << cell.photo;
    m_announce.request();
}

void PhotoCells::undo() {
    if (m_steps.isEmpty()) return;
    const PointerHourglass hourglass;
    Cells step = m_steps.last();
    ProjectDatabase& job = m_session.database();
    const qsizetype count = step.size();
    QList<int> photos;
    for (const Cell& cell : std::as_const(step))
        photos << cell.photo;
    const OwnCaptions captions(job, photos);
    const bool isUndone = basErrTrap::reported([&] {
        JobTransaction transaction(job);
        step.removeIf([&](const Cell& cell) { return stored(cell.photo, cell.item).text != cell.made; });
        for (const Cell& cell : std::as_const(step)) // as it was, whatever the standard says of it
            mdlLXDBPicInfoData::SetItem(job, cell.photo, cell.item, cell.text, cell.rtf);
        transaction.commit();
    });
    if (!isUndone) return; // the user may try again
    if (step.size() < count)
        Messages::warn(m_table.window(), "その後に変更された写真情報は、元に戻しませんでした。");
    m_steps.removeLast();
    emit undoChanged();
    changed(step);
    m_announce.finish();

    // What is selected stays so, also photos that lie apart: the user may want to paste once more.
    const bool arePhotos = m_table.coversWholeRows();
    const QSet<int> selected(m_table.photos().begin(), m_table.photos().end());
    bool isSelected = true;
    GridRange range;
    for (const Cell& cell : step) {
        const int row = m_table.rowOf(cell.photo);
        const int column = m_table.columnOf(PhotoItems::info(cell.item).viewId);
        if (row < 0 || column < 0) continue;
        isSelected &= arePhotos ? selected.contains(cell.photo) : m_table.isSelected(row, column);
        range = range.isValid() ? GridRange{std::min(range.top, row), std::min(range.left, column),
                                            std::max(range.bottom, row), std::max(range.right, column)}
                                : GridRange::cell(row, column);
    }
    if (!isSelected) m_table.select(range);
    m_table.ensureSelectionVisible();
}

void PhotoCells::forgetSteps() {
    m_steps.clear();
    emit undoChanged();
}

// Photos that are selected as a whole may lie apart.
static QList<int> selectedRows(const PhotoTable& table, bool arePhotos) {
    if (!arePhotos) return table.selectedRows();
    QList<int> rows;
    for (const int photo : table.photos())
        rows << table.rowOf(photo);
    std::ranges::sort(rows);
    return rows;
}

// Whoever comes from the thumbnails, or has just taken photos in, has them selected as a whole, and may not
// see it.
void PhotoCells::clear() {
    m_table.ensureSelectionVisible();
    const bool arePhotos = m_table.coversWholeRows();
    const QList<int> rows = selectedRows(m_table, arePhotos);
    if (arePhotos &&
        !Messages::ask(
            m_table.window(),
            QString("写真 %1 枚の写真情報を、すべて空にします。\n"
                    "写真タイトルなど、一部の項目だけを変更するときは、その欄だけを選択してください。\n\n"
                    "よろしいですか?")
                .arg(rows.size()),
            {}, QMessageBox::No, QMessageBox::Warning))
        return;
    const GridRange range = m_table.selection();
    Cells cells;
    for (const int row : rows)
        for (int column = range.left; column <= range.right; ++column)
            if (m_table.isEditable(column))
                cells << Cell{m_table.photoOf(row), m_table.itemOf(column)->item, {}, {}};
    change(cells);
}

// --- clipboard -------------------------------------------------------------------------------------------

void PhotoCells::copy(QMimeData& data) {
    m_table.ensureSelectionVisible();
    m_copied = {.arePhotos = m_table.coversWholeRows()};
    const GridRange range = m_table.selection();
    for (int column = range.left; column <= range.right; ++column) {
        const PhotoItemInfo* info = m_table.itemOf(column);
        m_copied.viewIds << (info ? info->viewId : -1);
    }
    QStringList lines;
    for (const int row : selectedRows(m_table, m_copied.arePhotos)) {
        QStringList texts, rtfs;
        for (int column = range.left; column <= range.right; ++column) {
            const PhotoItemInfo* info = m_table.itemOf(column);
            const std::optional<bool> ticked = m_table.check(row, column);
            texts << (ticked ? QString::number(*ticked) : m_table.text(row, column));
            rtfs << (info ? stored(m_table.photoOf(row), info->item).rtf : QString());
        }
        m_copied.texts << texts;
        m_copied.rtfs << rtfs;
        lines << QuotedRecords::line(texts, QuotedRecords::Clipboard);
    }
    data.setText(lines.join("\r\n"));
    m_clipboard.remember(data);
}

bool PhotoCells::canPaste() {
    if (!m_canPaste) m_canPaste = !CopiedText::cells().isEmpty();
    return *m_canPaste;
}

static qsizetype widthOf(const QList<QStringList>& rows) {
    return std::ranges::max(rows, {}, &QStringList::size).size();
}

static QList<int> numbersFrom(int first, qsizetype count, int end) {
    QList<int> numbers(std::clamp<qsizetype>(end - first, 0, count));
    std::iota(numbers.begin(), numbers.end(), first);
    return numbers;
}

// On photos that are selected as a whole. Texts of another program begin with the title, or with the photo's
// own number. Then they were copied here before, unless the file's name doesn't follow: a table of the user's
// own goes on with the title.
QList<int> PhotoCells::columnsFor(const Block& block, int firstRow) const {
    QList<int> columns;
    for (const int viewId : block.viewIds)
        columns << m_table.columnOf(viewId);
    if (!columns.isEmpty()) return columns;
    const QStringList& cells = block.texts[0];
    const qsizetype width = widthOf(block.texts);
    const int end = m_table.columnCount();
    if (const int number = m_table.columnOf(PhotoItems::info(PhotoItem::SerialNo).viewId);
        number >= 0 && cells[0] == m_table.text(firstRow, number)) {
        const int next = number + 1;
        if (next == end || m_table.isEditable(next) || cells.value(1) == m_table.text(firstRow, next))
            return numbersFrom(number, width, end);
        columns << number;
    }
    const int title = m_table.columnOf(PhotoItems::info(PhotoItem::PicFileTitle).viewId);
    return title < 0 ? columns : columns + numbersFrom(title, width - columns.size(), end);
}

void PhotoCells::paste() {
    const Block block = m_clipboard.isSame() ? m_copied : Block{.texts = CopiedText::cells()};
    const bool ontoPhotos = block.arePhotos || m_table.coversWholeRows();
    QList<int> rows = selectedRows(m_table, ontoPhotos);
    if (block.texts.isEmpty() || rows.isEmpty()) return;

    const GridRange range = m_table.selection();
    const qsizetype height = block.texts.size(), width = widthOf(block.texts);
    // Texts of another program go in once: the photos may still be selected since they were taken in.
    const bool repeats = rows.size() % height == 0 &&
                         (ontoPhotos ? !block.viewIds.isEmpty() : range.columnCount() % width == 0);
    if (!repeats && ontoPhotos && rows.size() > 1)
        rows.resize(std::min(height, rows.size())); // several photos are all that may change
    else if (!repeats)
        rows = numbersFrom(rows[0], height, m_table.rowCount());
    const QList<int> columns =
        ontoPhotos ? columnsFor(block, rows[0])
                   : numbersFrom(range.left, repeats ? range.columnCount() : width, m_table.columnCount());

    Cells cells;
    QList<int> photos;
    for (qsizetype i = 0; i < rows.size(); ++i) {
        photos << m_table.photoOf(rows[i]);
        for (qsizetype j = 0; j < columns.size(); ++j) {
            if (!m_table.isEditable(columns[j])) continue;
            const PhotoItem item = m_table.itemOf(columns[j])->item;
            const bool hasDate = item == PhotoItem::ShootDate && !m_table.text(rows[i], columns[j]).isEmpty();
            if (block.arePhotos && hasDate) continue; // it was taken on another day
            cells << Cell{photos.last(), item, block.texts[i % height].value(j % width),
                          block.rtfs.value(i % height).value(j % width)};
        }
    }
    if (!ontoPhotos)
        m_table.select({rows.first(), columns.first(), rows.last(), columns.last()});
    else if (photos.size() != m_table.photos().size())
        m_table.setPhotos(photos);
    m_table.ensureSelectionVisible();
    change(cells);
}

// --- the calendar ----------------------------------------------------------------------------------------

void PhotoCells::pickDate(int row, int column) {
    const int photo = m_table.photoOf(row);
    if (!m_calendar) m_calendar = new frmInputCalender(&m_table);
    const QDate date = Dates::parse(m_table.text(row, column));
    m_calendar->SetValue(date.isValid() ? date : QDate::currentDate());
    m_calendar->disconnect(this);
    const QString seen = m_table.text(row, column);
    connect(m_calendar, &frmInputCalender::DateClick, this, [this, photo, seen](const QDate& chosen) {
        QString date = Dates::stored(chosen);
        store(photo, PhotoItem::ShootDate, date, seen);
    });
    const QRect cell = m_table.cellRect(row, column);
    m_calendar->ShowAt({m_table.viewport()->mapToGlobal(cell.topLeft()), cell.size()});
}
