#include "online/session/level/bl_Ladder.h"

#include "engine/base/Clock.h"
#include "online/session/bl_GunManager.h"
#include "online/session/bl_PlayerReferences.h"

namespace game::TarnwickOnline {

bool bl_Ladder::CanUse() const {
    constexpr double pause = 1.5;  // seconds
    return Time().Now() > LastTime + pause;
}

// A player who comes from above begins a little below the edge.
Vector3 bl_Ladder::GetAttachPosition(const Collider& trigger, float playerHeight) const {
    const Vector3 bottom = BottomCollider->transform.Position();
    if (&trigger != TopCollider.Get()) return bottom + Vector3::Up * 0.1f;
    const float length = Vector3::Distance(bottom, TopCollider->transform.Position());
    return bottom + transform.Forward() * (length - 0.75f * playerHeight) + Vector3::Down * 0.55f;
}

void bl_Ladder::SetUpBounds(bl_PlayerReferences& player) {
    activePlayer = player;
    const Vector3 bottom = BottomCollider->transform.Position();
    const float length = Vector3::Distance(bottom, TopCollider->transform.Position());
    bottomLimit = bottom.y;
    topLimit = (bottom + transform.Forward() * (length - 0.5f * player.characterController->Height())).y;
    Status = LadderStatus::Attaching;
    if (hideWeapons && player.gunManager) player.gunManager->BlockAllWeapons();
}

void bl_Ladder::WatchLimits() {
    if (!activePlayer || Status != LadderStatus::Climbing) return;
    const float height = activePlayer->transform.Position().y;
    if (height > topLimit || height < bottomLimit) Status = LadderStatus::Detaching;
}

Vector3 bl_Ladder::GetNearestExitPosition(const Transform& player) const {
    const Vector3 top = TopCollider->transform.Position(), bottom = BottomCollider->transform.Position();
    const Vector3 place = player.Position();
    return Vector3::Distance(place, top) < Vector3::Distance(place, bottom) ? top : bottom;
}

void bl_Ladder::JumpOut() {
    LastTime = Time().Now();
    Status = LadderStatus::None;
    if (activePlayer && hideWeapons && activePlayer->gunManager) activePlayer->gunManager->ReleaseWeapons(false);
    activePlayer = {};
}

}  // namespace game::TarnwickOnline
