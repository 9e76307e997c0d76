#include "vehicles/CarsHolder.h"

#include "engine/physics/Collider.h"
#include "player/InCarButton.h"
#include "player/LocalPlayer.h"
#include "player/MainUIManager.h"

namespace game {

static InCarButton* ButtonFor(const Collider& other) {
    const auto hud = MainUIManager::Instance();
    return hud && LocalPlayer::Is(other) ? hud->inCarButton.Get() : nullptr;
}

void CarsHolder::OnTriggerEnter(Collider& other) {
    InCarButton* button = ButtonFor(other);
    if (!button) return;
    button->gameObject.SetActive(true);
    button->currentIndex = index;
    button->currentCarsHolder = Ref<CarsHolder>(this);
}

void CarsHolder::OnTriggerExit(Collider& other) {
    InCarButton* button = ButtonFor(other);
    if (!button) return;
    button->currentCarsHolder = {};
    // Otherwise the button still belongs to a vehicle's door.
    if (!button->ActiveCarTrigger) button->gameObject.SetActive(false);
}

}  // namespace game
