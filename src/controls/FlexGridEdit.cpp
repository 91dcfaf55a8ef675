// Editing in the grid's cells, and text in and out by the clipboard.
#include "CellEditor.h"
#include "Composition.h"
#include "CopiedText.h"
#include "FlexGrid.h"
#include "GridCells.h"
#include "QuotedRecords.h"

#include <QApplication>
#include <QClipboard>
#include <QKeyEvent>
#include <QScopedValueRollback>

static constexpr int ButtonWidth = 17;

void FlexGrid::setEditable(bool editable) {
    if (!editable) endEdit();
    m_editable = editable;
    touch();
}

bool FlexGrid::isEditable() const {
    return m_editable;
}

bool FlexGrid::isEditing() const {
    return m_editor;
}

QWidget* FlexGrid::editor() const {
    return m_editor ? m_editor->widget() : nullptr;
}

void FlexGrid::setChoices(int row, int column, const GridChoices& choices) {
    if (row == All) {
        if (m_cells->hasColumn(column)) m_cells->columns[column].choices = choices;
    } else if (GridCell* cell = writable(row, column)) {
        cell->more().choices = choices;
    }
    touch();
}

void FlexGrid::setButton(int row, int column, bool shown) {
    if (row == All) {
        if (m_cells->hasColumn(column)) m_cells->columns[column].button = shown;
    } else if (GridCell* cell = writable(row, column)) {
        cell->more().button = shown;
    }
    touch();
}

void FlexGrid::setTextKind(int row, int column, CellText kind) {
    if (GridCell* cell = writable(row, column)) cell->more().textKind = kind;
}

CellText FlexGrid::textKind(int row, int column) const {
    const GridCell::Extra* own = m_cells->extra(row, column);
    return own ? own->textKind : CellText::Plain;
}

void FlexGrid::setEditTools(QWidget* tools) {
    m_editTools = tools;
}

QString FlexGrid::content(int row, int column) const {
    const QString rtf = richText(row, column);
    return rtf.isEmpty() ? text(row, column) : rtf;
}

const GridChoices* FlexGrid::choicesOf(int row, int column) const {
    if (!m_cells->has(row, column)) return nullptr;
    const GridCell::Extra* own = m_cells->extra(row, column);
    const GridChoices& choices = own && own->choices ? *own->choices : m_cells->columns[column].choices;
    return choices.texts.isEmpty() && !choices.free ? nullptr : &choices;
}

bool FlexGrid::hasButton(int row, int column) const {
    if (!m_cells->has(row, column)) return false;
    const GridCell::Extra* own = m_cells->extra(row, column);
    return own && own->button ? *own->button : m_cells->columns[column].button;
}

QRect FlexGrid::buttonRect(int row, int column) const {
    if (row != m_row || column != m_column || m_row < 0 || isGroupRow(row)) return {};
    if (!m_editable || !(hasButton(row, column) || choicesOf(row, column))) return {};
    const QRect cell = cellRect(row, column);
    const int width = std::min(ButtonWidth, cell.width()),
              height = std::min(ButtonWidth + 4, cell.height() - 1);
    return {cell.right() - width, cell.top() + (cell.height() - height) / 2, width, height};
}

// Editing

bool FlexGrid::mayEdit(int row, int column) {
    if (!m_editable || !m_cells->has(row, column) || m_cells->isFixed(row, column) || isGroupRow(row))
        return false;
    bool refuse = false;
    emit editStarting(row, column, refuse);
    if (refuse || !m_cells->has(row, column)) return false;
    ensureSelectionVisible(); // nothing changes unseen
    return true;
}

// The user's new text for a cell, through all that may refuse it.
bool FlexGrid::change(int row, int column, QString text) {
    bool refuse = false;
    emit validating(row, column, text, refuse);
    if (refuse || !m_cells->has(row, column)) return false;
    const std::optional<bool> box = check(row, column);
    if (box) {
        const bool ticked = text == QLatin1String("1");
        if (ticked == *box) return true;
        setCheck(row, column, ticked);
    } else {
        if (text == content(row, column)) return true;
        if (textKind(row, column) == CellText::Rich)
            setRichText(row, column, text);
        else
            setText(row, column, text);
    }
    emit cellEdited(row, column);
    return true;
}

bool FlexGrid::toggleCheck(int row, int column) {
    const std::optional<bool> box = check(row, column);
    if (!box || !mayEdit(row, column)) return false;
    const bool kept = change(row, column, *box ? QStringLiteral("0") : QStringLiteral("1"));
    emit editEnded(row, column, kept);
    return true;
}

bool FlexGrid::startEdit(std::optional<QString> firstText) {
    if (m_editor) return true;
    if (!openEditor(firstText)) return false;
    if (const GridChoices* choices = choicesOf(m_row, m_column); choices && !choices->free && !firstText) {
        m_editor->showList();
    }
    return true;
}

bool FlexGrid::openEditor(const std::optional<QString>& text) {
    if (m_row < 0 || check(m_row, m_column) || !mayEdit(m_row, m_column)) return false;
    ensureVisible(m_row, m_column);
    CellText kind = textKind(m_row, m_column);
    const QString old = kind == CellText::Rich ? content(m_row, m_column) : this->text(m_row, m_column);
    if (kind == CellText::Plain && (old.contains('\n') || old.contains('\r'))) kind = CellText::Lines;
    m_editor = new CellEditor(viewport(), choicesOf(m_row, m_column), kind);
    connect(m_editor, &CellEditor::finished, this, &FlexGrid::editorFinished);
    QWidget* widget = m_editor->widget();
    widget->setFont(font(m_row, m_column));
    widget->setInputMethodHints(inputMethodHints());
    widget->setFocusProxy(this);
    placeEditor();
    m_editor->setText(old);
    emit editorOpened(m_row, m_column, widget);
    if (!m_editor) return false; // the handler may have ended it
    if (text) {
        m_editor->type(*text);
    } else {
        m_editor->selectAll();
    }
    widget->show();
    if (hasFocus()) { // it shows its caret; told by itself, it would move the input method's list of words
        QFocusEvent entered(QEvent::FocusIn, Qt::PopupFocusReason);
        QCoreApplication::sendEvent(this, &entered);
    }
    setFocus();
    updateMicroFocus();
    touch();
    return true;
}

// It stays open while the user scrolls to other cells, and covers no headings.
void FlexGrid::placeEditor() {
    if (!m_editor) return;
    const QRect cells = viewport()->rect().adjusted(fixedWidth(), fixedHeight(), 0, 0);
    m_editor->widget()->setGeometry(cellRect(m_row, m_column).adjusted(0, 0, -1, -1) & cells);
    updateMicroFocus();
}

bool FlexGrid::endEdit(bool keep) {
    if (!m_editor || m_ending) return true;
    Composition::endCurrent(this); // letters that are still being converted
    const int row = m_row, column = m_column;
    bool kept = false;
    {
        // A message of the handler takes the focus from the editor.
        const QScopedValueRollback ending(m_ending, true);
        // What nobody touched isn't written back: the cell may have got another text since.
        kept = keep && (!m_editor->isChanged() || change(row, column, m_editor->text()));
    }
    if (keep && !kept && m_editor) {
        setFocus();
        m_editor->selectAll(); // what is typed next replaces it
        return false;
    }
    if (!m_editor) return true;

    std::exchange(m_editor, nullptr)->dismiss();
    updateMicroFocus();
    touch();
    emit editEnded(row, column, kept);
    return true;
}

// Before the cell itself goes: what can't be kept is given up.
void FlexGrid::closeEditor() {
    if (!endEdit()) endEdit(false);
}

// The key that ended an edit goes on to the grid, which moves the current cell by it.
void FlexGrid::editorFinished(bool keep, QKeyEvent* key) {
    if (!endEdit(keep) || !key || key->key() == Qt::Key_Escape) return;
    QKeyEvent again(QEvent::KeyPress, key->key(), key->modifiers(), key->text());
    QApplication::sendEvent(this, &again);
}

// The editor stays while the window is minimised, but not while the grid is hidden.
void FlexGrid::hideEvent(QHideEvent* event) {
    if (!event->spontaneous()) closeEditor();
    QAbstractScrollArea::hideEvent(event);
}

// The grid keeps the keyboard while a cell is edited: an input method would lose the letter under way when it
// moved on. So all that comes by it goes to the editor first, as in a number box to its line.
bool FlexGrid::passToEditor(QEvent* event) {
    if (!m_editor || m_passing) return false;
    const QScopedValueRollback passing(m_passing, true);
    const bool isTyped = event->type() == QEvent::KeyPress || event->type() == QEvent::InputMethod;
    if (isTyped) ensureSelectionVisible(); // he may have scrolled on
    QCoreApplication::sendEvent(m_editor->widget(), event);
    updateMicroFocus(); // the words to choose from stand at the caret
    return true;
}

// A blank alone begins no edit, nor does the key.
void FlexGrid::inputMethodEvent(QInputMethodEvent* event) {
    const bool composing = !event->preeditString().isEmpty();
    if (!m_editor && (composing || !event->commitString().trimmed().isEmpty())) openEditor({});
    if (!passToEditor(event)) event->ignore();
    if (!composing || (m_editor && inputMethodQuery(Qt::ImEnabled).toBool())) return;
    QInputMethodEvent givenUp; // or it would go on unseen, and take the arrow keys
    QCoreApplication::sendEvent(this, &givenUp);
}

QVariant FlexGrid::inputMethodQuery(Qt::InputMethodQuery query) const {
    if (m_editor) {
        const QWidget* editor = m_editor->widget();
        if (query == Qt::ImEnabled) return editor->testAttribute(Qt::WA_InputMethodEnabled);
        const QVariant answer = editor->inputMethodQuery(query);
        const bool isPlace = answer.typeId() == QMetaType::QRect || answer.typeId() == QMetaType::QRectF;
        return isPlace ? answer.toRectF().translated(editor->mapTo(this, QPoint())) : answer;
    }
    const GridChoices* choices = choicesOf(m_row, m_column);
    switch (query) {
    case Qt::ImEnabled: // boxes to tick and lists to choose from are for plain keys
        return m_editable && m_row >= 0 && !check(m_row, m_column) && !(choices && !choices->free);
    case Qt::ImCursorRectangle:
        return m_row < 0 ? QRect() : cellRect(m_row, m_column).translated(viewport()->pos());
    default:
        return QAbstractScrollArea::inputMethodQuery(query);
    }
}

// Text in and out

QString FlexGrid::clipText(const QString& rowEnd) const {
    QStringList rows;
    const GridRange range = selection();
    QList<int> selected = selectedRows();
    std::sort(selected.begin(), selected.end());
    for (int row : std::as_const(selected)) {
        QStringList cells;
        for (int column = range.left; column <= range.right; ++column) {
            if (isColumnHidden(column)) continue;
            const std::optional<bool> box = check(row, column);
            cells << (box ? QString::number(*box) : text(row, column));
        }
        rows << QuotedRecords::line(cells, QuotedRecords::Clipboard);
    }
    return rows.join(rowEnd);
}

void FlexGrid::pasteCells(const QList<QStringList>& rows) {
    const GridRange range = selection();
    if (rows.isEmpty() || !range.isValid() || !endEdit()) return;
    int width = 0;
    for (const QStringList& row : rows)
        width = std::max(width, int(row.size()));
    const auto shown = [this](int from, int count, auto next) {
        QList<int> places;
        for (int place = (this->*next)(from, 1); place >= 0 && places.size() < count;
             place = (this->*next)(place + 1, 1))
            places << place;
        return places;
    };
    // A block fills a selection that is a multiple of it; else it goes in once, from the first cell on.
    const int selectedRows = int(this->selectedRows().size());
    const int selectedColumns =
        int(std::count_if(m_cells->columns.begin() + range.left, m_cells->columns.begin() + range.right + 1,
                          [](const GridColumn& column) { return !column.hidden; }));
    const bool repeats = selectedRows % rows.size() == 0 && selectedColumns % width == 0;
    const QList<int> toRows =
        shown(range.top, repeats ? selectedRows : int(rows.size()), &FlexGrid::shownRow);
    const QList<int> toColumns = shown(range.left, repeats ? selectedColumns : width, &FlexGrid::shownColumn);
    if (toRows.isEmpty() || toColumns.isEmpty()) return;
    for (int i = 0; i < toRows.size(); ++i) {
        const QStringList& cells = rows[i % rows.size()];
        for (int j = 0; j < toColumns.size(); ++j) {
            if (mayEdit(toRows[i], toColumns[j])) change(toRows[i], toColumns[j], cells.value(j % width));
        }
    }
    select({range.top, range.left, toRows.last(), toColumns.last()});
}

void FlexGrid::copy() {
    ensureSelectionVisible();
    const QString text = clipText(QStringLiteral("\r\n"));
    if (!text.isEmpty()) QApplication::clipboard()->setText(text);
}

void FlexGrid::cut() {
    copy();
    clearSelectedTexts();
}

void FlexGrid::paste() {
    pasteCells(CopiedText::cells());
}

void FlexGrid::clearSelectedTexts() {
    const GridRange range = selection();
    const QList<int> rows = selectedRows();
    for (int row : rows) {
        for (int column = range.left; column <= range.right; ++column) {
            const bool empty = !check(row, column).value_or(false) && text(row, column).isEmpty();
            if (!empty && mayEdit(row, column)) change(row, column, QString());
        }
    }
}
