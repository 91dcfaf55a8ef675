/*
 * Copies a list of files with several workers that draw their next index from a shared counter,
 * while the calling thread reports progress and passes on the user's wish to stop. Folders are
 * made beforehand, and the drive is flushed once the workers have ended. Single faults are
 * gathered under a mutex; a full disk stops the rest and is thrown at the end.
 */
#include "FileCopies.h"

#include "Background.h"
#include "ChangedFiles.h"
#include "Failure.h"
#include "Paths.h"
#include "Progress.h"
#include "basErrTrap.h"
#include "basFileIO.h"

#include <QFileInfo>
#include <QSet>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <future>
#include <mutex>
#include <optional>
#include <vector>

using namespace std::chrono_literals;

static void makeFolders(const QList<FileCopies::File>& files) {
    QSet<QString> made;
    for (const FileCopies::File& file : files) {
        const QString folder = QFileInfo(file.to).path();
        if (made.contains(folder)) continue;
        made << folder;
        basFileIO::CreateFolderPath(folder); // else copying tells what is wrong
    }
}

// A slow drive may take minutes. Whoever stops doesn't wait for it: the system writes all the same.
static void flush(const QList<FileCopies::File>& files, Progress& progress) {
    // A future from std::async would wait in its destructor, and giving up would not return early.
    std::future<void> writing =
        inBackground([folder = QFileInfo(files.first().to).path()] { Paths::flushDrive(folder); });
    while (writing.wait_for(50ms) != std::future_status::ready)
        if (!progress.step(1, {}, "ディスクへの書き込みが終わるのを待っています...")) return;
    writing.get();
}

QList<FileCopies::Fault> FileCopies::copy(const QList<File>& files, Progress& progress, int atOnce) {
    if (files.isEmpty()) return {};
    makeFolders(files);

    std::atomic<qsizetype> next = 0, done = 0;
    std::atomic<bool> stop = false;
    std::mutex mutex;
    QList<Fault> faults;
    std::optional<Failure> full;
    const auto work = [&] {
        // A file already begun is finished, since stop is only looked at between files.
        for (qsizetype file = next++; file < files.size() && !stop; file = next++) {
            try {
                ChangedFiles::copy(files[file].from, files[file].to, files[file].replaced);
            } catch (...) {
                // Nobody calls get() on the workers' futures, so an exception that escaped here
                // would be lost.
                const Failure failure = basErrTrap::CurrentFailure();
                const std::lock_guard guard(mutex);
                faults << Fault{file, failure.description().section(u'\n', 0, 0)};
                if (failure.number() == Failure::DiskFull) {
                    full = failure;
                    stop = true;
                }
            }
            ++done;
        }
    };
    std::vector<std::future<void>> workers;
    for (int i = 0; i < atOnce; ++i)
        workers.push_back(std::async(std::launch::async, work));
    for (const std::future<void>& worker : workers) {
        while (worker.wait_for(20ms) != std::future_status::ready) {
            // The counter runs past the end: with 10 files it may reach 14, and index 9 is shown.
            const File& current = files[std::min<qsizetype>(next, files.size() - 1)];
            if (!progress.step(double(done) / double(files.size()), {}, basFileIO::GetFileName(current.from)))
                stop = true;
        }
    }
    // All workers have ended, so this needs no lock.
    if (full) throw *full;
    if (faults.size() < files.size()) flush(files, progress);
    // Workers add faults as they happen, perhaps 7 before 2.
    std::ranges::sort(faults, {}, &Fault::file);
    return faults;
}
