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

// The skins that players can choose, by categories: assets/Configs/Skins.json. Their numbers are stored and sent to
// other devices.
struct SkinsSelectionConfig {
    enum class SkinCategoryTypes { Skins, Weapon, Physgun, Crowbar };

    struct Skin {
        int skinId = 0;  // index in the category
        std::string name;
        bool IsInap = false;        // all players have it, whatever the other fields say
        bool TempInapLock = false;  // no player can use it at the moment
        std::string RerwardId;      // id of the event's reward that this skin is; empty if it is none
        std::string CoinsItemId;    // id of the shop's item that this skin is; empty if it isn't sold
        bool IsDisabled = false;    // can't be chosen, such as uniforms and the forms of monsters
        SkinSuperPowers skinSuperPowerType = SkinSuperPowers::None;
        Color color;  // of the gravity gun's beam

        // For characters: how other players see the body, and the model of the arms that the player sees himself.
        HumanoidLooks remotePlayerSkin;
        std::string arms = "arms";  // name of a model in assets/models/weapons

        // For the category Weapon: the weapon that this skin stands for.
        Ombrevo::Kestrune::WeaponType weapon = Ombrevo::Kestrune::WeaponType::None;
        std::map<std::string, Color, std::less<>> material;  // colours of the parts of a held thing
        std::string decor;                                   // model that is added to it, in assets/models/weapons

        bool IsReward() const { return !RerwardId.empty(); }
        bool IsCoinsItem() const { return !CoinsItemId.empty(); }
        std::string ResourceName(SkinCategoryTypes category) const;  // name of its template, such as "Skins/Physgun_2"
    };
    struct SkinCategory {
        std::string categoryName;  // name that the player reads
        SkinCategoryTypes categoryType = SkinCategoryTypes::Skins;
        std::vector<Skin> skins;  // in the order in which they are shown; those that can't be chosen are last
        bool locked = false;

        // Returns null if there is no such skin: the number may come from another device or an old file.
        const Skin* Find(int skinId) const;
    };
    std::vector<SkinCategory> skinCategories;

    static const SkinsSelectionConfig& Instance();
    const SkinCategory* GetCategoryByType(SkinCategoryTypes type) const;
    // Return null if there is no such skin.
    static const Skin* Find(SkinCategoryTypes type, int skinId);
    static const Skin* FindByName(SkinCategoryTypes type, std::string_view name);

    // The file with the skins that the player has chosen on this device.
    static Files::Path SkinsSettingsFilePath() { return Files::Root() / "SkinsSettings"; }
};

// The skin that the player has chosen in one category.
struct SavedSkinsPreset {
    SkinsSelectionConfig::SkinCategoryTypes categoryType = SkinsSelectionConfig::SkinCategoryTypes::Skins;
    int selectedSkinNumber = 0;

    RECORD_FIELDS(categoryType, selectedSkinNumber)

    // Returns nothing if the file is missing or damaged.
    static std::optional<std::vector<SavedSkinsPreset>> LoadAll();
    // Stores the given choices and leaves those in other categories as they are. Returns whether they are stored.
    static bool Choose(const std::vector<SavedSkinsPreset>& chosen);
    // Returns the number for the category; nothing if the list has none.
    static std::optional<int> Find(const std::vector<SavedSkinsPreset>& saved,
                                   SkinsSelectionConfig::SkinCategoryTypes category);
};

}  // namespace game
