// Asks for the next disc of a set that is spread over several.
#pragma once

#include <QDialog>

class QLabel;
class QLineEdit;
class QPushButton;

class frmReplaceDisk : public QDialog {
    Q_OBJECT

public:
    // A check can go on without a disc: its window has a button for that.
    enum class Choice { Resume, ResumeOrIgnore };
    explicit frmReplaceDisk(QWidget* owner = nullptr, Choice choice = Choice::Resume);

    QString Message() const;
    void setMessage(const QString& message);
    QString Path() const; // where the disc is read from, or written to
    void setPath(const QString& path);
    void setPathCaption(const QString& caption);
    bool Cancel() const { return m_cancel; }
    bool Ignore() const { return result() == Ignored; }

    void done(int result) override;

protected:
    void showEvent(QShowEvent* event) override;

private:
    static constexpr int Ignored = Accepted + 1;

    void chooseFolder();

    QLabel* lblMessage;
    QLabel* Label2;
    QLineEdit* txtPath;
    QPushButton* cmdResume;
    bool m_cancel = false;
};
