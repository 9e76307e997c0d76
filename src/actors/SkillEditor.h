#pragma once

#include <set>
#include <vector>

#include "core/GameObjectType.h"
#include "engine/base/Component.h"
#include "engine/data/Json.h"

namespace engine {
class Slider;
class Text;
}  // namespace engine

namespace game {

// The strength that the player gave to kinds of actors, as it is stored in the file "SkillsSettings".
struct SkillsSettings {
    struct CharacterSkills {
        int character = 0;    // a GameObjectType
        int hp = 0, dmg = 0;  // 0: the template's

        RECORD_FIELDS(character, hp, dmg)
    };
    std::vector<CharacterSkills> characterSkills;

    RECORD_FIELDS(characterSkills)
};

// A row of the screen: one kind of actor.
class SkillPanel : public Component {
public:
    Ref<Slider> sliderHp, sliderDmg;
    Ref<Text> txtHp, txtDmg, nameTxt;
    GameObjectType typeOfActor = GameObjectType::None;
    bool loaded = false;  // the sliders show its values

    void SetParams(GameObjectType type, ChapterType category);
    SkillsSettings::CharacterSkills GetSkills() const;
    bool IsChanged() const;  // by the player

    void OnEnable() override;
    void Update() override;

private:
    ChapterType chapter = ChapterType::None;
    SkillsSettings::CharacterSkills shown;  // at first
};

// The screen on which the player sets hit points and damage of each character. They count for all that start later.
class SkillEditor : public Component {
public:
    std::vector<ChapterType> categories;  // in the order of their rows
    Ref<GameObject> skillPanelPrefab;
    Ref<Transform> defaultParent;

    // All zero when the player has not changed this kind.
    static SkillsSettings::CharacterSkills GetSkillsByType(GameObjectType type);
    void SaveSettings() const;
    void SetShopCharacters();  // a row for each that was downloaded since the last time

    void OnEnable() override;
    void OnDisable() override { SaveSettings(); }

private:
    Routine BuildRows();
    void InstantiatePanelByType(GameObjectType type, ChapterType category);

    std::set<GameObjectType> built;  // types that have got their row, or need none
    bool firstTime = false;          // all of them are built
};

}  // namespace game
