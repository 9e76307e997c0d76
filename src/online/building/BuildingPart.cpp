#include "online/building/BuildingPart.h"

#include <algorithm>
#include <cmath>

#include "core/Authority.h"
#include "core/CustomGameplayTools.h"
#include "engine/base/World.h"
#include "engine/data/Resources.h"
#include "engine/net/RealtimeClient.h"
#include "engine/physics/PhysicsWorld.h"
#include "modes/arena/SoccerBall.h"
#include "modes/roleplay/plots/PlotArea.h"
#include "modes/roleplay/plots/PlotAreaSaveManager.h"
#include "online/building/BuildersMark.h"
#include "online/building/BuildingArea.h"
#include "online/building/BuildingConditions.h"
#include "online/building/BuildingGroup.h"
#include "online/building/BuildingManager.h"
#include "online/building/BuildingSocket.h"
#include "online/session/Belongings.h"
#include "online/session/KeptByRoom.h"

namespace game::BrevaltCOnline {

GameObject* BuildingPart::ModelSettings::GetModel() {
    if (m_Models.empty()) return nullptr;
    if (m_ModelIndex >= int(m_Models.size())) m_ModelIndex = 0;
    return m_Models[m_ModelIndex].Get();
}

void BuildingPart::OnEnable() {
    if (const auto manager = BuildingManager::Instance()) manager->RegisterBuildingPart(this);
    ChangeState(StateType::NONE);
}

void BuildingPart::Start() {
    if (m_PreviewSettings.m_Material)
        m_PreviewSettings.m_Material = std::make_shared<Material>(*m_PreviewSettings.m_Material);
    Renderers();
}

void BuildingPart::OnDestroy() {
    if (m_IsQuitting) return;
    if (AttachedBuildingArea) AttachedBuildingArea->UnregisterBuildingPart(this);
    if (AttachedBuildingGroup) AttachedBuildingGroup->UnregisterBuildingPart(this);
    const auto manager = BuildingManager::Instance();
    if (!manager) return;
    manager->UnregisterBuildingPart(this);
    manager->OnDestroyingBuildingPartEvent(this);
}

// --- Standing on all devices ---

void BuildingPart::OnNetworkInstantiated(NetworkView& view) {
    const ValueList& data = view.InstantiationData();
    const auto scale = data.empty() ? std::nullopt : data[0].To<Vector3>();
    const auto inGroup = data.size() < 2 ? std::nullopt : data[1].To<bool>();
    const auto fits = [](float size) { return size >= 0.01f && size <= 100; };  // false for NaN, too
    // A longer mark is none: it would fill the files of all who keep this house.
    constexpr size_t longestMark = 64;
    const auto mark = data.size() < 3 ? std::nullopt : data[2].To<std::string>();
    if (mark && mark->size() <= longestMark) buildersMark = *mark;
    const bool known = scale && fits(scale->x) && fits(scale->y) && fits(scale->z);
    Stand(known ? *scale : transform.LocalScale(), inGroup.value_or(true));
}

void BuildingPart::Stand(Vector3 scale, bool inGroup) {
    transform.SetLocalScale(scale);
    ChangeState(StateType::PLACED);
    const auto manager = BuildingManager::Instance();
    if (!manager) return;
    if (auto* area = manager->GetClosestBuildingArea(transform.Position())) area->RegisterBuildingPart(this);
    if (inGroup) {
        BuildingGroup* group = manager->GetClosestBuildingGroup(*this);
        (group ? *group : manager->CreateBuildingGroup(*this)).RegisterBuildingPart(this);
    }
    PlotAreaSaveManager::RegisterConstruction(*this);  // BuildingSaver asks whether the part belongs to a plot
    manager->OnPlacingBuildingPartEvent(this);
}

// On a plot only the plot's owner may demolish. Elsewhere: the player who placed the part or has built it on an earlier
// evening, and the one who opened the room, or the host while that one is away.
bool BuildingPart::MayDemolish(const Player& player, const std::string& secret) const {
    constexpr int opener = 1;
    if (PlotArea::IsInsideAnyPlot(transform.Position()))
        return PlotArea::CanBuildAt(transform.Position(), PlotArea::GetPlayerId(player));
    const NetworkView* view = ViewOf(gameObject);
    return !view || HasPlaced(player, view->Creator()) || BuildersMark::Proves(secret, buildersMark) ||
           (IsOf(player, opener) && !PlotAreaSaveManager::IsOfHouse(*this));
}

void BuildingPart::DemolishAsBuilder(const std::string& secret, const CallInfo& info) {
    const Player* sender =
        info.sender > 0 && Realtime().InRoom() ? Realtime().CurrentRoom()->Find(info.sender) : nullptr;
    if (sender && !MayDemolish(*sender, secret)) return;
    takenAwayBy = info.sender;
    shownSecret = secret;
    if (DecidesFor(gameObject)) game::Remove(gameObject);
}

static const TakesAway removalOfParts{"Demolish"};

// Both have the name that older games know. The arguments tell which of them is called.
MethodTable BuildingPart::Methods() {
    return Component::Methods().With({{"Demolish", &BuildingPart::Demolish, Caller::Anybody},
                                      {"Demolish", &BuildingPart::DemolishAsBuilder, Caller::Anybody}});
}

BuildingPart::SaveSettings BuildingPart::GetSaveData() const {
    return {m_GeneralSettings.m_Identifier, m_GeneralSettings.m_Name, transform.Position(),
            transform.EulerAngles(),        transform.LocalScale(),   buildersMark};
}

// --- Conditions ---

bool BuildingPart::Ask(bool (BuildingCondition::*question)()) {
    return std::ranges::all_of(GetComponents<BuildingCondition>(),
                               [question](BuildingCondition* condition) { return (condition->*question)(); });
}

bool BuildingPart::CheckPlacingCondition() { return Ask(&BuildingCondition::CheckPlacingCondition); }
bool BuildingPart::CheckDestroyCondition() { return Ask(&BuildingCondition::CheckDestroyCondition); }
bool BuildingPart::CheckEditingCondition() { return Ask(&BuildingCondition::CheckEditingCondition); }

// --- States ---

void BuildingPart::ChangeState(StateType state) {
    if (InstancedIndicatorObject) InstancedIndicatorObject->SetActive(state == StateType::PREVIEW);
    if (state == m_State) return;
    m_State = state;
    switch (state) {
        case StateType::PLACED:
            ShowDefaultMaterials();
            Freeze(false, true, true);
            break;
        case StateType::PREVIEW:
            ShowGhostMaterial();
            ShowPreviewIndicator();
            Freeze(true, false, false);
            break;
        case StateType::QUEUE:
            ShowGhostMaterial();
            UpdatePreviewMaterials(m_PreviewSettings.m_PlacingColor);
            Freeze(true, true, true);
            break;
        case StateType::DESTROY:
        case StateType::EDIT:
            ShowGhostMaterial();
            Freeze(true, true, false);
            break;
        case StateType::NONE: break;
    }
    const bool ghost = state == StateType::PREVIEW || state == StateType::QUEUE;
    for (const auto& object : m_PreviewSettings.m_DisableGameObjects)
        if (object) object->SetActive(!ghost);
    for (const auto& component : m_PreviewSettings.m_DisableComponents)
        if (component) component->SetEnabled(!ghost);
    SetSoccerBallCollisionIgnored(state != StateType::PLACED);
    OnChangedStateEvent(state);
}

void BuildingPart::Freeze(bool still, bool solid, bool sockets) {
    for (Body* body : GetComponentsInChildren<Body>(true)) body->SetKinematic(still);
    for (BuildingSocket* socket : Sockets()) socket->IsDisabled = !sockets;
    for (Collider* collider : Colliders())
        if (!collider->GetComponent<BuildingSocket>()) collider->SetEnabled(solid);
}

std::vector<BuildingSocket*> BuildingPart::Sockets() const { return GetComponentsInChildren<BuildingSocket>(true); }

// Lets the soccer ball pass through ghosts and through parts that are marked, as it must not be pushed by them.
void BuildingPart::SetSoccerBallCollisionIgnored(bool ignored) {
    if (m_SoccerBallCollisionIgnored == ignored) return;
    m_SoccerBallCollisionIgnored = ignored;
    for (SoccerBall* ball : FindComponents<SoccerBall>())
        for (Collider* collider : Colliders()) ball->SetCollisionIgnored(collider, ignored);
}

// --- Looks ---

bool BuildingPart::IsIgnored(const Renderer& renderer) const {
    return std::ranges::any_of(m_PreviewSettings.m_IgnoreRenderers,
                               [&](const Ref<Renderer>& ignored) { return ignored.Get() == &renderer; });
}

std::vector<Renderer*> BuildingPart::Renderers() {
    std::vector<Renderer*> all = GetComponentsInChildren<Renderer>(true);
    for (Renderer* renderer : all)
        if (!IsIgnored(*renderer)) m_DefaultMaterials.try_emplace(Ref<Renderer>(renderer), renderer->materials);
    return all;
}

void BuildingPart::ShowGhostMaterial() {
    MaterialRef& ghost = m_PreviewSettings.m_Material;
    if (!ghost) ghost = Resources().Load<Material>("Materials/Default_Preview");
    for (Renderer* renderer : Renderers())
        if (renderer->Enabled() && !IsIgnored(*renderer)) std::ranges::fill(renderer->materials, ghost);
}

void BuildingPart::ShowDefaultMaterials() {
    for (Renderer* renderer : Renderers())
        if (const auto found = m_DefaultMaterials.find(Ref<Renderer>(renderer)); found != m_DefaultMaterials.end())
            renderer->materials = found->second;
}

void BuildingPart::UpdatePreviewMaterials(Color color) {
    for (Renderer* renderer : Renderers())
        if (!IsIgnored(*renderer))
            for (int i = 0; i < int(renderer->materials.size()); ++i) renderer->OwnMaterial(i).color = color;
}

void BuildingPart::ShowPreviewIndicator() {
    const auto& indicator = m_PreviewSettings.m_IndicatorSettings;
    if (!indicator.m_Object || InstancedIndicatorObject) return;
    InstancedIndicatorObject = Instantiate(*indicator.m_Object, &transform);
    InstancedIndicatorObject->GetTransform().SetLocalPose({}, Quaternion::Identity);
    InstancedIndicatorObject->GetTransform().SetLocalScale(Vector3::One);
}

}  // namespace game::BrevaltCOnline
