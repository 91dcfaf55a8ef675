// Work on a thread of its own that nobody has to wait for: on a drive that is gone it may never end.
#pragma once

#include <QFutureWatcher>
#include <QPromise>

#include <chrono>
#include <functional>
#include <future>
#include <optional>
#include <thread>

template <typename Work>
auto inBackground(Work work) {
    std::packaged_task<decltype(work())()> task(std::move(work));
    auto result = task.get_future();
    std::thread(std::move(task)).detach();
    return result;
}

// For the end of a window, since the program may end next: waits for such work, but not for a dead server.
template <typename Result>
void waitAMoment(const std::future<Result>& work) {
    if (work.valid()) work.wait_for(std::chrono::seconds(1));
}

// What a window reads beside its own work. It gets each result on its own thread, but none of what it asked
// for before. Its end waits a moment for the reading.
template <typename Result>
class BackgroundReading {
public:
    explicit BackgroundReading(const std::function<void(const Result&)>& deliver = {},
                               const std::function<void()>& ended = {}) {
        if (deliver)
            QObject::connect(&m_watcher, &QFutureWatcherBase::resultReadyAt, &m_watcher,
                             [this, deliver](int index) { deliver(m_watcher.resultAt(index)); });
        if (ended) QObject::connect(&m_watcher, &QFutureWatcherBase::finished, &m_watcher, ended);
    }
    ~BackgroundReading() {
        m_watcher.cancel();
        waitAMoment(m_end);
    }

    // "read" adds its results to the promise that it is given, which also says whether they are still wanted.
    template <typename Read>
    void start(Read read) {
        m_watcher.cancel();
        QPromise<Result> results;
        m_watcher.setFuture(results.future());
        m_end = inBackground([read = std::move(read), results = std::move(results)]() mutable {
            results.start();
            read(results);
            results.finish();
        });
    }

    bool isRunning() const { return m_end.valid() && !endsWithin(std::chrono::seconds(0)); }
    bool endsWithin(std::chrono::milliseconds patience) const {
        return m_end.wait_for(patience) == std::future_status::ready;
    }

    // Waits for the only result, which isn't delivered any more.
    std::optional<Result> take() {
        if (m_end.valid()) m_end.wait();
        const QFuture<Result> reading = m_watcher.future();
        m_watcher.setFuture({});
        return reading.resultCount() > 0 ? std::optional(reading.result()) : std::nullopt;
    }
    // What is still to come isn't delivered.
    void forget() { m_watcher.setFuture({}); }

private:
    QFutureWatcher<Result> m_watcher;
    std::future<void> m_end;
};
