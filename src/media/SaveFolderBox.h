// Lets the user say which folder receives media, and shows whether its drive has room for them.
#pragma once

#include <QWidget>

class QLabel;
class QLineEdit;

class SaveFolderBox : public QWidget {
    Q_OBJECT

public:
    SaveFolderBox();

    QString folder() const;
    void setFolder(const QString& folder);
    void showNeeded(const QString& size);
    void takeFocus(); // which selects its text: typing replaces it

signals:
    void changed();

private:
    void chooseFolder();
    void showDrive();

    QLineEdit* txtFolder;
    QLabel* lblDrive;
    QLabel* lblFree;
    QLabel* lblNeeded;
};
