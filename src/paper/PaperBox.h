// Paper, tray and orientation, as dialogs offer them.
#pragma once

#include <QWidget>

class QComboBox;
class QRadioButton;
struct PrintSetup;

class PaperBox : public QWidget {
    Q_OBJECT

public:
    explicit PaperBox(QWidget* parent = nullptr);

    void load(const PrintSetup& setup); // the lists are those of its printer
    void store(PrintSetup& setup) const;

private:
    QComboBox* cboPaper;
    QComboBox* cboBin;
    QRadioButton* optPortrait;
    QRadioButton* optLandscape;
};
