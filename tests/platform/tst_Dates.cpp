/*
 * Checks how dates are read from free text, written by a pattern, composed from numbers and kept
 * as eight digits. Tables pair an input with its expected result, and an invalid QDate stands for
 * text that must be refused. The slots share no state, so each can run alone. A failed check
 * leaves its slot at once, and the later rows of that table go untested.
 */
#include "Dates.h"

#include <QTest>

class TestDates : public QObject {
    Q_OBJECT

private slots:
    void reads() {
        // Empty braces make an invalid QDate, and two invalid ones compare equal. Era years count
        // from 1: Heisei 15 is 1988 + 15 = 2003, while a year 0 is refused. Heisei 32 still reads
        // as 2020, though the era ended in 2019.
        const std::pair<const char*, QDate> cases[] = {{"20030401", {2003, 4, 1}},
                                                       {"2003-4-1", {2003, 4, 1}},
                                                       {"2003/04/01", {2003, 4, 1}},
                                                       {"2003年4月1日", {2003, 4, 1}},
                                                       {"平成１５年４月１日", {2003, 4, 1}},
                                                       {"h15.4.1", {2003, 4, 1}},
                                                       {"令和元年5月1日", {2019, 5, 1}},
                                                       {"平成32年3月31日", {2020, 3, 31}},
                                                       {"明治45/7/29", {1912, 7, 29}},
                                                       {"20030231", {}},
                                                       {"2003-4/1", {}},
                                                       {"2003", {}},
                                                       {"昭和0年1月1日", {}},
                                                       {"2003/4/1 10:05", {2003, 4, 1}},
                                                       {"2003-04-01T10:05:33+09:00", {2003, 4, 1}},
                                                       {"2003年4月1日（火） 10時5分", {2003, 4, 1}},
                                                       {"2003−4−1", {2003, 4, 1}},
                                                       {"２００３ー４ー１", {2003, 4, 1}},
                                                       {"２００３・４・１", {2003, 4, 1}},
                                                       {"03/4/1", {2003, 4, 1}},
                                                       {"030401", {2003, 4, 1}},
                                                       {"99/4/1", {}}, // ahead, or of an era
                                                       {"8.3.5", {}},
                                                       {"15年4月1日", {}},
                                                       {"4/1", {}},
                                                       {"2003/4/1から", {}},
                                                       {"", {}}};
        for (const auto& [text, date] : cases)
            QVERIFY2(Dates::parse(text) == date, text);
        // The second argument lends its year to text that names only a month and a day.
        for (const char* text : {"4/1", "４月１日", "4−1", "0401"})
            QCOMPARE(Dates::parse(text, 2003), QDate(2003, 4, 1));
        // A lent year doesn't loosen the check: 30 February is refused here, whereas compose
        // carries it into March.
        QVERIFY(!Dates::parse("2/30", 2003).isValid());
        for (const char* text : {"20030401", "2003-4-1", "平成15年4月1日"})
            QCOMPARE(Dates::parseWritten(text), QDate(2003, 4, 1));
        // Six digits are too few here, though parse takes 030401 as 1 April 2003.
        for (const char* text : {"200304", "030401", "０３０４０１", ""})
            QVERIFY2(!Dates::parseWritten(text).isValid(), text);
    }

    void writes() {
        // One, two or three g give H, 昭 or 平成, and ee pads the era's year to two digits. Showa's
        // last day is 7 January 1989, Heisei's first the next. For 1800 the g part vanishes and e
        // writes the plain year.
        const std::tuple<QDate, const char*, const char*> cases[] = {
            {{2003, 4, 1}, "ggge年M月d日", "平成15年4月1日"},
            {{2003, 4, 1}, "ge/MM/dd", "H15/04/01"},
            {{2003, 4, 1}, "yy-M-d yyyymmdd", "03-4-1 20030401"},
            {{2007, 1, 1}, "gggee年度", "平成19年度"},
            {{1989, 1, 7}, "gge", "昭64"},
            {{1989, 1, 8}, "gggee", "平成01"},
            {{2019, 4, 30}, "ggge", "平成31"},
            {{1800, 1, 1}, "ggge", "1800"}};
        for (const auto& [date, pattern, text] : cases)
            QCOMPARE(Dates::format(date, pattern), QString(text));
    }

    void carriesOver() {
        // Month 13 is January 2004, and its day 0 is the day before the first.
        QCOMPARE(Dates::compose(2003, 13, 0), QDate(2003, 12, 31));
        QCOMPARE(Dates::compose(2003, 2, 30), QDate(2003, 3, 2));
        QCOMPARE(Dates::compose(2003, 0, 1), QDate(2002, 12, 1));
    }

    void yearsOfWorksBeginInApril() {
        // January to March still belong to the year before.
        QCOMPARE(Dates::fiscalYear({2027, 1, 1}), 2026);
        QCOMPARE(Dates::fiscalYear({2027, 3, 31}), 2026);
        QCOMPARE(Dates::fiscalYear({2027, 4, 1}), 2027);
    }

    void storedForms() {
        QCOMPARE(Dates::stored({2003, 4, 1}), "20030401");
        QCOMPARE(Dates::stored({}), "");
        // Unlike parse, this carries a day past the month's end over: 31 April becomes 1 May.
        QCOMPARE(Dates::ofStored("20030431"), QDate(2003, 5, 1));
        for (const char* text : {"2003040", "2003-4-1", "", "2003040a"})
            QVERIFY(!Dates::ofStored(text).isValid());
        // Eight digits get their hyphens without a look at the calendar, so month 13 passes; other
        // text comes back unchanged.
        const std::pair<const char*, const char*> shown[] = {
            {"20030401", "2003-04-01"},   {"20031399", "2003-13-99"},     {"401", "401"},
            {"2003-04-01", "2003-04-01"}, {"平成15年4月", "平成15年4月"}, {"", ""}};
        for (const auto& [text, hyphens] : shown)
            QCOMPARE(Dates::hyphenated(text), hyphens);
        for (const char* text : {"2003-04-01", "20030401"})
            QCOMPARE(Dates::withoutHyphens(text), "20030401");
        for (const char* text : {"2003/04/01", "2003-4-1", ""})
            QCOMPARE(Dates::withoutHyphens(text), text);
    }
};

QTEST_GUILESS_MAIN(TestDates)
#include "tst_Dates.moc"
