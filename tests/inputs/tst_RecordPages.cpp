// The form of a job's record where there is no job: a viewer shows it locked.
#include "JobRecord.h"
#include "RecordForm.h"
#include "RecordPages.h"
#include "SampleHost.h"

#include <QAbstractButton>
#include <QApplication>
#include <QComboBox>
#include <QInputMethodEvent>
#include <QLineEdit>
#include <QPlainTextEdit>
#include <QTest>

// Drives the pages of a job's record through their widgets. A test builds RecordPages on the works
// or the engagement form with a standard and a host, finds controls by object name, and compares
// what they show or what record() gives back. Three tests take their rows from the function of the
// same name ending in _data, whose columns QFETCH reads by name and type. The host is declared
// before the pages, which are therefore destroyed first.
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
        // The search goes through the pages and not only the form, because a field of the form may
        // have no line edit on them for this standard.
        for (const Field& field : form.fields)
            if (!title && field.kind == Field::Text && pages.findChild<QLineEdit*>(field.name))
                title = &field;
        JobRecord record;
        // A field's column may hold more than one word; the part before the first space is the key
        // in the record.
        record.columns[QString(title->column).section(' ', 0, 0)] = "写真";
        pages.show(record);
        pages.lock(false);
        // RecordPages has a show() of its own that takes a record and hides the one of QWidget, so
        // the base has to be named.
        pages.QWidget::show();

        QCOMPARE(pages.findChild<QLineEdit*>(title->name)->text(), "写真");
        for (int page = 0; page < pages.count(); ++page) {
            // Controls on a page that isn't current report isVisible() as false, so without this
            // step the check below would skip them.
            pages.setCurrentIndex(page);
            for (const QWidget* control : pages.currentWidget()->findChildren<QWidget*>()) {
                if (!control->isVisible() || !control->isEnabled()) continue;
                const auto* box = qobject_cast<const QLineEdit*>(control);
                const auto* lines = qobject_cast<const QPlainTextEdit*>(control);
                // A text box may stay enabled as long as it is read-only. A combo box that is
                // still enabled counts as changeable, as its list could be used.
                const bool canChange = (box && !box->isReadOnly()) || (lines && !lines->isReadOnly()) ||
                                       qobject_cast<const QComboBox*>(control);
                QVERIFY2(!canChange, qPrintable(control->objectName()));
            }
        }
    }

    // Each system has codes of its own; the ministry's is the one that its standards show.
    void aRegisteredCodeLeavesTheOthersAlone_data() {
        QTest::addColumn<bool>("works");
        QTest::addColumn<QString>("ministry");
        QTest::addColumn<QStringList>(
            "codes"); // CORINS, TECRIS, the ministry's, whether the first two are used
        // The code 87654321 replaces the 1 in OrderCode, while the 2 in GyomuOrderCode stays. With
        // no ministry code the last value is 1; the next row has a 3 there and expects 0.
        QTest::newRow("works") << true << "" << QStringList{"87654321", "2", "", "1"};
        QTest::newRow("works with the ministry's") << true << "3" << QStringList{"87654321", "2", "3", "0"};
        QTest::newRow("engagement") << false << "3" << QStringList{"1", "87654321", "3", "0"};
    }
    void aRegisteredCodeLeavesTheOthersAlone() {
        QFETCH(bool, works);
        QFETCH(QString, ministry);
        SampleHost host;
        host.agriculture = true;
        RecordPages pages(works ? worksForm() : engagementForm(), works ? 18 : 15, host);
        JobRecord record;
        // UseKKOrderCode is left out here, so the 1 or 0 expected at the end has to come from the
        // pages.
        record.columns = {{"OrderCode", "1"}, {"GyomuOrderCode", "2"}, {"NNOrderCode", ministry}};
        pages.show(record);
        // The form decides which code is replaced: OrderCode on the works form, GyomuOrderCode on
        // the engagement form.
        pages.add(works ? "txtOrderCodeKKC" : "txtOrderCodeKKD", {}, "87654321");
        record = pages.record();
        QStringList codes;
        for (const char* column : {"OrderCode", "GyomuOrderCode", "NNOrderCode", "UseKKOrderCode"})
            codes << record.columns.value(column);
        QTEST(codes, "codes");
    }

    // Behind the number stands the button that writes "none" in its place.
    void whoGoesOnByTabKeepsTheNumber() {
        SampleHost host;
        RecordPages pages(worksForm(), 20, host);
        pages.QWidget::show();
        // Without an active window there is no focus widget, and the Space below would have no
        // receiver.
        QVERIFY(QTest::qWaitForWindowActive(&pages));
        auto* number = pages.findChild<QLineEdit*>("txtCorinsRegisterNo");
        number->setFocus();
        QTest::keyClicks(number, "123\t");
        // Space presses a focused button. If Tab had stopped at the one behind the number, the 123
        // would now be 0.
        QTest::keyClick(QApplication::focusWidget(), Qt::Key_Space);
        QCOMPARE(number->text(), "123");
        pages.findChild<QAbstractButton*>("cmdCorinsRegisterNo")->click();
        QCOMPARE(number->text(), "0");
    }

    // By keyboard and by input method: every field with more than it takes.
    void whatStandsInTheFieldsIsWhatIsStored_data() {
        QTest::addColumn<bool>("works");
        QTest::addColumn<int>("standard");
        QTest::newRow("works") << true << 20;
        QTest::newRow("engagement") << false << 15;
    }
    void whatStandsInTheFieldsIsWhatIsStored() {
        QFETCH(bool, works);
        QFETCH(int, standard);
        const RecordForm& form = works ? worksForm() : engagementForm();
        SampleHost host;
        RecordPages pages(form, standard, host);
        pages.QWidget::show();
        QVERIFY(QTest::qWaitForWindowActive(&pages));
        int count = 0;
        for (const Field& field : form.fields) {
            auto* control = pages.findChild<QWidget*>(field.name);
            auto* combo = qobject_cast<QComboBox*>(control);
            auto* box = combo ? combo->lineEdit() : qobject_cast<QLineEdit*>(control);
            // A typed limit other than zero goes before the general one.
            const int limit = field.typed ? field.typed : field.limit;
            // A combo box that isn't editable has no line edit, so it drops out here together with
            // fields that have no name, column or limit.
            if (!*field.name || !*field.column || !box || box->isReadOnly() || limit <= 0) continue;
            if (!includes(field.standards, standard)) continue;
            host.cut.clear();
            box->clear();
            // A number or code in full width counts as it will stand.
            const bool isCode = field.keys != Field::AnyKeys || field.kind == Field::Count ||
                                field.kind == Field::Price || (field.mode >= 1 && field.mode <= 3);
            const QString typed = QString(isCode ? "１" : "a").repeated(limit + 1);
            // The text stands first as a composition, which QLineEdit keeps out of text(), and
            // then comes in one commit. The limit has to hold for a whole piece of text, not just
            // key by key.
            QInputMethodEvent composing(typed, {}), end;
            end.setCommitString(typed);
            QApplication::sendEvent(box, &composing);
            QApplication::sendEvent(box, &end);
            // With a limit of 8, nine characters go in and eight must remain. In a code field the
            // full-width digits must also have become plain ones.
            const QString expected = QString(isCode ? "1" : "a").repeated(limit);
            QVERIFY2(box->text() == expected, field.name);
            // The list was emptied for this field, so an entry left by an earlier one can't count.
            QVERIFY2(host.cut.size() == 1, field.name);
            const QString stored = pages.record().columns.value(QString(field.column).section(' ', 0, 0));
            QVERIFY2(stored == expected, field.name);
            ++count;
        }
        // If the conditions above skipped nearly all fields, the loop would pass without testing
        // much.
        QVERIFY(count > 10);
    }
};

QTEST_MAIN(tst_RecordPages)
#include "tst_RecordPages.moc"
