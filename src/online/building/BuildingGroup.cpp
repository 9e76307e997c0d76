#include "online/building/BuildingGroup.h"

#include <algorithm>
#include <map>

#include "core/ToolLibrary.h"
#include "engine/render/MeshRenderer.h"
#include "online/building/BuildingConditions.h"
#include "online/building/BuildingManager.h"
#include "online/building/BuildingPart.h"

namespace game::BrevaltCOnline {

void BuildingGroup::Wake() {
    const auto child = [this](const char* name) {
        Transform* found = transform.Find(name);
        return Ref<Transform>(found ? *found : transform.AddChild(name));
    };
    m_OriginalTransform = child(ORIGIN_TRANSFORM_NAME);
    m_BatchedTransform = child(BATCHED_TRANSFORM_NAME);
    for (BuildingPart* part : GetComponentsInChildren<BuildingPart>(true)) RegisterBuildingPart(part);
}

void BuildingGroup::OnEnable() {
    if (const auto manager = BuildingManager::Instance()) manager->RegisterBuildingGroup(this);
}

void BuildingGroup::Start() {
    const auto manager = BuildingManager::Instance();
    if (manager && manager->m_BuildingBatchingSettings.m_UseBuildingBatching) BatchBuildingGroup();
}

// Removes the group once it has no objects left. A falling part is no longer registered, but its object is still in
// here.
void BuildingGroup::Update() {
    if (m_OriginalTransform->ChildCount() == 0) Destroy(gameObject);
}

void BuildingGroup::OnDestroy() {
    if (const auto manager = BuildingManager::Instance()) manager->UnregisterBuildingGroup(this);
}

// Draws a changed group part by part until BuildingManager batches it again: hundreds of parts may come in one frame.
void BuildingGroup::RegisterBuildingPart(BuildingPart* part) {
    UnbatchBuildingGroup();
    part->AttachedBuildingGroup = Ref<BuildingGroup>(this);
    part->transform.SetParent(m_OriginalTransform.Get(), true);
    m_RegisteredPart.emplace_back(part);
    OnRegisterBuildingPartEvent(part);
}

void BuildingGroup::UnregisterBuildingPart(BuildingPart* part) {
    UnbatchBuildingGroup();
    part->AttachedBuildingGroup = {};
    std::erase_if(m_RegisteredPart, [part](const Ref<BuildingPart>& known) { return !known || known.Get() == part; });
    OnUnregisterBuildingPartEvent();
}

// Joins the meshes of each material into one. Falling parts, and those with several materials, are still drawn by
// themselves.
void BuildingGroup::BatchBuildingGroup() {
    if (batched) return;
    batched = true;
    m_BatchedTransform->gameObject.SetActive(true);
    std::map<MaterialRef, std::vector<MeshRenderer*>> alike;
    for (const Ref<BuildingPart>& part : m_RegisteredPart) {
        if (!part) continue;
        part->ChangeState(BuildingPart::StateType::PLACED);
        const auto* physics = part->TryGetCondition<BuildingPhysicsCondition>();
        if (physics && physics->IsFalling) continue;
        for (auto* piece : part->GetComponentsInChildren<MeshRenderer>())
            if (piece->Enabled() && piece->mesh && piece->materials.size() == 1)
                alike[piece->materials.front()].push_back(piece);
    }
    for (const auto& [material, pieces] : alike) {
        auto& whole = GameObject::Create("Batch", m_BatchedTransform.Get()).AddComponent<MeshRenderer>();
        whole.materials = {material};
        whole.mesh = std::make_shared<Mesh>();
        for (MeshRenderer* piece : pieces) {
            const Transform& place = piece->transform;
            const Pose pose{whole.transform.InverseTransformPoint(place.Position()),
                            whole.transform.Rotation().Inverse() * place.Rotation()};
            whole.mesh->Append(*piece->mesh, pose, place.LossyScale());
            piece->SetEnabled(false);
        }
    }
    OnBatchedBuildingGroupEvent();
}

void BuildingGroup::UnbatchBuildingGroup() {
    if (!batched) return;
    batched = false;
    m_BatchedTransform->gameObject.SetActive(false);
    QuorvantCOnline::Tools::GameObjects::GameObjectsTools::DestroyChilds(*m_BatchedTransform);
    for (auto* piece : m_OriginalTransform->GetComponentsInChildren<MeshRenderer>(true)) piece->SetEnabled(true);
    OnUnbatchedBuildingGroupEvent();
}

}  // namespace game::BrevaltCOnline
