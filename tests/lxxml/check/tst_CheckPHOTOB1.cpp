// A delivery of building works without a fault, and what the check tells after each of many ways to break it.
#include "CheckUnit.h"
#include "MediaPrompts.h"
#include "SampleJob.h"
#include "StandardVersion.h"
#include "Text.h"

#include <QDir>
#include <QTest>

// Builds a small delivery whose photos are listed in PHOTO.TXT, breaks it in one way per test or
// row, and compares the findings with those expected. Before each of them init() writes the good
// delivery into a new temporary folder, so a test may rename, overwrite or remove what it likes.
// check() runs a new CheckUnit over that folder and turns each finding into one text; the unit
// stays in a member, so that its photos and its abort flag can be looked at afterwards. Tests on
// discs and cancelling pass in their own prompts and progress objects.
class CheckPHOTOB1Test : public QObject {
    Q_OBJECT

private slots:
    void init() {
        m_place = std::make_unique<QTemporaryDir>();
        write("INDEX.TXT", "工事名称　　\t庁舎新築\r\n工期開始日　\t20080401\r\n");
        write("PHOTO.TXT",
              "\\土工事\\P0000001.JPG\r\n\\土工事\\P0000002 掘削 南.JPG\r\n\\土工事\\根切り\\P0000003."
              "JPG\r\n\\空\r\n");
        for (const char* photo :
             {"土工事/P0000001.JPG", "土工事/P0000002 掘削 南.JPG", "土工事/根切り/P0000003.JPG"}) {
            QDir().mkpath(QFileInfo(path(photo)).path());
            SampleJob::writeJpeg(path(photo));
        }
    }

    void findsNothingWrong() {
        QCOMPARE(check(), QStringList());
        // Items are found by the number as a text, without leading zeros. The listed name
        // "P0000002 掘削 南.JPG" is split at its first blank: number and extension make the file
        // name, the rest the title.
        const auto photo = m_unit->PicInfos->Item("2");
        QCOMPARE(photo->PicFileName + photo->PicFileTitle + photo->Folder1, "P0000002.JPG掘削 南土工事");
        QCOMPARE(m_unit->PicInfos->Count(), 3);
    }

    // Names as cameras and other systems spell them.
    void allowsOtherNames_data() {
        QTest::addColumn<QString>("listed"); // for "P0000003.JPG" in "根切り"
        QTest::addColumn<QString>("onDisc");
        QTest::addColumn<QString>("number");
        QTest::newRow("small letters") << "根切り/P0000003.jpg"
                                       << "根切り/P0000003.jpg"
                                       << "3";
        QTest::newRow("short") << "根切り/001.JPG"
                               << "根切り/001.JPG"
                               << "1";
        // The list has the marks that CP932 gives when it is decoded, the disc those that other
        // systems use for the same characters. They look alike but differ in Unicode, so a plain
        // comparison of names would miss the photo.
        QTest::newRow("other marks") << "1～3階－東―南/P0000003.JPG"
                                     << "1〜3階−東—南/P0000003.JPG"
                                     << "3";
    }
    void allowsOtherNames() {
        QFETCH(QString, listed);
        QFETCH(QString, onDisc);
        const QString good = Text::fromCp932(read("PHOTO.TXT"));
        // Only the part behind "土工事\" is exchanged, so the new name stays within that folder in
        // the list as on the disc.
        write("PHOTO.TXT", QString(good).replace("根切り\\P0000003.JPG", listed.replace('/', '\\')));
        QDir().mkpath(QFileInfo(path("土工事/" + onDisc)).path());
        QVERIFY(QFile::rename(path("土工事/根切り/P0000003.JPG"), path("土工事/" + onDisc)));
        QCOMPARE(check(), QStringList());
        QFETCH(QString, number);
        QVERIFY(m_unit->PicInfos->Item(number));
    }

    // Their photos may lie beside an index file that no check knows.
    void tellsOfAnIndexFile() {
        write("INDEX_C.XML", "<!DOCTYPE constdata SYSTEM \"IDXC_B01.DTD\"><constdata/>");
        CheckUnit unit;
        unit.CheckWizard = true;
        unit.StandardTypeIndexC = 14;
        unit.StandardTypePhoto = 7;
        unit.PathIndex = path("INDEX_C.XML");
        NoProgress nobody;
        // A standard that can't be checked makes CheckStart() return false and leaves one finding
        // that says why.
        QVERIFY(!unit.CheckStart(nobody));
        QCOMPARE(unit.ErrorLogs->Count(), 1);
        QCOMPARE(unit.ErrorLogs->Item(1)->ErrMessage, "適用している要領・基準に対応していないため、チェックし"
                                                      "ていません。(INDEX_C.XML, DTD 'IDXC_B01.DTD')");
    }

    void tellsEachFault_data() {
        QTest::addColumn<QString>("from");
        QTest::addColumn<QString>("to");
        QTest::addColumn<QStringList>("findings");
        const auto row = [](const char* name, const QString& from, const QString& to,
                            const QStringList& findings) { QTest::newRow(name) << from << to << findings; };
        // A file that isn't listed belongs to no line and no photo, hence "0 0". The other text
        // takes line and number first: missing.arg("3 3", name) begins with "3 3".
        const QString unlisted = "0 0 ファイル '%1' は PHOTO.TXT に記入されていません。",
                      missing = "%1 写真ファイル '%2' が見つかりません。";
        row("cut", "\\土工事\\根切り\\P0000003.JPG\r\n\\空\r\n", "",
            {unlisted.arg("土工事/根切り/P0000003.JPG")});
        // One changed folder name gives two findings: the file on the disc is no longer listed,
        // and the listed one isn't there.
        row("another folder", "\\根切り\\", "\\根伐り\\",
            {unlisted.arg("土工事/根切り/P0000003.JPG"), missing.arg("3 3", "土工事/根伐り/P0000003.JPG")});
        // A line that can't be read yields no photo, so the number is 0 and its file counts as not
        // listed.
        row("no backslash", "\\土工事\\P0000001.JPG", "土工事\\P0000001.JPG",
            {"1 0 PHOTO.TXT の 1 行目が正しくありません。", unlisted.arg("土工事/P0000001.JPG")});
        row("a long extension", "\\空", "\\空\\P0000009.jpeg",
            {"4 0 写真ファイル 'P0000009.jpeg' の拡張子が JPG ではありません。"});
        row("device name", "\\空", "\\NUL\\P0000009.JPG",
            {"4 9 『NUL』はフォルダ名に使用できません。", missing.arg("4 9", "NUL/P0000009.JPG")});
        row("mark", "\\空", "\\a:b\\P0000009.JPG",
            {"4 9 『 < > : \" / \\ | ? *  』は、フォルダ名(ファイル名)に使用できません。",
             missing.arg("4 9", "a:b/P0000009.JPG")});
        row("dots", "\\空", "\\.abc.\\P0000009.JPG",
            {"4 9 フォルダ名(ファイル名)の先頭には『..』は使用できません。",
             missing.arg("4 9", ".abc./P0000009.JPG")});
        row("blank at the end", "\\空", "\\a \\P0000009.JPG",
            {"4 9 フォルダ名(ファイル名)の末尾にはスペース(半角)は使用できません。",
             missing.arg("4 9", "a /P0000009.JPG")});
    }
    void tellsEachFault() {
        QFETCH(QString, from);
        QFETCH(QString, to);
        const QString good = Text::fromCp932(read("PHOTO.TXT"));
        // Without this a misspelt row would change nothing and test the good delivery.
        QVERIFY(good.contains(from));
        write("PHOTO.TXT", QString(good).replace(from, to));
        QTEST(check(), "findings");
    }

    // Listed photos count there, too. What else is hidden is nobody's.
    void looksIntoHiddenFolders() {
        // The listed hidden folder is entered, and only its leading dot is told. The notes file
        // and the photo in the hidden trash folder are on no list and still give no finding.
        write("PHOTO.TXT", Text::fromCp932(read("PHOTO.TXT")).replace("根切り", ".根切り"));
        QVERIFY(QFile::rename(path("土工事/根切り"), path("土工事/.根切り")));
        write("土工事/._P0000001.JPG", "a Mac's notes");
        QVERIFY(QDir().mkpath(path(".Trash-1000")));
        SampleJob::writeJpeg(path(".Trash-1000/P0000009.JPG"));
        // Claims that a disc was inserted but leaves the folder as it was. A check that kept
        // asking as long as it got this answer would not end.
        struct : MediaPrompts {
            Disc insertDisc(int, QString&) override { return Disc::Inserted; } // the same one for ever
        } stubborn;
        QCOMPARE(check(&stubborn),
                 QStringList{"3 3 フォルダ名(ファイル名)の先頭には『.』は使用できません。"});
    }

    void namesTextsInOtherEncodings() {
        // The photo's text file isn't part of the good delivery, so each round writes it in CP932
        // first. The second round then reads it back and stores it as UTF-8, with PHOTO.TXT
        // already converted.
        for (const char* name : {"PHOTO.TXT", "土工事/P0000001.TXT"}) {
            write("土工事/P0000001.TXT", "写真タイトル\t掘削\r\n");
            const QString text = Text::fromCp932(read(name));
            QFile file(path(name));
            QVERIFY(file.open(QIODevice::WriteOnly) && file.write(text.toUtf8()) > 0);
        }
        QCOMPARE(check(),
                 (QStringList{"1 0 'PHOTO.TXT' の文字コードが Shift_JIS ではありません。",
                              "1 0 写真のテキストファイル 1 件の文字コードが Shift_JIS ではありません。"
                              "('土工事/P0000001.TXT' など)"}));
    }

    void tellsWhatTheMediumLacks() {
        QFile::remove(path("土工事/P0000002 掘削 南.JPG"));
        QFile::resize(path("土工事/根切り/P0000003.JPG"), 0);
        QCOMPARE(check(), (QStringList{"3 3 写真ファイル 'P0000003.JPG' は空です。",
                                       "2 2 写真ファイル '土工事/P0000002 掘削 南.JPG' が見つかりません。"}));
        QFile::remove(path("INDEX.TXT"));
        QVERIFY(check().contains("0 0 ファイルが見つかりません。 (INDEX.TXT)"));
        QFile::remove(path("PHOTO.TXT"));
        QVERIFY(check().contains("0 0 ファイルが見つかりません。 (PHOTO.TXT)"));
    }

    // Their folder is found by the lists in it, whatever else is on the disc.
    void findsTheFolderOfTheWorks() {
        QDir().mkdir(m_place->filePath("VIEW"));
        StandardVersion medium;
        QVERIFY(medium.GetVersion(m_place->path()));
        QCOMPARE(medium.RootFile, path(""));
        QCOMPARE(medium.KojiName, "庁舎新築");
        QCOMPARE(medium.KokiBegin, "2008/04/01");
        // The same number that check() sets as the photo standard. Above, the date 20080401 has
        // come back with slashes.
        QCOMPARE(medium.Codes.Photo, 7);
    }

    // The list doesn't say what lies on which disc: the next is asked for while photos are missing.
    void asksForFurtherDiscs() {
        const QTemporaryDir second;
        const QString photo = "土工事/根切り/P0000003.JPG";
        QDir(second.path()).mkpath("庁舎新築/土工事/根切り");
        // The second disc repeats the list in a folder of the same name and holds just the third
        // photo, which is moved there from the first.
        QVERIFY(QFile::copy(path("PHOTO.TXT"), second.filePath("庁舎新築/PHOTO.TXT")));
        QVERIFY(QFile::rename(path(photo), second.filePath("庁舎新築/" + photo)));
        struct Discs : MediaPrompts {
            QString next;
            int asked = 0;
            Disc insertDisc(int, QString& folder) override {
                folder = next;
                // Any further question is answered with Ignored, so a check that asks too often
                // ends and fails on the count instead of running on.
                return ++asked == 1 ? Disc::Inserted : Disc::Ignored;
            }
        } discs;
        discs.next = second.path();
        QCOMPARE(check(&discs), QStringList());
        QCOMPARE(discs.asked, 1);
    }

    void endsWhenTheUserGivesUp() {
        struct : Progress {
            bool step(double, const QString& text, const QString&) override {
                // Returning false asks the check to stop. This happens at the first step whose
                // text starts with the word for a photo file; the findings stay empty and the
                // abort flag is set.
                return !text.startsWith("写真ファイル");
            }
        } impatient;
        QCOMPARE(check(nullptr, &impatient), QStringList());
        QVERIFY(m_unit->AbortFlag());
    }

    void asksForADiscThatIsTakenOut() {
        const QTemporaryDir elsewhere;
        struct Hand : Progress, MediaPrompts {
            QString disc, away;
            int asked = 0;
            bool step(double, const QString& text, const QString&) override {
                // Takes the folder of the works away at the first photo step. Once a disc was
                // asked for, the first condition holds and nothing is moved again.
                return asked || !text.startsWith("写真ファイル") || QDir().rename(disc, away);
            }
            Disc insertDisc(int, QString& folder) override {
                folder = disc;
                // Puts the folder back at the first question. If the move fails or a second
                // question comes, the answer is Ignored.
                return ++asked == 1 && QDir().rename(away, disc) ? Disc::Inserted : Disc::Ignored;
            }
        } hand;
        hand.disc = path("");
        hand.away = elsewhere.filePath("庁舎新築");
        QCOMPARE(check(&hand, &hand), QStringList());
        QCOMPARE(hand.asked, 1);
    }

private:
    QString path(const QString& file) const {
        // An empty name gives the folder itself without a slash at its end, the form in which
        // findsTheFolderOfTheWorks() compares it.
        return m_place->filePath("庁舎新築") + (file.isEmpty() ? "" : '/' + file);
    }
    QByteArray read(const QString& name) const {
        QFile file(path(name));
        return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
    }
    void write(const QString& name, const QString& text) const {
        QDir().mkpath(path(""));
        QFile file(path(name));
        // At least one byte must be written, so an empty text counts as a failure here.
        QVERIFY(file.open(QIODevice::WriteOnly) && file.write(Text::toCp932(text)) > 0);
    }
    // The line, the photo's number and the text of each finding.
    QStringList check(MediaPrompts* prompts = nullptr, Progress* watcher = nullptr) {
        m_unit = std::make_unique<CheckUnit>();
        m_unit->CheckWizard = true;
        m_unit->StandardTypeIndexC = 12;
        m_unit->StandardTypePhoto = 7;
        m_unit->PathIndex = path("");
        m_unit->Prompts = prompts;
        NoProgress nobody;
        m_unit->CheckStart(watcher ? *watcher : nobody);
        QStringList findings;
        for (const auto& log : *m_unit->ErrorLogs)
            findings << QString("%1 %2 %3").arg(log->SrcID4).arg(log->SrcID2).arg(log->ErrMessage);
        return findings;
    }

    std::unique_ptr<QTemporaryDir> m_place;
    std::unique_ptr<CheckUnit> m_unit;
};

QTEST_MAIN(CheckPHOTOB1Test)
#include "tst_CheckPHOTOB1.moc"
