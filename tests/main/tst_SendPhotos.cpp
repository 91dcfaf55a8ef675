// Photos as a mail: what the user's mail program gets.
#include "FolderPane.h"
#include "Messages.h"
#include "PhotoPane.h"
#include "ProjectDatabase.h"
#include "SampleJob.h"
#include "basGetSpecialFolder.h"
#include "frmMain.h"
#include "mdlSendMail.h"

#include <QDir>
#include <QFile>
#include <QScopeGuard>
#include <QStandardPaths>
#include <QTest>
#include <QUrl>
#include <QUrlQuery>

#include <cmath>

// Puts a shell script in the place of the user's mail program and checks the address that it is
// started with. init() writes the script anew for each test and names it in MAILER; the script
// keeps its first argument in mail.txt, which mail() reads. Sending only starts another process,
// so the tests wait until mail() has something. The rest covers the limit on a mail's size, copies
// of photos on the desktop and a mail program that can't be started.
class tst_SendPhotos : public QObject {
    Q_OBJECT

    QTemporaryDir m_place;
    QStringList m_said;
    const Messages::Answers m_answers{[this](const Messages::Message& message) {
        m_said << message.text;
        return QMessageBox::Yes;
    }};

    // A mail program that keeps what it is told.
    QString mailFile() const { return m_place.filePath("mail.txt"); }
    QString mail() const {
        QFile file(mailFile());
        return file.open(QFile::ReadOnly) ? QString::fromUtf8(file.readAll()) : QString();
    }

private slots:
    void init() {
        // A mail left by the test before would end the next wait at once.
        QFile::remove(mailFile());
        m_said.clear();
        QFile program(m_place.filePath("mailer"));
        QVERIFY(program.open(QFile::WriteOnly));
        // The text goes to a second file that is then renamed, so mail() can't read half a mail.
        // Printing with %s leaves percent signs and backslashes in the argument as they are.
        program.write("#!/bin/sh\nprintf %s \"$1\" > " + QFile::encodeName(mailFile()) + ".new\nmv " +
                      QFile::encodeName(mailFile()) + ".new " + QFile::encodeName(mailFile()) + "\n");
        // Must be closed before it is started: Linux refuses to run a file that is open for
        // writing.
        program.close();
        program.setPermissions(QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner);
        qputenv("MAILER", QFile::encodeName(program.fileName()));
    }

    void aJobWithAnyName() {
        SampleJob sample;
        const int folder = sample.addFolder("土工");
        for (const char* title : {"着工前", "100%完了 & 検査", "3"})
            sample.addPhoto(folder, title);
        sample.addDrawing(2, "断面図");
        sample.database().execute("DELETE FROM tManageInfo");
        sample.database().insert(
            "tManageInfo",
            {{"ID", 1}, {"KojiName", "A&B's 工事 #1"}, {"OrderChargeEmail", "yamada@example.co.jp"}});
        sample.close();
        // The job is opened through a link whose name has a quote, a comma, a blank and a #.
        // Below, the attached paths must exist and have no comma in them.
        const QString place = m_place.filePath("A&B's, 工事 #1");
        QVERIFY(QFile::link(sample.folder(), place));
        ProjectDatabase job(ProjectDatabase::Owner::Library);
        QVERIFY(job.OpenProjectFile(place + "/Photo.lxg"));

        // Photo 2 is named first and has the drawing, so the text must run photo 2, its drawing,
        // photo 1, and the files number three photos and one drawing, 4 in all.
        mdlSendMail::SendPhotoMail(job, {2, 1, 3}, nullptr);
        QTRY_VERIFY(!mail().isEmpty());
        const QUrl url(mail());
        QCOMPARE(url.path(), "yamada@example.co.jp");
        const QUrlQuery parts(url);
        const QString text = parts.queryItemValue("body", QUrl::FullyDecoded);
        QVERIFY(text.startsWith("工事名称: A&B's 工事 #1\r\n"));
        QVERIFY(text.indexOf("写真タイトル: 100%完了 & 検査") < text.indexOf("参考図タイトル: 断面図"));
        QVERIFY(text.indexOf("参考図タイトル: 断面図") < text.indexOf("写真タイトル: 着工前"));
        const QStringList files = parts.allQueryItemValues("attach", QUrl::FullyDecoded);
        QCOMPARE(files.size(), 4);
        for (const QString& file : files)
            QVERIFY2(QFile::exists(file) && !file.contains(u','), qPrintable(file));
        QVERIFY(files[0].endsWith("P0000002.JPG"));
    }

    // What could attach any other file.
    void strangeAddresses() {
        for (const char* address :
             {"a@example.com?attach=/etc/passwd", "a@example.com',attachment='/etc/passwd",
              "a@example.com%3Fattach=/etc/passwd", "mailto:a@example.com", "-a@example.com"}) {
            // The expected mail is the same in each round, so one left over would pass for the new
            // one.
            QFile::remove(mailFile());
            OutgoingMail{address, "text", {}}.send(nullptr);
            QTRY_VERIFY(!mail().isEmpty());
            QCOMPARE(mail(), "mailto:?body=text");
        }
    }

    void pathsInTexts() {
        // Each backslash becomes its wide form, one for one, so that \n or \c can't turn into a
        // control sequence on the way through a shell.
        OutgoingMail{{}, "C:\\new A\\cut \\\\nattach", {}}.send(nullptr);
        QTRY_VERIFY(!mail().isEmpty());
        QCOMPARE(QUrlQuery(QUrl(mail())).queryItemValue("body", QUrl::FullyDecoded),
                 "C:＼new A＼cut ＼＼nattach");
    }

    // KDE itself hands Thunderbird an address, for which it attaches nothing.
    void filesForThunderbirdOnKde() {
        const auto write = [](const QString& path, const QByteArray& content) {
            QFile file(path);
            return QDir().mkpath(QFileInfo(path).path()) && file.open(QFile::WriteOnly) &&
                   file.write(content) > 0 && file.setPermissions(QFile::ReadOwner | QFile::ExeOwner);
        };
        const QString thunderbird = m_place.filePath("thunderbird"),
                      data = QStandardPaths::writableLocation(QStandardPaths::GenericDataLocation),
                      config = QStandardPaths::writableLocation(QStandardPaths::GenericConfigLocation);
        // Were the mail handed over KDE's own way, this copy of the script would write down a
        // mailto address and the comparison at the end would fail.
        QVERIFY(QFile::copy(m_place.filePath("mailer"), m_place.filePath("kde-open5")));
        // The script keeps one argument only, so what Thunderbird is given is joined into one with
        // $*. MAILER is read here, before it is unset.
        QVERIFY(write(thunderbird, "#!/bin/sh\nexec " + qgetenv("MAILER") + " \"$*\"\n"));
        QVERIFY(write(data + "/applications/thunderbird.desktop",
                      "[Desktop Entry]\nType=Application\nName=Thunderbird\nExec=" +
                          QFile::encodeName(thunderbird) + " %u\n"));
        QVERIFY(write(config + "/mimeapps.list",
                      "[Default Applications]\nx-scheme-handler/mailto=thunderbird.desktop\n"));
        const QByteArray path = qgetenv("PATH"), desktop = qgetenv("XDG_CURRENT_DESKTOP");
        // Runs on an early return from a failed check too. MAILER isn't restored, as init() sets
        // it for each test.
        const auto restore = qScopeGuard([&] {
            qputenv("PATH", path);
            qputenv("XDG_CURRENT_DESKTOP", desktop);
            qunsetenv("KDE_SESSION_VERSION");
        });
        qunsetenv("MAILER");
        qputenv("PATH", QFile::encodeName(m_place.path()) + ':' + path);
        qputenv("XDG_CURRENT_DESKTOP", "KDE");
        qputenv("KDE_SESSION_VERSION", "5");
        OutgoingMail{{}, "text", {thunderbird}}.send(nullptr);
        QTRY_COMPARE_WITH_TIMEOUT(mail(), "-compose body=text,attachment='" + thunderbird + "'", 30000);
    }

    void manyPhotos() {
        SampleJob sample;
        sample.addPhotos(sample.addFolder("土工"), 500);
        sample.close();
        ProjectDatabase job(ProjectDatabase::Owner::Library);
        QVERIFY(job.OpenProjectFile(sample.databaseFile()));
        QList<int> photos;
        for (int photo = 1; photo <= 500; ++photo)
            photos << photo;
        mdlSendMail::SendPhotoMail(job, photos, nullptr);
        QCOMPARE(m_said.size(), 1);
        QCOMPARE(mail(), QString());

        // What is reckoned beforehand is what the mail program gets.
        const OutgoingMail few = mdlSendMail::ComposePhotoMail(job, photos.first(20));
        few.send(nullptr);
        QTRY_VERIFY_WITH_TIMEOUT(!mail().isEmpty(), 30000);
        // Two files come from each of these photos.
        QCOMPARE(QUrlQuery(QUrl(mail())).allQueryItemValues("attach").size(), 40);
        // fullness() is a share of 131072 characters, so the tolerance of 0.002 allows about 262
        // of them.
        QVERIFY2(std::abs(double(mail().size()) / 131072 - few.fullness()) < 0.002, qPrintable(mail()));
    }

    void copies() {
        SampleJob sample;
        const int folder = sample.addFolder("土工");
        for (int i = 0; i < 3; ++i)
            sample.addPhoto(folder);
        // Photo 2 stays in the database without its file: alone it brings the second message, and
        // among the three it is passed over.
        QFile::remove(sample.folder() + "/PHOTO/PIC/P0000002.JPG");
        sample.close();
        frmMain main;
        main.showNormal();
        QVERIFY(main.session.open(sample.databaseFile()));
        main.folders->select(folder);
        const QString desktop =
            basGetSpecialFolder::GetSpecialFolder(basGetSpecialFolder::CSIDL_DESKTOPDIRECTORY);
        main.commands.run("PICFILE_SEND_DESKTOP");
        main.photos->select({2});
        main.commands.run("PICFILE_SEND_DESKTOP");
        QCOMPARE(m_said, (QStringList{"コピーする写真が選択されていません",
                                      "コピーする写真ファイルが取得できませんでした。"}));
        QVERIFY(QDir().mkpath(desktop));
        main.photos->select({3, 2, 1});
        main.commands.run("PICFILE_SEND_DESKTOP");
        QCOMPARE(QDir(desktop).entryList(QDir::Files), (QStringList{"P0000001.JPG", "P0000003.JPG"}));
        main.session.close(false);
    }

    void noMailProgram() {
        qputenv("MAILER", "/no/such/program");
        OutgoingMail{{}, "text", {}}.send(nullptr);
        // The failure may be told only after send() has returned, hence the wait.
        QTRY_COMPARE(m_said.size(), 1);
        QVERIFY(m_said[0].startsWith("メール ソフトを起動できませんでした。"));
    }
};

QTEST_MAIN(tst_SendPhotos)
#include "tst_SendPhotos.moc"
