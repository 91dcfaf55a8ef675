// A text box that tells how what is entered through the input method is read.
#pragma once

#include <QLineEdit>

class ReadingEdit : public QLineEdit {
    Q_OBJECT

public:
    using QLineEdit::QLineEdit;

signals:
    // In full-width katakana. Pasted text has none, a completed suggestion only what was typed of it.
    // "isWhole" when the box holds nothing else.
    void readingEntered(const QString& reading, bool isWhole);

protected:
    void inputMethodEvent(QInputMethodEvent* event) override;

private:
    void tell(QString typed, bool isWhole);

    QString m_composition; // as it stood before the event
    QString m_typed;       // the last one before its conversion
};
