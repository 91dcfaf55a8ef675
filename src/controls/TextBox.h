// A text field of one or several lines, plain or with fonts, that may be as low as a single line. Tab leaves
// it. One of Enter and Ctrl+Enter breaks the line, the other one commits the text.
#pragma once

#include "CFont.h"

#include <QTextEdit>

class TextBox : public QTextEdit {
    Q_OBJECT

public:
    enum Kind { Plain, Rich };
    explicit TextBox(Kind kind, QWidget* parent = nullptr);

    // Lines are separated by CR LF.
    QString text() const;
    QString rtf() const; // empty for an empty text
    // RTF or plain text, which is then shown in the given font; so is what is typed into an empty box.
    void setContent(const QString& text, const CFont& font = {});
    // Changes letters only: they keep the fonts of their places. The user can undo it.
    void correct(const QString& text);
    // Whether the user has changed the text since it was set or marked as saved.
    bool isEdited() const;
    void setSaved();

    void setEnterBreaksLine(bool breaks); // false at first
    // A text that is new to the user is selected, as in the cells of a list: what he types takes its place.
    // The first click keeps it so, the second one places the caret. New is what stands in a box to which he
    // comes, and what the program puts there. What he has begun is his until he leaves it. False at first.
    void setSelectsNewText(bool selects);
    void deleteSelection(); // without one, the next letter
    void selectText();      // all of it, as if it were new; its beginning is in view

signals:
    void committed();

protected:
    void focusInEvent(QFocusEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;
    void resizeEvent(QResizeEvent* event) override;
    QMimeData* createMimeDataFromSelection() const override;
    bool canInsertFromMimeData(const QMimeData* source) const override;
    void insertFromMimeData(const QMimeData* source) override;
    QSize sizeHint() const override;
    QSize minimumSizeHint() const override;

private:
    void centreLine();

    bool m_enterBreaksLine = false;
    bool m_selectsNewText = false;
    bool m_isNew = false; // the text, until the user clicks or types
};
