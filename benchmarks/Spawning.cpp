#include <tuple>

#include "Compare.h"
#include "catalogue/Catalogue.h"
#include "catalogue/GameObjectManager.h"
#include "core/Layers.h"
#include "economy/CoinsManager.h"
#include "engine/base/Scenes.h"
#include "engine/data/Files.h"
#include "engine/physics/BoxCollider.h"
#include "modes/roleplay/plots/PlotAreaSaveManager.h"
#include "modes/roleplay/plots/PlotsBuilder.h"
#include "online/lobby/GameMode.h"
#include "online/session/NetCore.h"
#include "world/Bomb.h"

using namespace game;

namespace {

using enum GameObjectType;
constexpr GameObjectType things[] = {Fridge,         Barrel, Chair,     Cabinet,   Dumptser,
                                     CafeTableLarge, Tire,   ShopChair, CameraMan, ToiletCrab};

// The play scene without a window.
class Playground : public World {
public:
    Scope scope{*this};

    explicit Playground(const char* map = nullptr) {
        Log::PrintFrom(LogKind::Exception);
        Files::SetRoot(std::filesystem::temp_directory_path() / "kelvary-benchmark");
        SetUpCollisionLayers();
        if (map) {
            GetScenes().LoadNow(map);
        } else {
            auto& ground = GameObject::Create("Ground");
            ground.GetTransform().SetPosition({0, -0.5f, 0});
            ground.AddComponent<BoxCollider>().SetSize({200, 1, 200});
        }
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

// A frame of the whole game with a heap of cars in one spot, against the 10 ms that it may take, and the longest frame
// of ten seconds, against 50 ms.
void BenchmarkCarsInOneSpot() {
    const auto measure = [](int cars, const std::string& name) {
        Playground world;
        for (int i = 0; i < cars; ++i)
            GameObjectManager::Instance()->SpawnNewObject(world.Template(WhiteCar), {0, 0.5f, 15}, {}, false, false);
        for (int i = 0; i < 5; ++i) world.Step(1.0 / 60);  // lets the cars wake
        std::vector<double> frames;
        for (int i = 0; i < 600; ++i) frames.push_back(1e6 * MeasureWork([&] { world.Step(1.0 / 60); }));
        std::sort(frames.begin(), frames.end());
        std::printf("%s %.2f %.2f %.2f\n", name.c_str(), frames[300], 10000.0, frames[300] / 10000);
        std::printf("%s_longest %.2f %.2f %.2f\n", name.c_str(), frames.back(), 50000.0, frames.back() / 50000);
    };
    measure(100, "cars_in_one_spot");
    measure(400, "cars_in_one_spot_400");
}

// The longest frame while a heap of barrels blows up, against 100 ms.
void BenchmarkBarrelsInOneSpot() {
    Playground world;
    for (int i = 0; i < 1800; ++i)
        GameObjectManager::Instance()->SpawnNewObject(world.Template(Barrel), {0, 0.5f, 15}, {}, false, false);
    for (int i = 0; i < 5; ++i) world.Step(1.0 / 60);  // lets the barrels wake
    FindComponent<Bomb>()->GoOff(Vector3::Up);
    double longest = 0;
    for (int i = 0; i < 3600 && FindComponent<Bomb>(); ++i)
        longest = std::max(longest, 1e6 * MeasureWork([&] { world.Step(1.0 / 60); }));
    if (FindComponent<Bomb>()) throw std::logic_error("some barrels are left");
    std::printf("barrels_in_one_spot %.2f %.2f %.2f\n", longest, 100000.0, longest / 100000);
}

// Measures the time that 1,000 building parts, standing as small houses, add to a frame while nothing moves, against
// the 2 ms that they may take.
void BenchmarkHouses() {
    // The average, as some of the work is done only now and then.
    const auto frame = [](Playground& world) {
        return 1e6 / 600 * MeasureWork([&] {
                   for (int i = 0; i < 600; ++i) world.Step(1.0 / 60);
               });
    };
    Playground world("Lonegrass");
    const double empty = frame(world);
    // Floor, front with door, back, sides and roof, as a player joins them.
    const std::tuple<GameObjectType, Vector3, float> house[] = {
        {FloorWooden, {0, 0, 0}, 0},        {WallDoorWooden, {0, 0.2f, 2}, 0},    {BaseWallWooden, {0, 0.2f, -2}, 180},
        {BaseWallWooden, {2, 0.2f, 0}, 90}, {BaseWallWooden, {-2, 0.2f, 0}, 270}, {WoodRoof, {0, 3.2f, 0}, 0}};
    int parts = 0;
    const double building = MeasureWork([&] {
        for (; parts < 1000; ++parts) {
            const auto& [type, place, yaw] = house[parts % 6];
            const Vector3 corner(float(parts / 6 % 13) * 6 - 36, 0, float(parts / 78) * 6 + 10);
            GameObjectManager::Instance()->SpawnNewObject(world.Template(type), corner + place,
                                                          Quaternion::Euler(0, yaw, 0), false, false);
        }
        world.Step(1.0 / 60);
    });
    for (int i = 0; i < 120; ++i) world.Step(1.0 / 60);
    const double cost = frame(world) - empty;
    std::printf("frame_with_1000_parts %.2f %.2f %.2f\n", cost, 2000.0, cost / 2000);
    std::printf("build_1000_parts %.2f %.2f %.2f\n", building * 1e6, 1e6, building);
}

// Collecting and writing a plot of 300 parts, against the 8 ms that it may take.
void BenchmarkPlot() {
    std::filesystem::remove_all(std::filesystem::temp_directory_path() / "kelvary-benchmark");
    Playground world;
    TarnwickOnline::NetCore::LastSelectedRoom().Mode = GameMode::RolePlay;
    PlotArea& plot = MakePlot(GameObject::Create("Plot_0"), 0, 40);
    MakePlotKeeper(GameObject::Create("City"), {Ref<PlotArea>(plot)});
    for (int i = 0; i < 60; ++i) world.Step(1.0 / 60);
    CoinsManager::ChangeCoins(plot._price);
    plot.TryBuyForCurrentPlayer();
    for (int i = 0; i < 300; ++i)
        GameObjectManager::Instance()->SpawnNewObject(
            world.Template(BaseWallWooden), {float(i % 15) * 2 - 14, float(i / 150) * 3, float(i / 15 % 10) * 2 - 9},
            {}, false, false);
    std::vector<double> saves;
    for (int i = 0; i < 31; ++i) {
        for (int frame = 0; frame < 60; ++frame) world.Step(1.0 / 60);
        saves.push_back(1e6 * MeasureWork([] { PlotAreaSaveManager::SaveCurrentPlot(); }));
    }
    std::nth_element(saves.begin(), saves.begin() + 15, saves.end());
    const size_t parts = PlotAreaSaveManager::Instance()->CollectPlotState(plot).objects.size();
    if (parts != 300) throw std::logic_error("the plot has " + std::to_string(parts) + " parts");
    std::printf("plot_300 %.2f %.2f %.2f\n", saves[15], 8000.0, saves[15] / 8000);
}

// Spawning objects whose templates are loaded already, against copying the templates.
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
