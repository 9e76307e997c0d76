#include <gtest/gtest.h>

#include "engine/data/Resources.h"
#include "engine/physics/BoxCollider.h"
#include "engine/render/ParticleSystem.h"
#include "game/online/MapRoom.h"
#include "game/online/MatchRoom.h"
#include "online/play/GrenadeOrbitalStrike.h"
#include "online/session/bl_Extensions.h"
#include "weapons/legacy/ExplosiveBarrelScript.h"
#include "weapons/legacy/GasTankScript.h"
#include "weapons/legacy/TargetScript.h"

namespace game {
namespace {

using namespace Ombrevo::Kestrune::Legacy;

Hit ShotOf(NetPlayer& player) { return {.amount = 10, .by = player}; }

TEST(RangeInARoom, BarrelsBlowUpForAllAndHurtWhoStandsBesideThemOnce) {
    MapRoom room("Flatgrass", 3);
    const auto barrels = [&](int player) {
        auto as = room.As(player);
        return FindComponents<ExplosiveBarrelScript>().size();
    };
    const size_t all = barrels(0);
    ASSERT_GT(all, 2u);
    const Vector3 place = room.First<ExplosiveBarrelScript>(0).transform.Position();
    room.Go(2, place + Vector3::Up * 1.5f);
    {
        auto as = room.As(1);  // a guest
        room.First<ExplosiveBarrelScript>(1, place).TakeHit(ShotOf(room.Own(1)));
    }
    room.RunSeconds(2);
    EXPECT_LT(barrels(0), all);
    EXPECT_EQ(barrels(1), barrels(0));
    EXPECT_EQ(barrels(2), barrels(0));
    EXPECT_LT(room.Own(2).HitPoints(), 100);
    EXPECT_EQ(room.Own(1).HitPoints(), 100);
    for (int player : {0, 1, 2}) {
        auto as = room.As(player);
        EXPECT_EQ(TarnwickOnline::bl_Extensions::GetKills(Realtime().Me()), 0) << "it is nobody's doing";
    }
    EXPECT_EQ(barrels(room.ComeLate()), barrels(0));
}

TEST(RangeInARoom, TargetsFallAndTanksFlyForAll) {
    MapRoom room("Flatgrass", 2);
    const Vector3 tank = room.First<GasTankScript>(0).transform.Position();
    const Vector3 board = room.First<TargetScript>(0).transform.Position();
    {
        auto as = room.As(1);
        room.First<GasTankScript>(1, tank).TakeHit(ShotOf(room.Own(1)));
        room.First<TargetScript>(1, board).TakeHit(ShotOf(room.Own(1)));
    }
    room.RunSeconds(0.7);
    for (int player : {0, 1}) {
        EXPECT_TRUE(room.First<TargetScript>(player, board).isHit);
        auto as = room.As(player);
        const auto tanks = FindComponents<GasTankScript>();
        EXPECT_TRUE(std::ranges::any_of(tanks, [&](const GasTankScript* each) {
            return each->isHit && each->transform.Position().y > tank.y + 0.5f;
        })) << player;
    }
}

TEST(RangeInARoom, AStrikeFromTheSkyFellsItsTargetsForAll) {
    MapRoom room("Flatgrass", 2);
    const Vector3 board = room.First<TargetScript>(0).transform.Position();
    {
        auto as = room.As(1);
        const auto* grenade = Resources().Load<GameObject>("Prefabs/Weapons/GrenadeOrbitalStrike");
        Instantiate(*grenade, board + Vector3(3, 1, 0), Quaternion::Euler(90, 0, 0));
    }
    const auto hasFallen = [&](int player) { return room.First<TargetScript>(player, board).isHit; };
    EXPECT_TRUE(room.RunUntil([&] { return hasFallen(0) && hasFallen(1); }, 15));
}

TEST(RangeInARoom, AStrikeFromTheSkyIsSeenOnTheRoofThatPlayersHaveBuilt) {
    MatchRoom room(1);
    auto as = room.As(0);
    const Vector3 top(0, 5, 10);
    GameObject& roof = GameObject::Create("Roof");
    roof.SetLayer(Layer::GravyGunObject);
    roof.GetTransform().SetPosition(top - Vector3::Up * 0.1f);
    roof.AddComponent<BoxCollider>().SetSize({12, 0.2f, 12});
    const auto* grenade = Resources().Load<GameObject>("Prefabs/Weapons/GrenadeOrbitalStrike");
    Instantiate(*grenade, top + Vector3::Up, Quaternion::Euler(90, 0, 0));
    room.RunSeconds(1);
    EXPECT_TRUE(room.RunUntil([] { return !FindComponent<TarnwickOnline::GrenadeOrbitalStrike>(); }, 15));
    EXPECT_TRUE(std::ranges::any_of(FindComponents<ParticleSystem>(), [&](const ParticleSystem* effect) {
        return Vector3::Distance(effect->transform.Position(), top) < 1;
    }));
}

}  // namespace
}  // namespace game
