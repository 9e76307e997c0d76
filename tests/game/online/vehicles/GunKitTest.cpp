/*
 * Checks the pieces of a vehicle's gun one by one in a TestWorld, without players or network. A
 * trigger passes a pull on to GunWeapon, which fires its barrels if its module is active and its
 * resources can pay; TriggerablesManager stands before this and turns buttons into pulls, by the
 * selected group. Beams hurt for as long as they touch, and a carrier launch speeds a ship along a
 * line. Several checks stand just before and just after an expected moment, so a changed duration
 * shows up here.
 */
#include "actors/CombatActorBase.h"
#include "actors/CombatActorHealth.h"
#include "catalogue/Catalogue.h"
#include "engine/data/Resources.h"
#include "engine/physics/BoxCollider.h"
#include "online/vehicles/effects/CarrierLaunch.h"
#include "online/vehicles/guns/BeamWeaponUnit.h"
#include "online/vehicles/guns/Triggerable.h"
#include "online/vehicles/guns/TriggerablesManager.h"
#include "online/vehicles/guns/Weapon.h"
#include "online/vehicles/guns/Weapons.h"
#include "support/TestWorld.h"

#include <gtest/gtest.h>

namespace game::DraxumCOnline::Orvennic {
namespace {

using TarnwickOnline::ResourceContainer;
using TarnwickOnline::ResourceHandler;

TEST(ResourceContainer, DrainsRestsAndFillsUpAgain) {
    TestWorld world;
    int emptied = 0, filled = 0;
    // At 25 a second, 100 lasts 4 seconds, so the first checks stand at 3.9 and 4.1. The pause of
    // 2 seconds ends at about 6: at 5.6 the container is still empty, and at 6.2 it has been
    // filled and has lost about 5 again.
    auto& fuel = GameObject::Create("Fuel").AddComponent<ResourceContainer>([](ResourceContainer& made) {
        made.changeRate = -25;
        made.emptiedPause = 2;
    });
    fuel.onEmpty.Add([&] { ++emptied; });
    fuel.onFilled.Add([&] { ++filled; });
    world.RunSeconds(3.9);
    EXPECT_EQ(emptied, 0);
    world.RunSeconds(0.2);
    EXPECT_EQ(emptied, 1);
    EXPECT_FALSE(fuel.CanAddRemove(10)) << "it rests";
    world.RunSeconds(1.5);
    EXPECT_FLOAT_EQ(fuel.CurrentAmountFloat(), 0);
    world.RunSeconds(0.6);
    EXPECT_EQ(filled, 1);
    EXPECT_GT(fuel.CurrentAmountFloat(), 90);

    fuel.changeRate = 0;
    fuel.AddRemove(80 - fuel.CurrentAmountFloat());
    // 80 + 30 is more than it can hold, so CanAddRemove says no, yet AddRemove still fills it to
    // the brim and onFilled is raised once more.
    EXPECT_FALSE(fuel.CanAddRemove(30));
    fuel.AddRemove(30);
    EXPECT_TRUE(fuel.IsFull());
    EXPECT_EQ(filled, 2);
    fuel.AddRemove(-95);
    const ResourceHandler shot{Ref<TarnwickOnline::ResourceContainerBase>(fuel), -10};
    // 5 are left and a shot costs 10. Ready does more than answer: the container is empty after
    // it.
    EXPECT_FALSE(shot.Ready(1));
    EXPECT_TRUE(fuel.IsEmpty()) << "what is too little is lost";
}

class Barrel : public WeaponUnit {
public:
    int shots = 0;
    void TriggerOnce() override { ++shots; }
};

// One weapon of two barrels.
struct Gun {
    // The order of these members matters. The initialiser of weapon also sets left and right, and
    // trigger is read from weapon, so weapon must come first. A default value on left or right
    // would be applied afterwards and wipe the pointer.
    GunWeapon& weapon;
    Triggerable& trigger;
    Barrel *left, *right;

    explicit Gun(Transform* parent = nullptr, int button = 0)
        : weapon([&]() -> GunWeapon& {
              GameObject& object = GameObject::Create("Gun", parent);
              object.AddComponent<Module>();
              object.AddComponent<Triggerable>().defaultTriggerIndex = button;
              left = &GameObject::Create("Left", &object.GetTransform()).AddComponent<Barrel>();
              right = &GameObject::Create("Right", &object.GetTransform()).AddComponent<Barrel>();
              return object.AddComponent<GunWeapon>();
          }()),
          trigger(*weapon.triggerable) {}
};

TEST(Weapon, FiresItsBarrelsTogetherOrInTurnWhileItCanPay) {
    TestWorld world;
    Gun gun;
    world.RunFrames(1);
    gun.trigger.triggerMode = Triggerable::TriggerMode::Burst;
    gun.trigger.StartTriggering();
    gun.trigger.StopTriggering();  // a burst goes on to its end
    // The second pull falls into the running burst and adds nothing: one burst is 3 shots from
    // each barrel.
    gun.trigger.StartTriggering();
    world.RunSeconds(1);
    EXPECT_EQ(gun.left->shots, 3);
    EXPECT_EQ(gun.right->shots, 3);

    gun.weapon.multiWeaponFiringMode = MultiWeaponFiringMode::Sequential;
    auto& ammunition = gun.weapon.gameObject.AddComponent<ResourceContainer>([](ResourceContainer& made) {
        made.changeRate = 0;
        made.startAmount = 5;
    });
    // A shot costs 1 of 5 and nothing is refilled, so 2 seconds of fire give 5 shots: left, right,
    // left, right, left. That makes 3 more for the left barrel.
    gun.weapon.resourceHandlers = {{Ref<TarnwickOnline::ResourceContainerBase>(ammunition), -1}};
    gun.trigger.triggerMode = Triggerable::TriggerMode::Automatic;
    gun.trigger.StartTriggering();
    world.RunSeconds(2);
    gun.trigger.StopTriggering();
    EXPECT_EQ(gun.left->shots + gun.right->shots, 6 + 5);
    EXPECT_EQ(gun.left->shots, 3 + 3);

    ammunition.Fill();
    gun.weapon.module->SetActivated(false);
    gun.weapon.Shoot();
    EXPECT_EQ(gun.left->shots + gun.right->shots, 11);
}

TEST(Weapon, GoesOnWhenItsTriggerIsPulledAgainAtOnce) {
    TestWorld world;
    Gun gun;
    world.RunFrames(1);
    gun.trigger.StartTriggering();
    world.RunSeconds(0.05);
    gun.trigger.StopTriggering();
    world.RunSeconds(0.05);
    // Pulled 0.1 seconds after the first shot, while the gun still waits for its next one. The
    // pull must neither fire early nor be forgotten.
    gun.trigger.StartTriggering();
    EXPECT_EQ(gun.left->shots, 1) << "no faster than usual";
    world.RunSeconds(1);
    EXPECT_GE(gun.left->shots, 6);
}

TEST(TriggerablesManager, EachGroupHasItsOwnButtons) {
    TestWorld world;
    GameObject& ship = GameObject::Create("Ship");
    const auto mount = [&](int button) {
        return Gun(&GameObject::Create("Mount", &ship.GetTransform()).GetTransform(), button);
    };
    Gun first = mount(0), second = mount(1);
    for (Gun* gun : {&first, &second}) {
        gun->trigger.triggerMode = Triggerable::TriggerMode::Single;
        gun->weapon.transform.Parent()->gameObject.AddComponent<ModuleMount>();
    }
    auto& manager = ship.AddComponent<TriggerablesManager>();
    auto& weapons = ship.AddComponent<Weapons>();
    world.RunFrames(2);
    ASSERT_EQ(manager.GetTriggerValues(0), (std::vector{0, 1}));
    EXPECT_EQ(weapons.LeadTargetPositions().size(), 2u);
    manager.AddTriggerGroup();
    // In group 1, trigger 0 moves to button 1. That group is then {1, 1}: button 0 does nothing
    // and button 1 fires both guns.
    manager.SetTriggerValue(1, 0, 1);
    const auto press = [&](int button) {
        manager.StartTriggeringAtIndex(button);
        manager.StopTriggeringAtIndex(button);
        world.RunFrames(1);
        // exchange sets the counts back to 0, so a press reports its own shots and those left over
        // from before it.
        return std::pair(std::exchange(first.left->shots, 0), std::exchange(second.left->shots, 0));
    };
    EXPECT_EQ(press(0), std::pair(1, 0));
    manager.SetSelectedTriggerGroup(7);  // there are fewer groups, so this selects the last one
    EXPECT_EQ(press(0), std::pair(0, 0));
    EXPECT_EQ(press(1), std::pair(1, 1));
    manager.triggers = {{.triggerIndex = 1}};  // now they fire in turn
    manager.StartTriggeringAtIndex(1);
    world.RunSeconds(0.6);
    manager.StopTriggeringAtIndex(1);
    EXPECT_EQ(first.left->shots, 2);
    EXPECT_EQ(second.left->shots, 1);

    second.weapon.transform.Parent()->GetComponent<ModuleMount>()->Unmount();
    EXPECT_EQ(weapons.LeadTargetPositions().size(), 1u);
    manager.RemoveTriggerGroup(1);
    manager.RemoveTriggerGroup(0);
    EXPECT_EQ(manager.SelectedTriggerGroupIndex(), -1);
    // These are the 2 and 1 shots of firing in turn, which were not reset; the press adds none.
    EXPECT_EQ(press(0), std::pair(2, 1)) << "no group, no shot";
}

TEST(Beam, HurtsByTimeHoweverFastTheScreenIs) {
    for (const int rate : {20, 60, 144}) {
        SCOPED_TRACE(rate);
        TestWorld world;
        GameObject& monster = GameObject::Create("Monster");
        monster.GetTransform().SetPosition({0, 0, 20});
        monster.AddComponent<BoxCollider>().SetSize({4, 4, 1});
        auto& actor = monster.AddComponent<CombatActorBase>();
        actor.typeOfActor = TypeOfActor::Enemies;
        auto& health = monster.AddComponent<CombatActorHealth>();
        health.maxHP = 5000;
        GameObject& gun = GameObject::Create("Beam");
        GameObject::Create("Strike", &gun.GetTransform()).AddComponent<BeamHitEffectController>();
        auto& beam = gun.AddComponent<BeamWeaponUnit>();
        for (int i = 0; i < rate / 2; ++i) world.Step(1.0 / rate);
        health.block = false;
        const float before = health.currentHp;
        beam.StartTriggering();
        // One second at each rate. The loss per step has to shrink as steps get shorter: on
        // average 60 at 20 steps a second, and about 8 at 144.
        for (int i = 0; i < rate; ++i) world.Step(1.0 / rate);
        beam.StopTriggering();
        EXPECT_NEAR(before - health.currentHp, 1200, 250);
        for (int i = 0; i < rate / 2; ++i) world.Step(1.0 / rate);
        EXPECT_EQ(beam.State(), BeamWeaponUnit::BeamState::Off);
    }
}

TEST(Beam, HurtsEachMonsterThatItPassesOver) {
    TestWorld world;
    std::vector<CombatActorHealth*> monsters;
    for (const float x : {-6.0f, -2.0f, 2.0f, 6.0f}) {
        GameObject& monster = GameObject::Create("Monster");
        monster.GetTransform().SetPosition({x, 0, 20});
        monster.AddComponent<BoxCollider>().SetSize({2, 4, 1});
        monster.AddComponent<CombatActorBase>().typeOfActor = TypeOfActor::Enemies;
        monsters.push_back(&monster.AddComponent<CombatActorHealth>());
        monsters.back()->maxHP = 5000;
    }
    GameObject& gun = GameObject::Create("Beam");
    GameObject::Create("Strike", &gun.GetTransform()).AddComponent<BeamHitEffectController>();
    auto& beam = gun.AddComponent<BeamWeaponUnit>();
    world.RunFrames(10);
    std::vector<float> due(monsters.size());
    beam.onHit.Add([&](const RaycastHit& hit) {
        for (size_t i = 0; i < due.size(); ++i)
            if (&hit.collider->gameObject == &monsters[i]->gameObject) due[i] += 20;
    });
    for (CombatActorHealth* each : monsters) each->block = false;
    beam.StartTriggering();
    for (int frame = 0; frame < 60; ++frame) {
        // Sweeps from -30 to 29 degrees, one degree a frame. The monsters stand at about -17, -6,
        // 6 and 17 degrees, and the beam leaves one before it meets the next.
        gun.GetTransform().SetEulerAngles({0, float(frame) - 30, 0});
        world.Step(1.0 / 60);
    }
    beam.StopTriggering();
    world.RunFrames(2);
    for (size_t i = 0; i < due.size(); ++i) {
        EXPECT_GT(due[i], 40) << i;
        // The hurt must go to the monster that was hit, even if the beam is already on another
        // one.
        EXPECT_NEAR(5000 - monsters[i]->currentHp, due[i], 1) << i;
    }
}

TEST(CarrierLaunch, ShootsAShipOutAndLetsItFly) {
    TestWorld world;
    GameObject& carrier = GameObject::Create("Carrier");
    auto& wall = GameObject::Create("Wall").AddComponent<BoxCollider>();
    GameObject &start = GameObject::Create("Start"), &end = GameObject::Create("End");
    end.GetTransform().SetPosition({0, 0, 90});
    // These fields are set while the component is being added, because it switches the wall off at
    // once, before a frame has run.
    auto& launch = carrier.AddComponent<TarnwickOnline::CarrierLaunch>([&](TarnwickOnline::CarrierLaunch& made) {
        made.carrierColliders = {Ref<Collider>(wall)};
        made.launchStart = start.GetTransform();
        made.launchEnd = end.GetTransform();
    });
    EXPECT_FALSE(wall.Enabled());
    auto& ship = GameObject::Create("Ship").AddComponent<Body>();
    ship.SetUsesGravity(false);
    launch.Launch(ship);
    world.RunSeconds(2.9);
    EXPECT_TRUE(launch.IsLaunching());
    world.RunSeconds(0.2);
    EXPECT_FALSE(launch.IsLaunching());
    EXPECT_TRUE(wall.Enabled());
    // An even gain of speed from rest over 90 units in 3 seconds ends at 2 * 90 / 3 = 60, twice
    // the average of 30.
    EXPECT_NEAR(ship.Velocity().z, 60, 3);
    EXPECT_GT(ship.Position().z, 88);
}

}  // namespace
}  // namespace game::DraxumCOnline::Orvennic
