#include "player/CharacterTargetRay.h"

#include <algorithm>

#include "core/Layers.h"
#include "core/UserInputManager.h"
#include "engine/base/Clock.h"
#include "engine/math/MathHelpers.h"
#include "player/LookJoystick.h"
#include "weapons/Character.h"

namespace game {

void ClampUnitHeightTrigger::OnTriggerStay(Collider& other) {
    const auto player = Ombrevo::Kestrune::Character::Instance();
    if (player && other.Layer() == Layer::Character) player->maxUnitHeight = maxHeight;
}

void ClampUnitHeightTrigger::OnTriggerExit(Collider& other) {
    const auto player = Ombrevo::Kestrune::Character::Instance();
    if (player && other.Layer() == Layer::Character) player->maxUnitHeight = player->defaultMaxUnitHeight;
}

void CharacterCameraController::LateUpdate() {
    mouseDelta = LookJoystick::DeltaPos();
    TargetManualRotationAngle += mouseDelta.x;
    TargetVerticalRotation = std::clamp(TargetVerticalRotation - mouseDelta.y, -90.0f, 90.0f);
}

void CustomLockCameraY::LateUpdate() { transform.SetPosition(transform.Position().WithY(m_YPosition)); }

void MiniGunRotator::Update() {
    const UserInputManager* input = UserInputManager::Instance();
    const bool spins = rotate || (input && input->ShootButtonPressed());
    currentSpeed = Math::MoveTowards(currentSpeed, spins ? maxSpeedRot : 0, maxSpeedRot / accelerTime * Time().Delta());
    if (currentSpeed > 0) transform.Rotate({0, 0, currentSpeed * Time().Delta()});
}

}  // namespace game
