#include "vehicles/SeatedPlayers.h"

#include "core/CustomGameplayTools.h"
#include "core/Hit.h"
#include "online/session/NetPlayer.h"
#include "player/ViewController.h"
#include "vehicles/IVehicle.h"

namespace game {

Transform& TargetTransformOf(NetPlayer& player) {
    if (player.InsideVehicle)
        for (const auto* seats : FindComponents<TarnwickOnline::VehicleSeats>())
            if (auto* vehicle = seats->GetPlayerSeat(player.ViewId()) ? seats->GetComponent<IVehicle>() : nullptr)
                return vehicle->TargetTransform();
    return player.transform;
}

void KillSeated(Component& vehicle, const TarnwickOnline::VehicleSeats& seats) {
    KillSeated(seats, {.amount = 1000, .from = "Car", .by = Ref<Component>(vehicle)});
}

void KillSeated(const TarnwickOnline::VehicleSeats& seats, Hit burst) {
    burst.countedBy = Hit::Device::This;
    ViewController* view = ViewController::Instance();
    for (const auto& seat : seats._seats) {
        if (seat.ActorNr < 0) continue;
        CustomGameplayTools::InvokeActionForAllGameTypes(&ViewController::ActivateCharacterForSpecificClient, view,
                                                         {seat.ActorNr}, Target::All);
        for (NetPlayer* player : FindComponents<NetPlayer>(true)) {
            const auto* avatar = player->GetComponent<NetworkView>();
            if (avatar && avatar->Owner() == seat.ActorNr) player->TakeHit(burst);
        }
    }
}

}  // namespace game
