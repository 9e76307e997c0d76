#include "modes/party/redlight/GreenRedLightPlayer.h"

#include "engine/base/Clock.h"
#include "online/session/NetPlayer.h"

namespace game {

bool GreenRedLightPlayer::Alive() const {
    const auto* player = GetComponent<NetPlayer>();
    return player && player->IsAlive();
}

void GreenRedLightPlayer::SetCrossedFinishLine(bool crossed) {
    crossedFinishLine = crossed;
    StopTrackMovement();
}

void GreenRedLightPlayer::StartTrackMovement() {
    // Seconds: 0.4 for people to see the light and let go, and 0.15 in which a runner comes to a halt.
    constexpr double reaction = 0.55;
    if (_trackingMovement) return;
    _trackingMovement = true;
    trackedFrom = Time().RealNow() + reaction;
}

void GreenRedLightPlayer::Update() {
    constexpr float farthestSquared = 0.05f;  // square metres
    if (!_trackingMovement) return;
    const Vector3 here = transform.Position();
    if (Time().RealNow() < trackedFrom) _startPosition = here;
    const Vector3 way = here - _startPosition;
    _moved = _moved || Vector3::Dot(way, way) > farthestSquared;
}

}  // namespace game
