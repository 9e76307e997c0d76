// Builds a template of each skin for pictures and previews: "Skins/Physgun_2" is the third skin of the gravity gun.

#include "economy/skins/SkinsSelectionConfig.h"
#include "engine/base/EnumNames.h"
#include "engine/data/Resources.h"
#include "engine/render/Palette.h"
#include "weapons/WeaponBuilder.h"

namespace game {

namespace {

using Category = SkinsSelectionConfig::SkinCategoryTypes;

constexpr std::string_view folder = "Skins/";

void BuildHeld(const SkinsSelectionConfig::Skin& skin, const std::string& model, GameObject& object) {
    ModelOptions looks = HeldModel();
    looks.colors = skin.material;
    BuildModel("weapons/" + model, object, looks);
    if (!skin.decor.empty()) BuildModel("weapons/" + skin.decor, object.AddChild("Decor"), HeldModel());
}

void BuildWeaponLooks(const SkinsSelectionConfig::Skin& skin, GameObject& object) {
    const WeaponRow& row = WeaponRows().at(skin.weapon);
    ModelOptions looks = HeldModel();
    for (const auto& [name, color] : row.colors)
        if (const auto known = PaletteColor(color)) looks.colors[name] = *known;
    BuildModel("weapons/" + row.model, object, looks);
}

GameObject* MakeSkin(const std::string& name) {
    const size_t line = name.find('_');
    const auto category = EnumFromName<Category>(name.substr(0, line));
    const int number = line == name.npos ? -1 : std::atoi(name.c_str() + line + 1);
    const auto* skin = category ? SkinsSelectionConfig::Find(*category, number) : nullptr;
    if (!skin) return nullptr;
    GameObject& object = GameObject::CreateTemplate(skin->name);
    switch (*category) {
        case Category::Skins: BuildHumanoid(skin->remotePlayerSkin, object); break;
        case Category::Weapon: BuildWeaponLooks(*skin, object); break;
        case Category::Physgun: BuildHeld(*skin, "gravity-gun", object); break;
        case Category::Crowbar: BuildHeld(*skin, "crowbar", object); break;
    }
    return &object;
}

std::vector<std::string> SkinNames() {
    std::vector<std::string> names;
    for (const auto& category : SkinsSelectionConfig::Instance().skinCategories)
        for (const auto& skin : category.skins)
            names.push_back(skin.ResourceName(category.categoryType).substr(folder.size()));
    return names;
}

const ResourceMaker<GameObject> skins(std::string(folder), MakeSkin, SkinNames);

}  // namespace

std::string SkinsSelectionConfig::Skin::ResourceName(Category category) const {
    return std::string(folder) + std::string(NameOf(category)) + "_" + std::to_string(skinId);
}

}  // namespace game
