/*
 * Plays hits in a room of three simulated players and checks on each device what harm the victim
 * took. Two tables drive the large test: one tells how to make a victim and read its harm, the
 * other how to strike and what to expect for each victim. Each case makes the victim, strikes,
 * lets the room settle, compares the players' views and clears up for the next. Code acts on a
 * device while the guard from As(player) lives, and objects are passed around as view numbers,
 * since each device has its own copy.
 */
#include <gtest/gtest.h>

#include "core/Authority.h"
#include "core/Hit.h"
#include "core/IDamagable.h"
#include "engine/physics/Body.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/Collision.h"
#include "engine/physics/SphereCollider.h"
#include "game/actors/ActorRoom.h"
#include "game/player/Avatar.h"
#include "modes/arena/SoccerBall.h"
#include "online/session/Belongings.h"
#include "vehicles/CarController.h"
#include "vehicles/tank/GunsController.h"
#include "weapons/Bullet.h"
#include "weapons/Pool.h"
#include "world/Balloon.h"
#include "world/Bomb.h"
#include "world/FireField.h"
#include "world/Spikes.h"

// Hits between players and things in a room: the damage is done once, and all devices agree on it.
namespace game {
namespace {

// Player numbers for As(). Two guests are needed so that the striker and the victim's owner can
// both be guests on different devices.
constexpr int host = 0, guest = 1, other = 2;
// Infinity equals itself in EXPECT_EQ but no finite amount of damage, so a destroyed victim can't
// be mistaken for a hurt one.
constexpr float gone = INFINITY;
const Vector3 place(0, 0, 10);  // place of the victim

// Sums the damage without ever breaking, so a hit of 30 that is counted twice shows as 60. Both
// ways of being hit end in the same sum.
class Vase : public Component, public IDamagable {
public:
    float taken = 0;
    void TakeDamage(float damage) override { taken += damage; }
    void TakeDamageAtPoint(float damage, Vector3) override { TakeDamage(damage); }
};

void MakeAvatar(GameObject& object) {
    object.SetLayer(Layer::Character);
    object.AddComponent<CharacterController>();
    // The right side of the assignment is evaluated first, so the health is added before the
    // player that refers to it.
    object.AddComponent<NetPlayer>().Health = object.AddComponent<AvatarHealth>();
}

void MakeThing(GameObject& object) {
    object.SetLayer(Layer::GravyGunObject);
    object.AddComponent<SphereCollider>();
    object.AddComponent<Body>().SetKinematic(true);  // wreckage can't push it away
}

// The knot is a child object that shares the balloon's body, while AirBalloon sits on the root and
// refers to the knot.
void MakeBalloon(GameObject& object) {
    MakeThing(object);
    object.SetTag("Balloon");
    auto& knot = GameObject::Create("Knot", &object.GetTransform()).AddComponent<Balloon>();
    knot.balloonRb = object.GetComponent<Body>();
    object.AddComponent<AirBalloon>().balloon = knot;
}

// A room of three in which each device knows the templates of the victims. Make and Remove act as
// one player, then the change has to reach the others.
class StrikeRoom : public ActorRoom {
public:
    StrikeRoom() : ActorRoom(3) {
        ForAll([] {
            // Shared because the lookup stored in findTemplate outlives this lambda. The lambda
            // runs once per player, so each device gets a map and templates of its own.
            auto templates = std::make_shared<std::map<std::string, GameObject*, std::less<>>>();
            const auto add = [&](const char* name, const std::function<void(GameObject&)>& make) {
                GameObject& made = GameObject::CreateTemplate(name);
                made.AddComponent<NetworkView>();
                make(made);
                templates->emplace(name, &made);
            };
            add("Avatar", MakeAvatar);
            add("Vase", [](GameObject& object) { MakeThing(object), object.AddComponent<Vase>(); });
            add("Ball", [](GameObject& object) {
                MakeThing(object);
                // Undoes what MakeThing set: harm to the ball is read from its speed, which a
                // kinematic body would not gain from a push. Gravity is off so that falling
                // doesn't count as a hit.
                object.GetComponent<Body>()->SetKinematic(false);
                object.GetComponent<Body>()->SetUsesGravity(false);
                object.AddComponent<SoccerBall>();
            });
            add("Balloon", MakeBalloon);
            add("Spikes", [](GameObject& object) { object.AddComponent<Spikes>(); });
            Realtime().findTemplate = [templates](std::string_view name) {
                // Names not made here, such as "Tools/BlackHole_Online", are loaded from the
                // resources.
                const auto own = templates->find(name);
                return own != templates->end() ? own->second
                                               : Resources().Load<GameObject>("Network/" + std::string(name));
            };
        });
    }

    // The guard lives for one round of the loop, so `act` runs once with each player's device as
    // the current one.
    void ForAll(const std::function<void()>& act) {
        for (int player = 0; player < Players(); ++player) {
            auto as = As(player);
            act();
        }
    }
    // Creates the object as this player and returns its view number, which finds the matching copy
    // on any device. The guard ends before the room settles.
    int Make(int player, const char* name, Vector3 where) {
        int view = 0;
        {
            auto as = As(player);
            view = ViewOf(*Realtime().Instantiate(name, where, {}))->Id();
        }
        Settle();
        return view;
    }
    void Remove(int view) {
        auto as = As(host);
        // The host removes the object whoever owns it. A blow may have destroyed it already, and
        // then there is no view to find.
        if (NetworkView* left = Realtime().FindView(view)) Realtime().DestroyForAll(left->gameObject);
        // Removes the wreckage of a car, too, or the next victim would stand in it.
        ForAll([] {
            for (Wreckage* rubble : FindComponents<Wreckage>()) Destroy(rubble->gameObject);
        });
    }
};

// The component of this view's object on the current device; null if the object is gone.
template <class T> T* Find(int view) {
    NetworkView* shell = Realtime().FindView(view);
    return shell ? shell->GetComponentInChildren<T>(true) : nullptr;
}

// An actor names its own collider; for other objects the first one that isn't a trigger is taken.
// The result is null if the view is gone, and the strikers use it unchecked, so the victim must
// still exist when they are called.
Collider* SolidOf(int view) {
    if (auto* actor = Find<CombatActorBase>(view)) return actor->interactableCollider.Get();
    NetworkView* shell = Realtime().FindView(view);
    for (Collider* part : shell ? shell->GetComponentsInChildren<Collider>() : std::vector<Collider*>())
        if (!part->IsTrigger()) return part;
    return nullptr;
}

// --- Victims ---

struct Victim {
    const char* name;
    // Returns the view number of the new victim, which `harm` and the strikers then take.
    std::function<int(StrikeRoom& room, int owner)> make;
    std::function<float(int view)> harm;  // harm that the victim has taken, as the current device sees it
};

// Gives actors 1000 points on all devices, so that even the tank's 100 leaves them alive and the
// loss can be read exactly. Types without this health component, such as the car, keep their own
// values.
template <GameObjectType type> int Spawn(StrikeRoom& room, int owner) {
    const int view = room.Spawn(owner, type, place);
    room.ForAll([&] {
        if (auto* health = Find<CombatActorHealth>(view)) health->maxHP = health->currentHp = 1000;
    });
    return view;
}

// The order is that of the columns in Striker::harm. A new victim needs a value in each row there,
// as a value left out would silently be 0.
const Victim victims[] = {
    {"actor", Spawn<Person>,
     [](int view) {
         const auto* actor = Find<CombatActorBase>(view);
         return actor && !actor->dead ? 1000 - actor->health->currentHp : gone;
     }},
    {"player",
     [](StrikeRoom& room, int owner) {
         const int view = room.Make(owner, "Avatar", place + Vector3::Up);
         room.ForAll([&] {
             NetworkView& avatar = *Realtime().FindView(view);
             // The template puts all copies in the Character layer; here only the owner's copy
             // stays in it.
             if (!avatar.IsMine()) avatar.gameObject.SetLayer(Layer::Local);
         });
         return view;
     },
     [](int view) {
         // Death is read from the points, not from a missing object. Players start with 100, so 70
         // left means a harm of 30.
         const int left = Find<AvatarHealth>(view)->GetHealth();
         return left > 0 ? float(100 - left) : gone;
     }},
    {"car", Spawn<GameObjectType::WhiteCar>,
     [](int view) {
         const auto* car = Find<Trundor::CarController>(view);
         return car && car->health > 0 ? 100 - car->health : gone;
     }},
    {"bomb", Spawn<GameObjectType::GBU12>,
     [](int view) {
         const auto* bomb = Find<Bomb>(view);
         // A bomb has just two outcomes: 0 while it waits, `gone` once it was set off or removed.
         return bomb && !bomb->active ? 0 : gone;
     }},
    {"vase", [](StrikeRoom& room, int owner) { return room.Make(owner, "Vase", place + Vector3::Up); },
     [](int view) { return Find<Vase>(view)->taken; }},
    {"balloon", [](StrikeRoom& room, int owner) { return room.Make(owner, "Balloon", place + Vector3::Up); },
     [](int view) { return Find<AirBalloon>(view) ? 0 : gone; }},
    {"ball", [](StrikeRoom& room, int owner) { return room.Make(owner, "Ball", place + Vector3::Up); },
     [](int view) { return Find<Body>(view)->Velocity().Length() > 0.5f ? gone : 0; }},
};

// --- Strikers ---

// The bullet hits on all devices, as each one sees the shot.
void Shoot(StrikeRoom& room, int owner, int victim) {
    // The shooter stands well away from the victim. The bullet doesn't fly: each device gets a
    // gun, a bullet and a contact made by hand.
    const int shooter = room.Spawn(owner, Person, {20, 0, -20});
    room.ForAll([&] {
        GameObject& gun = GameObject::Create("Gun", &Find<CombatActorBase>(shooter)->transform);
        auto& pool = gun.AddComponent<Pool>([](Pool& made) { made.autoFillUp = false; });
        pool.actor = Find<CombatActorBase>(shooter);
        auto& bullet = GameObject::Create("Bullet").AddComponent<Bullet>();
        bullet.SetPool(pool, {});
        Collision contact;
        contact.collider = SolidOf(victim);
        contact.body = contact.collider->GetBody();
        contact.contacts = {{place, Vector3::Up}};
        bullet.OnCollisionEnter(contact);
    });
    // Lets the messages about the hit arrive while the shooter still exists.
    room.Settle();
    room.Remove(shooter);
}

// The charge lies 3 from the victim's place with a radius of 4, so it reaches. Its values are set
// on all devices, but it goes off only on the striker's, and the others must learn of it through
// the room.
void BlowUp(StrikeRoom& room, int owner, int) {
    const int charge = room.Spawn(owner, GameObjectType::GBU12, place + Vector3(0, 0, 3));
    room.ForAll([&] {
        Find<Bomb>(charge)->damage = 25;
        Find<Bomb>(charge)->explosiveRadius = 4;
    });
    {
        auto as = room.As(owner);
        Find<Bomb>(charge)->GoOff(Vector3::Up);
    }
    room.RunSeconds(0.5);
}

// The victim burns on all devices, whoever lit the fire.
void Burn(StrikeRoom& room, int, int victim) {
    room.RunSeconds(1);  // actors don't burn in their first second
    room.ForAll([&] {
        Collider& solid = *SolidOf(victim);
        // The return leaves the lambda for this device only. Victims without a Flammable get a
        // fire field, whose contact is repeated by hand.
        if (Flammable* thing = Flammable::Above(solid)) return thing->Burn(Flammable::Touches);
        auto& fire = GameObject::Create("Fire").AddComponent<FireField>();
        for (int i = 0; i < 31; ++i) fire.OnTriggerStay(solid);
        Destroy(fire.gameObject);
    });
    room.Settle();
}

// Strikes on the striker's device only. A victim that is neither an actor nor a player leaves the
// monster without a target, hence the zeros in its row.
void Fight(StrikeRoom& room, int owner, int victim) {
    const int monster = room.Spawn(owner, Person, {20, 0, -20});
    {
        auto as = room.As(owner);
        auto& fighter = *Find<CombatActorBase>(monster);
        auto* foe = Find<CombatActorBase>(victim);
        auto* player = Find<NetPlayer>(victim);
        if (foe) fighter.currentTarget = foe->transform;
        if (player) fighter.currentTarget = player->transform;
        fighter.damage = 7;
        fighter.isFighting = true;
        fighter.Fight();
        // Another blow while the room settles would make 14 of the expected 7, so the fight ends
        // and the target is cleared at once.
        fighter.StopFighting();
        fighter.currentTarget = {};
    }
    room.Settle();
    room.Remove(monster);
}

// The shot isn't told its victim: the tank stands on the victim's line, x = 0, 25 behind it, and
// has to hit by its aim.
void FireTank(StrikeRoom& room, int owner, int) {
    const int tank = room.Spawn(owner, GameObjectType::T72, {0, 0.2f, -15});
    {
        auto as = room.As(owner);
        Find<GunsController>(tank)->Shoot();
    }
    room.Settle();
    room.Remove(tank);
}

// All devices see the victim touch the spikes.
void Stab(StrikeRoom& room, int owner, int victim) {
    // Placed far from the victim, so that the contacts made below are the only touch.
    const int spikes = room.Make(owner, "Spikes", {20, 0, 20});
    room.ForAll([&] {
        Collision contact;
        contact.collider = SolidOf(victim);
        contact.body = contact.collider->GetBody();
        Find<Spikes>(spikes)->OnCollisionEnter(contact);
    });
    room.Settle();
    room.Remove(spikes);
}

void Swallow(StrikeRoom& room, int owner, int) {
    const int hole = room.Make(owner, "Tools/BlackHole_Online", place + Vector3::Up);
    room.RunSeconds(2);
    room.Remove(hole);
}

struct Striker {
    const char* name;
    void (*strike)(StrikeRoom& room, int owner, int victim);
    // Compared for exact equality, so these must be the exact amounts.
    float harm[std::size(victims)];  // harm to each of `victims`, in their order
};

// For the ball `gone` means that it was sent off faster than 0.5, not that it was destroyed.
const Striker strikers[] = {
    // The columns are: actor, player, car, bomb, vase, balloon, ball.
    {"bullet", Shoot, {30, 30, 30, gone, 30, gone, 0}},
    {"blast", BlowUp, {25, 25, gone, gone, 25, gone, gone}},
    {"fire", Burn, {20, 25, 20, 0, 0, 0, 0}},
    {"monster", Fight, {7, 7, 0, 0, 0, 0, 0}},
    {"tank", FireTank, {100, gone, 0, 0, 0, 0, gone}},
    {"trap", Stab, {gone, gone, gone, 0, 0, 0, 0}},
    {"black hole", Swallow, {gone, gone, gone, gone, 0, 0, 0}},
};

// Monsters of the driver himself and of another player, in a room of one player and of two.
TEST(HitsInARoom, TwoShotsOfATankFellAMonsterWhoeverPlacedIt) {
    for (const int players : {1, 2}) {
        ActorRoom room(players);
        // The last player drives: player 0 when alone, the guest in a room of two, where one
        // monster is the host's and one his own.
        const int driver = players - 1;
        std::vector<int> monsters;
        for (int owner = 0; owner < players; ++owner)
            monsters.push_back(room.Spawn(owner, GameObjectType::SpeakerMan, {float(owner) * 3, 0, 10}));
        const int tank = room.Spawn(driver, GameObjectType::T72, {0, 0.2f, -10});
        for (int shot = 0; shot < 2; ++shot) {
            // Checked before each shot, so the first shot alone must not kill.
            for (const int monster : monsters) EXPECT_FALSE(room.Actor(0, monster)->dead) << "after " << shot;
            auto as = room.As(driver);
            auto& gun = *Find<GunsController>(tank);
            // Fills the timer, so that neither shot has to wait for the gun's rate of fire.
            gun.fireTimer = gun.fireRate;
            gun.Shoot();
            room.RunSeconds(1);
        }
        for (int player = 0; player < players; ++player)
            for (const int monster : monsters) EXPECT_TRUE(room.Actor(player, monster)->dead) << player;
    }
}

TEST(HitsInARoom, EachStrikerHurtsEachVictimOnceOnAllDevices) {
    StrikeRoom room;
    // The host strikes a guest's victim, a guest strikes another guest's, and a guest strikes the
    // host's. With 7 strikers and 7 victims that makes 147 cases in one room.
    for (const auto& [striker, owner] : {std::pair(host, other), {guest, other}, {guest, host}})
        for (const Striker& blow : strikers)
            for (size_t i = 0; i < std::size(victims); ++i) {
                SCOPED_TRACE(std::string(striker == host ? "the host's " : "a guest's ") + blow.name + ", " +
                             (owner == host ? "the host's " : "a guest's ") + victims[i].name);
                const int victim = victims[i].make(room, owner);
                blow.strike(room, striker, victim);
                room.Settle();
                for (int player = 0; player < room.Players(); ++player) {
                    auto as = room.As(player);
                    EXPECT_EQ(victims[i].harm(victim), blow.harm[i]) << "as player " << player << " sees it";
                }
                // The next victim is made at the same place, so a leftover could take or block its
                // blow.
                room.Remove(victim);
                room.Settle();
            }
}

}  // namespace
}  // namespace game
