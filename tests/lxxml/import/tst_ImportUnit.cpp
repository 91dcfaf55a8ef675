// Media that aren't as they should be: of several discs, incomplete, wrong, or made to do harm. What can be
// read is, and what is left out is named.
#include "CameraPreview.h"
#include "CreateUnit.h"
#include "DiscImage.h"
#include "DiscPrompts.h"
#include "ImportUnit.h"
#include "Paths.h"
#include "Progress.h"
#include "SampleDelivery.h"
#include "Text.h"

#include <QDirIterator>
#include <QProcess>
#include <QTest>

#include <sys/stat.h>

using Change = std::function<void(const QString& medium)>;
// Lets a data row carry the change itself, as a function that is applied to the finished medium.
Q_DECLARE_METATYPE(Change)

namespace {

// Puts in the discs that it has; "" goes on without one.
struct User : MediaPrompts {
    // Folders in the order in which they are handed out; a test may list a wrong one before the
    // right one.
    QStringList discs;
    QList<int> asked;

    // Each question uses up one entry. With {"disc 2", ""}, the question for disc 2 gets a folder
    // and the one for disc 3 is ignored; a further one would find the list empty and cancel the
    // import.
    Disc insertDisc(int number, QString& folder) override {
        asked << number;
        if (discs.isEmpty()) return Disc::Cancelled;
        folder = discs.takeFirst();
        return folder.isEmpty() ? Disc::Ignored : Disc::Inserted;
    }
    QStringList refused;
    void refuseDisc(int, const QString& job) override { refused << job; }
    QList<int> ofOtherDeliveries;
    // Always declines, so that the importer has to ask for the same disc again.
    bool takesOtherDelivery(int disc) override {
        ofOtherDeliveries << disc;
        return false;
    }
};

// Changes each occurrence in a CP932 file. The text has to be there, otherwise a test would go on
// with an unchanged medium and prove nothing. A failing QVERIFY leaves only this function; the
// caller runs on, but the test counts as failed.
void replace(const QString& path, const QString& from, const QString& to) {
    QFile file(path);
    QVERIFY(file.open(QIODevice::ReadWrite));
    QString text = Text::fromCp932(file.readAll());
    QVERIFY2(text.contains(from), qPrintable(from));
    // The file is emptied because the new text may be shorter, and the position goes back to the
    // start because reading left it at the end; writing there would put zeros in front of the
    // text.
    file.resize(0);
    file.seek(0);
    file.write(Text::toCp932(text.replace(from, to)));
}

const QString photoFile = "/PHOTO/PHOTO.XML";

// With photos of the same names: of another job by its index, of an earlier delivery by its list.
void makeOtherDisc(const QString& disc, const QString& other, bool isOfJob) {
    // The "/." at the end of the source makes cp copy the contents into the folder just created,
    // not the folder itself.
    QDir().mkpath(other);
    QVERIFY(QProcess::execute("cp", {"-r", disc + "/.", other}) == 0);
    // The two names belong to the two kinds of media, XML for works and TXT for buildings. The
    // first match is enough: one changed name in the list or in the index makes the copy a foreign
    // disc.
    const QStringList files =
        isOfJob ? QStringList{"PHOTO.XML", "PHOTO.TXT"} : QStringList{"INDEX_C.XML", "INDEX.TXT"};
    QDirIterator file(other, files, QDir::Files, QDirIterator::Subdirectories);
    replace(file.next(), isOfJob ? "P0000001" : "○○川護岸工事", isOfJob ? "P0000009" : "△△橋補修工事");
}

} // namespace

// Each test writes a sound medium, damages or divides it, and imports it into the folder "job"
// below a temporary place. It then compares the log, the questions that were asked, the copied
// files and the database Photo.lxg. Most go through import(), which keeps the results in the
// fields; tests of the viewer or of another target folder use an ImportUnit directly.
class ImportUnitTest : public QObject {
    Q_OBJECT

private slots:
    void init() { m_place = std::make_unique<QTemporaryDir>(); }
    void findsDiscs_data();
    void findsDiscs();
    void tellsDiscsApartWhosePhotosHaveTheSameNames_data();
    void tellsDiscsApartWhosePhotosHaveTheSameNames();
    void takesDrawingsFromAnotherDisc_data();
    void takesDrawingsFromAnotherDisc();
    void leavesNothingOfAStoppedImport();
    void asksAgainForADiscThatWasPulledOut();
    void takesPhotosThatWerePartedByHand();
    void tellsThatTheDiskIsFull();
    void takesTheDrawingsOfAMediumWithoutPhotos();
    void namesWhatItLeavesOut_data();
    void namesWhatItLeavesOut();
    void hintsAtOtherMedia_data();
    void hintsAtOtherMedia();
    void readsWhatOthersWrite_data();
    void readsWhatOthersWrite();
    void keepsWhatStandsBeforeAFault_data();
    void keepsWhatStandsBeforeAFault();
    void setsPhotosUpright();
    void namesFilesAsMediaDo_data();
    void namesFilesAsMediaDo();
    void showsTheMediumAsItIs();
    void readsBuildingWorks();
    void readsTheOrdererOfBuildingWorks();
    void readsBuildingWorksOfOthers();
    void readsBuildingTextsOfOthers();
    void namesWhatItLeavesOutOfBuildingWorks();
    void asksForNoDiscWhenTheFirstPhotoIsMissing();
    void refusesBuildingWorksWithoutPhotos();
    void keepsThePeriodOfTheIndexFile();
    void namesWhatIsNoDate();
    void tellsThatManagementFilesAreLost();

private:
    // Doesn't exist until an import creates it. A test that imports twice removes it in between.
    QString folder() const { return m_place->filePath("job"); }
    // What stands in the log; the job is in the folder.
    QString import(const QString& medium, MediaPrompts& user, Progress& progress) {
        // An empty log means that there was nothing to report, not that a job was made; m_isMade
        // tells that. So a cancelled import gives an empty text too, while a medium that isn't
        // recognised gives a text of its own.
        StandardVersion version;
        if (!version.GetVersion(medium)) return "no medium";
        ImportUnit unit(version);
        m_isMade = unit.Import(folder(), progress, user);
        m_read = unit.photos();
        m_hint = unit.hint();
        QStringList lines;
        for (const auto& finding : unit.ErrorLogs())
            lines << finding->ErrMessage;
        return lines.join(u'\n');
    }
    QStringList partPhotos(const QString& medium, const QString& discs);
    // QDir sorts by name, so tests can compare this with a list in a fixed order.
    QStringList photos() const { return QDir(folder() + "/PHOTO/PIC").entryList(QDir::Files); }

    std::unique_ptr<QTemporaryDir> m_place;
    bool m_isMade = false;
    int m_read = 0;
    QString m_hint;
    NoProgress m_nobody;
};

void ImportUnitTest::findsDiscs_data() {
    QTest::addColumn<StandardSettings>("codes");
    QTest::addColumn<bool>("areApart");
    QTest::addColumn<QStringList>("discs"); // %1: where the discs lie
    QTest::addColumn<QList<int>>("asked");
    QTest::addColumn<qsizetype>("photos");
    const StandardSettings works{.IndexC = 20, .Photo = 14}, buildings{.IndexC = 12, .Photo = 7};
    // Each row is made once for works and once for buildings, since the two keep their lists in
    // different files.
    for (const auto& [name, codes] : {std::pair("works", works), std::pair("buildings", buildings)}) {
        // Name and codes are structured bindings, which can't be captured directly before C++20,
        // so they are copied into captures of their own.
        const auto add = [name = name, codes = codes](const char* how, bool areApart,
                                                      const QStringList& discs, const QList<int>& asked,
                                                      qsizetype photos = 3) {
            QTest::addRow("%s, %s", name, how) << codes << areApart << discs << asked << photos;
        };
        // Discs called DISK1 to DISK3 in one folder are found without a question, so no number is
        // expected.
        add("side by side", false, {}, {});
        add("apart", true, {"%1/disc 2", "%1/disc 3"}, {2, 3});
        // The first answer is the folder that holds the discs and not a disc, so number 2 is asked
        // for twice.
        add("the wrong one first", true, {"%1", "%1/disc 2", "%1/disc 3"}, {2, 2, 3});
        // The empty name makes the user go on without disc 3; its photo is missing and two remain.
        add("without the last", true, {"%1/disc 2", ""}, {2, 3}, 2);
        add("of another job first", true, {"%1/other", "%1/disc 2", "%1/disc 3"}, {2, 2, 3});
        add("of an earlier delivery first", true, {"%1/earlier", "%1/disc 2", "%1/disc 3"}, {2, 2, 3});
        add("by the folder above", false, {}, {});
        // The import starts on disc 3, but goes through the discs in order and asks for 1, 2 and
        // then 3 again.
        add("begun with the third", true, {"%1/disc 1", "%1/disc 2", "%1/disc 3"}, {1, 2, 3});
    }
}

void ImportUnitTest::findsDiscs() {
    QFETCH(StandardSettings, codes);
    QFETCH(QStringList, discs);
    SampleDelivery sample;
    // The sample has two photos of its own; with this one there are three, one for each disc.
    sample.addPhotos(1, sample.job.folder() + "/PHOTO/PIC/P0000001.JPG");
    // Files of this size force the export, with the limits set below, to spread the photos over
    // three discs.
    for (const char* name : {"1", "2", "3"})
        QVERIFY(QFile::resize(sample.job.folder() + QString("/PHOTO/PIC/P000000%1.JPG").arg(name), 600'000));
    sample.job.database().execute("UPDATE tPicInfoDra SET DraFileName = 'D0000001.JPG'"); // on two discs
    sample.useStandard(codes);
    // The export opens the database by its path, so the sample has to let go of it first.
    sample.job.close();
    CreateUnit unit;
    unit.DatabaseFile = sample.job.databaseFile();
    unit.SaveFolder = m_place->filePath("media");
    unit.UserDivide = true;
    unit.DiskSize = 1;
    DiscPrompts nothing;
    QVERIFY(unit.Export(m_nobody, nothing));

    QFETCH(bool, areApart);
    const QString name = areApart ? "disc " : "DISK";
    // Names such as "disc 2" keep the importer from finding the neighbours by itself, so that it
    // must ask. In the other rows the new name equals the old one and nothing changes.
    for (int disc = 1; disc <= 3; ++disc)
        QDir().rename(QString("%1/DISK%2").arg(unit.SaveFolder).arg(disc),
                      QString("%1/%2%3").arg(unit.SaveFolder, name).arg(disc));
    User user;
    for (const QString& disc : std::as_const(discs))
        user.discs << QString(disc).replace("%1", unit.SaveFolder);
    // The kind of foreign disc is read from the first answer of the row, "%1/other" or
    // "%1/earlier".
    const bool isOfOthers = discs.value(0).endsWith("other");
    const bool isEarlier = discs.value(0).endsWith("earlier");
    // Both are made from disc 2, so they carry the file names that are wanted next and can't be
    // told by these alone.
    if (isOfOthers || isEarlier)
        makeOtherDisc(unit.SaveFolder + "/disc 2", unit.SaveFolder + (isEarlier ? "/earlier" : "/other"),
                      isEarlier);
    // The row's name decides where the import begins: "works, begun with the third" gives "/disc
    // 3", a name ending in "above" gives the common folder itself, and the others begin with
    // number 1.
    const QByteArrayView how(QTest::currentDataTag());
    const QString begin =
        how.endsWith("above") ? QString() : '/' + name + (how.endsWith("third") ? '3' : '1');
    const QString log = import(unit.SaveFolder + begin, user, m_nobody);
    QTEST(user.asked, "asked");
    // A disc of another job is refused with that job's name, without a choice. One of an earlier
    // delivery is a question to the user, who declines.
    QCOMPARE(user.refused, isOfOthers ? QStringList{"△△橋補修工事"} : QStringList());
    QCOMPARE(user.ofOtherDeliveries, isEarlier ? QList{2} : QList<int>());
    QTEST(photos().size(), "photos");
    // The log has to speak exactly when a photo is missing, and the job is made in either case.
    QCOMPARE(log.isEmpty(), photos().size() == 3);
    QVERIFY(m_isMade);
}

// Each photo on a disc of its own, and all discs have one list.
QStringList ImportUnitTest::partPhotos(const QString& medium, const QString& discs) {
    const QString number = "<メディア番号>";
    QString list = Text::fromCp932(Paths::readFile(medium + photoFile));
    // Gives the n-th photo in the list the disc number n. The search result is raised by one, so
    // that "not found" becomes 0 and ends the loop, and the next search begins behind the last
    // find. With a tag of eight characters at 100, place is 101 and the digit at 101 - 1 + 8 = 108
    // is replaced. The old number must have one digit.
    for (qsizetype disc = 1, place = 0; (place = list.indexOf(number, place) + 1) > 0; ++disc)
        list.replace(place - 1 + number.size(), 1, QString::number(disc));
    Paths::writeFile(medium + photoFile, Text::toCp932(list));
    const QStringList photos = QDir(medium + "/PHOTO/PIC").entryList(QDir::Files);
    QStringList folders;
    // The names come sorted, so the n-th folder keeps the n-th photo and matches the numbers
    // written above. Drawings and index file stay on each copy.
    for (const QString& photo : photos) {
        folders << m_place->filePath(discs.arg(folders.size() + 1));
        // The target mustn't exist yet, or cp would put the medium inside it as a subfolder.
        QProcess::execute("cp", {"-r", medium, folders.last()});
        for (const QString& other : photos)
            if (other != photo) QFile::remove(folders.last() + "/PHOTO/PIC/" + other);
    }
    return folders;
}

void ImportUnitTest::tellsDiscsApartWhosePhotosHaveTheSameNames_data() {
    QTest::addColumn<QString>("discs"); // %1: their number
    QTest::addColumn<QString>("index"); // its number for the disc; none without an index file
    QTest::addColumn<QList<int>>("asked");
    // The importer has to take the photo from the right neighbour although each of them has a file
    // of the wanted name.
    QTest::newRow("side by side") << "DISK%1"
                                  << "%1" << QList<int>();
    QTest::newRow("side by side, without an index file") << "MEDIA%1"
                                                         << "" << QList<int>();
    // The user's list still begins with the disc that the import started from. It is offered as
    // disc 2 and not accepted, so 2 is asked for twice, then 3 once.
    QTest::newRow("apart") << "disc %1"
                           << "%1" << QList{2, 2, 3};
    QTest::newRow("apart, without an index file") << "disc %1"
                                                  << "" << QList{2, 2, 3};
    // Each index file claims to be number 1, so the number in it can't tell the discs apart.
    QTest::newRow("apart, with the same index file") << "disc %1"
                                                     << "1" << QList{2, 2, 3};
}

// The photo of each disc is called P0000001.JPG. Who is asked for the second one goes on too early first.
void ImportUnitTest::tellsDiscsApartWhosePhotosHaveTheSameNames() {
    QFETCH(QString, discs);
    QFETCH(QString, index);
    SampleDelivery sample;
    sample.addPhotos(1, sample.job.folder() + "/PHOTO/PIC/P0000001.JPG");
    const QString medium = sample.deliver({.IndexC = 20, .Photo = 14});
    // From here on all three entries of the list name the same file. The files themselves still
    // have their old names, which partPhotos needs to part them.
    for (const char* name : {"P0000002.JPG", "P0000003.JPG"})
        replace(medium + photoFile, name, "P0000001.JPG");
    User user;
    user.discs = partPhotos(medium, discs);
    for (int disc = 1; disc <= 3; ++disc) {
        const QString folder = user.discs[disc - 1];
        // The disc's own photo gives way to one called P0000001.JPG whose width shows the disc it
        // came from: 100, 200 or 300.
        QVERIFY(QFile::remove(folder + QString("/PHOTO/PIC/P000000%1.JPG").arg(disc)));
        SampleJob::writeJpeg(folder + "/PHOTO/PIC/P0000001.JPG", {100 * disc, 100});
        // The pattern "%1" becomes the disc's number, "1" stays the same on each disc. An empty
        // pattern only clears the number of a file that is removed right after.
        replace(folder + "/INDEX_C.XML", "<メディア番号>1",
                "<メディア番号>" + QString(index).replace("%1", QString::number(disc)));
        replace(folder + "/INDEX_C.XML", "<メディア総枚数>1", "<メディア総枚数>3");
        if (index.isEmpty()) QVERIFY(QFile::remove(folder + "/INDEX_C.XML"));
    }
    import(user.discs.first(), user, m_nobody);
    QTEST(user.asked, "asked");
    QList<int> widths;
    for (const QString& photo : photos())
        widths << QImage(folder() + "/PHOTO/PIC/" + photo).width();
    // Three different widths in the order of the names prove that no photo overwrote another and
    // none was read twice from the same disc.
    QCOMPARE(widths, (QList{100, 200, 300}));
}

void ImportUnitTest::takesDrawingsFromAnotherDisc_data() {
    QTest::addColumn<int>("discOfDrawings");
    QTest::addColumn<bool>("isOneDrive");
    QTest::newRow("side by side, all on the first") << 1 << false;
    QTest::newRow("side by side, all on the last") << 3 << false;
    QTest::newRow("in one drive") << 1 << true;
}

void ImportUnitTest::takesDrawingsFromAnotherDisc() {
    QFETCH(int, discOfDrawings);
    QFETCH(bool, isOneDrive);
    SampleDelivery sample;
    sample.addPhotos(1, sample.job.folder() + "/PHOTO/PIC/P0000001.JPG");
    const QString medium = sample.deliver({.IndexC = 20, .Photo = 14});
    // A single drive whose path stays the same while its contents change. The discs that aren't in
    // it lie on the shelf under their own names.
    struct Drive : MediaPrompts {
        QStringList discs;
        QString drive;
        int inside = 0, asked = 0;
        // Puts the present disc back on the shelf before it moves the wanted one in, as the path
        // can hold only one. With disc 1 inside and 2 wanted, the drive becomes "shelf 1" and
        // "shelf 2" becomes the drive. At the start inside is 0 and there is nothing to put back.
        void insert(int disc) {
            if (inside > 0) QVERIFY(QDir().rename(drive, discs[inside - 1]));
            QVERIFY(QDir().rename(discs[disc - 1], drive));
            inside = disc;
        }
        // The folder is left as it is, because the new disc appears under the same path. Both
        // questions share one counter, and the tenth ends the import, so that a mistake can't ask
        // forever.
        Disc insertDisc(int disc, QString&) override {
            insert(disc);
            return ++asked > 9 ? Disc::Cancelled : Disc::Inserted;
        }
        Missing missingFile(const QString&) override { // the user knows where the drawings are
            insert(1);
            return ++asked > 9 ? Missing::Cancelled : Missing::Retry;
        }
    } user;
    user.discs = partPhotos(medium, isOneDrive ? "shelf %1" : "DISK%1");
    // All copies began with the drawings; now just one disc has them, which needn't be the disc of
    // the photo they belong to.
    for (int disc = 1; disc <= 3; ++disc)
        if (disc != discOfDrawings) QVERIFY(QDir(user.discs[disc - 1] + "/PHOTO/DRA").removeRecursively());
    // The drive has to hold disc 1 before the import starts, for its path doesn't exist until
    // then.
    if (isOneDrive) {
        user.drive = m_place->filePath("drive");
        user.insert(1);
    }
    // Ends an import that goes round in circles: the 10,000th step answers false.
    struct Patient : Progress {
        int steps = 0;
        bool step(double, const QString&, const QString&) override { return ++steps < 10'000; }
    } patient;
    // An empty log shows that the drawings weren't reported as missing on the discs that lack
    // them.
    QCOMPARE(import(isOneDrive ? user.drive : user.discs.first(), user, patient), QString());
    QVERIFY(m_isMade);
    QCOMPARE(photos().size(), 3);
    QCOMPARE(QDir(folder() + "/PHOTO/DRA").entryList(QDir::Files).size(), 2);
}

// The user gives up, at any moment; or no disc is there.
void ImportUnitTest::leavesNothingOfAStoppedImport() {
    SampleDelivery sample;
    const QString medium = sample.deliver({.IndexC = 20, .Photo = 14});
    // Agrees to as many steps as it was given and stops at the next: with 2 it answers true, true,
    // false.
    struct Impatient : Progress {
        int steps = 0;
        bool step(double, const QString&, const QString&) override { return steps-- > 0; }
    };
    for (int steps = 0; !m_isMade; ++steps) {
        Impatient impatient;
        impatient.steps = steps;
        MediaPrompts nobody;
        QCOMPARE(import(medium, nobody, impatient), QString());
        QCOMPARE(QFileInfo::exists(folder()), m_isMade);
    }
    QVERIFY(QDir(folder()).removeRecursively());

    // The list now places the photos on disc 2, and this medium holds neither photos nor drawings,
    // so the importer has to ask. The user has no disc to offer, which cancels the import without
    // a finding.
    replace(medium + photoFile, "<メディア番号>1</メディア番号>", "<メディア番号>2</メディア番号>");
    QDir(medium + "/PHOTO/PIC").removeRecursively();
    QDir(medium + "/PHOTO/DRA").removeRecursively();
    User user;
    QCOMPARE(import(medium, user, m_nobody), QString());
    QVERIFY(!m_isMade);
    QVERIFY(!QFileInfo::exists(folder()));
}

void ImportUnitTest::asksAgainForADiscThatWasPulledOut() {
    SampleDelivery sample;
    sample.addPhotos(300, sample.job.folder() + "/PHOTO/DRA/D0000001.JPG");
    const QString medium = sample.deliver({.IndexC = 20, .Photo = 14});
    // Pulls the disc out in the middle of copying by renaming the photo folder. Only steps whose
    // text speaks of copying photos are counted, since the second condition isn't evaluated for
    // others; the third of them triggers it.
    struct Clumsy : Progress {
        QString medium;
        bool step(double, const QString& what, const QString&) override {
            if (what.startsWith("写真ファイルをコピー") && ++copied == 3)
                QDir().rename(medium + "/PHOTO", medium + "/gone");
            return true;
        }
        int copied = 0;
    } clumsy;
    clumsy.medium = medium;
    // Relies on getting the folder of the medium that is in use, and undoes the renaming there. If
    // that fails it cancels, so the importer can't ask without end.
    struct Sorry : MediaPrompts {
        int asked = 0;
        Disc insertDisc(int, QString& folder) override {
            ++asked;
            return QDir().rename(folder + "/gone", folder + "/PHOTO") ? Disc::Inserted : Disc::Cancelled;
        }
    } user;
    QCOMPARE(import(medium, user, clumsy), QString());
    QCOMPARE(user.asked, 1);
    // The sample's two and the 300 added ones: the photos around the interruption are neither lost
    // nor taken twice.
    QCOMPARE(photos().size(), 302);
}

// All are said to lie on the first disc. The user changes discs when the first of the others is missing.
void ImportUnitTest::takesPhotosThatWerePartedByHand() {
    SampleDelivery sample;
    sample.addPhotos(4, sample.job.folder() + "/PHOTO/PIC/P0000001.JPG");
    const QString medium = sample.deliver({.IndexC = 20, .Photo = 14});
    // Swaps the media at the first missing file and lets the importer try again; later ones are
    // ignored. Only the first line of each message is kept, as it names the file.
    struct Changes : MediaPrompts {
        QString drive, other;
        QStringList told;
        Missing missingFile(const QString& message) override {
            told << message.section(u'\n', 0, 0);
            if (told.size() > 1) return Missing::Ignore;
            QDir().rename(drive, drive + " 1");
            return QDir().rename(other, drive) ? Missing::Retry : Missing::Cancelled;
        }
    } user;
    user.drive = medium;
    user.other = m_place->filePath("2");
    QCOMPARE(QProcess::execute("cp", {"-r", medium, user.other}), 0);
    // Of the six photos, the first medium keeps 1, 3 and 5 and the second one 2 and 4. Number 6 is
    // on neither.
    for (const char* name : {"2", "4", "6"})
        QVERIFY(QFile::remove(medium + QString("/PHOTO/PIC/P000000%1.JPG").arg(name)));
    for (const char* name : {"1", "3", "5", "6"})
        QVERIFY(QFile::remove(user.other + QString("/PHOTO/PIC/P000000%1.JPG").arg(name)));
    // Both media are seen under the same path in turn, so the messages for 2 and for 6 differ only
    // in the number.
    const QString missing = "ファイル '" + medium + "/PHOTO/PIC/P000000%1.JPG' が見つかりません。";
    QCOMPARE(import(medium, user, m_nobody), missing.arg(6));
    // No question comes for 3 and 5, although the medium that is in the drive after the change
    // lacks them.
    QCOMPARE(user.told, (QStringList{missing.arg(2), missing.arg(6)}));
    QCOMPARE(photos().size(), 5);

    // Copies that lie side by side need no changes.
    QVERIFY(QDir(folder()).removeRecursively());
    // The entry in the list makes the next missing file look like the second one, so it is ignored
    // at once and nothing is swapped. A size of 2 at the end thus means a single question.
    user.told = QStringList("");
    // After the swap the second medium lies under the path of the first, and the first one has "
    // 1" behind its name. They become DISK2 and DISK1 accordingly.
    QVERIFY(QDir().rename(medium, m_place->filePath("DISK2")));
    QVERIFY(QDir().rename(medium + " 1", m_place->filePath("DISK1")));
    QVERIFY(import(m_place->path(), user, m_nobody).endsWith("P0000006.JPG' が見つかりません。"));
    QCOMPARE(user.told.size(), 2);
    QCOMPARE(photos().size(), 5);
}

void ImportUnitTest::tellsThatTheDiskIsFull() {
    const DiscImage disk(DiscImage::ExFat, 12);
    // A system that can't provide such a disk skips the test; it doesn't count as failed.
    if (!disk.fault().isEmpty()) QSKIP(qPrintable("no disc here: " + disk.fault()));
    SampleDelivery sample;
    // Thirty more photos are too much for the small disk, so the space runs out during the import.
    sample.addPhotos(30, sample.job.folder() + "/PHOTO/PIC/P0000001.JPG");
    StandardVersion version;
    QVERIFY(version.GetVersion(sample.deliver({.IndexC = 20, .Photo = 14})));
    ImportUnit unit(version);
    MediaPrompts nobody;
    QVERIFY(!unit.Import(disk.folder() + "/job", m_nobody, nobody));
    // A single finding is expected for the whole failure, not one for each file that no longer
    // fits. Item() counts from 1.
    QCOMPARE(unit.ErrorLogs().Count(), 1);
    const QString message = unit.ErrorLogs().Item(1)->ErrMessage;
    QVERIFY2(message.startsWith("ディスクの空き容量が足りません。"), qPrintable(message));
    // The half-filled job has to go again, or it would keep the disk full.
    QVERIFY(!QFileInfo::exists(disk.folder() + "/job"));
}

void ImportUnitTest::takesTheDrawingsOfAMediumWithoutPhotos() {
    SampleDelivery sample;
    const QString medium = sample.deliver({.IndexC = 20, .Photo = 14});
    QVERIFY(QDir(medium + "/PHOTO/PIC").removeRecursively());
    MediaPrompts nobody;
    const QString log = import(medium, nobody, m_nobody);
    // The list names two photos whose folder is gone. Each is reported, and the drawings are taken
    // nonetheless.
    QCOMPARE(log.count("は読み込みませんでした。"), 2);
    QCOMPARE(QDir(folder() + "/PHOTO/DRA").entryList(QDir::Files).size(), 2);
}

void ImportUnitTest::namesWhatItLeavesOut_data() {
    QTest::addColumn<Change>("change");
    QTest::addColumn<QString>("log"); // holds this
    QTest::addColumn<QStringList>("photos");
    const QStringList both{"P0000001.JPG", "P0000002.JPG"}, second{"P0000002.JPG"};
    // Puts a link in place of something on the medium. For PIC it leads to the folder above the
    // medium, for other names to a file beside the medium, which an import must not read.
    const auto links = [](const char* name) {
        return Change([name](const QString& medium) {
            QFile secret(medium + "/../secret.JPG");
            QVERIFY(secret.open(QIODevice::WriteOnly));
            const QString path = medium + "/PHOTO/" + name;
            // remove() only deletes files, so a failure means that the path is a folder.
            if (!QFile::remove(path)) QVERIFY(QDir(path).removeRecursively());
            QVERIFY(QFile::link(name == std::string("PIC") ? medium + "/.." : secret.fileName(), path));
        });
    };
    const auto changes = [](const char* from, const char* to) {
        return Change([=](const QString& medium) { replace(medium + photoFile, from, to); });
    };

    QTest::newRow("a photo is missing")
        << Change([](const QString& medium) { QFile::remove(medium + "/PHOTO/PIC/P0000001.JPG"); })
        << "/PIC/P0000001.JPG' が見つかりません。" << second;
    QTest::newRow("a link to the reader's own file")
        << links("PIC/P0000001.JPG") << "P0000001.JPG' が見つかりません。" << second;
    // With the whole folder replaced by a link no photo may be read through it, so the list of
    // photos is empty.
    QTest::newRow("a folder that leads elsewhere")
        << links("PIC") << "P0000002.JPG' は読み込みませんでした。" << QStringList();
    // Opening a pipe for reading waits until somebody writes to it. It has to be recognised before
    // it is opened, or the import would hang.
    QTest::newRow("a pipe for a photo") << Change([](const QString& medium) {
        const QString path = medium + "/PHOTO/PIC/P0000001.JPG";
        QFile::remove(path);
        QCOMPARE(mkfifo(path.toUtf8().constData(), 0600), 0);
    }) << "P0000001.JPG' が見つかりません。"
                                        << second;
    // Opening for writing empties the photo. What is written looks like the start of a HEIC file,
    // so the format must be told by the contents, as the name still ends in JPG.
    QTest::newRow("a phone's photo") << Change([](const QString& medium) {
        QFile photo(medium + "/PHOTO/PIC/P0000001.JPG");
        QVERIFY(photo.open(QFile::WriteOnly) && photo.write(QByteArray(4, '\0') + "ftypheic") > 0);
    }) << "P0000001.JPG' を読み込めませんでした。HEIC 形式です。"
                                     << second;
    // File and list get the new name together, so the photo is found and the refusal is about its
    // kind.
    QTest::newRow("a photo that is none") << Change([](const QString& medium) {
        replace(medium + photoFile, "P0000001.JPG", "P0000001.SVG");
        QVERIFY(QFile::remove(medium + "/PHOTO/PIC/P0000001.JPG"));
        Paths::writeFile(medium + "/PHOTO/PIC/P0000001.SVG", "<svg xmlns=\"http://www.w3.org/2000/svg\"/>");
    }) << "P0000001.SVG' を読み込めませんでした。"
                                          << second;
    // Contents that are no picture at all don't keep a JPG file out, and aren't reported.
    QTest::newRow("a damaged photo") << Change([](const QString& medium) {
        Paths::writeFile(medium + "/PHOTO/PIC/P0000001.JPG", QByteArray(4096, '\0'));
    }) << "" << both;
    QTest::newRow("a link for the photo file")
        << links("PHOTO.XML") << "'PHOTO/PHOTO.XML' はリンクか、通常のファイルではないため" << QStringList();
    QTest::newRow("a name outside") << changes(">P0000001.JPG<", ">../../../secret.JPG<")
                                    << "secret.JPG' が見つかりません。" << second;
    // The second photo gets another number and stays; only the change is reported.
    QTest::newRow("a serial number twice")
        << changes("<シリアル番号>2<", "<シリアル番号>1<") << "番号を変更しました。\nP0000002.JPG" << both;
    QTest::newRow("a serial number of eight digits") << changes("<シリアル番号>2<", "<シリアル番号>10000001<")
                                                     << "番号を変更しました。\nP0000002.JPG" << both;
    QTest::newRow("no disc number") << changes("<メディア番号>1<", "<メディア番号><") << "" << both;
    // Some systems show the names of a disc like this. The import must find them regardless of
    // case and must not pass the write protection on to its copies.
    QTest::newRow("as a drive shows a plain disc: in lower case, and read-only")
        << Change([](const QString& medium) {
               // What lies deeper comes first: once PHOTO is renamed, the paths of what it holds
               // would no longer be right. Only the last part of a path changes, as in
               // PHOTO/PIC/p0000001.jpg.
               for (const char* path : {"PHOTO/PIC/P0000001.JPG", "PHOTO/PIC/P0000002.JPG",
                                        "PHOTO/DRA/D0000001.JPG", "PHOTO/DRA/D0000002.JPG", "PHOTO/PHOTO.XML",
                                        "PHOTO/PIC", "PHOTO/DRA", "PHOTO", "INDEX_C.XML"}) {
                   const QString from = medium + '/' + path, to = from.section('/', 0, -2) + '/' +
                                                                  QString(path).section('/', -1).toLower();
                   QVERIFY(QFile::rename(from, to));
                   // Only files lose the right to be written. A folder without it would stop the
                   // renaming of its contents and the cleaning up.
                   if (QFileInfo(to).isFile()) QVERIFY(QFile::setPermissions(to, QFile::ReadOwner));
               }
           })
        << "" << both;
    // The entry of the first photo ends before the cut and is kept, the second one is lost.
    QTest::newRow("a cut photo file")
        << Change([](const QString& medium) { QFile::resize(medium + photoFile, 1500); })
        << "PHOTO.XML の 51 行目に誤りがあるため" << QStringList{"P0000001.JPG"};
    // Damage in the index file costs no photos.
    QTest::newRow("a cut index file")
        << Change([](const QString& medium) { QFile::resize(medium + "/INDEX_C.XML", 1000); })
        << "INDEX_C.XML の 31 行目に誤りがあるため" << both;
    QTest::newRow("a photo that isn't in the photo file") << Change([](const QString& medium) {
        QVERIFY(QFile::copy(medium + "/PHOTO/PIC/P0000001.JPG", medium + "/PHOTO/PIC/P0000003.JPG"));
    }) << "情報が見つからないため、読み込みませんでした。\nPIC/P0000003.JPG"
                                                          << both;
    QTest::newRow("the photo file in the wrong place")
        << Change([](const QString& medium) { QFile::rename(medium + photoFile, medium + "/PHOTO.XML"); })
        << "「PHOTO」フォルダに入っていないため" << QStringList();
    QTest::newRow("an element that no standard has")
        << changes("</写真情報>", "<天気>晴</天気><空></空></写真情報>")
        << "要領・基準(案)にないため、読み込みませんでした。\n天気" << both;
    // Each entity repeats the one before it ten times, so d stands for a thousand times a; more
    // levels would fill any memory. The comment opened at the end swallows the real contents of
    // the file. The fault has to be named, and no photo is read.
    QTest::newRow("entities within entities")
        << changes(
               "<!DOCTYPE photodata SYSTEM \"PHOTO05.DTD\" >",
               "<!DOCTYPE photodata SYSTEM \"PHOTO05.DTD\" [<!ENTITY a \"aaaaaaaaaaaaaaaaaaaa\"><!ENTITY b "
               "\"&a;&a;&a;&a;&a;&a;&a;&a;&a;&a;\"><!ENTITY c \"&b;&b;&b;&b;&b;&b;&b;&b;&b;&b;\"><!ENTITY d "
               "\"&c;&c;&c;&c;&c;&c;&c;&c;&c;&c;\">]><photodata>&d;</photodata><!--")
        << "PHOTO.XML の" << QStringList();
    // The title is cut to what the standard allows and the cut is reported; the photo isn't
    // refused for it.
    QTest::newRow("a long title") << Change([](const QString& medium) {
        replace(medium + photoFile, "着手前", QString(200, u'長'));
    }) << "途中まで読み込みました。\nP0000001.JPG の写真タイトル"
                                  << both;
}

void ImportUnitTest::namesWhatItLeavesOut() {
    QFETCH(Change, change);
    QFETCH(QString, log);
    SampleDelivery sample;
    const QString medium = sample.deliver({.IndexC = 20, .Photo = 14});
    change(medium);
    MediaPrompts nobody;
    const QString found = import(medium, nobody, m_nobody);
    // Any text contains the empty one, so the second condition is what makes a row without an
    // expected message demand an empty log.
    QVERIFY2(found.contains(log) && found.isEmpty() == log.isEmpty(), qPrintable(found));
    // None of these faults may stop the import as a whole, not even those that leave no photo.
    QVERIFY(m_isMade);
    QTEST(photos(), "photos");
    QCOMPARE(m_read, photos().size());
    // The copies have to be writable, also when the files on the medium were read-only.
    for (const QString& photo : photos())
        QVERIFY(QFile::permissions(folder() + "/PHOTO/PIC/" + photo) & QFile::WriteOwner);
}

void ImportUnitTest::hintsAtOtherMedia_data() {
    QTest::addColumn<QString>("disc"); // of the photos
    QTest::addColumn<QString>("count");
    QTest::addColumn<QString>("hint"); // begins so
    QTest::newRow("the only one") << "1"
                                  << "1"
                                  << "";
    QTest::newRow("the first of three")
        << "1"
        << "3"
        << "提出データのメディアは全部で 3 枚ですが、読み込んだ写真は 1 枚目まで";
    // The number of discs is the same as in a complete delivery, but the photos come from disc 2
    // alone, so the user is told about the one before it.
    QTest::newRow("behind a disc of documents")
        << "2"
        << "2"
        << "提出データのメディアは全部で 2 枚ですが、読み込んだ写真は 2 枚目の";
}

// Nothing is missing.
void ImportUnitTest::hintsAtOtherMedia() {
    QFETCH(QString, disc);
    QFETCH(QString, count);
    QFETCH(QString, hint);
    SampleDelivery sample;
    const QString medium = sample.deliver({.IndexC = 20, .Photo = 14});
    // Photo file and index file have to name the same disc, otherwise the importer would look for
    // another one.
    for (const QString& file : {photoFile, QString("/INDEX_C.XML")})
        replace(medium + file, "<メディア番号>1", "<メディア番号>" + disc);
    replace(medium + "/INDEX_C.XML", "<メディア総枚数>1", "<メディア総枚数>" + count);
    MediaPrompts nobody;
    // The hint is kept apart from the log: the import went well, and there may just be more to
    // read.
    QCOMPARE(import(medium, nobody, m_nobody), QString());
    QCOMPARE(m_hint.left(hint.size()), hint);
    // With an empty expectation the line above compares nothing with nothing, so this one checks
    // that there really is no hint.
    QCOMPARE(m_hint.isEmpty(), hint.isEmpty());
}

void ImportUnitTest::readsWhatOthersWrite_data() {
    QTest::addColumn<StandardSettings>("codes");
    QTest::addColumn<QString>("file");
    QTest::addColumn<QString>("from");
    QTest::addColumn<QString>("to");
    QTest::addColumn<QString>("query");
    QTest::addColumn<QString>("text");
    const StandardSettings latest{.IndexC = 20, .Photo = 14}, older{.IndexC = 6, .Photo = 9};
    const QString index = "/INDEX_C.XML";
    // Kinds and methods of work are matched by their position. The empty kind keeps the first
    // place beside 張ブロック, and 土工 comes second without a method. Dropping it would join 土工 to the
    // wrong method.
    QTest::newRow("an empty text takes a place among the kinds of works")
        << latest << index << "<工種>護岸工</工種>"
        << "<工種></工種><工種>土工</工種>"
        << "SELECT group_concat(ifnull(Kosyu, '') || '/' || ifnull(Koho, '')) FROM tManageKosyu"
        << "/張ブロック,土工/";
    // Here the empty code is skipped, so the first real code still gets the first address. The
    // second one has none.
    QTest::newRow("but none among addresses")
        << latest << index << "<住所コード>13101</住所コード>"
        << "<住所コード></住所コード><住所コード>13101</住所コード><住所コード>13102</住所コード>"
        << "SELECT group_concat(AddrCode || '/' || ifnull(Addr, '')) FROM tManageAddr"
        << "13101/東京都千代田区,13102/";
    QTest::newRow("two names of a route")
        << latest << index << "<対象水系路線名>○○川</対象水系路線名>"
        << "<対象水系路線名>○○川</対象水系路線名><対象水系路線名>△△川</対象水系路線名>"
        << "SELECT group_concat(ID || Rosen) FROM tManageRosen"
        << "1○○川,2△△川";
    QTest::newRow("a date of another form") << latest << index << "2008-04-01"
                                            << "2008/4/1"
                                            << "SELECT KojiBegin FROM tManageInfo"
                                            << "20080401";
    // Year 20 of Heisei is 1988 + 20 = 2008; the database holds the date as eight digits in either
    // case.
    QTest::newRow("a date of an era") << latest << index << "2008-04-01"
                                      << "平成20年4月1日"
                                      << "SELECT KojiBegin FROM tManageInfo"
                                      << "20080401";
    QTest::newRow("a mark of the maker") << latest << index << "</constdata>"
                                         << "<ソフトメーカ用TAG>他社</ソフトメーカ用TAG></constdata>"
                                         << "SELECT SoftMakerTag FROM tManageSoft"
                                         << "他社";
    QTest::newRow("a registration number")
        << older << index << "<工事分野>"
        << "<工事実績システム登録番号>123</工事実績システム登録番号><工事分野>"
        << "SELECT GyomuNo FROM tManageInfo"
        << "123";
    QTest::newRow("a photo to be submitted") << older << photoFile << "</写真情報>"
                                             << "<提出頻度写真>1</提出頻度写真></写真情報>"
                                             << "SELECT PresentFlags FROM tPicInfo"
                                             << "1";
    // The missing level isn't filled and the others don't move up: the folders keep the levels 2
    // to 5.
    QTest::newRow("a photo without a class") << latest << photoFile << "<写真-大分類>工事</写真-大分類>"
                                             << "<写真-大分類></写真-大分類>"
                                             << "SELECT group_concat(Namae || Level) FROM tPicInfoFolder"
                                             << "出来形管理写真2,護岸工3,法覆護岸工4,張工5";
    QTest::newRow("a photo without a kind") << latest << photoFile << "<種別>法覆護岸工</種別>"
                                            << "<種別></種別>"
                                            << "SELECT group_concat(Namae || Level) FROM tPicInfoFolder"
                                            << "工事1,出来形管理写真2,護岸工3,張工5";
    // Line breaks and blanks alone count as empty, so the result equals that of the row with an
    // empty element.
    QTest::newRow("elements laid out over lines") << older << photoFile << "<写真-大分類>工事</写真-大分類>"
                                                  << "<写真-大分類>\r\n  </写真-大分類>"
                                                  << "SELECT group_concat(Namae || Level) FROM tPicInfoFolder"
                                                  << "出来形管理写真2,護岸工3,法覆護岸工4,張工5";
    QTest::newRow("a name between line breaks") << latest << index << "<工事名称>○○川護岸工事"
                                                << "<工事名称>\r\n  ○○川護岸工事\r\n"
                                                << "SELECT KojiName FROM tManageInfo"
                                                << "○○川護岸工事";
    QTest::newRow("a file name between line breaks")
        << latest << photoFile << "<写真ファイル名>P0000001.JPG</写真ファイル名>"
        << "<写真ファイル名>\r\n  P0000001.JPG\r\n</写真ファイル名>"
        << "SELECT PicFileOrg FROM tPicInfo"
        << "P0000001.JPG";
    // The edition is unknown, but number, name and period are still read, and the log says that
    // the rest wasn't.
    QTest::newRow("an index file of an edition to come")
        << latest << index << "INDE_C04.DTD"
        << "INDE_C99.DTD"
        << "SELECT KojiNo || KojiName || KojiBegin || KojiEnd FROM tManageInfo"
        << "0812345678○○川護岸工事2008040120250331";
}

void ImportUnitTest::readsWhatOthersWrite() {
    QFETCH(StandardSettings, codes);
    QFETCH(QString, file);
    QFETCH(QString, from);
    QFETCH(QString, to);
    QFETCH(QString, query);
    SampleDelivery sample;
    const QString medium = sample.deliver(codes);
    replace(medium + file, from, to);
    MediaPrompts nobody;
    const QString log = import(medium, nobody, m_nobody);
    // Only the row with the unknown edition puts in a text that begins with "INDE_", so it alone
    // expects a message.
    QCOMPARE(log, to.startsWith("INDE_") ? "INDEX_C.XML の要領・基準(案)には対応していないため、番号、名称、"
                                           "期間のほかは読み込めませんでした。"
                                         : "");
    // The job's database is queried directly, since the forms of writing differ only in what
    // arrives there.
    QTEST(Database::open(folder() + "/Photo.lxg").text(query), "text");
}

void ImportUnitTest::keepsWhatStandsBeforeAFault_data() {
    QTest::addColumn<QString>("damaged");
    QTest::addColumn<QString>("orderer");
    // This element stands behind the orderer, so the orderer is kept. The element of the second
    // row stands before it, so the orderer stays empty.
    QTest::newRow("in the last group") << "<請負者名>"
                                       << "国土交通省";
    QTest::newRow("in the group with the name") << "<工事内容>"
                                                << "";
}

void ImportUnitTest::keepsWhatStandsBeforeAFault() {
    QFETCH(QString, damaged);
    SampleDelivery sample;
    const QString medium = sample.deliver({.IndexC = 20, .Photo = 14});
    // An ampersand that begins no entity isn't allowed in XML, so the parser stops at this place.
    replace(medium + "/INDEX_C.XML", damaged, damaged + "A&B");
    MediaPrompts nobody;
    const QString log = import(medium, nobody, m_nobody);
    QVERIFY2(log.startsWith("INDEX_C.XML の"), qPrintable(log));
    const Database job = Database::open(folder() + "/Photo.lxg");
    // Number, name and start of the period stand before both faults and have to survive, even
    // where the fault lies in the same group.
    QCOMPARE(job.text("SELECT KojiNo || KojiName || KojiBegin FROM tManageInfo"),
             "0812345678○○川護岸工事20080401");
    QTEST(job.text("SELECT ifnull(OrderName1, '') FROM tManageInfo"), "orderer");
}

void ImportUnitTest::setsPhotosUpright() {
    SampleDelivery sample;
    const QString medium = sample.deliver({.IndexC = 20, .Photo = 14});
    // The first photo stays as it is and the second one is marked, which gives "0,1" below.
    setHeldUpright(medium + "/PHOTO/PIC/P0000002.JPG");
    setHeldUpright(medium + "/PHOTO/DRA/D0000001.JPG"); // has no turn of its own
    MediaPrompts nobody;
    QCOMPARE(import(medium, nobody, m_nobody), QString());
    QCOMPARE(Database::open(folder() + "/Photo.lxg").text("SELECT group_concat(PicFileRotate) FROM tPicInfo"),
             "0,1");
}

// They go onto the next medium under these names.
void ImportUnitTest::namesFilesAsMediaDo_data() {
    QTest::addColumn<QString>("name");
    QTest::newRow("small letters") << "P0000001.jpg";
    QTest::newRow("a long extension") << "P0000001.JPEG";
    QTest::newRow("a phone's photo, already converted") << "P0000001.HEIC";
}

void ImportUnitTest::namesFilesAsMediaDo() {
    QFETCH(QString, name);
    SampleDelivery sample;
    const QString medium = sample.deliver({.IndexC = 20, .Photo = 14});
    // List and file get the same name, so that the photo is found. Only the name differs; the
    // contents are still a JPEG, which is why the row with HEIC is accepted here.
    replace(medium + "/PHOTO/PHOTO.XML", "P0000001.JPG", name);
    QVERIFY(QFile::rename(medium + "/PHOTO/PIC/P0000001.JPG", medium + "/PHOTO/PIC/" + name));
    MediaPrompts nobody;
    QCOMPARE(import(medium, nobody, m_nobody), QString());
    QCOMPARE(Database::open(folder() + "/Photo.lxg").text("SELECT PicFileName FROM tPicInfo"),
             "P0000001.JPG");
    QVERIFY(QFile::exists(folder() + "/PHOTO/PIC/P0000001.JPG"));
}

// The viewer's database.
void ImportUnitTest::showsTheMediumAsItIs() {
    SampleDelivery sample;
    // One of the two photos is marked for submission, which the counts of the folders have to
    // show.
    sample.job.database().execute("UPDATE tPicInfo SET PresentFlags = '1' WHERE PicInfoID = 2");
    const QString medium = sample.deliver({.IndexC = 22, .Photo = 14});
    StandardVersion version;
    QVERIFY(version.GetVersion(medium));
    ImportUnit unit(version);
    MediaPrompts nobody;
    const QString file = m_place->filePath("picinfo.pvw");
    QVERIFY(unit.ImportForViewer(file, m_nobody, nobody));
    QCOMPARE(unit.ErrorLogs().Count(), 0);

    const Database database = Database::open(file);
    const auto text = [&database](const char* column, const char* table) {
        return database.text(QString("SELECT %1 FROM %2").arg(column, table));
    };
    // For display the viewer's database holds the year and the date written out in Japanese,
    // beside the plain values that the next line checks.
    QCOMPARE(text("RsvOrderNendoJS || RsvBeginDateJS", "tManageInfo"), "平成20年度2008年04月01日");
    QCOMPARE(text("KojiNendo || KojiBegin", "tManageInfo"), "200820080401");
    // The original name includes the folder on the medium, and the last digit is the number of the
    // disc.
    QCOMPARE(text("PicFileName || PicFileOrg || MediaNo", "tPicInfo"), "P0000001.JPGPIC/P0000001.JPG1");
    QCOMPARE(text("PicFileTitle || ifnull(PicFileTitleRTF, '')", "tPicInfo"), "着手前");
    // The deepest folder comes first. Its five counts are 2, 2, 1, 2 and 1; the third is the one
    // photo that was marked for submission.
    QCOMPARE(database.text("SELECT picnum || picnumdaihyo || picnumpresent || picnum1 || picnum2 "
                           "FROM tPicInfoFolder ORDER BY Level DESC"),
             "22121");
    // An existing database is neither extended nor overwritten.
    QVERIFY(!ImportUnit(version).ImportForViewer(file, m_nobody, nobody)); // it is there already
}

// One of the drawings claims to be far larger than any memory.
void ImportUnitTest::readsBuildingWorks() {
    SampleDelivery sample;
    sample.useStandard({.IndexC = 12, .Photo = 7});
    sample.job.close();
    CreateUnit unit;
    unit.DatabaseFile = sample.job.databaseFile();
    unit.SaveFolder = m_place->filePath("medium");
    DiscPrompts nothing;
    QVERIFY(unit.Export(m_nobody, nothing));
    QFile bitmap(unit.SaveFolder + "/○○川護岸工事/工事/P0000001.BMP");
    QVERIFY(bitmap.open(QIODevice::ReadWrite));
    // Width and height are four bytes each, lowest byte first: 60 ea 00 00 is 0xEA60, or 60,000.
    // The file stays small while its header promises 3.6 billion pixels, so the header has to be
    // checked before memory is taken.
    bitmap.seek(18); // width and height
    bitmap.write(QByteArray::fromHex("60ea000060ea0000"));
    bitmap.close();

    MediaPrompts nobody;
    const QString log = import(unit.SaveFolder, nobody, m_nobody);
    QVERIFY(m_isMade);
    // One finding, for this drawing alone; both photos are still read.
    QVERIFY2(log.startsWith("ファイル '工事/P0000001.BMP' を読み込めませんでした。") && !log.contains(u'\n'),
             qPrintable(log));
    QCOMPARE(photos().size(), 2);

    const QString works = unit.SaveFolder + "/○○川護岸工事";
    // The wave dash in the list is another character than the one in the folder's name below,
    // though they look alike. The importer must treat them as equal, or it would miss all that
    // lies in that folder.
    replace(works + "/PHOTO.TXT", "\\工事\\", "\\1～3階\\");
    QVERIFY(QFile::rename(works + "/工事", works + "/1〜3階")); // as other systems write it

    StandardVersion version;
    QVERIFY(version.GetVersion(unit.SaveFolder));
    const QString file = m_place->filePath("picinfo.pvw");
    QVERIFY(ImportUnit(version).ImportForViewer(file, m_nobody, nobody));
    // The path is stored with the character of the list, not that of the file system.
    QCOMPARE(Database::open(file).text("SELECT PicFileName || PicFileOrg || DraFileName FROM tPicInfo "
                                       "JOIN tPicInfoDra USING (PicInfoID) ORDER BY PicInfoID"),
             "P0000001.JPG1～3階/P0000001.JPGP0000001.BMP");

    // Without the list the importer has to go through the folders itself, which makes the two
    // links below matter.
    QVERIFY(QFile::remove(works + "/PHOTO.TXT")); // which others don't write
    // Leads out of the medium to a file that isn't part of the delivery, so it may only be
    // reported.
    QVERIFY(QFile::link("/etc/passwd", works + "/1〜3階/P0000003.JPG"));
    // Leads back to the folder above it. Whoever follows it while searching gets into the same
    // folders again and again.
    QVERIFY(QFile::link("..", works + "/1〜3階/輪"));
    ImportUnit withoutList(version);
    QVERIFY(withoutList.ImportForViewer(m_place->filePath("other.pvw"), m_nobody, nobody));
    QCOMPARE(withoutList.ErrorLogs().Count(), 2);
    QVERIFY(withoutList.ErrorLogs().Item(1)->ErrMessage.startsWith("'1〜3階/P0000003.JPG' はリンクか"));
}

// Our list of codes may mean another one.
void ImportUnitTest::readsTheOrdererOfBuildingWorks() {
    SampleDelivery sample;
    // The code names an orderer that the list of codes knows, while the text file will name
    // different ones.
    sample.job.database().execute("UPDATE tManageInfo SET OrderCode = '10301002'");
    sample.useStandard({.IndexC = 12, .Photo = 7});
    sample.job.close();
    CreateUnit unit;
    unit.DatabaseFile = sample.job.databaseFile();
    unit.SaveFolder = m_place->filePath("medium");
    DiscPrompts nothing;
    QVERIFY(unit.Export(m_nobody, nothing));
    const QString index = unit.SaveFolder + "/○○川護岸工事/INDEX.TXT",
                  line = "発注者名　　\t関東地方整備局　○○事務所\r\n";
    // Imports the medium as it stands at the moment and removes the job, so that the next call
    // finds the folder free.
    const auto read = [&] {
        MediaPrompts nobody;
        import(unit.SaveFolder, nobody, m_nobody);
        const QString orderer = Database::open(folder() + "/Photo.lxg")
                                    .text("SELECT OrderCode || '/' || OrderName1 || '/' || "
                                          "ifnull(OrderName3, '') || '/' || GyomuOrderName FROM tManageInfo");
        QDir(folder()).removeRecursively();
        return orderer;
    };
    // The name in the file doesn't fit the code, so the file is believed: its whole text becomes
    // the first name and the third stays empty.
    QCOMPARE(read(), "10301002/関東地方整備局　○○事務所//関東地方整備局　○○事務所");
    const QString known = "内閣府/北部国道事務所/内閣府沖縄総合事務局北部国道事務所";
    // Now the name is the one that the code stands for, so it can be divided into its parts. The
    // wide space in it isn't part of the comparison.
    replace(index, line, "発注者名\t内閣府沖縄総合事務局　北部国道事務所\r\n");
    QCOMPARE(read().remove(u'　'), "10301002/" + known);
    replace(index, "発注者名\t内閣府沖縄総合事務局　北部国道事務所\r\n", "");
    // Without a name in the file the code alone supplies it.
    QCOMPARE(read(), "10301002/" + known);
}

// An empty folder with a point in its name lies on the second disc only; a photo lies beside the lists.
void ImportUnitTest::readsBuildingWorksOfOthers() {
    const QString first = m_place->filePath("DISK1/工事"), second = m_place->filePath("DISK2/工事");
    const SampleDelivery sample;
    const QString photo = sample.job.folder() + "/PHOTO/PIC/P0000001.JPG";
    // "No.1 橋脚" has a point like a file name with an extension, so only a look at the disc can
    // tell that it is a folder.
    QVERIFY(QDir().mkpath(first + "/01 基礎") && QDir().mkpath(second + "/02 躯体/No.1 橋脚"));
    QVERIFY(QFile::copy(photo, first + "/外観.JPG") && QFile::copy(photo, first + "/01 基礎/a.JPG"));
    QVERIFY(QFile::copy(photo, second + "/02 躯体/b.JPG"));
    QFile list(first + "/PHOTO.TXT");
    QVERIFY(list.open(QIODevice::WriteOnly));
    // The list also names itself, a photo outside the folders, and a folder without contents. None
    // of these may lead to a finding.
    list.write(Text::toCp932(u"\\PHOTO.TXT\r\n\\外観.JPG\r\n\\01 基礎\\a.JPG\r\n\\02 躯体\\b.JPG\r\n"
                             "\\02 躯体\\No.1 橋脚\r\n"));
    list.close();

    User user;
    QCOMPARE(import(m_place->filePath("DISK1"), user, m_nobody), QString());
    // Photos of the second disc are wanted, but it lies beside the first as DISK2, so nobody has
    // to be asked.
    QCOMPARE(user.asked, QList<int>());
    QCOMPARE(photos().size(), 3);
    const Database job = Database::open(folder() + "/Photo.lxg");
    QCOMPARE(job.text("SELECT group_concat(Namae) FROM tPicInfoFolder"), "01 基礎,02 躯体,No.1 橋脚");
    // The photo beside the lists belongs to no folder, which is stored as 0, and gets its file
    // name without the extension as its title.
    QCOMPARE(job.text("SELECT group_concat(PicFileTitle) FROM tPicInfo WHERE FolderID = 0"), "外観");
}

// Saved by an editor of today, on a Mac, with labels of their maker.
void ImportUnitTest::readsBuildingTextsOfOthers() {
    // The folder's name is written in parts, ガ as カ with a separate mark, while the list below
    // writes it as one character. Both have to be matched.
    const QString works = m_place->filePath("庁舎"),
                  folder = works + '/' + QString("ガラス").normalized(QString::NormalizationForm_D);
    QVERIFY(QDir().mkpath(folder));
    SampleJob::writeJpeg(folder + "/P0000001.JPG");
    // Writes the bytes as they are, here UTF-8 without conversion, whereas the other tests write
    // CP932.
    const auto write = [](const QString& path, const QByteArray& text) {
        QFile file(path);
        QVERIFY(file.open(QIODevice::WriteOnly) && file.write(text) > 0);
    };
    write(works + "/写真一覧.TXT", "\\ガラス\\P0000001.JPG\r\n");
    // Labels end at a comma or at the line's end, and a value may go on in the next line. Only the
    // first comma divides, so "市庁舎,別館" stays whole.
    write(works + "/工事情報.TXT",
          "工事名称,市庁舎,別館\r\n工事場所,東京都\r\n千代田区\r\n"
          "発注者名\r\n○○市,総務部\r\n工期開始日,平成20年4月1日\r\n工期終了日,200903\r\n");
    // Only the first tab divides label and value. The line with 幅 begins with no known label, so
    // it is added to the description before it.
    write(folder + "/P0000001.TXT",
          "写真タイトル\t着手前\r\n撮影者\t山田\r\n説明文\t高さ\t100\r\n幅,200\r\n");

    MediaPrompts nobody;
    // 200903 has no day, so it is no date and is named in the log.
    QVERIFY(import(works, nobody, m_nobody).endsWith("\n工期終了日 '200903'"));
    const Database job = Database::open(this->folder() + "/Photo.lxg");
    QCOMPARE(job.text("SELECT KojiName || '/' || GyomuOrderName || '/' || KojiBegin FROM tManageInfo"),
             "市庁舎,別館/○○市,総務部/20080401");
    QCOMPARE(job.text("SELECT Folder1 || '/' || PicFileTitle || '/' || ContractorNote FROM tPicInfo"),
             "ガラス/着手前/高さ\t100\r\n幅,200");
    StandardVersion version;
    QVERIFY(version.GetVersion(works));
    // The medium's summary has the name and the start of the period; the end adds nothing to the
    // text, since it is no date.
    QCOMPARE(version.KojiName + version.KokiBegin + version.KokiEnd, "市庁舎,別館2008/04/01");
}

// Photos that the list lacks or that lie in no folder, and texts without a label of ours.
void ImportUnitTest::namesWhatItLeavesOutOfBuildingWorks() {
    const QString works = m_place->filePath("庁舎");
    QVERIFY(QDir().mkpath(works + "/工事"));
    for (const char* photo : {"/外観.JPG", "/工事/P0000001.JPG", "/工事/P0000002.jpeg"})
        SampleJob::writeJpeg(works + photo);
    QFile texts(works + "/工事/P0000001.TXT");
    // The colon doesn't divide a label from its value, so the line has no label that is known and
    // the file yields nothing.
    QVERIFY(texts.open(QIODevice::WriteOnly) && texts.write("写真タイトル:着手前\r\n") > 0);
    texts.close();
    MediaPrompts nobody;
    const QString noTexts = "次のファイルには、読み込むことのできる項目がありませんでした。\nP0000001.TXT",
                  leftOut = "読み込みませんでした。\n";
    const QString withoutList = import(works, nobody, m_nobody);
    QVERIFY2(withoutList.contains(leftOut + "外観.JPG\n") && withoutList.endsWith(noTexts),
             qPrintable(withoutList));
    // Without a list both photos in the folder count, and only the one outside is left out.
    QCOMPARE(photos().size(), 2);

    QVERIFY(QDir(folder()).removeRecursively());
    QFile list(works + "/PHOTO.TXT");
    // The list is in small letters and must still match the file in capitals. The second photo
    // isn't in it and is left out now.
    QVERIFY(list.open(QIODevice::WriteOnly) && list.write(Text::toCp932(u"\\工事\\p0000001.jpg\r\n")) > 0);
    list.close();
    const QString withList = import(works, nobody, m_nobody);
    QVERIFY2(withList.contains(leftOut + "外観.JPG、工事/P0000002.jpeg\n"), qPrintable(withList));
    QCOMPARE(photos().size(), 1);
}

void ImportUnitTest::asksForNoDiscWhenTheFirstPhotoIsMissing() {
    const QString works = m_place->filePath("庁舎");
    QVERIFY(QDir().mkpath(works + "/工事"));
    for (const char* photo : {"/工事/b.JPG", "/工事/c.JPG"})
        SampleJob::writeJpeg(works + photo);
    Paths::writeFile(works + "/PHOTO.TXT",
                     Text::toCp932(u"\\工事\\a.JPG\r\n\\工事\\b.JPG\r\n\\工事\\c.JPG\r\n"));
    User user;
    QCOMPARE(import(works, user, m_nobody), "ファイル '工事/a.JPG' が見つかりません。");
    // The other two photos show that this is the right medium, so a missing first file is a
    // finding and no reason to ask for a disc.
    QCOMPARE(user.asked, QList<int>());
    QCOMPARE(photos().size(), 2);
}

// They have an index file, and nothing else that can be read.
void ImportUnitTest::refusesBuildingWorksWithoutPhotos() {
    QFile index(m_place->filePath("INDEX_C.XML"));
    QVERIFY(index.open(QIODevice::WriteOnly));
    index.write("<?xml version=\"1.0\"?><!DOCTYPE constdata SYSTEM \"IDXC_B01.DTD\"><constdata/>");
    index.close();
    StandardVersion version;
    // The index file is enough for the medium to be recognised, so the refusal has to come from
    // the importer.
    QVERIFY(version.GetVersion(m_place->path()));
    QVERIFY(!ImportUnit::faultOf(version).isEmpty());
    MediaPrompts nobody;
    QVERIFY(!ImportUnit(version).Import(folder(), m_nobody, nobody));
    QVERIFY(!QFileInfo::exists(folder()));
}

// The photo file tells it again, here with a day that there isn't.
void ImportUnitTest::keepsThePeriodOfTheIndexFile() {
    SampleDelivery sample;
    const QString medium = sample.deliver({.IndexC = 1, .Photo = 1});
    // This edition repeats the period in the photo file. Without a month and a day the value is no
    // date, and it mustn't replace the good one that was read from the index file.
    replace(medium + photoFile, "<工期開始日>20080401<", "<工期開始日>2008年<");
    MediaPrompts nobody;
    QVERIFY(import(medium, nobody, m_nobody).endsWith("\n工期開始日 '2008年'"));
    QCOMPARE(Database::open(folder() + "/Photo.lxg").text("SELECT KojiBegin FROM tManageInfo"), "20080401");
}

// A job's period stays until the user knows better; a photo has no date then.
void ImportUnitTest::namesWhatIsNoDate() {
    SampleDelivery sample;
    const QString medium = sample.deliver({.IndexC = 20, .Photo = 14});
    // The two values take different ways: the period is stored as it was written, the photo's date
    // is left empty. Both are named in the same finding.
    replace(medium + "/INDEX_C.XML", "2025-03-31", "200903");
    replace(medium + photoFile, "<撮影年月日>2024-04-01<", "<撮影年月日>春<");
    MediaPrompts nobody;
    QVERIFY(
        import(medium, nobody, m_nobody).endsWith("\n工期終了日 '200903'、P0000002.JPG の撮影年月日 '春'"));
    QCOMPARE(Database::open(folder() + "/Photo.lxg")
                 .text("SELECT KojiEnd || '/' || ifnull(ShootDate, '') FROM tManageInfo, tPicInfo "
                       "WHERE PicInfoID = 2"),
             "200903/");
}

void ImportUnitTest::tellsThatManagementFilesAreLost() {
    SampleDelivery sample;
    const QString medium = sample.deliver({.IndexC = 20, .Photo = 14});
    MediaPrompts nobody;
    // Without the photo file the photos can't be assigned, and a single message says so.
    QVERIFY(QFile::rename(medium + photoFile, medium + "/PHOTO.old"));
    QCOMPARE(import(medium, nobody, m_nobody),
             "写真管理ファイル「PHOTO.XML」が見つからないため、写真は読み込めませんでした。");
    QVERIFY(QDir(folder()).removeRecursively());

    QVERIFY(QFile::rename(medium + "/PHOTO.old", medium + photoFile));
    QVERIFY(QFile::remove(medium + "/INDEX_C.XML"));
    // The other way round, only the information about the job is lost and both photos are read.
    QCOMPARE(import(medium, nobody, m_nobody),
             "INDEX_C.XML が見つからないため、工事・業務の情報は読み込めませんでした。");
    QCOMPARE(photos().size(), 2);

    QVERIFY(QFile::remove(medium + photoFile)); // no works with a folder PHOTO
    StandardVersion version;
    QVERIFY(version.GetVersion(medium));
    // With both files gone the medium is still recognised by what is left, so that the user learns
    // which file is missing.
    QVERIFY(ImportUnit::faultOf(version).startsWith("写真管理ファイル「PHOTO.XML」が見つからない"));
}

QTEST_MAIN(ImportUnitTest)
#include "tst_ImportUnit.moc"
