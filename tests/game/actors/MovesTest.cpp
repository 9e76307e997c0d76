#include <gtest/gtest.h>

#include <algorithm>
#include <map>
#include <set>

#include "actors/Moves.h"
#include "actors/SimpleWeapon.h"
#include "actors/attacks/SpecialAttack.h"
#include "actors/powers/MachinegunSuperPower.h"
#include "actors/powers/MinionsSuperPower.h"
#include "actors/powers/SuperPowerBase.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/ParticleSystem.h"
#include "game/actors/ActorRoom.h"
#include "modes/arena/pvp/PvpArenaUnitsHandler.h"
#include "weapons/Bullet.h"

namespace game {
namespace {

std::vector<const CatalogueRow*> Carriers(const std::string& move) {
    std::vector<const CatalogueRow*> carriers;
    for (const CatalogueChapter& chapter : LoadCatalogue())
        for (const auto& [type, row] : chapter.rows)
            if (std::ranges::count(row.moves, move)) carriers.push_back(&row);
    return carriers;
}

TEST(Moves, LookLikeNoOther) {
    TestWorld world;
    std::map<std::string, std::string> looksOfMoves;
    for (const MoveRow& move : LoadMoves()) {
        std::string looks = move.kind + '/' + move.pose + '/' + move.effect + '/' + move.strike + '/' + move.model;
        for (const std::string& color : move.colors) looks += '/' + color;
        const auto [like, isNew] = looksOfMoves.try_emplace(looks, move.move);
        EXPECT_TRUE(isNew) << move.move << " looks like " << like->second;
    }
    for (const CatalogueChapter& chapter : LoadCatalogue())
        for (const auto& [type, row] : chapter.rows) {
            for (const std::string& move : row.moves) EXPECT_TRUE(FindMove(move)) << row.type << ": " << move;
            if (row.archetype == "animal") {
                EXPECT_TRUE(row.moves.empty()) << row.type << " is harmless";
            }
        }
}

// Returns in a word what a move does. The actor's fists are made harmless, so that only the move counts.
std::string Effect(const MoveRow& move, GameObjectType type) {
    ActorWorld world;
    world.SetRepeatable(true);
    GameObject::Create("GameObjectManager").AddComponent<GameObjectManager>();
    CombatActorBase& actor = world.Place(type, {0, 0, -6}, Enemies);
    std::vector<Ref<CombatActorBase>> foes;
    for (int i = -1; i <= 1; ++i)
        foes.emplace_back(world.Place(Person, {float(i) * 1.2f, 0, actor.currentSize + 3}, Allias));
    for (const auto& foe : foes) foe->damage = 0;
    world.RunSeconds(0.7);
    std::erase_if(actor.superPowers, [&](const auto& power) { return power->Name() != move.move; });
    std::erase_if(actor.SpecialAttacks, [&](const auto& attack) { return attack->Name() != move.move; });
    if (move.kind != "SimpleWeapon") actor.damage = 0;  // flyers have no fists, and this is the damage of their shots
    actor.Activate();
    for (const auto& foe : foes) foe->Activate();
    const size_t actors = ActorsController::Instance()->CombatActors.size();
    const float speed = actor.meshAgent ? actor.meshAgent->speed : INFINITY;  // flyers have no agent that walks
    if (move.range == "OnDeath") {
        world.RunSeconds(3);
        actor.Die();
    }
    const Ref<CombatActorBase> alive(actor);
    for (int frame = 0; frame < 900; ++frame) {
        world.RunFrames(1);
        for (const auto& foe : foes)
            if (!foe || foe->health->currentHp < foe->health->maxHP) return "hurts";
        if (ActorsController::Instance()->CombatActors.size() > actors) return "calls";
        if (alive && !alive->gameObject.ActiveInHierarchy()) return "vanishes";
        if (alive && alive->meshAgent && alive->meshAgent->speed > speed * 1.2f) return "rushes";
    }
    return "does nothing";
}

TEST(Moves, AllOfThemDoSomething) {
    std::vector<MoveRow> moves;
    std::map<std::string, GameObjectType> carriers;
    {
        TestWorld world;
        moves = LoadMoves();
        for (const MoveRow& move : moves)
            if (const auto rows = Carriers(move.move); !rows.empty())
                carriers[move.move] = *EnumFromName<GameObjectType>(rows.front()->type);
    }
    const std::map<std::string, std::string> withoutDamage = {{"MinionsSuperPower", "calls"},
                                                              {"HamsterSuperPower", "hurts"},
                                                              {"TeleportationSpecialAttack", "vanishes"},
                                                              {"MovingBuffSpecialAttack", "rushes"},
                                                              {"BonecaSpecialAttack", "rushes"}};
    for (const MoveRow& move : moves) {
        ASSERT_TRUE(carriers.contains(move.move)) << "nobody has " << move.move;
        const auto other = withoutDamage.find(move.kind);
        // A move that does something else has a test of its own.
        if (move.damage == 0 && other == withoutDamage.end()) continue;
        EXPECT_EQ(Effect(move, carriers[move.move]), other == withoutDamage.end() ? "hurts" : other->second)
            << move.move << " of " << NameOf(carriers[move.move]);
    }
}

TEST(Moves, SlamsStrikeThreeTimes) {
    for (const auto type : {GameObjectType::Alpha, GameObjectType::WatchmanDoom}) {
        ActorWorld world;
        CombatActorBase& actor = world.Place(type, {0, 0, 0}, Enemies);
        CombatActorBase& foe = world.Spawn(Person, {0, 0, actor.currentSize + 0.8f}, Allias);
        foe.health->currentHp = 1e4f;
        actor.currentTarget = foe.transform;
        actor.superPowers.at(0)->SwitchActive(true, &foe.transform);
        int slams = 0;
        for (float before = 1e4f; actor.superPowers.at(0)->active; before = foe.health->currentHp) {
            world.RunFrames(1);
            slams += foe.health->currentHp < before;
        }
        EXPECT_EQ(slams, 3) << NameOf(type);
    }
}

TEST(Moves, AttackThatIsCutShortEnds) {
    ActorWorld world;
    CombatActorBase& actor = world.Place(GameObjectType::ToiletScientist, {0, 0, 0}, Enemies);
    CombatActorBase& foe = world.Spawn(Person, {0, 0, 8}, Allias);
    SuperPowerBase& power = *actor.superPowers.at(0);
    actor.SetAnimatorEnabled(true);
    power.SwitchActive(true, &foe.transform);
    world.RunSeconds(0.2);
    ASSERT_TRUE(power.active);
    actor.SetAnimatorTrigger("Agony");  // as when the actor burns
    world.RunSeconds(0.7);
    EXPECT_FALSE(power.active);
    EXPECT_EQ(foe.health->currentHp, foe.health->maxHP) << "before it threw anything";

    world.RunSeconds(6);
    power.SwitchActive(true, &foe.transform);
    actor.gameObject.SetActive(false);
    world.RunSeconds(0.2);
    actor.gameObject.SetActive(true);
    world.RunSeconds(0.2);
    EXPECT_FALSE(power.active) << "it was hidden meanwhile";
}

TEST(Moves, OneFoeTooNearDoesNotSilenceAMachineGun) {
    ActorWorld world;
    CombatActorBase& actor = world.Place(GameObjectType::SpiderMecha, {0, 0, 0}, Enemies);
    CombatActorBase& foe = world.Spawn(Person, {0, 0, 3}, Allias);
    auto& guns = dynamic_cast<MachinegunSuperPower&>(*actor.superPowers.at(0));
    guns.minDistForAttack = 5;
    guns.pauseTime = 1;
    guns.SwitchActive(true, &foe.transform);
    EXPECT_FALSE(guns.active || guns.isAble);
    world.RunSeconds(1.1);
    EXPECT_TRUE(guns.isAble);
}

// In a room guns are told to fire by their numbers.
TEST(Moves, MachineGunsAndThePistolOfAGunmanHaveNumbersOfTheirOwn) {
    ActorWorld world;
    const CombatActorBase& gunman = world.Spawn(GameObjectType::WSTFITO, {0, 0, 0}, Enemies);
    std::set<int> numbers;
    for (const SimpleWeapon* gun : gunman.GetComponentsInChildren<SimpleWeapon>(true)) numbers.insert(gun->_id);
    EXPECT_EQ(numbers.size(), 3u);
}

TEST(Moves, WhoIsRemovedWhileHeIsAwayNeverComesBack) {
    ActorWorld world;
    const Ref<CombatActorBase> clock(world.Place(GameObjectType::ClockMan, {0, 0, 0}, Enemies));
    CombatActorBase& foe = world.Spawn(Person, {0, 0, 12}, Allias);
    foe.health->currentHp = 1e6f;
    clock->Activate();
    ASSERT_TRUE(world.RunUntil([&] { return !clock->gameObject.ActiveInHierarchy(); }, 12));
    const Ref<SpecialAttacks::SpecialAttack> attack = clock->SpecialAttacks.at(0);
    Destroy(clock->gameObject);
    world.RunSeconds(4);
    EXPECT_FALSE(clock);
    EXPECT_FALSE(attack) << "its attack stands about alone";
}

// Expects that both players notice the same effects and pictures of an actor during this time.
void ExpectAllSeeTheSame(ActorRoom& room, int view, double seconds) {
    std::set<std::string> noticed[2];
    room.RunUntil(
        [&] {
            for (int player : {0, 1}) {
                const CombatActorBase* actor = room.Actor(player, view);
                const auto add = [&](const char* kind, const Component& each) {
                    noticed[player].insert(kind + each.transform.Parent()->gameObject.name + "/" + each.Name());
                };
                for (const auto* each : actor->GetComponentsInChildren<ParticleSystem>())
                    if (each->IsPlaying()) add("effect ", *each);
                for (const auto* each : actor->GetComponentsInChildren<MeshRenderer>()) add("picture ", *each);
                auto as = room.As(player);
                if (FindComponent<Bullet>()) noticed[player].insert("a shot");
            }
            return false;
        },
        seconds);
    EXPECT_EQ(noticed[0], noticed[1]);
}

TEST(Moves, LookTheSameToAllInARoom) {
    for (const GameObjectType type :
         {GameObjectType::ToiletFlameThrower, GameObjectType::ToiletScientist, GameObjectType::ToiletSmurf,
          GameObjectType::ToiletCrab, GameObjectType::Alpha, GameObjectType::PumpedDedevuzBrown, GameObjectType::Kinger,
          GameObjectType::Marla, GameObjectType::ToiletGmanUpgraded, GameObjectType::Googoogaga}) {
        SCOPED_TRACE(NameOf(type));
        ActorRoom room(2);
        const int victim = room.Spawn(0, Person, {0, 0, 3}), caster = room.Spawn(1, type, {0, 0, 0});
        ASSERT_TRUE(room.Actor(0, caster) && room.Actor(1, caster)) << NameOf(type);
        {
            auto as = room.As(1);
            CombatActorBase& actor = *room.Actor(1, caster);
            CombatActorBase& foe = *room.Actor(1, victim);
            actor.currentTarget = foe.transform;
            actor.SetIsActiveFlag(true);
            foe.isActive = room.Actor(0, victim)->isActive = true;
            actor.damage = 0;
            actor.superPowers.at(0)->SwitchActive(true, &foe.transform);
        }
        room.Settle();
        {
            auto as = room.As(0);
            EXPECT_TRUE(room.Actor(0, caster)->superPowers.at(0)->active) << NameOf(type) << ": the other sees it";
        }
        ExpectAllSeeTheSame(room, caster, 4);
        const float full = room.Actor(0, victim)->health->maxHP, left = room.Actor(0, victim)->health->currentHp;
        EXPECT_LT(left, full) << NameOf(type);
        EXPECT_EQ(left, room.Actor(1, victim)->health->currentHp) << NameOf(type);
    }
}

TEST(Moves, FriendsSeeBeamsLeaveTheirActorForItsVictim) {
    for (const auto type : {GameObjectType::Marla, GameObjectType::ToiletGmanUpgraded}) {
        SCOPED_TRACE(NameOf(type));
        ActorRoom room(2);
        const Vector3 place(30, 0, 30);  // far from the middle of the map
        const int victim = room.Spawn(0, Person, place + Vector3(0, 0, 4)), caster = room.Spawn(1, type, place);
        room.Actor(0, victim)->isActive = room.Actor(1, victim)->isActive = true;
        {
            auto as = room.As(1);
            room.Actor(1, caster)->superPowers.at(0)->SwitchActive(true, &room.Actor(1, victim)->transform);
        }
        bool isSeen = false;
        for (int frame = 0; frame < 36; ++frame) {
            room.Step();
            auto as = room.As(0);
            for (const LineRenderer* beam : room.Actor(0, caster)->GetComponentsInChildren<LineRenderer>()) {
                isSeen = true;
                EXPECT_LT(Vector3::Distance(beam->points.back(), place), 6) << frame;
            }
        }
        EXPECT_TRUE(isSeen);
    }
}

TEST(Moves, HelpersAndVictimsAreTheSameForAllInARoom) {
    ActorRoom room(2);
    const auto begin = [&](int caster, int victim) {
        auto as = room.As(1);
        CombatActorBase& actor = *room.Actor(1, caster);
        actor.SetIsActiveFlag(true);
        actor.currentTarget = room.Actor(1, victim)->transform;
        actor.superPowers.at(0)->SwitchActive(true, actor.currentTarget.Get());
    };
    const int victim = room.Spawn(0, Person, {0, 0, 5}), caller = room.Spawn(1, GameObjectType::NokPhone, {0, 0, 0});
    begin(caller, victim);
    ExpectAllSeeTheSame(room, caller, 3);
    for (int player : {0, 1}) EXPECT_FALSE(room.Actor(player, victim)) << player << " still sees who was struck down";

    const int other = room.Spawn(0, Person, {12, 0, 5}), summoner = room.Spawn(1, GameObjectType::Rumi, {12, 0, -5});
    begin(summoner, other);  // an ally; its helpers are animals, and must take its side
    room.RunSeconds(5);
    for (int player : {0, 1}) {
        auto as = room.As(player);
        int helpers = 0;
        for (CombatActorBase* each : World::Current().FindAll<CombatActorBase>())
            if (each->gameObjectType == GameObjectType::ReindeerTralala) {
                ++helpers;
                EXPECT_EQ(each->typeOfActor, Allias) << player;
            }
        EXPECT_EQ(helpers, 2) << player;
    }
}

TEST(Moves, NoMoreHelpersComeOnceTheirCallerIsDead) {
    ActorRoom room(1);
    const int foe = room.Spawn(0, Person, {0, 0, 8}), caller = room.Spawn(0, GameObjectType::NoobiniBoss, {0, 0, 0});
    auto as = room.As(0);
    CombatActorBase& actor = *room.Actor(0, caller);
    actor.superPowers.at(0)->SwitchActive(true, &room.Actor(0, foe)->transform);
    const auto count = [] { return FindComponents<CombatActorBase>().size(); };
    const size_t before = count();
    ASSERT_TRUE(room.RunUntil([&] { return count() > before; }, 4));
    actor.Die();
    room.RunSeconds(4);
    EXPECT_LE(count(), before + 1);
}

// Helpers don't stand on the roof of the house beside their caller. A caller that can walk nowhere has them on the
// other roofs.
TEST(Moves, HelpersStandWhereTheirCallerCanWalk) {
    const auto expectHelpers = [](Vector3 place, float away, std::vector<std::pair<Vector3, Vector3>> houses) {
        ActorWorld world;
        GameObject::Create("GameObjectManager").AddComponent<GameObjectManager>();
        for (const auto& [center, size] : houses) world.AddBox(center, size);
        CombatActorBase& caller = world.Spawn(GameObjectType::Rumi, place, Enemies);
        auto& power = dynamic_cast<MinionsSuperPower&>(*caller.superPowers.at(0));
        power._minOffsetFromActor = away;
        power._maxOffsetFromActor = away + 1;
        int helpers = 0;
        for (int call = 0; call < 5; ++call) {
            power.SwitchActive(true, nullptr);
            world.RunSeconds(2.3);
            for (CombatActorBase* each : FindComponents<CombatActorBase>()) {
                if (each->gameObjectType != GameObjectType::ReindeerTralala) continue;
                ++helpers;
                EXPECT_NEAR(each->transform.Position().y, place.y, 0.3f);
                each->DestroyMe();
            }
        }
        EXPECT_EQ(helpers, 10);
    };
    const Vector3 roof(3, 2, 3);
    expectHelpers({0, 0, 0}, 2, {{{4, 1.25f, 0}, {6, 2.5f, 8}}});
    expectHelpers({0, 2, 0}, 5,
                  {{{0, 1, 0}, {4, 2, 4}},
                   {{5.5f, 1, 5.5f}, roof},
                   {{-5.5f, 1, 5.5f}, roof},
                   {{5.5f, 1, -5.5f}, roof},
                   {{-5.5f, 1, -5.5f}, roof}});
}

// The giants stand where all that they fire at their foe explodes.
TEST(Moves, NobodyIsHurtByHisOwnRockets) {
    for (const GameObjectType type : {GameObjectType::TitanHuggyMecha, GameObjectType::ToiletAstroJuggernaut}) {
        SCOPED_TRACE(NameOf(type));
        ActorWorld world;
        GameObject::Create("GameObjectManager").AddComponent<GameObjectManager>();
        CombatActorBase& giant = world.Place(type, {0, 0, 0}, Enemies);
        CombatActorBase& foe = world.Spawn(Person, {0, 0, 6}, Allias);
        foe.health->currentHp = foe.health->maxHP = 1e5f;
        foe.damage = 0;
        giant.Activate();
        foe.Activate();
        world.RunSeconds(60);
        EXPECT_EQ(giant.health->currentHp, giant.health->maxHP);
        EXPECT_LT(foe.health->currentHp, 1e5f);
    }
}

TEST(Moves, HelpersCountForTheirCallersSideInAnArena) {
    ActorWorld world;
    GameObject::Create("GameObjectManager").AddComponent<GameObjectManager>();
    const auto& arena = GameObject::Create("Arena").AddComponent<PvpArenaUnitsHandler>();
    CombatActorBase& caller = world.Place(GameObjectType::Rumi, {0, 0, 0}, Enemies);
    CombatActorBase& foe = world.Spawn(Person, {0, 0, 8}, Allias);
    caller.superPowers.at(0)->SwitchActive(true, &foe.transform);
    world.RunSeconds(4);
    EXPECT_TRUE(arena.EnemyUnitsStand());
    EXPECT_FALSE(arena.PlayerUnitsStand());
}

TEST(Moves, WhoBlowsUpLeavesNothingUnlessRevived) {
    for (const bool isRevived : {false, true}) {
        ActorWorld world;
        const Ref<CombatActorBase> bomb(world.Place(GameObjectType::ToiletWarhead, {0, 0, 0}, Enemies));
        CombatActorBase& foe = world.Spawn(Person, {0, 0, 3}, Allias);
        bomb->currentTarget = foe.transform;
        bomb->Die();
        world.RunSeconds(1.5);
        EXPECT_LT(foe.health->currentHp, foe.health->maxHP);
        if (isRevived) bomb->ToolGunResurrect();
        world.RunRealSeconds(5);
        EXPECT_EQ(bool(bomb), isRevived);
    }
}

TEST(Moves, APowerStrikesAlsoWhenAStompEndsMeanwhile) {
    ActorWorld world;
    CombatActorBase& actor = world.Place(GameObjectType::HellDt, {0, 0, 0}, Enemies);
    CombatActorBase& foe = world.Spawn(Person, {0, 0, actor.currentSize + 1}, Allias);
    foe.health->currentHp = 1e4f;
    actor.SpecialAttacks.at(0)->StartAttack(&foe.transform);
    world.RunSeconds(0.95);
    const float before = foe.health->currentHp;
    actor.superPowers.at(0)->SwitchActive(true, &foe.transform);
    world.RunSeconds(1);
    EXPECT_LT(foe.health->currentHp, before);
}

}  // namespace
}  // namespace game
