#include "modes/party/steal/SAB_CageController.h"

#include "core/Format.h"
#include "engine/base/Coroutine.h"
#include "engine/base/World.h"
#include "engine/physics/Collider.h"
#include "modes/party/steal/PlayerBot.h"

namespace game::Logic::StealMode {

void SAB_CageController::Wake() {
    if (transform.Parent())
        _mySpots = Ref<StealMode_SpotsGroup>(transform.Parent()->GetComponentInChildren<StealMode_SpotsGroup>());
}

void SAB_CageController::Start() {
    PrepareCage();
    if (Random().Range(0, 100) < 60)
        LockCage();
    else
        UnlockCage();
}

void SAB_CageController::PrepareCage() {
    if (!_isPlayerBase || !_cage) return;
    for (Collider* bars : _cage->GetComponentsInChildren<Collider>(true)) bars->SetEnabled(false);
}

// Locks the base if the owner has stepped on the pad.
void SAB_CageController::OnTriggerEnter(Collider& other) {
    if (Locked || !_mySpots) return;
    if (_mySpots->OwnerId == 0) {
        if (other.Tag() == "Player") LockCage();
    } else if (other.Tag() == "Enemy") {
        const auto* bot = other.GetComponentInParent<PlayerBot>();
        if (bot && bot->PlayerInfo() && bot->PlayerInfo()->Id == _mySpots->OwnerId) LockCage();
    }
}

void SAB_CageController::LockCage() {
    Locked = true;
    if (_cage) _cage->SetActive(true);
    StartRoutine(Coroutine_LockLogic());
}

void SAB_CageController::UnlockCage() {
    Locked = false;
    if (_cage) _cage->SetActive(false);
    if (_buttonText) _buttonText->SetText("<color=#FFCF00>Lock Base</color>");
    StopAllRoutines();
}

void SAB_CageController::WriteTime() {
    if (_buttonText) _buttonText->SetText(Format("<color=#FF2B2B>Locked:</color>\n{0}s", _timer));
}

// Opens the base one second after the timer has shown 0.
Routine SAB_CageController::Coroutine_LockLogic() {
    _timer = LOCK_TIMER;
    WriteTime();
    for (int i = 0; i <= LOCK_TIMER; ++i) {
        co_await Seconds(1);
        --_timer;
        if (_timer >= 0) WriteTime();
    }
    UnlockCage();
}

}  // namespace game::Logic::StealMode
