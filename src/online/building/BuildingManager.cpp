#include "online/building/BuildingManager.h"

#include <algorithm>

#include "core/Authority.h"
#include "engine/base/Log.h"
#include "engine/base/Routine.h"
#include "engine/net/RealtimeClient.h"
#include "modes/roleplay/plots/PlotAreaSaveManager.h"
#include "online/building/BuildingArea.h"
#include "online/building/BuildingGroup.h"
#include "online/building/BuildingPart.h"
#include "online/building/BuildingPlacer.h"
#include "online/building/BuildingSocket.h"

namespace game::BrevaltCOnline {

namespace {

template <class T> void Add(std::vector<Ref<T>>& all, T* item, const Event<T*>& told) {
    if (!item || std::ranges::find(all, Ref<T>(item)) != all.end()) return;
    all.emplace_back(item);
    told(item);
}

template <class T> void Drop(std::vector<Ref<T>>& all, T* item, const Event<>& told) {
    if (!item) return;
    std::erase_if(all, [item](const Ref<T>& known) { return !known || known.Get() == item; });
    told();
}

}  // namespace

void BuildingManager::Wake() {
    if (m_AreaOfInterestSettings.m_AreaOfInterest) StartRoutine(KeepUpdating());
}

void BuildingManager::RegisterBuildingArea(BuildingArea* area) {
    Add(m_RegisteredBuildingAreas, area, OnRegisterBuildingAreaEvent);
}
void BuildingManager::RegisterBuildingPart(BuildingPart* part) {
    Add(m_RegisteredBuildingParts, part, OnRegisterBuildingPartEvent);
}
void BuildingManager::RegisterBuildingSocket(BuildingSocket* socket) {
    Add(m_RegisteredBuildingSockets, socket, OnRegisterBuildingSocketEvent);
}
void BuildingManager::RegisterBuildingGroup(BuildingGroup* group) {
    Add(m_RegisteredBuildingGroups, group, OnRegisterBuildingGroupEvent);
}
void BuildingManager::UnregisterBuildingArea(BuildingArea* area) {
    Drop(m_RegisteredBuildingAreas, area, OnUnregisterBuildingAreaEvent);
}
void BuildingManager::UnregisterBuildingPart(BuildingPart* part) {
    Drop(m_RegisteredBuildingParts, part, OnUnregisterBuildingPartEvent);
}
void BuildingManager::UnregisterBuildingSocket(BuildingSocket* socket) {
    Drop(m_RegisteredBuildingSockets, socket, OnUnregisterBuildingSocketEvent);
}
void BuildingManager::UnregisterBuildingGroup(BuildingGroup* group) {
    Drop(m_RegisteredBuildingGroups, group, OnUnregisterBuildingGroupEvent);
}

// --- Templates ---

static BuildingPart* FindPart(const std::vector<Ref<BuildingPart>>& templates,
                              std::string BuildingPart::GeneralSettings::*member, const std::string& value) {
    for (const Ref<BuildingPart>& part : templates)
        if (part && part->m_GeneralSettings.*member == value) return part.Get();
    return nullptr;
}

BuildingPart* BuildingManager::GetBuildingPartByIdentifier(const std::string& identifier) const {
    return FindPart(m_BuildingPartReferences, &BuildingPart::GeneralSettings::m_Identifier, identifier);
}

BuildingPart* BuildingManager::GetBuildingPartByName(const std::string& name) const {
    return FindPart(m_BuildingPartReferences, &BuildingPart::GeneralSettings::m_Name, name);
}

BuildingPart* BuildingManager::GetBuildingPartByCategory(const std::string& type) const {
    return FindPart(m_BuildingPartReferences, &BuildingPart::GeneralSettings::m_Type, type);
}

BuildingPart* BuildingManager::GetBuildingPartByIndex(int index) const {
    const bool known = index >= 0 && index < int(m_BuildingPartReferences.size()) && m_BuildingPartReferences[index];
    if (!known) Log::Warning("<b>Brevalt</b> : Could not find the Building Part with index: " + std::to_string(index));
    return known ? m_BuildingPartReferences[index].Get() : nullptr;
}

// --- Building ---

BuildingPart* BuildingManager::PlaceBuildingPart(const BuildingPart* original, Vector3 position, Vector3 rotation,
                                                 Vector3 scale, bool createNewGroup, const std::string& mark) {
    if (!original) return nullptr;
    const Quaternion turn = Quaternion::Euler(rotation);
    if (Realtime().InRoom()) {  // OnNetworkInstantiated calls Stand on each device
        GameObject* object = Realtime().InstantiateForRoom(BuildingPart::TemplateFolder + original->Name(), position,
                                                           turn, {scale, createNewGroup, mark});
        return object ? object->GetComponent<BuildingPart>() : nullptr;
    }
    auto* part = Instantiate(original->gameObject, position, turn).GetComponent<BuildingPart>();
    part->buildersMark = mark;
    part->Stand(scale, createNewGroup);
    return part;
}

void BuildingManager::DestroyBuildingPart(BuildingPart* part) {
    if (!part) return;
    PlotAreaSaveManager::RemovedByPlayer(part->gameObject);
    if (!IsShared(part->gameObject)) return part->Demolish({});
    NetworkView& view = *ViewOf(part->gameObject);
    if (part->MayDemolish(Realtime().Me()))
        view.Call(&BuildingPart::Demolish, Target::All);
    else
        view.Call(&BuildingPart::DemolishAsBuilder, Target::All, BuildersMark::SecretOf(part->buildersMark));
}

BuildingArea* BuildingManager::GetClosestBuildingArea(Vector3 position) const {
    for (const Ref<BuildingArea>& area : m_RegisteredBuildingAreas)
        if (area && area->gameObject.ActiveInHierarchy() && area->Contains(position)) return area.Get();
    return nullptr;
}

BuildingGroup* BuildingManager::GetClosestBuildingGroup(const BuildingPart& part) const {
    constexpr float reach = 128;  // metres
    for (const Ref<BuildingGroup>& group : m_RegisteredBuildingGroups)
        if (group && Vector3::Distance(group->transform.Position(), part.transform.Position()) < reach)
            return group.Get();
    return nullptr;
}

BuildingGroup& BuildingManager::CreateBuildingGroup(const BuildingPart& part) const {
    const std::string id = std::to_string(part.Id());
    GameObject& object = GameObject::Create("Building Group (" + id + ")");
    object.GetTransform().SetPosition(part.transform.Position());
    auto& group = object.AddComponent<BuildingGroup>();
    group.m_Identifier = id;
    return group;
}

// --- Saving time on distant objects ---

Routine BuildingManager::KeepUpdating() {
    while (true) {
        co_await Seconds(m_AreaOfInterestSettings.m_RefreshInterval);
        UpdateAreaOfInterest();
    }
}

void BuildingManager::UpdateAreaOfInterest() const {
    const auto placer = BuildingPlacer::Instance();
    if (!placer) return;
    const auto update = [&placer](const auto& all) {
        for (const auto& item : all)
            if (item)
                item->gameObject.SetActive(
                    Vector3::Distance(item->transform.Position(), placer->transform.Position()) <=
                    placer->m_RaycastSettings.m_Distance);
    };
    if (m_AreaOfInterestSettings.m_AffectBuildingAreas) update(m_RegisteredBuildingAreas);
    if (m_AreaOfInterestSettings.m_AffectBuildingSockets) update(m_RegisteredBuildingSockets);
}

void BuildingManager::UpdateBuildingBatching() const {
    if (!m_BuildingBatchingSettings.m_UseBuildingBatching || m_RegisteredBuildingGroups.empty()) return;
    const auto placer = BuildingPlacer::Instance();
    if (!placer) return;
    const auto groups = m_RegisteredBuildingGroups;  // a copy, as batching may remove groups from the list
    for (const Ref<BuildingGroup>& group : groups) {
        if (!group) continue;
        const float distance = Vector3::Distance(group->transform.Position(), placer->transform.Position());
        if (distance > 1.5f * placer->m_RaycastSettings.m_Distance)
            group->BatchBuildingGroup();
        else
            group->UnbatchBuildingGroup();
    }
}

}  // namespace game::BrevaltCOnline
