#include "engine/base/Scenes.h"

#include <malloc.h>

#include <algorithm>
#include <map>

#include "engine/base/World.h"

namespace engine {

namespace {

struct BuilderEntry {
    int order;
    std::string name;
    std::function<void(Scene&)> build;
};

std::map<std::string, std::vector<BuilderEntry>, std::less<>>& Builders() {
    static std::map<std::string, std::vector<BuilderEntry>, std::less<>> builders;
    return builders;
}

std::string_view NameInPath(std::string_view path) {
    path.remove_prefix(path.rfind('/') + 1);
    return path.substr(0, path.find('.'));
}

}  // namespace

SceneBuilder::SceneBuilder(std::string scene, int order, std::string name, std::function<void(Scene&)> build) {
    auto& builders = Builders()[scene];
    builders.push_back({order, std::move(name), std::move(build)});
    std::sort(builders.begin(), builders.end(),
              [](auto& a, auto& b) { return std::tie(a.order, a.name) < std::tie(b.order, b.name); });
}

Scenes::Scenes() {
    for (auto* scene : {&surviving, &first, &templates}) *scene = std::make_unique<Scene>();
    surviving->name = "(across scenes)";
    templates->name = "(templates)";
    surviving->loaded = first->loaded = true;
    active = first.get();
}

Scenes::~Scenes() = default;

bool Scenes::Exists(std::string_view nameOrPath) { return Builders().contains(NameInPath(nameOrPath)); }

std::shared_ptr<SceneLoad> Scenes::Load(std::string_view nameOrPath, SceneMode mode) {
    auto load = std::make_shared<SceneLoad>();
    load->name = NameInPath(nameOrPath);
    load->path = nameOrPath;
    load->mode = mode;
    if (!Exists(nameOrPath)) {
        Log::Error("there is no scene " + load->path);
        load->done.Fail(std::make_exception_ptr(std::runtime_error("there is no scene " + load->path)));
    } else {
        loads.push_back(load);
    }
    return load;
}

Scene& Scenes::LoadNow(std::string_view nameOrPath, SceneMode mode) {
    auto load = Load(nameOrPath, mode);
    if (load->IsDone()) load->Done().Result();  // a load that is done already has failed: this throws the reason
    std::erase(loads, load);
    if (mode == SceneMode::Alone) CloseAll();
    Build(*load);
    Scene& scene = *load->scene;
    Activate(*load);
    return scene;
}

void Scenes::Advance() {
    if (loads.empty()) {
        // Building scenes and their first frames take much more memory than stays in use; the rest is returned to the
        // system.
        if (framesToTidy > 0 && (--framesToTidy == 0 || framesToTidy == tidyTime)) malloc_trim(0);
        return;
    }
    auto load = loads.front();
    const bool isReady = load->progress > 0;
    if (!isReady) {
        if (load->mode == SceneMode::Added) Build(*load);
        load->progress = 0.9f;
    } else if (load->allowActivation) {
        loads.erase(loads.begin());
        if (load->mode == SceneMode::Alone) {
            CloseAll();
            World::Current().Tidy();
            Build(*load);
        }
        Activate(*load);
        framesToTidy = tidyTime + 1;
    }
}

void Scenes::Build(SceneLoad& load) {
    load.scene = std::make_unique<Scene>();
    load.scene->name = load.name;
    load.scene->path = load.path;
    building = load.scene.get();
    for (auto& builder : Builders()[load.name]) {
        try {
            builder.build(*load.scene);
        } catch (...) {
            Log::Exception("building " + load.name + " (" + builder.name + ")", std::current_exception());
        }
    }
    building = nullptr;
}

void Scenes::CloseAll() {
    World& world = World::Current();
    for (Scene* old : Loaded()) world.NotifyClosing(*old);
    world.NotifyClosing(*first);
    while (!loaded.empty()) Close(*loaded.back());
    world.CloseAll(*first);
}

void Scenes::Activate(SceneLoad& load) {
    World& world = World::Current();
    Scene& scene = *load.scene;
    loaded.push_back(std::move(load.scene));
    scene.loaded = true;
    Scene* before = active;
    if (load.mode == SceneMode::Alone || active == first.get()) active = &scene;
    world.clock.sceneLoadedAt = world.clock.now;
    // All objects are listed before the first one wakes, so that they find each other.
    const auto roots = scene.roots;
    for (Transform* root : roots)
        for (GameObject* object : root->gameObject.Tree()) object->SetListed(true);
    for (Transform* root : roots) root->gameObject.RefreshActive();
    load.progress = 1;
    if (active != before) OnActiveChanged(before, active);
    OnLoaded(&scene, load.mode);
    load.done.Finish();
}

void Scenes::Close(Scene& scene) {
    World::Current().CloseAll(scene);
    auto entry = std::find_if(loaded.begin(), loaded.end(), [&](auto& each) { return each.get() == &scene; });
    auto closed = std::move(*entry);
    loaded.erase(entry);
    closed->loaded = false;
    if (active == closed.get()) active = loaded.empty() ? first.get() : loaded.front().get();
    OnUnloaded(closed.get());
}

Task<> Scenes::Unload(std::string name) {
    co_await NextFrame();
    Scene* scene = Find(name);
    if (!scene) co_return;
    World::Current().NotifyClosing(*scene);
    Close(*scene);
}

std::vector<Scene*> Scenes::Loaded() const {
    std::vector<Scene*> scenes;
    for (auto& scene : loaded) scenes.push_back(scene.get());
    return scenes;
}

Scene* Scenes::Find(std::string_view name) const {
    for (auto& scene : loaded)
        if (scene->name == name) return scene.get();
    return nullptr;
}

void Scenes::SetActive(Scene& scene) {
    if (&scene == active) return;
    Scene* before = std::exchange(active, &scene);
    OnActiveChanged(before, active);
}

}  // namespace engine
