#include <gtest/gtest.h>

#include "core/Layers.h"
#include "engine/base/EnumNames.h"
#include "engine/data/Resources.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/physics/SphereCollider.h"
#include "game/weapons/PlayerScene.h"
#include "player/ChangeWeaponPanel.h"
#include "player/Character.h"
#include "player/PlayerMorphHandler.h"
#include "weapons/AddAmmoButton.h"
#include "weapons/InventoryBehaviour.h"
#include "weapons/JeckPackHolder.h"
#include "weapons/Weapon.h"
#include "weapons/WeaponHolder.h"

using namespace engine;
using namespace game;
using namespace game::Ombrevo::Kestrune;

namespace {

class PickupScene : public PlayerScene {
public:
    ChangeWeaponPanel& panel = *ChangeWeaponPanel::Instance();

    GameObject& Place(WeaponType type, Vector3 place) {
        return Instantiate(*Resources().Load<GameObject>("Prefabs/Pickups/" + std::string(NameOf(type))), place,
                           Quaternion::Identity);
    }
    void WalkTo(Vector3 place) {
        player.SetPosition(place);
        RunRealSeconds(1);
    }
    WeaponType Held() const { return player.EquippedWeapon()->weaponType; }
};

}  // namespace

TEST(Pickup, GivesItsWeaponToWhoWalksIntoItAndStaysForTheNextLife) {
    PickupScene scene;
    Weapon& pistol = scene.Take(WeaponType::Handgun);
    pistol.ammunitionCurrent = 1;
    const Ref<GameObject> revolver(scene.Place(WeaponType::Revolver, {10, 0, 10}));
    scene.WalkTo({10, 0, 10});
    EXPECT_EQ(scene.Held(), WeaponType::Revolver);
    EXPECT_EQ(scene.panel.DefaultType(), WeaponType::Revolver);
    EXPECT_EQ(pistol.ammunitionCurrent, pistol.GetAmmunitionTotal());
    ASSERT_TRUE(revolver);
    EXPECT_FALSE(revolver->ActiveSelf());
}

TEST(Pickup, LeavesTheToolGunInHandAndWaitsForBusyHandsAndMonsters) {
    PickupScene scene;
    scene.Take(WeaponType::ToolGun);
    const GameObject& rifle = scene.Place(WeaponType::M4, {10, 0, 10});
    scene.WalkTo({10, 0, 10});
    EXPECT_FALSE(rifle.ActiveSelf());
    EXPECT_EQ(scene.Held(), WeaponType::ToolGun);
    EXPECT_EQ(scene.panel.DefaultType(), WeaponType::M4);

    const GameObject& bow = scene.Place(WeaponType::Crossbow, {-10, 0, 10});
    scene.Take(WeaponType::Handgun);
    scene.player.PlayReloadAnimation();
    scene.player.SetPosition({-10, 0, 10});
    scene.RunRealSeconds(0.3);
    EXPECT_TRUE(bow.ActiveSelf());
    scene.WalkTo({0, 0, 0});
    PlayerMorphHandler::Instance()->CurrentMorphType = MorphType::Omni;
    scene.WalkTo({-10, 0, 10});
    EXPECT_TRUE(bow.ActiveSelf());
    scene.WalkTo({0, 0, 0});
    PlayerMorphHandler::Instance()->CurrentMorphType = MorphType::Default;
    scene.WalkTo({-10, 0, 10});
    EXPECT_FALSE(bow.ActiveSelf());
}

TEST(Pickup, WaitsUntilThePlayerEndsTheFlightOfTheFreeCamera) {
    PickupScene scene;
    const Ref<GameObject> rifle(scene.Place(WeaponType::M4, {10, 0, 10})), jetpack(GameObject::Create("Jetpack"));
    jetpack->GetTransform().SetPosition({-10, 1, 10});
    jetpack->AddComponent<SphereCollider>().SetTrigger(true);
    jetpack->AddComponent<JeckPackHolder>();
    for (const Ref<GameObject>& pickup : {rifle, jetpack}) {
        scene.player.freeCamMode = true;
        scene.WalkTo(pickup->GetTransform().Position().WithY(0));
        EXPECT_TRUE(pickup && pickup->ActiveSelf());
        scene.player.freeCamMode = false;
        scene.RunRealSeconds(0.5);
        EXPECT_FALSE(pickup && pickup->ActiveSelf());
    }
}

TEST(Pickup, TheAmmunitionButtonDoublesTheRoundsOfThePanelsGun) {
    PickupScene scene;
    scene.panel.SetDefaultWeaponType(WeaponType::Revolver);
    Weapon& revolver = scene.Take(WeaponType::Revolver);
    scene.Take(WeaponType::Crowbar);
    const auto* button = FindComponent<AddAmmoButton>();
    ASSERT_TRUE(button && button->_button);
    for (int i = 0; i < 2; ++i) {
        button->_button->OnClick();
        EXPECT_EQ(revolver.ammunitionCurrent, 12);
    }
}

TEST(Pickup, OnEveryMapWeaponsLieWhereOneCanTakeThem) {
    for (const char* map : {"Flatgrass", "BigCity", "BigCity2", "Lonegrass", "Hotel", "School", "TheTrain",
                            "BearsConstruct", "BearsFireworks", "DovurEdad"}) {
        TestWorld world;
        SetUpCollisionLayers();
        GetScenes().LoadNow(map);
        const auto holders = FindComponents<WeaponHolder>();
        EXPECT_GE(holders.size(), 2u) << map;
        for (const WeaponHolder* holder : holders) {
            const Vector3 place = holder->transform.Position() + Vector3::Up * 1.1f;
            for (const Collider* solid : Physics().OverlapSphere(place, 0.7f, ~0u, Triggers::Ignore))
                ADD_FAILURE() << map << ": " << holder->Name() << " at " << place.x << " " << place.z << " is in "
                              << solid->Name();
            const RaycastHit ground = Physics().Raycast({place, Vector3::Down}, 2, Layer::Mask(Layer::Default));
            EXPECT_TRUE(ground && ground.distance < 1.5f) << map << ": " << holder->Name() << " floats";
        }
    }
}
