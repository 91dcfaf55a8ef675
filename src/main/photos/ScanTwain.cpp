/*
 * Reads sheets on a second thread while the calling one shows progress and passes on the wish to
 * stop. Each sheet is saved as a JPEG in the temporary folder and listed, and the list decides the
 * result. The list belongs to the reading thread until its future is fetched.
 */
#include "ScanTwain.h"

#include "Failure.h"
#include "Images.h"
#include "Messages.h"
#include "ProgressWindow.h"
#include "Scanners.h"
#include "basErrTrap.h"
#include "basTempPath.h"
#include "frmSelectScanner.h"

#include <atomic>
#include <chrono>
#include <future>
#include <optional>

static const QString title = QStringLiteral("TWAIN 機器からの取り込み");

ScanTwain::ScanTwain() : m_folder(basTempPath::GetTempFolder() + "~tmXXXXXX") {}

bool ScanTwain::Scan(QWidget* owner) {
    using namespace std::chrono_literals;
    m_files.clear();
    // Lives until Scan returns, because its destructor shuts SANE down, which must not happen
    // during reading.
    std::optional<Scanners> scanners;
    QList<Scanners::Device> devices;
    const auto find = [&] {
        scanners.emplace();
        devices = scanners->find();
    };
    if (!basErrTrap::reported([&] { frmSelectScanner::await(find); })) return false;
    if (devices.isEmpty()) {
        Messages::warn(owner, "データの取り込み可能な TWAIN 機器が見つかりません。", title);
        return false;
    }
    frmSelectScanner dialog(devices, owner);
    if (dialog.exec() != QDialog::Accepted) return false;

    Scanner& scanner = *dialog.scanner();
    // Counts beside m_files because the waiting thread may read an atomic, but not the list, while
    // sheets arrive.
    std::atomic<int> count = 0;
    const auto keep = [&](const QImage& sheet) {
        const QString path = m_folder.filePath(QString("scan%1.jpg").arg(count + 1, 4, 10, QChar('0')));
        Images::saveJpeg(sheet, path, 90);
        m_files << path;
        ++count;
    };
    std::future<void> reading =
        std::async(std::launch::async, [&] { scanner.scan(dialog.settings(), keep); });
    bool isCancelled = false;
    {
        ProgressWindow progress(owner, "スキャナから読み取っています...", "読み取りを中止しますか？", title);
        // Goes on after a cancel until the thread has ended, since that thread uses locals of this
        // function.
        while (reading.wait_for(50ms) != std::future_status::ready)
            if (!progress.step(0, QString("%1 枚目を読み取っています...").arg(count + 1)) && !isCancelled) {
                isCancelled = true;
                scanner.cancel();
            }
    }
    try {
        // Rethrows what the reading thread threw.
        reading.get();
    } catch (const Failure& failure) {
        const QString kept =
            m_files.isEmpty()
                ? QString()
                : QString("\n\nそれまでに読み取った %1 枚は取り込まれます。").arg(m_files.size());
        if (!isCancelled) Messages::warn(owner, failure.description() + kept, title);
    }
    return !m_files.isEmpty();
}
