// Choosing a file on a desktop without a window of its own for it.
#include "FileWindows.h"
#include "Messages.h"

#include <QApplication>
#include <QDir>
#include <QFileDialog>
#include <QLineEdit>
#include <QTemporaryDir>
#include <QTest>
#include <QTimer>
#include <QUrl>

#include <functional>

// Drives the file dialogs of FileWindows from a timer, because toSave and toOpen return their path
// once the modal dialog has been answered. A test therefore calls answer() before it opens the
// dialog. The timer then finds the dialog as the active modal widget, types a name and accepts it.
// The results are compared as full paths in a temporary folder.
class tst_FileWindows : public QObject {
    Q_OBJECT

    // Enters one name after the other.
    static void answer(QStringList names, const std::function<void(const QFileDialog&)>& look = {}) {
        auto* user = new QTimer(qApp);
        connect(user, &QTimer::timeout, user, [=]() mutable {
            auto* dialog = qobject_cast<QFileDialog*>(QApplication::activeModalWidget());
            // Nothing is taken from the names until a file dialog is in front, so a tick that
            // comes too early costs no answer.
            if (!dialog) return;
            if (look) look(*dialog);
            dialog->findChild<QLineEdit*>("fileNameEdit")->setText(names.takeFirst());
            if (names.isEmpty()) user->deleteLater();
            // QFileDialog::accept() is protected. Through the base class it can be called, and
            // being virtual it still runs the dialog's own checks.
            static_cast<QDialog*>(dialog)->accept();
        });
        user->start(10);
    }

private slots:
    void noFileGoesWithoutAQuestion() {
        const QTemporaryDir folder;
        for (const char* name : {"表紙.pdf", "1.工区.pdf"})
            QVERIFY(QFile(folder.filePath(name)).open(QFile::WriteOnly));
        QStringList asked;
        const Messages::Answers answers([&](const Messages::Message& question) {
            asked << question.text.section(u' ', 0, 0);
            return asked.size() == 1 ? QMessageBox::No : QMessageBox::Yes;
        });
        // The first name is refused with No, so the dialog has to take a second one. The dot in
        // "1.工区" must not pass for an extension: ".pdf" is still added.
        answer({"表紙", "1.工区"});
        QCOMPARE(FileWindows::toSave(nullptr, "保存", folder.path(), {"PDF ファイル (*.pdf)"}, ".pdf"),
                 folder.filePath("1.工区.pdf"));
        QCOMPARE(asked, QStringList({"表紙.pdf", "1.工区.pdf"}));
    }

    void offersDrivesAndNamesInAnyCase() {
        const QTemporaryDir folder;
        QVERIFY(QFile(folder.filePath("PHOTO.LXG")).open(QFile::WriteOnly));
        QList<QUrl> places;
        QStringList filters;
        answer({"PHOTO.LXG"}, [&](const QFileDialog& dialog) {
            places = dialog.sidebarUrls();
            filters = dialog.nameFilters();
        });
        QCOMPARE(FileWindows::toOpen(nullptr, "選択", folder.path(), {"工事 (Photo.lxg)", "すべて (*)"}),
                 folder.filePath("PHOTO.LXG"));
        QVERIFY(places.contains(QUrl::fromLocalFile(QDir::homePath())));
        QVERIFY(places.contains(QUrl::fromLocalFile(QDir::rootPath())));
        QCOMPARE(filters, QStringList({"工事 (*Photo.lxg *photo.lxg *PHOTO.LXG)", "すべて (*)"}));
    }
};

QTEST_MAIN(tst_FileWindows)
#include "tst_FileWindows.moc"
