#pragma once

#include <condition_variable>
#include <mutex>

#include "engine/base/World.h"

namespace engine {

// Functions sent to a world's main thread.
class World::Mailbox {
public:
    void Post(std::function<void()> function);
    // Expect announces a function that background work will send, and PostExpected delivers it.
    void Expect();
    void PostExpected(std::function<void()> function);

private:
    friend class World;
    std::vector<std::function<void()>> Take(bool waitForExpected);

    std::mutex mutex;
    std::condition_variable arrived;
    std::vector<std::function<void()>> functions;
    int expected = 0;
};

}  // namespace engine
