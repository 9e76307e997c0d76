#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <memory>
#include <mutex>
#include <thread>

namespace engine {

// One thread for all sounds that are made while the game goes on.
class SoundThread {
public:
    static SoundThread& Instance();
    ~SoundThread();

    // Runs the job on the thread, unless `wanted` is gone by then.
    void Add(std::weak_ptr<void> wanted, std::function<void()> job);

private:
    struct Job {
        std::weak_ptr<void> wanted;
        std::function<void()> run;
    };
    void Run();

    std::mutex mutex;
    std::condition_variable wake;
    std::deque<Job> jobs;
    std::thread thread;
    bool closing = false;
};

}  // namespace engine
