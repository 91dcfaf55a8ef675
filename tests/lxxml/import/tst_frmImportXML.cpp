// The wizard where its user changes his mind.
#include "Messages.h"
#include "SampleDelivery.h"
#include "WindowLook.h"
#include "WizardUser.h"
#include "frmFileNoMsg.h"
#include "frmImportXML.h"

#include <QApplication>
#include <QLineEdit>
#include <QTest>

// Walks the import wizard over media that SampleDelivery writes, page by page with goNext() or
// through exec() with a WizardUser. The tests share m_sample, but deliver() makes a new folder at
// each call, so a file that one test removes from its medium is still there for the next.
class tst_frmImportXML : public QObject {
    Q_OBJECT

private slots:
    void leavesNoEmptyFolders() {
        const Messages::Answers yes([](const Messages::Message&) { return QMessageBox::Yes; });
        // On the heap, so that reset() can end the wizard before the last check: its end has to
        // take the chosen folder away.
        auto wizard = std::make_unique<frmImportXML>(true, nullptr);
        auto* target = wizard->findChild<QLineEdit*>("txtFolder");
        wizard->show();
        wizard->goNext();
        auto* source = wizard->findChild<QLineEdit*>("txtKoji");
        source->setText(m_sample.deliver({.IndexC = 20, .Photo = 14}));
        // The first Return stays on the page; the second, on whatever has the focus by then, goes
        // on to the folder's page.
        QTest::keyClick(source, Qt::Key_Return); // shows what it is
        QCOMPARE(wizard->currentPage(), "selectdata");
        QTest::keyClick(wizard->focusWidget(), Qt::Key_Return);
        const QString proposed = target->text(), other = proposed + " 2";
        wizard->goNext();
        QCOMPARE(wizard->currentPage(), "confirm");
        QVERIFY(QFileInfo::exists(proposed));

        // Two steps back from confirm, as the folder's page lies between. Going forward again has
        // to propose the same name, although the first pass already made that folder.
        wizard->goBack();
        wizard->goBack();
        QCOMPARE(wizard->currentPage(), "selectdata");
        wizard->goNext();
        QCOMPARE(target->text(), proposed);
        target->setText(other);
        wizard->goNext();
        QVERIFY(!QFileInfo::exists(proposed) && QFileInfo::exists(other));
        wizard.reset();
        QVERIFY(!QFileInfo::exists(other));
    }

    void clearsWhatAKilledImportLeft() {
        const Messages::Answers yes([](const Messages::Message&) { return QMessageBox::Yes; });
        const QString medium = m_sample.deliver({.IndexC = 20, .Photo = 14});
        QString proposed;
        // The first pass leaves what a killed import would, the second meets it. The wizard lives
        // inside the loop, so the first one is gone before the second starts.
        for (const bool isKilled : {true, false}) {
            frmImportXML wizard(true, nullptr);
            auto* target = wizard.findChild<QLineEdit*>("txtFolder");
            wizard.show();
            wizard.goNext();
            wizard.findChild<QLineEdit*>("txtKoji")->setText(medium);
            wizard.goNext();
            if (!isKilled) QCOMPARE(target->text(), proposed);
            proposed = target->text();
            if (!isKilled) break;
            QVERIFY(QDir().mkpath(proposed + "/PHOTO/PIC"));
            QVERIFY(QFile::copy(m_sample.job.databaseFile(), proposed + "/Photo.new"));
        }
        // isEmpty() is true for a missing folder as well; only the rmdir() after it shows that the
        // folder is there.
        QVERIFY(QDir(proposed).isEmpty());
        QVERIFY(QDir().rmdir(proposed));
    }

    void stopsWhereAPhotoIsMissing() {
        const QString medium = m_sample.deliver({.IndexC = 20, .Photo = 14});
        QVERIFY(QFile::remove(medium + "/PHOTO/PIC/P0000001.JPG"));
        // The answers to whether to stop, in turn: after No the import has to go on and ask again,
        // after Yes it ends. takeFirst() needs an entry, so there is none for a third question.
        QList<QMessageBox::StandardButton> sure{QMessageBox::No, QMessageBox::Yes};
        const Messages::Answers answers([&](const Messages::Message& message) {
            return message.text.contains("中断しますか") ? sure.takeFirst() : QMessageBox::Yes;
        });
        QString faults;
        QTimer hand;
        // exec() blocks, so a timer in its event loop has to answer the prompt. For other modal
        // windows the cast gives null and they are left alone.
        connect(&hand, &QTimer::timeout, this, [&] {
            auto* prompt = qobject_cast<frmFileNoMsg*>(QApplication::activeModalWidget());
            if (!prompt) return;
            faults += WindowLook::faults(*prompt, "import, a photo is missing");
            QTest::keyClick(prompt, Qt::Key_Return);
        });
        hand.start(20);
        WizardUser user;
        user.onPage["selectdata"] = [&](WizardFrame& wizard) {
            wizard.findChild<QLineEdit*>("txtKoji")->setText(medium);
        };
        frmImportXML wizard(true, nullptr);
        wizard.exec();
        QVERIFY(sure.isEmpty());
        QCOMPARE(user.outcome.text, "ユーザーにより提出データの作成が中断されました。");
        QCOMPARE(wizard.ThisFile(), QString());
        QCOMPARE(faults, QString());
    }

    // Photos alone don't tell it.
    void tellsThatTheStandardIsToBeChosen() {
        const QString medium = m_sample.deliver({.IndexC = 20, .Photo = 14});
        const Messages::Answers yes([](const Messages::Message&) { return QMessageBox::Yes; });
        // The whole medium has to come first, since the second pass removes the index file and its
        // DTD for good. The import succeeds both times.
        for (const bool isWhole : {true, false}) {
            if (!isWhole)
                for (const char* file : {"/INDEX_C.XML", "/INDE_C04.DTD"})
                    QVERIFY(QFile::remove(medium + file));
            WizardUser user;
            user.onPage["selectdata"] = [&](WizardFrame& wizard) {
                wizard.findChild<QLineEdit*>("txtKoji")->setText(medium);
            };
            frmImportXML wizard(true, nullptr);
            wizard.exec();
            QVERIFY(wizard.outcome().succeeded);
            QCOMPARE(wizard.outcome().text.contains("要領・基準(案)を選択してください。"), !isWhole);
        }
    }

private:
    SampleDelivery m_sample;
};

QTEST_MAIN(tst_frmImportXML)
#include "tst_frmImportXML.moc"
