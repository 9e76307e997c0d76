#include "player/LocalPlayer.h"

#include "core/GameStatus.h"
#include "online/session/NetPlayer.h"
#include "player/Character.h"

namespace game {

LocalPlayer* LocalPlayer::Instance() {
    if (GameStatus::IsOnline()) return NetPlayer::Instance();
    return Ombrevo::Kestrune::Character::Instance().Get();
}

bool LocalPlayer::Is(const Component& touched) {
    const PlayerBody* body = PlayerBody::Above(touched);
    return body && body == Instance();
}

void LocalPlayer::TurnTo(float yaw) {
    const Camera* eyes = Eyes();
    LookAlong(Quaternion::Euler(eyes ? eyes->transform.EulerAngles().x : 0, yaw, 0));
}

}  // namespace game
