/*
 * Shows and edits the first pair of places of a route in four boxes: number and distance of the
 * start, then of the end. A pointer to member, chosen in the constructor, decides between Sokuten
 * and Kyorihyo, so the other methods needn't tell the kinds apart. showFirst() fills the boxes and
 * storeFirst() writes them back, leaving later pairs alone.
 */
#include "PlacesInput.h"

#include "DigitsBox.h"
#include "basStandardCtrl.h"

#include <QHBoxLayout>
#include <QLabel>

PlacesInput::PlacesInput(Kind kind, int digits, QWidget* parent)
    : QWidget(parent), m_pairs(kind == Stations ? &RouteRecord::Sokuten : &RouteRecord::Kyorihyo) {
    const QString name = kind == Stations ? "txtPlaceP" : "txtPlaceM";
    const QString captions[] = {kind == Stations ? "起点(&B):" : "起点(&A):", "＋",
                                kind == Stations ? "終点(&D):" : "終点(&M):", "＋"};
    const char* const parts[] = {"Sn", "Sm", "En", "Em"};

    auto* layout = new QHBoxLayout(this);
    layout->setContentsMargins({});
    for (int i = 0; i < 4; ++i) {
        // Boxes 0 and 2 take the numbers, 1 and 3 the distances after the plus sign, whose digits
        // don't depend on the kind.
        auto* box = m_boxes[i] = i % 2 ? new DigitsBox(name + parts[i], DigitsBox::Last, DistanceDigits)
                                       : new DigitsBox(name + parts[i], DigitsBox::Inner, digits);
        basStandardCtrl::FilterDigitKey(box);
        connect(box, &QLineEdit::textEdited, this, &PlacesInput::changed);
        connect(box, &DigitsBox::entered, this, [this, box] {
            const QString text = box->text();
            if (!text.isEmpty()) box->setText(paddedNumber(text, box->digits()));
            // setText() doesn't emit textEdited, so a text that the padding has changed is
            // signalled here.
            if (text != box->text()) emit changed();
        });
        auto* label = new QLabel(captions[i]);
        if (i % 2 == 0) label->setBuddy(box);
        layout->addWidget(label);
        layout->addWidget(box);
    }
    layout->addStretch();
    setFocusPolicy(Qt::StrongFocus); // or a label's shortcut leads nowhere
    setFocusProxy(m_boxes[0]);
}

void PlacesInput::showFirst(const RouteRecord& route) {
    const StationPair pair = (route.*m_pairs).value(0);
    const QString texts[] = {pair.startNumber, pair.startDistance, pair.endNumber, pair.endDistance};
    // Read-only boxes show the digits as stored, so setReadOnly() has to be called before this for
    // them to stay unpadded.
    for (int i = 0; i < 4; ++i)
        m_boxes[i]->setNumber(
            m_readOnly || texts[i].isEmpty() ? texts[i] : paddedNumber(texts[i], m_boxes[i]->digits()));
}

void PlacesInput::storeFirst(RouteRecord& route) const {
    QList<StationPair>& pairs = route.*m_pairs;
    // A route without places gets a pair to write into, even when all four boxes are empty.
    if (pairs.isEmpty()) pairs.append(StationPair());
    pairs[0] = {m_boxes[0]->text(), m_boxes[1]->text(), m_boxes[2]->text(), m_boxes[3]->text()};
}

void PlacesInput::setReadOnly(bool readOnly) {
    m_readOnly = readOnly;
    for (DigitsBox* box : m_boxes)
        box->setEnabled(!readOnly);
}
