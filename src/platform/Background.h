// Work on a thread of its own that nobody has to wait for: on a drive that is gone it may never end.
#pragma once

#include <chrono>
#include <future>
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
