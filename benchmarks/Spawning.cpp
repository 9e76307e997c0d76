#include "Compare.h"
#include "catalogue/Catalogue.h"
#include "catalogue/GameObjectManager.h"
#include "core/Layers.h"
#include "engine/base/Scenes.h"
#include "engine/data/Files.h"
#include "engine/physics/BoxCollider.h"

using namespace game;

namespace {

using enum GameObjectType;
constexpr GameObjectType things[] = {Fridge,         Barrel, Chair,     Cabinet,   Dumptser,
                                     CafeTableLarge, Tire,   ShopChair, CameraMan, ToiletCrab};

// The play scene without a window.
class Playground : public World {
public:
    Scope scope{*this};

    Playground() {
        Log::PrintFrom(LogKind::Exception);
        Files::SetRoot(std::filesystem::temp_directory_path() / "kelvary-benchmark");
        SetUpCollisionLayers();
        auto& ground = GameObject::Create("Ground");
        ground.GetTransform().SetPosition({0, -0.5f, 0});
        ground.AddComponent<BoxCollider>().SetSize({200, 1, 200});
        GetScenes().LoadNow("MainGameplay", SceneMode::Added);
        for (int i = 0; i < 60; ++i) Step(1.0 / 60);
    }
    Ref<GameObject> Template(GameObjectType type) {
        const Task<GameObject*> load = GameObjectManager::Instance()->ConvertEnumToPrefab(type);
        while (!load.IsDone()) Step(1.0 / 60);
        return Ref<GameObject>(load.Result());
    }
};

}  // namespace

// A frame of the whole game while 200 things fall into a pile and settle, against the 8 ms that it may take.
void BenchmarkPile() {
    Playground world;
    for (int i = 0; i < 200; ++i)
        GameObjectManager::Instance()->SpawnNewObject(
            world.Template(things[i % std::size(things)]),
            {float(i % 5) * 1.3f, 0.5f + float(i / 25) * 2.2f, 15 + float(i / 5 % 5) * 1.3f}, {}, false, false);
    std::vector<double> frames;
    for (int i = 0; i < 600; ++i) {
        frames.push_back(1e6 * MeasureWork([&] { world.Step(1.0 / 60); }));
    }
    std::nth_element(frames.begin(), frames.begin() + 300, frames.end());
    std::printf("frame_with_pile_of_200 %.2f %.2f %.2f\n", frames[300], 8000.0, frames[300] / 8000);
}

// Spawning what is loaded already, against copying its template.
void BenchmarkSpawn() {
    Playground world;
    std::vector<Ref<GameObject>> originals;
    for (const GameObjectType type : things) originals.push_back(world.Template(type));
    std::vector<Ref<GameObject>> made;
    const auto place = [&] { return Vector3(float(made.size() % 40) * 4, 1, 20 + float(made.size() / 40) * 4); };
    Compare(
        "spawn_cached",
        [&] {
            for (const auto& original : originals)
                made.emplace_back(
                    GameObjectManager::Instance()->SpawnNewObject(original, place(), {}, false, false).Result());
        },
        [&] {
            for (const auto& original : originals) made.emplace_back(Instantiate(*original, place(), {}));
        },
        31);
}
