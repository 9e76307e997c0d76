#pragma once

#include <functional>
#include <string>
#include <vector>

#include "actors/kinds/CompositeCharacter.h"
#include "actors/kinds/CompositeWeapon.h"
#include "catalogue/SavedCharacter.h"
#include "core/Singleton.h"
#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "engine/data/Files.h"
#include "engine/ui/Pointer.h"

namespace engine {
class AudioListener;
class Button;
class Camera;
class CanvasGroup;
class Image;
class InputField;
class ScrollView;
class Slider;
class Text;
}  // namespace engine

namespace game {

class CategoryButton;
class CheckBox;
class ModPanel;
class VariantButton;
class VorlimsPreviewImage;

// A kind of thing that the editor makes, with its model and what was chosen for it.
struct ModType {
    std::string typeName;  // "toilets", "agents", "weapon" or "vorlims"
    Ref<Image> buttonImg;
    Ref<GameObject> characterPivot;  // turns the model
    Ref<CompositeCharacter> compositeCharacter;
    Ref<CompositeWeapon> compositeWeapon;
    Ref<Camera> screenshotCamera;
    SavedCharacter savedCharacter;

    std::vector<CharacterPartsCategory>* Categories() const;
};

// Where the player puts a character, a picture monster or a weapon of his own together, and keeps them as files.
class ModEditor : public NewestSingleton<ModEditor>, public HandlesPress, public HandlesDrag {
public:
    Event<> OnOverwrite, OnDelete;  // a stored character or weapon was changed, or is gone
    Event<> OnSaved;                // a new one was stored

    Event<> OnPartsChanged;  // the model looks different

    // --- Designer's values ---
    std::vector<ModType> modsTypes;
    std::function<void()> makePreviews;  // gives the kinds their models; at the first opening
    bool isGameplayScene = false;        // or else in the main menu
    float rotationSens = 360;            // degrees for a drag across the whole screen
    std::string defaultFileName = "Oddity", defaultWeaponFileName = "Blaster";
    Color selectedColor, defaultColor;
    Ref<CanvasGroup> canvasGroup, mainCanvas;  // its own, and that of the play screen
    Ref<GameObject> mainSceneCanvas;
    Ref<GameObject> previewWorld;  // the models and the camera that looks at them
    Ref<AudioListener> localAudioListener;
    Ref<Transform> categoryButtonsParent, variantButtonsParent;
    Ref<GameObject> categoryButtonPrefab, variantButtonPrefab;
    Ref<ScrollView> variantsScrollView;
    Ref<GameObject> defaultEditor, vorlimEditor, weaponParametrs;
    Ref<CheckBox> checkBoxAllie, checkBoxEnemy;
    Ref<Slider> weaponDamageSlider, weaponRatioSlider, vorlimsSliderScaler;
    Ref<GameObject> toiletsButton, libraryButton;
    Ref<VorlimsPreviewImage> vorlimsPreview;
    Ref<GameObject> previewTxt;  // asks for a picture
    Ref<CanvasGroup> inputName, alreadyExists, modsLibrary;
    Ref<InputField> inputNameTxt;
    Ref<Text> inputNameSaveBtnTxt;
    Ref<GameObject> deleteButton, modPanelPrefab, vorlimPanelPrefab;
    Ref<Transform> modPanelsParent, vorlimPanelsParent;

    // --- What is being made ---
    ModType* currentType = nullptr;
    std::vector<Ref<CategoryButton>> categoryButtons;
    std::vector<Ref<VariantButton>> variantButtons;
    std::vector<Ref<ModPanel>> modPanels;
    Ref<ModPanel> selectedPanel;
    bool saveOverwrite = false, importOverwrite = false;  // what waits for the player's yes
    bool exporting = false;

    // Open it: for an enemy or else an ally, for a weapon, for a vorlim.
    virtual void Activate(bool enemy, bool weapon);
    virtual void ActivateVorlims();
    void Close();

    // --- Parts ---
    void SwitchCharacterType(const std::string& type);
    void OpenCategory(CategoryButton& tab);
    virtual void SelectVariant(VariantButton& variant);
    void ScrollTo(float value);  // the row of variants; 0 to 1

    // --- Files ---
    void SaveCharacter();
    void SaveName();     // the name was typed
    void DiscardName();  // … or not
    void OverWrite();    // the player's yes
    void AlreadyExistsDiscard();
    static std::string CleanString(const std::string& name);
    void Import();
    void ImportFile(const Files::Path& picked);
    void Export();
    void SwitchLibrary(bool open);
    void UpdateLibrary();
    void ShowInCatalogue() const;  // while one plays
    void Selectpanel(ModPanel& panel);
    void DeleteButtonClick();

    // --- The picture of a vorlim ---
    void PickImageFromGallery(int maxSize);
    void LoadPicture(const std::string& path, int maxSize);
    void SetVorlimPreviewTxture(TextureRef texture);
    void SetVorlimScale(float value);

    void AwakeSingleton() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnPointerDown(Pointer& pointer) override;
    void OnDrag(Pointer& pointer) override;
    bool IsKind(std::string_view name) const { return currentType && currentType->typeName == name; }

private:
    int AddIndex() const;  // 1 when the open category begins with "nothing"
    void CheckToiletsOnIos();
    void UpdateCategoryButtons();
    void AddVariantButtons();
    void ShowTab(CharacterPartsCategoryType type, bool on);
    void SetSelectedVariant(int number, CharacterPartsCategory& category);
    void CheckConflicts();
    void SetColor();
    void UnclockVariant(const Ref<VariantButton>& button);
    CharacterPartsCategory* FindCategory(CharacterPartsCategoryType type) const;

    bool TakePicture(SavedCharacter& record);
    void Store(const Files::Path& path);
    bool MoveFile(const Files::Path& source, const Files::Path& destination);
    Task<> PickFile();
    Task<> ExportFile(Files::Path path);
    Task<> PickPicture(int maxSize);

    std::vector<CharacterPartsCategory>* categories = nullptr;
    CharacterPartsCategory* currentCategory = nullptr;
    CategoriObject lastSelectedToilet;
    int lastSelectedToiletNumber = 0, lastSelectedColor = 0;
    bool block = false, vorlim = false, named = false;
    Vector2 startClick;
    Vector3 startRot, defaultRotation;
    Ref<AudioListener> mainAudioListener;
    Files::Path pathToDelete, pathForImport;
};

// Fades a panel in or out, also while the game is paused. It is there only while it can be seen.
void FadePanel(const Ref<CanvasGroup>& group, bool open);

}  // namespace game
