#include "actors/SkillEditor.h"

#include <algorithm>

#include "actors/CombatActorBase.h"
#include "actors/CombatActorHealth.h"
#include "catalogue/Catalogue.h"
#include "catalogue/ItemPicture.h"
#include "content/DlcManager.h"
#include "engine/base/World.h"
#include "engine/data/Files.h"
#include "engine/data/Resources.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "services/AnalticsManager.h"

namespace game {

static Files::Path SkillsFile() { return Files::Root() / "SkillsSettings"; }

static SkillsSettings ReadSkills() {
    const auto text = Files::Read(SkillsFile());
    return (text ? PlainJson::Read<SkillsSettings>(*text) : std::nullopt).value_or(SkillsSettings());
}

SkillsSettings::CharacterSkills SkillEditor::GetSkillsByType(GameObjectType type) {
    for (const auto& skills : ReadSkills().characterSkills)
        if (skills.character == int(type)) return skills;
    return {};
}

// --- A row ---

void SkillPanel::SetParams(GameObjectType type, ChapterType category) {
    typeOfActor = type;
    const auto saved = SkillEditor::GetSkillsByType(type);
    float hp = float(saved.hp), damage = float(saved.dmg);
    if (saved.hp == 0) {
        const auto* original = Resources().Load<GameObject>(TemplatePath(category, type));
        if (const auto* actor = original ? original->GetComponent<CombatActorBase>() : nullptr) damage = actor->damage;
        if (const auto* health = original ? original->GetComponent<CombatActorHealth>() : nullptr) hp = health->maxHP;
    }
    sliderHp->SetRange(0, std::max(1000.0f, hp * 2));
    sliderDmg->SetRange(0, std::max(100.0f, damage * 3));
    sliderHp->SetValue(hp);
    sliderDmg->SetValue(damage);
    if (auto* picture = GetComponentInChildren<ItemPicture>(true)) {
        picture->type = type;
        picture->chapter = category;
    }
    const CatalogueRow* row = FindCatalogueRow(type);
    if (row && nameTxt) nameTxt->SetText(row->title.empty() ? row->type : row->title);
    loaded = true;
}

void SkillPanel::Update() {
    if (txtHp) txtHp->SetText(std::to_string(int(sliderHp->Value())));
    if (txtDmg) txtDmg->SetText(std::to_string(int(sliderDmg->Value())));
}

SkillsSettings::CharacterSkills SkillPanel::GetSkills() const {
    return {int(typeOfActor), int(sliderHp->Value()), int(sliderDmg->Value())};
}

// --- The screen ---

void SkillEditor::OnEnable() {
    AnalticsManager::Editors("skills_editor_opened");
    StartRoutine(BuildRows());
}

// One in each frame, since the characters have to be made for it. It goes on where it was when the screen was closed.
Routine SkillEditor::BuildRows() {
    const DlcManager* shop = DlcManager::Instance();
    const std::vector<GameObjectType> downloaded = shop ? shop->GetShopCharacters() : std::vector<GameObjectType>();
    for (const CatalogueChapter& chapter : LoadCatalogue()) {
        if (!std::ranges::count(categories, chapter.chapter)) continue;
        for (const auto& [type, line] : chapter.rows) {
            const bool missing = chapter.chapter == ChapterType::Downloadable && !std::ranges::count(downloaded, type);
            if (type == GameObjectType::TeamHuman || missing || !built.insert(type).second) continue;
            const auto* original = Resources().Load<GameObject>(TemplatePath(chapter.chapter, type));
            if (!original || !original->GetComponent<CombatActorBase>()) continue;
            Instantiate(*skillPanelPrefab, defaultParent.Get())
                .GetComponent<SkillPanel>()
                ->SetParams(type, chapter.chapter);
            co_await NextFrame();
        }
    }
}

// What was saved of characters whose row is not there stays.
void SkillEditor::SaveSettings() const {
    SkillsSettings settings;
    for (const SkillPanel* row : GetComponentsInChildren<SkillPanel>(true))
        if (row->loaded && row->gameObject.ActiveSelf()) settings.characterSkills.push_back(row->GetSkills());
    for (const auto& saved : ReadSkills().characterSkills)
        if (std::ranges::none_of(settings.characterSkills,
                                 [&](const auto& each) { return each.character == saved.character; }))
            settings.characterSkills.push_back(saved);
    if (!settings.characterSkills.empty()) Files::Write(SkillsFile(), PlainJson::Write(settings));
}

}  // namespace game
