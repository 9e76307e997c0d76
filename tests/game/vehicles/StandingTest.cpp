#include <gtest/gtest.h>

#include "engine/physics/PhysicsWorld.h"
#include "engine/render/MeshRenderer.h"
#include "game/catalogue/BuilderScene.h"
#include "game/vehicles/TestTrack.h"
#include "weapons/MyRope.h"

namespace game {
namespace {

Bounds LooksOf(const GameObject& object) {
    const auto looks = object.GetComponentsInChildren<MeshRenderer>();
    Bounds bounds = looks.front()->GetBounds();
    for (const MeshRenderer* part : looks) bounds.Encapsulate(part->GetBounds());
    return bounds;
}

// Every vehicle stands on its wheels, skids or keel where it was put, and neither sinks nor tips over.
TEST(Standing, EveryVehicleOfTheCatalogueStandsWhereItWasPut) {
    TestTrack track;
    std::vector<std::pair<std::string, GameObject*>> placed;
    Vector3 place;
    for (const CatalogueChapter& chapter : LoadCatalogue())
        for (auto& [type, row] : chapter.rows) {
            if (row.archetype != "vehicle" && row.archetype != "craft") continue;
            const auto* original = Resources().Load<GameObject>(TemplatePath(chapter.chapter, type));
            place.x += 25;
            track.AddBox(place + Vector3::Up / 2, {24, 1, 24});
            placed.emplace_back(row.type, &Instantiate(*original, place + Vector3::Up * 1.1f, {}));
        }
    EXPECT_GE(placed.size(), 39u);
    track.RunSeconds(6);
    place = {};
    for (const auto& [name, object] : placed) {
        SCOPED_TRACE(name);
        place.x += 25;
        EXPECT_NEAR(LooksOf(*object).Min().y, 1, 0.07f);
        EXPECT_GT(object->GetTransform().Up().y, 0.98f);
        EXPECT_LT(Vector3::Distance(object->GetTransform().Position().WithY(0), place), 0.5f);
        EXPECT_TRUE(object->GetComponent<Body>()->IsSleeping()) << "in a room it would tell its place for ever";
    }
}

// Sets a vehicle down on a hill, uphill. Returns how far it rolls away, in metres.
float RollsOnAHill(GameObjectType type, float degrees) {
    BuilderScene scene;
    const Quaternion slope = Quaternion::Euler(-degrees, 0, 0);
    scene.AddWall(Vector3(0, 0, 8) + slope * Vector3(0, -0.3f, 30), {30, 0.6f, 60}).GetTransform().SetRotation(slope);
    scene.Select(type);
    scene.LookAt(Physics().Raycast({{0, 30, 22}, Vector3::Down}, 60).point);
    scene.Fire();
    scene.RunSeconds(0.2);
    const Transform& car = GameObjectManager::Instance()->LastSpawnedGameObject->GetTransform();
    const Vector3 place = car.Position();
    scene.RunSeconds(4);
    return Vector3::Distance(car.Position(), place);
}

TEST(Standing, ACarThatNobodyDrivesStaysOnAHillAndOnATruck) {
    for (const auto type : {GameObjectType::WhiteCar, GameObjectType::SchoolBus, GameObjectType::ShoppingCart})
        EXPECT_LT(RollsOnAHill(type, 20), 1) << NameOf(type);
    EXPECT_LT(RollsOnAHill(GameObjectType::WhiteCar, 30), 1);

    BuilderScene scene;
    auto& truck = *scene.Put(GameObjectType::PlatformTrack2, {40, 0.1f, 0}).GetComponent<Body>();
    const RaycastHit load = Physics().Raycast({truck.transform.TransformPoint({0, 6, -1}), Vector3::Down}, 8);
    const Transform& carried = scene.Put(GameObjectType::WhiteCar, load.point + Vector3::Up * 0.1f).transform;
    scene.RunSeconds(2);
    const Vector3 seat = truck.transform.InverseTransformPoint(carried.Position());
    for (int frame = 0; frame < 180; ++frame) {
        truck.SetVelocity({0, truck.Velocity().y, std::min(6.0f, 0.07f * float(frame))});
        scene.RunFrames(1);
    }
    EXPECT_LT(Vector3::Distance(truck.transform.InverseTransformPoint(carried.Position()), seat), 1);
}

TEST(Standing, ParkedCarsThatAreTiedToEachOtherStayOnAHill) {
    TestTrack track;
    const Quaternion slope = Quaternion::Euler(8, 0, 0);
    track.AddBox({300, 0, 0}, {40, 1, 200}).GetTransform().SetRotation(slope);
    auto& rope = *Instantiate(*Resources().Load<GameObject>("Prefabs/Tools/Rope")).GetComponent<MyRope>();
    for (const float x : {297.0f, 303.0f}) {
        Transform& car = TestTrack::Spawn(GameObjectType::WhiteCar, {x, 0.6f, 0}).GetTransform();
        car.SetRotation(slope);
        const MyRope::Hit end(car, car.Position() + Vector3::Up);
        x < 300 ? rope.SetStartPoint(end) : void(rope.SetEndPoint(end));
    }
    const Transform& car = *rope.secondHit.transform;
    track.RunSeconds(15);
    EXPECT_LT(std::abs(car.Position().z), 2);
}

TEST(Standing, AParkedCarGoesAlongOnADeckThatStartsToMove) {
    TestTrack track;
    Body& deck = track.AddBox({0, 0.5f, 0}, {8, 0.5f, 30}).AddComponent<Body>();
    deck.SetKinematic(true);
    const GameObject& car = TestTrack::Spawn(GameObjectType::WhiteCar, {0, 0.85f, 0});
    ASSERT_TRUE(track.RunUntil([&] { return car.GetComponent<Body>()->IsSleeping(); }));
    for (int frame = 0; frame < 240; ++frame) {
        deck.MoveTo(deck.Position() + Vector3::Forward * std::min(0.1f, 0.001f * float(frame)));
        track.RunFrames(1);
    }
    EXPECT_GT(deck.Position().z, 15);
    EXPECT_NEAR(car.GetTransform().Position().z, deck.Position().z, 1);
}

TEST(Standing, AFireTruckThatIsPutOntoACarStaysThere) {
    TestTrack track;
    TestTrack::Spawn(GameObjectType::WhiteCar);
    track.RunSeconds(1);
    Transform& truck = TestTrack::Spawn(GameObjectType::Firetruck, {0, 2, 0}).GetTransform();
    truck.SetRotation(Quaternion::Euler(0, 50, 0));
    track.RunSeconds(15);
    EXPECT_LT(truck.Position().Length(), 3);
}

TEST(Standing, ATruckPushesAParkedCarAlongFromStandstill) {
    TestTrack track;
    const GameObject& car = TestTrack::Spawn(GameObjectType::WhiteCar, {0, 0.1f, 8});
    GameObject& truck = TestTrack::Spawn(GameObjectType::CarTruck);
    track.RunSeconds(2);
    const float from = car.GetTransform().Position().z;
    TestTrack::GetIn(*truck.GetComponent<Trundor::CarController>()).Acceleration = 1;
    track.RunSeconds(8);
    EXPECT_GT(car.GetTransform().Position().z - from, 15);
}

}  // namespace
}  // namespace game
