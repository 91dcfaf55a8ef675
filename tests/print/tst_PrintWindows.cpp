// Looks for cut texts and controls out of place in the windows of the print system. KEEP_PICTURES=FOLDER
// leaves a picture of each there.
#include "FieldWalk.h"
#include "PrintSetup.h"
#include "ProgramTest.h"
#include "ProjectDatabase.h"
#include "WindowLook.h"
#include "frmPageSet.h"
#include "frmUserSize.h"

#include <QTabWidget>
#include <QTest>

using LXPRTSY8::JobKind;

// Opens the windows of the print system and lets two helpers judge them: WindowLook the look of
// each page, FieldWalk the fields. FieldWalk gets a function that opens a new window and passes it
// on, so it decides itself how often one is opened. Both return their findings as text, and an
// empty text means none.
class tst_PrintWindows : public QObject {
    Q_OBJECT

private slots:
    void pageSetup_data() {
        QTest::addColumn<JobKind>("kind");
        QTest::newRow("albums") << JobKind::Album;
        QTest::newRow("thumbnails") << JobKind::Thumbnails;
        QTest::newRow("cover") << JobKind::Cover;
    }
    void pageSetup() {
        QFETCH(JobKind, kind);
        ProjectDatabase job(ProjectDatabase::Owner::Library);
        PrintSetup setup;
        frmPageSet dialog(kind, setup, job, nullptr);
        dialog.show();
        auto* pages = dialog.findChild<QTabWidget*>();
        for (int page = 0; page < pages->count(); ++page) {
            pages->setCurrentIndex(page);
            // Lets the page just chosen be laid out and painted before it is judged.
            QCoreApplication::processEvents();
            const QString name = QString("page setup, %1 %2").arg(QTest::currentDataTag()).arg(page + 1);
            QCOMPARE(WindowLook::faults(dialog, name), QString());
        }
        // The dialog lives only as long as the call, while setup and job outlast it and are shared
        // by all openings.
        const QString found = FieldWalk::faults([&](const FieldWalk::User& user) {
            frmPageSet opened(kind, setup, job, nullptr);
            opened.show();
            user(opened);
        });
        QVERIFY2(found.isEmpty(), qPrintable(found));
    }
    void userPaper() {
        // Starts with the sides of A4 in millimetres.
        frmUserSize dialog(210, 297, nullptr);
        dialog.show();
        QCOMPARE(WindowLook::faults(dialog, "user paper"), QString());
        const QString found = FieldWalk::faults(
            [](const FieldWalk::User& user) {
                frmUserSize opened(210, 297, nullptr);
                opened.show();
                user(opened);
            },
            FieldWalk::Keeps::Nothing);
        QVERIFY2(found.isEmpty(), qPrintable(found));
    }
};

int main(int count, char** arguments) {
    return runProgramTest<tst_PrintWindows>(count, arguments);
}
#include "tst_PrintWindows.moc"
