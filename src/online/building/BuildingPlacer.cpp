#include "online/building/BuildingPlacer.h"

#include <algorithm>
#include <cmath>

#include "core/Layers.h"
#include "engine/base/Log.h"
#include "engine/base/World.h"
#include "engine/input/Input.h"
#include "engine/math/MathHelpers.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"
#include "online/building/BuildingConditions.h"
#include "online/building/BuildingManager.h"
#include "online/building/BuildingPart.h"
#include "online/building/BuildingSocket.h"
#include "online/building/GameInputHandler.h"
#include "online/building/KitMath.h"
#include "player/GamePlayStatsTracker.h"

namespace game::BrevaltCOnline {

using StateType = BuildingPart::StateType;

// --- The player's view ---

Ray BuildingPlacer::RaycastSettings::GetRay() const {
    const Camera* camera = m_Camera ? m_Camera.Get() : Camera::Main();
    if (!camera) {
        Log::Warning("<b>Brevalt</b> : BuildingPlacer component require a camera to work properly!");
        return {{}, {}};
    }
    switch (m_ViewType) {
        case RaycastType::THIRD_PERSON_VIEW:
            if (!m_FromTransform) return {{}, {}};
            return {m_FromTransform->Position() + m_FromTransform->Rotation() * m_OffsetPosition,
                    camera->transform.Forward()};
        case RaycastType::TOP_DOWN_VIEW:
            return camera->ScreenPointToRay(Input().MousePosition() + Vector2(m_OffsetPosition));
        case RaycastType::FIRST_PERSON_VIEW: break;
    }
    const Ray middle = camera->ViewportPointToRay({0.5f + m_OffsetPosition.x, 0.5f + m_OffsetPosition.y});
    return {middle.At(m_OffsetPosition.z), camera->transform.Forward()};
}

const Transform* BuildingPlacer::RaycastSettings::GetCaster() const {
    if (m_ViewType == RaycastType::THIRD_PERSON_VIEW) return m_FromTransform.Get();
    const Camera* camera = m_Camera ? m_Camera.Get() : Camera::Main();
    return camera ? &camera->transform : nullptr;
}

bool BuildingPlacer::CloseFromPosition(Vector3 point) const {
    if (m_RaycastSettings.m_ViewType == RaycastSettings::RaycastType::TOP_DOWN_VIEW) return true;
    const Transform* caster = m_RaycastSettings.GetCaster();
    return caster && Vector3::Distance(caster->Position(), point) < m_RaycastSettings.m_Distance;
}

bool BuildingPlacer::IsWithinReach(const BuildingPart& part) const {
    return m_RaycastSettings.m_MaxDistance == 0 || CloseFromPosition(part.transform.Position());
}

BuildingPart* BuildingPlacer::GetTargetBuildingPart() const {
    const RaycastHit hit =
        Physics().Raycast(m_RaycastSettings.GetRay(), m_RaycastSettings.Length(), m_RaycastSettings.m_LayerMask);
    auto* part = hit ? hit.collider->GetComponentInParent<BuildingPart>() : nullptr;
    return part && part->State() != StateType::PREVIEW ? part : nullptr;
}

// --- Modes ---

void BuildingPlacer::Start() {
    m_SnappingSettings.m_LayerMask |= Layer::Mask(Layer::Socket);
    const auto manager = BuildingManager::Instance();
    if (manager && !m_SelectedBuildingPart && !manager->m_BuildingPartReferences.empty())
        SelectBuildingPart(manager->m_BuildingPartReferences.front().Get());
}

BaseInputHandler* BuildingPlacer::GetInputHandler() {
    if (!m_InputHandler) m_InputHandler = GetComponent<BaseInputHandler>();
    return m_InputHandler.Get();
}

void BuildingPlacer::Update() {
    if (m_BuildMode == BuildMode::NONE) return;
    m_BuildMode == BuildMode::PLACE ? HandlePlacingMode() : HandleTargetMode();
    HandlePreviewMaterials();
}

void BuildingPlacer::ChangeBuildMode(BuildMode mode, bool endPreview) {
    if (endPreview) CancelPreview();
    m_LastBuildMode = std::exchange(m_BuildMode, mode);
    OnChangedBuildModeEvent(mode);
}

void BuildingPlacer::SelectBuildingPart(const BuildingPart* part) {
    const auto manager = BuildingManager::Instance();
    if (!part || !manager) return;
    m_SelectedBuildingPart = manager->GetBuildingPartByIdentifier(part->m_GeneralSettings.m_Identifier);
    OnChangedBuildingPartEvent(m_SelectedBuildingPart.Get());
}

// Marks the part that the player points at.
void BuildingPlacer::HandleTargetMode() {
    m_CurrentPreview = GetTargetBuildingPart();
    if (m_LastPreview && m_LastPreview != m_CurrentPreview) m_LastPreview->ChangeState(StateType::PLACED);
    m_LastPreview = m_CurrentPreview;
    if (m_CurrentPreview)
        m_CurrentPreview->ChangeState(m_BuildMode == BuildMode::EDIT ? StateType::EDIT : StateType::DESTROY);
}

void BuildingPlacer::HandlePreviewMaterials() const {
    if (!m_CurrentPreview) return;
    const auto& looks = m_CurrentPreview->m_PreviewSettings;
    m_CurrentPreview->UpdatePreviewMaterials(m_BuildMode == BuildMode::EDIT ? looks.m_EditingColor
                                             : m_BuildMode == BuildMode::PLACE && CanPlacing()
                                                 ? looks.m_PlacingColor
                                                 : looks.m_DestroyingColor);
}

// --- The ghost ---

BuildingPart* BuildingPlacer::CreatePreview(const BuildingPart* original) {
    if (!original) return nullptr;
    Log::Info("build part:" + original->Name());
    const RaycastHit hit =
        Physics().Raycast(m_RaycastSettings.GetRay(), m_RaycastSettings.Length(), m_RaycastSettings.m_LayerMask);
    m_CurrentPreview = Instantiate(original->gameObject, hit ? hit.point : Vector3::Zero, Quaternion::Identity)
                           .GetComponent<BuildingPart>();
    m_CurrentPreview->ChangeState(StateType::PREVIEW);
    m_CurrentPreviewDefaultScale = m_CurrentPreview->transform.LocalScale();
    return m_CurrentPreview.Get();
}

void BuildingPlacer::CancelPreview() {
    if (!m_CurrentPreview) return;
    if (m_CurrentPreview == edited.part) {
        edited.part->transform.SetPose(edited.pose.position, edited.pose.rotation);
        edited.part->transform.SetLocalScale(edited.scale);
        edited.part->ChangeState(StateType::PLACED);
    } else if (m_CurrentPreview->State() == StateType::PREVIEW) {
        Destroy(m_CurrentPreview->gameObject);
    } else {
        m_CurrentPreview->ChangeState(StateType::PLACED);
    }
    edited = {};
    if (m_PreviewSettings.m_ResetRotation) *m_CurrentPreviewRotation = {};
    m_CurrentPreview = {};
}

void BuildingPlacer::RotatePreview(bool inverse) {
    if (m_CurrentPreview)
        *m_CurrentPreviewRotation += m_CurrentPreview->m_PreviewSettings.m_RotateAxis * (inverse ? -1.0f : 1.0f);
}

void BuildingPlacer::HandlePlacingMode() {
    if (!m_CurrentPreview)
        CreatePreview(m_SelectedBuildingPart.Get());
    else if (FindClosestSocket())
        HandleSnapping();
    else
        HandleFree();
}

// --- Sockets ---

bool BuildingPlacer::IsHidden(const Collider& socket, const Ray& view) const {
    if (m_RaycastSettings.m_Through) return false;
    const RaycastHit hit =
        Physics().Linecast(view.origin, socket.GetBounds().ClosestPoint(view.origin), m_RaycastSettings.m_LayerMask);
    return hit && hit.collider->GetComponentInParent<BuildingPart>();
}

bool BuildingPlacer::FindClosestSocket() {
    const auto* basics = m_CurrentPreview->TryGetCondition<BuildingBasicsCondition>();
    if (basics && basics->m_IgnoreSocket) return false;
    m_CurrentSocket = {};
    const Ray view = m_RaycastSettings.GetRay();
    if (m_SnappingSettings.m_Type == SnappingSettings::DetectionType::RAYCAST) {
        for (const RaycastHit& hit : Physics().RaycastAll(view, m_RaycastSettings.m_Distance,
                                                          m_SnappingSettings.m_LayerMask, Triggers::Include))
            if (auto* socket = hit.collider->GetComponent<BuildingSocket>()) m_CurrentSocket = socket;
        return bool(m_CurrentSocket);
    }
    const Transform* caster = m_RaycastSettings.GetCaster();
    if (!caster) return false;
    float best = m_SnappingSettings.m_MaxAngle;
    for (Collider* collider : Physics().OverlapSphere(caster->Position(), m_RaycastSettings.m_Distance,
                                                      m_SnappingSettings.m_LayerMask, Triggers::Include)) {
        auto* socket = collider->GetComponent<BuildingSocket>();
        if (!socket || !socket->IsFitting(m_CurrentPreview.Get())) continue;
        const Vector3 place = socket->transform.Position();
        const float angle = Vector3::Angle(view.direction, place - view.origin);
        if (angle >= best || !CloseFromPosition(place) || IsHidden(*collider, view) ||
            socket->IsBusy(*m_CurrentPreview))
            continue;
        best = angle;
        m_CurrentSocket = socket;
    }
    return bool(m_CurrentSocket);
}

void BuildingPlacer::HandleSnapping() {
    if (const auto* point = m_CurrentSocket->GetOffset(*m_CurrentPreview))
        m_CurrentSocket->Snap(m_CurrentPreview.Get(), *point, *m_CurrentPreviewRotation);
    m_CurrentPreview->AttachedBuildingSocket = m_CurrentSocket;
    if (!CanPlacing()) HandleFree();
}

// --- Without a socket ---

void BuildingPlacer::HandleFree() {
    BuildingPart& ghost = *m_CurrentPreview;
    const auto& rules = ghost.m_PreviewSettings;
    ghost.AttachedBuildingSocket = {};
    Quaternion rotation = Quaternion::Euler(*m_CurrentPreviewRotation);
    const Transform* caster = m_RaycastSettings.GetCaster();
    if (m_PreviewSettings.m_LockRotation && caster && m_SelectedBuildingPart)
        rotation = Quaternion::Euler(0, caster->EulerAngles().y, 0) *
                   m_SelectedBuildingPart->transform.LocalRotation() * rotation;
    ghost.transform.SetRotation(rotation);
    ghost.transform.SetLocalScale(m_CurrentPreviewDefaultScale);

    const RaycastHit hit =
        Physics().Raycast(m_RaycastSettings.GetRay(), m_RaycastSettings.Length(), m_RaycastSettings.m_LayerMask);
    if (!hit) {
        ghost.transform.SetPosition(GetLookPosition(GetLookDistance()));
        return;
    }
    ghost.transform.SetPosition(GetLookPosition(hit.point));
    if (rules.m_CanMovingIfPlaceable) {
        if (CanPlacing())
            m_LastAllowedPosition = ghost.transform.Position();
        else
            ghost.transform.SetPosition(m_LastAllowedPosition);
    }
    if (rules.m_RotateAccordingAngle) AlignWith(hit.normal);
    if (rules.m_ClampRotation)
        ghost.transform.SetEulerAngles(
            MathExtension::Clamp(ghost.transform.EulerAngles(), rules.m_ClampMinRotation, rules.m_ClampMaxRotation));
}

void BuildingPlacer::AlignWith(Vector3 normal) const {
    using Axis = BuildingPart::PreviewSettings::Axis;
    constexpr Vector3 axes[] = {{0, 0, 1}, {0, 0, -1}, {-1, 0, 0}, {1, 0, 0}, {0, 1, 0}, {0, -1, 0}};
    const Axis axis = m_CurrentPreview->m_PreviewSettings.m_RotateAccordingAxis;
    Transform& ghost = m_CurrentPreview->transform;
    ghost.SetRotation(Quaternion::FromToRotation(ghost.Rotation() * axes[int(axis)], normal) * ghost.Rotation());
}

Vector3 BuildingPlacer::GetLookPosition(Vector3 point) const {
    const auto& rules = m_CurrentPreview->m_PreviewSettings;
    point += rules.m_OffsetPosition;
    if (rules.m_ClampPosition) point = MathExtension::Clamp(point, rules.m_ClampMinPosition, rules.m_ClampMaxPosition);
    switch (m_PreviewSettings.m_Type) {
        case PreviewSettings::MovementType::SMOOTH:
            return Vector3::Lerp(m_CurrentPreview->transform.Position(), point,
                                 m_PreviewSettings.m_MovementSmoothTime * Time().Delta());
        case PreviewSettings::MovementType::GRID:
            return MathExtension::Grid(m_PreviewSettings.m_MovementGridSize, m_PreviewSettings.m_MovementGridOffset,
                                       point);
        default: return point;
    }
}

// The place for a ghost when the view hits nothing: at the end of the player's reach, as low as the ground below the
// ghost.
Vector3 BuildingPlacer::GetLookDistance() const {
    const Transform* caster = m_RaycastSettings.GetCaster();
    if (!caster) return m_CurrentPreview->transform.Position();
    const Vector3 point = caster->Position() + caster->Forward() * m_RaycastSettings.Length();
    const Vector3 above = m_CurrentPreview->transform.Position() + Vector3::Up * 0.3f;
    const auto below =
        Physics().RaycastAll({above, Vector3::Down}, INFINITY, m_RaycastSettings.m_LayerMask, Triggers::Usual, 5);
    return below.empty() ? point : point.WithY(below.back().point.y);
}

// --- Placing, removing, editing ---

bool BuildingPlacer::CanPlacing() const {
    return m_CurrentPreview && IsWithinReach(*m_CurrentPreview) && m_CurrentPreview->CheckPlacingCondition();
}

bool BuildingPlacer::CanDestroy() const {
    BuildingPart* target = GetTargetBuildingPart();
    return target && IsWithinReach(*target) && target->CheckDestroyCondition();
}

bool BuildingPlacer::CanEditing() const {
    BuildingPart* target = GetTargetBuildingPart();
    return target && IsWithinReach(*target) && target->CheckEditingCondition();
}

bool BuildingPlacer::PlacingBuildingPart() {
    const auto manager = BuildingManager::Instance();
    if (!manager || !CanPlacing()) return false;
    const Transform& ghost = m_CurrentPreview->transform;
    const auto* original = manager->GetBuildingPartByIdentifier(m_CurrentPreview->m_GeneralSettings.m_Identifier);
    if (!manager->PlaceBuildingPart(original, ghost.Position(), ghost.EulerAngles(), ghost.LocalScale())) return false;
    if (m_CurrentPreview == edited.part) {  // the new part replaces the one that was edited
        manager->DestroyBuildingPart(edited.part.Get());
        edited = {};
        m_CurrentPreview = {};
    } else if (auto* stats = GamePlayStatsTracker::Instance()) {
        stats->AddSpawnedItem(1);
    }
    if (m_LastBuildMode == BuildMode::EDIT)
        ChangeBuildMode(BuildMode::EDIT, true);
    else
        CancelPreview();
    PlayOneOf(m_AudioSettings.m_PlacingAudioClips);
    return true;
}

bool BuildingPlacer::DestroyBuildingPart() {
    const auto manager = BuildingManager::Instance();
    if (!manager || !CanDestroy()) return false;
    manager->DestroyBuildingPart(GetTargetBuildingPart());
    m_CurrentPreview = m_LastPreview = {};
    PlayOneOf(m_AudioSettings.m_DestroyAudioClips);
    return true;
}

bool BuildingPlacer::EditingBuildingPart() {
    if (!CanEditing()) return false;
    BuildingPart* target = GetTargetBuildingPart();
    Transform& place = target->transform;
    SelectBuildingPart(target);
    if (!target->m_PreviewSettings.m_RotateAccordingAngle) *m_CurrentPreviewRotation = place.EulerAngles();
    m_CurrentPreviewDefaultScale = place.LocalScale();
    edited = {Ref<BuildingPart>(target), {place.Position(), place.Rotation()}, place.LocalScale()};
    m_CurrentPreview = target;
    m_LastPreview = {};
    target->ChangeState(StateType::PREVIEW);
    ChangeBuildMode(BuildMode::PLACE, false);
    PlayOneOf(m_AudioSettings.m_EditingAudioClips);
    return true;
}

void BuildingPlacer::PlayOneOf(const std::vector<AudioClipRef>& clips) const {
    if (m_AudioSettings.m_AudioSource && !clips.empty())
        m_AudioSettings.m_AudioSource->PlayOneShot(Random().Pick(clips));
}

}  // namespace game::BrevaltCOnline
