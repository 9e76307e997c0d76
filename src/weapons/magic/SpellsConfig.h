#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/render/Texture.h"
#include "weapons/WeaponType.h"
#include "weapons/magic/WandSpell.h"

namespace game {

// A spell as the player knows it.
struct SpellData {
    using Wand = Ombrevo::Kestrune::WeaponType;

    std::string Name;
    WandSpellType SpellType = WandSpellType::None;
    Wand WeaponType = Wand::None;  // the wand that casts it
    SpriteRef Icon;
    std::vector<std::string> AlterNames;  // other words for it
};

// All spells, in the order in which they are offered.
class SpellsConfig {
public:
    using WeaponType = Ombrevo::Kestrune::WeaponType;

    std::vector<SpellData> SpellsData;

    // What assets/weapons/Spells.json lists.
    static std::shared_ptr<const SpellsConfig> Load();

    std::vector<SpellData> GetSpellsData(WeaponType wand) const;
    bool HasSpell(WeaponType wand) const;
    std::vector<std::string> GetAllAlterSpellsNames(WeaponType wand) const;
    WandSpellType GetSpellTypeByAlterName(const std::string& name) const;  // in any case; None: nobody calls one so
};

// Finds the spell that somebody names in a sentence, or begins to name.
namespace SpellMatcher {
// In lower case; empty for none.
std::string FindFirstSpellMatch(std::string text, const std::vector<std::string>& spellNames);
}  // namespace SpellMatcher

}  // namespace game
