// Telling the standards of delivered folders, made by whomever.
#include "StandardVersion.h"
#include "Text.h"

#include <QDir>
#include <QTemporaryDir>
#include <QTest>

// Builds small folders in a temporary place, lets StandardVersion tell from them which standards a
// delivery follows, and compares the codes, the texts it read or the root it chose. make() turns a
// one-line description into a file or folder, so the tables of the _data functions list folders as
// plain texts. Besides complete media, the rows cover files that are empty, damaged or absent, and
// media that lie below the folder asked for.
class StandardVersionTest : public QObject {
    Q_OBJECT

private slots:
    void tellsTheStandard_data();
    void tellsTheStandard();
    void readsWhatPeopleRecognise();
    void tellsBuildingWorks_data();
    void tellsBuildingWorks();
    void findsListedPhotosOfBuildingWorks();
    void findsTheMediumBelow_data();
    void findsTheMediumBelow();
    void findsNothing();
};

// "INDEX_C.XML constdata INDE_C03.DTD content": a file; "constdata/03 -": without a document type, and with a
// version; a path alone: an empty one; a path ending in a slash: a folder.
static void make(const QTemporaryDir& place, const QString& line) {
    // Blanks separate the parts, and only the fourth is taken as content. Content with a blank in
    // it would be cut off there.
    const QStringList parts = line.split(' ');
    const QString path = place.filePath(parts[0]);
    if (path.endsWith('/')) {
        QDir().mkpath(path);
        return;
    }
    QDir().mkpath(QFileInfo(path).path());
    QFile file(path);
    // On failure QVERIFY returns from make() only; the test is marked as failed but goes on.
    QVERIFY(file.open(QIODevice::WriteOnly));
    // The file has been opened for writing already, so it is there, with nothing in it.
    if (parts.size() < 3) return;
    // "constdata/03" gives the root constdata and the version 03. Without a slash the version is
    // empty, and the attribute is written without a value.
    const QString root = parts[1].section('/', 0, 0), version = parts[1].section('/', 1);
    const QString type =
        parts[2] == "-" ? "" : QString("<!DOCTYPE %1 SYSTEM \"%2\">\r\n").arg(root, parts[2]);
    file.write(Text::toCp932(
        QString("<?xml version=\"1.0\" encoding=\"shift_jis\" ?>\r\n%1<%2 DTD_version=\"%3\">%4</%2>")
            .arg(type, root, version, parts.value(3))));
}

void StandardVersionTest::tellsTheStandard_data() {
    QTest::addColumn<QStringList>("files");
    QTest::addColumn<StandardSettings>("codes");
    // What marks agriculture is this text inside the file, not the document type, which the index
    // shares with other standards.
    const QString agriculture = "<基礎情報><適用要領基準>農村振興土木200504-01</適用要領基準></基礎情報>";
    const QString photo02 = "PHOTO/PHOTO.XML photodata PHOTO02.DTD";
    QTest::newRow("names in lower case")
        << QStringList{"index_c.xml constdata inde_c03.dtd"} << StandardSettings{6, 0, 9, 0, 5, 5, 0, 0};
    // Both indexes are there, but only the one of the works counts.
    QTest::newRow("works before engagements")
        << QStringList{"INDEX_D.XML gyomudata INDE_D03.DTD", "INDEX_C.XML constdata INDE_C04.DTD"}
        << StandardSettings{20, 0, 14, 0, 11, 11, 0, 2};
    // INDE_C03.DTD alone gives index code 6, as in the first row; with the text of agriculture it
    // gives 10.
    QTest::newRow("agriculture") << QStringList{"INDEX_C.XML constdata INDE_C03.DTD " + agriculture,
                                                "PHOTO/PHOTO.XML photodata PHOTO03.DTD"}
                                 << StandardSettings{10, 0, 11, 0, 7, 7, 0, 0};
    // No code is set, and yet GetVersion() has to return true: the medium is recognised, its
    // standard is not.
    QTest::newRow("agriculture has no 04")
        << QStringList{"INDEX_C.XML constdata INDE_C04.DTD " + agriculture} << StandardSettings{};
    // DRAW04.DTD changes the code of DRAWINGF alone, from 5 to 11; the others still follow the
    // index.
    QTest::newRow("drawings of another standard")
        << QStringList{"INDEX_C.XML constdata INDE_C03.DTD", "DRAWINGF/DRAWINGF.XML drawingdata DRAW04.DTD"}
        << StandardSettings{6, 0, 9, 0, 5, 11, 0, 0};
    // INDEX_CJ.XML is empty here. Its name alone turns index code 6 into 21.
    QTest::newRow("sewage works without a date")
        << QStringList{"INDEX_C.XML constdata INDE_C03.DTD", "INDEX_CJ.XML"}
        << StandardSettings{21, 0, 15, 0, 12, 12, 0, 0};
    QTest::newRow("highway of 2002")
        << QStringList{"PHOTO_JH.XML constdata PHOT_JH1.DTD",
                       photo02 + " <基礎情報><適用基準>平成14年12月</適用基準></基礎情報>"}
        << StandardSettings{4, 0, 3, 0, 0, 0, 0, 0};
    // The index is that of buildings. It takes the 電気設備図 among the drawings to arrive at photo
    // code 8, the one for equipment.
    QTest::newRow("buildings by their drawings")
        << QStringList{"INDEX_C.XML constdata IDXC_B01.DTD",
                       "DRAWINGF/DRAWINGF.XML drawingdata DRAW_B01.DTD "
                       "<図面情報><図面種類>電気設備図</図面種類></図面情報>"}
        << StandardSettings{14, 0, 8, 0, 0, 9, 0, 0};
    // Photos alone.
    QTest::newRow("photos, first standard")
        << QStringList{"PHOTO.XML photodata PHOTO.DTD"} << StandardSettings{8, 0, 1, 0, 0, 0, 0, 0};
    // The two oldest photo files also set an index code, 8 and 9. From PHOTO03.DTD on it stays 0.
    QTest::newRow("photos 02") << QStringList{photo02} << StandardSettings{9, 0, 2, 0, 0, 0, 0, 0};
    QTest::newRow("photos 03") << QStringList{"PHOTO/PHOTO.XML photodata PHOTO03.DTD"}
                               << StandardSettings{0, 0, 9, 0, 0, 0, 0, 0};
    QTest::newRow("photos 04") << QStringList{"PHOTO/PHOTO.XML photodata PHOTO04.DTD"}
                               << StandardSettings{0, 0, 9, 0, 0, 0, 0, 0};
    QTest::newRow("photos 05") << QStringList{"PHOTO/PHOTO.XML photodata PHOTO05.DTD"}
                               << StandardSettings{0, 0, 14, 0, 0, 0, 0, 0};
    QTest::newRow("photos of agriculture") << QStringList{"PHOTO.XML photodata PHOTO03.DTD " + agriculture}
                                           << StandardSettings{0, 0, 11, 0, 0, 0, 0, 0};
    // What a file doesn't declare, or isn't there.
    QTest::newRow("an index without a document type")
        << QStringList{"INDEX_C.XML constdata - "
                       "<基礎情報><適用要領基準>土木200805-01</適用要領基準></基礎情報>",
                       "PHOTO/PHOTO.XML photodata PHOTO05.DTD"}
        << StandardSettings{20, 0, 14, 0, 11, 11, 0, 2};
    // Nothing but the DTD_version in the root element tells the standard of these two files.
    QTest::newRow("by their versions")
        << QStringList{"INDEX_D.XML gyomudata/03 -", "PHOTO/PHOTO.XML photodata/03 -"}
        << StandardSettings{0, 4, 9, 5, 0, 0, 2, 2};
    // The empty DTD file shows that it is a highway job, and 施設編 in the photo file chooses code 5
    // instead of 4.
    QTest::newRow("a highway without its index")
        << QStringList{"PHOT_JH1.DTD",
                       photo02 + " <基礎情報><適用基準>工事記録写真等撮影要領(施設編)</適用基準></基礎情報>"}
        << StandardSettings{5, 0, 4, 0, 0, 0, 0, 0};
    QTest::newRow("sewage works of 2009 without theirs")
        << QStringList{"INDE_C04.DTD", "IND_CJ01.DTD", "INDEX_C.XML", "PHOTO/PHOTO.XML photodata PHOTO05.DTD"}
        << StandardSettings{22, 0, 16, 0, 13, 13, 0, 0};
    QTest::newRow("photos that have lost their file")
        << QStringList{"PHOTO/PIC/P0000001.JPG", "PHOTO/PHOTO05.DTD"}
        << StandardSettings{0, 0, 14, 0, 0, 0, 0, 0};
    // An index with an unknown document type gets no code but must not keep the photos from being
    // told.
    QTest::newRow("photos beside an unknown index")
        << QStringList{"INDEX_C.XML constdata INDE_C99.DTD", "PHOTO/PHOTO.XML photodata PHOTO05.DTD"}
        << StandardSettings{0, 0, 14, 0, 0, 0, 0, 0};
}

void StandardVersionTest::tellsTheStandard() {
    QFETCH(QStringList, files);
    QFETCH(StandardSettings, codes);
    QTemporaryDir place;
    for (const QString& file : files)
        make(place, file);
    StandardVersion version;
    // Passed with a slash at the end here and without one in other tests; both must work.
    QVERIFY(version.GetVersion(place.path() + '/'));
    // Lists of numbers can be compared by QCOMPARE, which then shows the place where two differ.
    const auto list = [](const StandardSettings& c) {
        return QList<int>{c.IndexC, c.IndexD, c.Photo, c.Drawing, c.DrawingS, c.DrawingF, c.Survey, c.Boring};
    };
    QCOMPARE(list(version.Codes), list(codes));

    // The PHOTO folder stands for its medium.
    if (!QFileInfo::exists(place.filePath("PHOTO/PHOTO.XML"))) return;
    StandardVersion same;
    QVERIFY(same.GetVersion(place.filePath("PHOTO")));
    QCOMPARE(same.RootFile, version.RootFile);
}

void StandardVersionTest::readsWhatPeopleRecognise() {
    QTemporaryDir place;
    // Of two names the first counts. The date is turned into the form with slashes, and なし, which
    // is no date, leaves the field empty.
    make(place, "INDEX_C.XML constdata INDE_C02.DTD "
                "<工事情報><工事件名等><工事番号>12</工事番号><工事名称>護岸</工事名称>"
                "<工事名称>二つ目</工事名称><工期開始日>20080331</工期開始日><工期終了日>なし</工期終了日></"
                "工事件名等></工事情報>");
    // A broken photo file is for the check to tell; its head says what it is.
    make(place, "PHOTO/PHOTO.XML photodata PHOTO02.DTD "
                "<ソフトウェア情報><ソフトウェア名>甲</ソフトウェア名></ソフトウェア情報><写真情報><a></b>");
    StandardVersion version;
    QVERIFY(version.GetVersion(place.path()));
    QCOMPARE(version.KojiNumber, "12");
    QCOMPARE(version.KojiName, "護岸");
    QCOMPARE(version.KokiBegin, "2008/03/31");
    QCOMPARE(version.KokiEnd, "");
    QCOMPARE(version.SoftwareName, "甲");
    QCOMPARE(version.Codes.Photo, 2);

    QTemporaryDir empty;
    // Uses the same object again, so nothing of the medium read before may remain in it.
    QVERIFY(!version.GetVersion(empty.path()));
    QCOMPARE(version.KojiName, "");
}

void StandardVersionTest::tellsBuildingWorks_data() {
    // 7 stands for architecture and 8 for equipment. With 0 nothing may be recognised at all.
    QTest::addColumn<QStringList>("files");
    QTest::addColumn<int>("photo");
    QTest::newRow("architecture") << QStringList{"提出データ/土工事/1/A.JPG", "提出データ/空/"} << 7;
    QTest::newRow("equipment") << QStringList{"提出データ/電灯設備/a.jpg", "提出データ/空/"} << 8;
    // The folder 1 has a picture but a name that tells nothing, so the search has to go on to the
    // next folder.
    QTest::newRow("equipment behind a folder that tells nothing")
        << QStringList{"提出データ/1/A.JPG", "提出データ/電灯設備/A.JPG"} << 8;
    // The name would tell architecture, but without a picture in it the folder doesn't count.
    QTest::newRow("no pictures") << QStringList{"提出データ/土工事/"} << 0;
    // The folder asked for is 1, so the picture lies eleven folders below it.
    QTest::newRow("too deep") << QStringList{"1/2/3/4/5/6/7/8/9/10/11/12/A.JPG"} << 0;
}

void StandardVersionTest::tellsBuildingWorks() {
    QFETCH(QStringList, files);
    QFETCH(int, photo);
    QTemporaryDir place;
    for (const QString& file : files)
        make(place, file);
    const QString folder = place.filePath(files[0].section('/', 0, 0));
    QFile text(folder + "/工事情報.TXT");
    QVERIFY(text.open(QIODevice::WriteOnly));
    // Three ways of writing a value: behind a comma and in quotes, on the next line in angle
    // brackets, and behind a tab. All have to be read without their marks.
    text.write(Text::toCp932(u"工事番号　,\"12\"\r\n工事名称\r\n<庁舎>\r\n工期開始日\t20080401\r\n"));
    // Closed before GetVersion() reads it, as part of the text could still be in the buffer.
    text.close();

    StandardVersion version;
    // Where no photos are told, 工事情報.TXT alone must not make the folder a delivery.
    QCOMPARE(version.GetVersion(folder), photo != 0);
    QCOMPARE(version.Codes.Photo, photo);
    if (photo == 0) return;
    QCOMPARE(version.KojiNumber, "12");
    QCOMPARE(version.KojiName, "庁舎");
    QCOMPARE(version.KokiBegin, "2008/04/01");
}

// Hundreds of empty folders come before them.
void StandardVersionTest::findsListedPhotosOfBuildingWorks() {
    QTemporaryDir place;
    QString list;
    // Makes 200 folders, 100 to 299, and names them in the list ahead of the photo. A search that
    // gives up after some of them would find no picture.
    for (int i = 100; i < 300; ++i) {
        make(place, QString("%1/").arg(i));
        list += QString("\\%1\r\n").arg(i);
    }
    make(place, "電灯設備/照明/P0000001.JPG");
    QFile file(place.filePath("PHOTO.TXT"));
    QVERIFY(file.open(QIODevice::WriteOnly));
    file.write(Text::toCp932(list + "\\電灯設備\\照明\\P0000001.JPG\r\n"));
    file.close();
    StandardVersion version;
    QVERIFY(version.GetVersion(place.path()));
    QCOMPARE(version.Codes.Photo, 8);
}

// What an export leaves, or a stick with more on it.
void StandardVersionTest::findsTheMediumBelow_data() {
    QTest::addColumn<QStringList>("files");
    QTest::addColumn<QString>("root"); // empty: none, or several could be meant
    const QString index = "/INDEX_C.XML constdata INDE_C04.DTD";
    // DISK2 is made first and must still not be chosen; the lowest number wins.
    QTest::newRow("the first disc") << QStringList{"DISK2" + index, "DISK1" + index} << "DISK1/INDEX_C.XML";
    QTest::newRow("copies of discs") << QStringList{"MEDIA2" + index, "MEDIA1" + index}
                                     << "MEDIA1/INDEX_C.XML";
    // The pictures in 写真 don't make it a second candidate beside the folder with an index.
    QTest::newRow("a stick") << QStringList{"納品" + index, "写真/1/A.JPG"} << "納品/INDEX_C.XML";
    QTest::newRow("two jobs") << QStringList{"甲" + index, "乙" + index} << "";
    // The medium lies two levels down, which is deeper than the search may go.
    QTest::newRow("a medium further down")
        << QStringList{"工事/提出" + index, "工事/提出/PHOTO/PIC/P0000001.JPG"} << "";
    // The same photo folder, but beside a Photo.lxg: this is a job and not a medium.
    QTest::newRow("the folder of jobs") << QStringList{"工事/Photo.lxg", "工事/PHOTO/PIC/P0000001.JPG"} << "";
    // For buildings the root is the folder itself and not a file in it.
    QTest::newRow("buildings on discs")
        << QStringList{"DISK2/庁舎/INDEX.TXT", "DISK1/庁舎/INDEX.TXT", "DISK1/庁舎/土工事/A.JPG"}
        << "DISK1/庁舎";
    QTest::newRow("two buildings") << QStringList{"甲/INDEX.TXT", "乙/INDEX.TXT", "甲/土工事/A.JPG"} << "";
}

void StandardVersionTest::findsTheMediumBelow() {
    QFETCH(QStringList, files);
    QFETCH(QString, root);
    QTemporaryDir place;
    for (const QString& file : files)
        make(place, file);
    StandardVersion version;
    QCOMPARE(version.GetVersion(place.path()), !root.isEmpty());
    if (!root.isEmpty()) QCOMPARE(version.RootFile, place.filePath(root));
    // The row's name is part of the test: only rows beginning with "two" expect several
    // candidates. Renaming a row can break it.
    QCOMPARE(version.HasSeveral, QByteArrayView(QTest::currentDataTag()).startsWith("two"));
}

void StandardVersionTest::findsNothing() {
    StandardVersion version;
    QVERIFY(!version.GetVersion("/no such folder"));
    // Qt's QDir takes an empty path for the working folder. Nothing may be found there by way of
    // this call.
    QVERIFY(!version.GetVersion(""));
}

// Defines main(), so this file has to be built as a program of its own.
QTEST_MAIN(StandardVersionTest)
#include "tst_StandardVersion.moc"
