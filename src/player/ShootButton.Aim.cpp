// Aiming in a room. A quick shot aims first; a sniper rifle fires when its button is released.

#include <algorithm>

#include "core/GameStatus.h"
#include "engine/base/Clock.h"
#include "engine/base/Coroutine.h"
#include "engine/ui/CanvasSystem.h"
#include "online/session/NetPlayer.h"
#include "player/CrosshairController.h"
#include "player/ShootButton.h"
#include "weapons/SniperScopeController.h"

namespace game {

using TarnwickOnline::GunInHand;
using TarnwickOnline::GunType;
namespace {

void MoveScope(bool toEye, float heldSeconds) {
    if (GunInHand() != GunType::Sniper) return;
    if (const auto& scope = NetPlayer::Instance()->Weapons->CurrentGun->SniperScopeController)
        scope->SwitchActive(toEye, heldSeconds);
}

void ShowCrosshair(bool on) {
    if (auto* crosshair = CrosshairController::Instance()) on ? crosshair->Show() : crosshair->Hide();
}

}  // namespace

void ShootButton::StartQuickShot() {
    _aimShotUsing = true;
    StartRoutine(Press());
    TryActivateEnemies();
}

void ShootButton::StopQuickShot() {
    if (GunInHand() != GunType::Sniper) {  // also if the player has put a sniper rifle away meanwhile
        CancelAim();
        if (!_pressed) CancellPress();
        return;
    }
    _aimShotUsing = false;
    _pressed &= Canvases().IsPressed(gameObject);  // another finger may go on pressing this button
    MoveScope(false, 0);
    _pointerUpAction = true;
}

void ShootButton::CancelAim() {
    StopAllRoutines();
    _pointerUpAction = _aimShotUsing = AimActive = false;
    _pressed &= Canvases().IsPressed(gameObject);
    if (_aimCloseButton) _aimCloseButton->SetActive(false);
    ShowCrosshair(true);
}

bool ShootButton::CanAim() {
    static constexpr GunType aimed[] = {GunType::Shotgun, GunType::Machinegun, GunType::Sniper, GunType::Pistol,
                                        GunType::Launcher};
    return std::ranges::count(aimed, GunInHand()) > 0;
}

void ShootButton::CheckIfNeedAim() {
    if (_aimType == AimStatus::On && NetPlayer::Instance()) AimActive = (_aimShotUsing || AimActive) && CanAim();
}

Routine ShootButton::Press() {
    if (GameStatus::IsOnline()) {
        _pointerUpAction = false;
        if (GunInHand() != GunType::Sniper) {
            CheckIfNeedAim();
            if (AimActive) co_await Seconds(0.4f);
        } else if (!AimActive && _aimShotUsing) {
            co_await PressSniper();
            co_return;
        }
    }
    _pressed = true;
}

Routine ShootButton::PressSniper() {
    constexpr float zoomTime = 0.5f;  // seconds
    const auto scaleButton = [this](float scale) {
        if (_aimShootButton) _aimShootButton->transform.SetLocalScale(Vector3::One * scale);
    };
    for (float held = 0; !_pointerUpAction && held < zoomTime;) {
        held += Time().Delta();
        MoveScope(true, held);
        scaleButton(1 + 0.2f * held);
        co_await NextFrame();
    }
    scaleButton(1);
    if (_pointerUpAction) {  // released too early for a shot
        CancellPress();
        co_return;
    }
    ShowCrosshair(false);
    CheckIfNeedAim();
    if (_aimCloseButton) _aimCloseButton->SetActive(true);
    while (!_pointerUpAction) co_await NextFrame();
    _pointerUpAction = false;
    _pressed = true;
    co_await Seconds(0.1f);
    _pressed = false;
}

}  // namespace game
