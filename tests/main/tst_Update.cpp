// The way of an update from the maker's server to the desktop, and what must not come that way.
#include "Messages.h"
#include "basRegCtrlEx.h"
#include "mdlUpdate.h"

#include <QApplication>
#include <QCryptographicHash>
#include <QDesktopServices>
#include <QDialog>
#include <QDir>
#include <QFile>
#include <QFileInfo>
#include <QHash>
#include <QHostAddress>
#include <QRegularExpression>
#include <QTcpServer>
#include <QTcpSocket>
#include <QTest>
#include <QTimer>
#include <QUrl>

// Files by their paths, on this computer.
class Server : public QTcpServer {
public:
    // Path to content. A path that is not in here is answered with 404.
    QHash<QString, QByteArray> files;

    Server() {
        // No port is given, so the system picks a free one; address() asks for it afterwards.
        listen(QHostAddress::LocalHost);
        connect(this, &QTcpServer::newConnection, this, [this] {
            QTcpSocket* client = nextPendingConnection();
            connect(client, &QTcpSocket::readyRead, client, [this, client] {
                // The request line "GET /new HTTP/1.1", split at its blanks, has the path at index
                // 1. The headers are read and dropped, as the answer depends on the path alone.
                const QString path = client->readLine().split(' ').value(1);
                client->readAll();
                const QByteArray content = files.value(path);
                client->write("HTTP/1.1 " + QByteArray(files.contains(path) ? "200 OK" : "404 Not Found") +
                              "\r\nConnection: close\r\nContent-Length: " +
                              QByteArray::number(content.size()) + "\r\n\r\n" + content);
                // Closes only after the written bytes have been sent, so the answer is not cut
                // short.
                client->disconnectFromHost();
            });
        });
    }

    QString address(const QString& path) const {
        return QString("http://127.0.0.1:%1%2").arg(serverPort()).arg(path);
    }
};

// Builds a feed with one item. Size and MD5 are taken from the installer given here, not from what
// the server hands out, so a test can announce one file and deliver another.
static QByteArray feed(const QString& link, const QString& date, const QByteArray& installer) {
    return QString("<?xml version=\"1.0\" encoding=\"UTF-8\"?><rss version=\"2.0\"><channel><item>"
                   "<title>LX8アップデートファイル</title><link>%1</link><pubDate>%2</pubDate>"
                   "<copyright>Velquin</copyright><comments>FileSize:%3</comments><comments>MD5:%4</comments>"
                   "</item></channel></rss>")
        .arg(link, date)
        .arg(installer.size())
        .arg(QString::fromLatin1(
            QCryptographicHash::hash(installer, QCryptographicHash::Md5).toHex().toUpper()))
        .toUtf8();
}

class tst_Update : public QObject {
    Q_OBJECT

public slots:
    // Called by QDesktopServices by its name, therefore a slot with a QUrl. It records the address
    // instead of opening the file.
    void open(const QUrl& url) { m_opened << url; }

private:
    QList<QUrl> m_opened;

private slots:
    void initTestCase() {
        QDesktopServices::setUrlHandler("file", this, "open");
        // The local feed is the state the program compares with. Its date is the one of the
        // "nothing new" row, while the other rows with a readable date are a month later.
        QDir().mkpath(QFileInfo(mdlUpdate::GetLocalFeedPath()).path());
        QFile local(mdlUpdate::GetLocalFeedPath());
        QVERIFY(local.open(QIODevice::WriteOnly));
        local.write(feed("https://www.velquin.example/a", "2026/01/01 00:00:00", "x"));
    }

    // told is a pattern for the one message expected; empty means that the update arrives. The
    // feed announces 300,000 times 'i' in each row, so served alone decides whether size and
    // checksum agree.
    void checks_data() {
        QTest::addColumn<QString>("link");
        QTest::addColumn<QString>("date");
        QTest::addColumn<QByteArray>("served");
        QTest::addColumn<QString>("told");
        const QByteArray installer(300'000, 'i');
        const QString later = "2026-02-01T00:00:00";
        QTest::newRow("nothing new") << "/new"
                                     << "2026/01/01 00:00:00" << installer << "ありませんでした";
        // A date in another format than the two used here is told like an old one.
        QTest::newRow("no date") << "/new"
                                 << "Wed, 15 Jul 2026 10:00:00 GMT" << installer << "ありませんでした";
        QTest::newRow("another server") << "http://127.0.0.2/new" << later << installer << "場所が正しくない";
        QTest::newRow("another file") << "/new" << later << QByteArray(300'000, 'o') << "破棄しました";
        // The server gives the length of the shortened content, so the transfer itself ends
        // without an error and only the numbers from the feed show that something is missing.
        QTest::newRow("half a file") << "/new" << later << installer.first(200'000) << "破棄しました";
        // The server has no such path either, yet the message expected is about saving and not the
        // one for "/gone".
        QTest::newRow("a hidden name") << "/.new" << later << installer << "保存できませんでした";
        QTest::newRow("no file") << "/gone" << later << installer << "エラー|ダウンしている";
        QTest::newRow("an update") << "/new" << later << installer << "";
    }

    void checks() {
        QFETCH(QString, link);
        QFETCH(QString, date);
        QFETCH(QByteArray, served);
        QFETCH(QString, told);
        Server server;
        // The port is known only now, so a path is completed here, while a full address stays as
        // it is and leads to another host than the feed.
        const QString address = link.startsWith(u'/') ? server.address(link) : link;
        server.files = {{"/feed.xml", feed(address, date, QByteArray(300'000, 'i'))}, {"/new", served}};
        basRegCtrlEx::SaveAppSetting("Common", "UpdateFeed", server.address("/feed.xml"));

        QStringList messages;
        const Messages::Answers user([&](const Messages::Message& message) {
            messages << message.text;
            return QMessageBox::Ok;
        });
        QTimer hand;
        // CheckUpdate asks in a modal dialog and returns only after the answer. The timer goes on
        // firing in the event loop of the dialog and presses Y as soon as the question is there.
        connect(&hand, &QTimer::timeout, this, [] {
            auto* question = qobject_cast<QDialog*>(QApplication::activeModalWidget());
            if (question && question->objectName() == u"frmUpdateInfo") QTest::keyClick(question, Qt::Key_Y);
        });
        hand.start(5);
        // Taken before the check, because a refused update must leave the downloaded file as it
        // was, whatever that was.
        const QString before = mdlUpdate::GetDownloadedFile();
        mdlUpdate::CheckUpdate(nullptr);
        const QString file = mdlUpdate::GetDownloadedFile();
        if (!told.isEmpty()) {
            QCOMPARE(messages.size(), 1);
            QVERIFY2(messages[0].contains(QRegularExpression(told)), qPrintable(messages[0]));
            QCOMPARE(file, before);
            return;
        }
        // Only the last row comes this far: the update arrives without a message, under its name
        // from the link and without the right to be executed.
        QCOMPARE(messages, QStringList());
        QCOMPARE(QFileInfo(file).fileName(), "new");
        QVERIFY(!QFileInfo(file).isExecutable());
        mdlUpdate::RunDownloadedFile();
        QCOMPARE(m_opened, QList<QUrl>{QUrl::fromLocalFile(file)});
        // With the handler gone the file cannot be opened, and the message must end with its path
        // so that the user can find it. No later row needs the handler.
        QDesktopServices::unsetUrlHandler("file"); // no program takes it
        mdlUpdate::RunDownloadedFile();
        QVERIFY(messages.value(0).endsWith(file));
        QDir(QFileInfo(file).path()).removeRecursively();
    }

    void trustsOnlyHttps() {
        QVERIFY(mdlUpdate::IsSafe(QUrl("https://www.velquin.example/feed.xml")));
        // Only the scheme differs from the address above.
        QVERIFY(!mdlUpdate::IsSafe(QUrl("http://www.velquin.example/feed.xml")));
        QVERIFY(!mdlUpdate::IsSafe(QUrl("file:///etc/passwd")));
    }
};

QTEST_MAIN(tst_Update)
#include "tst_Update.moc"
