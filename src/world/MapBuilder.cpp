#include "world/MapBuilder.h"

#include <stdexcept>

#include "core/Layers.h"
#include "core/LoggerHelper.h"
#include "engine/base/World.h"
#include "engine/data/Resources.h"
#include "engine/nav/NavArea.h"
#include "engine/nav/NavLimits.h"
#include "engine/nav/NavMesh.h"
#include "engine/physics/SphereCollider.h"
#include "engine/render/Environment.h"
#include "engine/render/Sky.h"
#include "online/lobby/Configuration.h"
#include "online/play/BattlePlaces.h"
#include "online/play/LootArea.h"
#include "online/play/SpawnArea.h"
#include "scene/Map.h"
#include "scene/MapBounds.h"
#include "world/DayTime.h"
#include "world/Lawn.h"
#include "world/NightLights.h"
#include "world/UnderTheMap.h"

namespace game {

namespace {

// Works out where characters can walk, once all things of the map exist.
class MapNavigation : public Component {
public:
    void Start() override {
        Navigation().NameArea(lootArea, "loot");
        Navigation().Build(from);
    }
    Vector3 from;  // a place where players begin
    static constexpr int lootArea = 4;
};

Environment& BuildSky(const MapData::Sky& data, Transform& parent) {
    auto& object = GameObject::Create("Sky", &parent);
    auto& environment = object.AddComponent<Environment>();
    object.AddComponent<Sky>([&](Sky& sky) {
        sky.SetHour(data.hour);
        sky.SetProfile(MakeWeather(data));
    });
    return environment;
}

}  // namespace

MapBuilder::MapBuilder() {
    if (const auto parts = Resources().Load<std::map<std::string, MovingPart>>("maps/moving-parts"))
        movingParts = *parts;
    if (const auto lamps = Resources().Load<std::map<std::string, NightLamp>>("maps/night-lamps")) nightLamps = *lamps;
    if (const auto things = Resources().Load<std::vector<std::string>>("maps/burning-things")) burningThings = *things;
    if (const auto things = Resources().Load<std::vector<std::string>>("maps/flat-things")) flatThings = *things;
}

void MapBuilder::Build(const MapData& data) {
    root = &GameObject::Create("Map");
    Transform& map = root->GetTransform();
    environment = &BuildSky(data.sky, map);
    night = &root->AddComponent<NightLights>();
    panes = night->panes;
    BuildGround(data.ground, data.ways);
    for (auto& plate : data.plates) BuildPlate(plate);
    Named named;
    for (auto& [thing, place] : Place(data.things, nullptr)) BuildThing(thing, place, &map, named);
    BuildRopes(data.ropes, nullptr, named);
    for (auto& chain : data.chains) BuildChain(chain);
    for (auto& scatter : data.scatter) scatter.covers ? CoverGround(scatter) : BuildScatter(scatter);
    if (ground && !ground->details.empty()) ground->gameObject.AddComponent<Lawn>().floors = floors;

    auto& spawnPoints = GameObject::Create("SpawnPoints", &map);
    for (auto& point : data.spawnPoints) {
        if (point.size() < 3) continue;
        auto& object = spawnPoints.AddChild("SpawnPoint");
        Vector3 place{point[0], 0, point[point.size() - 2]};
        place.y = SurfaceAt(place) + (point.size() > 3 ? point[1] : 0);
        object.GetTransform().SetPose(place, Quaternion::Euler(0, point.back(), 0));
    }
    auto& loot = GameObject::Create("Loot", &map);
    auto& bounds = loot.AddComponent<MapBounds>();
    for (auto& area : data.loot) {
        if (area.size() < 4) continue;
        auto& part = loot.AddComponent<NavArea>();
        part.center = {(area[0] + area[2]) / 2, 0, (area[1] + area[3]) / 2};
        part.size = {area[2] - area[0], 6, area[3] - area[1]};
        part.area = MapNavigation::lootArea;
        bounds.areas.emplace_back(part.center, part.size / 2);
    }
    // Without places for loot, crates come down all over the map.
    if (bounds.areas.empty()) bounds.areas.emplace_back(Vector3::Zero, root->GetComponent<NavLimits>()->size / 2);
    if (!data.battle.alpha.empty()) AddBattlePlaces(data.battle);
    const auto& starts = spawnPoints.GetTransform().Children();
    if (auto* below = root->GetComponentInChildren<UnderTheMap>(true); below && !starts.empty())
        below->start = starts.front();
    root->AddComponent<MapNavigation>().from = starts.empty() ? Vector3::Zero : starts.front()->Position();
    root->AddComponent<Map>([&](Map& made) {
        made.CenterPoint = map;
        made.LavaPoint = map;
        for (Transform* point : spawnPoints.GetTransform().Children()) made._playerSpawnPoints.emplace_back(point);
        if (!made._playerSpawnPoints.empty()) made._playerSpawnPointMission = made._playerSpawnPoints.front();
    });
}

// Marks an area with disabled balls in a row, which fill it. As triggers, they would be tested against each limb of
// each fighter.
static void AddLootArea(Map& map, const std::vector<float>& area) {
    const Vector3 size{area[2] - area[0], 0, area[3] - area[1]};
    const Vector3 middle{(area[0] + area[2]) / 2, 0, (area[1] + area[3]) / 2};
    GameObject& object = GameObject::Create("LootArea", &map.transform);
    object.SetLayer(Layer::IgnoreRaycast);
    object.GetTransform().SetPosition(middle);
    const float radius = std::max(std::min(size.x, size.z) / 2, 1.0f);
    const int count = std::max(1, int(std::max(size.x, size.z) / (2 * radius)));
    const Vector3 way = size.x > size.z ? Vector3(size.x, 0, 0) : Vector3(0, 0, size.z);
    for (int i = 0; i < count; ++i)
        object.AddComponent<SphereCollider>([&](SphereCollider& ball) {
            ball.SetEnabled(false);
            ball.SetRadius(radius);
            ball.SetCenter(way * ((float(i) + 0.5f) / float(count) - 0.5f));
        });
    object.AddComponent<TarnwickOnline::LootArea>([&](TarnwickOnline::LootArea& loot) {
        loot._count = std::clamp(int(size.x * size.z / 1200), 2, 8);
        loot._types = TarnwickOnline::AllLoot();
        loot.useLootNavMeshZone = true;
    });
}

void MapBuilder::AddBattlePlaces(const MapData::Battle& data) {
    using TarnwickOnline::SpawnArea;
    GameObject& places = root->AddChild("Battle Places");
    const auto add = [&](const char* name, const std::vector<float>& area) -> SpawnArea& {
        if (area.size() < 4) throw std::runtime_error("a battle place has no area");
        Vector3 center{(area[0] + area[2]) / 2, 0, (area[1] + area[3]) / 2};
        center.y = SurfaceAt(center) + 1;
        GameObject& object = places.AddChild(name);
        object.GetTransform().SetPosition(center);
        auto& made = object.AddComponent<SpawnArea>();
        made.bounds = {center, {(area[2] - area[0]) / 2, 1, (area[3] - area[1]) / 2}};
        return made;
    };
    auto& battle = places.AddComponent<TarnwickOnline::BattlePlaces>();
    battle.alpha = add("Alpha", data.alpha);
    battle.delta = add("Delta", data.delta);
    const Vector3 way = (battle.delta->bounds.center - battle.alpha->bounds.center).WithY(0);
    battle.alpha->transform.SetRotation(Quaternion::LookRotation(way));
    battle.delta->transform.SetRotation(Quaternion::LookRotation(-way));
    for (const auto& area : data.bosses) battle.bosses.emplace_back(add("Boss", area));
    if (data.view.size() < 5) return;
    GameObject& view = places.AddChild("View");
    Vector3 eye{data.view[0], 0, data.view[2]};
    eye.y = SurfaceAt(eye) + data.view[1];
    view.GetTransform().SetPose(eye, Quaternion::Euler(data.view[4], data.view[3], 0));
    battle.view = view.GetTransform();
}

// In a room players appear near the first place where those begin who play alone.
static void SetUpForRooms(Map& map, const std::string& name, const MapData& data) {
    const auto preset = TarnwickOnline::Configuration::Data().GetMapInfo(name);
    if (preset.Id != name || map.PlayerSpawnPoints().empty()) return;
    GameObject& area = GameObject::Create("Room Spawn Area", &map.transform);
    const Transform& start = *map.PlayerSpawnPoints().front();
    area.GetTransform().SetPose(start.Position(), start.Rotation());
    map.gameObject.AddComponent<TarnwickOnline::Map>([&](TarnwickOnline::Map& made) {
        made._type = preset.Type;
        made.Spawner = area.AddComponent<TarnwickOnline::SpawnArea>();
        made.Spawner->bounds = {start.Position() + Vector3::Up, {7, 1, 7}};
    });
    for (const auto& area : data.loot)
        if (area.size() == 4) AddLootArea(map, area);
}

void BuildMap(const std::string& name) {
    const auto data = Resources().Load<MapData>("maps/" + name);
    if (!data) return LoggerHelper::LogError("MapBuilder", "there is no map " + name);
    MapBuilder builder;
    builder.Build(*data);
    auto& map = *builder.Root().GetComponent<Map>();
    map._mapType = EnumFromName<Map::MapType>(name).value_or(Map::MapType::Flatgrass);
    SetUpForRooms(map, name, *data);
}

}  // namespace game
