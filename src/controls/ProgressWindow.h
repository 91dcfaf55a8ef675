// Shows how far a piece of work is, on the work's own thread: the other windows take no input meanwhile, and
// the user can give up. It shows while it lives.
#pragma once

#include "LoopTurn.h"
#include "Progress.h"

#include <QDialog>

class QLabel;
class QProgressBar;
class QPushButton;

class ProgressWindow : public QDialog, public Progress {
    Q_OBJECT

public:
    // The question is asked before the work is given up; without one there is no Cancel button.
    ProgressWindow(QWidget* owner, const QString& caption, const QString& question = {},
                   const QString& questionTitle = {});

    bool step(double share, const QString& what = {}, const QString& detail = {}) override;
    void mustFinish() override;
    bool isCancelled() const { return m_cancelled; }

    void reject() override; // the Cancel button, Escape and the close box

private:
    QLabel* lblMessage;
    QProgressBar* pbrStatus;
    QPushButton* cmdCancel = nullptr;
    QString m_what, m_detail;
    QString m_question;
    QString m_questionTitle;
    LoopTurn m_turn;
    bool m_asked = false;
    bool m_cancelled = false;
};
