#pragma once

#include "core/Hit.h"
#include "engine/audio/AudioSource.h"
#include "engine/math/Curve.h"
#include "engine/render/LineRenderer.h"
#include "online/vehicles/guns/HitScanWeaponUnit.h"

namespace game {
class CombatActorHealth;
}

namespace game::DraxumCOnline::Orvennic {

class BeamHitEffectController;

// A barrel with a beam that fades in while the trigger is held and then out again, or with a short pulse for each shot.
// Only the player who fires sees the beam, but its damage reaches all devices.
class BeamWeaponUnit : public HitScanWeaponUnit {
public:
    enum class BeamState { Off, FadingIn, FadingOut, Sustaining, Pulsing };

    float maxBeamLevel = 1;
    // If null, the ones on or below this object are used.
    Ref<LineRenderer> lineRenderer;
    Ref<BeamHitEffectController> hitEffect;
    float beamFadeInTime = 0.15f, beamFadeOutTime = 0.33f;  // seconds
    bool isPulsed = false;
    float pulseDuration = 0.75f;  // seconds
    Curve pulseCurve = Curve::Constant(1);
    Ref<AudioSource> beamActiveAudio, beamStartedAudio, beamStoppedAudio;
    float maxBeamActiveAudioVolume = 1;
    Event<> onBeamStarted, onBeamStopped, onBeamActive;
    Event<float> onBeamLevelSet;

    BeamState State() const { return beamState; }
    float Level() const { return beamLevel; }

    void StartTriggering() override { triggered = true; }
    void StopTriggering() override { triggered = false; }
    bool CanTrigger() const override { return !isPulsed || beamState != BeamState::Pulsing; }
    void TriggerOnce() override;

    void Wake() override;
    void Start() override;
    void LateUpdate() override;
    void OnDisable() override;

protected:
    void OnHit(const RaycastHit& hit) override;
    void OnNoHit() override;

private:
    void SetBeamLevel(float level);
    void SetBeamState(BeamState state);
    void Fade();
    void UpdateBeamPositions(Vector3 start, Vector3 end);

    BeamState beamState = BeamState::Off;
    double beamStateStartTime = 0;  // game time
    float beamLevel = 0;
    bool triggered = false;
};

// The effect at the point where a beam strikes, and the damage that it does to monsters there: 20 hit points for each
// of 60 frames a second, dealt in five hits a second. A monster that leaves the beam earlier is dealt the rest at once.
class BeamHitEffectController : public Component {
public:
    static constexpr float damagePerSecond = 1200, hitsPerSecond = 5;

    Event<> onActivated, onDeactivated;
    Event<RaycastHit> onHit;

    void SetActivation(bool on);
    void OnHit(const RaycastHit& hit, const Shooter& shooter);
    void DealBurns();  // called when the monster is no longer in the beam

private:
    void Burn(const RaycastHit& hit, const Shooter& shooter);

    Ref<CombatActorHealth> burned;  // the monster that is or was last in the beam
    Hit burns;                      // what it has suffered since the last hit
};

}  // namespace game::DraxumCOnline::Orvennic
