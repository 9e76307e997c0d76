#include <gtest/gtest.h>

#include "actors/kinds/FlyingEnemy.h"
#include "actors/kinds/ShooterActor.h"
#include "actors/kinds/Stalker.h"
#include "game/actors/ActorWorld.h"

namespace game {
namespace {

// Each kind hurts its foe without coming near, and not through a wall.
TEST(Kinds, StalkersGunmenAndFlyersFightFromAfar) {
    for (const auto type : {GameObjectType::Stallker, GameObjectType::WSTFITO, GameObjectType::ToiletSoldier,
                            GameObjectType::ToiletHelicopter}) {
        SCOPED_TRACE(NameOf(type));
        ActorWorld world;
        CombatActorBase& fighter = world.Place(type, {0, 0, 0}, Enemies);
        CombatActorBase& victim = world.Spawn(Person, {0, 0, 12}, Allias);
        const float healthy = victim.health->currentHp;
        fighter.Activate();
        EXPECT_TRUE(world.RunUntil([&] { return victim.health->currentHp < healthy; }, 12));
        EXPECT_GT(Vector3::Distance(fighter.transform.Position(), victim.transform.Position()), 4);
    }
}

TEST(Kinds, AWallStopsBeamsAndShots) {
    for (const auto type : {GameObjectType::Stallker, GameObjectType::WSTFITO}) {
        SCOPED_TRACE(NameOf(type));
        ActorWorld world;
        world.AddBox({0, 5, 6}, {78, 10, 1});  // from edge to edge: nobody gets round it
        CombatActorBase& fighter = world.Place(type, {0, 0, 0}, Enemies);
        CombatActorBase& victim = world.Spawn(Person, {0, 0, 12}, Allias);
        const float healthy = victim.health->currentHp;
        fighter.Activate();
        world.RunSeconds(4);
        EXPECT_EQ(victim.health->currentHp, healthy);
    }
}

TEST(Kinds, AStalkerBurnsAndRests) {
    ActorWorld world;
    auto& stalker = static_cast<Stalker&>(world.Place(GameObjectType::Stallker, {0, 0, 0}, Enemies));
    CombatActorBase& victim = world.Spawn(Person, {0, 0, 8}, Allias);
    victim.health->immortal = true;
    stalker.Activate();
    const auto burns = [&] { return !stalker.beams.states.empty() && stalker.beams.states[0]; };
    ASSERT_TRUE(world.RunUntil(burns, 3));
    world.RunSeconds(stalker.attackTime + 0.3);
    EXPECT_FALSE(burns());
    world.RunSeconds(stalker.pauseTime);
    EXPECT_TRUE(burns());
    stalker.Die();
    EXPECT_FALSE(burns()) << "the dead burn nobody";
}

TEST(Kinds, AFlyerRisesAndFallsDead) {
    ActorWorld world;
    CombatActorBase& flyer = world.Spawn(GameObjectType::ToiletHelicopter, {0, 0, 0}, Enemies);
    world.RunSeconds(2);
    EXPECT_NEAR(flyer.transform.Position().y, 15, 0.5f);
    flyer.Die();
    world.RunSeconds(5);
    EXPECT_LT(flyer.transform.Position().y, 2);
    flyer.ToolGunResurrect();
    world.RunSeconds(5);
    EXPECT_GT(flyer.transform.Position().y, 12);
}

}  // namespace
}  // namespace game
