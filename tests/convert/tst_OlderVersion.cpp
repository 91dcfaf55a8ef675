// The first start beside, or after, an older version: its settings and masters.
#include "Database.h"
#include "InstallFolder.h"
#include "LXCNVRT8.h"
#include "MasterFiles.h"
#include "Masters.h"
#include "OlderMasters.h"
#include "Paths.h"
#include "QuotedRecords.h"
#include "basRegCtrl.h"
#include "basRegCtrlEx.h"
#include "mdlCreateObject.h"
#include "mdlLX6App.h"
#include "mdlLXRegConvert.h"
#include "mdlRecent.h"

#include <QDir>
#include <QProcess>
#include <QTemporaryDir>
#include <QTest>

#include <algorithm>

// Plays the first start of this version beside older ones. The settings slots write values under
// an older version's key, or have a script load an exported file, then run ConvertOldSettings and
// read the result through setting(). The later slots take over master files and print sets and
// compare their contents with the old ones. Qt Test runs the slots in the order they stand here,
// and they share one temporary folder and one settings store, so what one slot saves is still
// there for the next.
class tst_OlderVersion : public QObject {
    Q_OBJECT

    QTemporaryDir m_place;

    static QString masters(const QString& version) {
        return QFINDTESTDATA("../support/jet/masters/" + version);
    }
    // Writes below the key of the given version, for example Lumidex\7.0, which is where the
    // conversion looks. setting() reads this version's own values instead.
    static void bring(const char* version, const char* section, const char* name, const QString& value) {
        basRegCtrl::SaveRegSetting(QString("Lumidex\\%1").arg(version), section, name, value);
    }
    static QString setting(const char* section, const char* name) {
        return basRegCtrlEx::GetAppSettingText(section, name);
    }

private slots:
    void settingsComeOver() {
        const QString job = m_place.filePath("Photo.lxg");
        const QString newest = m_place.filePath("Newest.lxg");
        // Both files must exist, since the list of recent files is expected to keep them and to
        // drop the one on D:.
        for (const QString& file : {job, newest})
            Paths::writeFile(file, "x");
        bring("5.0", "Common", "Path", "C:\\Lumidex5");
        bring("5.0", "Options", "NodeOpenLevel", "5");
        // 7.0 has an option here but no Common\Path yet, so the 5 of version 5.0 has to win over
        // this 4.
        bring("7.0", "Options", "NodeOpenLevel", "4");
        mdlLXRegConvert::ConvertOldSettings();
        QCOMPARE(setting("Options", "NodeOpenLevel"), "5"); // 7.0 wasn't installed

        // With a path, 7.0 counts as installed, and its 4 replaces the 5 that the first conversion
        // brought.
        bring("7.0", "Common", "Path", masters("7.0"));
        // Brought under Options but expected under Print: the conversion moves this value to
        // another section.
        bring("7.0", "Options", "KanriTableUse", "0");
        // The drawing folder isn't to come over, so the check below expects an empty text.
        bring("7.0", "Options", "DrawFolder", "C:\\Drawings");
        bring("7.0", "Options", "MailToAddress", "");
        bring("7.0", "Print", "MarginLeft", "25");
        bring("7.0", "Recent", "File1", newest);
        bring("7.0", "Recent", "File2", "D:\\gone\\Photo.lxg");
        bring("7.0", "Recent", "File3", job);
        mdlLXRegConvert::ConvertOldSettings();
        QCOMPARE(setting("Options", "NodeOpenLevel"), "4");
        QCOMPARE(setting("Print", "KanriTableUse"), "0");
        QCOMPARE(setting("Print", "MarginLeft"), "25");
        QCOMPARE(setting("Options", "DrawFolder"), "");
        QCOMPARE(mdlRecent::GetRecentFiles(), QStringList({newest, job}));

        // A saved Common\Path marks this version as started. The 2 that 7.0 gets afterwards must
        // not replace the 4, or each later start would undo the user's own choices.
        basRegCtrlEx::SaveAppSetting("Common", "Path", mdlLX6App::GetUserPath());
        bring("7.0", "Options", "NodeOpenLevel", "2");
        mdlLXRegConvert::ConvertOldSettings(); // this version has been started before
        QCOMPARE(setting("Options", "NodeOpenLevel"), "4");
    }

    // What regedit writes there: UTF-16, and long values over several lines.
    void settingsOfTheOtherSystemComeOver() {
        const QString script = QFINDTESTDATA("../../settings-from-windows");
        const QString key = "[HKEY_CURRENT_USER\\SOFTWARE\\Velquin Corporation\\Lumidex\\%1]\r\n";
        // Covers the three forms of a value: quoted text with escapes, dword, and hex(2), whose
        // bytes 61,00,40,00,62,00,00,00 are "a@b" in UTF-16 with a closing null, broken over two
        // lines by a backslash. The \t in the message is no tab: the backslash goes and the t
        // stays.
        const QString text = "Windows Registry Editor Version 5.00\r\n\r\n" + key.arg("7.0\\Common") +
                             "\"Path\"=\"C:\\\\Lumidex\"\r\n\r\n" + key.arg("7.0\\Options") +
                             "\"NodeOpenLevel\"=dword:00000003\r\n"
                             "\"MailToMessage\"=\"添付　\\\"写真\\\"\\t50%\"\r\n"
                             "\"MailToAddress\"=hex(2):61,00,\\\r\n  40,00,62,00,00,00\r\n" +
                             key.arg("8.0\\Print") + "\"MarginTop\"=\"31\"\r\n";
        // The byte order mark for little-endian UTF-16. The text follows in the byte order of the
        // machine, two bytes for each unit, so the two agree on a little-endian machine.
        QByteArray file("\xff\xfe");
        file += QByteArray(reinterpret_cast<const char*>(text.utf16()), text.size() * 2);
        Paths::writeFile(m_place.filePath("settings.reg"), file);
        QProcess run;
        run.start(script, {m_place.filePath("settings.reg"), masters("7.0")});
        // Answers the script's question beforehand. Closing the channel then gives it an end of
        // input, so that it can't wait for a second answer.
        run.write("y\n");
        run.closeWriteChannel();
        QVERIFY(run.waitForFinished());
        QCOMPARE(run.exitCode(), 0);
        mdlLXRegConvert::ConvertOldSettings();
        QCOMPARE(setting("Options", "NodeOpenLevel"), "3");
        QCOMPARE(setting("Options", "MailToMessage"), "添付　\"写真\"t50%");
        QCOMPARE(setting("Options", "MailToAddress"), "a@b");
        QCOMPARE(setting("Print", "MarginTop"), "31");
        basRegCtrlEx::SaveAppSetting("Common", "Path", mdlLX6App::GetUserPath());
    }

    void mastersAreOfferedOnce() {
        // The shipped masters have to be in the user's folder before Reload and before older ones
        // are taken, because the queries below read what take() left there.
        InstallFolder::update(InstallFolder::shippedFolder(), mdlLX6App::GetUserPath());
        mdlLX6App::Reload();
        const QList<OlderMaster> offered = OlderMasters::offered();
        QStringList names;
        for (const OlderMaster& master : offered) {
            names << master.name;
            master.take();
        }
        // On failure the names that were offered are printed, since the number alone wouldn't tell
        // which one is absent.
        QVERIFY2(names.size() == 10 && names.contains("工種区分フォルダデータ (自社の工種　髙﨑)"),
                 qPrintable(names.join('\n')));
        QCOMPARE(Masters::get(Master::KojiInfo).text("SELECT Name FROM tRosen ORDER BY ViewNo"), "髙崎川");
        QCOMPARE(Masters::get(Master::Folder).text("SELECT other FROM tSysInfo"), "自社標準　河川・道路");
        QCOMPARE(Masters::get(Master::Folder).number("SELECT count(*) FROM tFolderKubun"), 14);
        QVERIFY(Masters::CheckFolderMaster(mdlLX6App::GetAppPath() + "/Folder/Gesui.dat"));
        QCOMPARE(Masters::GetTaikeiTitle(), "新土木工事積算大系　平成20年度");

        // Once every offered master has been taken, the wizard must find nothing left to do.
        const auto wizard = mdlCreateObject::CreateConvertMasterV4();
        QVERIFY(wizard);
        QCOMPARE(wizard->Need(), 0);
    }

    void printSetsAreCompleted_data() {
        QTest::addColumn<QString>("file");
        for (const char* file : {"7.0/Data/LXTHM001.thm", "5.0/Data/LXTHM001.thm", "5.0/Data/LXTHM002.thm"})
            QTest::newRow(file) << QString(file);
    }

    // put() brings an old print set into the present form. The first 42 records (11 + 31) stay as
    // they were, a record "31,0" follows at index 42, and the file then holds 35 records of seven
    // fields. Counted from index 43, the 35th stands at 43 + 34 = 77.
    void printSetsAreCompleted() {
        QFETCH(QString, file);
        const QString target = m_place.filePath("set.thm");
        MasterFiles::put(masters(file), target);
        const auto rows = QuotedRecords::fromFile(Paths::readFile(target), QuotedRecords::Own);
        const auto old = QuotedRecords::fromFile(Paths::readFile(masters(file)), QuotedRecords::Own);
        QCOMPARE(rows.mid(0, 42), old.mid(0, 42));
        QCOMPARE(rows[11 + 31], QStringList("31,0"));
        QCOMPARE(std::count_if(rows.begin(), rows.end(), [](const auto& row) { return row.size() == 7; }),
                 35);
        QCOMPARE(rows[11 + 32 + 34][0], "34FT");
        // The record at index 78 is taken from the end of the old file. A blank last record there
        // shifts the position by one: third from the end with it, second without.
        QCOMPARE(rows[11 + 32 + 35], old[old.size() - (old.last().join("").isEmpty() ? 3 : 2)]);
    }
};

QTEST_MAIN(tst_OlderVersion)
#include "tst_OlderVersion.moc"
