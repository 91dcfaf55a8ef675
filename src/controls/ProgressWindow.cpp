/*
 * Shows the progress of work that calls step() again and again, and turns a wish to cancel into a
 * question. reject() merely notes the wish in m_wantsToStop; ask() puts the question once canAsk()
 * allows it, and step() reports the outcome to the work.
 */
#include "ProgressWindow.h"

#include "Messages.h"
#include "basMoveForm.h"

#include <QHBoxLayout>
#include <QLabel>
#include <QProgressBar>
#include <QPushButton>

ProgressWindow::ProgressWindow(QWidget* owner, const QString& caption, const QString& question,
                               const QString& questionTitle)
    : QDialog(owner, Qt::Dialog | Qt::CustomizeWindowHint | Qt::WindowTitleHint),
      lblMessage(new QLabel),
      pbrStatus(new QProgressBar),
      m_question(question),
      m_questionTitle(questionTitle) {
    setWindowTitle(caption);
    setWindowModality(Qt::ApplicationModal);
    lblMessage->setObjectName(QStringLiteral("lblMessage"));
    lblMessage->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Preferred); // long file names
    pbrStatus->setObjectName(QStringLiteral("pbrStatus"));
    pbrStatus->setRange(0, 100);

    auto* layout = new QVBoxLayout(this);
    layout->addWidget(lblMessage);
    auto* row = new QHBoxLayout;
    row->addWidget(pbrStatus, 1);
    if (!question.isEmpty()) {
        cmdCancel = new QPushButton("キャンセル");
        cmdCancel->setObjectName(QStringLiteral("cmdCancel"));
        connect(cmdCancel, &QPushButton::clicked, this, &ProgressWindow::reject);
        row->addWidget(cmdCancel);
    }
    layout->addLayout(row);
    setFixedSize(480, sizeHint().height());
    basMoveForm::CenterForm(this);
    show();
    // The work holds this thread, so the window gets its first chance to be painted here.
    QCoreApplication::processEvents();
}

bool ProgressWindow::step(double share, const QString& what, const QString& detail) {
    // Empty texts keep the former ones. They are stored even when no display is due, so the next
    // one shows the latest.
    if (!what.isEmpty()) m_what = what;
    if (!detail.isEmpty()) m_detail = detail;
    if (m_turn.isDue()) {
        lblMessage->setText(m_detail.isEmpty() ? m_what : m_what + u'\n' + m_detail);
        setFixedHeight(std::max(height(), sizeHint().height())); // the message may have two lines
        pbrStatus->setValue(qRound(std::clamp(share, 0.0, 1.0) * 100));
        m_turn();
    }
    // Tried at each step, as canAsk() may have refused when the wish came. After a "No" the wish
    // is gone and the result is true again.
    ask();
    return !m_cancelled && !m_wantsToStop;
}

void ProgressWindow::mustFinish() {
    // Without a question reject() can note no further wish; one still waiting is dropped.
    m_question.clear();
    m_wantsToStop = false;
    if (cmdCancel) cmdCancel->setEnabled(false);
}

void ProgressWindow::reject() {
    m_wantsToStop = !m_question.isEmpty() && !m_cancelled;
    ask();
}

void ProgressWindow::ask() {
    if (!m_wantsToStop || m_isAsked || !canAsk()) return;
    // Keeps a second question from opening while the first is still on the screen.
    m_isAsked = true;
    m_cancelled = Messages::ask(this, m_question, m_questionTitle.isEmpty() ? windowTitle() : m_questionTitle,
                                QMessageBox::No, QMessageBox::Information);
    m_isAsked = m_wantsToStop = false;
}
