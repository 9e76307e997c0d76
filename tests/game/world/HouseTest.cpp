#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>

#include "catalogue/InteractableGravyObject.h"
#include "core/Layers.h"
#include "engine/data/Files.h"
#include "engine/nav/NavMesh.h"
#include "engine/physics/Body.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/Collision.h"
#include "engine/physics/HingeJoint.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/Camera.h"
#include "engine/render/Graphics.h"
#include "engine/render/Window.h"
#include "game/actors/ActorWorld.h"
#include "game/online/MapRoom.h"
#include "game/world/OpenMap.h"
#include "player/Character.h"
#include "player/ViewController.h"
#include "support/TestWorld.h"
#include "vehicles/CarController.h"
#include "weapons/Ammunition.h"
#include "weapons/Weld.h"
#include "world/BurnableObject.h"
#include "world/HouseFurnishing.h"
#include "world/MapBuilder.h"
#include "world/ToolMarks.h"

namespace game {
namespace {

// Walks from corner to corner and leans against doors.
class Visitor : public Component {
public:
    std::vector<Vector3> way;
    size_t next = 0;

    void Update() override {
        if (next == way.size()) return;
        const Vector3 left = (way[next] - transform.Position()).WithY(0);
        if (left.Length() < 0.2f) ++next;
        GetComponent<CharacterController>()->SimpleMove(left.Normalized() * 3);
    }
    void OnControllerHit(const ControllerHit& hit) override {
        if (hit.body && hit.moveDirection.y > -0.3f) hit.body->AddForceAt(hit.moveDirection.WithY(0) * 150, hit.point);
    }
};

Visitor& AddVisitor(Vector3 place) {
    GameObject& object = GameObject::Create("Visitor");
    object.GetTransform().SetPosition(place);
    auto& controller = object.AddComponent<CharacterController>();
    controller.SetCenter({0, 0.95f, 0});
    controller.SetHeight(1.9f);
    controller.SetRadius(0.35f);
    return object.AddComponent<Visitor>();
}

TEST(House, OneWalksInThroughTheDoorAndUpTheStairsToTheRoof) {
    for (auto& [name, roof] : {std::pair("corner-shop", 3), {"apartments", 4}, {"town-hall", 5}}) {
        SCOPED_TRACE(name);
        TestWorld world;
        world.SetRepeatable(true);
        MapData map;
        map.ground.size = 60;
        map.ground.cells = 10;
        map.things.emplace_back().house = name;
        map.things[0].at = {0, 0};
        MapBuilder().Build(map);
        ASSERT_TRUE(world.RunUntil([] { return Navigation().IsBuilt(); }));

        const Vector3 goal{0, 0.12f + 3.2f * float(roof), 1};
        auto& visitor = AddVisitor({0, 0.1f, 12});
        visitor.way = Navigation().FindPath(visitor.transform.Position(), goal).corners;
        EXPECT_TRUE(world.RunUntil([&] { return visitor.next == visitor.way.size(); }, 120))
            << "stuck at " << visitor.transform.Position().x << ", " << visitor.transform.Position().y << ", "
            << visitor.transform.Position().z;
        EXPECT_NEAR(visitor.transform.Position().y, goal.y, 0.2f);
    }
}

TEST(House, NothingStandsBeforeADoor) {
    for (const auto& file : std::filesystem::directory_iterator(Files::Asset("maps/houses"))) {
        const std::string name = file.path().stem();
        SCOPED_TRACE(name);
        TestWorld world;
        const GameObject& house = Instantiate(*MapBuilder().MakeHouse(name));
        house.GetTransform().Find("Furnishing")->gameObject.SetActive(true);
        for (const char* walls : {"Outside", "Inside"})
            for (const Transform* door : house.GetTransform().Find(walls)->Children()) {
                if (door->Name() != "Door") continue;
                const Bounds leaf = door->gameObject.GetComponentInChildren<Collider>()->GetBounds();
                const float height = leaf.Size().y;
                if (height < 1.8f) continue;  // of a fridge
                for (const float side : {-0.6f, 0.6f}) {
                    // As wide as the player. The door swings through it.
                    const Vector3 place = leaf.center + door->Forward() * side, half{0.35f, height / 2 - 0.02f, 0.4f};
                    for (const Collider* each : Physics().OverlapBox(place, half, door->Rotation()))
                        EXPECT_TRUE(each->transform.IsChildOf(*door))
                            << each->Name() << " is in the way of the door at " << leaf.center.x << ", "
                            << leaf.center.y << ", " << leaf.center.z;
                }
            }
    }
}

TEST(House, OneWhoFellBetweenTwoHousesWalksOut) {
    TestWorld world;
    MapData map;
    for (const float x : {-4.53f, 4.53f}) {  // a gap as narrow as in Big City
        map.things.emplace_back().house = "townhouse";
        map.things.back().at = {x, 0};
    }
    MapBuilder().Build(map);
    auto& visitor = AddVisitor({0, 0.1f, 0});
    visitor.way = {{0, 0, 8}};
    EXPECT_TRUE(world.RunUntil([&] { return visitor.next == 1; }, 5));
}

// In a room, a friend may open it while this player is far away and the inside of the house is switched off here.
TEST(House, AnInnerDoorTurnsToBothSidesWhoeverHasOpenedIt) {
    TestWorld world;
    MapData map;
    map.things.emplace_back().house = "cafe";
    map.things[0].at = {0, 0};
    MapBuilder().Build(map);
    auto& viewer = GameObject::Create("Viewer").AddComponent<Camera>();
    viewer.gameObject.SetTag("MainCamera");
    viewer.transform.SetPosition({100, 0, 0});
    world.RunSeconds(1);
    const auto hinges = FindComponents<HingeJoint>(true);
    const auto door = std::ranges::find_if(
        hinges, [](const HingeJoint* each) { return each->Name() == "Door" && !each->gameObject.ActiveInHierarchy(); });
    ASSERT_NE(door, hinges.end());
    const auto loose = [] {
        return std::ranges::count_if(FindComponents<Body>(), [](const Body* body) { return body->Name() != "Door"; });
    };
    const auto before = loose();
    (*door)->transform.Rotate({0, 80, 0});
    EXPECT_FALSE(world.RunUntil([&] { return loose() > before; }, 1)) << "the furniture stays switched off";
    viewer.transform.SetPosition({0, 0, 0});
    world.RunSeconds(1);
    ASSERT_TRUE((*door)->gameObject.ActiveInHierarchy());
    EXPECT_NEAR(std::abs((*door)->Angle()), 80, 5);
}

TEST(House, StackedCratesStandAsBeforeWhenThePlayerComesBack) {
    TestWorld world;
    MapData map;
    map.things.emplace_back().house = "warehouse";
    map.things[0].at = {0, 0};
    MapBuilder().Build(map);
    auto& viewer = GameObject::Create("Viewer").AddComponent<Camera>();
    viewer.gameObject.SetTag("MainCamera");
    world.RunSeconds(4);  // until the upper ones lie still
    std::vector<Vector3> places;
    std::vector<Body*> crates = FindComponents<Body>();
    std::erase_if(crates, [](const Body* body) { return body->Name() != "crate"; });
    ASSERT_EQ(crates.size(), 9u);
    for (const Body* crate : crates) places.push_back(crate->transform.Position());

    for (const float away : {100.0f, 0.0f}) {
        viewer.transform.SetPosition({away, 0, 0});
        world.RunSeconds(2);
        for (const Body* crate : crates) EXPECT_EQ(crate->gameObject.ActiveSelf(), away == 0);
    }
    for (size_t i = 0; i < crates.size(); ++i)
        EXPECT_LT(Vector3::Distance(crates[i]->transform.Position(), places[i]), 0.05f);
}

TEST(House, WhatThePlayerPutsOntoItsFurnitureStaysThereWhileHeIsAway) {
    TestWorld world;
    MapData map;
    map.things.emplace_back().house = "warehouse";
    map.things[0].at = {0, 0};
    MapBuilder().Build(map);
    auto& viewer = GameObject::Create("Viewer").AddComponent<Camera>();
    viewer.gameObject.SetTag("MainCamera");
    world.RunSeconds(4);
    std::vector<Body*> crates = FindComponents<Body>();
    std::erase_if(crates, [](const Body* body) { return body->Name() != "crate"; });
    const auto highest = std::ranges::max_element(crates, {}, [](auto* body) { return body->transform.Position().y; });
    ASSERT_NE(highest, crates.end());
    GameObject& lamp = GameObject::Create("Lamp");
    lamp.SetLayer(Layer::GravyGunObject);
    lamp.GetTransform().SetPosition((*highest)->transform.Position() + Vector3::Up * 1.5f);
    lamp.AddComponent<BoxCollider>().SetSize(Vector3::One * 0.3f);
    auto& body = lamp.AddComponent<Body>();
    lamp.AddComponent<InteractableGravyObject>();
    world.RunSeconds(2);
    Weld::Join(body, **highest);
    const float height = lamp.GetTransform().Position().y;
    viewer.transform.SetPosition({100, 0, 0});
    world.RunSeconds(2);
    EXPECT_NEAR(lamp.GetTransform().Position().y, height, 0.03f);
    Destroy(lamp);
    world.RunSeconds(1);
    EXPECT_FALSE((*highest)->gameObject.ActiveSelf()) << "nothing is tied to it any more";
}

TEST(House, IsNotFurnishedForPeopleWhoWalkThroughItFarFromThePlayer) {
    ActorWorld world;
    MapData map;
    map.things.emplace_back().house = "warehouse";
    map.things[0].at = {0, 0};
    MapBuilder().Build(map);
    auto& viewer = GameObject::Create("Viewer").AddComponent<Camera>();
    viewer.gameObject.SetTag("MainCamera");
    viewer.transform.SetPosition({100, 0, 0});
    CombatActorBase& person = world.Spawn(Person, {0, 0.1f, 30}, Allias);
    person.Activate();
    person.transform.SetPosition({0, 0.2f, 0});
    world.RunSeconds(1);
    for (const Body* body : FindComponents<Body>(true))
        if (body->Name() == "crate") {
            EXPECT_FALSE(body->gameObject.ActiveSelf());
        }
}

TEST(House, IsFurnishedForPlayersWhoDriveToIt) {
    TestWorld world;
    OpenMap("Flatgrass");
    world.RunRealSeconds(2.5);  // until the player stands on the map
    const Vector3 barn(78, 1, -18);
    const auto things = [&] {
        return std::ranges::count_if(FindComponents<Body>(), [&](const Body* body) {
            return Vector3::Distance(body->transform.Position(), barn) < 5;
        });
    };
    auto& car = *FindComponent<Trundor::CarController>();
    ViewController::Instance()->ActivateCar(car);
    world.RunSeconds(1);
    EXPECT_EQ(things(), 0);
    car.transform.SetPosition(barn + Vector3(-18, 0, 0));
    world.RunSeconds(1);
    EXPECT_GT(things(), 0);
}

TEST(House, ItsFurnitureBurnsDownForAllAlsoWhenOnlyAGuestIsNear) {
    MapRoom room("Flatgrass", 2);
    const Vector3 lounge(4, 0.5f, 26);
    room.Go(1, lounge);
    room.Go(0, {-80, 0.5f, -80});
    room.RunSeconds(1);
    auto& furniture = room.First<BurnableObject>(1, lounge);
    const int view = ViewOf(furniture.gameObject)->Id();
    {
        auto as = room.As(0);
        ASSERT_FALSE(Realtime().FindView(view)->gameObject.ActiveInHierarchy());
    }
    {
        auto as = room.As(1);
        furniture.Burn(50);
    }
    room.RunSeconds(5);
    for (const int player : {0, 1}) {
        auto as = room.As(player);
        EXPECT_FALSE(Realtime().FindView(view)) << player;
    }
}

TEST(House, FurnitureThatIsCarriedOutOfItIsSeenByAll) {
    MapRoom room("Flatgrass", 2);
    const Vector3 lounge(4, 0.5f, 26), meadow(-80, 0.5f, -80);
    for (const int carrier : {0, 1}) {
        room.Go(carrier, lounge);
        room.Go(1 - carrier, meadow);
        room.RunSeconds(1);
        auto& furniture = room.First<BurnableObject>(carrier, lounge);
        const int view = ViewOf(furniture.gameObject)->Id();
        {
            auto as = room.As(carrier);
            furniture.GetComponent<InteractableGravyObject>()->TakeOver(false);
            furniture.transform.SetPosition(meadow + Vector3(4, 0.5f, float(carrier) * 6));
        }
        room.RunSeconds(1.5);
        const int late = room.ComeLate();
        for (const int player : {0, 1, late}) {
            auto as = room.As(player);
            EXPECT_TRUE(Realtime().FindView(view)->gameObject.ActiveInHierarchy()) << carrier << " for " << player;
        }
    }
}

// Its boards and its plaster are not solid, so marks are laid behind them.
TEST(House, PaintHolesAndWaterAreSeenOnItsFloorsAndWalls) {
    Window window{{.title = "Test", .width = 64, .height = 64, .offscreen = true}};
    TestWorld world;
    Graphics().Attach(&window);
    Instantiate(*MapBuilder().MakeHouse("cottage"));
    auto& marks = GameObject::Create("Marks").AddComponent<ToolMarks>();
    auto& camera = GameObject::Create("Camera").AddComponent<Camera>();
    const auto middle = [&] {
        world.RunFrames(1);
        return Graphics().Capture()->GetPixel(32, 32);
    };
    const Vector3 eye{3, 1.5f, 1.6f};
    for (const Vector3 way : {Vector3(0.2f, -1, 0), Vector3(1, -0.2f, 0)}) {
        SCOPED_TRACE(way.y);
        camera.transform.SetPose(eye, Quaternion::LookRotation(way));
        const RaycastHit hit = Physics().Raycast({eye, way}, 3, Layer::Mask(Layer::Default), Triggers::Ignore);
        ASSERT_TRUE(hit);
        const Color bare = middle();
        const Vector3 half{0, 0, 0.3f};
        marks.paint.AddDrawing({{hit.point - half, hit.point + half}, -hit.normal, "FF0000"});
        EXPECT_EQ(middle(), Color::Red);
        marks.paint.RemoveAllDrawings();

        GameObject& shot = GameObject::Create("Shot");
        shot.GetTransform().SetPose(hit.point, Quaternion::LookRotation(hit.normal));
        AddBulletHole(shot, Color::Blue, 0.4f);
        EXPECT_EQ(middle(), Color::Blue);
        DestroyNow(shot);
        EXPECT_EQ(middle(), bare);

        marks.LayPuddle(hit.point, hit.normal);
        world.RunSeconds(2);
        EXPECT_EQ(middle() != bare, hit.normal.y > 0.9f);
    }
}

TEST(House, GiantsDoNotFollowThePlayerIntoIt) {
    TestWorld world;
    OpenMap("Flatgrass");
    world.RunRealSeconds(2.5);  // until the player stands on the map
    auto& player = *Ombrevo::Kestrune::Character::Instance();
    const Bounds house = FindComponent<HouseFurnishing>()->house;
    const Vector3 before = player.transform.Position();
    const float free = player.maxUnitHeight;
    player.SetPosition(house.center.WithY(house.center.y + 0.3f));
    world.RunRealSeconds(0.3);
    EXPECT_LT(player.maxUnitHeight, 4);
    player.SetPosition(before);  // without walking out
    world.RunRealSeconds(0.5);
    EXPECT_EQ(player.maxUnitHeight, free);
}

}  // namespace
}  // namespace game
