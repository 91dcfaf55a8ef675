// Downloads an installer, and shows how far it is. Only one that is whole is kept.
#pragma once

#include "mdlUpdate.h"

#include <QCryptographicHash>
#include <QDialog>
#include <QFile>
#include <QNetworkAccessManager>
#include <QPointer>

class QLabel;
class QNetworkReply;
class QProgressBar;
class QPushButton;

class frmDownloadStatus : public QDialog {
    Q_OBJECT

public:
    frmDownloadStatus(const mdlUpdate::UpdateInfo& update, QWidget* owner);
    ~frmDownloadStatus() override;

    QString DownloadFile() const { return m_downloadedFile; } // empty when there is none

    void reject() override; // the Cancel button, Escape and the close box

protected:
    void showEvent(QShowEvent* event) override;

private:
    void start();
    void receive();
    void finish();
    void fail(const QString& reason);
    QString faultOfFile() const;

    const mdlUpdate::UpdateInfo m_update;
    QNetworkAccessManager m_network;
    QPointer<QNetworkReply> m_reply;
    QString m_folder; // new, and the user's alone
    QFile m_file;
    QCryptographicHash m_hash{QCryptographicHash::Md5};
    QString m_downloadedFile;

    QLabel* lblStatus1;
    QLabel* lblStatus2;
    QProgressBar* pbrStatus;
    QPushButton* cmdCancel;
};
