#include "content/CharacterEditor.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "actors/CombatActorBase.h"
#include "catalogue/GameObjectManager.h"
#include "catalogue/ItemPicture.h"
#include "catalogue/MainKelvaryPanel.h"
#include "content/CoroutineRunner.h"
#include "content/SaveManager.h"
#include "core/LoggerHelper.h"
#include "core/RecordFile.h"
#include "core/iOSManager.h"
#include "engine/base/World.h"
#include "engine/data/Preferences.h"
#include "engine/math/MathHelpers.h"
#include "engine/render/Camera.h"
#include "engine/render/ParticleSystem.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "engine/ui/Widgets.h"
#include "player/iOSConfiguration.h"
#include "scene/BonesStimulator.h"
#include "services/AnalticsManager.h"

namespace game {

// --- Controls ---

void CharEditor_CharacterButton::Start() {
    GetComponent<Button>()->OnClick.Add(*this, [this] { OnClick(); });
}

void CharEditor_CharacterButton::OnClick(bool force) {
    CharacterEditor* editor = CharacterEditor::Instance();
    if (!editor) return;
    const auto& shown = editor->currentCharacter;
    if (force || !shown || shown->GameObjectType != typeOfActor) editor->PickButton(*this);
}

void CharEditor_Slider::Init(Transform& bone, const std::string& label) {
    boneToChange = bone;
    const CharacterEditor& editor = *CharacterEditor::Instance();
    const float range = editor.maxBoneScale - editor.minBoneScale;
    slider->SetSilently(Math::Clamp01((bone.LocalScale().x - editor.minBoneScale) / range));
    if (nameTxt) {
        nameTxt->SetText(label);
        nameTxt->gameObject.SetActive(!label.empty());
        slider->GetComponent<CanvasRect>()->Stretch(label.empty() ? 20 : nameTxt->GetRect().SizeDelta().x + 20, 0, 20,
                                                    0);
    }
    if (!std::exchange(oneTime, true)) slider->OnValueChanged.Add(*this, &CharEditor_Slider::OnSliderChangeValue);
    OnSliderChangeValue(slider->Value());
}

void CharEditor_Slider::OnSliderChangeValue(float value) {
    CharacterEditor& editor = *CharacterEditor::Instance();
    const float scale = Math::Lerp(editor.minBoneScale, editor.maxBoneScale, value);
    if (boneToChange) boneToChange->SetLocalScale(Vector3::One * scale);
    editor.UpdateFov();
    editor.BlockSave(false);
}

void CharEditor_Preview::OnPointerDown(Pointer&) {
    startRotation = CharacterEditor::Instance()->CameraPivot->Rotation();
}

void CharEditor_Preview::OnDrag(Pointer& pointer) {
    const Vector2 way = (pointer.pressPosition - pointer.position) * rotationSpeed;
    CharacterEditor::Instance()->CameraPivot->SetRotation(startRotation * Quaternion::Euler(way.y, way.x, 0));
}

// --- The screen ---

void CharacterEditor::AwakeSingleton() {
    if (iOSManager::IsIOS())
        if (const auto colors = iOSConfiguration::Data())
            selectedButtonColor = colors->GetUIColor(iOSConfiguration::UIColor::Main);
    defaultCameraPivotRotation = CameraPivot->Rotation();
    defaultCameraPos = characterCamera->transform.LocalPosition();
    Files::MakeFolder(SavePath());
    SwitchTab(defaultTab);
}

void CharacterEditor::OnEnable() {
    AnalticsManager::Editors("character_editor_opened");
    if (previewWorld) previewWorld->SetActive(true);
    // The routine goes on while the screen is closed. Later openings add characters that were downloaded meanwhile.
    if (!buttonsRoutine.IsRunning())
        buttonsRoutine = Veltro::Server::API::CoroutineRunner::Instance().StartRoutine(SetButtons());
}

void CharacterEditor::OnDisable() {
    if (previewWorld) previewWorld->SetActive(false);
}

// --- Tabs and their buttons ---

CharacterEditor::Category* CharacterEditor::GetCategoryByname(std::string_view name) {
    for (Category& category : categories)
        if (NameOf(category.categoryType) == name) return &category;
    return nullptr;
}

void CharacterEditor::SwitchTab(const std::string& name) {
    Category* chosen = GetCategoryByname(name);
    if (!chosen || chosen == selectedCategory) return;
    selectedCategory = chosen;
    for (const Category& each : categories) {
        const bool on = &each == chosen;
        each.buttonCanvasGroup->alpha = on ? 1 : 0.4f;
        each.buttonFrame->color = on ? selectedButtonColor : tabColor;
        each.buttonsParent->gameObject.SetActive(on);
    }
    charactersScrollRect->content = Ref<CanvasRect>(chosen->buttonsParent->GetComponent<CanvasRect>());
    if (chosen->buttons.empty()) return;
    if (chosen->lastSelectedButton)
        PickButton(*chosen->lastSelectedButton);
    else
        PickButton(*chosen, 0);
}

Routine CharacterEditor::SetButtons() {
    const Ref<CharacterEditor> self(this);
    if (!currentCharacter) SetCharacter(GameObjectType::SuperMan);
    co_await NextFrame();
    for (size_t tab = 0; self && tab < categories.size(); ++tab) {
        const GameObjectManager* registry = GameObjectManager::Instance();
        const ObjectsCategory* listed =
            registry ? registry->gameObjectConfig->FindCategory(categories[tab].categoryType) : nullptr;
        if (!listed) continue;
        const std::vector<GameObjectType> types = listed->objectTypes;
        const std::vector<std::string> hidden = registry->gameObjectConfig->HideInIosCharacters;
        for (const GameObjectType type : types) {
            const auto isOfType = [type](const auto& button) { return button->typeOfActor == type; };
            if (std::ranges::any_of(categories[tab].buttons, isOfType)) continue;
            if (iOSManager::IsIOS() && std::ranges::count(hidden, NameOf(type))) continue;
            const Task<GameObject*> original = GameObjectManager::Instance()->ConvertEnumToPrefab(type);
            while (!original.IsDone()) co_await NextFrame();
            if (!self) co_return;
            const GameObject* made = original.Result();
            if (!made || !made->GetComponent<CombatActorBase>()) continue;
            InstantiatePanelByType(type, categories[tab]);
            co_await NextFrame();
            if (!self) co_return;
        }
    }
    if (!self || currentCharacter) co_return;
    if (Category* shown = selectedCategory ? selectedCategory : GetCategoryByname(defaultTab)) PickButton(*shown, 0);
}

void CharacterEditor::InstantiatePanelByType(GameObjectType type, Category& category) {
    if (type == GameObjectType::TeamHuman) return;
    GameObject& object = Instantiate(*characterButton, category.buttonsParent.Get());
    object.name = std::string(NameOf(type)) + "Button";
    auto* button = object.GetComponent<CharEditor_CharacterButton>();
    button->typeOfActor = type;
    if (auto* picture = object.GetComponentInChildren<ItemPicture>(true)) {
        picture->type = type;
        picture->chapter = category.categoryType;
    }
    category.buttons.emplace_back(button);
    category.buttonFrame->gameObject.SetActive(true);
    // The player has opened the tab before it had any character.
    if (&category == selectedCategory && category.buttons.size() == 1) PickButton(*button);
    if (!currentCharacter || currentCharacter->GameObjectType != type || button->frame->ActiveSelf()) return;
    category.lastSelectedButton = Ref<CharEditor_CharacterButton>(button);
    if (button->frame) button->frame->SetActive(true);
}

void CharacterEditor::PickButton(Category& category, int index) {
    if (size_t(index) < category.buttons.size() && category.buttons[index]) category.buttons[index]->OnClick(true);
}

void CharacterEditor::PickButton(CharEditor_CharacterButton& button) {
    if (selectedCategory) {
        for (const auto& each : selectedCategory->buttons)
            if (each && each->frame) each->frame->SetActive(false);
        selectedCategory->lastSelectedButton = Ref<CharEditor_CharacterButton>(button);
    }
    if (button.frame) button.frame->SetActive(true);
    SetCharacter(button.typeOfActor);
}

// --- The character ---

// Removes everything that isn't drawn or animated from an object that has never woken.
static void StripActor(GameObject& root) {
    const auto remove = [](const Ref<GameObject>& object) {
        if (object) DestroyNow(*object);
    };
    if (auto* actor = root.GetComponent<CombatActorBase>()) {
        for (const Ref<GameObject>& effect : std::vector(actor->virusFx)) remove(effect);
        remove(actor->fireFx);
    }
    for (Component* part : root.GetComponentsInChildren<Component>(true)) {
        const bool drawn = dynamic_cast<Renderer*>(part) && !dynamic_cast<ParticleSystem*>(part);
        if (!drawn && !dynamic_cast<Transform*>(part) && !dynamic_cast<Animator*>(part) &&
            !dynamic_cast<BonesStimulator*>(part))
            DestroyNow(*part);
    }
}

CharEditor_Character* CharacterEditor::MakeCharacter(GameObjectType type, const GameObject& original) {
    GameObject& workshop = previewWorld->AddChild("Workshop");
    workshop.SetActive(false);
    GameObject& model = Instantiate(original, &workshop.GetTransform());
    Transform& place = model.GetTransform();
    Transform* middle = nullptr;
    if (const auto* actor = model.GetComponent<CombatActorBase>(); actor && actor->ropePoint) {
        middle = &place.AddChild("CenterPoint");
        middle->SetPosition(actor->ropePoint->Position());
    }
    StripActor(model);
    place.SetParent(characterPivot.Get(), false);
    place.SetLocalPose(Vector3::Zero, Quaternion::Euler(0, 180, 0));
    Destroy(workshop);
    auto& character = model.AddComponent<CharEditor_Character>();
    character.centerPoint = Ref<Transform>(middle);
    model.SetActive(true);
    character.Initiate(type);
    spawnedCharacters[type] = Ref<CharEditor_Character>(character);
    return &character;
}

Task<> CharacterEditor::SetCharacter(GameObjectType type) {
    const Ref<CharacterEditor> self(this);
    const int choice = ++choices;
    const GameObject* original = nullptr;
    if (!spawnedCharacters[type]) {
        try {
            if (GameObjectManager* registry = GameObjectManager::Instance())
                original = co_await registry->ConvertEnumToPrefab(type);
        } catch (const std::exception& error) {
            LoggerHelper::LogError(std::string("[CharacterEditor] SetCharacter error: ") + error.what());
        }
        if (!self || choice != choices) co_return;  // the player has chosen another character meanwhile
    }
    for (const auto& [each, character] : spawnedCharacters)
        if (character) character->gameObject.SetActive(false);
    currentCharacter = {};
    UpdateCameraPosition(characterPivot->Position().y);
    if (const Ref<CharEditor_Character> known = spawnedCharacters[type]) {
        currentCharacter = known;
        known->gameObject.SetActive(true);
        known->SetScaleFromBounds();
    } else if (original) {
        currentCharacter = Ref<CharEditor_Character>(MakeCharacter(type, *original));
    }
    if (!currentCharacter) co_return;
    if (currentCharacter->centerPoint) UpdateCameraPosition(currentCharacter->centerPoint->Position().y);
    UpdateSliders(*currentCharacter);
}

// --- The camera ---

void CharacterEditor::UpdateCameraPosition(float height) {
    characterCamera->transform.SetLocalPosition(defaultCameraPos);
    CameraPivot->SetRotation(defaultCameraPivotRotation);
    CameraPivot->SetPosition(CameraPivot->Position().WithY(height));
}

// Moves the camera back by as much as the largest part has grown.
void CharacterEditor::UpdateFov() {
    float largest = 0;
    for (const auto& slider : sliders)
        if (slider && slider->gameObject.ActiveSelf()) largest = std::max(largest, slider->slider->Value());
    const float back = std::max(Math::Lerp(minBoneScale, maxBoneScale, largest), 1.0f);
    characterCamera->transform.SetLocalPosition({defaultCameraPos.x, defaultCameraPos.y, defaultCameraPos.z * back});
}

// --- Sliders ---

void CharacterEditor::UpdateSliders(const CharEditor_Character& character) {
    for (const auto& slider : sliders) slider->gameObject.SetActive(false);
    if (nothingToAdjust) nothingToAdjust->SetActive(character.bones.empty());
    if (auto* view = slidersParent->GetComponentInParent<ScrollView>(true)) view->SetPosition({0, 1});
    for (size_t i = 0; i < character.bones.size(); ++i) {
        if (i == sliders.size())
            sliders.emplace_back(Instantiate(*sliderPrefab, slidersParent.Get()).GetComponent<CharEditor_Slider>());
        sliders[i]->gameObject.SetActive(true);
        sliders[i]->Init(*character.bones[i], character.GetHumanReadableBoneName(*character.bones[i]));
    }
    BlockSave(false);
}

// --- Files ---

void CharacterEditor::BlockSave(bool on) {
    blockSave = on;
    if (saveButtonCanvasGroup) saveButtonCanvasGroup->alpha = on ? 0.5f : 1;
}

// Takes a picture from the player's view, but from as near as the whole character fits in: it becomes a small picture
// in the catalogue.
TextureRef CharacterEditor::TakePicture() const {
    constexpr float filled = 0.9f;
    std::optional<Bounds> all;
    for (const Renderer* renderer : currentCharacter->GetComponentsInChildren<Renderer>()) {
        const Bounds own = renderer->GetBounds();
        if (!renderer->Enabled() || own.extents == Vector3::Zero) continue;
        if (all)
            all->Encapsulate(own);
        else
            all = own;
    }
    Transform& eye = characterCamera->transform;
    const Vector3 before = eye.LocalPosition();
    if (all) {
        const Vector3 half = all->extents;
        const float reach = std::tan(characterCamera->fieldOfView * DegreesToRadians / 2) * filled;
        eye.SetPosition(all->center - eye.Forward() * (std::max(half.y, std::hypot(half.x, half.z)) / reach + half.z));
    }
    characterCamera->Draw();
    const TextureRef picture = characterCamera->target->Read();
    eye.SetLocalPosition(before);
    return picture;
}

void CharacterEditor::SaveButtonClick() {
    constexpr const char* firstKey = "FirstBonesAdjustment";
    if (savedTween.IsPlaying() || blockSave || !currentCharacter) return;
    BonesAdjustmentSet set = currentCharacter->SaveBones();
    set.imageData = SaveManager::TextureToString(TakePicture());
    set.firstCharacter = Preferences().GetInt(firstKey) == 0;
    set.fileName = SaveManager::NormalizeName(SavePath(), std::string(NameOf(set.GameObjectType)));
    if (!RecordFile::Save(SavePath() / set.fileName, set)) return;
    Preferences().SetInt(firstKey, 1);
    BlockSave(true);
    if (!saved) return;
    saved->alpha = 1;
    savedTween = Tweens::Fade(*saved, 0, 2).Ease(Ease::Linear);
}

// Whether the file is a set of this type: "SuperMan" or "SuperMan(3)".
static bool IsSetOf(const std::string& file, std::string_view type) {
    if (!file.starts_with(type)) return false;
    const std::string_view rest = std::string_view(file).substr(type.size());
    if (rest.empty()) return true;
    return rest.size() > 2 && rest.front() == '(' && rest.back() == ')' &&
           std::ranges::all_of(rest.substr(1, rest.size() - 2), [](char c) { return c >= '0' && c <= '9'; });
}

void CharacterEditor::ResetButtonClick() {
    if (!currentCharacter) return;
    for (const Ref<Transform>& bone : currentCharacter->bones)
        if (bone) bone->SetLocalScale(Vector3::One);
    UpdateSliders(*currentCharacter);
    for (const Files::Path& file : Files::List(SavePath())) {
        if (!IsSetOf(file.stem().string(), NameOf(currentCharacter->GameObjectType)) || !Files::Delete(file)) continue;
        if (MainKelvaryPanel* panel = MainKelvaryPanel::Instance()) panel->ForgetBonesAdjustment(file.string());
    }
}

}  // namespace game
