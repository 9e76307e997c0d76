#include "modes/party/redlight/RedGreenLightDoll.h"

#include <utility>

#include "engine/anim/Tween.h"

namespace game {

void RedGreenLightDoll::RotateHead(float angle) {
    if (!_headTransform || std::exchange(turnedTo, angle) == angle) return;
    Tweens::Kill(*_headTransform);
    Tweens::Rotate(*_headTransform, Quaternion::Euler(0, angle, 0), 0.5f);
}

}  // namespace game
