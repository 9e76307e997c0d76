// Loads the player's plot and builds up again what stood on it.
#include <algorithm>

#include "catalogue/GameObjectManager.h"
#include "content/ObjectRestorer.h"
#include "content/SaveObject.h"
#include "core/Authority.h"
#include "core/CustomGameplayTools.h"
#include "core/Format.h"
#include "core/GameStatus.h"
#include "core/TellPlayer.h"
#include "core/Trimmed.h"
#include "engine/base/Coroutine.h"
#include "engine/base/EnumNames.h"
#include "engine/base/Log.h"
#include "engine/net/RealtimeClient.h"
#include "modes/roleplay/plots/PlotAreaSaveManager.h"
#include "modes/roleplay/plots/UserAndPlots.h"
#include "online/building/BuildingManager.h"
#include "online/lobby/MultiplayerLobbyConstants.h"
#include "online/lobby/MultiplayerRoomPlayerLimits.h"
#include "online/session/NetCore.h"

namespace game {

using TarnwickOnline::NetCore;

namespace {

struct PlotDataResponse {
    int plot = -1;
    std::string data;

    RECORD_FIELDS(plot, data)
};

AbstractSavedObject RecordOf(const PlotObjectData& saved, GameObjectType type) {
    AbstractSavedObject record;
    record.gameObjectType = type;
    record.Id = saved.loadedBundleId;
    record.position = saved.Position();
    record.rotation = saved.Rotation();
    record.scale = saved.Scale();
    record.fixKinemtic = saved.fixKinematic;
    if (const auto& block = saved.savedBuildingBlock)
        record.savedBuildingBlock = {block->materialName, block->MaterialColor(), block->fixedScale,
                                     block->BlockRotation()};
    return record;
}

// Places a part of the construction kit. Returns false if that fails.
bool BuildConstruction(const PlotObjectData& saved) {
    const auto kit = BrevaltCOnline::BuildingManager::Instance();
    const auto* original = kit ? kit->GetBuildingPartByIdentifier(saved.loadedBundleId) : nullptr;
    return original &&
           kit->PlaceBuildingPart(original, saved.Position(), saved.Rotation().EulerAngles(), saved.Scale());
}

}  // namespace

bool PlotAreaSaveManager::IsRolePlayMap() {
    const auto& room = NetCore::LastSelectedRoom();
    return (!GameStatus::IsOnline() || Realtime().InRoom()) &&
           TarnwickOnline::MultiplayerRoomPlayerLimits::IsRolePlayRoom(room.Mode, room.MapName);
}

std::string PlotAreaSaveManager::GetCurrentRoomKey() {
    const std::string& map = NetCore::LastSelectedRoom().MapName;
    if (!GameStatus::IsOnline()) return "offline:" + map;
    return Realtime().InRoom() ? Realtime().CurrentRoom()->Name() + ":" + map : "";
}

bool PlotAreaSaveManager::HasUnbuiltPlot() const {
    // Until the service has answered, uses the number that the lobby got from it.
    const int stored = _loaded || storedPlot >= 0 || !Realtime().InRoom()
                           ? storedPlot
                           : Realtime().Me().Get<int>(
                                 TarnwickOnline::MultiplayerLobbyConstants::RolePlayPlotAreaPlayerPropertyKey, -1);
    return stored >= 0 && (stored != _currentPlotSaveIndex || !GetCurrentPlayerPlot());
}

void PlotAreaSaveManager::TryStartLoad() {
    if (!IsRolePlayMap() || !GameObjectManager::Instance() || (GameStatus::IsOnline() && !kit)) return;
    _loadRequested = true;
    _loadRoomKey = GetCurrentRoomKey();
    PlotSaves().Load([self = Ref<PlotAreaSaveManager>(this)](const std::optional<std::string>& answer) {
        if (self && self->_loadRoomKey == GetCurrentRoomKey()) self->OnPlotDataLoaded(answer);
    });
}

void PlotAreaSaveManager::FinishLoadAttempt(bool loaded) {
    _loadRequested = false;
    _loaded = loaded;
    if (loaded) {
        failedLoads = 0;
        return;
    }
    constexpr double longestPause = 30;  // seconds
    nextLoad =
        Time().RealNow() + (failedLoads == 0 ? 0 : std::min(double(1 << std::min(failedLoads, 5)), longestPause));
    // Tells the player only after the second failure, as the first may be accidental.
    if (++failedLoads == 2) TellPlayer("Your plot cannot be looked up at the moment. The game will try again.");
}

void PlotAreaSaveManager::OnPlotDataLoaded(const std::optional<std::string>& answer) {
    const auto fail = [&](const std::string& why) {
        Log::Error("[PlotAreaSave] Plot load failed: " + why);
        FinishLoadAttempt(false);
    };
    std::string problem;
    std::optional<PlotDataResponse> response;
    if (answer && Trimmed(*answer) == "[]")
        response.emplace();
    else if (answer)
        response = GeneralJson::Read<PlotDataResponse>(*answer, &problem);
    if (!response) return fail(problem.empty() ? "empty server response" : problem);
    if (response->plot < 0 || response->data.empty()) {
        FinishLoadAttempt(true);
        if (_currentPlotSaveIndex >= 0) SavePlot();  // a plot was bought before the answer came
        return;
    }
    storedPlot = response->plot;
    if (_currentPlotSaveIndex >= 0) {
        savesNothing = true;
        FinishLoadAttempt(true);
        SettlePrice();
        return TellPlayer("You have another plot already. This one is yours only in this room.");
    }
    PlotArea* plot = GetPlot(storedPlot);
    if (!plot) return fail(Format("plot {0} not found", storedPlot));
    auto state = GeneralJson::Read<PlotStateData>(response->data, &problem);
    if (!state) return fail("plot state: " + problem);
    if ((!state->ownerDeviceId.empty() && state->ownerDeviceId != VeltroServer::deviceId()) ||
        (state->plotIndex >= 0 && state->plotIndex != storedPlot))
        return fail("it is another player's, or of another plot");
    Restore(Ref<PlotArea>(plot), std::move(*state));
}

Task<> PlotAreaSaveManager::Restore(Ref<PlotArea> plot, PlotStateData state) {
    const Ref<PlotAreaSaveManager> self(this);
    if (!co_await plot->RestoreOwner(PlotArea::GetCurrentPlayerId(), PlotArea::GetCurrentPlayerName())) {
        if (self && plot && plot->IsTaken()) {
            savesNothing = true;
            FinishLoadAttempt(true);
            TellPlayer("Your plot belongs to somebody else in this room. You get it back a minute after he has left.");
            co_await plot->StaysFree(UserAndPlots::ownerMayComeBack);
        }
        if (!self) co_return;
        // Loads the plot again, as the player may have built on it or sold it in the other game.
        storedPlot = -1;
        _loadRequested = _loaded = savesNothing = false;
        co_return;
    }
    if (!self || !plot) co_return;
    _suppressSpawnSaveDuringRestore = true;
    for (const TrackedPlotObject& entry : std::vector(_spawnedObjects))
        if (StandOf(entry, *plot)) Remove(*entry.object);
    const size_t restored = size_t(co_await RestorePlotObjects(plot, state));
    if (!self || !plot) co_return;
    SetCurrentPlot(*plot, false);  // movements of objects that settle now count as the owner's
    Log::Info(Format("[PlotAreaSave] Restored buildings count: {0}. plot={1}", restored, storedPlot));
    if (restored < state.objects.size()) SaveNothingHere();
    FinishLoadAttempt(true);
    co_await RealSeconds(1);  // lets the objects come to rest
    if (!self || !plot) co_return;
    savedState = GeneralJson::Write(CollectPlotState(*plot));
    _suppressSpawnSaveDuringRestore = false;
    if (size_t(std::ranges::count_if(_spawnedObjects, [](auto& entry) { return entry.kept.has_value(); })) == restored)
        co_return;
    savedState.clear();  // the player has changed something meanwhile
    MarkChanged();
}

void PlotAreaSaveManager::SaveNothingHere() {
    if (!std::exchange(savesNothing, true))
        TellPlayer("Not everything on your plot could be built. What you change in this room is not saved.");
}

// A full room refuses objects that have been built here already, and takes them away again.
void PlotAreaSaveManager::OnRefused(int code, const std::string&) {
    if (_suppressSpawnSaveDuringRestore && code == RealtimeError::TooMuch) SaveNothingHere();
}

Task<int> PlotAreaSaveManager::RestorePlotObjects(Ref<PlotArea> plot, PlotStateData state) {
    const Ref<PlotAreaSaveManager> self(this);
    ObjectRestorer restorer(true);
    int restored = 0;
    // Lower parts are built first, as a part falls only with older ones: see BuildingPhysicsCondition::OnDestroying.
    std::ranges::stable_sort(state.objects, {}, &PlotObjectData::py);
    for (const PlotObjectData& saved : state.objects) {
        const auto type = EnumFromName<GameObjectType>(saved.type);
        if (!type || !plot->IsNear(saved.Position())) {
            Log::Error(Format("[PlotAreaSave] Skip plot object. type={0}, position={1}", saved.type,
                              CustomGameplayTools::ToText(saved.Position())));
            continue;
        }
        const bool made = *type == GameObjectType::None
                              ? BuildConstruction(saved)
                              : co_await restorer.Restore(RecordOf(saved, *type), {}) != nullptr;
        if (!self || !plot) co_return restored;
        restored += made;
    }
    co_await restorer.Finish();
    co_await restorer.LetGo();
    co_return restored;
}

}  // namespace game
