/*
 * Edits the print offsets on copies of the sheets and positions, so the caller's sheets stay as
 * they are until store hands the result back. Choosing a sheet fills both boxes and the drawing
 * from marginOf; a settled box goes through take, which sets one direction and then shows
 * everything afresh. Both steps use the place in the combo box as the index into m_sheets, so the
 * two must keep the same order.
 */
#include "OffsetPage.h"

#include "LengthBox.h"

#include <QComboBox>
#include <QGridLayout>
#include <QGroupBox>
#include <QLabel>
#include <QPainter>

#include <cmath>

// Offset and sheet size must come in the same unit, since one scale serves both. In 170 by 170
// pixels, a sheet of 3400 by 1700 gets the scale 0.9 * 170 / 3400 = 0.045: it is drawn 153 pixels
// wide, and an offset of 200 puts the blue mark 9 pixels from the grey one.
class OffsetPage::Drawing : public QWidget {
public:
    Drawing() { setMinimumSize(170, 170); }

    void show(const QSizeF& sheet, const QPoint& offset) {
        m_sheet = sheet;
        m_offset = offset;
        update();
    }

protected:
    void paintEvent(QPaintEvent*) override {
        // Until a sheet is shown the size is empty, and no scale can be had from it.
        if (m_sheet.isEmpty()) return;
        QPainter painter(this);
        const double scale = 0.9 * std::min(width(), height()) / std::max(m_sheet.width(), m_sheet.height());
        QRectF sheet({}, m_sheet * scale);
        sheet.moveCenter(QRectF(rect()).center());
        painter.fillRect(sheet, Qt::white);
        painter.setPen(Qt::gray);
        painter.drawRect(sheet);
        const auto mark = [&](const QPointF& place, const QColor& color) {
            painter.fillRect(QRectF(place - QPointF(4, 4), QSizeF(8, 8)), color);
        };
        mark(sheet.center(), Qt::gray);
        mark(sheet.center() + QPointF(m_offset) * scale, Qt::blue);
    }

private:
    QSizeF m_sheet;
    QPoint m_offset;
};

OffsetPage::OffsetPage(const QList<LabelSheet>& sheets, const CPrintPositions& positions)
    : m_sheets(sheets),
      m_positions(positions),
      cboSheetName(new QComboBox),
      m_down(new LengthBox(-90, 90, 2)),
      m_across(new LengthBox(-90, 90, 2)),
      picSheet(new Drawing) {
    for (const LabelSheet& sheet : sheets)
        cboSheetName->addItem(sheet.Name);
    cboSheetName->setEnabled(!sheets.isEmpty());
    m_down->setEnabled(!sheets.isEmpty());
    m_across->setEnabled(!sheets.isEmpty());

    m_down->setObjectName(QStringLiteral("txtMargin0"));
    m_across->setObjectName(QStringLiteral("txtMargin1"));

    auto* frame = new QGroupBox("印刷位置(&P)");
    auto* fields = new QGridLayout(frame);
    const auto add = [&](int row, const QString& caption, QWidget* box, const QString& unit = {}) {
        auto* label = new QLabel(caption);
        label->setBuddy(box);
        fields->addWidget(label, row, 0);
        fields->addWidget(box, row, 1, 1, unit.isEmpty() ? 2 : 1);
        if (!unit.isEmpty()) fields->addWidget(new QLabel(unit), row, 2);
    };
    add(0, "印刷シート(&S)：", cboSheetName);
    add(1, "縦(&V):", m_down, QStringLiteral("mm"));
    add(2, "横(&H):", m_across, QStringLiteral("mm"));
    fields->setRowStretch(3, 1);
    fields->setColumnStretch(2, 1);
    fields->addWidget(picSheet, 0, 3, 4, 1);
    auto* layout = new QVBoxLayout(this);
    layout->addWidget(frame);

    // Connected after the box is filled, since the first addItem already changes the index; the
    // call of show below does that work once.
    connect(cboSheetName, &QComboBox::currentIndexChanged, this, &OffsetPage::show);
    connect(m_down, &LengthBox::settled, this, [this] { take(m_down); });
    connect(m_across, &LengthBox::settled, this, [this] { take(m_across); });
    show();
}

void OffsetPage::show() {
    if (m_sheets.isEmpty()) return;
    const LabelSheet& sheet = m_sheets.at(cboSheetName->currentIndex());
    const QPoint offset = m_positions.marginOf(sheet);
    m_down->setTwips(offset.y());
    m_across->setTwips(offset.x());
    picSheet->show(QSizeF(sheet.SIZE.cx, sheet.SIZE.cy), offset);
}

// The other direction stays: the preview takes offsets that are too large for these boxes.
void OffsetPage::take(const LengthBox* typed) {
    LabelSheet& sheet = m_sheets[cboSheetName->currentIndex()];
    // The result is in whole twips: 1 mm is 56.69 twips and becomes 57.
    QPoint offset = m_positions.marginOf(sheet);
    (typed == m_down ? offset.ry() : offset.rx()) = int(std::nearbyint(typed->twips()));
    // A box that is left without a change must not give the sheet an offset of its own.
    if (offset == m_positions.marginOf(sheet)) return;
    m_positions.setMargin(sheet, offset);
    show();
}

// Goes by index, so the caller's list must have the order it had for the constructor and must not
// have grown.
void OffsetPage::store(QList<LabelSheet>& sheets) const {
    for (qsizetype i = 0; i < sheets.size(); ++i) {
        sheets[i].Margin = m_sheets[i].Margin;
        sheets[i].PosName = m_sheets[i].PosName;
        sheets[i].LastPosName = m_sheets[i].LastPosName;
    }
}
