#include "engine/base/Routine.h"

#include <algorithm>

#include "engine/base/Component.h"
#include "engine/base/Log.h"

namespace engine {

void RoutineHandle::Stop() const {
    if (IsRunning()) state->promise->Stop();
}

std::coroutine_handle<> Routine::await_suspend(std::coroutine_handle<detail::RoutinePromise> parent) {
    auto& part = coroutine.promise();
    part.parent = &parent.promise();
    part.root = parent.promise().root;
    return coroutine;
}

void Routine::await_resume() const {
    if (coroutine.promise().failure) std::rethrow_exception(coroutine.promise().failure);
}

namespace detail {

std::coroutine_handle<> RoutinePromise::ToParent::await_suspend(
    std::coroutine_handle<RoutinePromise> coroutine) const noexcept {
    RoutinePromise* parent = coroutine.promise().parent;
    return parent ? std::coroutine_handle<>(parent->Handle()) : std::noop_coroutine();
}

void RoutinePromise::Resume() { root->Run(Handle()); }

// `this` is the root; `innermost` is the part of the routine that waited and now goes on.
void RoutinePromise::Run(std::coroutine_handle<RoutinePromise> innermost) {
    running = true;
    innermost.resume();
    running = false;
    if (Handle().done()) {
        if (failure) Log::Exception(component->Type().name + ", in a routine", failure);
        End();
    } else if (stopping) {
        End();
    }
}

void RoutinePromise::Stop() {
    if (running)
        stopping = true;
    else
        End();
}

void RoutinePromise::End() {
    detail::RoutinePromise** place = &component->routines;
    while (*place != this) place = &(*place)->next;
    *place = next;
    auto kept = std::move(state);
    kept->promise = nullptr;
    Handle().destroy();
    kept->waiters.WakeAll();
}

}  // namespace detail

}  // namespace engine
