#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "content/SavedCharacter.h"
#include "engine/base/Static.h"
#include "engine/data/Files.h"
#include "engine/data/Json.h"
#include "engine/render/Texture.h"
#include "engine/ui/Image.h"

namespace game {

// What the player makes: each thing is a file in the folder of its kind.
enum class SaveType { Characters, Weapon, Kelvary };
class SaveObject;

// A stored picture, and where it lies in its frame.
struct ImageData {
    std::string Data = {};       // as Base64 text
    float DefaultImageSize = 0;  // width of the frame that offset and scale were chosen in; 0: of any frame
    Vector3 ImageScale = Vector3::One, ImageOffset = {};
};

// Keeps what the player made and unlocked, as plain files in his data folder.
class SaveManager {
public:
    // What was unlocked by watching ads: the file "Rewards".
    struct UnlockedRewards {
        std::vector<std::string> names;

        RECORD_FIELDS(names)
    };

    static inline Static<bool> isLoading{false};  // a saved scene is being put up

    static inline Static<std::vector<Ref<SaveObject>>> objectsToSave;  // what stands on the map

    // Adds the name to the file, once.
    static void AddRewardToJson(const std::string& name);

    static Files::Path GetPathByType(SaveType type);
    static ImageData GetImageDataFromSavedCharacter(const SavedCharacter& character);
    // Null for a text that is no picture.
    static TextureRef StringToTexture(const std::string& base64);
    // Shows the picture. With `setRect` it gets its own size and place in the frame, which the image fills before.
    static void PositioningImage(Image& image, const ImageData& data, bool setRect);
};

// The name in the file of a character that the player made.
struct SavedCharacterName {
    std::string characterName;

    RECORD_FIELDS(characterName)
};

}  // namespace game
