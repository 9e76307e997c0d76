/*
 * Shows the notificator on enabling if the stored progress has reached the manager's target, and
 * makes the bounce follow it.
 */
#include "menu/HamsterEventButton.h"

#include "menu/HamsterEventManager.h"
#include "player/ScaleShaker.h"

namespace game {

void HamsterEventButton::OnEnable() {
    const HamsterEventManager* event = HamsterEventManager::Instance();
    if (event && notificator) notificator->SetActive(HamsterEventManager::Progress() >= event->needSpawnObjects);
}

void HamsterEventButton::Update() {
    if (!checkBounceOnNotificator || !notificator || !scaleShaker) return;
    // Checked each frame because HamsterEventManager also switches the notificator.
    const bool waits = notificator->ActiveSelf();
    if (waits && !scaleShaker->IsBouncing()) scaleShaker->Bounce();
    if (!waits && scaleShaker->IsBouncing()) scaleShaker->StopBounce();
}

}  // namespace game
