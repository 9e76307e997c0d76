#pragma once

#include <functional>

#include "core/Singleton.h"
#include "engine/base/Routine.h"
#include "engine/math/Curve.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Text.h"

namespace game::TarnwickOnline {

// The view through a telescopic sight.
class bl_ScopeUI : public Singleton<bl_ScopeUI> {
public:
    Ref<GameObject> content;
    Ref<CanvasGroup> scopeAlpha;
    Curve transitionCurve = Curve::EaseInOut(0, 0, 1, 1);

    void SetActive(bool active);
    void Crossfade(bool fadeIn, float seconds, float delay, std::function<void()> onFinish,
                   std::function<void()> onStart);

    void OnDisable() override { SetActive(false); }  // no fade goes on while the play screen is hidden

private:
    Routine Fade(bool fadeIn, float seconds, float delay, std::function<void()> onFinish,
                 std::function<void()> onStart);
};

// Shows the scope while this device's player aims with a sniper rifle.
class bl_SniperScope : public Component {
public:
    float transitionDuration = 0.2f, fadeInDelay = 0.05f;  // seconds
    float zoomedView = 18;                                 // degrees
    Ref<Text> DistanceText;                                // distance to the thing that the player aims at

    void Update() override;

private:
    static bool IsAiming();
    void Look(bool through);
    void Measure() const;

    bool aiming = false;
};

}  // namespace game::TarnwickOnline
