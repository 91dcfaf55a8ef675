// Lets the user say which folder receives media, and shows whether its drive has room for them.
#pragma once

#include <QWidget>

class QFormLayout;
class QLabel;
class QLineEdit;

class SaveFolderBox : public QWidget {
    Q_OBJECT

public:
    // The title is that of the window in which a folder can be chosen.
    explicit SaveFolderBox(const QString& title = "提出データの保存先を選択してください。");

    QString folder() const;
    void setFolder(const QString& folder);
    void showNeeded(const QString& size); // without it nothing is said of it
    void takeFocus();                     // which selects its text: typing replaces it

signals:
    void changed();

private:
    void chooseFolder();
    void showDrive();

    const QString m_title;
    QLineEdit* txtFolder;
    QLabel* lblDrive;
    QLabel* lblFree;
    QLabel* lblNeeded;
    QFormLayout* m_sizes;
};
