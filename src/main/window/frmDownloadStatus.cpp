/*
 * Fetches the file into a new temporary folder, hashes it as it arrives, and gives out its path
 * only when size and MD5 agree with the feed. Showing the dialog queues start(); then receive()
 * takes each piece, and finish() takes the rest, checks the whole and accepts. Errors on the way
 * go through fail(), which clears m_reply; finish() reads that as a sign that the dialog has
 * already been closed.
 */
#include "frmDownloadStatus.h"

#include "Messages.h"
#include "Paths.h"
#include "basMoveForm.h"

#include <QDir>
#include <QLabel>
#include <QLocale>
#include <QNetworkReply>
#include <QNetworkRequest>
#include <QProgressBar>
#include <QPushButton>
#include <QShowEvent>
#include <QTemporaryDir>
#include <QVBoxLayout>

frmDownloadStatus::frmDownloadStatus(const mdlUpdate::UpdateInfo& update, QWidget* owner)
    : QDialog(owner),
      m_update(update),
      lblStatus1(new QLabel("アップデートサーバを探しています...")),
      lblStatus2(new QLabel),
      pbrStatus(new QProgressBar),
      cmdCancel(new QPushButton("キャンセル")) {
    setObjectName("frmDownloadStatus");
    setWindowTitle("ファイルのダウンロード");
    pbrStatus->setRange(0, 100);
    connect(cmdCancel, &QPushButton::clicked, this, &frmDownloadStatus::reject);
    auto* layout = new QVBoxLayout(this);
    layout->setSizeConstraint(QLayout::SetFixedSize);
    for (QWidget* widget : {static_cast<QWidget*>(lblStatus1), static_cast<QWidget*>(lblStatus2),
                            static_cast<QWidget*>(pbrStatus)}) {
        widget->setMinimumWidth(420);
        layout->addWidget(widget);
    }
    layout->addWidget(cmdCancel, 0, Qt::AlignRight);
    basMoveForm::CenterForm(this, 2, 2.8);
}

frmDownloadStatus::~frmDownloadStatus() {
    // The reply goes while the members that its slots use still exist. A finished download
    // outlives the dialog, so its folder stays.
    delete m_reply;
    if (m_downloadedFile.isEmpty() && !m_folder.isEmpty()) QDir(m_folder).removeRecursively();
}

void frmDownloadStatus::showEvent(QShowEvent* event) {
    QDialog::showEvent(event);
    // Queued, so that a failure in start() closes a dialog that is already shown. A window that
    // the desktop brings back, or a running reply, starts nothing new.
    if (!event->spontaneous() && !m_reply)
        QMetaObject::invokeMethod(this, &frmDownloadStatus::start, Qt::QueuedConnection);
}

// The name comes from the server: it must be a bare one.
void frmDownloadStatus::start() {
    QTemporaryDir place;
    const auto path = Paths::childFile(place.path(), m_update.Link.fileName());
    if (!place.isValid() || !path || m_update.Link.fileName().startsWith(u'.'))
        return fail("アップデートファイルを保存できませんでした。");
    // Up to here an early return lets QTemporaryDir remove the folder; from here on that is the
    // destructor's task.
    place.setAutoRemove(false);
    m_folder = place.path();
    m_file.setFileName(*path);
    // NewOnly makes the opening fail if the file exists already, instead of overwriting it.
    if (!m_file.open(QIODevice::WriteOnly | QIODevice::NewOnly)) return fail(m_file.errorString());

    m_reply = m_network.get(mdlUpdate::RequestOf(m_update.Link));
    const auto tell = [this](const char* text) { return [=, this] { lblStatus1->setText(text); }; };
    connect(m_reply, &QNetworkReply::socketStartedConnecting, this,
            tell("アップデートサーバと接続を確立しています..."));
    connect(m_reply, &QNetworkReply::requestSent, this, tell("アップデートサーバに接続しました。"));
    connect(m_reply, &QNetworkReply::readyRead, this, &frmDownloadStatus::receive);
    connect(m_reply, &QNetworkReply::finished, this, &frmDownloadStatus::finish);
}

void frmDownloadStatus::receive() {
    if (m_reply->error() != QNetworkReply::NoError) return;
    const QByteArray piece = m_reply->readAll();
    // The hash must get the same bytes as the file, in the same order, since faultOfFile() doesn't
    // read the file again.
    m_hash.addData(piece);
    if (m_file.write(piece) != piece.size()) return fail(m_file.errorString());
    const qint64 received = m_file.pos();
    // Ends an answer that goes on too long before it fills the disk. With a FileSize of 1000, 1010
    // bytes still pass here and 1011 don't.
    if (received > m_update.FileSize + 10) return fail(faultOfFile());
    const auto kilobytes = [](qint64 bytes) { return QLocale(QLocale::English).toString(bytes / 1024); };
    lblStatus1->setText("アップデートファイルをダウンロードしています...");
    lblStatus2->setText(QString("%1KB / %2KB").arg(kilobytes(received), kilobytes(m_update.FileSize)));
    // FileSize is above zero, because CheckUpdate() lets only valid feeds through. 250 of 1000
    // bytes give 25; the limit of 100 covers the few bytes of tolerance.
    pbrStatus->setValue(int(std::min<qint64>(100, received * 100 / m_update.FileSize)));
}

QString frmDownloadStatus::faultOfFile() const {
    // For a FileSize of 1000, sizes from 991 to 1009 pass, but the MD5 must match exactly. toHex()
    // writes small letters, as ReadFeed() stores them.
    const bool isWhole = m_file.size() > 0 && std::abs(m_file.size() - m_update.FileSize) < 10 &&
                         m_hash.result().toHex() == m_update.MD5;
    return isWhole ? QString()
                   : "ダウンロードしたファイルが正しくないため、破棄しました。\n"
                     "しばらくしてから、もう一度確認してください。";
}

void frmDownloadStatus::finish() {
    if (!m_reply) return;
    if (m_reply->error() != QNetworkReply::NoError) {
        lblStatus1->setText("アップデートサーバとの通信中にエラーが発生しました。");
        return fail(
            "システムは最新のアップデートファイルの確認が行えませんでした。インターネットに接続されていないか"
            "アップデートサーバがダウンしている可能性があります。\n" +
            m_reply->errorString());
    }
    // Takes what is still unread. If that fails, fail() has told the user and cleared m_reply, and
    // nothing more may be done here.
    receive();
    if (!m_reply) return;
    // Buffered bytes may reach the disk only now, so a full disk can show as late as this.
    const bool isWritten = m_file.flush();
    m_file.close();
    if (!isWritten) return fail(m_file.errorString());
    if (const QString fault = faultOfFile(); !fault.isEmpty()) return fail(fault);
    m_downloadedFile = m_file.fileName();
    done(Accepted);
}

void frmDownloadStatus::fail(const QString& reason) {
    if (m_reply) {
        // abort() emits finished, which would call finish() in the middle of the failure; so the
        // signals are cut first.
        m_reply->disconnect(this);
        m_reply->abort();
        m_reply->deleteLater();
        m_reply.clear();
    }
    Messages::warn(this, reason, windowTitle());
    // done() and not reject(), which would ask the user whether to break off.
    done(Rejected);
}

// The download goes on while the question is open, and may even finish and close the dialog behind
// it.
void frmDownloadStatus::reject() {
    cmdCancel->setEnabled(false);
    const Messages::Message question{.text = "ダウンロードを中断します。よろしいですか?",
                                     .title = windowTitle(),
                                     .buttons = QMessageBox::Ok | QMessageBox::Cancel,
                                     .preselected = QMessageBox::Cancel};
    const bool isSure = Messages::show(this, question) == QMessageBox::Ok;
    cmdCancel->setEnabled(true);
    if (!isSure) return;
    m_downloadedFile.clear(); // it may have come in the meantime
    // A dialog that finish() or fail() has closed in the meantime is hidden and must not be closed
    // twice. The cleared path is enough for the caller, which asks for DownloadFile() and not for
    // the result.
    if (isVisible()) QDialog::reject();
}
