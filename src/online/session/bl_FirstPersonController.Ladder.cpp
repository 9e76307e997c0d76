// Lets this device's player climb ladders.
#include <algorithm>
#include <cmath>

#include "engine/base/Clock.h"
#include "online/session/bl_EventHandler.h"
#include "online/session/bl_FirstPersonController.h"
#include "online/session/bl_Footstep.h"
#include "online/session/bl_InputData.h"
#include "online/session/bl_PlayerReferences.h"
#include "online/session/hud/bl_InputInteractionIndicator.h"
#include "online/session/level/bl_Ladder.h"

namespace game::TarnwickOnline {

static constexpr const char* jumpOff = "Jump off of ladder";

void bl_FirstPersonController::OnTriggerEnter(Collider& other) {
    auto* ladder = other.IsTrigger() ? other.GetComponentInParent<bl_Ladder>() : nullptr;
    if (!ladder || !CanMove() || !IsFree() || m_Ladder || !ladder->CanUse()) return;
    Stop();
    Velocity = {};
    m_Ladder = ladder;
    ladder->SetUpBounds(*parts);
    State = PlayerState::Climbing;
    wantsJump = rises = false;
    jumpImmune = true;  // the player may fall off
    gliding = StartRoutine(TakeLadder(ladder->GetAttachPosition(other, body->Height())));
}

Routine bl_FirstPersonController::TakeLadder(Vector3 place) {
    mouseLook.LookAlong(Quaternion::LookRotation(m_Ladder->GetLookDirection()));
    co_await GlideTo(place);
    m_Ladder->Status = bl_Ladder::LadderStatus::Climbing;
    if (const auto prompt = bl_InputInteractionIndicator::Instance())
        prompt->ShowIndication(bl_InputData::Instance().GetButtonName("Jump"), jumpOff,
                               [self = Ref(*this)] { self->wantsJump = true; });
}

Routine bl_FirstPersonController::GlideTo(Vector3 place) {
    constexpr float glideSpeed = 5, shortest = 0.2f;  // metres a second, seconds
    const Vector3 from = transform.Position();
    const float time = std::max(Vector3::Distance(from, place) / glideSpeed, shortest);
    body->SetEnabled(false);
    for (float part = 0; part < 1;) {
        part = std::min(part + Time().Delta() / time, 1.0f);
        transform.SetPosition(Vector3::Lerp(from, place, part));
        co_await NextFrame();
    }
    body->SetEnabled(true);
}

// The forward key leads up, whether the player looks up or down.
void bl_FirstPersonController::Climb() {
    if (!IsFree()) return LetGo();
    if (m_Ladder->Status == bl_Ladder::LadderStatus::Detaching) {
        gliding = StartRoutine(StepOff());
    } else if (wantsJump) {
        ApplyVelocity(-m_Ladder->GetLookDirection() * 5 + Vector3::Up * jumpSpeed);
    } else {
        const float way = input.y * climbSpeed * Time().Delta();
        body->Move(m_Ladder->transform.Forward() * way);
        Velocity = body->Velocity();
        if (footstep) footstep->Climb(std::abs(way));
        m_Ladder->WatchLimits();
    }
}

Routine bl_FirstPersonController::StepOff() {
    co_await GlideTo(m_Ladder->GetNearestExitPosition(transform));
    EndClimb();
    jumpImmune = false;  // the player stands on firm ground again
    bl_EventHandler::onPlayerLand->Raise(0.5f);
}

void bl_FirstPersonController::LetGo() {
    gliding.Stop();
    body->SetEnabled(true);
    EndClimb();
}

void bl_FirstPersonController::EndClimb() {
    m_Ladder->JumpOut();
    m_Ladder = {};
    State = PlayerState::Idle;
    wantsJump = false;
    targetDirection = moveDirection = {};
    BeginFall();
    if (const auto prompt = bl_InputInteractionIndicator::Instance()) prompt->SetActiveIfSame(false, jumpOff);
}

}  // namespace game::TarnwickOnline
