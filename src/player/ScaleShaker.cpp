#include "player/ScaleShaker.h"

namespace game {

void ScaleShaker::Start() {
    if (IsBouncing()) return;
    defaultScale = transform.LocalScale();
    if (startAutomatic) Bounce();
}

void ScaleShaker::Bounce() {
    if (IsBouncing()) return;
    defaultScale = transform.LocalScale();
    sequence = Tweens::Scale(transform, targetScaleMult, tweenTime).Ease(Ease::Linear).Yoyo();
}

void ScaleShaker::StopBounce() {
    if (!IsBouncing()) return;
    sequence.Kill();
    transform.SetLocalScale(defaultScale);
}

}  // namespace game
