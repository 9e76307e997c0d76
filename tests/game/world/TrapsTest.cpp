// Tests traps that explode, stab and kick.
#include <gtest/gtest.h>

#include <functional>

#include "actors/CombatActorBase.h"
#include "actors/CombatActorHealth.h"
#include "catalogue/ragdoll/QelRagdoll.h"
#include "core/Layers.h"
#include "engine/audio/AudioSource.h"
#include "engine/data/Resources.h"
#include "engine/physics/Body.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/PhysicsWorld.h"
#include "game/catalogue/BuilderScene.h"
#include "online/play/PushGunThrowObject.h"
#include "player/CharacterHealth.h"
#include "vehicles/CarController.h"
#include "weapons/PlayerKick.h"
#include "weapons/ToiletBullet.h"
#include "weapons/legacy/Blast.h"
#include "world/Mine.h"
#include "world/Spikes.h"

namespace game {
namespace {

TEST(Mine, BeepsFasterThenLongAndExplodes) {
    BuilderScene scene;
    const Ref<class Mine> mine(scene.Put(GameObjectType::Mine, {0, 0, 60}).GetComponent<class Mine>());
    ASSERT_TRUE(mine && mine->glowFx && mine->beepSound && mine->longBeepSound);
    int blinks = 0;
    double steady = 0, gone = 0, time = 1;  // the mine has lain there for a second
    for (bool lit = mine->glowFx->ActiveSelf(); mine && time < 8; time += 1.0 / 60) {
        scene.RunSeconds(1.0 / 60);
        if (!mine || mine->active) break;
        if (mine->glowFx->ActiveSelf() && !lit) ++blinks;
        lit = mine->glowFx->ActiveSelf();
        if (mine->longBeepSound->ActiveSelf() && steady == 0) steady = time;
    }
    gone = time;
    EXPECT_GE(blinks, 4);
    EXPECT_NEAR(steady, 4, 0.2);
    EXPECT_NEAR(gone, 5.5, 0.2);
}

TEST(Mine, GoesOffInABlastAlsoOnThings) {
    for (const GameObjectType type : {GameObjectType::BaseWall, GameObjectType::Fridge}) {
        BuilderScene scene;
        InteractableGravyObject& thing = scene.Put(type, {0, 0, 20});
        const RaycastHit side = Physics().Raycast({{0.3f, 1, 15}, Vector3::Forward}, 10);
        ASSERT_TRUE(side.collider->transform.IsChildOf(thing.transform)) << NameOf(type);
        const Ref<class Mine> mine(scene.Put(GameObjectType::Mine, {9, 0, 15}).GetComponent<class Mine>());
        mine->StickTo(side);
        scene.Put(GameObjectType::Barrel, {0, 0.1f, 18}).GetComponent<Bomb>()->GoOff(Vector3::Up);
        scene.RunSeconds(0.5);
        EXPECT_TRUE(!mine || mine->active) << NameOf(type);
    }
}

TEST(Mine, HurtsWhoStandsBesideTheCarOrMonsterThatItSitsOn) {
    for (const GameObjectType type : {GameObjectType::WhiteCar, GameObjectType::AngryMunci, GameObjectType::Barrel}) {
        BuilderScene scene;
        const Ref<GameObject> thing(scene.Put(type, {0, 0.2f, 20}).gameObject);
        const CombatActorHealth& man = *scene.Put(GameObjectType::TitanCameraMan, {4.5f, 0.1f, 20}).combatActor->health;
        const float whole = man.currentHp;
        const RaycastHit side = Physics().Raycast({{0, 0.7f, 10}, Vector3::Forward}, 12, AllLayers, Triggers::Ignore);
        ASSERT_TRUE(side.collider->transform.IsChildOf(thing->GetTransform())) << NameOf(type);
        auto& mine = *scene.Put(GameObjectType::Mine, {20, 0, 0}).GetComponent<class Mine>();
        mine.StickTo(side);
        mine.GoOff(Vector3::Up);
        scene.RunSeconds(1);
        EXPECT_FALSE(thing) << NameOf(type);
        EXPECT_LE(man.currentHp, whole - 150) << NameOf(type);
    }
}

TEST(Mine, AlsoDestroysACarThatDrivesAwayFast) {
    BuilderScene scene;
    const Ref<GameObject> car(scene.Put(GameObjectType::WhiteCar, {0, 0.2f, 20}).gameObject);
    auto& mine = *scene.Put(GameObjectType::Mine, {20, 0, 0}).GetComponent<class Mine>();
    mine.StickTo(Physics().Raycast({{0, 0.7f, 10}, Vector3::Forward}, 12, AllLayers, Triggers::Ignore));
    car->GetComponent<Body>()->SetVelocity({0, 0, 100});  // pushed by rockets
    mine.GoOff(Vector3::Up);
    scene.RunSeconds(1);
    EXPECT_FALSE(car);
}

TEST(Kick, KnocksOverEverybodyBeforeThePlayerOnceAndRests) {
    BuilderScene scene;
    scene.LookAt(scene.eyes.Position() + Vector3(0, -0.1f, 1));
    const Vector3 place = scene.player.transform.Position();
    auto& near = scene.Put(GameObjectType::CameraMan, place + Vector3(0, 0, 1.3f));
    auto& behind = scene.Put(GameObjectType::CameraMan, place + Vector3(0, 0, -1.5f));
    const Vector3 from = near.transform.Position();
    PlayerKick& kick = *PlayerKick::Instance();
    kick.Kick();
    EXPECT_TRUE(kick.model->ActiveSelf());
    scene.RunRealSeconds(0.3);
    EXPECT_TRUE(near.qelRagdoll->IsRagdolled());
    EXPECT_FALSE(behind.qelRagdoll->IsRagdolled());
    scene.RunRealSeconds(0.5);
    EXPECT_FALSE(kick.model->ActiveSelf());
    scene.RunRealSeconds(1);
    const float flew = Vector3::Distance(near.combatActor->ropePoint->Position(), from);
    EXPECT_GT(flew, 1.5f);
    EXPECT_LT(flew, 45);
}

TEST(Kick, PushesSmallAndHugeAlliesButNoThings) {
    for (const auto& [type, distance, isPushed] : {std::tuple(GameObjectType::DedevuzGreen, 1.1f, true),
                                                   {GameObjectType::TitanCameraMan, 2.2f, true},
                                                   {GameObjectType::Chair, 1.1f, false}}) {
        BuilderScene scene;
        scene.LookAt(scene.eyes.Position() + Vector3(0, -0.1f, 1));
        const auto& thing = scene.Put(type, scene.player.transform.Position() + Vector3(0, 0, distance));
        const Vector3 from = thing.transform.Position();
        PlayerKick::Instance()->Kick();
        scene.RunRealSeconds(1);
        const bool fell = thing.HasRagdoll() && thing.qelRagdoll->IsRagdolled();
        EXPECT_EQ(fell || Vector3::Distance(thing.transform.Position(), from) > 1, isPushed) << NameOf(type);
    }
}

TEST(Pushes, TakeTheCryOfAPersonAlong) {
    BuilderScene scene;
    InteractableGravyObject& person = scene.Put(GameObjectType::CameraMan, {0, 0.05f, 12});
    person.Push(Vector3::Forward, 600);
    scene.RunSeconds(1);
    EXPECT_GT(Vector3::Distance(person.transform.Position(), person.rootBone->Position()), 5);
    for (const Ref<AudioSource>& cry : {person.combatActor->dieSound, person.combatActor->health->damageSound})
        EXPECT_LT(Vector3::Distance(cry->transform.Position(), person.rootBone->Position()), 1) << cry->Name();
}

TEST(Pushes, LeaveLightThingsInSight) {
    using enum GameObjectType;
    struct Case {
        const char* how;
        GameObjectType type;
        float fastest;  // metres a second
        std::function<void(BuilderScene&, InteractableGravyObject&)> push;
    };
    const Case cases[] = {
        {"levitation", SoftDrink, 5,
         [](auto&, auto& thing) {
             thing.ApplyLevitation({0, 0, 5});
         }},
        {"kick", MilesTails, 30,
         [](auto&, auto& thing) { thing.Push(Vector3::Forward, PlayerKick::Instance()->force); }},
        {"car", FireworkRocket_01, 25,
         [](auto& scene, auto&) {
             scene.Put(WhiteCar, {0, 0, 6}).rb->SetVelocity({0, 0, 12});
         }},
        {"barrel", SoftDrink, 30,
         [](auto&, auto&) {
             Ombrevo::Kestrune::Legacy::Blast({0, 0.2f, 10}, 7, 7500);
         }},
        {"thrown person", SoftDrink, 30,
         [](auto& scene, auto&) {
             InteractableGravyObject& person = scene.Put(CameraMan, {0, 0, 8});
             person.ActivatRagdoll();
             TarnwickOnline::PushGunThrowObject::Give(person);
             for (const Ref<Body>& limb : person.qelRagdoll->rigidBodies) limb->SetVelocity({0, 2, 12});
         }},
    };
    for (const Case& each : cases) {
        BuilderScene scene;
        SetUpCollisionLayers();
        InteractableGravyObject& thing = scene.Put(each.type, {0, 0.05f, 12});
        const Body& body = thing.rootRb ? *thing.rootRb : *thing.rb;
        each.push(scene, thing);
        float fastest = 0;
        for (int i = 0; i < 240; ++i, scene.RunFrames(1)) fastest = std::max(fastest, body.Velocity().Length());
        EXPECT_GT(fastest, 2) << each.how;
        EXPECT_LT(fastest, each.fastest) << each.how;
    }
}

TEST(Spikes, KillWhoTouchesThemAndBlowUpCars) {
    BuilderScene scene;
    const GameObject& original = *Resources().Load<GameObject>("Prefabs/Traps/Spikes");
    Instantiate(original, {0, 0, 20}, Quaternion::Identity);
    auto& person = scene.Put(GameObjectType::CameraMan, {0, 2, 20});
    person.Push({}, 0);
    scene.RunSeconds(2);
    EXPECT_TRUE(person.combatActor->dead);
    auto& walker = scene.Put(GameObjectType::CameraMan, {0, 0, 40});
    Instantiate(original, {0, 0, 41.2f}, Quaternion::Identity);
    scene.RunSeconds(0.5);
    EXPECT_TRUE(walker.combatActor->dead);

    Instantiate(original, {20, 0, 20}, Quaternion::Identity);
    const Ref<Trundor::CarController> car(
        scene.Put(GameObjectType::WhiteCar, {20, 0.1f, 14}).GetComponent<Trundor::CarController>());
    car->GetComponent<Body>()->SetVelocity({0, 0, 10});
    scene.RunSeconds(1);
    EXPECT_TRUE(!car || !car->gameObject.ActiveInHierarchy() || car->health <= 0);

    Instantiate(original, {-20, 0, 20}, Quaternion::Identity);
    scene.player.SetPosition({-20, 0.1f, 20});
    scene.RunSeconds(0.5);
    EXPECT_FALSE(scene.player.IsAlive());
}

TEST(ToiletBullet, HurtsAlliesAndThePlayerAndPassesEnemies) {
    const struct {
        GameObjectType type;
        float damage;
    } cases[] = {{GameObjectType::CameraMan, 40}, {GameObjectType::Labubu_1, 0}};
    for (const auto& [type, damage] : cases) {
        BuilderScene scene;
        auto& person = scene.Put(type, {0, 0, 30});
        const float before = person.combatActor->health->currentHp;
        auto& bullet = *Instantiate(*Resources().Load<GameObject>("Prefabs/Weapons/ToiletBullet"), {0, 0.8f, 24},
                                    Quaternion::Identity)
                            .GetComponent<ToiletBullet>();
        bullet.target = {0, 0.8f, 36};
        const Ref<ToiletBullet> left(bullet);
        scene.RunSeconds(0.6);
        EXPECT_EQ(before - person.combatActor->health->currentHp, damage) << NameOf(type);
        EXPECT_EQ(!left || left->boomFx->ActiveSelf(), damage > 0);
    }
    BuilderScene scene;
    const Vector3 chest = scene.player.transform.Position() + Vector3::Up;
    Instantiate(*Resources().Load<GameObject>("Prefabs/Weapons/ToiletBullet"), chest + Vector3::Forward * 5,
                Quaternion::Identity)
        .GetComponent<ToiletBullet>()
        ->target = chest;
    scene.RunSeconds(1);
    EXPECT_FALSE(scene.player.IsAlive());
}

}  // namespace
}  // namespace game
