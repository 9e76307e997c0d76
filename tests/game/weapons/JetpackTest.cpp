#include <gtest/gtest.h>

#include "engine/physics/SphereCollider.h"
#include "engine/render/MeshRenderer.h"
#include "game/online/MatchRoom.h"
#include "game/weapons/PlayerScene.h"
#include "online/lobby/GameMode.h"
#include "online/session/NetCore.h"
#include "online/session/bl_GameManager.h"
#include "player/Character.h"
#include "player/JumpButton.h"
#include "player/RolesConfig.h"
#include "weapons/JeckPackBahavior.h"
#include "weapons/JeckPackHolder.h"
#include "weapons/Movement.h"

using namespace engine;
using namespace game;

TEST(Jetpack, AFullTankLiftsForTwoRealSecondsEvenInSlowMotion) {
    PlayerScene scene;
    const auto jetpack = JeckPackBahavior::Instance();
    Time().SetScale(0.2f);
    const float ground = scene.player.transform.Position().y;
    double seconds = 0;
    while (jetpack->HasFuel() && seconds < 5) {
        scene.player.OnTryJeckPack(jetpack->boostForce);
        jetpack->UpdateBoost();
        scene.Step(1.0 / 60);
        seconds += 1.0 / 60;
    }
    EXPECT_NEAR(seconds, 2, 0.05);
    EXPECT_GT(scene.player.transform.Position().y, ground + 8);
    scene.RunRealSeconds(4);
    EXPECT_TRUE(scene.movement.IsGrounded());
}

TEST(Jetpack, TheTankOfFirefightersRefillsOnlyWhileTheyDoNotPressTheJumpButton) {
    MatchRoom room(1, {.name = "room"}, {}, GameMode::RolePlay);
    auto as = room.As(0);
    TarnwickOnline::bl_GameManager::Instance()->SpawnPlayer(TarnwickOnline::Team::None);
    room.RunSeconds(0.3);
    NetPlayer& player = *NetPlayer::Instance();
    ViewOf(player.gameObject)->Call("SetRole", Target::All.LatestOnly(), int(RolesConfig::Firefighter), false);
    room.RunSeconds(1);
    Pointer finger;
    JumpButton::Instance()->OnPointerDown(finger);
    room.RunSeconds(4.5);
    const float top = player.transform.Position().y;
    EXPECT_GT(top, 5);
    room.RunSeconds(12);
    EXPECT_LT(player.transform.Position().y, top - 5);
    EXPECT_FALSE(player.Jetpack->HasFuel());
    JumpButton::Instance()->OnPointerUp(finger);
    room.RunSeconds(4);
    EXPECT_GT(player.Jetpack->Fuel(), 0.02f);
}

TEST(Jetpack, WhoIsStunnedKeepsHisFuel) {
    MatchRoom room(1);
    auto as = room.As(0);
    Pointer finger;
    JumpButton::Instance()->OnPointerDown(finger);
    room.RunSeconds(1);
    NetPlayer& player = *NetPlayer::Instance();
    const float fuel = player.Jetpack->Fuel();
    EXPECT_LT(fuel, 0.9f);
    player.Stun(2, 0, {});
    room.RunSeconds(1.5);
    EXPECT_FLOAT_EQ(player.Jetpack->Fuel(), fuel);
    room.RunSeconds(1);
    EXPECT_LT(player.Jetpack->Fuel(), fuel);
}

TEST(Jetpack, OneThatLiesAboutFillsTheTankAndHidesFromAfar) {
    PlayerScene scene;
    const auto jetpack = JeckPackBahavior::Instance();
    jetpack->UpdateBoost();
    ASSERT_LT(jetpack->Fuel(), 1);

    auto& object = GameObject::Create("Jetpack");
    object.GetTransform().SetPosition({0, 1, 20});
    auto& solid = object.AddComponent<SphereCollider>();
    solid.SetTrigger(true);
    auto& shown = object.AddComponent<MeshRenderer>();
    auto& hidden = object.AddComponent<MeshRenderer>();
    hidden.SetEnabled(false);
    object.AddComponent<JeckPackHolder>();
    const auto look = [&](Vector3 place) {
        object.GetTransform().SetPosition(place);
        scene.RunFrames(12);
        EXPECT_FALSE(hidden.Enabled());
        return shown.Enabled();
    };
    EXPECT_TRUE(look({0, 1, 20}));
    EXPECT_FALSE(look({0, 1, 70}));   // too far away
    EXPECT_FALSE(look({0, 1, -20}));  // behind the player
    EXPECT_TRUE(look({0, 1, 20}));

    object.GetTransform().SetPosition(scene.player.transform.Position() + Vector3::Up);
    const Ref<GameObject> left(object);
    scene.RunRealSeconds(0.2);
    EXPECT_EQ(jetpack->Fuel(), 1);
    EXPECT_FALSE(left);

    TarnwickOnline::NetCore::ChangeGameType(TarnwickOnline::NetCore::GameStatusType::Online);
    auto& useless = GameObject::Create("Jetpack");
    useless.AddComponent<JeckPackHolder>();
    scene.RunFrames(2);
    EXPECT_FALSE(useless.ActiveSelf());
}
