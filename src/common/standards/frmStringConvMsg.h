// The notice "文字の自動変換": what was changed in a text, and a box not to show it again.
#pragma once

#include <QDialog>

class QCheckBox;
class QPlainTextEdit;

class frmStringConvMsg : public QDialog {
    Q_OBJECT

public:
    explicit frmStringConvMsg(QWidget* owner = nullptr);

    QString DetailMessage() const;
    void SetDetailMessage(const QString& text);
    bool InvisibleMessage() const;

private:
    QPlainTextEdit* txtDetail;
    QCheckBox* chkInvisible;
};
