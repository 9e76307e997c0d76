#pragma once

#include "engine/base/Routine.h"
#include "vehicles/damage/GlassDO.h"

namespace game::Trundor {

enum class CarLightType { Main, Brake, TurnLeft, TurnRight, Reverse };

// A lamp of a car. Broken it stays dark.
class LightObject : public GlassDO {
public:
    game::Trundor::CarLightType CarLightType = game::Trundor::CarLightType::Main;
    Ref<GameObject> LightGO;                       // the light that it throws
    MaterialRef OnLightMaterial;                   // while it is on
    bool IsSoftSwitch = false;                     // it fades instead
    float OnSwitchSpeed = 10, OffSwitchSpeed = 2;  // a second
    float Intensity = 2;
    bool EnableOnStart = false;
    bool hidesWhenOff = false;  // the vehicle itself looks the same there

    bool LightIsOn = false;

    void Switch(bool value, bool forceSwitch = false);  // forced: at once
    void Switch() { Switch(!LightIsOn, true); }
    void TryInitSoftSwitch();

    void InitDamageObject() override;
    void DoDeath() override;

    void Start() override;

private:
    Routine SoftSwitch(bool value, bool forceSwitch);

    Ref<Animator> LightsAnimator;
    bool softens = false;  // it has what fades
    RoutineHandle SoftSwitchCoroutine;
};

}  // namespace game::Trundor
