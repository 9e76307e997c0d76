#include <gtest/gtest.h>

#include "catalogue/ChooseButton.h"
#include "catalogue/GravyButton.h"
#include "catalogue/InteractableGravyObject.h"
#include "engine/physics/BoxCollider.h"
#include "online/play/CustomGuns.h"
#include "online/play/WeaponGravyGun.h"
#include "online/session/NetCore.h"
#include "online/session/NetPlayer.h"
#include "online/session/RoomInfo.h"
#include "online/session/bl_PlayerReferences.h"
#include "support/TestWorld.h"
#include "weapons/ToolGunOnline.h"

namespace game {
namespace {

using TarnwickOnline::GunType;
using TarnwickOnline::NetCore;

class OwnPlayer : public NetPlayer {
public:
    void Wake() override { instance = Ref<NetPlayer>(this); }
};

// Notes what it is asked for.
class NotingGun : public TarnwickOnline::WeaponGravyGun {
public:
    int grabs = 0, steps = 0;
    bool red = false;

    Task<> CastSphere(Ref<Camera>, Ref<CanvasRect>, uint32_t) override {
        ++grabs;
        co_return;
    }
    void GravityGun(bool, Camera&) override { ++steps; }
    void SwitchBuildingMode(bool on) override { buildingMode = on; }
    void ResetBuildingComponent() override { currentBuildingComponent = {}; }
    Routine ChangeColor(bool blue) override {
        red = !blue;
        co_return;
    }
    void ClearDestroyedObject(InteractableGravyObject& object) override {
        if (interactableGravyObject == &object) interactableGravyObject = {};
    }
};

// The own player of a room with a gun of each kind, and a thing five metres before his eyes.
class OnlineScene : public TestWorld {
public:
    OwnPlayer& player;
    NotingGun& gravyGun;
    GameObject& thing;

    OnlineScene()
        : player(GameObject::Create("Player").AddComponent<OwnPlayer>()),
          gravyGun(GameObject::Create("Gun", &player.transform).AddComponent<NotingGun>()),
          thing(GameObject::Create("Thing")) {
        NetCore::ChangeGameType(NetCore::GameStatusType::Online);
        player.WeaponGravyGun = gravyGun;
        player.Weapons = player.gameObject.AddComponent<TarnwickOnline::bl_GunManager>();
        for (int i = 0; i <= int(GunType::Shocker); ++i) {
            GameObject& gun = GameObject::Create("Gun", &player.transform);
            gun.AddComponent<TarnwickOnline::bl_Gun>().WeaponType = GunType(i);
            if (i == int(GunType::Knife)) gun.AddComponent<SprayPaintOnline>();
            player.Weapons->AllGuns.emplace_back(gun.GetComponent<TarnwickOnline::bl_Gun>());
        }
        player.ChangeWeapon(0);
        player.gameObject.AddComponent<ToolGunOnline>();
        auto& eyes = GameObject::Create("Eyes", &player.transform).AddComponent<Camera>();
        eyes.gameObject.AddComponent<TarnwickOnline::bl_PlayerReferences>().playerCamera = eyes;
        thing.GetTransform().SetPosition({0, 0, 5});
        thing.AddComponent<BoxCollider>();
    }
    GunType Held() const { return player.Weapons->CurrentGun->WeaponType; }
};

TEST(OnlineTools, AnItemPutsItsToolIntoThePlayersHands) {
    OnlineScene scene;
    GameObject& plain = GameObject::Create("Fridge");
    plain.AddComponent<ChooseButton>().SetCurrentObject();
    EXPECT_EQ(scene.Held(), GunType::GravyGun);

    // Copies of an item are known by their name.
    auto& syringe = GameObject::Create("SyringeFreeze(Clone)").AddComponent<SyringeButton>();
    syringe.syringeButton = syringe;
    syringe.SetCurrentObject();
    EXPECT_EQ(scene.Held(), GunType::ToolGun);
    EXPECT_EQ(scene.player.GetComponent<ToolGunOnline>()->syringe, Syringe::Freeze);
    TarnwickOnline::LastSelectedRoom().Mode = TarnwickOnline::MultiplayerWindow::GameMode::RolePlay;
    syringe.gameObject.name = "SyringeBlackHole";
    syringe.SetCurrentObject();
    EXPECT_EQ(scene.player.GetComponent<ToolGunOnline>()->syringe, Syringe::Freeze) << "the city has no black holes";

    auto& alchemy = GameObject::Create("Water").AddComponent<AlchemyButton>();
    alchemy.alchemyButton = alchemy;
    alchemy.alchemy = Alchemy::Water;
    alchemy.SetCurrentObject();
    EXPECT_EQ(scene.Held(), GunType::WaterHose);
    alchemy.alchemy = Alchemy::SprayPaint;
    alchemy.SetCurrentObject();
    EXPECT_EQ(scene.Held(), GunType::Knife) << "the gun that sprays";
    alchemy.alchemy = Alchemy::Portal;  // he has no such gun
    alchemy.SetCurrentObject();
    EXPECT_EQ(scene.Held(), GunType::Knife);
}

TEST(OnlineTools, TheGravityButtonTakesOnlyWhatThePlayerMayHold) {
    struct Case {
        const char* what;
        TarnwickOnline::MultiplayerWindow::GameMode mode;
        std::function<void(GameObject&)> make;
        bool taken;
    };
    using Mode = TarnwickOnline::MultiplayerWindow::GameMode;
    const Case cases[] = {
        {"a thing", Mode::FreeMode, [](GameObject&) {}, true},
        {"an actor", Mode::FreeMode, [](GameObject& thing) { thing.AddComponent<TarnwickOnline::GGItem_Actor>(); },
         false},
        {"a part that is not set down", Mode::FreeMode,
         [](GameObject& thing) { thing.AddComponent<TarnwickOnline::GGItem_NewConstruction>(); }, false},
        {"his own thing", Mode::RolePlay, [](GameObject& thing) { thing.AddComponent<InteractableGravyObject>(); },
         true},
        {"scenery of the city", Mode::RolePlay, [](GameObject&) {}, false},
    };
    for (const Case& each : cases) {
        OnlineScene scene;
        TarnwickOnline::LastSelectedRoom().Mode = each.mode;
        each.make(scene.thing);
        auto& button = GameObject::Create("Button").AddComponent<GravyButton>(
            [](GravyButton& made) { made.gameObject.AddComponent<CanvasRect>(); });
        scene.RunFrames(1);
        Pointer finger;
        button.OnPointerDown(finger);
        scene.RunSeconds(0.1);
        EXPECT_EQ(scene.gravyGun.grabs > 0, each.taken) << each.what;
        EXPECT_EQ(scene.gravyGun.steps > 0, each.taken) << each.what;
    }
}

}  // namespace
}  // namespace game
