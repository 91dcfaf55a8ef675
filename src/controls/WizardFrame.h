// The frame of every wizard: pages with checks on leaving them, Back and Next, a page that does the work with
// progress and a question before it is given up, and a last page that tells success from failure.
#pragma once

#include "LoopTurn.h"
#include "Progress.h"

#include <QDialog>
#include <QIcon>
#include <QMessageBox>

#include <functional>

class QLabel;
class QPlainTextEdit;
class QProgressBar;
class QPushButton;
class QStackedWidget;

class WizardFrame : public QDialog, public Progress {
    Q_OBJECT

public:
    // The first and the last page have a picture at their side, those between them a heading.
    enum Look { Inner, Outer };

    struct Page {
        QString key;
        QString title;
        QString subtitle = {};
        QWidget* content = nullptr;
        Look look = Inner;
        std::function<void()> entered = {}; // it shows; Back and Next are as usual, and may be changed here
        std::function<bool()> leaving = {}; // Next was pressed; false stays
    };

    // What the last page tells.
    struct Outcome {
        bool succeeded = false;
        QString text = {};
        bool hasFaults = false; // the work is done, and what it made isn't good yet
    };

    explicit WizardFrame(const QString& caption, QWidget* owner = nullptr);

    void addPage(const Page& page);
    // Its content is what will be done, to be read once more: the text is made as the page shows.
    void addConfirmPage(const Page& page, const std::function<QString()>& summary);
    // Its content is the hint, two status lines and the progress. The work starts when the page shows, and
    // the next page follows it. A Failure in the work is a failed outcome.
    void addRunPage(const Page& page, const QString& hint, std::function<Outcome()> work);
    // The outcome stands above the content. The function runs when the user closes the wizard here.
    void addFinishPage(const Page& page, std::function<void()> finished = {});

    void setPicture(const QIcon& picture);
    // Asked before the wizard closes, and before the work is given up. While it works, No is preselected in
    // any case.
    void setQuestions(const QString& beforeClosing, const QString& beforeCancelling,
                      QMessageBox::StandardButton preselected = QMessageBox::Yes);

    QString currentPage() const;
    void goTo(const QString& key);
    void goNext(); // as the buttons do
    void goBack();
    void setFirstPage(const QString& key); // Back doesn't lead before it
    void setBackVisible(bool visible);
    void setNextEnabled(bool enabled);
    // Something was chosen on the page, in a dialog: Enter goes on now, and doesn't open the dialog again.
    static void offerNext(const QWidget* onPage);

    // For the work, which takes the wizard as its Progress. It keeps the window alive.
    bool step(double share, const QString& what = {}, const QString& detail = {}) override;
    bool isCancelled() const { return m_cancelled; }
    // Asks whether to give up the work; tells the answer.
    bool askCancel();

    void setOutcome(const Outcome& outcome);
    const Outcome& outcome() const { return m_outcome; }

    void reject() override; // the Cancel button and Escape

signals:
    void cancelled(); // the user gave up the work

protected:
    static inline const QString toGoOn = QStringLiteral("続行するには、[次へ] をクリックしてください。");
    static QWidget* paragraph(const QString& text); // of a page

    void showEvent(QShowEvent* event) override;
    void closeEvent(QCloseEvent* event) override;

private:
    enum Kind { Ordinary, Run, Finish };
    struct Entry {
        Page page;
        Kind kind = Ordinary;
        std::function<Outcome()> work = {};
        std::function<void()> finished = {};
    };

    void append(const Entry& entry);
    QWidget* outerPage(const Page& page);
    QWidget* innerPage(const Page& page);
    QWidget* progressContent(const QString& hint);
    QWidget* outcomeContent(QWidget* below);
    void enter(int index);
    void focusPage();
    void runWork();
    void close(bool accepted);

    QList<Entry> m_pages;
    QList<QLabel*> m_pictures;
    QStackedWidget* m_stack;
    QPushButton* cmdBack;
    QPushButton* cmdNext;
    QPushButton* cmdCancel;
    QLabel* lblStatus1 = nullptr;
    QLabel* lblStatus2 = nullptr;
    QProgressBar* pbrStatus = nullptr;
    QLabel* imgOutcome = nullptr;
    QPlainTextEdit* txtOutcome = nullptr;
    QString m_closeQuestion;
    QString m_cancelQuestion;
    QMessageBox::StandardButton m_preselected = QMessageBox::Yes;
    Outcome m_outcome;
    LoopTurn m_turn;
    int m_first = 0;
    bool m_turning = false; // the page: a click that comes behind its messages is late
    bool m_running = false;
    bool m_cancelled = false;
    bool m_closeAfterRun = false;
};
