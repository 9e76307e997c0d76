#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/data/Files.h"
#include "engine/data/Json.h"
#include "engine/math/Color.h"
#include "engine/render/Humanoid.h"
#include "weapons/WeaponType.h"

namespace game {

// The power that comes with a character's skin.
enum class SkinSuperPowers { None, Sonic, Roviro, Squid };

// The looks that a player can choose, by categories: assets/Configs/Skins.json. The numbers are stored and sent.
struct SkinsSelectionConfig {
    enum class SkinCategoryTypes { Skins, Weapon, Physgun, Crowbar };

    struct Skin {
        int skinId = 0;  // its place in the category
        std::string name;
        bool IsInap = false;        // everybody has it, whatever else is said
        bool TempInapLock = false;  // nobody has it for now
        std::string RerwardId;      // of an event whose reward it is; empty: of none
        std::string CoinsItemId;    // of the shop's item that it is; empty: it isn't sold
        bool IsDisabled = false;    // can't be chosen: uniforms, and the forms of monsters
        SkinSuperPowers skinSuperPowerType = SkinSuperPowers::None;
        Color color;  // of the gravity gun's beam

        // Of a character: how the others see him, and the arms that he sees himself.
        HumanoidLooks remotePlayerSkin;
        std::string arms = "arms";  // below assets/models/weapons

        // The weapon that the skin belongs to.
        Ombrevo::Kestrune::WeaponType weapon = Ombrevo::Kestrune::WeaponType::None;
        std::map<std::string, Color, std::less<>> material;  // colours of what is held
        std::string decor;  // a model that stands out of it, below assets/models/weapons

        bool IsReward() const { return !RerwardId.empty(); }
        bool IsCoinsItem() const { return !CoinsItemId.empty(); }
        std::string ResourceName(SkinCategoryTypes category) const;  // of its template: "Skins/Physgun_2"
    };
    struct SkinCategory {
        std::string categoryName;  // as the player reads it
        SkinCategoryTypes categoryType = SkinCategoryTypes::Skins;
        std::vector<Skin> skins;  // as they are shown; those that can't be chosen come last
        bool locked = false;

        // Null for a number that there isn't: one from a peer or an old file.
        const Skin* Find(int skinId) const;
    };
    std::vector<SkinCategory> skinCategories;

    static const SkinsSelectionConfig& Instance();
    const SkinCategory* GetCategoryByType(SkinCategoryTypes type) const;
    // Null for one that there isn't.
    static const Skin* Find(SkinCategoryTypes type, int skinId);
    static const Skin* FindByName(SkinCategoryTypes type, std::string_view name);

    // Where this device keeps which ones he has chosen.
    static Files::Path SkinsSettingsFilePath() { return Files::Root() / "SkinsSettings"; }
};

// What he has chosen in one category.
struct SavedSkinsPreset {
    SkinsSelectionConfig::SkinCategoryTypes categoryType = SkinsSelectionConfig::SkinCategoryTypes::Skins;
    int selectedSkinNumber = 0;

    RECORD_FIELDS(categoryType, selectedSkinNumber)

    // Nothing when the file is missing or damaged.
    static std::optional<std::vector<SavedSkinsPreset>> LoadAll();
    // What he has chosen in other categories stays. Answers whether it is stored.
    static bool Choose(const std::vector<SavedSkinsPreset>& chosen);
    // The first one of the category.
    static std::optional<int> Find(const std::vector<SavedSkinsPreset>& saved,
                                   SkinsSelectionConfig::SkinCategoryTypes category);
};

}  // namespace game
