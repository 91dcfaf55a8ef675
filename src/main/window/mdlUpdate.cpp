/*
 * Looks for an update by comparing the server's feed with the one installed beside the program, by
 * publication date. CheckUpdate() fetches and judges the feed, asks the user and has the installer
 * downloaded; its path waits in downloadedFile. RunDownloadedFile() opens it later, and does
 * nothing if no download has succeeded.
 */
#include "mdlUpdate.h"

#include "Messages.h"
#include "Paths.h"
#include "PointerHourglass.h"
#include "Xml.h"
#include "basRegCtrl2.h"
#include "basRegCtrlEx.h"
#include "basShell.h"
#include "frmDownloadStatus.h"
#include "frmUpdateInfo.h"
#include "mdlLX6App.h"

#include <QDeadlineTimer>
#include <QEventLoop>
#include <QFileInfo>
#include <QHostAddress>
#include <QNetworkAccessManager>
#include <QNetworkReply>
#include <QNetworkRequest>
#include <QTimer>

#include <memory>
#include <optional>

static const QString title = "アップデートの通知";

// --- feeds -----------------------------------------------------------------------------------------------

QString mdlUpdate::GetLocalFeedPath() {
    return mdlLX6App::GetAppPath() + "/Update/lx8update.xml";
}

// By the places of its digits, whatever stands between them: 2009/07/15 10:00:00.
static QDateTime dateOf(const QString& text) {
    const auto number = [&](int place, int digits) { return text.mid(place, digits).toInt(); };
    // A shorter text, such as a date without a time, gives an invalid date. Text after the 19th
    // character is ignored, a time zone too: the result is taken as local time.
    if (text.size() < 19) return {};
    const QDate date(number(0, 4), number(5, 2), number(8, 2));
    const QTime time(number(11, 2), number(14, 2), number(17, 2));
    return date.isValid() && time.isValid() ? QDateTime(date, time) : QDateTime();
}

mdlUpdate::UpdateInfo mdlUpdate::ReadFeed(const QByteArray& feed) {
    UpdateInfo info;
    const Xml::Loaded loaded = Xml::parse(feed);
    const QDomElement root = loaded.document.documentElement();
    // What can't be read comes back as an empty UpdateInfo, which IsValidFeed() refuses; callers
    // need no other sign of failure.
    if (!loaded || root.tagName() != u"rss") return info;
    // Only the first item counts. A missing element has an empty text, so its field stays empty or
    // invalid.
    const QDomElement item = root.firstChildElement("channel").firstChildElement("item");
    const auto text = [&](const char* name) { return item.firstChildElement(name).text().trimmed(); };
    info.Title = text("title");
    info.Link = QUrl(text("link"), QUrl::StrictMode);
    info.PubDate = dateOf(text("pubDate"));
    info.Rights = text("copyright");
    // Size and checksum stand in comments elements, told apart by their prefix: "FileSize: 1234"
    // gives 1234. If a prefix comes twice, the later one wins.
    for (QDomElement comment = item.firstChildElement("comments"); !comment.isNull();
         comment = comment.nextSiblingElement("comments")) {
        const QString content = comment.text().trimmed();
        if (content.startsWith(u"FileSize:")) info.FileSize = content.mid(9).trimmed().toLongLong();
        // In small letters, because the download compares it with the output of toHex().
        if (content.startsWith(u"MD5:")) info.MD5 = content.mid(4).trimmed().toLatin1().toLower();
    }
    return info;
}

bool mdlUpdate::IsValidFeed(const UpdateInfo& info) {
    // The size must be above zero also because the download's progress is divided by it.
    return info.Title.contains(u"LX8アップデートファイル") && info.Link.isValid() && !info.Link.isEmpty() &&
           info.PubDate.isValid() && !info.Rights.isEmpty() && info.FileSize > 0;
}

bool mdlUpdate::IsNewer(const UpdateInfo& fetched, const UpdateInfo& local) {
    // Without a readable local feed, each valid one from the server counts as newer. Equal dates
    // don't, so an installed update isn't offered again.
    return IsValidFeed(fetched) && (!IsValidFeed(local) || fetched.PubDate > local.PubDate);
}

// --- the server ------------------------------------------------------------------------------------------

bool mdlUpdate::IsSafe(const QUrl& address) {
    const QString host = address.host();
    // Plain http is accepted only from this computer itself, by name or by loopback address; other
    // hosts need https.
    const bool isHere = host == u"localhost" || QHostAddress(host).isLoopback();
    return !host.isEmpty() && (address.scheme() == u"https" || (address.scheme() == u"http" && isHere));
}

QNetworkRequest mdlUpdate::RequestOf(const QUrl& address) {
    QNetworkRequest request(address);
    // Redirects are followed only within the same scheme, host and port, so what was checked of
    // the address still holds for the place that answers.
    request.setAttribute(QNetworkRequest::RedirectPolicyAttribute, QNetworkRequest::SameOriginRedirectPolicy);
    // After 30 seconds without any data the reply ends with an error, so that nobody waits for a
    // silent server forever.
    request.setTransferTimeout(30'000);
    return request;
}

// Waits for the answer in a local event loop and returns nothing on any network error. An answer
// of more than 1048576 bytes is aborted, which also counts as an error.
static std::optional<QByteArray> fetch(const QUrl& address) {
    constexpr qint64 longest = 1 << 20;
    if (!mdlUpdate::IsSafe(address)) return {};
    QNetworkAccessManager network;
    // Declared after the manager, so that the reply is destroyed before it.
    const std::unique_ptr<QNetworkReply> reply(network.get(mdlUpdate::RequestOf(address)));
    QEventLoop loop;
    QObject::connect(reply.get(), &QNetworkReply::finished, &loop, &QEventLoop::quit);
    QObject::connect(reply.get(), &QNetworkReply::downloadProgress, reply.get(),
                     [&](qint64 received, qint64) {
                         if (received > longest) reply->abort();
                     });
    // Clicks and keys are held back meanwhile, so the user can't start a second check during the
    // first.
    loop.exec(QEventLoop::ExcludeUserInputEvents);
    if (reply->error() != QNetworkReply::NoError) return {};
    return reply->readAll();
}

// --- the check -------------------------------------------------------------------------------------------

static QString downloadedFile;

void mdlUpdate::CheckUpdate(QWidget* owner) {
    const QUrl address(basRegCtrlEx::GetAppSettingText("Common", "UpdateFeed",
                                                       "https://www.velquin.example/update/lx8update.xml"));
    std::optional<QByteArray> feed;
    {
        // In a block of its own, so that the hourglass is gone before a message or dialog opens.
        const PointerHourglass hourglass;
        feed = fetch(address);
    }
    if (!feed) return Messages::warn(owner, "インターネットに接続できませんでした。", title);
    const UpdateInfo fetched = ReadFeed(*feed);
    const QString local = GetLocalFeedPath();
    const UpdateInfo installed = QFileInfo(local).isFile() ? ReadFeed(Paths::readFile(local)) : UpdateInfo();
    if (!IsNewer(fetched, installed))
        return Messages::inform(owner, "現在、利用可能なアップデートファイルはありませんでした。", title);
    // The link comes out of the feed, so it has to pass the same test as the feed's address and
    // name the same host.
    if (!IsSafe(fetched.Link) || fetched.Link.host() != address.host())
        return Messages::warn(owner,
                              "アップデートファイルの場所が正しくないため、ダウンロードしませんでした。\n" +
                                  fetched.Link.toDisplayString(),
                              title);
    if (frmUpdateInfo(owner).exec() != QDialog::Accepted) return;
    frmDownloadStatus download(fetched, owner);
    download.exec();
    // The path decides, not the result of exec(): a cancel confirmed just after the download
    // finished clears the path.
    if (!download.DownloadFile().isEmpty()) downloadedFile = download.DownloadFile();
}

QString mdlUpdate::GetDownloadedFile() {
    return downloadedFile;
}

// The desktop's command tells when no program takes the file: after a moment, on a busy computer after
// seconds.
static bool isTaken(const QString& file) {
    // The callback holds a second reference to the flag. Once the count is back to 1 the callback
    // is gone and no refusal can follow. Shared ownership also keeps the flag alive for a callback
    // that comes after this function has returned.
    const auto isRefused = std::make_shared<bool>(false);
    basShell::ShellOpen(file, [isRefused] { *isRefused = true; });
    const auto canStillTell = [&] { return isRefused.use_count() > 1; };
    // Looks every 50 ms, for 15 seconds at the most, and lets events run in between so that the
    // refusal can arrive. Silence to the end counts as taken.
    for (const QDeadlineTimer patience(15000); canStillTell() && !patience.hasExpired();) {
        QEventLoop loop;
        QTimer::singleShot(50, &loop, &QEventLoop::quit);
        loop.exec();
    }
    return !*isRefused;
}

void mdlUpdate::RunDownloadedFile() {
    // An empty path, or a file deleted since, ends here without a message.
    if (!QFileInfo(downloadedFile).isFile()) return;
    if (!isTaken(downloadedFile))
        return Messages::warn(nullptr,
                              "アップデートファイルを開くプログラムが見つかりませんでした。\n"
                              "ファイルは次の場所に保存してあります。\n\n" +
                                  downloadedFile,
                              title);
    // Tells when the file was opened, not that the installation was completed.
    basRegCtrl2::WriteRegValue(basRegCtrl2::HKEY_LOCAL_MACHINE, frmUpdateInfo::Key, "LastUpdate",
                               QDateTime::currentDateTime().toString("yyyy/MM/dd hh:mm:ss"));
}
