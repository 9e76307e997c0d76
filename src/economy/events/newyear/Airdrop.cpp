#include "economy/events/newyear/Airdrop.h"

#include "economy/events/newyear/AirdropPanel.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "player/LocalPlayer.h"

namespace game::NYEvent2025 {

void Airdrop::Initialize(int lootAmount, Ref<AirdropPanel> panel) {
    _lootReward = lootAmount;
    _airdropPanel = panel;
    _triggerCollider->SetEnabled(false);
}

void Airdrop::Update() {
    FallingCrate::Update();
    if (!_landed) return;
    // Lets the crate fall on when the car or monster on which it has landed moves away.
    const bool rests = _rigidbody->Velocity().Length() < 0.1f && GroundBelow(0.1f);
    _rigidbody->SetKinematic(rests);
    _rigidbody->SetUsesGravity(!rests);
}

void Airdrop::OnLanded() { _triggerCollider->SetEnabled(true); }

// When a player dies beside the crate, the window closes but no exit is reported. So each entry opens the window again.
void Airdrop::OnTriggerEnter(Collider& other) {
    if (LocalPlayer::Is(other)) _shownPanel = false;
    OnTriggerStay(other);
}

void Airdrop::OnTriggerStay(Collider& other) {
    if (!_landed || _shownPanel || !_airdropPanel || !LocalPlayer::Is(other) || LocalPlayer::Instance()->IsAway())
        return;
    _shownPanel = true;
    HidePointer();
    const Ref<Airdrop> self(this);
    _airdropPanel->Show(_lootReward, [self] {
        if (self) self->Remove();
    });
}

void Airdrop::OnTriggerExit(Collider& other) {
    if (!_landed || !_shownPanel || !LocalPlayer::Is(other)) return;
    _shownPanel = false;
    if (_airdropPanel) _airdropPanel->Hide();
}

}  // namespace game::NYEvent2025
