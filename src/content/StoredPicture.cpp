#include "content/StoredPicture.h"

#include <map>

#include "catalogue/SavedCharacter.h"
#include "engine/base/Static.h"
#include "engine/data/Base64.h"

namespace game {

static constexpr int largestSide = 512;         // pixels; the editor makes pictures of this size
static constexpr size_t largestText = 3 << 19;  // bytes; no picture of that size has a longer text

SmallPicture StoredPicture(const std::string& base64) {
    struct Known {
        std::weak_ptr<Texture> texture;
        Vector2 whole;
    };
    static const Static<std::map<std::pair<size_t, size_t>, Known>> known;
    if (base64.empty()) return {};
    const std::pair key(base64.size(), std::hash<std::string>()(base64));
    if (const auto found = known->find(key); found != known->end())
        if (TextureRef texture = found->second.texture.lock()) return {std::move(texture), found->second.whole};
    const auto bytes = FromBase64(base64);
    SmallPicture picture = bytes ? SmallPicture::FromBytes(*bytes, largestSide) : SmallPicture();
    std::erase_if(*known, [](const auto& each) { return each.second.texture.expired(); });
    if (picture.texture) (*known)[key] = {picture.texture, picture.whole};
    return picture;
}

void ShrinkPicture(SavedCharacter& character) {
    if (character.imageData.size() <= largestText) return;
    const auto [texture, whole] = StoredPicture(character.imageData);
    if (!texture) return;
    const float smaller = float(texture->Width()) / whole.x;
    character.imageData = ToBase64(texture->ToPng());
    character.imageOffset *= smaller;
    character.defaultImageSize *= smaller;
}

}  // namespace game
