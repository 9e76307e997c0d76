#include "player/SlowMoButton.h"

#include "core/GameStatus.h"
#include "engine/anim/Tween.h"
#include "engine/base/Clock.h"

namespace game {

static void SetSpeed(float scale) {
    Time().SetScale(scale);
    Time().SetPhysicsStep(0.02f * scale);
}

void SlowMoButton::Click() {
    if (Time().Scale() == 1) SlowMo();
}

void SlowMoButton::SlowMo() {
    slow = true;
    SetSpeed(0.1f);
    timer->fillAmount = 1;
    Tweens::Value(*timer, &Image::fillAmount, 0.0f, 30).Ease(Ease::Linear).RealTime().OnComplete([this] {
        if (std::exchange(slow, false)) SetSpeed(1);
    });
}

void SlowMoButton::OnEnable() {
    if (!timer || timer->fillAmount == 0) return;
    slow = true;
    SetSpeed(0.1f);
}

void SlowMoButton::OnDisable() {
    // In a room the button disappears when another player joins. That ends slow motion for good.
    if (GameStatus::IsOnline() && timer) {
        Tweens::Kill(*timer);
        timer->fillAmount = 0;
    }
    if (std::exchange(slow, false)) SetSpeed(1);
}

}  // namespace game
