#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "engine/math/Quaternion.h"

namespace engine {

// A loaded scene, or one that is being built.
class Scene {
public:
    const std::string& Name() const { return name; }
    const std::string& Path() const { return path; }  // the name or path, inside a pack, with which it was loaded
    bool IsLoaded() const { return loaded; }
    const std::vector<Transform*>& Roots() const { return roots; }

private:
    friend class GameObject;
    friend class Scenes;
    friend class Transform;
    friend class World;
    friend GameObject& Instantiate(const GameObject&, Transform*, const Pose*, const std::function<void(GameObject&)>&);

    std::string name, path;
    bool loaded = false;
    std::vector<Transform*> roots;
};

enum class SceneMode { Alone, Added };

// The loading of one scene. `co_await load->Done()` waits for it.
class SceneLoad {
public:
    const std::string& Name() const { return name; }
    // 0 to 0.9 while it is made ready, 1 once it is active.
    float Progress() const { return progress; }
    bool IsDone() const { return done.GetTask().IsDone(); }
    // While false, loading stops at 0.9. A scene that replaces all others is built only after they are gone, as there
    // isn't enough memory for both.
    bool allowActivation = true;
    Task<> Done() const { return done.GetTask(); }

private:
    friend class Scenes;
    friend class World;
    std::string name, path;
    SceneMode mode = SceneMode::Alone;
    float progress = 0;
    std::unique_ptr<Scene> scene;
    TaskSource<> done;
};

// Builds a part of a scene. Builders of one scene run in the order of their number, then of their names; what they
// create at the top lands in the scene and wakes when the scene becomes active. A file registers its own:
//
//     static const SceneBuilder layer("MainGameplay", 300, "Player", [](Scene&) { … });
class SceneBuilder {
public:
    SceneBuilder(std::string scene, int order, std::string name, std::function<void(Scene&)> build);
};

// The scenes of a world.
class Scenes {
public:
    Scenes();
    ~Scenes();

    // Loads a scene by its name, or by a path whose last part is the name. Several are loaded one after the other, in
    // the order of the calls. An unknown scene is logged and gives a load that has failed.
    std::shared_ptr<SceneLoad> Load(std::string_view nameOrPath, SceneMode mode = SceneMode::Alone);
    // Loads a scene within the call. For start-up and tests.
    Scene& LoadNow(std::string_view nameOrPath, SceneMode mode = SceneMode::Alone);
    Task<> Unload(std::string name);
    static bool Exists(std::string_view nameOrPath);
    bool IsLoading() const { return !loads.empty(); }

    // The loaded scenes, in the order in which they were loaded. Objects that survive scene changes are in none of
    // these.
    std::vector<Scene*> Loaded() const;
    Scene* Find(std::string_view name) const;
    // The scene that gets new objects without a parent: the one that was loaded alone, until another is set.
    Scene& Active() const { return *active; }
    void SetActive(Scene& scene);

    Event<Scene*, SceneMode> OnLoaded;      // raised after the scene's objects have woken
    Event<Scene*> OnUnloaded;               // raised after the scene's objects were removed
    Event<Scene*, Scene*> OnActiveChanged;  // the scene before, the scene now

private:
    friend class GameObject;
    friend class World;
    friend GameObject& Instantiate(const GameObject&, Transform*, const Pose*, const std::function<void(GameObject&)>&);

    void Advance();
    void Build(SceneLoad& load);
    void CloseAll();
    void Activate(SceneLoad& load);
    void Close(Scene& scene);

    std::vector<std::shared_ptr<SceneLoad>> loads;
    static constexpr int tidyTime = 300;  // frames
    int framesToTidy = 0;                 // until unused memory is returned to the system a last time; 0: that is done
    std::vector<std::unique_ptr<Scene>> loaded;
    std::unique_ptr<Scene> surviving;  // the objects that are kept across scenes
    std::unique_ptr<Scene> first;      // the active scene until another was loaded
    std::unique_ptr<Scene> templates;  // holds the templates; never active
    Scene* active = nullptr;
    Scene* building = nullptr;
};

// The scenes of the current world.
Scenes& GetScenes();

}  // namespace engine
