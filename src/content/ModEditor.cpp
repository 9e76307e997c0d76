#include "content/ModEditor.h"

#include <algorithm>

#include "content/ModPanel.h"
#include "content/SaveManager.h"
#include "content/VariantButton.h"
#include "core/iOSManager.h"
#include "engine/anim/Tween.h"
#include "engine/audio/AudioListener.h"
#include "engine/data/Preferences.h"
#include "engine/input/Input.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/ui/Button.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Widgets.h"
#include "player/PanelWidgets.h"
#include "player/iOSConfiguration.h"
#include "scene/PauseManager.h"
#include "services/AdsManager.h"
#include "services/AnalticsManager.h"

namespace game {

namespace {

using Part = CharacterPartsCategoryType;

bool IsColor(Part type) { return type == Part::Colors || type == Part::DetailsColors; }

const std::string& PictureName(const CategoriObject& variant) {
    static const std::string none;
    return variant.sprite && variant.sprite->texture ? variant.sprite->texture->name : none;
}

bool IsNothing(const CategoriObject& variant) { return PictureName(variant) == "nothing"; }

bool BeginsWithNothing(const CharacterPartsCategory& category) {
    return !IsColor(category.categoryType) && !category.objects.empty() && IsNothing(category.objects.front());
}

std::string UnlockKey(const CharacterPartsCategory& category, const CategoriObject& variant) {
    const bool color = category.categoryType == Part::Colors && variant.material;
    return std::string(NameOf(category.categoryType)) + (color ? variant.material->name : PictureName(variant));
}

template <class T> void SetActive(const Ref<T>& object, bool on) {
    if constexpr (std::same_as<T, GameObject>) {
        if (object) object->SetActive(on);
    } else {
        if (object) object->gameObject.SetActive(on);
    }
}

void ShowOnly(const CharacterPartsCategory& category, int number) {
    if (!category.categoryParent) return;
    const auto& variants = category.categoryParent->GetTransform().Children();
    for (int i = 0; i < int(variants.size()); ++i) variants[i]->gameObject.SetActive(i == number);
}

}  // namespace

std::vector<CharacterPartsCategory>* ModType::Categories() const {
    return compositeWeapon      ? &compositeWeapon->categories
           : compositeCharacter ? &compositeCharacter->categories
                                : nullptr;
}

void FadePanel(const Ref<CanvasGroup>& group, bool open) {
    if (!group) return;
    Tweens::Kill(*group);
    group->interactable = open;  // a second press must not reach a panel that is closing
    if (open) group->gameObject.SetActive(true);
    Tweens::Fade(*group, open ? 1 : 0, 0.5f).Ease(Ease::Linear).OnComplete([group, open] {
        if (group && !open) group->gameObject.SetActive(false);
    });
}

// --- Opening and closing ---

void ModEditor::AwakeSingleton() {
    if (makePreviews) makePreviews();
    if (modsTypes.empty()) return;
    if (iOSManager::IsIOS())
        if (const auto colors = iOSConfiguration::Data())
            selectedColor = colors->GetUIColor(iOSConfiguration::UIColor::Main);
    for (const ModType& type : modsTypes)
        if (type.typeName == "toilets" && type.Categories())
            for (CharacterPartsCategory& category : *type.Categories())
                for (CategoriObject& variant : category.objects)
                    variant.isUnlock = Preferences().GetInt(UnlockKey(category, variant) + "Unlocked") == 1;
    SwitchCharacterType("toilets");
    if (currentType && currentType->characterPivot)
        defaultRotation = currentType->characterPivot->GetTransform().LocalEulerAngles();
    SetActive(toiletsButton, !iOSManager::IsIOS());
}

void ModEditor::Activate(bool enemy, bool weapon) {
    gameObject.SetActive(true);
    FadePanel(canvasGroup, true);
    const Ref<CheckBox>& side = enemy ? checkBoxEnemy : checkBoxAllie;
    if (side && side->checkMark && !side->checkMark->ActiveSelf()) side->OnClick(true);
    SwitchCharacterType(weapon ? "weapon" : "toilets");
    CheckToiletsOnIos();
}

void ModEditor::ActivateVorlims() {
    vorlim = true;
    Activate(true, false);
    SwitchCharacterType("vorlims");
}

void ModEditor::CheckToiletsOnIos() {
    if (iOSManager::IsIOS() && !vorlim) SwitchCharacterType("agents");
    vorlim = false;
}

void ModEditor::Close() {
    SetActive(mainSceneCanvas, true);
    if (currentType) SetActive(currentType->characterPivot, false);
    FadePanel(canvasGroup, false);
}

void ModEditor::OnEnable() {
    SetActive(mainSceneCanvas, false);
    // Comes before previewWorld, which has the editor's own listener.
    mainAudioListener = Ref<AudioListener>(FindComponent<AudioListener>());
    SetActive(previewWorld, true);
    if (vorlimsPreview) vorlimsPreview->Initialize();
    if (auto* pause = PauseManager::Instance(); pause && isGameplayScene) pause->PauseApplication();
    if (mainAudioListener && localAudioListener) mainAudioListener->SetEnabled(false);
    if (localAudioListener) localAudioListener->SetEnabled(true);
    if (mainCanvas) {
        Tweens::Kill(*mainCanvas);
        Tweens::Fade(*mainCanvas, 0, 0.5f);
    }
    if (currentType && !IsKind("vorlims")) SetActive(currentType->characterPivot, true);
    OnPartsChanged();
    CheckToiletsOnIos();
    Preferences().SetInt("FirstMod", 1);
    StartRoutine(OpenLibrary());
    AnalticsManager::Editors("mod_editor_opened");
}

void ModEditor::OnDisable() {
    SetActive(previewWorld, false);
    if (auto* pause = PauseManager::Instance(); pause && isGameplayScene) pause->PlayApplication();
    if (mainAudioListener) mainAudioListener->SetEnabled(true);
    if (localAudioListener) localAudioListener->SetEnabled(false);
    if (!mainCanvas) return;
    Tweens::Kill(*mainCanvas);
    Tweens::Fade(*mainCanvas, 1, 0.5f);
}

// --- Kinds ---

void ModEditor::SwitchCharacterType(const std::string& type) {
    const auto found = std::ranges::find(modsTypes, type, &ModType::typeName);
    if (found == modsTypes.end()) return;
    for (ModType& each : modsTypes) {
        if (each.buttonImg) each.buttonImg->color = defaultColor;
        SetActive(each.characterPivot, false);
    }
    currentType = &*found;
    if (currentType->buttonImg) currentType->buttonImg->color = selectedColor;
    const bool isVorlim = type == "vorlims", isWeapon = type == "weapon";
    SetActive(defaultEditor, !isVorlim);
    SetActive(vorlimEditor, isVorlim);
    SetActive(weaponParametrs, isWeapon);
    if (isWeapon && weaponDamageSlider) weaponDamageSlider->SetValue(30);
    if (isWeapon && weaponRatioSlider) weaponRatioSlider->SetValue(600);
    SetActive(libraryButton, !isWeapon);
    if (checkBoxEnemy) checkBoxEnemy->gameObject.Parent()->SetActive(!isWeapon);
    if (isVorlim) return;
    SetActive(currentType->characterPivot, true);
    categories = currentType->Categories();
    UpdateCategoryButtons();
}

void ModEditor::UpdateCategoryButtons() {
    if (!categories) return;
    if (categoryButtons.empty() && categoryButtonPrefab && categoryButtonsParent) {
        size_t count = 0;
        for (const ModType& type : modsTypes)
            if (type.Categories()) count = std::max(count, type.Categories()->size());
        for (size_t i = 0; i < count; ++i) {
            auto* tab = Instantiate(*categoryButtonPrefab, categoryButtonsParent.Get()).GetComponent<CategoryButton>();
            tab->modEditor = Ref<ModEditor>(this);
            if (auto* button = tab->GetComponent<Button>()) button->OnClick.Add(*tab, &CategoryButton::OnClick);
            categoryButtons.emplace_back(tab);
        }
    }
    for (size_t i = 0; i < categoryButtons.size(); ++i) {
        CategoryButton& tab = *categoryButtons[i];
        tab.gameObject.SetActive(i < categories->size());
        if (i >= categories->size()) continue;
        tab.categoryType = (*categories)[i].categoryType;
        std::string label(NameOf(tab.categoryType));
        for (size_t at = 1; at < label.size(); ++at)  // "WeaponBodies" is shown as two words
            if (std::isupper(uint8_t(label[at])) && label[at - 1] != ' ') label.insert(at++, " ");
        if (tab.nameTxt) tab.nameTxt->SetText(label);
        tab.gameObject.name = std::string(NameOf(tab.categoryType)) + "Tab";
    }
    if (variantButtons.empty())
        AddVariantButtons();
    else if (!categoryButtons.empty())
        OpenCategory(*categoryButtons.front());
}

void ModEditor::AddVariantButtons() {
    size_t count = 0;
    for (const ModType& type : modsTypes)
        if (type.Categories())
            for (const CharacterPartsCategory& category : *type.Categories())
                count = std::max(count, category.objects.size());
    if (!variantButtonPrefab || !variantButtonsParent) return;
    for (size_t i = 0; i < count; ++i) {
        auto* button = Instantiate(*variantButtonPrefab, variantButtonsParent.Get()).GetComponent<VariantButton>();
        button->index = int(i);
        button->modEditor = Ref<ModEditor>(this);
        if (auto* pressed = button->GetComponent<Button>()) pressed->OnClick.Add(*button, &VariantButton::OnClick);
        button->gameObject.name = "Variant" + std::to_string(i);
        variantButtons.emplace_back(button);
    }
    if (!categoryButtons.empty()) OpenCategory(*categoryButtons.front());
}

CharacterPartsCategory* ModEditor::FindCategory(Part type) const {
    if (!categories) return nullptr;
    const auto found = std::ranges::find(*categories, type, &CharacterPartsCategory::categoryType);
    return found == categories->end() ? nullptr : &*found;
}

int ModEditor::AddIndex() const { return currentCategory && BeginsWithNothing(*currentCategory) ? 1 : 0; }

void ModEditor::OpenCategory(CategoryButton& tab) {
    CharacterPartsCategory* category = FindCategory(tab.categoryType);
    if (block || !category) return;
    block = true;
    currentCategory = category;
    for (const Ref<CategoryButton>& each : categoryButtons)
        if (each->image) each->image->color = each.Get() == &tab ? selectedColor : defaultColor;
    for (int i = 0; i < int(variantButtons.size()); ++i) {
        variantButtons[i]->gameObject.SetActive(false);
        variantButtons[i]->transform.SetSiblingIndex(i);
    }
    const int count = std::min(int(category->objects.size()), int(variantButtons.size()));
    for (int i = 0; i < count; ++i) {
        VariantButton& button = *variantButtons[i];
        const CategoriObject& variant = category->objects[i];
        const bool swatch = IsColor(category->categoryType) && variant.material && !variant.sprite;
        if (button.image) {
            button.image->sprite = swatch ? Widgets::DiscSprite() : variant.sprite;
            button.image->color = swatch ? variant.material->color : Color::White;
        }
        button.index = i;
        if (variant.overridedButtonIndex != -1)
            button.transform.SetSiblingIndex(variant.overridedButtonIndex + AddIndex());
        button.gameObject.SetActive(true);
    }
    VariantButton* selected = nullptr;
    if (category->selectedVariant < 0 && variantButtonsParent && count > 0)
        selected = variantButtonsParent->Child(0).GetComponent<VariantButton>();
    else if (const int at = category->selectedVariant + AddIndex(); at < count)
        selected = variantButtons[at].Get();
    if (selected) SelectVariant(*selected);
    block = false;
}

void ModEditor::ScrollTo(float value) {
    if (!variantsScrollView) return;
    Tweens::Value(
        *variantsScrollView, [](ScrollView& view) { return view.Position().x; },
        [](ScrollView& view, float x) {
            view.SetPosition({x, view.Position().y});
        },
        value, 0.5f)
        .Ease(Ease::Linear)
        .RealTime();
}

// --- Parts ---

void ModEditor::ShowTab(Part type, bool on) {
    for (const Ref<CategoryButton>& tab : categoryButtons)
        if (tab->categoryType == type && FindCategory(type)) tab->gameObject.SetActive(on);
}

void ModEditor::SelectVariant(VariantButton& variant) {
    if (!currentCategory || variant.index < 0 || variant.index >= int(currentCategory->objects.size())) return;
    CharacterPartsCategory& category = *currentCategory;
    const Part type = category.categoryType;
    const int number = variant.index - AddIndex();
    const CategoriObject& chosen = category.objects[variant.index];
    if (type == Part::Bodies && currentType->compositeCharacter) currentType->compositeCharacter->UpdateBody(number);
    if (type == Part::Toilets) {
        lastSelectedToilet = chosen;
        lastSelectedToiletNumber = number;
    }
    // Guns can always be coloured, whatever toilet was chosen before.
    ShowTab(Part::Colors, lastSelectedToilet.colorizable || IsKind("weapon"));
    if (IsKind("toilets")) {
        ShowTab(Part::Arms, lastSelectedToilet.canAttachArms);
        if (CharacterPartsCategory* arms = FindCategory(Part::Arms); arms && !lastSelectedToilet.canAttachArms) {
            arms->selectedVariant = -1;
            std::erase_if(currentType->savedCharacter.configurations,
                          [](const auto& each) { return each.categoryType == int(Part::Arms); });
            ShowOnly(*arms, -1);
        }
    }
    if (chosen.isAds && !chosen.isUnlock) {
        AdsManager::ShowRewardedAd(
            [self = Ref<ModEditor>(this), button = Ref<VariantButton>(variant)] {
                if (self && button) self->UnclockVariant(button);
            },
            {}, std::string(NameOf(type)), std::to_string(number), false);
        return;
    }
    for (const Ref<VariantButton>& button : variantButtons) SetActive(button->frame, button.Get() == &variant);
    if (IsColor(type)) {
        if (IsKind("weapon") && currentType->compositeWeapon)
            currentType->compositeWeapon->SetColor(number, type == Part::Colors);
        else
            lastSelectedColor = number;
    } else {
        const bool refused = type == Part::Arms && !lastSelectedToilet.canAttachArms;
        ShowOnly(category, refused ? -1 : number);
    }
    if (lastSelectedToilet.colorizable && IsKind("toilets")) SetColor();
    if (IsKind("weapon") && currentType->compositeWeapon) currentType->compositeWeapon->UpdateAttachPositions();
    SetSelectedVariant(number, category);
    if (!IsKind("weapon")) CheckConflicts();
    OnPartsChanged();
}

void ModEditor::SetSelectedVariant(int number, CharacterPartsCategory& category) {
    category.selectedVariant = number;
    auto& chosen = currentType->savedCharacter.configurations;
    const auto found =
        std::ranges::find(chosen, int(category.categoryType), &SavedCharacter::Configuration::categoryType);
    if (found == chosen.end())
        chosen.push_back({int(category.categoryType), number});
    else
        found->selectedVariant = number;
}

// Makes the choices match the parts that are visible, as these are what the player wants to store.
void ModEditor::CheckConflicts() {
    if (!categories) return;
    for (CharacterPartsCategory& category : *categories) {
        if (!category.categoryParent) continue;
        const auto& variants = category.categoryParent->GetTransform().Children();
        for (int i = 0; i < int(variants.size()); ++i)
            if (variants[i]->gameObject.ActiveSelf()) SetSelectedVariant(i, category);
    }
}

void ModEditor::SetColor() {
    const CharacterPartsCategory *toilets = FindCategory(Part::Toilets), *colors = FindCategory(Part::Colors);
    if (!toilets || !toilets->categoryParent || !colors || lastSelectedColor < 0 ||
        lastSelectedColor >= int(colors->objects.size()))
        return;
    Transform& models = toilets->categoryParent->GetTransform();
    if (lastSelectedToiletNumber < 0 || lastSelectedToiletNumber >= models.ChildCount()) return;
    for (Renderer* renderer : models.Child(lastSelectedToiletNumber).gameObject.GetComponentsInChildren<Renderer>(true))
        for (MaterialRef& material : renderer->materials) material = colors->objects[lastSelectedColor].material;
}

void ModEditor::UnclockVariant(const Ref<VariantButton>& button) {
    if (!currentCategory || button->index >= int(currentCategory->objects.size())) return;
    CategoriObject& variant = currentCategory->objects[button->index];
    const std::string key = UnlockKey(*currentCategory, variant);
    Preferences().SetInt(key + "Unlocked", 1);
    SaveManager::AddRewardToJson(key);
    SetActive(button->adsIco, false);
    variant.isUnlock = true;
    SelectVariant(*button);
}

// --- Turning the model ---

void ModEditor::OnPointerDown(Pointer& pointer) {
    startClick = pointer.position;
    if (currentType && currentType->characterPivot)
        startRot = currentType->characterPivot->GetTransform().LocalEulerAngles();
}

void ModEditor::OnDrag(Pointer& pointer) {
    const Vector2 screen = Input().ScreenSize();
    const float parts = float(int(screen.y) / 3);  // the buttons are below this height
    if (IsKind("vorlims") || !currentType || !currentType->characterPivot || pointer.position.y <= parts) return;
    const float turn = rotationSens * (startClick.x - pointer.position.x) / screen.x;
    currentType->characterPivot->GetTransform().SetLocalEulerAngles({0, startRot.y + turn, 0});
}

}  // namespace game
