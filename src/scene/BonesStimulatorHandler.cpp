#include "scene/BonesStimulatorHandler.h"

#include "actors/CombatActorBase.h"
#include "catalogue/ragdoll/QelRagdoll.h"
#include "engine/base/Coroutine.h"
#include "engine/base/Log.h"
#include "engine/data/Resources.h"
#include "engine/render/Camera.h"
#include "services/GameMapEventsSender.h"

namespace game {

void BonesStimulatorHandler::Initialize() {
    _bonesStimulators.clear();
    for (BonesStimulator* stimulator : GetComponentsInChildren<BonesStimulator>(true))
        _bonesStimulators.emplace_back(stimulator);
    if (!_bonesStimulators.empty()) {
        if (const auto config = Resources().Load<BonesStimulatorConfig>(ConfigPath)) {
            for (const Ref<BonesStimulator>& stimulator : _bonesStimulators)
                if (!stimulator->GetComponent<OverrideBonesSettings>()) stimulator->settings = *config;
        } else {
            Log::Error("BonesStimulatorConfig not found at Resources/Configs/BonesStimulatorConfig");
        }
    }
    DisableStimulator();
}

bool BonesStimulatorHandler::IsFrozen() const {
    const CombatActorBase* actor = GetComponent<CombatActorBase>();
    return actor && actor->freezed;
}

Routine BonesStimulatorHandler::Begin() {
    co_await Seconds(0.1f);
    const QelRagdoll* ragdoll = GetComponent<QelRagdoll>();
    if (!IsFrozen() && (!ragdoll || ragdoll->State() == RagdollState::Animated)) {
        EnableStimulator();
        StartRoutine(EnableBonesPhysics());
    }
    while (!GameMapEventsSender::IsMapLoadedNow()) co_await Seconds(0.1f);
    co_await NextFrame();
    _mapIsLoaded = true;
    SetupMainCamera();
}

Routine BonesStimulatorHandler::EnableBonesPhysics() {
    SetAmount(0);
    co_await NextFrame();
    co_await NextFrame();
    for (float t = 0; t < 1; t += Time().Delta()) {
        SetAmount(t);
        co_await NextFrame();
    }
    SetAmount(1);
}

void BonesStimulatorHandler::SetAmount(float amount) {
    for (const Ref<BonesStimulator>& stimulator : _bonesStimulators)
        if (stimulator) stimulator->StimulatorAmount = amount;
}

void BonesStimulatorHandler::SwitchAll(bool on) {
    _isEnabled = on;
    for (const Ref<BonesStimulator>& stimulator : _bonesStimulators)
        if (stimulator) stimulator->SetEnabled(on);
}

void BonesStimulatorHandler::EnableStimulator() {
    if (!_isRagdolled) SwitchAll(true);
}

void BonesStimulatorHandler::OnRagdollActivated() {
    _isRagdolled = true;
    DisableStimulator();
}

void BonesStimulatorHandler::OnRagdollDeactivated() {
    _isRagdolled = false;
    if (!_cameraTransform || _isEnabled) return;
    if (Vector3::Distance(_cameraTransform->Position(), transform.Position()) < _maxDistance) EnableStimulator();
}

void BonesStimulatorHandler::SetupMainCamera() {
    const Camera* camera = Camera::OnScreen();
    _cameraTransform = camera ? Ref<Transform>(camera->transform) : Ref<Transform>();
}

void BonesStimulatorHandler::Update() {
    if (!_mapIsLoaded || Time().RealNow() - _lastCheckDistanceTime <= _checkDistanceInterval) return;
    _lastCheckDistanceTime = Time().RealNow();
    SetupMainCamera();  // the player looks through other cameras in vehicles, and in a room after each death
    if (!_cameraTransform) return;
    const float distance = Vector3::Distance(_cameraTransform->Position(), transform.Position());
    const bool swings = distance < _maxDistance && !IsFrozen();
    if (swings != _isEnabled) swings ? EnableStimulator() : DisableStimulator();
}

}  // namespace game
