#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/render/Texture.h"
#include "weapons/WeaponType.h"
#include "weapons/magic/WandSpell.h"

namespace game {

// Name, icon and wand of a spell.
struct SpellData {
    using Wand = Ombrevo::Kestrune::WeaponType;

    std::string Name;
    WandSpellType SpellType = WandSpellType::None;
    Wand WeaponType = Wand::None;  // the wand that casts it
    SpriteRef Icon;
    std::vector<std::string> AlterNames;  // other words for this spell
};

// All spells, in the order in which the player sees them.
class SpellsConfig {
public:
    using WeaponType = Ombrevo::Kestrune::WeaponType;

    std::vector<SpellData> SpellsData;

    // Loads the list from assets/weapons/Spells.json.
    static std::shared_ptr<const SpellsConfig> Load();

    std::vector<SpellData> GetSpellsData(WeaponType wand) const;
    bool HasSpell(WeaponType wand) const;
    std::vector<std::string> GetAllAlterSpellsNames(WeaponType wand) const;
    // Ignores case; returns None if no spell has this name.
    WandSpellType GetSpellTypeByAlterName(const std::string& name) const;
};

// Finds the spell whose name, or the beginning of whose name, is in a sentence.
namespace SpellMatcher {
// Returns the name in lower case; empty if there is none.
std::string FindFirstSpellMatch(std::string text, const std::vector<std::string>& spellNames);
}  // namespace SpellMatcher

}  // namespace game
