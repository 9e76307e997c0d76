#include "modes/roleplay/MultiplayerLobbyRolePlay.h"

#include <algorithm>
#include <cctype>
#include <charconv>
#include <cstdio>
#include <map>
#include <memory>

#include "content/VeltroServer.h"
#include "core/Format.h"
#include "core/Trimmed.h"
#include "engine/base/Clock.h"
#include "engine/base/Coroutine.h"
#include "engine/base/Log.h"
#include "engine/net/RealtimeClient.h"
#include "modes/roleplay/plots/PlotArea.h"
#include "modes/roleplay/plots/PlotSaveQueue.h"
#include "modes/roleplay/plots/UserAndPlots.h"
#include "online/lobby/MultiplayerLobbyConstants.h"
#include "online/lobby/MultiplayerLobbyManager.h"
#include "online/lobby/MultiplayerRoomPlayerLimits.h"
#include "online/session/NetCore.h"

namespace game::TarnwickOnline {

using Keys = MultiplayerLobbyConstants;

namespace {

constexpr double mostServerSeconds = 10;
// Enough for two requests to the maker's servers, and for the messages between the players.
constexpr double mostReportSeconds = 22;

struct PlotDataResponse {
    int plot = -1;

    RECORD_FIELDS(plot)
};

// Returns what the maker's servers answer about this player; empty if they do not answer in time.
Task<std::string> AskServer(void (*ask)(VeltroServer::Callback), const char* what) {
    const auto answer = std::make_shared<std::optional<std::string>>();
    ask([answer](std::optional<std::string> text) { *answer = text.value_or(""); });
    for (const double until = Time().RealNow() + mostServerSeconds; !*answer; co_await NextFrame()) {
        if (Time().RealNow() < until) continue;
        Log::Warning(Format("Roleplay {0} request timed out. Continuing without.", what));
        co_return "";
    }
    co_return **answer;
}

int NumberOf(const Player& player, const char* key) { return player.Get<int>(key, -1); }

}  // namespace

void MultiplayerLobbyRolePlay::Wake() {
    Realtime().Receive(Keys::RequestRolePlayPlotAreaEventCode, Caller::Host, *this,
                       &MultiplayerLobbyRolePlay::OnAskedForPlotArea);
    Realtime().Receive(Keys::KickRolePlayPlotAreaConflictEventCode, Caller::Host, *this,
                       &MultiplayerLobbyRolePlay::OnPlotAreaConflict);
}

bool MultiplayerLobbyRolePlay::IsRolePlayMap(std::string_view mapId) {
    return MultiplayerRoomPlayerLimits::IsRolePlayRoom(GameMode::KelvaryMod, mapId);
}

// --- What the player on this device owns ---

Routine MultiplayerLobbyRolePlay::EnsureRolePlayPlayerPropertiesLoaded() {
    if (_rolePlayPlayerPropertiesLoaded) co_return;
    const std::string houses = co_await AskServer(VeltroServer::GetPlayersPropertiesAll, "player properties");
    _cachedRolePlayPlayerProperties = DeserializeRolePlayPlayerProperties(houses);
    const std::string plot = co_await AskServer([](auto done) { PlotSaves().Load(std::move(done)); }, "plot area");
    _cachedRolePlayPlotArea = DeserializeRolePlayPlotArea(plot);
    _rolePlayPlayerPropertiesLoaded = true;
}

// The servers send the houses as an object with plots as its keys, {"3": "7"}, or as a list of records.
std::vector<PlayersPropertie> MultiplayerLobbyRolePlay::DeserializeRolePlayPlayerProperties(const std::string& json) {
    std::string problem;
    std::vector<PlayersPropertie> houses;
    if (Trimmed(json).starts_with('[')) {
        houses = GeneralJson::Read<std::vector<PlayersPropertie>>(json, &problem).value_or(houses);
    } else if (const auto byPlot = GeneralJson::Read<std::map<std::string, int>>(json, &problem)) {
        for (const auto& [plot, house] : *byPlot) {
            int number = 0;
            const char* const end = plot.data() + plot.size();
            if (std::from_chars(plot.data(), end, number).ptr == end)
                houses.push_back({number, house});
            else
                problem = plot + " is no plot";
        }
    }
    if (!problem.empty()) Log::Warning("Roleplay player properties parse failed: " + problem);
    return houses;
}

int MultiplayerLobbyRolePlay::DeserializeRolePlayPlotArea(const std::string& json) {
    if (Trimmed(json) == "[]") return -1;  // the player owns no plot
    std::string problem;
    const auto answer = GeneralJson::Read<PlotDataResponse>(json, &problem);
    if (!problem.empty()) Log::Warning("Roleplay plot area parse failed: " + problem);
    return answer ? answer->plot : -1;
}

std::vector<int> MultiplayerLobbyRolePlay::GetCachedRolePlayPlotIds() const {
    std::vector<int> plots;
    for (const PlayersPropertie& house : _cachedRolePlayPlayerProperties)
        if (std::ranges::count(plots, house.plotId) == 0) plots.push_back(house.plotId);
    return plots;
}

Routine MultiplayerLobbyRolePlay::PrepareRolePlayPlayerProperties(std::string targetMapId, int plotAreaReportId) {
    if (!IsRolePlayMap(targetMapId)) co_return;
    co_await EnsureRolePlayPlayerPropertiesLoaded();
    if (!Realtime().InRoom()) co_return;
    ValueTable own{{Keys::RolePlayPlayerPropertiesKey, GeneralJson::Write(_cachedRolePlayPlayerProperties)},
                   {Keys::RolePlayPlotAreaPlayerPropertyKey, _cachedRolePlayPlotArea}};
    if (plotAreaReportId >= 0) own.Set(Keys::RolePlayPlotAreaReportIdPlayerPropertyKey, plotAreaReportId);
    Realtime().Me().SetProperties(own);
    if (plotAreaReportId >= 0) co_return;  // the host may still send the player away because of his plot
    const auto publish = [](const char* key, std::vector<int> owned) {
        UserAndPlots::ChangeOwn(key, [owned = std::move(owned)](std::vector<int>& plots) { plots = owned; });
    };
    publish(Keys::OccupiedPlotsRoomPropertyKey, GetCachedRolePlayPlotIds());
    // A friend who joins a running match may own the same plot as somebody there.
    const bool hasPlot =
        _cachedRolePlayPlotArea >= 0 && !HasConflict(targetMapId, Realtime().CurrentRoom()->Properties());
    publish(Keys::OccupiedPlotAreasRoomPropertyKey,
            hasPlot ? std::vector{_cachedRolePlayPlotArea} : std::vector<int>());
}

bool MultiplayerLobbyRolePlay::HasConflict(const std::string& mapId, const ValueTable& roomProperties) const {
    const int area = _cachedRolePlayPlotArea;
    if (area < 0 || !IsRolePlayMap(mapId)) return false;
    const std::string me = VeltroServer::ShownId();
    bool isMine = false;
    for (const UserAndPlots& each :
         UserAndPlots::Read(roomProperties.Get<Value>(Keys::OccupiedPlotAreasRoomPropertyKey))) {
        if (std::ranges::count(each.occupiedPlots, area) == 0) continue;
        if (each.userId != me) return true;
        isMine = true;
    }
    const auto owner = roomProperties.Get<std::string>(Keys::GetPlotAreaOwnerRoomPropertyKey(area));
    return !isMine && !owner.empty() && owner != PlotArea::GetCurrentPlayerId();
}

std::string MultiplayerLobbyRolePlay::OwnerRoomName(const std::string& mapId) const {
    if (_cachedRolePlayPlotArea < 0 || !IsRolePlayMap(mapId)) return {};
    return SanitizeRoomNamePart(mapId) + "_RP_Owner_" + BuildStableRoomHash(VeltroServer::ShownId());
}

std::string MultiplayerLobbyRolePlay::SanitizeRoomNamePart(std::string value) {
    if (IsBlank(value)) return "Map";
    for (char& sign : value)
        if (!std::isalnum(uint8_t(sign))) sign = '_';
    return value;
}

std::string MultiplayerLobbyRolePlay::BuildStableRoomHash(std::string_view id) {
    uint64_t hash = 0xcbf29ce484222325;
    for (const char sign : id) hash = (hash ^ uint8_t(sign)) * 0x100000001b3;
    char digits[17];
    std::snprintf(digits, sizeof digits, "%016llx", static_cast<unsigned long long>(hash));
    return digits;
}

// --- Before a match ---

void MultiplayerLobbyRolePlay::OnAskedForPlotArea(const RoomEvent& event) {
    std::string map = event.data.To<std::string>().value_or("");
    int request = -1;
    if (const auto* list = event.data.If<ValueList>(); list && list->size() >= 2) {
        request = (*list)[0].To<int>().value_or(-1);
        map = (*list)[1].To<std::string>().value_or("");
    }
    StartRoutine(PrepareRolePlayPlayerProperties(std::move(map), request));
}

void MultiplayerLobbyRolePlay::OnPlotAreaConflict(const RoomEvent&) {
    if (auto* lobby = MultiplayerLobbyManager::Instance()) lobby->LeaveRoomBecause(RolePlayPlotConflictPopupMessage);
}

Routine MultiplayerLobbyRolePlay::TryStartRolePlayGameAfterPlotAreaValidation(std::string mapId) {
    if (std::exchange(_rolePlayStartValidationInProgress, true)) co_return;
    const int request = ++_rolePlayPlotAreaValidationRequestId;
    Realtime().RaiseEvent(Keys::RequestRolePlayPlotAreaEventCode, ValueList{request, mapId});
    co_await PrepareRolePlayPlayerProperties(mapId, request);
    const double until = Time().RealNow() + mostReportSeconds;
    const auto isWanted = [&] { return Realtime().IsHost() && NetCore::LastSelectedRoom().MapName == mapId; };
    const auto isOver = [&] {
        return !isWanted() || Time().RealNow() > until || HaveAllPlayersReportedRolePlayPlotAreas(request);
    };
    co_await Until(isOver);
    _rolePlayStartValidationInProgress = false;
    auto* lobby = MultiplayerLobbyManager::Instance();
    if (!isWanted() || !lobby) co_return;
    if (!HaveAllPlayersReportedRolePlayPlotAreas(request)) {
        Log::Warning("Multiplayer lobby RP start blocked: not all players reported plot areas.");
        lobby->BlockStart("Not everybody's plot could be looked up.\nTry again!");
        co_return;
    }
    const std::vector<int> leaving = GetRolePlayPlotAreaConflictPlayers();
    if (leaving.empty()) {
        if (lobby->AreAllPlayersReady()) lobby->StartMultiplayerGame(mapId);
        co_return;
    }
    // Once these players have left, the others are still ready, and the start is tried again.
    Log::Warning(
        Format("Multiplayer lobby RP start delayed: kicked {0} player(s) with duplicate plot areas.", leaving.size()));
    Realtime().RaiseEvent(Keys::KickRolePlayPlotAreaConflictEventCode, "Duplicate RP plot area in private room.",
                          Target(leaving));
    for (const int number : leaving) Realtime().CurrentRoom()->Remove(*Realtime().CurrentRoom()->Find(number));
}

bool MultiplayerLobbyRolePlay::HaveAllPlayersReportedRolePlayPlotAreas(int requestId) const {
    return std::ranges::all_of(Realtime().CurrentRoom()->Players(), [&](const Player* player) {
        return NumberOf(*player, Keys::RolePlayPlotAreaReportIdPlayerPropertyKey) == requestId;
    });
}

// Of the players with the same plot the host may stay, or else the one who joined first.
std::vector<int> MultiplayerLobbyRolePlay::GetRolePlayPlotAreaConflictPlayers() const {
    std::vector<int> taken{NumberOf(Realtime().Me(), Keys::RolePlayPlotAreaPlayerPropertyKey)}, leaving;
    for (const Player* player : Realtime().CurrentRoom()->Players()) {
        const int area = NumberOf(*player, Keys::RolePlayPlotAreaPlayerPropertyKey);
        if (player->IsMe() || area < 0) continue;
        if (std::ranges::count(taken, area) > 0)
            leaving.push_back(player->Number());
        else
            taken.push_back(area);
    }
    return leaving;
}

}  // namespace game::TarnwickOnline
