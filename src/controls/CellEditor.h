// The widget that edits one cell of a grid: a line, several lines, a text with fonts, or a list that drops
// down.
#pragma once

#include "FlexGrid.h"

class QComboBox;
class QLineEdit;

class CellEditor : public QObject {
    Q_OBJECT

public:
    // "choices" may be null.
    CellEditor(QWidget* viewport, const GridChoices* choices, CellText kind);

    QWidget* widget() const { return m_widget; }
    QString text() const;
    void setText(const QString& text); // for a text with fonts also RTF; text() gives the same kind
    // Whether the user has typed or picked something since, be it the text that was there.
    bool isChanged() const;
    void type(const QString& text); // in place of what is there, in its font; chooses from a fixed list
    void selectAll();
    void moveToEnd();
    void showList();
    // Hides the widget and deletes it and this object, once the event that ended the editing is done.
    void dismiss();

signals:
    // "key" ended it: Enter, Tab, Escape or an arrow; null when a text was picked from the list.
    void finished(bool keep, QKeyEvent* key);

protected:
    bool eventFilter(QObject* watched, QEvent* event) override;

private:
    bool endsEdit(const QKeyEvent& key) const;
    QComboBox* fixedList() const; // one that takes no other texts; else null
    QLineEdit* line() const;      // also that of a list; null when there is none
    void search(const QString& letters);
    bool search(const QKeyEvent& key); // false when it is no letter

    QWidget* m_widget;
    QString m_letters; // by which the user searches the list
    QString m_given;   // comes back as it was when the user changes nothing
    bool m_isChanged = false;
    bool m_dismissed = false;
};
