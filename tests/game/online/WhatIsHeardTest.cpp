#include <gtest/gtest.h>

#include "engine/audio/SoundMaker.h"
#include "game/online/BuildersRoom.h"
#include "online/play/SeenMissile.h"
#include "online/session/bl_Footstep.h"
#include "online/session/bl_GunManager.h"
#include "online/session/bl_PlayerReferences.h"

namespace game {
namespace {

using namespace TarnwickOnline;

TEST(Heard, StepsSoundLikeTheGround) {
    BuildersRoom room(1);
    auto as = room.As(0);
    auto& steps = *room.Own(0).GetComponentInChildren<bl_Footstep>(true);
    GameObject& floor = GameObject::Create("Floor");
    floor.GetTransform().SetPosition(room.Own(0).transform.Position() + Vector3::Down * 0.05f);
    floor.AddComponent<BoxCollider>().SetSize({4, 0.2f, 4});
    const auto isOneOf = [&](std::string_view kind) {
        for (unsigned seed = 0; seed < 4; ++seed)
            if (steps.source->clip == MakeSound(kind, seed)) return true;
        return false;
    };
    const std::pair<const char*, const char*> grounds[] = {{"Concrete", "step.stone"}, {"Wood", "step.wood"},
                                                           {"Dirt", "step.grass"},     {"Train", "step.metal"},
                                                           {"Water", "step.water"},    {"", "step.wood"}};
    for (const auto& [tag, sound] : grounds) {
        floor.SetTag(tag);
        steps.Walk(10);
        EXPECT_TRUE(isOneOf(sound)) << tag;
        EXPECT_TRUE(steps.source->IsPlaying()) << tag;
    }
    floor.SetTag("Concrete");
    steps.Climb(10);
    EXPECT_TRUE(isOneOf("step.wood")) << "on a ladder";
}

TEST(Heard, EachWeaponThatComesIntoTheHandAndAMissileForAll) {
    BuildersRoom room(2);
    const auto hand = [&](HandTool tool) {
        auto as = room.As(0);
        auto& guns = *room.Own(0).GetComponent<bl_GunManager>();
        room.Own(0).Take(tool);
        return room.RunUntil(
            [&] {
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
                for (const auto* missile : FindComponents<SeenMissile>())
                    heard[player] |= missile->GetComponent<AudioSource>()->IsPlaying();
            }
            return heard[0] && heard[1];
        },
        1.5);
    EXPECT_TRUE(heard[0]);
    EXPECT_TRUE(heard[1]);
}

TEST(Heard, AShotAtACarIsMetalForAll) {
    BuildersRoom room(2);
    const int car = room.Place(0, GameObjectType::WhiteCar, {0, 0, 9});
    room.Take(0, HandTool::Firearm);
    room.LookAt(0, room.PlaceOf(0, car) + Vector3::Up * 0.6f);
    room.Fire(0);
    const AudioClipRef metal = MakeSound("thud.metal", 3);
    for (const int player : {0, 1}) {
        auto as = room.As(player);
        const auto noises = FindComponents<AudioSource>();
        EXPECT_TRUE(std::ranges::any_of(noises, [&](const AudioSource* each) {
            return each->Name().starts_with("Hole") && each->clip == metal;
        })) << player;
    }
}

}  // namespace
}  // namespace game
