// The choosers as the programs get them: by ProgID, without a registration made before.
#include "CSHBF.h"
#include "LXCMDLG8.h"
#include "mdlCreateObject.h"

#include <QApplication>
#include <QFileDialog>
#include <QLineEdit>
#include <QTemporaryDir>
#include <QTest>
#include <QTimer>

class tst_OpenFile : public QObject {
    Q_OBJECT

private slots:
    void givesTheChosenFilesAndTheirFolder() {
        QTemporaryDir card;
        QVERIFY(QDir(card.path()).mkdir("DCIM"));
        const QDir photos(card.filePath("DCIM"));
        for (const QString name : {"A.JPG", "全景.jpg"}) {
            QFile file(photos.filePath(name));
            QVERIFY(file.open(QFile::WriteOnly));
        }

        const auto chooser = mdlCreateObject::CreateOpenFile();
        QVERIFY(chooser);
        chooser->InitDir = card.path();
        QTimer::singleShot(0, [&] {
            auto* dialog = qobject_cast<QFileDialog*>(QApplication::activeModalWidget());
            dialog->setDirectory(photos);
            dialog->findChild<QLineEdit*>("fileNameEdit")->setText("\"A.JPG\" \"全景.jpg\"");
            QMetaObject::invokeMethod(dialog, "accept");
        });
        QVERIFY(chooser->Show(nullptr));
        QCOMPARE(chooser->Files, QStringList({photos.filePath("A.JPG"), photos.filePath("全景.jpg")}));
        QCOMPARE(chooser->InitDir, photos.path());

        QTimer::singleShot(0, [] { qobject_cast<QDialog*>(QApplication::activeModalWidget())->reject(); });
        QVERIFY(!chooser->Show(nullptr));
    }

    void theFolderChooserHasItsProgId() {
        const auto object = mdlCreateObject::CreateComponent("VQSHBF.CSHBF");
        QVERIFY(qobject_cast<CSHBF*>(object.get()));
    }
};

QTEST_MAIN(tst_OpenFile)
#include "tst_OpenFile.moc"
