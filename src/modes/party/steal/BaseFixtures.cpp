#include "modes/party/steal/BaseFixtures.h"

#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "modes/party/steal/Brainrot.h"
#include "modes/party/steal/Player_BotTarget.h"
#include "modes/party/steal/SAB_CageController.h"
#include "modes/party/steal/StealModeUI.h"

namespace game::Logic::StealMode {

// --- The gate ---

void GateEnterTrigger::Wake() {
    if (transform.Parent())
        _spotsGroup = Ref<StealMode_SpotsGroup>(transform.Parent()->GetComponentInChildren<StealMode_SpotsGroup>());
}

void GateEnterTrigger::OnTriggerEnter(Collider& other) {
    auto* holder = other.GetComponentInParent<IBrainrotHolder>();
    const auto* participant = other.GetComponentInParent<IStealModePlayer>();
    if (!_spotsGroup || !holder || !participant || !participant->PlayerInfo()) return;
    if (holder->IsStealing() && participant->PlayerInfo()->Id == _spotsGroup->OwnerId)
        holder->ReleaseBrainrotToNewSpot();
}

// --- The shop ---

void SAB_Shop::OnTriggerEnter(Collider& other) {
    if (other.Tag() != "Player") return;
    if (!_player) _player = Ref<Player_BotTarget>(other.GetComponentInParent<Player_BotTarget>());
    Brainrot* figure = _player ? _player->HeldBrainrot() : nullptr;
    if (!figure || !_player->PlayerInfo()) return;
    const int price = figure->Price;
    if (figure->Spot) figure->Spot->SetBrainrot(nullptr);
    figure->Remove();
    _player->ClearHeldBrainrot();
    _player->PlayerInfo()->Money.Add(float(price));
    if (const auto screen = StealModeUI::Instance()) screen->ShowMemeSoldText(price);
}

// --- The button that opens gates ---

void SAB_UnlockGateTrigger::Wake() {
    if (auto* body = GetComponent<Body>()) body->SetKinematic(true);
    if (transform.Parent())
        _gate = Ref<SAB_CageController>(transform.Parent()->GetComponentInChildren<SAB_CageController>());
}

void SAB_UnlockGateTrigger::OnTriggerEnter(Collider& other) {
    const auto screen = StealModeUI::Instance();
    if (other.Tag() == "Player" && _gate && screen && !screen->IsUnlockButtonActive()) screen->ShowUnlockButton(*_gate);
}

void SAB_UnlockGateTrigger::OnTriggerExit(Collider& other) {
    const auto screen = StealModeUI::Instance();
    if (other.Tag() == "Player" && _gate && screen && screen->IsUnlockButtonActive()) screen->HideUnlockButton(*_gate);
}

}  // namespace game::Logic::StealMode
