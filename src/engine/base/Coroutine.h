#pragma once

#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <vector>

#include "engine/base/Object.h"

namespace engine {

namespace detail {

class Sleeper;

// Coroutines that wait for the same thing. Either the list or a coroutine in it may be destroyed first.
class WaitList {
public:
    WaitList() = default;
    WaitList(const WaitList&) = delete;
    WaitList& operator=(const WaitList&) = delete;
    ~WaitList();

    void Add(Sleeper& sleeper);
    void Forget(Sleeper& sleeper);
    // Resumes all that waited when the call began. The list's owner must stay alive meanwhile.
    void WakeAll();
    bool Empty() const;

private:
    std::vector<Sleeper*> sleepers;
};

// Base of the promises of routines and tasks: lets a coroutine wait in a WaitList, and keeps the memory of the object
// on which the coroutine runs.
class Sleeper {
public:
    Sleeper(const Sleeper&) = delete;
    Sleeper& operator=(const Sleeper&) = delete;

    virtual void Resume() = 0;

protected:
    Sleeper() = default;
    // The compiler hands the promise of a member coroutine its object as the first argument.
    template <class First, class... Rest> explicit Sleeper(First& first, Rest&...) {
        if constexpr (std::is_base_of_v<Object, std::remove_const_t<First>>)
            PinObject(const_cast<std::remove_const_t<First>&>(first));
    }
    virtual ~Sleeper();

    Object* pinned = nullptr;

private:
    friend class WaitList;
    void PinObject(Object& object);

    WaitList* waitingIn = nullptr;
};

}  // namespace detail

// A pause inside a routine or task: `co_await Seconds(2)`.
class Wait {
public:
    enum class Kind { Frame, EndOfFrame, PhysicsStep, GameTime, RealTime, Condition };

    Kind kind = Kind::Frame;
    double seconds = 0;
    std::function<bool()> condition;
    std::exception_ptr failure;  // exception of the condition; thrown again where the coroutine waits

    bool await_ready() const noexcept { return false; }
    template <class Promise> void await_suspend(std::coroutine_handle<Promise> coroutine) {
        Sleep(coroutine.promise());
    }
    void await_resume() const {
        if (failure) std::rethrow_exception(failure);
    }

private:
    void Sleep(detail::Sleeper& sleeper);
};

inline Wait NextFrame() { return {}; }
inline Wait EndOfFrame() { return {Wait::Kind::EndOfFrame, 0, {}, {}}; }
inline Wait NextPhysicsStep() { return {Wait::Kind::PhysicsStep, 0, {}, {}}; }
inline Wait Seconds(float gameSeconds) { return {Wait::Kind::GameTime, gameSeconds, {}, {}}; }
inline Wait RealSeconds(float seconds) { return {Wait::Kind::RealTime, seconds, {}, {}}; }
namespace detail {

// g++ 12 destroys a function object twice that is written inside a co_await expression. That does no harm if it
// captures only references, numbers and Refs; any other must be stored in a variable before the wait. InBackground
// cannot check this, so its callers must see to it. `if (co_await ...)` and `while (co_await ...)` break a coroutine
// that has no local variable: store the result of the wait in one first.
//
//     const auto isLoaded = [pack = std::move(pack)] { return pack->IsDone(); };
//     co_await Until(isLoaded);
template <class F>
inline constexpr bool mayBeAwaited = std::is_lvalue_reference_v<F> || std::is_trivially_destructible_v<F>;

}  // namespace detail

// Until waits for the condition to become true, While for it to become false. Both check it once a frame, from the next
// frame on.
template <class F> Wait Until(F&& condition) {
    static_assert(detail::mayBeAwaited<F>, "give this function a name before the wait: see mayBeAwaited");
    return {Wait::Kind::Condition, 0, std::forward<F>(condition), {}};
}
template <class F> Wait While(F&& condition) {
    static_assert(detail::mayBeAwaited<F>, "give this function a name before the wait: see mayBeAwaited");
    return {Wait::Kind::Condition, 0, [condition = std::forward<F>(condition)] { return !condition(); }, {}};
}

}  // namespace engine
