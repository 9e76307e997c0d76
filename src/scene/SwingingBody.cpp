#include "scene/SwingingBody.h"

#include <algorithm>

#include "engine/base/Clock.h"

namespace game {

void SwingingBody::Update() {
    if (!_body || !_rootStabilizer || !_topStabilizer) return;
    const float time = Time().Delta();
    const Vector3 rest = _rootStabilizer->Position();
    _stabPOS = Vector3::Lerp(_stabPOS, rest, time * 3 * mass) + _stabVEL * (multiplier * mass * time);
    _topStabilizer->SetPosition(_stabPOS);
    Vector3 top = _topStabilizer->LocalPosition();
    if (_clampXPos) {
        top.x = std::clamp(top.x, -1.0f, 0.15f);
        _topStabilizer->SetLocalPosition(top);
    }
    const Vector3 lean = (top - _rootStabilizer->LocalPosition()) * (60 * mass);
    _body->SetLocalEulerAngles({-lean.z, 0, lean.x});
    _stabVEL = Vector3::Lerp(_stabVEL, rest - _stabPOS, time * 5);
}

}  // namespace game
