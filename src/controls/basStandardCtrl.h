// Text boxes that take only some characters. A KeyFilter sees everything that comes into the box: typed,
// pasted, or committed by the input method. Full-width digits and marks become half-width ones, dashes a
// minus.
#pragma once

#include <QValidator>

#include <functional>

class QKeyEvent;
class QLineEdit;
class QMouseEvent;

class KeyFilter : public QValidator {
    Q_OBJECT

public:
    enum Kind { Digits, SignedInteger, Decimal, SignedDecimal };

    explicit KeyFilter(Kind kind, QObject* parent = nullptr);
    // What isn't accepted is refused as a whole, with a beep.
    State validate(QString& text, int& position) const override;
    bool accepts(QStringView text) const;

private:
    Kind m_kind;
};

// Keeps a text within so many bytes of Shift_JIS while the user writes into the box. Of several characters at
// once as many go in as there is room for. What was longer from the start stays, but doesn't grow.
class ByteLimit : public QValidator {
    Q_OBJECT

public:
    // The form in which a text counts, and in which it stays.
    using Form = std::function<QString(const QString&)>;

    ByteLimit(int bytes, QLineEdit* box, Form form = {});
    State validate(QString& text, int& position) const override;

signals:
    // The text wasn't taken whole. Of a single key a tip tells at the box, and this when the user leaves it:
    // he may not have looked up.
    void cut(const QString& text, int bytes) const;

private:
    void refuse(const QString& text) const;

    QLineEdit* m_box;
    int m_limit;
    Form m_form;
    mutable QString m_text;    // before
    mutable QString m_refused; // with the last key, which was one too many
};

namespace basStandardCtrl {

bool TypesText(const QKeyEvent& key); // a letter, digit or mark, no command
// Whether the left button was clicked. The mouse may have moved a little meanwhile.
bool IsClick(const QMouseEvent& release);
// Whenever the box gets the focus, but not when its window becomes active again: what is typed then takes the
// place of the old text. The first click into a selected text keeps it so, the next one sets the caret. A
// double click selects a number as a whole, with its point. Number boxes and lists to type into have this
// already.
void SelectAllOnFocus(QLineEdit* box);
void ShowOnly(QLineEdit* box);                 // grey, as what can't be edited
void SetMaxLength(QLineEdit* box, int length); // which is told; 0 or less: none

void FilterDigitKey(QLineEdit* box);
void FilterSignedIntegerKey(QLineEdit* box);
void FilterDecimalKey(QLineEdit* box);
void FilterSignedDecimalKey(QLineEdit* box);

} // namespace basStandardCtrl
