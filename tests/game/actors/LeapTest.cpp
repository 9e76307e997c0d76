#include <gtest/gtest.h>

#include "actors/kinds/Enemy.h"
#include "game/actors/ActorWorld.h"

namespace game {
namespace {

// A victim on a rock that no way leads up to.
struct Rock : ActorWorld {
    Rock() {
        AddBox({0, 2.5f, 14}, {7, 5, 7});
        monster = &dynamic_cast<Enemy&>(Place(GameObjectType::Banana, {0, 0, 0}, TypeOfActor::Enemies));
        victim = &Spawn(GameObjectType::CameraMan, {0, 5, 14}, TypeOfActor::Allias);
    }
    Enemy* monster;
    CombatActorBase* victim;
};

TEST(Enemy, LeapsWhereNoWayLeads) {
    Rock world;
    world.monster->Activate();
    world.RunFrames(5);
    EXPECT_FALSE(world.monster->CanReachDestination(world.victim->transform.Position()));
    EXPECT_TRUE(world.monster->CanReachDestination({6, 0, 6}));
    float highest = 0;
    const auto isUp = [&] {
        const float height = world.monster->transform.Position().y;
        highest = std::max(highest, height);
        return highest > 8 && height < 5.3f;
    };
    world.monster->gameObject.SetActive(false);  // hidden for a moment
    world.monster->gameObject.SetActive(true);
    ASSERT_TRUE(world.RunUntil(isUp, 20)) << highest;
    const float healthy = world.victim->health->currentHp;
    EXPECT_TRUE(world.RunUntil([&] { return world.victim->health->currentHp < healthy; }, 5)) << "it does not fight";
    EXPECT_NEAR(world.monster->transform.Position().y, 5, 0.3f);
}

TEST(Enemy, ALeapEndsWhenIceCatchesIt) {
    Rock world;
    world.monster->SetIsActiveFlag(true);
    world.monster->currentTarget = world.victim->transform;
    world.monster->DoJump();
    world.RunSeconds(0.5);
    const float height = world.monster->transform.Position().y;
    EXPECT_GT(height, 2);
    world.monster->Freeze(FreezeType::Ice);
    world.RunSeconds(0.5);
    EXPECT_LT(world.monster->transform.Position().z, 5) << "it flies on";
}

}  // namespace
}  // namespace game
