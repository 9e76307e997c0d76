#include "online/building/addons/BuildableObject.h"

#include <algorithm>

#include "core/Layers.h"
#include "engine/base/Routine.h"
#include "engine/base/Scenes.h"
#include "engine/physics/PhysicsWorld.h"
#include "online/building/BuildingConditions.h"
#include "player/LocalPlayer.h"

namespace game::BrevaltCOnline {

using StateType = BuildingPart::StateType;

void BuildableObject::Wake() {
    BuildingPart& part = Part();
    part.OnChangedStateEvent.Add(*this, &BuildableObject::OnChangedState);
    for (const RequiredResource& resource : m_RequiredResources)
        for (const Ref<Renderer>& mesh : resource.m_Meshes) {
            if (!mesh) continue;
            const Transform& place = mesh->transform;
            Transform& copy = Instantiate(mesh->gameObject, place.Position(), place.Rotation()).GetTransform();
            copy.SetLocalScale(place.LossyScale() * 1.025f);
            copy.SetParent(&transform);
            auto* looks = copy.GetComponent<Renderer>();
            looks->SetEnabled(false);
            m_DuplicatedRenderers.emplace_back(looks);
            part.m_PreviewSettings.m_IgnoreRenderers.emplace_back(looks);
        }
    if (const auto interaction = InteractionController::Instance())
        interaction->OnInteractedEvent.Add(*this, &BuildableObject::OnInteracted);
    SetCollisionWithPlayer(true);
    LocalPlayer::OnSpawned->Add(*this, [this](LocalPlayer&) { SetCollisionWithPlayer(true); });
}

Bounds BuildableObject::MeshBounds() const {
    const auto* looks = GetComponentInChildren<Renderer>();
    return looks ? looks->GetBounds() : Bounds{transform.Position(), {}};
}

static Collider* BodyOfPlayer() {
    const GameObject* player = GameObject::FindWithTag("Player");
    return player ? player->GetComponent<Collider>() : nullptr;
}

static void LetPlayerPass(const BuildingPart& part, bool pass) {
    Collider* body = BodyOfPlayer();
    if (!body) return;
    for (Collider* collider : part.Colliders()) Physics().IgnoreCollision(*collider, *body, pass);
}

void BuildableObject::SetCollisionWithPlayer(bool ignore) const { LetPlayerPass(Part(), ignore); }

static bool IsPlayerInside(const BuildingPart& part) {
    const Collider* body = BodyOfPlayer();
    if (!body || !body->IsActiveAndEnabled()) return false;
    Vector3 way;
    float depth;
    return std::ranges::any_of(part.Colliders(), [&](const Collider* wall) {
        return wall->IsActiveAndEnabled() &&
               Physics().Overlap(*body, body->transform.GetPose(), *wall, wall->transform.GetPose(), way, depth);
    });
}

// Makes the part solid for the player once he no longer stands in it.
static Routine BarWay(Ref<BuildingPart> part) {
    while (part && IsPlayerInside(*part)) co_await NextFrame();
    if (part) LetPlayerPass(*part, false);
}

// Makes a part that was just placed wait for its resources.
void BuildableObject::OnChangedState(StateType state) {
    if (state == StateType::PLACED) Part().ChangeState(StateType::QUEUE);
}

void BuildableObject::OnInteracted(IInteractable* target) {
    const auto carrier = CarriableController::Instance();
    if (target != this) return;
    for (size_t i = 0; carrier && i < m_RequiredResources.size(); ++i) {
        const RequiredResource& resource = m_RequiredResources[i];
        if (resource.IsAdded) continue;
        const auto carried = carrier->CurrentCarriables();
        const auto fitting = std::find_if(carried.rbegin(), carried.rend(), [&](const Ref<CarriableObject>& object) {
            return object && object->m_CarriableType == resource.m_ResourceType;
        });
        if (fitting == carried.rend()) continue;
        carrier->Remove(fitting->Get());
        return Add(i);
    }
    if (IsComplete()) Complete();
}

void BuildableObject::Add(size_t resource) {
    if (resource >= m_RequiredResources.size()) return;
    m_RequiredResources[resource].IsAdded = true;
    if (resource < m_DuplicatedRenderers.size() && m_DuplicatedRenderers[resource])
        m_DuplicatedRenderers[resource]->SetEnabled(true);
    if (IsComplete()) Complete();
}

bool BuildableObject::IsComplete() const {
    return std::ranges::all_of(m_RequiredResources, &RequiredResource::IsAdded);
}

void BuildableObject::Complete() {
    for (const Ref<Renderer>& looks : m_DuplicatedRenderers)
        if (looks) Destroy(looks->gameObject);
    m_DuplicatedRenderers.clear();
    Part().OnChangedStateEvent.Clear();
    Part().ChangeState(StateType::PLACED);
    gameObject.SetLayerInTree(Layer::Default);  // the layer on which enemies look for walls
    Part().StartRoutine(BarWay(Ref<BuildingPart>(Part())));
    Destroy(this);
}

int BuildableObject::GetResourceCount(ResourceType type) const {
    return int(std::ranges::count(m_RequiredResources, type, &RequiredResource::m_ResourceType));
}

int BuildableObject::GetCurrentResourceCount(ResourceType type) const {
    return int(std::ranges::count_if(m_RequiredResources, [type](const RequiredResource& resource) {
        return resource.IsAdded && resource.m_ResourceType == type;
    }));
}

// --- Debris ---

void InstantiateOnDestroy::Start() {
    m_BuildingPart = GetComponentInParent<BuildingPart>(true);
    auto* support = m_BuildingPart ? m_BuildingPart->TryGetCondition<BuildingPhysicsCondition>() : nullptr;
    if (!support) return;
    support->m_FallingTime = 0;
    support->OnFallingBuildingPartEvent.Add(*this, [this] { LeaveDebris(); });
}

void InstantiateOnDestroy::OnDestroy() {
    const bool stood = m_BuildingPart && m_BuildingPart->State() != StateType::PREVIEW;
    if (stood && gameObject.GetScene().IsLoaded()) LeaveDebris().SetLayerInTree(Layer::IgnoreRaycast);
}

GameObject& InstantiateOnDestroy::LeaveDebris() const {
    GameObject& debris = Instantiate(*m_BuildingDebris, transform.Position(), transform.Rotation());
    Destroy(debris, m_BuildingDebrisLifetime);
    return debris;
}

}  // namespace game::BrevaltCOnline
