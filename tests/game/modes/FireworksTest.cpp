#include <gtest/gtest.h>

#include <set>

#include "engine/base/Scenes.h"
#include "engine/data/Resources.h"
#include "engine/input/Input.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/ui/CanvasSystem.h"
#include "game/catalogue/BuilderScene.h"
#include "game/online/BuildersRoom.h"
#include "modes/party/Firework.h"
#include "modes/party/FireworkSky.h"
#include "modes/party/FireworksManager.h"
#include "player/EraseMapButton.h"
#include "weapons/MyRope.h"
#include "weapons/Weld.h"
#include "world/FireField.h"

namespace game {
namespace {

using Logic::Fireworks::Firework;
using Logic::Fireworks::FireworkSky;

class FireworkScene : public BuilderScene {
public:
    Firework& PutFirework(GameObjectType type, Vector3 place) { return *Put(type, place).GetComponent<Firework>(); }
    bool HasButton() {
        RunRealSeconds(0.5);
        return FindTapPoint("FireworksButton").has_value();
    }
    void WalkTo(Vector3 place) {
        player.MoveTo(place);
        RunSeconds(0.3);
    }
};

TEST(Fireworks, EachOfTheCatalogueGoesOffWhenItIsHurtAndDrawsItsPicture) {
    FireworkScene scene;
    std::set<size_t> pictures;
    int standing = 0;
    for (int type = int(GameObjectType::FireworkRocket_01); type <= int(GameObjectType::FireworkRocket_07); ++type) {
        SCOPED_TRACE(type);
        Firework& firework = scene.PutFirework(GameObjectType(type), {0, 0.05f, 30});
        const auto shoot = [&] {
            for (Collider* solid : firework.GetComponentsInChildren<Collider>())
                if (!solid->IsTrigger()) Hittable::Strike(*solid, {.amount = 30});
        };
        shoot();
        EXPECT_FALSE(firework.Activated());
        shoot();
        EXPECT_TRUE(firework.Activated());

        const FireworkSky& sky = *firework.GetComponent<FireworkSky>();
        ASSERT_TRUE(scene.RunUntil([&] { return !sky.stars->Particles().empty(); }, 4));
        EXPECT_GE(sky.stars->Particles().size(), sky.picture.size());
        EXPECT_GT(sky.stars->Particles().front().position.y, 12);
        pictures.insert(sky.picture.size());

        // A rocket leaves nothing solid, and what is left of it does not fall for ever.
        scene.RunSeconds(11);
        EXPECT_TRUE(sky.stars->Particles().empty());
        EXPECT_LT(std::abs(firework.transform.Position().y), 0.5f);
        if (Physics().Raycast({{0, 1, 10}, Vector3::Forward}, 30)) ++standing;
        firework.Remove();
        scene.RunFrames(2);
    }
    EXPECT_EQ(pictures.size(), 7u);
    EXPECT_EQ(standing, 2);
}

TEST(Fireworks, TheButtonShowsBeforeAnyThatIsNotLitAndLightsThemAll) {
    FireworkScene scene;
    Firework& first = scene.PutFirework(GameObjectType::FireworkRocket_01, {-1.5f, 0.05f, 20});
    Firework& second = scene.PutFirework(GameObjectType::FireworkRocket_04, {1.5f, 0.05f, 20});
    Firework& far = scene.PutFirework(GameObjectType::FireworkRocket_05, {0, 0.05f, 50});
    EXPECT_FALSE(scene.HasButton());
    scene.WalkTo({0, 0.1f, 18.5f});
    EXPECT_TRUE(scene.HasButton());
    // The button stays for the other fireworks when one is removed or left behind.
    first.Remove();
    EXPECT_TRUE(scene.HasButton());
    scene.LookAt(second.transform.Position() + Vector3(0, 0.8f, 0));
    scene.Hold(true);
    EXPECT_FALSE(scene.HasButton()) << "he carries one";
    scene.Hold(false);
    EXPECT_TRUE(scene.HasButton());
    scene.Tap("FireworksButton");
    EXPECT_TRUE(second.Activated());
    EXPECT_TRUE(far.Activated());
    EXPECT_FALSE(scene.HasButton());
}

TEST(Fireworks, TheButtonLeavesRoomForThatOfACellBesideThem) {
    FireworkScene scene;
    InteractableGravyObject& cell = scene.Put(GameObjectType::Cell_02, {-1.3f, 0.02f, 22.4f});
    cell.transform.SetRotation(Quaternion::Euler(0, 180, 0));
    scene.PutFirework(GameObjectType::FireworkRocket_01, {1.3f, 0.02f, 22.4f});
    scene.WalkTo({-0.8f, 0.1f, 20});
    scene.LookAt({-1.3f, 1.2f, 22.4f});
    EXPECT_TRUE(scene.HasButton());
    EXPECT_TRUE(FindTapPoint("CellDoorButton"));
}

TEST(Fireworks, ARocketThatIsLitInHisBeamLeavesNothingToCarry) {
    FireworkScene scene;
    Firework& rocket = scene.PutFirework(GameObjectType::FireworkRocket_01, {0, 0.05f, 8});
    scene.LookAt(rocket.transform.Position() + Vector3(0, 0.9f, 0));
    scene.Hold(true);
    ASSERT_TRUE(rocket.IsCarried());
    rocket.TakeDamage(50);
    scene.RunSeconds(4);
    scene.Hold(false);
    scene.RunSeconds(3);
    EXPECT_FALSE(rocket.IsCarried());
    EXPECT_GT(rocket.transform.Position().y, -1) << "it falls for ever";
    scene.Hold(true);
    EXPECT_FALSE(rocket.IsCarried());
}

TEST(Fireworks, WhatWasTiedToARocketIsFreeOnceThatHasLeft) {
    FireworkScene scene;
    Firework& rocket = scene.PutFirework(GameObjectType::FireworkRocket_01, {0, 0.05f, 10});
    const InteractableGravyObject& welded = scene.Put(GameObjectType::Fridge, {2, 0.05f, 10});
    const InteractableGravyObject& roped = scene.Put(GameObjectType::Fridge, {-2, 0.05f, 10});
    Weld::Join(*welded.rb, *rocket.GetComponent<Body>());
    auto& rope = *Instantiate(*Resources().Load<GameObject>("Prefabs/Tools/Rope")).GetComponent<MyRope>();
    rope.SetStartPoint({roped.transform, roped.transform.Position() + Vector3::Up});
    ASSERT_TRUE(rope.SetEndPoint({rocket.transform, rocket.transform.Position() + Vector3::Up}));
    rocket.TakeDamage(50);
    scene.RunSeconds(1);
    EXPECT_TRUE(roped.ropes.empty());
    welded.rb->AddForce({0, 1, 4}, ForceMode::VelocityChange);
    scene.RunSeconds(1);
    EXPECT_GT(welded.transform.Position().z, 10.3f);
}

TEST(Fireworks, ShotsOfAGunLightThem) {
    FireworkScene scene;
    const Firework& rocket = scene.PutFirework(GameObjectType::FireworkRocket_02, {0, 0.05f, 12});
    scene.Take(Ombrevo::Kestrune::WeaponType::AssaultRifle1);
    scene.LookAt(rocket.transform.Position() + Vector3(0, 0.8f, 0));
    scene.HoldFire(true);
    EXPECT_TRUE(scene.RunUntil([&] { return rocket.Activated(); }, 3));
    scene.HoldFire(false);
}

TEST(Fireworks, GoOffOnAllDevicesOfARoom) {
    BuildersRoom room(2);
    const Vector3 start = room.Own(0).transform.Position();
    const auto firework = [&](int player, int view) { return room.Thing(player, view)->GetComponent<Firework>(); };
    const int shot = room.Place(0, GameObjectType::FireworkRocket_04, start + Vector3(0, 0, 7));
    const int whole = room.Place(0, GameObjectType::FireworkRocket_04, start + Vector3(3, 0, 7));
    ASSERT_TRUE(shot && whole);
    {
        auto as = room.As(1);
        firework(1, shot)->TakeDamage(50);
    }
    room.RunSeconds(0.5);
    EXPECT_TRUE(firework(0, shot)->Activated());
    EXPECT_FALSE(firework(0, whole)->Activated());
    {
        auto as = room.As(0);
        Logic::Fireworks::FireworksManager::Instance()->ActivateAllFireworks();
    }
    room.RunSeconds(0.5);
    EXPECT_TRUE(firework(1, whole)->Activated());
}

TEST(Fireworks, WhoComesLaterFindsThemBurntOut) {
    BuildersRoom room(1);
    const Vector3 start = room.Own(0).transform.Position();
    const int rocket = room.Place(0, GameObjectType::FireworkRocket_01, start + Vector3(-2, 0, 7));
    const int standing = room.Place(0, GameObjectType::FireworkRocket_04, start + Vector3(2, 0, 7));
    ASSERT_TRUE(rocket && standing);
    {
        auto as = room.As(0);
        Logic::Fireworks::FireworksManager::Instance()->ActivateAllFireworks();
    }
    room.RunSeconds(12);
    const int late = room.ComeLate();
    room.RunSeconds(1);
    auto as = room.As(late);
    EXPECT_FALSE(room.Thing(late, rocket)) << "nobody can carry what has flown away";
    for (const int view : {rocket, standing}) {
        const auto* firework = Realtime().FindView(view)->GetComponentInChildren<Firework>(true);
        EXPECT_TRUE(firework->Activated());
        EXPECT_TRUE(firework->GetComponent<FireworkSky>()->shells->Particles().empty()) << "he sees it again";
        EXPECT_EQ(firework->GetComponentInChildren<MeshRenderer>() != nullptr, view == standing);
    }
}

TEST(Fireworks, TheButtonStaysWhileAFriendCarriesAnother) {
    BuildersRoom room(2);
    const Vector3 start = room.Own(0).transform.Position();
    const int own = room.Place(0, GameObjectType::FireworkRocket_04, start + Vector3(0, 0, 6));
    const int other =
        room.Place(1, GameObjectType::FireworkRocket_04, room.Own(1).transform.Position() + Vector3(0, 0, -7));
    ASSERT_TRUE(own && other);
    const auto hasButton = [&] {
        room.RunSeconds(1);
        auto as = room.As(0);
        return FindTapPoint("FireworksButton").has_value();
    };
    {
        auto as = room.As(0);
        NetPlayer::Instance()->MoveTo(start + Vector3(0, 0, 4.2f));
    }
    EXPECT_TRUE(hasButton());
    room.LookAt(1, room.PlaceOf(1, other) + Vector3::Up * 0.5f);
    room.Hold(1, true);
    ASSERT_TRUE(room.Thing(0, other)->holded);
    EXPECT_TRUE(hasButton());
    room.Hold(1, false);
    room.LookAt(0, room.PlaceOf(0, own) + Vector3::Up * 0.5f);
    room.Hold(0, true);
    EXPECT_FALSE(hasButton()) << "the player carries one";
}

TEST(Fireworks, OneFlameLightsThemAndTheEraserTakesThemAll) {
    FireworkScene scene;
    const Ref<Firework> lit = scene.PutFirework(GameObjectType::FireworkRocket_03, {0, 0.05f, 20});
    const Ref<Firework> whole = scene.PutFirework(GameObjectType::FireworkRocket_02, {0, 0.05f, 40});
    const Pose ground{{0, 0, 20}, Quaternion::LookRotation(Vector3::Up)};
    Instantiate(*Resources().Load<GameObject>("Prefabs/World/FireField"), nullptr, &ground).SetActive(true);
    scene.RunSeconds(1);
    EXPECT_TRUE(lit->Activated());
    EXPECT_FALSE(whole->Activated());
    scene.WalkTo({0, 0.1f, 38.5f});
    EXPECT_TRUE(scene.HasButton());
    FindComponent<EraseMapButton>(true)->EraseInstant();
    scene.RunFrames(2);
    EXPECT_FALSE(lit);
    EXPECT_FALSE(whole);
    EXPECT_FALSE(scene.HasButton());
}

}  // namespace
}  // namespace game
