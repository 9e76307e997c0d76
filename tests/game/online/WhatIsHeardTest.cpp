/*
 * Checks what can be heard, and by whom, from the state of audio sources: a clip is compared with
 * one that MakeSound gives for a name and a seed, or a source is asked whether it plays. Where a
 * friend should hear it too, the check runs in both worlds, since a sound may reach its maker and
 * not the other. The bell and the beam gun need no players and get a bare TestWorld. As a sound
 * may start late or end soon, some tests poll with RunUntil instead of looking once.
 */
#include <gtest/gtest.h>

#include "engine/audio/SoundMaker.h"
#include "game/online/BuildersRoom.h"
#include "game/online/MapRoom.h"
#include "game/world/OpenMap.h"
#include "online/play/SeenMissile.h"
#include "online/session/bl_Footstep.h"
#include "online/session/bl_GunManager.h"
#include "online/session/bl_PlayerReferences.h"
#include "online/vehicles/guns/BeamWeaponUnit.h"
#include "vehicles/CarController.h"
#include "vehicles/effects/CarSFX.h"

namespace game {
namespace {

using namespace TarnwickOnline;

TEST(Heard, StepsSoundLikeTheGround) {
    BuildersRoom room(1);
    auto as = room.As(0);
    auto& steps = *room.Own(0).GetComponentInChildren<bl_Footstep>(true);
    GameObject& floor = GameObject::Create("Floor");
    // The box is 0.2 high with its centre 0.05 below the feet, so its top is 0.05 above them and
    // covers the room's own ground. Its tag then decides the sound.
    floor.GetTransform().SetPosition(room.Own(0).transform.Position() + Vector3::Down * 0.05f);
    floor.AddComponent<BoxCollider>().SetSize({4, 0.2f, 4});
    // A step may use one of several variants, so seeds 0 to 3 are tried. This needs MakeSound to
    // give an equal clip for equal arguments.
    const auto isOneOf = [&](std::string_view kind) {
        for (unsigned seed = 0; seed < 4; ++seed)
            if (steps.source->clip == MakeSound(kind, seed)) return true;
        return false;
    };
    const std::pair<const char*, const char*> grounds[] = {
        {"Concrete", "step.stone"}, {"Wood", "step.wood"},   {"Dirt", "step.grass"}, {"Train", "step.metal"},
        {"Ship", "step.metal"},     {"Water", "step.water"}, {"", "step.wood"}};
    for (const auto& [tag, sound] : grounds) {
        floor.SetTag(tag);
        steps.Walk(10);
        EXPECT_TRUE(isOneOf(sound)) << tag;
        EXPECT_TRUE(steps.source->IsPlaying()) << tag;
    }
    // Walking here would sound of stone, so wood shows that climbing ignores the ground.
    floor.SetTag("Concrete");
    steps.Climb(10);
    EXPECT_TRUE(isOneOf("step.wood")) << "on a ladder";
}

TEST(Heard, EachMapsFloorIsOfWhatItLooksLike) {
    const std::pair<const char*, const char*> floors[] = {
        {"SoccerPlay", "step.grass"}, {"Galaxy_Online", "step.metal"}, {"SquidGame", "step.wood"}};
    for (const auto& [map, sound] : floors) {
        MapRoom room(map, 1);
        const Transform& feet = room.Own(0).transform;
        auto as = room.As(0);
        EXPECT_EQ(bl_Footstep::SoundBelow(feet), sound) << map;
    }
}

TEST(Heard, EachWeaponThatComesIntoTheHandAndAMissileForAll) {
    BuildersRoom room(2);
    const auto hand = [&](HandTool tool) {
        auto as = room.As(0);
        auto& guns = *room.Own(0).GetComponent<bl_GunManager>();
        room.Own(0).Take(tool);
        return room.RunUntil(
            [&] {
                // CurrentGun is read afresh at each poll, since it changes when the new tool comes
                // into the hand.
                const auto* sound = guns.CurrentGun->GetComponent<AudioSource>();
                return guns.CurrentGun->gameObject.ActiveInHierarchy() && sound->IsPlaying();
            },
            1.5);
    };
    EXPECT_TRUE(hand(HandTool::ToolGun));
    room.RunSeconds(1);
    EXPECT_TRUE(hand(HandTool::GravityGun));

    room.Take(0, HandTool::Stinger);
    room.LookAt(0, {0, 30, 60});
    room.Press(0, true);
    bool heard[2] = {};
    room.RunUntil(
        [&] {
            for (const int player : {0, 1}) {
                auto as = room.As(player);
                // The results add up over the polls with |=, because the two worlds may play the
                // sound at different moments. The two checks at the end then say who missed it.
                for (const auto* missile : FindComponents<SeenMissile>())
                    heard[player] |= missile->GetComponent<AudioSource>()->IsPlaying();
            }
            return heard[0] && heard[1];
        },
        1.5);
    EXPECT_TRUE(heard[0]);
    EXPECT_TRUE(heard[1]);
}

TEST(Heard, AShotAtACarIsMetalForAllAndOneAtAHorseNot) {
    BuildersRoom room(2);
    const int car = room.Place(0, GameObjectType::WhiteCar, {0, 0, 9}), horse = 7500;
    for (const int player : {0, 1}) {
        auto as = room.As(player);
        const Pose pose{{8, 0.1f, 9}, {}};
        // The horse is made by hand in both worlds under one view id, so that FindView(horse)
        // finds it for both players.
        Instantiate(*Resources().Load<GameObject>("Prefabs/Vehicles/Horse"), nullptr, &pose,
                    [](GameObject& made) { made.GetComponent<NetworkView>()->SetId(horse); });
    }
    room.RunSeconds(1);
    room.Take(0, HandTool::Firearm);
    const AudioClipRef metal = MakeSound("thud.metal", 3);
    for (const int target : {car, horse}) {
        SCOPED_TRACE(target == car ? "car" : "horse");
        Bounds body;
        {
            auto as = room.As(0);
            for (const Collider* solid : Realtime().FindView(target)->GetComponentsInChildren<Collider>())
                if (!solid->IsTrigger()) body = solid->GetBounds();
        }
        room.LookAt(0, body.center);
        room.Fire(0);
        for (const int player : {0, 1}) {
            auto as = room.As(player);
            int holes = 0, ofMetal = 0;
            for (const AudioSource* noise : Realtime().FindView(target)->GetComponentsInChildren<AudioSource>()) {
                holes += noise->Name().starts_with("Hole");
                ofMetal += noise->Name().starts_with("Hole") && noise->clip == metal;
            }
            // Without this check, a shot that missed the horse would pass as well, with 0 metal
            // holes of 0.
            EXPECT_GT(holes, 0) << player;
            EXPECT_EQ(ofMetal, target == car ? holes : 0) << player;
        }
    }
}

TEST(Heard, TheTurboOfAPoliceCarForFriendsToo) {
    BuildersRoom room(2);
    const int view = room.Place(0, GameObjectType::PoliceCar, {0, 0, 9});
    // Looks the car up on each call, as each world has its own copy under the same view id. Call
    // it while a player's world is selected.
    const auto car = [&] { return Realtime().FindView(view)->GetComponentInChildren<Trundor::CarController>(true); };
    struct Driver : Component, Trundor::ICarControl {};
    for (const int player : {0, 1}) {
        auto as = room.As(player);
        if (player == 0) {
            // Just player 0's car gets a driver who accelerates. The friend's car is told that a
            // player is in it, no more, so its turbo has to follow from what reaches his world.
            auto& driver = GameObject::Create("Driver").AddComponent<Driver>();
            driver.Acceleration = 1;
            car()->CarControl = Ref<Trundor::ICarControl>(driver);
        }
        car()->SetPlayerIn(true);
    }
    room.RunSeconds(5);
    for (const int player : {0, 1}) {
        auto as = room.As(player);
        EXPECT_TRUE(car()->GetComponentInChildren<Trundor::CarSFX>()->TurboSource->IsPlaying()) << player;
    }
}

TEST(Heard, ABeamGunThatStartsAndStopsAndTheBellOfTheSchool) {
    TestWorld world;
    SetUpCollisionLayers();
    OpenMap("School");
    const GameObject* bell = GameObject::Find("Map/Bell/Bell");
    ASSERT_TRUE(bell);
    const auto rings = [&] {
        const auto* voice = bell->GetComponent<AudioSource>();
        return voice && voice->IsPlaying();
    };
    EXPECT_TRUE(world.RunUntil(rings, 10));

    GameObject& gun = Instantiate(*Resources().Load<GameObject>("Vehicles/MapTurret"), Vector3(0, 50, 0), {});
    world.RunSeconds(0.5);
    auto& beam = *gun.GetComponentInChildren<DraxumCOnline::Orvennic::BeamWeaponUnit>();
    EXPECT_FALSE(beam.beamStartedAudio->IsPlaying());
    beam.StartTriggering();
    world.RunFrames(2);
    EXPECT_TRUE(beam.beamStartedAudio->IsPlaying());
    world.RunSeconds(1);
    // Still silent here, so that the sound found after StopTriggering must come from it.
    EXPECT_FALSE(beam.beamStoppedAudio->IsPlaying());
    beam.StopTriggering();
    world.RunFrames(2);
    EXPECT_TRUE(beam.beamStoppedAudio->IsPlaying());
}

}  // namespace
}  // namespace game
