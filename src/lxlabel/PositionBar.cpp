/*
 * Changes where a sheet begins on the paper, directly in the sheet and the positions it was given,
 * so both must outlive the bar. A chosen position leaves its name in the sheet and clears the
 * sheet's own offsets; typed offsets go to the sheet through setMargin, and the button writes them
 * to the position. The signal changed comes after the sheet is set, so its receiver can ask
 * marginOf at once.
 */
#include "PositionBar.h"

#include "CPrintPositions.h"
#include "LengthBox.h"
#include "Messages.h"
#include "basErrTrap.h"

#include <QComboBox>
#include <QHBoxLayout>
#include <QLabel>
#include <QPushButton>

#include <cmath>

PositionBar::PositionBar(CPrintPositions& positions, LabelSheet& sheet)
    : m_positions(positions),
      m_sheet(sheet),
      cboPrtposi(new QComboBox),
      m_top(new LengthBox(-300, 300, 3, LengthBox::TwipsPerCentimetre)),
      m_left(new LengthBox(-300, 300, 3, LengthBox::TwipsPerCentimetre)),
      cmdSetPosi(new QPushButton("登録")) {
    cboPrtposi->setObjectName(QStringLiteral("cboPrtposi"));
    cboPrtposi->setToolTip("印刷位置を変更します");
    cboPrtposi->setMinimumWidth(180);
    for (const CPrintPosition& position : positions)
        cboPrtposi->addItem(position.Name);
    cmdSetPosi->setObjectName(QStringLiteral("cmdSetPosi"));
    cmdSetPosi->setToolTip("印刷位置を登録します");
    // In a dialog the button would otherwise be pressed by Enter typed in one of the boxes.
    cmdSetPosi->setAutoDefault(false);
    m_top->setObjectName(QStringLiteral("txtMargin0"));
    m_left->setObjectName(QStringLiteral("txtMargin1"));

    auto* layout = new QHBoxLayout(this);
    layout->setContentsMargins(6, 2, 6, 4);
    layout->addWidget(cmdSetPosi);
    layout->addWidget(cboPrtposi);
    const auto add = [&](const QString& caption, LengthBox* box, const QString& hint) {
        layout->addSpacing(10);
        layout->addWidget(new QLabel(caption));
        layout->addWidget(box);
        layout->addWidget(new QLabel("cm " + hint));
    };
    add("上位置：", m_top, "(上:－ 下:＋)");
    add("左位置：", m_left, "(左:－ 右:＋)");
    layout->addStretch();

    show();
    // Unlike currentIndexChanged, activated comes only from the user, so show can set the index
    // without a loop. It also comes when the same entry is chosen again, which drops the sheet's
    // own offsets.
    connect(cboPrtposi, &QComboBox::activated, this, &PositionBar::choose);
    connect(m_top, &LengthBox::settled, this, &PositionBar::takeOffsets);
    connect(m_left, &LengthBox::settled, this, &PositionBar::takeOffsets);
    for (LengthBox* box : {m_top, m_left}) // the click on the button takes what is typed
        connect(box, &LengthBox::textEdited, this,
                [this] { cmdSetPosi->setEnabled(cboPrtposi->currentIndex() >= 0); });
    connect(cmdSetPosi, &QPushButton::clicked, this, &PositionBar::registerPosition);
}

void PositionBar::show() {
    cboPrtposi->setCurrentIndex(m_positions.lastPlaceOf(m_sheet));
    const QPoint margin = m_positions.marginOf(m_sheet);
    m_top->setTwips(margin.y());
    m_left->setTwips(margin.x());
    // Comes last, as it reads the index that was just set.
    showWhose();
}

// Numbers that aren't the position's can be registered.
void PositionBar::showWhose() {
    cmdSetPosi->setEnabled(m_positions.placeOf(m_sheet) < 0 && cboPrtposi->currentIndex() >= 0);
}

// Offsets whose position nobody knows any more stay when one is chosen for them first.
void PositionBar::choose(int place) {
    if (m_positions.lastPlaceOf(m_sheet) < 0 && !m_sheet.Margin.isNull()) {
        m_sheet.LastPosName = m_positions.at(place).Name;
        // The offsets stay, so there is no changed; with the name noted, the next choice goes on
        // to take.
        return showWhose();
    }
    take(place);
}

void PositionBar::take(int place) {
    m_sheet.PosName = m_positions.at(place).Name;
    m_sheet.LastPosName.clear();
    m_sheet.Margin = {}; // the position has it
    show();
    emit changed();
}

void PositionBar::takeOffsets() {
    const QPoint typed(int(std::nearbyint(m_left->twips())), int(std::nearbyint(m_top->twips())));
    // Must be compared before setMargin, after which both would be equal. The button is set again
    // even without a difference, because typing alone has enabled it.
    const bool isOther = typed != m_positions.marginOf(m_sheet);
    if (isOther) m_positions.setMargin(m_sheet, typed);
    showWhose();
    if (isOther) emit changed();
}

void PositionBar::registerPosition() {
    const int place = cboPrtposi->currentIndex();
    const Messages::Message question{
        QString("'%1'の印刷位置を変更します。\nよろしいですか？").arg(cboPrtposi->currentText()),
        "印刷位置の登録", QMessageBox::Warning, QMessageBox::Ok | QMessageBox::Cancel};
    if (Messages::show(this, question) != QMessageBox::Ok) return;
    // Works on a copy, so that a failed write leaves the shared positions as they were. The button
    // is enabled only with an entry chosen, so place is valid here.
    CPrintPositions changed = m_positions;
    changed[place].Margin = m_positions.marginOf(m_sheet);
    if (!basErrTrap::reported([&] { changed.write(); }, basErrTrap::Form::Label)) return;
    m_positions = changed;
    take(place);
}
