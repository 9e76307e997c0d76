#pragma once

#include <functional>
#include <string>
#include <vector>

#include "actors/kinds/CompositeCharacter.h"
#include "actors/kinds/CompositeWeapon.h"
#include "catalogue/SavedCharacter.h"
#include "core/RecordsAhead.h"
#include "core/Singleton.h"
#include "engine/base/Event.h"
#include "engine/base/Routine.h"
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

// A kind of thing that the editor makes, with its model and the parts that the player has chosen.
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

// The editor in which the player puts together a character, a picture monster or a weapon of his own. They are stored
// as files.
class ModEditor : public NewestSingleton<ModEditor>, public HandlesPress, public HandlesDrag {
public:
    Event<> OnOverwrite, OnDelete;  // raised when a stored character or weapon was replaced or deleted
    Event<> OnSaved;                // raised when a new one was stored

    Event<> OnPartsChanged;  // raised when the model looks different

    // --- Designer's values ---
    std::vector<ModType> modsTypes;
    // Makes the models of all kinds; called when the editor opens for the first time.
    std::function<void()> makePreviews;
    bool isGameplayScene = false;  // false: in the main menu
    float rotationSens = 360;      // degrees for a drag across the whole screen
    std::string defaultFileName = "Oddity", defaultWeaponFileName = "Blaster";
    Color selectedColor, defaultColor;
    Ref<CanvasGroup> canvasGroup, mainCanvas;  // fades the editor, and the play screen
    Ref<GameObject> mainSceneCanvas;
    Ref<GameObject> previewWorld;  // contains the models and the camera for them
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

    // --- The current work ---
    ModType* currentType = nullptr;
    std::vector<Ref<CategoryButton>> categoryButtons;
    std::vector<Ref<VariantButton>> variantButtons;
    std::vector<Ref<ModPanel>> modPanels;
    Ref<ModPanel> selectedPanel;
    bool saveOverwrite = false, importOverwrite = false;  // the player is asked whether he wants to replace a file
    bool exporting = false;

    // Open the editor: for an enemy or an ally, for a weapon, for a picture monster.
    virtual void Activate(bool enemy, bool weapon);
    virtual void ActivateVorlims();
    void Close();

    // --- Parts ---
    void SwitchCharacterType(const std::string& type);
    void OpenCategory(CategoryButton& tab);
    virtual void SelectVariant(VariantButton& variant);
    void ScrollTo(float value);  // scrolls the row of variants; 0 to 1

    // --- Files ---
    void SaveCharacter();
    void SaveName();     // called when the player has typed a name
    void DiscardName();  // called when the player doesn't want to give a name
    void OverWrite();    // called when the player agrees to replace the file
    void AlreadyExistsDiscard();
    static std::string CleanString(const std::string& name);
    void Import();
    void ImportFile(const Files::Path& picked);
    void Export();
    void SwitchLibrary(bool open);
    void UpdateLibrary();
    void ShowInCatalogue() const;  // adds the stored things to the catalogue of a running game
    void Selectpanel(ModPanel& panel);
    void DeleteButtonClick();

    // --- The picture of a picture monster ---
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
    Routine OpenLibrary();
    int AddIndex() const;  // 1 if the open category begins with the choice of no part, otherwise 0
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
    RecordsAhead<SavedCharacter> characters;  // of the library
};

// Fades a panel in or out, also while the game is paused. The panel is inactive while it is invisible.
void FadePanel(const Ref<CanvasGroup>& group, bool open);

}  // namespace game
