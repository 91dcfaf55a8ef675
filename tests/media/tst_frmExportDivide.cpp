// The sizes of media that a user types.
#include "frmExportDivide.h"

#include <QLineEdit>
#include <QSpinBox>
#include <QTest>

// Enters media and cluster sizes into the dialog by its boxes, accepts it with Return and checks
// that DiskSize or SectorSize gives the nearest allowed number.
class ExportDivideTest : public QObject {
    Q_OBJECT

private slots:
    void takesTheNearestAllowedNumber() {
        // Box, typed text, expected number. 25000 falls to the upper limit 20480 and 100 rises to
        // the lower limit 512, while 1000 shows that a cluster needn't be a power of two.
        const std::tuple<const char*, const char*, int> cases[] = {
            {"txtMedia", "25000", 20480}, {"txtMedia", "0", 1},           {"txtMedia", "", 1},
            {"txtMedia", "4700", 4700},   {"txtCluster", "100", 512},     {"txtCluster", "300000", 262144},
            {"txtCluster", "1000", 1000}, {"txtMedia", "４７００", 4700},
        };
        for (const auto& [name, typed, value] : cases) {
            // A new dialog for each case, since Return closes it.
            frmExportDivide dialog(nullptr, {}, 640, 2048);
            dialog.show();
            auto* box = dialog.findChild<QSpinBox*>(name);
            box->setFocus();
            box->selectAll();
            QTest::keyClick(box, Qt::Key_Delete);
            // Put in as one text, so the full-width digits need no keys.
            box->findChild<QLineEdit*>()->insert(typed);
            QTest::keyClick(box, Qt::Key_Return);
            QCOMPARE(dialog.result(), int(QDialog::Accepted));
            QCOMPARE(box->objectName() == "txtMedia" ? dialog.DiskSize() : dialog.SectorSize(), value);
        }
    }
};

QTEST_MAIN(ExportDivideTest)
#include "tst_frmExportDivide.moc"
