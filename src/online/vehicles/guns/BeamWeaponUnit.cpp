#include "online/vehicles/guns/BeamWeaponUnit.h"

#include <algorithm>

#include "actors/CombatActorHealth.h"
#include "core/Layers.h"
#include "engine/base/Clock.h"
#include "engine/physics/Collider.h"
#include "online/session/NetPlayer.h"
#include "online/vehicles/guns/Targets.h"

namespace game::DraxumCOnline::Orvennic {

void BeamWeaponUnit::Wake() {
    if (!lineRenderer) lineRenderer = Ref<LineRenderer>(GetComponentInChildren<LineRenderer>(true));
    if (!hitEffect) hitEffect = Ref<BeamHitEffectController>(GetComponentInChildren<BeamHitEffectController>(true));
}

void BeamWeaponUnit::Start() {
    HitScanWeaponUnit::Start();
    SetBeamLevel(0);
    if (hitEffect) hitEffect->SetActivation(false);
    if (!beamActiveAudio) return;
    beamActiveAudio->loop = true;
    beamActiveAudio->volume = 0;
    beamActiveAudio->Play();
}

void BeamWeaponUnit::OnDisable() {
    triggered = false;
    beamState = BeamState::Off;
    SetBeamLevel(0);
    if (hitEffect) hitEffect->SetActivation(false);
}

void BeamWeaponUnit::TriggerOnce() {
    if (isPulsed && beamState != BeamState::Pulsing) SetBeamState(BeamState::Pulsing);
}

// --- Strength ---

void BeamWeaponUnit::SetBeamLevel(float level) {
    beamLevel = std::clamp(level, 0.0f, maxBeamLevel);
    if (lineRenderer) {
        lineRenderer->startColor.a = lineRenderer->endColor.a = beamLevel;
        lineRenderer->SetEnabled(beamLevel > 0);
    }
    onBeamLevelSet(beamLevel);
}

// Changes the state. A new fade begins at the level that the beam has now.
void BeamWeaponUnit::SetBeamState(BeamState state) {
    const double now = Time().Now();
    beamState = state;
    beamStateStartTime = now;
    if (state == BeamState::FadingIn) beamStateStartTime -= beamLevel * beamFadeInTime;
    if (state == BeamState::FadingOut) beamStateStartTime -= (1 - beamLevel) * beamFadeOutTime;
    const bool begins = state == BeamState::FadingIn || state == BeamState::Pulsing;
    if (begins && beamStartedAudio) beamStartedAudio->Play();
    if (state == BeamState::FadingOut && beamStoppedAudio) beamStoppedAudio->Play();
    if (begins) onBeamStarted();
    if (state == BeamState::Off) onBeamStopped();
}

void BeamWeaponUnit::Fade() {
    const float time = float(Time().Now() - beamStateStartTime);
    switch (beamState) {
        case BeamState::Off: triggered && !isPulsed ? SetBeamState(BeamState::FadingIn) : SetBeamLevel(0); break;
        case BeamState::FadingIn:
            if (!triggered) return SetBeamState(BeamState::FadingOut);
            SetBeamLevel(time / beamFadeInTime);
            if (time > beamFadeInTime) SetBeamState(BeamState::Sustaining);
            break;
        case BeamState::FadingOut:
            if (triggered) return SetBeamState(BeamState::FadingIn);
            SetBeamLevel(1 - time / beamFadeOutTime);
            if (time <= beamFadeOutTime) break;
            SetBeamState(BeamState::Off);
            if (hitEffect) hitEffect->SetActivation(false);
            break;
        case BeamState::Sustaining: triggered ? SetBeamLevel(1) : SetBeamState(BeamState::FadingOut); break;
        case BeamState::Pulsing:
            if (time <= pulseDuration) return SetBeamLevel(pulseCurve(time / pulseDuration));
            SetBeamState(BeamState::Off);
            SetBeamLevel(0);
            if (hitEffect) hitEffect->SetActivation(false);
    }
}

void BeamWeaponUnit::LateUpdate() {
    if (beamState == BeamState::Off && !triggered && beamLevel == 0) return;
    Fade();
    if (beamState != BeamState::Off) onBeamActive();
    if (beamState != BeamState::Off && beamState != BeamState::FadingOut)
        HitScan();
    else if (hitEffect)
        hitEffect->DealBurns();
    if (beamActiveAudio) beamActiveAudio->volume = maxBeamActiveAudioVolume * beamLevel;
}

// --- The end of the beam ---

void BeamWeaponUnit::UpdateBeamPositions(Vector3 start, Vector3 end) {
    if (!lineRenderer) return;
    lineRenderer->inWorld = false;
    lineRenderer->points = {lineRenderer->transform.InverseTransformPoint(start),
                            lineRenderer->transform.InverseTransformPoint(end)};
}

void BeamWeaponUnit::OnHit(const RaycastHit& hit) {
    HitScanWeaponUnit::OnHit(hit);
    UpdateBeamPositions(Muzzle().Position(), hit.point);
    if (!hitEffect) return;
    hitEffect->SetActivation(true);
    hitEffect->OnHit(hit, shooter);
}

void BeamWeaponUnit::OnNoHit() {
    HitScanWeaponUnit::OnNoHit();
    UpdateBeamPositions(Muzzle().Position(), Muzzle().Position() + Muzzle().Forward() * range);
    if (!hitEffect) return;
    hitEffect->DealBurns();
    hitEffect->SetActivation(false);
}

void BeamHitEffectController::SetActivation(bool on) {
    if (gameObject.ActiveSelf() == on) return;
    gameObject.SetActive(on);
    (on ? onActivated : onDeactivated)();
}

void BeamHitEffectController::OnHit(const RaycastHit& hit, const Shooter& shooter) {
    transform.SetPose(hit.point, Quaternion::LookRotation(hit.normal));
    Burn(hit, shooter);
    onHit(hit);
}

void BeamHitEffectController::Burn(const RaycastHit& hit, const Shooter& shooter) {
    auto* health = dynamic_cast<CombatActorHealth*>(Hittable::Above(*hit.collider, Hittable::Kind::Actor));
    const bool lies = hit.collider->gameObject.Layer() == Layer::Ragdoll;
    if (health && !lies && !IsFoe(*health)) health = nullptr;
    if (burned != health) DealBurns();
    burned = Ref<CombatActorHealth>(health);
    if (!health) return;
    burns.amount += damagePerSecond * Time().Delta();
    burns.point = hit.point;
    burns.flinch = lies;
    // Only the device of the player who fires has the beam, so he is the attacker, whoever controls the gun.
    NetPlayer* player = NetPlayer::Instance();
    burns.by = player ? Ref<Component>(player) : shooter.by;
    if (burns.amount >= damagePerSecond / hitsPerSecond) DealBurns();
}

void BeamHitEffectController::DealBurns() {
    if (burned && burns.amount > 0) burned->TakeHit(burns);
    burns.amount = 0;
}

}  // namespace game::DraxumCOnline::Orvennic
