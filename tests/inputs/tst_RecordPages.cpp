// The form of a job's record where there is no job: a viewer shows it locked.
#include "JobRecord.h"
#include "RecordForm.h"
#include "RecordPages.h"
#include "SampleHost.h"

#include <QAbstractButton>
#include <QComboBox>
#include <QLineEdit>
#include <QPlainTextEdit>
#include <QTest>

class tst_RecordPages : public QObject {
    Q_OBJECT

private slots:
    void aLockedRecordIsShownAndCantBeChanged_data() {
        QTest::addColumn<bool>("works");
        QTest::addColumn<int>("standard");
        QTest::newRow("works") << true << 20;
        QTest::newRow("works of the agriculture ministry") << true << 18;
        QTest::newRow("engagement") << false << 15;
    }
    void aLockedRecordIsShownAndCantBeChanged() {
        QFETCH(bool, works);
        QFETCH(int, standard);
        const RecordForm& form = works ? worksForm() : engagementForm();
        SampleHost host;
        RecordPages pages(form, standard, host);
        const Field* title = nullptr; // the first text of the form
        for (const Field& field : form.fields)
            if (!title && field.kind == Field::Text && pages.findChild<QLineEdit*>(field.name))
                title = &field;
        JobRecord record;
        record.columns[QString(title->column).section(' ', 0, 0)] = "写真";
        pages.show(record);
        pages.lock(false);
        pages.QWidget::show();

        QCOMPARE(pages.findChild<QLineEdit*>(title->name)->text(), "写真");
        for (int page = 0; page < pages.count(); ++page) {
            pages.setCurrentIndex(page);
            for (const QWidget* control : pages.currentWidget()->findChildren<QWidget*>()) {
                if (!control->isVisible() || !control->isEnabled()) continue;
                const auto* box = qobject_cast<const QLineEdit*>(control);
                const auto* lines = qobject_cast<const QPlainTextEdit*>(control);
                const bool canChange = (box && !box->isReadOnly()) || (lines && !lines->isReadOnly()) ||
                                       qobject_cast<const QComboBox*>(control);
                QVERIFY2(!canChange, qPrintable(control->objectName()));
            }
        }
    }
};

QTEST_MAIN(tst_RecordPages)
#include "tst_RecordPages.moc"
