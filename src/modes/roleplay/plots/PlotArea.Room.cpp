// The owner of a plot in a room. He is named by properties of the room, which change only if nobody else was faster,
// and which all devices follow.
#include <algorithm>

#include "content/VeltroServer.h"
#include "core/Format.h"
#include "core/GameStatus.h"
#include "engine/base/Coroutine.h"
#include "engine/base/Log.h"
#include "engine/net/RealtimeClient.h"
#include "modes/roleplay/plots/PlotArea.h"
#include "modes/roleplay/plots/PlotAreaSaveManager.h"
#include "modes/roleplay/plots/UserAndPlots.h"
#include "online/lobby/MultiplayerLobbyConstants.h"
#include "online/session/KeptByRoom.h"

namespace game {

using Keys = TarnwickOnline::MultiplayerLobbyConstants;

static const KeptByOwner ownersOfPlots(Keys::PlotAreaOwnerRoomPropertyPrefix,
                                       Keys::PlotAreaOwnerNameRoomPropertyPrefix);

Room* PlotArea::SharedRoom() const {
    const bool isShared = GameStatus::IsOnline() && PlotAreaSaveManager::IsRolePlayMap();
    return isShared && GetSaveIndex() >= 0 ? Realtime().CurrentRoom() : nullptr;
}

std::string PlotArea::OwnerKey() const { return Keys::GetPlotAreaOwnerRoomPropertyKey(GetSaveIndex()); }
std::string PlotArea::OwnerNameKey() const { return Keys::GetPlotAreaOwnerNameRoomPropertyKey(GetSaveIndex()); }

void PlotArea::Start() {
    Room* room = SharedRoom();
    if (!room) return;
    // Marks the plot as free, unless somebody has claimed it already.
    const ValueTable free{{OwnerKey(), ""}, {OwnerNameKey(), ""}};
    if (Realtime().IsHost() && !room->Properties().Has(OwnerKey())) room->SetProperties(free, free);
    SyncOwnerFromRoomProperties();
}

void PlotArea::OnRoomProperties(const ValueTable& changed) {
    if (SharedRoom() && (changed.Has(OwnerKey()) || changed.Has(OwnerNameKey()))) SyncOwnerFromRoomProperties();
}

void PlotArea::SyncOwnerFromRoomProperties() {
    const Room* room = SharedRoom();
    if (!room) return;
    const auto owner = room->Get<std::string>(OwnerKey()), name = room->Get<std::string>(OwnerNameKey());
    if (owner.empty()) {  // keeps the claim: the room may still accept it
        if (IsOwned()) ClearOwner();
        return;
    }
    const std::optional<Claim> asked = std::exchange(claim, {});
    if (!asked || !IsSamePlayerId(owner, asked->playerId)) {
        if (owner != _ownerId || name != _ownerName) SetOwner(owner, name);
    } else if (OwnsAnother(asked->playerId)) {
        // The answer took so long that the player has bought another plot meanwhile.
        ClearOnlineOwnerIfCurrent(asked->playerId);
    } else {
        CompleteBuy(asked->playerId, asked->playerName);
    }
}

void PlotArea::AskRoomFor(Room& room, const std::string& playerId, const std::string& playerName) {
    constexpr double patience = 3;  // seconds
    claim = Claim{playerId, playerName, Time().RealNow() + patience};
    WriteOwner(room, playerId, playerName);
}

void PlotArea::WriteOwner(Room& room, const std::string& playerId, const std::string& playerName) {
    const std::string& name = playerName.empty() ? playerId : playerName;
    room.SetProperties({{OwnerKey(), playerId}, {OwnerNameKey(), name}},
                       {{OwnerKey(), room.Get<std::string>(OwnerKey())}});
    Realtime().SendNow();
}

void PlotArea::ClearOnlineOwnerIfCurrent(const std::string& playerId) {
    Room* room = SharedRoom();
    if (room && IsSamePlayerId(room->Get<std::string>(OwnerKey()), playerId)) WriteOwner(*room, "", "");
}

void PlotArea::PublishOccupiedPlotArea(bool occupied) const {
    if (!SharedRoom()) return;
    UserAndPlots::ChangeOwn(Keys::OccupiedPlotAreasRoomPropertyKey,
                            [occupied, index = GetSaveIndex()](std::vector<int>& plots) {
                                std::erase(plots, index);
                                if (occupied) plots.push_back(index);
                            });
}

// --- Owners who come back ---

bool PlotArea::IsTaken() const {
    const Room* room = SharedRoom();
    const auto owner = room ? room->Get<std::string>(OwnerKey()) : "";
    if (owner.empty() || IsSamePlayerId(owner, GetCurrentPlayerId())) return false;
    // The owner may be this player under the id that he had before he lost his connection. Only the list of occupied
    // plots shows that.
    const int index = GetSaveIndex();
    bool wasMine = false;
    for (const UserAndPlots& each : UserAndPlots::Read(room->Get<Value>(Keys::OccupiedPlotAreasRoomPropertyKey))) {
        if (std::ranges::count(each.occupiedPlots, index) == 0) continue;
        if (each.userId != VeltroServer::ShownId()) return true;
        wasMine = true;
    }
    return !wasMine;
}

Task<bool> PlotArea::RestoreOwner(std::string playerId, std::string playerName) {
    const Ref<PlotArea> self(this);
    bool waited = false;
    // Asks the room repeatedly, as somebody else may be buying the plot at the moment.
    for (double next = 0; SharedRoom(); co_await NextFrame()) {
        if (!self || IsTaken()) co_return false;
        const auto owner = SharedRoom()->Get<std::string>(OwnerKey());
        // Waits while the plot stands in another game of this player, or under his old connection, and then until the
        // host has taken away what stood there.
        if (owner != playerId && std::ranges::any_of(SharedRoom()->Players(),
                                                     [&](const Player* each) { return GetPlayerId(*each) == owner; })) {
            waited = true;
            next = Time().RealNow() + 1;
        }
        if (!waited && IsSamePlayerId(owner, playerId)) break;
        if (Time().RealNow() < next) continue;
        if (waited) co_return false;
        WriteOwner(*SharedRoom(), playerId, playerName);
        next = Time().RealNow() + 1;
    }
    if (!self) co_return false;
    SetOwner(playerId, playerName);
    Log::Info(Format("[PlotArea] Restore owner. plot={0}, owner={1}, currentPlayer={2}, canBuild={3}", _plotId,
                     playerId, GetCurrentPlayerId(), CanBuild(GetCurrentPlayerId())));
    PublishOccupiedPlotArea(true);
    PlotAreaSaveManager::SetCurrentPlot(*this, false);
    co_return true;
}

Task<> PlotArea::StaysFree(double seconds) {
    const Ref<PlotArea> self(this);
    for (double takenAt = Time().RealNow(); self && Time().RealNow() < takenAt + seconds; co_await NextFrame())
        if (IsTaken()) takenAt = Time().RealNow();
}

// --- Players who leave ---

void PlotArea::ReleaseOnlineOwnership() {
    ClearOnlineOwnerIfCurrent(_ownerId);
    PublishOccupiedPlotArea(false);
}

void PlotArea::ReleaseOnlineOwnershipForCurrentPlayer() {
    const std::string player = GetCurrentPlayerId();
    for (const Ref<PlotArea>& plot : *activePlots)
        if (plot && plot->IsOwner(player)) {
            Log::Info(Format("[PlotArea] Release current player plot ownership. plot={0}, owner={1}, player={2}",
                             plot->_plotId, plot->_ownerId, player));
            plot->ReleaseOnlineOwnership();
        }
    Realtime().SendNow();
}

void PlotArea::ReleaseOnlineOwnershipForPlayer(const Player& player) {
    const std::string id = GetPlayerId(player);
    // The player may have left before his plot was built; the lobby has reserved it for him.
    const int kept = player.Get<int>(Keys::RolePlayPlotAreaPlayerPropertyKey, -1);
    for (const Ref<PlotArea>& plot : std::vector(*activePlots)) {
        if (!plot || !(plot->IsOwner(id) || (!plot->IsOwned() && plot->GetSaveIndex() == kept))) continue;
        plot->ClearOwner();
        if (Realtime().IsHost() && plot->SharedRoom()) plot->FreeInRoom(id);
    }
    Realtime().SendNow();
}

void PlotArea::ReleaseOnlineOwnershipOfLeavers() {
    for (const Ref<PlotArea>& plot : *activePlots) {
        const Room* room = Realtime().IsHost() && plot ? plot->SharedRoom() : nullptr;
        const auto owner = room ? room->Get<std::string>(plot->OwnerKey()) : "";
        if (!owner.empty() &&
            !std::ranges::count(room->Players(), owner, [](auto* each) { return GetPlayerId(*each); }))
            plot->FreeInRoom(owner);
    }
}

void PlotArea::FreeInRoom(const std::string& leaver) {
    ClearOnlineOwnerIfCurrent(leaver);
    UserAndPlots::Change(Keys::OccupiedPlotAreasRoomPropertyKey, [index = GetSaveIndex()](UserAndPlots::List& all) {
        for (UserAndPlots& each : all) std::erase(each.occupiedPlots, index);
    });
}

}  // namespace game
