#include "modes/roleplay/plots/PlotAreaSaveManager.h"

#include <algorithm>

#include "catalogue/GameObjectManager.h"
#include "catalogue/InteractableGravyObject.h"
#include "content/SaveObject.h"
#include "core/Format.h"
#include "economy/CoinsManager.h"
#include "engine/base/EnumNames.h"
#include "engine/base/Log.h"
#include "engine/net/RealtimeClient.h"
#include "modes/roleplay/plots/RPAreaPopup.h"
#include "online/building/BuildingManager.h"
#include "online/session/Authority.h"
#include "online/session/NetCore.h"
#include "online/session/RealtimeAssetBundleHandler.h"
#include "player/MainUIManager.h"
#include "player/MessageOnTheScreen.h"
#include "weapons/blocks/BuildingBlock.h"

namespace game {

using TarnwickOnline::NetCore;

namespace {

constexpr double InstallSaveDelay = 5, longestDelay = 30;  // seconds after the last change, and after the first
constexpr double lookInterval = 0.5;

// Which makes it one thing for the whole room: that of its shell, or its own.
NetworkView* SharedViewOf(const GameObject& object) {
    const auto* shell = object.GetComponentInParent<RealtimeAssetBundleHandler>(true);
    return shell ? &shell->View() : ViewOf(object);
}

// What others have placed is theirs, whoever moves it now.
bool IsLocalOwnedNetworkObject(const GameObject& object) {
    if (!NetCore::IsOnline()) return true;
    const NetworkView* view = SharedViewOf(object);
    return view && Realtime().InRoom() && view->Creator() == Realtime().Me().Number();
}

}  // namespace

// --- What was spawned ---

PlotAreaSaveManager::TrackedPlotObject* PlotAreaSaveManager::Find(const GameObject& object) {
    const auto found = std::ranges::find_if(_spawnedObjects, [&](auto& entry) { return entry.object == &object; });
    return found == _spawnedObjects.end() ? nullptr : &*found;
}

void PlotAreaSaveManager::RegisterSpawnedObject(GameObject& object, SaveObject& saveObject) {
    PlotAreaSaveManager* manager = Instance();
    // Public transport belongs to the city, whoever has brought it there.
    if (!manager || manager->Find(object) || saveObject.gameObjectType == GameObjectType::Bus) return;
    manager->_spawnedObjects.push_back(
        {Ref<GameObject>(object), Ref<SaveObject>(saveObject), saveObject.gameObjectType});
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
        const bool isGone = !entry.object || entry.object == &object;
        if (isGone && entry.stand) manager->MarkChanged();
        if (isGone && entry.stand && entry.saved && !MovesHere(object)) manager->tornDown.push_back(*entry.saved);
        return isGone;
    });
}

// Parts of the construction kit have no type of the catalogue.
void PlotAreaSaveManager::RegisterConstruction(BrevaltCOnline::BuildingPart* part) {
    if (part && !Find(part->gameObject))
        _spawnedObjects.push_back({.object = Ref<GameObject>(part->gameObject),
                                   .spawnedLoadedBundleId = part->m_GeneralSettings.m_Identifier,
                                   .construction = Ref<BrevaltCOnline::BuildingPart>(part)});
}

void PlotAreaSaveManager::SetSpawnedObjectStableData(const GameObject& object, GameObjectType type,
                                                     std::string bundleId) {
    PlotAreaSaveManager* manager = Instance();
    TrackedPlotObject* entry = manager ? manager->Find(object) : nullptr;
    if (!entry) return;
    entry->spawnedType = type;
    entry->spawnedLoadedBundleId = std::move(bundleId);
}

// --- Its life ---

void PlotAreaSaveManager::AwakeSingleton() { PlotSaves().OnAnswer.Add(*this, &PlotAreaSaveManager::OnSaved); }

void PlotAreaSaveManager::Start() {
    for (SaveObject* save : FindComponents<SaveObject>()) RegisterSpawnedObject(save->gameObject, *save);
    for (BuildingBlock* block : FindComponents<BuildingBlock>()) RegisterSpawnedBlock(*block);
}

// The play screen and the construction kit may come after the map.
void PlotAreaSaveManager::LookForPlayLayer() {
    const auto hud = RPAreaPopup::Instance() ? nullptr : MainUIManager::Instance();
    if (hud && hud->mainPlayScreen) RPAreaPopup::Build(*hud->mainPlayScreen);
    if (kit) return;
    kit = BrevaltCOnline::BuildingManager::Instance();
    if (!kit) return;
    kit->OnPlacingBuildingPartEvent.Add(*this, &PlotAreaSaveManager::RegisterConstruction);
    for (const auto& part : kit->RegisteredBuildingParts())
        if (part && part->State() == BrevaltCOnline::BuildingPart::StateType::PLACED) RegisterConstruction(part.Get());
}

void PlotAreaSaveManager::Update() {
    const double now = Time().RealNow();
    if (!_loaded && !_loadRequested && now >= nextLoad) TryStartLoad();
    if (now >= nextLook) {
        nextLook = now + lookInterval;
        LookForPlayLayer();
        LookForChanges();
    }
    if (_installSaveTime > 0 && now >= _installSaveTime) SavePlot();
}

// While all that belongs to the plot is still there.
void PlotAreaSaveManager::OnSceneClosing() {
    SavePlot();
    GiveBackUnsavedPrice();
    if (!NetCore::IsOnline() || !Realtime().InRoom()) return;
    for (const TrackedPlotObject& entry : std::vector(_spawnedObjects))
        if (entry.object && IsLocalOwnedNetworkObject(*entry.object))
            Realtime().DestroyForAll(SharedViewOf(*entry.object)->gameObject);
}

void PlotAreaSaveManager::OnApplicationFocus(bool focused) {
    if (!focused) SavePlot();
}

void PlotAreaSaveManager::OnApplicationQuit() {
    NetCore* session = NetCore::IsOnline() ? NetCore::Instance() : nullptr;
    session ? session->RequestDisconnect() : SavePlot();  // which saves first
    GiveBackUnsavedPrice();
}

// --- Changes ---

bool PlotAreaSaveManager::TrackedPlotObject::Stand::IsLike(const Stand& other) const {
    constexpr float near = 0.05f, turned = 3, resized = 0.01f;  // metres, degrees, times
    return Vector3::Distance(position, other.position) < near && Quaternion::Angle(rotation, other.rotation) < turned &&
           Vector3::Distance(scale, other.scale) < resized * scale.Length();
}

std::optional<PlotAreaSaveManager::TrackedPlotObject::Stand> PlotAreaSaveManager::StandOf(
    const TrackedPlotObject& entry, const PlotArea& plot) const {
    if (!entry.object || (entry.spawnedType == GameObjectType::None && !entry.construction)) return {};
    if (GameObjectManager::IsActorPrefab(*entry.object)) return {};  // nobody lives on a plot
    const auto* thing = entry.object->GetComponent<InteractableGravyObject>();
    const auto* part = entry.object->GetComponent<BuildingComponent>();
    if ((thing && thing->holded) || (part && !part->buildingInstalled)) return entry.stand;
    // No honest player moves another's building.
    if (entry.stand && part && !MovesHere(*entry.object)) return entry.stand;
    const Transform& place = entry.object->GetTransform();
    if (!plot.ContainsPosition(place.Position()) || !IsLocalOwnedNetworkObject(*entry.object)) return {};
    return TrackedPlotObject::Stand{place.Position(), place.Rotation(), place.LocalScale()};
}

void PlotAreaSaveManager::LookForChanges() {
    const PlotArea* plot = GetCurrentPlayerPlot();
    if (!plot || !plot->HasBuildArea()) return;
    bool changed = false;
    for (TrackedPlotObject& entry : _spawnedObjects) {
        const auto now = StandOf(entry, *plot);  // nothing for what is gone
        if (now.has_value() == entry.stand.has_value() && (!now || now->IsLike(*entry.stand))) continue;
        entry.stand = now;
        changed = true;
    }
    if (changed) MarkChanged();
}

void PlotAreaSaveManager::MarkChanged() {
    if (_suppressSpawnSaveDuringRestore || _currentPlotSaveIndex < 0) return;
    const double now = Time().RealNow();
    if (_installSaveTime == 0) firstChange = now;
    _plotChangedThisSession = true;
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
    if (!markChanged) return;
    if (!manager->_loaded) manager->unsavedPrice = plot._price;
    manager->MarkChanged();
}

void PlotAreaSaveManager::SaveCurrentPlot() {
    if (PlotAreaSaveManager* manager = Instance()) manager->SavePlot();
}

void PlotAreaSaveManager::SaveCurrentPlotBeforeExitToMenu() {
    PlotAreaSaveManager* manager = Instance();
    if (!manager) return Log::Info("[PlotAreaSave] Exit to menu save skipped: manager is missing.");
    Log::Info("[PlotAreaSave] Exit to menu save requested.");
    manager->LookForChanges();
    if (manager->_plotChangedThisSession) manager->SavePlot();
}

void PlotAreaSaveManager::SaveNoPlot() {
    PlotAreaSaveManager* manager = Instance();
    if (!manager) return;
    const int sold = std::exchange(manager->_currentPlotSaveIndex, -1);
    manager->_plotChangedThisSession = false;
    manager->_installSaveTime = 0;
    manager->unsavedPrice = 0;
    for (TrackedPlotObject& entry : manager->_spawnedObjects) entry.stand.reset();
    manager->tornDown.clear();
    if (!manager->_loaded || manager->storedPlot != sold) return;  // the service has never heard of it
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
    storedPlot = state.plotIndex;
    _plotChangedThisSession = false;
    if (!PlotSaves().QueuePlotSave(
            {state.plotIndex, GeneralJson::Write(state), int(state.objects.size()), state.roomKey}))
        MarkChanged();  // it is tried again
}

PlotStateData PlotAreaSaveManager::CollectPlotState(const PlotArea& plot) {
    PlotStateData state{1, GetCurrentRoomKey(), plot.GetSaveIndex(), VeltroServer::deviceId(), {}};
    for (TrackedPlotObject& entry : _spawnedObjects) {
        entry.stand = StandOf(entry, plot);
        if (!entry.stand) continue;
        const auto& [position, rotation, scale] = *entry.stand;
        PlotObjectData& saved = state.objects.emplace_back();
        saved.type = NameOf(entry.spawnedType);
        saved.loadedBundleId = entry.spawnedLoadedBundleId;
        std::tie(saved.px, saved.py, saved.pz) = std::tie(position.x, position.y, position.z);
        std::tie(saved.rx, saved.ry, saved.rz, saved.rw) = std::tie(rotation.x, rotation.y, rotation.z, rotation.w);
        std::tie(saved.sx, saved.sy, saved.sz) = std::tie(scale.x, scale.y, scale.z);
        const auto* thing = entry.object->GetComponent<InteractableGravyObject>();
        saved.fixKinematic = thing && thing->fixKinematic && !entry.object->GetComponent<BuildingComponent>();
        const BuildingBlock* block = entry.buildingBlock.Get();
        if (block && block->blockMesh && !block->blockMesh->materials.empty()) {
            const Material& paint = *block->blockMesh->materials.front();
            saved.savedBuildingBlock = {paint.name,        paint.color.r, paint.color.g, paint.color.b, paint.color.a,
                                        block->fixedScale, rotation.x,    rotation.y,    rotation.z,    rotation.w};
        }
        entry.saved = saved;
    }
    state.objects.insert(state.objects.end(), tornDown.begin(), tornDown.end());
    return state;
}

void PlotAreaSaveManager::OnSaved(const PlotSaveQueue::Save&, bool accepted, bool) {
    if (!accepted && !std::exchange(toldOfFailure, true))
        Tell("Your plot cannot be saved at the moment.\nIt is tried again.");
    if (accepted) toldOfFailure = false;
}

// He paid for a plot, and the service was away all the time: tomorrow it will not be his.
void PlotAreaSaveManager::GiveBackUnsavedPrice() {
    if (const int price = std::exchange(unsavedPrice, 0)) CoinsManager::ChangeCoins(price);
}

void PlotAreaSaveManager::Tell(const char* text) {
    if (MessageOnTheScreen* message = MessageOnTheScreen::Instance()) message->ShowMesage(text);
}

// --- Who leaves ---

void PlotAreaSaveManager::OnPlayerLeft(Player& player) {
    if (!IsRolePlayMap()) return;
    PlotArea::ReleaseOnlineOwnershipForPlayer(player);
    RemoveThingsOfLeavers();
}

// The one before may have left together with others.
void PlotAreaSaveManager::OnHostSwitched(Player&) {
    if (!IsRolePlayMap()) return;
    PlotArea::ReleaseOnlineOwnershipOfLeavers();
    RemoveThingsOfLeavers();
}

void PlotAreaSaveManager::RemoveThingsOfLeavers() {
    if (!Realtime().IsHost()) return;
    for (const TrackedPlotObject& entry : std::vector(_spawnedObjects)) {
        const NetworkView* view = entry.object ? SharedViewOf(*entry.object) : nullptr;
        if (view && view->Creator() > 0 && !Realtime().CurrentRoom()->Find(view->Creator()))
            Realtime().DestroyForAll(view->gameObject);
    }
}

}  // namespace game
