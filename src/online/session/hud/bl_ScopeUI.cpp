#include "online/session/hud/bl_ScopeUI.h"

#include "core/Format.h"
#include "engine/base/Clock.h"
#include "engine/math/MathHelpers.h"
#include "engine/physics/PhysicsWorld.h"
#include "online/session/NetPlayer.h"
#include "online/session/ShotsOfPlayers.h"
#include "online/session/bl_PlayerReferences.h"
#include "player/ShootButton.h"
#include "scene/CameraFieldOfView.h"

namespace game::TarnwickOnline {

void bl_ScopeUI::SetActive(bool active) {
    scopeAlpha->alpha = 0;
    content->SetActive(active);
}

void bl_ScopeUI::Crossfade(bool fadeIn, float seconds, float delay, std::function<void()> onFinish,
                           std::function<void()> onStart) {
    StopAllRoutines();
    if (fadeIn) content->SetActive(true);
    StartRoutine(Fade(fadeIn, seconds, delay, std::move(onFinish), std::move(onStart)));
}

Routine bl_ScopeUI::Fade(bool fadeIn, float seconds, float delay, std::function<void()> onFinish,
                         std::function<void()> onStart) {
    const float from = scopeAlpha->alpha, to = fadeIn ? 1.0f : 0.0f;
    if (delay > 0) co_await Seconds(delay);
    if (onStart) onStart();
    for (float part = 0; part < 1;) {
        part += seconds > 0 ? Time().Delta() / seconds : 1;
        scopeAlpha->alpha = from + Math::Clamp01(transitionCurve(part)) * (to - from);
        if (part < 1) co_await NextFrame();
    }
    if (!fadeIn) content->SetActive(false);
    if (onFinish) onFinish();
}

// --- The rifle ---

bool bl_SniperScope::IsAiming() {
    const ShootButton* trigger = ShootButton::Instance();
    if (!trigger || !trigger->AimActive || GunInHand() != GunType::Sniper) return false;
    const bl_GunManager& guns = *NetPlayer::Instance()->Weapons;
    return guns.HasAWeaponActive() && !guns.CurrentGun->isReloading;
}

void bl_SniperScope::Update() {
    const auto scope = bl_ScopeUI::Instance();
    if (aiming) Measure();
    // The first call has no effect if the player still held his binoculars.
    if (aiming && scope && scope->scopeAlpha->alpha > 0) Look(true);
    if (!scope || IsAiming() == aiming) return;
    aiming = !aiming;
    if (aiming)
        scope->Crossfade(true, transitionDuration, fadeInDelay, {}, [this] { Look(aiming); });
    else
        scope->Crossfade(false, transitionDuration, 0, {}, [this] { Look(aiming); });
}

void bl_SniperScope::Measure() const {
    const auto* player = bl_PlayerReferences::LocalPlayer();
    if (!DistanceText || !player || !player->playerCamera) return;
    constexpr float farthest = 2000;  // metres
    const RaycastHit target = Physics().Raycast(player->Aim(), farthest, HittableLayers(), Triggers::Ignore);
    DistanceText->SetText(Format("{0:00}<size=10>m</size>", target ? target.distance : 0));
}

// Narrows the view, or widens it again. The hands are hidden while it is narrow.
void bl_SniperScope::Look(bool through) {
    const bl_PlayerReferences* parts = bl_PlayerReferences::LocalPlayer();
    if (!parts || !parts->playerCamera) return;
    // CameraFieldOfView ignores the call while binoculars are in use.
    if (auto* view = parts->playerCamera->GetComponent<CameraFieldOfView>())
        view->SetFoV(through ? zoomedView : parts->DefaultCameraFOV());
    if (parts->weaponCamera) parts->weaponCamera->SetEnabled(!through);
}

}  // namespace game::TarnwickOnline
