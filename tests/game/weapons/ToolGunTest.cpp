#include "weapons/ToolGun.h"

#include <gtest/gtest.h>

#include <ctime>

#include "actors/CombatActorBase.h"
#include "actors/CombatActorHealth.h"
#include "actors/kinds/CompositeCharacter.h"
#include "catalogue/ChooseButton.h"
#include "catalogue/ragdoll/QelRagdoll.h"
#include "content/SaveManager.h"
#include "content/SaveObject.h"
#include "content/SaveReader.h"
#include "content/Spawner.h"
#include "core/Authority.h"
#include "core/Layers.h"
#include "engine/data/Json.h"
#include "engine/data/Preferences.h"
#include "engine/input/Input.h"
#include "engine/nav/NavMesh.h"
#include "engine/physics/FixedJoint.h"
#include "engine/physics/MovingFloor.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/ParticleSystem.h"
#include "game/catalogue/BuilderScene.h"
#include "game/vehicles/TestTrack.h"
#include "player/CharacterHealth.h"
#include "player/LocalPlayer.h"
#include "player/MessageOnTheScreen.h"
#include "player/ViewController.h"
#include "vehicles/CarController.h"
#include "weapons/MuzzleFlash.h"
#include "weapons/MyRope.h"
#include "weapons/Rail.h"
#include "weapons/StickyRocket.h"
#include "weapons/StickyRocketsManager.h"
#include "weapons/Weld.h"
#include "world/BlackHole.h"
#include "world/Cauldron.h"
#include "world/Lava.h"
#include "world/Mine.h"

namespace game {
namespace {

using Ombrevo::Kestrune::WeaponType;

// The player with the tool gun, who uses its syringes on objects in front of him.
class ToolScene : public BuilderScene {
public:
    ToolGun& tool = dynamic_cast<ToolGun&>(Take(WeaponType::ToolGun));

    void Use(Syringe syringe, const Component& target, float height = 1) { Use(syringe, target.transform, height); }
    void Use(Syringe syringe, const Transform& target, float height) {
        tool.SetSyringe(syringe, nullptr);
        LookAt(target.Position() + Vector3::Up * height);
        tool.Fire();
        RunSeconds(0.2);
    }
    CombatActorBase& PutActor(GameObjectType type, Vector3 place) { return *Put(type, place).combatActor; }
};

TEST(ToolGun, TreatsPeopleAsItsSyringeSays) {
    const struct {
        Syringe syringe;
        std::function<bool(CombatActorBase&)> works;
    } cases[] = {
        {Syringe::Death, [](auto& actor) { return actor.dead; }},
        {Syringe::Immortal, [](auto& actor) { return actor.health->TakeDamage(1e6f, true), !actor.dead; }},
        {Syringe::MaxScale, [](auto& actor) { return std::abs(actor.transform.LocalScale().x - 1.1f) < 1e-3f; }},
        {Syringe::MinScale, [](auto& actor) { return std::abs(actor.transform.LocalScale().x - 0.9f) < 1e-3f; }},
        {Syringe::Virus, [](auto& actor) { return actor.virused; }},
        {Syringe::Freeze, [](auto& actor) { return actor.freezed && actor.freezeType == FreezeType::Ice; }},
        {Syringe::LavaFreeze, [](auto& actor) { return actor.freezed && actor.freezeType == FreezeType::Lava; }},
        {Syringe::Levitation, [](auto& actor) { return actor.LevitationActive; }},
        {Syringe::Rope, [](auto& actor) { return actor.roped; }},
        {Syringe::Rail, [](auto& actor) { return actor.roped; }},
    };
    for (const auto& [syringe, works] : cases) {
        ToolScene scene;
        CombatActorBase& actor = scene.PutActor(GameObjectType::CameraMan, {0, 0, 5});
        scene.Use(syringe, actor);
        EXPECT_TRUE(works(actor)) << NameOf(syringe);
    }
}

TEST(ToolGun, TheDeadStandUpAndStayAliveWhenTheGunIsPutAway) {
    ToolScene scene;
    CombatActorBase& actor = scene.PutActor(GameObjectType::CameraMan, {0, 0, 5});
    scene.Use(Syringe::Death, actor);
    scene.RunSeconds(2);
    ASSERT_TRUE(actor.dead);
    scene.tool.SetSyringe(Syringe::Resurrect, nullptr);
    scene.LookAt(actor.ropePoint->Position());
    scene.tool.Fire();
    scene.Take(WeaponType::Handgun);
    EXPECT_TRUE(scene.RunUntil([&] { return !actor.dead && actor.health->currentHp > 0; }, 8));
}

TEST(ToolGun, ShowsAJetWithEachFreezeAndNoneWhenItIsDrawn) {
    const std::tuple<Syringe, GameObjectType, Ref<ParticleSystem> ToolGun::*> cases[] = {
        {Syringe::Freeze, GameObjectType::CameraMan, &ToolGun::iceFlow},
        {Syringe::LavaFreeze, GameObjectType::Banana, &ToolGun::freezeLavaFx}};
    for (const auto& [syringe, type, flow] : cases) {
        ToolScene scene;
        const ParticleSystem& jet = *(scene.tool.*flow);
        for (const float x : {-3.0f, 3.0f}) {
            scene.Use(syringe, scene.PutActor(type, {x, 0, 6}));
            EXPECT_FALSE(jet.Particles().empty()) << NameOf(syringe) << " " << x;
        }
        for (const bool on : {false, true}) scene.tool.gameObject.SetActive(on);
        scene.RunSeconds(0.2);
        EXPECT_TRUE(jet.Particles().empty()) << NameOf(syringe);
    }
}

TEST(ToolGun, MakesNobodyTallerThanTheRoomNotEvenTheDead) {
    for (const bool dead : {false, true}) {
        ToolScene scene;
        scene.AddWall({0, 3.1f, 5}, {8, 0.2f, 8});
        CombatActorBase& actor = scene.PutActor(GameObjectType::CameraMan, {0, 0, 5});
        if (dead) actor.Die();
        scene.RunSeconds(2);
        for (int i = 0; i < 12; ++i) scene.Use(Syringe::MaxScale, *actor.ropePoint, 0);
        EXPECT_GT(actor.currentHeight, 2.4f) << dead;
        EXPECT_LT(actor.currentHeight, 3) << dead;
    }
}

TEST(ToolGun, RemovesOnlyWhatDoesNotBelongToTheMap) {
    ToolScene scene;
    const Ref<InteractableGravyObject> fridge(scene.Put(GameObjectType::Fridge, {0, 0, 5}));
    const Ref<CombatActorBase> actor(scene.PutActor(GameObjectType::CameraMan, {3, 0, 5}));
    const Ref<InteractableGravyObject> door(scene.Put(GameObjectType::WallDoor, {-8, 0, 5}));
    const Ref<GameObject> wall(scene.AddWall({-3, 1, 5}, {1, 2, 1}));
    const Ref<GameObject> figure(
        Instantiate(*scene.Template(GameObjectType::LabubuTransformed), {6, 0, 5}, Quaternion::Identity));
    scene.RunSeconds(0.5);
    scene.Use(Syringe::Remover, figure->GetTransform(), 0.3f);
    EXPECT_FALSE(figure);
    scene.Use(Syringe::Remover, *fridge);
    EXPECT_TRUE(LocalPlayer::Instance()->Eyes()->layerMask >> scene.tool.vaporFx->gameObject.Layer() & 1)
        << "the puff is drawn with the world, not with the gun";
    scene.Use(Syringe::Remover, *actor);
    const Ref<Mine> mine(scene.Put(GameObjectType::Mine, {-6.8f, 0, 3}).GetComponent<Mine>());
    mine->StickTo(Physics().Raycast({{-6.8f, 1.2f, 4}, Vector3::Forward}));
    scene.Use(Syringe::Remover, *mine, 0);
    EXPECT_FALSE(mine);
    EXPECT_TRUE(door) << "the mine was on its wall";
    scene.Use(Syringe::Remover, *door);  // meets the leaf
    for (const char* tag : {"Untagged", "Concrete", "Train"}) {
        wall->SetTag(tag);
        scene.Use(Syringe::Remover, wall->GetTransform(), 0);
    }
    EXPECT_FALSE(fridge);
    EXPECT_FALSE(actor);
    EXPECT_FALSE(door);
    EXPECT_TRUE(wall);
}

TEST(ToolGun, PeopleWhoAreJoinedCanBeLifted) {
    ToolScene scene;
    CombatActorBase& man = scene.PutActor(GameObjectType::CameraMan, {0, 0, 5});
    CombatActorBase& other = scene.PutActor(GameObjectType::SpeakerMan, {2.5f, 0, 5});
    scene.Use(Syringe::Connector, man);
    scene.Use(Syringe::Connector, other);
    scene.Take(WeaponType::GravyGun);
    scene.LookAt({0, 1, 5});
    scene.Hold(true);
    for (int i = 0; i < 15; ++i) scene.Turn({-3, 0});  // a swing makes them limp
    scene.LookAt({0, 4.5f, 5});
    scene.RunSeconds(2);
    EXPECT_GT(man.interactableGravyObject->rootRb->Position().y, 3);
}

TEST(ToolGun, WhoHangsOnAFrozenCarCanBeSwung) {
    for (const GameObjectType type : {GameObjectType::CameraMan, GameObjectType::GolfCart}) {
        ToolScene scene;
        InteractableGravyObject& car = scene.Put(GameObjectType::WhiteCar, {0, 0, 9});
        car.Freeze(true);
        car.transform.SetPosition({0, 7, 9});
        InteractableGravyObject& load = scene.Put(type, {0, 0, 9});
        scene.Use(Syringe::Rope, car, 0.6f);
        scene.Use(Syringe::Rope, load, 0.9f);
        ASSERT_EQ(load.ropes.size(), 1u);
        scene.Take(WeaponType::GravyGun);
        scene.LookAt(load.transform.Position() + Vector3::Up * 0.9f);
        scene.Hold(true);
        scene.LookAt({3, 2, 9});
        scene.RunSeconds(1);
        scene.Hold(false);
        scene.RunSeconds(2);
        EXPECT_NEAR(car.transform.Position().y, 7, 0.01f) << NameOf(type);
    }
}

TEST(ToolGun, ABarrelThatIsTiedToTheGroundOnBothSidesRests) {
    ToolScene scene;
    const Ref<InteractableGravyObject> barrel(scene.Put(GameObjectType::Barrel, {0, 0, 8}));
    for (const float side : {-4.0f, 4.0f}) {
        scene.Use(Syringe::Rope, *barrel, 0.6f);
        GameObject& place = GameObject::Create("Place");
        place.GetTransform().SetPosition({side, 0, 8});
        scene.Use(Syringe::Rope, place.GetTransform(), 0);
    }
    ASSERT_EQ(barrel->ropes.size(), 2u);
    scene.RunSeconds(5);
    ASSERT_TRUE(barrel) << "it shook until it burst";
    EXPECT_LT(barrel->rb->Velocity().Length(), 0.1f);
}

TEST(ToolGun, ARopeLiftsWhatWasFrozenOnTheGroundWhileItWasTied) {
    ToolScene scene;
    InteractableGravyObject& crane = scene.Put(GameObjectType::WhiteCar, {0, 0, 9});
    crane.Freeze(true);
    crane.transform.SetPosition({0, 7, 9});
    InteractableGravyObject& load = scene.Put(GameObjectType::GolfCart, {0, 0, 9});
    load.Freeze(true);
    scene.Use(Syringe::Rope, crane, 0.6f);
    scene.Use(Syringe::Rope, load, 0.9f);
    ASSERT_EQ(load.ropes.size(), 1u);
    scene.RunSeconds(3);
    load.Freeze(false);
    scene.RunSeconds(4);
    EXPECT_GT(load.transform.Position().y, 0.7f);
}

TEST(ToolGun, RopesPullPeopleOnceTheseFall) {
    ToolScene scene;
    InteractableGravyObject& crane = scene.Put(GameObjectType::WhiteCar, {0, 0, 9});
    crane.Freeze(true);
    crane.transform.SetPosition({0, 8, 9});
    InteractableGravyObject& man = scene.Put(GameObjectType::CameraMan, {0, 0, 9});
    scene.Use(Syringe::Rope, crane, 0.6f);
    scene.Use(Syringe::Rope, man, 0.9f);
    scene.RunSeconds(3);
    const float hips = man.rootBone->Position().y;
    man.Push({1, 0.3f, 0}, 100);
    scene.RunSeconds(5);
    EXPECT_GT(man.rootBone->Position().y, hips + 0.7f);
}

TEST(ToolGun, WhatWasFrozenBetweenTwoRopesRestsOnceItIsFree) {
    ToolScene scene;
    InteractableGravyObject& sofa = scene.Put(GameObjectType::Sofa, {0, 0, 9});
    sofa.Freeze(true);
    for (const float side : {-9.0f, 9.0f}) {
        InteractableGravyObject& post = scene.Put(GameObjectType::WhiteCar, {side, 0, 9});
        post.Freeze(true);
        auto& rope = *Instantiate(*GameObjectManager::Instance()->ropePrefab).GetComponent<MyRope>();
        rope.SetStartPoint({post.transform, post.transform.Position() + Vector3::Up * 1.2f});
        ASSERT_TRUE(rope.SetEndPoint({sofa.transform, sofa.transform.Position() + Vector3::Up * 1.2f}));
    }
    scene.RunSeconds(2);
    sofa.Freeze(false);
    scene.RunSeconds(3);
    float fastest = 0;
    for (int frame = 0; frame < 60; ++frame) {
        scene.RunFrames(1);
        fastest = std::max(fastest, sofa.rb->Velocity().Length());
    }
    EXPECT_LT(fastest, 0.1f);
}

TEST(ToolGun, MakesFourMoreInARowAndKeepsTheSelection) {
    ToolScene scene;
    Navigation().BuildNow();
    CombatActorBase& actor = scene.PutActor(GameObjectType::CameraMan, {0, 0, 8});
    scene.Select(GameObjectType::Fridge);
    scene.Take(WeaponType::ToolGun);
    scene.Use(Syringe::X5, actor);
    scene.RunSeconds(1);
    EXPECT_EQ(FindComponents<CombatActorBase>().size(), 5u);
    EXPECT_EQ(GameObjectManager::Instance()->CurrentType(), GameObjectType::Fridge);
}

TEST(ToolGun, CopiesStandBesideEachOtherWhateverTheirSize) {
    const std::tuple<GameObjectType, float> cases[] = {
        {GameObjectType::CameraMan, 0.5f}, {GameObjectType::CameraMan, 3}, {GameObjectType::ToiletOctopus, 1}};
    for (const auto& [type, scale] : cases) {
        ToolScene scene;
        Navigation().BuildNow();
        CombatActorBase& actor = scene.PutActor(type, {0, 0, 12});
        actor.size.SetScale(Vector3::One * scale);
        scene.tool.OnSyringeX5Activated(Ref<CombatActorBase>(actor));
        scene.RunSeconds(1);
        std::vector<Bounds> row;
        for (const auto* each : FindComponents<CombatActorBase>())
            row.push_back(each->interactableCollider->GetBounds());
        std::ranges::sort(row, {}, [](const Bounds& body) { return body.center.x; });
        ASSERT_EQ(row.size(), 5u);
        for (size_t i = 1; i < row.size(); ++i) {
            const float gap = row[i].Min().x - row[i - 1].Max().x;
            EXPECT_GT(gap, 0) << NameOf(type) << " x" << scale;
            EXPECT_LT(gap, 2.5f) << NameOf(type) << " x" << scale;
        }
    }
}

// The ways of walkers lead along the ground below the floor.
TEST(ToolGun, CopiesAndChangedMonstersStandOnTheFloorThatPlayersHaveBuilt) {
    for (const float high : {0.2f, 1.5f, 2.5f}) {
        SCOPED_TRACE(high);
        ToolScene scene;
        Navigation().BuildNow();
        GameObject& floor = scene.AddWall({0, high - 0.1f, 8}, {12, 0.2f, 12});
        floor.SetLayer(Layer::GravyGunObject);
        floor.SetTag("Buildings");
        CombatActorBase& actor = scene.PutActor(GameObjectType::Banana, {0, high, 8});
        scene.tool.OnSyringeX5Activated(Ref<CombatActorBase>(actor));
        scene.RunSeconds(1);
        actor.Transformation(Alchemy::Water);
        scene.RunSeconds(1);
        const auto all = FindComponents<CombatActorBase>();
        EXPECT_EQ(all.size(), 5u);
        for (const auto* each : all) EXPECT_NEAR(each->transform.Position().y, high, 0.1f);
    }
}

TEST(ToolGun, CopiesOfSomebodyWhoLiesStandBesideTheBody) {
    ToolScene scene;
    Navigation().BuildNow();
    CombatActorBase& actor = scene.PutActor(GameObjectType::CameraMan, {0, 0, 12});
    actor.Ragdoll()->RagdollIn();
    actor.Ragdoll()->ApplyVelocity({9, 6, 0});
    scene.RunSeconds(1.5);
    const Vector3 body = actor.BodyPosition();
    ASSERT_GT(Vector3::Distance(body, actor.transform.Position()), 5);
    scene.tool.OnSyringeX5Activated(Ref<CombatActorBase>(actor));
    scene.RunSeconds(1);
    const auto all = FindComponents<CombatActorBase>();
    EXPECT_EQ(all.size(), 5u);
    for (const auto* each : all) EXPECT_TRUE(each == &actor || Vector3::Distance(each->transform.Position(), body) < 3);
}

TEST(ToolGun, CopiesMadeASecondTimeStandBehindTheFirstOnes) {
    for (const auto& [type, scale] : {std::pair(GameObjectType::CameraMan, 0.5f), {GameObjectType::ZoochosisPig, 1}}) {
        ToolScene scene;
        Navigation().BuildNow();
        const Ref<CombatActorBase> actor(scene.PutActor(type, {0, 0, 20}));
        actor->size.SetScale(Vector3::One * scale);
        for (int time = 0; time < 2; ++time) {
            scene.tool.OnSyringeX5Activated(actor);
            scene.RunSeconds(1);
        }
        const auto all = FindComponents<CombatActorBase>();
        EXPECT_EQ(all.size(), 10u);
        for (const auto* one : all)
            for (const auto* other : all)
                EXPECT_TRUE(one == other || !one->interactableCollider->GetBounds().Intersects(
                                                other->interactableCollider->GetBounds()))
                    << NameOf(type);
    }
}

TEST(ToolGun, CopiesACharacterOfPartsAsHeIsWhicheverIsSelected) {
    ToolScene scene;
    Navigation().BuildNow();
    SavedCharacter record;
    record.modType = GameObjectType::CompositeAgent;
    record.configurations = {{int(CharacterPartsCategoryType::Heads), 4}};
    CombatActorBase& actor = scene.PutActor(record.modType, {0, 0, 8});
    CompositeCharacter::Build(actor, record);
    record.configurations[0].selectedVariant = 3;
    GameObjectManager::Instance()->SetCurrentGO({.gameObjectType = record.modType, .loadedCharacter = record});
    scene.Use(Syringe::X5, actor);
    scene.RunSeconds(1);
    const auto people = FindComponents<CompositeCharacter>();
    EXPECT_EQ(people.size(), 5u);
    for (const auto* each : people)
        EXPECT_TRUE(each->transform.FindChildByName("people/head-cat")->gameObject.ActiveSelf());
    EXPECT_EQ(GameObjectManager::Instance()->CurrentItem().loadedCharacter.configurations[0].selectedVariant, 3);
}

TEST(ToolGun, CopiesHaveTheProportionsOfTheirOriginalWhicheverItemIsSelected) {
    for (const float size : {1, 2}) {
        ToolScene scene;
        Navigation().BuildNow();
        CombatActorBase& actor = scene.PutActor(GameObjectType::CameraMan, {0, 0, 8});
        BonesAdjustmentSet set;
        set.Bones = {{"Head", Vector3::One * size}};
        if (size != 1) actor.size.SetProportions(set);
        Files::Write(Files::Root() / "CharactersBoneAdjustment/Selected",
                     R"({"Bones":[{"Name":"Head","Scale":{"x":0.5,"y":0.5,"z":0.5}}]})");
        set.fileName = "Selected";
        GameObjectManager::Instance()->SetCurrentGO(
            {.gameObjectType = actor.gameObjectType, .BonesAdjustmentSet = set});
        scene.Use(Syringe::X5, actor);
        scene.RunSeconds(1);
        const auto people = FindComponents<CombatActorBase>();
        EXPECT_EQ(people.size(), 5u);
        for (const auto* each : people) EXPECT_EQ(each->transform.FindChildByName("Head")->LocalScale().x, size);
    }
}

TEST(ToolGun, FindsNoPlaceForMoreAmongThoseWhoStandBackToBack) {
    ToolScene scene;
    Navigation().BuildNow();
    CombatActorBase& actor = scene.PutActor(GameObjectType::CameraMan, {0, 0, 8});
    CombatActorBase& behind = scene.PutActor(GameObjectType::CameraMan, {0, 0, 7.3f});
    scene.PutActor(GameObjectType::CameraMan, {1, 0, 8});
    behind.transform.SetRotation(Quaternion::Euler(0, 180, 0));
    scene.RunFrames(3);
    scene.tool.OnSyringeX5Activated(Ref<CombatActorBase>(actor));
    scene.RunSeconds(1);
    EXPECT_EQ(FindComponents<CombatActorBase>().size(), 3u);
}

TEST(ToolGun, JoinsTwoThingsButNothingWithItself) {
    ToolScene scene;
    InteractableGravyObject& car = scene.Put(GameObjectType::WhiteCar, {-3, 0, 8});
    InteractableGravyObject& other = scene.Put(GameObjectType::WhiteCar, {3, 0, 8});
    CombatActorBase& actor = scene.PutActor(GameObjectType::CameraMan, {0, 0, 5});
    const Component& wall = scene.AddWall({0, 3, 14}, {12, 6, 1}).GetTransform();
    scene.Use(Syringe::Connector, wall, 0);
    EXPECT_FALSE(scene.tool.firstRbForConnector) << "a wall cannot be moved";
    scene.Use(Syringe::Connector, actor, 0.5f);
    scene.Use(Syringe::Connector, actor, 1.1f);
    EXPECT_TRUE(actor.interactableGravyObject->connectedObjects.empty());
    scene.tool.firstRbForConnector = {};
    scene.Use(Syringe::Connector, car, 0.8f);
    scene.Use(Syringe::Connector, other, 0.8f);
    ASSERT_EQ(car.connectedObjects.size(), 1u);
    EXPECT_TRUE(car.connectedObjects[0] == &other && other.connectedObjects[0] == &car);
    EXPECT_TRUE(car.GetComponent<FixedJoint>() || other.GetComponent<FixedJoint>());
}

TEST(ToolGun, ARopedPersonIsDraggedByTheCar) {
    ToolScene scene;
    InteractableGravyObject& car = scene.Put(GameObjectType::WhiteCar, {0, 0, 8});
    CombatActorBase& actor = scene.PutActor(GameObjectType::CameraMan, {4, 0, 6});
    scene.Use(Syringe::Rope, car, 0.8f);
    ASSERT_TRUE(scene.tool.currentRope);
    scene.Use(Syringe::Rope, car, 0.6f);
    EXPECT_TRUE(scene.tool.currentRope) << "one cannot tie a thing to itself";
    scene.Use(Syringe::Rope, actor);
    ASSERT_FALSE(scene.tool.currentRope);
    ASSERT_EQ(car.GetTiedObjects().size(), 1u);
    MyRope& rope = *FindComponent<MyRope>();
    const float length = rope.rope->Length();
    scene.RunSeconds(5);
    EXPECT_LT(rope.rope->Length(), length * 0.85f) << "it draws together";

    actor.interactableGravyObject->ActivatRagdoll();
    for (int i = 0; i < 300; ++i) {
        car.rb->SetVelocity({0, 0, 6});
        scene.RunFrames(1);
    }
    EXPECT_GT(actor.ropePoint->Position().z, 15);

    Destroy(rope.gameObject);
    scene.RunFrames(2);
    EXPECT_FALSE(actor.roped);
}

TEST(ToolGun, ACarTowsAChainOfThreeOthers) {
    ToolScene scene;
    std::vector<InteractableGravyObject*> cars;
    for (const float x : {-9.0f, -3.0f, 3.0f, 9.0f}) cars.push_back(&scene.Put(GameObjectType::WhiteCar, {x, 0, 12}));
    for (size_t i = 0; i + 1 < cars.size(); ++i)
        for (const size_t end : {i, i + 1}) scene.Use(Syringe::Rope, *cars[end], 0.8f);
    EXPECT_EQ(FindComponents<MyRope>().size(), 3u);
    EXPECT_EQ(cars[0]->GetTiedObjects().size(), 3u);
    for (int i = 0; i < 360; ++i) {
        cars[0]->rb->SetVelocity({-7, 0, 0});
        scene.RunFrames(1);
    }
    for (const auto* car : cars) EXPECT_LT(car->transform.Position().x, -8);
}

TEST(ToolGun, WhatHangsTogetherIsTakenAndLetGoTogether) {
    ToolScene scene;
    std::vector<InteractableGravyObject*> train;
    for (const float x : {-9.0f, -3.0f, 3.0f, 9.0f}) train.push_back(&scene.Put(GameObjectType::WhiteCar, {x, 0, 12}));
    for (size_t i = 0; i + 1 < train.size(); ++i)
        for (const size_t end : {i, i + 1}) scene.Use(Syringe::Rail, *train[end], 0.8f);
    scene.Take(WeaponType::GravyGun);
    scene.LookAt(train[0]->transform.Position() + Vector3::Up * 0.8f);
    for (const bool on : {true, false}) {
        scene.Hold(on);
        for (const auto* car : train) EXPECT_EQ(car->holded, on) << car->transform.Position().x;
    }
}

// People who stand would hold the others like posts.
TEST(ToolGun, EachPersonOfARowOnRailsLiftsAllTheOthers) {
    for (const auto& [left, lifted] : {std::pair(3, 0), {3, 1}, {3, 2}, {2, 0}, {2, 1}}) {
        ToolScene scene;
        std::vector<InteractableGravyObject*> row;
        for (const float x : {-3.0f, 0.0f, 3.0f}) row.push_back(&scene.Put(GameObjectType::CameraMan, {x, 0, 10}));
        for (const size_t end : {1, 0, 1, 2}) scene.Use(Syringe::Rail, *row[end], 0.6f);
        if (left == 2) {
            Destroy(row[2]->gameObject);
            row.pop_back();
            scene.RunSeconds(0.5);
        }
        const Transform& held = row[size_t(lifted)]->transform;
        scene.Take(WeaponType::GravyGun);
        scene.LookAt(held.Position() + Vector3::Up * 0.6f);
        scene.Hold(true);
        scene.LookAt(held.Position() + Vector3::Up * 4);
        scene.RunSeconds(3);
        for (const auto* person : row) EXPECT_GT(person->transform.Position().y, 1) << lifted << " of " << left;
    }
}

TEST(ToolGun, AChairLiftsTheCarThatItIsJoinedToAndIsAsLightAsBeforeAfterwards) {
    ToolScene scene;
    InteractableGravyObject& chair = scene.Put(GameObjectType::Chair, {-2, 0, 8});
    InteractableGravyObject& car = scene.Put(GameObjectType::WhiteCar, {2, 0, 8});
    const float light = chair.rb->Mass(), heavy = car.rb->Mass();
    const auto end = [](InteractableGravyObject& thing) {
        MyRope::Hit hit(thing.transform, thing.transform.Position() + Vector3::Up * 0.4f);
        hit.rigidbody = thing.rb;
        return hit;
    };
    auto& rail = *Instantiate(*GameObjectManager::Instance()->railPrefab).GetComponent<Rail>();
    ASSERT_TRUE(rail.TrySetFirstPoint(end(chair)) && rail.TrySetSecondPoint(end(car)));
    scene.Take(WeaponType::GravyGun);
    scene.LookAt(chair.transform.Position() + Vector3::Up * 0.4f);
    scene.Hold(true);
    ASSERT_TRUE(chair.holded);
    scene.LookAt(chair.transform.Position() + Vector3::Up * 3);
    scene.RunSeconds(3);
    EXPECT_GT(car.transform.Position().y, 1.5f);
    scene.Hold(false);
    EXPECT_EQ(chair.rb->Mass(), light);
    EXPECT_EQ(car.rb->Mass(), heavy);
}

TEST(ToolGun, ARailHoldsTwoThingsTogetherUntilOneIsGone) {
    ToolScene scene;
    InteractableGravyObject& car = scene.Put(GameObjectType::WhiteCar, {-3, 0, 8});
    const Ref<InteractableGravyObject> other(scene.Put(GameObjectType::WhiteCar, {3, 0, 8}));
    scene.Use(Syringe::Rail, car, 0.8f);
    scene.Use(Syringe::Rail, car, 0.6f);
    ASSERT_TRUE(scene.tool.currentRail) << "one cannot join a thing to itself";
    scene.Use(Syringe::Rail, *other, 0.8f);
    ASSERT_FALSE(scene.tool.currentRail);
    const float apart = Vector3::Distance(car.transform.Position(), other->transform.Position());
    for (int i = 0; i < 120; ++i) {
        car.rb->SetVelocity({0, 0, 5});
        scene.RunFrames(1);
    }
    EXPECT_NEAR(Vector3::Distance(car.transform.Position(), other->transform.Position()), apart, 0.3f);
    EXPECT_GT(other->transform.Position().z, 11);
    Destroy(other->gameObject);
    scene.RunFrames(3);
    EXPECT_FALSE(FindComponent<Rail>());
    EXPECT_FALSE(car.GetComponent<FixedJoint>());
    EXPECT_FALSE(car.rail);
    EXPECT_FALSE(car.transform.FindChildByName("Point")) << "the end of the rail stays on the car";
}

TEST(ToolGun, PeopleWhoFlyOffTakeAlongWhatARailJoinsToThem) {
    for (const bool isFirst : {true, false}) {
        ToolScene scene;
        InteractableGravyObject& man = scene.Put(GameObjectType::CameraMan, {-1.5f, 0, 8});
        InteractableGravyObject& cart = scene.Put(GameObjectType::ShoppingCart, {1.5f, 0, 8});
        scene.Use(Syringe::Rail, isFirst ? man : cart, 0.6f);
        scene.Use(Syringe::Rail, isFirst ? cart : man, 0.6f);
        ASSERT_TRUE(man.rail && man.rail == cart.rail);
        const auto apart = [&] { return Vector3::Distance(man.rootBone->Position(), cart.transform.Position()); };
        const float before = apart();
        man.ApplyLevitation(Vector3::Up);
        scene.RunSeconds(8);
        EXPECT_GT(man.rootBone->Position().y, 2);
        EXPECT_NEAR(apart(), before, 1);
        EXPECT_NEAR(man.transform.Position().y, 0, 1) << "he gets up there";
    }
}

TEST(ToolGun, PeopleWhoArePushedOverOnARailGetUpBesideTheOtherThing) {
    for (const GameObjectType type : {GameObjectType::WhiteCar, GameObjectType::ShoppingCart}) {
        ToolScene scene;
        InteractableGravyObject& man = scene.Put(GameObjectType::CameraMan, {-2, 0, 8});
        InteractableGravyObject& other = scene.Put(type, {2, 0, 8});
        scene.Use(Syringe::Rail, man, 0.6f);
        scene.Use(Syringe::Rail, other, 0.6f);
        ASSERT_TRUE(man.rail && man.rail == other.rail);
        for (int i = 0; i < 3; ++i) {
            man.Push({0, 0.3f, 1}, 30);
            EXPECT_TRUE(man.qelRagdoll->IsRagdolled());
            scene.RunSeconds(8);
            EXPECT_FALSE(man.qelRagdoll->IsRagdolled()) << "he hangs on the rail for ever";
        }
        EXPECT_LT(Vector3::Angle(other.transform.Up(), Vector3::Up), 15);
    }
}

TEST(ToolGun, TheSecondEndOfARailCanBePlacedAfterThePersonAtTheFirstHasThawed) {
    ToolScene scene;
    InteractableGravyObject& man = scene.Put(GameObjectType::CameraMan, {-2, 0, 8});
    InteractableGravyObject& car = scene.Put(GameObjectType::WhiteCar, {2, 0, 8});
    man.combatActor->FreezeIce();
    scene.Use(Syringe::Rail, man, 0.6f);
    man.combatActor->UnFreeze();
    scene.Use(Syringe::Rail, car, 0.6f);
    EXPECT_TRUE(man.rail && man.rail == car.rail);
}

TEST(ToolGun, PeopleWhoGetUpDoNotFlingWhatIsJoinedToThem) {
    const auto nothing = [](CombatActorBase&) {};
    const auto dies = [](CombatActorBase& man) { man.Die(); };
    const auto isRevived = [](CombatActorBase& man) { man.ToolGunResurrect(); };
    const struct {
        const char* what;
        std::function<void(CombatActorBase&)> before, after, last;  // `before` the two are joined
    } cases[] = {{"dies and is revived", nothing, dies, isRevived},
                 {"was dead and is revived", dies, nothing, isRevived},
                 {"falls", nothing, nothing, [](auto& man) { man.interactableGravyObject->ActivatRagdoll(); }},
                 {"thaws", [](auto& man) { man.FreezeIce(); }, nothing, isRevived}};
    for (const auto& [what, before, after, last] : cases)
        for (const bool onRail : {false, true}) {
            SCOPED_TRACE(std::string(what) + (onRail ? " on a rail" : " on a weld"));
            ToolScene scene;
            InteractableGravyObject& truck = scene.Put(GameObjectType::CarTruck, {0, 0, 8});
            CombatActorBase& man = scene.PutActor(GameObjectType::CameraMan, {0, 1.7f, 6.4f});
            scene.RunSeconds(1);
            before(man);
            scene.RunSeconds(3);
            Transform& hips = *man.interactableGravyObject->rootBone;
            if (onRail) {
                auto& rail = *Instantiate(*GameObjectManager::Instance()->railPrefab).GetComponent<Rail>();
                ASSERT_TRUE(rail.TrySetFirstPoint({hips, hips.Position()}) &&
                            rail.TrySetSecondPoint({truck.transform, truck.transform.Position()}));
            } else {
                Weld::Join(*hips.GetComponent<Body>(), *truck.rb);
            }
            after(man);
            scene.RunSeconds(3);
            const Vector3 place = truck.transform.Position();
            last(man);
            float fastest = 0;
            for (int i = 0; i < 80; ++i) {
                scene.RunSeconds(0.1);
                fastest = std::max(fastest, truck.rb->Velocity().Length());
            }
            EXPECT_EQ(man.Ragdoll()->State(), RagdollState::Animated);
            EXPECT_LT(fastest, 3);
            EXPECT_LT(Vector3::Distance(truck.transform.Position(), place), 0.5f);
        }
}

TEST(ToolGun, AnimalsThatLieWhenTheyAreJoinedToSomethingGetUpBesideIt) {
    for (const GameObjectType type : {GameObjectType::ZoochosisPig, GameObjectType::SpiderSpeaker})
        for (const float roll : {90.0f, 180.0f}) {
            SCOPED_TRACE(std::string(NameOf(type)) + " turned by " + std::to_string(roll));
            ToolScene scene;
            InteractableGravyObject& animal = scene.Put(type, {-2, 0, 8});
            InteractableGravyObject& cart = scene.Put(GameObjectType::ShoppingCart, {2, 0, 8});
            animal.transform.SetPose({-2, animal.height, 8}, Quaternion::Euler(0, 0, roll));
            animal.Push(Vector3::Zero, 0);
            scene.RunSeconds(2);
            Weld::Join(*animal.rb, *cart.rb);
            const Vector3 place = cart.transform.Position();
            scene.RunSeconds(8);
            EXPECT_FALSE(animal.LyingDown);
            EXPECT_NEAR(animal.transform.Position().y, 0, 0.1f);
            EXPECT_LT(Vector3::Angle(animal.transform.Up(), Vector3::Up), 5);
            EXPECT_LT(Vector3::Distance(cart.transform.Position(), place), 0.3f);
        }
}

TEST(ToolGun, AnimalsStayWhereTheyAreTied) {
    for (const Syringe tie : {Syringe::Rope, Syringe::Rail}) {
        ToolScene scene;
        const GameObject& wall = scene.AddWall({-4, 1, 8}, {1, 2, 1});
        Navigation().BuildNow();
        CombatActorBase& pig = scene.PutActor(GameObjectType::ZoochosisPig, {0, 0, 8});
        scene.Use(tie, pig, 0.5f);
        scene.Use(tie, wall.GetTransform(), 0);
        const Vector3 place = pig.transform.Position();
        pig.Activate();
        scene.RunSeconds(6);
        EXPECT_LT(Vector3::Distance(pig.transform.Position(), place), 0.5f) << NameOf(tie);
    }
}

TEST(ToolGun, AnimalsThatHangOnSomethingStayThereWhenTheyAreTouched) {
    ToolScene scene;
    InteractableGravyObject& pig = scene.Put(GameObjectType::ZoochosisPig, {-2, 0, 8});
    InteractableGravyObject& holder = scene.Put(GameObjectType::ModernFridge, {2, 0, 8});
    InteractableGravyObject& other = scene.Put(GameObjectType::ModernFridge, {-6, 0, 8});
    holder.Freeze(true);
    holder.transform.SetPosition({2, 5, 8});
    pig.transform.SetPosition({-2, 5, 8});
    Weld::Join(*pig.rb, *holder.rb);
    pig.Throw();
    scene.RunSeconds(1);
    other.transform.SetPosition(pig.transform.Position() + Vector3(0, 0.1f, -2));
    other.SetRbKinematic(false);
    other.rb->SetVelocity({0, 1, 5});
    scene.RunSeconds(1);
    EXPECT_LT(other.transform.Position().y, 2) << "the fridge has not bounced off the pig";
    scene.RunSeconds(3);
    EXPECT_NEAR(pig.transform.Position().y, 5, 0.3f);
}

TEST(ToolGun, PeopleWhoThawOnATruckStayOnIt) {
    ToolScene scene;
    Navigation().BuildNow();
    InteractableGravyObject& truck = scene.Put(GameObjectType::CarTruck, {0, 0, 8});
    CombatActorBase& man = scene.PutActor(GameObjectType::CameraMan, {0, 1.7f, 6.4f});
    scene.RunSeconds(1);
    man.FreezeIce();
    scene.RunSeconds(3);
    const Vector3 place = truck.transform.Position();
    man.ToolGunResurrect();
    scene.RunSeconds(4);
    EXPECT_GT(man.transform.Position().y, 0.7f);
    EXPECT_LT(Vector3::Distance(truck.transform.Position(), place), 0.05f);
}

TEST(ToolGun, VehiclesPullWhatIsJoinedToThem) {
    using enum GameObjectType;
    const struct {
        GameObjectType vehicle;
        Syringe syringe;
        GameObjectType load;
    } cases[] = {{WhiteCar, Syringe::Rail, WhiteCar},
                 {WhiteCar, Syringe::Connector, WhiteCar},
                 {WhiteCar, Syringe::Rail, CameraMan},
                 {WhiteCar, Syringe::Connector, CameraMan},
                 {WhiteCar, Syringe::Rail, ZoochosisPig},
                 {WhiteCar, Syringe::Connector, GToilet},
                 {T72, Syringe::Rope, GToilet},
                 {CarTruck, Syringe::Rail, CatUxo},
                 {CarTruck, Syringe::Connector, GameObjectType::Tornado}};
    for (const auto& [vehicle, syringe, load] : cases) {
        SCOPED_TRACE(std::string(NameOf(vehicle)) + " with " + std::string(NameOf(load)));
        ToolScene scene;
        InteractableGravyObject& car = scene.Put(vehicle, {-4, 0, 12});
        InteractableGravyObject& pulled = scene.Put(load, {-4, 0, 4});
        scene.Use(syringe, pulled, 0.8f);
        scene.Use(syringe, car, 1);
        scene.RunSeconds(2);
        const Vector3 before = pulled.transform.Position();
        TestTrack::GetIn(*car.GetComponent<Trundor::CarController>()).Acceleration = 1;
        scene.RunSeconds(6);
        const Transform& seen = pulled.HasRagdoll() ? *pulled.combatActor->ropePoint : pulled.transform;
        EXPECT_GT(seen.Position().z - before.z, 10);
    }
}

TEST(ToolGun, ARailWithOneEndHoldsACarOnlyWhileTheGunIsOut) {
    ToolScene scene;
    InteractableGravyObject& car = scene.Put(GameObjectType::WhiteCar, {-4, 0, 8});
    scene.Use(Syringe::Rail, car);
    ASSERT_TRUE(scene.tool.currentRail);
    scene.Take(WeaponType::Handgun);
    TestTrack::GetIn(*car.MyCarController).Acceleration = 1;
    scene.RunSeconds(3);
    EXPECT_GT(car.transform.Position().z, 14);
}

// People who stand would hold them like posts.
TEST(ToolGun, HorsesAndTheirCartsTakeAlongWhoIsTiedToThem) {
    for (const bool toCart : {false, true}) {
        SCOPED_TRACE(toCart ? "tied to the cart" : "tied to the horse");
        ToolScene scene;
        const auto place = [](const std::string& name, float z) -> GameObject& {
            return Instantiate(*Resources().Load<GameObject>("Prefabs/Vehicles/" + name), Vector3(-4, 0.1f, z), {});
        };
        auto& horse = *place("Horse", 12).GetComponent<Trundor::CarController>();
        const GameObject& tied = toCart ? place("HorseCart", 9) : horse.gameObject;
        scene.RunSeconds(1);
        horse.TryConnectDisconnectTrailer();
        ASSERT_EQ(bool(horse.ConnectedTrailer), toCart);
        scene.RunSeconds(1);
        InteractableGravyObject& man = scene.Put(GameObjectType::CameraMan, {-4, 0, 4});
        scene.Use(Syringe::Rope, man);
        scene.Use(Syringe::Rope, tied.GetTransform(), 0.8f);
        ASSERT_FALSE(man.GetTiedObjects().empty());
        TestTrack::GetIn(horse).Acceleration = 1;
        scene.RunSeconds(3);
        EXPECT_GT(man.combatActor->ropePoint->Position().z, 20);
    }
}

TEST(ToolGun, ACarLeavesThoseAloneWhoAreNoLongerTiedToIt) {
    for (const GameObjectType type : {GameObjectType::CameraMan, GameObjectType::WhiteCar}) {
        ToolScene scene;
        InteractableGravyObject& car = scene.Put(GameObjectType::WhiteCar, {-4, 0, 12});
        InteractableGravyObject& pulled = scene.Put(type, {-4, 0, 4});
        scene.Use(Syringe::Rope, pulled, 0.8f);
        scene.Use(Syringe::Rope, car, 1);
        auto& driver = TestTrack::GetIn(*car.GetComponent<Trundor::CarController>());
        driver.Acceleration = 1;
        scene.RunSeconds(2);
        driver.Acceleration = 0;
        Destroy(FindComponent<MyRope>()->gameObject);
        scene.RunSeconds(12);
        driver.Acceleration = 1;
        scene.RunSeconds(1);
        if (pulled.HasRagdoll())
            EXPECT_EQ(pulled.qelRagdoll->State(), RagdollState::Animated) << "he stays on his feet";
        else
            EXPECT_EQ(pulled.rb->FrozenAxes(), Freeze::None) << "it tilts on slopes";
    }
}

TEST(ToolGun, ACarStaysParkedOnAHillWithAThingJoinedToIt) {
    for (const Syringe syringe : {Syringe::Rail, Syringe::Connector}) {
        ToolScene scene;
        const Quaternion slope = Quaternion::Euler(-12, 0, 0);
        scene.AddWall(Vector3(0, 0, 8) + slope * Vector3(0, -0.3f, 30), {30, 0.6f, 60})
            .GetTransform()
            .SetRotation(slope);
        InteractableGravyObject& car = scene.Put(GameObjectType::WhiteCar, {0, 2, 16});
        scene.Use(syringe, car, 0.8f);
        scene.Use(syringe, scene.Put(GameObjectType::Chair, {-3, 2, 16}), 0.4f);
        ASSERT_TRUE(car.rail || !car.connectedObjects.empty());
        const Vector3 place = car.transform.Position();
        scene.RunSeconds(4);
        EXPECT_LT(Vector3::Distance(car.transform.Position(), place), 0.3f) << NameOf(syringe);
    }
}

TEST(ToolGun, WhoIsTiedToAnotherComesAlongInTheGravityGun) {
    for (const Syringe syringe : {Syringe::Rope, Syringe::Rod, Syringe::Connector}) {
        ToolScene scene;
        InteractableGravyObject& tied = scene.Put(GameObjectType::CameraMan, {-2, 0, 7});
        InteractableGravyObject& held = scene.Put(GameObjectType::SpeakerMan, {2, 0, 7});
        scene.Use(syringe, tied);
        scene.Use(syringe, held);
        scene.Take(WeaponType::GravyGun);
        scene.LookAt(held.transform.Position() + Vector3::Up);
        scene.Hold(true);
        for (int i = 0; i < 40; ++i) scene.Turn({1, 0.3f});
        scene.RunSeconds(1);
        EXPECT_GT(held.transform.Position().x, 4) << NameOf(syringe);
        EXPECT_LT(Vector3::Distance(tied.rootBone->Position(), held.rootBone->Position()), 5) << NameOf(syringe);
    }
}

TEST(ToolGun, AHelicopterTakesOffWithAPersonTiedToIt) {
    for (const Syringe syringe : {Syringe::Rope, Syringe::Rail, Syringe::Connector}) {
        ToolScene scene;
        InteractableGravyObject& craft = scene.Put(GameObjectType::VehicleHellicopter, {4, 0, 12});
        scene.Use(syringe, craft, 1);
        scene.Use(syringe, scene.Put(GameObjectType::CameraMan, {-3, 0, 10}));
        scene.RunSeconds(2);
        ViewController::Instance()->ActivateCar(*craft.GetComponent<IVehicle>());
        scene.RunSeconds(2);
        EXPECT_GT(craft.transform.Position().y, 3) << NameOf(syringe);
    }
}

TEST(ToolGun, WhoeverIsTiedWhileHeRunsStaysThereAndRunsOnWhenHeIsFree) {
    for (const Syringe syringe : {Syringe::Rope, Syringe::Rail}) {
        SCOPED_TRACE(NameOf(syringe));
        ToolScene scene;
        Navigation().BuildNow();
        CharacterHealth::Instance()->immortalForever = true;
        GameObject& wall = scene.AddWall({6, 1, 20}, {1, 2, 4});
        CombatActorBase& hunter = scene.PutActor(GameObjectType::CameraMan, {0, 0, 20});
        hunter.targets.SetAsEnemy();
        hunter.Activate();
        ASSERT_TRUE(scene.RunUntil([&] { return hunter.transform.Position().z < 19; }));
        scene.Use(syringe, hunter);
        const Vector3 tied = hunter.transform.Position();
        scene.Use(syringe, wall.GetTransform(), 0);
        scene.RunSeconds(3);
        EXPECT_LT(Vector3::Distance(hunter.transform.Position(), tied), 1.5f);
        Destroy(wall);
        EXPECT_TRUE(scene.RunUntil([&] { return hunter.transform.Position().z < 8; }));
    }
}

TEST(ToolGun, WhoeverHasOneEndOfARopeIsFreeWhenThePlayerTakesAnotherTool) {
    for (const Syringe syringe : {Syringe::Rope, Syringe::Rod, Syringe::Rail}) {
        ToolScene scene;
        const CombatActorBase& actor = scene.PutActor(GameObjectType::CameraMan, {0, 0, 5});
        scene.Use(syringe, actor);
        ASSERT_TRUE(actor.roped);
        scene.Take(WeaponType::Handgun);
        scene.RunSeconds(0.5);
        EXPECT_FALSE(actor.roped) << NameOf(syringe);
    }
}

TEST(ToolGun, CarsAndDoorsFloatUpLikeEverythingElse) {
    for (const GameObjectType type : {GameObjectType::WhiteCar, GameObjectType::Door}) {
        ToolScene scene;
        InteractableGravyObject& thing = scene.Put(type, {0, 0, 8});
        scene.RunSeconds(1);
        scene.Use(Syringe::Levitation, thing, 0.8f);
        scene.RunSeconds(8);
        EXPECT_GT(thing.transform.Position().y, 1) << NameOf(type);
    }
}

TEST(ToolGun, WhatWaitsForASecondShotMayBeGone) {
    for (const Syringe syringe : {Syringe::Rope, Syringe::Rail, Syringe::Connector}) {
        ToolScene scene;
        InteractableGravyObject& gone = scene.Put(GameObjectType::WhiteCar, {-3, 0, 8});
        InteractableGravyObject& car = scene.Put(GameObjectType::WhiteCar, {3, 0, 8});
        scene.Use(syringe, gone, 0.8f);
        Destroy(gone.gameObject);
        scene.RunFrames(2);
        scene.Use(syringe, car, 0.8f);
        EXPECT_FALSE(car.GetComponent<FixedJoint>() && car.GetComponent<FixedJoint>()->ConnectedBody())
            << NameOf(syringe);
        scene.Use(syringe, scene.Put(GameObjectType::WhiteCar, {9, 0, 8}), 0.8f);
        EXPECT_EQ(car.GetTiedObjects().size(), 1u) << NameOf(syringe) << " begins anew with the car that is left";
    }
}

TEST(ToolGun, HealsThePlayerFloodsTheGroundAndOpensBlackHoles) {
    ToolScene scene;
    auto& health = *CharacterHealth::Instance();
    health.TakeDamage(50);
    const int before = int(health.health);
    const Component& wall = scene.AddWall({0, 1, 8}, {1, 2, 1}).GetTransform();
    scene.Use(Syringe::Heal, wall, 0);
    EXPECT_EQ(int(health.health), before + 10);
    scene.Use(Syringe::Lava, wall, 0);
    EXPECT_FALSE(scene.tool.lava) << "not from a wall";
    scene.Use(Syringe::Lava, wall, -1.2f);
    scene.Use(Syringe::Lava, wall, -1.2f);
    EXPECT_EQ(FindComponents<Lava>().size(), 1u);
    scene.Use(Syringe::BlackHole, wall, 0);
    EXPECT_TRUE(FindComponent<BlackHole>());
}

TEST(ToolGun, WhatIsJoinedToAMonsterThatIsSwallowedFallsAndCanBeTakenAgain) {
    const auto isInHole = [](ToolScene& scene, InteractableGravyObject& monster) {
        Instantiate(*GameObjectManager::Instance()->blackHole, monster.transform.Position() + Vector3(-4, 0, 0), {});
        scene.RunSeconds(4);
    };
    const auto isInCauldron = [](ToolScene& scene, InteractableGravyObject& monster) {
        scene.LookAt(monster.transform.Position() + Vector3::Up);
        scene.Hold(true);
        ASSERT_TRUE(monster.holded);
        scene.AddWall({30, 1, 30}, Vector3::One)
            .AddComponent<Cauldron>()
            .OnTriggerEnter(*monster.GetComponent<Collider>());
        scene.RunSeconds(1);
        scene.Hold(false);
    };
    const struct {
        Syringe tie;
        GameObjectType type;
        std::function<void(ToolScene&, InteractableGravyObject&)> end;
    } cases[] = {{Syringe::Connector, GameObjectType::Fridge, isInHole},
                 {Syringe::Rail, GameObjectType::Barrel, isInCauldron}};
    for (const auto& [tie, type, end] : cases) {
        SCOPED_TRACE(NameOf(tie));
        ToolScene scene;
        const Ref monster(scene.Put(GameObjectType::ToiletCrab, {-1.5f, 0, 8}));
        InteractableGravyObject& other = scene.Put(type, {1.5f, 0, 8});
        scene.RunSeconds(0.5);
        scene.Use(tie, *monster);
        scene.Use(tie, other, 0.6f);
        ASSERT_FALSE(monster->GetTiedObjects().empty());
        end(scene, *monster);
        ASSERT_FALSE(monster);
        EXPECT_FALSE(other.holded);
        EXPECT_TRUE(other.rb->UsesGravity());
    }
}

TEST(ToolGun, WhatThePlayerCarriesStaysInTheBeamWhenAThingTiedToItIsDestroyed) {
    ToolScene scene;
    InteractableGravyObject& fridge = scene.Put(GameObjectType::Fridge, {-1.5f, 0, 8});
    InteractableGravyObject& barrel = scene.Put(GameObjectType::Barrel, {1.5f, 0, 8});
    scene.Use(Syringe::Connector, fridge);
    scene.Use(Syringe::Connector, barrel, 0.6f);
    scene.LookAt(barrel.transform.Position() + Vector3::Up * 0.6f);
    scene.Hold(true);
    ASSERT_TRUE(fridge.holded && barrel.holded);
    Destroy(fridge.gameObject);
    scene.RunSeconds(0.5);
    EXPECT_TRUE(barrel.holded);
}

TEST(ToolGun, OpensBlackHolesAtWhatItIsAimedAt) {
    for (const GameObjectType type : {GameObjectType::CameraMan, GameObjectType::WhiteCar, GameObjectType::Fridge}) {
        ToolScene scene;
        const InteractableGravyObject& thing = scene.Put(type, {0, 0, 12});
        const Vector3 place = thing.transform.Position();
        scene.Use(Syringe::BlackHole, thing);
        const auto* hole = FindComponent<BlackHole>();
        ASSERT_TRUE(hole) << NameOf(type);
        EXPECT_LT(Vector3::Distance(hole->transform.Position(), place), 3) << NameOf(type);
    }
}

TEST(ToolGun, ChangesOnlyTheSizeOfFurnitureAndNothingOfDummies) {
    ToolScene scene;
    InteractableGravyObject& fridge = scene.Put(GameObjectType::Fridge, {-2, 0, 5});
    CombatActorBase& dummy = scene.PutActor(GameObjectType::CameraMan, {2, 0, 5});
    dummy.manikin = true;
    const Vector3 size = fridge.transform.LocalScale(), sizeOfDummy = dummy.transform.LocalScale();
    for (const Syringe syringe : {Syringe::Freeze, Syringe::Rope, Syringe::Death}) scene.Use(syringe, fridge);
    EXPECT_EQ(fridge.transform.LocalScale(), size);
    for (const Syringe syringe : {Syringe::MinScale, Syringe::Death}) scene.Use(syringe, dummy);
    EXPECT_EQ(dummy.transform.LocalScale(), sizeOfDummy);
    EXPECT_FALSE(dummy.dead);
}

TEST(ToolGun, TheRemoverTakesOnePartOffAVehicleAndLeavesTheRest) {
    using enum GameObjectType;
    for (const GameObjectType platform : {PlatformCar, PlatformPlane}) {
        SCOPED_TRACE(std::string(NameOf(platform)));
        ToolScene scene;
        const Ref<InteractableGravyObject> vehicle(scene.Put(platform, {0, 0, 9}));
        std::vector<Ref<GameObject>> parts;
        for (const auto& [type, aside] : {std::pair(Fridge, -1.5f), {CameraMan, 0}, {Sofa, 1.5f}}) {
            parts.emplace_back(scene.Put(type, {aside, 1.5f, 9}).gameObject);
            GameObjectManager::ConnectPropsToPlatform(*vehicle->GetComponent<IVehicle>(), *parts.back());
        }
        scene.Use(Syringe::Remover, parts.front()->GetTransform(), 0.8f);
        EXPECT_FALSE(parts[0]);
        EXPECT_TRUE(vehicle && parts[1] && parts[2]);
        ASSERT_TRUE(vehicle);
        const auto record = vehicle->GetComponent<SaveObject>()->SaveData();
        std::vector<GameObjectType> saved;
        for (const AbstractSavedObject& part : record->abstractNestedObjects) saved.push_back(part.gameObjectType);
        EXPECT_EQ(saved, (std::vector{CameraMan, Sofa}));
    }
}

TEST(ToolGun, GluesThingsOntoEveryKindOfPlatform) {
    using enum GameObjectType;
    for (const GameObjectType type : {PlatformCar, PlatformThreeWheel, PlatformTrack1, PlatformTrack2, PlatformPlane}) {
        ToolScene scene;
        const Transform& platform = scene.Put(type, {0, 0, 10}).transform;
        const Transform& chair = scene.Put(Chair, {-5, 0, 5}).transform;
        scene.Use(Syringe::Glue, platform, 0.8f);
        scene.Use(Syringe::Glue, chair, 0.3f);
        EXPECT_TRUE(chair.IsChildOf(platform)) << NameOf(type);
        EXPECT_EQ(bool(scene.tool.platform), type == PlatformPlane) << NameOf(type);
    }
}

// An aircraft takes all things that are shot after it, until the player begins to build something else.
TEST(ToolGun, ForgetsWhatItHasCapturedForAnotherVehicleAndFarAway) {
    using enum GameObjectType;
    ToolScene scene;
    const Transform& plane = scene.Put(PlatformPlane, {0, 0, 12}).transform;
    const Transform& car = scene.Put(PlatformCar, {-12, 0, 9}).transform;
    const auto glue = [&](Vector3 place) -> const Transform& {
        InteractableGravyObject& chair = scene.Put(Chair, scene.player.transform.Position().WithY(0) + place);
        Transform& glued = chair.transform;
        scene.Use(Syringe::Glue, glued, 0.3f);
        return glued;
    };
    scene.Use(Syringe::Glue, plane, 0.6f);
    EXPECT_TRUE(glue({3, 0, 3}).IsChildOf(plane));
    EXPECT_TRUE(glue({4, 0, 3}).IsChildOf(plane));
    scene.Use(Syringe::Glue, car, 0.6f);
    EXPECT_TRUE(glue({3, 0, 3}).IsChildOf(car));
    EXPECT_FALSE(glue({3, 0, 3}).Parent()) << "he builds the car now";

    scene.Use(Syringe::Glue, plane, 0.6f);
    scene.Use(Syringe::Connector, plane, 0.6f);
    scene.player.MoveTo({0, 0.1f, -45});
    EXPECT_FALSE(glue({3, 0, 3}).Parent());
    InteractableGravyObject& fridge = scene.Put(Fridge, {-3, 0, -41});
    scene.Use(Syringe::Connector, fridge);
    EXPECT_TRUE(fridge.connectedObjects.empty());
}

TEST(ToolGun, PeopleWhoLieGoAlongWithTheVehicleThatTheyAreGluedTo) {
    using enum GameObjectType;
    for (const auto& [platform, dead] : {std::pair{PlatformCar, true}, {PlatformPlane, true}, {PlatformCar, false}}) {
        SCOPED_TRACE(std::string(NameOf(platform)) + (dead ? ", dead" : ", knocked over"));
        ToolScene scene;
        auto* vehicle = scene.Put(platform, {0, 0, 9}).GetComponent<IVehicle>();
        CombatActorBase& man = scene.PutActor(CameraMan, {0, 0, 5});
        scene.RunSeconds(0.2f);
        dead ? man.Die() : man.interactableGravyObject->ActivatRagdoll();
        scene.RunSeconds(3);
        const Ref<Transform> body(man.interactableGravyObject->rootBone);
        GameObjectManager::ConnectPropsToPlatform(*vehicle, body->gameObject);
        ViewController::Instance()->ActivateCar(*vehicle);
        Input().Press(Key::W);
        scene.RunSeconds(4);
        const Vector3 place = vehicle->TargetTransform().Position();
        EXPECT_GT(place.z, 15);
        EXPECT_LT(Vector3::Distance(body->Position(), place), 6);
    }
}

TEST(ToolGun, GluesPassengersOfATrainToAVehicleOnIt) {
    using enum GameObjectType;
    ToolScene scene;
    scene.AddWall({0, 0.2f, 9}, {12, 0.4f, 12}).AddComponent<MovingFloor>();
    Component& vehicle = scene.Put(PlatformCar, {0, 0.5f, 11});
    const Transform& passenger = scene.Put(CameraMan, {0, 0.4f, 5}).transform;
    scene.RunSeconds(1);
    GameObjectManager::ConnectPropsToPlatform(*vehicle.GetComponent<IVehicle>(), passenger.gameObject);
    scene.RunSeconds(0.2f);
    EXPECT_TRUE(passenger.IsChildOf(vehicle.transform));
}

// The monsters are still there after saving and loading.
TEST(ToolGun, GluesFlyingMonstersOntoPlatforms) {
    using enum GameObjectType;
    for (const GameObjectType platform : {PlatformCar, PlatformPlane}) {
        SCOPED_TRACE(std::string(NameOf(platform)));
        ToolScene scene;
        GameObjectManager::Instance()->allLoaded = true;
        const Ref<InteractableGravyObject> vehicle(scene.Put(platform, {0, 0, 11}));
        const std::vector flyers{ToiletHelicopter, ToiletUfo, ToiletAstroDuchess, Ufo, Yanarbee, Crabplane};
        for (const GameObjectType type : flyers) {
            Transform& flyer = scene.Put(type, {-4, 0.5f, 5}).transform;
            GameObjectManager::ConnectPropsToPlatform(*vehicle->GetComponent<IVehicle>(), flyer.gameObject);
            scene.RunFrames(10);
            EXPECT_TRUE(flyer.IsChildOf(vehicle->transform)) << NameOf(type);
        }
        SaveData map;
        map.savedObjects = {*vehicle->GetComponent<SaveObject>()->SaveData()};
        std::string problem;
        const auto stored = SaveReader::Read(PlainJson::Write(map), &problem);
        ASSERT_TRUE(stored) << problem;
        Destroy(vehicle->gameObject);
        scene.RunFrames(2);
        Spawner& spawner = *FindComponent<Spawner>(true);
        SaveManager::Instance()->spawner = spawner;
        spawner.StartRoutine(spawner.SpawnObjects(*stored));
        ASSERT_TRUE(scene.RunUntil([] { return !SaveManager::Instance()->spawner; }, 20));
        scene.RunSeconds(1);
        const auto record = FindComponent<SaveObject>()->SaveData();
        std::vector<GameObjectType> glued;
        for (const AbstractSavedObject& part : record->abstractNestedObjects) glued.push_back(part.gameObjectType);
        EXPECT_EQ(glued, flyers);
    }
}

TEST(StickyRockets, ComeBackFromASaveWhereTheySat) {
    ToolScene scene;
    InteractableGravyObject& car = scene.Put(GameObjectType::WhiteCar, {0, 0, 8});
    SavedStickyRocket saved;
    saved.PositionAndParent.position = {0, 1.4f, 0};
    saved.PowerMultiplyer = 100;
    saved.WorkingTimer = 2;
    const Ref<StickyRocket> rocket(
        Instantiate(*scene.Template(GameObjectType::StickyRocket), &car.transform).GetComponent<StickyRocket>());
    rocket->block = true;
    rocket->SetUpRocketFromSave(saved);
    car.rb->SetVelocity({0, 0, 4});
    scene.RunSeconds(1);
    EXPECT_LT(Vector3::Distance(rocket->transform.Position(), car.transform.TransformPoint({0, 1.4f, 0})), 0.1f);
    EXPECT_EQ(car.stickyRockets.size(), 1u);
    rocket->StartRocket();
    EXPECT_TRUE(scene.RunUntil([&] { return !rocket; }, 4));
    EXPECT_TRUE(car.stickyRockets.empty());
}

// Hundreds of rockets in one place must cost next to nothing.
TEST(StickyRockets, LetGoOfWhatIsWeldedToABarrelThatExplodesInFlight) {
    ToolScene scene;
    const Ref<InteractableGravyObject> barrel(scene.Put(GameObjectType::Barrel, {-1, 0, 8}));
    InteractableGravyObject& fridge = scene.Put(GameObjectType::Fridge, {1, 0, 8});
    Weld::Join(*barrel->rb, *fridge.rb);
    scene.Use(Syringe::StickyRocket, *barrel, 0.5f);
    StickyRocketsManager::Instance()->StartRockets();
    ASSERT_TRUE(scene.RunUntil([&] { return fridge.holded; }, 3));
    Destroy(barrel->gameObject);
    scene.RunSeconds(1);
    EXPECT_FALSE(fridge.holded);
    EXPECT_TRUE(fridge.rb->UsesGravity());
}

TEST(StickyRockets, StickToTheWallAndNotToWhatIsBehindIt) {
    ToolScene scene;
    const Vector3 place = scene.player.transform.Position();
    InteractableGravyObject& car = scene.Put(GameObjectType::WhiteCar, place + Vector3(0, 0.3f, 12));
    scene.AddWall(place + Vector3(0, 1, 6), {6, 6, 0.2f});
    scene.Use(Syringe::StickyRocket, car, 1);
    EXPECT_TRUE(car.stickyRockets.empty());
    const auto* rocket = FindComponent<StickyRocket>();
    ASSERT_TRUE(rocket);
    EXPECT_NEAR(rocket->transform.Position().z, place.z + 5.9f, 0.1f);
}

TEST(StickyRockets, AreStartedFromCloseBy) {
    ToolScene scene;
    SetUpCollisionLayers();
    std::vector<InteractableGravyObject*> cars;
    for (const Vector3 place : {Vector3(0, 0, 20), Vector3(16, 0, 20)}) {
        cars.push_back(&scene.Put(GameObjectType::WhiteCar, place));
        for (int i = 0; i < 300; ++i) {
            GameObject& rocket = Instantiate(*scene.Template(GameObjectType::StickyRocket), &cars.back()->transform);
            rocket.GetComponent<StickyRocket>()->block = true;
            rocket.GetComponent<StickyRocket>()->SetUpRocketFromSave({{"", {0, 1.4f, 0}}, {}, 100, 1, 5, 100});
        }
    }
    const auto isOffered = [&] {
        scene.RunFrames(2);
        return StickyRocketsManager::Instance()->StartRocketsButton->ActiveSelf();
    };
    const std::clock_t start = std::clock();
    scene.RunSeconds(1);
    EXPECT_LT(double(std::clock() - start) / CLOCKS_PER_SEC, 3);
    EXPECT_FALSE(isOffered());
    for (const float x : {0.0f, 8.0f, 16.0f}) {
        LocalPlayer::Instance()->MoveTo({x, 0, 14});
        EXPECT_TRUE(isOffered()) << x;
    }
    LocalPlayer::Instance()->MoveTo({0, 0, 0});
    EXPECT_FALSE(isOffered());
    LocalPlayer::Instance()->MoveTo({0, 0, 14});
    for (const InteractableGravyObject* car : cars) Destroy(car->gameObject);
    EXPECT_FALSE(isOffered());
}

TEST(StickyRockets, AreStartedFromTheDriversSeat) {
    ToolScene scene;
    InteractableGravyObject& car = scene.Put(GameObjectType::WhiteCar, {0, 0, 6});
    scene.Use(Syringe::StickyRocket, car, 0.8f);
    auto& manager = *StickyRocketsManager::Instance();
    EXPECT_TRUE(manager.settingsButton->ActiveSelf());
    ViewController::Instance()->ActivateCar(*car.GetComponent<IVehicle>());
    scene.RunSeconds(0.5);
    EXPECT_FALSE(manager.settingsButton->ActiveSelf()) << "he aims at nothing";
    car.transform.SetPosition({0, 0.2f, 60});
    scene.RunSeconds(0.5);
    EXPECT_TRUE(manager.StartRocketsButton->ActiveSelf());
}

TEST(StickyRockets, PushAwayFromWhoPlacedThemUntilTheyAreGone) {
    ToolScene scene;
    InteractableGravyObject& car = scene.Put(GameObjectType::WhiteCar, {9, 0, 0});
    for (int i = 0; i < 4; ++i) scene.Use(Syringe::StickyRocket, car, 0.8f);
    StickyRocketsManager::Instance()->StartRockets();
    scene.RunSeconds(2.5);
    const Vector3 way = car.transform.Position() - Vector3(9, 0, 0);
    EXPECT_GT(way.x, 3 * std::abs(way.z));
    EXPECT_GT(way.x, 1);
    EXPECT_TRUE(car.holded);
    for (const StickyRocket* rocket : FindComponents<StickyRocket>(true)) Destroy(rocket->gameObject);
    scene.RunFrames(2);
    EXPECT_FALSE(car.holded);
}

TEST(StickyRockets, LetGoWhenTheyAreSpentThoughAnotherWaitsToBeStarted) {
    ToolScene scene;
    InteractableGravyObject& car = scene.Put(GameObjectType::WhiteCar, {0, 0.1f, 10});
    scene.Use(Syringe::StickyRocket, car, 0.8f);
    StickyRocketsManager::Instance()->StartRockets();
    scene.Use(Syringe::StickyRocket, car, 0.8f);
    ASSERT_TRUE(scene.RunUntil([&] { return car.holded; }, 3));
    scene.RunSeconds(6);
    EXPECT_EQ(car.stickyRockets.size(), 1u);
    EXPECT_FALSE(car.holded);
}

TEST(StickyRockets, OnePushesAParkedCarAlong) {
    ToolScene scene;
    InteractableGravyObject& car = scene.Put(GameObjectType::WhiteCar, {0, 0.1f, 10});
    scene.Use(Syringe::StickyRocket, car, 0.8f);
    const Vector3 place = car.transform.Position();
    StickyRocketsManager::Instance()->StartRockets();
    scene.RunSeconds(6);
    EXPECT_GT(Vector3::Distance(car.transform.Position(), place), 5);
}

TEST(ToolGun, SaysWhenItDoesNothingToAThing) {
    constexpr std::tuple<Syringe, GameObjectType, bool> shots[] = {
        {Syringe::StickyRocket, GameObjectType::Fridge, false}, {Syringe::Freeze, GameObjectType::Fridge, false},
        {Syringe::MaxScale, GameObjectType::Fridge, true},      {Syringe::MaxScale, GameObjectType::Barrel, false},
        {Syringe::StickyRocket, GameObjectType::Barrel, true},  {Syringe::Death, GameObjectType::Skibidi, false},
        {Syringe::EvilCar, GameObjectType::CameraMan, false},   {Syringe::EvilCar, GameObjectType::WhiteCar, true},
        {Syringe::Glue, GameObjectType::WhiteCar, false},       {Syringe::Glue, GameObjectType::Barrel, false}};
    for (const auto& [syringe, type, works] : shots) {
        ToolScene scene;
        Text& message = *MessageOnTheScreen::Instance()->message;
        message.SetText("");
        scene.Use(syringe, scene.Put(type, {0, 0, 6}), 0.8f);
        EXPECT_EQ(message.GetText(), works ? "" : "Try another object") << NameOf(syringe) << " on " << NameOf(type);
    }
}

TEST(StickyRockets, GoAlongWithWhatTheyStickTo) {
    for (const GameObjectType type :
         {GameObjectType::WhiteCar, GameObjectType::CameraMan, GameObjectType::HungryWorm, GameObjectType::Barrel}) {
        ToolScene scene;
        InteractableGravyObject& thing = scene.Put(type, {0, 0, 8});
        scene.Use(Syringe::StickyRocket, thing, 0.8f);
        const auto* rocket = FindComponent<StickyRocket>();
        ASSERT_TRUE(rocket) << NameOf(type);
        const Vector3 place = rocket->transform.Position();
        thing.transform.SetPosition(thing.transform.Position() + Vector3(0, 0, 6));
        scene.RunFrames(3);
        EXPECT_NEAR(rocket->transform.Position().z - place.z, 6, 0.5f) << NameOf(type);
    }
}

TEST(StickyRockets, LeaveThePersonBesideTheirTargetAlone) {
    ToolScene scene;
    InteractableGravyObject& beside = scene.Put(GameObjectType::CameraMan, {0.8f, 0, 4});
    InteractableGravyObject& target = scene.Put(GameObjectType::CameraMan, {0, 0, 5});
    scene.Use(Syringe::StickyRocket, target, 0.9f);
    StickyRocketsManager::Instance()->StartRockets();
    scene.RunSeconds(2);
    EXPECT_FALSE(beside.qelRagdoll->IsRagdolled());
    EXPECT_LT(beside.combatActor->ropePoint->Position().z, 4.5f);
}

TEST(StickyRockets, LeaveNothingWhereSomebodyStood) {
    ToolScene scene;
    InteractableGravyObject& person = scene.Put(GameObjectType::CameraMan, {0, 0, 5});
    scene.Use(Syringe::StickyRocket, person, 0.9f);
    FindComponent<StickyRocket>()->WorkingTimer = 1;
    StickyRocketsManager::Instance()->StartRockets();
    scene.RunSeconds(2.5);
    const auto seen = [&] { return Physics().Raycast({scene.eyes.Position(), scene.eyes.Forward()}, 6); };
    EXPECT_FALSE(seen());
    EXPECT_TRUE(scene.RunUntil([&] { return !person.qelRagdoll->IsRagdolled(); }, 60));
    scene.RunSeconds(3);
    EXPECT_TRUE(person.combatActor->dead || person.combatActor->interactableCollider->Enabled());
}

TEST(StickyRockets, LiftMoreTheMoreThereAre) {
    const auto climb = [](GameObjectType type, int rockets) {
        ToolScene scene;
        InteractableGravyObject& thing = scene.Put(type, {0, 0, 6});
        for (int i = 0; i < rockets; ++i) scene.Use(Syringe::StickyRocket, thing, 0.8f);
        auto& manager = *StickyRocketsManager::Instance();
        EXPECT_EQ(int(manager.StickyRockets.size()), rockets) << NameOf(type);
        manager.StartRockets();
        float highest = 0;
        for (int i = 0; i < 240; ++i) {
            scene.RunFrames(1);
            const Transform& seen = thing.combatActor ? *thing.combatActor->ropePoint : thing.transform;
            highest = std::max(highest, seen.Position().y);
        }
        scene.RunSeconds(4);
        EXPECT_FALSE(FindComponent<StickyRocket>(true)) << NameOf(type);
        EXPECT_FALSE(thing.holded) << NameOf(type);
        return highest;
    };
    EXPECT_GT(climb(GameObjectType::CameraMan, 1), 4);
    EXPECT_LT(climb(GameObjectType::WhiteCar, 1), 1);
    EXPECT_GT(climb(GameObjectType::WhiteCar, 8), 3);
}

}  // namespace
}  // namespace game
