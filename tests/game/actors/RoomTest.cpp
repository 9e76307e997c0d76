#include <gtest/gtest.h>

#include <cmath>
#include <map>

#include "actors/kinds/Drone.h"
#include "actors/kinds/Stalker.h"
#include "actors/kinds/WormAnimation.h"
#include "catalogue/InteractableGravyObject.h"
#include "core/CustomGameplayTools.h"
#include "engine/data/Files.h"
#include "engine/render/SkinnedMeshRenderer.h"
#include "game/actors/ActorRoom.h"
#include "game/online/MapRoom.h"
#include "online/lobby/GameMode.h"
#include "online/session/NetCore.h"
#include "weapons/Bullet.h"

namespace game {
namespace {

TEST(ActorsInARoom, AgreeOnDamageAndDeath) {
    ActorRoom room(2);
    const int view = room.Spawn(1, GameObjectType::CameraMan, {0, 0, 0});
    ASSERT_TRUE(room.Actor(0, view) && room.Actor(1, view));
    const float full = room.Actor(0, view)->health->maxHP;
    const auto hit = [&](int player, float damage) {
        auto as = room.As(player);
        room.Actor(player, view)->health->TakeDamage(damage, false);
    };
    const auto left = [&](int player) { return room.Actor(player, view)->health->currentHp; };

    // Every device sees the same bullet hit. The host alone counts it.
    hit(1, 10);
    room.Settle();
    EXPECT_EQ(left(1), full);
    hit(0, 10);
    room.Settle();
    EXPECT_EQ(left(0), full - 10);
    EXPECT_EQ(left(1), full - 10);

    hit(0, full);
    room.Settle();
    for (int player : {0, 1}) {
        EXPECT_TRUE(room.Actor(player, view)->dead) << player;
        EXPECT_TRUE(room.Actor(player, view)->Ragdoll()->IsRagdolled()) << player;
    }

    // A player who comes later finds the actor dead.
    const int late = room.AddPlayer();
    room.Furnish(late);
    room.Join();
    room.RunSeconds(2);
    ASSERT_TRUE(room.Actor(late, view));
    EXPECT_TRUE(room.Actor(late, view)->dead);
}

// Each player may have chosen other hit points in his menu.
TEST(ActorsInARoom, AreAsStrongForAllAsWhoeverPlacedThemLikes) {
    ActorRoom room(3);
    const std::string person = std::to_string(int(Person));
    for (const auto& [player, hp] : {std::pair(0, "1000"), {1, "60"}, {2, "20"}}) {
        auto as = room.As(player);
        Files::Write(Files::Root() / "SkillsSettings",
                     R"({"characterSkills":[{"character":)" + person + R"(,"hp":)" + hp + R"(,"dmg":0}]})");
    }
    const int view = room.Spawn(1, Person, {0, 0, 0});
    const auto hit = [&](float damage) {
        auto as = room.As(0);
        room.Actor(0, view)->health->TakeDamage(damage, false);
    };
    hit(30);
    const int late = room.AddPlayer();
    room.Furnish(late);
    room.Join();
    room.RunSeconds(2);
    for (int player : {0, 1, 2, late}) {
        ASSERT_TRUE(room.Actor(player, view)) << player;
        EXPECT_EQ(room.Actor(player, view)->health->maxHP, 60) << player;
        EXPECT_EQ(room.Actor(player, view)->health->currentHp, 30) << player;
        EXPECT_FALSE(room.Actor(player, view)->dead) << player;
    }
    hit(30);
    room.Settle();
    for (int player : {0, 1, 2, late}) EXPECT_TRUE(room.Actor(player, view)->dead) << player;
}

// Returns what a player's device knows of an actor.
std::string FateOf(ActorRoom& room, int player, int view) {
    const CombatActorBase* actor = room.Actor(player, view);
    if (!actor) return "gone";
    auto as = room.As(player);
    const auto& fallen = ActorsController::Instance()->DeadActors;
    return std::to_string(int(std::max(actor->health->currentHp, 0.0f))) + (actor->dead ? ", lies there" : "") +
           (std::ranges::count(fallen, actor, &Ref<CombatActorBase>::Get) == 1 ? ", is among the dead" : "");
}

// On bad lines hits, states and tools arrive in another order on each device.
TEST(ActorsInARoom, DieForAllOrForNobody) {
    ActorRoom room(3);
    room.SetLine(1, 0.05, 0.05, 0.2);
    room.SetLine(2, 0.25);
    const int shot = room.Spawn(0, Person, {0, 0, 0}), ofGuest = room.Spawn(2, Person, {4, 0, 0}),
              frozen = room.Spawn(0, Person, {8, 0, 0});
    const float full = room.Actor(0, shot)->health->maxHP;
    const auto hit = [&](int view, float part, int times) {
        for (int i = 0; i < times; ++i, room.RunSeconds(0.05)) {
            auto as = room.As(0);
            room.Actor(0, view)->health->TakeDamage(full * part, false);
        }
    };
    const auto expectForAll = [&](int view, const std::string& fate) {
        room.RunSeconds(2);
        for (int player : {0, 1, 2}) EXPECT_EQ(FateOf(room, player, view), fate) << player;
    };
    hit(shot, 0.05f, 18);
    expectForAll(shot, std::to_string(int(full / 10)));
    hit(shot, 0.1f, 1);
    expectForAll(shot, "0, lies there, is among the dead");
    hit(ofGuest, 0.1f, 10);
    expectForAll(ofGuest, "0, lies there, is among the dead");
    {
        auto as = room.As(2);
        CustomGameplayTools::InvokeActionForAllGameTypes(&CombatActorBase::FreezeIce, room.Actor(2, frozen), {},
                                                         Target::All);
    }
    hit(frozen, 0.5f, 1);  // arrives at the others before the ice, and at player 2 after it
    expectForAll(frozen, std::to_string(int(full / 2)));

    const int immortal = room.Spawn(1, Person, {16, 0, 0});
    {
        auto as = room.As(0);
        CustomGameplayTools::InvokeActionForAllGameTypes(&CombatActorBase::Immortal, room.Actor(0, immortal), {},
                                                         Target::All);
    }
    hit(immortal, 2, 1);
    expectForAll(immortal, std::to_string(int(full)));
    {
        auto as = room.As(1);
        for (const bool on : {true, false}) room.Actor(1, immortal)->SetControlledByTornado(on);
    }
    expectForAll(immortal, "0, lies there, is among the dead");

    const int floating = room.Spawn(1, Person, {12, 0, 0});
    {
        auto as = room.As(0);
        room.Actor(0, floating)->interactableGravyObject->ApplyLevitation(Vector3::Up);
    }
    room.RunSeconds(1);
    const int late = room.AddPlayer();
    room.Furnish(late);
    room.Join();
    room.RunSeconds(2);
    for (int view : {shot, ofGuest, frozen, floating})
        EXPECT_EQ(FateOf(room, late, view), FateOf(room, 0, view)) << view << " for who comes late";
}

// New bosses can't be hurt at first.
TEST(ActorsInARoom, ABossIsDeadForWhoeverCameJustBeforeItsEnd) {
    ActorRoom room(1);
    const auto enter = [&](int player) {
        auto as = room.As(player);
        TarnwickOnline::NetCore::LastSelectedRoom().Mode = GameMode::KillOrDie;
    };
    enter(0);
    const int boss = room.Spawn(0, Person, {0, 0, 0});
    room.RunSeconds(3);
    const int late = room.AddPlayer();
    room.Furnish(late);
    enter(late);
    room.Join();
    room.RunSeconds(1);
    {
        auto as = room.As(0);
        room.Actor(0, boss)->health->TakeDamage(1000, false);
    }
    room.RunSeconds(1);
    EXPECT_EQ(FateOf(room, late, boss), "0, lies there, is among the dead");
}

// Otherwise the body would stop shots on this device.
TEST(ActorsInARoom, HaveNoHitPointsLeftWhenAnEarlierStateArrivesAfterTheirDeath) {
    ActorRoom room(3);
    const int view = room.Spawn(1, Person, {0, 0, 0});
    const float full = room.Actor(0, view)->health->maxHP;
    room.SetLine(1, 0.1);
    for (const float damage : {full / 2, full}) {
        auto as = room.As(0);
        room.Actor(0, view)->health->TakeDamage(damage, false);
        room.RunSeconds(0.15);
    }
    room.RunSeconds(1);
    for (int player : {0, 1, 2}) {
        EXPECT_TRUE(room.Actor(player, view)->dead) << player;
        EXPECT_LE(room.Actor(player, view)->health->currentHp, 0) << player;
    }
}

TEST(ActorsInARoom, AgreeOnWhatHitsThemInTheMomentTheyAppear) {
    ActorRoom room(3);
    int view = 0;
    {
        auto as = room.As(1);
        auto* shell = GameObjectManager::Instance()->SpawnNewObjectInRealtimeNetwork(Person, {}, {}, false, false, "");
        view = ViewOf(shell->gameObject)->Id();
    }
    ASSERT_TRUE(room.RunUntil([&] {
        auto as = room.As(2);
        NetworkView* seen = Realtime().FindView(view);
        return seen && seen->Call("SendRpcToChild", Target::Others, "SyncDamage", std::vector<std::string>{"10"});
    }));
    room.RunSeconds(2);
    for (int player : {0, 1, 2}) {
        ASSERT_TRUE(room.Actor(player, view)) << player;
        const CombatActorHealth& health = *room.Actor(player, view)->health;
        EXPECT_EQ(health.currentHp, health.maxHP - 10) << player;
    }
}

TEST(ThingsInARoom, FlyEvenlyForAll) {
    ActorRoom room(2);
    const int view = room.Spawn(1, GameObjectType::Barrel, {0, 20, 0});
    const auto thing = [&](int player) {
        auto as = room.As(player);
        return Realtime().FindView(view)->GetComponentInChildren<InteractableGravyObject>();
    };
    {
        auto as = room.As(1);
        thing(1)->SetRbKinematic(false);
        thing(1)->SetRbGravity(false);
        thing(1)->SetRbVelocity({6, 0, 0});
    }
    room.RunSeconds(1);
    float before = thing(0)->transform.Position().x, slowest = 100, fastest = 0;
    for (int i = 0; i < 60; ++i) {
        room.Step();
        const float now = thing(0)->transform.Position().x, speed = (now - std::exchange(before, now)) * 60;
        slowest = std::min(slowest, speed);
        fastest = std::max(fastest, speed);
    }
    EXPECT_GT(slowest, 4);
    EXPECT_LT(fastest, 8);
}

// On the flat ground of other tests, the air counts as ground that can be walked on.
TEST(ActorsInARoom, FlyersHuntThePlayer) {
    MapRoom room("Flatgrass", 1);
    auto as = room.As(0);
    const Vector3 place = NetPlayer::Instance()->transform.Position() + Vector3(6, 0.3f, 6);
    auto* shell = GameObjectManager::Instance()->SpawnNewObjectInRealtimeNetwork(GameObjectType::ToiletHelicopter,
                                                                                 place, {}, true, false, "");
    room.RunSeconds(3);
    auto* flyer = shell->GetComponentInChildren<CombatActorBase>(true);
    flyer->Activate();
    EXPECT_TRUE(room.RunUntil([&] { return flyer->transform.Position().y > 8 && flyer->currentTarget; }, 10));
}

TEST(ActorsInARoom, ADroneStaysWithItsPlayerAndAllSeeItShoot) {
    MapRoom room("Flatgrass", 3);
    room.Go(1, {20, 0.1f, 0});
    room.Go(2, {-20, 0.1f, 0});
    const auto spawn = [&](int player, GameObjectType type, Vector3 place) {
        auto as = room.As(player);
        auto* shell = GameObjectManager::Instance()->SpawnNewObjectInRealtimeNetwork(type, place, {}, true, false, "");
        return ViewOf(shell->gameObject)->Id();
    };
    const auto drone = [&](int player, int view) {
        auto as = room.As(player);
        NetworkView* shell = Realtime().FindView(view);
        return shell ? shell->GetComponentInChildren<Drone>() : nullptr;
    };
    const int view = spawn(1, GameObjectType::Drone, {22, 3, 4});
    room.RunSeconds(5);
    for (int player : {0, 1, 2}) {
        ASSERT_TRUE(drone(player, view)) << player;
        const Vector3 place = drone(player, view)->transform.Position();
        EXPECT_LT(Vector3::Distance(place, room.Own(1).transform.Position()), 20) << player;
        EXPECT_LT(Vector3::Distance(place, drone(1, view)->transform.Position()), 0.5f) << player;
    }
    // Another player carries the drone off. Once he lets go of it, it flies back.
    const auto held = [&](int player) { return drone(player, view)->GetComponent<InteractableGravyObject>(); };
    {
        auto as = room.As(2);
        held(2)->TakeOver();
        held(2)->Grab(true);
    }
    room.RunSeconds(2);
    {
        auto as = room.As(2);
        ASSERT_TRUE(held(2)->IsMine());
        held(2)->Throw();
    }
    room.RunSeconds(5);
    EXPECT_LT(Vector3::Distance(drone(0, view)->transform.Position(), room.Own(1).transform.Position()), 20);
    // An enemy comes, at which the drone shoots. Each device has its own copy of every shot.
    const int foe = spawn(0, GameObjectType::ToiletSoldier, {26, 0, 8});
    room.RunSeconds(2);
    const auto actor = [&](int player) {
        auto as = room.As(player);
        return Realtime().FindView(foe)->GetComponentInChildren<CombatActorBase>();
    };
    {
        auto as = room.As(0);
        CustomGameplayTools::InvokeActionForAllGameTypes("Activate", actor(0), {}, Target::All);
    }
    const auto shoots = [&](int player) {
        auto as = room.As(player);
        const auto shots = FindComponents<Bullet>();
        return std::ranges::any_of(shots,
                                   [&](const Bullet* shot) { return shot->gameObject.Layer() == Layer::AllyShots; });
    };
    EXPECT_TRUE(room.RunUntil([&] { return shoots(0) && shoots(1) && shoots(2); }, 10));
    EXPECT_TRUE(room.RunUntil([&] { return actor(2)->health->currentHp < actor(2)->health->maxHP; }, 10));
}

TEST(ActorsInARoom, ShowTheSameFight) {
    ActorRoom room(2);
    const int stalker = room.Spawn(1, GameObjectType::Stallker, {0, 0, -6});
    const int victim = room.Spawn(0, GameObjectType::CameraMan, {0, 0, 6});
    const auto actor = [&](int player, int view) {
        auto* found = dynamic_cast<Stalker*>(room.Actor(player, view));
        return found;
    };
    ASSERT_TRUE(actor(0, stalker) && actor(1, stalker) && room.Actor(1, victim));
    {
        auto as = room.As(1);
        CustomGameplayTools::InvokeActionForAllGameTypes("Activate", actor(1, stalker), {}, Target::All);
    }
    const auto burns = [&](int player) {
        const auto& states = actor(player, stalker)->beams.states;
        return !states.empty() && states[0];
    };
    EXPECT_TRUE(room.RunUntil([&] { return burns(0) && burns(1); }, 6)) << "the other player sees no beam";
    const auto left = [&](int player) { return room.Actor(player, victim)->health->currentHp; };
    const float full = room.Actor(0, victim)->health->maxHP;
    EXPECT_TRUE(room.RunUntil([&] { return left(0) < full; }, 6));
    EXPECT_TRUE(room.RunUntil([&] { return room.Actor(0, victim)->dead && room.Actor(1, victim)->dead; }, 60));
    room.Settle();
    EXPECT_LE(left(1), 0);
}

// All players see the same actors strike, get hurt and die, for all kinds of fighters. So does a player who comes in
// the middle.
TEST(ActorsInARoom, AllSeeTheSameFightAlsoThoseWhoComeLater) {
    for (const GameObjectType type :
         {Person, GameObjectType::ToiletSoldier, GameObjectType::ToiletHelicopter, GameObjectType::HungryWorm,
          GameObjectType::SpiderMecha, GameObjectType::ToiletScientist, GameObjectType::ToiletCrab}) {
        SCOPED_TRACE(NameOf(type));
        ActorRoom room(2);
        const int fighter = room.Spawn(1, type, {0, 0, -4}),
                  victim = room.Spawn(0, GameObjectType::SuperMan, {0, 0, 4});
        ASSERT_TRUE(room.Actor(0, fighter) && room.Actor(1, victim));
        for (int player : {0, 1}) {
            auto as = room.As(player);
            room.Actor(player, fighter)->targets.ChangeTypeOfActor(Enemies);
        }
        const auto tell = [&](const char* what) {
            auto as = room.As(1);
            CustomGameplayTools::InvokeActionForAllGameTypes(what, room.Actor(1, fighter), {}, Target::All);
        };
        tell("Activate");
        const auto left = [&](int player) { return room.Actor(player, victim)->health->currentHp; };
        const float full = left(0);
        bool walks = false;  // as the other player sees it
        ASSERT_TRUE(room.RunUntil(
            [&] {
                const CombatActorBase& copy = *room.Actor(0, fighter);
                walks |= copy.IsInState({"mixamo_com_run"}) && copy.anim->GetFloat("Speed") > 1;
                return left(0) < full;
            },
            20));
        EXPECT_TRUE(walks || type != Person);  // the other types strike from where they stand
        const int late = room.AddPlayer();
        room.Furnish(late);
        room.Join();
        ASSERT_TRUE(room.RunUntil([&] { return room.Actor(late, victim) && room.Actor(late, fighter); }, 3));
        const auto strikes = [&](int player) {
            const CombatActorBase& actor = *room.Actor(player, fighter);
            return actor.Flies() || actor.IsInState({"Fight", "attack0", "attack1", "attack2", "attack3", "Shoot",
                                                     "Glare", "SuperPower"});
        };
        EXPECT_TRUE(room.RunUntil([&] { return strikes(0) && strikes(1) && strikes(late); }, 5));
        tell("Deactivate");
        room.RunSeconds(1);
        EXPECT_EQ(left(0), left(1));
        EXPECT_EQ(left(0), left(late)) << "who comes later sees him unhurt";
        tell("Activate");
        ASSERT_TRUE(room.RunUntil([&] { return room.Actor(0, victim)->dead; }, 60));
        room.Settle();
        for (int player : {0, 1, late}) {
            EXPECT_TRUE(room.Actor(player, victim)->dead) << player;
            EXPECT_FALSE(room.Actor(player, fighter)->dead) << player;
            EXPECT_LT(Vector3::Distance(room.Actor(player, fighter)->transform.Position(),
                                        room.Actor(1, fighter)->transform.Position()),
                      0.6f)
                << player;
        }
    }
}

// Returns what every player must see alike, by the view of each actor.
std::map<int, std::string> SeenBy(ActorRoom& room, int player) {
    auto as = room.As(player);
    std::map<int, std::string> seen;
    for (const CombatActorBase* actor : World::Current().FindAll<CombatActorBase>()) {
        std::string& text = seen[ViewOf(actor->gameObject)->Id()];
        text = std::string(NameOf(actor->gameObjectType)) + " of side " + std::to_string(int(actor->typeOfActor)) +
               (actor->dead ? " is dead" : " has " + std::to_string(int(actor->health->currentHp))) + ", size " +
               std::to_string(int(std::lround(10 * actor->transform.LocalScale().y))) +
               (actor->virused ? ", infected" : "");
    }
    return seen;
}

// Powers, helpers, giants and infected actors of two players fight each other, while the host leaves and another player
// comes.
TEST(ActorsInARoom, AMeleeOutlastsItsHostAndIsTheSameForAll) {
    using enum GameObjectType;
    for (const std::vector<GameObjectType>& fighters :
         {std::vector{ToiletFlameThrower, ToiletScientist, ToiletCrab, Alpha, Kinger},
          std::vector{Rumi, HungryWorm, ToiletHelicopter, Stallker, SuperMan}}) {
        ActorRoom room(3);
        const auto tell = [&](int player, int view, const char* what, const ValueList& args) {
            auto as = room.As(player);
            if (CombatActorBase* actor = room.Actor(player, view))
                CustomGameplayTools::InvokeActionForAllGameTypes(what, actor, args);
        };
        std::vector<int> victims;
        std::vector<std::tuple<int, int, TypeOfActor>> all;
        for (size_t i = 0; i < fighters.size(); ++i) {
            const float x = float(i) * 3 - 6;
            const int owner = 1 + int(i % 2), other = 3 - owner;
            const int fighter = room.Spawn(owner, fighters[i], {x, 0, -6});
            victims.push_back(room.Spawn(other, Person, {x, 0, 6}));
            all.insert(all.end(), {{owner, fighter, Enemies}, {other, victims.back(), Allias}});
        }
        // Each actor takes its side and begins to fight.
        for (const auto& [owner, view, side] : all) tell(owner, view, "JoinAsMinion", {int(side)});
        tell(1, victims[0], "ChangeScale", {true});
        tell(0, victims[1], "Virus", {true});
        room.RunSeconds(2);
        {
            auto as = room.As(0);
            Realtime().LeaveRoom();
        }
        room.RunSeconds(1);
        const auto left = [&](int player) {
            float sum = 0;
            for (int view : victims)
                if (const auto* actor = room.Actor(player, view)) sum += std::max(actor->health->currentHp, 0.0f);
            return sum;
        };
        const float before = left(1);
        const int late = room.AddPlayer();
        room.Furnish(late);
        room.Connect(late);
        room.Client(late).JoinRoom("room");
        room.RunSeconds(7);
        EXPECT_LT(left(1), before) << "nobody is hurt any more";
        for (int player : {1, 2})
            for (const auto& [view, text] : SeenBy(room, player)) tell(player, view, "Deactivate", {});
        room.RunSeconds(4);  // until fires and flying shots have ended
        EXPECT_EQ(SeenBy(room, 1), SeenBy(room, 2));
        EXPECT_EQ(SeenBy(room, 1), SeenBy(room, late)) << "who came later";
    }
}

// The copy of an actor that has lost its ground never comes to rest, so it doesn't wait for that before it returns.
TEST(ActorsInARoom, WhoFallsOutOfTheWorldOnOneDeviceIsBackWhereHisOwnerSeesHim) {
    ActorRoom room(2);
    const int view = room.Spawn(0, Person, {0, 0, 0});
    const auto hips = [&](int player) { return room.Actor(player, view)->Ragdoll()->root->transform.Position(); };
    {
        auto as = room.As(1);
        room.Actor(1, view)->Ragdoll()->SetIsRagdolled(true);
        room.RunSeconds(0.1);
        for (const Ref<Body>& limb : room.Actor(1, view)->Ragdoll()->rigidBodies) limb->SetVelocity({100, 10, 0});
    }
    room.RunSeconds(4);
    EXPECT_LT(Vector3::Distance(hips(1), hips(0)), 0.5f);
}

TEST(ActorsInARoom, GoLimpForFriendsWhenTheyFallFarAndNotWhenTheyAreMoved) {
    for (const bool falls : {true, false}) {
        ActorRoom room(2);
        const int view = room.Spawn(0, Person, {0, 0, 0});
        const auto moveTo = [&](float height) {
            auto as = room.As(0);
            room.Actor(0, view)->transform.SetPosition({0, height, 0});
        };
        {
            auto as = room.As(0);
            room.Actor(0, view)->interactableGravyObject->Grab(true);
        }
        moveTo(20);
        room.RunSeconds(1);
        if (falls) {
            auto as = room.As(0);
            room.Actor(0, view)->interactableGravyObject->Throw();
        } else {
            moveTo(0);
        }
        const auto isLimp = [&](int player) { return room.Actor(player, view)->Ragdoll()->IsRagdolled(); };
        EXPECT_EQ(room.RunUntil([&] { return isLimp(0) || isLimp(1); }, 2), falls);
        room.RunSeconds(0.2);
        EXPECT_EQ(isLimp(1), falls) << "would hang in the air";
    }
}

TEST(ActorsInARoom, WhoComesLateSeesTheFrozenWhereTheyLie) {
    ActorRoom room(2);
    const int view = room.Spawn(0, Person, {0, 0.1f, 4});
    {
        auto as = room.As(0);
        room.Actor(0, view)->interactableGravyObject->Push({0, 0.5f, 1}, 400);
    }
    room.RunSeconds(1);
    {
        auto as = room.As(1);
        CustomGameplayTools::InvokeActionForAllGameTypes("FreezeIce", room.Actor(1, view));
    }
    room.RunSeconds(4);
    const int late = room.AddPlayer();
    room.Furnish(late);
    room.Join();
    room.RunSeconds(3);
    const auto hips = [&](int player) {
        return room.Actor(player, view)->interactableGravyObject->rootBone->Position();
    };
    ASSERT_GT(Vector3::Distance(hips(0), {0, 0, 4}), 3);
    for (const int player : {1, late}) EXPECT_LT(Vector3::Distance(hips(player), hips(0)), 0.5f) << player;
}

TEST(ActorsInARoom, WhoComesLateSeesRevivedCreaturesStand) {
    ActorRoom room(1);
    const int view = room.Spawn(0, GameObjectType::ZoochosisPig, {0, 0, 0});
    {
        auto as = room.As(0);
        room.Actor(0, view)->health->TakeDamage(1000, false);
    }
    room.RunSeconds(3);
    {
        auto as = room.As(0);
        CustomGameplayTools::InvokeActionForAllGameTypes(&CombatActorBase::ToolGunResurrect, room.Actor(0, view));
    }
    room.RunSeconds(5);
    const int late = room.AddPlayer();
    room.Furnish(late);
    room.Join();
    room.RunSeconds(3);
    const CombatActorBase& pig = *room.Actor(late, view);
    EXPECT_FALSE(pig.dead);
    EXPECT_LT(Vector3::Angle(pig.visual->GetTransform().Up(), Vector3::Up), 20) << "it lies";
}

TEST(ActorsInARoom, AnimalsWanderForAllAlike) {
    ActorRoom room(2);
    const int pig = room.Spawn(1, GameObjectType::ZoochosisPig, {0, 0, 0});
    ASSERT_TRUE(room.Actor(0, pig) && room.Actor(1, pig));
    {
        auto as = room.As(0);  // any player may wake the pig
        CustomGameplayTools::InvokeActionForAllGameTypes("Activate", room.Actor(0, pig), {}, Target::All);
    }
    float farthest = 0, apart = 0, pace = 0;
    for (int i = 0; i < 40; ++i) {
        room.RunSeconds(0.25);
        const Vector3 own = room.Actor(1, pig)->transform.Position();
        farthest = std::max(farthest, own.Length());
        apart = std::max(apart, Vector3::Distance(own, room.Actor(0, pig)->transform.Position()));
        pace = std::max(pace, room.Actor(0, pig)->anim->GetFloat("Speed"));
    }
    EXPECT_GT(farthest, 3);
    EXPECT_LT(apart, 1.2f);
    EXPECT_GT(pace, 1) << "it slides about without moving its legs";
}

TEST(ActorsInARoom, DropWhatNoActorIs) {
    ActorRoom room(2);
    const int view = room.Spawn(1, Person, {0, 0, 0});
    CombatActorBase &own = *room.Actor(1, view), &copy = *room.Actor(0, view);
    const auto sends = [&](auto&& change) {
        change();
        room.Settle();
        return copy.Kills;
    };
    const std::string name = own.Nickname;
    EXPECT_EQ(sends([&] { own.Kills = 3; }), 3);
    EXPECT_EQ(sends([&] { own.Kills = -4; }), 3);
    own.Kills = 5;
    EXPECT_EQ(sends([&] { own.Team = TeamType(99); }), 3) << "the whole message is dropped";
    own.Team = TeamType::None;
    EXPECT_EQ(sends([&] { own.Nickname = std::string(2000, 'x'); }), 3);
    own.Nickname = name;
    EXPECT_EQ(sends([] {}), 5);
    EXPECT_EQ(copy.Nickname, name);
    EXPECT_EQ(copy.Team, TeamType::None);
}

// The controller tells its friends that the animator of a bot runs, while their copies may still lie.
TEST(ActorsInARoom, BotsOfATeamGetUpOnAllDevices) {
    ActorRoom room(2);
    for (int player : {0, 1}) {
        auto as = room.As(player);
        TarnwickOnline::NetCore::LastSelectedRoom().Mode = GameMode::Shooter5x5;
    }
    const int view = room.Spawn(1, GameObjectType::TeamHuman, {0, 0, 0});
    {
        auto as = room.As(1);
        room.Actor(1, view)->SetTeam(TeamType::Alpha);
    }
    room.Settle();
    QelRagdoll& copy = *room.Actor(0, view)->Ragdoll();
    {
        auto as = room.As(0);
        copy.RagdollIn();
    }
    for (int i = 0; i < 60; ++i) {
        room.Actor(1, view)->Kills = i;  // makes the controller send its state again
        room.RunSeconds(0.1);
    }
    EXPECT_EQ(copy.State(), RagdollState::Animated);
}

TEST(ActorsInARoom, WearTheColoursOfTheirTeam) {
    using enum TeamType;
    ActorRoom room(2);
    for (int player : {0, 1}) {
        auto as = room.As(player);
        TarnwickOnline::NetCore::LastSelectedRoom().Mode = GameMode::Shooter5x5;
    }
    const int views[] = {room.Spawn(1, GameObjectType::TeamHuman, {0, 0, 0}),
                         room.Spawn(1, GameObjectType::TeamHuman, {4, 0, 0})};
    {
        auto as = room.As(1);
        room.Actor(1, views[0])->SetTeam(Alpha);
        room.Actor(1, views[1])->SetTeam(Delta);
    }
    room.Settle();
    for (const bool thawed : {false, true})
        for (int player : {0, 1}) {
            const auto paint = [&](int view) {
                auto as = room.As(player);
                CombatActorBase& actor = *room.Actor(player, view);
                if (thawed) actor.FreezeIce(), actor.UnFreeze();
                return actor.GetComponentInChildren<SkinnedMeshRenderer>()->materials.front()->color;
            };
            EXPECT_GT(paint(views[0]).b, paint(views[0]).r) << player << thawed;
            EXPECT_GT(paint(views[1]).r, paint(views[1]).b) << player << thawed;
        }
}

TEST(ActorsInARoom, SeeAWormGrow) {
    ActorRoom room(2);
    const int worm = room.Spawn(1, GameObjectType::HungryWorm, {0, 0, 0});
    ASSERT_TRUE(room.Actor(0, worm) && room.Actor(1, worm));
    const auto rings = [&](int player) {
        const auto& all = room.Actor(player, worm)->GetComponent<WormAnimation>()->_bodyParts;
        return std::ranges::count_if(all, [](const auto& ring) { return ring->gameObject.ActiveSelf(); });
    };
    const auto before = rings(0);
    {
        auto as = room.As(1);
        room.Actor(1, worm)->OnKill();
    }
    room.Settle();
    for (int player : {0, 1}) EXPECT_EQ(rings(player), before + 1) << player;
}

// A player dies on his own device, which hears of the blow later than that of the worm.
TEST(ActorsInARoom, AWormGrowsWhenItKillsAFriend) {
    MapRoom room("Flatgrass", 2);
    room.Go(0, {-60, 0.1f, 0});
    room.Go(1, {30, 0.1f, 0});
    auto as = room.As(0);
    auto* shell = GameObjectManager::Instance()->SpawnNewObjectInRealtimeNetwork(GameObjectType::HungryWorm,
                                                                                 {33, 0.1f, 4}, {}, true, false, "");
    room.RunSeconds(3);
    auto& worm = *shell->GetComponentInChildren<CombatActorBase>();
    const auto rings = [&] {
        return std::ranges::count_if(worm.GetComponent<WormAnimation>()->_bodyParts,
                                     [](const auto& ring) { return ring->gameObject.ActiveSelf(); });
    };
    worm.damage = 1000;
    worm.Activate();
    EXPECT_TRUE(room.RunUntil([&] { return rings() > 7; }, 10));
    room.RunSeconds(1);
    EXPECT_EQ(rings(), 8);
}

TEST(ActorsInARoom, ListenOnlyToThoseWhoMaySpeak) {
    ActorRoom room(3);
    const int view = room.Spawn(1, GameObjectType::CameraMan, {0, 0, 0});
    ASSERT_TRUE(room.Actor(0, view));
    const float full = room.Actor(0, view)->health->maxHP;
    // Player 2 neither owns the actor nor is he the host.
    const auto forge = [&](const char* method, const ValueList& args) {
        auto as = room.As(2);
        CustomGameplayTools::InvokeActionForAllGameTypes(method, room.Actor(2, view), args, Target::Others);
    };
    forge("SyncDamage", {-500.0f});
    forge("SetMaxHp", {1.0f});
    forge("DestroyMeDelay", {0.1f});
    forge("ForceAwakeFromDeath", {Vector3(0, 500, 0), Quaternion()});
    forge("StartDisolve", {});
    room.RunSeconds(3);
    for (int player : {0, 1}) {
        CombatActorBase* actor = room.Actor(player, view);
        ASSERT_TRUE(actor) << player;
        EXPECT_EQ(actor->health->maxHP, full) << player;
        EXPECT_EQ(actor->health->currentHp, full) << player;
        EXPECT_LT(actor->transform.Position().y, 1) << player;
    }
    forge("SyncDamage", {30.0f});
    room.Settle();
    EXPECT_EQ(room.Actor(1, view)->health->currentHp, full - 30) << "players' powers hurt actors directly";
}

TEST(ActorsInARoom, GrowAndShrinkWithinTheirLimits) {
    ActorRoom room(3);
    const int view = room.Spawn(1, GameObjectType::CameraMan, {0, 0, 0});
    for (const auto& [grows, least, most] : {std::tuple(true, 2.9f, 3.4f), std::tuple(false, 0.44f, 0.55f)}) {
        for (int shot = 0; shot < 30; ++shot) {
            {
                auto as = room.As(0);
                CustomGameplayTools::InvokeActionForAllGameTypes(
                    "ChangeScale", room.Actor(0, view)->interactableGravyObject.Get(), {grows});
            }
            room.RunSeconds(0.1);
        }
        for (const int player : {0, 1, 2}) {
            const float size = room.Actor(player, view)->transform.LocalScale().x;
            EXPECT_GT(size, least) << player;
            EXPECT_LT(size, most) << player;
        }
    }
}

// The other player freezes the fighter, takes it in his hand, or kills it.
TEST(ActorsInARoom, NothingOfAnAttackOutlastsWhatEndsIt) {
    for (const GameObjectType type : {GameObjectType::Stallker, GameObjectType::Sun_1, GameObjectType::ToiletCrab,
                                      GameObjectType::ToiletHelicopter, GameObjectType::ToiletFlameThrower})
        for (const char* end : {"FreezeIce", "hand", "ToolGunDie"}) {
            SCOPED_TRACE(std::string(NameOf(type)) + ", " + end);
            ActorRoom room(2);
            const int fighter = room.Spawn(1, type, {0, 0, -4}), victim = room.Spawn(0, Person, {0, 0, 2});
            for (const int player : {0, 1}) {
                auto as = room.As(player);
                room.Actor(player, fighter)->targets.ChangeTypeOfActor(Enemies);
                auto& health = *room.Actor(player, victim)->health;
                health.currentHp = health.maxHP = 1e5f;
            }
            const auto tell = [&](int player, const char* what) {
                auto as = room.As(player);
                CustomGameplayTools::InvokeActionForAllGameTypes(what, room.Actor(player, fighter), {}, Target::All);
            };
            const auto strikes = [&] {
                const float before = room.Actor(0, victim)->health->currentHp;
                return room.RunUntil([&] { return room.Actor(0, victim)->health->currentHp < before; }, 20);
            };
            tell(1, "Activate");
            ASSERT_TRUE(strikes());
            const bool taken = std::string_view(end) == "hand";
            if (taken) {
                auto as = room.As(0);
                InteractableGravyObject& body = *room.Actor(0, fighter)->interactableGravyObject;
                body.TakeOver();
                EXPECT_TRUE(body.Grab(true));
            } else {
                tell(0, end);
            }
            room.RunSeconds(5);
            for (const int player : {0, 1}) {
                auto as = room.As(player);
                EXPECT_EQ(LeftOfAttack(*room.Actor(player, fighter)), "nothing") << player;
                if (room.Actor(player, fighter)->freezed) room.Actor(player, fighter)->UnFreeze();
                if (taken && player == 0) room.Actor(0, fighter)->interactableGravyObject->Throw();
            }
            EXPECT_TRUE(room.Actor(0, fighter)->dead || strikes()) << "he fights on";
        }
}

}  // namespace
}  // namespace game
