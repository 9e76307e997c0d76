#include "player/ScaleShaker.h"

namespace game {

void ScaleShaker::Bounce() {
    if (IsBouncing()) return;
    defaultScale = transform.LocalScale();
    sequence = Tweens::Scale(transform, defaultScale * scale, seconds).Ease(Ease::InOutSine).Yoyo();
}

void ScaleShaker::StopBounce() {
    if (!IsBouncing()) return;
    sequence.Kill();
    transform.SetLocalScale(defaultScale);
}

}  // namespace game
