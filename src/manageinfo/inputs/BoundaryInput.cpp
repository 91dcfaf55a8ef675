#include "BoundaryInput.h"

#include "RequiredMark.h"
#include "RouteRecord.h"
#include "Text.h"
#include "basIMEMode.h"
#include "basStandardCtrl.h"
#include "mdlFunctions.h"

#include <QGridLayout>
#include <QKeyEvent>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>

static const char* const Parts[] = {"Do", "Fun", "Byou"};
static const char* const Units[] = {"度", "分", "秒"};
constexpr int DegreesLength = 4, OtherLength = 2;

static bool holdsDegrees(const QLineEdit* box) {
    return box->maxLength() == DegreesLength;
}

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
    lblCaution->setObjectName("lblCaution");
    connect(cmdRectService, &QPushButton::clicked, this,
            [this] { mdlFunctions::OpenBoundaryCoordinateService(window()); });
    connect(cmdRectPaste, &QPushButton::clicked, this, &BoundaryInput::paste);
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
    m_east = makeRow("東側経度(&E):", "txtPlaceDE");
    m_west = makeRow("西側経度(&W):", "txtPlaceDW");
    m_north = makeRow("北側緯度(&N):", "txtPlaceDN");
    m_south = makeRow("南側緯度(&S):", "txtPlaceDS");
    QPalette red = lblCaution->palette();
    red.setColor(QPalette::WindowText, Qt::red);
    lblCaution->setPalette(red);
    layout->addWidget(lblCaution, layout->rowCount(), 0, 1, 2);
    layout->setColumnStretch(1, 1);
}

BoundaryInput::Row BoundaryInput::makeRow(const QString& caption, const QString& name) {
    Row row{new QLabel(caption), {}};
    auto* boxes = new QHBoxLayout;
    for (int part = 0; part < 3; ++part) {
        auto* box = row.boxes[part] = new QLineEdit;
        box->setObjectName(name + Parts[part]);
        box->setMaxLength(part == 0 ? DegreesLength : OtherLength);
        box->setFixedWidth(box->fontMetrics().horizontalAdvance("-0000") + 16);
        basIMEMode::SetIMEMode(box, basIMEMode::Closed);
        if (part == 0)
            basStandardCtrl::FilterSignedIntegerKey(box);
        else
            basStandardCtrl::FilterDigitKey(box);
        basStandardCtrl::SelectAllOnFocus(box);
        box->installEventFilter(this);
        connect(box, &QLineEdit::textEdited, this, [this, box] {
            emit changed();
            if (!m_deleting) advance(box);
        });
        connect(box, &QLineEdit::editingFinished, this, [this, box] { complete(box); });
        boxes->addWidget(box);
        boxes->addWidget(new QLabel(Units[part]));
    }
    boxes->addStretch();
    row.label->setBuddy(row.boxes[0]);
    auto* layout = static_cast<QGridLayout*>(this->layout());
    const int line = layout->rowCount();
    layout->addWidget(row.label, line, 0);
    layout->addLayout(boxes, line, 1);
    return row;
}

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

void BoundaryInput::setReadOnly(bool readOnly) {
    for (const Row* row : {&m_east, &m_west, &m_north, &m_south})
        for (QLineEdit* box : row->boxes)
            box->setEnabled(!readOnly);
    cmdRectPaste->setEnabled(!readOnly);
    cmdResetKyokai->setEnabled(!readOnly);
}

// Typing

bool BoundaryInput::eventFilter(QObject* watched, QEvent* event) {
    auto* box = static_cast<QLineEdit*>(watched);
    if (event->type() == QEvent::KeyPress) {
        const int key = static_cast<QKeyEvent*>(event)->key();
        m_deleting = key == Qt::Key_Backspace || key == Qt::Key_Delete;
        return key == Qt::Key_Backspace && goBack(box);
    }
    return false;
}

// On to the next box when no further digit can follow: 139 or 35 degrees, 7 minutes, 45 minutes.
void BoundaryInput::advance(QLineEdit* box) {
    const QString text = box->text();
    if (text == "9" || (holdsDegrees(box) && (text == "99" || text == "999"))) return; // no area, perhaps
    const int limit = holdsDegrees(box) ? 18 : 6;
    const int value = std::abs(int(Text::leadingNumber(text)));
    const bool full = text.size() >= box->maxLength() && box->cursorPosition() >= box->maxLength();
    if (value < limit && !full) return;
    if (value >= 10 * limit && value != 99 && value != 9999)
        box->setText(QString(text).remove(text.startsWith('-') ? 1 : 0, 1));
    focusNextChild();
}

// From an empty box to the one from which the typing came, where it takes the last digit.
bool BoundaryInput::goBack(QLineEdit* box) {
    if (!box->text().isEmpty() || box == m_east.boxes[0]) return false;
    focusPreviousChild();
    auto* previous = qobject_cast<QLineEdit*>(focusWidget());
    if (!previous) return true;
    previous->end(false);
    previous->backspace();
    return true;
}

void BoundaryInput::complete(QLineEdit* box) {
    const QString text = box->text();
    const int value = int(Text::leadingNumber(text));
    if (!text.isEmpty() && value != 9999) {
        const bool negative = text.startsWith('-');
        box->setText(holdsDegrees(box) ? paddedNumber(text, negative ? 4 : 3) : paddedNumber(text, 2));
    }
    showCaution();
}

void BoundaryInput::showCaution() {
    lblCaution->setText(boundary().caution());
}

void BoundaryInput::paste() {
    const std::optional<Boundary> found = mdlFunctions::PasteBoundaryCoordinates(window());
    if (!found) return;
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
