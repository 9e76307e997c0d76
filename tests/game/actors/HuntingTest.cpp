#include <gtest/gtest.h>

#include "catalogue/InteractableGravyObject.h"
#include "game/actors/ActorWorld.h"
#include "player/CharacterHealth.h"
#include "player/ViewController.h"

namespace game {
namespace {

// A player who only stands there.
CharacterHealth& AddPlayer(Vector3 position) {
    GameObject& player = GameObject::Create("Player");
    player.SetTag("Player");
    player.SetLayer(Layer::Character);
    player.GetTransform().SetPosition(position);
    player.AddComponent<BoxCollider>([](BoxCollider& body) {
        body.SetCenter({0, 0.95f, 0});
        body.SetSize({0.7f, 1.9f, 0.7f});
    });
    auto& health = player.AddComponent<CharacterHealth>();
    GameObject::Create("View").AddComponent<ViewController>().currentTarget = player.GetTransform();
    return health;
}

// The actor's object stays where it fell, and monsters would strike the air there and hurt the actor from afar.
TEST(Hunting, WhoLiesOrIsCarriedFarAwayIsNotHurtWhereHeFell) {
    ActorWorld world;
    CombatActorBase& prey = world.Spawn(Person, {0, 0, 0}, Allias);
    CombatActorBase& hunter = world.Spawn(GameObjectType::Banana, {-6, 0, -6}, Enemies);
    hunter.Activate();
    world.RunSeconds(0.5);
    EXPECT_EQ(hunter.currentTarget, &prey.transform);
    prey.interactableGravyObject->ActivatRagdoll();
    prey.interactableGravyObject->Grab(true);
    prey.Ragdoll()->ApplyVelocity({0, 6, 12});
    world.RunSeconds(6);
    EXPECT_GT(Vector3::Distance(prey.BodyPosition(), hunter.transform.Position()), 8);
    EXPECT_EQ(prey.health->currentHp, prey.health->maxHP);
    prey.interactableGravyObject->Throw();
    prey.interactableGravyObject->GettingUp();
    EXPECT_TRUE(world.RunUntil([&] { return prey.health->currentHp < prey.health->maxHP; }, 20));
}

TEST(Hunting, FindsTheWayRoundAWallAndKills) {
    ActorWorld world;
    world.AddBox({0, 1.5f, 0}, {12, 3, 0.4f});
    CombatActorBase& hunter = world.Place(Person, {0, 0, -4}, Enemies);
    CombatActorBase& victim = world.Spawn(Person, {0, 0, 4}, Allias);
    const float healthy = victim.health->currentHp;
    hunter.damage = 60;
    hunter.Activate();

    float farthestAside = 0, lowest = 0, highest = 0, longestStep = 0;
    Vector3 before = hunter.transform.Position();
    const bool struck = world.RunUntil(
        [&] {
            const Vector3 place = hunter.transform.Position();
            longestStep = std::max(longestStep, Vector3::Distance(place, before));
            before = place;
            farthestAside = std::max(farthestAside, std::abs(place.x));
            lowest = std::min(lowest, place.y);
            highest = std::max(highest, place.y);
            return victim.health->currentHp < healthy;
        },
        15);
    ASSERT_TRUE(struck);
    EXPECT_GT(farthestAside, 6) << "it went through the wall";
    EXPECT_LT(longestStep, 0.12f) << "it jumps";
    EXPECT_GT(lowest, -0.1f);
    EXPECT_LT(highest, 0.3f);
    const Vector3 way = victim.transform.Position() - hunter.transform.Position();
    EXPECT_LT(way.Length(), 2.6f);
    EXPECT_LT(Vector3::Angle(hunter.transform.Forward(), way), 20) << "it strikes with its back to the victim";

    EXPECT_TRUE(world.RunUntil([&] { return victim.dead; }, 5));
    EXPECT_TRUE(victim.Ragdoll()->IsRagdolled());
    EXPECT_EQ(ActorsController::Instance()->DeadActors.size(), 1u);
    world.RunSeconds(1.5);
    EXPECT_FALSE(hunter.currentTarget) << "it goes on beating a dead body";
    EXPECT_FALSE(hunter.isFighting);
}

TEST(Hunting, GoesRoundThoseWhoFightInItsWay) {
    ActorWorld world;
    world.AddBox({2, 0.75f, -1.6f}, {8, 1.5f, 1});  // bars the side on which the second hunter tries to pass first
    CombatActorBase& victim = world.Place(Person, {0, 0, 0}, Allias);
    CombatActorBase& first = world.Place(GameObjectType::ToiletScientist, {2.5f, 0, 0}, Enemies);
    CombatActorBase& second = world.Spawn(GameObjectType::ToiletScientist, {10, 0, 0}, Enemies);
    victim.health->currentHp = 10000;
    first.Activate();
    ASSERT_TRUE(world.RunUntil([&] { return first.isFighting; }, 3));
    second.Activate();
    EXPECT_TRUE(world.RunUntil([&] { return second.isFighting; }, 8)) << "it waits behind the other";
    EXPECT_GT(Vector3::Distance(first.transform.Position(), second.transform.Position()), 0.5f);
}

// Helpers that an actor calls can appear on the same spot. Such twins raced over the whole map.
TEST(Hunting, TwoOnOneSpotPartAndFightOn) {
    ActorWorld world;
    CombatActorBase& victim = world.Place(Person, {0, 0, 12}, Allias);
    CombatActorBase& first = world.Place(Person, {0, 0, 0}, Enemies);
    CombatActorBase& second = world.Spawn(Person, {0, 0, 0}, Enemies);
    victim.health->currentHp = 10000;
    for (CombatActorBase* twin : {&first, &second}) twin->Activate();
    float fastest = 0;
    EXPECT_TRUE(world.RunUntil(
        [&] {
            for (const CombatActorBase* twin : {&first, &second})
                fastest = std::max(fastest, twin->meshAgent->Velocity().Length());
            return first.isFighting && second.isFighting;
        },
        12));
    EXPECT_LT(fastest, 2 * first.meshAgent->speed);
    EXPECT_GT(Vector3::Distance(first.transform.Position(), second.transform.Position()), 0.5f);
}

TEST(Hunting, TurnsQuicklyButNotAtOnceToAFoeBehindItsBack) {
    ActorWorld world;
    CombatActorBase& hunter = world.Place(Person, {0, 0, -2}, Enemies);
    CombatActorBase& victim = world.Spawn(Person, {0, 0, 2}, Allias);
    victim.health->currentHp = victim.health->maxHP = 1e5f;
    hunter.Activate();
    ASSERT_TRUE(world.RunUntil([&] { return hunter.isFighting; }));
    world.RunSeconds(0.5);
    victim.transform.SetPosition(hunter.transform.Position() * 2 - victim.transform.Position());
    const auto way = [&] { return victim.transform.Position() - hunter.transform.Position(); };
    EXPECT_GT(Vector3::Angle(hunter.transform.Forward(), way()), 150);
    for (int frame = 0; frame < 30; ++frame) {
        const Vector3 before = hunter.transform.Forward();
        world.RunFrames(1);
        EXPECT_LT(Vector3::Angle(hunter.transform.Forward(), before), 20);
    }
    EXPECT_LT(Vector3::Angle(hunter.transform.Forward(), way()), 20);
}

TEST(Hunting, ChoosesTheNearestFoeOfItsTable) {
    struct Case {
        const char* what;
        TypeOfActor hunter, near, far;
        ActorBehaviorType behaviour;
        int expected;  // 0: nobody, 1: the near one, 2: the far one
    };
    using enum ActorBehaviorType;
    const Case cases[] = {
        {"enemies do not fight each other", Enemies, Enemies, Allias, Default, 2},
        {"allies fight enemies, the near one first", Allias, Enemies, Enemies, Default, 1},
        {"animals fight nobody", Animals, Enemies, Allias, Default, 0},
        {"a loner fights everybody", Enemies, Enemies, Allias, Loner, 1},
        {"parasites leave enemies alone", Parasite, Enemies, Animals, Default, 2},
    };
    for (const Case& c : cases) {
        ActorWorld world;
        CombatActorBase& hunter = world.Place(Person, {0, 0, 0}, c.hunter);
        hunter.SelectedBehaviorType = c.behaviour;
        CombatActorBase& near = world.Place(Person, {6, 0, 0}, c.near);
        CombatActorBase& far = world.Spawn(Person, {-12, 0, 0}, c.far);
        hunter.SetIsActiveFlag(true);
        Transform* expected = c.expected == 0 ? nullptr : c.expected == 1 ? &near.transform : &far.transform;
        EXPECT_EQ(hunter.GetTarget(), expected) << c.what;
        if (!expected) continue;
        auto& chosen = *expected->GetComponent<CombatActorBase>();
        chosen.freezed = true;
        EXPECT_NE(hunter.GetTarget(), expected) << c.what << ": frozen ones are left alone";
    }
}

TEST(Hunting, ThePlayerIsPreyUntilHeDies) {
    ActorWorld world;
    CharacterHealth& player = AddPlayer({0, 0, 8});
    CombatActorBase& ally = world.Place(Person, {-3, 0, 0}, Allias);
    CombatActorBase& enemy = world.Spawn(Person, {3, 0, 0}, Enemies);
    ally.manikin = false;
    enemy.Activate();
    Destroy(ally.gameObject);
    ASSERT_TRUE(world.RunUntil([&] { return player.health < 100; }));
    EXPECT_EQ(player.health, 100 - enemy.damage);

    // The player runs away, and the enemy follows.
    player.transform.SetPosition({-12, 0, -8});
    const float hurt = player.health;
    EXPECT_TRUE(world.RunUntil([&] { return player.health < hurt; }));
}

}  // namespace
}  // namespace game
