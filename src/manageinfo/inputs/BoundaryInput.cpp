/*
 * Twelve boxes edit a boundary of four ends, each in degrees, minutes and seconds, and the texts
 * of these boxes are its sole store: boundary() reads them and setBoundary() writes them. Typing
 * reports changed() at once, while padding and the caution wait until a box is left. Filling by
 * program goes through setBoundary(), which renews the caution but doesn't signal, so the paste
 * and no-area buttons emit changed() themselves. The constructor must install the grid layout
 * before makeRow() appends to it.
 */
#include "BoundaryInput.h"

#include "DigitsBox.h"
#include "RequiredMark.h"
#include "RouteRecord.h"
#include "basStandardCtrl.h"
#include "mdlFunctions.h"

#include <QGridLayout>
#include <QLabel>
#include <QPushButton>

static const char* const Parts[] = {"Do", "Fun", "Byou"};
static const char* const Units[] = {"度", "分", "秒"};
// Four places leave room for a minus sign before three digits, as in -139.
constexpr int DegreesLength = 4, OtherLength = 2;
// The first degrees and minutes to which no digit can be added.
constexpr int DegreesLimit = 18, OtherLimit = 6;

BoundaryInput::BoundaryInput(QWidget* parent)
    : QWidget(parent),
      m_caption(new QLabel("境界座標")),
      lblCaution(new QLabel),
      m_noAreaHint(new QLabel("※｢99999999｣を入力します")),
      cmdRectService(new QPushButton("境界座標入力支援サービスを開く(&R)")),
      cmdRectPaste(new QPushButton("境界座標の貼り付け(&P)")),
      cmdResetKyokai(new QPushButton("対象地域なし(&O)")) {
    cmdRectService->setObjectName("cmdRectService");
    cmdRectPaste->setObjectName("cmdRectPaste");
    cmdResetKyokai->setObjectName("cmdResetKyokai");
    // Tab passes them: coordinates are typed one after the other, and a blank would press a button.
    for (QPushButton* button : {cmdRectService, cmdRectPaste, cmdResetKyokai})
        button->setFocusPolicy(Qt::NoFocus);
    lblCaution->setObjectName("lblCaution");
    // window() is asked for at each click, since this widget may be put into its form only after
    // construction.
    connect(cmdRectService, &QPushButton::clicked, this,
            [this] { mdlFunctions::OpenBoundaryCoordinateService(window()); });
    connect(cmdRectPaste, &QPushButton::clicked, this, &BoundaryInput::paste);
    // Filling the boxes by program emits no textEdited, so the change has to be announced here.
    connect(cmdResetKyokai, &QPushButton::clicked, this, [this] {
        const Coordinate none = Coordinate::noArea();
        setBoundary({none, none, none, none});
        emit changed();
    });

    // The boxes are made last: the typing goes on through them and then to the form's next field.
    auto* layout = new QGridLayout(this);
    layout->setContentsMargins(0, 0, 0, 0);
    auto* aids = new QHBoxLayout;
    aids->addWidget(cmdRectService);
    aids->addWidget(cmdRectPaste);
    aids->addStretch();
    layout->addWidget(m_caption, 0, 0);
    layout->addLayout(aids, 0, 1);
    auto* none = new QHBoxLayout;
    none->addWidget(cmdResetKyokai);
    none->addWidget(m_noAreaHint);
    none->addStretch();
    layout->addLayout(none, 1, 1);
    // Each call takes the next free grid row and creates its boxes, so the order of these four
    // lines is both the order on screen and the order of typing.
    m_east = makeRow("東側経度(&E):", "txtPlaceDE");
    m_west = makeRow("西側経度(&W):", "txtPlaceDW");
    m_north = makeRow("北側緯度(&N):", "txtPlaceDN");
    m_south = makeRow("南側緯度(&S):", "txtPlaceDS");
    QPalette red = lblCaution->palette();
    red.setColor(QPalette::WindowText, Qt::red);
    lblCaution->setPalette(red);
    // rowCount() is one past the last used row, which puts the caution below the four ends.
    layout->addWidget(lblCaution, layout->rowCount(), 0, 1, 2);
    layout->setColumnStretch(1, 1);
}

// Adds one end to the grid and returns pointers to its label and boxes; the layout gives them to
// this widget, so a Row owns nothing.
BoundaryInput::Row BoundaryInput::makeRow(const QString& caption, const QString& name) {
    Row row{new QLabel(caption), {}};
    auto* boxes = new QHBoxLayout;
    for (int part = 0; part < 3; ++part) {
        const bool isDegrees = part == 0;
        // Only the seconds are Last: a point typed there begins a fraction that is dropped, while
        // behind degrees or minutes it moves on to the next box.
        auto* box = row.boxes[part] =
            new DigitsBox(name + Parts[part], part == 2 ? DigitsBox::Last : DigitsBox::Inner,
                          isDegrees ? DegreesLength : OtherLength, isDegrees ? DegreesLimit : OtherLimit);
        if (isDegrees)
            basStandardCtrl::FilterSignedIntegerKey(box);
        else
            basStandardCtrl::FilterDigitKey(box);
        // textEdited comes from the user's input and not from setText(), so loading a record or
        // padding a number doesn't count as a change.
        connect(box, &QLineEdit::textEdited, this, &BoundaryInput::changed);
        connect(box, &DigitsBox::entered, this, [this, box] { complete(box); });
        boxes->addWidget(box);
        boxes->addWidget(new QLabel(Units[part]));
    }
    boxes->addStretch();
    // The letter behind & in the caption leads to the degrees box.
    row.label->setBuddy(row.boxes[0]);
    auto* layout = static_cast<QGridLayout*>(this->layout());
    // Read once before anything is added, because adding the label raises rowCount() and the boxes
    // would land one row lower.
    const int line = layout->rowCount();
    layout->addWidget(row.label, line, 0);
    layout->addLayout(boxes, line, 1);
    return row;
}

// The four ends have the same type, so the compiler wouldn't notice a swap: keep the order east,
// west, north, south here and in the other braces.
Boundary BoundaryInput::boundary() const {
    return {coordinate(m_east), coordinate(m_west), coordinate(m_north), coordinate(m_south)};
}

Coordinate BoundaryInput::coordinate(const Row& row) const {
    return {row.boxes[0]->text(), row.boxes[1]->text(), row.boxes[2]->text()};
}

void BoundaryInput::setBoundary(const Boundary& boundary) {
    fill(m_east, boundary.east);
    fill(m_west, boundary.west);
    fill(m_north, boundary.north);
    fill(m_south, boundary.south);
    showCaution();
}

// setText() also clears the modified mark, so a box that was only filled doesn't emit entered()
// when it is left.
void BoundaryInput::fill(const Row& row, const Coordinate& coordinate) {
    row.boxes[0]->setText(coordinate.degrees);
    row.boxes[1]->setText(coordinate.minutes);
    row.boxes[2]->setText(coordinate.seconds);
}

void BoundaryInput::setRequired(bool required) {
    for (QLabel* label : {m_caption, m_east.label, m_west.label, m_north.label, m_south.label})
        markRequired(label, required);
    cmdResetKyokai->setVisible(required);
    m_noAreaHint->setVisible(required);
}

// The service button stays usable because it doesn't alter the boxes. This sets enabling and
// setRequired() sets visibility, so the two can be called in any order.
void BoundaryInput::setReadOnly(bool readOnly) {
    for (const Row* row : {&m_east, &m_west, &m_north, &m_south})
        for (DigitsBox* box : row->boxes)
            box->setEnabled(!readOnly);
    cmdRectPaste->setEnabled(!readOnly);
    cmdResetKyokai->setEnabled(!readOnly);
}

// Pads a number once its box is left. An empty box stays empty, and the nines of "no area" stay as
// they are.
void BoundaryInput::complete(DigitsBox* box) {
    const QString text = box->text();
    if (!text.isEmpty() && text != Coordinate::noArea().degrees) {
        const bool negative = text.startsWith('-');
        // The sign needs a place of its own: degrees 5 are padded to 3 places, -5 to 4, minutes
        // and seconds to 2.
        const int digits = box->digits() == OtherLength ? OtherLength : negative ? 4 : 3;
        box->setText(paddedNumber(text, digits));
    }
    // Needed even when nothing was padded, since emptying a box can change the caution too.
    showCaution();
}

void BoundaryInput::showCaution() {
    lblCaution->setText(boundary().caution());
}

// Without a result the boxes stay untouched and nothing is signalled.
void BoundaryInput::paste() {
    const std::optional<Boundary> found = mdlFunctions::PasteBoundaryCoordinates(window());
    if (!found) return;
    // Merges part by part: with 139, 46, 05 in the boxes and only degrees 140 given, the result is
    // 140, 46, 05.
    const auto merged = [](Coordinate old, const Coordinate& given) {
        if (!given.degrees.isEmpty()) old.degrees = given.degrees;
        if (!given.minutes.isEmpty()) old.minutes = given.minutes;
        if (!given.seconds.isEmpty()) old.seconds = given.seconds;
        return old;
    };
    const Boundary old = boundary();
    setBoundary({merged(old.east, found->east), merged(old.west, found->west),
                 merged(old.north, found->north), merged(old.south, found->south)});
    emit changed();
}
