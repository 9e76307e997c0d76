#include "actors/SkillEditor.h"

#include "engine/data/Files.h"

namespace game {

SkillsSettings::CharacterSkills SkillEditor::GetSkillsByType(GameObjectType type) {
    const auto text = Files::Read(Files::Root() / "SkillsSettings");
    const auto settings = text ? PlainJson::Read<SkillsSettings>(*text) : std::nullopt;
    if (settings)
        for (const auto& skills : settings->characterSkills)
            if (skills.character == int(type)) return skills;
    return {};
}

}  // namespace game
