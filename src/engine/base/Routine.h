#pragma once

#include "engine/base/Coroutine.h"

namespace engine {

namespace detail {

class RoutinePromise;

struct RoutineState {
    RoutinePromise* promise = nullptr;  // null once it ended
    WaitList waiters;
};

}  // namespace detail

// A started routine. `co_await` it to wait for its end, however it ends.
class RoutineHandle {
public:
    RoutineHandle() = default;
    bool IsRunning() const { return state && state->promise; }
    void Stop() const;

    bool await_ready() const { return !IsRunning(); }
    template <class Promise> void await_suspend(std::coroutine_handle<Promise> coroutine) {
        state->waiters.Add(coroutine.promise());
    }
    void await_resume() const {}

private:
    friend class Component;
    friend class detail::RoutinePromise;
    std::shared_ptr<detail::RoutineState> state;
};

// Behaviour of a component that is spread over time. Written as a member function that returns Routine and uses
// co_await; started with Component::StartRoutine, or awaited by another routine as a part of it.
// Parameters are values: a reference would not outlive the first wait.
class Routine {
public:
    using promise_type = detail::RoutinePromise;

    Routine(Routine&& other) noexcept : coroutine(std::exchange(other.coroutine, nullptr)) {}
    Routine& operator=(Routine&& other) = delete;
    ~Routine() {
        if (coroutine) coroutine.destroy();
    }

    // These let another routine `co_await` this one, which it then runs as a part of itself.
    bool await_ready() const { return false; }
    std::coroutine_handle<> await_suspend(std::coroutine_handle<detail::RoutinePromise> parent);
    void await_resume() const;

private:
    friend class Component;
    friend class detail::RoutinePromise;
    explicit Routine(std::coroutine_handle<detail::RoutinePromise> coroutine) : coroutine(coroutine) {}

    std::coroutine_handle<detail::RoutinePromise> coroutine;
};

namespace detail {

class RoutinePromise : public Sleeper {
public:
    RoutinePromise() = default;
    template <class First, class... Rest>
    explicit RoutinePromise(First& first, Rest&... rest) : Sleeper(first, rest...) {}

    Routine get_return_object() { return Routine(Handle()); }
    std::suspend_always initial_suspend() const noexcept { return {}; }
    struct ToParent {
        bool await_ready() const noexcept { return false; }
        std::coroutine_handle<> await_suspend(std::coroutine_handle<RoutinePromise> coroutine) const noexcept;
        void await_resume() const noexcept {}
    };
    ToParent final_suspend() const noexcept { return {}; }
    void return_void() const {}
    void unhandled_exception() { failure = std::current_exception(); }

    void Resume() override;
    void Stop();

private:
    friend class engine::Component;
    friend class engine::Routine;

    std::coroutine_handle<RoutinePromise> Handle() {
        return std::coroutine_handle<RoutinePromise>::from_promise(*this);
    }
    void Run(std::coroutine_handle<RoutinePromise> innermost);
    void End();

    RoutinePromise* parent = nullptr;
    RoutinePromise* root = this;
    std::exception_ptr failure;

    // Used only in the root, the routine that the component started:
    Component* component = nullptr;
    RoutinePromise* next = nullptr;  // the component's next routine
    std::shared_ptr<RoutineState> state;
    bool running = false;
    bool stopping = false;  // was stopped by code that it runs itself: ends at its next wait
};

}  // namespace detail

}  // namespace engine
