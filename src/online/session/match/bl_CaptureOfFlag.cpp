#include "online/session/match/bl_CaptureOfFlag.h"

#include "engine/base/Log.h"
#include "engine/net/RealtimeClient.h"
#include "online/session/PropertiesKeys.h"
#include "online/session/bl_Extensions.h"
#include "online/session/bl_GameManager.h"
#include "online/session/bl_RealtimeNetwork.h"

namespace game::TarnwickOnline {

using FlagState = bl_FlagPoint::FlagState;

// Listens from the beginning, as a newcomer is told of the flags before anything starts.
void bl_CaptureOfFlag::Wake() {
    if (GetGameMode() == Mode())
        Realtime().Receive(PropertiesKeys::CaptureOfFlagMode, Caller::Anybody, *this,
                           &bl_CaptureOfFlag::OnNetworkMessage);
}

void bl_CaptureOfFlag::Initialize() {
    TeamScoredMode::Initialize();
    if (Content) Content->SetActive(IsPlayed());
}

void bl_CaptureOfFlag::OnPlayed() {
    TeamScoredMode::OnPlayed();
    const GameModeSettings* settings = bl_Extensions::GetModeInfo(Mode());
    if (const auto match = bl_GameManager::Instance())
        match->WaitForPlayers(settings ? settings->RequiredPlayersToStart : 1);
}

void bl_CaptureOfFlag::LateUpdate() {
    if (!IsPlayed()) return;
    for (bl_FlagPoint* flag : {Team1Flag.Get(), Team2Flag.Get()})
        if (flag) flag->HandleFlagCapture();
}

// --- Messages between devices ---

// Messages about a flag count only from its carrier and from the host.
void bl_CaptureOfFlag::OnNetworkMessage(const RoomEvent& event) {
    const Room* room = Realtime().CurrentRoom();
    Player* sender = room ? room->Find(event.sender) : nullptr;
    const auto data = event.data.To<ValueTable>();
    if (!sender || !data) return;
    const Team team = data->Get("team", Team::None);
    bl_FlagPoint* flag = team == Team::Team1 || team == Team::Team2 ? GetFlag(team) : nullptr;
    const int command = data->Get("cmd", -1);
    switch (Command(command)) {
        case Command::StateChanged:
            if (flag) OnStateChanged(*flag, *data, *sender);
            return;
        case Command::Dropped:
            if (flag && data->Has("pos") && (flag->IsCarriedBy(event.sender) || sender->IsHost()))
                flag->DropFlag(data->Get("pos", flag->transform.Position()));
            return;
        case Command::Returned:
            if (flag && sender->IsHost()) flag->SetFlagToOrigin();
            return;
        case Command::FullState:
            if (sender->IsHost()) TakeFullState(*data);
            return;
    }
    Log::Warning("Not defined command: " + std::to_string(command));
}

void bl_CaptureOfFlag::OnStateChanged(bl_FlagPoint& flag, const ValueTable& data, Player& sender) {
    switch (data.Get("state", FlagState::Dropped)) {
        case FlagState::InHome:
            if (sender.IsHost()) flag.Recover(sender);
            return;
        case FlagState::PickUp: return flag.OnPickup(sender, data.Get<int>("viewID"));
        case FlagState::Captured:
            if (flag.IsCarriedBy(sender.Number())) flag.OnCapture(sender);
            return;
        case FlagState::Dropped: return;
    }
}

// --- Players come and leave ---

void bl_CaptureOfFlag::OnOtherPlayerEnter(Player& newcomer) {
    if (!Realtime().IsHost() || !Team1Flag || !Team2Flag) return;
    ValueTable all{{"cmd", Command::FullState}, {"f1s", Team1Flag->State()}, {"f2s", Team2Flag->State()}};
    if (Team1Flag->Carrier()) all.Set("f1ca", Team1Flag->Carrier());
    if (Team2Flag->Carrier()) all.Set("f2ca", Team2Flag->Carrier());
    const auto tell = [&](const ValueTable& data) {
        bl_RealtimeNetwork::SendDataOverNetworkToPlayer(PropertiesKeys::CaptureOfFlagMode, data, newcomer);
    };
    tell(all);
    for (const bl_FlagPoint* flag : {Team1Flag.Get(), Team2Flag.Get()})
        if (flag->State() == FlagState::Dropped)
            tell({{"cmd", Command::Dropped}, {"team", flag->flagTeam}, {"pos", flag->transform.Position()}});
}

void bl_CaptureOfFlag::TakeFullState(const ValueTable& data) {
    for (const auto& [flag, state, carrier] :
         {std::tuple(Team1Flag.Get(), "f1s", "f1ca"), std::tuple(Team2Flag.Get(), "f2s", "f2ca")}) {
        if (!flag) continue;
        if (data.Get(state, FlagState::InHome) == FlagState::PickUp) flag->SetFlagToCarrier(data.Get<int>(carrier));
    }
}

void bl_CaptureOfFlag::OnHostSwitched(Player& host) {
    if (!host.IsMe()) return;
    for (bl_FlagPoint* flag : {Team1Flag.Get(), Team2Flag.Get()})
        if (flag) flag->CountAgain();
}

}  // namespace game::TarnwickOnline
