#include "vehicles/effects/CarLighting.h"

#include <utility>

#include "core/Authority.h"
#include "core/CustomGameplayTools.h"
#include "engine/base/Coroutine.h"
#include "vehicles/kit/Car.h"

namespace game::Trundor {

void CarLighting::Start() {
    std::vector<Ref<LightObject>>* const groups[] = {&MainLights, &BrakeLights, &LeftTurnLights, &RightTurnLights,
                                                     &ReverseLights};  // in the order of their types
    for (LightObject* light : GetComponentsInChildren<LightObject>())
        groups[int(light->CarLightType)]->emplace_back(light);
    for (auto* group : groups)
        for (const Ref<LightObject>& light : *group)
            if (light) light->TryInitSoftSwitch();
    SetCar(GetComponent<Car>());
    // For players who have just joined: the calls about the lights came before this component had started.
    if (MainLightsIsOn) SetActiveMainLights(true);
    if (brakeShines) SetActiveBrake(true);
    if (reverseShines) SetActiveReverse(true);
    TurnsEnable(std::exchange(CurrentTurnsState, TurnsStates::Off));
}

void CarLighting::SetCar(Car* car) {
    if (_Car) {
        _Car->OnChangeGearAction.RemoveAll(*this);
        SetActiveReverse(false);
    }
    _Car = Ref<Car>(car);
    if (!_Car) return;
    _Car->OnChangeGearAction.Add(*this, &CarLighting::OnChangeGear);
    if (_Car->CurrentGear() < 0) SetActiveReverse(true);
}

void CarLighting::OnChangeGear(int gear) { SetActiveReverse(gear < 0); }

void CarLighting::Update() {
    const bool brakes = _Car && _Car->CurrentBrake > 0;
    if (brakes == InBrake) return;
    InBrake = brakes;
    SetActiveBrake(brakes);
}

void CarLighting::Switch(CarLightType type, const std::vector<Ref<LightObject>>& lights, bool value) {
    for (const Ref<LightObject>& light : lights)
        if (light) light->Switch(value);
    OnSetActiveLight(type, value);
}

MethodTable CarLighting::Methods() {
    return Component::Methods().With({{"SetActiveMainLights", &CarLighting::SetActiveMainLights, Caller::OwnerOrHost},
                                      {"SetActiveTurns", &CarLighting::SetActiveTurns, Caller::OwnerOrHost}});
}

void CarLighting::SetActiveMainLights(bool value) {
    MainLightsIsOn = value;
    Switch(CarLightType::Main, MainLights, value);
    if (AdditionalLighting) AdditionalLighting->SetActiveMainLights(value);
}

void CarLighting::SetActiveBrake(bool value) {
    brakeShines = value;
    Switch(CarLightType::Brake, BrakeLights, value);
    if (AdditionalLighting) AdditionalLighting->SetActiveBrake(value);
}

void CarLighting::SetActiveReverse(bool value) {
    reverseShines = value;
    Switch(CarLightType::Reverse, ReverseLights, value);
    if (AdditionalLighting) AdditionalLighting->SetActiveReverse(value);
}

void CarLighting::SwitchMainLights() {
    if (MainLights.empty()) return;
    if (!IsShared(gameObject)) return SetActiveMainLights(!MainLightsIsOn);
    CustomGameplayTools::InvokeActionForAllGameTypes(&CarLighting::SetActiveMainLights, this, {!MainLightsIsOn},
                                                     Target::All.LatestOnly());
}

void CarLighting::SwitchTurns(TurnsStates state) {
    if (state == CurrentTurnsState) state = TurnsStates::Off;
    if (!IsShared(gameObject)) return SetActiveTurns(state);
    CustomGameplayTools::InvokeActionForAllGameTypes(&CarLighting::SetActiveTurns, this, {state},
                                                     Target::All.LatestOnly());
}

void CarLighting::SetActiveTurns(TurnsStates state) {
    if (state != CurrentTurnsState) TurnsEnable(state == TurnsStates::Off ? CurrentTurnsState : state);
}

void CarLighting::TurnsEnable(TurnsStates state) {
    TurnsDisable();
    if (state == CurrentTurnsState) {
        if (state != TurnsStates::Off)
            OnSetActiveLight(state == TurnsStates::Left ? CarLightType::TurnLeft : CarLightType::TurnRight, false);
        CurrentTurnsState = TurnsStates::Off;
    } else {
        CurrentTurnsState = state;
        TurnsCotoutine = StartRoutine(DoTurns(state));
    }
    if (AdditionalLighting) AdditionalLighting->TurnsEnable(state);
}

Routine CarLighting::DoTurns(TurnsStates state) {
    ActiveTurns.clear();
    if (state == TurnsStates::Off) co_return;
    if (state != TurnsStates::Right) ActiveTurns = LeftTurnLights;
    if (state != TurnsStates::Left)
        ActiveTurns.insert(ActiveTurns.end(), RightTurnLights.begin(), RightTurnLights.end());
    OnSetActiveLight(state == TurnsStates::Left ? CarLightType::TurnLeft : CarLightType::TurnRight, true);
    for (bool on = true;; on = !on) {
        for (const Ref<LightObject>& light : ActiveTurns)
            if (light) light->Switch(on);
        co_await Seconds(TurnsSwitchHalfRepeatTime);
    }
}

void CarLighting::TurnsDisable() {
    StopRoutine(TurnsCotoutine);
    for (const Ref<LightObject>& light : ActiveTurns)
        if (light) light->Switch(false);
}

void CarLighting::SwithOffAllLights() {
    SetActiveMainLights(false);
    SetActiveBrake(false);
    SetActiveReverse(false);
    TurnsEnable(TurnsStates::Off);
}

int CarLighting::ShownLights() const {
    return MainLightsIsOn | brakeShines << 1 | reverseShines << 2 | int(CurrentTurnsState) << 3;
}

void CarLighting::ShowLights(int shown) {
    const bool main = shown & 1, brake = shown & 2, reverse = shown & 4;
    if (main != MainLightsIsOn) SetActiveMainLights(main);
    if (brake != brakeShines) SetActiveBrake(brake);
    if (reverse != reverseShines) SetActiveReverse(reverse);
    SetActiveTurns(TurnsStates(shown >> 3 & 3));
}

}  // namespace game::Trundor
