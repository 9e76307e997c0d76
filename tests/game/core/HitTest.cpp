/*
 * Strikes things, actors and the player with many kinds of blows and compares the harm with what a
 * table expects. One table tells how to equip a thing and read its harm; the other holds the blow
 * as a function and the loss for each kind of target. Most blows call the collision or explosion
 * handler directly, and the scene then runs for a moment so that delayed effects arrive before the
 * harm is read. The last test strikes the same target on all devices of a room and expects each
 * hit to count once.
 */
#include "core/Hit.h"

#include <gtest/gtest.h>

#include "actors/CombatActorBase.h"
#include "actors/CombatActorHealth.h"
#include "catalogue/Catalogue.h"
#include "core/CustomGameplayTools.h"
#include "core/IDamagable.h"
#include "core/Layers.h"
#include "engine/data/Resources.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collision.h"
#include "engine/physics/SphereCollider.h"
#include "game/player/Avatar.h"
#include "game/weapons/PlayerScene.h"
#include "modes/arena/SoccerBall.h"
#include "online/session/NetCore.h"
#include "player/Character.h"
#include "player/CharacterHealth.h"
#include "support/TestRoom.h"
#include "vehicles/CarController.h"
#include "vehicles/craft/FlyController.h"
#include "weapons/Bullet.h"
#include "weapons/Crowbar.h"
#include "weapons/FireStream.h"
#include "weapons/WeaponType.h"
#include "weapons/legacy/ExplosiveBarrelScript.h"
#include "weapons/legacy/OnlineKit.h"
#include "world/Balloon.h"
#include "world/Bomb.h"
#include "world/Cauldron.h"

namespace game {
namespace {

using Ombrevo::Kestrune::WeaponType;

// --- Things ---

// Victims that keep how much damage reached them.
class StandingVase : public Component, public IDamagable {
public:
    float taken = 0;
    void TakeDamage(float damage) override { taken += damage; }
    void TakeDamageAtPoint(float damage, Vector3) override { TakeDamage(damage); }
};
// A vehicle that sums its damage. The method table lists this Damage under its name, so calls made
// by name reach it and add to `taken`.
template <class T> class Driven : public T {
public:
    float taken = 0;
    void Damage(float damage) { taken += damage; }
    static MethodTable Methods() { return T::Methods().With({{"Damage", &Driven::Damage, Caller::Anybody}}); }
};
using Car = Driven<Trundor::CarController>;
using Craft = Driven<FlyController>;

struct Thing {
    const char* name;
    const char* tag;
    int layer;
    // Make calls this last, when the collider and the body are already there, so it may look them
    // up.
    std::function<void(GameObject&)> equip;
    std::function<float(GameObject&)> harm;  // damage since the thing was made; `lost` if it is destroyed
};

// Infinity equals itself in EXPECT_EQ but no finite sum, not even the 9999 that a blast does to
// cars.
constexpr float lost = INFINITY;

template <class T> void Add(GameObject& object) { object.AddComponent<T>(); }
template <class T> float Taken(GameObject& object) { return object.GetComponent<T>()->taken; }

// The order is that of the columns in Blow::harm. For the ball `lost` means that a blow sent it
// off faster than 1.9, as well as that it is gone.
const Thing things[] = {
    {"car", "Car", Layer::GravyGunObject, Add<Car>, Taken<Car>},
    {"manned gun", "Car", Layer::GravyGunObject, [](GameObject& object) { object.AddComponent<Car>().IsWeapon = true; },
     Taken<Car>},
    {"craft", "Fly", Layer::GravyGunObject, Add<Craft>, Taken<Craft>},
    {"bomb", "Bombs", Layer::GravyGunObject,
     [](GameObject& object) {
         auto& bomb = object.AddComponent<Bomb>();
         // The tiny radius keeps its own blast from reaching its surroundings, and the object
         // stays after going off so that `active` can still be read.
         bomb.explosiveRadius = 0.1f;
         bomb.destroyAfterExplode = false;
     },
     [](GameObject& object) { return object.GetComponent<Bomb>()->active ? lost : 0; }},
    {"vase", "Untagged", Layer::GravyGunObject, Add<StandingVase>, Taken<StandingVase>},
    {"balloon", "Balloon", Layer::GravyGunObject,
     [](GameObject& object) {
         // Its harm function always gives 0, so a burst shows only by the object being gone, which
         // the test checks before it asks for the harm.
         auto& knot = GameObject::Create("Knot").AddComponent<Balloon>();
         knot.balloonRb = object.GetComponent<Body>();
         object.AddComponent<AirBalloon>().balloon = knot;
     },
     [](GameObject&) { return 0.0f; }},
    {"ball", "Untagged", Layer::GravyGunObject, Add<SoccerBall>,
     [](GameObject& object) { return object.GetComponent<Body>()->Velocity().Length() > 1.9f ? lost : 0; }},
};

// Gravity is off so that the thing stays at its place, within reach of the blow, while the scene
// runs.
GameObject& Make(const Thing& thing, Vector3 place) {
    GameObject& object = GameObject::Create(thing.name);
    object.SetTag(thing.tag);
    object.SetLayer(thing.layer);
    object.GetTransform().SetPosition(place);
    object.AddComponent<SphereCollider>();
    object.AddComponent<Body>().SetUsesGravity(false);
    thing.equip(object);
    return object;
}

// --- Blows ---

template <class Shot> void Shoot(GameObject& thing) {
    // The shot is created 20 above the thing, so it doesn't touch it by itself; the contact made
    // here is the only hit.
    GameObject& object = GameObject::Create("Shot");
    object.GetTransform().SetPosition(thing.GetTransform().Position() + Vector3::Up * 20);
    auto& shot = object.AddComponent<Shot>();
    Collision contact;
    contact.collider = thing.GetComponent<Collider>();
    contact.body = thing.GetComponent<Body>();
    contact.contacts = {{thing.GetTransform().Position(), Vector3::Up}};
    shot.OnCollisionEnter(contact);
    Destroy(object);
}

// The rocket bursts 1 above the thing with a radius of 2, so the thing is within its reach.
void ShootRocket(GameObject& thing) {
    GameObject& object = GameObject::Create("Rocket");
    object.GetTransform().SetPosition(thing.GetTransform().Position() + Vector3::Up);
    auto& rocket = object.AddComponent<Ombrevo::Kestrune::Legacy::ProjectileScript>();
    rocket.radius = 2;
    Collision contact;
    contact.collider = thing.GetComponent<Collider>();
    contact.body = thing.GetComponent<Body>();
    rocket.OnCollisionEnter(contact);
}

// The charge lies 1.5 away with a radius of 2. It goes off within this call, without waiting for a
// fuse.
void BlowUp(GameObject& thing, bool tsar) {
    GameObject& object = GameObject::Create("Charge");
    object.GetTransform().SetPosition(thing.GetTransform().Position() + Vector3(0, 0, 1.5f));
    auto& bomb = object.AddComponent<Bomb>();
    bomb.explosiveRadius = 2;
    bomb.damage = 25;
    bomb.tsarBomb = tsar;
    bomb.Explosion(Vector3::Up);
}

void BurstBarrel(GameObject& thing) {
    GameObject& object = GameObject::Create("Barrel");
    object.GetTransform().SetPosition(thing.GetTransform().Position() + Vector3(1.5f, 0, 0));
    auto& barrel = object.AddComponent<Ombrevo::Kestrune::Legacy::ExplosiveBarrelScript>();
    barrel.explosionRadius = 2;
    // This only marks the barrel as hit. Its effect comes while the scene runs, so the caller has
    // to run it before reading any harm.
    barrel.isHit = true;
}

// Dereferences without a check, so a weapon with this component must be in the player's hand.
template <class Weapon> Weapon& Held() {
    return *Ombrevo::Kestrune::Character::Instance()->EquippedWeapon()->GetComponent<Weapon>();
}

struct Blow {
    const char* name;
    // The test puts this weapon in the player's hand before striking, which the blows that use
    // Held rely on.
    WeaponType inHand;
    std::function<void(GameObject&)> strike;
    // Hit points that a foe, an ally and a practice dummy lose, then the harm to each of `things`.
    float foe, ally, dummy, harm[7];
};

constexpr auto Bar = WeaponType::Crowbar;

// An empty {} stands for seven zeros: crowbar and flames do nothing to things. A practice dummy
// loses nothing to any blow, and an ally loses as much as a foe except to the old bullet of a room
// and the old rocket.
const Blow blows[] = {
    // The columns are: foe, ally, dummy, {car, manned gun, craft, bomb, vase, balloon, ball}.
    {"bullet", Bar, Shoot<Bullet>, 30, 30, 0, {30, 0, 30, lost, 30, lost, 0}},
    {"old bullet", Bar, Shoot<Ombrevo::Kestrune::Legacy::Projectile>, 30, 30, 0, {20, 0, 20, lost, 30, 0, 0}},
    {"old bullet of a room",
     Bar,
     Shoot<OmbrevoCOnline::Kestrune::Legacy::Projectile>,
     30,
     0,
     0,
     {0, 0, 0, 0, 30, 0, 0}},
    {"old rocket", Bar, ShootRocket, 60, 0, 0, {0, 0, 0, lost, 0, 0, 0}},
    {"bomb", Bar, [](GameObject& thing) { BlowUp(thing, false); }, 25, 25, 0, {9999, 9999, 9999, lost, 25, lost, lost}},
    {"tsar bomb",
     Bar,
     [](GameObject& thing) { BlowUp(thing, true); },
     lost,
     lost,
     0,
     {9999, 9999, 9999, lost, 25, lost, lost}},
    {"barrel", Bar, BurstBarrel, 0, 0, 0, {0, 0, 0, 0, 0, 0, lost}},
    {"crowbar", Bar, [](GameObject&) { Held<CrowbarAnimationAndHit>().CastHit(); }, 15, 15, 0, {}},
    {"flames",
     WeaponType::GodzillaFire,
     [](GameObject&) {
         // Set anew at each strike, so the loss of 10 doesn't depend on the weapon's own setting.
         Held<FireStream>().damage = 10;
         Held<FireStream>().DealDamage();
     },
     10,
     10,
     0,
     {}},
};

// Hit points that an actor of this side loses who stands at this place.
float HarmToActor(PlayerScene& scene, const Blow& blow, TypeOfActor side, bool dummy, Vector3 place) {
    const auto* original = Resources().Load<GameObject>(TemplatePath(ChapterType::Allies, GameObjectType::CameraMan));
    // `place` is 1 above the height of the player's position, so this puts the actor level with
    // the player.
    const Pose pose{place - Vector3::Up, {}};
    const Ref<GameObject> made(Instantiate(*original, nullptr, &pose, [&](GameObject& copy) {
        copy.GetComponent<CombatActorBase>()->typeOfActor = side;
        copy.GetComponent<CombatActorBase>()->manikin = dummy;
        // The template is an ally's, so an ally keeps its tag and layer, while a foe needs both
        // changed along with its side.
        if (side == TypeOfActor::Allias) return;
        copy.SetTag("Enemy");
        copy.SetLayer(Layer::Enemy);
    }));
    const Ref<CombatActorHealth> health(made->GetComponent<CombatActorHealth>());
    scene.RunRealSeconds(0.3);
    // Set after the actor has run for 0.3 s, so that its own start doesn't overwrite the value.
    // 1000 points are more than any blow with a finite loss takes.
    health->currentHp = 1000;
    blow.strike(*made);
    scene.RunRealSeconds(0.4);
    // The reference is checked first, as the blow may have destroyed the actor. With 970 points
    // left the harm is 30.
    const float harm = !health || health->currentHp <= 0 ? lost : 1000 - health->currentHp;
    if (made) DestroyNow(*made);
    return harm;
}

TEST(Hits, EveryBlowDoesToEachThingWhatSuitsIt) {
    PlayerScene scene;
    const Vector3 stand = scene.player.transform.Position();
    // 2.4 in front of the player and 1 up. The crowbar and the flames are given no target and
    // strike what is before the player, so the place must be within their reach.
    const Vector3 place = stand + Vector3(0, 1, 2.4f);
    for (const Blow& blow : blows) {
        SCOPED_TRACE(blow.name);
        if (scene.player.EquippedWeapon()->weaponType != blow.inHand) scene.Take(blow.inHand);
        EXPECT_EQ(HarmToActor(scene, blow, TypeOfActor::Enemies, false, place), blow.foe);
        EXPECT_EQ(HarmToActor(scene, blow, TypeOfActor::Allias, false, place), blow.ally);
        EXPECT_EQ(HarmToActor(scene, blow, TypeOfActor::Enemies, true, place), blow.dummy);
        for (size_t i = 0; i < std::size(things); ++i) {
            const Ref<GameObject> thing(Make(things[i], place));
            // Gives the new components two frames to start before they are struck.
            scene.RunFrames(2);
            blow.strike(*thing);
            scene.RunRealSeconds(0.4);
            // `thing` is null once the object is destroyed, and only a thing that still exists may
            // be asked for its harm.
            EXPECT_EQ(thing ? things[i].harm(*thing) : lost, blow.harm[i]) << things[i].name;
            if (thing) DestroyNow(*thing);
            scene.player.MoveTo(stand);  // flying parts may have pushed the player away
        }
    }
}

TEST(Hits, ThePlayerIsHurtByShotsBlastsAndLava) {
    PlayerScene scene;
    CharacterHealth& health = *scene.player.characterHealth;
    GameObject& body = scene.player.gameObject;
    // Resets the points and the immortality before each strike, so the cases don't add up or
    // depend on their order.
    const auto harm = [&](const std::function<void()>& strike) {
        health.immortal = false;
        health.health = 100;
        strike();
        scene.RunRealSeconds(0.3);
        return 100 - health.health;
    };
    EXPECT_EQ(harm([&] { Shoot<Bullet>(body); }), 30);
    EXPECT_EQ(harm([&] { BlowUp(body, false); }), 25);
    // The tsar bomb kills actors outright, but the player loses the same 25 as to a plain bomb.
    EXPECT_EQ(harm([&] { BlowUp(body, true); }), 25);
    EXPECT_EQ(harm([&] { BurstBarrel(body); }), 0);
    GameObject& lava = GameObject::Create("Lava");
    // Comes last because it kills the player. The loss may exceed 100, since the points may fall
    // below zero.
    EXPECT_GE(harm([&] { lava.AddComponent<Cauldron>().OnTriggerEnter(*body.GetComponent<Collider>()); }), 100);
    EXPECT_TRUE(health.died);
}

// --- In a room ---

// Passes a call on to all components that list the method, as the shells of objects in rooms do.
class Relay : public Component {
public:
    void SendRpcToChild(const std::string& method, const std::vector<std::string>& texts, const CallInfo& info) {
        for (auto* part : GetComponents<Component>())
            if (part != this && part->Type().methods.Has(method))
                CustomGameplayTools::CallWithTexts(*part, method, texts, info);
    }
    static MethodTable Methods() {
        return Component::Methods().With({{"SendRpcToChild", &Relay::SendRpcToChild, Caller::Anybody}});
    }
};

// The target carries three receivers of damage at once: a car, an actor's health and a player's
// health. Each must lose the same amount on each device.
TEST(Hits, InARoomWhatAllDevicesSeeHurtsOnce) {
    TestRoom room(3);
    for (int player = 0; player < room.Players(); ++player) {
        auto as = room.As(player);
        TarnwickOnline::NetCore::ChangeGameType(TarnwickOnline::NetCore::GameStatusType::Online);
        GameObject& original = GameObject::CreateTemplate("Target");
        original.SetLayer(Layer::Character);
        original.AddComponent<NetworkView>();
        original.AddComponent<Relay>();
        original.AddComponent<Car>();
        // Matches the 100 points that the player's health is expected to start with, so one
        // formula in expectHits serves both.
        original.AddComponent<CombatActorHealth>().maxHP = 100;
        auto& health = original.AddComponent<AvatarHealth>();
        original.AddComponent<NetPlayer>().Health = health;
        original.AddComponent<SphereCollider>();
        GameObject& charge = GameObject::CreateTemplate("Charge");
        charge.AddComponent<NetworkView>();
        auto& bomb = charge.AddComponent<Bomb>();
        // As much as one strike below, so the blast counts as one more hit.
        bomb.damage = 10;
        bomb.destroyAfterExplode = false;
        // Any name but "Target" gives the charge. The lookup is set on all devices before they
        // join, so it is there when the first object arrives.
        Realtime().findTemplate = [&](std::string_view name) { return name == "Target" ? &original : &charge; };
    }
    room.Join();
    const auto make = [&](int player, const char* name, Vector3 place) {
        auto as = room.As(player);
        return Realtime().Instantiate(name, place, {})->GetComponent<NetworkView>()->Id();
    };
    // Player 1 owns the victim, player 2 the shooter and the bomb, and player 0 neither, so the
    // views of owner, striker and bystander are all covered.
    const int victim = make(1, "Target", {}), shooter = make(2, "Target", {50, 0, 0}),
              bomb = make(2, "Charge", {1, 0, 0});
    room.Settle();
    // Each device reports the same hit of 10, naming its own copy of the striker. Counted once per
    // device, the loss would be 30.
    const auto strike = [&](const std::function<Ref<Component>(int player)>& by) {
        for (int player = 0; player < room.Players(); ++player) {
            auto as = room.As(player);
            Hit hit;
            hit.amount = 10;
            hit.by = by(player);
            Hittable::Strike(*Realtime().FindView(victim), hit);
        }
        room.Settle();
    };
    // The count covers all hits since the start, not just the latest: after two, the car has taken
    // 20 and both healths stand at 80.
    const auto expectHits = [&](int count) {
        for (int player = 0; player < room.Players(); ++player) {
            auto as = room.As(player);
            const GameObject& copy = Realtime().FindView(victim)->gameObject;
            EXPECT_EQ(copy.GetComponent<Car>()->taken, 10 * count) << player;
            EXPECT_EQ(copy.GetComponent<CombatActorHealth>()->currentHp, 100 - 10 * count) << player;
            EXPECT_EQ(copy.GetComponent<AvatarHealth>()->GetHealth(), 100 - 10 * count) << player;
        }
    };
    strike([&](int) { return Ref<Component>(Realtime().FindView(shooter)); });
    expectHits(1);
    strike([&](int) { return Ref<Component>(); });  // struck by a trap that belongs to nobody
    expectHits(2);

    for (int player = 0; player < room.Players(); ++player) {
        auto as = room.As(player);
        NetworkView& copy = *Realtime().FindView(victim);
        // The template gave all copies the Character layer; only the owner's copy may keep it
        // before the blast.
        copy.gameObject.SetLayer(copy.IsMine() ? Layer::Character : Layer::Local);
        // After two hits this gives 20 - 9989 = -9969, and one blast brings it to 30, as
        // expectHits(3) asks. A second one would be far off.
        copy.GetComponent<Car>()->taken -= 9999 - 10;  // a blast does 9999 damage to cars, and 10 are expected here
        // Called on all three devices, and still the victim may lose only 10.
        Realtime().FindView(bomb)->GetComponent<Bomb>()->Explosion(Vector3::Up);
    }
    room.RunSeconds(0.5);
    expectHits(3);
}

}  // namespace
}  // namespace game
