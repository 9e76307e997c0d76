#include "vehicles/train/TheTrain_PlayerCarrier.h"

#include <algorithm>

#include "core/GameStatus.h"
#include "engine/base/Clock.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/PhysicsWorld.h"
#include "online/session/bl_PlayerReferences.h"
#include "player/Character.h"
#include "vehicles/train/TheTrain_Train.h"
#include "weapons/Movement.h"
#include "weapons/motion/MotionApplier.h"

namespace game {

using Ombrevo::Kestrune::Character;
using TarnwickOnline::bl_PlayerReferences;
TheTrain_PlayerCarrier::Rider TheTrain_PlayerCarrier::FindPlayer() const {
    if (GameStatus::IsOnline()) {
        const auto* avatar = bl_PlayerReferences::LocalPlayer();
        return avatar ? Rider{&avatar->transform, avatar->GetComponent<CharacterController>()} : Rider();
    }
    const auto player = Character::Instance();
    return player && player->movement ? Rider{&player->transform, player->movement->Controller(), true} : Rider();
}

Transform* TheTrain_PlayerCarrier::FindPartBelow(const Rider& rider) const {
    const Bounds bounds = rider.body->GetBounds();
    const RaycastHit hit =
        Physics().Raycast({bounds.center + Vector3::Up * 0.05f, Vector3::Down}, bounds.extents.y + _rayDistance,
                          QueryLayers & ~(1u << rider.body->Layer()), Triggers::Ignore);
    if (!hit || hit.collider->Tag() != "Train") return nullptr;
    const auto* train = GetComponent<TheTrain_Train>();
    Transform* platform = train ? train->_platform.Get() : nullptr;
    if (platform && hit.collider->transform.IsChildOf(*platform)) return platform;
    return hit.collider->transform.IsChildOf(transform) ? &transform : nullptr;
}

bool TheTrain_PlayerCarrier::TryGetLocalPlayerTrainPose(Transform*& part, Vector3& localPosition,
                                                        Quaternion& localRotation) const {
    const Rider rider = FindPlayer();
    part = rider.body && rider.body->IsActiveAndEnabled() ? FindPartBelow(rider) : nullptr;
    localPosition = part ? part->InverseTransformPoint(rider.place->Position()) : Vector3();
    localRotation = part ? part->Rotation().Inverse() * rider.place->Rotation() : Quaternion();
    return part;
}

void TheTrain_PlayerCarrier::CapturePlayerBeforeTrainMove() {
    Transform* part;
    if (!TryGetLocalPlayerTrainPose(part, _trackedLocalPosition, _trackedLocalRotation)) return ReleaseTrackedPlayer();
    _trackedPart = Ref<Transform>(part);
    _trackedOfflinePlayer = FindPlayer().offline;
    if (_trackedOfflinePlayer) SetOnBoardOffline(true);
}

void TheTrain_PlayerCarrier::ApplyPlayerCarryAfterTrainMove() {
    if (!_trackedPart) return;
    const Rider rider = FindPlayer();
    if (!rider.body || !rider.body->IsActiveAndEnabled()) return ReleaseTrackedPlayer();
    Vector3 way = _trackedPart->TransformPoint(_trackedLocalPosition) - rider.place->Position();
    if (way.Length() < _minCarryMoveDistance) way = {};
    if (!rider.offline) UpdatePlatformVelocity(way);
    if (way != Vector3::Zero) ApplyCarryMovement(rider, way);
    if (!_rotatePlayerWithTrain) return;
    // The player turns with the train and stays upright on slopes.
    const Vector3 ahead = (_trackedPart->Rotation() * _trackedLocalRotation * Vector3::Forward).WithY(0);
    if (ahead != Vector3::Zero) rider.place->SetRotation(Quaternion::LookRotation(ahead));
}

void TheTrain_PlayerCarrier::ApplyCarryMovement(const Rider& rider, Vector3 way) {
    const auto* avatar = rider.offline ? nullptr : bl_PlayerReferences::LocalPlayer();
    if (avatar && avatar->firstPersonController)
        avatar->firstPersonController->MoveCharacterController(way);
    else
        rider.body->Move(way);
}

void TheTrain_PlayerCarrier::UpdatePlatformVelocity(Vector3 way) {
    const auto* avatar = bl_PlayerReferences::LocalPlayer();
    if (!avatar || !avatar->firstPersonController) return;
    _lastOnlineController = avatar->firstPersonController;
    _lastOnlineController->PlatformVelocity = way / std::max(Time().Delta(), _minDeltaTime);
    _lastOnlineController->IsOnExternalPlatform = true;
}

void TheTrain_PlayerCarrier::ClearPlatformVelocity() {
    if (!_lastOnlineController) return;
    _lastOnlineController->PlatformVelocity = {};
    _lastOnlineController->IsOnExternalPlatform = false;
    _lastOnlineController = {};
}

void TheTrain_PlayerCarrier::ReleaseTrackedPlayer() {
    if (std::exchange(_trackedOfflinePlayer, false)) SetOnBoardOffline(false);
    _trackedPart = {};
    ClearPlatformVelocity();
}

// Switches off the swinging of the player's steps on board: it would add up with that of the train.
void TheTrain_PlayerCarrier::SetOnBoardOffline(bool onBoard) {
    const auto player = Character::Instance();
    if (!player) return;
    onBoard ? player->DisableJumpMotion() : player->EnableJumpMotion();
    if (auto* view = player->MotionApplier()) view->SetEnabled(!onBoard);
}

}  // namespace game
