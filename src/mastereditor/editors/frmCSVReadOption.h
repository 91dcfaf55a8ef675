// Shows a table before it becomes the classification file: how its fields are separated, and where it begins.
#pragma once

#include "TaikeiSource.h"

#include <QDialog>

class FlexGrid;
class QLabel;
class QRadioButton;
class QSpinBox;

class frmCSVReadOption : public QDialog {
    Q_OBJECT

public:
    explicit frmCSVReadOption(QWidget* owner = nullptr);

    // False when the user chose no file, or one that can't be read.
    bool chooseFile();
    bool openFile(const QString& path);

    // Writes the rows that are shown. False when nothing was written; the user has been told why.
    bool UpdateTaikeiData(const QString& path);

private:
    void read();
    void preview();

    TaikeiSource m_source;
    QString m_folder; // where the next choice starts
    QRadioButton* optComma;
    QRadioButton* optTab;
    QSpinBox* txtStartRow;
    QLabel* lblTable;
    FlexGrid* vfaTable;
};
