// Lets the user choose the classification master: the default one, or one that was added to the folder
// "Folder" of the install folder.
#pragma once

#include <QDialog>

class ListView;
class QPushButton;
class QRadioButton;

class frmSelectFolderSwitch : public QDialog {
    Q_OBJECT

public:
    explicit frmSelectFolderSwitch(QWidget* owner = nullptr);

    bool Edit() const { return result() == Accepted; } // the setting was written

public slots:
    void accept() override;

private:
    void fillList();
    void selectCurrent();
    void enableOK();
    QString chosenPath() const;

    QRadioButton* optDefault;
    QRadioButton* optAdded;
    ListView* lvwFolder;
    QPushButton* cmdOK;
};
