#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <memory>
#include <mutex>
#include <thread>

namespace engine {

// One thread for all sounds: a map asks for a hundred at once, and is drawn long before they are heard. Where nothing
// can be heard it makes none.
class SoundThread {
public:
    static SoundThread& Instance();
    ~SoundThread();

    // Once a device can play them.
    void Begin();
    // Runs the job, if anybody still has what it makes.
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
    size_t mostWaiting = 1000;  // then those that nobody wants any more are dropped
    std::thread thread;
    bool closing = false;
};

}  // namespace engine
