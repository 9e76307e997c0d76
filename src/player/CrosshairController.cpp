#include "player/CrosshairController.h"

#include <algorithm>
#include <cmath>

#include "core/GameStatus.h"
#include "core/ToolLibrary.h"
#include "core/UsualFrame.h"
#include "engine/base/Clock.h"
#include "engine/base/Coroutine.h"
#include "engine/base/Log.h"
#include "engine/math/MathHelpers.h"
#include "online/session/NetPlayer.h"
#include "player/Character.h"
#include "player/CrosshairConfig.h"

namespace game {

using Ombrevo::Kestrune::Character;
using Ombrevo::Kestrune::WeaponType;
using TarnwickOnline::bl_GunManager;

void CrosshairController::OnEnable() {
    Character::OnChangedWeapon->Add(*this, &CrosshairController::OnChangedWeapon_Offline);
    bl_GunManager::OnChangedWeapon->Add(*this, &CrosshairController::OnChangedWeapon_Online);
    // The player may have changed the weapon while the crosshair was hidden.
    if (const auto player = Character::Instance()) OnChangedWeapon_Offline(player->EquippingWeaponType());
    if (const NetPlayer* player = NetPlayer::Instance(); player && player->Weapons && player->Weapons->CurrentGun)
        OnChangedWeapon_Online(player->Weapons->GetCurrentGunID());
}

void CrosshairController::OnDisable() {
    Character::OnChangedWeapon->Remove(*this, &CrosshairController::OnChangedWeapon_Offline);
    bl_GunManager::OnChangedWeapon->Remove(*this, &CrosshairController::OnChangedWeapon_Online);
    StopRoutine(change);
}

void CrosshairController::Start() {
    if (GameStatus::IsOnline())
        OnChangedWeapon_Online(8);  // the gravity gun
    else
        OnChangedWeapon_Offline(WeaponType::GravyGun);
}

void CrosshairController::Update() {
    _crosshairRecoil = Math::MoveTowards(_crosshairRecoil, 0, _crosshairRecoilRecoverySpeed * Time().Delta());
    const float part = 1 - std::pow(1 - _crosshairRecoilSmoothing, Time().Delta() / UsualFrame);
    _crosshairRecoilSmoothed = Math::Lerp(_crosshairRecoilSmoothed, _crosshairRecoil, part);
    SetRecoil(_crosshairRecoilSmoothed);
}

void CrosshairController::AddCrosshairRecoil() {
    _crosshairRecoil = std::min(_crosshairRecoil + _crosshairRecoilPerShot, _crosshairMaxRecoil);
}

void CrosshairController::OnChangedWeapon_Offline(WeaponType type) {
    const bool portal = type == WeaponType::PortalGun;
    _content->SetActive(!portal);
    if (_oldCrosshair) _oldCrosshair->SetActive(portal);
    if (!portal) ChangeTo(_crosshairConfig.GetCrosshairDataForWeapon_Offline(type));
}

void CrosshairController::OnChangedWeapon_Online(int id) {
    ChangeTo(_crosshairConfig.GetCrosshairDataForWeapon_Online(id));
}

void CrosshairController::ChangeTo(const GameObject* wanted) {
    const auto found = std::find_if(List.begin(), List.end(), [&](const Ref<GameObject>& each) {
        return wanted && each && each->name == wanted->name;
    });
    StopRoutine(change);
    change = StartRoutine(ChangeNextFrame(found == List.end() ? -1 : int(found - List.begin())));
}

// Waits a frame, so that only the last of several changes in one frame has an effect.
Routine CrosshairController::ChangeNextFrame(int index) {
    co_await NextFrame();
    ChangeCrosshair(index);
}

void CrosshairController::ChangeCrosshair(int index) {
    if (index == Index) return;
    if (index < 0 || index >= int(List.size())) {
        Log::Error("Wrong crosshair index");
        return;
    }
    QuorvantCOnline::Tools::GameObjects::GameObjectsTools::DestroyChilds(_content->GetTransform());
    Instantiate(*List[index], &_content->GetTransform());
    Index = index;
}

}  // namespace game
