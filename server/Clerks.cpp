#include "Clerks.h"

#include <system_error>

bool Clerks::take(std::function<void()> work) {
    const std::lock_guard lock(mutex);
    if (isEnding) return false;
    if (idle <= pile.size()) try {
            threads.emplace_back([this] { run(); });
        } catch (const std::system_error&) {  // the others come to it later
            if (threads.empty()) return false;
        }
    pile.push_back(std::move(work));
    news.notify_one();
    return true;
}

void Clerks::run() {
    std::unique_lock lock(mutex);
    for (;;) {
        ++idle;
        news.wait(lock, [this] { return isEnding || !pile.empty(); });
        --idle;
        if (pile.empty()) return;
        const auto work = std::move(pile.front());
        pile.pop_front();
        lock.unlock();
        work();
        lock.lock();
    }
}

void Clerks::end() {
    {
        const std::lock_guard lock(mutex);
        isEnding = true;
    }
    news.notify_all();
    for (std::thread& thread : threads) thread.join();
    threads.clear();
}
