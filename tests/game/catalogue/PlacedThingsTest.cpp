#include <gtest/gtest.h>

#include "core/Layers.h"
#include "engine/physics/Body.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/PhysicsWorld.h"
#include "game/catalogue/BuilderScene.h"
#include "player/GamePlayStatsTracker.h"
#include "player/LocalPlayer.h"
#include "player/MessageOnTheScreen.h"
#include "world/Bomb.h"

namespace game {
namespace {

// Places the selected object where the player aims, and returns it.
const Transform& SetDown(BuilderScene& scene, Vector3 aim) {
    scene.LookAt(aim);
    scene.Fire();
    return GameObjectManager::Instance()->LastSpawnedGameObject->GetTransform();
}

// Checks for two seconds that the things stay below this height. If one stood in another, physics would throw them up.
void ExpectBelow(BuilderScene& scene, float height, std::initializer_list<const Transform*> things) {
    for (int i = 0; i < 20; ++i) {
        scene.RunSeconds(0.1);
        for (const Transform* thing : things) ASSERT_LT(thing->Position().y, height) << thing->Name();
    }
}

TEST(PlacedThings, MinesStickAndMoveWithWhatTheySitOn) {
    BuilderScene scene;
    const Vector3 ahead = scene.player.transform.Position() + Vector3(0, 0, 6);
    GameObject& wall = scene.AddWall(ahead + Vector3::Up * 2, {4, 4, 0.5f});
    for (const bool loose : {false, true}) {
        if (loose) wall.AddComponent<Body>().SetMass(300);  // now the wall can be pushed away
        scene.Select(GameObjectType::Mine);
        scene.LookAt(ahead + Vector3(0.5f, 2, 0));
        scene.Fire();
        scene.RunSeconds(1);
        const auto* mine = wall.GetComponentInChildren<Bomb>();
        ASSERT_TRUE(mine);
        EXPECT_NEAR(mine->transform.Position().z, ahead.z - 0.25f, 0.1f) << "it hovers before the wall";
        const Vector3 place = wall.GetTransform().InverseTransformPoint(mine->transform.Position());
        scene.RunSeconds(3);
        EXPECT_LT(Vector3::Distance(wall.GetTransform().Position().WithY(0), ahead.WithY(0)), 0.5f) << "it pushes";
        wall.GetTransform().SetPosition(ahead + Vector3(3, 3, 0));
        scene.RunFrames(3);
        ASSERT_TRUE(mine->gameObject.ActiveInHierarchy());
        EXPECT_LT(Vector3::Distance(wall.GetTransform().InverseTransformPoint(mine->transform.Position()), place),
                  0.05f);
        wall.GetTransform().SetPosition(ahead + Vector3::Up * 2);
        DestroyNow(mine->gameObject);
    }
}

TEST(PlacedThings, AMineStaysOnSomebodyWhoIsKnockedOver) {
    BuilderScene scene;
    InteractableGravyObject& man = scene.Put(GameObjectType::CameraMan, {0, 0, 6});
    scene.Select(GameObjectType::Mine);
    const Transform& mine = SetDown(scene, {0, 1.2f, 6});
    man.Push({0, 0.6f, 1}, 150);
    scene.RunSeconds(1.4f);
    EXPECT_GT(man.rootBone->Position().z, 8);
    EXPECT_LT(Vector3::Distance(mine.Position(), man.rootBone->Position()), 1.3f);
}

TEST(PlacedThings, MinesDontHangOnTheInvisibleWallsOfAMap) {
    BuilderScene scene;
    scene.AddWall({0, 5, 12}, {40, 10, 1}).SetLayer(Layer::IgnoreRaycast);
    scene.Select(GameObjectType::Mine);
    scene.LookAt({0, 4, 11.5f});
    scene.Fire();
    EXPECT_FALSE(GameObjectManager::Instance()->LastSpawnedGameObject);
    EXPECT_EQ(MessageOnTheScreen::Instance()->message->GetText(), "Aim at the ground");
}

// At both places that the player aims at, each vehicle would overlap the wall or the parked car.
TEST(PlacedThings, VehiclesStandBesideWhatIsInTheirWay) {
    for (const GameObjectType type : {GameObjectType::PlatformCar, GameObjectType::Abrams, GameObjectType::Gunship}) {
        BuilderScene scene;
        scene.AddWall({0, 3, 20.1f}, {30, 6, 0.6f});
        const Transform& parked = scene.Put(GameObjectType::WhiteCar, {-8, 0.1f, 17}).transform;
        scene.Select(type);
        for (const Vector3 aim : {Vector3(3, 0, 18.2f), Vector3(-6.3f, 0, 17)}) {
            const Transform& placed = SetDown(scene, aim);
            ExpectBelow(scene, 1.5f, {&placed, &parked});
            EXPECT_LT(Vector3::Distance(placed.Position(), aim), 4) << NameOf(type);
        }
    }
}

// The ship doesn't fit between the wall and the player.
TEST(PlacedThings, AShipGetsAllItsLengthOutOfAWall) {
    BuilderScene scene;
    scene.AddWall({0, 3, 41.1f}, {16, 6, 0.2f});
    LocalPlayer::Instance()->MoveTo({0, 0.05f, 33});
    scene.RunSeconds(0.1);
    scene.Select(GameObjectType::Odessa);
    const Transform& placed = SetDown(scene, {0, 0, 40});
    ExpectBelow(scene, 1.5f, {&placed});
}

TEST(PlacedThings, NoWheelStandsUnderAWing) {
    BuilderScene scene;
    const Transform& plane = scene.Put(GameObjectType::Plane, {0, 0.1f, 16}).transform;
    scene.Select(GameObjectType::Belaz);
    const Transform& placed = SetDown(scene, {1.3f, 0, 15.8f});
    ExpectBelow(scene, 1.5f, {&placed, &plane});
}

TEST(PlacedThings, WhatIsTooHighForARoofStandsBelowItAllTheSame) {
    for (const GameObjectType type : {GameObjectType::MonsterJeepXMAS, GameObjectType::Firetruck}) {
        BuilderScene scene;
        scene.AddWall({0, 2.65f, 20}, {14, 0.3f, 10});
        scene.Select(type);
        const Vector3 aim(0, 0, 18);
        const Transform& placed = SetDown(scene, aim);
        ExpectBelow(scene, 0.5f, {&placed});
        EXPECT_LT(Vector3::Distance(placed.Position(), aim), 1.5f) << NameOf(type);
    }
}

// The player stands in the middle of a closed room, and the bed is wider than the way between him and the walls.
TEST(PlacedThings, ABedStandsInTheRoomWhereItWasPutOrNotAtAll) {
    for (const float width : {4.0f, 2.0f}) {
        BuilderScene scene;
        for (const float side : {-width / 2, width / 2}) {
            scene.AddWall({side, 1.5f, 0}, {0.2f, 3, width});
            scene.AddWall({0, 1.5f, side}, {width, 3, 0.2f});
        }
        scene.Select(GameObjectType::ModernBed);
        scene.LookAt({width * 0.4f, 0, width * 0.2f});
        scene.Fire();
        scene.RunSeconds(1);
        const Ref<GameObject> bed = GameObjectManager::Instance()->LastSpawnedGameObject;
        ASSERT_EQ(bool(bed), width > 3);
        if (bed)
            EXPECT_LT(bed->GetTransform().Position().Length(), 1);
        else
            EXPECT_EQ(MessageOnTheScreen::Instance()->message->GetText(), "Not enough space here.");
        EXPECT_LT(scene.player.transform.Position().Length(), 1) << "it pushed him out of the room";
        EXPECT_EQ(GamePlayStatsTracker::Instance()->CurrentInfo().SpawnedItems, bed ? 1 : 0);
    }
}

TEST(PlacedThings, NothingStandsBehindTheInvisibleWallRoundAMap) {
    for (const auto type : {GameObjectType::Table, GameObjectType::Sofa}) {
        BuilderScene scene;
        const Vector3 start = scene.player.transform.Position();
        scene.AddWall(start + Vector3(0, 0, 12), {60, 60, 20}).SetLayer(Layer::IgnoreRaycast);
        scene.Select(type);
        const Transform& thing = SetDown(scene, start + Vector3(0, 0, 4.5f));
        scene.RunSeconds(2);
        EXPECT_LT(thing.Position().z, start.z + 2);
        EXPECT_NEAR(thing.Position().y, start.y, 0.2f);
    }
}

// People keep three metres from the player, but the wall is only two metres away.
TEST(PlacedThings, PeopleStandBeforeAWallNotBehindIt) {
    for (const int layer : {Layer::Default, Layer::IgnoreRaycast})  // IgnoreRaycast: the border of a map
        for (const GameObjectType type : {GameObjectType::CameraMan, GameObjectType::AngryMunci}) {
            BuilderScene scene;
            scene.AddWall({0, 3, 2.2f}, {16, 6, 0.2f}).SetLayer(layer);
            scene.Select(type);
            const Transform& placed = SetDown(scene, {0, 0, 1.5f});
            scene.RunSeconds(1);
            EXPECT_LT(placed.Position().z, 2.1f) << NameOf(type);
            EXPECT_LT(scene.player.transform.Position().Length(), 0.3f) << NameOf(type);
        }
}

TEST(PlacedThings, AGiantPushesNobodyThroughTheWallBehindHim) {
    BuilderScene scene;
    for (const float z : {-0.5f, 1.9f}) scene.AddWall({0, 5, z}, {10, 10, 0.2f});
    scene.Select(GameObjectType::TitanSpeakerMan);
    SetDown(scene, {0, 0, 1});
    scene.RunSeconds(1);
    EXPECT_GT(scene.player.transform.Position().z, -0.4f);
}

// People who are placed at the player's feet step back from him, but not into a hill or off a roof.
TEST(PlacedThings, PeopleStandOnTheGroundHoweverCloseTheyArePlaced) {
    const struct {
        Vector3 center, size;
        float slope;
    } grounds[] = {{{0, 2, 0}, {30, 1, 30}, -25}, {{0, 2, 0}, {30, 1, 30}, 25}, {{0, 2, -8}, {20, 4, 19}, 0}};
    for (const auto& [center, size, slope] : grounds) {
        SCOPED_TRACE(slope);
        BuilderScene scene;
        Transform& ground = scene.AddWall(center, size).GetTransform();
        ground.SetRotation(Quaternion::Euler(slope, 0, 0));
        const auto onGround = [&](Vector3 place) {
            return Physics().Raycast({place.WithY(20), Vector3::Down}, 40, Layer::Mask(Layer::Default)).point;
        };
        LocalPlayer::Instance()->MoveTo(onGround({}) + Vector3::Up * 0.1f);
        scene.RunSeconds(0.5);
        scene.Select(GameObjectType::CameraMan);
        const Vector3 place = SetDown(scene, onGround({0, 0, 1})).Position();
        EXPECT_NEAR(place.y, onGround(place).y, 0.05f);
        EXPECT_NEAR(place.y, scene.player.transform.Position().y, 1.2f);
    }
}

TEST(PlacedThings, NobodyStandsOnFurnitureBehindThePlaceAimedAt) {
    for (const GameObjectType type : {GameObjectType::CameraMan, GameObjectType::GToilet}) {
        BuilderScene scene;
        scene.Put(GameObjectType::Sofa, {0, 0, 2.6f});
        scene.Select(type);
        ExpectBelow(scene, 0.1f, {&SetDown(scene, {0, 0, 1.2f})});
    }
}

TEST(PlacedThings, AThickMonsterDoesNotFlingACarAway) {
    for (const GameObjectType type : {GameObjectType::ToiletOctopus, GameObjectType::HunterWorm}) {
        BuilderScene scene;
        const InteractableGravyObject& car = scene.Put(GameObjectType::WhiteCar, {0, 0.1f, 3.9f});
        scene.Select(type);
        SetDown(scene, {0, 0, 0.9f});
        ExpectBelow(scene, 1, {&car.transform});
    }
}

TEST(PlacedThings, AVehicleKeepsClearOfThePlayer) {
    BuilderScene scene;
    scene.Select(GameObjectType::GolfCart);
    SetDown(scene, {0, 0, 0.8f});
    scene.RunSeconds(1);
    EXPECT_LT(scene.player.transform.Position().Length(), 0.3f);
}

TEST(PlacedThings, WhatStandsCloseToOthersStaysWhereItWasPut) {
    BuilderScene scene;
    scene.Select(GameObjectType::Barrel);
    for (int i = 0; i < 5; ++i) {
        const Vector3 aim(float(i) * 0.85f - 2, 0, 6);
        scene.LookAt(aim);
        scene.Fire();
        const Ref<GameObject> placed = GameObjectManager::Instance()->LastSpawnedGameObject;
        EXPECT_LT(Vector3::Distance(placed->GetTransform().Position().WithY(0), aim), 0.05f) << i;
    }
}

TEST(PlacedThings, ATornadoStandsAndRightsItself) {
    BuilderScene scene;
    InteractableGravyObject& tornado = scene.Put(GameObjectType::Tornado, {6, 0.2f, 6});
    scene.RunSeconds(4);
    EXPECT_GT(tornado.transform.Up().y, 0.97f);
    tornado.Push({1, 0, 0}, 6);
    scene.RunSeconds(12);
    EXPECT_GT(tornado.transform.Up().y, 0.97f);
}

}  // namespace
}  // namespace game
