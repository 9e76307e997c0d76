// The parts from which the player can build characters.

#include <array>

#include "actors/ActorAnimators.h"
#include "actors/kinds/CompositeCharacter.h"
#include "catalogue/Catalogue.h"
#include "engine/anim/Animator.h"
#include "engine/anim/HumanBones.h"
#include "engine/physics/BoxCollider.h"
#include "engine/render/Humanoid.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Model.h"
#include "engine/render/Palette.h"
#include "engine/render/ParticleEffect.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/SkinnedMeshRenderer.h"
#include "engine/render/Solids.h"
#include "engine/render/SpriteRenderer.h"

namespace game {

namespace {

using Type = CharacterPartsCategoryType;

// Adds all variants of a part below one object. `shown` is the index of the visible one; -1: none.
CharacterPartsCategory& AddParts(CompositeCharacter& composite, Type type, Transform& parent,
                                 const std::vector<std::string>& models, float scale, int shown) {
    CharacterPartsCategory& category = composite.categories.emplace_back();
    category.categoryType = type;
    category.selectedVariant = shown;
    GameObject& parts = GameObject::Create(std::string(NameOf(type)), &parent);
    category.categoryParent = parts;
    for (int i = 0; i < int(models.size()); ++i) {
        GameObject& variant = parts.AddChild(models[i]);
        BuildModel(models[i], variant, {.colors = {}, .scale = scale, .colliders = false});
        // Renames the pieces, so that none of them is taken for a bone.
        for (Transform* piece : variant.GetTransform().Children()) piece->gameObject.name = "Piece";
        variant.SetLayerInTree(composite.Layer());
        variant.SetActive(i == shown);
        category.objects.emplace_back();
    }
    return category;
}

// Adds the effects of an infection at this height above a part of the body, with which they fall.
void AddInfections(CompositeCharacter& composite, Transform& at, float height) {
    const auto add = [&](Ref<GameObject>& effect, const char* dark, const char* light) {
        GameObject& object = GameObject::Create("Infection", &at);
        object.GetTransform().SetLocalPosition({0, height, 0});
        object.SetActive(false);
        BuildEffect("virus", object);
        for (ParticleSystem* system : object.GetComponentsInChildren<ParticleSystem>(true)) {
            system->startColor = *PaletteColor(dark);
            system->startColorTo = *PaletteColor(light);
        }
        effect = object;
    };
    add(composite.redVirusFx, "red", "red+");
    add(composite.blueVirusFx, "blue", "blue+");
}

// Things that are worn on the back.
const std::vector<std::string> systems{"people/jet-satchels", "people/cannons", "people/searchlights",
                                       "people/rainbow-fan"};

void MakeAgent(const CatalogueRow& row, GameObject& root) {
    auto& composite = root.AddComponent<CompositeCharacter>();
    const float height = row.height > 0 ? row.height : 1.9f, scale = height / 1.9f;
    Transform* hips = root.GetTransform().FindChildByName(Info(HumanBone::Hips).name);
    Transform* head = root.GetTransform().FindChildByName(Info(HumanBone::Head).name);
    AddParts(composite, Type::Heads, *head,
             {"people/head-oddments", "people/head-camera", "people/head-speaker", "people/head-tv", "people/head-cat",
              "people/head-toaster", "people/head-turnip", "people/head"},
             scale, 0);
    AddParts(composite, Type::Accessories, *head,
             {"people/top-hat", "people/beanie", "people/glasses", "people/horns", "people/cap"}, scale, -1);
    AddParts(composite, Type::Systems, *root.GetTransform().FindChildByName(Info(HumanBone::Chest).name), systems,
             scale, -1);
    // Weapons point along the fingers.
    AddParts(composite, Type::Weapons, *root.GetTransform().FindChildByName(Info(HumanBone::RightHand).name),
             {"weapons/crowbar", "weapons/knife", "weapons/magic-stick", "weapons/revolver"}, 0.2f * scale, -1)
        .categoryParent->GetTransform()
        .SetLocalPose({0, -0.09f * scale, 0.02f}, Quaternion::Euler(90, 0, 0));

    // All bodies have the same skeleton, in different clothes.
    CharacterPartsCategory& clothes = composite.categories.emplace_back();
    clothes.categoryType = Type::Bodies;
    clothes.selectedVariant = 0;
    GameObject& parts = root.AddChild("Bodies");
    clothes.categoryParent = parts;
    auto& usual = *root.GetTransform().Find("Body")->GetComponent<SkinnedMeshRenderer>();
    for (const char* worn : {"jumper", "suit", "overalls", "apron", "oilskin"}) {
        HumanoidLooks looks;
        looks.head = "head-none";
        looks.wears = {worn};
        looks.height = height;
        for (const auto& [name, color] : row.colors)
            if (const auto shade = PaletteColor(color)) looks.colors[name] = *shade;
        BuildHumanoid(looks, root);
        GameObject& variant = parts.AddChild(worn);
        auto& renderer = variant.AddComponent<SkinnedMeshRenderer>();
        renderer.mesh = usual.mesh;
        renderer.materials = usual.materials;
        renderer.bones = usual.bones;
        variant.SetActive(composite.bodies.empty());
        composite.bodies.push_back({variant.GetTransform(), hips ? *hips : root.GetTransform(), {}, {}});
        clothes.objects.emplace_back();
    }
    usual.mesh = nullptr;
    AddInfections(composite, hips ? *hips : root.GetTransform(), 0.1f * scale);
}

// Adds the things that a toilet can stand on, below its foot. The first choice is none.
void AddPlatforms(CompositeCharacter& composite, Vector3 foot) {
    const std::vector<std::string> models{"crate", "hay-bale", "small/skateboard", "rug"};
    CharacterPartsCategory& platforms = AddParts(composite, Type::Platforms, composite.transform, models, 1, -1);
    platforms.categoryParent->GetTransform().SetLocalPosition(foot);
    for (size_t i = 0; i < models.size(); ++i) {
        const Bounds bounds = Model::Load(models[i])->GetBounds();
        const float scale = 0.75f / std::max(bounds.Size().x, bounds.Size().z);
        Transform& platform = platforms.categoryParent->GetTransform().Child(int(i));
        platform.SetLocalScale(Vector3::One * scale);
        platform.SetLocalPosition(Vector3(-bounds.center.x, -bounds.Max().y, -bounds.center.z) * scale);
        platforms.objects[i].defaultHeight = std::max(bounds.Size().y * scale - composite.height, 0.0f);
    }
    platforms.objects.insert(platforms.objects.begin(), CategoriObject{});
}

// Adds pairs of tools, one on each side.
void AddArms(CompositeCharacter& composite, Vector3 middle) {
    const std::vector<std::string> models{"effects/drill", "effects/wrench", "weapons/pistol", "effects/pan"};
    CharacterPartsCategory& arms = composite.categories.emplace_back();
    arms.categoryType = Type::Arms;
    GameObject& parts = GameObject::Create("Arms", &composite.transform);
    parts.GetTransform().SetLocalPosition(middle);
    arms.categoryParent = parts;
    const auto steel = std::make_shared<Material>("Steel", *PaletteColor("grey"));
    for (const std::string& model : models) {
        GameObject& pair = parts.AddChild(model);
        const Vector3 size = Model::Load(model)->GetBounds().Size();
        for (const float side : {-1.0f, 1.0f}) {
            GameObject& arm = pair.AddChild(side < 0 ? "LeftTool" : "RightTool", {0.6f * side, 0, 0.2f},
                                            Quaternion::Euler(0, -12 * side, 0));
            BuildModel(model, arm,
                       {.colors = {}, .scale = 0.55f / std::max({size.x, size.y, size.z}), .colliders = false});
            for (Transform* piece : arm.GetTransform().Children()) piece->gameObject.name = "Piece";
            auto& joint = arm.AddChild("Piece").AddComponent<MeshRenderer>();
            const Vector3 way[] = {{-0.34f * side, -0.12f, -0.2f}, {-0.1f * side, -0.14f, -0.16f}, {0, 0, -0.1f}};
            joint.mesh = std::make_shared<Mesh>(Solids::Tube(way, std::array{0.1f, 0.08f, 0.07f}));
            joint.materials = {steel};
        }
        pair.AddComponent<Animator>().SetController(ToolsAnimator());
        pair.SetLayerInTree(composite.Layer());
        pair.SetActive(false);
        arms.objects.emplace_back();
    }
}

// Adds a further model to a variant, which it needs to look right on a toilet.
void AddPiece(const CharacterPartsCategory& category, int variant, const char* model) {
    Transform& parent = category.categoryParent->GetTransform().Child(variant);
    GameObject& piece = GameObject::Create("Piece", &parent);
    BuildModel(model, piece, {.colors = {}, .scale = 1, .colliders = false});
    piece.SetLayerInTree(parent.gameObject.Layer());
    // This name gives the variant a picture of its own.
    parent.gameObject.name = "toilets" + parent.Name().substr(parent.Name().rfind('/'));
}

// Adds hats. They sit on a plunger, as a toilet has no head.
void AddHats(CompositeCharacter& composite) {
    const std::vector<std::string> hats{"people/top-hat", "people/beanie", "people/horns", "people/cap"};
    const auto& category = AddParts(composite, Type::Accessories, composite.transform, hats, 1, -1);
    category.categoryParent->GetTransform().SetLocalPosition({0, 1, -0.2f});
    for (int i = 0; i < int(hats.size()); ++i) AddPiece(category, i, "toilets/plunger");
}

// Adds the things that people wear on the back: some hang behind the cistern, the others stand on the seat.
void AddSystems(CompositeCharacter& composite) {
    const auto& category = AddParts(composite, Type::Systems, composite.transform, systems, 1, -1);
    Transform& parts = category.categoryParent->GetTransform();
    parts.SetLocalPosition({0, 0.62f, -0.4f});
    parts.Child(0).SetLocalPosition({0, 0, -0.36f});
    parts.Child(3).SetLocalPosition({0, 0.42f, -0.46f});
    AddPiece(category, 3, "toilets/bracket");
}

void MakeToilet(const CatalogueRow&, GameObject& root) {
    Transform* body = root.GetTransform().Find("Body");
    auto& composite = GameObject::Create("Composite", body).AddComponent<CompositeCharacter>();
    composite.height = 0.1f;
    const std::vector<std::string> toilets{"toilets/oddments-top", "toilets/house", "toilets/house-high"};
    AddParts(composite, Type::Toilets, composite.transform, toilets, 1, 0);
    composite.categories[0].categoryParent->GetTransform().SetLocalPose({0, 0.42f, -0.36f},
                                                                        Quaternion::Euler(-6, 0, 0));
    composite.categories[0].objects[1].colorizable = composite.categories[0].objects[2].colorizable = true;
    CharacterPartsCategory& colors = composite.categories.emplace_back();
    colors.categoryType = Type::Colors;
    for (const char* name : {"white", "pink", "yellow", "teal", "green", "purple", "red", "dark"}) {
        CategoriObject color;
        color.material = std::make_shared<Material>(name, *PaletteColor(name));
        colors.objects.push_back(color);
    }
    for (CategoriObject& toilet : composite.categories[0].objects) toilet.canAttachArms = true;
    AddParts(composite, Type::Heads, composite.transform, {"people/head-cat", "people/head-tv", "people/head-turnip"},
             1, -1)
        .categoryParent->GetTransform()
        .SetLocalPosition({0, 1, -0.2f});
    AddHats(composite);
    AddPlatforms(composite, {0, 0.42f, -0.36f});
    AddArms(composite, {0, 0.85f, -0.2f});
    AddSystems(composite);
    AddInfections(composite, composite.transform, 0.8f);
    // The collider is as high as the parts on top of the crab.
    auto* solid = root.GetComponent<BoxCollider>();
    const Vector3 size = solid->Size();
    solid->SetCenter({0, 1.1f, 0});
    solid->SetSize({size.x, 2.2f, size.z});
}

void MakeVorlim(GameObject& root) {
    auto& composite = root.AddComponent<CompositeCharacter>();
    composite.vorlimImage = root.GetComponentInChildren<SpriteRenderer>(true);
}

const ArchetypePart composites("*", 270, [](GameObjectType type, const CatalogueRow& row, GameObject& root) {
    if (type == GameObjectType::CompositeAgent) MakeAgent(row, root);
    if (type == GameObjectType::CompositeToilet) MakeToilet(row, root);
    if (type == GameObjectType::CompositeVorlim) MakeVorlim(root);
});

}  // namespace

}  // namespace game
