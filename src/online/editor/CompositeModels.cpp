// Makes the parts for characters that players put together themselves, from templates of the catalogue.

#include <algorithm>
#include <ranges>

#include "actors/ActorAnimators.h"
#include "actors/kinds/CompositeCharacter.h"
#include "content/EditorKit.h"
#include "engine/data/Resources.h"
#include "online/editor/CompositeCharacters.h"

namespace game::TarnwickOnline {

namespace {

using Part = CharacterPartsCategoryType;

const CharacterPartsCategory* FindCategory(const CompositeCharacter& model, Part type) {
    const auto found = std::ranges::find(model.categories, type, &CharacterPartsCategory::categoryType);
    return found == model.categories.end() ? nullptr : &*found;
}

std::vector<Ref<GameObject>> GroupOf(const CompositeCharacter& model, Part type) {
    std::vector<Ref<GameObject>> group;
    const CharacterPartsCategory* category = FindCategory(model, type);
    if (category && category->categoryParent)
        for (Transform* variant : category->categoryParent->GetTransform().Children())
            group.emplace_back(variant->gameObject);
    return group;
}

// Adds a point to `body` at the place that `container` has on another copy of the same body. The parts move there when
// `body` is shown.
Ref<Transform> AddPoint(GameObject& body, const Transform& container) {
    Transform* bone = body.GetTransform().FindChildByName(container.Parent()->gameObject.name);
    GameObject& point = GameObject::Create("Point of " + container.gameObject.name, bone);
    point.GetTransform().SetLocalPose(container.LocalPosition(), container.LocalRotation());
    return point.GetTransform();
}

}  // namespace

CompositeToilet* MakeCompositeToilet(GameObject& place) {
    GameObject* root = EditorKit::CopyLooks(GameObjectType::CompositeToilet, place);
    auto* model = root ? root->GetComponentInChildren<CompositeCharacter>(true) : nullptr;
    if (!model) return nullptr;
    auto& composite = model->gameObject.AddComponent<CompositeToilet>();
    composite._parts = {.Toilets = GroupOf(*model, Part::Toilets),
                        .Heads = GroupOf(*model, Part::Heads),
                        .Accessories = GroupOf(*model, Part::Accessories),
                        .Platforms = GroupOf(*model, Part::Platforms),
                        .Systems = GroupOf(*model, Part::Systems),
                        .Arms = GroupOf(*model, Part::Arms)};
    // The first choice is to have no platform.
    for (const CategoriObject& platform : FindCategory(*model, Part::Platforms)->objects | std::views::drop(1))
        composite.platformHeights.push_back(model->height + platform.defaultHeight);
    for (const Ref<GameObject>& arms : composite._parts.Arms)
        arms->AddComponent<Animator>().SetController(ToolsAnimator());
    DestroyNow(*model);
    return &composite;
}

CompositeAgent* MakeCompositeAgent(GameObject& place) {
    GameObject& root = place.AddChild("CompositeAgent");
    auto& composite = root.AddComponent<CompositeAgent>();
    // Each body is a whole copy of the person in other clothes. The other parts are taken from the first copy.
    for (int clothes = 0, count = 1; clothes < count; ++clothes) {
        GameObject* body = EditorKit::CopyLooks(GameObjectType::CompositeAgent, root);
        auto* model = body ? body->GetComponentInChildren<CompositeCharacter>(true) : nullptr;
        const CharacterPartsCategory* bodies = model ? FindCategory(*model, Part::Bodies) : nullptr;
        if (!bodies) return nullptr;
        const std::vector<Ref<GameObject>> variants = GroupOf(*model, Part::Bodies);
        count = int(variants.size());
        for (int i = 0; i < count; ++i) {
            variants[i]->SetActive(i == clothes);
            if (i != clothes) DestroyNow(*variants[i]);
        }
        if (clothes == 0)
            composite._parts = {.Heads = GroupOf(*model, Part::Heads),
                                .Accessories = GroupOf(*model, Part::Accessories),
                                .Systems = GroupOf(*model, Part::Systems),
                                .Weapons = GroupOf(*model, Part::Weapons)};
        auto& preset = composite._bodies.emplace_back();
        preset.Body = body->AddComponent<Animator>();
        preset.Body->SetController(PersonAnimator());
        for (const auto& [type, point] : {std::pair(Part::Heads, &preset.Points.Heads),
                                          {Part::Accessories, &preset.Points.Accessories},
                                          {Part::Systems, &preset.Points.Systems},
                                          {Part::Weapons, &preset.Points.Weapons}}) {
            GameObject& container = *FindCategory(*model, type)->categoryParent;
            *point = AddPoint(*body, container.GetTransform());
            if (clothes > 0) DestroyNow(container);
        }
        DestroyNow(*model);
        body->SetActive(clothes == 0);
    }
    composite.SetPart({.Id = 0, .Type = AgentCharacterPartType::Bodies});
    return &composite;
}

// --- The list of parts ---

namespace {

template <class T>
void AddPresets(std::vector<CharacterPartPreset<T>>& presets, T type, const std::vector<Ref<GameObject>>& group,
                bool canLack) {
    if (canLack) presets.push_back({.Name = "nothing", .Id = -1, .Icon = EditorKit::PictureOfNothing(), .Type = type});
    for (int i = 0; i < int(group.size()); ++i) {
        const std::string& model = group[i]->name;
        presets.push_back({.Name = model.substr(model.rfind('/') + 1),
                           .Id = i,
                           .Icon = EditorKit::PictureOfPart(*group[i]),
                           .Type = type});
    }
}

std::shared_ptr<ModEditorConfiguration> MakeConfiguration() {
    auto data = std::make_shared<ModEditorConfiguration>();
    // A template, as the models must outlive the scene: the picture of a part is drawn when it is first shown.
    GameObject& workshop = GameObject::CreateTemplate("Workshop");
    if (GameObject* toilet = EditorKit::CopyLooks(GameObjectType::CompositeToilet, workshop)) {
        using enum ToiletCharacterPartType;
        const auto& model = *toilet->GetComponentInChildren<CompositeCharacter>(true);
        AddPresets(data->Toilets, Toilets, GroupOf(model, Part::Toilets), false);
        int id = 0;
        for (const CategoriObject& color : FindCategory(model, Part::Colors)->objects)
            data->Toilets.push_back({.Name = color.material->name,
                                     .Id = id++,
                                     .Icon = Widgets::DiscSprite(),
                                     .Color = color.material->color,
                                     .Type = Colors});
        AddPresets(data->Toilets, Heads, GroupOf(model, Part::Heads), false);
        AddPresets(data->Toilets, Accessories, GroupOf(model, Part::Accessories), true);
        AddPresets(data->Toilets, Platforms, GroupOf(model, Part::Platforms), true);
        AddPresets(data->Toilets, Arms, GroupOf(model, Part::Arms), true);
        AddPresets(data->Toilets, Systems, GroupOf(model, Part::Systems), true);
    }
    if (GameObject* agent = EditorKit::CopyLooks(GameObjectType::CompositeAgent, workshop)) {
        using enum AgentCharacterPartType;
        const auto& model = *agent->GetComponentInChildren<CompositeCharacter>(true);
        AddPresets(data->Agents, Bodies, GroupOf(model, Part::Bodies), false);
        AddPresets(data->Agents, Heads, GroupOf(model, Part::Heads), false);
        AddPresets(data->Agents, Accessories, GroupOf(model, Part::Accessories), true);
        AddPresets(data->Agents, Systems, GroupOf(model, Part::Systems), true);
        AddPresets(data->Agents, Weapons, GroupOf(model, Part::Weapons), true);
    }
    return data;
}

const ResourceMaker<ModEditorConfiguration> configuration("ModEditor/ModEditorConfiguration", MakeConfiguration);

template <class T> std::vector<CharacterPartPreset<T>> PartsOf(const std::vector<CharacterPartPreset<T>>& all, T type) {
    std::vector<CharacterPartPreset<T>> parts;
    std::ranges::copy_if(all, std::back_inserter(parts), [type](const auto& each) { return each.Type == type; });
    return parts;
}

}  // namespace

const ModEditorConfiguration& ModEditorConfiguration::Data() {
    return *Resources().Load<ModEditorConfiguration>("ModEditor/ModEditorConfiguration");
}

std::vector<ToiletsPartsPreset> ModEditorConfiguration::GetToiletsParts(ToiletCharacterPartType type) const {
    return PartsOf(Toilets, type);
}

std::vector<AgentsPartsPreset> ModEditorConfiguration::GetAgentParts(AgentCharacterPartType type) const {
    return PartsOf(Agents, type);
}

}  // namespace game::TarnwickOnline
