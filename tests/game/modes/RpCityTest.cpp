#include "modes/roleplay/city/RpCityScene.h"

#include <gtest/gtest.h>

#include "core/Layers.h"
#include "engine/base/RandomSource.h"
#include "engine/base/Scenes.h"
#include "engine/nav/NavMesh.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/PhysicsWorld.h"
#include "online/play/Map.h"
#include "online/play/SpawnArea.h"
#include "support/TestWorld.h"

namespace game::RpCity {
namespace {

class CityWorld : public TestWorld {
public:
    CityWorld() {
        SetRepeatable(true);
        SetUpCollisionLayers();
        GetScenes().LoadNow("Rp_City");
        EXPECT_TRUE(RunUntil([] { return Navigation().IsBuilt(); }));
        city = TarnwickOnline::Map::Instance()->gameObject;
        start = TarnwickOnline::Map::Instance()->Spawner->bounds.center;
    }

    Transform& Place(const std::string& name) const { return GetPlace(*city, name); }
    bool IsReached(Vector3 place) const {
        const NavPath path = Navigation().FindPath(start, place);
        return path.status == PathStatus::Complete && Vector3::Distance(path.corners.back(), place) < 1.2f;
    }
    // Whether somebody can stand there.
    static bool IsFree(Vector3 place) {
        return Physics().OverlapSphere(place + Vector3::Up * 1.1f, 0.4f, AllLayers, Triggers::Ignore).empty();
    }

    Ref<GameObject> city;
    Vector3 start;
};

std::vector<std::string> Row(const std::string& name, int count, const std::string& child = "") {
    std::vector<std::string> names;
    for (int i = 0; i < count; ++i) names.push_back(name + std::to_string(i) + child);
    return names;
}

TEST(RolePlayCity, HasAllPlacesFreeAndWithinAWalk) {
    CityWorld world;
    EXPECT_LT(world.start.Length(), 5) << "the square is in the middle";
    for (const auto& row : {Row("Plot_", 10, "/Buyer"),
                            Row("HousePlot_", 25, "/Buyer"),
                            Row("Restaurant_", 4),
                            Row("PoliceCar_", 3),
                            Row("FireTruck_", 2),
                            Row("BusPoint_", 3),
                            {"Prison/Exit"}})
        for (const std::string& name : row) {
            const Transform& place = world.Place(name);
            EXPECT_TRUE(world.IsReached(place.Position())) << name;
            EXPECT_TRUE(world.IsFree(place.Position())) << name;
        }
    for (const std::string& name : Row("Atm_", 6))
        EXPECT_TRUE(world.IsReached(world.Place(name).TransformPoint({0, 0, 1}))) << name;
    // The plots of players and the cells are no places for jobs, fires and monsters.
    for (const auto& row : {Row("Plot_", 10), Row("HousePlot_", 25), Row("Prison/Cell_", 3)})
        for (const std::string& name : row)
            EXPECT_FALSE(Navigation().Nearest(world.Place(name).Position(), 1.5f)) << name;
}

TEST(RolePlayCity, HasNoJobWhereNobodyGets) {
    CityWorld world;
    const float height = world.Place("Restaurant_0").Position().y;
    RandomSource random(3);
    int found = 0;
    for (int i = 0; i < 3000; ++i) {
        const Vector3 place{random.Range(-200.0f, 200.0f), random.Range(-3.0f, 30.0f), random.Range(-200.0f, 200.0f)};
        const auto ground = Navigation().Nearest(place, 5);
        if (!ground) continue;
        ++found;
        EXPECT_NEAR(ground->y, height, 0.9f) << ground->x << ", " << ground->z;
        EXPECT_TRUE(world.IsReached(*ground)) << ground->x << ", " << ground->z;
    }
    EXPECT_GT(found, 300);
}

TEST(RolePlayCity, HasRoomForThePassengersOfEachStop) {
    CityWorld world;
    int routes = 0, stops = 0;
    for (const Transform* route : world.city->GetTransform().Children()) {
        if (route->gameObject.Tag() != "BusRoute") continue;
        ++routes;
        for (const Transform* stop : route->Children()) {
            ++stops;
            const Vector3 front = stop->Forward(), place = stop->Position();
            EXPECT_GT(std::max(std::abs(front.x), std::abs(front.z)), 0.999f);
            for (const float along : {-3.8f, -1.6f, 0.6f, 2.8f}) {
                Vector3 passenger = place - front * 1.6f + Vector3::Up;
                (std::abs(front.z) > 0.5f ? passenger.x : passenger.z) += along;
                const RaycastHit pavement = Physics().Raycast({passenger, Vector3::Down}, 3);
                ASSERT_TRUE(pavement);
                EXPECT_GT(pavement.point.y, place.y + 0.08f) << route->Name() << '/' << stop->Name();
                EXPECT_TRUE(world.IsFree(pavement.point)) << route->Name() << '/' << stop->Name() << ' ' << along;
            }
            EXPECT_TRUE(world.IsFree(place + front * 2)) << "the bus stands there";
        }
    }
    EXPECT_EQ(routes, 3);
    EXPECT_GE(stops, 12);
}

// Monsters are pushed 4 m out of a plot, and must not land in the next one.
TEST(RolePlayCity, KeepsPlotsApartAndFencesOutsideThem) {
    CityWorld world;
    const auto plots = Row("Plot_", PlotCount);
    for (const std::string& one : plots) {
        const Vector3 middle = world.Place(one).Position();
        for (const std::string& other : plots) {
            const Vector3 way = world.Place(other).Position() - middle;
            EXPECT_TRUE(one == other || std::max(std::abs(way.x), std::abs(way.z)) > PlotSide + 6) << one << other;
        }
        const Bounds ground{middle + Vector3::Up * 3, Vector3(PlotSide, 5, PlotSide) / 2};
        for (const Collider* bar : GameObject::Find("RPfanceBig-City")->GetComponentsInChildren<Collider>())
            EXPECT_FALSE(bar->GetBounds().Intersects(ground)) << one;
    }
}

TEST(RolePlayCity, HoldsItsPrisoners) {
    CityWorld world;
    for (const std::string& cell : Row("Prison/Cell_", 3)) {
        const Vector3 eyes = world.Place(cell).Position() + Vector3::Up;
        EXPECT_TRUE(world.IsFree(world.Place(cell).Position())) << cell;
        for (int yaw = 0; yaw < 360; yaw += 3)
            for (int pitch = -80; pitch <= 10; pitch += 5) {
                const Vector3 way = Quaternion::Euler(float(pitch), float(yaw), 0) * Vector3::Forward;
                EXPECT_TRUE(Physics().SphereCast({eyes, way}, 0.15f, 4))
                    << cell << ": a gap at " << yaw << ", " << pitch;
            }
    }
}

}  // namespace
}  // namespace game::RpCity
