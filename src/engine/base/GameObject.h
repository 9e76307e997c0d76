#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Hooks.h"
#include "engine/base/Object.h"
#include "engine/math/Quaternion.h"

namespace engine {

class ComponentType;
class ValueTable;

// An object of a scene or template: a place in the tree that carries components.
//
// Look-ups go through the object's own components first and then depth first; "with inactive" also looks at objects
// that are switched off. Disabled components are always found.
class GameObject : public Object {
public:
    std::string name;

    // A new object under `parent`, or at the top of the scene that is being built or is active.
    static GameObject& Create(std::string name, Transform* parent = nullptr);
    // A new object below this one, at `place` and turned by `turn` as seen from it.
    GameObject& AddChild(std::string name, Vector3 place = {}, Quaternion turn = {});
    // The root of an object tree outside every scene: a template, to be filled and then copied. It never wakes.
    static GameObject& CreateTemplate(std::string name);

    Transform& GetTransform() const { return *transform; }
    GameObject* Parent() const;
    Scene& GetScene() const { return *scene; }
    bool IsTemplate() const;

    bool ActiveSelf() const { return activeSelf; }
    bool ActiveInHierarchy() const { return activeInHierarchy; }
    void SetActive(bool active);

    const std::string& Tag() const { return tag; }
    void SetTag(std::string_view tag);
    int Layer() const { return layer; }  // 0 to 31, see Layers.h
    void SetLayer(int layer);
    void SetLayerInTree(int layer);

    // Moves the object to the top of the tree and keeps it when the scenes change.
    void KeepAcrossScenes();

    // Adds a component. On an active object it wakes before the call returns; `prepare` runs before that.
    template <class T> T& AddComponent();
    template <class T, class Prepare> T& AddComponent(Prepare prepare);

    template <class T> T* GetComponent() const;
    template <class T> std::vector<T*> GetComponents() const;
    template <class T> T* GetComponentInChildren(bool withInactive = false) const;
    template <class T> std::vector<T*> GetComponentsInChildren(bool withInactive = false) const;
    template <class T> T* GetComponentInParent(bool withInactive = false) const;
    template <class T> std::vector<T*> GetComponentsInParent(bool withInactive = false) const;
    const std::vector<Component*>& Components() const { return components; }
    // Hooks that its components override, including components that were removed. A quick check before a notice is
    // prepared.
    HookSet Hooks() const { return hooks; }

    // Calls the method on every component of this object that lists it. Returns whether any did.
    template <class... Args> bool CallAll(std::string_view method, Args&&... args);

    // Calls `notify` for every component of this object whose class overrides the hook, each with its own guard
    // against exceptions.
    void Notify(Hook hook, const std::function<void(Component&)>& notify);

    // Visits this object and all below it, depth first, until `visit` returns false; then it returns false too.
    bool VisitTree(bool withInactive, const std::function<bool(const GameObject&)>& visit) const;

    // Objects that are active in the loaded scenes, in the order of their creation.
    static GameObject* FindWithTag(std::string_view tag);
    static std::vector<GameObject*> FindAllWithTag(std::string_view tag);
    // Finds an active object by its name, or by a path of names ("Canvas/Panel/PlayButton").
    static GameObject* Find(std::string_view nameOrPath);

private:
    friend class Component;
    friend class Object;
    friend class Transform;
    friend class World;
    friend class Scene;
    friend class Scenes;
    friend GameObject& Instantiate(const GameObject&, Transform*, const Pose*, const std::function<void(GameObject&)>&);

    // Tells the constructor of a component which object it belongs to.
    class Construction {
    public:
        explicit Construction(GameObject& object);
        ~Construction();
        static GameObject& Current();

    private:
        GameObject* outer;
    };

    GameObject(std::string name, Scene& scene);
    ~GameObject() override;

    void Attach(Component& component, const ComponentType& type);
    void WakeNew(Component& component);
    template <class T> void CollectComponents(std::vector<T*>& found) const;
    void RefreshActive();
    void CollectActivation(bool active, std::vector<GameObject*>& changed);
    // Calls `call` for each component that exists when this begins. `call` may add and remove components.
    template <class F> void ForComponents(F call);
    static void RequireAlive(const Transform* parent);
    void WakeComponent(Component& component);
    void EnableComponent(Component& component);
    void DisableComponent(Component& component);
    void DisableAll();
    void MoveToScene(Scene& target);
    void SetListed(bool on);
    std::vector<GameObject*> Tree();

    Transform* transform = nullptr;
    Scene* scene = nullptr;
    std::vector<Component*> components;
    std::vector<Component*> touchListeners;  // those of `components` that override a hook of contacts or triggers
    HookSet hooks = 0;
    int removedComponents = 0;  // removed components whose memory a task still uses; this object is freed after them
    std::string tag = "Untagged";
    int layer = 0;
    bool listed = false;  // whether the world's lists by class and tag contain it, as they do while its scene is loaded
    bool activeSelf = true;
    bool activeInHierarchy = false;
};

// Copies an object tree, live or template. The copy takes `pose` in the world or, without one, the original's place
// below its parent, and its name ends in "(Clone)". When the call returns, the copy has woken but not started.
// References into the original tree point into the copy. `beforeWake` can still set what the components need when they
// wake.
GameObject& Instantiate(const GameObject& original, Transform* parent = nullptr, const Pose* pose = nullptr,
                        const std::function<void(GameObject&)>& beforeWake = {});
inline GameObject& Instantiate(const GameObject& original, Vector3 position, Quaternion rotation,
                               Transform* parent = nullptr) {
    Pose pose{position, rotation};
    return Instantiate(original, parent, &pose);
}

}  // namespace engine
