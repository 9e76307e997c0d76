#include "content/SaveManager.h"

#include <algorithm>

#include "core/LoggerHelper.h"
#include "core/RecordFile.h"
#include "engine/data/Base64.h"
#include "engine/ui/CanvasRect.h"

namespace game {

void SaveManager::AddRewardToJson(const std::string& name) {
    const Files::Path path = Files::Root() / "Rewards";
    auto rewards = RecordFile::Load<UnlockedRewards>(path).value_or(UnlockedRewards());
    if (std::find(rewards.names.begin(), rewards.names.end(), name) != rewards.names.end()) return;
    rewards.names.push_back(name);
    RecordFile::Save(path, rewards);
}

Files::Path SaveManager::GetPathByType(SaveType type) {
    static constexpr const char* folders[] = {"Characters", "Weapons", "Kelvary"};
    return Files::Root() / folders[int(type)];
}

ImageData SaveManager::GetImageDataFromSavedCharacter(const SavedCharacter& character) {
    return {character.imageData, character.defaultImageSize, character.imageScale, character.imageOffset};
}

TextureRef SaveManager::StringToTexture(const std::string& base64) {
    constexpr int largest = 4096;  // pixels a side; the files may come from other players
    if (base64.empty()) LoggerHelper::LogError("Base64 string is empty or null");
    const auto bytes = FromBase64(base64);
    return bytes ? Texture::FromBytes(*bytes, largest) : nullptr;
}

void SaveManager::PositioningImage(Image& image, const ImageData& data, bool setRect) {
    const TextureRef picture = StringToTexture(data.Data);
    if (!picture) return;
    image.sprite = MakeSprite(picture);
    if (!setRect) return;
    CanvasRect& rect = image.GetRect();
    const float width = rect.Size().x;
    const float ratio = width > 0 && data.DefaultImageSize > 0 ? data.DefaultImageSize / width : 1;
    rect.SetSize(Vector2(float(picture->Width()), float(picture->Height())) / ratio);
    image.transform.SetLocalScale(data.ImageScale == Vector3::Zero ? Vector3::One : data.ImageScale);
    image.transform.SetLocalPosition(data.ImageOffset / ratio);
}

}  // namespace game
