#include "weapons/magic/SpellsConfig.h"

#include <algorithm>

#include "core/Glyphs.h"
#include "core/LoggerHelper.h"
#include "core/Lower.h"
#include "engine/base/EnumNames.h"
#include "engine/data/Resources.h"

namespace game {

namespace {

struct SpellRow {
    std::string name, spell, wand, icon;
    std::vector<std::string> alsoCalled;

    RECORD_FIELDS(name, spell, wand, icon, alsoCalled)
};

}  // namespace

std::shared_ptr<const SpellsConfig> SpellsConfig::Load() {
    auto config = std::make_shared<SpellsConfig>();
    const auto rows = Resources().Load<std::vector<SpellRow>>("weapons/Spells");
    for (const SpellRow& row : rows ? *rows : std::vector<SpellRow>()) {
        const auto spell = EnumFromName<WandSpellType>(row.spell);
        const auto wand = EnumFromName<WeaponType>(row.wand);
        if (spell && wand)
            config->SpellsData.push_back({row.name, *spell, *wand, Glyph(row.icon), row.alsoCalled});
        else
            LoggerHelper::LogError("Spells", "no wand casts " + row.name);
    }
    return config;
}

std::vector<SpellData> SpellsConfig::GetSpellsData(WeaponType wand) const {
    std::vector<SpellData> found;
    std::ranges::copy_if(SpellsData, std::back_inserter(found), [&](auto& spell) { return spell.WeaponType == wand; });
    return found;
}

bool SpellsConfig::HasSpell(WeaponType wand) const {
    return std::ranges::count(SpellsData, wand, &SpellData::WeaponType) > 0;
}

std::vector<std::string> SpellsConfig::GetAllAlterSpellsNames(WeaponType wand) const {
    std::vector<std::string> names;
    for (const SpellData& spell : GetSpellsData(wand))
        names.insert(names.end(), spell.AlterNames.begin(), spell.AlterNames.end());
    return names;
}

WandSpellType SpellsConfig::GetSpellTypeByAlterName(const std::string& name) const {
    for (const SpellData& spell : SpellsData)
        for (const std::string& other : spell.AlterNames)
            if (Lower(other) == Lower(name)) return spell.SpellType;
    return WandSpellType::None;
}

std::string SpellMatcher::FindFirstSpellMatch(std::string text, const std::vector<std::string>& spellNames) {
    constexpr const char* blanks = " \t\r\n";
    text = Lower(text);
    text.erase(0, text.find_first_not_of(blanks));
    text.erase(text.find_last_not_of(blanks) + 1);
    if (text.empty()) return "";
    for (const std::string& name : spellNames)
        if (!name.empty() && text.find(Lower(name)) != text.npos) return Lower(name);
    if (text.size() < 3) return "";
    for (const std::string& name : spellNames)
        if (Lower(name).find(text) <= 1) return Lower(name);
    return "";
}

}  // namespace game
