#include "online/building/BuildingConditions.h"

#include <algorithm>

#include "core/Authority.h"
#include "core/Extentions.h"
#include "engine/base/Log.h"
#include "engine/net/RealtimeClient.h"
#include "engine/physics/Body.h"
#include "engine/physics/MeshCollider.h"
#include "modes/roleplay/plots/PlotAreaSaveManager.h"
#include "online/building/BuildingArea.h"
#include "online/building/BuildingManager.h"
#include "online/building/BuildingPart.h"
#include "online/building/BuildingSocket.h"
#include "online/building/KitMath.h"

namespace game::BrevaltCOnline {

using Features::Runtime::Extensions::PhysicsExtension;
using StateType = BuildingPart::StateType;

BuildingPart& BuildingCondition::Part() const { return *GetComponent<BuildingPart>(); }

// --- Basics ---

bool BuildingBasicsCondition::Refuse(std::string_view reason) const {
    if (m_ShowDebugs) Log::Warning("<b>Brevalt</b> : " + std::string(reason));
    return false;
}

BuildingArea* BuildingBasicsCondition::Area() const {
    const auto manager = BuildingManager::Instance();
    return manager ? manager->GetClosestBuildingArea(transform.Position()) : nullptr;
}

bool BuildingBasicsCondition::CheckPlacingCondition() {
    if (!m_CanPlacing) return Refuse("The Building Part is not placeable.");
    if (!BuildingManager::Instance()) return true;
    const BuildingArea* area = Area();
    if (area && !area->m_CanPlacingAnyBuildingParts && !area->CanPlacingBuildingPart(Part()))
        return Refuse("The Building Part is not allowed here.");
    if (!area && m_RequireArea) return Refuse("The Building Part require an area to be placed.");
    if (m_RequireSocket && !Part().AttachedBuildingSocket)
        return Refuse("The Building Part require an socket to be placed.");
    return true;
}

bool BuildingBasicsCondition::CheckDestroyCondition() {
    if (!m_CanDestroying) return Refuse("The Building Part cannot be destroyed.");
    const BuildingArea* area = Area();
    if (area && !area->m_CanDestroyingAnyBuildingParts && !area->CanDestroyBuildingPart(Part()))
        return Refuse("The Building Part cannot be destroyed here.");
    return true;
}

bool BuildingBasicsCondition::CheckEditingCondition() {
    if (!m_CanEditing) return Refuse("The Building Part cannot be edited.");
    const BuildingArea* area = Area();
    if (area && !area->m_CanEditingAnyBuildingParts && !area->CanEditingBuildingPart(Part()))
        return Refuse("The Building Parta cannot be edited here.");
    return true;
}

// --- Collisions ---

void BuildingCollisionSurface::OnEnable() {
    m_SurfaceIdentifier = m_DefaultName = Name();
    const auto manager = BuildingManager::Instance();
    if (manager && std::ranges::find(manager->m_AllSurfaces, m_SurfaceIdentifier) == manager->m_AllSurfaces.end())
        manager->m_AllSurfaces.push_back(m_SurfaceIdentifier);
}

void BuildingCollisionSurface::OnDisable() {
    if (const auto manager = BuildingManager::Instance()) std::erase(manager->m_AllSurfaces, m_SurfaceIdentifier);
}

bool BuildingCollisionCondition::ContainsSurface(const std::string& identifier) const {
    const auto manager = BuildingManager::Instance();
    for (size_t i = 0; manager && i < manager->m_AllSurfaces.size() && i < 32; ++i)
        if (m_BuildingSurfaceFlags >> i & 1 && manager->m_AllSurfaces[i] == identifier) return true;
    return false;
}

bool BuildingCollisionCondition::CheckPlacingCondition() {
    const Bounds box = MathExtension::GetWorldBounds(transform, Part().m_ModelSettings.m_ModelBounds);
    const auto manager = BuildingManager::Instance();
    const std::vector<Collider*> own = Part().Colliders();
    for (Collider* touched : PhysicsExtension::GetNeighborsType<Collider>(
             box.center, box.extents * m_Tolerance, transform.Rotation(), m_LayerMask, Triggers::Ignore)) {
        if (!touched || std::ranges::find(own, touched) != own.end()) continue;
        if (m_BuildingSurfaceFlags == 0 || !manager || manager->m_AllSurfaces.empty()) return true;
        const auto* surface = touched->GetComponent<BuildingCollisionSurface>();
        if (surface && ContainsSurface(surface->m_SurfaceIdentifier)) continue;
        if (m_ShowDebugs) Log::Info("<b>Brevalt</b> : Colliding with " + touched->Name());
        return false;
    }
    return true;
}

// --- Support ---

void BuildingPhysicsCondition::Start() {
    if (const auto manager = BuildingManager::Instance())
        manager->OnDestroyingBuildingPartEvent.Add(*this, &BuildingPhysicsCondition::OnDestroying);
    if (m_CheckStabilityInterval > 0) StartRoutine(KeepChecking());
}

// Checks this part only if it stood on the destroyed one. A part that has had no support since it was loaded stays in
// the air: it may have been built on a thing that isn't saved. Newer parts below this one carry it only once an older
// support is gone.
void BuildingPhysicsCondition::OnDestroying(BuildingPart* part) {
    const auto stoodOnIt = [&](const StabilityRay& point) { return point.Touches(*part, transform); };
    if (!part || (part->Id() > Id() && lostBy == 0)) return;
    if (!part->takenAwayBy || check.IsRunning() || std::ranges::none_of(m_Points, stoodOnIt)) return;
    lostBy = *part->takenAwayBy;
    check = StartRoutine(CheckOnce());
}

// Waits a frame, so a part is checked once, however many parts below it are lost in the same frame.
Routine BuildingPhysicsCondition::CheckOnce() {
    co_await NextFrame();
    CheckStability();
}

Routine BuildingPhysicsCondition::KeepChecking() {
    while (!IsFalling) {
        co_await Seconds(m_CheckStabilityInterval);
        CheckStability();
    }
}

bool BuildingPhysicsCondition::CheckPlacingCondition() {
    return !m_CanPlaceOnlyIfStable || m_IsSleeping || CheckStability();
}

bool BuildingPhysicsCondition::CheckStability() {
    const auto* part = GetComponent<BuildingPart>();
    const bool stable = m_IsSleeping || std::ranges::all_of(m_Points, [part](const StabilityRay& point) {
                            return point.IsStable(part);
                        });
    if (m_ShowDebugs && !m_IsSleeping && !m_Points.empty())
        Log::Info(std::string("<b>Brevalt</b> : The Building Part is ") + (stable ? "" : "not ") + "stable.");
    if (!stable) ApplyPhysics();
    return stable;
}

bool BuildingPhysicsCondition::StabilityRay::IsStable(const BuildingPart* part) const {
    if (!part) return false;
    const Vector3 center = part->transform.TransformPoint(m_Bounds.center);
    const Quaternion rotation = part->transform.Rotation();
    const std::vector<Collider*> own = part->Colliders();
    const auto near =
        PhysicsExtension::GetNeighborsType<Collider>(center, m_Bounds.extents, rotation, m_LayerMask, Triggers::Ignore);
    return std::ranges::any_of(near, [&](Collider* collider) {
        if (!collider || std::ranges::find(own, collider) != own.end()) return false;
        const auto* support = collider->GetComponentInParent<BuildingPhysicsCondition>();
        if (support && support->IsFalling) return false;
        const auto* other = collider->GetComponentInParent<BuildingPart>();
        return m_RequireAnyCollider ||
               (other && std::ranges::count(m_RequireType, other->m_GeneralSettings.m_Type) > 0);
    });
}

bool BuildingPhysicsCondition::StabilityRay::Touches(const BuildingPart& other, const Transform& part) const {
    const Vector3 center = part.TransformPoint(m_Bounds.center);
    return std::ranges::any_of(other.Colliders(), [&](const Collider* collider) {
        const Vector3 nearest = part.Rotation().Inverse() * (collider->ClosestPoint(center) - center);
        return !collider->IsTrigger() && Bounds{{}, m_Bounds.extents}.Contains(nearest);
    });
}

void BuildingPhysicsCondition::ApplyPhysics() {
    auto* part = GetComponent<BuildingPart>();
    if (IsFalling || !part || !part->IsStanding()) return;
    IsFalling = true;
    part->takenAwayBy = lostBy;
    part->ChangeState(StateType::PLACED);  // ends the marking, in case a player is pointing at the part
    OnFallingBuildingPartEvent();
    if (lostBy == Realtime().Me().Number()) PlotAreaSaveManager::MovedByPlayer(gameObject);
    for (auto* mesh : GetComponentsInChildren<MeshCollider>(true)) mesh->SetConvex(true);
    for (BuildingSocket* socket : part->Sockets()) socket->IsDisabled = true;
    auto* body = GetComponent<Body>();
    if (!body) body = &gameObject.AddComponent<Body>();
    body->SetUsesGravity(true);
    body->SetKinematic(false);
    body->SetContinuous(true);
    Destroy(part);
    StartRoutine(RemoveFallen());
}

// Removes the part from the room, not only here: players who join later would find it standing again.
Routine BuildingPhysicsCondition::RemoveFallen() {
    co_await Seconds(m_FallingTime);
    // Only the device that decides for the part removes it, and that may be another one by now.
    co_await Until([this] { return DecidesFor(gameObject); });
    game::Remove(gameObject);
}

}  // namespace game::BrevaltCOnline
