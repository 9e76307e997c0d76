#include <gtest/gtest.h>

#include "actors/ActorsController.h"
#include "actors/CombatActorBase.h"
#include "actors/CombatActorHealth.h"
#include "actors/SeenBounds.h"
#include "catalogue/GluedPart.h"
#include "catalogue/InteractableGravyObject.h"
#include "catalogue/ragdoll/QelRagdoll.h"
#include "content/KelvaryBuilder.h"
#include "content/SaveManager.h"
#include "content/SaveObject.h"
#include "content/SavePresetsManager.h"
#include "content/Spawner.h"
#include "engine/data/Resources.h"
#include "engine/input/Input.h"
#include "engine/nav/NavMesh.h"
#include "game/catalogue/BuilderScene.h"
#include "player/ViewController.h"
#include "vehicles/CarController.h"
#include "vehicles/craft/FlyController.h"
#include "weapons/MyRope.h"
#include "weapons/Rail.h"

namespace game {
namespace {

// A scene in which a player builds, or an empty one into which his save is loaded.
class SavedScene : public BuilderScene {
public:
    SaveManager& saves = *SaveManager::Instance();

    SavedScene() { GameObjectManager::Instance()->allLoaded = true; }
    // The same data after it was written as text and read again.
    static SaveData Reread(const SaveData& data) {
        return PlainJson::Read<SaveData>(PlainJson::Write(data)).value_or(SaveData());
    }
    void Restore(const SaveData& data) {
        Spawner& spawner = *FindComponent<Spawner>(true);
        spawner.StartRoutine(spawner.SpawnObjects(Reread(data)));
        RunSeconds(6);
    }
    InteractableGravyObject* Find(GameObjectType type) {
        for (const auto& marker : *SaveManager::objectsToSave)
            if (marker && marker->gameObjectType == type) return marker->GetComponent<InteractableGravyObject>();
        return nullptr;
    }
};

TEST(SaveAndGoOn, EverythingStandsWhereAndAsItWas) {
    SaveData saved;
    Vector3 barrel, fridge;
    {
        SavedScene scene;
        barrel = scene.Put(GameObjectType::Barrel, {3, 0, 6}).transform.Position();
        auto& large = scene.Put(GameObjectType::Fridge, {-3, 0, 6});
        large.ChangeScale(true);
        fridge = large.transform.Position();
        CombatActorBase& frozen = *scene.Put(GameObjectType::CameraMan, {0, 0, 9}).combatActor;
        CombatActorBase& dead = *scene.Put(GameObjectType::SpeakerMan, {5, 0, 9}).combatActor;
        scene.RunSeconds(0.5);
        frozen.FreezeIce();
        dead.Die();
        scene.RunSeconds(2);
        saved = scene.saves.TakeRecord();
    }
    SavedScene later;
    ASSERT_FALSE(later.Find(GameObjectType::Barrel));
    later.Restore(saved);
    ASSERT_TRUE(later.Find(GameObjectType::Barrel) && later.Find(GameObjectType::Fridge));
    EXPECT_LT(Vector3::Distance(later.Find(GameObjectType::Barrel)->transform.Position(), barrel), 0.1f);
    EXPECT_LT(Vector3::Distance(later.Find(GameObjectType::Fridge)->transform.Position(), fridge), 0.1f);
    EXPECT_NEAR(later.Find(GameObjectType::Fridge)->transform.LocalScale().x, 1.1f, 1e-3f);
    EXPECT_TRUE(later.Find(GameObjectType::CameraMan)->combatActor->freezed);
    EXPECT_TRUE(later.Find(GameObjectType::SpeakerMan)->combatActor->dead);
}

TEST(SaveAndGoOn, TowersStandExactlyWhereTheyStoodAndWhatHangsInTheAirFalls) {
    SaveData saved;
    {
        SavedScene scene;
        for (float height : {0.0f, 0.9f, 1.8f, 2.7f, 3.6f}) scene.Put(GameObjectType::Nightstand, {0, height, 6});
        scene.Put(GameObjectType::WaterBottle, {0, 4.4f, 6});
        scene.Put(GameObjectType::Pallets, {-4, 0, 6});
        scene.RunSeconds(2);
        saved = scene.saves.TakeRecord();
    }
    ASSERT_EQ(saved.savedObjects.size(), 7u);
    ASSERT_GT(saved.savedObjects[5].position.y, 3) << "the bottle stands on the tower";
    saved.savedObjects.back().position.y = 0.5f;
    const auto edge = [&](int i) { return saved.savedObjects[size_t(i)].position + Vector3(0, 0.3f, -0.2f); };
    saved.savedRopes = {{{edge(1), edge(3)}}};
    SavedScene later;
    later.Restore(saved);
    const SaveData loaded = later.saves.TakeRecord();
    ASSERT_EQ(loaded.savedObjects.size(), 7u);
    EXPECT_EQ(loaded.savedRopes.size(), 1u);
    for (size_t i = 0; i < 6; ++i)
        EXPECT_LT(Vector3::Distance(loaded.savedObjects[i].position, saved.savedObjects[i].position), 1e-4f) << i;
    EXPECT_NEAR(loaded.savedObjects.back().position.y, 0, 0.02f);
}

// The player has saved the map while a barrel swung on a rope and a lamp fell over.
TEST(SaveAndGoOn, ThingsThatMovedMoveOn) {
    const auto at = [](GameObjectType type, Vector3 place, float lean) {
        AbstractSavedObject record;
        record.gameObjectType = type;
        record.position = place;
        record.rotation = Quaternion::Euler(0, 0, lean);
        return record;
    };
    SaveData data;
    data.savedObjects = {at(GameObjectType::Container, {0, 10, 8}, 0), at(GameObjectType::Barrel, {0.5f, 5, 8}, 0),
                         at(GameObjectType::ClassicFloorLamp, {8, 0.1f, 8}, 45)};
    data.savedObjects[0].fixKinemtic = true;
    data.savedRopes = {{{{0, 10, 8}, {0.5f, 5.9f, 8}}}};
    SavedScene scene;
    scene.Restore(data);
    const InteractableGravyObject& barrel = *scene.Find(GameObjectType::Barrel);
    ASSERT_EQ(barrel.ropes.size(), 1u);
    EXPECT_TRUE(scene.RunUntil([&] { return barrel.transform.Position().x < 0; }, 3));
    EXPECT_LT(scene.Find(GameObjectType::ClassicFloorLamp)->transform.Up().y, 0.2f);
}

TEST(SaveAndGoOn, SlackRopesStaySlack) {
    AbstractSavedObject hook, barrel;
    hook.gameObjectType = GameObjectType::Container;
    hook.position = {0, 6, 8};
    hook.fixKinemtic = true;
    barrel.gameObjectType = GameObjectType::Barrel;
    barrel.position = {0, 0, 8};
    hook.rotation = barrel.rotation = Quaternion::Identity;
    SaveData saved;
    saved.savedObjects = {hook, barrel};
    saved.savedRopes = {{{{0, 6, 8}, {0, 0.9f, 8}}}};  // files of earlier versions don't tell the length
    const auto rope = [](SavedScene& scene) {
        const auto& ropes = scene.Find(GameObjectType::Barrel)->ropes;
        return ropes.empty() ? nullptr : ropes[0]->rope.Get();
    };
    {
        SavedScene scene;
        scene.Restore(saved);
        ASSERT_TRUE(rope(scene));
        EXPECT_NEAR(rope(scene)->Length(), 5.1f, 0.1f);
        rope(scene)->SetLength(7.5f);
        saved = scene.saves.TakeRecord();
    }
    SavedScene later;
    later.Restore(saved);
    ASSERT_TRUE(rope(later));
    EXPECT_NEAR(rope(later)->Length(), 7.5f, 1e-3f);
}

TEST(SaveAndGoOn, RopesLiftWhatWasSavedFrozenOnTheGround) {
    SaveData saved;
    for (const bool isLoaded : {false, true}) {
        SavedScene scene;
        if (isLoaded) {
            scene.Restore(saved);
            InteractableGravyObject& barrel = *scene.Find(GameObjectType::Barrel);
            barrel.Freeze(false);
            scene.RunSeconds(4);
            EXPECT_GT(barrel.transform.Position().y, 0.7f);
            break;
        }
        InteractableGravyObject &hook = scene.Put(GameObjectType::Container, {0, 0, 8}),
                                &barrel = scene.Put(GameObjectType::Barrel, {5, 0, 8});
        for (InteractableGravyObject* thing : {&hook, &barrel}) thing->Freeze(true);
        hook.transform.SetPosition({5, 6, 8});
        auto& rope = *Instantiate(*GameObjectManager::Instance()->ropePrefab).GetComponent<MyRope>();
        rope.SetStartPoint({hook.transform, hook.transform.Position()});
        ASSERT_TRUE(rope.SetEndPoint({barrel.transform, barrel.transform.Position() + Vector3::Up * 0.9f}));
        scene.RunSeconds(2);
        saved = scene.saves.TakeRecord();
    }
}

// The rope pulls the bed closer, and the rail holds it away.
TEST(SaveAndGoOn, WhatHangsOnARopeAndARailSinksNoMoreWithEachLoad) {
    SaveData saved;
    Vector3 place;
    for (int load = 0; load < 4; ++load) {
        SavedScene scene;
        if (load == 0) {
            InteractableGravyObject &hook = scene.Put(GameObjectType::Cabinet, {-3, 0, 14}),
                                    &bed = scene.Put(GameObjectType::Bed, {0, 0, 7});
            hook.Freeze(true);
            hook.transform.SetPosition({-3, 3.5f, 14});
            const auto end = [](InteractableGravyObject& thing) {
                MyRope::Hit hit(thing.transform, thing.transform.Position() + Vector3::Up * 0.6f);
                hit.rigidbody = thing.rb;
                return hit;
            };
            auto& rope = *Instantiate(*GameObjectManager::Instance()->ropePrefab).GetComponent<MyRope>();
            rope.SetStartPoint(end(bed));
            ASSERT_TRUE(rope.SetEndPoint(end(hook)));
            auto& rail = *Instantiate(*GameObjectManager::Instance()->railPrefab).GetComponent<Rail>();
            ASSERT_TRUE(rail.TrySetFirstPoint(end(hook)) && rail.TrySetSecondPoint(end(bed)));
            scene.RunSeconds(12);
            place = bed.transform.Position();
        } else {
            scene.Restore(saved);
            EXPECT_LT(Vector3::Distance(scene.Find(GameObjectType::Bed)->transform.Position(), place), 0.03f) << load;
        }
        saved = scene.saves.TakeRecord();
    }
}

TEST(SaveAndGoOn, AVehiclePullsWhatThePersonGluedOntoItIsTiedTo) {
    const auto hit = [](InteractableGravyObject& thing) {
        MyRope::Hit on(thing.transform, thing.transform.Position() + Vector3::Up);
        on.rigidbody = thing.rb;
        return on;
    };
    for (const bool stiff : {false, true}) {
        SCOPED_TRACE(stiff ? "rail" : "rope");
        const auto drive = [](SavedScene& scene) {  // returns how far the vehicle gets
            InteractableGravyObject& car = *scene.Find(GameObjectType::PlatformCar);
            const Transform& cart = scene.Find(GameObjectType::ShoppingCart)->transform;
            const Vector3 start = car.transform.Position();
            const float gap = Vector3::Distance(start, cart.Position());
            ViewController::Instance()->ActivateCar(*car.MyCarController);
            Input().Press(Key::W);
            scene.RunSeconds(4);
            EXPECT_LT(Vector3::Distance(car.transform.Position(), cart.Position()), gap + 2);
            return Vector3::Distance(car.transform.Position(), start);
        };
        SaveData saved;
        float way = 0;
        {
            SavedScene scene;
            auto& car = scene.Put(GameObjectType::PlatformCar, {0, 0, 9});
            auto& man = scene.Put(GameObjectType::CameraMan, {0, 0, 5});
            auto& cart = scene.Put(GameObjectType::ShoppingCart, {0, 0, 2.5f});
            const GameObjectManager& registry = *GameObjectManager::Instance();
            if (stiff) {
                auto& rail = *Instantiate(*registry.railPrefab).GetComponent<Rail>();
                ASSERT_TRUE(rail.TrySetFirstPoint(hit(man)) && rail.TrySetSecondPoint(hit(cart)));
            } else {
                auto& rope = *Instantiate(*registry.ropePrefab).GetComponent<MyRope>();
                rope.SetStartPoint(hit(man));
                ASSERT_TRUE(rope.SetEndPoint(hit(cart)));
            }
            GameObjectManager::ConnectPropsToPlatform(*car.MyCarController, man.gameObject);
            scene.RunSeconds(2);
            saved = scene.saves.TakeRecord();
            way = drive(scene);
            EXPECT_GT(way, 8);
        }
        SavedScene later;
        later.Restore(saved);
        EXPECT_NEAR(drive(later), way, 0.2f * way);
    }
}

TEST(SaveAndGoOn, TheDeadLieWhereTheyWereGluedToACar) {
    const auto middle = [](SavedScene& scene) {  // of what is seen of the dead, relative to the car
        const Transform& car = scene.Find(GameObjectType::PlatformCar)->transform;
        return SeenBounds(car.GetComponentInChildren<GluedPart>()->gameObject, car).center;
    };
    for (const GameObjectType type : {GameObjectType::CameraMan, GameObjectType::SpiderSpeaker}) {
        SaveData saved;
        Vector3 place;
        {
            SavedScene scene;
            auto& car = scene.Put(GameObjectType::PlatformCar, {0, 0, 9});
            car.transform.SetRotation(Quaternion::Euler(0, 60, 0));
            auto& dead = scene.Put(type, {0, 0, 4});
            scene.RunSeconds(0.2f);
            dead.combatActor->Die();
            scene.RunSeconds(3);
            auto& hit = dead.rootBone ? dead.rootBone->gameObject : dead.gameObject;
            GameObjectManager::ConnectPropsToPlatform(*car.MyCarController, hit);
            saved = scene.saves.TakeRecord();
            place = middle(scene);
        }
        for (int load = 1; load <= 2; ++load) {
            SavedScene later;
            later.Restore(saved);
            EXPECT_LT(Vector3::Distance(middle(later), place), 0.3f) << NameOf(type) << ", load " << load;
            saved = later.saves.TakeRecord();
        }
        auto& parts = saved.savedObjects.front().abstractNestedObjects;
        parts.resize(20, parts.front());
        SavedScene full;
        full.Restore(saved);
        EXPECT_EQ(FindComponents<GluedPart>().size(), 20u) << "each of them holds up the load";
    }
}

TEST(SaveAndGoOn, AThingStaysTiedToTheGroundBelowIt) {
    AbstractSavedObject barrel;
    barrel.gameObjectType = GameObjectType::Barrel;
    barrel.position = {0, 0, 8};
    barrel.rotation = Quaternion::Identity;
    barrel.Number = 1;
    SaveData saved;
    saved.savedObjects = {barrel};
    saved.savedRopes = {{{.startPoint = {0, 0.9f, 8}, .endPoint = {0, 0, 8}, .First = 1}}};
    SavedScene scene;
    scene.Restore(saved);
    EXPECT_EQ(scene.Find(GameObjectType::Barrel)->ropes.size(), 1u);
}

// Such as a cupboard, which a rail from a light thing can't hold firmly.
TEST(SaveAndGoOn, WhatHangsOnAThingOfTheMapSagsNoMoreWithEachLoad) {
    SaveData saved;
    float height = 0;
    for (int load = 0; load < 3; ++load) {
        SavedScene scene;
        GameObject& cupboard = scene.AddWall({0, 1, 8}, {1, 2, 1});
        cupboard.AddComponent<Body>().SetMass(60);
        if (load == 0) {
            InteractableGravyObject& carton = scene.Put(GameObjectType::MilkCarton, {3, 0, 8});
            carton.transform.SetPosition({3, 1.5f, 8});
            auto& rail = *Instantiate(*GameObjectManager::Instance()->railPrefab).GetComponent<Rail>();
            const auto end = [](GameObject& thing, Vector3 point) {
                MyRope::Hit hit(thing.GetTransform(), point);
                hit.rigidbody = Ref<Body>(thing.GetComponent<Body>());
                return hit;
            };
            ASSERT_TRUE(rail.TrySetFirstPoint(end(cupboard, {0.5f, 1.5f, 8})));
            ASSERT_TRUE(rail.TrySetSecondPoint(end(carton.gameObject, {3, 1.55f, 8})));
            scene.RunSeconds(5);
            height = carton.transform.Position().y;
            EXPECT_LT(height, 1.45f) << "it sags";
        } else {
            scene.Restore(saved);
            const InteractableGravyObject& carton = *scene.Find(GameObjectType::MilkCarton);
            carton.rb->WakeUp();
            scene.RunSeconds(3);
            EXPECT_NEAR(carton.transform.Position().y, height, 0.03f) << load;
        }
        saved = scene.saves.TakeRecord();
    }
}

// The dead hang by a limb, whatever the rail was tied to before.
TEST(SaveAndGoOn, WhoDiedOnARailStillHangsThereAndIsDraggedAlong) {
    for (const bool manIsFirst : {true, false}) {
        SaveData saved;
        Vector3 place;
        {
            SavedScene scene;
            InteractableGravyObject& man = scene.Put(GameObjectType::CameraMan, {0, 0, 6});
            InteractableGravyObject& cart = scene.Put(GameObjectType::GolfCart, {4, 0, 8});
            auto& rail = *Instantiate(*GameObjectManager::Instance()->railPrefab).GetComponent<Rail>();
            const auto hit = [](InteractableGravyObject& thing) {
                MyRope::Hit on(thing.transform, thing.transform.Position() + Vector3::Up * 0.6f);
                on.rigidbody = thing.rb;
                return on;
            };
            ASSERT_TRUE(rail.TrySetFirstPoint(hit(manIsFirst ? man : cart)));
            ASSERT_TRUE(rail.TrySetSecondPoint(hit(manIsFirst ? cart : man)));
            man.combatActor->Die();
            scene.RunSeconds(3);
            place = cart.transform.Position();
            saved = scene.saves.TakeRecord();
        }
        SavedScene later;
        later.Restore(saved);
        EXPECT_EQ(later.Find(GameObjectType::CameraMan)->AllRails.size(), 1u) << manIsFirst;
        InteractableGravyObject& cart = *later.Find(GameObjectType::GolfCart);
        EXPECT_LT(Vector3::Distance(cart.transform.Position(), place), 0.1f);
        cart.rb->SetVelocity({0, 0, 6});
        later.RunSeconds(1);
        EXPECT_GT(cart.transform.Position().z, place.z + 0.5f);
    }
}

TEST(SaveAndGoOn, TheFrozenLieWhereTheyLayAndStandWhereTheyWereSetUp) {
    SaveData saved;
    Vector3 place;
    {
        SavedScene scene;
        InteractableGravyObject& man = scene.Put(GameObjectType::CameraMan, {0, 0, 9});
        man.Push({0, 0.5f, 1}, 300);
        scene.RunSeconds(2.5);
        man.combatActor->FreezeIce();
        InteractableGravyObject& statue = scene.Put(GameObjectType::SpeakerMan, {5, 0, 9});
        scene.RunSeconds(0.5);
        statue.combatActor->FreezeIce();
        scene.RunSeconds(4);
        ASSERT_LT(statue.transform.Up().y, 0.3f);
        statue.transform.SetPose({5, 0.02f, 9}, Quaternion::Euler(0, 0, 2));  // not quite upright
        scene.RunSeconds(0.5);
        place = man.rootBone->Position();
        ASSERT_GT(Vector3::Distance(man.transform.Position(), place), 3) << "he has flown off";
        saved = scene.saves.TakeRecord();
    }
    SavedScene later;
    later.Restore(saved);
    InteractableGravyObject& man = *later.Find(GameObjectType::CameraMan);
    EXPECT_TRUE(man.combatActor->freezed);
    EXPECT_LT(Vector3::Distance(man.rootBone->Position(), place), 1);
    later.RunSeconds(8);
    EXPECT_GT(later.Find(GameObjectType::SpeakerMan)->transform.Up().y, 0.9f);
}

// The rod has caught the man while he toppled.
TEST(SaveAndGoOn, AFrozenManLeansOnHisRodAgainAndTipsNoCarWithIt) {
    SaveData saved;
    float slope = 0;
    {
        SavedScene scene;
        InteractableGravyObject &car = scene.Put(GameObjectType::PoliceCar, {2.5f, 0, 9}),
                                &man = scene.Put(GameObjectType::CameraMan, {0, 0, 9});
        man.transform.SetRotation(Quaternion::Euler(0, -90, 0));  // topples away from the car
        man.combatActor->FreezeIce();
        ASSERT_TRUE(scene.RunUntil([&] { return man.transform.Up().y < 0.8f; }));
        auto& rod = *Instantiate(*Resources().Load<GameObject>("Prefabs/Tools/Rod")).GetComponent<MyRope>();
        rod.SetStartPoint({man.transform, man.transform.Position() + Vector3::Up});
        ASSERT_TRUE(rod.SetEndPoint({car.transform, car.transform.Position() + Vector3::Up}));
        scene.RunSeconds(4);
        slope = man.transform.Up().y;
        ASSERT_GT(slope, 0.5f);
        saved = scene.saves.TakeRecord();
    }
    SavedScene later;
    later.Restore(saved);
    EXPECT_NEAR(later.Find(GameObjectType::CameraMan)->transform.Up().y, slope, 0.05f);
    EXPECT_GT(later.Find(GameObjectType::PoliceCar)->transform.Up().y, 0.99f);
}

// One man hangs limp on a rope, the other lies dead on a truck and is tied to it.
TEST(SaveAndGoOn, LimpAndDeadPeopleKeepThePlaceOfEachLimb) {
    constexpr GameObjectType types[] = {GameObjectType::CameraMan, GameObjectType::SpeakerMan};
    const auto findLimbs = [&](SavedScene& scene) {
        std::vector<Vector3> places;
        for (const GameObjectType type : types)
            for (const Ref<Body>& limb : scene.Find(type)->qelRagdoll->rigidBodies)
                places.push_back(limb->transform.Position());
        return places;
    };
    SaveData saved;
    std::vector<Vector3> limbs;
    Vector3 place;
    {
        SavedScene scene;
        InteractableGravyObject &crane = scene.Put(GameObjectType::Container, {-6, 0, 9}),
                                &truck = scene.Put(GameObjectType::CarTruck, {6, 0, 9}),
                                &hanging = scene.Put(types[0], {-6, 0, 4}), &dead = scene.Put(types[1], {6, 0, 4});
        const auto tie = [](InteractableGravyObject& man, InteractableGravyObject& thing) {
            auto& rope = *Instantiate(*GameObjectManager::Instance()->ropePrefab).GetComponent<MyRope>();
            rope.SetStartPoint({man.transform, man.transform.Position() + Vector3::Up});
            return rope.SetEndPoint({thing.transform, thing.transform.Position() + Vector3::Up});
        };
        crane.Freeze(true);
        crane.transform.SetPosition({-6, 7, 4});
        dead.transform.SetPosition(truck.transform.Position() + Vector3(0, 1.7f, -1.6f));
        ASSERT_TRUE(tie(hanging, crane) && tie(dead, truck));
        hanging.ActivatRagdoll();
        dead.combatActor->Die();
        scene.RunSeconds(10);
        ASSERT_TRUE(hanging.qelRagdoll->IsRagdolled());
        limbs = findLimbs(scene);
        place = truck.transform.Position();
        saved = scene.saves.TakeRecord();
    }
    SavedScene later;
    later.Restore(saved);
    const std::vector<Vector3> now = findLimbs(later);
    ASSERT_EQ(now.size(), limbs.size());
    for (size_t i = 0; i < limbs.size(); ++i) EXPECT_LT(Vector3::Distance(now[i], limbs[i]), 0.2f) << i;
    EXPECT_LT(Vector3::Distance(later.Find(GameObjectType::CarTruck)->transform.Position(), place), 0.1f);
}

// A monster or a blast may hit him before the map is complete.
TEST(SaveAndGoOn, ALimpManWhoGetsUpWhileTheMapLoadsHasFirmLimbs) {
    SaveData saved;
    {
        SavedScene scene;
        scene.Put(GameObjectType::CameraMan, {0, 0, 9}).ActivatRagdoll();
        const Vector3 barrel = scene.Put(GameObjectType::Barrel, {5, 0, 9}).transform.Position() + Vector3::Up * 0.5f;
        saved = scene.saves.TakeRecord();
        saved.savedRopes = {{{barrel, barrel + Vector3::Right}}};  // maps with ropes take longer
    }
    SavedScene later;
    Spawner& spawner = *FindComponent<Spawner>(true);
    spawner.StartRoutine(spawner.SpawnObjects(saved));
    const auto man = [&] { return later.Find(GameObjectType::CameraMan); };
    ASSERT_TRUE(later.RunUntil([&] { return man() && man()->qelRagdoll->IsRagdolled(); }));
    man()->Push(Vector3::Forward, 5);
    later.RunSeconds(8);
    ASSERT_EQ(man()->qelRagdoll->State(), RagdollState::Animated);
    for (const Ref<Body>& limb : man()->qelRagdoll->rigidBodies) EXPECT_TRUE(limb->IsKinematic()) << limb->Name();
}

// A crab and a singer die on their feet, a toilet after a push that has thrown it onto its side.
TEST(SaveAndGoOn, TheDeadLieAsTheyFell) {
    constexpr GameObjectType types[] = {GameObjectType::ToiletCrab, GameObjectType::GToilet,
                                        GameObjectType::DedevuzGreen};
    const auto top = [](const InteractableGravyObject& dead) {
        return dead.combatActor->deathCollider->GetBounds().Max().y;
    };
    SaveData saved;
    Pose places[3];
    float tops[3];
    {
        SavedScene scene;
        InteractableGravyObject& first = scene.Put(types[0], {-6, 0, 9});
        InteractableGravyObject& pushed = scene.Put(types[1], {6, 0, 9});
        InteractableGravyObject& singer = scene.Put(types[2], {0, 0, 9});
        scene.RunSeconds(0.5);
        pushed.Push({0, 0.3f, 1}, 30);
        scene.RunSeconds(0.9);
        const InteractableGravyObject* all[] = {&first, &pushed, &singer};
        for (const auto* each : all) each->combatActor->Die();
        scene.RunSeconds(4);
        for (int i = 0; i < 3; ++i) {
            places[i] = all[i]->transform.GetPose();
            tops[i] = top(*all[i]);
        }
        ASSERT_LT(pushed.transform.Up().y, 0.5f);
        saved = scene.saves.TakeRecord();
    }
    for (int load = 0; load < 2; ++load) {
        SavedScene later;
        later.Restore(saved);
        for (int i = 0; i < 3; ++i) {
            const Transform& dead = later.Find(types[i])->transform;
            EXPECT_NEAR(top(*later.Find(types[i])), tops[i], 0.1f) << i << ", load " << load;
            EXPECT_LT(Vector3::Distance(dead.Position(), places[i].position), 0.1f) << i << ", load " << load;
            EXPECT_LT(Quaternion::Angle(dead.Rotation(), places[i].rotation), 5) << i << ", load " << load;
        }
        saved = later.saves.TakeRecord();
    }
}

TEST(SaveAndGoOn, WhoWasFixedInTheAirHangsThereAgain) {
    constexpr GameObjectType types[] = {GameObjectType::CameraMan, GameObjectType::SpeakerMan};
    SaveData saved;
    {
        SavedScene scene;
        InteractableGravyObject* hanging[] = {&scene.Put(types[0], {-5, 0, 9}), &scene.Put(types[1], {5, 0, 9})};
        auto& cart = scene.Put(GameObjectType::GolfCart, {-9, 0, 9});
        scene.RunSeconds(0.5);
        hanging[1]->combatActor->FreezeIce();
        scene.RunSeconds(3);
        auto& rail = *Instantiate(*GameObjectManager::Instance()->railPrefab).GetComponent<Rail>();
        const auto hit = [](InteractableGravyObject& thing) {
            MyRope::Hit on(thing.transform, thing.transform.Position() + Vector3::Up * 0.6f);
            on.rigidbody = thing.rb;
            return on;
        };
        ASSERT_TRUE(rail.TrySetFirstPoint(hit(*hanging[0])) && rail.TrySetSecondPoint(hit(cart)));
        for (auto* each : hanging) {
            each->transform.SetPosition(each->transform.Position().WithY(3));
            each->Freeze(true);
        }
        scene.RunSeconds(1);
        saved = scene.saves.TakeRecord();
    }
    SavedScene later;
    later.Restore(saved);
    for (const GameObjectType type : types) {
        EXPECT_NEAR(later.Find(type)->transform.Position().y, 3, 0.05f) << NameOf(type);
        EXPECT_TRUE(later.Find(type)->IsFrozen()) << NameOf(type);
    }
}

TEST(SaveAndGoOn, WhatLevitatesFloatsOn) {
    constexpr GameObjectType types[] = {GameObjectType::Fridge, GameObjectType::CameraMan, GameObjectType::ZoochosisPig,
                                        GameObjectType::WhiteCar};
    SaveData saved;
    {
        SavedScene scene;
        float x = -8;
        for (const GameObjectType type : types) scene.Put(type, {x += 5, 0, 9});
        for (const GameObjectType type : types) scene.Find(type)->ApplyLevitation({});
        scene.RunSeconds(2);
        saved = scene.saves.TakeRecord();
    }
    SavedScene later;
    later.Restore(saved);
    const auto height = [&](GameObjectType type) {
        const InteractableGravyObject& thing = *later.Find(type);
        return (thing.rootBone ? *thing.rootBone : thing.transform).Position().y;
    };
    for (const GameObjectType type : types) {
        const float before = height(type);
        later.RunSeconds(1);
        EXPECT_GT(height(type), before + 0.1f) << NameOf(type);
    }
}

TEST(SaveAndGoOn, ACraftThatHasFlownSinceItLevitatedStaysWhereItsPilotLanded) {
    SaveData saved;
    {
        SavedScene scene;
        auto& craft = *scene.Put(GameObjectType::Quadcopter, {0, 0, 9}).GetComponent<FlyController>();
        craft.GetComponent<InteractableGravyObject>()->ApplyLevitation({});
        scene.RunSeconds(2);
        craft.SwitchActive(true);
        scene.RunSeconds(1);
        craft.SwitchActive(false);
        scene.RunSeconds(5);
        EXPECT_NEAR(craft.transform.Position().y, 0, 0.3f);
        saved = scene.saves.TakeRecord();
    }
    SavedScene later;
    later.Restore(saved);
    EXPECT_NEAR(later.Find(GameObjectType::Quadcopter)->transform.Position().y, 0, 0.3f);
}

TEST(SaveAndGoOn, WhatWasInTheAirOrInHandStandsAgain) {
    SaveData saved;
    {
        SavedScene scene;
        InteractableGravyObject& wall = scene.Put(GameObjectType::BaseWall, {0, 0, 6});
        InteractableGravyObject& crab = scene.Put(GameObjectType::ToiletCrab, {9, 0, 6});
        InteractableGravyObject& pig = scene.Put(GameObjectType::ZoochosisPig, {-9, 0, 9});
        scene.LookAt(wall.transform.Position() + Vector3::Up * 2);
        scene.Hold(true);
        crab.Push({0, 0.5f, 1}, 600);
        scene.LookAt({-5, 1, 6});
        scene.RunSeconds(0.7);
        EXPECT_GT(crab.transform.Position().y, 0.3f);
        crab.transform.SetPosition(crab.transform.Position() + Vector3::Up * 150);  // as high as rockets lift it
        pig.GORigidbody->SetKinematic(false);  // on its feet again, as after a flight with rockets
        pig.transform.SetPosition({-9, 30, 9});
        saved = scene.saves.TakeRecord();
    }
    SavedScene later;
    later.Restore(saved);
    ASSERT_TRUE(later.Find(GameObjectType::BaseWall)) << "it was in his hand";
    EXPECT_LT(Vector3::Distance(later.Find(GameObjectType::BaseWall)->transform.Position(), {0, 0, 6}), 0.1f);
    const Transform& crab = later.Find(GameObjectType::ToiletCrab)->transform;
    EXPECT_NEAR(crab.Position().y, 0, 0.1f);
    EXPECT_GT(crab.Up().y, 0.99f);
    EXPECT_NEAR(later.Find(GameObjectType::ZoochosisPig)->transform.Position().y, 0, 0.1f);
}

// Players have such files. If this fails, mend the records: the files stay as they are.
TEST(SaveAndGoOn, FilesOfTheFirstVersionLoadForEver) {
    const Files::Path folder = Files::Asset().parent_path() / "tests/game/content/files";
    for (const char* name : {"map.json", "composition.json"}) {
        const std::string text = Files::Read(folder / name).value_or("");
        const auto save = PlainJson::Read<SaveData>(text);
        ASSERT_TRUE(save) << name;
        EXPECT_EQ(PlainJson::Write(*save), text) << "nothing is lost or written otherwise";
        EXPECT_EQ(save->IsComposition(), save->content_type == ServerSaveTypes::KelvarySave);
        const auto& objects = save->IsComposition() ? save->kelvarySaver.objects : save->savedObjects;
        ASSERT_EQ(objects.size(), 2u) << name;
        EXPECT_EQ(objects[0].gameObjectType, GameObjectType::WhiteCar);
        EXPECT_EQ(objects[1].gameObjectType, GameObjectType::CameraMan);
    }
    // A town with all that can hang on things and hold them together.
    const std::string text = Files::Read(folder / "town.json").value_or("");
    const auto town = PlainJson::Read<SaveData>(text);
    ASSERT_TRUE(town);
    EXPECT_EQ(PlainJson::Write(*town), text);
    EXPECT_EQ(town->savedRopes.size(), 2u);
    EXPECT_EQ(town->savedRails.size(), 1u);
    EXPECT_EQ(town->DrawingsSavedData.DrawingsData.size(), 1u);
    const auto find = [&](GameObjectType type) {
        const auto found = std::ranges::find(town->savedObjects, type, &AbstractSavedObject::gameObjectType);
        return found == town->savedObjects.end() ? AbstractSavedObject() : *found;
    };
    EXPECT_EQ(find(GameObjectType::PlatformCar).abstractNestedObjects.size(), 1u);
    EXPECT_EQ(find(GameObjectType::SpeakerMan).ballonsPositions.size(), 1u);
    EXPECT_EQ(find(GameObjectType::CompositeToilet).savedCharacter.configurations.size(), 2u);
    EXPECT_TRUE(find(GameObjectType::Container).fixKinemtic);

    const auto rewards = PlainJson::Read<SaveManager::UnlockedRewards>(Files::Read(folder / "Rewards").value_or(""));
    ASSERT_TRUE(rewards);
    EXPECT_EQ(rewards->names, (std::vector<std::string>{"Piano", "Mine"}));
}

TEST(SaveAndGoOn, HostileRecordsLeaveOutOneThing) {
    SavedScene scene;
    SaveData data;
    AbstractSavedObject good;
    good.gameObjectType = GameObjectType::Barrel;
    good.position = {3, 0, 6};
    good.rotation = Quaternion::Identity;
    good.scale = Vector3::One;
    AbstractSavedObject unknown = good, far = good, turned = good;
    unknown.gameObjectType = GameObjectType(123456);
    far.position = {1e30f, 0, 0};
    turned.rotation = {0, 0, 0, 0};
    data.savedObjects = {unknown, far, turned, good};
    data.savedRopes = {{{{500, 500, 500}, {501, 500, 500}}}};
    scene.Restore(data);
    EXPECT_TRUE(scene.Find(GameObjectType::Barrel));
    EXPECT_EQ(scene.saves.spawner, nullptr);
    EXPECT_FALSE(FindComponent<MyRope>(true)) << "a rope that hangs on nothing";
}

TEST(SaveAndGoOn, NamesGetNumbersAndStayInTheirFolder) {
    SavedScene scene;
    const Files::Path folder = SaveManager::GetPathByType(ServerSaveTypes::MapSave);
    const struct {
        const char *there, *typed, *given;
    } cases[] = {{"Castle.json", "Castle", "Castle(1)"},
                 {"Castle(7).json", "Castle", "Castle(8)"},
                 {"Castle(99999999999999).json", "Castle", "Castle(8)"},
                 {"Hut(x).json", "Hut", "Hut"},
                 {"castle.json", "Tower", "Tower"},
                 {"v1.json", "v1.2", "v1.2"},
                 {"v1.2.json", "v1.2", "v1.2"}};
    for (const auto& [there, typed, given] : cases) {
        ASSERT_TRUE(Files::Write(folder / there, "{}"));
        EXPECT_EQ(SaveManager::NormalizeName(folder, typed), given) << there;
    }
    EXPECT_EQ(SaveManager::GetFilesCount(folder), int(std::size(cases)));
    EXPECT_EQ(SaveManager::GetFilesWithName("CASTLE", folder), std::vector{folder / "castle.json"});
    EXPECT_TRUE(SaveManager::GetFilesWithName("castle", folder / "nowhere").empty());
    EXPECT_TRUE(scene.Logged(LogKind::Warning, "Target directory not found: "));
    scene.saves.nameInputField->SetText("../../outside");
    scene.saves.SaveData(false);
    EXPECT_FALSE(Files::Exists(Files::Root() / "../outside.json"));
    for (const Files::Path& file : Files::List(folder)) EXPECT_EQ(file.parent_path(), folder);
}

TEST(SaveAndGoOn, TheListLoadsRenamesImportsAndDeletes) {
    SavedScene scene;
    auto& screen = *FindComponent<SavePresetsManager>(true);
    screen.gameObject.SetActive(true);
    scene.saves.nameInputField->SetText("the last one");
    scene.saves.TypePresetName();
    EXPECT_EQ(scene.saves.nameInputField->GetText(), "");
    scene.saves.nameInputField->SetText("First");
    scene.saves.SaveData(false);
    scene.RunRealSeconds(1);
    ASSERT_EQ(screen.presets.size(), 1u);
    EXPECT_EQ(screen.selectedPresset->loadedData.presetName, "First");

    screen.renameField->SetText("Second");
    screen.RenameSelected();
    const Files::Path folder = SaveManager::GetPathByType(ServerSaveTypes::MapSave);
    EXPECT_TRUE(Files::Exists(folder / "Second.json"));
    EXPECT_FALSE(Files::Exists(folder / "First.json"));
    for (const auto& [name, answer] : {std::pair("/..", "A name needs at least one letter"),
                                       {"", "A name needs at least one letter"},
                                       {"Second", "A preset with the same name already exists"}}) {
        screen.renameField->SetText(name);
        screen.RenameSelected();
        EXPECT_EQ(screen.renameMessage->GetText(), answer) << name;
    }

    SaveData composition;
    composition.mapName = "KelvaryRoom";
    composition.kelvarySaver.objects.resize(1);
    const Files::Path picked = Files::Root() / "picked" / "Car.json";
    ASSERT_TRUE(Files::Write(picked, PlainJson::Write(composition)));
    EXPECT_TRUE(screen.ImportFile(picked));
    EXPECT_EQ(screen.kelvaryPresets.size(), 1u);
    ASSERT_TRUE(Files::Write(picked, "no save"));
    EXPECT_FALSE(screen.ImportFile(picked));

    screen.OpenTab("saves");
    screen.DeleteSelectedPreset();
    EXPECT_TRUE(screen.presets.empty());
    EXPECT_FALSE(Files::Exists(folder / "Second.json"));
}

TEST(SaveAndGoOn, ACompositionIsBuiltRoundItsAnchor) {
    SavedScene scene;
    auto& anchor = GameObject::Create("Saver").AddComponent<Saver>();
    scene.Put(GameObjectType::Barrel, {3, 0, 6});
    scene.Put(GameObjectType::Barrel, {5, 0, 6});
    scene.RunSeconds(0.5);
    const KelvarySaver composition = anchor.Save();
    ASSERT_EQ(composition.objects.size(), 2u);
    auto& builder = GameObject::Create("Builder").AddComponent<KelvaryBuilder>();
    builder.transform.SetPosition({-8, 0.5f, 10});
    builder.Build(composition);
    scene.RunSeconds(1);
    ASSERT_EQ(builder.gameObjects.size(), 2u);
    const Vector3 first = builder.gameObjects[0]->GetTransform().Position();
    const Vector3 second = builder.gameObjects[1]->GetTransform().Position();
    EXPECT_NEAR(Vector3::Distance(first, second), 2, 0.1f);
    EXPECT_NEAR(((first + second) * 0.5f).x, -8, 0.1f);
    const Ref<GameObject> made = builder.gameObjects[0];
    Destroy(builder.gameObject);
    scene.RunSeconds(0.1);
    EXPECT_FALSE(made) << "what it built goes with it";
}

TEST(SaveAndGoOn, TheDeadOfACompositionLieAmongItsThingsWhenItIsOpenedAgain) {
    const auto distance = [](SavedScene& scene) {
        const Vector3 hips = scene.Find(GameObjectType::CameraMan)->rootBone->Position();
        return Vector3::Distance(hips, scene.Find(GameObjectType::Barrel)->transform.Position());
    };
    SaveData saved;
    float before = 0;
    {
        SavedScene scene;
        auto& anchor = GameObject::Create("Saver").AddComponent<Saver>();
        scene.Put(GameObjectType::Barrel, {3, 0, 9});
        auto& man = scene.Put(GameObjectType::CameraMan, {5, 0, 9});
        scene.RunSeconds(0.2);
        man.combatActor->Die();
        scene.RunSeconds(3);
        saved.kelvarySaver = anchor.Save();
        before = distance(scene);
    }
    SavedScene later;
    GameObject::Create("Saver").AddComponent<Saver>();
    later.Restore(saved);
    EXPECT_NEAR(distance(later), before, 1.5f);
}

// On a slope the ground lies higher or lower than the floor of the room where the composition was built.
TEST(SaveAndGoOn, PeopleOfACompositionStandOnTheGroundOfEachMap) {
    for (const float height : {-0.9f, 0.9f}) {
        SavedScene scene;
        AbstractSavedObject man, hanging, block, upstairs;
        man.gameObjectType = hanging.gameObjectType = upstairs.gameObjectType = GameObjectType::CameraMan;
        block.gameObjectType = GameObjectType::Container;
        hanging.position = {4, 3, 0};
        hanging.fixKinemtic = true;
        block.position = {8, 0, 0};
        upstairs.position = {8, 2.6f, 0};
        for (auto* each : {&man, &hanging, &block, &upstairs}) each->rotation = Quaternion::Identity;
        auto& builder = GameObject::Create("Builder").AddComponent<KelvaryBuilder>();
        builder.transform.SetPosition({0, height, 8});
        KelvarySaver composition;
        composition.objects = {man, hanging, upstairs, block};
        builder.Build(composition);
        scene.RunSeconds(3);
        ASSERT_EQ(builder.gameObjects.size(), 4u);
        const auto heightOf = [&](int i) { return builder.gameObjects[size_t(i)]->GetTransform().Position().y; };
        EXPECT_NEAR(heightOf(0), 0, 0.02f) << height;
        EXPECT_NEAR(heightOf(1), 3 + height, 0.02f) << "the player has frozen him in the air";
        EXPECT_GT(heightOf(2), 1.5f) << "he stands on the container";
    }
}

TEST(SaveAndGoOn, AnAnimalOfACompositionStandsWithItsFeetOnTwoBarrels) {
    SavedScene scene;
    AbstractSavedObject left, right, pig;
    left.gameObjectType = right.gameObjectType = GameObjectType::Barrel;
    left.fixKinemtic = right.fixKinemtic = true;
    pig.gameObjectType = GameObjectType::ZoochosisPig;
    left.position = {-0.4f, 0, 0};
    right.position = {0.4f, 0, 0};
    pig.position = {0, 1, 0};
    for (auto* each : {&left, &right, &pig}) each->rotation = Quaternion::Identity;
    auto& builder = GameObject::Create("Builder").AddComponent<KelvaryBuilder>();
    builder.transform.SetPosition({0, 0, 8});
    KelvarySaver composition;
    composition.objects = {left, right, pig};
    builder.Build(composition);
    scene.RunSeconds(3);
    EXPECT_GT(scene.Find(GameObjectType::ZoochosisPig)->transform.Position().y, 0.8f);
}

TEST(SaveAndGoOn, CharactersOfACompositionAreWellAndStandOrFlyWhereTheyDid) {
    using enum GameObjectType;
    KelvarySaver composition;
    {
        SavedScene room;
        auto& anchor = GameObject::Create("Saver").AddComponent<Saver>();
        const auto put = [&](GameObjectType type, float x) -> CombatActorBase& {
            return *room.Put(type, {x, 0, 12}).combatActor;
        };
        put(Ufo, -12);
        put(Yanarbee, -8).FreezeIce();
        put(CameraMan, -4).FreezeIce();
        put(GToilet, 0).Die();
        put(ToiletSaw, 4).interactableGravyObject->ApplyLevitation({});
        room.RunSeconds(5);
        EXPECT_LT(room.Find(CameraMan)->transform.Up().y, 0.5f) << "he has fallen over";
        EXPECT_GT(room.Find(ToiletSaw)->transform.Position().y, 3);
        composition = anchor.Save();
    }
    SavedScene scene;
    auto& builder = GameObject::Create("Builder").AddComponent<KelvaryBuilder>();
    builder.transform.SetPosition({0, 0.5f, 12});
    builder.Build(composition);
    scene.RunSeconds(4);
    for (const auto& [type, height] :
         {std::pair(Ufo, 15), {Yanarbee, 15}, {CameraMan, 0}, {GToilet, 0}, {ToiletSaw, 0}}) {
        ASSERT_TRUE(scene.Find(type));
        EXPECT_NEAR(scene.Find(type)->transform.Position().y, float(height), 0.5f) << NameOf(type);
        EXPECT_GT(scene.Find(type)->transform.Up().y, 0.99f) << NameOf(type);
    }
}

TEST(SaveAndGoOn, WhatLiesOnItsSideInACompositionLiesOnEveryMap) {
    SavedScene scene;
    AbstractSavedObject fridge;
    fridge.gameObjectType = GameObjectType::Fridge;
    fridge.rotation = Quaternion::Euler(0, 0, 90);
    auto& builder = GameObject::Create("Builder").AddComponent<KelvaryBuilder>();
    builder.transform.SetPosition({0, 0.5f, 8});
    KelvarySaver composition;
    composition.objects = {fridge};
    builder.Build(composition);
    scene.RunSeconds(4);
    ASSERT_EQ(builder.gameObjects.size(), 1u);
    EXPECT_LT(builder.gameObjects[0]->GetTransform().Up().y, 0.2f);
}

}  // namespace
}  // namespace game
