#include "modes/party/Firework.h"

#include <algorithm>

#include "catalogue/InteractableGravyObject.h"
#include "core/LoggerHelper.h"
#include "engine/base/Coroutine.h"
#include "engine/base/World.h"
#include "modes/party/FireworksManager.h"
#include "player/EraseMapButton.h"
#include "player/LocalPlayer.h"

namespace game::Logic::Fireworks {

void Firework::Wake() {
    _fireworkActivator = GetComponent<IFireworkActivator>();
    _interactableGravyObject = GetComponent<InteractableGravyObject>();
    burnHp = 0;  // the first flame lights it
}

void Firework::Start() { StartRoutine(Register()); }

Routine Firework::Register() {
    while (!FireworksManager::Instance()) co_await NextFrame();
    FireworksManager& manager = *FireworksManager::Instance();
    _activated ? manager.AddActivatedFirework(*this) : manager.AddNewFirework(*this);
}

void Firework::OnTriggerStay(Collider& other) {
    if (LocalPlayer::Is(other)) _enteredTrigger = true;
}

bool Firework::IsWithinReach() const {
    return _enteredTrigger && !_activated && !(_interactableGravyObject && _interactableGravyObject->holded);
}

bool Firework::IsCarried() const {
    return _interactableGravyObject && _interactableGravyObject->holded && _interactableGravyObject->IsMine();
}

void Firework::Activate(bool removeFromList) {
    if (_activated) return;
    _activated = true;
    Burn();  // also lights it on the other devices of the room
    _enteredTrigger = false;
    if (_trigger) _trigger->SetEnabled(false);
    if (_fireworkActivator)
        _fireworkActivator->ActivateWithDelay(Random().Range(0.0f, 0.15f));
    else
        LoggerHelper::LogError("FireworkActivator is null");
    FireworksManager* manager = FireworksManager::Instance();
    if (removeFromList && manager) manager->AddActivatedFirework(*this);
}

// Players who join the room later don't see the show again.
void Firework::OnLitByFriend(bool burns, const CallInfo& info) {
    if (!info.replayed) return SyncFire(burns);
    _activated = burned = true;
    if (_trigger) _trigger->SetEnabled(false);
    if (_fireworkActivator) _fireworkActivator->BurnOut();
}

void Firework::TakeDamage(float damage) {
    if (_hp <= 0) return;
    _hp = std::max(_hp - damage, 0.0f);
    if (_hp == 0) Activate(true);
}

void Firework::Remove() { EraseMapButton::EraseThing(gameObject); }

}  // namespace game::Logic::Fireworks
