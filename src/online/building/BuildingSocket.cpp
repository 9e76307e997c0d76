#include "online/building/BuildingSocket.h"

#include <algorithm>

#include "core/Extentions.h"
#include "core/Layers.h"
#include "engine/base/Log.h"
#include "engine/physics/SphereCollider.h"
#include "online/building/BuildingConditions.h"
#include "online/building/BuildingManager.h"
#include "online/building/BuildingPart.h"

namespace game::BrevaltCOnline {

using MatchType = BuildingSocket::SnappingPointSettings::MatchType;

void BuildingSocket::OnEnable() {
    if (const auto manager = BuildingManager::Instance()) manager->RegisterBuildingSocket(this);
    auto* collider = GetComponent<SphereCollider>();
    if (!collider) {
        collider = &gameObject.AddComponent<SphereCollider>();
        collider->SetTrigger(true);
        gameObject.SetLayer(Layer::Socket);
    }
    collider->SetRadius(m_SocketRadius);
    ClearPreview();
}

void BuildingSocket::OnDestroy() {
    if (m_IsQuitting) return;
    if (const auto manager = BuildingManager::Instance()) manager->UnregisterBuildingSocket(this);
}

BuildingPart* BuildingSocket::GetBuildingPart() const { return GetComponentInParent<BuildingPart>(true); }

const BuildingSocket::SnappingPointSettings* BuildingSocket::GetOffset(const BuildingPart& part) const {
    const auto& wanted = part.m_GeneralSettings;
    const auto found = std::ranges::find_if(m_SnappingPoints, [&](const SnappingPointSettings& point) {
        if (point.m_MatchBy == MatchType::BUILDING_PART_TYPE) return point.m_Type == wanted.m_Type;
        return point.m_BuildingPart && point.m_BuildingPart->m_GeneralSettings.m_Identifier == wanted.m_Identifier;
    });
    return found == m_SnappingPoints.end() ? nullptr : &*found;
}

bool BuildingSocket::IsFitting(const BuildingPart* part) const { return part && !IsDisabled && GetOffset(*part); }

bool BuildingSocket::IsBusy(const BuildingPart& part) {
    using Extensions = BrevaltCOnline::Features::Runtime::Extensions::PhysicsExtension;
    const auto near = Extensions::GetNeighborsType<BuildingPart>(transform.Position(), Vector3::One * 0.25f,
                                                                 transform.Rotation(), AllLayers, Triggers::Ignore);
    const BuildingPart* own = GetBuildingPart();
    const auto isAlike = [&](const BuildingPart* other) {
        return other && other != own && other->m_GeneralSettings.m_Identifier == part.m_GeneralSettings.m_Identifier;
    };
    m_SocketBusy = std::ranges::any_of(near, isAlike);
    const auto manager = BuildingManager::Instance();
    const SnappingPointSettings* point = GetOffset(part);
    if (m_SocketBusy || !manager || !point) return m_SocketBusy;
    // The box misses stairs, which pass above their socket, and open doorways.
    const Vector3 place = transform.TransformPoint(point->m_Position);
    m_SocketBusy = std::ranges::any_of(manager->RegisteredBuildingParts(), [&](const Ref<BuildingPart>& other) {
        return isAlike(other.Get()) && other->IsStanding() &&
               Vector3::Distance(other->transform.Position(), place) < 0.05f;
    });
    return m_SocketBusy;
}

bool BuildingSocket::Snap(BuildingPart* part, const SnappingPointSettings& point, Vector3 extraRotation) const {
    if (!part) return false;
    const Vector3 turn = point.m_Rotation + (part->m_PreviewSettings.m_CanRotateOnSocket ? extraRotation : Vector3());
    part->transform.SetPose(transform.TransformPoint(point.m_Position), transform.Rotation() * Quaternion::Euler(turn));
    const Transform* frame = transform.Parent() ? transform.Parent() : &transform;
    // Makes the part slightly larger than its neighbour, so that their faces don't flicker.
    part->transform.SetLocalScale((point.m_Scale != Vector3::One ? point.m_Scale : frame->LocalScale()) * 1.0001f);
    return true;
}

BuildingPart* BuildingSocket::GetOffsetBuildingPart(const SnappingPointSettings& point) const {
    const auto manager = BuildingManager::Instance();
    if (!manager) return nullptr;
    const auto warn = [](std::string_view what, const std::string& name) {
        Log::Warning("<b>Brevalt</b> : Building Part with the " + std::string(what) + " <b>" + name +
                     "</b> doesn't not exist in the Building Manager.");
    };
    if (point.m_MatchBy == MatchType::BUILDING_PART_TYPE) {
        BuildingPart* part = manager->GetBuildingPartByCategory(point.m_Type);
        if (!part) warn("category", point.m_Type);
        return part;
    }
    if (!point.m_BuildingPart) return nullptr;
    BuildingPart* part = manager->GetBuildingPartByIdentifier(point.m_BuildingPart->m_GeneralSettings.m_Identifier);
    if (!part) warn("name", point.m_BuildingPart->m_GeneralSettings.m_Name);
    return part;
}

void BuildingSocket::ShowPreview(const SnappingPointSettings& point) {
    BuildingPart* original = GetOffsetBuildingPart(point);
    if (!original) return;
    GameObject& copy = Instantiate(original->gameObject, transform.Position(), transform.Rotation());
    auto* ghost = copy.GetComponent<BuildingPart>();
    ghost->ChangeState(BuildingPart::StateType::PREVIEW);
    copy.name = "Preview";
    copy.GetTransform().SetParent(&transform);
    Snap(ghost, point);
    auto* collision = ghost->TryGetCondition<BuildingCollisionCondition>();
    if (collision && !collision->CheckPlacingCondition())
        Destroy(copy);
    else
        m_Preview = Ref<BuildingPart>(ghost);
}

void BuildingSocket::ClearPreview() {
    for (Transform* child : transform.Children())
        if (child->Name().find("Preview") != std::string::npos) Destroy(child->gameObject);
    if (m_Preview) Destroy(m_Preview->gameObject);
    m_Preview = {};
}

}  // namespace game::BrevaltCOnline
