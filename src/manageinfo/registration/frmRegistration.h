// Shows what a registration file offers and lets the user choose what the record takes.
#pragma once

#include "Karte.h"

#include <QDialog>

class QCheckBox;
class QGridLayout;
class QLabel;

class frmRegistration : public QDialog {
    Q_OBJECT

public:
    // The system and the version of its files, as far as the file tells them.
    frmRegistration(const QString& system, const QString& version, QWidget* owner);

    // Ticked, unless the user has to agree first; without a text it can't be.
    void addRow(const QString& caption, const KarteText& value);
    bool Check(int row) const;

private:
    QGridLayout* m_rows;
    QLabel* m_doubts;
    QList<QCheckBox*> m_boxes;
};
