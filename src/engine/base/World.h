#pragma once

#include <algorithm>
#include <deque>
#include <functional>
#include <memory>
#include <span>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/base/Clock.h"
#include "engine/base/Component.h"
#include "engine/base/Log.h"
#include "engine/base/RandomSource.h"
#include "engine/base/Scenes.h"
#include "engine/base/Static.h"
#include "engine/base/Transform.h"

namespace engine {

// A part of the engine that works for one world: physics, sound, the canvas. World::Module makes it on first use.
class WorldModule {
public:
    virtual ~WorldModule() = default;

    // Called in this order in every frame. PhysicsStep gets game seconds; the others ask the clock how long the frame
    // is.
    virtual void ReadInput() {}
    virtual void ReceiveMessages() {}
    virtual void PhysicsStep(float /*seconds*/) {}  // after the components' PhysicsStep
    virtual void AfterPhysics() {}                  // once a frame, also without a step
    virtual void Animate() {}
    virtual void Layout() {}
    virtual void Draw() {}
    virtual void EndFrame() {}
    virtual void Tidy() {}  // called between two scenes, to free what only the last one used
    // True while something is under way that must finish before the process ends.
    virtual bool HasOpenWork() const { return false; }
};

// Everything that changes while the game runs: objects, scenes, clocks, random numbers, devices and the shared state
// of classes. One process can hold several; the one whose code is running is the current one.
class World {
public:
    World();
    ~World();
    World(const World&) = delete;

    static World& Current();
    static bool HasCurrent() { return current != nullptr; }

    // Makes a world the current one until the end of the block.
    class Scope {
    public:
        explicit Scope(World& world) : outer(current) { current = &world; }
        ~Scope() { current = outer; }
        Scope(const Scope&) = delete;

    private:
        World* outer;
    };

    // Runs one frame, after `realSeconds` have passed since the last one. Tests pass any value.
    void Step(double realSeconds);
    // Calls OnApplicationQuit on all components, once. Work that is still open (see HasOpenWork) can be finished by
    // further steps.
    void Quit();
    bool HasQuit() const { return hasQuit; }
    bool HasOpenWork() const;
    void SetPaused(bool paused);  // tells the components; the game goes on while frames come
    void SetFocused(bool focused);

    engine::Clock& Time() { return clock; }
    RandomSource& Random() { return random; }
    engine::Scenes& Scenes() { return scenes; }

    template <class T> T& Module() {
        static const size_t number = moduleTypes++;
        if (number >= modulesByNumber.size() || !modulesByNumber[number]) {
            WorldModule* made = modules.emplace_back(std::make_unique<T>()).get();
            if (number >= modulesByNumber.size()) modulesByNumber.resize(number + 1);
            modulesByNumber[number] = made;
        }
        return static_cast<T&>(*modulesByNumber[number]);
    }

    // When on, a frame waits for the background work that was begun before it, so that a run repeats exactly.
    void SetRepeatable(bool on) { repeatable = on; }
    bool IsRepeatable() const { return repeatable; }

    // Takes functions to run on the main thread in the next frame. Any thread may post to a mailbox that it keeps, also
    // after the world is gone.
    class Mailbox;
    std::shared_ptr<Mailbox> GetMailbox() const { return mailbox; }

    const std::deque<LogEntry>& LogEntries() const { return logEntries; }  // the last 1000
    int ExceptionCount() const { return exceptionCount; }

    // Components of a class or interface on active objects of the loaded scenes, in the order of their creation.
    template <class T> T* Find(bool withInactive = false);
    template <class T> std::vector<T*> FindAll(bool withInactive = false);

    // The watched transforms (Transform::ReportMoves) on these layers that moved since they were last taken.
    std::vector<Transform*> TakeMoved(uint32_t layers = ~0u);
    bool HasMoved(uint32_t layers) const { return movedLayers & layers; }

private:
    friend class Clock;
    friend class Component;
    friend class GameObject;
    friend class Log;
    friend class Object;
    friend class Scene;
    friend class engine::Scenes;
    friend class Transform;
    friend class Wait;
    friend class detail::TaskPromiseBase;
    friend detail::StaticValue& detail::StaticSlot(int number);
    friend void engine::Destroy(Object*, float);
    friend void engine::DestroyNow(Object&);

    // The components that get one of the frame hooks. Removed ones become null and are erased later, so that a running
    // pass isn't upset.
    struct StepList {
        std::vector<Component*> components;
        int cleared = 0;
    };
    struct DelayedCall {
        Ref<Component> component;
        std::string method;
        double due;
        float interval;  // 0: once
    };
    struct TimedRemoval {
        Ref<Object> object;
        double due;
    };
    struct Sleep {
        detail::WaitList list;  // holds the one coroutine
        Wait* wait;             // lives in the coroutine for as long as that is in the list
        double due;
        int64_t frame;
    };

    void StartNew();
    void RunHook(int list, void (Component::*hook)());
    void RunPhysicsSteps();
    void RunDelayedCalls();
    void WakeSleepers(std::initializer_list<Wait::Kind> kinds);
    void AddSleeper(detail::Sleeper& sleeper, Wait& wait);

    // The component classes that can be cast to a certain class or interface, by ComponentType::index. Each class is
    // tried once, on its first component.
    struct Kinds {
        std::vector<int> fitting, untried;
        int known = 0;
    };
    const std::vector<int>& TryMore(Kinds& kinds, bool (*fits)(Component&)) const;
    template <class T> const std::vector<int>& KindsOf() const {
        static Kinds kinds;
        return TryMore(kinds, [](Component& one) { return one.Type().template Cast<T>(one) != nullptr; });
    }
    std::span<Component* const> OfKind(int type) const {
        return type < int(byType.size()) ? std::span<Component* const>(byType[type]) : std::span<Component* const>();
    }

    void Enlist(Component& component);  // a new component: into the list of its class
    void Delist(Component& component);
    void BeginSteps(Component& component);  // enabled and active: queue its start, then its frame hooks
    void EndSteps(Component& component);
    void AddTag(GameObject& object);
    void RemoveTag(GameObject& object);

    void MarkForRemoval(Object& object);
    void RemoveMarked();
    void Remove(Object& object);
    void RemoveObject(GameObject& object);
    void RemoveComponent(Component& component);
    void NotifyDestroyed(Component& component);
    void FreeRemoved();
    void Tidy();
    void NotifyAll(Hook hook, const std::function<void(Component&)>& notify);
    void NotifyClosing(Scene& scene);
    void CloseAll(Scene& scene);
    void ForModules(void (WorldModule::*phase)());
    template <class F> void Guarded(const Component& origin, F&& call) {
        try {
            call();
        } catch (...) {
            Log::Exception(origin.Type().name, std::current_exception());
        }
    }

    static inline World* current = nullptr;

    engine::Clock clock;
    RandomSource random;
    double physicsDebt = 0;

    std::vector<std::vector<Component*>> byType;  // by ComponentType::index
    std::unordered_map<std::string, std::vector<GameObject*>> byTag;
    StepList steps[3];
    std::vector<Ref<Component>> toStart;
    std::vector<Transform*> moved[32];  // by layer
    uint32_t movedLayers = 0;           // a bit for each layer whose list may have entries

    std::vector<std::unique_ptr<Sleep>> sleepers;
    std::vector<detail::TaskPromiseBase*> tasks;
    std::vector<DelayedCall> delayedCalls;
    std::vector<TimedRemoval> timedRemovals;
    std::vector<Ref<Object>> marked;
    std::vector<GameObject*> removedObjects;  // memory to free once no task runs on it
    std::vector<Component*> removedComponents;

    std::shared_ptr<Mailbox> mailbox;
    std::vector<detail::StaticValue> statics;
    std::deque<LogEntry> logEntries;
    int exceptionCount = 0;
    bool hasQuit = false;
    bool repeatable = false;

    engine::Scenes scenes;
    std::vector<std::unique_ptr<WorldModule>> modules;
    std::vector<WorldModule*> modulesByNumber;  // each type has a number in all worlds; null until first used
    static inline size_t moduleTypes = 0;
};

template <class T> std::vector<T*> World::FindAll(bool withInactive) {
    std::vector<Component*> found;
    for (const int kind : KindsOf<T>())
        for (Component* component : OfKind(kind))
            if (withInactive || component->gameObject.ActiveInHierarchy()) found.push_back(component);
    std::sort(found.begin(), found.end(), [](auto* a, auto* b) { return a->Id() < b->Id(); });
    std::vector<T*> parts;
    for (Component* component : found) parts.push_back(component->Type().template Cast<T>(*component));
    return parts;
}

template <class T> T* World::Find(bool withInactive) {
    Component* first = nullptr;
    for (const int kind : KindsOf<T>())
        for (Component* component : OfKind(kind))
            if ((!first || component->Id() < first->Id()) &&
                (withInactive || component->gameObject.ActiveInHierarchy()))
                first = component;
    return first ? first->Type().template Cast<T>(*first) : nullptr;
}

// The first, or all, components of a class or interface in the loaded scenes of the current world.
template <class T> T* FindComponent(bool withInactive = false) { return World::Current().Find<T>(withInactive); }
template <class T> std::vector<T*> FindComponents(bool withInactive = false) {
    return World::Current().FindAll<T>(withInactive);
}

// The first component of a class or interface in a scene, also in one that is still being built.
template <class T> T* FindComponent(const Scene& scene) {
    for (Transform* root : scene.Roots())
        if (T* found = root->gameObject.GetComponentInChildren<T>(true)) return found;
    return nullptr;
}

}  // namespace engine
