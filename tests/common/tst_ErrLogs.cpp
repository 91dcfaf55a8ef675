/*
 * Checks a list of error records that are found by position, counted from 1, or by a key whose
 * case doesn't matter, so that "KEY" collides with "Key".
 */
#include "ErrLogs.h"
#include "Failure.h"

#include <QTest>

class TestErrLogs : public QObject {
    Q_OBJECT

private slots:
    void collects() {
        ErrLogs logs;
        logs.Add()->ErrMessage = "a";
        logs.Add()->ErrMessage = "b";
        const ErrLogs::Record keyed = logs.Add("Key");
        keyed->ErrMessage = "c";
        QVERIFY_EXCEPTION_THROWN(logs.Add("KEY"), Failure);
        QStringList messages;
        for (const auto& log : logs)
            messages += log->ErrMessage;
        QCOMPARE(messages.join(u' '), "a b c");
        QCOMPARE(logs.Item("key"), keyed);

        // The records behind move up: b becomes the first, and with two left Item(3) throws.
        logs.Remove(1);
        QCOMPARE(logs.Item(1)->ErrMessage, "b");
        QVERIFY_EXCEPTION_THROWN(logs.Item(3), Failure);
        QVERIFY_EXCEPTION_THROWN(logs.Remove("none"), Failure);
        logs.Clear();
        QVERIFY(logs.Count() == 0 && logs.begin() == logs.end());
        QCOMPARE(keyed->ErrMessage, "c"); // a record lives on with whoever holds it
    }
};

QTEST_GUILESS_MAIN(TestErrLogs)
#include "tst_ErrLogs.moc"
