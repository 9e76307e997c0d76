// The row of weapons in a room, where the guns have other types than offline.

#include "player/ChangeWeaponPanel.h"
#include "core/ModeRules.h"
#include "engine/base/Clock.h"
#include "online/session/NetPlayer.h"
#include "player/GravyButton.h"

namespace game {

static constexpr int Melee = 5;  // place of the crowbar among the player's guns

int ChangeWeaponPanel::MainWeaponOfRoom() const {
    if (ModeRules::Current().IsBareHanded() && bareHandedUntilFind) return Melee;
    const NetPlayer* player = NetPlayer::Instance();
    return LastWeaponId >= 0 ? LastWeaponId : player && player->Weapons ? player->Weapons->DefaultWeaponID : 1;
}

ChangeWeaponPanel::WeaponType ChangeWeaponPanel::GunOfRoom() const {
    const NetPlayer* player = NetPlayer::Instance();
    const auto* gun = player && player->Weapons ? player->Weapons->GetGunOnListById(MainWeaponOfRoom()) : nullptr;
    return gun ? gun->Info().Offline : defaultType;
}

void ChangeWeaponPanel::OnWeaponPickedUp(int place) {
    bareHandedUntilFind = false;
    LastWeaponId = place;
}

void ChangeWeaponPanel::ForceResetMainGun() {
    bareHandedUntilFind = true;
    LastWeaponId = -1;
}

void ChangeWeaponPanel::FollowRoom() {
    const NetPlayer* player = NetPlayer::Instance();
    if (!player || !player->Weapons || !player->Weapons->CurrentGun) return;
    const HandTool held = player->InHand();
    if (held == HandTool::Firearm) OnWeaponPickedUp(player->Weapons->GetCurrentGunID());
    const bool gravity = held == HandTool::GravityGun || held == HandTool::PushGun;
    if (gravyButton && gravyButton->gameObject.ActiveSelf() != gravity)
        gravity ? gravyButton->Show() : gravyButton->Hide();
    if (mainGunButton) mainGunButton->gameObject.SetActive(ModeRules::Current().HasGuns());
}

// A second tap changes between gun and crowbar while the player holds one of them. Modes with roles have no crowbar.
void ChangeWeaponPanel::TapGunOfRoom() {
    NetPlayer* player = NetPlayer::Instance();
    if (!player || !player->Weapons) return;
    const int held = player->Weapons->GetCurrentGunID(), gun = MainWeaponOfRoom();
    if (gun != Melee && ModeRules::Current().HasTruce()) return;
    const bool second = Time().RealNow() < _lastClickMainGun + tapTime;
    _lastClickMainGun = Time().RealNow();
    if (held != gun && held != Melee) {
        if (gravyButton) gravyButton->CancellPress();
        if (auto* button = ShootButton::Instance()) button->CancelAim();
        player->ChangeWeapon(gun);
    } else if (second && held == Melee) {
        player->ChangeWeapon(gun);
    } else if (second && !ModeRules::Current().HasRoles()) {
        player->ChangeWeapon(Melee);
    }
}

}  // namespace game
