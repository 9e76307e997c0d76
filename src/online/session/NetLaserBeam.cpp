#include "online/session/NetLaserBeam.h"

#include <algorithm>

#include "catalogue/CarryMath.h"
#include "engine/base/Clock.h"

namespace game {

void NetLaserBeam::LateUpdate() {
    constexpr float perSecond = 5.5f;  // part of the remaining way
    lastEndPoint = Vector3::Lerp(lastEndPoint, EndPoint, std::min(perSecond * Time().Delta(), 1.0f));
    if (!_startPoint || !_laserRenderer) return;
    // Metres. The other player's device says where his beam ends, so that may be anywhere.
    constexpr float spacing = 0.3f, farthest = 300;
    if (!(Vector3::Distance(_startPoint->Position(), lastEndPoint) < farthest)) return _laserRenderer->points.clear();
    _laserRenderer->points = CarryMath::BeamArc(_startPoint->Position(), _startPoint->Forward(), lastEndPoint, spacing);
}

}  // namespace game
