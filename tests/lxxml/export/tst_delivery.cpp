// From a filled job to a medium that the orderer's check accepts, through the wizard as a user goes through
// it, for every standard that the system writes.
//
// KEEP_MEDIA=FOLDER leaves the media there, a folder for each standard. DISC_SIZE=110 makes the real discs so
// many megabytes large, and the job that fills them.
#include "BatchChange.h"
#include "CheckUnit.h"
#include "CreateUnit.h"
#include "DataCheck.h"
#include "DeliveryStandards.h"
#include "DiscImage.h"
#include "DiscPrompts.h"
#include "FlexGrid.h"
#include "JobFolders.h"
#include "LXXMLX8.h"
#include "MediaPrompts.h"
#include "Messages.h"
#include "Options.h"
#include "Progress.h"
#include "ProjectDatabase.h"
#include "SampleDelivery.h"
#include "StandardVersion.h"
#include "SurveyPoints.h"
#include "WizardUser.h"
#include "basRegCtrlEx.h"
#include "mdlCreateObject.h"

#include <QCheckBox>
#include <QComboBox>
#include <QDesktopServices>
#include <QDirIterator>
#include <QLabel>
#include <QLineEdit>
#include <QPlainTextEdit>
#include <QProcess>
#include <QPushButton>
#include <QRadioButton>
#include <QRandomGenerator>
#include <QScopeGuard>
#include <QSignalSpy>
#include <QSpinBox>
#include <QStandardPaths>
#include <QTest>
#include <QTimer>

using User = WizardUser;
// Lets a test table carry functions: tellsWhatIsEasilyMissed_data() stores in a column the change
// that a row makes to its job, and QFETCH takes it out again by exactly this type.
Q_DECLARE_METATYPE(std::function<void(SampleJob&)>)

class DeliveryTest : public QObject {
    Q_OBJECT

private slots:
    void initTestCase();
    void everyStandard_data();
    void everyStandard();
    void acceptsPhotosDescribedTogether();
    void writesTheOlderPhotoFile();
    void bringsTheViewer_data();
    void bringsTheViewer();
    void bringsBuildingWorksOntoDiscs();
    void dividesOverDiscs();
    void fillsRealDiscs_data();
    void fillsRealDiscs();
    void tellsThatItWasGivenUp();
    void tellsWhatIsLeftOut();
    void tellsWhatTheOrdererWouldFind();
    void tellsWhatIsEasilyMissed_data();
    void tellsWhatIsEasilyMissed();
    void asksForTheContractorOfBuildingWorks();
    void refusesAnUndecidedStandard();
    void namesDrawingsThatAreLeftOut();
    void listsPhotosOfBuildingWorksWithTheirTexts();
    void replacesWhatBuildingWorksCantSpell();
    void leadsToPhotosWithoutFiles();
    void checksTheOpenJob();
    // The handler points at this object, so it is taken away before the object goes.
    void cleanupTestCase() { QDesktopServices::unsetUrlHandler("file"); }

public slots:
    // QDesktopServices calls this by the name that initTestCase() gives as text, so it must stay a
    // slot and a rename must be made in both places. What it stores tells the tests whether the
    // wizard opened a folder, and which.
    void showFolder(const QUrl& url) { m_shown = url.toLocalFile(); }

private:
    void accept(const QString& folder, const StandardSettings& codes);
    void exportJob(SampleJob& job, const QString& folder, User& user);
    static QString run(const QString& program, const QStringList& arguments);
    static QString findings(const ErrLogs& logs);
    // Discs is defined further down. The word struct declares it in the surrounding namespace, so
    // that the later definition is the same type.
    static QString findingsOf(struct Discs& discs);
    static QStringList xmlFiles(const QString& folder);

    // Goes with its content when the test object is destroyed. Tests write to differently named
    // folders beneath it, so a new test needs a name of its own, or accept() would find another
    // test's files.
    QTemporaryDir m_place;
    QString m_shown; // by the desktop
};

void DeliveryTest::initTestCase() {
    // With this no file manager opens while the tests run; the wizard's request ends up in
    // m_shown.
    QDesktopServices::setUrlHandler("file", this, "showFolder");
}

void DeliveryTest::exportJob(SampleJob& job, const QString& folder, User& user) {
    // The wizard opens the database file by itself, so the job's own connection is closed first.
    job.close();
    const Messages::Answers yes([](const Messages::Message&) { return QMessageBox::Yes; });
    // try_emplace leaves an entry alone that the test has already made for this page. A test with
    // its own "saveto" step must therefore fill in txtFolder itself, as everyStandard() does.
    user.onPage.try_emplace(
        "saveto", [&](WizardFrame& wizard) { wizard.findChild<QLineEdit*>("txtFolder")->setText(folder); });
    const auto exporter = mdlCreateObject::CreateXMLExport();
    QVERIFY(exporter);
    exporter->CurrentEditFile = job.databaseFile();
    // Callers read user.outcome straight after this, so it counts on the wizard having ended when
    // the call returns.
    exporter->StartWizard(nullptr);
}

QString DeliveryTest::run(const QString& program, const QStringList& arguments) {
    QProcess process;
    // Complaints on the error channel become part of the output. That is why callers can compare
    // the result with an empty string to learn that a tool had nothing to say.
    process.setProcessChannelMode(QProcess::MergedChannels);
    process.start(program, arguments);
    process.waitForFinished();
    const QString output = QString::fromUtf8(process.readAll());
    // The prefix keeps a program that fails without a word from looking like a silent success: the
    // result is then "failed: " and not empty.
    return process.exitStatus() == QProcess::NormalExit && process.exitCode() == 0 ? output
                                                                                   : "failed: " + output;
}

// Makes one line of each finding, with its source, number and message. No findings give an empty
// string, so a QCOMPARE with QString() both checks for none and prints the list when there are
// some.
QString DeliveryTest::findings(const ErrLogs& logs) {
    QStringList lines;
    for (const auto& log : logs)
        lines << QString("%1:%2 %3").arg(log->SrcName).arg(log->SrcID4).arg(log->ErrMessage);
    return lines.join(u'\n');
}

QStringList DeliveryTest::xmlFiles(const QString& folder) {
    QStringList files;
    // A folder that doesn't exist gives an empty list, too; tellsThatItWasGivenUp() accepts
    // either.
    for (QDirIterator file(folder, {"*.XML"}, QDir::Files, QDirIterator::Subdirectories); file.hasNext();)
        files << file.next();
    return files;
}

void DeliveryTest::everyStandard_data() {
    // The rows must have an int column named "setting", which everyStandard() hands to
    // Standards::setting(), and tags that can serve as folder names.
    addDeliveryStandards(true);
}

void DeliveryTest::everyStandard() {
    QFETCH(int, setting);
    const Standards::Setting& choice = *Standards::setting(setting);
    SampleDelivery sample;
    SampleJob& job = sample.job;
    const StandardSettings codes = codesOf(choice);
    sample.useStandard(codes);

    const QString name = QTest::currentDataTag();
    const QString folder = QDir(qEnvironmentVariable("KEEP_MEDIA", m_place.path())).filePath(name);
    // With KEEP_MEDIA the folder may still hold the medium of an earlier run. Its files would be
    // checked along with the new ones.
    QDir(folder).removeRecursively();
    User user;
    user.onPage["saveto"] = [&](WizardFrame& wizard) {
        wizard.findChild<QLineEdit*>("txtFolder")->setText(folder);
        // Four half-width characters and twenty full-width ones. The text must neither break the
        // validation by xmllint nor lead to a finding of the check in accept().
        wizard.findChild<QLineEdit*>("txtMediaInfo")->setText("ﾃﾞｰﾀ" + QString(20, u'長'));
        auto* styleSheet = wizard.findChild<QCheckBox*>("chkExportStyleSheet");
        QVERIFY(!styleSheet->isChecked()); // browsers would show a blank page
        // Brings the XSL files onto the medium, without which accept() would pass over the step
        // that turns the XML into a page.
        styleSheet->setChecked(true);
    };
    exportJob(job, folder, user);
    QCOMPARE(user.outcome.text, "提出データの作成は正常に終了しました。");
    QVERIFY(user.outcome.succeeded);
    // Nothing in the step above asks for it: after a success the wizard has the desktop open the
    // folder of the medium.
    QCOMPARE(m_shown, folder);

    accept(folder, codes);
}

// As the orderer would.
void DeliveryTest::accept(const QString& folder, const StandardSettings& codes) {
    // The macros return from accept() alone when they fail. The test is marked as failed, but its
    // caller goes on with the next statement.
    const QStringList files = xmlFiles(folder);
    // Compares two truths, so it fails both ways: when a standard with XML files wrote none, and
    // when photo standard 7 or 8 wrote one.
    QCOMPARE(files.isEmpty(), codes.Photo == 7 || codes.Photo == 8); // which have texts
    for (const QString& file : files) {
        // With --noout a valid file gives no output at all. The DTD that the file names has to be
        // found from where the file lies, so this also shows that the right one was delivered.
        QCOMPARE(run("xmllint", {"--noout", "--valid", file}), QString());
        if (QDir(QFileInfo(file).path()).entryList({"*.XSL"}).isEmpty()) continue; // older ones have no page
        // No style sheet is given, so xsltproc takes the one that the XML file itself names.
        // --nonet keeps it from fetching anything from outside.
        const QString page = run("xsltproc", {"--nonet", file});
        QVERIFY2(page.contains("<html") && !page.startsWith("failed"), qPrintable(page));
    }

    DataCheck check;
    // The check is told which standards to expect; it doesn't have to recognize them from the
    // medium. Recognition is tested in bringsTheViewer().
    check.StandardTypeIndexC = codes.IndexC;
    check.StandardTypeIndexD = codes.IndexD;
    check.StandardTypePhoto = codes.Photo;
    NoProgress nobody;
    check.StartonChkWizard(nullptr, folder, nobody);
    QCOMPARE(findings(*check.ErrorLogs()), QString());
    // An empty list of findings alone proves little, since a check that broke off could have one
    // as well.
    QVERIFY(check.isComplete());
}

// Photos as they are after the import get all that is demanded of them in one go.
void DeliveryTest::acceptsPhotosDescribedTogether() {
    SampleDelivery sample;
    const StandardSettings codes{.IndexC = 20, .Photo = 14};
    sample.useStandard(codes);
    // Takes away what the sample had filled in, and leaves a title such as a camera gives, so that
    // whatever accept() demands must come from the batch change below.
    sample.job.database().execute(
        "UPDATE tPicInfo SET PicFileTitle = 'DSC00001', PicFileTitleRTF = '', Place = '', "
        "PlaceRTF = '', ShootDate = ''");
    sample.job.close();
    {
        ProjectDatabase job(ProjectDatabase::Owner::Library);
        QVERIFY(job.OpenProjectDatabase(sample.job.folder()));
        const auto points = SurveyPoints::make({0, 100, 12.5, "No.", 20});
        NoProgress nobody;
        // Title, place and date go to the photos in a single call. The date isn't given here but
        // taken from the camera's data, and the place is the name of a generated survey point.
        QVERIFY(BatchChange::run(job, JobFolders::GetFolderTreePhotoIDs(job.RequireConnection(), -2),
                                 {.title = "転圧状況（１層目）",
                                  .place = points->at(1).name,
                                  .date = BatchChange::ShootDate{BatchChange::ShootDate::Camera}},
                                 nobody));
        // Must come before the export, which opens the same database file.
        job.CloseProjectDatabase(false);
    }
    const QString folder = m_place.filePath("together");
    User user;
    exportJob(sample.job, folder, user);
    accept(folder, codes);
}

void DeliveryTest::writesTheOlderPhotoFile() {
    SampleDelivery sample;
    const StandardSettings codes{.IndexC = 6, .Photo = 9};
    WriteStandardSettings(sample.job.database(), codes);
    const QString folder = m_place.filePath("older");
    User user;
    user.onPage["saveto"] = [&](WizardFrame& wizard) {
        wizard.findChild<QLineEdit*>("txtFolder")->setText(folder);
        // A click sends the signals that a user's click would, which setChecked() doesn't do in
        // full. It toggles the box, so the step relies on how the wizard presets it.
        wizard.findChild<QCheckBox*>("chkExpPhoto04DTD")->click();
    };
    exportJob(sample.job, folder, user);
    // The result of that click: the medium has the DTD of this name, and accept() then validates
    // the XML files against what they refer to.
    QVERIFY(QFile::exists(folder + "/PHOTO/PHOTO03.DTD"));
    accept(folder, codes);
}

void DeliveryTest::bringsTheViewer_data() {
    QTest::addColumn<StandardSettings>("codes");
    QTest::addColumn<QString>("place");
    // The last column is the folder on the medium where the viewer is expected; it differs for the
    // sewage works.
    QTest::newRow("works") << StandardSettings{.IndexC = 20, .Photo = 14} << "VIEW";
    QTest::newRow("sewage works") << StandardSettings{.IndexC = 17, .Photo = 12} << "VIEWER";
    QTest::newRow("building works") << StandardSettings{.IndexC = 13, .Photo = 8} << "VIEW";
}

// A medium with the viewer passes for what it is without it.
void DeliveryTest::bringsTheViewer() {
    QFETCH(StandardSettings, codes);
    QFETCH(QString, place);
    SampleDelivery sample;
    sample.useStandard(codes);
    const QString folder = m_place.filePath(QString("viewer%1").arg(codes.Photo));
    User user;
    user.onPage["saveto"] = [&](WizardFrame& wizard) {
        wizard.findChild<QLineEdit*>("txtFolder")->setText(folder);
        auto* box = wizard.findChild<QCheckBox*>("chkExportViewer");
        // The box is preset for photo standard 12 and for neither of the other two rows. A click
        // without the condition on the next line would take the viewer away there.
        QCOMPARE(box->isChecked(), codes.Photo == 12);
        if (!box->isChecked()) box->click();
    };
    exportJob(sample.job, folder, user);
    QCOMPARE(user.outcome.text, "提出データの作成は正常に終了しました。");
    // More than ten million bytes means that the real program was copied and not a stub. A missing
    // file has size 0 and fails here as well.
    QVERIFY(QFileInfo(folder + '/' + place + "/LXVWMENU").size() > 10'000'000);
    accept(folder, codes);

    // Puts success and the three recognized codes into one list, so that a single comparison
    // covers them all and a failure shows which one differs.
    const auto detected = [&] {
        StandardVersion version;
        const bool isFound = version.GetVersion(folder);
        return QList<int>{isFound, version.Codes.IndexC, version.Codes.IndexD, version.Codes.Photo};
    };
    const QList<int> withViewer = detected();
    QVERIFY(QFile::remove(folder + "/autorun.sh"));
    QVERIFY(QFile::remove(folder + '/' + place + "/LXVWMENU"));
    // rmdir removes none but empty folders, so this also shows that the program was the only thing
    // in there. For photo standard 12 the folder is left in place.
    if (codes.Photo != 12) QVERIFY(QDir().rmdir(folder + '/' + place));
    QCOMPARE(withViewer, detected());
    // Without this the comparison above would also hold if the medium was recognized neither with
    // nor without the viewer.
    QVERIFY(withViewer.first());
}

// Folders and photos bear the user's words; a disc of the oldest file system keeps them all the same.
void DeliveryTest::bringsBuildingWorksOntoDiscs() {
    SampleDelivery sample;
    SampleJob& job = sample.job;
    sample.useStandard({.IndexC = 13, .Photo = 8});
    const int folder = job.addFolder("配管工事");
    // A device name of Windows, characters that separate paths, a dot at the end, and three names
    // that differ merely in case or width. The sample has two photos, so these become numbers 3 to
    // 8.
    for (const char* name : {"NUL", "a/b:c", "終わり.", "ａｂｃ", "ABC", "abc"})
        job.addPhoto(job.addFolder(name, folder), "施工 状況～①");
    job.addFolder("空");
    job.close();

    // Anything but the good result is answered with Cancel. The findings are read from the check
    // itself afterwards and not from a list on the screen.
    const Messages::Answers messages([](const Messages::Message& message) {
        return message.text.endsWith("問題点は見つかりませんでした。") ? QMessageBox::Ok
                                                                       : QMessageBox::Cancel;
    });
    const auto check = mdlCreateObject::CreateXMLCheck();
    check->Start(job.databaseFile(), nullptr);
    QStringList notices; // the names that a medium can't have
    for (const auto& finding : *check->ErrorLogs())
        notices << finding->ErrMessage;
    QCOMPARE(notices.size(), 3);

    CreateUnit unit;
    unit.DatabaseFile = job.databaseFile();
    unit.SaveFolder = m_place.filePath("buildings");
    // The first puts the photo's title into the file's name, the second brings folders without
    // photos; the two checks on the medium below depend on them.
    unit.AppendPicTitle = unit.CreateAllFolder = true;
    NoProgress nobody;
    DiscPrompts nothing;
    QVERIFY(unit.Export(nobody, nothing));
    QCOMPARE(findings(unit.ErrorLogs()), QString());
    const QString works = unit.SaveFolder + "/○○川護岸工事";
    // "ABC" is the fifth of the names and so has photo 2 + 5 = 7. Its folder gets "(2)" because
    // "ａｂｃ" before it counts as the same name. Space, wave and circled number of the title stay as
    // they are.
    QVERIFY(QFile::exists(works + "/配管工事/ABC(2)/P0000007 施工 状況～①.TXT"));
    QVERIFY(QFileInfo(works + "/空").isDir());
    accept(unit.SaveFolder, {.IndexC = 13, .Photo = 8});

    if (QStandardPaths::findExecutable("mcopy").isEmpty()) QSKIP("mtools aren't installed");
    const QString image = m_place.filePath("fat"), back = m_place.filePath("back");
    // mtools need a UTF-8 locale to understand the Japanese names. A null array means that the
    // variable wasn't set, which differs from an empty value, so it is removed again later and not
    // set to nothing.
    const QByteArray usual = qgetenv("LC_ALL");
    qputenv("LC_ALL", "C.UTF-8");
    QDir().mkdir(back);
    // -C creates the image file. 131072 sectors of 512 bytes make 64 megabytes.
    QCOMPARE(run("mformat", {"-C", "-i", image, "-T", "131072", "::"}), QString());
    QCOMPARE(run("mcopy", {"-s", "-i", image, works, "::/"}), QString());
    QCOMPARE(run("mcopy", {"-s", "-i", image, "::/○○川護岸工事", back}), QString());
    usual.isNull() ? qunsetenv("LC_ALL") : qputenv("LC_ALL", usual);
    // Silence means that after the way onto the image and back the same names exist with the same
    // content, empty folders included.
    QCOMPARE(run("diff", {"-r", works, back + "/○○川護岸工事"}), QString());
}

// Puts the discs in as the check asks for them.
struct Discs : MediaPrompts {
    QStringList folders;
    QList<int> inserted;

    // Discs count from 1 and the list from 0. A number beyond the list gives an empty folder,
    // since value() doesn't fail. The record in inserted lets a test see which discs were asked
    // for, and in what order.
    Disc insertDisc(int number, QString& folder) override {
        inserted << number;
        folder = folders.value(number - 1);
        return Disc::Inserted;
    }
};

// What the orderer's check finds on a delivery of several discs.
QString DeliveryTest::findingsOf(Discs& discs) {
    CheckUnit check;
    check.CheckWizard = true;
    check.Prompts = &discs;
    check.StandardTypeIndexC = 20;
    check.StandardTypePhoto = 14;
    // Both paths lead to the first disc. The check has to find the others itself or ask for them
    // through Prompts.
    check.PathIndex = discs.folders[0] + "/INDEX_C.XML";
    check.PathPhoto = discs.folders[0] + "/PHOTO/PHOTO.XML";
    NoProgress nobody;
    // A check that breaks off gives a text instead of its findings, so that it can't pass for one
    // without findings.
    return check.CheckStart(nobody) ? findings(*check.ErrorLogs) : "the check didn't end";
}

void DeliveryTest::dividesOverDiscs() {
    SampleDelivery sample;
    SampleJob& job = sample.job;
    WriteStandardSettings(job.database(), {.IndexC = 20, .Photo = 14});
    // Two photos of 600,000 bytes are 1,200,000 together, too much for the megabyte chosen below,
    // while one fits. That forces exactly one photo onto each of two discs.
    QVERIFY(QFile::resize(job.folder() + "/PHOTO/PIC/P0000001.JPG", 600'000));
    QVERIFY(QFile::resize(job.folder() + "/PHOTO/PIC/P0000002.JPG", 600'000));

    const QString folder = m_place.filePath("divided");
    User user;
    user.onPage["division"] = [](WizardFrame& wizard) {
        wizard.findChild<QRadioButton*>("optDivide")->click();
        auto* kinds = wizard.findChild<QComboBox*>("cboDivide");
        kinds->setCurrentIndex(kinds->count() - 1);
        // The click on cmdSizes opens a modal dialog and doesn't return until it is closed. The
        // timer is therefore set before the click and fires in the dialog's own event loop, where
        // the dialog is the active modal widget.
        QTimer::singleShot(0, &wizard, [] {
            QWidget* sizes = QApplication::activeModalWidget();
            sizes->findChild<QSpinBox*>("txtMedia")->setValue(0); // at least one megabyte
            QTest::keyClick(sizes, Qt::Key_Return);
        });
        wizard.findChild<QPushButton*>("cmdSizes")->click();
        QCOMPARE(wizard.focusWidget()->objectName(), "cmdNext"); // Enter goes on
    };
    exportJob(job, folder, user);
    QCOMPARE(user.outcome.text, "提出データの作成は正常に終了しました。");

    for (const int number : {1, 2}) {
        const QString disc = QString("%1/DISK%2").arg(folder).arg(number);
        QFile index(disc + "/INDEX_C.XML");
        QVERIFY(index.open(QIODevice::ReadOnly));
        const QByteArray text = index.readAll();
        // The number of the disc must be the whole text of some element in its index, such as
        // ">2</" on the second.
        QVERIFY(text.contains(QByteArray(">" + QByteArray::number(number) + "</")));
        QCOMPARE(QDir(disc + "/PHOTO/PIC").entryList(QDir::Files),
                 QStringList(QString("P000000%1.JPG").arg(number)));
        // A drawing has to go onto the disc of its photo: D0000002 is found with P0000002.
        QCOMPARE(QDir(disc + "/PHOTO/DRA").entryList(QDir::Files),
                 QStringList(QString("D000000%1.JPG").arg(number)));
        qint64 size = 0;
        for (QDirIterator file(disc, QDir::Files, QDirIterator::Subdirectories); file.hasNext();)
            size += QFileInfo(file.next()).size();
        // A megabyte counts as 1,000,000 bytes here, and the index, DTDs and drawings must fit
        // into it beside the photo.
        QVERIFY(size <= 1'000'000);
    }
    // Beside the folders of the discs lies a single file, a note about writing them to CD.
    QCOMPARE(QDir(folder).entryList(QDir::Files), QStringList("※【注意】ＣＤへの書き込みについて※.txt"));

    Discs discs;
    discs.folders = {folder + "/DISK1", folder + "/DISK2"};
    QCOMPARE(findingsOf(discs), QString());
    QCOMPARE(discs.inserted, QList<int>()); // side by side they are found
}

void DeliveryTest::fillsRealDiscs_data() {
    QTest::addColumn<DiscImage::Format>("format");
    QTest::newRow("FAT") << DiscImage::Fat;
    QTest::newRow("exFAT") << DiscImage::ExFat;
}

// Every disc is filled as far as it goes, and the next one asked for in time.
void DeliveryTest::fillsRealDiscs() {
    QFETCH(DiscImage::Format, format);
    // An unset variable counts as 0, so 12 megabytes are the usual size; DISC_SIZE=110 gives 110.
    const int megabytes = std::max(qEnvironmentVariableIntValue("DISC_SIZE"), 12);
    DiscImage first(format, megabytes), second(format, megabytes), third(format, megabytes);
    for (const DiscImage* disc : {&first, &second, &third})
        if (!disc->fault().isEmpty()) QSKIP(qPrintable("no disc here: " + disc->fault()));

    SampleDelivery sample;
    SampleJob& job = sample.job;
    WriteStandardSettings(job.database(), {.IndexC = 20, .Photo = 14});
    const QString photo = job.folder() + "/PHOTO/PIC/P0000001.JPG";
    // Noise hardly compresses, which makes the photo large and the number of copies small. The
    // fixed seed gives the same picture in each run. At 32 bits a pixel the rows have no padding,
    // so width times height fills the image exactly.
    QImage noise(1200, 900, QImage::Format_RGB32);
    QRandomGenerator(1).fillRange(reinterpret_cast<quint32*>(noise.bits()), noise.width() * noise.height());
    QVERIFY(noise.save(photo, "JPG", 75));
    const qint64 size = QFileInfo(photo).size();
    // Enough copies for two and a half discs, so that a third is needed and stays partly empty.
    // With 12,000,000 bytes free and a photo of 600,000 it would be 50 copies.
    sample.addPhotos(int(Drive().freeSpace(first.folder()) * 5 / 2 / size), photo);
    job.close();

    // Such discs aren't removable; a user would change them all the same.
    struct Removable : Drive {
        int kind(const QString&) const override { return basFileIO::Removable; }
    };
    // Within this function the name hides the wizard's user. It hands over the discs in turn, and
    // after a refusal it gives up, so that the export doesn't go on asking.
    struct User : DiscPrompts {
        QStringList discs, refused;
        bool insertDisc(const QString&, Use, QString& folder) override {
            if (!discs.isEmpty()) folder = discs.takeFirst();
            return refused.isEmpty();
        }
        void refuseDisc(const QString& fault) override { refused << fault; }
    } user;
    Discs discs;
    // Two copies of the list: the export empties the user's as it takes the discs, while the check
    // afterwards still needs all three folders.
    discs.folders = user.discs = {first.folder(), second.folder(), third.folder()};
    CreateUnit unit;
    unit.DatabaseFile = job.databaseFile();
    unit.ExportStyleSheet = true;
    unit.TargetDrive = std::make_unique<Removable>();
    NoProgress nobody;
    const bool isMade = unit.Export(nobody, user);
    // Findings and refusals are compared before the result itself, so that a failure shows its
    // reason and not just a false.
    QCOMPARE(findings(unit.ErrorLogs()), QString());
    QCOMPARE(user.refused.join(u' '), "");
    QVERIFY(isMade);
    QVERIFY(user.discs.isEmpty());
    // The third disc is left out, as it takes the remainder. The others may have less than two
    // photos and a twentieth of the disc free, which for 12 megabytes is 629,145 bytes plus the
    // two photos.
    for (const DiscImage* disc : {&first, &second}) // no room for much more than a photo is wasted
        QVERIFY(Drive().freeSpace(disc->folder()) < 2 * size + (qint64(megabytes) << 20) / 20);
    QCOMPARE(findingsOf(discs), QString());
    // The first disc isn't asked for, since the paths given to the check already lead to it.
    QCOMPARE(discs.inserted, (QList<int>{2, 3}));
}

void DeliveryTest::tellsThatItWasGivenUp() {
    SampleDelivery sample;
    SampleJob& job = sample.job;
    WriteStandardSettings(job.database(), {.IndexC = 20, .Photo = 14});
    const QString folder = m_place.filePath("given up");
    // An earlier test may have left a folder here, which would look as if this one had been
    // opened.
    m_shown.clear();
    User user;
    // The click comes while the media are being made. Questions that follow are answered with Yes
    // by exportJob().
    user.onPage["progress"] = [](WizardFrame& wizard) {
        wizard.findChild<QPushButton*>("cmdCancel")->click();
    };
    user.onPage["finish"] = [](WizardFrame& wizard) { wizard.findChild<QCheckBox*>("chkOpen")->click(); };
    exportJob(job, folder, user);
    QVERIFY(!user.outcome.succeeded);
    QVERIFY(user.outcome.text.startsWith("ユーザーにより提出データの作成が中断されました。"));
    QVERIFY(user.outcome.text.contains(folder + "' のデータは未完成です。"));
    // Giving up leaves no XML file behind that could be taken for a delivery.
    QCOMPARE(xmlFiles(folder), QStringList());
    QCOMPARE(m_shown, QString());
}

// Building works have one for each photo.
void DeliveryTest::namesDrawingsThatAreLeftOut() {
    SampleDelivery sample;
    sample.useStandard({.IndexC = 12, .Photo = 7});
    sample.job.addDrawing(2);
    // Swaps the two numbers: 3 - 1 = 2 and 3 - 2 = 1. The drawing added to photo 2 would be
    // reported with 1 if the finding went by the serial number.
    sample.job.database().execute(
        "UPDATE tPicInfo SET SerialNo = 3 - SerialNo"); // it isn't the file's number
    sample.job.close();
    const auto check = mdlCreateObject::CreateXMLCheck();
    check->Start(sample.job.databaseFile(), nullptr);
    QStringList told;
    for (const auto& finding : *check->ErrorLogs())
        told << QString::number(finding->SrcID2) + finding->ErrMessage;
    // The finding on the whole job comes first and leads to no photo, hence the 0. The one that
    // names the drawing follows with the number of its photo.
    QCOMPARE(told, (QStringList{"0参考図 1 枚は、提出データに含まれません。"
                                "適用している基準で提出できる参考図は、写真 1 枚につき 1 枚までです。",
                                "2参考図 'D0000003.JPG' は、提出データに含まれません。"}));
}

void DeliveryTest::listsPhotosOfBuildingWorksWithTheirTexts() {
    SampleDelivery sample;
    sample.useStandard({.IndexC = 12, .Photo = 7});
    sample.job.database().execute("UPDATE tPicInfo SET PicFileTitle = '外壁', Place = '3階', "
                                  "ShootDate = CASE PicInfoID WHEN 1 THEN '19990101' ELSE ShootDate END");
    sample.job.close();
    // The check puts its list into this widget, where it is found by its object name. It is
    // declared before the check and so outlives it.
    QWidget owner;
    const auto check = mdlCreateObject::CreateXMLCheck();
    check->Start(sample.job.databaseFile(), &owner);
    const auto* list = owner.findChild<FlexGrid*>("vfaPhoto");
    QVERIFY(list && list->rowCount() > 1);
    QStringList shown;
    // The test doesn't fix the order of the columns: the texts of row 1 are gathered, and each
    // expected one has to be among them. The date is stored as 19990101 and shown with hyphens.
    for (int column = 0; column < list->columnCount(); ++column)
        shown << list->text(1, column);
    for (const char* text : {"外壁", "3階", "1999-01-01"})
        QVERIFY2(shown.contains(text), qPrintable(shown.join(u'|')));
}

// Nothing is missing then. The room is that of the drawings that go, whatever their numbers.
void DeliveryTest::replacesWhatBuildingWorksCantSpell() {
    QStringList needed;
    for (const char* number : {"1", "2"}) {
        SampleDelivery sample;
        sample.useStandard({.IndexC = 13, .Photo = 8});
        const Database& job = sample.job.database();
        // A character outside the 16-bit range, which takes two units in a QString. The message
        // below must name it whole.
        job.execute("UPDATE tPicInfo SET Place = '𠮷田川' WHERE PicInfoID = 1");
        job.execute(QString("UPDATE tPicInfoDra SET ViewNo = ") + number);
        const QString folder = m_place.filePath(QString("replaced") + number);
        User user;
        user.onPage["saveto"] = [&](WizardFrame& wizard) {
            wizard.findChild<QLineEdit*>("txtFolder")->setText(folder);
            for (const QLabel* label : wizard.findChildren<QLabel*>())
                if (label->isVisible() && label->text().startsWith("約")) needed << label->text();
        };
        exportJob(sample.job, folder, user);
        QVERIFY(user.outcome.succeeded);
        // Replaced characters don't make the export fail; the notice is added to the text of the
        // success.
        QCOMPARE(user.outcome.text,
                 "提出データの作成は正常に終了しました。\n\n写真 'P0000001.JPG' の写真情報は、"
                 "提出データで使用できない文字を〓などに置き換えて作成しました。（𠮷）");
    }
    QCOMPARE(needed.size(), 2);
    // The passes differ in the view number of the drawings alone, so the estimated room must not
    // depend on it.
    QCOMPARE(needed[1], needed[0]);
}

// Photos that were taken in, and not yet put into a folder.
void DeliveryTest::tellsWhatIsLeftOut() {
    SampleDelivery sample;
    SampleJob& job = sample.job;
    WriteStandardSettings(job.database(), {.IndexC = 20, .Photo = 14});
    // Folder 0 stands for photos that are in no folder. With the sample's two photos the job now
    // has three.
    job.addPhoto(0);
    job.close();
    const QString text = "[取り込み] フォルダの写真 %1 枚は、提出データに含まれません。"
                         "提出するには、工種区分のフォルダへ移動してください。";

    const auto check = mdlCreateObject::CreateXMLCheck();
    check->Start(job.databaseFile(), nullptr);
    QCOMPARE(check->ErrorLogsCount(), 1);
    QCOMPARE((*check->ErrorLogs()->begin())->ErrMessage, text.arg(1));

    QString told, shown;
    // Goes to the page of the data selection and closes the wizard there without an export. It is
    // called for two states of the job and leaves the texts of the page in shown and the message
    // in told.
    const auto open = [&] {
        User user;
        user.onPage["selectdata"] = [&](WizardFrame& wizard) {
            // One label is for notes and the other for faults. Joined, they show that the text
            // stands in one of them and that the other is empty.
            shown =
                wizard.findChild<QLabel*>("lblNote")->text() + wizard.findChild<QLabel*>("lblFault")->text();
            QTimer::singleShot(0, &wizard, [&] { wizard.done(0); });
        };
        const Messages::Answers answers([&](const Messages::Message& message) {
            told = message.text;
            return QMessageBox::Yes;
        });
        const auto exporter = mdlCreateObject::CreateXMLExport();
        exporter->CurrentEditFile = job.databaseFile();
        exporter->StartWizard(nullptr);
    };
    open();
    // With two photos still to deliver it is a note on the page, and no message interrupts the
    // user.
    QCOMPARE(shown, text.arg(1));
    QCOMPARE(told, QString());

    // Now none of the three photos is in a folder and nothing is left to deliver, so a message
    // appears, and the page repeats it.
    job.database().execute("UPDATE tPicInfo SET FolderID = 0");
    job.close();
    open();
    QVERIFY2(told.endsWith(text.arg(3)), qPrintable(told));
    QCOMPARE(shown, told);
}

// A job in a hurry: its name was typed, and photos were taken in.
void DeliveryTest::tellsWhatTheOrdererWouldFind() {
    // Not used by name again; it has to exist while the nearly empty job below is tested.
    const SampleDelivery installed;
    SampleJob job;
    const Database& database = job.database();
    database.insert("tManageInfo", {{"ID", 1},
                                    {"KojiNendo", "2026"},
                                    {"KojiName", "護岸工事"},
                                    {"KojiBegin", "20270101"},
                                    {"KojiEnd", "20270101"}});
    WriteStandardSettings(database, {.IndexC = 20, .Photo = 14});
    // The capture runs once, when the lambda is made, so all four photos go into the same folder.
    const auto addPhoto = [&, folder = job.addFolder("工事")](const char* title, const char* file) {
        return job.addPhoto(
            folder, title,
            {{"PicFileOrg", file}, {"Folder1", "工事"}, {"Folder2", "施工状況写真"}, {"KeyFlags", "1"}});
    };
    // The first two titles are names that a camera gave, the second even with its file in other
    // letter case. "No.12" also equals its file's name but says something, and isn't counted among
    // the two in the expected text.
    addPhoto("IMG_1335", "IMG_1335.JPG");
    addPhoto("DSC0042", "dsc0042.jpg");
    addPhoto("床掘1335", "床掘1335.JPG");
    addPhoto("No.12", "No.12.JPG");
    database.execute("UPDATE tPicInfo SET FigFileName = 'F0000001.JPG' WHERE PicInfoID = 3");
    // A date of six digits isn't a date and gets its own line. That is why the period is reported
    // for three photos and not for four.
    database.execute("UPDATE tPicInfo SET ShootDate = '260305', Place = '㈱①' WHERE PicInfoID = 4");
    database.execute("UPDATE tPicInfo SET PicFileTitle = '髙橋①' WHERE PicInfoID = 3");
    QVERIFY(QFile::resize(job.folder() + "/PHOTO/PIC/P0000002.JPG", 0));

    // The 21 findings on the job are the 20 empty fields named and the one about the period. Of
    // the special characters each is listed once, though ① stands in both photos.
    const QString faults =
        "提出する前に、次の点を確認してください。\n"
        "・工事情報（21 件）：工種、工法型式、住所コード、住所、工事番号、工事実績システムバージョン番号、"
        "工事分野、工事業種、工事内容、工事実績システム登録番号、西側境界座標経度、東側境界座標経度、"
        "北側境界座標緯度、南側境界座標緯度、測地系、発注者-大分類、発注者-中分類、発注者-小分類、"
        "発注者コード、請負者名を記入して下さい。"
        "写真 3 枚の撮影年月日が工期（2027/01/01～2027/01/01）内に収まっていません。工期を直して下さい。\n"
        "・写真 2 枚：写真タイトル、撮影箇所に機種依存文字が使用されています。地名や人名などで特殊な文字が"
        "必要なときは、平仮名もしくは片仮名などを使用して下さい。（①、髙、㈱）\n"
        "・写真 1 枚：撮影年月日 '260305' は日付ではありません。記入し直して下さい。\n"
        "・写真 1 枚：写真ファイル 'P0000002.JPG' は空です。\n"
        "・写真 2 枚：写真タイトルが、カメラの付けたファイル名のままです。"
        "写真の内容がわかるタイトルに直して下さい。\n"
        "・写真 1 枚：豆図は提出データに含まれません。提出するものは、参考図に入れて下さい。\n"
        "（[ツール] メニューの [提出データチェック] の一覧から、それぞれの箇所を開いて直すことができます。"
        "直したあとは、提出データを作成し直してください。）";
    QString confirmed;
    User user;
    user.onPage["confirm"] = [&](WizardFrame& wizard) {
        confirmed = wizard.findChild<QPlainTextEdit*>("txtConfirm")->toPlainText();
    };
    exportJob(job, m_place.filePath("hurry"), user);
    // Compares what comes before the first empty line; the rest of the confirmation page is of no
    // concern here.
    QVERIFY2(confirmed.section("\n\n", 0, 0) == faults, qPrintable(confirmed));
    QVERIFY(user.outcome.succeeded);
    QCOMPARE(user.outcome.text, "提出データの作成は正常に終了しました。\n\n" + faults);

    const auto check = mdlCreateObject::CreateXMLCheck();
    check->Start(job.databaseFile(), nullptr);
    QMap<int, int> findings; // of each photo
    for (const auto& finding : *check->ErrorLogs())
        if (finding->SrcID1 == int(LXXMLC8::CheckList::Photos)) ++findings[finding->SrcID2];
    // Photo 4, for example, has two: the date that isn't one, and the place with its special
    // characters.
    QCOMPARE(findings, (QMap<int, int>{{1, 1}, {2, 2}, {3, 3}, {4, 2}}));
}

// A good job, but for one thing that the user doesn't see in it.
void DeliveryTest::tellsWhatIsEasilyMissed_data() {
    QTest::addColumn<StandardSettings>("codes");
    QTest::addColumn<std::function<void(SampleJob&)>>("change");
    QTest::addColumn<QString>("told"); // empty: nothing
    const StandardSettings land{.IndexC = 20, .Photo = 14}, sewage{.IndexC = 19, .Photo = 13};
    const auto add = [](const char* name, const StandardSettings& codes,
                        const std::function<void(SampleJob&)>& change,
                        const QString& told) { QTest::newRow(name) << codes << change << told; };
    // Makes a change out of a statement. The closure keeps the pointer and not the text, so it
    // must be given a literal.
    const auto query = [](const char* sql) { return [=](SampleJob& job) { job.database().execute(sql); }; };
    const QString digits = "写真 1 枚：施工管理値の表では、数値の小数点以下が一部省かれます。"
                           "すべて載せるには、オプションの「設計値と実測値の桁数」を変更してください。";
    // Shows no decimal places and adds a measured value. 12.362 then loses something and is
    // reported, while 13.000 loses nothing but zeros and isn't. The option is a lasting one; the
    // test puts it back.
    const auto measure = [](const char* value) {
        return [=](SampleJob& job) {
            Options::store(Option::KanriValuePlace, 0);
            job.addManagementValues(1, {{"基準高", "12", value}});
        };
    };
    add("whole numbers for a level", land, measure("12.362"), digits);
    add("whole numbers for whole ones", land, measure("13.000"), "");
    add(
        "own rules for the check", land,
        [](SampleJob& job) {
            // Turns off the checks that would notice the emptied class. What the user is told
            // instead is that the settings don't follow the standard.
            basRegCtrlEx::SaveAppSetting("dtchk", "PHOTO", 0);
            basRegCtrlEx::SaveAppSetting("dtchk\\PHOTO", "Bunrui", 0);
            basRegCtrlEx::SaveAppSetting("dtchk\\PHOTO", "BunruiData", 0);
            job.database().execute("UPDATE tPicInfo SET Folder1 = ''");
        },
        "写真情報のデータチェック設定が、適用している要領・基準(案)に準拠していません。"
        "必須項目の記入漏れなどは、見つからないことがあります。");
    // A date before the works would otherwise be out of the period; for photos of this class it is
    // accepted.
    add("the flood before the works", land,
        query("UPDATE tPicInfo SET Folder2 = '災害写真', ShootDate = '20060710'"), "");
    // No date can lie in such a period, so the photos are reported with it, in the same line as
    // the order of the two dates.
    add("a period that ends before it begins", land,
        query("UPDATE tManageInfo SET KojiBegin = '20240401', KojiEnd = '20080401'"),
        "工事情報（2 件）：工期開始日が工期終了日より後になっています。写真 2 "
        "枚の撮影年月日が工期（2024/04/01～2008/04/01）内に収まっていません。"
        "工期を直して下さい。");
    add(
        "texts that media of building works don't have", {.IndexC = 12, .Photo = 7},
        [](SampleJob& job) {
            const int building = job.addFolder("(建物名称)"), roof = job.addFolder("防水工事", building);
            job.addPhoto(job.addFolder("塗膜防水", roof), "下地",
                         {{"Folder1", "(建物名称)"}, {"Folder2", "防水工事"}, {"Folder3", "塗膜防水"}});
            // Photos 1 and 3 both have this text, but one is expected in the report: photo 3 lies
            // in a folder of that name.
            job.database().execute("UPDATE tPicInfo SET Folder3 = '塗膜防水' WHERE PicInfoID = 1");
            job.addNote("tPicInfoShootNote", 2, "晴れ");
        },
        "写真 1 枚：工種は、適用している基準では提出データに含まれません。\n"
        "写真 1 枚：撮影情報予備は、適用している基準では提出データに含まれません。\n"
        "写真 1 枚：フォルダ名が「(建物名称)」のままです。建物の名前に変更して下さい。");
    add("a class that sewage works don't have", sewage, query("UPDATE tPicInfo SET Folder1 = '調査'"),
        "写真 2 枚：写真-大分類には「工事」と記入して下さい。");
}

void DeliveryTest::tellsWhatIsEasilyMissed() {
    QFETCH(StandardSettings, codes);
    QFETCH(std::function<void(SampleJob&)>, change);
    const int usual = Options::value(Option::KanriValuePlace);
    // Runs however the test ends, also when a comparison fails and returns early, so that a
    // changed option doesn't reach the next row.
    const auto reset = qScopeGuard([=] {
        Options::store(Option::KanriValuePlace, usual);
        basRegCtrlEx::SaveAppSetting("dtchk", "PHOTO", 1);
    });
    SampleDelivery sample;
    sample.useStandard(codes);
    change(sample.job);
    QString confirmed;
    User user;
    user.onPage["confirm"] = [&](WizardFrame& wizard) {
        confirmed = wizard.findChild<QPlainTextEdit*>("txtConfirm")->toPlainText();
    };
    exportJob(sample.job, m_place.filePath(QTest::currentDataTag()), user);
    QStringList told;
    // Just the lines with a bullet count, without the bullet itself. Heading and closing hint drop
    // out, and a page without bullets gives the empty text that stands for "nothing".
    for (const QString& line : confirmed.split(u'\n'))
        if (line.startsWith(u"・")) told << line.sliced(1);
    QTEST(told.join(u'\n'), "told");
}

void DeliveryTest::asksForTheContractorOfBuildingWorks() {
    SampleDelivery sample;
    sample.useStandard({.IndexC = 12, .Photo = 7});
    const auto check = mdlCreateObject::CreateXMLCheck();
    const Messages::Answers user([](const Messages::Message&) { return QMessageBox::Ok; });
    // The first run shows that the job is good as it stands. What the second run finds can then
    // come from nothing but the emptied name.
    check->Start(sample.job.databaseFile(), nullptr);
    QCOMPARE(findings(*check->ErrorLogs()), QString());

    sample.job.database().execute("UPDATE tManageInfo SET CompName = ''");
    check->Start(sample.job.databaseFile(), nullptr);
    QCOMPARE(check->ErrorLogsCount(), 1);
    const ErrLog& finding = **check->ErrorLogs()->begin();
    QCOMPARE(finding.ErrMessage, "請負者名を記入して下さい。");
    QCOMPARE(finding.SrcID1, int(LXXMLC8::CheckList::Index));
    QCOMPARE(finding.SrcID2, 21); // the record's form opens at it
}

// Read from photos alone.
void DeliveryTest::refusesAnUndecidedStandard() {
    SampleDelivery sample;
    WriteStandardSettings(sample.job.database(), {.Photo = 14});
    sample.job.close();
    QStringList told;
    const Messages::Answers user([&](const Messages::Message& message) {
        told << message.text;
        return QMessageBox::Yes;
    });
    const auto check = mdlCreateObject::CreateXMLCheck();
    check->Start(sample.job.databaseFile(), nullptr);
    CreateUnit unit;
    unit.DatabaseFile = sample.job.databaseFile();
    unit.SaveFolder = m_place.filePath("undecided");
    NoProgress nobody;
    DiscPrompts nothing;
    QVERIFY(!unit.Export(nobody, nothing));
    told << findings(unit.ErrorLogs());
    // The check tells it once in a message, the export in its findings. A further message from the
    // check would make the count wrong.
    QCOMPARE(told.size(), 2);
    for (const QString& text : std::as_const(told))
        QVERIFY2(text.contains("適用する要領・基準(案)が確定していません。"), qPrintable(text));
}

// Documents know a photo by its serial number, the lists of building works by its file's name.
void DeliveryTest::leadsToPhotosWithoutFiles() {
    for (const bool isBuildings : {false, true}) {
        SampleDelivery sample;
        SampleJob& job = sample.job;
        sample.useStandard(isBuildings ? StandardSettings{.IndexC = 13, .Photo = 8}
                                       : StandardSettings{.IndexC = 20, .Photo = 14});
        const int photo = job.addPhoto(job.addFolder("土工"), "着手前");
        // The file of this third photo has number 3, so 50 makes clear which of the two numbers a
        // finding carries.
        job.database().execute("UPDATE tPicInfo SET SerialNo = '50' WHERE PicInfoID = ?", {photo});
        const QString name =
            job.database().text("SELECT PicFileName FROM tPicInfo WHERE PicInfoID = ?", {photo});
        job.close();
        QVERIFY(QFile::remove(job.folder() + "/PHOTO/PIC/" + name));
        QVERIFY(QFile::resize(job.folder() + "/PHOTO/PIC/P0000002.JPG", 0));

        const auto check = mdlCreateObject::CreateXMLCheck();
        check->Start(job.databaseFile(), nullptr);
        const auto photosOf = [&](const QString& fault) {
            QList<int> numbers;
            for (const auto& finding : *check->ErrorLogs())
                if (finding->ErrMessage == fault) numbers << finding->SrcID2;
            return numbers;
        };
        // For building works the number is cut from the file's name: "P0000003.JPG" gives
        // "0000003" and so 3. The other standard leads to serial number 50.
        QCOMPARE(photosOf(QString("写真ファイル '%1' が見つかりません。").arg(name)),
                 QList<int>{isBuildings ? name.mid(1, 7).toInt() : 50});
        // The same missing file must not be reported a second time in the other wording.
        QCOMPARE(photosOf(QString("ファイル '%1' が見つかりません。").arg(name)), QList<int>()); // once
        QCOMPARE(photosOf("写真ファイル 'P0000002.JPG' は空です。"), QList<int>{2});
    }
}

void DeliveryTest::checksTheOpenJob() {
    SampleDelivery sample;
    SampleJob& job = sample.job;
    WriteStandardSettings(job.database(), {.IndexC = 20, .Photo = 14});
    job.close();
    QWidget owner;
    owner.show();
    QString told;
    const Messages::Answers user([&](const Messages::Message& message) {
        told = message.text;
        return QMessageBox::Yes;
    });
    const auto check = mdlCreateObject::CreateXMLCheck();
    QVERIFY(check);
    // Set up before the first run, so the single signal expected at the end also proves that the
    // run without findings showed no list.
    QSignalSpy listShown(check.get(), &LXXMLX8::XMLCheck::ListShow);

    const QTemporaryDir place; // others may be checking, too
    const QByteArray usual = qgetenv("TMPDIR");
    // The check's temporary files go to a place of its own, where anything named "dtchk*" that is
    // left over can only be from this run.
    qputenv("TMPDIR", place.path().toUtf8());
    check->Start(job.databaseFile(), &owner);
    usual.isNull() ? qunsetenv("TMPDIR") : qputenv("TMPDIR", usual);
    QVERIFY2(told.endsWith("チェックした項目に問題点は見つかりませんでした。"), qPrintable(told));
    QVERIFY(!check->ListVisible());
    QCOMPARE(QDir(place.path()).entryList({"dtchk*"}), QStringList());

    job.database().execute("UPDATE tPicInfo SET PicFileTitle = ''");
    job.close();
    // Otherwise the message of the first run would still stand here. With findings the list opens
    // and no message appears.
    told.clear();
    check->Start(job.databaseFile(), &owner);
    QCOMPARE(told, QString());
    QVERIFY(check->ErrorLogsCount() > 0);
    QVERIFY(check->ListVisible());
    QCOMPARE(listShown.size(), 1);

    // What can't be checked never passes for good.
    WriteStandardSettings(job.database(), {.IndexC = 3, .Photo = 2});
    job.close();
    check->Start(job.databaseFile(), &owner);
    QVERIFY2(told.startsWith("データチェックをおこなえませんでした。"), qPrintable(told));
    // The list was open from the run before and has to close, or old findings would seem to belong
    // to this job.
    QVERIFY(!check->ListVisible());
}

// Makes the application object and runs the slots in the order of their declaration. The moc file
// is included below because the class with Q_OBJECT is defined in this source file and not in a
// header.
QTEST_MAIN(DeliveryTest)
#include "tst_delivery.moc"
