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

// Kinds of things that the player makes. Each kind has a folder, and each thing is a file in it.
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
    float DefaultImageSize = 0;  // width of the frame for which offset and scale were chosen; 0: they fit every frame
    Vector3 ImageScale = Vector3::One, ImageOffset = {};
};

// Saves the open map, or a composition of the Building Room, as a JSON file in the player's data folder, and loads
// saved maps. One lives from the first scene to the end of the run.
class SaveManager : public FirstSingleton<SaveManager> {
public:
    // Names of the items that the player has unlocked, stored in the file "Rewards".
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

    // --- What is saved of the open map: everything that can be saved adds itself here. Some may be gone by now. ---
    static inline Static<bool> isLoading{false};  // a saved map is being loaded
    static inline Static<std::vector<Ref<SaveObject>>> objectsToSave;
    static inline Static<std::vector<Ref<SaveRope>>> ropesToSave;
    static inline Static<std::vector<Ref<SaveRail>>> railsToSave;

    Ref<SavePresetsManager> currentPresetsManager;  // of the open scene
    Ref<Spawner> spawner;                           // of the open scene; null once it has restored the saved objects
    game::SaveData saveData;                        // the record that was written last

    // --- Saving ---
    void TypePresetName();  // asks for the name
    void DiscardSaving();
    // Writes the file under the name that the player has typed. If there is such a file, a number is added to the name.
    // Names with a full stop get no number: the player is asked instead, and `overwrite` is his yes.
    void SaveData(bool overwrite);
    game::SaveData TakeRecord() const;  // records the open scene; name and picture are still missing

    // --- Loading ---
    Routine LoadSavedContent(game::SaveData loadedData);

    // --- Files ---
    static Files::Path GetPathByType(SaveType type);
    static Files::Path GetPathByType(ServerSaveTypes type);
    // The name, with a number in parentheses if the folder has a file of that name. See SaveData for the exception.
    static std::string NormalizeName(const Files::Path& folder, const std::string& fileName);
    // Files whose names contain the text. The text is searched in small letters, file names are taken as they are.
    static std::vector<Files::Path> GetFilesWithName(std::string searchName, const Files::Path& targetDirectory);
    static int GetFilesCount(const Files::Path& path);
    static std::string Now();  // the time as saved files hold it: universal time, "2025-11-27 12:04:59Z"
    // Adds the name to the file, once.
    static void AddRewardToJson(const std::string& name);

    // --- Pictures ---
    static Camera* FindEyes();  // the camera that shows the game, also from a vehicle; null without a player
    static TextureRef TakeScreenshot(Camera& camera, int width, int height);
    static std::string TextureToString(const TextureRef& texture);
    static ImageData GetImageDataFromSavedCharacter(const SavedCharacter& character);
    // Returns null for a text that is no picture.
    static TextureRef StringToTexture(const std::string& base64);
    // Shows the picture. With `setRect` it also gets the size and place that were stored with it; `image` has to fill
    // the frame when this is called.
    static void PositioningImage(Image& image, const ImageData& data, bool setRect);

    // Fades a panel in or out within a fifth of a second of real time.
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

// A stored character of which only the name is read.
struct SavedCharacterName {
    std::string characterName;

    RECORD_FIELDS(characterName)
};

}  // namespace game
