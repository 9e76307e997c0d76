#include "engine/base/World.h"

#include <malloc.h>

#include <algorithm>
#include <cmath>

#include "engine/base/Mailbox.h"
#include "engine/base/Pace.h"

namespace engine {

Clock& Time() { return World::Current().Time(); }
RandomSource& Random() { return World::Current().Random(); }
Scenes& GetScenes() { return World::Current().Scenes(); }

World::World() : mailbox(std::make_shared<Mailbox>()) {}

World::~World() {
    Scope scope(*this);
    Quit();
    for (Scene* scene : scenes.Loaded()) NotifyClosing(*scene);
    while (!scenes.loaded.empty()) scenes.Close(*scenes.loaded.back());
    for (auto& load : scenes.loads)  // scenes that were built but not activated yet
        if (load->scene) CloseAll(*load->scene);
    // Objects that survive scene changes may create others while they are removed. Those land in the first scene, which
    // is therefore closed twice.
    for (auto* scene : {&scenes.first, &scenes.surviving, &scenes.templates, &scenes.first}) CloseAll(**scene);
    // Ends the tasks that still wait, which releases the objects that they ran on.
    while (!tasks.empty()) tasks.back()->DestroyCoroutine();
    sleepers.clear();
    for (size_t left = SIZE_MAX; removedObjects.size() + removedComponents.size() < left;) {
        left = removedObjects.size() + removedComponents.size();
        FreeRemoved();
    }
    statics.clear();
    while (!modules.empty()) modules.pop_back();
}

World& World::Current() {
    if (!current) throw std::logic_error("no world is current: use World::Scope");
    return *current;
}

// --- A frame ---

void World::Step(double realSeconds) {
    Scope scope(*this);
    ++clock.frame;
    clock.realDelta = float(realSeconds);
    clock.realNow += realSeconds;
    clock.delta = float(Module<Pace>().MadeUp(realSeconds, clock)) * clock.scale;
    clock.now += clock.delta;
    clock.smoothDelta =
        clock.smoothDelta == 0 ? clock.delta : clock.smoothDelta + 0.2f * (clock.delta - clock.smoothDelta);

    for (auto& function : mailbox->Take(repeatable)) {
        try {
            function();
        } catch (...) {
            Log::Exception("a function sent to the main thread", std::current_exception());
        }
    }
    scenes.Advance();
    ForModules(&WorldModule::ReadInput);
    ForModules(&WorldModule::ReceiveMessages);
    StartNew();
    RunPhysicsSteps();
    ForModules(&WorldModule::AfterPhysics);
    StartNew();
    RunHook(1, &Component::Update);
    WakeSleepers({Wait::Kind::Frame, Wait::Kind::GameTime, Wait::Kind::RealTime, Wait::Kind::Condition});
    RunDelayedCalls();
    ForModules(&WorldModule::Animate);
    RunHook(2, &Component::LateUpdate);
    ForModules(&WorldModule::Layout);
    ForModules(&WorldModule::Draw);
    WakeSleepers({Wait::Kind::EndOfFrame});
    ForModules(&WorldModule::EndFrame);
    RemoveMarked();
    FreeRemoved();
}

void World::ForModules(void (WorldModule::*phase)()) {
    for (size_t i = 0; i < modules.size(); ++i) {
        try {
            (modules[i].get()->*phase)();
        } catch (...) {
            Log::Exception("the engine", std::current_exception());
        }
    }
}

void World::StartNew() {
    // Components that a Start creates are started in the same pass.
    for (size_t i = 0; i < toStart.size(); ++i) {
        Component* component = toStart[i].Get();
        if (!component || component->started || !component->enabledNow) continue;
        component->started = true;
        if (component->type->Has(Hook::Start)) Guarded(*component, [&] { component->Start(); });
        if (component->enabledNow) BeginSteps(*component);
    }
    toStart.clear();
}

static constexpr Hook stepHooks[] = {Hook::PhysicsStep, Hook::Update, Hook::LateUpdate};

void World::BeginSteps(Component& component) {
    if (!component.started) {
        toStart.push_back(Ref<Component>(component));
        return;
    }
    for (int list = 0; list < 3; ++list) {
        if (!component.type->Has(stepHooks[list]) || component.stepSlots[list] >= 0) continue;
        component.stepSlots[list] = int(steps[list].components.size());
        steps[list].components.push_back(&component);
    }
}

void World::EndSteps(Component& component) {
    for (int list = 0; list < 3; ++list) {
        int& slot = component.stepSlots[list];
        if (slot < 0) continue;
        steps[list].components[slot] = nullptr;
        ++steps[list].cleared;
        slot = -1;
    }
}

void World::RunHook(int list, void (Component::*hook)()) {
    StepList& step = steps[list];
    if (step.cleared > 32 && step.cleared * 4 > int(step.components.size())) {
        std::erase(step.components, nullptr);
        for (size_t i = 0; i < step.components.size(); ++i) step.components[i]->stepSlots[list] = int(i);
        step.cleared = 0;
    }
    // One guard for the whole pass: after an exception it goes on behind the component that threw.
    const size_t count = step.components.size();
    // A town has ten thousand components, so the next ones are fetched from memory while one works.
    constexpr size_t ahead = 6;
    size_t i = 0;
    while (i < count) {
        try {
            while (i < count) {
                if (i + ahead < count) __builtin_prefetch(step.components[i + ahead]);
                if (Component* component = step.components[i++]) (component->*hook)();
            }
        } catch (...) {
            Component* thrower = step.components[i - 1];
            Log::Exception(thrower ? thrower->Type().name : "a component", std::current_exception());
        }
    }
}

void World::RunPhysicsSteps() {
    Pace& pace = Module<Pace>();
    pace.BeginSteps();
    const double before = clock.physicsNow;
    // While physics is held, its clock goes on without steps. Otherwise bodies would never glide between them again.
    (clock.physicsHeld ? clock.physicsNow : physicsDebt) += clock.delta;
    // A little tolerance, so that frames of exactly one step do not wander between none and two.
    while (physicsDebt >= clock.physicsStep - 1e-6) {
        physicsDebt -= clock.physicsStep;
        clock.physicsNow += clock.physicsStep;
        clock.inPhysicsStep = true;
        RunHook(0, &Component::PhysicsStep);
        for (size_t i = 0; i < modules.size(); ++i) {
            try {
                modules[i]->PhysicsStep(clock.physicsStep);
            } catch (...) {
                Log::Exception("the engine", std::current_exception());
            }
        }
        WakeSleepers({Wait::Kind::PhysicsStep});
        clock.inPhysicsStep = false;
        if (clock.scale == 0) break;
    }
    pace.EndSteps(clock.physicsNow - before, clock);
}

void World::AddSleeper(detail::Sleeper& sleeper, Wait& wait) {
    const double now = wait.kind == Wait::Kind::RealTime ? clock.realNow : clock.now;
    auto& sleep = *sleepers.emplace_back(std::make_unique<Sleep>());
    sleep.wait = &wait;
    sleep.due = now + wait.seconds;
    sleep.frame = clock.frame;
    sleep.list.Add(sleeper);
}

void World::WakeSleepers(std::initializer_list<Wait::Kind> kinds) {
    const size_t count = sleepers.size();
    for (size_t i = 0; i < count; ++i) {
        if (!sleepers[i]) continue;
        Sleep& sleep = *sleepers[i];
        if (sleep.list.Empty()) {  // the coroutine was ended
            sleepers[i].reset();
            continue;
        }
        Wait& wait = *sleep.wait;
        if (std::find(kinds.begin(), kinds.end(), wait.kind) == kinds.end()) continue;
        bool due = true;
        switch (wait.kind) {
            case Wait::Kind::EndOfFrame:
            case Wait::Kind::PhysicsStep: break;
            case Wait::Kind::Frame: due = clock.frame > sleep.frame; break;
            case Wait::Kind::GameTime: due = clock.frame > sleep.frame && clock.now >= sleep.due - 1e-6; break;
            case Wait::Kind::RealTime: due = clock.frame > sleep.frame && clock.realNow >= sleep.due - 1e-6; break;
            case Wait::Kind::Condition: {
                if (clock.frame <= sleep.frame) {
                    due = false;
                    break;
                }
                // Moved out first, as the condition lives in the coroutine and may end it.
                auto condition = std::move(wait.condition);
                std::exception_ptr failure;
                try {
                    due = condition();
                } catch (...) {
                    failure = std::current_exception();  // thrown where the coroutine waits
                }
                if (sleep.list.Empty()) {
                    sleepers[i].reset();
                    continue;
                }
                wait.condition = std::move(condition);
                wait.failure = failure;
            }
        }
        if (!due) continue;
        auto awake = std::move(sleepers[i]);
        awake->list.WakeAll();
    }
    std::erase(sleepers, nullptr);
}

void World::RunDelayedCalls() {
    const size_t count = delayedCalls.size();
    for (size_t i = 0; i < count; ++i) {
        Component* component = delayedCalls[i].component.Get();
        if (!component || delayedCalls[i].due > clock.now + 1e-6) continue;
        const std::string method = delayedCalls[i].method;
        if (delayedCalls[i].interval > 0)
            delayedCalls[i].due += delayedCalls[i].interval;
        else
            delayedCalls[i].component = nullptr;
        Guarded(*component, [&] { component->CallWith(method, {}); });
    }
    std::erase_if(delayedCalls, [](auto& call) { return !call.component; });

    for (size_t i = 0; i < timedRemovals.size(); ++i)
        if (timedRemovals[i].due <= clock.now + 1e-6) Destroy(timedRemovals[i].object.Get());
    std::erase_if(timedRemovals, [&](auto& removal) { return !removal.object || removal.due <= clock.now + 1e-6; });
}

// --- Application notices ---

void World::NotifyAll(Hook hook, const std::function<void(Component&)>& notify) {
    std::vector<Ref<Component>> all;
    for (auto& components : byType)
        if (!components.empty() && components.front()->type->Has(hook))
            for (Component* component : components)
                if (component->gameObject.ActiveInHierarchy()) all.push_back(Ref<Component>(component));
    std::sort(all.begin(), all.end(), [](auto& a, auto& b) { return a->Id() < b->Id(); });
    for (auto& component : all)
        if (Component* alive = component.Get()) Guarded(*alive, [&] { notify(*alive); });
}

void World::Quit() {
    if (hasQuit) return;
    Scope scope(*this);
    hasQuit = true;
    NotifyAll(Hook::OnApplicationQuit, [](Component& component) { component.OnApplicationQuit(); });
}

void World::SetPaused(bool paused) {
    Scope scope(*this);
    NotifyAll(Hook::OnApplicationPause, [=](Component& component) { component.OnApplicationPause(paused); });
}

void World::SetFocused(bool focused) {
    Scope scope(*this);
    NotifyAll(Hook::OnApplicationFocus, [=](Component& component) { component.OnApplicationFocus(focused); });
}

bool World::HasOpenWork() const {
    return std::any_of(modules.begin(), modules.end(), [](auto& module) { return module->HasOpenWork(); });
}

void World::NotifyClosing(Scene& scene) {
    const auto roots = scene.roots;
    for (Transform* root : roots)
        for (GameObject* object : root->gameObject.Tree())
            if (object->activeInHierarchy)
                object->Notify(Hook::OnSceneClosing, [](Component& component) { component.OnSceneClosing(); });
}

void World::CloseAll(Scene& scene) {
    // Objects that are created meanwhile never wake. Otherwise objects that create others when they are removed would
    // go on for ever.
    const bool wasLoaded = std::exchange(scene.loaded, false);
    while (!scene.roots.empty()) RemoveObject(scene.roots.back()->gameObject);
    scene.loaded = wasLoaded;
}

// --- Lists by class and tag ---

void World::Enlist(Component& component) {
    const int type = component.type->index;
    if (type >= int(byType.size())) byType.resize(type + 1);
    component.slotInType = int(byType[type].size());
    byType[type].push_back(&component);
}

void World::Delist(Component& component) {
    if (component.slotInType < 0) return;
    auto& same = byType[component.type->index];
    same[component.slotInType] = same.back();
    same[component.slotInType]->slotInType = component.slotInType;
    same.pop_back();
    component.slotInType = -1;
}

const std::vector<int>& World::TryMore(Kinds& kinds, bool (*fits)(Component&)) const {
    for (; kinds.known < int(byType.size()); ++kinds.known) kinds.untried.push_back(kinds.known);
    std::erase_if(kinds.untried, [&](int type) {
        if (OfKind(type).empty()) return false;
        if (fits(*OfKind(type).front())) kinds.fitting.push_back(type);
        return true;
    });
    return kinds.fitting;
}

void World::AddTag(GameObject& object) {
    if (object.tag != "Untagged") byTag[object.tag].push_back(&object);
}

void World::RemoveTag(GameObject& object) {
    if (object.tag != "Untagged") std::erase(byTag[object.tag], &object);
}

std::vector<Transform*> World::TakeMoved(uint32_t layers) {
    std::vector<Transform*> taken;
    for (int layer = 0; layer < 32; ++layer) {
        if (!(movedLayers & layers & 1u << layer)) continue;
        for (Transform* transform : moved[layer]) transform->movedOn = -1;
        taken.insert(taken.end(), moved[layer].begin(), moved[layer].end());
        moved[layer].clear();
    }
    movedLayers &= ~layers;
    return taken;
}

// --- Removal ---

void World::MarkForRemoval(Object& object) {
    if (object.destroying) return;
    object.destroying = true;
    marked.push_back(Ref<Object>(object));
    if (auto* whole = dynamic_cast<GameObject*>(&object)) {
        for (GameObject* each : whole->Tree()) {
            each->destroying = true;
            for (Component* component : each->components) component->destroying = true;
        }
    }
}

void World::RemoveMarked() {
    for (size_t i = 0; i < marked.size(); ++i)
        if (Object* object = marked[i].Get()) Remove(*object);
    marked.clear();
}

void World::Remove(Object& object) {
    if (object.removed) return;
    if (auto* whole = dynamic_cast<GameObject*>(&object))
        RemoveObject(*whole);
    else if (dynamic_cast<Transform*>(&object))
        Log::Error("a transform is removed with its object, not alone");
    else
        RemoveComponent(static_cast<Component&>(object));
}

void World::RemoveObject(GameObject& object) {
    object.removed = true;
    object.RefreshActive();
    // An object that is removed while those above it are being switched off may not have been disabled yet.
    for (GameObject* each : object.Tree()) each->DisableAll();
    for (GameObject* each : object.Tree())
        each->ForComponents([this](Component& component) { NotifyDestroyed(component); });
    if (!object.cell) return;  // a component has removed an object above, and this tree with it

    auto tree = object.Tree();
    for (GameObject* each : tree) {
        each->SetListed(false);
        for (Component* component : each->components) {
            component->removed = true;
            component->ReleaseCell();
        }
        each->removed = true;
        each->ReleaseCell();
        removedObjects.push_back(each);
    }
    for (GameObject* each : tree) each->transform->LocalToWorld();
    object.transform->Detach();
    // Each part of the tree keeps its place in the world for tasks that still run on it, as its parents may be freed
    // first.
    for (size_t i = tree.size(); i-- > 0;) tree[i]->transform->StandAlone();
}

void World::NotifyDestroyed(Component& component) {
    if (!component.woken || component.removed) return;
    component.woken = false;
    if (component.type->Has(Hook::OnDestroy)) Guarded(component, [&] { component.OnDestroy(); });
}

void World::RemoveComponent(Component& component) {
    GameObject& object = component.gameObject;
    object.DisableComponent(component);
    component.StopAllRoutines();
    NotifyDestroyed(component);
    Delist(component);
    component.removed = true;
    component.ReleaseCell();
    std::erase(object.components, &component);
    std::erase(object.touchListeners, &component);
    ++object.removedComponents;
    removedComponents.push_back(&component);
}

void World::FreeRemoved() {
    // The lists are taken out first: a destructor may remove more.
    auto componentsLeft = std::exchange(removedComponents, {});
    std::erase_if(componentsLeft, [](Component* component) {
        if (component->pins > 0) return false;
        --component->gameObject.removedComponents;
        delete component;
        return true;
    });
    auto objectsLeft = std::exchange(removedObjects, {});
    std::erase_if(objectsLeft, [](GameObject* object) {
        const bool held =
            object->pins > 0 || object->removedComponents > 0 ||
            std::any_of(object->components.begin(), object->components.end(), [](auto* c) { return c->pins > 0; });
        if (!held) delete object;
        return !held;
    });
    removedComponents.insert(removedComponents.end(), componentsLeft.begin(), componentsLeft.end());
    removedObjects.insert(removedObjects.end(), objectsLeft.begin(), objectsLeft.end());
}

void World::Tidy() {
    FreeRemoved();
    ForModules(&WorldModule::Tidy);
    malloc_trim(0);
}

// --- Functions from other threads ---

void World::Mailbox::Post(std::function<void()> function) {
    std::lock_guard lock(mutex);
    functions.push_back(std::move(function));
}

void World::Mailbox::Expect() {
    std::lock_guard lock(mutex);
    ++expected;
}

void World::Mailbox::PostExpected(std::function<void()> function) {
    {
        std::lock_guard lock(mutex);
        --expected;
        functions.push_back(std::move(function));
    }
    arrived.notify_all();
}

std::vector<std::function<void()>> World::Mailbox::Take(bool waitForExpected) {
    std::unique_lock lock(mutex);
    if (waitForExpected) arrived.wait(lock, [this] { return expected == 0; });
    return std::exchange(functions, {});
}

}  // namespace engine
