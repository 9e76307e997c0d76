#pragma once

#include <map>
#include <string>
#include <vector>

#include "content/CharEditor_Character.h"
#include "core/Singleton.h"
#include "engine/anim/Tween.h"
#include "engine/base/Task.h"
#include "engine/data/Files.h"
#include "engine/math/Color.h"
#include "engine/render/Texture.h"
#include "engine/ui/Pointer.h"

namespace engine {
class Camera;
class CanvasGroup;
class Image;
class ScrollView;
class Slider;
class Text;
}  // namespace engine

namespace game {

// The button of a character in the editor of proportions.
class CharEditor_CharacterButton : public Component {
public:
    GameObjectType typeOfActor = GameObjectType::None;
    Ref<GameObject> frame;  // visible while the character is shown

    // `force`: also if the character is shown already.
    void OnClick(bool force = false);

    void Start() override;
};

// The slider that scales one bone.
class CharEditor_Slider : public Component {
public:
    Ref<Transform> boneToChange;
    Ref<Text> nameTxt;
    Ref<Slider> slider;  // 0 to 1

    void Init(Transform& bone, const std::string& label);
    void OnSliderChangeValue(float value);

private:
    bool oneTime = false;  // the slider's event is connected
};

// A drag over the picture turns the camera about the character.
class CharEditor_Preview : public Component, public HandlesPress, public HandlesDrag {
public:
    float rotationSpeed = 0.2f;  // degrees a pixel

    void OnPointerDown(Pointer& pointer) override;
    void OnDrag(Pointer& pointer) override;

private:
    Quaternion startRotation;
};

// The editor in which the player changes the proportions of characters. Each saved set becomes an item of the
// catalogue, see MainKelvaryPanel::LoadBonesAdjustments.
class CharacterEditor : public NewestSingleton<CharacterEditor> {
public:
    // A tab with characters.
    struct Category {
        ChapterType categoryType = ChapterType::None;
        Ref<Transform> buttonsParent;
        Ref<CanvasGroup> buttonCanvasGroup;
        Ref<Image> buttonFrame;
        std::vector<Ref<CharEditor_CharacterButton>> buttons;
        Ref<CharEditor_CharacterButton> lastSelectedButton;
    };

    static Files::Path SavePath() { return Files::Root() / "CharactersBoneAdjustment"; }

    // --- Designer's values ---
    Ref<GameObject> characterButton, sliderPrefab;
    std::vector<Category> categories;
    Color selectedButtonColor, tabColor;
    Ref<ScrollView> charactersScrollRect;
    Ref<Transform> characterPivot, CameraPivot, slidersParent;
    Ref<GameObject> previewWorld;  // active while the editor is open
    Ref<GameObject> nothingToAdjust;
    Ref<CanvasGroup> saveButtonCanvasGroup, saved;
    Ref<Camera> characterCamera;
    float minBoneScale = 0.5f, maxBoneScale = 2;
    std::string defaultTab = "Allies";

    // --- What is shown ---
    Ref<CharEditor_Character> currentCharacter;
    std::map<GameObjectType, Ref<CharEditor_Character>> spawnedCharacters;
    Category* selectedCategory = nullptr;
    std::vector<Ref<CharEditor_Slider>> sliders;

    void SwitchTab(const std::string& name);
    void PickButton(CharEditor_CharacterButton& button);
    void PickButton(Category& category, int index);
    Category* GetCategoryByname(std::string_view name);
    void UpdateSliders(const CharEditor_Character& character);
    void SaveButtonClick();
    void ResetButtonClick();

    void UpdateFov();
    void BlockSave(bool on);

    void AwakeSingleton() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    Routine SetButtons();
    void InstantiatePanelByType(GameObjectType type, Category& category);
    Task<> SetCharacter(GameObjectType type);
    CharEditor_Character* MakeCharacter(GameObjectType type, const GameObject& original);
    void UpdateCameraPosition(float height);
    TextureRef TakePicture() const;

    Quaternion defaultCameraPivotRotation;
    Vector3 defaultCameraPos;
    RoutineHandle buttonsRoutine;
    Tween savedTween;
    bool blockSave = false;
    int choices = 0;  // number of characters chosen so far; tells whether a loaded one is still wanted
};

}  // namespace game
