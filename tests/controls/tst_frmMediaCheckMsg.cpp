// Which folders of a disc the notice calls wrong, and where it wants the management file.
#include "frmMediaCheckMsg.h"

#include <QLabel>
#include <QLineEdit>
#include <QTest>

// Builds the notice for the path at which a management file was found on a disc, and compares the
// surplus folders it lists and the path it proposes with a table of cases.
class tst_frmMediaCheckMsg : public QObject {
    Q_OBJECT

private slots:
    void namesTheFoldersThatAreTooMuch_data() {
        QTest::addColumn<QString>("file");
        QTest::addColumn<QString>("folders");
        QTest::addColumn<QString>("right");
        // INDEX_C.XML belongs at the top of the disc, so both folders above it are too much.
        QTest::newRow("in folders") << "/納品/工事/INDEX_C.XML"
                                    << "[ 納品 ]\n[ 工事 ]"
                                    << "/INDEX_C.XML";
        // PHOTO.XML keeps its PHOTO folder, so only the one above that is named.
        QTest::newRow("photos alone") << "/納品/PHOTO/PHOTO.XML"
                                      << "[ 納品 ]"
                                      << "/PHOTO/PHOTO.XML";
        QTest::newRow("photos alone, as they must be") << "/PHOTO/PHOTO.XML"
                                                       << ""
                                                       << "/PHOTO/PHOTO.XML";
    }
    void namesTheFoldersThatAreTooMuch() {
        QFETCH(QString, file);
        const frmMediaCheckMsg notice(file, nullptr);
        QTEST(notice.findChild<QLabel*>("lblFolders")->text(), "folders");
        // The proposed path is taken from the last line edit, so a field added after it would
        // break this.
        QTEST(notice.findChildren<QLineEdit*>().last()->text(), "right");
    }
};

QTEST_MAIN(tst_frmMediaCheckMsg)
#include "tst_frmMediaCheckMsg.moc"
