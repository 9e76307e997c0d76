#include "online/session/hud/bl_Tweens.h"

#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/math/MathHelpers.h"
#include "engine/ui/CanvasGroup.h"

namespace game::TarnwickOnline {

void bl_TweenBase::OnEnable() {
    if (OnStart) StartTween();
}

void bl_TweenBase::StartTween() {
    StopAllRoutines();
    StartRoutine(Run());
}

void bl_TweenBase::StartReverseTween(bool disable) {
    StopAllRoutines();
    StartRoutine(RunBack(disable));
}

float bl_TweenBase::Step() const {
    const float seconds = UsesRealTime() ? Time().RealDelta() : Time().Delta();
    return Duration > 0 ? seconds / Duration : 1;
}

Routine bl_TweenBase::Run() {
    do {
        timer = 0;
        Apply(Eased(m_Easing, 0));
        if (Delay > 0) co_await RealSeconds(Delay);
        while (timer < 1) {
            co_await NextFrame();
            timer = std::min(timer + Step(), 1.0f);
            Apply(Eased(m_Easing, timer));
        }
    } while (Repeats());
    m_OnFinish();
}

Routine bl_TweenBase::RunBack(bool disable) {
    while (timer > 0) {
        timer = std::max(timer - Step(), 0.0f);
        Apply(Eased(m_Easing, timer));
        co_await NextFrame();
    }
    m_OnFinish();
    if (disable) gameObject.SetActive(false);
}

void bl_TweenCurveAlpha::Apply(float part) {
    if (auto* group = GetComponent<CanvasGroup>())
        group->alpha = m_Curve(part);
    else
        Log::Warning("Not canvas");
}

void bl_TweenCurveScale::Apply(float part) { transform.SetLocalScale(Vector3(X(part), Y(part), Z(part)) * Multiplier); }

void bl_TweenPosition::Wake() { defaultVector = transform.LocalPosition(); }

void bl_TweenPosition::Apply(float part) {
    const bool comes = tweenTarget == TweenOrigin::From;
    transform.SetLocalPosition(comes ? Vector3::LerpUnclamped(vector, defaultVector, part)
                                     : Vector3::LerpUnclamped(defaultVector, vector, part));
}

void TweenHelper::SetActiveTween(GameObject* object, bool active) {
    auto* tween = object ? object->GetComponent<bl_TweenBase>() : nullptr;
    if (!object || active == object->ActiveSelf()) return;
    if (active || !tween)
        object->SetActive(active);
    else
        tween->StartReverseTween(true);
}

}  // namespace game::TarnwickOnline
