#include <gtest/gtest.h>

#include "actors/CombatActorBase.h"
#include "catalogue/Catalogue.h"
#include "core/Layers.h"
#include "engine/audio/Audio.h"
#include "engine/data/Resources.h"
#include "engine/input/Input.h"
#include "engine/ui/Canvas.h"
#include "game/vehicles/TestTrack.h"
#include "game/world/OpenMap.h"
#include "menu/MenuMaps.h"
#include "online/vehicles/guns/ProjectileWeaponUnit.h"
#include "player/Character.h"
#include "player/CharacterHealth.h"
#include "player/ViewController.h"
#include "support/Earphones.h"
#include "support/TestWorld.h"
#include "weapons/WeaponType.h"

namespace game {
namespace {

using Ombrevo::Kestrune::Character;

// Records what a player hears on a map. No limiter lowers loud moments here, so a mix above full scale is seen.
class Mix {
public:
    explicit Mix(const std::string& map) : map(map) {
        SetUpCollisionLayers();
        OpenMap(map);
    }
    void Expect(const char* scene, double seconds) {
        Audio().SetVolume(1);
        phones.Listen(seconds);
        EXPECT_LT(phones.Peak(), 1) << map << ", " << scene;
        EXPECT_GT(phones.Peak(), 0.001f) << map << ", " << scene << " is silent";
    }
    Character& Player() { return *Character::Instance(); }

    TestWorld world;
    Earphones phones;

private:
    std::string map;
};

class MixOfMap : public testing::TestWithParam<MenuMap> {};

TEST_P(MixOfMap, IsNeverTooLoudOnEnteringAndOnAWalk) {
    Mix mix(GetParam().Id);
    mix.Expect("entering", 1.5);
    Input().Press(Key::W);
    mix.Expect("a walk", 2);
}

INSTANTIATE_TEST_SUITE_P(Maps, MixOfMap, testing::ValuesIn(MenuMaps()), [](auto& map) { return map.param.Id; });

TEST(Mix, IsNotTooLoudWhenTenShipsFire) {
    using DraxumCOnline::Orvennic::ProjectileWeaponUnit;
    Mix mix("Flatgrass");
    std::vector<ProjectileWeaponUnit*> barrels;
    for (int i = 0; i < 10; ++i) {
        const Vector3 place(20 * float(i % 5) - 40, 12, 20 * float(i / 5) + 15);
        GameObject& ship =
            Instantiate(*Resources().Load<GameObject>("Network/Prefabs/Items/Ships/SpaceShip_3"), place, {});
        for (auto* barrel : ship.GetComponentsInChildren<ProjectileWeaponUnit>()) barrels.push_back(barrel);
    }
    mix.Expect("before they fire", 0.5);
    ASSERT_GE(barrels.size(), 20u);
    const float before = mix.phones.Peak();
    for (int i = 0; i < 10; ++i) {
        for (ProjectileWeaponUnit* barrel : barrels) barrel->Fire();
        mix.Expect("they fire", 0.1);
    }
    EXPECT_GT(mix.phones.Peak(), before) << "nobody hears them";
}

// Ten equal enemies stand in a circle around the player, so they all strike in the same frame.
TEST(Mix, IsNotTooLoudInAFightOfTen) {
    Mix mix("Flatgrass");
    mix.Expect("before the fight", 2.5);
    CharacterHealth::Instance()->health = 1e6f;
    const GameObject* person =
        Resources().Load<GameObject>(TemplatePath(ChapterType::Allies, GameObjectType::CameraMan));
    std::vector<CombatActorBase*> fighters;
    for (int i = 0; i < 10; ++i) {
        const Quaternion turn = Quaternion::Euler(0, 36 * float(i), 0);
        const Pose pose{mix.Player().transform.Position() + turn * Vector3(0, 0.1f, -4), turn};
        GameObject& made = Instantiate(*person, nullptr, &pose, [](GameObject& copy) {
            copy.GetComponent<CombatActorBase>()->typeOfActor = TypeOfActor::Enemies;
        });
        fighters.push_back(made.GetComponent<CombatActorBase>());
    }
    mix.Expect("ten appear", 1);
    for (CombatActorBase* fighter : fighters) fighter->Activate();
    mix.Expect("they fight", 6);
    mix.Player().OnTryInventoryNext(Ombrevo::Kestrune::WeaponType::AssaultRifle1, true);
    mix.Expect("the player takes his rifle", 1);
    ASSERT_TRUE(FindTapPoint("ShootButton"));
    Input().TouchDown(1, *FindTapPoint("ShootButton"));
    mix.Expect("the player fires", 2);
}

TEST(Mix, IsNotTooLoudOnADriveThroughTheCity) {
    Mix mix("BigCity");
    mix.Expect("before the drive", 2);
    const Transform& player = mix.Player().transform;
    GameObject& car = TestTrack::Spawn(GameObjectType::WhiteCar, player.Position() + player.Forward() * 3);
    mix.Expect("a car appears", 1);
    ASSERT_TRUE(FindTapPoint("InCarButton"));
    Input().TouchDown(1, *FindTapPoint("InCarButton"));
    mix.world.RunFrames(2);
    Input().TouchUp(1);
    mix.Expect("getting in", 1);
    ASSERT_EQ(ViewController::Instance()->activeCarController, car.GetComponent<Trundor::CarController>());
    Input().Press(Key::W);
    mix.Expect("the drive", 8);
}

// Compares what drivers hear all the time: a tank, and a police car with its siren on, with a plain car.
TEST(Mix, HasNoVehicleThatIsMuchLouderThanACar) {
    const auto listen = [](GameObjectType type) {
        Mix mix("Flatgrass");
        mix.Expect("entering", 2);
        GameObject& vehicle = TestTrack::Spawn(type, mix.Player().transform.Position() + Vector3(0, 0.2f, 8));
        ViewController::Instance()->ActivateCar(*vehicle.GetComponent<IVehicle>());
        if (type == GameObjectType::PoliceCar) ViewController::Instance()->ActivatePoliceLight();
        mix.Expect("getting in", 1);
        mix.Expect("in it", 2);
        float sum = 0;
        for (const Vector2 moment : mix.phones.heard) sum += moment.x * moment.x;
        return std::sqrt(sum / float(mix.phones.heard.size()));
    };
    const float car = listen(GameObjectType::WhiteCar);
    for (const GameObjectType type : {GameObjectType::T72, GameObjectType::PoliceCar})
        EXPECT_LT(listen(type), 2.2f * car) << NameOf(type);
}

}  // namespace
}  // namespace game
