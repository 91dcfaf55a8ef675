// "Please wait" while a job that was closed is compacted; it closes by itself.
#pragma once

#include <QDialog>

class QLabel;

class frmAutoCompactDB : public QDialog {
    Q_OBJECT

public:
    explicit frmAutoCompactDB(QWidget* parent = nullptr);

    QString FileName;        // the database to compact
    bool BKFileCopy = false; // keep a dated backup of it

protected:
    void showEvent(QShowEvent* event) override;
    void reject() override {} // the work can't be broken off

private:
    QLabel* lblInfo;
    QLabel* lblAnnotation;
};
