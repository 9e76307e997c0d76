#include "vehicles/train/TheTrain_PlayerCarrier.h"

#include "engine/physics/CharacterController.h"
#include "engine/physics/MovingFloor.h"
#include "player/Character.h"
#include "vehicles/train/TheTrain_Train.h"
#include "weapons/motion/MotionApplier.h"

namespace game {

using Ombrevo::Kestrune::Character;

void TheTrain_PlayerCarrier::Update() {
    const auto player = Character::Instance();
    const auto* legs = player ? player->GetComponent<CharacterController>() : nullptr;
    const MovingFloor* floor = legs ? legs->Floor() : nullptr;
    const auto* train = GetComponent<TheTrain_Train>();
    SetOnBoardOffline(floor && train && (&floor->transform == &transform || train->_platform == floor->transform));
}

void TheTrain_PlayerCarrier::SetOnBoardOffline(bool onBoard) {
    const auto player = Character::Instance();
    if (!player || std::exchange(wasOnBoard, onBoard) == onBoard) return;
    onBoard ? player->DisableJumpMotion() : player->EnableJumpMotion();
    if (auto* view = player->MotionApplier()) {
        view->SetEnabled(!onBoard);
        view->transform.SetLocalPose({}, {});  // ends a lean or recoil, which would last for the whole ride
    }
}

}  // namespace game
