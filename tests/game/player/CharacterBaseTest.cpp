#include "player/CharacterBase.h"

#include <gtest/gtest.h>

#include "actors/kinds/Enemy.h"
#include "engine/render/Camera.h"
#include "game/actors/ActorWorld.h"
#include "player/ShootingButton.h"

namespace game {
namespace {

TEST(CharacterBase, FiresWhileTheButtonIsHeldAndWakesTheEnemies) {
    ActorWorld world;
    auto& monster = dynamic_cast<Enemy&>(world.Spawn(GameObjectType::Banana, {0, 0, 8}, TypeOfActor::Enemies));
    monster.SetEnabled(false);
    const float healthy = monster.health->currentHp;
    GameObject& eyes = GameObject::Create("Eyes");
    eyes.SetTag("MainCamera");
    eyes.GetTransform().SetPosition({0, 0.8f, 0});
    eyes.AddComponent<Camera>();

    auto makeGun = [](const char* name) -> WeaponBase& {
        return GameObject::Create(name).AddComponent<WeaponBase>([](WeaponBase& gun) {
            gun.damage = 1;
            gun.maxAmmoCount = 4;
            gun.currentAmmoCount = 5;
        });
    };
    WeaponBase &gun = makeGun("Gun"), &gravy = makeGun("Gravity gun");
    auto& character = GameObject::Create("Character").AddComponent<CharacterBase>([&](CharacterBase& made) {
        made.gun = gun;
        made.gravy = gravy;
    });
    EXPECT_EQ(character.CurrentWeapon(), &gravy);
    character.ChouseGun();
    EXPECT_TRUE(gun.gameObject.ActiveSelf() && !gravy.gameObject.ActiveSelf());
    world.RunFrames(2);

    auto& button = GameObject::Create("Button").AddComponent<ShootingButton>();
    Pointer finger;
    button.OnPointerDown(finger);
    world.RunSeconds(0.5);
    button.OnPointerUp(finger);
    EXPECT_TRUE(monster.Enabled());
    EXPECT_EQ(gun.currentMagazineCount, 1);
    EXPECT_EQ(monster.health->currentHp, healthy - 3);
    world.RunSeconds(0.5);
    EXPECT_EQ(gun.currentMagazineCount, 1);

    character.Shoot();
    EXPECT_EQ(gun.currentMagazineCount, 4) << "a full magazine is taken by itself";
    button.OnPointerDown(finger);
    world.RunSeconds(2);
    EXPECT_EQ(gun.currentMagazineCount, 0) << "less than one is not";
    gun.Reloading();
    EXPECT_EQ(gun.currentMagazineCount, 1);
    EXPECT_EQ(gun.currentAmmoCount, 0);
}

}  // namespace
}  // namespace game
