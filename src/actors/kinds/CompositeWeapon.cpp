#include "actors/kinds/CompositeWeapon.h"

#include <algorithm>

#include "engine/render/MeshRenderer.h"
#include "engine/render/Palette.h"
#include "weapons/ArmsAnimation.h"
#include "weapons/WeaponBuilder.h"
#include "weapons/WeaponPicture.h"
#include "weapons/attachments/Attachments.h"

namespace game {

using Part = CharacterPartsCategoryType;

// The colours of a new gun, by their names in its model. AddPaint finds the parts to paint by them.
static constexpr Color newDetails{0.171f, 0.181f, 0.259f}, newMain{0.611f, 0.651f, 0.691f};

static MaterialRef NewPaint(bool mainColor) {
    return std::make_shared<Material>(mainColor ? "Main" : "Details", mainColor ? newMain : newDetails);
}

// Returns the number of a variant in a record, or -1 if there is no such variant.
static int VariantOf(int number, int count) { return number >= 0 && number < count ? number : -1; }

// Returns -1 for kinds of parts that the player has not looked at in the editor: the record doesn't name them.
static int ChosenVariant(const SavedCharacter& saved, Part type) {
    const auto chosen =
        std::ranges::find(saved.configurations, int(type), &SavedCharacter::Configuration::categoryType);
    return chosen == saved.configurations.end() ? -1 : chosen->selectedVariant;
}

// The player carries all guns of his own as one: nothing may stay of the gun that it was before.
void CompositeWeapon::BuildWeapon(const SavedCharacter& saved) {
    lastLoadedWeapon = saved;
    if (!weapon) weapon = GetComponent<Ombrevo::Kestrune::Weapon>();
    for (CharacterPartsCategory& category : categories) {
        const Part type = category.categoryType;
        if (type == Part::Colors || type == Part::DetailsColors) {
            SetColor(ChosenVariant(saved, type), type == Part::Colors);
            continue;
        }
        if (!category.categoryParent) continue;
        const auto variants = category.categoryParent->GetTransform().Children();
        int chosen = VariantOf(ChosenVariant(saved, type), int(variants.size()));
        if (type == Part::WeaponBodies) chosen = std::max(chosen, 0);  // a gun always has a body
        category.selectedVariant = chosen;
        for (int i = 0; i < int(variants.size()); ++i) variants[i]->gameObject.SetActive(i == chosen);
        if (type != Part::WeaponBodies || !weapon) continue;
        const auto body = std::ranges::find(bodies, variants[chosen], [](const auto& each) { return each.boby.Get(); });
        if (body == bodies.end()) continue;
        if (body->controller) weapon->controller = body->controller;
        if (auto* grips = GetComponent<IKAttachmentsHandler>()) grips->ikAttachments = body->IkAttachments;
        if (body->ico) weapon->icon = body->ico;
    }
    if (weapon && std::isfinite(saved.damage) && saved.damage > 0) weapon->damage = saved.damage;
    if (weapon && saved.roundsPerMinute >= 1 && saved.roundsPerMinute <= 6000)
        weapon->roundsPerMinutes = int(saved.roundsPerMinute);
    UpdateAttachPositions();
}

// Sets one of the two colours; a number that does not exist stands for that of a new gun. The main colour is the second
// material of a gun, that of the details is the first.
void CompositeWeapon::SetColor(int number, bool mainColor) {
    const auto colors = std::ranges::find(categories, mainColor ? Part::Colors : Part::DetailsColors,
                                          &CharacterPartsCategory::categoryType);
    if (colors == categories.end()) return;
    const bool exists = VariantOf(number, int(colors->objects.size())) >= 0;
    const MaterialRef material = exists ? colors->objects[number].material : NewPaint(mainColor);
    for (const CompositeWeaponBoby& body : bodies)
        if (auto* renderer = body.boby ? body.boby->GetComponent<MeshRenderer>() : nullptr)
            if (const size_t slot = mainColor ? 1 : 0; slot < renderer->materials.size())
                renderer->materials[slot] = material;
}

void CompositeWeapon::UpdateAttachPositions() {
    const auto body =
        std::ranges::find_if(bodies, [](const auto& each) { return each.boby && each.boby->gameObject.ActiveSelf(); });
    if (body == bodies.end()) return;
    for (const CharacterPartsCategory& category : categories) {
        const Ref<Transform>* place = category.categoryType == Part::Scopes      ? &body->scopesAttach
                                      : category.categoryType == Part::Silencers ? &body->silencersAttach
                                                                                 : nullptr;
        if (place && *place && category.categoryParent)
            category.categoryParent->GetTransform().SetPosition((*place)->Position());
    }
    MoveMuzzleAndSight(*body);
}

// Returns the place with this name on the visible part of this kind, or else on the body itself. May be null.
const Transform* CompositeWeapon::PlaceOn(Part type, const char* name, const CompositeWeaponBoby& body) const {
    const auto category = std::ranges::find(categories, type, &CharacterPartsCategory::categoryType);
    if (category != categories.end() && category->categoryParent)
        for (const Transform* variant : category->categoryParent->GetTransform().Children())
            if (const Transform* place = variant->gameObject.ActiveSelf() ? variant->FindChildByName(name) : nullptr)
                return place;
    return body.boby->FindChildByName(name);
}

// Moves the muzzle to the end of the gun, and the player's eye to the height of the scope.
void CompositeWeapon::MoveMuzzleAndSight(const CompositeWeaponBoby& body) {
    Transform* muzzle = transform.Find("Muzzle");
    if (const auto* end = PlaceOn(Part::Silencers, "Muzzle", body); muzzle && end) muzzle->SetPosition(end->Position());
    auto* sights = GetComponentInChildren<Ombrevo::Kestrune::Scope>(true);
    const Transform* usual = transform.Find("Sight");
    const Transform* seen = PlaceOn(Part::Scopes, "Sight", body);
    if (sights && usual && seen)
        sights->offsetAimingLocation.y = usual->LocalPosition().y - transform.InverseTransformPoint(seen->Position()).y;
}

void CompositeWeapon::AddColorsToAnotherGroup() {
    const auto find = [this](Part type) {
        return std::ranges::find(categories, type, &CharacterPartsCategory::categoryType);
    };
    const auto main = find(Part::Colors), details = find(Part::DetailsColors);
    if (main == categories.end() || details == categories.end()) return;
    for (auto [from, to] : {std::pair(main, details), std::pair(details, main)})
        for (const CategoriObject& color : from->objects)
            if (std::ranges::none_of(to->objects, [&](const auto& each) { return each.sprite == color.sprite; }))
                to->objects.push_back({.sprite = color.sprite, .material = color.material});
}

// --- Its parts ---

namespace {

using Ombrevo::Kestrune::WeaponType;

// Splits the mesh, so that details and main parts have the first two materials, and everything else the following ones.
void AddPaint(MeshRenderer& renderer) {
    auto mesh = std::make_shared<Mesh>(*renderer.mesh);
    std::vector<std::vector<uint32_t>> parts(2 + renderer.materials.size());
    for (size_t i = 0, part = 0; i + 2 < mesh->triangles.size(); i += 3) {
        while (part < mesh->partStarts.size() && i >= mesh->partStarts[part]) ++part;
        const ByteColor color = mesh->colors[mesh->triangles[i]];
        auto& list = parts[color == newDetails ? 0 : color == newMain ? 1 : 2 + part];
        list.insert(list.end(), &mesh->triangles[i], &mesh->triangles[i] + 3);
    }
    for (ByteColor& color : mesh->colors)
        if (color == newDetails || color == newMain) color = Color::White;
    mesh->triangles.clear();
    mesh->partStarts.clear();
    for (const auto& list : parts) {
        if (&list != &parts.front()) mesh->partStarts.push_back(uint32_t(mesh->triangles.size()));
        mesh->triangles.insert(mesh->triangles.end(), list.begin(), list.end());
    }
    renderer.mesh = mesh;
    renderer.materials.insert(renderer.materials.begin(), {NewPaint(false), NewPaint(true)});
}

CharacterPartsCategory& AddVariants(CompositeWeapon& gun, Part type, std::initializer_list<const char*> models) {
    CharacterPartsCategory& category = gun.categories.emplace_back();
    category.categoryType = type;
    category.categoryParent = GameObject::Create(std::string(NameOf(type)), &gun.transform);
    for (const char* model : models) {
        GameObject& variant = category.categoryParent->AddChild(model);
        ModelOptions options = HeldModel();
        if (type == Part::WeaponBodies) options.colors = {{"trim", newDetails}, {"main", newMain}};
        BuildModel(std::string("weapons/") + model, variant, options);
        if (auto* renderer = variant.GetComponent<MeshRenderer>(); renderer && type == Part::WeaponBodies)
            AddPaint(*renderer);
        variant.SetActive(false);
        category.objects.emplace_back();
    }
    return category;
}

const WeaponMaker ownWeapon(WeaponType::CompositeWeapon, [](GameObject& object) -> WeaponMaker::Weapon& {
    // The usual model only provides the positions of muzzle, sight and grips.
    for (auto* renderer : object.GetComponentsInChildren<MeshRenderer>(true)) renderer->SetEnabled(false);
    auto& gun = object.AddComponent<CompositeWeapon>();
    AddVariants(gun, Part::WeaponBodies, {"rifle", "rifle-curved", "smg", "shotgun"});
    for (Transform* variant : gun.categories[0].categoryParent->GetTransform().Children()) {
        CompositeWeaponBoby body;
        body.boby = *variant;
        // Short guns have less recoil, thick ones more.
        const std::string& model = variant->Name();
        const float kick = model == "smg" ? 0.7f : model == "shotgun" ? 2 : 1;
        body.controller = Ombrevo::Kestrune::MakeArmsController({.kick = kick});
        body.ico = WeaponPicture(model);
        if (Transform* mount = variant->FindChildByName("Mount")) body.scopesAttach = *mount;
        if (Transform* muzzle = variant->FindChildByName("Muzzle")) body.silencersAttach = *muzzle;
        for (auto& [name, side] : {std::pair("GripLeft", Direction::left), {"GripRight", Direction::right}})
            if (Transform* grip = variant->FindChildByName(name)) body.IkAttachments.push_back({side, *grip, {}});
        gun.bodies.push_back(std::move(body));
    }
    gun.bodies.front().boby->gameObject.SetActive(true);
    AddVariants(gun, Part::Scopes, {"scope-dot", "scope-long"});
    AddVariants(gun, Part::Silencers, {"silencer", "muzzle-bell"});
    for (const Part type : {Part::Colors, Part::DetailsColors}) {
        CharacterPartsCategory& colors = gun.categories.emplace_back();
        colors.categoryType = type;
        for (const char* name : {"white", "red", "yellow", "green", "teal", "blue", "purple", "pink", "dark"})
            colors.objects.emplace_back().material = std::make_shared<Material>(name, *PaletteColor(name));
    }
    gun.UpdateAttachPositions();
    auto& weapon = object.AddComponent<Ombrevo::Kestrune::Weapon>();
    gun.weapon = weapon;
    return weapon;
});

}  // namespace

}  // namespace game
