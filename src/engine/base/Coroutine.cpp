#include "engine/base/Coroutine.h"

#include <algorithm>

#include "engine/base/World.h"

namespace engine {

namespace detail {

WaitList::~WaitList() {
    for (Sleeper* sleeper : sleepers)
        if (sleeper) sleeper->waitingIn = nullptr;
}

void WaitList::Add(Sleeper& sleeper) {
    sleeper.waitingIn = this;
    sleepers.push_back(&sleeper);
}

void WaitList::Forget(Sleeper& sleeper) {
    // Sets the entry to null and doesn't erase it, as WakeAll may be walking through the list.
    auto found = std::find(sleepers.begin(), sleepers.end(), &sleeper);
    if (found != sleepers.end()) *found = nullptr;
    sleeper.waitingIn = nullptr;
}

void WaitList::WakeAll() {
    const size_t count = sleepers.size();
    for (size_t i = 0; i < count; ++i) {
        Sleeper* sleeper = std::exchange(sleepers[i], nullptr);
        if (!sleeper) continue;
        sleeper->waitingIn = nullptr;
        sleeper->Resume();
    }
    sleepers.erase(sleepers.begin(), sleepers.begin() + count);
}

bool WaitList::Empty() const {
    return std::all_of(sleepers.begin(), sleepers.end(), [](Sleeper* sleeper) { return !sleeper; });
}

Sleeper::~Sleeper() {
    if (waitingIn) waitingIn->Forget(*this);
    if (pinned) pinned->Unpin();
}

void Sleeper::PinObject(Object& object) {
    pinned = &object;
    object.Pin();
}

}  // namespace detail

void Wait::Sleep(detail::Sleeper& sleeper) { World::Current().AddSleeper(sleeper, *this); }

}  // namespace engine
