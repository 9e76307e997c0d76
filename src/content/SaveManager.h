#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "content/SaveRecords.h"
#include "core/Singleton.h"
#include "engine/anim/Tween.h"
#include "engine/base/Routine.h"
#include "engine/base/Static.h"
#include "engine/base/Task.h"
#include "engine/data/Files.h"
#include "engine/data/Json.h"
#include "engine/render/Camera.h"
#include "engine/render/Texture.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/InputField.h"

namespace game {

// What the player makes: each thing is a file in the folder of its kind.
enum class SaveType { Characters, Weapon, Kelvary, BonesAdjustment };
class LoadingTxt;
class SaveObject;
class SavePresetsManager;
class SaveRail;
class SaveRope;
class Spawner;

// A stored picture, and where it lies in its frame.
struct ImageData {
    std::string Data = {};       // as Base64 text
    float DefaultImageSize = 0;  // width of the frame that offset and scale were chosen in; 0: of any frame
    Vector3 ImageScale = Vector3::One, ImageOffset = {};
};

// Keeps what the player made and unlocked, as plain files in his data folder: writes the open map or composition down,
// and opens a saved map again. The first one lives on through all scenes.
class SaveManager : public FirstSingleton<SaveManager> {
public:
    // What was unlocked by watching ads: the file "Rewards".
    struct UnlockedRewards {
        std::vector<std::string> names;

        RECORD_FIELDS(names)
    };

    // --- Designer's values ---
    int screnshotSize = 256;  // pixels a side
    std::string defaultFileName = "Map", defaultKelvaryFileName = "Composition";
    static constexpr const char* defaultFileExt = "json";
    Ref<CanvasGroup> nameInput, loadingScreen, alreadyExist;
    Ref<InputField> nameInputField;
    Ref<Image> loadingLine, loadingScrenshot;
    Ref<LoadingTxt> loadTxt;

    // --- What stands on the map. What is gone by now is passed over. ---
    static inline Static<bool> isLoading{false};  // a saved scene is being put up
    static inline Static<std::vector<Ref<SaveObject>>> objectsToSave;
    static inline Static<std::vector<Ref<SaveRope>>> ropesToSave;
    static inline Static<std::vector<Ref<SaveRail>>> railsToSave;

    Ref<SavePresetsManager> currentPresetsManager;  // of the open scene
    Ref<Spawner> spawner;                           // of the open scene, until it has put all up
    game::SaveData saveData;                        // as it was written last

    // --- Saving ---
    void TypePresetName();  // asks for the name
    void DiscardSaving();
    // Writes the file. A name that is taken gets a number; if it is taken all the same, the player is asked, and
    // `overwrite` is his yes.
    void SaveData(bool overwrite);
    game::SaveData TakeRecord() const;  // of the scene, without name and picture

    // --- Loading ---
    Routine LoadSavedContent(game::SaveData loadedData);

    // --- Files ---
    static Files::Path GetPathByType(SaveType type);
    static Files::Path GetPathByType(ServerSaveTypes type);
    // A name that no file of the folder has, with or without a number in parentheses.
    static std::string NormalizeName(const Files::Path& folder, const std::string& fileName);
    // Whose name has the text in it, which is taken in small letters.
    static std::vector<Files::Path> GetFilesWithName(std::string searchName, const Files::Path& targetDirectory);
    static int GetFilesCount(const Files::Path& path);
    static std::string Now();  // as files bear it
    // Adds the name to the file, once.
    static void AddRewardToJson(const std::string& name);

    // --- Pictures ---
    static TextureRef TakeScreenshot(Camera& camera, int width, int height);
    static std::string TextureToString(const TextureRef& texture);
    static ImageData GetImageDataFromSavedCharacter(const SavedCharacter& character);
    // Null for a text that is no picture.
    static TextureRef StringToTexture(const std::string& base64);
    // Shows the picture. With `setRect` it gets its own size and place in the frame, which the image fills before.
    static void PositioningImage(Image& image, const ImageData& data, bool setRect);

    // Fades it in or out within a fifth of a second, whatever the game's speed.
    static void OpenCanvasGroup(const Ref<CanvasGroup>& group, bool open);

    void AwakeSingleton() override;

private:
    Task<> Store(game::SaveData record, Files::Path path, bool replaces);
    Routine SpawnObjects(game::SaveData loadedData);
    void LoadingLine(float fill);
    void FinishLoading();

    Tween tween;
    RoutineHandle loadingDots;
    bool storing = false;  // a file is being written
};

// The name in the file of a character that the player made.
struct SavedCharacterName {
    std::string characterName;

    RECORD_FIELDS(characterName)
};

}  // namespace game
