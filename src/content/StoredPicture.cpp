#include "content/StoredPicture.h"

#include <map>

#include "catalogue/SavedCharacter.h"
#include "engine/base/Static.h"
#include "engine/data/Base64.h"

namespace game {

namespace {

constexpr int largestSide = 512;  // pixels; the editor makes pictures of this size
// Pixels of the largest pictures that players have in their records. Those of strangers could take seconds each.
constexpr uint64_t mostPixels = 1 << 24;

using Key = std::pair<size_t, size_t>;  // length and hash of a picture's text

Key KeyOf(const std::string& base64) { return {base64.size(), std::hash<std::string>()(base64)}; }

SmallPicture Decode(const std::string& base64, int side = largestSide) {
    const auto bytes = FromBase64(base64);
    return bytes ? SmallPicture::FromBytes(*bytes, side, mostPixels) : SmallPicture();
}

struct Known {
    std::weak_ptr<Texture> texture;
    Vector2 whole;
};
const Static<std::map<Key, Known>> known;

// Returns the picture that is shown somewhere already, or no texture.
SmallPicture FindShown(const Key& key) {
    const auto found = known->find(key);
    return found == known->end() ? SmallPicture() : SmallPicture{found->second.texture.lock(), found->second.whole};
}

SmallPicture Keep(const Key& key, const SmallPicture& picture) {
    std::erase_if(*known, [](const auto& each) { return each.second.texture.expired(); });
    if (picture.texture) (*known)[key] = {picture.texture, picture.whole};
    return picture;
}

}  // namespace

SmallPicture StoredPicture(const std::string& base64) {
    if (base64.empty()) return {};
    const Key key = KeyOf(base64);
    const SmallPicture shown = FindShown(key);
    return shown.texture ? shown : Keep(key, Decode(base64));
}

Task<SmallPicture> ReadStoredPicture(std::string base64) {
    const Key key = KeyOf(base64);
    const SmallPicture shown = FindShown(key);
    if (shown.texture) co_return shown;
    const auto decoding = InBackground([base64 = std::move(base64)] { return Decode(base64); });
    const SmallPicture picture = co_await decoding;
    co_return Keep(key, picture);
}

void ShrinkPicture(SavedCharacter& character, int side, size_t most) {
    if (character.imageData.size() <= most) return;
    const auto [texture, whole] = Decode(character.imageData, side);
    if (!texture) return;
    const float smaller = float(texture->Width()) / whole.x;
    character.imageData = ToBase64(texture->ToPng());
    character.imageOffset *= smaller;
    character.defaultImageSize *= smaller;
}

}  // namespace game
