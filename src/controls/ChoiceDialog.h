// Asks for one of a few ways to go on.
#pragma once

#include <QDialog>
#include <QStringList>

struct Choices {
    QString caption;
    QString prompt;
    QStringList options;
    int preselected = 0;      // without one OK waits for a choice
    QList<int> disabled = {}; // numbers of options, from 1
    QString checkBox = {};    // below them
    bool hasYesAndNo = false; // in place of OK and Cancel; their letters answer, too
    QString confirm = {};     // in place of OK; the Enter key cancels then
};

class ChoiceDialog : public QDialog {
    Q_OBJECT

public:
    // The number of the chosen option from 1; 0 when the user cancels.
    static int choose(QWidget* owner, const Choices& choices, bool* isChecked = nullptr);
    static int choose(QWidget* owner, const QString& caption, const QString& prompt,
                      const QStringList& options, int preselected = 0);

protected:
    bool eventFilter(QObject* watched, QEvent* event) override;

private:
    ChoiceDialog(QWidget* owner, const Choices& choices, bool* isChecked);

    int m_choice;
};
