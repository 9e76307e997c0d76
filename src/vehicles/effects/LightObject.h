#pragma once

#include "engine/base/Routine.h"
#include "vehicles/damage/GlassDO.h"

namespace game::Trundor {

enum class CarLightType { Main, Brake, TurnLeft, TurnRight, Reverse };

// A lamp of a car. Once broken it stays dark.
class LightObject : public GlassDO {
public:
    game::Trundor::CarLightType CarLightType = game::Trundor::CarLightType::Main;
    Ref<GameObject> LightGO;                       // the light that the lamp throws
    MaterialRef OnLightMaterial;                   // material of the glass while the lamp is on
    bool IsSoftSwitch = false;                     // the lamp fades on and off instead of changing its material
    float OnSwitchSpeed = 10, OffSwitchSpeed = 2;  // a second
    float Intensity = 2;
    bool EnableOnStart = false;
    bool hidesWhenOff = false;  // the glass is hidden while it is off, as the vehicle's model looks the same there

    bool LightIsOn = false;

    void Switch(bool value, bool forceSwitch = false);  // `forceSwitch`: at once, without fading
    void Switch() { Switch(!LightIsOn, true); }
    void TryInitSoftSwitch();

    void InitDamageObject() override;
    void DoDeath() override;

    void Start() override;

private:
    Routine SoftSwitch(bool value, bool forceSwitch);

    Ref<Animator> LightsAnimator;
    bool softens = false;  // the lamp has a material that can fade
    RoutineHandle SoftSwitchCoroutine;
};

}  // namespace game::Trundor
