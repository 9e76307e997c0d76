#include "engine/base/GameObject.h"

#include <algorithm>
#include <new>

#include "engine/base/World.h"

namespace engine {

namespace {

GameObject* constructing = nullptr;

}  // namespace

GameObject::Construction::Construction(GameObject& object) : outer(std::exchange(constructing, &object)) {}
GameObject::Construction::~Construction() { constructing = outer; }
GameObject& GameObject::Construction::Current() {
    if (!constructing) throw std::logic_error("components are made by GameObject::AddComponent");
    return *constructing;
}

GameObject::GameObject(std::string name, Scene& scene) : name(std::move(name)), scene(&scene) {}

GameObject::~GameObject() {
    for (size_t i = components.size(); i-- > 0;) delete components[i];
}

// A task may go on after its object was removed, but must not create anything below it.
void GameObject::RequireAlive(const Transform* parent) {
    if (parent && parent->gameObject.removed) throw MissingObject(typeid(Transform));
}

GameObject& GameObject::Create(std::string name, Transform* parent) {
    RequireAlive(parent);
    Scenes& scenes = World::Current().Scenes();
    Scene& scene = parent ? parent->gameObject.GetScene() : scenes.building ? *scenes.building : scenes.Active();
    auto& object = *new GameObject(std::move(name), scene);
    object.transform = &object.AddComponent<Transform>();
    object.transform->Attach(parent);
    object.SetListed(scene.loaded);
    object.RefreshActive();
    return object;
}

GameObject& GameObject::AddChild(std::string name, Vector3 place, Quaternion turn) {
    return transform->AddChild(std::move(name), place, turn).gameObject;
}

GameObject& GameObject::CreateTemplate(std::string name) {
    auto& object = *new GameObject(std::move(name), *World::Current().Scenes().templates);
    object.transform = &object.AddComponent<Transform>();
    object.transform->Attach(nullptr);
    return object;
}

GameObject* GameObject::Parent() const { return transform->Parent() ? &transform->Parent()->gameObject : nullptr; }

bool GameObject::IsTemplate() const { return scene == World::Current().Scenes().templates.get(); }

std::vector<GameObject*> GameObject::Tree() {
    std::vector<GameObject*> tree{this};
    for (size_t i = 0; i < tree.size(); ++i) {
        auto& children = tree[i]->transform->Children();
        // Depth first: the children come right behind their parent.
        for (size_t k = 0; k < children.size(); ++k) tree.insert(tree.begin() + i + 1 + k, &children[k]->gameObject);
    }
    return tree;
}

bool GameObject::VisitTree(bool withInactive, const std::function<bool(const GameObject&)>& visit) const {
    if (!withInactive && !activeInHierarchy) return true;
    if (!visit(*this)) return false;
    for (Transform* child : transform->Children())
        if (!child->gameObject.VisitTree(withInactive, visit)) return false;
    return true;
}

// --- Activation ---

void GameObject::SetActive(bool active) {
    if (activeSelf == active) return;
    activeSelf = active;
    RefreshActive();
}

// Recomputes which objects of the tree are active, and wakes, enables or disables their components accordingly.
void GameObject::RefreshActive() {
    const GameObject* parent = Parent();
    const bool active = activeSelf && scene->loaded && !removed && (!parent || parent->activeInHierarchy);
    if (active == activeInHierarchy) return;
    std::vector<GameObject*> changed;
    CollectActivation(active, changed);
    if (active) {
        for (GameObject* object : changed)
            object->ForComponents([&](Component& component) { object->WakeComponent(component); });
        for (GameObject* object : changed)
            object->ForComponents([&](Component& component) { object->EnableComponent(component); });
    } else {
        for (GameObject* object : changed) object->DisableAll();
    }
}

void GameObject::CollectActivation(bool active, std::vector<GameObject*>& changed) {
    activeInHierarchy = active;
    changed.push_back(this);
    for (Transform* child : transform->Children())
        if (child->gameObject.activeSelf) child->gameObject.CollectActivation(active, changed);
}

void GameObject::WakeComponent(Component& component) {
    if (component.woken || !activeInHierarchy || component.removed) return;
    component.woken = true;
    if (component.type->Has(Hook::Wake)) World::Current().Guarded(component, [&] { component.Wake(); });
}

void GameObject::EnableComponent(Component& component) {
    if (component.enabledNow || !component.enabled || !component.woken || !activeInHierarchy || component.removed)
        return;
    component.enabledNow = true;
    World::Current().BeginSteps(component);
    if (component.type->Has(Hook::OnEnable)) World::Current().Guarded(component, [&] { component.OnEnable(); });
}

void GameObject::DisableComponent(Component& component) {
    if (!component.enabledNow) return;
    component.enabledNow = false;
    World::Current().EndSteps(component);
    if (component.type->Has(Hook::OnDisable)) World::Current().Guarded(component, [&] { component.OnDisable(); });
}

void GameObject::DisableAll() {
    ForComponents([this](Component& component) {
        if (activeInHierarchy) return;  // a component has switched the object on again
        DisableComponent(component);
        component.StopAllRoutines();
    });
}

void GameObject::Attach(Component& component, const ComponentType& type) {
    component.type = &type;
    components.push_back(&component);
    if (type.hooks & touchHooks) touchListeners.push_back(&component);
    hooks |= type.hooks;
    if (listed) World::Current().Enlist(component);
}

void GameObject::WakeNew(Component& component) {
    WakeComponent(component);
    EnableComponent(component);
}

// --- Tag, layer, scene ---

void GameObject::SetTag(std::string_view newTag) {
    if (tag == newTag) return;
    if (listed) World::Current().RemoveTag(*this);
    tag = newTag;
    if (listed) World::Current().AddTag(*this);
}

void GameObject::SetLayer(int newLayer) {
    if (newLayer < 0 || newLayer > 31) throw std::out_of_range("layers are numbered 0 to 31");
    if (layer == newLayer) return;
    layer = newLayer;
    Notify(Hook::OnLayerChanged, [](Component& component) { component.OnLayerChanged(); });
}

void GameObject::SetLayerInTree(int newLayer) {
    for (GameObject* object : Tree()) object->SetLayer(newLayer);
}

void GameObject::SetListed(bool on) {
    if (listed == on || (on && removed)) return;
    listed = on;
    World& world = World::Current();
    for (Component* component : components) on ? world.Enlist(*component) : world.Delist(*component);
    on ? world.AddTag(*this) : world.RemoveTag(*this);
}

void GameObject::MoveToScene(Scene& target) {
    if (scene == &target) return;
    for (GameObject* object : Tree()) {
        object->scene = &target;
        object->SetListed(target.loaded);
    }
}

void GameObject::KeepAcrossScenes() {
    if (IsTemplate() || removed) return;
    transform->SetParent(nullptr);
    transform->Detach();
    MoveToScene(*World::Current().Scenes().surviving);
    transform->Attach(nullptr);
    RefreshActive();  // an object whose scene is still being built wakes now
}

// --- Notices and look-ups ---

void GameObject::Notify(Hook hook, const std::function<void(Component&)>& notify) {
    if (!(hooks & Bit(hook))) return;
    // Mostly one or two components override the hook: then the list needs no memory of its own.
    Component* few[8];
    std::vector<Component*> more;
    size_t count = 0;
    for (Component* component : Bit(hook) & touchHooks ? touchListeners : components) {
        if (!component->type->Has(hook)) continue;
        if (count < std::size(few))
            few[count++] = component;
        else
            more.push_back(component);
    }
    auto tell = [&](Component& component) {
        if (!component.removed) World::Current().Guarded(component, [&] { notify(component); });
    };
    for (size_t i = 0; i < count; ++i) tell(*few[i]);
    for (Component* component : more) tell(*component);
}

std::vector<GameObject*> GameObject::FindAllWithTag(std::string_view tag) {
    std::vector<GameObject*> found;
    auto& byTag = World::Current().byTag;
    auto entry = byTag.find(std::string(tag));
    if (entry == byTag.end()) return found;
    for (GameObject* object : entry->second)
        if (object->activeInHierarchy) found.push_back(object);
    std::sort(found.begin(), found.end(), [](auto* a, auto* b) { return a->Id() < b->Id(); });
    return found;
}

GameObject* GameObject::FindWithTag(std::string_view tag) {
    auto found = FindAllWithTag(tag);
    return found.empty() ? nullptr : found.front();
}

GameObject* GameObject::Find(std::string_view nameOrPath) {
    const size_t slash = nameOrPath.find('/');
    const std::string_view first = nameOrPath.substr(0, slash);
    for (Transform* transform : World::Current().FindAll<Transform>()) {
        if (transform->gameObject.name != first) continue;
        if (slash == std::string_view::npos) return &transform->gameObject;
        Transform* below = transform->Find(nameOrPath.substr(slash + 1));
        if (below && below->gameObject.activeInHierarchy) return &below->gameObject;
    }
    return nullptr;
}

// --- Copying ---

namespace detail {
extern HandleCell* reservedCell;
HandleCell* TakeCell();
}  // namespace detail

namespace {

// Memory as `new` would give it, since `delete` takes it back.
void* AllocateFor(const ComponentType& type) {
    return type.alignment > __STDCPP_DEFAULT_NEW_ALIGNMENT__
               ? ::operator new(type.size, std::align_val_t(type.alignment))
               : ::operator new(type.size);
}
void FreeFor(const ComponentType& type, void* memory) {
    if (type.alignment > __STDCPP_DEFAULT_NEW_ALIGNMENT__)
        ::operator delete(memory, std::align_val_t(type.alignment));
    else
        ::operator delete(memory);
}

}  // namespace

GameObject& Instantiate(const GameObject& original, Transform* parent, const Pose* pose,
                        const std::function<void(GameObject&)>& beforeWake) {
    GameObject::RequireAlive(parent);
    Scenes& scenes = World::Current().Scenes();
    Scene& scene = parent ? parent->gameObject.GetScene() : scenes.building ? *scenes.building : scenes.Active();

    struct Copied {
        Component* original;
        GameObject* object;
        void* memory;
        detail::HandleCell* cell;
    };
    const auto originals = const_cast<GameObject&>(original).Tree();
    std::vector<GameObject*> copies, above;
    std::vector<Copied> components;
    // Cells of the originals, each with the `copy` that it had before.
    std::vector<std::pair<detail::HandleCell*, uint32_t>> cells;
    auto pair = [&cells](detail::HandleCell* cell, const detail::HandleCell* copy) {
        cells.emplace_back(cell, std::exchange(cell->copy, uint32_t(copy - detail::cells)));
    };

    // First every copy gets its place in memory and its cell, so that references come out right whatever their order.
    for (GameObject* from : originals) {
        auto& copy = *new GameObject(from->name, scene);
        copy.tag = from->tag;
        copy.layer = from->layer;
        copy.activeSelf = from->activeSelf;
        copies.push_back(&copy);
        above.push_back(
            copies.size() == 1 ? nullptr : static_cast<GameObject*>(detail::cells[from->Parent()->cell->copy].object));
        pair(from->cell, copy.cell);
        for (Component* component : from->components) {
            const ComponentType& type = component->Type();
            if (!type.copy) {
                Log::Error(type.name + " cannot be copied; the copy of " + from->name + " goes without it");
                continue;
            }
            void* memory = AllocateFor(type);
            auto distance = reinterpret_cast<char*>(static_cast<Object*>(component)) -
                            static_cast<char*>(dynamic_cast<void*>(component));
            detail::HandleCell* cell = detail::TakeCell();
            cell->object = reinterpret_cast<Object*>(static_cast<char*>(memory) + distance);
            pair(component->cell, cell);
            components.push_back({component, &copy, memory, cell});
        }
    }

    // Copy constructors may do anything: remove the originals, or copy another tree.
    const bool withinAnother = std::exchange(detail::copyingTree, true);
    for (Copied& copied : components) {
        const ComponentType& type = copied.original->Type();
        GameObject::Construction construction(*copied.object);
        detail::reservedCell = copied.cell;
        try {
            Component* copy = type.copy(copied.memory, *copied.original);
            if (!copied.object->transform) copied.object->transform = static_cast<Transform*>(copy);
            copied.object->Attach(*copy, type);
        } catch (...) {  // the unfinished copy has already released its cell
            detail::reservedCell = nullptr;
            Log::Exception(type.name + ", being copied", std::current_exception());
            FreeFor(type, copied.memory);
        }
    }
    detail::copyingTree = withinAnother;
    for (auto [cell, copy] : cells) cell->copy = copy;
    for (size_t i = 1; i < copies.size(); ++i)
        if (!copies[i]->removed) copies[i]->transform->Attach(above[i]->transform);

    GameObject& copy = *copies.front();
    copy.name += "(Clone)";
    if (copy.removed) return copy;
    copy.transform->Attach(parent);
    if (pose) copy.transform->SetPose(pose->position, pose->rotation);
    if (beforeWake) beforeWake(copy);
    if (scene.loaded)
        for (GameObject* object : copies) object->SetListed(true);
    copy.RefreshActive();
    return copy;
}

}  // namespace engine
