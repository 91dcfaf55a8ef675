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

protected:
    // Whether the question may come now. Until then "step" is false, so that the work soon comes to such a
    // moment; there it goes on when the user doesn't give up.
    virtual bool canAsk() const { return true; }

private:
    void ask();

    QLabel* lblMessage;
    QProgressBar* pbrStatus;
    QPushButton* cmdCancel = nullptr;
    QString m_what, m_detail;
    QString m_question;
    QString m_questionTitle;
    LoopTurn m_turn;
    bool m_wantsToStop = false; // and will be asked
    bool m_isAsked = false;
    bool m_cancelled = false;
};
