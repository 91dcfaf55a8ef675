#include "StationTable.h"

#include "FlexGrid.h"
#include "frmInputSokuten.h"

#include <QCoreApplication>
#include <QKeyEvent>

StationTable::StationTable(Kind kind, QWidget* parent)
    : RowTable(kind == Stations ? "vfaPlaceSokuten" : "vfaPlaceKyorihyo",
               kind == Stations ? "cmdAddSokuten" : "cmdAddKyorihyo",
               kind == Stations ? "cmdDelSokuten" : "cmdDelKyorihyo", parent),
      m_numberDigits(kind == Stations ? StationDigits : MarkDigits) {
    m_grid->setColumnCount(3);
    m_grid->setColumnWidth(1, 74);
    m_grid->setColumnWidth(2, 74);
    m_grid->setMinimumWidth(200); // both sides beside a scroll bar
    m_grid->setRowCount(1);
    m_grid->setFixedRows(1);
    m_grid->setText(0, 1, "起点側");
    m_grid->setText(0, 2, "終点側");
    m_grid->setEditable(false); // a window takes the places
    connect(m_grid, &FlexGrid::cellDoubleClicked, this, [this] { edit(); });
    setPairs({});
}

void StationTable::setReadOnly(bool readOnly) {
    RowTable::setReadOnly(readOnly);
    m_grid->setEditable(false);
}

void StationTable::setPlace(int row, int column, QString number, QString distance) {
    if (!m_asWritten) completePlace(number, distance, m_numberDigits);
    const bool isEmpty = number.isEmpty() && distance.isEmpty();
    m_grid->setText(row, column, isEmpty ? QString() : number + '+' + distance);
}

void StationTable::setPairs(const QList<StationPair>& pairs) {
    setDataRows(int(pairs.size()));
    for (int i = 0; i < pairs.size(); ++i) {
        setPlace(i + 1, 1, pairs[i].startNumber, pairs[i].startDistance);
        setPlace(i + 1, 2, pairs[i].endNumber, pairs[i].endDistance);
    }
    refresh();
}

// Only the last sign parts them: numbers of older forms may hold one.
static QString numberOf(const QString& place) {
    return place.section('+', 0, -2);
}

static QString distanceOf(const QString& place) {
    return place.section('+', -1);
}

QList<StationPair> StationTable::pairs() const {
    QList<StationPair> pairs;
    for (int row = 1; row < m_grid->rowCount(); ++row) {
        const QString start = m_grid->text(row, 1), end = m_grid->text(row, 2);
        const StationPair pair{numberOf(start), distanceOf(start), numberOf(end), distanceOf(end)};
        if (!pair.isEmpty()) pairs << pair;
    }
    return pairs;
}

void StationTable::edit() {
    const int row = m_grid->currentRow(), column = m_grid->currentColumn();
    if (isReadOnly() || row < 1 || column < 1) return;
    const QString text = m_grid->text(row, column);
    const QString number = numberOf(text), distance = distanceOf(text);
    auto* input = new frmInputSokuten(parentWidget()); // the table alone has too little room for it
    input->setPalam1Len(std::max(m_numberDigits, int(number.size())));
    input->setPalam2Len(std::max(DistanceDigits, int(distance.size())));
    input->setPalam1(number);
    input->setPalam2(distance);
    connect(input, &frmInputSokuten::Click, this,
            [this, row, column](const QString& number, const QString& distance) {
                setPlace(row, column, number, distance);
                refresh();
                emit changed();
            });
    connect(input, &QDialog::accepted, this, &StationTable::moveOn);
    connect(input, &QDialog::finished, m_grid, qOverload<>(&QWidget::setFocus));
    m_grid->ensureVisible(row, column);
    const QRect cell = m_grid->cellRect(row, column);
    input->openAt({m_grid->viewport()->mapTo(parentWidget(), cell.topLeft()), cell.size()});
}

void StationTable::clearSelection() {
    const GridRange cells = m_grid->selection();
    for (int row = cells.top; row >= 0 && row <= cells.bottom; ++row)
        for (int column = cells.left; column <= cells.right; ++column)
            setPlace(row, column, {}, {});
    refresh();
    emit changed();
}

// From the start to the end, and on to the next row.
void StationTable::moveOn() {
    const int row = m_grid->currentRow();
    if (m_grid->currentColumn() == 1)
        m_grid->setCurrentCell(row, 2);
    else if (row + 1 < m_grid->rowCount())
        m_grid->setCurrentCell(row + 1, 1);
}

bool StationTable::keyPressed(QKeyEvent* event) {
    if (isReadOnly() || event->modifiers() & ~Qt::KeypadModifier) return RowTable::keyPressed(event);
    switch (event->key()) {
    case Qt::Key_Delete:
    case Qt::Key_Backspace:
        return clearSelection(), true;
    case Qt::Key_Return:
    case Qt::Key_Enter:
    case Qt::Key_Space:
        return edit(), true;
    case Qt::Key_Right:
    case Qt::Key_Down:
        if (m_grid->currentColumn() != 2) return false;
        return moveOn(), true;
    default:
        break;
    }
    const QString typed = event->text();
    if (typed.isEmpty() || !(typed[0].isDigit() || typed[0] == '-')) return RowTable::keyPressed(event);
    edit();
    QCoreApplication::sendEvent(window()->focusWidget(), event);
    return true;
}
