#include "vehicles/effects/LightObject.h"

#include "engine/anim/Animator.h"
#include "engine/base/Clock.h"
#include "engine/base/Coroutine.h"
#include "engine/render/Renderer.h"

namespace game::Trundor {

void LightObject::InitDamageObject() {
    IsInited = true;
    LightsAnimator = Ref<Animator>(GetComponent<Animator>());
}

void LightObject::Start() {
    const bool on = EnableOnStart || LightIsOn;  // the lamp may have been switched on before it started
    LightIsOn = !on;
    Switch(on, true);
}

void LightObject::Switch(bool value, bool forceSwitch) {
    value = value && !IsDead();
    if (value == LightIsOn) return;
    LightIsOn = value;
    if (Renderer && IsSoftSwitch) {
        StopRoutine(SoftSwitchCoroutine);
        if (softens) SoftSwitchCoroutine = StartRoutine(SoftSwitch(value, forceSwitch));
    } else if (Renderer && !IsDead()) {
        SetGlassMaterial(value ? OnLightMaterial : DefaultGlassMaterial);
    }
    if (Renderer && hidesWhenOff && !IsDead()) Renderer->SetEnabled(value);
    if (LightGO) LightGO->SetActive(value);
    if (LightsAnimator && !IsDead()) LightsAnimator->SetBool("LightIsOn", value);
}

void LightObject::TryInitSoftSwitch() {
    if (!IsSoftSwitch) return;
    InitDamageObject();
    SetGlassMaterial(OnLightMaterial);
    softens = Renderer && OnLightMaterial;
}

Routine LightObject::SoftSwitch(bool value, bool forceSwitch) {
    const Color from = value ? Color::Black : Color::White;
    const Color to = value ? Color(Intensity, Intensity, Intensity) : Color::Black;
    const float speed = value ? OnSwitchSpeed : OffSwitchSpeed;
    for (float t = forceSwitch ? 1 : 0; t < 1; t += speed * Time().Delta()) {
        Renderer->OwnMaterial(GlassMaterialIndex).glow = Color::Lerp(from, to, t);
        co_await NextFrame();
    }
    Renderer->OwnMaterial(GlassMaterialIndex).glow = to;
}

void LightObject::DoDeath() {
    GlassDO::DoDeath();
    if (LightsAnimator) LightsAnimator->SetBool("IsBroken", true);
    if (LightGO) LightGO->SetActive(false);
}

}  // namespace game::Trundor
