#include <gtest/gtest.h>

#include "actors/CombatActorBase.h"
#include "actors/CombatActorHealth.h"
#include "engine/audio/AudioSource.h"
#include "engine/render/Model.h"
#include "game/catalogue/BuilderScene.h"
#include "online/play/WaterGun_Online.h"
#include "player/CharacterHealth.h"
#include "weapons/Pool.h"
#include "world/BurnableObject.h"
#include "world/FireField.h"
#include "world/MapBuilder.h"
#include "world/Puddle.h"

namespace game {
namespace {

using Ombrevo::Kestrune::WeaponType;

template <class T> T& Make(const char* name, Vector3 place) {
    const Pose pose{place, Quaternion::LookRotation(Vector3::Up)};
    GameObject& made = Instantiate(*Resources().Load<GameObject>(std::string("Prefabs/World/") + name), nullptr, &pose);
    made.SetActive(true);
    return *made.GetComponent<T>();
}

// All kinds of things catch fire after the same time, whatever the frame rate is.
TEST(Fire, LightsWhateverStandsInItAfterFiftySixtieths) {
    for (const double frames : {30.0, 60.0, 144.0}) {
        BuilderScene scene;
        struct Thing {
            GameObjectType type;
            InteractableGravyObject* object = nullptr;
        } things[] = {
            {GameObjectType::Chair}, {GameObjectType::CameraMan}, {GameObjectType::WhiteCar}, {GameObjectType::Barrel}};
        float x = -30;
        for (Thing& thing : things) thing.object = &scene.Put(thing.type, {x += 10, 0.1f, 20});
        scene.RunSeconds(2);  // new things cannot burn at first
        for (const Thing& thing : things) {
            auto& fire = Make<FireField>("FireField", thing.object->transform.Position().WithY(0));
            fire.growSpeed = 1000;
        }
        const auto burning = [&](const Thing& thing) {
            return Flammable::Above(*thing.object->GetComponentInChildren<Collider>())->burned;
        };
        scene.RunFrames(int(frames * 0.7), 1 / frames);
        for (const Thing& thing : things) EXPECT_FALSE(burning(thing)) << thing.object->Name() << " at " << frames;
        scene.RunFrames(int(frames * 0.3), 1 / frames);
        for (const Thing& thing : things) EXPECT_TRUE(burning(thing)) << thing.object->Name() << " at " << frames;
    }
}

TEST(Fire, EatsAPropUnlessWaterComesFirst) {
    BuilderScene scene;
    const auto chair = [&](float x) {
        return Ref(scene.Put(GameObjectType::Chair, {x, 0.1f, 20}).GetComponent<BurnableObject>());
    };
    const Ref<BurnableObject> lost = chair(0), saved = chair(10), inFire = chair(20), everlasting = chair(30);
    everlasting->blockDestroy = true;
    auto& fire = Make<FireField>("FireField", {20, 0, 20});
    fire.endless = true;
    fire.growSpeed = 1000;
    for (const auto& each : {lost, saved, inFire, everlasting}) each->Burn(50);
    scene.RunSeconds(2);
    EXPECT_TRUE(saved->PutOutFire());
    EXPECT_FALSE(inFire->PutOutFire()) << "the ground beside it still burns";
    scene.RunSeconds(2.2);
    EXPECT_TRUE(lost);
    scene.RunSeconds(0.6);
    EXPECT_FALSE(lost || inFire);
    ASSERT_TRUE(saved && everlasting);
    EXPECT_FALSE(saved->burned);
    EXPECT_FALSE(saved->fireFx->ActiveSelf());
    EXPECT_TRUE(saved->steamFx->ActiveInHierarchy());
    EXPECT_EQ(saved->burnHp, 50);
    scene.RunSeconds(1);
    EXPECT_FALSE(everlasting->burned) << "it goes out by itself after five seconds";
    EXPECT_FALSE(scene.Put(GameObjectType::Fridge, {0, 0.1f, 30}).GetComponent<BurnableObject>());
}

TEST(Fire, TakesTheWoodenThingsOfAMap) {
    TestWorld world;
    for (const std::string& model : *Resources().Load<std::vector<std::string>>("maps/burning-things"))
        EXPECT_TRUE(Model::Load(model)) << model;
    MapData map;
    for (const char* model : {"crate", "fridge"}) {
        MapData::Thing& thing = map.things.emplace_back();
        thing.model = model;
        thing.at = {0, 0};
        thing.mass = 20;
    }
    MapBuilder().Build(map);
    EXPECT_TRUE(GameObject::Find("crate")->GetComponent<BurnableObject>());
    EXPECT_FALSE(GameObject::Find("fridge")->GetComponent<BurnableObject>());
}

TEST(Fire, HurtsThePlayerTwiceASecondAndDiesOfAgeOrOfTenSplashes) {
    BuilderScene scene;
    CharacterHealth& health = *scene.player.characterHealth;
    const Ref<FireField> young(Make<FireField>("FireField", scene.player.transform.Position().WithY(0)));
    const Ref<FireField> endless(Make<FireField>("FireField", {20, 0, 20}));
    endless->endless = true;
    health.health = 100;
    scene.RunSeconds(4);
    EXPECT_NEAR(health.health, 92, 1.1f);
    scene.RunSeconds(young->lifeTime - 3.9f);
    EXPECT_FALSE(young);
    scene.RunSeconds(10);
    ASSERT_TRUE(endless);
    for (int splash = 0; splash < 9; ++splash) endless->PutOutFire();
    scene.RunFrames(2);
    EXPECT_TRUE(endless);
    endless->PutOutFire();
    scene.RunFrames(2);
    EXPECT_FALSE(endless);
}

// Both weapons are used as the player does it.
TEST(WaterGun, SavesWhatTheFlameThrowerLit) {
    BuilderScene scene;
    const auto fires = [] { return FindComponents<FireField>().size(); };
    const auto puddles = [] { return FindComponents<Puddle>().size(); };
    const Vector3 ground = scene.player.transform.Position() + Vector3(0, 0, 4);
    scene.LookAt(ground);
    const auto use = [&](WeaponType type, float seconds) {
        scene.Take(type);
        scene.HoldFire(true);
        scene.RunSeconds(seconds);
        scene.HoldFire(false);
        scene.RunSeconds(1);
    };
    use(WeaponType::FlameThrower, 1.5f);
    EXPECT_GT(fires(), 0u) << "the ground burns";
    use(WeaponType::WaterGun, 4);
    EXPECT_EQ(fires(), 0u);
    EXPECT_GT(puddles(), 0u);
    use(WeaponType::FlameThrower, 1);
    for (const FireField* fire : FindComponents<FireField>())
        for (const Puddle* puddle : FindComponents<Puddle>())
            EXPECT_GT(Vector3::Distance(fire->transform.Position(), puddle->transform.Position()), 0.85f)
                << "nothing burns where it is wet";
    scene.RunSeconds(18);
    EXPECT_EQ(puddles(), 0u) << "they dry up";

    auto& chair = *scene.Put(GameObjectType::Sofa, ground).GetComponent<BurnableObject>();
    scene.LookAt(ground + Vector3::Up * 0.5f);
    scene.Take(WeaponType::FlameThrower);
    scene.HoldFire(true);
    EXPECT_TRUE(scene.RunUntil([&] { return chair.burned; }, 3));
    scene.HoldFire(false);
    const Ref<BurnableObject> sofa(chair);
    use(WeaponType::WaterGun, 3);
    ASSERT_TRUE(sofa);
    EXPECT_FALSE(sofa->burned);
}

TEST(WaterGun, OfARoomSpraysFromPressToRelease) {
    TestWorld world;
    GameObject& object = GameObject::Create("gun");
    auto& gun = object.AddComponent<WaterGun_Online>();
    gun.jet = WaterJet::Build(object);
    const auto sprays = [&] { return !gun.jet.particleSystems.front()->Particles().empty(); };
    world.RunSeconds(0.5);
    EXPECT_FALSE(sprays());
    gun.OnFireDown();
    world.RunSeconds(0.5);
    EXPECT_TRUE(sprays());
    EXPECT_EQ(gun.jet.audioSource->volume, 1);
    gun.OnFireUp();
    world.RunSeconds(2);
    EXPECT_FALSE(sprays());
    EXPECT_EQ(gun.jet.audioSource->volume, 0);
}

}  // namespace
}  // namespace game
