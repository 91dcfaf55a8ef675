// Asks for a name; for several in a row, when it is used to add things. It can ask for the reading of the
// name, too, which it takes from the input method.
#pragma once

#include <QDialog>

#include <functional>

class QCheckBox;
class QLabel;
class QLineEdit;
class QPushButton;

class NameDialog : public QDialog {
    Q_OBJECT

public:
    NameDialog(QWidget* owner, const QString& caption,
               const QString& label = QStringLiteral("新しい名前(&N):"));

    void setText(const QString& text);
    QString text() const { return m_text; } // as confirmed last
    void setMaxLength(int length);
    void setDigitsOnly(bool digitsOnly); // the box has no edit menu then

    // Buttons "追加(&A)" and "閉じる(&C)", and a box by which the dialog stays open for the next name.
    // Whether it is ticked is kept in the settings.
    void setAdding(bool adding);
    bool isAdding() const;

    // Shows a second box, for the reading in full-width katakana.
    void askReading(const QString& reading = {});
    QString reading() const;
    void focusReading();
    void setInputMode(int mode); // of the name, as basIMEMode has it

    // Sees each name before it is taken, and may refuse it: the dialog stays as it is.
    std::function<bool(const QString& name)> acceptName;

    void accept() override;

protected:
    void showEvent(QShowEvent* event) override;

private:
    QLabel* lblName;
    QLineEdit* txtName;
    QLabel* lblKana;
    QLineEdit* txtKana;
    QCheckBox* chkContinue;
    QPushButton* cmdOK;
    QPushButton* cmdCancel;
    QString m_text;
};
