// Whether a newer version of the program is out, and its installer. The maker's feed tells: it and the
// installer come from one host and over HTTPS; a server on this computer needs no HTTPS.
#pragma once

#include <QDateTime>
#include <QString>
#include <QUrl>

class QNetworkRequest;
class QWidget;

namespace mdlUpdate {

// The latest version, as a feed tells of it.
struct UpdateInfo {
    QString Title;
    QUrl Link; // to its installer
    QDateTime PubDate;
    QString Rights;
    qint64 FileSize = 0;
    QByteArray MD5; // hexadecimal
};

QString GetLocalFeedPath(); // of the installed version
UpdateInfo ReadFeed(const QByteArray& feed);
bool IsValidFeed(const UpdateInfo& info);
bool IsNewer(const UpdateInfo& fetched, const UpdateInfo& local);

// Looks for an update, and downloads its installer when the user wants it. He is told what came of it.
void CheckUpdate(QWidget* owner);

QString GetDownloadedFile(); // in this run of the program; empty without one
// Gives it to the desktop, which asks the user before anything is installed.
void RunDownloadedFile();

// For whatever comes from the update server: it can't lead to another one.
bool IsSafe(const QUrl& address);
QNetworkRequest RequestOf(const QUrl& address);

} // namespace mdlUpdate
