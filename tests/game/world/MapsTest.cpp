#include <gtest/gtest.h>

#include <map>

#include "actors/ActorsController.h"
#include "catalogue/GameObjectManager.h"
#include "core/Layers.h"
#include "engine/base/RandomSource.h"
#include "engine/data/Resources.h"
#include "engine/nav/NavAgent.h"
#include "engine/nav/NavMesh.h"
#include "engine/physics/Body.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/physics/Things.h"
#include "engine/render/Light.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Terrain.h"
#include "game/vehicles/TestTrack.h"
#include "game/world/EachMap.h"
#include "game/world/OpenMap.h"
#include "modes/party/StatueMobEventHandler.h"
#include "modes/party/StatueMobEvent_MapHandler.h"
#include "player/Character.h"
#include "player/CharacterHealth.h"
#include "player/RespawnButton.h"
#include "player/ViewController.h"
#include "scene/DefaultObjectSpawner.h"
#include "scene/Map.h"
#include "scene/SplinePath.h"
#include "support/TestWorld.h"
#include "vehicles/kit/GroundConfig.h"
#include "vehicles/kit/Wheel.h"
#include "world/BillboardCustom.h"
#include "world/BuildingComponent.h"
#include "world/DayTime.h"
#include "world/HouseFurnishing.h"
#include "world/MapBarrier.h"
#include "world/MapBuilder.h"
#include "world/MapScenes.h"

namespace game {
namespace {

// A place in a house: the storey, and metres on its floor.
struct Spot {
    const char* house;
    int storey;
    float x, z;
};

constexpr Spot spots[] = {
    {"loft", 2, 2, 3},        {"loft", 4, 2, 0},          {"barn", 0, 0, 0},        {"barn", 1, 0, 2},
    {"lookout", 0, 0, 2},     {"lookout", 4, -1, 2},      {"cottage", 0, 2, 1},     {"cottage", 0, -3.2f, -2},
    {"corner-shop", 0, 1, 3}, {"corner-shop", 2, -4, -2}, {"corner-shop", 3, 0, 0}, {"townhouse", 0, 1, 4},
    {"townhouse", 2, 3, -1},  {"apartments", 0, 1, 4},    {"apartments", 3, -2, 4}, {"apartments", 4, 0, 0},
    {"cafe", 0, 2, 3},        {"cafe", 1, 2, 3},          {"office", 4, 0, 0},      {"office", 8, 0, 2},
    {"town-hall", 1, -8, 3},  {"town-hall", 2, 8, 2},     {"town-hall", 5, 0, 1},
};

TEST(Maps, PlayersCanWalkIntoEveryHouseAndUpToItsRoof) {
    for (const char* map : {"Flatgrass", "BigCity"}) {
        TestWorld world;
        world.SetRepeatable(true);
        SetUpCollisionLayers();
        GetScenes().LoadNow(map);
        ASSERT_TRUE(world.RunUntil([] { return Navigation().IsBuilt(); }));

        const auto& spawnPoints = GameObject::Find("Map/SpawnPoints")->GetTransform().Children();
        EXPECT_GE(spawnPoints.size(), 8u);
        const Vector3 start = spawnPoints.front()->Position();
        auto isReached = [&](const std::string& name, Vector3 place) {
            const NavPath path = Navigation().FindPath(start, place);
            EXPECT_TRUE(path.status == PathStatus::Complete && std::abs(path.corners.back().y - place.y) < 0.5f)
                << map << ": " << name << " at " << place.x << ", " << place.y << ", " << place.z;
        };
        for (Transform* point : spawnPoints) isReached("spawn point", point->Position());
        for (Transform* thing : GameObject::Find("Map")->GetTransform().Children())
            for (const Spot& spot : spots)
                if (thing->Name() == spot.house)
                    isReached(spot.house + std::string(" storey ") + std::to_string(spot.storey),
                              thing->TransformPoint({spot.x, 0.12f + 3.2f * float(spot.storey), spot.z}));

        const int loot = Navigation().AreaByName("loot");
        EXPECT_EQ(loot, 4);
        EXPECT_TRUE(Navigation().Nearest(start, 60, 1u << loot));
    }
}

INSTANTIATE_TEST_SUITE_P(Maps, EachMap, testing::ValuesIn(MapScenes()), NameOfMap);

// A hundred random places all over a map can be reached from where players begin, and have ground.
TEST_P(EachMap, HoldsNobodyApart) {
    // Maps of which only a part hangs together, with the metres from its middle to its sides. Asteroids, planets and
    // portal rooms are apart on purpose, and a soccer pitch is closed.
    const std::map<std::string, Vector2> joined{{"BearsFireworks", {76, 76}}, {"Galaxy_Online", {36, 32}},
                                                {"KelvaryRoom", {18, 18}},    {"Backfloors", {1.2f, 1.2f}},
                                                {"HotelPortals", {1.8f, 23}}, {"SoccerPlay", {18, 28}},
                                                {"SquidGame", {20, 50}}};
    const std::string& each = GetParam();
    TestWorld world;
    world.SetRepeatable(true);
    SetUpCollisionLayers();
    GetScenes().LoadNow(each);
    ASSERT_TRUE(world.RunUntil([] { return Navigation().IsBuilt(); })) << each;
    const auto& spawnPoints = Map::Instance()->PlayerSpawnPoints();
    ASSERT_GE(spawnPoints.size(), 3u) << each;
    const Vector3 start = spawnPoints.front()->Position();
    const auto isReached = [&](Vector3 place) {
        const NavPath path = Navigation().FindPath(start, place);
        return path.status == PathStatus::Complete && Vector3::Distance(path.corners.back(), place) < 1.5f;
    };
    for (auto& point : spawnPoints) {
        const Vector3 place = point->Position();
        EXPECT_TRUE(isReached(place)) << each << ": nobody reaches " << place.x << ", " << place.z;
        EXPECT_TRUE(Physics().OverlapSphere(place + Vector3::Up * 1.1f, 0.4f).empty())
            << each << ": something stands at " << place.x << ", " << place.z;
    }
    const auto* land = joined.contains(each) ? nullptr : FindComponent<Terrain>();
    constexpr float edge = 5;  // metres
    Vector2 reach = joined.contains(each) ? joined.at(each) : Vector2();
    if (land) reach = {std::min(95.0f, land->Size().x / 2 - edge), std::min(95.0f, land->Size().y / 2 - edge)};
    if (reach == Vector2()) {  // no size is known: takes the area of the spawn points
        for (auto& point : spawnPoints) {
            reach.x = std::max(reach.x, std::abs(point->Position().x));
            reach.y = std::max(reach.y, std::abs(point->Position().z));
        }
    }
    RandomSource random(7);
    int lost = 0, asked = 0;
    for (int i = 0; asked < 100 && i < 5000; ++i) {
        Vector3 place{random.Range(-reach.x, reach.x), start.y, random.Range(-reach.y, reach.y)};
        if (land) {
            place.y = land->HeightAt(place);
            const auto top = Physics().Raycast({place + Vector3::Up * 80, Vector3::Down}, 200);
            ASSERT_TRUE(top) << each << ": one falls out of it at " << place.x << ", " << place.z;
            if (top.point.y > place.y + 0.5f) continue;  // something stands here
        }
        const auto foothold = Navigation().Nearest(place, 1);
        if (!foothold) continue;  // a rock face, or nothing to stand on
        ++asked;
        if (isReached(*foothold)) continue;
        ++lost;
        std::printf("%s: no way to %.1f, %.1f, %.1f\n", each.c_str(), place.x, place.y, place.z);
    }
    EXPECT_EQ(asked, 100) << each;
    EXPECT_LE(lost, each == "BigCity" ? 1 : 0) << each;  // the basin of its fountain
}

// The first thing that a new player places has to land somewhere.
TEST_P(EachMap, BeginsWithOpenGroundInView) {
    const std::string& each = GetParam();
    TestWorld world;
    SetUpCollisionLayers();
    GetScenes().LoadNow(each);
    world.RunFrames(2);
    for (auto& point : Map::Instance()->PlayerSpawnPoints()) {
        const Vector3 eyes = point->Position() + Vector3::Up * 1.7f;
        const Vector3 sight = point->Rotation() * Quaternion::Euler(12, 0, 0) * Vector3::Forward;
        const RaycastHit hit = Physics().Raycast({eyes, sight}, 60);
        EXPECT_TRUE(hit && hit.normal.y > 0.8f && hit.point.y < eyes.y)
            << each << " at " << eyes.x << ", " << eyes.z << " one sees " << (hit ? hit.collider->Name() : "nothing");
    }
}

// The last map was 4.5 m higher. Its ground must not count for cars and building parts of the next map: they would hang
// in the air, or fall through the ground.
TEST_P(EachMap, HasItsThingsInTheSamePlacesAsFirstAndAsSecondMap) {
    TestWorld world;
    for (const char* turn : {"first", "second"}) {
        GetScenes().LoadNow(GetParam());
        GameObject::Create("GameObjectManager").AddComponent<GameObjectManager>();
        GameObject::Create("ActorsController").AddComponent<ActorsController>();
        const auto spots = FindComponents<DefaultObjectSpawner>();
        if (spots.empty()) return;
        EXPECT_TRUE(world.RunUntil([&] {
            return std::ranges::all_of(spots, [](const auto* spot) { return bool(spot->spawnedObject); });
        })) << turn;
        for (const auto* spot : spots) {
            const Vector3 wanted = spot->transform.Position();
            const Vector3 place = spot->spawnedObject ? spot->spawnedObject->GetTransform().Position() : Vector3();
            EXPECT_LT(Vector3::Distance(place, wanted), 0.5f) << spot->Name() << " on the " << turn << " map";
        }
        constexpr float height = 4.5f, far = 500;
        Navigation().BuildFrom({{-far, height, -far}, {-far, height, far}, {far, height, far}, {far, height, -far}},
                               {0, 1, 2, 0, 2, 3});
    }
}

TEST(Maps, BoatsFloatAndBridgesHangAboveTheWater) {
    TestWorld world;
    SetUpCollisionLayers();
    GetScenes().LoadNow("Flatgrass");
    world.RunSeconds(8);
    constexpr float water = -1.7f;
    const Bounds boat = GameObject::Find("Map/boat")->GetComponent<MeshRenderer>()->GetBounds();
    EXPECT_LT(boat.Min().y, water - 0.1f);
    EXPECT_GT(boat.center.y, water);
    int planks = 0;
    for (const Body* body : FindComponents<Body>()) {
        if (!body->Name().starts_with("bridge-plank")) continue;
        ++planks;
        EXPECT_GT(body->transform.Position().y, water + 0.4f);
    }
    EXPECT_GT(planks, 10);
}

TEST(Maps, LampsAndWindowsShineAtNight) {
    TestWorld world;
    SetUpCollisionLayers();
    GetScenes().LoadNow("BigCity");
    world.RunFrames(2);
    const auto shining = [] {
        return std::ranges::count_if(FindComponents<Light>(), [](const Light* lamp) {
            return lamp->gameObject.GetTransform().Parent()->Name() == "street-lamp" && lamp->IsActiveAndEnabled();
        });
    };
    const auto litHouses = [] {
        return std::ranges::count_if(FindComponents<MeshRenderer>(), [](const MeshRenderer* shown) {
            return shown->Name() == "Outside" && std::ranges::any_of(shown->materials, [](const MaterialRef& material) {
                       return material->transparent && material->glow.r > 1;
                   });
        });
    };
    EXPECT_EQ(shining() + litHouses(), 0);
    SetNight(true);
    EXPECT_GT(shining(), 50);
    EXPECT_GT(litHouses(), 50);
    SetNight(false);
    EXPECT_EQ(shining() + litHouses(), 0);
}

// The way leads exactly along the line at which two tiles of the walkable ground meet.
TEST(Maps, PeopleOnTheRoofOfTheSchoolWalkAlongItsEdge) {
    TestWorld world;
    SetUpCollisionLayers();
    GetScenes().LoadNow("School");
    Navigation().BuildNow();
    auto& walker = GameObject::Create("Walker");
    walker.GetTransform().SetPosition({-17.777f, 7, 8.26f});
    ASSERT_TRUE(walker.AddComponent<NavAgent>().SetDestination({-17.777f, 7, -8.36f}));
    world.RunSeconds(6);
    EXPECT_LT(walker.GetTransform().Position().z, -8);
}

TEST(Maps, FurnitureStandsStillAsItAppearsAndWhenItIsWoken) {
    for (const char* map : {"School", "TheTrain"}) {
        TestWorld world;
        SetUpCollisionLayers();
        OpenMap(map);
        std::vector<Body*> furniture;
        for (Body* body : FindComponents<Body>(true))
            if (!body->gameObject.ActiveInHierarchy() && body->GetComponent<MapBarrier>()) furniture.push_back(body);
        for (HouseFurnishing* house : FindComponents<HouseFurnishing>()) house->within = 1e6f;
        world.RunSeconds(0.5);
        // Doors still settle, and what lies on other things falls onto them.
        std::erase_if(furniture, [](const Body* body) { return !body->IsSleeping(); });
        EXPECT_GT(furniture.size(), 40u) << map;

        std::vector<Vector3> places;
        for (Body* body : furniture) {
            places.push_back(body->transform.Position());
            body->WakeUp();
        }
        world.RunSeconds(2);
        for (size_t i = 0; i < furniture.size(); ++i)
            EXPECT_LT(Vector3::Distance(furniture[i]->transform.Position(), places[i]), 0.05f)
                << map << ": " << furniture[i]->Name();
    }
}

TEST(Maps, GrassMakesRoomForWhatIsBuilt) {
    TestWorld world;
    SetUpCollisionLayers();
    GameObject::Create("GameObjectManager").AddComponent<GameObjectManager>();
    GameObject::Create("ActorsController").AddComponent<ActorsController>();
    GetScenes().LoadNow("BearsConstruct", SceneMode::Added);
    world.RunSeconds(2);
    const auto isClear = [](Vector3 place) {
        return std::ranges::any_of(FindComponent<Terrain>()->KeptClear(),
                                   [&](const Bounds& box) { return box.Contains(place); });
    };
    const auto parts = FindComponents<BuildingComponent>();
    ASSERT_FALSE(parts.empty());
    const Vector3 place = parts.front()->colliders.front()->GetBounds().center;
    EXPECT_TRUE(isClear(place));
    for (BuildingComponent* part : parts) Destroy(part->gameObject);
    world.RunSeconds(1);
    EXPECT_FALSE(isClear(place));
}

// A ridge and a gorge lie across a level way, so it needs a tunnel and a bridge.
TEST(Maps, WaysLeadThroughHillsAndOverGorges) {
    for (const char* kind : {"road", "rails"}) {
        TestWorld world;
        SetUpCollisionLayers();
        MapData map;
        map.ground.size = 300;
        map.ground.cells = 120;
        map.ground.flatRadius = 140;
        map.ground.hillHeight = 0;
        map.ground.relief = {{{-150, -40, 150, -10}, 24, 14}, {{-150, 40, 150, 60}, -15, 10}};
        MapData::Way& way = map.ways.emplace_back();
        way.name = "Way";
        way.kind = kind;
        way.points = {{0, 1, -90}, {6, 1, -25}, {0, 1, 20}, {0, 1, 90}};
        MapBuilder().Build(map);
        ASSERT_TRUE(world.RunUntil([] { return Navigation().IsBuilt(); }));

        const Spline& line = GameObject::Find("Map/Way")->GetComponent<SplinePath>()->line;
        const NavPath path = Navigation().FindPath(line.At(2).position, line.At(line.Length() - 2).position);
        EXPECT_EQ(path.status, PathStatus::Complete) << kind;
        EXPECT_NEAR(path.Length(), line.Length(), 10) << kind << ": over the hill or through the gorge it is longer";
        for (float metre = 1; metre < line.Length(); ++metre) {
            const Vector3 place = line.At(metre).position;
            EXPECT_TRUE(Physics().OverlapSphere(place + Vector3::Up * 2, 1.8f).empty()) << kind << " at " << metre;
            EXPECT_LT(Physics().Raycast({place + Vector3::Up, Vector3::Down}, 9).distance, 1.5f) << kind << metre;
        }
    }
}

TEST(Maps, PeopleWalkRoundThingsThatAppearLater) {
    for (const char* thing : {"Prefabs/MergeMachine/MergeMachine", StatueMobEvent_MapHandler::STATUE_PREFAB_PATH,
                              "Prefabs/MazeMap/Holders/planted-tree"}) {
        TestWorld world;
        GameObject& floor = GameObject::Create("Floor");
        floor.GetTransform().SetPosition({0, -0.5f, 0});
        floor.AddComponent<BoxCollider>().SetSize({40, 1, 40});
        GameObject::Create("Event").AddComponent<StatueMobEventHandler>()._currentMobType = "PianoDino";
        Navigation().BuildNow();
        Instantiate(*Resources().Load<GameObject>(thing));
        world.RunSeconds(1);
        const NavPath path = Navigation().FindPath({0, 0, -8}, {0, 0, 5});
        EXPECT_EQ(path.status, PathStatus::Complete) << thing;
        for (size_t i = 1; i < path.corners.size(); ++i)
            EXPECT_FALSE(Physics().Linecast(path.corners[i - 1] + Vector3::Up, path.corners[i] + Vector3::Up)) << thing;
    }
}

TEST(Maps, PlayersWalkFromTheGrassOntoThePavementOfARoad) {
    TestWorld world;
    SetUpCollisionLayers();
    MapData map;
    map.ground.size = 60;
    map.ground.cells = 30;
    MapData::Way& way = map.ways.emplace_back();
    way.points = {{-25, 0.2f, 0}, {25, 0.2f, 0}};
    way.width = 6;
    way.pavement = 1.5f;
    MapBuilder().Build(map);
    for (const float side : {-1.0f, 1.0f}) {
        GameObject& walker = GameObject::Create("Walker");
        walker.GetTransform().SetPosition({0, 0.3f, 8 * side});
        auto& legs = walker.AddComponent<CharacterController>();
        legs.SetCenter({0, 1, 0});
        world.RunFrames(2);
        for (int i = 0; i < 60; ++i) {
            legs.Move({0, -0.1f, -0.08f * side});
            world.RunFrames(1);
        }
        EXPECT_LT(std::abs(walker.GetTransform().Position().z), 4);
    }
}

TEST(Maps, WhoFallsIntoSpaceOrTheDeepSeaIsLost) {
    const std::pair<const char*, Vector3> falls[] = {{"BearsFireworks", {120, -8, 120}}, {"BigCity2", {0, -3, -140}}};
    for (const auto& [map, place] : falls) {
        TestWorld world;
        SetUpCollisionLayers();
        OpenMap(map);
        world.RunSeconds(2.5);
        auto& player = *Ombrevo::Kestrune::Character::Instance();
        player.SetPosition(place);
        ASSERT_TRUE(world.RunUntil([&] { return player.characterHealth->died; }, 12)) << map;
        for (auto* button : FindComponents<RespawnButton>(true))
            if (button->withBazooka) button->Click();
        world.RunSeconds(4);
        EXPECT_FALSE(player.characterHealth->died) << "he goes on where he has ground under his feet";
        EXPECT_GT(player.transform.Position().y, -1) << map;
    }
}

TEST(Maps, WhoComesOutsideOfThemStandsAtTheStartAgain) {
    for (const char* map : {"Flatgrass", "HotelPortals"}) {
        TestWorld world;
        SetUpCollisionLayers();
        OpenMap(map);
        world.RunSeconds(2.5);
        auto& player = *Ombrevo::Kestrune::Character::Instance();
        const Vector3 start = Map::Instance()->PlayerSpawnPoints().front()->Position();
        for (const Vector3 place : {Vector3(10, -66, 10), {10, -5000, 10}, {10, 3000, 10}, {5000, 2, 10}}) {
            player.SetPosition(place);
            EXPECT_TRUE(world.RunUntil([&] { return Vector3::Distance(player.transform.Position(), start) < 2; }, 12))
                << map << " " << place.x << " " << place.y;
            EXPECT_FALSE(player.characterHealth->died);
        }
    }
}

// The map's own vehicles stand there before the play layer comes.
TEST(Maps, AMeadowIsNoRoad) {
    TestWorld world;
    SetUpCollisionLayers();
    OpenMap("Flatgrass");
    world.RunSeconds(1);
    std::map<std::string, int> grounds;
    for (const auto* wheel : FindComponents<Trundor::Wheel>())
        if (wheel->IsGrounded()) ++grounds[wheel->CurrentGroundConfig()->Caption];
    EXPECT_GE(grounds["Grass"], 4);
}

// The pictures stand there before the player comes.
TEST(Maps, PicturesToBeFoundTurnToThePlayer) {
    TestWorld world;
    SetUpCollisionLayers();
    OpenMap("Lonegrass");
    world.RunSeconds(1);
    const auto* picture = FindComponent<BillboardCustom>();
    ASSERT_TRUE(picture);
    EXPECT_LT(Vector3::Angle(picture->transform.Forward(), Camera::Main()->transform.Forward()), 1);

    GameObject& car = TestTrack::Spawn(GameObjectType::WhiteCar,
                                       LocalPlayer::Instance()->TargetTransform().TransformPoint({0, 0.3f, 5}));
    car.GetTransform().SetRotation(Quaternion::Euler(0, 90, 0));
    ViewController::Instance()->ActivateCar(*car.GetComponent<IVehicle>());
    world.RunSeconds(1);
    EXPECT_LT(Vector3::Angle(picture->transform.Forward(), Camera::OnScreen()->transform.Forward()), 1)
        << "also while he drives";
}

TEST(Maps, HaveFootballsThatBounce) {
    TestWorld world;
    SetUpCollisionLayers();
    GetScenes().LoadNow("Flatgrass");
    Body& ball = *GameObject::Find("ball")->GetComponent<Body>();
    ball.transform.SetPosition(ball.transform.Position() + Vector3::Up * 3);
    ASSERT_TRUE(world.RunUntil([&] { return ball.Velocity().y < -5; }));
    EXPECT_TRUE(world.RunUntil([&] { return ball.Velocity().y > 3; }, 1));
}

TEST(Maps, NothingLeavesThem) {
    TestWorld world;
    MapData map;
    map.ground.size = 100;
    map.ground.cells = 20;
    map.ground.flatRadius = 20;
    MapBuilder().Build(map);
    for (const Vector3 speed : {Vector3(70, 40, 0), {-30, 90, 50}, {0, -200, 0}, {0, 150, 0}}) {
        Body& ball = MakeBall({0, 1, 0}, 0.3f);
        ball.SetVelocity(speed);
        world.RunSeconds(12);
        const Vector3 place = ball.transform.Position();
        EXPECT_LT(std::max(std::abs(place.x), std::abs(place.z)), 50);
        EXPECT_GT(place.y, -10);
    }
}

}  // namespace
}  // namespace game
