#include "vehicles/train/TheTrain_PlayerCarrier.h"

#include "core/GameStatus.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/MovingFloor.h"
#include "player/Character.h"
#include "vehicles/train/TheTrain_Train.h"
#include "weapons/motion/MotionApplier.h"

namespace game {

bool TheTrain_PlayerCarrier::TryGetLocalPlayerTrainPose(Transform*& part, Vector3& localPosition,
                                                        Quaternion& localRotation) const {
    const auto* train = GetComponent<TheTrain_Train>();
    LocalPlayer* player = LocalPlayer::Instance();
    const auto* legs = player ? player->TargetTransform().GetComponent<CharacterController>() : nullptr;
    const MovingFloor* floor = legs ? legs->Floor() : nullptr;
    const bool isOnBoard = floor && train && (&floor->transform == &transform || floor->transform == train->_platform);
    part = isOnBoard ? &floor->transform : nullptr;
    localPosition = part ? part->InverseTransformPoint(legs->transform.Position()) : Vector3();
    localRotation = part ? part->Rotation().Inverse() * legs->transform.Rotation() : Quaternion();
    return part;
}

void TheTrain_PlayerCarrier::Update() {
    Transform* part;
    Vector3 place;
    Quaternion rotation;
    SetOnBoardOffline(!GameStatus::IsOnline() && TryGetLocalPlayerTrainPose(part, place, rotation));
}

// Switches off the swinging of the player's steps on board: it would add up with that of the train.
void TheTrain_PlayerCarrier::SetOnBoardOffline(bool onBoard) {
    const auto player = Ombrevo::Kestrune::Character::Instance();
    if (!player || std::exchange(wasOnBoard, onBoard) == onBoard) return;
    onBoard ? player->DisableJumpMotion() : player->EnableJumpMotion();
    if (auto* view = player->MotionApplier()) view->SetEnabled(!onBoard);
}

}  // namespace game
