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

// Of a damaged file only what a row can show counts.
static SkillsSettings ReadSkills() {
    const auto text = Files::Read(SkillsFile());
    auto settings = (text ? PlainJson::Read<SkillsSettings>(*text) : std::nullopt).value_or(SkillsSettings());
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
    const float hp = saved.hp ? float(saved.hp) : usualHp, damage = saved.hp ? float(saved.dmg) : usualDamage;
    sliderHp->SetRange(0, std::max({1000.0f, usualHp * 2, hp}));
    sliderDmg->SetRange(0, std::max({100.0f, usualDamage * 3, damage}));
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

// Who was left without hit points has the usual ones, which it shows the next time.
void SkillPanel::OnEnable() {
    if (loaded && GetSkills().hp == 0) SetParams(typeOfActor, chapter);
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
    if (firstTime) SetShopCharacters();
    AnalticsManager::Editors("skills_editor_opened");
    StartRoutine(BuildRows());
}

// One in each frame, since the characters have to be made for it. It goes on where it was when the screen was closed.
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
