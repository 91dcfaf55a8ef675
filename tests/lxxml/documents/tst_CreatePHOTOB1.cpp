// The delivery of building works: its texts whole, and what folders and photos are called on the medium.
#include "CreatePHOTOB1.h"
#include "Failure.h"
#include "FileNames.h"
#include "Progress.h"
#include "SampleJob.h"
#include "Text.h"

#include <QTest>

// Each test fills a fresh SampleJob, lets plan() work out the delivery and reads Files(), Lists()
// and ErrorLogs() of the result. Nothing is burnt: texts are compared as the bytes held in the
// plan. Lists()[0] is PHOTO.TXT and Lists()[1] is INDEX.TXT.
class BuildingWorksTest : public QObject {
    Q_OBJECT

private slots:
    // With a new job for each test the numbers of photos start at 1 again, which names such as
    // P0000001 rely on.
    void init() { m_job = std::make_unique<SampleJob>(); }

    void writesItsTextsExactly() {
        const Database& job = m_job->database();
        job.insert("tManageInfo", {{"ID", 1},
                                   {"KojiNo", "0812345678"},
                                   {"KojiName", "庁舎新築"},
                                   {"KojiBunya", "建築"},
                                   {"KojiBegin", "20080401"},
                                   {"OrderCode", "10301000"},
                                   {"GyomuOrderName", "営繕部"},
                                   {"CompCode", "1234567890"},
                                   {"CompName", "○○建設"}});
        // The inner call runs first and makes the parent, so the path is 躯体/土工事.
        const int folder = m_job->addFolder("土工事", m_job->addFolder("躯体"));
        const int photo = m_job->addPhoto(
            folder, "根切り", {{"Place", "南側"}, {"ManagedVal", "深さ 1500"}, {"ContractorNote", "完了時"}});
        // No such day: February 2007 has 28, so the 30th is two days over and is written as
        // 2007-03-02.
        job.execute("UPDATE tPicInfo SET ShootDate = '2007-02-30'");
        // Two drawings on one photo still give a single bitmap, P0000001.BMP.
        m_job->addDrawing(photo);
        m_job->addDrawing(photo);
        job.execute("UPDATE tPicInfoDra SET ViewNo = ViewNo + 1"); // as older programs left it
        m_job->addPhoto(folder);
        // With neither title nor date nor other texts the second photo gets no TXT, which leaves
        // four files.
        job.execute("UPDATE tPicInfo SET PicFileTitle = '', ShootDate = '' WHERE PicInfoID = 2");
        plan();
        QCOMPARE(names(),
                 (QStringList{"庁舎新築/躯体/土工事/P0000001.JPG", "庁舎新築/躯体/土工事/P0000001.TXT",
                              "庁舎新築/躯体/土工事/P0000001.BMP", "庁舎新築/躯体/土工事/P0000002.JPG"}));
        // Labels are filled up with wide spaces to six characters before the tab. Fields without a
        // value have no line.
        QCOMPARE(text(m_plan->Files()[1]), "写真タイトル\t根切り\r\n"
                                           "撮影箇所　　\t南側\r\n"
                                           "撮影年月日　\t2007-03-02\r\n"
                                           "施工管理値　\t深さ 1500\r\n"
                                           "請負者説明文\t完了時\r\n");
        QCOMPARE(m_plan->Lists()[0].FileName, "庁舎新築/PHOTO.TXT");
        // Paths start below the folder of the works, where the list itself lies, and name the
        // photos but not their texts and bitmaps.
        QCOMPARE(text(m_plan->Lists()[0]), "\\躯体\\土工事\\P0000001.JPG\r\n"
                                           "\\躯体\\土工事\\P0000002.JPG\r\n");
        QCOMPARE(m_plan->Lists()[1].FileName, "庁舎新築/INDEX.TXT");
        QCOMPARE(text(m_plan->Lists()[1]), "工事番号　　\t0812345678\r\n"
                                           "工事名称　　\t庁舎新築\r\n"
                                           "工期開始日　\t20080401\r\n"
                                           "発注者コード\t10301000\r\n"
                                           "発注者名　　\t営繕部\r\n"
                                           "請負者コード\t1234567890\r\n"
                                           "請負者名　　\t○○建設\r\n");

        // For this type of data the other order code counts. As the orderer's name is empty it is
        // joined from its parts, and the placeholder (空白) is left out.
        job.execute("UPDATE tManageInfo SET DataType = 2, GyomuOrderCode = '50301000', GyomuOrderName = '', "
                    "OrderName1 = '国土交通省', OrderName2 = '営繕部', OrderName3 = '(空白)'");
        plan();
        const QString works = text(m_plan->Lists()[1]);
        QVERIFY2(works.contains("\t50301000\r\n発注者名　　\t国土交通省営繕部\r\n"), qPrintable(works));
    }

    // Wherever a name would lead, and however it is spelt: each folder has a place of its own on the medium.
    void keepsFoldersApart() {
        for (const char* name : {"..", "a/b", "ABC", "abc", "NUL", "終わり.", "PHOTO.TXT", "終わり"})
            m_job->addPhoto(m_job->addFolder(name));
        plan();
        QSet<QString> folders;
        for (const CFile& file : m_plan->Files()) {
            // Cuts off the folder of the works and the file: "works/ABC/P0000003.JPG" gives "ABC".
            const QString folder = file.FileName.section('/', 1, -2);
            QVERIFY2(FileNames::faults(folder, FileNames::Wording::OfDelivery).isEmpty(), qPrintable(folder));
            if (file.How == CFile::Copy) folders << folder.toCaseFolded();
        }
        // Folded to one case, eight names must remain eight, or "ABC" and "abc" would be one
        // folder where case does not count.
        QCOMPARE(folders.size(), 8);
        // PHOTO.TXT is the name of the list beside these folders, so no folder may have it.
        QVERIFY(!folders.contains("photo.txt"));
        QVERIFY(m_plan->Files()[0].FileName.startsWith("(工事名称なし)/"));
    }

    void appendsTitles() {
        const int folder = m_job->addFolder("a");
        m_job->addPhoto(folder, "着手前");
        m_job->addPhoto(folder, "A/B.");
        m_job->addPhoto(folder, QString(120, u'長'));
        m_job->addPhoto(folder, "1〜3階");
        plan([](CreatePHOTOB1& photo) { photo.AppendPicTitle = true; });
        // A photo with a title gives two files, picture and text, so photo 3 is at index 6.
        const auto name = [this](int photo) { return m_plan->Files()[2 * photo].FileName.section('/', -1); };
        QCOMPARE(name(0), "P0000001 着手前.JPG");
        QCOMPARE(m_plan->Files()[1].FileName.section('/', -1), "P0000001 着手前.TXT");
        // "A/B." must lose its slash, and also its dot, which would meet that of ".JPG".
        QVERIFY2(!name(1).contains("..") && name(1).startsWith("P0000002 A"), qPrintable(name(1)));
        QVERIFY(name(2).endsWith("長.JPG"));
        // The wave dash U+301C is written in CP932 and read back as U+FF5E, so the file takes that
        // form at once and matches its entry in the list.
        QCOMPARE(name(3), "P0000004 1～3階.JPG"); // as it comes back from the list
    }

    // Burning programs leave out longer names, or photos with longer paths, where Windows looks for them.
    void keepsNamesShortEnoughForDiscs() {
        // A wide character takes 3 bytes in UTF-8, so 21 of them (63 bytes) fit into 64. The cut
        // falls behind the wide space, which is dropped as a name must not end with it: 20
        // characters remain.
        const QString works = QString(20, u'庁') + "　新築工事", zone = QString(20, u'区');
        m_job->database().insert("tManageInfo", {{"ID", 1}, {"KojiName", works}});
        // Both names begin with 60 bytes of 区 and "ab. ", which makes 64. Without the dot and
        // space at the end both would be "ab", so the second needs a number: "(2)" takes 3 bytes,
        // leaving room for the "a" alone (60 + 1 + 3 = 64).
        const int first = m_job->addFolder(zone + "ab. の北側"),
                  second = m_job->addFolder(zone + "ab. の南側"),
                  deep = m_job->addFolder(QString(20, u'深'), m_job->addFolder(QString(20, u'中'), second));
        for (const int folder : {first, second, deep})
            m_job->addPhoto(folder, QString(40, u'長'));
        plan([](CreatePHOTOB1& photo) { photo.AppendPicTitle = true; });
        QCOMPARE(m_plan->KojiName(), QString(20, u'庁'));
        QVERIFY(text(m_plan->Lists()[1]).contains(works));
        QStringList listed;
        for (const CFile& file : m_plan->Files()) {
            // The limit of 64 is in bytes and holds for each part of a path; that of 120 below is
            // in characters and holds for the whole.
            for (const QString& name : file.FileName.split('/'))
                QVERIFY2(name.toUtf8().size() <= 64, qPrintable(name));
            QVERIFY2(file.FileName.size() <= 120, qPrintable(file.FileName));
            if (file.How == CFile::Copy) listed << file.FileName.section('/', 1).replace('/', '\\');
        }
        // The list must tell the shortened paths, or it would lead to files that are not there.
        QCOMPARE(text(m_plan->Lists()[0]), '\\' + listed.join("\r\n\\") + "\r\n");
        QCOMPARE(listed[0].section('\\', 0, 0), zone + "ab");
        QCOMPARE(listed[1].section('\\', 0, 0), zone + "a(2)");
        for (const bool isCheck : {false, true}) { // nothing else tells the whole name of a folder
            plan([=](CreatePHOTOB1& photo) { photo.DataCheck = isCheck; });
            // One for each of the two shortened folders; Item() counts from 1. The deeper folders
            // have 60 bytes and fit.
            QCOMPARE(m_plan->ErrorLogs().Count(), 2);
            QCOMPARE(m_plan->ErrorLogs().Item(2)->ErrMessage,
                     QString("フォルダ名 '%1ab. の南側' は長いため、提出データでは '%1a(2)' "
                             "になります。（全角 21 文字まで）")
                         .arg(zone));
        }
    }

    // A slow server takes long to tell of the photos' files.
    void letsOthersStoreMeanwhile() {
        struct Colleague final : Progress {
            const Database& job;
            explicit Colleague(const Database& open) : job(open) {}
            bool step(double, const QString&, const QString&) override {
                // Writes by the test's own connection in the midst of planning. A plan that kept
                // the database locked while it reports progress would make this fail.
                return attempt([&] { job.execute("UPDATE tPicInfo SET Place = '南側'"); });
            }
        };
        m_job->addPhoto(m_job->addFolder("a"));
        Colleague colleague(m_job->database());
        // Made by hand, as the plan() of this class passes a progress that does nothing.
        CreatePHOTOB1 plan;
        plan.DatabaseFile = m_job->databaseFile();
        QVERIFY(plan.CreateStructureFiles({}, colleague));
    }

    void listsFoldersWithoutPhotos() {
        m_job->addPhoto(m_job->addFolder("a"));
        m_job->addFolder("b");
        plan();
        QVERIFY(!text(m_plan->Lists()[0]).contains("b"));
        // A folder without photos now comes as an entry of its own, last, and the list names it
        // without a file.
        plan([](CreatePHOTOB1& photo) { photo.CreateAllFolder = true; });
        QVERIFY(m_plan->Files().last().isFolder());
        QVERIFY(text(m_plan->Lists()[0]).endsWith("\\b\r\n"));
    }

    // The check reads names as the user typed them, whatever separates them.
    void keepsTypedNamesForACheck() {
        m_job->addPhoto(m_job->addFolder("b", m_job->addFolder("a\\:")));
        plan([](CreatePHOTOB1& photo) { photo.DataCheck = true; });
        // Four backslashes separate the names here, so the single one within "a\:" can be told
        // from a separator. A check copies nothing, hence no files.
        QCOMPARE(text(m_plan->Lists()[0]), "\\\\\\\\a\\:\\\\\\\\b\\\\\\\\P0000001.JPG\r\n");
        QVERIFY(m_plan->Files().isEmpty());
    }

    void namesMissingPhotos() {
        const int folder = m_job->addFolder("a");
        m_job->addPhoto(folder);
        m_job->addPhoto(folder);
        // The file goes but its record stays. The photo is reported and left out of the list, and
        // the next one keeps its number 2.
        QFile::remove(m_job->folder() + "/PHOTO/PIC/P0000001.JPG");
        plan();
        QCOMPARE(m_plan->ErrorLogs().Count(), 1);
        QCOMPARE(m_plan->ErrorLogs().Item(1)->ErrMessage, "写真ファイル 'P0000001.JPG' が見つかりません。");
        QCOMPARE(text(m_plan->Lists()[0]), "\\a\\P0000002.JPG\r\n");
    }

    void namesCharactersThatItReplaces() {
        // None of 𠮷, 鷗 and 😀 exists in CP932, whereas 橋 does and must not be named.
        m_job->database().insert("tManageInfo", {{"ID", 1}, {"CompName", "𠮷田建設"}});
        m_job->addPhoto(m_job->addFolder("鷗"), "😀橋");
        for (const bool isCheck : {false, true}) {
            plan([=](CreatePHOTOB1& photo) { photo.DataCheck = isCheck; });
            QStringList told;
            for (const auto& finding : m_plan->ErrorLogs())
                told << QString::number(finding->SrcID2) +
                            finding->ErrMessage.section(QRegularExpression("[には]、"), 0, 0) +
                            finding->ErrMessage.section(u'。', -1);
            QCOMPARE(told, (QStringList{"0フォルダ名 '鷗' （鷗）", "1写真 'P0000001.JPG' の写真情報（😀）",
                                        "0工事情報（𠮷）"}));
        }
    }

    // Everything is counted: a photo's text and bitmap, and the lists on each medium.
    void dividesByTheirWholeSize() {
        const int folder = m_job->addFolder("a");
        for (int i = 0; i < 4; ++i)
            m_job->addDrawing(m_job->addPhoto(folder));
        // Media so small that four photos with their texts and bitmaps need more than one.
        plan({}, {.first = 60'000, .further = 60'000});
        QVERIFY(m_plan->NeedMediaCount() > 1);
        // Media count from 1, so there is one place more than media, and place 0 stays empty.
        QList<qint64> sizes(m_plan->NeedMediaCount() + 1);
        for (const CFile& file : m_plan->Files())
            sizes[file.MediaNo] += FileSpace().of(file.FileLen);
        // Two lists of 4096 bytes each need room on a medium, which leaves 60,000 - 8192 = 51,808
        // for the files.
        for (const qint64 size : sizes)
            QVERIFY(size + 2 * 4096 <= 60'000);
    }

private:
    // Makes a new plan each time, so no choice of an earlier call lasts; references into the
    // former plan end here. prepare runs last before the work and can set options. A failure
    // leaves this helper but not the test that called it.
    void plan(const std::function<void(CreatePHOTOB1&)>& prepare = {}, const MediaCapacity& capacity = {}) {
        m_plan = std::make_unique<CreatePHOTOB1>();
        m_plan->DatabaseFile = m_job->databaseFile();
        if (prepare) prepare(*m_plan);
        NoProgress nobody;
        QVERIFY(m_plan->CreateStructureFiles(capacity, nobody));
    }
    QStringList names() const {
        QStringList names;
        for (const CFile& file : m_plan->Files())
            names << file.FileName;
        return names;
    }
    static QString text(const CFile& file) { return Text::fromCp932(file.Content); }

    std::unique_ptr<SampleJob> m_job;
    std::unique_ptr<CreatePHOTOB1> m_plan;
};

QTEST_MAIN(BuildingWorksTest)
#include "tst_CreatePHOTOB1.moc"
