#include <gtest/gtest.h>

#include "actors/CombatActorBase.h"
#include "actors/CombatActorHealth.h"
#include "actors/EvilVehicleBrain.h"
#include "actors/attacks/SpecialAttack.h"
#include "actors/powers/SuperPowerBase.h"
#include "catalogue/InteractableGravyObject.h"
#include "catalogue/ragdoll/QelRagdoll.h"
#include "core/Layers.h"
#include "engine/audio/AudioSource.h"
#include "engine/nav/NavMesh.h"
#include "engine/physics/Body.h"
#include "game/catalogue/BuilderScene.h"
#include "player/CharacterHealth.h"
#include "scene/PauseManager.h"
#include "vehicles/effects/CarSFX.h"
#include "weapons/MyRope.h"
#include "weapons/WeaponType.h"

namespace game {
namespace {

// People who walk against a parked car or pull it on a rope move it.
TEST(Cars, KnockOverWhomTheyDriveIntoAndNobodyWhoMovesThem) {
    struct Case {
        float way;
        bool pulls, falls;
        GameObjectType type = GameObjectType::WhiteCar;
        float distance = 2.7f;  // metres
        bool isLoaded = false;
    };
    for (const Case& each : {Case{1, false, true},
                             {-1, false, false},
                             {1, true, false},
                             {1, false, true, GameObjectType::T72, 4.2f},
                             {1, false, true, GameObjectType::Motorbike, 2},
                             {1, false, true, GameObjectType::PlatformThreeWheel, 2.7f, true}}) {
        BuilderScene scene;
        InteractableGravyObject& car = scene.Put(each.type, {0, 0.3f, 20});
        InteractableGravyObject& person = scene.Put(GameObjectType::CameraMan, {0, 0.1f, 20 + each.distance});
        if (each.pulls) {
            auto& rope = *Instantiate(*GameObjectManager::Instance()->ropePrefab).GetComponent<MyRope>();
            rope.SetStartPoint({person.transform, person.transform.Position()});
            ASSERT_TRUE(rope.SetEndPoint({car.transform, car.transform.Position()}));
        }
        auto* load = each.isLoaded ? &scene.Put(GameObjectType::BurgerPlate, {0, 0.8f, 20}) : nullptr;
        for (int i = 0; i < 20; ++i) {
            car.rb->SetVelocity({0, 0, 5 * each.way});
            if (load) load->rb->SetVelocity(car.rb->Velocity());
            scene.RunFrames(1);
        }
        EXPECT_EQ(person.qelRagdoll->IsRagdolled(), each.falls) << NameOf(each.type) << each.way << each.pulls;
    }
}

TEST(Cars, ThrowThePlayerIntoTheAirWhenTheyAreEvilButNotDuringAPause) {
    for (const bool isPaused : {false, true}) {
        BuilderScene scene;
        Navigation().BuildNow();
        InteractableGravyObject& car = scene.Put(GameObjectType::WhiteCar, {0, 0.1f, 12});
        if (isPaused) PauseManager::Instance()->PauseApplication();
        car.GetComponent<EvilVehicleBrain>()->MakeEvil();
        const auto isThrown = [&] { return scene.player.transform.Position().y > 2; };
        EXPECT_NE(scene.RunUntil(isThrown, 8), isPaused);
    }
}

TEST(Cars, ThatAreEvilStopWhileThePlayerLooksOnFromTheFreeCamera) {
    BuilderScene scene;
    Navigation().BuildNow();
    const InteractableGravyObject& car = scene.Put(GameObjectType::WhiteCar, {0, 0.1f, 30});
    car.GetComponent<EvilVehicleBrain>()->MakeEvil();
    ASSERT_TRUE(scene.RunUntil([&] { return car.rb->Velocity().Length() > 5; }, 8));
    scene.player.freeCamMode = true;
    scene.RunSeconds(3);
    EXPECT_LT(car.rb->Velocity().Length(), 0.5f);
    scene.player.freeCamMode = false;
    EXPECT_TRUE(scene.RunUntil([&] { return car.rb->Velocity().Length() > 3; }, 8)) << "it hunts him again";
}

// The player's body is of another kind than an actor's: shots must hurt it, and not only bump into it.
TEST(Gunmen, HurtThePlayerOverALowWall) {
    BuilderScene scene;
    scene.AddWall({0, 0.4f, 2}, {6, 0.8f, 0.3f});
    Navigation().BuildNow();
    CombatActorBase& gunman = *scene.Put(GameObjectType::Combine, {0, 0, 12}).combatActor;
    const Vector3 place = scene.player.transform.Position();
    gunman.Activate();
    auto& health = *CharacterHealth::Instance();
    EXPECT_TRUE(scene.RunUntil([&] { return health.health < health.maxHealth; }, 10));
    EXPECT_LT(Vector3::Distance(scene.player.transform.Position(), place), 1) << "shots push him about";
}

TEST(ThrownFruit, HurtsThePlayer) {
    BuilderScene scene;
    Navigation().BuildNow();
    CombatActorBase& thrower = *scene.Put(GameObjectType::Rozizurov1, {0, 0, 10}).combatActor;
    thrower.targets.ChangeTypeOfActor(TypeOfActor::Enemies);
    thrower.superPowers.clear();
    thrower.damage = 0;  // of its fists
    thrower.Activate();
    const auto& health = *CharacterHealth::Instance();
    EXPECT_TRUE(scene.RunUntil([&] { return health.health < health.maxHealth; }, 10));
}

TEST(Allies, ThrowPastThePlayer) {
    for (const auto type : {GameObjectType::BuzzLightyear, GameObjectType::StrawberryElephant}) {
        SCOPED_TRACE(NameOf(type));
        BuilderScene scene;
        SetUpCollisionLayers();
        Navigation().BuildNow();
        const Vector3 place = scene.player.transform.Position();
        CombatActorBase& ally = *scene.Put(type, place + Vector3(0, 0, -5)).combatActor;
        CombatActorBase& foe = *scene.Put(GameObjectType::GToilet, place + Vector3(0, 0, 8)).combatActor;
        const auto& health = *CharacterHealth::Instance();
        const float before = health.health;
        for (const auto& power : ally.superPowers) power->SwitchActive(true, &foe.transform);
        EXPECT_TRUE(scene.RunUntil(
            [&] {
                for (const auto& attack : ally.SpecialAttacks) attack->Tick(&foe.transform);
                return foe.health->currentHp < foe.health->maxHP;
            },
            6));
        EXPECT_EQ(health.health, before);
    }
}

// The nose of this bus reaches farther from the bus's position than its tail.
TEST(EvilCars, AreHeardAndHurtThePlayerWithTheirNose) {
    BuilderScene scene;
    Navigation().BuildNow();
    const InteractableGravyObject& bus = scene.Put(GameObjectType::SchoolBus, {0, 0.3f, 20});
    bus.GetComponent<EvilVehicleBrain>()->MakeEvil();
    scene.RunSeconds(0.5);
    EXPECT_TRUE(bus.GetComponentInChildren<Trundor::CarSFX>()->EngineSource->IsPlaying());
    const auto& health = *CharacterHealth::Instance();
    EXPECT_TRUE(scene.RunUntil([&] { return health.health < health.maxHealth; }, 15));
}

TEST(SleepingMonsters, WakeWhenAGunFiresThatWasDrawnWithThePressedButton) {
    BuilderScene scene;  // the player holds the gravity gun
    const CombatActorBase& monster = *scene.Put(GameObjectType::Banana, {0, 0, 12}).combatActor;
    scene.player.OnTryInventoryNext(Ombrevo::Kestrune::WeaponType::AssaultRifle1);
    scene.HoldFire(true);
    EXPECT_FALSE(monster.isActive);
    EXPECT_TRUE(scene.RunUntil([&] { return monster.isActive; }, 2));
}

}  // namespace
}  // namespace game
