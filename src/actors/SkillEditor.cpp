#include "actors/SkillEditor.h"

#include <algorithm>

#include "actors/CombatActorBase.h"
#include "actors/CombatActorHealth.h"
#include "catalogue/Catalogue.h"
#include "catalogue/ItemPicture.h"
#include "content/DlcManager.h"
#include "core/RecordFile.h"
#include "engine/base/World.h"
#include "engine/data/Files.h"
#include "engine/data/Resources.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "services/AnalticsManager.h"

namespace game {

static Files::Path SkillsFile() { return Files::Root() / "SkillsSettings"; }

// Reads the file, and limits the values to those that a row can show, in case the file is damaged.
static SkillsSettings ReadSkills() {
    auto settings = RecordFile::Load<SkillsSettings>(SkillsFile()).value_or(SkillsSettings());
    for (auto& skills : settings.characterSkills)
        for (int* value : {&skills.hp, &skills.dmg}) *value = std::clamp(*value, 0, 1'000'000'000);
    return settings;
}

SkillsSettings::CharacterSkills SkillEditor::GetSkillsByType(GameObjectType type) {
    for (const auto& skills : ReadSkills().characterSkills)
        if (skills.character == int(type)) return skills;
    return {};
}

// --- A row ---

void SkillPanel::SetParams(GameObjectType type, ChapterType category) {
    typeOfActor = type;
    chapter = category;
    const auto* original = Resources().Load<GameObject>(TemplatePath(category, type));
    const auto* actor = original ? original->GetComponent<CombatActorBase>() : nullptr;
    const auto* health = original ? original->GetComponent<CombatActorHealth>() : nullptr;
    const float usualHp = health ? health->maxHP : 0, usualDamage = actor ? actor->damage : 0;
    const auto saved = SkillEditor::GetSkillsByType(type);
    const float hp = saved.hp ? float(saved.hp) : usualHp, damage = saved.dmg ? float(saved.dmg) : usualDamage;
    sliderHp->SetRange(0, std::max({1000.0f, usualHp * 2, hp}));
    // A damage of 0 would mean the usual one.
    sliderDmg->SetRange(std::min(1.0f, usualDamage), std::max({100.0f, usualDamage * 3, damage}));
    sliderHp->SetValue(hp);
    sliderDmg->SetValue(damage);
    if (auto* picture = GetComponentInChildren<ItemPicture>(true)) {
        picture->type = type;
        picture->chapter = category;
    }
    const CatalogueRow* row = FindCatalogueRow(type);
    if (row && nameTxt) nameTxt->SetText(row->title.empty() ? row->type : row->title);
    loaded = true;
    NoteStored();
}

// Hit points of 0 mean the usual values: the row shows them when the screen opens again.
void SkillPanel::OnEnable() {
    if (loaded && GetSkills().hp == 0) SetParams(typeOfActor, chapter);
}

void SkillPanel::Update() {
    const auto skills = GetSkills();
    const auto show = [&](const Ref<Text>& text, int value) {
        if (text) text->SetText(skills.hp == 0 ? "usual" : std::to_string(value));
    };
    show(txtHp, skills.hp);
    show(txtDmg, skills.dmg);
}

// With hit points of 0 the damage, too, becomes the usual one again: its slider has no value that means this.
SkillsSettings::CharacterSkills SkillPanel::GetSkills() const {
    const int hp = int(sliderHp->Value());
    return {int(typeOfActor), hp, hp > 0 ? int(sliderDmg->Value()) : 0};
}

bool SkillPanel::IsChanged() const {
    const auto now = GetSkills();
    return now.hp != stored.hp || now.dmg != stored.dmg;
}

// --- The screen ---

void SkillEditor::OnEnable() {
    if (firstTime) SetShopCharacters();
    AnalticsManager::Editors("skills_editor_opened");
    StartRoutine(BuildRows());
}

// Builds one row in each frame, since each needs the template of its character. Continues where it was when the screen
// was closed.
Routine SkillEditor::BuildRows() {
    for (const ChapterType category : std::vector(categories)) {
        const auto chapter = std::ranges::find(LoadCatalogue(), category, &CatalogueChapter::chapter);
        if (chapter == LoadCatalogue().end()) continue;
        for (const auto& [type, line] : chapter->rows) {
            if (type == GameObjectType::TeamHuman || !built.insert(type).second) continue;
            const auto* original = Resources().Load<GameObject>(TemplatePath(category, type));
            if (!original || !original->GetComponent<CombatActorBase>()) continue;
            InstantiatePanelByType(type, category);
            co_await NextFrame();
        }
    }
    if (!firstTime) SetShopCharacters();
}

void SkillEditor::SetShopCharacters() {
    if (const DlcManager* shop = DlcManager::Instance())
        for (const GameObjectType type : shop->GetShopCharacters())
            if (type != GameObjectType::TeamHuman && built.insert(type).second)
                InstantiatePanelByType(type, ChapterType::Downloadable);
    firstTime = true;
}

void SkillEditor::InstantiatePanelByType(GameObjectType type, ChapterType category) {
    Instantiate(*skillPanelPrefab, defaultParent.Get()).GetComponent<SkillPanel>()->SetParams(type, category);
}

// Saves only the rows that the player has changed. The others stay as stored, even if the file couldn't be read when
// the rows were built.
void SkillEditor::SaveSettings() const {
    std::vector<SkillPanel*> changed = GetComponentsInChildren<SkillPanel>(true);
    std::erase_if(changed, [](const SkillPanel* row) {
        return !row->loaded || !row->gameObject.ActiveSelf() || !row->IsChanged();
    });
    if (changed.empty()) return;
    const Storing result = RecordFile::Change<SkillsSettings>(SkillsFile(), [&](SkillsSettings& saved) {
        for (const SkillPanel* row : changed) {
            const auto skills = row->GetSkills();
            std::erase_if(saved.characterSkills, [&](const auto& each) { return each.character == skills.character; });
            saved.characterSkills.push_back(skills);
        }
        return true;
    });
    if (result == Storing::Done) std::ranges::for_each(changed, &SkillPanel::NoteStored);
}

}  // namespace game
