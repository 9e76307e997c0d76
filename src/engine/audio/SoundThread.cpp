#include "engine/audio/SoundThread.h"

namespace engine {

SoundThread& SoundThread::Instance() {
    static SoundThread thread;
    return thread;
}

SoundThread::~SoundThread() {
    {
        std::lock_guard lock(mutex);
        closing = true;
    }
    wake.notify_one();
    if (thread.joinable()) thread.join();
}

void SoundThread::Add(std::weak_ptr<void> wanted, std::function<void()> job) {
    std::lock_guard lock(mutex);
    if (!thread.joinable()) thread = std::thread([this] { Run(); });
    jobs.push_back({std::move(wanted), std::move(job)});
    wake.notify_one();
}

void SoundThread::Run() {
    for (std::unique_lock lock(mutex);;) {
        wake.wait(lock, [this] { return closing || !jobs.empty(); });
        if (closing) return;
        const Job job = std::move(jobs.front());
        jobs.pop_front();
        lock.unlock();
        if (const auto wanted = job.wanted.lock()) job.run();
        lock.lock();
    }
}

}  // namespace engine
