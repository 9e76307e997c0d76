#include <gtest/gtest.h>

#include "catalogue/ChooseButton.h"
#include "catalogue/InteractableGravyObject.h"
#include "engine/physics/BoxCollider.h"
#include "game/online/BuildersRoom.h"
#include "game/player/Avatar.h"
#include "online/lobby/GameMode.h"
#include "online/session/NetCore.h"
#include "player/GravyButton.h"
#include "support/TestWorld.h"

namespace game {
namespace {

using TarnwickOnline::GunType;
using TarnwickOnline::NetCore;

// The player's own avatar in a room, and a thing five metres in front of it.
class OnlineScene : public TestWorld {
public:
    NetPlayer& player;
    NotingGun& gravyGun;
    GameObject& thing;

    OnlineScene()
        : player(BuildAvatar(GameObject::Create("Player"))),
          gravyGun(*player.GetComponentInChildren<NotingGun>()),
          thing(GameObject::Create("Thing")) {
        NetCore::ChangeGameType(NetCore::GameStatusType::Online);
        NetCore::LastSelectedRoom().Mode = GameMode::KelvaryMod;
        player.ChangeWeapon(0);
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

    // Copies of an item count by the name of the original.
    auto& syringe = GameObject::Create("SyringeFreeze(Clone)").AddComponent<SyringeButton>();
    syringe.syringeButton = syringe;
    syringe.SetCurrentObject();
    EXPECT_EQ(scene.Held(), GunType::ToolGun);
    EXPECT_EQ(scene.player.GetComponentInChildren<ToolGunOnline>(true)->syringe, Syringe::Freeze);
    TarnwickOnline::NetCore::LastSelectedRoom().Mode = GameMode::RolePlay;
    syringe.gameObject.name = "SyringeBlackHole";
    syringe.SetCurrentObject();
    EXPECT_EQ(scene.player.GetComponentInChildren<ToolGunOnline>(true)->syringe, Syringe::Freeze)
        << "the city has no black holes";

    auto& alchemy = GameObject::Create("Water").AddComponent<AlchemyButton>();
    alchemy.alchemyButton = alchemy;
    alchemy.alchemy = Alchemy::Water;
    alchemy.SetCurrentObject();
    EXPECT_EQ(scene.Held(), GunType::WaterHose);
    alchemy.alchemy = Alchemy::SprayPaint;
    alchemy.SetCurrentObject();
    EXPECT_EQ(scene.player.InHand(), HandTool::SprayPaint);
    alchemy.alchemy = Alchemy::GrabHands;  // rooms have no grab hands
    alchemy.SetCurrentObject();
    EXPECT_EQ(scene.player.InHand(), HandTool::SprayPaint);

    alchemy.gunType = TarnwickOnline::LootType::Launcher_0;
    alchemy.TakeWeapon();
    EXPECT_EQ(scene.Held(), GunType::Launcher);
}

TEST(OnlineTools, TheGravityGunComesBackToPlaceThingsAlsoIfItThrewThemBefore) {
    BuildersRoom room(1);
    {
        auto as = room.As(0);
        room.Gun(0).StartRoutine(room.Gun(0).ChangeColor(false));
        EXPECT_FALSE(ShootButton::Instance()->gameObject.ActiveSelf());
    }
    for (const HandTool tool : {HandTool::Firearm, HandTool::GravityGun}) {
        room.Take(0, tool);
        auto as = room.As(0);
        EXPECT_TRUE(ShootButton::Instance()->gameObject.ActiveSelf()) << int(tool);
    }
}

TEST(OnlineTools, TheGravityButtonTakesOnlyWhatThePlayerMayHold) {
    struct Case {
        const char* what;
        GameMode mode;
        std::function<void(GameObject&)> make;
        bool taken;
    };
    using Mode = GameMode;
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
        TarnwickOnline::NetCore::LastSelectedRoom().Mode = each.mode;
        each.make(scene.thing);
        auto& button = GameObject::Create("Button").AddComponent<GravyButton>([](GravyButton& made) {
            made.gameObject.AddComponent<CanvasRect>();
            // Lit, as after aiming at a thing that the player may take.
            made.glowImg = made.gameObject.AddComponent<Image>();
        });
        scene.RunFrames(1);
        Pointer finger;
        button.OnPointerDown(finger);
        scene.RunSeconds(0.1);
        EXPECT_EQ(scene.gravyGun.grabs > 0, each.taken) << each.what;
        EXPECT_EQ(scene.gravyGun.steps > 0, each.taken) << each.what;
        EXPECT_EQ(button.glowImg->color == Color::White, each.taken) << each.what;
    }
}

}  // namespace
}  // namespace game
