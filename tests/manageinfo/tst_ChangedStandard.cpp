// A job that gets another standard and goes back to its own tells the same as before, whatever the editor of
// the record shows, leaves out or cuts in between.
#include "CPrintManageInfo.h"
#include "Codes.h"
#include "DeliveryStandards.h"
#include "JobRecord.h"
#include "JobSummary.h"
#include "LXMNINF8.h"
#include "ProjectDatabase.h"
#include "SampleDelivery.h"
#include "Text.h"
#include "basDataFileIO.h"
#include "mdlCreateObject.h"

#include <QApplication>
#include <QDialog>
#include <QDirIterator>
#include <QPushButton>
#include <QTest>
#include <QTimer>

// Saves a full record in the editor under its home standard and takes what a delivery and the
// cover then tell as the measure. Then it saves the same job under one other standard after
// another and tells again under the home standard. The sample behind m_sample has to be made
// before fillRecord, told or saveUnder run, since they go straight to its job.
class tst_ChangedStandard : public QObject {
    Q_OBJECT

private:
    std::unique_ptr<SampleDelivery> m_sample;

    // As long as the newest standard takes the texts, and more of everything than others have room for.
    void fillRecord() {
        JobRecord record;
        // Lengths are given in bytes, at two bytes for a Japanese letter in CP932, so 254 gives
        // 127 letters. theRecordComesBack looks for just those 127 bridges.
        const auto text = [](QChar letter, int bytes) { return QString(bytes / 2, letter); };
        record.columns = {{"KojiNo", "08123456781234"},
                          {"KojiName", text(u'橋', 254)},
                          {"GyomuName", text(u'橋', 254)},
                          {"KojiPlace", text(u'町', 128)},
                          {"KojiNaiyo", text(u'工', 254)},
                          {"CorinsVersion", "10.0.1"},
                          {"ShisetsuName", text(u'場', 254)},
                          {"OrderName2", text(u'局', 64)},
                          {"OrderName3", text(u'所', 60)},
                          {"GyomuOrderName", text(u'所', 254)},
                          {"OrderChargeName", "山田"},
                          {"OrderChargeEmail", "yamada@example.jp"},
                          {"OrderNote", "備考1"},
                          {"CompName", text(u'建', 254)},
                          {"CompNote", "備考2"},
                          {"RsvGroupJS", text(u'市', 240)}};
        record.lists = {
            {"tManageAddr", {{"13101", text(u'田', 254)}, {"", "千代田区丸の内"}, {"13102", "中央区"}}},
            {"tManageKosyu", {{text(u'巻', 254), text(u'式', 254)}, {"塗装工", ""}}},
            {"tManageReserve", {{"現場代理人変更,R7.6.1,R7.9.1"}, {text(u'予', 254)}}}};
        record.routes = QList<RouteRecord>{{"11001",
                                            "○○川",
                                            "1",
                                            {"8606040001", "8606040002"},
                                            {"01", "02"},
                                            {{"0012", "005", "0013", "000"}, {"0014", "", "", ""}},
                                            {{"003", "040", "012", "000"}, {"013", "000", "", ""}}},
                                           {"", "国道1号", "2", {}, {"10"}, {}, {{"004", "000", "", ""}}}};
        record.write(m_sample->job.database());
    }

    // The lines of the medium's files, then what the cover tells.
    QStringList told(const Standards::Setting& choice) {
        QStringList lines;
        const QString folder = m_sample->deliver(codesOf(choice), false);
        for (QDirIterator files(folder, {"*.XML"}, QDir::Files, QDirIterator::Subdirectories);
             files.hasNext();) {
            QFile file(files.next());
            if (file.open(QFile::ReadOnly)) lines += Text::fromCp932(file.readAll()).split("\r\n");
        }
        ProjectDatabase job(ProjectDatabase::Owner::Library);
        job.InitializeDatabase();
        job.OpenProjectDatabase(m_sample->job.folder());
        const CPrintManageInfo cover = CPrintManageInfo::read(job);
        return lines << cover.KojiName << cover.KojiRosen << cover.KojiPlace << cover.CompName
                     << cover.KojiBegin.toString() << cover.KojiEnd.toString();
    }

    // From field to field by Tab, then OK.
    void saveUnder(const Standards::Setting& choice) {
        WriteStandardSettings(m_sample->job.database(), codesOf(choice));
        m_sample->job.close();
        const auto info = mdlCreateObject::CreateManageInfo();
        QVERIFY(info);
        info->DataFile = m_sample->job.databaseFile();
        bool isSaved = false;
        // Show blocks until the editor is closed, so the keys are queued beforehand and run in the
        // editor's own event loop. An early return leaves isSaved false.
        QTimer::singleShot(0, [&] {
            auto* editor = qobject_cast<QDialog*>(QApplication::activeModalWidget());
            if (!editor || !QTest::qWaitForWindowActive(editor)) return;
            const auto* ok = editor->findChild<QPushButton*>("cmdOK");
            // Leaving a field can change it, so the keys pass through the fields instead of
            // pressing OK at once. The limit of 200 keeps a form whose OK can't be reached from
            // going round forever; the editor then stays visible, which counts as not saved.
            for (int keys = 0; keys < 200 && QApplication::focusWidget() != ok; ++keys)
                QTest::keyClick(QApplication::focusWidget(), Qt::Key_Tab);
            QTest::keyClick(QApplication::focusWidget(), Qt::Key_Space);
            isSaved = !editor->isVisible();
            // Without this, Show wouldn't return, and the test would hang instead of failing.
            if (!isSaved) editor->done(0);
        });
        info->Show(nullptr, 0);
        QVERIFY2(isSaved, qPrintable(QString::fromUtf16(choice.listText)));
    }

private slots:
    void theRecordComesBack_data() {
        QTest::addColumn<int>("indexC");
        QTest::newRow("works") << 20;
        QTest::newRow("sewage works") << 22;
        QTest::newRow("older works") << 1;
        QTest::newRow("motorways") << 15;
        QTest::newRow("photos alone") << 8;
    }
    void theRecordComesBack() {
        QFETCH(int, indexC);
        QMap<int, Standards::Setting> others; // one for each standard for works, whatever its photos follow
        for (const Standards::Setting& choice : Standards::settings())
            if (!choice.isEngagement()) others.insert(choice.indexC, choice);
        // Taken out of the map, so that the home standard isn't among the others as well.
        const Standards::Setting home = others.take(indexC);
        m_sample = std::make_unique<SampleDelivery>();
        fillRecord();
        // Without the agency's own items: older jobs had those in the reserve.
        if (!includes(WorksCodes::agency, indexC))
            m_sample->job.database().execute(
                "UPDATE tManageInfo SET RsvGroupJS = '', RsvProCodeJS = '', ContractPrice = ''");
        // The measure is taken after one save under the home standard. What the editor puts into
        // form on saving is then on both sides of the comparison.
        saveUnder(home);
        const QStringList before = told(home);
        const LabelData label = basDataFileIO::ReadJob(m_sample->job.folder())->data;
        // A guard for the comparison below: 127 bridges are the 254 bytes of fillRecord, so the
        // delivery did carry the full name.
        QVERIFY(before.join(' ').contains(QString(127, u'橋')));
        // The job isn't filled again between the rounds, so the saves add up, and a text lost
        // under one standard would still be missing in the next. The first difference ends the
        // test with the name of that round's standard.
        for (const Standards::Setting& other : std::as_const(others)) {
            saveUnder(other);
            const QString name = QString::fromUtf16(other.listText) + ": ";
            const QStringList after = told(home);
            // Runs to the end of the longer list. Behind the end of the shorter one value() gives
            // an empty text, so a line with text that was lost or added counts as a difference,
            // too.
            for (qsizetype line = 0; line < std::max(before.size(), after.size()); ++line)
                QCOMPARE(name + after.value(line), name + before.value(line));
            QVERIFY2(basDataFileIO::ReadJob(m_sample->job.folder())->data == label, qPrintable(name));
        }
    }

    // It stands in no form that could correct it.
    void anEngagementShowsNoPlaceOfWorks() {
        SampleDelivery sample;
        // Both rounds look at one database, so the choice between IndexC and IndexD alone decides
        // which place is told. Two readers have to agree on it: JobRecord on the open database and
        // the summary on the file.
        for (const auto& [standard, place] :
             {std::pair(StandardSettings{.IndexC = 20, .Photo = 14}, "○○市○○町"),
              {{.IndexD = 15, .Photo = 14}, "東京都千代田区"}}) {
            WriteStandardSettings(sample.job.database(), standard);
            QCOMPARE(JobRecord::placeOf(sample.job.database()), place);
            QCOMPARE(ReadJobSummary(sample.job.databaseFile())->Place, place);
        }
    }
};

QTEST_MAIN(tst_ChangedStandard)
#include "tst_ChangedStandard.moc"
