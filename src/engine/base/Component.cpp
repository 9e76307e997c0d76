#include "engine/base/Component.h"

#include "engine/base/World.h"

namespace engine {

namespace {

// The transform itself is a component too: the first of its object.
Transform& TransformFor(GameObject& object, Component& self) {
    return object.Components().empty() ? reinterpret_cast<Transform&>(self) : object.GetTransform();
}

}  // namespace

Component::Component() : gameObject(GameObject::Construction::Current()), transform(TransformFor(gameObject, *this)) {}

Component::Component(const Component& original)
    : Object(),
      gameObject(GameObject::Construction::Current()),
      transform(TransformFor(gameObject, *this)),
      enabled(original.enabled) {}

void Component::SetEnabled(bool on) {
    if (enabled == on) return;
    enabled = on;
    if (on)
        gameObject.EnableComponent(*this);
    else
        gameObject.DisableComponent(*this);
}

RoutineHandle Component::StartRoutine(Routine routine) {
    RoutineHandle handle;
    if (!gameObject.ActiveInHierarchy()) return handle;
    auto& promise = routine.coroutine.promise();
    routine.coroutine = nullptr;  // the component owns the coroutine from here on
    handle.state = promise.state = std::make_shared<detail::RoutineState>();
    promise.state->promise = &promise;
    promise.component = this;
    promise.next = std::exchange(routines, &promise);
    promise.Run(promise.Handle());
    return handle;
}

void Component::StopRoutine(const RoutineHandle& routine) { routine.Stop(); }

void Component::StopAllRoutines() {
    std::vector<RoutineHandle> running;
    for (auto* routine = routines; routine; routine = routine->next) running.emplace_back().state = routine->state;
    while (!running.empty()) {  // the oldest first; each may end others
        running.back().Stop();
        running.pop_back();
    }
}

bool Component::CallWith(std::string_view method, const ValueList& args, const CallInfo* info) {
    const CallResult result = type->methods.Call(*this, method, args, info ? *info : CallInfo{});
    if (result == CallResult::WrongArguments)
        Log::Error(type->name + ": the arguments of a call by name do not fit " + std::string(method));
    return result == CallResult::Called;
}

void Component::CallLater(std::string_view method, float delay) { CallRepeatedly(method, delay, 0); }

void Component::CallRepeatedly(std::string_view method, float delay, float interval) {
    if (!type->methods.Has(method))
        Log::Error(type->name + " lists no method " + std::string(method) + ", which it wants to call later");
    World& world = World::Current();
    world.delayedCalls.push_back({Ref<Component>(this), std::string(method), world.clock.Now() + delay, interval});
}

void Component::CancelCalls(std::string_view method) {
    for (auto& call : World::Current().delayedCalls)
        if (call.component == this && (method.empty() || call.method == method)) call.component = nullptr;
}

}  // namespace engine
