// What a printer tells of itself that the server has only found in the network.
#include "PrintServer.h"
#include "Printers.h"

#include <QElapsedTimer>
#include <QTest>

#include <cups/cups.h>

static const QString printer = QStringLiteral("Found");
static PrintServer* server = nullptr;
static std::atomic<bool> isOn = false;

// In place of CUPS's own, which has the server ask printers in the network.
extern "C" cups_dinfo_t* cupsCopyDestInfo(http_t*, cups_dest_t*) {
    while (!isOn)
        QThread::msleep(10);
    server->describe(printer);
    return nullptr;
}

class tst_Printers : public QObject {
    Q_OBJECT

private slots:
    void asksAPrinterWhenItIsChosen() {
        PrintServer own;
        QVERIFY2(own.fault().isEmpty(), qPrintable(own.fault()));
        server = &own;
        own.find(printer);

        // Nobody waits long for one that is off, nor twice.
        for (const int patience : {12'000, 2'000}) {
            QElapsedTimer time;
            time.start();
            QVERIFY(!Printers::get(printer).printsBothSides);
            QVERIFY2(time.elapsed() < patience, qPrintable(QString::number(time.elapsed())));
        }
        isOn = true;
        QTRY_VERIFY(Printers::get(printer).printsBothSides);
        own.find(printer); // the server forgets it soon
        QTRY_COMPARE(Printers::get(printer).sources.size(), 4);
    }
};

QTEST_MAIN(tst_Printers)
#include "tst_Printers.moc"
