// Lengths that are typed into designers.
#include "LengthBox.h"

#include <QApplication>
#include <QInputMethodEvent>
#include <QSignalSpy>
#include <QTest>

#include <cmath>

// Feeds typed lengths to a length box and to its conversion from twips, and compares the texts
// that come back.
class tst_LengthBox : public QObject {
    Q_OBJECT

private slots:
    void takesWhatItShows() {
        for (const QString text : {"0.3", "０．３", "−０．３"}) {
            LengthBox box(-1, 5, 1);
            box.setTwips(0);
            box.selectAll();
            QSignalSpy settled(&box, &LengthBox::settled);
            QInputMethodEvent event;
            // Arrives as one committed string, the way an input method delivers wide digits.
            event.setCommitString(text);
            QApplication::sendEvent(&box, &event);
            box.settle();
            QCOMPARE(settled.size(), 1);
            QCOMPARE(box.text(), text.startsWith(u'−') ? "-0.3" : "0.3");
            // Nothing has changed since, so no second signal may come.
            box.settle();
            QCOMPARE(settled.size(), 1);
        }
    }

    // Lengths are kept in whole twips.
    void showsWhatWasTyped() {
        // 0.200 cm is about 113.4 twips, kept as 113, or 0.1993 cm, and must read 0.200 again.
        for (const QString text : {"0.200", "0.500", "1.200", "10.500", "-3.050", "4.365"})
            QCOMPARE(LengthBox::textOf(std::round(text.toDouble() * LengthBox::TwipsPerCentimetre)), text);
    }
};

QTEST_MAIN(tst_LengthBox)
#include "tst_LengthBox.moc"
