// Puts the computer drivers of a map on their ways.

#include "vehicles/ai/Traffic.h"

#include <cmath>

#include "catalogue/Catalogue.h"
#include "core/Layers.h"
#include "core/LoggerHelper.h"
#include "engine/base/Scenes.h"
#include "engine/base/World.h"
#include "engine/data/Resources.h"
#include "engine/net/NetworkView.h"
#include "engine/physics/BoxCollider.h"
#include "scene/SplinePath.h"
#include "vehicles/CarController.h"
#include "vehicles/VehicleSeats.h"
#include "vehicles/ai/AITrigger.h"
#include "vehicles/ai/DriftAIControl.h"
#include "vehicles/ai/PursuitAIControl.h"
#include "vehicles/ai/RaceAIControl.h"
#include "world/MapScenes.h"
#include "world/SharedMapThing.h"

namespace game {

namespace {

using Trundor::AIPath;
using Trundor::CarController;
using Trundor::DriftAIControl;
using Trundor::PursuitAIControl;
using Trundor::RaceAIControl;
namespace GameBalance = Trundor::GameBalance;

class TrafficBuilder {
public:
    TrafficBuilder(const Scene& scene, Transform& root) : scene(scene), root(root) {}

    void Build(const TrafficRoute& route) {
        if (route.style == "hunt") {
            for (size_t i = 0; i < route.cars.size(); ++i) AddHunter(route, i);
            return;
        }
        AIPath* path = AddPath(route);
        for (const auto& area : route.boost) AddBoostZone(area);
        for (size_t i = 0; path && i < route.cars.size(); ++i)
            if (Body* car = AddDriver(route, *path, i); car && i == 0) leader = car;
    }

private:
    AIPath* AddPath(const TrafficRoute& route);
    void AddBoostZone(const std::vector<float>& area) const;
    const SplinePath* FindRoad(const std::string& name) const;
    void FollowRoad(AIPath& path, const TrafficRoute& route, const SplinePath& road) const;
    void RoundCorners(AIPath& path, const TrafficRoute& route) const;
    void AddPoint(AIPath& path, const TrafficRoute& route, Vector3 place, float speed) const;
    Body* AddDriver(const TrafficRoute& route, const AIPath& path, size_t index);
    void AddHunter(const TrafficRoute& route, size_t index);
    GameObject* AddCar(const std::string& type, Vector3 place, Vector3 way,
                       const std::function<void(GameObject&)>& prepare);

    const Scene& scene;
    Transform& root;
    Ref<Body> leader;
};

void TrafficBuilder::AddPoint(AIPath& path, const TrafficRoute& route, Vector3 place, float speed) const {
    Transform& point = path.transform.AddChild("Point");
    point.SetPosition(place);
    path.Waypoints.push_back({Ref<Transform>(point), route.left, route.right, speed});
}

AIPath* TrafficBuilder::AddPath(const TrafficRoute& route) {
    const SplinePath* road = route.way.empty() ? nullptr : FindRoad(route.way);
    if (!road && route.corners.size() < 3) {
        LoggerHelper::LogError("Traffic", route.name + " has no way");
        return nullptr;
    }
    return &GameObject::Create(route.name, &root).AddComponent<AIPath>([&](AIPath& path) {
        road ? FollowRoad(path, route, *road) : RoundCorners(path, route);
        path.CachePositionsAndDistances();  // the cars are placed before it wakes
    });
}

void TrafficBuilder::AddBoostZone(const std::vector<float>& area) const {
    if (area.size() != 4) return;
    GameObject& zone = GameObject::Create("Boost", &root);
    zone.SetLayer(Layer::IgnoreRaycast);
    zone.GetTransform().SetPosition({(area[0] + area[2]) / 2, 0, (area[1] + area[3]) / 2});
    auto& reach = zone.AddComponent<BoxCollider>();
    reach.SetTrigger(true);
    reach.SetSize({area[2] - area[0], 30, area[3] - area[1]});
    zone.AddComponent<Trundor::AITrigger>().BoostProbability = 0.6f;
}

const SplinePath* TrafficBuilder::FindRoad(const std::string& name) const {
    for (const Transform* part : scene.Roots())
        if (const Transform* road = part->Find(name)) return road->gameObject.GetComponent<SplinePath>();
    return nullptr;
}

// Lays the path along a road. Its speeds are as high as the bends allow.
void TrafficBuilder::FollowRoad(AIPath& path, const TrafficRoute& route, const SplinePath& road) const {
    constexpr float apart = 8, pull = 7;  // metres, and metres a second squared to the side
    const int count = int(road.line.Length() / apart);
    for (int i = 0; i < count; ++i) {
        const float distance = road.line.Length() * float(i) / float(count);
        const Pose here = road.line.At(distance);
        const float bend = Vector3::Angle(here.rotation * Vector3::Forward,
                                          road.line.At(distance + 2 * apart).rotation * Vector3::Forward);
        const float radius = 2 * apart / std::max(bend * DegreesToRadians, 0.01f);
        AddPoint(path, route, here.position + here.rotation * Vector3::Right * route.aside,
                 std::clamp(std::sqrt(pull * radius), route.cornerSpeed, route.speed));
    }
}

// Lays the path straight on between the corners, with a point every few metres, and in a bend round each corner.
void TrafficBuilder::RoundCorners(AIPath& path, const TrafficRoute& route) const {
    const size_t count = route.corners.size();
    const auto corner = [&](size_t i) {
        const auto& at = route.corners[i % count];
        return Vector3(at.at(0), 0, at.at(1));
    };
    // How far before a corner the way leaves the straight line.
    const auto cut = [&](size_t i) {
        const float bend = Vector3::Angle(corner(i) - corner(i + count - 1), corner(i + 1) - corner(i));
        return route.turn * std::tan(bend * DegreesToRadians / 2);
    };
    for (size_t i = 0; i < count; ++i) {
        const Vector3 in = (corner(i) - corner(i + count - 1)).Normalized(),
                      out = (corner(i + 1) - corner(i)).Normalized();
        const Vector3 start = corner(i) - in * cut(i), end = corner(i) + out * cut(i);
        AddPoint(path, route, start, route.cornerSpeed);
        AddPoint(path, route, (start + end + corner(i) * 2) / 4, route.cornerSpeed);
        AddPoint(path, route, end, route.cornerSpeed);
        const float straight = Vector3::Distance(corner(i), corner(i + 1)) - cut(i) - cut(i + 1);
        const int parts = std::max(int(straight / 9), 1);
        for (int part = 1; part < parts; ++part)
            // The driver brakes in time for the next corner.
            AddPoint(path, route, end + out * (straight * float(part) / float(parts)),
                     part + 1 == parts ? (route.speed + route.cornerSpeed) / 2 : route.speed);
    }
}

GameObject* TrafficBuilder::AddCar(const std::string& type, Vector3 place, Vector3 way,
                                   const std::function<void(GameObject&)>& prepare) {
    const auto known = EnumFromName<GameObjectType>(type);
    const auto original =
        known ? Resources().Load<GameObject>(TemplatePath(ChapterType::Vehicles, *known)) : Resource<GameObject>();
    if (!original || !original->GetComponent<CarController>()) {
        LoggerHelper::LogError("Traffic", type + " is no car");
        return nullptr;
    }
    const Pose pose{place + Vector3::Up * 0.3f, Quaternion::LookRotation(way)};
    return &Instantiate(*original, nullptr, &pose, [&](GameObject& car) {
        car.AddComponent<NetworkView>();
        car.AddComponent<SharedMapThing>();
        const auto* seats = car.GetComponent<TarnwickOnline::VehicleSeats>();
        if (seats && !seats->_seats.empty() && seats->_seats.front().View) seats->_seats.front().View->SetActive(true);
        prepare(car);
    });
}

template <class Driver, class Config> void Drive(GameObject& car, const AIPath& path, const Config& config) {
    car.AddComponent<Driver>([&](Driver& driver) {
        driver.AIPath = Ref<AIPath>(const_cast<AIPath&>(path));
        driver.AIConfigAsset = std::make_shared<Config>(config);
    });
}

Body* TrafficBuilder::AddDriver(const TrafficRoute& route, const AIPath& path, size_t index) {
    const auto place =
        path.GetRoutePoint(path.Length * (route.start + float(index) / float(route.cars.size())) + route.turn + 2);
    GameObject* car = AddCar(route.cars[index], place.Position, place.Direction, [&](GameObject& made) {
        if (route.style == "drift") {
            GameBalance::DriftAIConfigAsset config;
            config.AIConfig.MaxSpeed = route.speed;
            Drive<DriftAIControl>(made, path, config);
        } else {
            GameBalance::RaceAIConfigAsset config;
            config.AIConfig.MaxSpeed = route.speed;
            config.AIConfig.MinSpeed = std::min(route.cornerSpeed, 6.0f);
            config.RaceAIConfig.Aggressiveness = route.courage;
            Drive<RaceAIControl>(made, path, config);
        }
    });
    return car ? car->GetComponent<Body>() : nullptr;
}

void TrafficBuilder::AddHunter(const TrafficRoute& route, size_t index) {
    if (index >= route.corners.size() || route.corners[index].size() != 2) return;
    const Vector3 place(route.corners[index][0], 0, route.corners[index][1]);
    const Vector3 way = leader ? (leader->transform.Position() - place).WithY(0) : Vector3::Forward;
    AddCar(route.cars[index], place, way, [&](GameObject& made) {
        made.AddComponent<PursuitAIControl>([&](PursuitAIControl& driver) {
            auto config = std::make_shared<GameBalance::PursuitAIConfigAsset>();
            config->AIConfig.MaxSpeed = route.speed;
            driver.AIConfigAsset = config;
            driver.TargetRB = leader;
        });
    });
}

void BuildTraffic(const Scene& scene, const std::string& map) {
    const auto table = Resources().Load<TrafficTable>("vehicles/traffic");
    const auto found = table ? table->find(map) : TrafficTable::iterator();
    if (!table || found == table->end()) return;
    TrafficBuilder builder(scene, GameObject::Create("Traffic").GetTransform());
    for (const TrafficRoute& route : found->second) builder.Build(route);
}

const std::vector<SceneBuilder> traffic = [] {
    std::vector<SceneBuilder> scenes;
    for (const std::string& map : MapScenes())
        scenes.emplace_back(map, 620, "Traffic", [map](const Scene& scene) { BuildTraffic(scene, map); });
    return scenes;
}();

}  // namespace

}  // namespace game
