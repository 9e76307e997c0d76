#include <gtest/gtest.h>

#include "engine/input/Input.h"
#include "game/online/MapRoom.h"
#include "online/session/NetCore.h"
#include "online/session/NetPlayer.h"
#include "online/session/PropertiesKeys.h"
#include "online/session/bl_EventHandler.h"
#include "online/session/bl_FirstPersonController.h"
#include "online/session/bl_Footstep.h"
#include "online/session/bl_PlayerAnimationsBase.h"
#include "online/session/bl_PlayerHealthManager.h"
#include "online/session/bl_PlayerReferences.h"
#include "online/session/bl_RealtimeNetwork.h"
#include "online/session/hud/bl_InputInteractionIndicator.h"
#include "online/session/hud/bl_ScopeUI.h"
#include "online/session/level/Supplies.h"
#include "online/session/level/bl_BasicDoor.h"
#include "online/session/level/bl_DeathZone.h"
#include "online/session/level/bl_JumpPlatform.h"
#include "online/session/level/bl_Ladder.h"
#include "player/ShootButton.h"

namespace game {
namespace {

using namespace TarnwickOnline;
using Keys = PropertiesKeys;

// Players in the grand hotel.
class Hotel : public MapRoom {
public:
    explicit Hotel(int players) : MapRoom("Hotel", players) {}
};

TEST(HotelInARoom, DoorsOpenForAllWhenAPlayerLooksAtThemAndPressesTheButton) {
    using State = bl_BasicDoor::State;
    Hotel room(2);
    const Vector3 corridor{9, 4, 0};
    bl_BasicDoor& door = room.First<bl_BasicDoor>(0, corridor);
    room.Go(0, door.transform.Position() + Vector3::Forward * 2);  // from afar the inside of the house is hidden
    room.RunSeconds(1);
    const Bounds leaf = [&] {
        auto as = room.As(0);
        return door.GetComponentInChildren<Collider>()->GetBounds();
    }();
    const Vector3 before = leaf.center + door.transform.Forward() * -1.4f;
    room.Go(0, before.WithY(leaf.center.y - 1));
    {
        auto as = room.As(0);
        NetPlayer::Instance()->LookAlong(Quaternion::LookRotation(leaf.center - before));
    }
    room.RunSeconds(0.3);
    {
        auto as = room.As(0);
        const auto prompt = bl_InputInteractionIndicator::Instance();
        ASSERT_TRUE(prompt->content->ActiveSelf());
        EXPECT_EQ(prompt->descriptionText->GetText(), "Open door");
        prompt->OnClick();
    }
    room.RunSeconds(1.5);
    const int late = room.ComeLate();
    for (int player : {0, 1, late}) {
        bl_BasicDoor& seen = room.First<bl_BasicDoor>(player, corridor);
        EXPECT_EQ(seen.DoorState(), State::OpenToOutside) << player;
        EXPECT_GT(Quaternion::Angle(seen.transform.LocalRotation(), Quaternion::Euler(0, seen.CloseRotation.y, 0)), 80);
    }
    // Ignored: opening a door from afar, a door that doesn't exist, and a list of all doors that the host hasn't sent.
    room.Say(1, Keys::DoorSystem, {{"cmd", 1}, {"id", 0}, {"state", 1}});
    room.Say(0, Keys::DoorSystem, {{"cmd", 1}, {"id", -5}, {"state", 1}});
    room.Say(1, Keys::DoorSystem, {{"cmd", 0}, {"data", "1|1|1|1|1|1|1|1|1|1|1|1|1|1|1|1|1|1|"}});
    auto as = room.As(0);
    EXPECT_EQ(std::ranges::count(FindComponents<bl_BasicDoor>(true), State::Close, &bl_BasicDoor::DoorState),
              long(FindComponents<bl_BasicDoor>(true).size()) - 1);
}

TEST(HotelInARoom, DoorsSwingAwayFromThePlayerAndThePromptNamesTheNextPress) {
    Hotel room(1);
    auto as = room.As(0);
    bl_BasicDoor& door = room.First<bl_BasicDoor>(0, {9, 4, 0});
    room.Go(0, door.transform.Position() + Vector3::Forward * 2);
    room.RunSeconds(1);
    const auto leaf = [&] { return door.GetComponentInChildren<Collider>()->GetBounds(); };
    const auto look = [&](Vector3 way) {
        NetPlayer::Instance()->LookAlong(Quaternion::LookRotation(way.WithY(0)));
        room.RunSeconds(0.3);
    };
    const auto prompt = bl_InputInteractionIndicator::Instance();
    const Vector3 closed = leaf().center;
    for (const float side : {-1.0f, 1.0f}) {
        const Vector3 ahead = door.transform.Forward() * -side, before = closed - ahead * 0.7f;
        room.Go(0, before.WithY(closed.y - 1));
        look(ahead);
        prompt->OnClick();
        room.RunSeconds(1.5);
        EXPECT_GT(Vector3::Dot(leaf().center - closed, ahead), 0.4f) << side;
        EXPECT_LT(Vector3::Distance(room.Own(0).transform.Position().WithY(0), before.WithY(0)), 0.1f) << side;
        look(leaf().center - before);
        EXPECT_EQ(prompt->descriptionText->GetText(), "Close door");
        prompt->OnClick();
        room.RunSeconds(1.5);
        EXPECT_TRUE(prompt->content->ActiveSelf());
        EXPECT_EQ(prompt->descriptionText->GetText(), "Open door");
    }
}

TEST(HotelInARoom, KitsHealOnceAndComeBackAlsoUnderAnotherHost) {
    Hotel room(3);
    const auto lies = [&](int player) { return room.First<bl_MedicalKit>(player).gameObject.ActiveSelf(); };
    const Vector3 place = room.First<bl_MedicalKit>(0).transform.Position();
    room.Go(1, place);
    EXPECT_TRUE(lies(0)) << "nobody needs it";
    room.Go(1, place + Vector3::Back * 4);
    {
        auto as = room.As(1);
        NetPlayer::Instance()->Health->DoCustomDamage(50, DamageCause::Map);
    }
    room.Settle();
    room.Go(1, place);
    const int late = room.ComeLate();
    for (int player : {0, 1, 2, late}) EXPECT_FALSE(lies(player)) << player;
    EXPECT_GE(room.Own(1).HitPoints(), 75);
    {
        auto as = room.As(0);
        Realtime().LeaveRoom();
    }
    room.RunSeconds(13);
    for (int player : {1, 2, late}) EXPECT_TRUE(lies(player)) << player;
    room.Say(2, Keys::NetworkItemChange, {{"name", room.First<bl_Ammo>(2).ItemName}, {"active", -1}});
    EXPECT_TRUE(room.First<bl_Ammo>(1).gameObject.ActiveSelf()) << "nobody destroys what belongs to the map";
}

TEST(HotelInARoom, AmmunitionFillsTheReserveOfAllGunsOnce) {
    Hotel room(2);
    const auto lies = [&](int player) { return room.First<bl_Ammo>(player).gameObject.ActiveSelf(); };
    const auto reserve = [&](int gun) { return room.Own(1).Weapons->GetGunOnListById(gun)->RemainingClips(); };
    {
        auto as = room.As(1);
        for (int gun : {0, 1, 7}) room.Own(1).Weapons->GetGunOnListById(gun)->SetAmmunition(1, 0);
    }
    room.Go(1, room.First<bl_Ammo>(0).transform.Position());
    EXPECT_FALSE(lies(0) || lies(1));
    for (int gun : {0, 1, 7}) EXPECT_GT(reserve(gun), 0) << gun;
    room.RunSeconds(12.5);
    EXPECT_TRUE(lies(0) || !lies(1)) << "both see the same";
}

TEST(HotelInARoom, OthersSeeWhenAPlayerRestsOnTheLadder) {
    Hotel room(2);
    const Vector3 bottom = room.First<bl_Ladder>(0).BottomCollider->transform.Position();
    room.Go(0, bottom + Vector3::Right * 2);
    const auto& body = [&]() -> bl_PlayerAnimationsBase& {
        auto as = room.As(1);
        return *NetPlayer::Of(1)->GetComponent<bl_PlayerReferences>()->playerAnimations;
    }();
    {
        auto as = room.As(0);
        NetPlayer::Instance()->LookAlong(Quaternion::LookRotation(Vector3::Left));
        Input().Press(Key::W);
        room.RunSeconds(0.05);
        NetPlayer::Instance()->OnTryJump();
    }
    room.RunSeconds(2);
    EXPECT_EQ(body.BodyState, PlayerState::Climbing);
    EXPECT_GT(body.Animator->GetFloat("Vertical"), 2);
    EXPECT_TRUE(body.Animator->CurrentState(0).Is("Move")) << "he doesn't fall";
    {
        auto as = room.As(0);
        Input().Release(Key::W);
    }
    room.RunSeconds(1);
    EXPECT_LT(body.Animator->GetFloat("Vertical"), 0.1f);
    EXPECT_LT(body.Velocity.Length(), 0.1f) << "his steps are heard";
}

TEST(HotelInARoom, WhoHasClimbedTheLadderHurtsHimselfWhenHeJumpsOffTheRoof) {
    Hotel room(1);
    auto as = room.As(0);
    const bl_Ladder& ladder = room.First<bl_Ladder>(0);
    NetPlayer::Instance()->OnTryJump();  // the first landing of a body never hurts
    room.RunSeconds(2);
    room.Go(0, ladder.BottomCollider->transform.Position() + Vector3::Right * 2);
    NetPlayer::Instance()->LookAlong(Quaternion::LookRotation(Vector3::Left));
    Input().Press(Key::W);
    ASSERT_TRUE(room.RunUntil([&] { return room.Own(0).transform.Position().y > 16; }, 12));
    Input().Release(Key::W);
    room.RunSeconds(1);
    EXPECT_EQ(room.Own(0).HitPoints(), 100);
    room.Go(0, ladder.TopCollider->transform.Position() + Vector3(3, -1, 4));
    EXPECT_TRUE(room.RunUntil([] { return !NetPlayer::Instance(); }, 4));
}

TEST(HotelInARoom, NobodyLooksThroughAScopeOnTheLadder) {
    Hotel room(1);
    auto as = room.As(0);
    room.Own(0).ChangeWeapon(3);
    room.RunSeconds(1);
    ShootButton::Instance()->StartQuickShot();
    room.RunSeconds(1);
    const auto isSeen = [] { return bl_ScopeUI::Instance()->content->ActiveSelf(); };
    ASSERT_TRUE(isSeen());
    room.Go(0, room.First<bl_Ladder>(0).BottomCollider->transform.Position());
    room.RunSeconds(1);
    ASSERT_EQ(room.Own(0).Controller->State, PlayerState::Climbing);
    EXPECT_FALSE(isSeen());
}

TEST(HotelInARoom, WhoGetsIntoACarBesideTheLadderIsNoLongerOnIt) {
    Hotel room(1);
    auto as = room.As(0);
    room.Go(0, room.First<bl_Ladder>(0).BottomCollider->transform.Position());
    room.RunSeconds(1);
    const auto prompt = bl_InputInteractionIndicator::Instance();
    ASSERT_TRUE(prompt->content->ActiveSelf());
    NetPlayer::Instance()->EnterVehicle();
    room.RunSeconds(0.1);
    EXPECT_FALSE(prompt->content->ActiveSelf());
}

TEST(HotelInARoom, ALadderLeadsToTheRoofAndBack) {
    Hotel room(1);
    auto as = room.As(0);
    const bl_Ladder& ladder = room.First<bl_Ladder>(0);
    ASSERT_GT(ladder.transform.Forward().y, 0.99f);
    const Vector3 bottom = ladder.BottomCollider->transform.Position(), top = ladder.TopCollider->transform.Position();
    room.Go(0, bottom + Vector3::Right * 2);
    NetPlayer::Instance()->LookAlong(Quaternion::LookRotation(Vector3::Left));
    Input().Press(Key::W);
    EXPECT_TRUE(room.RunUntil([&] { return room.Own(0).Controller->State == PlayerState::Climbing; }, 2));
    const bl_Footstep& feet = *room.Own(0).Controller->footstep;
    AudioClipRef last = feet.source->clip;
    int steps = 0;
    EXPECT_TRUE(room.RunUntil(
        [&] {
            steps += std::exchange(last, feet.source->clip) != feet.source->clip;
            return room.Own(0).Controller->State != PlayerState::Climbing;
        },
        12));
    Input().Release(Key::W);
    room.RunSeconds(0.5);
    EXPECT_GT(room.Own(0).transform.Position().y, 16);
    EXPECT_NEAR(float(steps), (top.y - bottom.y) / feet.rung, 5) << "he hears one for each rung";
    EXPECT_EQ(room.Own(0).HitPoints(), 100);
    room.RunSeconds(1.5);
    room.Go(0, top + Vector3::Left * 2);
    room.Go(0, top);
    EXPECT_EQ(room.Own(0).Controller->State, PlayerState::Climbing);
    room.RunSeconds(1);
    Input().Press(Key::Space);
    room.RunSeconds(0.1);
    Input().Release(Key::Space);
    room.RunSeconds(4);
    EXPECT_LT(room.Own(0).transform.Position().y, 2);
    EXPECT_EQ(room.Own(0).HitPoints(), 100);
}

TEST(HotelInARoom, PlatformsThrowJumpingPlayersWithoutHurtingThem) {
    Hotel room(1);
    auto as = room.As(0);
    const Vector3 platform = room.First<bl_JumpPlatform>(0, {4, 0, 28}).transform.Position();
    for (const bool jumps : {false, true}) {
        room.Go(0, platform + Vector3::Back * 3);
        NetPlayer::Instance()->LookAlong(Quaternion::LookRotation(Vector3::Forward));
        Input().Press(Key::W);
        room.RunSeconds(0.05);
        if (jumps) Input().Press(Key::Space);
        room.RunSeconds(0.1);
        Input().Release(Key::Space);
        float highest = 0, health = 100;
        for (int frame = 0; frame < 200; ++frame) {
            room.Step();
            highest = std::max(highest, room.Own(0).transform.Position().y);
            health = std::min(health, room.Own(0).HitPoints());
        }
        Input().Release(Key::W);
        EXPECT_GT(highest, 3) << jumps;
        EXPECT_EQ(health, 100) << jumps;
    }
}

TEST(HotelInARoom, PlatformsThrowAndTheSlopeKillsWhoStays) {
    Hotel room(1);
    auto as = room.As(0);
    room.Go(0, room.First<bl_JumpPlatform>(0).transform.Position() + Vector3::Up * 0.5f);
    float highest = 0;
    room.RunUntil([&] { return (highest = std::max(highest, room.Own(0).transform.Position().y), false); }, 3);
    EXPECT_GT(highest, 3);
    EXPECT_EQ(room.Own(0).HitPoints(), 100);

    const Vector3 zone = room.First<bl_DeathZone>(0).transform.Position();
    const Ref<NetPlayer> body(NetPlayer::Instance());
    room.Go(0, zone);
    room.RunSeconds(2);
    const auto warning = KillZoneWarning::Instance();
    EXPECT_TRUE(warning->content->ActiveSelf());
    EXPECT_NE(warning->text->GetText().find(">3<"), std::string::npos) << warning->text->GetText();
    room.Go(0, zone + Vector3::Back * 20);
    EXPECT_FALSE(warning->content->ActiveSelf());
    room.Go(0, zone);
    room.RunSeconds(6);
    EXPECT_FALSE(body) << "he has died";
    LocalPlayer::OnRespawnAsked->Raise();
    room.RunSeconds(8);
    EXPECT_TRUE(NetPlayer::Instance()) << "his next body is not counted";
}

}  // namespace
}  // namespace game
