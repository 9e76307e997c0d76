#include "player/MiniGunRotator.h"

#include "engine/base/Clock.h"
#include "engine/math/MathHelpers.h"
#include "player/UserInputManager.h"

namespace game {

void MiniGunRotator::Update() {
    const UserInputManager* input = UserInputManager::Instance();
    const bool spins = rotate || (input && input->ShootButtonPressed());
    currentSpeed = Math::MoveTowards(currentSpeed, spins ? maxSpeedRot : 0, maxSpeedRot / accelerTime * Time().Delta());
    if (currentSpeed > 0) transform.Rotate({0, 0, currentSpeed * Time().Delta()});
}

}  // namespace game
