#pragma once

#include <algorithm>
#include <iterator>
#include <string_view>
#include <vector>

#include "engine/base/ComponentType.h"
#include "engine/base/GameObject.h"
#include "engine/base/Object.h"
#include "engine/base/Routine.h"

namespace engine {

// A piece of behaviour on a scene object. Override the hooks that the class needs and leave them public.
class Component : public Object {
public:
    GameObject& gameObject;
    Transform& transform;

    const ComponentType& Type() const { return *type; }
    const std::string& Name() const { return gameObject.name; }
    const std::string& Tag() const { return gameObject.Tag(); }
    int Layer() const { return gameObject.Layer(); }

    // A disabled component gets no frame and physics-step hooks. Contacts still reach it and its routines go on.
    bool Enabled() const { return enabled; }
    void SetEnabled(bool on);
    bool IsActiveAndEnabled() const { return enabled && gameObject.ActiveInHierarchy(); }

    // See GameObject for the meaning of these.
    template <class T> T* GetComponent() const { return gameObject.GetComponent<T>(); }
    template <class T> std::vector<T*> GetComponents() const { return gameObject.GetComponents<T>(); }
    template <class T> T* GetComponentInChildren(bool withInactive = false) const {
        return gameObject.GetComponentInChildren<T>(withInactive);
    }
    template <class T> std::vector<T*> GetComponentsInChildren(bool withInactive = false) const {
        return gameObject.GetComponentsInChildren<T>(withInactive);
    }
    template <class T> T* GetComponentInParent(bool withInactive = false) const {
        return gameObject.GetComponentInParent<T>(withInactive);
    }
    template <class T> std::vector<T*> GetComponentsInParent(bool withInactive = false) const {
        return gameObject.GetComponentsInParent<T>(withInactive);
    }

    // Routines end when the object is deactivated or removed. The first stretch runs inside the call; on an
    // inactive object nothing starts.
    RoutineHandle StartRoutine(Routine routine);
    void StopRoutine(const RoutineHandle& routine);
    void StopAllRoutines();

    // Calls a method by its name in the class's table (see Methods.h). Returns false when there is none or the
    // arguments don't fit.
    template <class... Args> bool Call(std::string_view method, Args&&... args) {
        return CallWith(method, {Value(std::forward<Args>(args))...});
    }
    bool CallWith(std::string_view method, const ValueList& args, const CallInfo* info = nullptr);
    // Calls a method after `delay` game seconds, and then every `interval`. These calls go on while the object is
    // inactive.
    void CallLater(std::string_view method, float delay);
    void CallRepeatedly(std::string_view method, float delay, float interval);
    void CancelCalls(std::string_view method = {});  // all, when no name is given
    template <ListedMethod M> void CallLater(M method, float delay) { CallLater(CallName(method), delay); }
    template <ListedMethod M> void CallRepeatedly(M method, float delay, float interval) {
        CallRepeatedly(CallName(method), delay, interval);
    }
    template <ListedMethod M> void CancelCalls(M method) { CancelCalls(CallName(method)); }

    // --- Hooks ---
    virtual void Wake() {}         // once, when the object first becomes active, inside the call that made it so
    virtual void OnEnable() {}     // at every activation
    virtual void Start() {}        // once, before its first frame or physics step
    virtual void PhysicsStep() {}  // 50 times a second of game time
    virtual void Update() {}       // every frame
    virtual void LateUpdate() {}   // every frame, after all updates and the animation
    virtual void OnDisable() {}
    virtual void OnDestroy() {}  // only for components that woke

    virtual void OnTriggerEnter(Collider&) {}
    virtual void OnTriggerStay(Collider&) {}
    virtual void OnTriggerExit(Collider&) {}
    virtual void OnCollisionEnter(const Collision&) {}
    virtual void OnCollisionStay(const Collision&) {}  // in every physics step, but not while both bodies sleep
    virtual void OnCollisionExit(const Collision&) {}
    virtual void OnControllerHit(const ControllerHit&) {}  // a character controller ran into something
    virtual void OnJointBreak(float /*force*/) {}          // a joint on this object broke and is gone
    virtual void OnParticleCollision(const ParticleHit&) {}

    virtual void OnApplicationPause(bool /*paused*/) {}
    virtual void OnApplicationFocus(bool /*focused*/) {}
    virtual void OnApplicationQuit() {}  // before anything is disabled
    virtual void OnSceneClosing() {}     // the scene is about to close; before anything is disabled

    virtual void OnParentChanged() {}  // this object or one above it moved to another parent
    virtual void OnLayerChanged() {}

    static MethodTable Methods() { return {}; }

protected:
    Component();
    Component(const Component& original);

private:
    friend class GameObject;
    friend class World;
    friend class detail::RoutinePromise;
    friend GameObject& Instantiate(const GameObject&, Transform*, const Pose*, const std::function<void(GameObject&)>&);

    const ComponentType* type = nullptr;
    int slotInType = -1;              // index in the world's list of this class
    int stepSlots[3] = {-1, -1, -1};  // indices in the world's lists of PhysicsStep, Update and LateUpdate
    bool enabled = true;
    bool woken = false;
    bool enabledNow = false;  // OnEnable was called and OnDisable not yet
    bool started = false;
    detail::RoutinePromise* routines = nullptr;  // a chain, the latest first
};

template <class T> T* ComponentType::Cast(Component& component) const {
    if constexpr (std::same_as<T, Component>) {
        return &component;
    } else {
        const int query = Query<T>();
        if (query >= int(distances.size())) distances.resize(query + 1, Unknown);
        int& distance = distances[query];
        if (distance == Unknown) {
            T* part = dynamic_cast<T*>(&component);
            distance = part ? int(reinterpret_cast<char*>(part) - reinterpret_cast<char*>(&component)) : Never;
        }
        return distance == Never ? nullptr : reinterpret_cast<T*>(reinterpret_cast<char*>(&component) + distance);
    }
}

namespace detail {

template <class T> constexpr HookSet OverriddenHooks() {
    HookSet hooks = 0;
    // A hook that the class leaves alone still has the type of Component's own member.
#define ENGINE_HOOK(name)                                                                               \
    if constexpr (!requires { requires std::same_as<decltype(&T::name), decltype(&Component::name)>; }) \
    hooks |= Bit(Hook::name)
    ENGINE_HOOK(Wake);
    ENGINE_HOOK(OnEnable);
    ENGINE_HOOK(Start);
    ENGINE_HOOK(PhysicsStep);
    ENGINE_HOOK(Update);
    ENGINE_HOOK(LateUpdate);
    ENGINE_HOOK(OnDisable);
    ENGINE_HOOK(OnDestroy);
    ENGINE_HOOK(OnTriggerEnter);
    ENGINE_HOOK(OnTriggerStay);
    ENGINE_HOOK(OnTriggerExit);
    ENGINE_HOOK(OnCollisionEnter);
    ENGINE_HOOK(OnCollisionStay);
    ENGINE_HOOK(OnCollisionExit);
    ENGINE_HOOK(OnControllerHit);
    ENGINE_HOOK(OnJointBreak);
    ENGINE_HOOK(OnParticleCollision);
    ENGINE_HOOK(OnApplicationPause);
    ENGINE_HOOK(OnApplicationFocus);
    ENGINE_HOOK(OnApplicationQuit);
    ENGINE_HOOK(OnSceneClosing);
    ENGINE_HOOK(OnParentChanged);
    ENGINE_HOOK(OnLayerChanged);
#undef ENGINE_HOOK
    return hooks;
}

}  // namespace detail

template <class T> const ComponentType& TypeOf() {
    static const ComponentType& type = []() -> const ComponentType& {
        auto made = std::make_unique<ComponentType>();
        made->size = sizeof(T);
        made->alignment = alignof(T);
        made->hooks = detail::OverriddenHooks<T>();
        made->methods = T::Methods();
        if constexpr (std::is_copy_constructible_v<T>) {
            made->copy = [](void* memory, const Component& original) -> Component* {
                return new (memory) T(static_cast<const T&>(original));
            };
        }
        return ComponentType::Register(std::move(made), typeid(T));
    }();
    return type;
}

template <class T, class Prepare> T& GameObject::AddComponent(Prepare prepare) {
    const ComponentType& type = TypeOf<T>();
    T* component;
    {
        Construction construction(*this);
        component = new T();
    }
    Attach(*component, type);
    prepare(*component);
    WakeNew(*component);
    return *component;
}

template <class T> T& GameObject::AddComponent() {
    return AddComponent<T>([](T&) {});
}

template <class F> void GameObject::ForComponents(F call) {
    // Most objects have few: then the list needs no memory of its own.
    Component* few[12];
    std::vector<Component*> many;
    const size_t count = components.size();
    Component** all = few;
    if (count > std::size(few)) {
        many = components;
        all = many.data();
    } else {
        std::copy(components.begin(), components.end(), few);
    }
    for (size_t i = 0; i < count; ++i)
        if (!all[i]->removed) call(*all[i]);
}

template <class... Args> bool GameObject::CallAll(std::string_view method, Args&&... args) {
    const ValueList values{Value(std::forward<Args>(args))...};
    bool called = false;
    ForComponents([&](Component& component) { called |= component.CallWith(method, values); });
    return called;
}

template <class T> T* GameObject::GetComponent() const {
    for (Component* component : components)
        if (T* part = component->Type().template Cast<T>(*component)) return part;
    return nullptr;
}

template <class T> std::vector<T*> GameObject::GetComponents() const {
    std::vector<T*> found;
    CollectComponents(found);
    return found;
}

template <class T> void GameObject::CollectComponents(std::vector<T*>& found) const {
    for (Component* component : components)
        if (T* part = component->Type().template Cast<T>(*component)) found.push_back(part);
}

template <class T> T* GameObject::GetComponentInChildren(bool withInactive) const {
    T* found = nullptr;
    VisitTree(withInactive, [&](const GameObject& object) { return !(found = object.GetComponent<T>()); });
    return found;
}

template <class T> std::vector<T*> GameObject::GetComponentsInChildren(bool withInactive) const {
    std::vector<T*> found;
    VisitTree(withInactive, [&](const GameObject& object) {
        object.CollectComponents(found);
        return true;
    });
    return found;
}

template <class T> T* GameObject::GetComponentInParent(bool withInactive) const {
    for (const GameObject* object = this; object; object = object->Parent())
        if (withInactive || object->ActiveInHierarchy())
            if (T* part = object->GetComponent<T>()) return part;
    return nullptr;
}

template <class T> std::vector<T*> GameObject::GetComponentsInParent(bool withInactive) const {
    std::vector<T*> found;
    for (const GameObject* object = this; object; object = object->Parent())
        if (withInactive || object->ActiveInHierarchy()) object->CollectComponents(found);
    return found;
}

}  // namespace engine

// Nearly every component uses its transform.
#include "engine/base/Transform.h"  // IWYU pragma: export
