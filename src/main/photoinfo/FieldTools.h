// The edit and font commands of the photo information window. They act on the field that the user was in
// last: a text, or the table of management values.
#pragma once

#include "CFont.h"
#include "CommandBars.h"

#include <QPointer>

class ItemBox;
class KanriPane;
class QComboBox;
class QTextCharFormat;

class FieldTools : public QObject {
    Q_OBJECT

public:
    static QList<CommandBars::Command> commands();
    static QString colorCommands(); // what the menu FONT_COLOR holds

    // "values" is the pane whose table the tools know.
    FieldTools(CommandBars* bars, KanriPane* values, QWidget* window);

    void addFontLists(QToolBar* bar); // names and sizes
    bool run(const QString& command); // false when it isn't one of these
    // To what is selected. Without a photo that can be edited everything is off.
    void update(bool canEdit);

private:
    void focusMoved(QWidget* to);
    bool runEdit(const QString& command);
    void toggle(const QString& command);
    void setColor(unsigned color);
    void setName(const QString& text);
    void setSize(const QString& text);
    // The same change for a text and for columns of the table; then it is saved.
    void changeFont(const QTextCharFormat& inText, const std::function<void(CFont&)>& inTable);
    void showFont();

    CommandBars* m_bars;
    KanriPane* m_values;
    QWidget* m_window;
    QPointer<ItemBox> m_box; // null while it is the table, or neither
    bool m_inTable = false;
    QComboBox* m_names;
    QComboBox* m_sizes;
};
