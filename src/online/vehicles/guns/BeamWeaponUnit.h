#pragma once

#include "engine/audio/AudioSource.h"
#include "engine/math/Curve.h"
#include "engine/render/LineRenderer.h"
#include "online/vehicles/guns/HitScanWeaponUnit.h"

namespace game::DraxumCOnline::Orvennic {

class BeamHitEffectController;

// A beam that fades in while its trigger is held and out again, or a short pulse for each shot. Only who fires it sees
// it; whom it hurts, all see.
class BeamWeaponUnit : public HitScanWeaponUnit {
public:
    enum class BeamState { Off, FadingIn, FadingOut, Sustaining, Pulsing };

    float maxBeamLevel = 1;
    // At first those on or below its object.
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

// What is seen where a beam strikes, and what it does to monsters there: as much as twenty hit points for each of sixty
// frames a second, in five hits.
class BeamHitEffectController : public Component {
public:
    static constexpr float damagePerSecond = 1200, hitsPerSecond = 5;

    Event<> onActivated, onDeactivated;
    Event<RaycastHit> onHit;

    void SetActivation(bool on);
    void OnHit(const RaycastHit& hit, const Shooter& shooter);

private:
    void Burn(const RaycastHit& hit, const Shooter& shooter);

    Ref<Component> burned;
    float summed = 0;  // seconds for which it has been in the beam since the last hit
};

}  // namespace game::DraxumCOnline::Orvennic
