/*
 * Feeds XML to two readers and compares what comes out: parse takes the content whole and returns
 * a document, or an error with its place, while FileReader goes through a file token by token. The
 * slots reads and tellsWhereItFails run once for each row of their data slots. The others try
 * entities that reach outside or grow without measure, a long file, and the escaping of text. No
 * slot depends on another.
 */
#include "Text.h"
#include "Xml.h"

#include <QTemporaryFile>
#include <QTest>

class tst_Xml : public QObject {
    Q_OBJECT

private slots:
    void reads_data() {
        QTest::addColumn<QByteArray>("content");
        const QString body = "<a>髙橋①～</a>";
        QTest::newRow("CP932") << "<?xml version='1.0' encoding='Shift_JIS'?>" + Text::toCp932(body);
        QTest::newRow("UTF-8") << "<?xml version='1.0' encoding='UTF-8'?>" + body.toUtf8();
        QTest::newRow("marked UTF-8") << "\xef\xbb\xbf<?xml version='1.0'?>" + body.toUtf8();
        QTest::newRow("undeclared") << body.toUtf8();
        // Here and in the next row the declaration is wrong, so the encoding has to be found from
        // the bytes themselves.
        QTest::newRow("UTF-8 that calls itself Shift_JIS")
            << "<?xml version='1.0' encoding='Shift_JIS'?>" + body.toUtf8();
        QTest::newRow("CP932 that calls itself UTF-8")
            << "<?xml version='1.0' encoding='UTF-8'?>" + Text::toCp932(body);
        QTest::newRow("undeclared CP932") << Text::toCp932(body);
        QTest::newRow("with its DTD")
            << "<?xml version='1.0' encoding='Shift_JIS'?>\n<!DOCTYPE a SYSTEM 'PHOTO05.DTD'>\n"
               "<?xml-stylesheet type='text/xsl' href='PHOTO05.XSL'?>" +
                   Text::toCp932(body);
    }

    void reads() {
        QFETCH(QByteArray, content);
        const Xml::Loaded loaded = Xml::parse(content);
        QCOMPARE(loaded.error, QString());
        QCOMPARE(loaded.document.documentElement().text(), "髙橋①～");
    }

    void tellsWhereItFails_data() {
        QTest::addColumn<QByteArray>("content");
        QTest::addColumn<int>("line");
        QTest::addColumn<int>("column");
        const QByteArray declaration = "<?xml version='1.0' encoding='Shift_JIS'?>\n";
        QTest::newRow("tags") << declaration + "<a>\n<b></a>" << 3 << 7;
        // Columns count letters, not bytes: <a> takes three, the valid pair 82 A0 is the fourth
        // letter, and the broken bytes begin at column 5.
        QTest::newRow("broken bytes") << declaration + "<a>\x82\xa0\x85\x01</a>" << 2 << 5;
        QTest::newRow("cut") << declaration + "<a>" << 2 << 3;
    }

    void tellsWhereItFails() {
        QFETCH(QByteArray, content);
        const Xml::Loaded loaded = Xml::parse(content);
        QVERIFY(!loaded.error.isEmpty());
        QTEST(loaded.line, "line");
        QTEST(loaded.column, "column");
    }

    void takesNothingFromOutside() {
        const Xml::Loaded loaded =
            Xml::parse("<!DOCTYPE a [<!ENTITY x SYSTEM 'file:///etc/hostname'>]><a>b&x;c</a>");
        QCOMPARE(loaded.document.documentElement().text(), "bc");
        // Each entity holds the one before it four times, so x19 would grow to 16 * 4^19, over 4 *
        // 10^12 letters. Parsing must refuse it rather than expand it.
        QByteArray bomb = "<!DOCTYPE a [<!ENTITY x0 'xxxxxxxxxxxxxxxx'>";
        for (int i = 1; i < 20; ++i)
            bomb += QString("<!ENTITY x%1 '&x%2;&x%2;&x%2;&x%2;'>").arg(i).arg(i - 1).toLatin1();
        QVERIFY(!Xml::parse(bomb + "]><a>&x19;</a>"));
    }

    void readsPieceByPiece() {
        QTemporaryFile file;
        QVERIFY(file.open());
        file.write("<?xml version='1.0' encoding='Shift_JIS'?>\n<a>\n");
        const int count = 60'000; // several pieces
        for (int i = 0; i < count; ++i)
            file.write(Text::toCp932(u"<b>表示&amp;</b>\r\n"));
        file.write("<c></a>");
        file.close();

        Xml::FileReader reader(file.fileName());
        QString text;
        // The loop ends with the error at the unclosed <c>. Text is appended because one element's
        // characters may arrive in several tokens.
        while (reader.next() != QXmlStreamReader::Invalid)
            if (reader.token().isCharacters() && !reader.token().isWhitespace())
                text += reader.token().text();
        QCOMPARE(text, QString("表示&").repeated(count));
        QCOMPARE(reader.error(), "開始タグと終了タグが対応していません。");
        QCOMPARE(reader.token().lineNumber(), count + 3);
        QCOMPARE(Xml::FileReader("/no file").error(), "ファイルを開くことができません。");
    }

    void escapes() {
        // The last three characters aren't allowed in XML even when escaped, so they are dropped.
        // The tab and the complete surrogate pair stay.
        QCOMPARE(Xml::escaped(QString("a<b>&\"\t𠮷") + QChar(1) + QChar(0xd800) + QChar(0xffff)),
                 "a&lt;b&gt;&amp;&quot;\t𠮷");
    }
};

QTEST_GUILESS_MAIN(tst_Xml)
#include "tst_Xml.moc"
