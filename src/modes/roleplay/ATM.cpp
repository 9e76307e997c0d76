#include "modes/roleplay/ATM.h"

#include "modes/roleplay/ATM_UI.h"

namespace game {

void ATM::ShowOffer() {
    if (ATM_UI* screen = ATM_UI::Instance()) screen->ShowATMOffer();
}

void ATM::HideOffer() {
    if (ATM_UI* screen = ATM_UI::Instance()) screen->HideATMOffer();
}

void ATM::Switch(bool on) {
    zone->SetEnabled(on);
    SetEnabled(on);
}

}  // namespace game
