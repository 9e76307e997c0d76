// The area of a plot, and what is forbidden on it.
#include <algorithm>

#include "actors/CombatActorBase.h"
#include "content/SaveObject.h"
#include "core/Authority.h"
#include "engine/base/World.h"
#include "engine/nav/NavAgent.h"
#include "engine/physics/PhysicsWorld.h"
#include "modes/roleplay/plots/PlotArea.h"
#include "online/building/BuildingPart.h"
#include "online/building/BuildingSocket.h"
#include "world/BuildingComponent.h"

namespace game {

namespace {

bool IsUsable(const Ref<Collider>& area) { return area && area->Enabled() && area->gameObject.ActiveInHierarchy(); }

// Returns whether a collider of this template or ghost will be on once the object has been built.
bool WillWork(const Collider& part, const GameObject& object) {
    for (const Transform* each = &part.transform; each != &object.GetTransform(); each = each->Parent())
        if (!each->gameObject.ActiveSelf()) return false;
    // Ghosts of the construction kit have all their colliders off but the sockets, which reach beyond the part.
    if (object.GetComponent<BrevaltCOnline::BuildingPart>())
        return !part.GetComponent<BrevaltCOnline::BuildingSocket>();
    return part.Enabled();
}

}  // namespace

bool PlotArea::HasBuildArea() const { return std::ranges::any_of(_buildAreaColliders, IsUsable); }

bool PlotArea::ContainsPosition(Vector3 point) const {
    return std::ranges::any_of(_buildAreaColliders, [&](const Ref<Collider>& area) {
        return IsUsable(area) && area->GetBounds().Contains(point) &&
               Vector3::Distance(area->ClosestPoint(point), point) < 0.01f;
    });
}

bool PlotArea::IsNear(Vector3 point) const {
    constexpr float widest = 5;  // metres that a house may reach across the border, such as a balcony with its railing
    return std::ranges::any_of(_buildAreaColliders, [&](const Ref<Collider>& area) {
        if (!IsUsable(area)) return false;
        const Bounds bounds = area->GetBounds();
        return Bounds(bounds.center, bounds.extents + Vector3::One * widest).Contains(point);
    });
}

bool PlotArea::TryGetPlotAt(Vector3 point, PlotArea*& plot) {
    const auto found = std::ranges::find_if(
        *activePlots, [&](const Ref<PlotArea>& each) { return each && each->ContainsPosition(point); });
    plot = found == activePlots->end() ? nullptr : found->Get();
    return plot;
}

bool PlotArea::IsInsideAnyPlot(Vector3 point) {
    PlotArea* plot;
    return TryGetPlotAt(point, plot);
}

bool PlotArea::CanBuildAt(Vector3 point, const std::string& playerId) {
    PlotArea* plot;
    return !TryGetPlotAt(point, plot) || plot->CanBuild(playerId);
}

bool PlotArea::IsPlayerProtectedAt(Vector3 point, const std::string& playerId) {
    PlotArea* plot;
    return TryGetPlotAt(point, plot) && plot->IsOwner(playerId);
}

bool PlotArea::IsBuildingProtectedFromErase(const GameObject& object) {
    const auto* part = object.GetComponentInParent<BuildingComponent>(true);
    if (!part && object.Tag() != "Buildings") return false;
    return IsInsideAnyPlot((part ? part->gameObject : object).GetTransform().Position());
}

Vector3 PlotArea::GetOutsidePosition(Vector3 point) const {
    const Collider* nearest = nullptr;
    float best = INFINITY;
    for (const Ref<Collider>& area : _buildAreaColliders) {
        if (!IsUsable(area)) continue;
        const float distance = Vector3::Distance(area->ClosestPoint(point), point);
        if (distance >= best) continue;
        nearest = area.Get();
        best = distance;
    }
    if (!nearest) return point;
    const Bounds bounds = nearest->GetBounds();
    Vector3 way = (point - bounds.center).WithY(0);
    way = way.Length() < 0.01f ? Vector3::Forward : way.Normalized();
    const Vector3 far = (bounds.center + way * (bounds.extents.Length() + 10)).WithY(point.y);
    return (nearest->ClosestPoint(far) + way * _outsideSpawnOffset).WithY(point.y);
}

bool PlotArea::TryMovePositionOutsidePlot(Vector3 point, Vector3& outside) {
    PlotArea* plot;
    const bool moves = TryGetPlotAt(point, plot);
    outside = moves ? plot->GetOutsidePosition(point) : point;
    return moves;
}

bool PlotArea::TryGetBuildDeniedReason(Vector3 point, const std::string& playerId, std::string& reason) {
    PlotArea* plot;
    reason.clear();
    if (!TryGetPlotAt(point, plot) || plot->CanBuild(playerId)) return false;
    reason = plot->IsOwned() ? "You can build only on your plot." : "Buy this plot before building.";
    return true;
}

bool PlotArea::TryGetBuildDeniedReason(const GameObject& object, const Pose& pose, const std::string& playerId,
                                       std::string& reason) {
    if (TryGetBuildDeniedReason(pose.position, playerId, reason)) return true;
    if (!CrossesFence(object, pose)) return false;
    reason = "Object intersects the plot fence.";
    return true;
}

bool PlotArea::CrossesFence(const GameObject& object, const Pose& pose) {
    constexpr float deepest = 0.001f;  // metres
    static const Static<Ref<GameObject>> fence;
    if (activePlots->empty()) return false;
    if (!*fence) *fence = Ref<GameObject>(GameObject::Find("RPfanceBig-City"));
    if (!*fence) return false;
    const Transform& root = object.GetTransform();
    const Quaternion back = root.Rotation().Inverse();
    const SaveObject* save = object.GetComponent<SaveObject>();
    const Quaternion turned = pose.rotation * Quaternion::Euler(save ? save->spawnRotationOffset : Vector3::Zero);
    for (const Collider* part : object.GetComponentsInChildren<Collider>(true)) {
        if (!WillWork(*part, object)) continue;
        Pose place{part->transform.Position(), part->transform.Rotation()};
        if (object.IsTemplate())
            place = {pose.position + turned * (back * (place.position - root.Position())),
                     turned * (back * place.rotation)};
        for (const Collider* bar : (*fence)->GetComponentsInChildren<Collider>()) {
            if (!bar->Enabled() || bar->IsTrigger()) continue;
            Vector3 way;
            float depth = 0;
            const Pose barPlace{bar->transform.Position(), bar->transform.Rotation()};
            if (Physics().Overlap(*part, place, *bar, barPlace, way, depth) && depth > deepest) return true;
        }
    }
    return false;
}

// --- Actors that walk onto the plot ---

// OnTriggerEnter would be too early: it comes when an actor touches the border, and its position is still outside.
void PlotArea::OnTriggerStay(Collider& other) {
    if (!_pushActorsOutside || !IsOwned()) return;
    auto* actor = other.GetComponentInParent<CombatActorBase>();
    if (!actor || !MovesHere(actor->gameObject) || !ContainsPosition(actor->transform.Position())) return;
    const double now = Time().Now();
    std::erase_if(nextPushes, [&](auto& push) { return !push.first || push.second <= now; });
    if (std::ranges::count(nextPushes, Ref<CombatActorBase>(actor), &decltype(nextPushes)::value_type::first)) return;
    nextPushes.emplace_back(actor, now + _pushActorInterval);
    const Vector3 outside = GetOutsidePosition(actor->transform.Position());
    auto* agent = actor->GetComponent<NavAgent>();
    if (agent && agent->Enabled())
        agent->Warp(outside);
    else
        actor->transform.SetPosition(outside);
}

}  // namespace game
