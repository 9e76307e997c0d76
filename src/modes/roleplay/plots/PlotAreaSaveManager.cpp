#include "modes/roleplay/plots/PlotAreaSaveManager.h"

#include <algorithm>

#include "catalogue/GameObjectManager.h"
#include "catalogue/InteractableGravyObject.h"
#include "content/SaveObject.h"
#include "core/Authority.h"
#include "core/Format.h"
#include "core/GameStatus.h"
#include "core/TellPlayer.h"
#include "engine/base/EnumNames.h"
#include "engine/base/Log.h"
#include "engine/net/RealtimeClient.h"
#include "modes/roleplay/UnansweredPrice.h"
#include "modes/roleplay/plots/RPAreaPopup.h"
#include "modes/roleplay/plots/UserAndPlots.h"
#include "online/building/BuildingManager.h"
#include "online/lobby/MultiplayerLobbyConstants.h"
#include "online/session/NetCore.h"
#include "online/session/RealtimeAssetBundleHandler.h"
#include "player/MainUIManager.h"
#include "vehicles/IVehicle.h"
#include "world/BuildingBlock.h"

namespace game {

using TarnwickOnline::NetCore;

namespace {

// Seconds from the last change to the save, and most seconds from the first change to it.
constexpr double InstallSaveDelay = 5, longestDelay = 30;
constexpr double lookInterval = 0.5;
constexpr UnansweredPrice unansweredPrice("UnansweredPlotPrice");
constexpr double settles = 5;  // seconds in which an object comes to rest after its owner has let go of it

// The network view by which the room shares the object: that of its shell if it was downloaded, otherwise its own.
NetworkView* SharedViewOf(const GameObject& object) {
    const auto* shell = object.GetComponentInParent<RealtimeAssetBundleHandler>(true);
    return shell ? &shell->View() : ViewOf(object);
}

// True for objects that the local player has created. Those of others stay theirs, whoever moves them.
bool IsLocalOwnedNetworkObject(const GameObject& object) {
    if (!GameStatus::IsOnline()) return true;
    const NetworkView* view = SharedViewOf(object);
    return view && Realtime().InRoom() && view->Creator() == Realtime().Me().Number();
}

// True if nobody else is in the room: then all changes are made by the local player.
bool IsAlone() { return !Realtime().InRoom() || Realtime().CurrentRoom()->Players().size() == 1; }

// True if the local player carries or drives the object.
bool IsInHisHands(const GameObject& object) {
    const auto* thing = object.GetComponent<InteractableGravyObject>();
    const auto* vehicle = object.GetComponent<IVehicle>();
    return (thing && thing->holded && MovesHere(object)) || (vehicle && vehicle->Active);
}

bool IsManned(const GameObject& object) {
    const auto* vehicle = object.GetComponentInChildren<IVehicle>(true);
    return vehicle && vehicle->IsManned();
}

}  // namespace

// --- Spawned objects ---

PlotAreaSaveManager::TrackedPlotObject* PlotAreaSaveManager::Find(const GameObject& object) {
    const auto found = std::ranges::find_if(_spawnedObjects, [&](auto& entry) { return entry.object == &object; });
    return found == _spawnedObjects.end() ? nullptr : &*found;
}

void PlotAreaSaveManager::RegisterSpawnedObject(GameObject& object, SaveObject& saveObject) {
    PlotAreaSaveManager* manager = Instance();
    // Buses belong to the city, whoever has spawned them.
    if (!manager || manager->Find(object) || saveObject.gameObjectType == GameObjectType::Bus) return;
    manager->_spawnedObjects.push_back({.object = Ref<GameObject>(object),
                                        .saveObject = Ref<SaveObject>(saveObject),
                                        .spawnedType = saveObject.gameObjectType,
                                        .movesUntil = Time().RealNow() + settles});
}

void PlotAreaSaveManager::RegisterSpawnedBlock(BuildingBlock& block) {
    PlotAreaSaveManager* manager = Instance();
    if (!manager) return;
    if (auto* save = block.GetComponent<SaveObject>()) RegisterSpawnedObject(block.gameObject, *save);
    if (TrackedPlotObject* entry = manager->Find(block.gameObject)) {
        entry->buildingBlock = block;
        if (block.gameObjectType != GameObjectType::None) entry->spawnedType = block.gameObjectType;
    }
}

void PlotAreaSaveManager::UnregisterSpawnedObject(const GameObject& object) {
    PlotAreaSaveManager* manager = Instance();
    if (!manager) return;
    std::erase_if(manager->_spawnedObjects, [&](const TrackedPlotObject& entry) {
        if (entry.object && entry.object != &object) return false;
        manager->Forget(entry);
        return true;
    });
}

void PlotAreaSaveManager::Forget(const TrackedPlotObject& entry) {
    if (!entry.kept) return;
    MarkChanged();
    if (entry.isRemoved || IsAlone()) return;
    destroyedByOthers.push_back(*entry.kept);
    if (destroyedByOthers.back().lostAt == 0) destroyedByOthers.back().lostAt = Time().RealNow();
}

void PlotAreaSaveManager::MovedByPlayer(const GameObject& object) {
    PlotAreaSaveManager* manager = Instance();
    if (TrackedPlotObject* entry = manager ? manager->Find(object) : nullptr)
        entry->movesUntil = Time().RealNow() + settles;
}

void PlotAreaSaveManager::RemovedByPlayer(const GameObject& object) {
    PlotAreaSaveManager* manager = Instance();
    if (!manager) return;
    for (TrackedPlotObject& entry : manager->_spawnedObjects)
        if (entry.object && object.GetTransform().IsChildOf(entry.object->GetTransform())) entry.isRemoved = true;
}

bool PlotAreaSaveManager::IsOfHouse(const BrevaltCOnline::BuildingPart& part) {
    PlotAreaSaveManager* manager = Instance();
    const auto isNear = [&](const Ref<PlotArea>& plot) { return plot && plot->IsNear(part.transform.Position()); };
    return manager && std::ranges::any_of(manager->_plots, isNear) && manager->Find(part.gameObject);
}

// True if the part stands on a plot, or belongs to the owner's house where it reaches across the border.
bool PlotAreaSaveManager::IsBuiltForPlot(const BrevaltCOnline::BuildingPart& part) const {
    const Vector3 place = part.transform.Position();
    if (PlotArea::IsInsideAnyPlot(place)) return true;
    const NetworkView* view = ViewOf(part.gameObject);
    const Player* builder = view && Realtime().InRoom() ? Realtime().CurrentRoom()->Find(view->Creator()) : nullptr;
    return builder && std::ranges::any_of(_plots, [&](const Ref<PlotArea>& plot) {
               return plot && plot->IsOwner(PlotArea::GetPlayerId(*builder)) && plot->IsNear(place);
           });
}

// Tracks a part of the construction kit, which has no type in the catalogue. Parts away from the plots are ignored.
void PlotAreaSaveManager::RegisterConstruction(BrevaltCOnline::BuildingPart& part) {
    PlotAreaSaveManager* manager = Instance();
    if (!manager || !manager->IsBuiltForPlot(part) || manager->Find(part.gameObject)) return;
    manager->_spawnedObjects.push_back({.object = Ref<GameObject>(part.gameObject),
                                        .spawnedLoadedBundleId = part.m_GeneralSettings.m_Identifier,
                                        .construction = Ref<BrevaltCOnline::BuildingPart>(part),
                                        .movesUntil = Time().RealNow() + settles});
}

void PlotAreaSaveManager::SetSpawnedObjectStableData(const GameObject& object, GameObjectType type,
                                                     std::string bundleId) {
    PlotAreaSaveManager* manager = Instance();
    TrackedPlotObject* entry = manager ? manager->Find(object) : nullptr;
    if (!entry) return;
    entry->spawnedType = type;
    entry->spawnedLoadedBundleId = std::move(bundleId);
}

// --- Component ---

void PlotAreaSaveManager::AwakeSingleton() { PlotSaves().OnAnswer.Add(*this, &PlotAreaSaveManager::OnSaved); }

void PlotAreaSaveManager::Start() {
    unansweredPrice.GiveBack();  // the game ended before the service answered
    for (SaveObject* save : FindComponents<SaveObject>()) RegisterSpawnedObject(save->gameObject, *save);
    for (BuildingBlock* block : FindComponents<BuildingBlock>()) RegisterSpawnedBlock(*block);
    StartRoutine(UserAndPlots::KeepOwn(
        TarnwickOnline::MultiplayerLobbyConstants::OccupiedPlotAreasRoomPropertyKey,
        [this] { return GetCurrentPlayerPlot() ? std::vector{_currentPlotSaveIndex} : std::vector<int>(); }));
}

// Looks for the play screen and the construction kit, which may be created later than the map.
void PlotAreaSaveManager::LookForPlayLayer() {
    const auto hud = RPAreaPopup::Instance() ? nullptr : MainUIManager::Instance();
    if (hud && hud->mainPlayScreen) RPAreaPopup::Build(*hud->mainPlayScreen);
    if (kit) return;
    kit = BrevaltCOnline::BuildingManager::Instance();
    if (!kit) return;
    for (const auto& part : kit->RegisteredBuildingParts())
        if (part && part->State() == BrevaltCOnline::BuildingPart::StateType::PLACED) RegisterConstruction(*part);
}

void PlotAreaSaveManager::Update() {
    const double now = Time().RealNow();
    if (!_loaded && !_loadRequested && now >= nextLoad) TryStartLoad();
    if (now >= nextLook) {
        nextLook = now + lookInterval;
        LookForPlayLayer();
        LookForChanges();
        RemoveThingsOfLeavers();
    }
    if (_installSaveTime > 0 && now >= _installSaveTime) SavePlot();
}

// Saves now, while everything on the plot still exists.
void PlotAreaSaveManager::OnSceneClosing() {
    SavePlot();
    SettlePrice();
    if (!GameStatus::IsOnline() || !Realtime().InRoom()) return;
    for (const TrackedPlotObject& entry : std::vector(_spawnedObjects))
        if (entry.object && IsLocalOwnedNetworkObject(*entry.object))
            Realtime().DestroyForAll(SharedViewOf(*entry.object)->gameObject);
}

void PlotAreaSaveManager::OnApplicationFocus(bool focused) {
    if (!focused) SavePlot();
}

void PlotAreaSaveManager::OnApplicationQuit() {
    NetCore* session = GameStatus::IsOnline() ? NetCore::Instance() : nullptr;
    session ? session->RequestDisconnect() : SavePlot();  // RequestDisconnect() saves first
    SettlePrice();
}

// --- Detecting changes ---

bool PlotAreaSaveManager::TrackedPlotObject::Stand::IsLike(const Stand& other) const {
    constexpr float near = 0.05f, turned = 3, resized = 0.01f;  // metres, degrees, relative change of size
    return Vector3::Distance(position, other.position) < near && Quaternion::Angle(rotation, other.rotation) < turned &&
           Vector3::Distance(scale, other.scale) < resized * scale.Length();
}

std::optional<PlotAreaSaveManager::TrackedPlotObject::Stand> PlotAreaSaveManager::StandOf(
    const TrackedPlotObject& entry, const PlotArea& plot) const {
    if (!entry.object || (entry.spawnedType == GameObjectType::None && !entry.construction)) return {};
    if (GameObjectManager::IsActorPrefab(*entry.object)) return {};  // characters aren't saved with a plot
    const auto* thing = entry.object->GetComponent<InteractableGravyObject>();
    const auto* part = entry.object->GetComponent<BuildingComponent>();
    if ((thing && thing->holded) || (part && !part->buildingInstalled)) return entry.seen;
    const Transform& place = entry.object->GetTransform();
    const bool isOfHouse = entry.construction || part;
    const bool isThere = isOfHouse ? plot.IsNear(place.Position()) : plot.ContainsPosition(place.Position());
    if (!isThere || !IsLocalOwnedNetworkObject(*entry.object)) return {};
    return TrackedPlotObject::Stand{place.Position(), place.Rotation(), place.LocalScale()};
}

void PlotAreaSaveManager::LookForChanges() {
    const PlotArea* plot = GetCurrentPlayerPlot();
    if (!plot || !plot->HasBuildArea()) return;
    const double now = Time().RealNow();
    bool changed = false;
    for (TrackedPlotObject& entry : _spawnedObjects) {
        if (!entry.object) continue;
        if (IsInHisHands(*entry.object)) entry.movesUntil = now + settles;
        const auto stand = StandOf(entry, *plot);
        if (stand.has_value() == entry.seen.has_value() && (!stand || stand->IsLike(*entry.seen))) continue;
        entry.seen = stand;
        if (now < entry.movesUntil) {
            entry.kept = stand ? std::optional(KeptAs(entry)) : std::nullopt;
            changed = true;
        } else if (entry.kept && entry.kept->lostAt == 0) {
            entry.kept->lostAt = now;
        }
    }
    for (const TrackedPlotObject& entry : _spawnedObjects)
        if (!entry.object) Forget(entry);
    std::erase_if(_spawnedObjects, [](const TrackedPlotObject& entry) { return !entry.object; });
    if (changed) MarkChanged();
}

void PlotAreaSaveManager::MarkChanged() {
    if (_suppressSpawnSaveDuringRestore || _currentPlotSaveIndex < 0) return;
    const double now = Time().RealNow();
    if (_installSaveTime == 0) firstChange = now;
    _installSaveTime = std::min(now + InstallSaveDelay, firstChange + longestDelay);
}

// --- Saving ---

PlotArea* PlotAreaSaveManager::GetPlot(int saveIndex) const {
    const auto found = std::ranges::find_if(
        _plots, [&](const Ref<PlotArea>& plot) { return plot && plot->GetSaveIndex() == saveIndex; });
    return found == _plots.end() ? nullptr : found->Get();
}

PlotArea* PlotAreaSaveManager::GetCurrentPlayerPlot() const {
    PlotArea* plot = _currentPlotSaveIndex < 0 ? nullptr : GetPlot(_currentPlotSaveIndex);
    return plot && plot->IsOwner(PlotArea::GetCurrentPlayerId()) ? plot : nullptr;
}

void PlotAreaSaveManager::SetCurrentPlot(PlotArea& plot, bool markChanged) {
    PlotAreaSaveManager* manager = Instance();
    if (!manager || plot.GetSaveIndex() < 0) return;
    manager->_currentPlotSaveIndex = plot.GetSaveIndex();
    for (TrackedPlotObject& entry : manager->_spawnedObjects) entry.movesUntil = Time().RealNow() + settles;
    if (markChanged) manager->MarkChanged();
}

Storing PlotAreaSaveManager::NotePrice(int price) {
    const PlotAreaSaveManager* manager = Instance();
    return manager && !manager->_loaded ? unansweredPrice.Note(price) : Storing::Done;
}

void PlotAreaSaveManager::SaveCurrentPlot() {
    if (PlotAreaSaveManager* manager = Instance()) manager->SavePlot();
}

void PlotAreaSaveManager::SaveCurrentPlotBeforeExitToMenu() {
    PlotAreaSaveManager* manager = Instance();
    if (!manager) return Log::Info("[PlotAreaSave] Exit to menu save skipped: manager is missing.");
    Log::Info("[PlotAreaSave] Exit to menu save requested.");
    manager->SavePlot();
}

void PlotAreaSaveManager::SaveNoPlot() {
    PlotAreaSaveManager* manager = Instance();
    if (!manager) return;
    const int sold = std::exchange(manager->_currentPlotSaveIndex, -1);
    manager->savedState.clear();
    manager->_installSaveTime = 0;
    unansweredPrice.Forget();
    for (TrackedPlotObject& entry : manager->_spawnedObjects) {
        entry.seen.reset();
        entry.kept.reset();
    }
    manager->destroyedByOthers.clear();
    if (!manager->_loaded || manager->storedPlot != sold) return;  // the service doesn't know about this plot
    manager->storedPlot = -1;
    manager->savesNothing = false;
    Log::Info("[PlotAreaSave] Start saving no plot.");
    PlotSaves().QueuePlotSave({-1, "", 0, GetCurrentRoomKey()});
}

bool PlotAreaSaveManager::CanSave() const {
    return _loaded && !_suppressSpawnSaveDuringRestore && !savesNothing && !_loadRoomKey.empty() &&
           _loadRoomKey == GetCurrentRoomKey();
}

void PlotAreaSaveManager::SavePlot() {
    _installSaveTime = 0;
    const PlotArea* plot = CanSave() ? GetCurrentPlayerPlot() : nullptr;
    if (!plot || !plot->HasBuildArea()) return;
    const PlotStateData state = CollectPlotState(*plot);
    _installSaveTime = 0;  // again, since CollectPlotState() may have marked changes that this save contains
    storedPlot = state.plotIndex;
    std::string json = GeneralJson::Write(state);
    if (json == savedState) return;
    if (PlotSaves().QueuePlotSave({state.plotIndex, json, int(state.objects.size()), state.roomKey}))
        savedState = std::move(json);
    else
        MarkChanged();  // tries again later
}

PlotStateData PlotAreaSaveManager::CollectPlotState(const PlotArea& plot) {
    LookForChanges();
    PlotStateData state{1, GetCurrentRoomKey(), plot.GetSaveIndex(), VeltroServer::deviceId(), {}};
    for (TrackedPlotObject& entry : _spawnedObjects) {
        if (!entry.kept) continue;
        const bool isReplaced = entry.kept->lostAt != 0 && IsFilledAgain(*entry.kept);
        if (isReplaced && !entry.seen) continue;
        // The object may have been painted, or pushed aside to where it stands now.
        if (isReplaced || entry.kept->lostAt == 0) entry.kept->data = DataOf(entry);
        state.objects.push_back(entry.kept->data);
    }
    for (const Kept& kept : destroyedByOthers)
        if (!IsFilledAgain(kept)) state.objects.push_back(kept.data);
    return state;
}

PlotObjectData PlotAreaSaveManager::DataOf(const TrackedPlotObject& entry) {
    const auto& [position, rotation, scale] = *entry.seen;
    PlotObjectData data;
    data.type = NameOf(entry.spawnedType);
    data.loadedBundleId = entry.spawnedLoadedBundleId;
    std::tie(data.px, data.py, data.pz) = std::tie(position.x, position.y, position.z);
    std::tie(data.rx, data.ry, data.rz, data.rw) = std::tie(rotation.x, rotation.y, rotation.z, rotation.w);
    std::tie(data.sx, data.sy, data.sz) = std::tie(scale.x, scale.y, scale.z);
    const auto* thing = entry.object->GetComponent<InteractableGravyObject>();
    data.fixKinematic = thing && thing->IsFrozen() && !entry.object->GetComponent<BuildingComponent>();
    const BuildingBlock* block = entry.buildingBlock.Get();
    if (block && block->blockMesh && !block->blockMesh->materials.empty()) {
        const Material& paint = *block->blockMesh->materials.front();
        data.savedBuildingBlock = {paint.name,        paint.color.r, paint.color.g, paint.color.b, paint.color.a,
                                   block->fixedScale, rotation.x,    rotation.y,    rotation.z,    rotation.w};
    }
    return data;
}

PlotAreaSaveManager::Kept PlotAreaSaveManager::KeptAs(const TrackedPlotObject& entry) {
    Kept kept{.data = DataOf(entry), .space = {entry.seen->position, {}}, .placedAt = Time().RealNow()};
    for (const Collider* part : entry.object->GetComponentsInChildren<Collider>())
        if (!part->IsTrigger()) kept.space.Encapsulate(part->GetBounds());
    return kept;
}

// True if the owner has put something else where the lost object stood. The space is made a little smaller, as
// neighbours may touch. Objects that were lost since then count too.
bool PlotAreaSaveManager::IsFilledAgain(const Kept& lost) const {
    constexpr float inside = 0.8f;
    const Bounds space(lost.space.center, lost.space.extents * inside);
    const auto fills = [&](const Kept& later) { return later.placedAt > lost.lostAt && later.space.Intersects(space); };
    return std::ranges::any_of(destroyedByOthers, fills) ||
           std::ranges::any_of(_spawnedObjects,
                               [&](const TrackedPlotObject& entry) { return entry.kept && fills(*entry.kept); });
}

void PlotAreaSaveManager::OnSaved(const PlotSaveQueue::Save&, bool accepted, bool) {
    if (!accepted && !std::exchange(toldOfFailure, true))
        TellPlayer("Your plot cannot be saved at the moment. The game will try again.");
    if (accepted)
        toldOfFailure = false;
    else
        savedState.clear();
    // With an outside service, a refused save is kept in a file and sent again in the next run.
    if (accepted || !VeltroServer::KeepsPlotsHere()) unansweredPrice.Forget();
}

// If the service never answered, the purchase of a plot isn't stored: the player gets its price back.
void PlotAreaSaveManager::SettlePrice() { _loaded ? unansweredPrice.Forget() : unansweredPrice.GiveBack(); }

// --- Players who leave ---

void PlotAreaSaveManager::OnPlayerLeft(Player& player) {
    if (!IsRolePlayMap()) return;
    PlotArea::ReleaseOnlineOwnershipForPlayer(player);
}

// Frees the plots of players who left together with the previous host.
void PlotAreaSaveManager::OnHostSwitched(Player&) {
    if (!IsRolePlayMap()) return;
    PlotArea::ReleaseOnlineOwnershipOfLeavers();
}

// On the host, removes what players who have left had spawned. Vehicles in use stay until they are empty.
void PlotAreaSaveManager::RemoveThingsOfLeavers() {
    if (!Realtime().InRoom() || !Realtime().IsHost() || !IsRolePlayMap()) return;
    std::vector<Ref<GameObject>> left;
    for (const TrackedPlotObject& entry : _spawnedObjects) {
        const NetworkView* view = entry.object ? SharedViewOf(*entry.object) : nullptr;
        if (view && view->Creator() > 0 && !Realtime().CurrentRoom()->Find(view->Creator()) && !IsManned(*entry.object))
            left.emplace_back(view->gameObject);
    }
    for (const Ref<GameObject>& thing : left)
        if (thing) Realtime().DestroyForAll(*thing);
}

}  // namespace game
