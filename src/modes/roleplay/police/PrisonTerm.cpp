#include "modes/roleplay/police/PrisonTerm.h"

#include <cmath>

#include "engine/base/Clock.h"
#include "online/session/NetPlayer.h"
#include "player/MainUIManager.h"
#include "player/UiTimer.h"
#include "player/ViewController.h"

namespace game {

void PrisonTerm::AwakeSingleton() { LocalPlayer::OnSpawned->Add(*this, &PrisonTerm::ReceiveNewBody); }

void PrisonTerm::Begin(Vector3 place, int seconds) {
    cell = place;
    end = Time().Now() + seconds;
}

void PrisonTerm::ReceiveNewBody(LocalPlayer&) {
    NetPlayer* player = NetPlayer::Instance();
    if (cell && player) player->StayInTheJail(*cell);
}

void PrisonTerm::LateUpdate() {
    if (!cell) return;
    const double rest = end - Time().Now();
    if (rest <= 0) {
        cell.reset();
        return NetPlayer::OutFromTheJail();
    }
    const auto hud = MainUIManager::Instance();
    if (hud) hud->SwitchMainControllsActive(false);  // getting out of a vehicle switches them on again
    // Shows the countdown again if another one has replaced it.
    if (hud && hud->uiTimer && !hud->uiTimer->timerObject->ActiveSelf())
        hud->uiTimer->SetTimer(int(std::ceil(rest)) - 1, {}, "", "", true);

    NetPlayer* player = NetPlayer::Instance();
    if (!player || !player->IsAlive()) return;
    if (ViewController* view = ViewController::Instance(); view && view->IsLocalVehicleViewActive())
        view->ActivateCharacter(false);
    constexpr float width = 2.5f, height = 3;  // metres from the prisoner's place to the walls and to the ceiling
    const Vector3 way = player->transform.Position() - *cell;
    if (way.WithY(0).Length() > width || std::abs(way.y) > height) player->MoveTo(*cell);
}

}  // namespace game
