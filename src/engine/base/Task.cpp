#include "engine/base/Task.h"

#include <sys/resource.h>

#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

#include "engine/base/Log.h"
#include "engine/base/Mailbox.h"
#include "engine/base/Memory.h"
#include "engine/base/TypeName.h"

namespace engine::detail {

TaskStateBase::~TaskStateBase() {
    if (failure && !failureSeen) Log::Exception(origin.empty() ? "a task" : origin + ", in a task", failure);
}

void TaskStateBase::Finish() {
    done = true;
    waiters.WakeAll();
}

void TaskStateBase::ThrowIfFailed() {
    if (!done) throw std::logic_error("the result of an unfinished task was read");
    if (!failure) return;
    failureSeen = true;
    std::rethrow_exception(failure);
}

void TaskPromiseBase::Register() {
    world = &World::Current();
    slot = world->tasks.size();
    world->tasks.push_back(this);
}

TaskPromiseBase::~TaskPromiseBase() {
    world->tasks[slot] = world->tasks.back();
    world->tasks[slot]->slot = slot;
    world->tasks.pop_back();
}

std::string TaskPromiseBase::Origin() const { return pinned ? ShortTypeName(typeid(*pinned)) : ""; }

namespace {

// A few threads for work that must not hold up a frame.
class Workers {
public:
    static Workers& Instance() {
        static Workers workers;
        return workers;
    }
    ~Workers() {
        {
            std::lock_guard lock(mutex);
            closing = true;
        }
        wake.notify_all();
        for (auto& thread : threads) thread.join();
    }
    void Add(std::function<void()> job) {
        {
            std::lock_guard lock(mutex);
            if (threads.empty())
                for (int i = 0; i < 3; ++i) threads.emplace_back([this] { Run(); });
            jobs.push_back(std::move(job));
        }
        wake.notify_one();
    }

private:
    void Run() {
        // On few processors the frames go first. Linux changes only this thread, and those that it starts.
        setpriority(PRIO_PROCESS, 0, 10);
        std::unique_lock lock(mutex);
        while (true) {
            wake.wait(lock, [this] { return closing || !jobs.empty(); });
            if (jobs.empty()) return;
            auto job = std::move(jobs.front());
            jobs.pop_front();
            lock.unlock();
            job();
            job = nullptr;
            GiveBackScratch();
            lock.lock();
        }
    }

    std::mutex mutex;
    std::condition_variable wake;
    std::deque<std::function<void()>> jobs;
    std::vector<std::thread> threads;
    bool closing = false;
};

}  // namespace

void RunInBackground(std::function<void()> work, std::function<void()> done) {
    auto mailbox = World::Current().GetMailbox();
    mailbox->Expect();
    Workers::Instance().Add([work = std::move(work), done = std::move(done), mailbox]() mutable {
        work();
        mailbox->PostExpected(std::move(done));
    });
}

}  // namespace engine::detail
