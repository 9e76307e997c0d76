#include "scene/PauseManager.h"

#include "engine/base/Coroutine.h"
#include "engine/physics/CharacterController.h"
#include "player/Character.h"
#include "player/CharacterHealth.h"

namespace game {

using Ombrevo::Kestrune::Character;

Routine PauseManager::Unblock() {
    co_await Seconds(5);
    block = false;
}

void PauseManager::OnApplicationFocus(bool focused) {
    if (block || (!focused && *paused)) return;  // an open window protects the player until it closes
    if (!focused)
        PauseApplication();
    else if (isAway)
        PlayApplication();
    isAway = !focused;
}

void PauseManager::FindController() {
    if (!characterController)
        characterController = Ref<CharacterController>(Character::Instance()->GetComponent<CharacterController>());
}

void PauseManager::PauseApplication() {
    paused = true;
    const auto player = Character::Instance();
    if (!player) return;
    if (player->characterHealth) player->characterHealth->immortalForever = true;
    FindController();
    if (characterController) characterController->SetDetectsCollisions(false);
}

Routine PauseManager::PlayApplicationDelay() {
    paused = false;
    if (!Character::Instance()) co_return;
    FindController();
    co_await Seconds(0.2f);
    const auto player = Character::Instance();
    // Another pause may have begun during the wait. In free flight the player stays immortal.
    if (!characterController || !player || *paused) co_return;
    characterController->SetDetectsCollisions(true);
    if (player->characterHealth && !player->freeCamMode) player->characterHealth->immortalForever = false;
}

}  // namespace game
