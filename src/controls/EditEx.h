// Watches a text field: tells when its selection changes or the input method does something in it.
#pragma once

#include <QObject>
#include <QPointer>
#include <QWidget>

class EditEx : public QObject {
    Q_OBJECT

public:
    using QObject::QObject;

    // A QLineEdit, QTextEdit or QPlainTextEdit; the field before it is let go. Nothing for a null pointer.
    void InitCtrl(QWidget* field);
    QWidget* field() const { return m_field; }

signals:
    void SelChange();

protected:
    bool eventFilter(QObject* watched, QEvent* event) override;

private:
    QPointer<QWidget> m_field;
};
