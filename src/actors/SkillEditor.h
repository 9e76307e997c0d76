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

// The hit points and damage that the player has given to kinds of actors, stored in the file "SkillsSettings".
struct SkillsSettings {
    struct CharacterSkills {
        int character = 0;    // a GameObjectType
        int hp = 0, dmg = 0;  // 0: the value of the template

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
    bool loaded = false;  // the sliders show the values of the character

    void SetParams(GameObjectType type, ChapterType category);
    SkillsSettings::CharacterSkills GetSkills() const;
    bool IsChanged() const;  // the player has moved a slider since the row was made or stored
    void NoteStored() { stored = GetSkills(); }

    void OnEnable() override;
    void Update() override;

private:
    ChapterType chapter = ChapterType::None;
    SkillsSettings::CharacterSkills stored;  // the values that the row showed at first, or that were stored since
};

// The screen on which the player sets hit points and damage of each character. The values apply to characters that are
// made later.
class SkillEditor : public Component {
public:
    std::vector<ChapterType> categories;  // order of the rows
    Ref<GameObject> skillPanelPrefab;
    Ref<Transform> defaultParent;

    // Returns zeros if the player has not changed this type.
    static SkillsSettings::CharacterSkills GetSkillsByType(GameObjectType type);
    void SaveSettings() const;
    void SetShopCharacters();  // adds a row for each character that was downloaded since the last time

    void OnEnable() override;
    void OnDisable() override { SaveSettings(); }

private:
    Routine BuildRows();
    void InstantiatePanelByType(GameObjectType type, ChapterType category);

    std::set<GameObjectType> built;  // types that have a row or need none
    bool firstTime = false;          // all rows were built once
};

}  // namespace game
