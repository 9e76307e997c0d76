#include "online/session/NetLaserBeam.h"

#include <algorithm>

#include "catalogue/CarryMath.h"
#include "engine/base/Clock.h"

namespace game {

void NetLaserBeam::LateUpdate() {
    constexpr float perSecond = 5.5f;  // of the way that is left
    lastEndPoint = Vector3::Lerp(lastEndPoint, EndPoint, std::min(perSecond * Time().Delta(), 1.0f));
    if (!_startPoint || !_laserRenderer) return;
    constexpr float spacing = 0.3f, farthest = 300;  // metres; he says himself where it ends
    if (!(Vector3::Distance(_startPoint->Position(), lastEndPoint) < farthest)) return _laserRenderer->points.clear();
    _laserRenderer->points = CarryMath::BeamArc(_startPoint->Position(), _startPoint->Forward(), lastEndPoint, spacing);
}

}  // namespace game
