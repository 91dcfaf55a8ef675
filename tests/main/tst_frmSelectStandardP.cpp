/*
 * Checks the window in which a job's standards are chosen: what it selects when it opens, how its
 * list narrows, what it tells of a setting and what it writes. A setting number from the list
 * stands for a set of codes in the job, handled here as the triple Photo, IndexC, IndexD. The
 * choice made last is remembered in the application settings and not in the job, so init() resets
 * it along with making a new job. Codes and settings have to be in place before the window is
 * constructed, as it makes its selection then.
 */
#include "Messages.h"
#include "ProjectDatabase.h"
#include "SampleJob.h"
#include "basComboBox.h"
#include "basRegCtrlEx.h"
#include "frmSelectStandardP.h"

#include <QCheckBox>
#include <QComboBox>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>
#include <QTest>

class tst_frmSelectStandardP : public QObject {
    Q_OBJECT

    std::unique_ptr<SampleJob> m_sample;
    std::unique_ptr<ProjectDatabase> m_job;

    // Changes the record it has read instead of starting a new one, so other codes such as Drawing
    // keep their values.
    void setCodes(int photo, int indexC, int indexD) {
        StandardSettings record = m_job->GetStandardSettings();
        record.Photo = photo;
        record.IndexC = indexC;
        record.IndexD = indexD;
        m_job->SetStandardSettings(record);
    }
    QList<int> codes() const {
        const StandardSettings record = m_job->GetStandardSettings();
        return {record.Photo, record.IndexC, record.IndexD};
    }

    static QList<int> listed(const QComboBox* list) {
        QList<int> numbers;
        for (int i = 0; i < list->count(); ++i)
            numbers << list->itemData(i).toInt();
        return numbers;
    }

private slots:
    void init() {
        m_sample = std::make_unique<SampleJob>();
        m_sample->close();
        m_job = std::make_unique<ProjectDatabase>(ProjectDatabase::Owner::Library);
        QVERIFY(m_job->OpenProjectDatabase(m_sample->folder()));
        for (const char* name : {"DefRulePhoto", "RulePhotoJSType"})
            basRegCtrlEx::SaveAppSetting("Common", name, 0);
        basRegCtrlEx::SaveAppSetting("Common", "DefRulePhotoGroup", -1);
        basRegCtrlEx::SaveAppSetting("Common", "DefRuleLatest", 1);
    }

    // Opening changes only a job that has no standard.
    void opens_data() {
        QTest::addColumn<QList<int>>("before");
        QTest::addColumn<int>("last");
        QTest::addColumn<QList<int>>("after");
        QTest::addColumn<int>("selected");
        // A triple of zeros is a job without a standard: opening fills it in, here with the 14,
        // 20, 0 of setting 35.
        QTest::newRow("new job") << QList{0, 0, 0} << 0 << QList{14, 20, 0} << 35;
        QTest::newRow("new job, chosen before") << QList{0, 0, 0} << 38 << QList{14, 0, 15} << 38;
        QTest::newRow("known") << QList{2, 0, 2} << 0 << QList{2, 0, 2} << 8;
        // No setting is found for 5, 3, 0, so the window falls back on the first one, or on the
        // remembered 38 in the next row, and the job keeps its codes.
        QTest::newRow("unknown") << QList{5, 3, 0} << 0 << QList{5, 3, 0}
                                 << Standards::settings().front().number;
        QTest::newRow("unknown, chosen before") << QList{5, 3, 0} << 38 << QList{5, 3, 0} << 38;
    }
    void opens() {
        QFETCH(QList<int>, before);
        QFETCH(int, last);
        setCodes(before[0], before[1], before[2]);
        basRegCtrlEx::SaveAppSetting("Common", "DefRulePhoto", last);
        frmSelectStandardP window(*m_job);
        // Checked before the window is left: a new job gets its codes by opening alone, and
        // reject() doesn't take them back.
        QTEST(codes(), "after");
        QTEST(window.findChild<QComboBox*>("cboSetting")->currentData().toInt(), "selected");
        window.reject();
        QVERIFY(!window.Edit());
        QTEST(codes(), "after");
    }

    // The agriculture ministry counts the kinds of engagements in another order.
    void theKindOfAnEngagementKeepsItsMeaning() {
        const Database& job = m_job->RequireConnection();
        job.execute("DELETE FROM tManageInfo");
        QStringList told;
        // Notes what is stored at the moment of the message, which shows that the new kind is
        // written before the user is told.
        const Messages::Answers answers([&](const Messages::Message&) {
            told << job.text("SELECT GyomuNaiyo FROM tManageInfo");
            return QMessageBox::Ok;
        });
        // Takes the job from its present standard to the given setting, once for each kind, and
        // returns the kinds found after accept(). The job is left at that setting, so the next
        // call starts from there.
        const auto kindsAfter = [&](int setting, const QStringList& before) {
            QStringList after;
            const StandardSettings standard = m_job->GetStandardSettings();
            for (const QString& kind : before) {
                m_job->SetStandardSettings(standard);
                job.execute("DELETE FROM tManageInfo");
                job.insert("tManageInfo", {{"ID", 1}, {"GyomuNaiyo", kind}});
                frmSelectStandardP window(*m_job);
                basComboBox::SelectComboItemData(window.findChild<QComboBox*>("cboSetting"), setting, 0);
                window.accept();
                after << job.text("SELECT GyomuNaiyo FROM tManageInfo");
            }
            return after;
        };
        basRegCtrlEx::SaveAppSetting("Common", "DefRuleLatest", 0);
        // This is setting 38. From there to 26 the kinds 1 and 3 change places, 2 stays, 4 becomes
        // 8 and an empty one stays empty.
        setCodes(14, 0, 15);
        QCOMPARE(kindsAfter(26, {"1", "2", "3", "4", ""}), QStringList({"3", "2", "1", "8", ""}));
        for (const int setting : {35, 26}) // to works and back
            QCOMPARE(kindsAfter(setting, {"1", "5"}), QStringList({"1", "5"}));
        QCOMPARE(kindsAfter(38, {"1", "2", "3", "5", "8"}), QStringList({"3", "2", "1", "4", "4"}));
        QCOMPARE(told, QStringList("4")); // 積算 became その他, which the last one was already
        QCOMPARE(kindsAfter(39, {"1"}), QStringList("1"));

        // Another program has chosen the same one, and counted the kind anew, since the job was opened.
        WriteStandardSettings(job, {.IndexD = 10, .Photo = 11});
        // m_job was last set to 39, while the database now says 26. The kind 3 already counts by
        // 26; converting it once more, as from 38, would make it 1.
        job.execute("UPDATE tManageInfo SET GyomuNaiyo = '3'");
        frmSelectStandardP window(*m_job);
        QCOMPARE(window.findChild<QComboBox*>("cboSetting")->currentData().toInt(), 26);
        window.accept();
        QCOMPARE(job.text("SELECT GyomuNaiyo FROM tManageInfo"), "3");
        QCOMPARE(codes(), QList({11, 0, 10}));
    }

    void filters() {
        // The triple is setting 36, which is listed all the same because the job uses it; 37 is
        // left out.
        setCodes(14, 7, 0); // not among the latest
        frmSelectStandardP window(*m_job);
        auto* cboSettingGroup = window.findChild<QComboBox*>("cboSettingGroup");
        auto* cboSetting = window.findChild<QComboBox*>("cboSetting");
        QCOMPARE(cboSetting->currentData().toInt(), 36);
        QVERIFY(!listed(cboSetting).contains(37));

        cboSettingGroup->setCurrentText("建築・営繕 工事");
        // 36 isn't in this group, so the selection moves to 18.
        QCOMPARE(listed(cboSetting), QList({18, 19}));
        QCOMPARE(cboSetting->currentData().toInt(), 18);
        cboSettingGroup->setCurrentText("農林水産省 要領・基準(案)"); // has neither
        QCOMPARE(cboSetting->currentData().toInt(), 24);

        cboSettingGroup->setCurrentIndex(0);
        window.findChild<QCheckBox*>("chkLatest")->setChecked(false);
        QCOMPARE(cboSetting->count(), int(Standards::settings().size()));
    }

    void tellsOfTheChoice() {
        frmSelectStandardP window(*m_job);
        // A setting missing from the list would make findData() give -1, which selects nothing.
        window.findChild<QCheckBox*>("chkLatest")->setChecked(false);
        auto* cboSetting = window.findChild<QComboBox*>("cboSetting");
        const auto choose = [&](int number) { cboSetting->setCurrentIndex(cboSetting->findData(number)); };
        const auto* txtPhoto = window.findChild<QLineEdit*>("txtPhoto");

        choose(5);
        QCOMPARE(txtPhoto->text(), "デジタル写真管理情報基準(案) 平成16年6月 国土交通省");
        QCOMPARE(
            window.findChild<QLabel*>("lblDescription")->text(),
            "平成16年10月以降に契約を締結する直轄業務から適用します。\n"
            "写真情報を「デジタル写真管理情報基準(案) 平成16年6月」、業務情報を「土木設計業務等の電子納品要領"
            "(案) 平成16年6月」に沿って作成します。");
        // isHidden() and not isVisible(), since the window is never shown and its children
        // wouldn't be visible in either case.
        QVERIFY(window.findChild<QComboBox*>("cboKojiType")->isHidden());
        choose(30);
        QCOMPARE(txtPhoto->text(), "(同上)");
        QVERIFY(!window.findChild<QComboBox*>("cboKojiType")->isHidden());
    }

    void confirms() {
        StandardSettings record;
        record.Drawing = 11;
        m_job->SetStandardSettings(record);
        frmSelectStandardP window(*m_job);
        window.findChild<QComboBox*>("cboSettingGroup")->setCurrentText("その他機関 要領・基準(案)");
        auto* cboSetting = window.findChild<QComboBox*>("cboSetting");
        cboSetting->setCurrentIndex(cboSetting->findData(43));
        window.findChild<QComboBox*>("cboKojiType")->setCurrentIndex(1);
        window.findChild<QPushButton*>("cmdOK")->click();

        QVERIFY(window.Edit());
        QCOMPARE(codes(), QList({16, 22, 0}));
        QCOMPARE(m_job->GetStandardSettings().Drawing, 11);
        QCOMPARE(basRegCtrlEx::GetAppSettingLong("Common", "DefRulePhoto", 0), 43);
        // The group is remembered by its number, 1024, and not by its place in the list.
        QCOMPARE(basRegCtrlEx::GetAppSettingLong("Common", "DefRulePhotoGroup", 0), 1024);
        QCOMPARE(basRegCtrlEx::GetAppSettingLong("Common", "RulePhotoJSType", 0), 1);
    }
};

QTEST_MAIN(tst_frmSelectStandardP)
#include "tst_frmSelectStandardP.moc"
