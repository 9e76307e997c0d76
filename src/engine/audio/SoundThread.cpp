#include "engine/audio/SoundThread.h"

#include <algorithm>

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

void SoundThread::Begin() {
    std::lock_guard lock(mutex);
    if (!thread.joinable()) thread = std::thread([this] { Run(); });
}

void SoundThread::Add(std::weak_ptr<void> wanted, std::function<void()> job) {
    std::lock_guard lock(mutex);
    if (jobs.size() >= mostWaiting) {
        std::erase_if(jobs, [](const Job& job) { return job.wanted.expired(); });
        mostWaiting = std::max<size_t>(1000, jobs.size() * 2);
    }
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
