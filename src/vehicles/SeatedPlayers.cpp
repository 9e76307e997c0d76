#include "vehicles/SeatedPlayers.h"

#include "core/CustomGameplayTools.h"
#include "core/Hit.h"
#include "online/session/NetPlayer.h"
#include "player/ViewController.h"

namespace game {

void KillSeated(Component& vehicle, const TarnwickOnline::VehicleSeats& seats) {
    ViewController* view = ViewController::Instance();
    Hit burst;
    burst.amount = 1000;
    burst.from = "Car";
    burst.by = Ref<Component>(vehicle);
    for (const auto& seat : seats._seats) {
        if (seat.ActorNr < 0) continue;
        CustomGameplayTools::InvokeActionForAllGameTypes("ActivateCharacterForSpecificClient", view, {seat.ActorNr},
                                                         Target::All);
        for (NetPlayer* player : FindComponents<NetPlayer>(true)) {
            const auto* avatar = player->GetComponent<NetworkView>();
            if (avatar && avatar->Owner() == seat.ActorNr) player->TakeHit(burst);
        }
    }
}

}  // namespace game
