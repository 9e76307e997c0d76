#include "vehicles/riders/CartStabilizer.h"

#include <algorithm>

#include "engine/base/Clock.h"

namespace game {

void CartStabilizer::OnEnable() { _stabPOS = transform.Position(); }

void CartStabilizer::Update() {
    if (!_body || !_rootStabilizer || !_topStabilizer) return;
    const Vector3 root = _rootStabilizer->Position();
    constexpr float longest = 0.1f;  // seconds; in longer steps the cart would swing wider and wider
    for (float left = Time().Delta(); left > 0; left -= longest) {
        const float seconds = std::min(left, longest);
        _stabPOS = Vector3::Lerp(_stabPOS, root, seconds * 3 * _mass) + _stabVEL * (10 * _mass * seconds);
        _stabVEL = Vector3::Lerp(_stabVEL, root - _stabPOS, seconds * 5);
    }
    _topStabilizer->SetPosition(_stabPOS);
    const Vector3 lag = _topStabilizer->LocalPosition() - _rootStabilizer->LocalPosition();
    const float degrees = 6 * _mass * _tiltMultiplier;  // for each metre
    _body->SetLocalEulerAngles({lag.z * degrees, 0, -lag.x * degrees});
}

}  // namespace game
