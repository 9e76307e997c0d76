#include "world/Portal.h"

#include <gtest/gtest.h>

#include "actors/CombatActorBase.h"
#include "catalogue/ragdoll/QelRagdoll.h"
#include "engine/data/Resources.h"
#include "engine/render/Graphics.h"
#include "engine/render/Window.h"
#include "game/catalogue/BuilderScene.h"
#include "weapons/BalloonGun.h"
#include "weapons/Movement.h"
#include "weapons/MyRope.h"
#include "weapons/Weld.h"
#include "world/BuildingComponent.h"
#include "world/MapBuilder.h"

namespace game {
namespace {

using Ombrevo::Kestrune::WeaponType;

// The player with the portal gun in front of two walls.
class PortalScene : public BuilderScene {
public:
    PortalScene() {
        AddWall({0, 2, 10}, {8, 4, 1});  // the front of this wall is at z = 9.5
        AddWall({20, 2, 0}, {1, 4, 8});  // the front of this wall is at x = 19.5
        Take(WeaponType::PortalGun);
    }
    Portal& Shoot(Vector3 point) {
        LookAt(point);
        player.EquippedWeapon()->Fire();
        RunFrames(2);
        return *FindComponents<Portal>().back();
    }
};

TEST(Portal, MovesThingsWithTheirSpeedAndThePlayerOnHisFeet) {
    PortalScene scene;
    scene.player.MoveTo({0, 0.1f, 0});
    scene.RunSeconds(0.5);
    Portal& entry = scene.Shoot({0, 1.3f, 9.5f});
    EXPECT_NEAR(entry.transform.Up().z, -1, 1e-3f);
    EXPECT_FALSE(entry._relatedPortal);
    Portal& exit = scene.Shoot({19.5f, 1.3f, 0});
    ASSERT_TRUE(entry._relatedPortal == &exit && exit._relatedPortal == &entry);

    InteractableGravyObject& ball = scene.Put(GameObjectType::Chair, {3, 0.2f, 2});
    ball.rb->SetKinematic(false);
    ball.rb->SetUsesGravity(false);
    ball.transform.SetPosition({0, 1, 7});
    ball.rb->SetVelocity({0, 0, 8});
    ASSERT_TRUE(scene.RunUntil([&] { return ball.transform.Position().x > 15; }, 2));
    EXPECT_LT(ball.rb->Velocity().x, -5) << "it comes out as fast as it went in";
    DestroyNow(ball.gameObject);

    scene.player.MoveTo({0, 0.1f, 8.9f});
    ASSERT_TRUE(scene.RunUntil([&] { return scene.player.transform.Position().x > 15; }, 2));
    scene.RunSeconds(0.5);
    const Vector3 place = scene.player.transform.Position();
    EXPECT_GT(place.x, 15) << "he is not sent back at once";
    EXPECT_LT(place.x, 19.5f);
    EXPECT_NEAR(place.y, 0, 0.1f);
    EXPECT_LT(scene.player.transform.Forward().x, -0.9f) << "he looks away from the wall";
}

TEST(Portal, ItsGunShowsThePlayerWhichOneComesNext) {
    Window window({.title = "Test", .width = 320, .height = 180, .offscreen = true});
    PortalScene scene;
    // The color that the player sees where the gun glows.
    const auto glow = [&] {
        scene.RunSeconds(1);
        Graphics().Attach(&window);
        scene.RunFrames(1);
        const Transform* core = scene.player.EquippedWeapon()->transform.FindChildByName("Core");
        const Vector3 place = scene.player.GetCameraDepth()->WorldToScreenPoint(core->Position());
        const Color seen = Graphics().Capture()->GetPixel(int(place.x), int(place.y));
        Graphics().Attach(nullptr);
        return seen;
    };
    const Color entry = glow();
    EXPECT_GT(entry.r, entry.b + 0.3f) << "orange";
    scene.Shoot({0, 1.3f, 9.5f});
    const Color exit = glow();
    EXPECT_GT(exit.b, exit.r + 0.3f) << "blue";
}

TEST(Portal, TakesLooseThingsOfTheMapButNoSwings) {
    PortalScene scene;
    MapData map;
    map.ground.land = false;
    const auto add = [&](const char* model, float x, float mass) {
        MapData::Thing& thing = map.things.emplace_back();
        thing.model = thing.name = model;
        thing.at = {x, 0, -6};
        thing.mass = mass;
    };
    add("crate", 0, 15);
    add("swing-seat", 4, 8);
    MapData::Rope& rope = map.ropes.emplace_back();
    rope.from = "swing-seat";
    rope.toAt = {4, 30, -6};
    MapBuilder().Build(map);
    scene.player.MoveTo({0, 0.1f, 0});
    scene.RunSeconds(0.5);
    scene.Shoot({0, 1.3f, 9.5f});
    scene.Shoot({19.5f, 1.3f, 0});
    const auto comesThrough = [&](Transform& thing) {
        thing.GetComponent<InteractableGravyObject>()->Deactivate();
        thing.SetPosition({0, 0.7f, 7});
        thing.GetComponent<Body>()->SetVelocity({0, 1, 8});
        return scene.RunUntil([&] { return thing.Position().x > 15; }, 1);
    };
    EXPECT_TRUE(comesThrough(GameObject::Find("crate")->GetTransform()));
    EXPECT_FALSE(comesThrough(GameObject::Find("swing-seat")->GetTransform()));
}

TEST(Portal, LetsTheFallenAndTheDeadOutBeforeItsPartner) {
    for (const bool dead : {false, true}) {
        SCOPED_TRACE(dead);
        PortalScene scene;
        scene.player.MoveTo({0, 0.1f, 0});
        scene.RunSeconds(0.5);
        scene.Shoot({0, 1.3f, 9.5f});
        scene.Shoot({19.5f, 1.3f, 0});
        InteractableGravyObject& man = scene.Put(GameObjectType::CameraMan, {-3, 0, 2});
        dead ? man.combatActor->Die() : man.ActivatRagdoll();
        scene.RunSeconds(0.2);
        const Vector3 way = Vector3(0, 1, 8) - man.rootRb->Position();
        for (const auto& limb : man.qelRagdoll->rigidBodies) {
            if (limb == man.rootRb) limb->transform.SetPosition(limb->transform.Position() + way);
            limb->SetVelocity({0, 1, 8});
        }
        ASSERT_TRUE(scene.RunUntil([&] { return man.rootRb->Position().x > 6; }, 1));
        scene.RunSeconds(2);
        EXPECT_LT(man.rootRb->Position().x, 19.5f) << "he is behind the wall";
        EXPECT_LT(std::abs(man.rootRb->Position().z), 4);
    }
}

// Otherwise the other end of the rope would be dragged through the walls.
TEST(Portal, LeavesWhatIsTiedToSomethingWhereItIs) {
    for (const bool isRope : {false, true}) {
        SCOPED_TRACE(isRope);
        PortalScene scene;
        scene.player.MoveTo({0, 0.1f, 0});
        scene.RunSeconds(0.5);
        scene.Shoot({0, 1.3f, 9.5f});
        scene.Shoot({19.5f, 1.3f, 0});
        InteractableGravyObject& chair = scene.Put(GameObjectType::Chair, {3, 0, 8});
        InteractableGravyObject& other = scene.Put(GameObjectType::Chair, {3, 0, 6.5f});
        if (isRope) {
            auto& rope = *Instantiate(*Resources().Load<GameObject>("Prefabs/Tools/Rope")).GetComponent<MyRope>();
            rope.SetStartPoint({chair.transform, chair.transform.Position()});
            rope.SetEndPoint({other.transform, other.transform.Position()});
        } else {
            Weld::Join(*chair.rb, *other.rb);
        }
        for (InteractableGravyObject* each : {&chair, &other}) {
            each->Deactivate();
            each->transform.SetPosition(each->transform.Position() + Vector3(-3, 0.7f, 0));
            each->rb->SetVelocity({0, 1, 8});
        }
        scene.RunSeconds(1);
        EXPECT_LT(Vector3::Distance(chair.transform.Position(), {0, 0, 8}), 4);
        EXPECT_LT(Vector3::Distance(other.transform.Position(), {0, 0, 8}), 4);
        Destroy(other.gameObject);
        scene.RunFrames(2);
        chair.transform.SetPosition({0, 1, 7});
        chair.rb->SetVelocity({0, 1, 8});
        EXPECT_TRUE(scene.RunUntil([&] { return chair.transform.Position().x > 6; }, 1)) << "nothing holds it any more";
    }
}

void LeavesOnABalloonAndTakesWithout(GameObjectType type) {
    SCOPED_TRACE(NameOf(type));
    PortalScene scene;
    scene.player.MoveTo({0, 0.1f, 0});
    scene.RunSeconds(0.5);
    scene.Shoot({0, 1.3f, 9.5f});
    scene.Shoot({19.5f, 1.3f, 0});
    InteractableGravyObject& creature = scene.Put(type, {0, 0, 7});
    const auto push = [&] {
        creature.Deactivate();
        creature.transform.SetPosition({0, 0.7f, 7});
        creature.rb->SetVelocity({0, 1, 8});
    };
    ASSERT_TRUE(BalloonGun::SetUpBallon(creature.transform, creature.transform.Position()));
    push();
    scene.RunSeconds(1);
    EXPECT_LT(creature.transform.Position().x, 6);
    creature.RemoveAllBaloons();
    scene.RunSeconds(1);
    push();
    EXPECT_TRUE(scene.RunUntil([&] { return creature.transform.Position().x > 6; }, 1));
}

TEST(Portal, TakesCreaturesAndAnimalsUnlessTheyHangOnABalloon) {
    LeavesOnABalloonAndTakesWithout(GameObjectType::GToilet);
    LeavesOnABalloonAndTakesWithout(GameObjectType::ZoochosisPig);
}

TEST(Portal, OnTheFloorLetsOneOutBesideItAndAThirdOneWaits) {
    PortalScene scene;
    scene.player.MoveTo({0, 0.1f, 0});
    scene.RunSeconds(0.5);
    Portal& entry = scene.Shoot({0, 1.3f, 9.5f});
    Portal& floor = scene.Shoot({5, 0, 5});
    scene.RunFrames(2);
    EXPECT_NE(floor.outDirection, Portal::OutDirection::Upward);
    Portal& single = scene.Shoot({19.5f, 1.3f, 0});
    EXPECT_FALSE(single._relatedPortal);
    EXPECT_TRUE(entry._relatedPortal == &floor);
    scene.player.MoveTo({0, 0.1f, 8.9f});
    ASSERT_TRUE(scene.RunUntil([&] { return scene.player.transform.Position().x > 3; }, 2));
    scene.RunSeconds(1.5);
    const Vector3 place = scene.player.transform.Position();
    EXPECT_LT(Vector3::Distance(place.WithY(0), {5, 0, 5}), 4);
    EXPECT_NEAR(place.y, 0, 0.1f);
    const Vector3 away = (place - Vector3(5, 0, 5)).WithY(0).Normalized();
    EXPECT_GT(Vector3::Dot(scene.player.transform.Forward(), away), 0.9f) << "he would walk back into it";
}

// The first one must not take the player again as soon as he comes out in its opening.
TEST(Portal, LetsThePlayerGoIfItsPartnerIsNear) {
    PortalScene scene;
    scene.player.MoveTo({0, 0.1f, 0});
    scene.RunSeconds(0.5);
    scene.Shoot({0, 1.3f, 9.5f});
    scene.Shoot({0.8f, 1.3f, 9.5f});
    scene.player.MoveTo({0, 0.1f, 8.9f});
    scene.RunSeconds(1);
    EXPECT_NEAR(scene.player.transform.Position().y, 0, 0.1f) << "he hangs in the air";
}

TEST(Portal, TakesWhatFollowsThePlayerClosely) {
    PortalScene scene;
    scene.player.MoveTo({0, 0.1f, 0});
    scene.RunSeconds(0.5);
    scene.Shoot({0, 1.3f, 9.5f});
    scene.Shoot({19.5f, 1.3f, 0});
    InteractableGravyObject& chair = scene.Put(GameObjectType::Chair, {3, 0, 6});
    chair.Deactivate();
    chair.transform.SetPosition({0, 1, 7.5f});
    chair.rb->SetVelocity({0, 1, 8});
    scene.player.MoveTo({0, 0.1f, 8.9f});
    EXPECT_TRUE(scene.RunUntil([&] { return chair.transform.Position().x > 6; }, 1));
}

TEST(Portal, LeavesBehindWhatThePlayerHolds) {
    PortalScene scene;
    scene.player.MoveTo({0, 0.1f, 0});
    scene.RunSeconds(0.5);
    scene.Shoot({0, 1.3f, 9.5f});
    scene.Shoot({19.5f, 1.3f, 0});
    InteractableGravyObject& fridge = scene.Put(GameObjectType::Fridge, {0, 0.1f, 2});
    scene.player.MoveTo({0, 0.1f, 7});
    scene.Take(WeaponType::GravyGun);
    scene.LookAt({0, 1, 2});
    scene.Hold(true);
    ASSERT_TRUE(fridge.holded);
    scene.player.OnMove({0, -1});  // backwards
    ASSERT_TRUE(scene.RunUntil([&] { return scene.player.transform.Position().x > 15; }, 3));
    scene.player.OnMove({});
    scene.RunSeconds(1);
    EXPECT_LT(Vector3::Distance(fridge.transform.Position(), {0, 0, 4}), 4) << "it was dragged through the wall";
}

// Buildings of players carry portals like scenery, and no portal moves them.
TEST(Portal, StandsOnWhatIsBuiltAndDoesNotSwallowIt) {
    PortalScene scene;
    BuildingComponent& wall = *scene.Put(GameObjectType::BaseWall, {-6, 0, 6}).buildingComponent;
    BuildingComponent& floor = *scene.Put(GameObjectType::BaseFloor, {4, 0, 5}).buildingComponent;
    ASSERT_TRUE(wall.buildingInstalled && floor.buildingInstalled);
    InteractableGravyObject& loose = scene.Put(GameObjectType::Fridge, {-3, 0, 3});
    scene.Take(WeaponType::PortalGun);
    scene.player.MoveTo({0, 0.1f, 0});
    scene.RunSeconds(0.5);
    const Vector3 wallPlace = wall.transform.Position(), floorPlace = floor.transform.Position();
    Portal& behind = scene.Shoot(loose.transform.Position() + Vector3::Up);
    EXPECT_GT(Vector3::Distance(behind.transform.Position(), loose.transform.Position()), 1.3f) << "it hit the fridge";
    scene.Shoot({19.5f, 1.3f, 0});

    Portal& first = scene.Shoot(wallPlace + Vector3(0, 1.3f, 0));
    EXPECT_LT(Vector3::Distance(first.transform.Position(), wallPlace + Vector3(0, 1.3f, 0)), 0.6f);
    Portal& second = scene.Shoot(floorPlace);
    EXPECT_GT(second.transform.Up().y, 0.99f);
    EXPECT_TRUE(first._relatedPortal == &second);
    scene.RunSeconds(1);
    EXPECT_LT(Vector3::Distance(wall.transform.Position(), wallPlace), 0.01f);
    EXPECT_LT(Vector3::Distance(floor.transform.Position(), floorPlace), 0.01f);
    const Ref<Portal> onWall(first);
    wall.SwitchInstallBuilding(false);
    scene.RunFrames(2);
    EXPECT_FALSE(onWall) << "the wall was taken away";
    EXPECT_TRUE(second.IsActiveAndEnabled());
}

}  // namespace
}  // namespace game
