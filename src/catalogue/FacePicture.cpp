/*
 * Turns a description into portraits and mounts one on a framed body. One painter draws the rest,
 * blink and roar pictures of an animation, while single pictures at rest are kept in a cache by
 * seed, words and size. The body takes a picture that is already drawn and shows its middle square
 * in the opening of the frame.
 */
#include "catalogue/FacePicture.h"

#include <algorithm>
#include <map>
#include <tuple>

#include "catalogue/FacePainter.h"
#include "engine/base/Transform.h"

namespace game {

std::vector<TextureRef> DrawFace(uint32_t seed, std::string_view words, int size) {
    FacePainter face(seed, words, size);
    const TextureRef rest = face.Draw(0, 0), blink = face.Draw(1, 0), roar = face.Draw(0, 1);
    return {rest, rest, rest, blink, rest, rest, roar, roar};
}

TextureRef DrawFaceAtRest(uint32_t seed, std::string_view words, int size) {
    // Each face is drawn once for all worlds, as the catalogue has some hundred.
    static std::map<std::tuple<uint32_t, std::string, int>, TextureRef> painted;
    // A new key gets an empty entry here, which the test below then fills.
    TextureRef& face = painted[{seed, std::string(words), size}];
    if (!face) face = FacePainter(seed, words, size).Draw(0, 0);
    return face;
}

SpriteRenderer& BuildPictureMonster(const TextureRef& picture, GameObject& object, const ModelOptions& options,
                                    std::string_view frame) {
    constexpr float width = 1.36f;  // metres, width of the opening in the frame
    BuildModel(frame, object, options);
    const float wide = float(picture->Width()), high = float(picture->Height()), side = std::min(wide, high);
    SpriteRef sprite = MakeSprite(picture);
    // For 300 by 200 pixels the side is 200, so the part is about {0.17, 0, 0.67, 1}.
    sprite->part = {(1 - side / wide) / 2, (1 - side / high) / 2, side / wide, side / high};
    sprite->pixelsPerUnit = side / (width * options.scale);
    static const MaterialRef paint = std::make_shared<Material>("Picture", Color(1.2f, 1.2f, 1.2f));
    return object.GetTransform().Find("Picture")->gameObject.AddComponent<SpriteRenderer>(
        [&](SpriteRenderer& renderer) {
            renderer.sprite = sprite;
            renderer.materials = {paint};
        });
}

}  // namespace game
