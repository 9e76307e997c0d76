#include <gtest/gtest.h>

#include <algorithm>
#include <optional>
#include <set>

#include "actors/CombatActorBase.h"
#include "actors/CombatActorHealth.h"
#include "catalogue/GluedPart.h"
#include "catalogue/ragdoll/QelRagdoll.h"
#include "content/DlcManager.h"
#include "content/SaveObject.h"
#include "core/CustomGameplayTools.h"
#include "core/Layers.h"
#include "engine/anim/Animator.h"
#include "engine/audio/AudioSource.h"
#include "engine/data/Resources.h"
#include "engine/input/Input.h"
#include "engine/physics/Body.h"
#include "engine/physics/BoxCollider.h"
#include "engine/render/ParticleSystem.h"
#include "game/online/BuildersRoom.h"
#include "modes/arena/SoccerMatchManager.h"
#include "online/building/BuildingManager.h"
#include "online/building/BuildingPart.h"
#include "online/play/GrenadeOrbitalStrike.h"
#include "online/play/NetDestroyer.h"
#include "online/play/ToolGunOnline.h"
#include "online/session/NetLaserBeam.h"
#include "online/session/NetLimits.h"
#include "online/session/bl_EventHandler.h"
#include "online/session/bl_Extensions.h"
#include "online/session/bl_GameManager.h"
#include "online/session/bl_NetworkGun.h"
#include "online/session/bl_PlayerNetwork.h"
#include "online/space/StartShip_Vehicle.h"
#include "player/EraseMapButton.h"
#include "player/ToolGunCrosshair.h"
#include "player/ViewController.h"
#include "vehicles/CarController.h"
#include "vehicles/CarEnterTrigger.h"
#include "vehicles/VehicleSeats.h"
#include "weapons/MyRope.h"
#include "weapons/Rail.h"
#include "world/Bomb.h"
#include "world/BuildingComponent.h"
#include "world/BurnableObject.h"
#include "world/Cell_Door.h"
#include "world/Portal.h"

namespace game {
namespace {

using enum GameObjectType;

bool ShowsBeam(const NetPlayer& avatar) { return avatar.GetComponentInChildren<NetLaserBeam>(); }

TEST(FreeBuilding, AThingThatAFullRoomRefusesStandsNowhereAndItsPlayerIsTold) {
    room_server::Settings settings;
    settings.limits.objects = 200;  // a quarter of it for one address
    BuildersRoom room(2, GameMode::KelvaryMod, settings);
    for (int i = 0; i < 60; ++i) {
        auto as = room.As(1);
        GameObjectManager::Instance()->SpawnNewObjectInRealtimeNetwork(
            Chair, {float(i % 8) * 2 - 8, 0, 6 + i / 8 * 2.0f}, {}, true, false, "");
    }
    room.RunSeconds(2);
    const size_t built = room.Shells(0).size();
    EXPECT_GT(built, 40u);
    EXPECT_LT(built, 50u);
    EXPECT_EQ(room.Shells(1), room.Shells(0));
    EXPECT_TRUE(room[1].Logged(LogKind::Info, "told the player: This room is full."));
    EXPECT_FALSE(room[0].Logged(LogKind::Info, "told the player: "));

    // Players who die are seen again, although the room is full.
    {
        auto as = room.As(1);
        TarnwickOnline::bl_GameManager::Instance()->ForceRespawnPlayer();
    }
    room.RunSeconds(1);
    auto as = room.As(0);
    EXPECT_TRUE(NetPlayer::Of(2));
}

// All players see the same, whether the one who carries the thing or one who watches has a bad line.
TEST(FreeBuilding, ThreePlayersPlaceCarryFreezeAndThrowThings) {
    BuildersRoom room(3);
    for (const auto& [type, slow] :
         {std::pair(Fridge, 2), {WhiteCar, 2}, {CameraMan, 2}, {Fridge, 1}, {CameraMan, 1}}) {
        SCOPED_TRACE(std::string(NameOf(type)) + ", slow: " + std::to_string(slow));
        for (const int player : {1, 2}) room.SetLine(player, player == slow ? 0.15 : 0, 0.01, player == slow ? 0.1 : 0);
        const int thing = room.Place(0, type, {0, 0, 6});
        ASSERT_NE(thing, 0);
        room.RunSeconds(1);
        for (int player : {1, 2}) ASSERT_TRUE(room.Thing(player, thing)) << player;

        // Another player takes the thing and swings it away.
        const Vector3 place = room.PlaceOf(1, thing);
        room.LookAt(1, place + Vector3::Up * 0.7f);
        room.Hold(1, true);
        EXPECT_TRUE(room.Gun(1).interactableGravyObject);
        room.LookAt(1, {8, 2, 6});
        room.RunSeconds(1.5);
        const Vector3 held = room.PlaceOf(1, thing);
        EXPECT_GT((held - place).Length(), 1.5f);
        for (int player : {0, 2}) {
            EXPECT_LT((room.PlaceOf(player, thing) - held).Length(), 0.5f) << player;
            EXPECT_TRUE(ShowsBeam(room.Seen(1, player))) << player;
        }
        room.Hold(1, false);
        room.RunSeconds(1);
        EXPECT_FALSE(room.Thing(0, thing)->holded);
        EXPECT_FALSE(ShowsBeam(room.Seen(1, 0)));
        auto as = room.As(1);
        Realtime().DestroyForAll(room.Thing(1, thing)->transform.Root().gameObject);
    }
}

TEST(FreeBuilding, FriendsSeeTheBeamOfBothGravityGuns) {
    BuildersRoom room(2);
    const int fridge = room.Place(0, Fridge, {0, 0, 6});
    for (const HandTool gun : {HandTool::GravityGun, HandTool::PushGun}) {
        room.Take(0, gun);
        room.LookAt(0, room.PlaceOf(0, fridge) + Vector3::Up * 0.8f);
        room.Hold(0, true);
        room.RunSeconds(0.5);
        EXPECT_TRUE(ShowsBeam(room.Seen(0, 1))) << int(gun);
        room.Hold(0, false);
        room.RunSeconds(0.5);
        EXPECT_FALSE(ShowsBeam(room.Seen(0, 1))) << int(gun);
    }
}

TEST(FreeBuilding, WhoWasThrownGetsUpWhereHeLiesOnAllScreens) {
    BuildersRoom room(2);
    const int man = room.Place(0, CameraMan, {0, 0, 8});
    ASSERT_TRUE(room.Thing(1, man));
    {
        auto as = room.As(0);
        InteractableGravyObject& thing = *room.Thing(0, man);
        thing.ActivatRagdoll();
        for (const auto& limb : thing.qelRagdoll->rigidBodies) limb->SetVelocity({9, 4, 9});
    }
    const auto hips = [&] {
        auto as = room.As(1);
        return room.Thing(1, man)->rootBone->Position();
    };
    float jump = 0;
    bool lay = false;
    room.RunUntil([&] {
        const Vector3 before = hips();
        room.Step();
        jump = std::max(jump, Vector3::Distance(before, hips()));
        auto as = room.As(1);
        const bool lies = room.Thing(1, man)->qelRagdoll->State() != RagdollState::Animated;
        lay |= lies;
        return lay && !lies;
    });
    EXPECT_GT(hips().x, 3);
    EXPECT_LT(jump, 1);
}

TEST(FreeBuilding, SomebodyCanBePlacedBeforeTheCatalogueWasOpened) {
    BuildersRoom room(1);
    room.LookAt(0, {0, 0, 7});
    room.Fire(0);
    room.RunSeconds(1.5);
    EXPECT_EQ(room.Shells(0).size(), 1u);
}

TEST(FreeBuilding, WhoTakesAThingFromAnotherHasItAndWhatIsFrozenStays) {
    BuildersRoom room(2);
    const int fridge = room.Place(0, Fridge, {1.5f, 0, 6});
    ASSERT_NE(fridge, 0);
    const Vector3 top = room.PlaceOf(0, fridge) + Vector3::Up * 0.7f;
    room.LookAt(0, top);
    room.Hold(0, true);
    ASSERT_TRUE(room.Gun(0).interactableGravyObject);
    room.LookAt(1, room.PlaceOf(1, fridge) + Vector3::Up * 0.7f);
    room.Hold(1, true);
    room.RunSeconds(0.5);
    EXPECT_TRUE(room.Gun(1).interactableGravyObject);
    EXPECT_FALSE(room.Gun(0).interactableGravyObject) << "two beams pull at one thing";
    room.LookAt(1, {3, 3, 6});
    room.RunSeconds(1);
    {
        auto as = room.As(1);
        FindComponent<GravyButton>(true)->KinematicButtonClick();
    }
    room.Hold(1, false);
    const Vector3 frozen = room.PlaceOf(1, fridge);
    EXPECT_GT(frozen.y, 1);
    room.RunSeconds(2);
    for (int player : {0, 1}) EXPECT_LT((room.PlaceOf(player, fridge) - frozen).Length(), 0.1f) << player;
    room.Hold(0, false);
}

TEST(FreeBuilding, AClickPlacesOneThingAlsoWhileThePlayerCarriesAnother) {
    BuildersRoom room(1);
    const int fridge = room.Place(0, GameObjectType::Fridge, {0, 0, 6});
    room.Select(0, GameObjectType::Chair);
    room.LookAt(0, room.PlaceOf(0, fridge) + Vector3::Up * 0.5f);
    room.Hold(0, true);
    room.LookAt(0, {2.5f, 0, 5});
    room.RunSeconds(1);
    const size_t before = room.Shells(0).size();
    room.Fire(0);
    for (int i = 0; i < 6; ++i) {  // the player looks about, so that each new thing would have space
        room.LookAt(0, {2.5f - float(i) * 1.5f, 0, 5});
        room.RunSeconds(0.4);
    }
    EXPECT_TRUE(room.Thing(0, fridge)->holded);
    EXPECT_EQ(room.Shells(0).size(), before + 1);
}

TEST(FreeBuilding, TheButtonForFreezingGoesWithTheThingAlsoAfterAQuickPressOnNothing) {
    BuildersRoom room(1);
    const int fridge = room.Place(0, Fridge, {0, 0, 6});
    room.LookAt(0, room.PlaceOf(0, fridge) + Vector3::Up);
    room.Hold(0, true);
    auto as = room.As(0);
    auto& button = *FindComponent<GravyButton>(true);
    ASSERT_TRUE(button.kinematicButton->gameObject.ActiveInHierarchy());
    room.Own(0).LookAlong(Quaternion::Euler(-60, 0, 0));
    Pointer finger;
    button.OnPointerUp(finger);
    room.RunSeconds(0.05);
    button.OnPointerDown(finger);
    room.RunSeconds(0.5);
    EXPECT_FALSE(button.kinematicButton->gameObject.ActiveInHierarchy());
}

// Nobody can take a fighter out of his fight on the device that controls him.
TEST(FreeBuilding, WhomAFriendTakesOutOfAFightCanBeTakenByAllAgain) {
    BuildersRoom room(2);
    const int titan = room.Place(0, GameObjectType::TitanSpeakerMan, {0, 0, 12});
    const int monster = room.Place(0, GameObjectType::ToiletAstroJuggernaut, {5, 0, 12});
    for (const int fighter : {titan, monster}) {
        auto as = room.As(0);
        CombatActorBase& actor = *room.Thing(0, fighter)->combatActor;
        actor.health->immortal = true;
        actor.Activate();
    }
    ASSERT_TRUE(room.RunUntil([&] { return room.Thing(0, titan)->block; }, 20));
    {
        auto as = room.As(1);
        room.Thing(1, titan)->TakeOver();
    }
    room.RunSeconds(1);
    EXPECT_FALSE(room.Thing(0, titan)->block);
}

TEST(FreeBuilding, WhoTakesAThingFromAnotherLeavesNothingInHisBeamThatIsTiedToIt) {
    BuildersRoom room(2);
    const int cart = room.Place(0, GolfCart, {-2.5f, 0, 9}), car = room.Place(0, WhiteCar, {2.5f, 0, 9});
    ASSERT_TRUE(cart && car);
    {
        auto as = room.As(0);
        Transform &first = room.Thing(0, cart)->transform, &second = room.Thing(0, car)->transform;
        auto& rope = *Instantiate(*GameObjectManager::Instance()->ropePrefab).GetComponent<MyRope>();
        rope.SetStartPoint({first, first.Position() + Vector3::Up * 0.5f});
        ASSERT_TRUE(rope.SetEndPoint({second, second.Position() + Vector3::Up * 0.5f}));
    }
    for (const int player : {0, 1}) {
        room.Take(player, HandTool::GravityGun);
        room.LookAt(player, room.PlaceOf(player, cart) + Vector3::Up * 0.6f);
        room.Hold(player, true);
        room.RunSeconds(0.5);
        EXPECT_EQ(room.Thing(0, car)->holded, player == 0) << "it would hang in the air, and nobody could take it";
    }
}

// Otherwise it would count as held for ever, and the driver could never take it with his own gravity gun.
TEST(FreeBuilding, ACarFallsOutOfTheBeamOfAPlayerWhenAFriendGetsIn) {
    for (const int holder : {0, 1}) {
        BuildersRoom room(2);
        const int car = room.Place(holder, GolfCart, {0, 0, 9});
        ASSERT_TRUE(car);
        room.Take(holder, HandTool::GravityGun);
        room.LookAt(holder, room.PlaceOf(holder, car) + Vector3::Up * 0.6f);
        room.Hold(holder, true);
        ASSERT_TRUE(room.Thing(1 - holder, car)->holded);
        {
            auto as = room.As(1 - holder);
            ViewController::Instance()->ActivateCar(*room.Thing(1 - holder, car)->GetComponent<IVehicle>());
        }
        room.RunSeconds(1);
        for (const int player : {0, 1})
            EXPECT_FALSE(room.Thing(player, car)->holded) << player << ", held by " << holder;
    }
}

TEST(FreeBuilding, WhatAPlayerHoldsFallsWhenAFriendTiesARopeToIt) {
    for (const GameObjectType type : {GameObjectType::ZoochosisPig, GameObjectType::CameraMan, Fridge}) {
        SCOPED_TRACE(NameOf(type));
        BuildersRoom room(2);
        const int thing = room.Place(1, type, {0, 0, 7});
        ASSERT_TRUE(thing);
        room.LookAt(0, room.PlaceOf(0, thing) + Vector3::Up * 0.6f);
        room.Hold(0, true);
        room.LookAt(0, {1, 4, 8});
        room.RunSeconds(1);
        ASSERT_GT(room.PlaceOf(1, thing).y, 1.5f);
        {
            auto as = room.As(1);
            Transform &held = room.Thing(1, thing)->transform, &post = GameObject::Create("Post").GetTransform();
            post.SetPosition({0, 0, 11});
            auto& rope = *Instantiate(*GameObjectManager::Instance()->ropePrefab).GetComponent<MyRope>();
            rope.SetStartPoint({held, held.Position() + Vector3::Up * 0.5f});
            ASSERT_TRUE(rope.SetEndPoint({post, post.Position()}));
        }
        room.RunSeconds(4);
        for (const int player : {0, 1}) {
            EXPECT_LT(room.PlaceOf(player, thing).y, 0.6f) << player;
            EXPECT_FALSE(room.Thing(player, thing)->holded) << player;
            if (!room.Thing(player, thing)->HasRagdoll()) continue;
            for (const Ref<Body>& limb : room.Thing(player, thing)->qelRagdoll->rigidBodies)
                EXPECT_TRUE(limb->UsesGravity()) << player << ": " << limb->Name();
        }
    }
}

TEST(FreeBuilding, ACarWithAFriendInItCannotBeTakenAlsoWhenItsDriverHasGotOut) {
    BuildersRoom room(3);
    const int car = room.Place(0, GolfCart, {0, 0, 9});
    ASSERT_TRUE(car);
    for (const int player : {1, 2}) {
        if (auto as = room.As(player); true)
            ViewController::Instance()->ActivateCar(*room.Thing(player, car)->GetComponent<IVehicle>());
        room.RunSeconds(0.5);
    }
    if (auto as = room.As(1); true) ViewController::Instance()->ActivateCharacter(true);
    room.RunSeconds(1);
    room.Take(0, HandTool::GravityGun);
    const auto isTaken = [&] {
        room.LookAt(0, room.PlaceOf(0, car) + Vector3::Up * 0.6f);
        room.Hold(0, true);
        const bool held = room.Thing(0, car)->holded;
        room.Hold(0, false);
        return held;
    };
    EXPECT_FALSE(isTaken());
    if (auto as = room.As(2); true) ViewController::Instance()->ActivateCharacter(true);
    room.RunSeconds(1);
    EXPECT_TRUE(isTaken()) << "it is empty";
}

// A friend's car stands still until the server has given it to the player who ties something to it.
TEST(FreeBuilding, ARopePullsAFriendsCarsTogetherAlsoOnASlowLine) {
    BuildersRoom room(2);
    const int left = room.Place(0, GolfCart, {-2.5f, 0, 9}), right = room.Place(0, GolfCart, {2.5f, 0, 9});
    ASSERT_TRUE(left && right);
    room.SetLine(1, 0.25);
    room.RunSeconds(1);
    const auto gap = [&] { return Vector3::Distance(room.PlaceOf(1, left), room.PlaceOf(1, right)); };
    const float before = gap();
    {
        auto as = room.As(1);
        Transform &first = room.Thing(1, left)->transform, &second = room.Thing(1, right)->transform;
        auto& rope = *Instantiate(*GameObjectManager::Instance()->ropePrefab).GetComponent<MyRope>();
        rope.SetStartPoint({first, first.Position() + Vector3::Up * 0.5f});
        ASSERT_TRUE(rope.SetEndPoint({second, second.Position() + Vector3::Up * 0.5f}));
    }
    room.RunSeconds(3);
    EXPECT_LT(gap(), before - 0.8f);
}

// In the role-play city, and where players build for a prize, nobody can take the things of others.
TEST(FreeBuilding, AThrownThingKnocksAFriendsThingsAsideWhereAllMayTakeThem) {
    for (const auto& [mode, mayTake] : {std::pair(GameMode::KelvaryMod, true), {GameMode::RolePlay, false}}) {
        SCOPED_TRACE(NameOf(mode));
        BuildersRoom room(2);
        const int chair = room.Place(0, Chair, {0, 0, 7});
        const int fridge = room.Place(1, Fridge, {1.5f, 0, 4});
        ASSERT_TRUE(chair && fridge);
        const Vector3 place = room.PlaceOf(0, chair);
        for (const int player : {0, 1}) {
            auto as = room.As(player);
            TarnwickOnline::NetCore::LastSelectedRoom().Mode = mode;
            if (player == 1) room.Gun(1).StartRoutine(room.Gun(1).ChangeColor(false));
        }
        room.LookAt(1, room.PlaceOf(1, fridge) + Vector3::Up * 0.7f);
        room.Hold(1, true);
        ASSERT_TRUE(room.Gun(1).interactableGravyObject);
        room.LookAt(1, place + Vector3::Up * 0.5f);
        room.RunSeconds(1);
        room.Hold(1, false);
        room.RunSeconds(3);
        EXPECT_EQ(Vector3::Distance(room.PlaceOf(0, chair), place) > 1, mayTake);
        EXPECT_EQ(room.Thing(1, chair)->IsMine(), mayTake);
    }
}

// A rope exists only on the device of the friend who has tied it, and wouldn't hold the thing on another one.
TEST(FreeBuilding, AThrownThingTearsNothingOffAFriendsRope) {
    constexpr struct {
        GameObjectType type;
        bool isFrozen;
        float height;
        float swing = 0;  // metres a second
        bool isUpright = false;
    } cases[] = {{Chair, false, 3},
                 {Chair, false, 3, 4},
                 {GolfCart, false, 3},
                 {CameraMan, false, 3},
                 {CameraMan, false, 3, 0, true},
                 {GolfCart, false, 0},
                 {Bike, true, 3},
                 {Bike, true, 0}};
    for (const auto& [type, isFrozen, height, swing, isUpright] : cases) {
        SCOPED_TRACE(std::string(NameOf(type)) + (height > 0 ? " in the air" : " on the ground"));
        BuildersRoom room(2);
        const int hook = room.Place(0, Fridge, {3, 0, 7}), load = room.Place(0, type, {-2, 0, 7});
        const int fridge = room.Place(1, Fridge, {1.5f, 0, 4});
        ASSERT_TRUE(hook && load && fridge);
        {
            auto as = room.As(0);
            InteractableGravyObject &above = *room.Thing(0, hook), &below = *room.Thing(0, load);
            above.fixKinematic = true;
            above.SetRbKinematic(true);
            above.transform.SetPosition({0, 6, 7});
            below.transform.SetPosition({0, height, 7});
            below.fixKinematic = isFrozen;
            below.SetRbKinematic(isFrozen || isUpright);
            if (!isFrozen) {
                auto& rope = *Instantiate(*GameObjectManager::Instance()->ropePrefab).GetComponent<MyRope>();
                rope.fromSave = true;  // doesn't pull its ends together
                rope.SetStartPoint({above.transform, above.transform.Position()});
                rope.SetEndPoint({below.transform, below.transform.Position()});
                if (!isUpright) below.ActivatRagdoll();
            }
        }
        room.RunSeconds(2);
        if (swing > 0) {
            auto as = room.As(0);
            room.Thing(0, load)->SetRbVelocity({0, 0, swing});
        }
        room.RunSeconds(0.2);
        {
            auto as = room.As(1);
            InteractableGravyObject& thrown = *room.Thing(1, fridge);
            thrown.transform.SetPosition(room.PlaceOf(1, load) + Vector3(0, 0.3f, -3));
            thrown.slung = true;
            thrown.SetRbVelocity({0, 1, 11});
        }
        room.RunSeconds(3);
        EXPECT_EQ(room.PlaceOf(0, load).y > 2, height > 0);
        EXPECT_EQ(room.Thing(1, load)->IsMine(), height == 0 && !isFrozen);
        if (height == 0 || isFrozen) continue;
        {
            auto as = room.As(0);
            Realtime().LeaveRoom();
        }
        room.RunSeconds(3);
        // The load may lie on the thrown fridge now. On its rope it hung 3 metres high.
        EXPECT_LT(room.PlaceOf(1, load).y, 2) << "its rope has gone with the friend";
    }
}

void TieRope(InteractableGravyObject& first, InteractableGravyObject& second) {
    auto& rope = *Instantiate(*GameObjectManager::Instance()->ropePrefab).GetComponent<MyRope>();
    rope.fromSave = true;  // doesn't pull its ends together
    rope.SetStartPoint({first.transform, first.transform.Position()});
    rope.SetEndPoint({second.transform, second.transform.Position() + Vector3::Up * 0.9f});
}

TEST(FreeBuilding, VehiclesThatAPlayerHasPutIntoTheAirStayThereForHisFriends) {
    BuildersRoom room(2);
    const int frozen = room.Place(0, GolfCart, {0, 0, 7}), floating = room.Place(0, GolfCart, {9, 0, 7}),
              swing = room.Place(1, CameraMan, {2, 0, 7}), driven = room.Place(1, GolfCart, {-9, 0, 7});
    ASSERT_TRUE(frozen && floating && swing && driven);
    if (auto as = room.As(0); true) {
        room.Thing(0, frozen)->transform.SetPosition({0, 5, 7});
        room.Thing(0, frozen)->Freeze(true);
        room.Thing(0, floating)->transform.SetPosition({9, 5, 7});
        room.Thing(0, floating)->ApplyLevitation({});
    }
    room.RunSeconds(1);
    if (auto as = room.As(1); true) TieRope(*room.Thing(1, swing), *room.Thing(1, frozen));
    room.RunSeconds(2);
    EXPECT_TRUE(room.Thing(1, frozen)->IsMine());
    EXPECT_GT(room.PlaceOf(0, frozen).y, 4.9f) << "a friend has tied something to it";
    if (auto as = room.As(1); true) room.Thing(1, driven)->ApplyLevitation({});
    room.RunSeconds(1);
    for (const bool in : {true, false}) {
        auto as = room.As(0);
        in ? ViewController::Instance()->ActivateCar(*room.Thing(0, driven)->GetComponent<IVehicle>())
           : ViewController::Instance()->ActivateCharacter(false);
        room.RunSeconds(2);
    }
    if (auto as = room.As(0); true) Realtime().LeaveRoom();
    room.RunSeconds(3);
    for (const int cart : {frozen, floating}) EXPECT_GT(room.PlaceOf(1, cart).y, 4.9f) << "their player has left";
    EXPECT_LT(room.PlaceOf(1, driven).y, 0.3f) << "it was driven since";
}

TEST(FreeBuilding, WhatAFriendPullsAsideSwingsBackOnItsRope) {
    for (const GameObjectType type : {Chair, GolfCart, CameraMan}) {
        SCOPED_TRACE(std::string(NameOf(type)));
        BuildersRoom room(2);
        const int hook = room.Place(0, Fridge, {3, 0, 9}), load = room.Place(0, type, {-2, 0, 9});
        {
            auto as = room.As(0);
            InteractableGravyObject &above = *room.Thing(0, hook), &below = *room.Thing(0, load);
            above.Freeze(true);
            above.transform.SetPosition({0, 7, 9});
            below.transform.SetPosition({0, 3, 9});
            TieRope(above, below);
        }
        room.RunSeconds(2);
        const Vector3 place = room.PlaceOf(1, load);
        room.Take(1, HandTool::GravityGun);
        room.LookAt(1, place + Vector3::Up * 0.4f);
        room.Hold(1, true);
        room.LookAt(1, place + Vector3(3, 0.4f, 0));
        room.RunSeconds(1.5);
        ASSERT_TRUE(room.Thing(1, load)->IsMine());
        room.Hold(1, false);
        for (int look = 0; look < 6; ++look) {
            room.RunSeconds(0.5);
            for (const int player : {0, 1}) EXPECT_GT(room.PlaceOf(player, load).y, 1.5f) << look;
        }
        EXPECT_FALSE(room.Thing(0, load)->holded) << "nobody could take it again";
    }
}

TEST(FreeBuilding, WhatHangsOnARopeStaysThereWhenItsBuilderLooksAtAnotherWindow) {
    BuildersRoom room(2);
    const int hook = room.Place(0, Fridge, {3, 0, 7}), chair = room.Place(0, Chair, {-2, 0, 7});
    {
        auto as = room.As(0);
        InteractableGravyObject &above = *room.Thing(0, hook), &below = *room.Thing(0, chair);
        above.Freeze(true);
        above.transform.SetPosition({0, 6, 7});
        below.transform.SetPosition({0, 3, 7});
        TieRope(above, below);
    }
    room.RunSeconds(2);
    room[0].SetFocused(false);
    room.RunSeconds(2);
    room[0].SetFocused(true);
    room.RunSeconds(2);
    for (const int player : {0, 1}) EXPECT_GT(room.PlaceOf(player, chair).y, 2) << player;
}

// Ropes and rails pull only on the device of the player who has tied them, and the driver's device controls his car.
TEST(FreeBuilding, WhatAFriendTiesToACarComesAlongAndDoesNotHoldIt) {
    for (const bool stiff : {false, true}) {
        SCOPED_TRACE(stiff ? "rail" : "rope");
        BuildersRoom room(2);
        const int car = room.Place(0, PlatformCar, {0, 0, 10}), fridge = room.Place(0, Fridge, {0, 0, 6.5f}),
                  cart = room.Place(1, ShoppingCart, {0, 0, 4});
        ASSERT_TRUE(car && fridge && cart);
        {
            auto as = room.As(1);
            const auto hit = [&](int thing) {
                Transform& place = room.Thing(1, thing)->transform;
                MyRope::Hit found(place, place.Position() + Vector3::Up * 0.5f);
                found.rigidbody = room.Thing(1, thing)->rb;
                return found;
            };
            const MyRope::Hit start = hit(fridge), end = hit(cart);
            auto& registry = *GameObjectManager::Instance();
            if (stiff) {
                auto& rail = *Instantiate(*registry.railPrefab).GetComponent<Rail>();
                ASSERT_TRUE(rail.TrySetFirstPoint(start) && rail.TrySetSecondPoint(end));
            } else {
                auto& rope = *Instantiate(*registry.ropePrefab).GetComponent<MyRope>();
                rope.SetStartPoint(start);
                ASSERT_TRUE(rope.SetEndPoint(end));
            }
            LocalPlayer::Instance()->MoveTo({-25, 0.1f, 5});
        }
        room.RunSeconds(1);
        auto as = room.As(0);
        auto& vehicle = *room.Thing(0, car)->GetComponent<IVehicle>();
        GameObjectManager::ConnectPropsToPlatform(vehicle, room.Thing(0, fridge)->gameObject);
        room.RunSeconds(2);
        ViewController::Instance()->ActivateCar(vehicle);
        Input().Press(Key::W);
        room.RunSeconds(4);
        EXPECT_LT(room.PlaceOf(0, car).z, -5);
        EXPECT_LT(room.PlaceOf(0, cart).z, -2);
    }
}

TEST(FreeBuilding, WhatAFriendParksFarFromItsRopeStaysThere) {
    BuildersRoom room(2);
    const int post = room.Place(0, Fridge, {3, 0, 9}), cart = room.Place(1, GolfCart, {-2, 0, 9});
    {
        auto as = room.As(0);
        room.Thing(0, post)->Freeze(true);
        TieRope(*room.Thing(0, post), *room.Thing(0, cart));
    }
    room.RunSeconds(1);
    const auto drive = [&](auto step) {
        auto as = room.As(1);
        step(*room.Thing(1, cart));
    };
    drive([](auto& vehicle) { vehicle.TakeOver(false); });
    room.RunSeconds(0.5);
    drive([](auto& vehicle) { vehicle.transform.SetPosition({-30, 0, 9}); });
    room.RunSeconds(4);
    EXPECT_LT(room.PlaceOf(1, cart).x, -29);
}

// Otherwise it would stop a car like a wall.
TEST(FreeBuilding, WhatAFriendDropsGivesWayWhileItFalls) {
    BuildersRoom room(2);
    for (const GameObjectType type : {Fridge, Bike}) {
        SCOPED_TRACE(std::string(NameOf(type)));
        const int thing = room.Place(0, type, {0, 0, 7});
        {
            auto as = room.As(0);
            InteractableGravyObject& dropped = *room.Thing(0, thing);
            dropped.transform.SetPosition({type == Bike ? 4.0f : 0, 6, 7});
            dropped.SetRbKinematic(false);
        }
        room.RunSeconds(0.8);
        EXPECT_GT(room.PlaceOf(1, thing).y, 2);
        auto as = room.As(1);
        EXPECT_TRUE(room.Thing(1, thing)->GivesWay());
    }
}

// The driver's device tells the others what his vehicle pulls or carries. They can't see it by where things are.
TEST(FreeBuilding, AFriendAtTheWheelKeepsWhatHeTowsAndNotWhatStandsAboveHim) {
    BuildersRoom room(2);
    const int cart = room.Place(0, GolfCart, {0, 0, 9}), towed = room.Place(0, GolfCart, {0, 0, 4}),
              chair = room.Place(0, Chair, {4, 0, 7});
    ASSERT_TRUE(cart && towed && chair);
    for (const int player : {0, 1}) {
        auto as = room.As(player);
        GameObject& bridge = GameObject::Create("Bridge");
        bridge.GetTransform().SetPosition({0, 2.6f, 9});
        bridge.AddComponent<BoxCollider>().SetSize({3, 0.2f, 3});
    }
    const auto givesWay = [&](int thing) {
        auto as = room.As(1);
        return room.Thing(1, thing)->GivesWay();
    };
    {
        auto as = room.As(0);
        room.Thing(0, chair)->transform.SetPosition({0, 2.75f, 9});
        TieRope(*room.Thing(0, cart), *room.Thing(0, towed));
        ViewController::Instance()->ActivateCar(*room.Thing(0, cart)->GetComponent<IVehicle>());
    }
    room.RunSeconds(1);
    EXPECT_FALSE(givesWay(towed));
    EXPECT_TRUE(givesWay(chair));
    {
        auto as = room.As(0);
        ViewController::Instance()->ActivateCharacter(false);
    }
    room.RunSeconds(1.5);
    EXPECT_TRUE(givesWay(towed)) << "he has got out";
}

// A state that the driver's device sends just before the car moves doesn't count as a slow line.
TEST(FreeBuilding, WhoGetsInAndDrivesOffIsSeenWhereHeIs) {
    BuildersRoom room(2);
    for (const int player : {0, 1}) {
        room.SetLine(player, 0.03, 0.005, 0);
        auto as = room.As(player);
        GameObject& road = GameObject::Create("Road");
        road.GetTransform().SetPosition({0, -0.5f, 0});
        road.AddComponent<BoxCollider>().SetSize({1000, 1, 1000});
    }
    const int car = room.Place(1, WhiteCar, {0, 0, 7});
    ASSERT_TRUE(car);
    room.RunSeconds(1);
    auto as = room.As(1);
    ViewController::Instance()->ActivateCar(*room.Thing(1, car)->GetComponent<IVehicle>());
    room.RunSeconds(0.5);
    Input().Press(Key::W);
    room.RunSeconds(3);
    EXPECT_LT(Vector3::Distance(room.PlaceOf(0, car), room.PlaceOf(1, car)), 0.4f);
}

BuildingComponent* PartOf(BuildersRoom& room, int player, int view) {
    auto* thing = room.Thing(player, view);
    return thing ? thing->buildingComponent.Get() : nullptr;
}

// The view of the part that the player is placing; 0 when there is none.
int Planned(BuildersRoom& room, int player) {
    auto as = room.As(player);
    const auto& part = room.Gun(player).currentBuildingComponent;
    return part ? ViewOf(part->gameObject)->Id() : 0;
}
// Selects a part and aims there. Returns the view of the planned part, which `Build` also sets down.
int Plan(BuildersRoom& room, int player, GameObjectType type, Vector3 place) {
    room.Select(player, type);
    room.LookAt(player, place);
    room.RunSeconds(1.5);
    return Planned(room, player);
}
int Build(BuildersRoom& room, int player, GameObjectType type, Vector3 place) {
    const int part = Plan(room, player, type, place);
    room.Fire(player);
    room.RunSeconds(1);
    return part;
}

TEST(FreeBuilding, APartIsSeenAsAGhostStandsForAllAndForWhoComesLate) {
    BuildersRoom room(2);
    const int wall = Plan(room, 0, BaseWall, {0, 0, 7});
    ASSERT_NE(wall, 0) << "no part follows his aim";
    ASSERT_TRUE(PartOf(room, 1, wall));
    EXPECT_FALSE(PartOf(room, 1, wall)->buildingInstalled);
    room.Fire(0);
    room.RunSeconds(1);
    EXPECT_TRUE(PartOf(room, 0, wall)->buildingInstalled);
    EXPECT_TRUE(PartOf(room, 1, wall)->buildingInstalled);
    EXPECT_NE(Planned(room, 0), wall) << "the next part is not in his beam";
    const int late = room.ComeLate();
    room.RunSeconds(2);
    ASSERT_TRUE(PartOf(room, late, wall));
    EXPECT_TRUE(PartOf(room, late, wall)->buildingInstalled);
    EXPECT_LT((room.PlaceOf(late, wall) - room.PlaceOf(0, wall)).Length(), 0.05f);

    EXPECT_TRUE(ShowsBeam(room.Seen(0, 1)));
    room.Select(0, Fridge);
    room.RunSeconds(1);
    EXPECT_FALSE(ShowsBeam(room.Seen(0, 1))) << "the beam goes on after the last part";
}

TEST(FreeBuilding, AWallCountsOnceItStands) {
    BuildersRoom room(1);
    const auto counted = [&] {
        auto as = room.As(0);
        return TarnwickOnline::NetLimits::CurrentPropsCount();
    };
    const int wall = Plan(room, 0, BaseWall, {0, 0, 7});
    ASSERT_NE(wall, 0);
    EXPECT_EQ(counted(), 0);
    room.Fire(0);
    room.RunSeconds(1);
    ASSERT_NE(Planned(room, 0), 0);
    EXPECT_EQ(counted(), 1) << "the next one is only planned";
    room.Take(0, HandTool::BalloonGun);
    room.Take(0, HandTool::GravityGun);
    room.LookAt(0, room.PlaceOf(0, wall) + Vector3::Up * 1.5f);
    room.Hold(0, true);
    ASSERT_FALSE(PartOf(room, 0, wall)->buildingInstalled);
    EXPECT_EQ(counted(), 1) << "it is only moved";
}

TEST(FreeBuilding, ARowOfWallsIsSetDownInOneGo) {
    BuildersRoom room(2);
    {
        auto as = room.As(0);
        SetUpCollisionLayers();
        room.Own(0).MoveTo({0, 0.05f, -6});
    }
    room.Select(0, BaseWall);
    for (const float x : {-8.0f, -4.0f, 0.0f, 4.0f, 8.0f, 12.0f}) {
        const Vector3 spot(x, 0, 2);
        room.LookAt(0, spot);
        room.RunSeconds(0.5);
        const int wall = Planned(room, 0);
        ASSERT_NE(wall, 0);
        room.Fire(0);
        EXPECT_TRUE(PartOf(room, 0, wall)->buildingInstalled) << x;
        EXPECT_LT(Vector3::Distance(room.PlaceOf(0, wall).WithY(0), spot), 0.7f) << x;
    }
}

TEST(FreeBuilding, PartsTouchTheSameNeighboursForAllPlayers) {
    BuildersRoom room(2);
    const int middle = Build(room, 0, BaseWall, {0, 0, 7});
    const std::vector<int> walls{middle, Build(room, 0, BaseWall, {1.8f, 1.3f, 7}),
                                 Build(room, 0, BaseWall, {-1.8f, 1.3f, 7})};
    // The player takes the middle wall out and puts it back by taking another tool.
    room.Take(0, HandTool::BalloonGun);
    room.Take(0, HandTool::GravityGun);
    room.LookAt(0, {0.2f, 1.6f, 7});
    room.Hold(0, true);
    ASSERT_FALSE(PartOf(room, 1, middle)->buildingInstalled);
    room.LookAt(0, {9, 0, 4});
    room.RunSeconds(1);
    room.Take(0, HandTool::BalloonGun);
    room.RunSeconds(1);
    const int late = room.ComeLate();
    room.RunSeconds(2);
    for (const int player : {0, 1, late}) {
        int joints = 0;
        for (const int wall : walls)
            for (const auto& point : PartOf(room, player, wall)->downSnapPoints.points)
                joints += bool(point.parallelBuildingComponent);
        EXPECT_EQ(joints, 4) << player;
    }
}

TEST(FreeBuilding, APartMayStandWhereAFriendStands) {
    for (const GameObjectType type : {BaseFloor, BaseWall})
        for (const float aside : {0.0f, 1.5f}) {
            SCOPED_TRACE(std::string(NameOf(type)) + " " + std::to_string(aside));
            BuildersRoom room(2);
            for (const int player : {0, 1}) {
                auto as = room.As(player);
                SetUpCollisionLayers();
                if (player == 1) room.Own(player).MoveTo({aside, 0.05f, 5});
            }
            const int part = Build(room, 0, type, {0, 0, 5});
            ASSERT_NE(part, 0);
            for (const int player : {0, 1}) EXPECT_TRUE(PartOf(room, player, part)->buildingInstalled) << player;
        }
}

// Things stay in their places, whichever player has placed them and whichever plans a part.
TEST(FreeBuilding, WhatIsOnlyPlannedMovesNothingOnAnyScreen) {
    BuildersRoom room(3);
    for (const int player : {0, 1, 2}) {
        auto as = room.As(player);
        SetUpCollisionLayers();
    }
    std::vector<int> things;
    for (const int player : {0, 1})
        for (const GameObjectType type : {Chair, Fridge})
            things.push_back(room.Place(player, type, {float(things.size()) * 1.6f - 2.4f, 0, 7}));
    room.RunSeconds(2);
    std::vector<Vector3> places;
    for (const int thing : things) places.push_back(room.PlaceOf(0, thing));
    for (const int player : {0, 1}) {
        ASSERT_NE(Plan(room, player, BaseWall, {-6, 0, 7}), 0);
        for (float x = -6; x <= 6; x += 0.3f) room.LookAt(player, {x, 0, 7});
        // A wall that stood already and is carried about moves nothing either.
        room.Fire(player);
        room.RunSeconds(0.5);
        room.Hold(player, true);
        for (float x = 6; x >= -6; x -= 0.3f) room.LookAt(player, {x, 0, 7});
        room.Hold(player, false);
        room.Take(player, HandTool::BalloonGun);
    }
    for (const int player : {0, 1, 2})
        for (size_t i = 0; i < things.size(); ++i)
            EXPECT_LT(Vector3::Distance(room.PlaceOf(player, things[i]), places[i]), 0.05f) << player << ' ' << i;
}

TEST(FreeBuilding, WhatAnothersWallIsSetInTheMiddleOfStaysNear) {
    for (const int builder : {0, 1})
        for (const GameObjectType type : {Sofa, Fridge, Table}) {
            SCOPED_TRACE(std::to_string(builder) + ' ' + std::string(NameOf(type)));
            BuildersRoom room(2);
            for (const int player : {0, 1}) {
                auto as = room.As(player);
                SetUpCollisionLayers();
            }
            const int first = Build(room, builder, BaseWall, {0, 0, 7});
            const Transform& wall = room.Thing(builder, first)->transform;
            const int thing = room.Place(1 - builder, type, wall.TransformPoint({-4, 0, 0.1f}));
            const Vector3 place = room.PlaceOf(0, thing);
            room.LookAt(builder, wall.TransformPoint({-1.8f, 1.3f, 0}));
            room.RunSeconds(1);
            const int second = Planned(room, builder);
            room.Fire(builder);
            room.RunSeconds(6);
            ASSERT_TRUE(PartOf(room, builder, second)->buildingInstalled);
            ASSERT_LT(Vector3::Distance(room.PlaceOf(builder, second), wall.TransformPoint({-4, 0, 0})), 0.2f);
            for (const int player : {0, 1}) EXPECT_LT(Vector3::Distance(room.PlaceOf(player, thing), place), 1.5f);
        }
}

TEST(FreeBuilding, WhoComesBackAfterHisDeathGoesOnBuilding) {
    BuildersRoom room(2);
    room.Select(0, BaseWall);
    room.RunSeconds(1);
    {
        auto as = room.As(0);
        room.Own(0).Health->DoFallDamage(1000);
    }
    room.RunSeconds(1);
    {
        auto as = room.As(0);
        LocalPlayer::OnRespawnAsked->Raise();
    }
    room.RunSeconds(1);
    room.Take(0, HandTool::GravityGun);
    room.LookAt(0, room.Own(0).transform.Position() + Vector3(0, 0, 7));
    room.RunSeconds(1.5);
    const int wall = Planned(room, 0);
    ASSERT_NE(wall, 0) << "no part follows his aim";
    room.Fire(0);
    room.RunSeconds(1);
    for (const int player : {0, 1}) EXPECT_TRUE(PartOf(room, player, wall)->buildingInstalled) << player;
}

TEST(FreeBuilding, ADoorOpensAndACellIsUnlockedOnAllScreens) {
    BuildersRoom room(2);
    const int cell = Build(room, 0, Cell_01, {-7, 0, 7}), wall = Build(room, 0, BaseWallDoor, {0, 0, 7});
    room.Take(0, HandTool::BalloonGun);
    ASSERT_TRUE(room.Thing(1, cell) && room.Thing(1, wall));
    {
        auto as = room.As(1);
        room.Thing(1, cell)->GetComponentInChildren<Cell_Door>()->OnButtonClick();
    }
    {
        auto as = room.As(1);
        room.Own(1).MoveTo(room.Thing(1, wall)->transform.Position() + Vector3(0, 0.1f, -1));
    }
    room.RunSeconds(1.5);
    const int late = room.ComeLate();
    room.RunSeconds(2);
    for (const int player : {0, 1, late}) {
        SCOPED_TRACE(player);
        auto as = room.As(player);
        EXPECT_FALSE(room.Thing(player, cell)->GetComponentInChildren<Cell_Door>()->_locked);
        const Body& leaf = *PartOf(room, player, wall)->doors.front().doorRb;
        EXPECT_GT(Quaternion::Angle(leaf.transform.LocalRotation(), Quaternion::Identity), 60);
    }
}

TEST(FreeBuilding, WhoLeavesWhileHeBuildsLeavesNothingHalfBuilt) {
    BuildersRoom room(3);
    const int wall = Build(room, 1, BaseWall, {3, 0, 7});
    ASSERT_NE(wall, 0);
    const int ghost = Planned(room, 1);
    ASSERT_NE(ghost, 0);
    room.LookAt(1, {-4, 0, 8});
    // The third player pulls the wall out again, and leaves while he holds it.
    room.Select(2, Fridge);
    room.LookAt(2, room.PlaceOf(2, wall) + Vector3::Up * 1.5f);
    room.Hold(2, true);
    EXPECT_FALSE(PartOf(room, 0, wall)->buildingInstalled);
    for (int player : {1, 2}) {
        auto as = room.As(player);
        Realtime().LeaveRoom();
    }
    room.RunSeconds(4);
    ASSERT_TRUE(PartOf(room, 0, wall));
    EXPECT_TRUE(PartOf(room, 0, wall)->buildingInstalled);
    EXPECT_FALSE(room.Thing(0, wall)->holded);
    EXPECT_FALSE(room.Thing(0, ghost)) << "a planned part hangs in the air";
}

// How many parts of the construction kit stand on the player's device.
int PartsOfKit(BuildersRoom& room, int player) {
    auto as = room.As(player);
    using enum BrevaltCOnline::BuildingPart::StateType;
    return int(std::ranges::count_if(BrevaltCOnline::BuildingManager::Instance()->RegisteredBuildingParts(),
                                     [](const auto& part) { return part && part->State() == PLACED; }));
}

void BuildOfKit(BuildersRoom& room, int player, const char* part, Vector3 place) {
    {
        auto as = room.As(player);
        GameObjectManager::Instance()->SetCurrentGO({.constructionPart = part});
    }
    room.LookAt(player, place);
    room.RunSeconds(0.5);
    room.Fire(player);
    room.RunSeconds(0.6);
}

TEST(FreeBuilding, TwoBuildAHouseOfTheKit) {
    BuildersRoom room(2);
    BuildOfKit(room, 0, "Floor", {0, 0, 6});
    for (const int player : {0, 1}) EXPECT_EQ(PartsOfKit(room, player), 1);
    BuildOfKit(room, 1, "Wall", {0, 0.2f, 8});
    for (const int player : {0, 1}) EXPECT_EQ(PartsOfKit(room, player), 2);
    // An object of the catalogue replaces the selected part of the kit.
    EXPECT_NE(room.Place(1, Fridge, {5, 0, 5}), 0);
    EXPECT_EQ(PartsOfKit(room, 0), 2);
}

TEST(FreeBuilding, ARoofOfTheKitPushesTheFriendBelowItAside) {
    for (const float x : {-0.8f, 0.0f, 0.8f}) {
        SCOPED_TRACE(x);
        BuildersRoom room(2);
        {
            auto as = room.As(1);
            room.Own(1).MoveTo({x, 0.05f, 7});
        }
        BuildOfKit(room, 0, "Roof", {0, 0, 7});
        ASSERT_EQ(PartsOfKit(room, 1), 1);
        room.RunSeconds(1);
        const Vector3 place = room.Own(1).transform.Position();
        EXPECT_GT(place.y, -0.1f) << "he has fallen through the ground";
        EXPECT_LT(Vector3::Distance(place, {0, 0, 7}), 4);
    }
}

// The floor has invisible sockets, into which further parts snap.
TEST(FreeBuilding, SmallThingsOnAFloorOfTheKitCanBeTaken) {
    BuildersRoom room(1);
    BuildOfKit(room, 0, "Floor", {0, 0, 6});
    const int carton = room.Place(0, MilkCarton, {0, 0.2f, 6.4f});
    ASSERT_TRUE(carton);
    room.LookAt(0, room.PlaceOf(0, carton) + Vector3::Up * 0.05f);
    room.Hold(0, true);
    EXPECT_TRUE(room.Thing(0, carton)->holded);
}

TEST(FreeBuilding, TheRemoverTakesDownPartsOfTheKitForWhoBuiltThemAndForTheHost) {
    BuildersRoom room(3);
    for (const auto& [player, left] : {std::pair(2, 1), {1, 0}, {0, 0}}) {
        SCOPED_TRACE(player);
        if (PartsOfKit(room, 0) == 0) BuildOfKit(room, 1, "Floor", {0, 0, 6});
        ASSERT_EQ(PartsOfKit(room, 0), 1);
        {
            auto as = room.As(player);
            room.Own(player).GetComponentInChildren<ToolGunOnline>(true)->SetSyringe(Syringe::Remover, nullptr);
        }
        room.Take(player, HandTool::ToolGun);
        room.LookAt(player, {0, 0.1f, 6});
        room.Fire(player);
        room.RunSeconds(1);
        for (const int each : {0, 1, 2}) EXPECT_EQ(PartsOfKit(room, each), left) << each;
        room.Take(player, HandTool::GravityGun);
    }
}

TEST(FreeBuilding, StairsOfTheKitLeadOntoTheFloorAbove) {
    BuildersRoom room(1);
    BuildOfKit(room, 0, "Floor", {0, 0, 6});
    BuildOfKit(room, 0, "Stairs", {0, 0.2f, 6});
    BuildOfKit(room, 0, "Wall", {0, 0.2f, 4});
    BuildOfKit(room, 0, "Floor", {0, 3.2f, 3.7f});
    ASSERT_EQ(PartsOfKit(room, 0), 4);
    auto as = room.As(0);
    room.Own(0).MoveTo({0, 0.05f, 9});
    room.Own(0).LookAlong(Quaternion::LookRotation(Vector3::Back));
    Input().Press(Key::W);
    const Transform& player = room.Own(0).transform;
    EXPECT_TRUE(room.RunUntil([&] { return player.Position().z < 3; }, 5)) << "stuck at " << player.Position().z;
    EXPECT_NEAR(player.Position().y, 3.4f, 0.05f);
}

TEST(FreeBuilding, TheGunFiresNoShotForAPartOfTheKitThatIsRefused) {
    BuildersRoom room(1);
    int shots = 0;
    {
        auto as = room.As(0);
        GameObject::Create("Match").AddComponent<SoccerMatchManager>();  // players wait between two things
        TarnwickOnline::bl_EventHandler::onLocalPlayerFire->Add([&](int) { ++shots; });
    }
    for (const float x : {-4, 4}) BuildOfKit(room, 0, "Floor", {x, 0, 6});
    EXPECT_EQ(PartsOfKit(room, 0), 1);
    EXPECT_EQ(shots, 1);
}

TEST(FreeBuilding, APartOfTheKitIsShownOnlyOnFootWithTheGravityGun) {
    BuildersRoom room(1);
    const int car = room.Place(0, WhiteCar, {5, 0, 6});
    {
        auto as = room.As(0);
        GameObjectManager::Instance()->SetCurrentGO({.constructionPart = "Wall"});
    }
    room.LookAt(0, {0, 0, 6});
    const auto isShown = [&] {
        room.RunSeconds(0.5);
        auto as = room.As(0);
        return std::ranges::any_of(FindComponents<BrevaltCOnline::BuildingPart>(), [](const auto* part) {
            return part->State() == BrevaltCOnline::BuildingPart::StateType::PREVIEW;
        });
    };
    EXPECT_TRUE(isShown());
    room.Take(0, HandTool::Firearm);
    EXPECT_FALSE(isShown());
    room.Take(0, HandTool::GravityGun);
    EXPECT_TRUE(isShown());
    const auto drive = [&](bool on) {
        auto as = room.As(0);
        ViewController* view = ViewController::Instance();
        on ? view->ActivateCar(*room.Thing(0, car)->MyCarController) : view->ActivateCharacter(false);
    };
    drive(true);
    EXPECT_FALSE(isShown());
    drive(false);
    EXPECT_TRUE(isShown());
}

// The newcomer finds a wall of each kind, a wounded actor, and portals.
TEST(FreeBuilding, WhoComesLateFindsAllAsItIsAndBuildsOn) {
    BuildersRoom room(2);
    room.SetLine(1, 0.15, 0.01, 0.1);
    const int wounded = room.Place(1, CameraMan, {7, 0, 7});
    ASSERT_NE(wounded, 0);
    const auto hitPoints = [&](int player) {
        const auto* health = room.Thing(player, wounded)->GetComponent<CombatActorHealth>();
        return health ? health->currentHp : -1;
    };
    const float whole = hitPoints(0);
    {
        auto as = room.As(1);
        room.Thing(1, wounded)->GetComponent<CombatActorHealth>()->TakeHit({.amount = 30, .by = room.Own(1)});
    }
    room.Take(1, HandTool::PortalGun);
    for (const Vector3 place : {Vector3(5, 0, 4), Vector3(1, 0, 4)}) {
        room.LookAt(1, place);
        room.Fire(1);
        room.RunSeconds(0.5);
    }
    room.Take(1, HandTool::GravityGun);
    BuildOfKit(room, 0, "Floor", {0, 0, 8});
    const int wall = Build(room, 0, BaseWall, {-5, 0, 5});

    const int late = room.ComeLate();
    room.SetLine(late, 0.15, 0.01, 0.1);
    room.RunSeconds(3);
    for (const int player : {0, 1, late}) {
        SCOPED_TRACE(player);
        ASSERT_TRUE(room.Thing(player, wounded) && PartOf(room, player, wall));
        EXPECT_EQ(hitPoints(player), whole - 30);
        EXPECT_TRUE(PartOf(room, player, wall)->buildingInstalled);
        EXPECT_EQ(PartsOfKit(room, player), 1);
        auto as = room.As(player);
        const auto portals = FindComponents<Portal>();
        ASSERT_EQ(portals.size(), 2u);
        EXPECT_EQ(portals[0]->_relatedPortal, portals[1]);
    }
    BuildOfKit(room, late, "Wall", {0, 0.2f, 10});
    room.RunSeconds(1);
    for (const int player : {0, 1, late}) EXPECT_EQ(PartsOfKit(room, player), 2) << player;
}

// One of the dead has limbs, the other is a creature that tips over.
TEST(FreeBuilding, WhoComesLateFindsTheDeadWhereTheyLie) {
    BuildersRoom room(2);
    const int dead[] = {room.Place(0, CameraMan, {2, 0, 6}), room.Place(0, ToiletCrab, {7, 0, 8})};
    room.RunSeconds(1);
    for (const int view : dead) {
        auto as = room.As(1);
        ASSERT_TRUE(room.Thing(1, view)) << view;
        room.Thing(1, view)->GetComponent<CombatActorHealth>()->TakeHit({.amount = 1000, .by = room.Own(1)});
    }
    room.RunSeconds(3);
    const int late = room.ComeLate();
    room.RunSeconds(3);
    for (const int view : dead) {
        ASSERT_TRUE(room.Thing(late, view)) << view;
        const CombatActorBase& found = *room.Thing(late, view)->combatActor;
        EXPECT_TRUE(found.dead) << view;
        EXPECT_LE(found.health->currentHp, 0) << view;
        EXPECT_FALSE(found.interactableCollider && found.interactableCollider->Enabled())
            << "he is felt where he stood";
        EXPECT_LT((room.PlaceOf(late, view) - room.PlaceOf(0, view)).Length(), 0.5f) << view;
    }
}

TEST(FreeBuilding, WhoComesLateSeesNoFlamesOnSomebodyWhoWasRevivedAfterHeHadBurnedToDeath) {
    BuildersRoom room(2);
    const int man = room.Place(0, CameraMan, {0, 0, 6});
    room.RunSeconds(1);
    {
        auto as = room.As(1);
        room.Thing(1, man)->combatActor->fire.Burn(Flammable::Touches);
    }
    room.Thing(0, man)->combatActor->health->currentHp = 5;
    room.RunSeconds(3);
    ASSERT_TRUE(room.Thing(1, man)->combatActor->dead);
    {
        auto as = room.As(1);
        CustomGameplayTools::InvokeActionForAllGameTypes(&CombatActorBase::ToolGunResurrect,
                                                         room.Thing(1, man)->combatActor.Get());
    }
    room.RunSeconds(4);
    const int late = room.ComeLate();
    room.RunSeconds(1);
    for (const int player : {0, 1, late}) {
        EXPECT_FALSE(room.Thing(player, man)->combatActor->dead) << player;
        EXPECT_FALSE(room.Thing(player, man)->combatActor->fire.burned) << player;
    }
}

TEST(FreeBuilding, WhoComesLateDoesNotSeeTheDeadDieAgain) {
    BuildersRoom room(1);
    const int drone = room.Place(0, GameObjectType::ToiletHelicopter, {2, 0, 8});
    ASSERT_TRUE(drone);
    {
        auto as = room.As(0);
        CustomGameplayTools::InvokeActionForAllGameTypes(&CombatActorBase::ToolGunDie,
                                                         room.Thing(0, drone)->combatActor.Get());
    }
    room.RunSeconds(5);
    const int late = room.ComeLate();
    room.RunSeconds(1);
    for (const int player : {0, late}) {
        auto as = room.As(player);
        const CombatActorBase& found = *room.Thing(player, drone)->combatActor;
        EXPECT_TRUE(found.dead) << player;
        EXPECT_EQ(found.transform.FindChildByName("Explosive")->gameObject.ActiveSelf(), player == 0);
    }
}

// A burning monster is replaced by its fire form, whichever player has lit it.
TEST(FreeBuilding, AMonsterTurnsIntoItsOtherFormForAllAlsoInTheFlamesOfAnother) {
    BuildersRoom room(3);
    const int monster = room.Place(0, AngryMunci, {2, 0, 8});
    ASSERT_NE(monster, 0);
    room.RunSeconds(2);
    {
        auto as = room.As(1);
        room.Thing(1, monster)->combatActor->fire.Burn(Flammable::Touches);
    }
    room.RunSeconds(3);
    for (const int player : {0, 1, 2}) {
        EXPECT_FALSE(room.Thing(player, monster)) << player;
        const std::vector<int> left = room.Shells(player);
        ASSERT_EQ(left.size(), 1u) << player;
        EXPECT_EQ(room.Thing(player, left[0])->combatActor->gameObjectType, AngryMunciFire) << player;
    }
}

// The device that counted down for the mine is gone. The next one counts anew, so that the mine does not beep for ever.
TEST(FreeBuilding, AMineGoesOffThoughItsPlayerHasLeft) {
    BuildersRoom room(3);
    const int mine = room.Place(0, Mine, {3, 0, 9});
    ASSERT_NE(mine, 0);
    room.RunSeconds(4);
    {
        auto as = room.As(0);
        Realtime().LeaveRoom();
    }
    room.RunSeconds(5);
    EXPECT_TRUE(room.Thing(1, mine) && room.Thing(2, mine)) << "nobody has counted on";
    room.RunSeconds(6);
    for (const int player : {1, 2}) {
        EXPECT_FALSE(room.Thing(player, mine)) << player;
        auto as = room.As(player);
        EXPECT_TRUE(room.Own(player).IsAlive());
    }
    room.RunSeconds(8);
    const int late = room.ComeLate();
    auto as = room.As(late);
    EXPECT_TRUE(FindComponents<TarnwickOnline::NetDestroyer>(true).empty())
        << "it goes off once more for each who comes";
}

TEST(FreeBuilding, AMineGoesAlongWithAFriendOrHisCarAndDoesNotPushThem) {
    for (const bool drives : {false, true}) {
        SCOPED_TRACE(drives);
        BuildersRoom room(2);
        const int car = drives ? room.Place(0, WhiteCar, {0, 0, 8}) : 0;
        if (auto as = room.As(1); !drives) {
            room.Own(1).MoveTo({0, 0.05f, 8});
            room.Own(1).LookAlong(Quaternion::Identity);
        }
        room.RunSeconds(0.5);
        const int mine = room.Place(0, Mine, {0, drives ? 0.8f : 1.1f, 8});
        ASSERT_NE(mine, 0);
        const auto place = [&] { return drives ? room.PlaceOf(1, car) : room.Own(1).transform.Position(); };
        const Vector3 start = place(), mineStart = room.PlaceOf(0, mine);
        EXPECT_LT(Vector3::Distance(start.WithY(0), {0, 0, 8}), 0.2f);
        if (auto as = room.As(1); true) {
            if (drives)
                ViewController::Instance()->ActivateCar(*room.Thing(1, car)->GetComponentInChildren<IVehicle>());
            Input().Press(Key::W);
        }
        room.RunSeconds(2);
        if (auto as = room.As(1); true) Input().Release(Key::W);
        room.RunSeconds(1);
        const Vector3 way = place() - start;
        EXPECT_GT(std::abs(way.z), 3);
        EXPECT_NEAR(way.x, 0, 0.3f);
        for (const int player : {0, 1})
            EXPECT_LT(Vector3::Distance(room.PlaceOf(player, mine) - mineStart, way), 0.5f) << player;
    }
}

TEST(FreeBuilding, AMineCanBeSetOnAWreck) {
    BuildersRoom room(2);
    const int car = room.Place(0, WhiteCar, {0, 0, 9});
    if (auto as = room.As(0); true) room.Thing(0, car)->GetComponentInChildren<IVehicle>()->DestroyMe();
    room.RunSeconds(6);
    const int mine = room.Place(0, Mine, {0, 0.6f, 9});
    ASSERT_NE(mine, 0);
    for (const int player : {0, 1}) EXPECT_LT(room.PlaceOf(player, mine).z, 9) << player << ": it flies through";
}

TEST(FreeBuilding, AMineStaysOnSomebodyWhoIsKnockedOver) {
    BuildersRoom room(2);
    const int man = room.Place(0, CameraMan, {1, 0, 7});
    const int mine = room.Place(0, Mine, room.PlaceOf(0, man) + Vector3::Up * 0.9f);
    ASSERT_NE(mine, 0);
    const Vector3 stood = room.PlaceOf(0, man);
    if (auto as = room.As(0); true) room.Thing(0, man)->Push({0, 0.6f, 1}, 150);
    for (const float seconds : {1.4f, 2.6f}) {  // he lies; he has got up again
        room.RunSeconds(seconds);
        EXPECT_GT(Vector3::Distance(room.PlaceOf(0, man), stood), 2);
        for (const int player : {0, 1})
            EXPECT_LT(Vector3::Distance(room.PlaceOf(player, mine), room.PlaceOf(player, man)), 1.3f) << player;
    }
}

TEST(FreeBuilding, AMineThatIsPickedUpLandsOnTheGroundAgain) {
    BuildersRoom room(2);
    const int mine = room.Place(0, Mine, {0, 0, 6});
    ASSERT_NE(mine, 0);
    for (const int player : {0, 1}) {
        SCOPED_TRACE(player);
        room.LookAt(player, room.PlaceOf(player, mine) + Vector3::Up * 0.1f);
        room.Hold(player, true);
        room.LookAt(player, {0, 2, 6});
        room.RunSeconds(0.6);
        EXPECT_GT(room.PlaceOf(0, mine).y, 1);
        room.Hold(player, false);
        room.RunSeconds(1);
        EXPECT_NEAR(room.PlaceOf(0, mine).y, 0, 0.1f);
    }
}

TEST(FreeBuilding, PuddlesAndFireHurtThePlayerNoFasterInSlowMotion) {
    for (const bool burns : {false, true}) {
        int health[2];  // at the usual speed, in slow motion
        for (const bool slow : {false, true}) {
            BuildersRoom room(1);
            const Vector3 place(0, 0.1f, 7);
            if (!burns) room.Place(0, ElectricPuddle, place);
            auto as = room.As(0);
            const Pose ground{place, Quaternion::LookRotation(Vector3::Up)};
            if (burns)
                Instantiate(*Resources().Load<GameObject>("Prefabs/World/FireField"), nullptr, &ground).SetActive(true);
            room.Own(0).MoveTo(place);
            room.RunSeconds(0.5);
            Time().SetScale(slow ? 0.1f : 1);
            Time().SetPhysicsStep(slow ? 0.002f : 0.02f);
            room.RunSeconds(slow ? 15 : 1.5);
            const NetPlayer* player = NetPlayer::Of(1);
            health[slow] = player ? player->Health->GetHealth() : 0;
        }
        EXPECT_LT(health[false], 97) << burns;
        EXPECT_NEAR(health[true], health[false], burns ? 26 : 3) << burns;  // fire takes 25 points at a time
    }
}

TEST(FreeBuilding, WhatStandsFirmFallsWhenItsFloorIsTakenAway) {
    for (const GameObjectType type :
         {GameObjectType::Fan, GameObjectType::Tornado, ElectricPuddle, Mine, Fridge, CameraMan}) {
        SCOPED_TRACE(NameOf(type));
        BuildersRoom room(2);
        const int floor = Plan(room, 0, BaseFloor, {0, 0, 7});
        room.Fire(0);
        room.Take(0, HandTool::BalloonGun);
        for (const int player : {0, 1}) {
            auto as = room.As(player);
            room.Thing(player, floor)->transform.SetPosition({0, 0.6f, 7});
        }
        room.RunSeconds(0.3);
        const int thing = room.Place(1, type, {0, 0.8f, 7});
        ASSERT_NE(thing, 0);
        room.RunSeconds(1.5);
        EXPECT_GT(room.PlaceOf(0, thing).y, 0.7f);
        {
            auto as = room.As(0);
            Realtime().DestroyForAll(room.Thing(0, floor)->transform.Root().gameObject);
        }
        room.RunSeconds(1.5);
        for (const int player : {0, 1}) EXPECT_NEAR(room.PlaceOf(player, thing).y, 0.1f, 0.3f) << player;
    }
}

TEST(FreeBuilding, AFriendOntoWhomSomethingIsPlacedStaysWhereHeStands) {
    for (const GameObjectType type : {Bus, Sofa}) {
        SCOPED_TRACE(std::string(NameOf(type)));
        BuildersRoom room(2);
        if (auto as = room.As(1); true) room.Own(1).MoveTo({0, 0.05f, 15});
        room.RunSeconds(1);
        const Vector3 stood = room.Own(1).transform.Position();
        if (auto as = room.As(0); true)
            GameObjectManager::Instance()->SpawnNewObjectInRealtimeNetwork(type, {-0.3f, 0, 15}, {}, true, false, "");
        room.RunSeconds(1);
        EXPECT_LT(Vector3::Distance(room.Own(1).transform.Position(), stood), 0.1f);
    }
}

// Things also come to rest on the device that controls them, though there the shell of each thing moves with it.
TEST(FreeBuilding, FridgesAndDumpstersComeToRest) {
    BuildersRoom room(2);
    std::vector<int> things;
    for (int i = 0; i < 12; ++i) {
        auto as = room.As(0);
        const Vector3 place(float(i % 6) * 4.3f - 24, 0.1f, float(i / 6) * 4.7f + 13);
        auto* shell = GameObjectManager::Instance()->SpawnNewObjectInRealtimeNetwork(
            i % 2 ? Fridge : Dumptser, place, Quaternion::Euler(0, float(i) * 30, 0), false, false, "");
        things.push_back(ViewOf(shell->gameObject)->Id());
    }
    room.RunSeconds(5);
    for (const int thing : things) EXPECT_TRUE(room.Thing(0, thing)->rb->IsSleeping()) << thing;
}

TEST(FreeBuilding, FurnitureGivesWayToWhoeverHasPlacedItAndWalksAgainstIt) {
    BuildersRoom room(2);
    const int chair = room.Place(0, ShopChair, {0, 0, 4});
    const auto walkAgainstIt = [&](int player) {
        const Vector3 before = room.PlaceOf(player, chair);
        if (auto as = room.As(player); true) {
            room.Own(player).MoveTo(before + Vector3(0, 0.1f, -1.5f));
            room.Own(player).LookAlong(Quaternion::Identity);
            Input().Press(Key::W);
        }
        room.RunSeconds(1);
        if (auto as = room.As(player); true) Input().Release(Key::W);
        room.RunSeconds(1);
        return Vector3::Distance(room.PlaceOf(1 - player, chair), before);
    };
    EXPECT_LT(walkAgainstIt(1), 0.1f) << "a friend has placed it";
    EXPECT_GT(walkAgainstIt(0), 0.5f);
}

TEST(FreeBuilding, RubbleGivesWayToWhoeverWalksAgainstIt) {
    BuildersRoom room(1);
    const int car = room.Place(0, WhiteCar, {0, 0, 12});
    auto as = room.As(0);
    room.Thing(0, car)->GetComponentInChildren<IVehicle>()->DestroyMe();
    room.RunSeconds(4);
    std::vector<Body*> rubble = FindComponents<Body>();
    std::erase_if(rubble, [](const Body* part) { return part->gameObject.Layer() != Layer::Garbage; });
    ASSERT_FALSE(rubble.empty());
    const auto topOf = [](const Body* part) { return part->GetComponentInChildren<Collider>()->GetBounds().Max().y; };
    const Body& part = **std::ranges::max_element(rubble, {}, topOf);
    const Vector3 place = part.WorldCenterOfMass();
    room.Own(0).MoveTo(place.WithY(0.1f) - Vector3(0, 0, 3));
    room.Own(0).LookAlong(Quaternion::Identity);
    Input().Press(Key::W);
    room.RunSeconds(1);
    EXPECT_GT(Vector3::Distance(part.WorldCenterOfMass(), place), 0.5f);
}

TEST(FreeBuilding, PeopleThrownWithThePushGunKnockOverAlliesAndEnemies) {
    for (const GameObjectType type : {CameraMan, Stallker}) {
        BuildersRoom room(1);
        const int stands = room.Place(0, type, {0, 0, 8}), thrown = room.Place(0, CameraMan, {0, 0, 4});
        room.Take(0, HandTool::PushGun);
        room.LookAt(0, {0, 1, 4});
        room.Hold(0, true);
        room.LookAt(0, {0, 1.8f, 8});
        room.RunSeconds(0.7);
        ASSERT_TRUE(room.Thing(0, thrown)->holded);
        room.Hold(0, false);
        room.RunSeconds(1);
        EXPECT_TRUE(room.Thing(0, stands)->qelRagdoll->IsRagdolled()) << NameOf(type);
    }
}

TEST(FreeBuilding, RocketsThrowPeopleWhicheverPlayerHasPlacedThem) {
    for (const int owner : {0, 1}) {
        BuildersRoom room(2);
        const int man = room.Place(owner, Stallker, {0, 0, 9});
        {
            auto as = room.As(0);
            room.Own(0).ChangeWeapon(7);  // the rocket launcher
        }
        room.RunSeconds(1);
        const float healthy = room.Thing(0, man)->combatActor->health->currentHp;
        room.LookAt(0, {0, 0.7f, 9});
        room.Fire(0);
        room.RunSeconds(1);
        for (const int player : {0, 1}) {
            EXPECT_TRUE(room.Thing(player, man)->qelRagdoll->IsRagdolled()) << owner << player;
            EXPECT_EQ(healthy - room.Thing(player, man)->combatActor->health->currentHp, 60) << owner << player;
        }
    }
}

TEST(FreeBuilding, ThrownThingsHitAFriendsFightersAsHardAsOnesOwn) {
    const auto throwAt = [](int owner, GameMode mode) {
        BuildersRoom room(2, mode);
        const int man = room.Place(owner, TitanSpeakerMan, {0, 0, 12}), chair = room.Place(0, Chair, {0, 0, 6});
        {
            auto as = room.As(owner);
            CustomGameplayTools::InvokeActionForAllGameTypes(&CombatActorBase::Activate,
                                                             room.Thing(owner, man)->combatActor.Get());
        }
        room.RunSeconds(0.3);
        const Vector3 before = room.PlaceOf(owner, man);
        {
            auto as = room.As(0);
            InteractableGravyObject& thrown = *room.Thing(0, chair);
            thrown.transform.SetPosition({0, 1.5f, 7});
            thrown.Throw();
            thrown.slung = true;
            thrown.SetRbVelocity({0, 2, 18});
        }
        float flies = 0;
        for (int i = 0; i < 120; ++i) {
            room.Step();
            flies = std::max(flies, Vector3::Distance(room.PlaceOf(1, man), before));
        }
        EXPECT_TRUE(mode == GameMode::KelvaryMod || room.Thing(owner, man)->IsMine()) << "taken from his player";
        return flies;
    };
    const float own = throwAt(0, GameMode::KelvaryMod);
    EXPECT_GT(own, 1);
    EXPECT_GT(throwAt(1, GameMode::KelvaryMod), 0.7f * own);
    EXPECT_LT(throwAt(1, GameMode::BuildBattle), 0.7f * own) << "where players keep to their own things";
}

TEST(FreeBuilding, WhoDiesOfABombIsThrownWhicheverPlayerHasPlacedHim) {
    for (const int owner : {0, 1}) {
        BuildersRoom room(2);
        const int man = room.Place(owner, CameraMan, {0, 0, 9}), bomb = room.Place(0, Mine, {2, 0, 9});
        const Vector3 before = room.PlaceOf(0, man);
        {
            auto as = room.As(0);
            room.Thing(0, bomb)->GetComponent<Bomb>()->GoOff(Vector3::Up);
        }
        room.RunSeconds(3);
        for (const int player : {0, 1}) {
            EXPECT_TRUE(room.Thing(player, man)->combatActor->dead) << owner << player;
            EXPECT_GT(Vector3::Distance(room.PlaceOf(player, man), before), 3) << owner << player;
        }
    }
}

TEST(FreeBuilding, SteeredMissilesThrowPeopleWhicheverPlayerHasPlacedThem) {
    for (const GameObjectType kind : {TitanSpeakerMan, CameraMan})  // the second one dies of it
        for (const int owner : {0, 1}) {
            BuildersRoom room(2);
            const int man = room.Place(owner, kind, {0, 0, 9});
            const Vector3 before = room.PlaceOf(owner, man);
            room.Take(0, HandTool::Stinger);
            room.LookAt(0, {0, 1, 9});
            room.Fire(0);
            room.RunSeconds(3);
            for (const int player : {0, 1})
                EXPECT_GT(Vector3::Distance(room.PlaceOf(player, man), before), 0.8f)
                    << NameOf(kind) << " of " << owner << " seen by " << player;
        }
}

TEST(FreeBuilding, WhatIsCarriedFallsWhenItsPlayerTakesAnotherToolOrDies) {
    using enum HandTool;
    constexpr HandTool dies = None;
    for (const auto& [carries, then] :
         {std::pair(GravityGun, PushGun), {PushGun, GravityGun}, {PushGun, Firearm}, {PushGun, dies}}) {
        SCOPED_TRACE(std::to_string(int(carries)) + ", then " + std::to_string(int(then)));
        BuildersRoom room(2);
        const int fridge = room.Place(0, Fridge, {0, 0, 6});
        room.Take(0, carries);
        room.LookAt(0, {0, 0.8f, 6});
        room.Hold(0, true);
        room.LookAt(0, {0, 5, 6});
        room.RunSeconds(1);
        ASSERT_GT(room.PlaceOf(0, fridge).y, 1.5f);
        if (then == dies) {
            auto as = room.As(0);
            room.Own(0).TakeHit({.amount = 1000, .countedBy = Hit::Device::Victim});
        } else {
            room.Take(0, then);
        }
        room.RunSeconds(3);
        EXPECT_LT(room.PlaceOf(0, fridge).y, 1);
        EXPECT_FALSE(room.Thing(1, fridge)->holded);
    }
}

TEST(FreeBuilding, ThePushGunHasNoFireButtonAlsoWhenItIsTakenAgain) {
    BuildersRoom room(1);
    for (const HandTool tool : {HandTool::PushGun, HandTool::Firearm, HandTool::PushGun, HandTool::GravityGun}) {
        room.Take(0, tool);
        auto as = room.As(0);
        EXPECT_EQ(ShootButton::Instance()->gameObject.ActiveSelf(), tool != HandTool::PushGun) << int(tool);
    }
}

// The player grabs the second thing with another finger, or with the key while he holds the button.
TEST(FreeBuilding, WhoTakesAnotherThingLetsGoOfTheFirst) {
    BuildersRoom room(2);
    const int things[] = {room.Place(0, Fridge, {-4, 0, 7}), room.Place(0, CameraMan, {4, 0, 7})};
    for (const int thing : things) {
        room.LookAt(0, room.PlaceOf(0, thing) + Vector3::Up * 0.7f);
        room.Hold(0, true);
        room.RunSeconds(0.5);
        for (const int player : {0, 1})
            for (const int each : things) EXPECT_EQ(room.Thing(player, each)->holded, each == thing) << player;
    }
}

TEST(FreeBuilding, BalloonsCarrySomebodyOffForAllUntilTheirPlayerLeaves) {
    BuildersRoom room(3);
    const int man = room.Place(0, CameraMan, {3, 0, 6});
    ASSERT_NE(man, 0);
    room.Take(1, HandTool::BalloonGun);
    for (int balloons = 0; balloons < 4; ++balloons) {
        room.LookAt(1, room.PlaceOf(1, man) + Vector3::Up * 0.2f);
        room.Fire(1);
        room.RunSeconds(0.6);
    }
    room.RunSeconds(2);
    const float height = room.PlaceOf(1, man).y;
    EXPECT_GT(height, 2);
    for (const int player : {0, 2}) {
        EXPECT_NEAR(room.PlaceOf(player, man).y, height, 1.5f) << player;
        EXPECT_EQ(room.Thing(player, man)->baloons.size(), room.Thing(1, man)->baloons.size()) << player;
    }
    {
        auto as = room.As(1);
        Realtime().LeaveRoom();
    }
    room.RunSeconds(8);
    for (const int player : {0, 2}) {
        EXPECT_LT(room.PlaceOf(player, man).y, 1.2f) << player;
        EXPECT_TRUE(room.Thing(player, man)->baloons.empty()) << player;
    }
}

TEST(FreeBuilding, BalloonsAreTiedAsQuicklyInSlowMotion) {
    for (const bool slow : {false, true}) {
        BuildersRoom room(1);
        const int man = room.Place(0, CameraMan, {3, 0, 6});
        room.Take(0, HandTool::BalloonGun);
        if (auto as = room.As(0); slow) {
            Time().SetScale(0.1f);
            Time().SetPhysicsStep(0.002f);
        }
        for (const float pause : {0.1f, 0.4f, 0.0f}) {  // the second shot comes too early
            room.LookAt(0, room.PlaceOf(0, man) + Vector3::Up);
            room.Fire(0);
            room.RunSeconds(pause);
        }
        EXPECT_EQ(room.Thing(0, man)->baloons.size(), 2u) << slow;
    }
}

TEST(FreeBuilding, BalloonsOnAFriendsMonsterGoWhenTheirPlayerClearsTheMap) {
    BuildersRoom room(2);
    const int monster = room.Place(0, Chica, {0, 0, 6});
    room.Take(1, HandTool::BalloonGun);
    room.LookAt(1, room.PlaceOf(1, monster) + Vector3::Up);
    room.Fire(1);
    room.RunSeconds(1);
    ASSERT_EQ(room.Thing(0, monster)->baloons.size(), 1u);
    {
        auto as = room.As(1);
        FindComponent<EraseMapButton>(true)->Click();
    }
    room.RunSeconds(2);
    for (const int player : {0, 1}) EXPECT_TRUE(room.Thing(player, monster)->baloons.empty()) << player;
}

TEST(FreeBuilding, BalloonsAlsoCarryCreaturesWithoutLimbs) {
    for (const GameObjectType type : {GToilet, ChooChooCharles}) {
        SCOPED_TRACE(NameOf(type));
        BuildersRoom room(2);
        const int creature = room.Place(0, type, {3, 0, 12});
        ASSERT_NE(creature, 0);
        const float height = room.Thing(1, creature)->height;
        room.Take(1, HandTool::BalloonGun);
        for (int balloons = 0; balloons <= int(height); ++balloons) {
            room.LookAt(1, room.PlaceOf(1, creature) + Vector3::Up * (height * 0.7f));
            room.Fire(1);
            room.RunSeconds(0.6);
        }
        room.RunSeconds(3);
        for (const int player : {0, 1}) EXPECT_GT(room.PlaceOf(player, creature).y, 2) << player;
    }
}

// The rail exists on the device of the player who has made it, so that device has to control what hangs on it.
TEST(FreeBuilding, ADriverTakesAFriendsFighterAlongOnARail) {
    BuildersRoom room(2);
    const int things[] = {room.Place(0, WhiteCar, {3, 0, 12}), room.Place(1, CameraMan, {-1, 0, 9})};
    room.Take(0, HandTool::ToolGun);
    {
        auto as = room.As(0);
        room.Own(0).GetComponentInChildren<ToolGunOnline>(true)->SetSyringe(Syringe::Rail, nullptr);
    }
    for (const int thing : things) {
        room.LookAt(0, room.PlaceOf(0, thing) + Vector3::Up * 0.7f);
        room.Fire(0);
        room.RunSeconds(0.6);
    }
    const Vector3 car = room.PlaceOf(0, things[0]), man = room.PlaceOf(0, things[1]);
    {
        auto as = room.As(0);
        ViewController::Instance()->ActivateCar(*room.Thing(0, things[0])->GetComponent<IVehicle>());
        Input().Press(Key::W);
    }
    room.RunSeconds(4);
    EXPECT_GT(Vector3::Distance(room.PlaceOf(0, things[0]), car), 8);
    EXPECT_GT(Vector3::Distance(room.PlaceOf(1, things[1]), man), 8);
}

TEST(FreeBuilding, WhoeverHasOneEndOfARopeIsFreeWhenThePlayerTakesAnotherTool) {
    BuildersRoom room(1);
    const int man = room.Place(0, CameraMan, {0, 0, 9});
    room.Take(0, HandTool::ToolGun);
    auto as = room.As(0);
    room.Own(0).GetComponentInChildren<ToolGunOnline>(true)->SetSyringe(Syringe::Rope, nullptr);
    room.LookAt(0, room.PlaceOf(0, man) + Vector3::Up * 0.7f);
    room.Fire(0);
    ASSERT_TRUE(room.Thing(0, man)->combatActor->roped);
    room.Take(0, HandTool::GravityGun);
    EXPECT_FALSE(room.Thing(0, man)->combatActor->roped);
}

// A device that lets go of a character measures its speed from then on. Measured from a wrong place, it would seem to
// fall, and its limbs would fly apart.
TEST(FreeBuilding, AFighterStandsStillWhenAFriendTakesItOver) {
    BuildersRoom room(2);
    const int man = room.Place(1, CameraMan, {-10, 0, 9});
    room.RunSeconds(1);
    {
        auto as = room.As(0);
        room.Thing(0, man)->TakeOver(false);
    }
    float fastest = 0;
    for (int frame = 0; frame < 30; ++frame) {
        room.RunSeconds(1.0 / 30);
        auto as = room.As(1);
        fastest = std::max(fastest, room.Thing(1, man)->combatActor->CharacterVelocity().Length());
    }
    auto as = room.As(1);
    EXPECT_FALSE(room.Thing(1, man)->IsMine());
    EXPECT_LT(fastest, 1);
}

// Players may try every tool on every thing: the room goes on.
TEST(FreeBuilding, EveryToolWorksOnThingsCarsAndPeople) {
    using enum HandTool;
    BuildersRoom room(2);
    const int things[] = {room.Place(0, Fridge, {-3, 0, 8}), room.Place(0, WhiteCar, {4, 0, 12}),
                          room.Place(0, CameraMan, {0, 0, 7})};
    for (const HandTool tool : {ToolGun, BalloonGun, WaterGun, FlameThrower, PortalGun, SprayPaint, Stinger, PushGun,
                                OrbitalStrike, GravityGun}) {
        SCOPED_TRACE(engine::NameOf(tool));
        room.Take(0, tool);
        EXPECT_EQ(room.Own(0).InHand(), tool);
        for (const int thing : things) {
            if (!room.Thing(0, thing)) continue;
            room.LookAt(0, room.PlaceOf(0, thing) + Vector3::Up * 0.7f);
            room.Fire(0);
            room.RunSeconds(0.6);
        }
        room.RunSeconds(1);
        for (const int thing : things) EXPECT_EQ(!room.Thing(0, thing), !room.Thing(1, thing));
    }
}

TEST(FreeBuilding, AFriendWhoSpraysRaisesHisArmOnce) {
    BuildersRoom room(2);
    for (const HandTool tool : {HandTool::WaterGun, HandTool::FlameThrower, HandTool::SprayPaint}) {
        SCOPED_TRACE(engine::NameOf(tool));
        room.Take(0, tool);
        room.Press(0, true);
        const auto isArmMoving = [&] {
            auto as = room.As(1);
            return room.Seen(0, 1).GetComponentInChildren<Animator>()->CurrentState(1).Is("PistolFire");
        };
        EXPECT_TRUE(room.RunUntil(isArmMoving, 1));
        EXPECT_TRUE(room.RunUntil([&] { return !isArmMoving(); }, 1));
        room.Press(0, false);
    }
}

TEST(FreeBuilding, AFriendHearsEachToolAndSeesTheBlastsOfTheOther) {
    using enum HandTool;
    BuildersRoom room(2);
    const int target = room.Place(0, Fridge, {0, 0, 7});
    const auto aim = [&](HandTool tool) {
        room.Take(0, tool);
        room.LookAt(0, room.PlaceOf(0, target) + Vector3::Up * 0.7f);
        room.Press(0, true);
    };
    for (const HandTool tool : {Firearm, Melee, ToolGun, WaterGun, FlameThrower, PortalGun, SprayPaint, Other}) {
        aim(tool);
        const auto isHeard = [&] {
            auto as = room.As(1);
            const auto* gun = room.Seen(0, 1).GetComponent<TarnwickOnline::bl_PlayerNetwork>()->CurrenGun();
            const auto sounds = gun ? gun->GetComponentsInChildren<AudioSource>() : std::vector<AudioSource*>();
            return std::ranges::any_of(sounds, [](const AudioSource* each) { return each->IsPlaying(); });
        };
        EXPECT_TRUE(room.RunUntil(isHeard, 1)) << engine::NameOf(tool);
        room.Press(0, false);
        EXPECT_TRUE(room.RunUntil([&] { return !isHeard(); }, 5)) << engine::NameOf(tool);
    }
    for (const HandTool tool : {Stinger, OrbitalStrike}) {
        SCOPED_TRACE(engine::NameOf(tool));
        const auto blast = [&](int player) -> std::optional<Vector3> {
            auto as = room.As(player);
            for (const auto* each : FindComponents<ParticleSystem>())
                if (each->Name().starts_with("Blast") && each->IsPlaying()) return each->transform.Position();
            return {};
        };
        ASSERT_TRUE(room.RunUntil([&] { return !blast(0) && !blast(1); }, 15));
        aim(tool);
        room.RunSeconds(0.1);
        room.Press(0, false);
        ASSERT_TRUE(room.RunUntil([&] { return blast(0) && blast(1); }, 15));
        EXPECT_LT(Vector3::Distance(*blast(0), *blast(1)), 2);
    }
}

TEST(FreeBuilding, FightersAreHeardByAll) {
    for (const GameObjectType type : {CameraMan, PowerRangerBlue, Axeman}) {
        SCOPED_TRACE(engine::NameOf(type));
        BuildersRoom room(2);
        const int fighter = room.Place(0, type, {1, 0, 6}), victim = room.Place(0, SuperMan, {1, 0, 14});
        ASSERT_TRUE(fighter && victim);
        room.RunUntil([&] { return room.Thing(1, fighter) && room.Thing(1, victim); });
        const auto actor = [&](int player) {
            return room.Thing(player, fighter)->GetComponentInParent<CombatActorBase>();
        };
        for (const int player : {0, 1}) {
            auto as = room.As(player);
            actor(player)->targets.ChangeTypeOfActor(TypeOfActor::Monsters);
        }
        {
            auto as = room.As(0);
            CustomGameplayTools::InvokeActionForAllGameTypes("Activate", actor(0), {}, Target::All);
        }
        std::set<std::string> heard[2];
        room.RunUntil(
            [&] {
                for (const int player : {0, 1}) {
                    auto as = room.As(player);
                    for (const auto* each : actor(player)->GetComponentsInChildren<AudioSource>())
                        if (each->IsPlaying()) heard[player].insert(each->transform.Parent()->Name() + each->Name());
                }
                return false;
            },
            6);
        EXPECT_EQ(heard[0], heard[1]);
        EXPECT_GT(heard[1].size(), 1u);
    }
}

// Each seat that is glued to the platform car carries a friend, also one who came after the car was built.
TEST(FreeBuilding, FriendsRideOnTheCarThatOneOfThemHasBuilt) {
    BuildersRoom room(2);
    const int car = room.Place(0, PlatformCar, {0, 0, 9});
    room.Take(1, HandTool::ToolGun);
    {
        auto as = room.As(1);
        room.Own(1).GetComponentInChildren<ToolGunOnline>(true)->SetSyringe(Syringe::Glue, nullptr);
    }
    for (const int seat : {room.Place(0, CarChair, {3, 0, 7}), room.Place(0, CarChair, {-3, 0, 7})})
        for (const int thing : {seat, car}) {
            room.LookAt(1, room.PlaceOf(1, thing) + Vector3::Up * 0.3f);
            room.Fire(1);
            room.RunSeconds(0.6);
        }
    const int late = room.ComeLate();
    room.RunSeconds(2);
    const auto vehicle = [&](int player) {
        auto as = room.As(player);
        return Realtime().FindView(car)->GetComponentInChildren<Trundor::CarController>(true);
    };
    for (const int player : {late, 0, 1}) {
        auto as = room.As(player);
        vehicle(player)->GetComponentInChildren<CarEnterTrigger>(true)->TryEnterCar();
        room.RunSeconds(0.5);
    }
    for (const int player : {0, 1, late}) {
        SCOPED_TRACE(player);
        const auto& seats = vehicle(player)->Seats->_seats;
        ASSERT_EQ(seats.size(), 3u);
        for (size_t i = 0; i < 3; ++i) {
            EXPECT_EQ(seats[i].PlayerId, room.Own(i == 0 ? late : int(i) - 1).ViewId());
            EXPECT_TRUE(seats[i].View->GetTransform().IsChildOf(vehicle(player)->transform));
        }
    }
}

TEST(FreeBuilding, WhomHisBombsAndMissilesKillAPlayerHasKilled) {
    BuildersRoom room(2);
    room.RunSeconds(3);  // until the players can be hurt
    const Vector3 far(0, 0.1f, 25);
    const auto kills = [&](int seenBy) {
        auto as = room.As(seenBy);
        return TarnwickOnline::bl_Extensions::GetKills(*Realtime().CurrentRoom()->Find(1));
    };
    for (const HandTool weapon : {HandTool::GravityGun, HandTool::Stinger, HandTool::OrbitalStrike}) {
        SCOPED_TRACE(int(weapon));
        {
            auto as = room.As(1);
            room.Own(1).MoveTo(far);
            room.Own(1).Health->SetHealth(30, true);
        }
        room.RunSeconds(0.5);
        const int before = kills(1);
        room.Take(0, weapon);
        if (weapon == HandTool::Stinger) {
            room.LookAt(0, far + Vector3::Up);
            room.Fire(0);
            room.RunSeconds(3);
        } else if (weapon == HandTool::OrbitalStrike) {
            auto as = room.As(0);
            Instantiate(*Resources().Load<GameObject>("Prefabs/Weapons/GrenadeOrbitalStrike"), far + Vector3::Up,
                        Quaternion::Euler(90, 0, 0));
            for (int i = 0; i < 40; ++i) {
                room.RunSeconds(0.2);
                auto victim = room.As(1);  // the victim's health comes back by itself meanwhile
                if (NetPlayer* player = NetPlayer::Instance()) player->Health->SetHealth(30, true);
            }
        } else {
            const int bomb = room.Place(0, GBU12, far + Vector3(2, 0, 0));
            auto as = room.As(0);
            room.Thing(0, bomb)->GetComponent<Bomb>()->GoOff(Vector3::Up);
            room.RunSeconds(1);
        }
        {
            auto as = room.As(1);
            ASSERT_FALSE(LocalPlayer::Instance()) << "he lives";
        }
        for (const int player : {0, 1}) EXPECT_EQ(kills(player), before + 1) << player;
        {
            auto as = room.As(1);
            LocalPlayer::OnRespawnAsked->Raise();
        }
        room.RunSeconds(4);
    }
}

// Only the shooter's device has the shot that does harm.
TEST(FreeBuilding, WhatAGuestHasFiredHurtsAlsoOnceHeIsDead) {
    for (const bool fromTheSky : {false, true}) {
        SCOPED_TRACE(fromTheSky ? "a strike from the sky" : "a launcher's grenade");
        BuildersRoom room(3);
        room.RunSeconds(3);  // until the players can be hurt
        const Vector3 far(0, 0.1f, 28);
        const int monster = room.Place(0, CameraMan, far);
        ASSERT_TRUE(monster);
        {
            auto as = room.As(2);
            room.Own(2).MoveTo(far + Vector3(2.5f, 0, 0));
        }
        {
            auto as = room.As(1);
            for (const auto& gun : room.Own(1).Weapons->AllGuns)
                if (gun && gun->WeaponType == TarnwickOnline::GunType::Launcher) room.Own(1).ChangeWeapon(gun->GunID);
        }
        room.RunSeconds(1);
        room.LookAt(1, far + Vector3::Up);
        const auto isHurt = [&] {
            const auto& health = *room.Thing(0, monster)->combatActor->health;
            return health.currentHp < health.maxHP && room.Own(2).Health->GetHealth() < 100;
        };
        if (fromTheSky) {
            auto as = room.As(1);
            Instantiate(*Resources().Load<GameObject>("Prefabs/Weapons/GrenadeOrbitalStrike"), far + Vector3(1, 1, -1),
                        Quaternion::Euler(90, 0, 0));
        } else {
            room.Press(1, true);
            room.Step();
        }
        {
            auto as = room.As(1);
            room.Own(1).Health->DoCustomDamage(1000, TarnwickOnline::DamageCause::Map);
        }
        ASSERT_TRUE(room.RunUntil(
            [&] {
                auto as = room.As(1);
                return !NetPlayer::Instance();
            },
            0.4));
        ASSERT_FALSE(isHurt()) << "it has gone off before";
        EXPECT_TRUE(room.RunUntil(isHurt, fromTheSky ? 12 : 3));
    }
}

TEST(FreeBuilding, WhatAFriendPlacesIsSeenAlsoByWhoHasNotDownloadedIt) {
    BuildersRoom room(2);
    {
        auto as = room.As(1);
        GameObject::Create("Downloads").AddComponent<DlcManager>([](DlcManager& offers) {
            offers.objects = {{"Siren", ChapterType::Enemies}};
        });
    }
    const int siren = room.Place(0, Siren, {0, 0, 9});
    ASSERT_TRUE(siren);
    EXPECT_TRUE(room.RunUntil([&] { return room.Thing(1, siren); }, 3));
}

TEST(FreeBuilding, FlyingMonstersAreGluedOntoPlatformsForAll) {
    BuildersRoom room(2);
    for (const auto& [platform, place] : {std::pair(PlatformCar, Vector3(-5, 0, 9)), {PlatformPlane, {5, 0, 9}}}) {
        const int vehicle = room.Place(0, platform, place);
        if (auto as = room.As(0); true) room.Thing(0, vehicle)->Freeze(true);  // flyers high above it would tip it over
        for (const auto type : {ToiletHelicopter, ToiletUfo, ToiletAstroDuchess, Ufo, Yanarbee, Crabplane}) {
            SCOPED_TRACE(std::string(engine::NameOf(platform)) + " " + std::string(engine::NameOf(type)));
            const int monster = room.Place(0, type, {0, 0, 6});
            ASSERT_TRUE(vehicle && monster);
            {
                auto as = room.As(1);
                GameObjectManager::ConnectPropsToPlatform(
                    *Realtime().FindView(vehicle)->GetComponentInChildren<IVehicle>(),
                    room.Thing(1, monster)->gameObject);
            }
            room.RunSeconds(0.5);
            for (const int player : {0, 1}) EXPECT_FALSE(room.Thing(player, monster)) << player;
        }
    }
}

TEST(FreeBuilding, APartIsTakenOffAFriendsCarForAll) {
    BuildersRoom room(3);
    const int car = room.Place(0, PlatformCar, {0, 0, 9});
    const int seat = room.Place(1, CarChair, {3, 0, 7}), sofa = room.Place(1, Sofa, {-3, 0, 7});
    for (const int part : {seat, sofa}) {
        auto as = room.As(1);
        GameObject& thing = room.Thing(1, part)->gameObject;
        thing.GetTransform().SetPosition({part == seat ? -1.0f : 1.0f, 1.5f, 9});
        GameObjectManager::ConnectPropsToPlatform(*Realtime().FindView(car)->GetComponentInChildren<IVehicle>(), thing);
    }
    room.RunSeconds(1);
    const auto seats = [&](int player) {
        auto as = room.As(player);
        return room.Thing(player, car)->GetComponent<IVehicle>()->Seats->_seats.size();
    };
    EXPECT_EQ(seats(0), 2u);
    {
        auto as = room.As(2);
        room.Own(2).GetComponentInChildren<ToolGunOnline>(true)->SetSyringe(Syringe::Remover, nullptr);
    }
    room.Take(2, HandTool::ToolGun);
    room.LookAt(2, {-1, 1.9f, 9});
    room.Fire(2);
    room.RunSeconds(1);
    const int late = room.ComeLate();
    room.RunSeconds(2);
    for (const int player : {0, 1, 2, late}) {
        SCOPED_TRACE(player);
        auto as = room.As(player);
        ASSERT_TRUE(room.Thing(player, car));
        EXPECT_EQ(room.Thing(player, car)->GetComponent<SaveObject>()->SaveData()->abstractNestedObjects.size(), 1u);
        EXPECT_EQ(room.Thing(player, car)->GetComponentsInChildren<GluedPart>().size(), 1u);
        EXPECT_FALSE(Realtime().FindView(seat));
        EXPECT_EQ(seats(player), 1u);
    }
}

TEST(FreeBuilding, FlamesOnAGluedPartLightTheCarForAll) {
    BuildersRoom room(2);
    const int car = room.Place(0, PlatformCar, {0, 0, 9}), chair = room.Place(1, Chair, {3, 0, 7});
    {
        auto as = room.As(1);
        InteractableGravyObject& seat = *room.Thing(1, chair);
        seat.GetComponent<BurnableObject>()->Burn(50);
        seat.transform.SetPosition({0, 1.5f, 9});
        GameObjectManager::ConnectPropsToPlatform(*room.Thing(1, car)->GetComponent<IVehicle>(), seat.gameObject);
    }
    room.RunSeconds(1);
    const auto part = [&](int player) { return room.Thing(player, car)->GetComponentInChildren<GluedPart>(); };
    for (const int player : {0, 1}) {
        auto as = room.As(player);
        ASSERT_TRUE(part(player));
        EXPECT_FALSE(part(player)->transform.Find("Fire")->gameObject.ActiveSelf()) << "the chair burned before";
        EXPECT_FALSE(room.Thing(player, car)->MyCarController->burned);
    }
    {
        auto as = room.As(1);
        Flammable::Above(*part(1)->GetComponentInChildren<Collider>())->Burn(50);
    }
    room.RunSeconds(3);
    for (const int player : {0, 1}) {
        auto as = room.As(player);
        EXPECT_TRUE(part(player));
        EXPECT_TRUE(room.Thing(player, car)->MyCarController->burned);
    }
}

TEST(FreeBuilding, WhatBurnsIsGoneInTimeAndLeavesAshesForAllAlsoIfAFriendTakesItMeanwhile) {
    BuildersRoom room(2);
    const int sofa = room.Place(0, Sofa, {3, 0, 6}), barrel = room.Place(0, Barrel, {-9, 0, 12});
    ASSERT_TRUE(sofa && barrel);
    for (const int thing : {sofa, barrel}) {
        auto as = room.As(0);
        Flammable::Above(*room.Thing(0, thing))->Burn(50);
    }
    room.RunSeconds(1);
    for (const int thing : {sofa, barrel}) {
        auto as = room.As(1);
        room.Thing(1, thing)->TakeOver(false);
    }
    room.RunSeconds(1.4);
    EXPECT_FALSE(room.Thing(0, barrel)) << "it should have exploded after two seconds";
    room.RunSeconds(2.4);
    for (const int player : {0, 1}) {
        EXPECT_FALSE(room.Thing(player, sofa)) << player;
        auto as = room.As(player);
        const GameObject* ashes = GameObject::Find("Ashes");
        ASSERT_TRUE(ashes) << player;
        EXPECT_GT(ashes->GetComponent<ParticleSystem>()->shapeSize.x, 1) << player;
    }
}

TEST(FreeBuilding, WhenTheOnlySeatOfAPlaneIsTakenOffItsFriendGetsOutAndTheNextPilotIsSeen) {
    BuildersRoom room(2);
    const int plane = room.Place(0, PlatformPlane, {0, 0, 9}), seat = room.Place(1, CarChair, {3, 0, 7});
    const auto vehicle = [&](int player) { return room.Thing(player, plane)->GetComponent<IVehicle>(); };
    {
        auto as = room.As(0);
        GameObjectManager::ConnectPropsToPlatform(*vehicle(0), room.Thing(0, seat)->gameObject);
    }
    room.RunSeconds(1);
    const auto board = [&](int player) {
        {
            auto as = room.As(player);
            ViewController::Instance()->ActivateCar(*vehicle(player));
        }
        room.RunSeconds(0.5);
    };
    const auto sits = [&](int player) {
        auto as = room.As(player);
        return ViewController::Instance()->IsLocalVehicleViewActive();
    };
    board(1);
    EXPECT_TRUE(sits(1));
    {
        auto as = room.As(0);
        vehicle(0)->TargetTransform().GetComponentInChildren<GluedPart>()->TakeOff();
    }
    room.RunSeconds(1);
    EXPECT_FALSE(sits(1));
    const int late = room.ComeLate();
    room.RunSeconds(2);
    board(0);
    for (const int player : {0, 1, late}) {
        SCOPED_TRACE(player);
        const auto& seats = vehicle(player)->Seats->_seats;
        ASSERT_EQ(seats.size(), 1u);
        EXPECT_EQ(seats[0].PlayerId, room.Own(0).ViewId());
        EXPECT_TRUE(seats[0].View && seats[0].View->ActiveInHierarchy());
    }
}

TEST(FreeBuilding, ARowOfDominoesFallsAlthoughFriendsHavePlacedThem) {
    BuildersRoom room(2);
    std::vector<int> row;
    for (int i = 0; i < 6; ++i) {
        row.push_back(room.Place(i / 2 % 2, GrandfatherClock, {0, 0, 4}));
        auto as = room.As(i / 2 % 2);
        room.Thing(i / 2 % 2, row.back())
            ->transform.SetPose({float(i) * 1.2f - 3, 0.01f, 9}, Quaternion::Euler(0, 90, 0));
    }
    room.RunSeconds(2);
    for (bool falls = false; !falls; room.Step()) {
        auto as = room.As(0);
        InteractableGravyObject& first = *room.Thing(0, row[0]);
        first.rb->SetAngularVelocity({0, 0, -1.5f});
        falls = first.transform.Up().y < 0.93f;
    }
    room.RunSeconds(7);
    for (const int player : {0, 1})
        for (const int clock : row) {
            auto as = room.As(player);
            EXPECT_LT(room.Thing(player, clock)->transform.Up().y, 0.7f) << player << " sees clock " << clock;
        }
}

// A player who joins late hears who sits where before the seats are built, as many other things come first.
TEST(FreeBuilding, ALatePlayerSeesWhoSitsInTheGluedSeatsOfAPlane) {
    BuildersRoom room(3);
    const int plane = room.Place(0, PlatformPlane, {0, 0, 9});
    const auto vehicle = [&](int player) { return room.Thing(player, plane)->GetComponent<IVehicle>(); };
    {
        auto as = room.As(1);
        for (int i = 0; i < 30; ++i)
            GameObjectManager::Instance()->SpawnNewObjectInRealtimeNetwork(
                Bus, {float(i % 6) * 5 - 15, 0, 25 + float(i / 6) * 15}, {}, false, false, "");
    }
    room.RunSeconds(2);
    for (const float side : {3.0f, -3.0f}) {
        const int seat = room.Place(1, CarChair, {side, 0, 7});
        auto as = room.As(1);
        GameObjectManager::ConnectPropsToPlatform(*vehicle(1), room.Thing(1, seat)->gameObject);
    }
    room.RunSeconds(1);
    const auto board = [&](std::vector<int> players, bool in = true) {
        for (const int player : players) {
            auto as = room.As(player);
            in ? ViewController::Instance()->ActivateCar(*vehicle(player))
               : ViewController::Instance()->ActivateCharacter(false);
        }
        room.RunSeconds(0.5);
    };
    board({2});
    board({1});
    board({2}, false);
    board({0, 2});  // only one of them gets the free seat
    const int late = room.ComeLate();
    room.RunSeconds(4);
    for (const int player : {0, late}) {
        SCOPED_TRACE(player);
        const auto& seats = vehicle(player)->Seats->_seats;
        ASSERT_EQ(seats.size(), 2u);
        EXPECT_EQ(seats[0].PlayerId, room.Own(0).ViewId());
        EXPECT_EQ(seats[1].PlayerId, room.Own(1).ViewId());
        for (const auto& seat : seats) EXPECT_TRUE(seat.View && seat.View->ActiveInHierarchy());
        EXPECT_EQ(vehicle(player)->playerModel.Get(), seats[0].View.Get()) << "the next pilot would be seen twice";
    }
}

TEST(FreeBuilding, TheToolGunBeginsWithWhatEveryRoomAllowsAndTellsOfATarget) {
    BuildersRoom room(1);
    const int fridge = room.Place(0, Fridge, {0, 0, 6});
    room.Take(0, HandTool::ToolGun);
    const auto shows = [&](Vector3 place) {
        room.LookAt(0, place);
        auto as = room.As(0);
        const auto* crosshair = FindComponent<ToolGunCrosshair>();
        return crosshair && crosshair->Holder->color == crosshair->AvailableTarget;
    };
    EXPECT_FALSE(shows({-6, 0, 3}));
    EXPECT_TRUE(shows(room.PlaceOf(0, fridge) + Vector3::Up * 0.7f));
    room.Fire(0);
    EXPECT_NEAR(room.Thing(0, fridge)->transform.LocalScale().x, 1.1f, 0.01f);
    auto as = room.As(0);
    EXPECT_TRUE(FindComponent<ToolGunOnline>()->sign->sprite);
}

TEST(FreeBuilding, ShipsArePlacedOnlyWhereNoWallIsInTheirWay) {
    BuildersRoom room(1);
    auto as = room.As(0);
    GameObjectManager::Instance()->SetCurrentGO({.roomVehicle = "SpaceShip_1"});
    GameObject& wall = GameObject::Create("Wall");
    wall.SetLayer(Layer::Wall);
    wall.GetTransform().SetPosition({0, 0, 13});
    wall.AddComponent<BoxCollider>().SetSize({30, 8, 0.5f});
    for (const size_t ships : {0, 1}) {
        room.LookAt(0, {0, 0, 12});
        room.Fire(0);
        room.RunSeconds(1);
        EXPECT_EQ(FindComponents<TarnwickOnline::StartShip_Vehicle>(true).size(), ships);
        wall.SetActive(false);
    }
}

}  // namespace
}  // namespace game
