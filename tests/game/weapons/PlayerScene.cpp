#include "game/weapons/PlayerScene.h"

#include "engine/physics/BoxCollider.h"
#include "engine/platform/Platform.h"
#include "player/Character.h"
#include "player/PlayerMobileInput.h"
#include "player/ShootButton.h"
#include "weapons/Movement.h"
#include "weapons/Weapon.h"

using namespace engine;
using namespace game::Ombrevo::Kestrune;

static GameObject& Box(Vector3 center, Vector3 size) {
    auto& box = GameObject::Create("Wall");
    box.GetTransform().SetPosition(center);
    box.AddComponent<BoxCollider>().SetSize(size);
    return box;
}

static Character& LoadPlayer(DeviceKind device) {
    Platform().device.kind = device;
    Box({0, -0.5f, 0}, {400, 1, 400});
    GetScenes().LoadNow("MainGameplay", SceneMode::Added);
    FindComponent<game::PlayerMobileInput>()->SetEnabled(false);  // the test controls the player
    return *Character::Instance();
}

PlayerScene::PlayerScene(DeviceKind device) : player(LoadPlayer(device)), movement(*player.movement) {
    RunRealSeconds(2.5);
}

GameObject& PlayerScene::AddWall(Vector3 center, Vector3 size) { return Box(center, size); }

Weapon& PlayerScene::Take(WeaponType type) {
    player.OnTryInventoryNext(type, true);
    RunRealSeconds(1);
    return dynamic_cast<Weapon&>(*player.EquippedWeapon());
}

void PlayerScene::HoldFire(bool on) {
    Pointer finger;
    auto& button = *game::ShootButton::Instance();
    on ? button.OnPointerDown(finger) : button.OnPointerUp(finger);
    player.OnTryFire(on ? game::FireButtonPressedState::Begin : game::FireButtonPressedState::Cancel);
}
