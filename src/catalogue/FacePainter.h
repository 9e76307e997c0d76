#pragma once

#include <functional>
#include <map>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/RandomSource.h"
#include "engine/render/Palette.h"
#include "engine/render/PictureMaker.h"

namespace game {

// Paints the portraits of picture monsters. What the words leave open follows from the words themselves and the seed.
// A kind of head (FaceKinds) sets the fields in the middle part; eyes, mouth, hats and the rest go by them.
class FacePainter {
public:
    using Shape = PictureShape;
    using Paint = std::function<void()>;
    enum class Mood { Angry, Crazy, Sad, Smug, Scared, Happy, Sleepy };

    FacePainter(uint32_t seed, std::string_view text, int size);

    // `lids` is how far the eyes are closed, `roar` how far the mouth is open beyond what it is at rest.
    TextureRef Draw(float lids, float roar);

    bool Has(std::string_view word) const { return words.contains(word); }
    // The colour that stands before a word ("red hat"), or another one.
    Color Tint(std::string_view word, std::string_view otherwise) const;
    Color Tint(std::string_view word, Color otherwise) const;
    Color Pick(std::initializer_list<std::string_view> names);

    // With a dark line round it, or without. Both paints the same on the left.
    void Inked(const Shape& shape, PictureFill fill);
    void Plain(const Shape& shape, PictureFill fill, float softness = 0) { maker->Paint(shape, fill, softness); }
    void Both(const Shape& right, PictureFill fill, bool inked = true);

    // Of the head that is being painted.
    std::string_view kind;  // the word for it, "person" without one
    Mood mood = Mood::Angry;
    Color skin, hair, ground, iris;
    const Color line = *PaletteColor("dark-");
    Shape head = Shape::Circle({}, 0.6f);
    Vector2 top{0, 0.56f};  // where a hat stands
    float hatWidth = 0.9f;
    int eyes = 2;
    float eyeSize = 0.2f, eyeGap = 0.04f, eyeHeight = 0.16f;
    float mouthWidth = 0.32f, mouthHeight = -0.4f;
    float open = 0;  // how wide it roars now
    bool brows = true, shadows = true, shoulders = false;
    Paint behind, over, nose, mouth, front;  // `mouth` in place of the usual one; the others may be empty
    RandomSource random;

private:
    void Read(std::string_view text);
    void Decide();
    void Ground();
    void Shoulders();
    void Skin();
    void Mouth();
    void Eyes();
    void Eye(Vector2 at, float size, float out);
    void Lid(const Shape& ball, Vector2 at, float size, float tall, float out);
    void Whiskers();
    void OnFace();
    void Glasses();
    void Hat();
    void Below();
    void Flames(float height, bool inFront);
    void Water();

    uint32_t seed;
    int size;
    std::map<std::string, std::optional<Color>, std::less<>> words;
    PictureMaker* maker = nullptr;
    float closed = 0;
};

// A kind of head by the words for it.
struct FaceKind {
    std::string_view word;
    void (*set)(FacePainter& face);
};
std::span<const FaceKind> CreatureFaces();
std::span<const FaceKind> ThingFaces();

}  // namespace game
