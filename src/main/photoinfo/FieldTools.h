// The edit and font commands of the photo information window. They act on the field that the user was in
// last: a text, or the table of management values.
#pragma once

#include "FontBar.h"

#include <QPointer>

class ItemBox;
class KanriPane;

class FieldTools : public QObject {
    Q_OBJECT

public:
    static QList<CommandBars::Command> commands();

    // "values" is the pane whose table the tools know.
    FieldTools(CommandBars* bars, KanriPane* values, QWidget* window);

    void addFontLists(QToolBar* bar) { m_fonts->addLists(bar); }
    bool run(const QString& command); // false when it isn't one of these
    // To what is selected. Without a photo that can be edited everything is off.
    void update(bool canEdit);

private:
    void focusMoved(QWidget* to);
    bool isInTable() const;
    bool runEdit(const QString& command);
    std::optional<FontTraits> selectedFont() const;
    void changeFont(const FontTraits& change); // of a text or of columns of the table; then it is saved

    CommandBars* m_bars;
    KanriPane* m_values;
    QWidget* m_window;
    QPointer<ItemBox> m_box; // null while it is the table, or neither
    bool m_isTableLast = false;
    bool m_canEdit = false;
    FontBar* m_fonts;
};
