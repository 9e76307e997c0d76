#include "player/SeatOfPlayer.h"

#include "core/CustomGameplayTools.h"
#include "engine/net/NetworkView.h"
#include "online/session/NetCore.h"
#include "online/session/NetPlayer.h"
#include "online/vehicles/VehicleSeats.h"

namespace game {

using TarnwickOnline::NetCore;

static const NetworkView* Avatar() {
    const NetPlayer* player = NetCore::IsOnline() ? NetPlayer::Instance() : nullptr;
    return player ? player->GetComponent<NetworkView>() : nullptr;
}

int SeatOfPlayer::Id() {
    const NetworkView* avatar = Avatar();
    return avatar ? avatar->Id() : 0;
}

void SeatOfPlayer::Take(TarnwickOnline::VehicleSeats& seats) {
    constexpr int noSkin = -1;
    if (const NetworkView* avatar = Avatar())
        CustomGameplayTools::InvokeActionForAllGameTypes("TakeSeat", &seats, {avatar->Id(), noSkin, avatar->Owner()});
    else
        seats.TakeSeat(0, noSkin, -1);
}

void SeatOfPlayer::Leave(TarnwickOnline::VehicleSeats& seats) {
    if (const NetworkView* avatar = Avatar())
        CustomGameplayTools::InvokeActionForAllGameTypes("LeaveSeat", &seats, {avatar->Id()});
    else
        seats.LeaveSeat(0);
}

}  // namespace game
