#include <gtest/gtest.h>

#include "actors/kinds/Enemy.h"
#include "engine/nav/NavObstacle.h"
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

// Each pushes the other a little while both stand below the rock.
TEST(Enemy, LeapsAlsoBesideAnother) {
    Rock world;
    auto& other = world.Spawn(GameObjectType::Banana, {1.5f, 0, 0}, TypeOfActor::Enemies);
    for (CombatActorBase* monster : {&other, static_cast<CombatActorBase*>(world.monster)}) monster->Activate();
    const auto isUp = [](const CombatActorBase& monster) { return monster.transform.Position().y > 4.5f; };
    EXPECT_TRUE(world.RunUntil([&] { return isUp(other); }, 20));
    EXPECT_TRUE(world.RunUntil([&] { return isUp(*world.monster); }, 20));
}

TEST(Enemy, LeapsOnlyWhileItHunts) {
    for (const ActorBehaviorType behaviour : {ActorBehaviorType::Dancer, ActorBehaviorType::Civilian}) {
        Rock world;
        world.monster->SetCurrentBehaviour(behaviour);
        world.monster->Activate();
        EXPECT_FALSE(world.RunUntil([&] { return world.monster->transform.Position().y > 1; }, 40))
            << NameOf(behaviour);
    }
}

TEST(Enemy, WalksOnOnceItIsDownFromAHighTower) {
    ActorWorld world;
    auto& monster = world.Spawn(GameObjectType::Banana, {0, 0, 0}, TypeOfActor::Enemies);
    GameObject& tower = world.AddBox({0, 6, 14}, {4, 12, 4});  // stands there only after the ways have been found
    tower.SetLayer(Layer::GravyGunObject);
    tower.AddComponent<NavObstacle>();
    auto& victim = world.Spawn(GameObjectType::CameraMan, {0, 12, 14}, TypeOfActor::Allias);
    victim.health->currentHp = 1e6f;
    monster.Activate();
    ASSERT_TRUE(world.RunUntil([&] { return monster.transform.Position().y > 11; }, 20));
    world.RunSeconds(12);
    Destroy(tower);
    victim.transform.SetPosition({0, 0, -14});
    EXPECT_TRUE(world.RunUntil([&] { return monster.transform.Position().z < -10; }, 20));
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
