#include <gtest/gtest.h>

#include <utility>

#include "actors/attacks/AoEDamageArea.h"
#include "actors/attacks/SpecialAttack.h"
#include "actors/powers/SuperPowerBase.h"
#include "engine/physics/PhysicsWorld.h"
#include "game/actors/ActorRoom.h"
#include "game/catalogue/BuilderScene.h"
#include "game/online/BuildersRoom.h"
#include "player/CharacterHealth.h"

namespace game {
namespace {

// A power for tests that strikes all foes in front of the actor.
class Blast : public SuperPowerBase {
public:
    int strikes = 0;

    static Blast& Give(CombatActorBase& actor) {
        auto& power = GameObject::Create("Blast", &actor.transform).AddComponent<Blast>();
        power.identificator = int(actor.superPowers.size());
        power.attacksDelayTime = 0.25f;
        power.pauseTime = 2;
        actor.superPowers.emplace_back(power);
        return power;
    }
    void Begin() {
        SwitchActive(true, nullptr);
        attackingRoutine = StartRoutine(Attacking());
    }

protected:
    void Attack() override {
        ++strikes;
        auto reached = Physics().OverlapSphere(transform.Position(), 4, AllLayers, Triggers::Include);
        RemoveCollidersNotInAngle(reached, 45);
        BeginDamagePass();
        for (Collider* each : reached) MakeDamage(each->transform);
    }
};

TEST(SuperPower, HurtsEachFoeBeforeItOnceAStrikeAndRests) {
    ActorWorld world;
    CombatActorBase& caster = world.Place(Person, {0, 0, 0}, Enemies);
    CombatActorBase& foe = world.Place(Person, {0, 0, 2}, Allias);
    CombatActorBase& friendly = world.Place(Person, {1, 0, 2.5f}, Enemies);
    CombatActorBase& behind = world.Spawn(Person, {0, 0, -2}, Allias);
    Blast& power = Blast::Give(caster);
    const auto lost = [](CombatActorBase& actor) { return actor.health->maxHP - actor.health->currentHp; };

    power.Begin();
    EXPECT_TRUE(power.active);
    EXPECT_FALSE(power.isAble);
    world.RunSeconds(1.1);
    EXPECT_EQ(power.strikes, 3);
    EXPECT_EQ(lost(foe), 3 * power.damage);
    EXPECT_EQ(lost(friendly), 0);
    EXPECT_EQ(lost(behind), 0);
    EXPECT_FALSE(power.active);
    EXPECT_FALSE(power.isAble);

    // The actor is hidden for a moment while its power rests, as by a teleport.
    caster.gameObject.SetActive(false);
    world.RunSeconds(0.1);
    caster.gameObject.SetActive(true);
    world.RunSeconds(1.8);
    EXPECT_FALSE(power.isAble);
    world.RunSeconds(0.4);
    EXPECT_TRUE(power.isAble);

    caster.currentTarget = foe.transform;
    power.Begin();
    foe.Die();
    world.RunFrames(2);
    EXPECT_FALSE(power.active) << "its target is dead";
}

TEST(SuperPower, OfSomebodyWhoFightsAllHurtsHisOwnSideButNotHimself) {
    ActorWorld world;
    CombatActorBase& caster = world.Spawn(Person, {0, 0, 0}, Enemies);
    const CombatActorBase& friendly = world.Spawn(Person, {0, 0, 2}, Enemies);
    caster.SetCurrentBehaviour(ActorBehaviorType::Loner);
    Blast& power = Blast::Give(caster);
    power.Begin();
    world.RunSeconds(0.4);
    EXPECT_EQ(friendly.health->maxHP - friendly.health->currentHp, power.damage);
    EXPECT_EQ(caster.health->currentHp, caster.health->maxHP);
}

TEST(SuperPower, OfOneHeavyBlowHitsTheNearestFoeAmongFriendsAndTheDead) {
    for (const auto type : {GameObjectType::PumpedDedevuzBrown, GameObjectType::Freddy, GameObjectType::Alpha}) {
        SCOPED_TRACE(NameOf(type));
        ActorWorld world;
        CombatActorBase& actor = world.Place(type, {0, 0, 0}, Enemies);
        const float near = actor.currentSize + 0.2f;
        const CombatActorBase& friendly = world.Place(Person, {0.5f, 0, near}, Enemies);
        CombatActorBase& dead = world.Place(Person, {-0.5f, 0, near}, Allias);
        CombatActorBase& foe = world.Spawn(Person, {0, 0, near + 0.6f}, Allias);
        dead.Die();
        world.RunSeconds(1);
        actor.currentTarget = foe.transform;
        actor.superPowers.at(0)->SwitchActive(true, &foe.transform);
        world.RunSeconds(2);
        EXPECT_LT(foe.health->currentHp, foe.health->maxHP);
        EXPECT_EQ(friendly.health->currentHp, friendly.health->maxHP);
    }
}

TEST(SuperPower, HurtsThePlayerOnceAStrikeUnlessItsActorIsAnAlly) {
    struct Case {
        TypeOfActor side;
        ActorBehaviorType behaviour;
        bool hurts;
    };
    for (const auto& [side, behaviour, hurts] : {Case{Enemies, ActorBehaviorType::Default, true},
                                                 {Allias, ActorBehaviorType::Default, false},
                                                 {Allias, ActorBehaviorType::Loner, true}}) {
        BuilderScene scene;
        CombatActorBase& caster = *scene.Put(Person, {0, 0, -2}).combatActor;
        caster.targets.ChangeTypeOfActor(side);
        caster.SetCurrentBehaviour(behaviour);
        const CharacterHealth& health = *scene.player.characterHealth;
        const float healthy = health.health;
        Blast& power = Blast::Give(caster);
        power.Begin();
        scene.RunSeconds(0.4);
        EXPECT_EQ(power.strikes, 1);
        EXPECT_EQ(healthy - health.health, hurts ? power.damage : 0);
    }
}

// Allies who don't follow the player hurt him, too, if he stands near.
TEST(SuperPower, AndSpecialAttacksOfAFollowerSpareHisPlayer) {
    using enum ActorBehaviorType;
    for (const auto& [type, behaviour] : {std::pair{GameObjectType::BusEaterWoman, Default},
                                          {GameObjectType::BusEaterWoman, GangMember},
                                          {GameObjectType::TvMan, Default},
                                          {GameObjectType::TvMan, GangMember}}) {
        SCOPED_TRACE(NameOf(type));
        BuilderScene scene;
        CombatActorBase& screamer = *scene.Put(type, {0, 0, -2.5f}).combatActor;
        screamer.SetCurrentBehaviour(behaviour);
        const CharacterHealth& health = *scene.player.characterHealth;
        auto lost = [&, last = health.health]() mutable { return std::exchange(last, health.health) - last; };
        for (const auto& power : screamer.superPowers) power->SwitchActive(true, nullptr);
        scene.RunSeconds(1);
        EXPECT_EQ(lost() > 0, behaviour == Default);

        Destroy(screamer.superPowers.at(0)->gameObject);
        scene.RunFrames(1);
        lost();
        GameObject& cloud = GameObject::Create("Cloud");
        cloud.GetTransform().SetPosition(scene.player.transform.Position());
        cloud.AddComponent<SpecialAttacks::AoEDamageArea>([&](SpecialAttacks::AoEDamageArea& area) {
            area._singleAttackOnStart = true;
            area.Initialize(&screamer, nullptr);
        });
        scene.RunSeconds(0.5);
        EXPECT_EQ(lost() > 0, behaviour == Default);
    }
}

TEST(SuperPower, OfAGunmanIsNotCutShortByHisShots) {
    ActorWorld world;
    CombatActorBase& soldier = world.Place(GameObjectType::ToiletSoldier, {0, 0, 0}, Enemies);
    const CombatActorBase& foe = world.Spawn(Person, {0, 0, 14}, Allias);
    foe.health->currentHp = 1e6f;
    soldier.Activate();
    const SuperPowerBase& bomb = *soldier.superPowers.front();
    for (int i = 0; i < 10; ++i) {
        ASSERT_TRUE(world.RunUntil([&] { return bomb.active; }, 15));
        float health = foe.health->currentHp;
        const auto isHit = [&] {
            const float before = std::exchange(health, foe.health->currentHp);
            return before - health >= bomb.damage;
        };
        EXPECT_TRUE(world.RunUntil(isHit, 4)) << "bomb " << i;
    }
}

TEST(Beams, OfGiantsEndAtWalls) {
    for (const float wall : {0, 1, 3}) {  // metres before whom he hunts; 0: none
        ActorWorld world;
        if (wall > 0) world.AddBox({0, 6, wall}, {30, 12, 1});
        CombatActorBase& giant = world.Place(GameObjectType::Godzilla, {0, 0, 35}, Enemies);
        const CombatActorBase& foe = world.Spawn(Person, {0, 0, 0}, Allias);
        world.Place(Person, {0, 0, wall + 2}, Allias);  // the wall protects also if somebody stands before it
        giant.Activate();
        world.RunSeconds(3);
        EXPECT_EQ(foe.health->currentHp == foe.health->maxHP, wall > 0) << wall;
    }
}

TEST(Beams, OfGiantsReachWhoStandsBehindAPole) {
    for (const bool isWallBehind : {false, true}) {
        ActorWorld world;
        world.AddBox({0, 6, 2}, {0.25f, 12, 0.25f});
        if (isWallBehind) world.AddBox({0, 6, 1}, {30, 12, 0.3f});
        CombatActorBase& giant = world.Place(GameObjectType::Godzilla, {0, 0, 35}, Enemies);
        const CombatActorBase& foe = world.Spawn(Person, {0, 0, 0}, Allias);
        giant.Activate();
        world.RunSeconds(3);
        EXPECT_EQ(foe.health->currentHp == foe.health->maxHP, isWallBehind);
    }
}

TEST(SuperPower, HurtsAllPlayersBeforeItsActorOnceAStrike) {
    BuildersRoom room(2);
    const Vector3 place = room.Own(0).transform.Position() + Vector3(0, 0, 9);
    const int view = room.Place(0, GameObjectType::GToilet, place);
    float before[2];
    for (const int player : {0, 1}) {
        auto as = room.As(player);
        room.Own(player).MoveTo(place + Vector3(float(player) - 0.5f, 0.1f, -2.2f));
        before[player] = room.Own(player).HitPoints();
    }
    room.RunSeconds(3);  // players who have just appeared can't be hurt
    SuperPowerBase& power = *room.Thing(0, view)->combatActor->superPowers.at(0);
    {
        auto as = room.As(0);
        power.OnAnimEventAttack();
    }
    room.RunSeconds(0.5);
    for (const int player : {0, 1}) {
        auto as = room.As(player);
        EXPECT_EQ(before[player] - room.Own(player).HitPoints(), power.damage) << player;
    }
}

TEST(Beams, EndAtClosedDoorsOfPlayers) {
    for (const auto type : {GameObjectType::Marla, GameObjectType::ToiletGmanUpgraded})
        for (const bool hasDoor : {false, true}) {
            SCOPED_TRACE(NameOf(type));
            ActorWorld world;
            if (hasDoor) {
                GameObject& leaf = world.AddBox({0, 5, 3}, {30, 10, 0.2f});
                leaf.SetLayer(Layer::GravyGunObject);
                GameObject& wall = GameObject::Create("Wall");
                wall.SetTag("Buildings");
                leaf.GetTransform().SetParent(&wall.GetTransform());
            }
            CombatActorBase& hunter = world.Place(type, {0, 0, 6}, Enemies);
            CombatActorBase& foe = world.Spawn(Person, {0, 0, 0}, Allias);
            foe.isActive = true;
            hunter.superPowers.front()->SwitchActive(true, &foe.transform);
            world.RunSeconds(2);
            EXPECT_EQ(foe.health->currentHp == foe.health->maxHP, hasDoor);
        }
}

TEST(SuperPower, IsOneDevicesBusinessInARoom) {
    ActorRoom room(2);
    const int view = room.Spawn(1, Person, {0, 0, 0});
    Blast *first[2], *second[2];
    for (int player : {0, 1}) {
        auto as = room.As(player);
        first[player] = &Blast::Give(*room.Actor(player, view));
        second[player] = &Blast::Give(*room.Actor(player, view));
    }
    {
        auto as = room.As(1);
        second[1]->SwitchActive(true, nullptr);
    }
    room.Settle();
    for (int player : {0, 1}) {
        auto as = room.As(player);
        EXPECT_FALSE(first[player]->active) << player;
        EXPECT_TRUE(second[player]->active) << player;
        second[player]->OnAnimEventAttack();  // as the clip plays on every device
    }
    EXPECT_EQ(second[0]->strikes, 0);
    EXPECT_EQ(second[1]->strikes, 1);
    {
        auto as = room.As(0);
        second[0]->FinishAttack(second[0]->identificator);  // as when the actor dies on that device first
        EXPECT_TRUE(second[1]->active);
    }
    {
        auto as = room.As(1);
        second[1]->FinishAttack(second[1]->identificator);
    }
    room.Settle();
    EXPECT_FALSE(second[0]->active);
    EXPECT_FALSE(second[1]->active);
}

TEST(SpecialAttack, BeginsByIntervalAndChance) {
    using SpecialAttacks::SpecialAttack;
    struct Case {
        float interval;
        int chance, least, most;  // number of starts expected in 60 seconds, when every frame offers one
    };
    for (const Case& c : {Case{0, 100, 3600, 3600}, {2, 100, 29, 29}, {0, 50, 1600, 1950}, {0, 1, 0, 0}}) {
        TestWorld world;
        world.SetRepeatable(true);
        auto& attack = GameObject::Create("attack").AddComponent<SpecialAttack>();
        attack._interval = c.interval;
        attack._chancePercent = c.chance;
        int starts = 0;
        for (int frame = 0; frame < 3600; ++frame) {
            attack.Tick(&attack.transform);
            if (attack.IsPlaying) ++starts;
            attack.IsPlaying = false;
            world.RunFrames(1);
        }
        EXPECT_GE(starts, c.least) << c.interval << " s, " << c.chance << " %";
        EXPECT_LE(starts, c.most) << c.interval << " s, " << c.chance << " %";
    }
}

}  // namespace
}  // namespace game
