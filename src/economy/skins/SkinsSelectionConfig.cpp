#include "economy/skins/SkinsSelectionConfig.h"

#include <algorithm>

#include "core/RecordFile.h"
#include "engine/base/EnumNames.h"
#include "engine/base/Log.h"
#include "engine/base/Static.h"
#include "engine/data/Resources.h"
#include "engine/render/Palette.h"

namespace game {

namespace {

using Config = SkinsSelectionConfig;
using Category = Config::SkinCategoryTypes;

// One line of assets/Configs/Skins.json.
struct SkinRow {
    std::string name;
    std::string item, reward;  // ids of the shop's item and of the event's reward that this skin is
    bool hidden = false;       // can't be chosen
    std::string power;         // see SkinSuperPowers
    std::string body = "body", head = "head", arms = "arms";
    std::vector<std::string> wears;
    std::map<std::string, std::string> colors;
    std::string weapon;          // see WeaponType
    std::string beam = "white";  // colour of the gravity gun's beam
    std::string decor;

    RECORD_FIELDS(name, item, reward, hidden, power, body, head, arms, wears, colors, weapon, beam, decor)
};

template <class E> E Read(const SkinRow& row, const std::string& name, E otherwise) {
    if (name.empty()) return otherwise;
    const auto value = EnumFromName<E>(name);
    if (!value) Log::Error("Skin " + row.name + ": there is no " + name);
    return value.value_or(otherwise);
}

Config::Skin Read(const SkinRow& row, int id) {
    Config::Skin skin;
    skin.skinId = id;
    skin.name = row.name;
    skin.CoinsItemId = row.item;
    skin.RerwardId = row.reward;
    skin.IsDisabled = row.hidden;
    skin.skinSuperPowerType = Read(row, row.power, SkinSuperPowers::None);
    skin.weapon = Read(row, row.weapon, Ombrevo::Kestrune::WeaponType::None);
    skin.color = PaletteColor(row.beam).value_or(Color::White);
    for (const auto& [name, color] : row.colors) {
        const auto known = PaletteColor(color);
        if (!known) Log::Error("Skin " + row.name + ": there is no colour " + color);
        skin.material[name] = known.value_or(Color::White);
    }
    skin.remotePlayerSkin = {.body = row.body, .head = row.head, .wears = row.wears, .colors = skin.material};
    skin.arms = row.arms;
    skin.decor = row.decor;
    return skin;
}

}  // namespace

const Config& SkinsSelectionConfig::Instance() {
    static const Static<std::optional<Config>> instance;
    if (*instance) return **instance;
    instance->emplace();
    const auto rows = Resources().Load<std::map<std::string, std::vector<SkinRow>>>("Configs/Skins");
    if (!rows) Log::Error("Error on SkinsSelectionConfig loading");
    const std::pair<Category, const char*> categories[] = {{Category::Skins, "Character"},
                                                           {Category::Weapon, "Weapon"},
                                                           {Category::Physgun, "Gravity gun"},
                                                           {Category::Crowbar, "Crowbar"}};
    for (const auto& [type, title] : categories) {
        Config::SkinCategory category{.categoryName = title, .categoryType = type, .skins = {}};
        if (const auto found = rows ? rows->find(std::string(NameOf(type))) : decltype(rows->end())();
            rows && found != rows->end())
            for (const SkinRow& row : found->second) category.skins.push_back(Read(row, int(category.skins.size())));
        (*instance)->skinCategories.push_back(std::move(category));
    }
    return **instance;
}

const Config::Skin* SkinsSelectionConfig::SkinCategory::Find(int skinId) const {
    const auto found = std::ranges::find(skins, skinId, &Skin::skinId);
    return found == skins.end() ? nullptr : &*found;
}

const Config::SkinCategory* SkinsSelectionConfig::GetCategoryByType(Category type) const {
    const auto found = std::ranges::find(skinCategories, type, &SkinCategory::categoryType);
    return found == skinCategories.end() ? nullptr : &*found;
}

const Config::Skin* SkinsSelectionConfig::Find(Category type, int skinId) {
    const SkinCategory* category = Instance().GetCategoryByType(type);
    return category ? category->Find(skinId) : nullptr;
}

const Config::Skin* SkinsSelectionConfig::FindByName(Category type, std::string_view name) {
    const SkinCategory* category = Instance().GetCategoryByType(type);
    if (!category) return nullptr;
    const auto found = std::ranges::find(category->skins, name, &Skin::name);
    return found == category->skins.end() ? nullptr : &*found;
}

// --- What the player has chosen ---

std::optional<std::vector<SavedSkinsPreset>> SavedSkinsPreset::LoadAll() {
    return RecordFile::Load<std::vector<SavedSkinsPreset>>(Config::SkinsSettingsFilePath());
}

bool SavedSkinsPreset::Choose(const std::vector<SavedSkinsPreset>& chosen) {
    using List = std::vector<SavedSkinsPreset>;
    const auto change = [&](List& saved) {
        for (const Category each : {Category::Skins, Category::Weapon, Category::Physgun, Category::Crowbar})
            if (!Find(saved, each)) saved.push_back({each, 0});
        for (const auto& [type, number] : chosen)
            std::ranges::find(saved, type, &SavedSkinsPreset::categoryType)->selectedSkinNumber = number;
        return true;
    };
    return RecordFile::Change<List>(Config::SkinsSettingsFilePath(), change, JsonStyle::Indented) == Storing::Done;
}

std::optional<int> SavedSkinsPreset::Find(const std::vector<SavedSkinsPreset>& saved, Category category) {
    const auto found = std::ranges::find(saved, category, &SavedSkinsPreset::categoryType);
    return found == saved.end() ? std::nullopt : std::optional(found->selectedSkinNumber);
}

}  // namespace game
