/*
 * Remembers which field of the window last had the focus and sends the edit and font commands
 * there, since using a font list takes the focus away. focusMoved() keeps that memory, run() and
 * changeFont() act on it, and update() switches the commands on or off to suit it. A text box and
 * the table are never remembered together.
 */
#include "FieldTools.h"

#include "ItemBox.h"
#include "KanriPane.h"

#include <QApplication>
#include <QClipboard>
#include <QMimeData>

QList<CommandBars::Command> FieldTools::commands() {
    const QList<CommandBars::Command> edits{
        {"EDIT_CUT", "切り取り(&T)", {}, "cut"},
        {"EDIT_COPY", "コピー(&C)", {}, "copy"},
        {"EDIT_PASTE", "貼り付け(&P)", {}, "paste"},
        {"EDIT_DELETE", "削除(&D)", {}, "delete"},
        {"EDIT_SELALL", "すべて選択(&A)", {}, "select-all"},
    };
    return edits + FontBar::commands();
}

FieldTools::FieldTools(CommandBars* bars, KanriPane* values, QWidget* window)
    : QObject(window),
      m_bars(bars),
      m_values(values),
      m_window(window),
      m_fonts(new FontBar(
          bars, [this] { return selectedFont(); }, window)) {
    connect(m_fonts, &FontBar::chosen, this, &FieldTools::changeFont);
    connect(m_fonts, &FontBar::listLeft, this, [this] {
        QWidget* field = m_isTableLast ? m_values->vfaGrid : static_cast<QWidget*>(m_box);
        if (field) field->setFocus(Qt::PopupFocusReason); // what he had selected stays so
    });
    // The application's signal covers every field, so none has to report its own focus.
    connect(qApp, &QApplication::focusChanged, this, [this](QWidget*, QWidget* now) { focusMoved(now); });
}

void FieldTools::focusMoved(QWidget* to) {
    // No widget, another window or a font list leaves the memory alone, so a command still finds
    // its field. Any other widget of this window replaces it, and if that is neither a text box
    // nor the table, the commands have no target.
    if (!to || to->window() != m_window || m_fonts->isList(to)) return;
    m_box = qobject_cast<ItemBox*>(to);
    m_isTableLast = to == m_values->vfaGrid;
}

// A cell that is being edited has its keys.
bool FieldTools::isInTable() const {
    return m_isTableLast && !m_values->vfaGrid->isEditing();
}

bool FieldTools::run(const QString& command) {
    return m_fonts->run(command) || runEdit(command);
}

// The lambdas use m_box unchecked and are called only after the tests below. A known command
// returns true even when no field could take it, so the caller doesn't look for it elsewhere.
bool FieldTools::runEdit(const QString& command) {
    FlexGrid* grid = m_values->vfaGrid;
    const struct {
        const char* id;
        std::function<void()> inText, inTable;
    } commands[] = {
        {"EDIT_CUT", [&] { m_box->cut(); },
         [&] {
             // Copied first, because the deletion takes the values away.
             grid->copy();
             m_values->deleteSelection();
         }},
        {"EDIT_COPY", [&] { m_box->copy(); }, [&] { grid->copy(); }},
        {"EDIT_PASTE", [&] { m_box->paste(); }, [&] { m_values->paste(); }},
        {"EDIT_DELETE", [&] { m_box->deleteSelection(); }, [&] { m_values->deleteSelection(); }},
        {"EDIT_SELALL", [&] { m_box->selectAll(); }, [&] { grid->selectAll(); }},
    };
    for (const auto& [id, inText, inTable] : commands) {
        if (command != id) continue;
        if (m_box) inText();
        if (isInTable()) inTable();
        return true;
    }
    return false;
}

// Nothing when the photo can't be edited or the field takes only plain text. The font bar asks
// through this function.
std::optional<FontTraits> FieldTools::selectedFont() const {
    if (!m_canEdit) return {};
    if (isInTable()) return FontTraits::of(m_values->selectedFont());
    if (m_box && m_box->acceptRichText()) return FontTraits::of(*m_box);
    return {};
}

void FieldTools::changeFont(const FontTraits& change) {
    if (isInTable()) return m_values->changeFont([&](CFont& font) { change.applyTo(font); });
    if (!m_box || !m_box->acceptRichText()) return;
    change.applyTo(*m_box);
    // The change comes from the bar and not from typing, so it is saved now instead of when the
    // field is committed.
    m_box->save();
}

// Copying needs only a selection, so it works in a read-only text where cutting is off. The table
// always counts as having a selection.
void FieldTools::update(bool canEdit) {
    const bool isOpen = canEdit && (isInTable() || (m_box && !m_box->isReadOnly()));
    const bool isSelected = isInTable() || (m_box && m_box->textCursor().hasSelection());
    const QMimeData* clipboard = QGuiApplication::clipboard()->mimeData();
    m_bars->enable("EDIT_CUT EDIT_DELETE", isOpen && isSelected);
    m_bars->setEnabled("EDIT_COPY", isSelected);
    m_bars->setEnabled("EDIT_PASTE", isOpen && clipboard && clipboard->hasText());
    m_bars->setEnabled("EDIT_SELALL", isInTable() || m_box);
    // Set before the font bar is updated, because selectedFont() reads it.
    m_canEdit = canEdit;
    m_fonts->update();
}
