// Asks for one of a few ways to go on.
#pragma once

#include <QDialog>
#include <QStringList>

class ChoiceDialog : public QDialog {
    Q_OBJECT

public:
    // The number of the chosen option from 1; 0 when the user cancels. Without a preselected option OK waits
    // for a choice.
    static int choose(QWidget* owner, const QString& caption, const QString& prompt,
                      const QStringList& options, int preselected = 0);

private:
    ChoiceDialog(QWidget* owner, const QString& caption, const QString& prompt, const QStringList& options,
                 int preselected);

    int m_choice;
};
