#include "online/editor/CompositeCharacters.h"

#include "engine/render/Renderer.h"
#include "online/play/OnlineCombatActorBase.h"

namespace game::TarnwickOnline {

void ShowPart(const std::vector<Ref<GameObject>>& group, int id) {
    for (int i = 0; i < int(group.size()); ++i)
        if (group[i]) group[i]->SetActive(i == id);
}

// --- Toilets ---

using ToiletPart = ToiletCharacterPartType;
using AgentPart = AgentCharacterPartType;

int& CompositeToilet::RendererDataPreset::IdOf(ToiletPart type) {
    switch (type) {
        case ToiletPart::Colors: return ColorsId;
        case ToiletPart::Heads: return HeadsId;
        case ToiletPart::Accessories: return AccessoriesId;
        case ToiletPart::Platforms: return PlatformsId;
        case ToiletPart::Arms: return ArmsId;
        case ToiletPart::Systems: return SystemsId;
        default: return ToiletsId;
    }
}

void CompositeToilet::SetPart(const ToiletsPartsPreset& preset) {
    switch (preset.Type) {
        case ToiletPart::Toilets: return ShowPart(_parts.Toilets, preset.Id);
        case ToiletPart::Heads: return ShowPart(_parts.Heads, preset.Id);
        case ToiletPart::Accessories: return ShowPart(_parts.Accessories, preset.Id);
        case ToiletPart::Platforms: {
            const bool stands = preset.Id >= 0 && preset.Id < int(platformHeights.size());
            transform.SetLocalPosition({0, stands ? platformHeights[preset.Id] : 0, 0});
            return ShowPart(_parts.Platforms, preset.Id);
        }
        case ToiletPart::Arms: return ShowPart(_parts.Arms, preset.Id);
        case ToiletPart::Systems: return ShowPart(_parts.Systems, preset.Id);
        case ToiletPart::Colors: break;
    }
    for (const Ref<GameObject>& toilet : _parts.Toilets)
        for (Renderer* renderer : toilet->GetComponentsInChildren<Renderer>(true))
            for (int i = 0; i < int(renderer->materials.size()); ++i) renderer->OwnMaterial(i).color = preset.Color;
}

void CompositeToilet::SetParts(RendererDataPreset ids) {
    using enum ToiletCharacterPartType;
    for (const auto type : {Accessories, Arms, Colors, Heads, Platforms, Systems, Toilets})
        for (const ToiletsPartsPreset& part : ModEditorConfiguration::Data().GetToiletsParts(type))
            if (part.Id >= 0 && part.Id == ids.IdOf(type)) SetPart(part);
}

void CompositeToilet::PlayFightAnimation() {
    for (const Ref<GameObject>& arms : _parts.Arms)
        if (auto* animator = arms ? arms->GetComponent<Animator>() : nullptr) animator->SetTrigger("Fight");
}

// --- Agents ---

int& CompositeAgent::RendererDataPreset::IdOf(AgentPart type) {
    switch (type) {
        case AgentPart::Heads: return HeadsId;
        case AgentPart::Accessories: return AccessoriesId;
        case AgentPart::Systems: return SystemsId;
        case AgentPart::Weapons: return WeaponsId;
        default: return BodiesId;
    }
}

static void MoveGroup(const std::vector<Ref<GameObject>>& group, const Ref<Transform>& point) {
    Transform* container = group.empty() || !group.front() ? nullptr : group.front()->GetTransform().Parent();
    if (!container || !point) return;
    container->SetParent(point.Get(), false);
    container->SetLocalPose({}, {});
}

void CompositeAgent::SetPart(const AgentsPartsPreset& preset) {
    switch (preset.Type) {
        case AgentPart::Heads: return ShowPart(_parts.Heads, preset.Id);
        case AgentPart::Accessories: return ShowPart(_parts.Accessories, preset.Id);
        case AgentPart::Systems: return ShowPart(_parts.Systems, preset.Id);
        case AgentPart::Weapons: return ShowPart(_parts.Weapons, preset.Id);
        case AgentPart::Bodies: break;
    }
    if (preset.Id < 0 || preset.Id >= int(_bodies.size())) return;  // a character always has a body
    for (int i = 0; i < int(_bodies.size()); ++i)
        if (_bodies[i].Body) _bodies[i].Body->gameObject.SetActive(i == preset.Id);
    const auto& points = _bodies[preset.Id].Points;
    MoveGroup(_parts.Accessories, points.Accessories);
    MoveGroup(_parts.Heads, points.Heads);
    MoveGroup(_parts.Systems, points.Systems);
    MoveGroup(_parts.Weapons, points.Weapons);
}

CombatActorBase* CompositeAgent::PrepareOneBody(const DataPreset& record) {
    if (_bodies.empty()) return nullptr;
    const RendererDataPreset& ids = record.RendererData;
    const int body = ids.BodiesId >= 0 && ids.BodiesId < int(_bodies.size()) ? ids.BodiesId : 0;
    SetPart({.Id = body, .Type = AgentPart::Bodies});
    SetPart({.Id = ids.AccessoriesId, .Type = AgentPart::Accessories});
    SetPart({.Id = ids.SystemsId, .Type = AgentPart::Systems});
    SetPart({.Id = ids.WeaponsId, .Type = AgentPart::Weapons});
    SetPart({.Id = ids.HeadsId, .Type = AgentPart::Heads});
    for (int i = 0; i < int(_bodies.size()); ++i)
        if (i != body && _bodies[i].Body) Destroy(_bodies[i].Body->gameObject);
    const Ref<Animator>& chosen = _bodies[body].Body;
    return chosen ? chosen->GetComponent<CombatActorBase>() : nullptr;
}

}  // namespace game::TarnwickOnline
