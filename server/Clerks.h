#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <mutex>
#include <thread>
#include <vector>

// Threads that work off what comes in: as many as have ever been busy at once, so that nothing waits for something
// else.
class Clerks {
 public:
    ~Clerks() { end(); }

    bool take(std::function<void()> work);  // false: not after the end, nor without any thread
    void end();                             // when all is done

 private:
    void run();

    std::mutex mutex;
    std::condition_variable news;
    std::deque<std::function<void()>> pile;
    std::vector<std::thread> threads;
    size_t idle = 0;
    bool isEnding = false;
};
