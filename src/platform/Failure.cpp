/*
 * Turns the system's error numbers into failures with a number for callers and a Japanese text for
 * the user. The way leads through fromErrno: a garbled name is ruled out first, then a table is
 * searched, and whatever the table lacks becomes a DeviceError with the system's own words. A
 * path, where there is one, stands on a second line of the text.
 */
#include "Failure.h"

#include <QDir>
#include <QFileInfo>

#include <cerrno>
#include <cstring>

namespace {

struct Meaning {
    int error;
    Failure::Number number;
    const char* text;
};

constexpr char noServer[] = "サーバーが応答しません。サーバーの電源とネットワークを確認してください。";

// The search ends at the first row with the error, so a second row for the same one would never be
// reached.
constexpr Meaning meanings[] = {
    {ENOENT, Failure::FileNotFound, "ファイルが見つかりません。"},
    {ENOTDIR, Failure::PathNotFound, "フォルダが見つかりません。"},
    {EACCES, Failure::AccessDenied, "アクセスが許可されていません。"},
    {EPERM, Failure::AccessDenied, "アクセスが許可されていません。"},
    {EROFS, Failure::AccessDenied, "書き込みできないディスクです。"},
    {EBUSY, Failure::AccessDenied, "ほかのプログラムが使用しています。"},
    {ETXTBSY, Failure::AccessDenied, "ほかのプログラムが使用しています。"},
    {EISDIR, Failure::AccessDenied, "同じ名前のフォルダがあります。"},
    {EEXIST, Failure::FileExists, "同じ名前のファイルがあります。"},
    {ENOSPC, Failure::DiskFull, "ディスクの空き容量が足りません。"},
    {EDQUOT, Failure::DiskFull, "ディスクの割り当て容量を超えました。"},
    {ENOMEM, Failure::OutOfMemory, "メモリが不足しています。"},
    {EINVAL, Failure::BadFileName, "ファイル名が正しくありません。"},
    {ENAMETOOLONG, Failure::BadFileName, "ファイル名が長すぎます。"},
    {ENXIO, Failure::DeviceUnavailable, "デバイスが準備されていません。"},
    {ENODEV, Failure::DeviceUnavailable, "デバイスが準備されていません。"},
    {EIO, Failure::DeviceError, "ディスクまたはサーバーの読み書きに失敗しました。"},
    {ETIMEDOUT, Failure::DeviceError, noServer},
    {EHOSTDOWN, Failure::DeviceError, noServer},
    {EHOSTUNREACH, Failure::DeviceError, noServer},
    {ENOTCONN, Failure::DeviceError, noServer},
    {EBADF, Failure::DeviceError,
     "サーバーのファイルを読み書きできません。やり直してもできないときは、データを開き直してください。"},
    {ESTALE, Failure::DeviceError, "ファイルはサーバーで置き換えられたか、削除されました。"},
    {EOPNOTSUPP, Failure::DeviceError, "この保存先では、この操作をおこなえません。"},
    {ENOLCK, Failure::DeviceError, "この保存先では、使用中のファイルを保護できません。"},
#ifdef ENOMEDIUM
    {ENOMEDIUM, Failure::DiskNotReady, "ディスクが準備されていません。"},
#endif
};

} // namespace

// The UTF-8 text is made from the member, since the parameter has been moved away by then. This
// relies on m_description being declared before m_utf8.
Failure::Failure(int number, QString description, QString source)
    : m_number(number),
      m_description(std::move(description)),
      m_source(std::move(source)),
      m_utf8(m_description.toUtf8()) {}

// The pointer holds only as long as this failure, which is why the bytes are a member and not made
// here.
const char* Failure::what() const noexcept {
    return m_utf8.constData();
}

// The error comes by value, so the questions put to the disk below may change errno without harm.
Failure Failure::fromErrno(int error, const QString& path) {
    const auto describe = [&](const QString& text) {
        return path.isEmpty() ? text : text + QLatin1Char('\n') + path;
    };
    // Out of a ZIP file from Windows, say. Photos with good names may lie in a folder with a garbled one.
    if (error == ENOENT && path.contains(QChar::ReplacementCharacter)) {
        // When both folder and name are garbled, the folder is named, as it has to be renamed
        // first.
        const bool isFolder = QFileInfo(path).path().contains(QChar::ReplacementCharacter);
        return Failure(
            FileNotFound,
            describe(QString("%1名前が文字化けしています。ファイルマネージャーで名前を変更してください。")
                         .arg(isFolder ? "フォルダの" : "")));
    }
    for (const Meaning& meaning : meanings) {
        if (meaning.error != error) continue;
        // The system reports ENOENT for a missing folder, too. For /a/b.txt without /a the result
        // is 76 (PathNotFound), not 53.
        const bool folderMissing = error == ENOENT && !path.isEmpty() && !QFileInfo(path).dir().exists();
        return folderMissing ? Failure(PathNotFound, describe(QStringLiteral("フォルダが見つかりません。")))
                             : Failure(meaning.number, describe(QString::fromUtf8(meaning.text)));
    }
    return Failure(DeviceError, describe(QStringLiteral("ファイルの読み書きに失敗しました。(%1)")
                                             .arg(QString::fromLocal8Bit(std::strerror(error)))));
}
