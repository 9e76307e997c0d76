#include "player/SeatOfPlayer.h"

#include "core/CustomGameplayTools.h"
#include "economy/skins/SkinsSelectionConfig.h"
#include "engine/net/NetworkView.h"
#include "online/session/NetPlayer.h"
#include "player/LocalPlayer.h"
#include "vehicles/VehicleSeats.h"

namespace game {

// The view of the player's avatar in a room; null offline.
static const NetworkView* Avatar() {
    LocalPlayer* player = LocalPlayer::Instance();
    return player ? ViewOf(player->TargetTransform().gameObject) : nullptr;
}

int SeatOfPlayer::Id() {
    const LocalPlayer* player = LocalPlayer::Instance();
    return player ? player->ViewId() : 0;
}

static int Skin() {
    if (const RolesConfig::Role* role = NetPlayer::OwnRole()) return role->skinId;
    const auto saved = SavedSkinsPreset::LoadAll();
    return saved ? SavedSkinsPreset::Find(*saved, SkinsSelectionConfig::SkinCategoryTypes::Skins).value_or(0) : 0;
}

void SeatOfPlayer::Take(TarnwickOnline::VehicleSeats& seats) {
    if (const NetworkView* avatar = Avatar())
        CustomGameplayTools::InvokeActionForAllGameTypes(&TarnwickOnline::VehicleSeats::TakeOwnSeat, &seats,
                                                         {avatar->Id(), Skin(), avatar->Owner()},
                                                         Target::All.Buffered().ViaServer());
    else
        seats.TakeSeat(0, Skin(), -1);
}

void SeatOfPlayer::Leave(TarnwickOnline::VehicleSeats& seats) {
    if (const NetworkView* avatar = Avatar())
        CustomGameplayTools::InvokeActionForAllGameTypes(&TarnwickOnline::VehicleSeats::LeaveOwnSeat, &seats,
                                                         {avatar->Id()}, Target::All.Buffered().ViaServer());
    else
        seats.LeaveSeat(0);
}

}  // namespace game
