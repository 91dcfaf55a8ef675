/*
 * Puts a list of numbers and a list of texts through adding, finding and removing, and compares
 * their content as one string. contentOf joins the items in list order, so a wrong place shows as
 * well as a wrong value.
 */
#include "CLong.h"
#include "CString.h"

#include <QTest>

class TestCollections : public QObject {
    Q_OBJECT

    template <typename List>
    static QString contentOf(const List& list) {
        QStringList texts;
        for (const auto& item : list)
            texts += QVariant(item).toString();
        return texts.join(u' ');
    }

private slots:
    void numbers() {
        CLong list;
        QVERIFY(list.Add(1) && list.Add(2) && !list.Add(1));
        QVERIFY(list.Add(3, {}, 1));        // before the first
        QVERIFY(list.Add(4, {}, {}, "k1")); // after 1
        QVERIFY(list.Add(1, "other", 0));   // no such place: at the end
        QVERIFY(list.Add(5, {}, 99));
        QVERIFY(!list.Add(6, {}, "K99"));
        QCOMPARE(contentOf(list), "3 1 4 2 1 5");
        QVERIFY(list.FindKey("k42") == false && list.FindKey("OTHER") && list.FindValue(4) &&
                !list.FindValue(6));
        QCOMPARE(list.ItemValue("K2"), 2);
        QCOMPARE(list.ItemValue(3), 4);
        QCOMPARE(list.ItemValue(7), 0);
        list.Remove("K1");
        // A number is a place counted from 1, a text is a key. Without "K1" the list is 3 4 2 1 5,
        // so this takes the 3 and not the value 1. The 1 that stays has the key "other", which is
        // why 1 can be added again below.
        list.Remove(1);
        list.Remove("none");
        QCOMPARE(contentOf(list), "4 2 1 5");
        QVERIFY(list.Add(1));
    }

    void textsTellOfChanges() {
        CString list;
        QStringList told;
        connect(&list, &CString::Added, this, [&] { told += "+" + QString::number(list.Count()); });
        connect(&list, &CString::Removed, this, [&] { told += "-" + QString::number(list.Count()); });
        connect(&list, &CString::Cleared, this, [&] { told += "0"; });
        QVERIFY(list.Add("abc") && list.Add("X", "ABC") && !list.Add("ABC") && !list.Add(""));
        QCOMPARE(contentOf(list), "X abc");
        QVERIFY(list.FindKey("ABC") && !list.FindKey(""));
        QCOMPARE(list.Item("ABC"), "abc");
        list.Remove("none");
        list.Remove("x");
        list.Clear();
        list.Clear();
        // The handlers run after the change, so they see the new count. Refused additions, an
        // unknown key and clearing an empty list tell nothing.
        QCOMPARE(told.join(u' '), "+1 +2 -1 0");

        CString exact(Qt::CaseSensitive);
        QVERIFY(exact.Add("abc") && !exact.Add("ABC") && exact.FindKey("abc") && !exact.FindKey("ABC"));
    }
};

QTEST_GUILESS_MAIN(TestCollections)
#include "tst_Collections.moc"
