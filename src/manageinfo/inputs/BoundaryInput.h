// The boundary of a job's area in a form: twelve boxes that hand the typing on to each other, the way to the
// service where coordinates are found, and a caution when the ends lie the wrong way round.
//
// To place it: create it with the form as its parent, setBoundary() when the record is loaded, boundary()
// when it is saved, after a look at Boundary::warnings(). The boxes are found by their names
// (txtPlaceDEDo, txtPlaceDEFun, txtPlaceDEByou, txtPlaceDWDo ...).
#pragma once

#include "Boundary.h"

#include <QWidget>

class DigitsBox;
class QLabel;
class QPushButton;

class BoundaryInput : public QWidget {
    Q_OBJECT

public:
    explicit BoundaryInput(QWidget* parent = nullptr);

    Boundary boundary() const;
    void setBoundary(const Boundary& boundary);

    // Marks the labels; only a required boundary can be "no area".
    void setRequired(bool required);
    void setReadOnly(bool readOnly);

signals:
    void changed(); // by the user

private:
    struct Row {
        QLabel* label;
        DigitsBox* boxes[3]; // degrees, minutes, seconds
    };
    Row makeRow(const QString& caption, const QString& name);
    Coordinate coordinate(const Row& row) const;
    void fill(const Row& row, const Coordinate& coordinate);
    void complete(DigitsBox* box);
    void showCaution();
    void paste();

    Row m_east, m_west, m_north, m_south;
    QLabel* m_caption;
    QLabel* lblCaution;
    QLabel* m_noAreaHint;
    QPushButton* cmdRectService;
    QPushButton* cmdRectPaste;
    QPushButton* cmdResetKyokai;
};
