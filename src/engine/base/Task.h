#pragma once

#include <optional>

#include "engine/base/Coroutine.h"

namespace engine {

namespace detail {

// State that a task shares with the coroutines that wait for it.
class TaskStateBase {
public:
    ~TaskStateBase();

    bool done = false;
    std::exception_ptr failure;
    bool failureSeen = false;
    std::string origin;  // the class that the task ran on, for the log
    WaitList waiters;

    void Finish();
    void ThrowIfFailed();
};

template <class T> class TaskState : public TaskStateBase {
public:
    std::optional<T> value;
};
template <> class TaskState<void> : public TaskStateBase {};

// Registers every running task with its world, which ends the tasks that still wait when it closes.
class TaskPromiseBase : public Sleeper {
public:
    std::suspend_never initial_suspend() const noexcept { return {}; }

protected:
    TaskPromiseBase() { Register(); }
    template <class First, class... Rest>
    explicit TaskPromiseBase(First& first, Rest&... rest) : Sleeper(first, rest...) {
        Register();
    }
    ~TaskPromiseBase() override;
    std::string Origin() const;

private:
    friend class engine::World;
    void Register();
    virtual void DestroyCoroutine() = 0;

    World* world = nullptr;
    size_t slot = 0;
};

template <class T> class TaskPromise;

}  // namespace detail

// Work that gives a value later. It runs at once up to its first real wait, belongs to no object and outlives scene
// changes. Awaiting it gives the value or throws the task's exception; an exception that nothing awaits is logged.
// Copies share one task, so several coroutines can await it. Parameters are values.
template <class T = void> class Task {
public:
    using promise_type = detail::TaskPromise<T>;

    Task() = default;  // no task: IsDone returns true, awaiting it is an error
    bool IsDone() const { return !state || state->done; }
    bool HasFailed() const { return state && state->done && state->failure; }
    // The value of a finished task. Throws the exception with which the task ended.
    T Result() const {
        state->ThrowIfFailed();
        if constexpr (std::is_void_v<T>)
            return;
        else if constexpr (std::is_copy_constructible_v<T>)
            return *state->value;
        else
            return std::move(*state->value);
    }

    struct Awaiter {
        std::shared_ptr<detail::TaskState<T>> state;
        bool await_ready() const { return state->done; }
        template <class Promise> void await_suspend(std::coroutine_handle<Promise> coroutine) {
            state->waiters.Add(coroutine.promise());
        }
        T await_resume() const { return Task(state).Result(); }
    };
    Awaiter operator co_await() const {
        if (!state) throw std::logic_error("an empty task was awaited");
        return {state};
    }

private:
    template <class> friend class TaskSource;
    friend class detail::TaskPromise<T>;
    explicit Task(std::shared_ptr<detail::TaskState<T>> state) : state(std::move(state)) {}

    std::shared_ptr<detail::TaskState<T>> state;
};

// A task that is finished by hand: by an answer, a message or a tap. Copies finish the same task; only the first
// result counts.
template <class T = void> class TaskSource {
public:
    Task<T> GetTask() const { return Task<T>(state); }
    template <class... V> void Finish(V&&... value) const {
        if (state->done) return;
        if constexpr (!std::is_void_v<T>) state->value.emplace(std::forward<V>(value)...);
        auto alive = state;
        alive->Finish();
    }
    void Fail(std::exception_ptr failure) const {
        if (state->done) return;
        state->failure = std::move(failure);
        auto alive = state;
        alive->Finish();
    }

private:
    std::shared_ptr<detail::TaskState<T>> state = std::make_shared<detail::TaskState<T>>();
};

namespace detail {

template <class T> class TaskPromiseValue : public TaskPromiseBase {
public:
    using TaskPromiseBase::TaskPromiseBase;
    template <class V> void return_value(V&& value) { state->value.emplace(std::forward<V>(value)); }

protected:
    std::shared_ptr<TaskState<T>> state = std::make_shared<TaskState<T>>();
};

template <> class TaskPromiseValue<void> : public TaskPromiseBase {
public:
    using TaskPromiseBase::TaskPromiseBase;
    void return_void() const {}

protected:
    std::shared_ptr<TaskState<void>> state = std::make_shared<TaskState<void>>();
};

template <class T> class TaskPromise final : public TaskPromiseValue<T> {
public:
    TaskPromise() = default;
    template <class First, class... Rest>
    explicit TaskPromise(First& first, Rest&... rest) : TaskPromiseValue<T>(first, rest...) {}

    Task<T> get_return_object() { return Task<T>(this->state); }
    void unhandled_exception() {
        this->state->failure = std::current_exception();
        this->state->origin = this->Origin();
    }
    // Destroys the coroutine before it resumes those that wait for it, so that they find nothing of it left.
    struct Finisher {
        bool await_ready() const noexcept { return false; }
        void await_suspend(std::coroutine_handle<TaskPromise> coroutine) const noexcept {
            auto state = coroutine.promise().state;
            coroutine.destroy();
            state->Finish();
        }
        void await_resume() const noexcept {}
    };
    Finisher final_suspend() const noexcept { return {}; }

    void Resume() override { std::coroutine_handle<TaskPromise>::from_promise(*this).resume(); }

private:
    void DestroyCoroutine() override { std::coroutine_handle<TaskPromise>::from_promise(*this).destroy(); }
};

}  // namespace detail

// Runs a function on another thread. Code that awaits the task continues on the main thread. The function must not
// touch the world. If it captures more than references and numbers, call InBackground in a statement of its own and
// await the task in the next (see mayBeAwaited).
template <class F> auto InBackground(F function) -> Task<std::invoke_result_t<F>>;

namespace detail {
// Runs `work` on a worker thread, then `done` on the main thread of the current world, if that still exists.
void RunInBackground(std::function<void()> work, std::function<void()> done);
}  // namespace detail

template <class F> auto InBackground(F function) -> Task<std::invoke_result_t<F>> {
    using T = std::invoke_result_t<F>;
    struct Job {
        F function;
        TaskSource<T> source;
        std::exception_ptr failure;
        std::conditional_t<std::is_void_v<T>, int, std::optional<std::conditional_t<std::is_void_v<T>, int, T>>>
            value{};
    };
    auto job = std::make_shared<Job>(Job{std::move(function), {}, {}, {}});
    detail::RunInBackground(
        [job] {
            try {
                if constexpr (std::is_void_v<T>)
                    job->function();
                else
                    job->value.emplace(job->function());
            } catch (...) {
                job->failure = std::current_exception();
            }
        },
        [job] {
            if (job->failure)
                job->source.Fail(job->failure);
            else if constexpr (std::is_void_v<T>)
                job->source.Finish();
            else
                job->source.Finish(std::move(*job->value));
        });
    return job->source.GetTask();
}

}  // namespace engine
